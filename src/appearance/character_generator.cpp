#include "appearance/character_generator.h"

#include "appearance/generated_character_assets.h"
#include "engine/graphics.h"
#include "player/character_info.h"

#include <algorithm>

namespace game {

void CharacterGenerator::OnCreated() {
    if (Instance && Instance != this)
        Object().Destroy();
    else
        Instance = *this;
}

void CharacterGenerator::GenerateCharacter(const std::vector<int> &data, CharacterInfo &character, bool combine,
    bool fast, bool fpsHands, bool giveWeapon, bool freeAddressables) {
    generateQueue.push_back({data, character, combine, fast, fpsHands, giveWeapon, freeAddressables});
}

void CharacterGenerator::CancelGeneration(CharacterInfo &character) {
    const auto found = std::find_if(generateQueue.begin(), generateQueue.end(),
        [&](const WaitingCharacter &one) { return one.character == &character; });
    if (found != generateQueue.end()) found->character = nullptr;
}

void CharacterGenerator::OnFrame() {
    while (!generateQueue.empty()) {
        if (!working) {
            const auto hurried = std::find_if(
                generateQueue.begin(), generateQueue.end(), [](const WaitingCharacter &one) { return one.fast; });
            if (hurried != generateQueue.end()) std::rotate(generateQueue.begin(), hurried, hurried + 1);
        }
        const WaitingCharacter now = generateQueue.front();
        if (now.character) {
            CharacterInfo &character = *now.character;
            if (!working) dress(character, now.data);
            working = true;
            if (character.renderers.empty() || !character.renderers.front()->mesh) return; // still being made
            if (now.fpsHands && character.generatedData) character.handsMesh = character.generatedData->handsMesh;
        }
        working = false;
        generateQueue.erase(generateQueue.begin());
        if (now.character) now.character->SetGenerationComplete(true);
        if (!now.fast) return;
    }
}

}
