#pragma once

namespace game {

enum class MPObjectType : int { Other = 0, Door = 1, Interactable = 2 };

/// What all players of an online game see in the same state: doors, things one can use, and what robberies break, open
/// or take. It is known by its number. The game and its server read the same table.
struct SharedObject {
    static constexpr int Count = 3376;

    MPObjectType type = MPObjectType::Interactable;
    int house = -1;                  // in whose rooms it is
    int heistId = -1, elementId = 0; // the robbery that it belongs to, and its number there
    int status = 0;                  // at the start; doors: 0 closed, 1 open, 2 locked
    bool availableForRobbers = true;
};

const SharedObject &SharedObjectAt(int objectId); // 0 to `Count` - 1
int ObjectOf(int heistId, int elementId);         // its number, or -1

}
