#pragma once

#include "core/game.h"
#include "multiplayer/shared_objects.h"

namespace game {

class SpecialObject;

/// A shared object as this game knows it.
struct MPObject : SharedObject {
    int objectId = 0;
    Ref<SpecialObject> specialObject; // while its piece of the world is loaded
    bool statusReceived = false;      // since then
    float lastChangeTime = -1000;     // seconds; when its status changed before the player's eyes

    bool HasJustChanged() const;
};

/// The things of the world that all players of an online game share. The server owns their states; what the player does
/// to one is only asked for, and seen when the answer comes.
class MPObjects : public Component {
public:
    static inline Ref<MPObjects> Instance;

    static constexpr int Count = SharedObject::Count;
    std::vector<MPObject> mpObjects; // by number

    static bool ValidObject(int objectId) { return objectId >= 0 && objectId < Count; }
    void ObjectStatusChanged(int objectId, int status);
    void ObjectLoaded(SpecialObject &object);
    void ObjectUnloaded(SpecialObject &object);
    void ApplyObjectStatus(int objectId, bool instant);

private:
    void OnCreated() override;
};

}
