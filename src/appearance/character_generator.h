#pragma once

#include "core/game.h"

#include <functional>

namespace game {

class CharacterInfo;

/// One character that waits for its looks.
struct WaitingCharacter {
    std::vector<int> data;        // element 0 is the skeleton's kind
    Ref<CharacterInfo> character; // none: cancelled
    bool combine = false, fast = false, fpsHands = false, giveWeapon = false, freeAddressables = false;
};

/// Dresses characters, one after the other, those in a hurry first.
class CharacterGenerator : public Component {
public:
    static inline Ref<CharacterGenerator> Instance;

    /// Set with the scene: begins to put a look on. Done when the character's first renderer has a mesh.
    std::function<void(CharacterInfo &, const std::vector<int> &)> dress;
    std::vector<WaitingCharacter> generateQueue;

    void GenerateCharacter(const std::vector<int> &data, CharacterInfo &character, bool combine, bool fast,
        bool fpsHands, bool giveWeapon, bool freeAddressables);
    void CancelGeneration(CharacterInfo &character);
    int generateQueueCount() const { return static_cast<int>(generateQueue.size()); }

private:
    void OnCreated() override;
    void OnFrame() override;
    bool working = false; // on the first of the queue
};

}
