/*
 * Creates people from a look, a list of numbers that starts with the skeleton's kind, and finds
 * finished ones whose meshes or pictures can be worn again. The CreateCharacter overloads lead to
 * one that gets an instance, hands it to CharacterGenerator and notes the look in its record.
 * Instances come from the pool in characterConfigsCache or are copied from characterConfigs;
 * CacheCharacter puts them into the pool. The Find methods search only the list characters, so
 * somebody in the pool is not offered as a match.
 */
#include "appearance/characters_manager.h"

#include "appearance/character_generator.h"
#include "appearance/generated_character_assets.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "player/character_info.h"

#include <algorithm>
#include <optional>

namespace game {

namespace {

using Assets = std::shared_ptr<GeneratedCharacterAssets>;
using References = std::vector<AssetReferencePtr>;

// One piece that is no number voids the whole look: "0,5,12" gives three numbers, "0,x,12" gives
// none.
std::optional<CharactersManager::Look> ReadLook(const std::string &text) {
    CharactersManager::Look look;
    for (const std::string &piece : Split(text, ',')) {
        const std::optional<int> number = ReadInt(piece);
        if (!number) return std::nullopt;
        look.push_back(*number);
    }
    return look;
}

// Order plays no part, and an empty first list is contained in whatever the second holds.
bool ContainsAllReferences(const References &some, const References &all) {
    return std::all_of(some.begin(), some.end(),
        [&](const AssetReferencePtr &one) { return std::find(all.begin(), all.end(), one) != all.end(); });
}

bool SameReferences(const References &a, const References &b) {
    return a.size() == b.size() && ContainsAllReferences(a, b);
}

}

void CharactersManager::OnCreated() {
    // A second manager removes its own object and leaves before it can take the first one's place.
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
    Object().SurviveSceneChanges();
}

// Making characters

CharacterInfo *CharactersManager::CreateCharacter(
    const std::string &data, CharacterConfigType configType, bool combine, bool fast, bool fpsHands) {
    return CreateCharacter(data, configType, combine, fast, Scenes::Main(), fpsHands);
}

CharacterInfo *CharactersManager::CreateCharacter(
    const std::string &data, CharacterConfigType configType, bool combine, bool fast, Scene &scene, bool fpsHands) {
    // An unreadable text ends here with no character, so callers have to expect null.
    const std::optional<Look> look = ReadLook(data);
    if (!look) {
        Log::Error("A character's look could not be read");
        return nullptr;
    }
    return CreateCharacter(*look, configType, combine, fast, scene, fpsHands);
}

CharacterInfo *CharactersManager::CreateCharacter(
    const Look &data, CharacterConfigType configType, bool combine, bool fast, Scene &scene, bool fpsHands) {
    // The two constants are giveWeapon and freeAddressables. Note that fpsHands stands before them
    // here, and the scene comes last as a pointer.
    return CreateCharacter(data, configType, combine, fast, fpsHands, false, true, &scene);
}

CharacterInfo *CharactersManager::CreateCharacter(const Look &data, CharacterConfigType configType, bool combine,
    bool fast, bool fpsHands, bool giveWeapon, bool freeAddressables, Scene *scene) {
    // A look that names no known skeleton is a man's.
    Look look = data.empty() ? CharacterGenerator::DefaultLook(SkeletonType::Male) : data;
    if (look.front() != static_cast<int>(SkeletonType::Female)) look.front() = static_cast<int>(SkeletonType::Male);
    CharacterInfo *character =
        GetCharacterInstance(static_cast<SkeletonType>(look.front()), configType, scene ? *scene : Scenes::Main());
    // Nothing has been queued or noted yet when no instance could be had.
    if (!character) return nullptr;
    Tell(&CharacterGenerator::GenerateCharacter, look, *character, combine, fast, fpsHands, giveWeapon,
        freeAddressables);
    // A record that exists already is kept and overwritten. FindComplete passes it over until
    // GenerationComplete holds, so the look can be noted before it is worn.
    if (!character->generatedData) character->generatedData = std::make_shared<GeneratedCharacterAssets>();
    character->generatedData->data = look;
    character->generatedData->combined = combine;
    std::vector<std::string> numbers;
    for (int number : look)
        numbers.push_back(ToText(number));
    // Written in the form that ReadLook takes, with the skeleton already corrected: 0, 5 and 12
    // become "0,5,12".
    character->dataString = Join(numbers, ",");
    return character;
}

CharacterInfo *CharactersManager::GetCharacterInstance(
    SkeletonType skeletonType, CharacterConfigType configType, Scene &scene) {
    const auto gone = [](const Ref<CharacterInfo> &one) { return !one; };
    // Destroyed characters must leave both lists first, because the search of the pool below
    // dereferences each entry.
    std::erase_if(characters, gone);
    std::erase_if(characterConfigsCache, gone);
    const auto fits = [=](const auto &one) { return one.skeletonType == skeletonType && one.configType == configType; };
    const auto pooled = std::find_if(characterConfigsCache.begin(), characterConfigsCache.end(),
        [&](const Ref<CharacterInfo> &one) { return fits(*one); });
    if (pooled != characterConfigsCache.end()) {
        // Copied before the erase, which makes the iterator invalid.
        const Ref<CharacterInfo> character = *pooled;
        characterConfigsCache.erase(pooled);
        character->Initialize();
        characters.push_back(character);
        // Keeps FindComplete from offering this character's record before the new look is
        // finished.
        character->SetGenerationComplete(false);
        return character.Get();
    }
    const auto config = std::find_if(characterConfigs.begin(), characterConfigs.end(), fits);
    if (config == characterConfigs.end()) {
        Log::Error("There is no character of kind {}", static_cast<int>(configType));
        return nullptr;
    }
    // The scene matters only here, for a fresh copy; one from the pool returns above.
    auto &character = config->character.Copy(nullptr, Zero, NoRotation, &scene).Need<CharacterInfo>();
    character.Initialize();
    character.DeleteCharacter(); // hidden and bare until it is dressed and placed
    characters.emplace_back(character);
    return &character;
}

void CharactersManager::CacheCharacter(CharacterInfo &character) {
    // A character that still counts as complete is refused and stays in characters.
    if (character.GenerationComplete()) {
        Log::Error("Failed to cache character! Use DeleteCharacter from CharacterInfo!");
        return;
    }
    const auto found = std::find(characters.begin(), characters.end(), &character);
    // One that is not in characters, such as one that is in the pool already, is ignored, so it
    // cannot enter the pool twice.
    if (found == characters.end()) return;
    characters.erase(found);
    characterConfigsCache.emplace_back(character);
}

bool CharactersManager::ValidBaseCharacter(int index) const { return index >= 0 && index < baseCharacterConfigs; }
// The numbers must agree in order as well as in value. A missing look matches nothing, not even
// another missing one.
bool CharactersManager::MatchingCustomizations(const Look *a, const Look *b) { return a && b && *a == *b; }

// What can be worn a second time

template <class Test> Assets CharactersManager::FindComplete(const GeneratedCharacterAssets &assets, Test test) const {
    // The first match in list order wins. It must agree in combined too, since a look made into
    // one mesh and one left in parts are not interchangeable.
    for (const Ref<CharacterInfo> &character : characters) {
        if (!character || !character->GenerationComplete() || !character->generatedData) continue;
        if (character->generatedData->combined == assets.combined && test(*character->generatedData))
            return character->generatedData;
    }
    return nullptr;
}

// Asks for the very same numbers. With requireHands, a match that has no handsMesh is passed over
// and the search goes on.
Assets CharactersManager::FindDuplicate(const GeneratedCharacterAssets &assets, bool requireHands) {
    return FindComplete(assets, [&](const GeneratedCharacterAssets &one) {
        return MatchingCustomizations(&one.data, &assets.data) && (!requireHands || one.handsMesh);
    });
}

// Leaves the comparison to SamePlaces of the finished record; the looks themselves may differ.
Assets CharactersManager::FindMeshesDuplicate(const GeneratedCharacterAssets &assets) {
    return FindComplete(assets, [&](const GeneratedCharacterAssets &one) { return one.SamePlaces(assets); });
}

// Exact wants the same pictures in whatever order. Otherwise an atlas that holds more will do: A
// and B are served by an atlas of A, B and C, while a record without an atlas never fits.
Assets CharactersManager::FindTexturesDuplicate(const GeneratedCharacterAssets &assets, bool exact) {
    return FindComplete(assets, [&](const GeneratedCharacterAssets &one) {
        return exact ? SameReferences(assets.textureReferences, one.textureReferences)
                     : one.atlas && ContainsAllReferences(assets.textureReferences, one.atlas->textureReferences);
    });
}

}
