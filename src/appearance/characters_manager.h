/*
 * Declares the one owner of characters, reached through the static Instance. A look comes in as
 * text or as numbers through the CreateCharacter overloads, and the Find methods take one
 * character's generated assets and hand back shared ones to use again. The characters list has a
 * second reader: CharacterGeneratorCache::Clean counts uses from it, so whatever is worn by
 * somebody missing from that list loses its count there.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class GeneratedCharacterAssets;

/// Makes characters from templates and keeps those that are done with.
class CharactersManager : public Component {
public:
    using Look = std::vector<int>;
    static inline Ref<CharactersManager> Instance;

    int lastCharacterId = 0;
    int baseCharacterConfigs = 2; // only their number is used
    struct Config {
        SkeletonType skeletonType;
        CharacterConfigType configType;
        Template character;
    };
    std::vector<Config> characterConfigs; // one for each pair of skeleton and kind in use
    // Clean skips empty entries in characters, so a reference there may outlive its character.
    std::vector<Ref<CharacterInfo>> characterConfigsCache, characters;

    CharacterInfo *CreateCharacter(
        const std::string &data, CharacterConfigType configType, bool combine, bool fast, bool fpsHands);
    // Here the scene is a pointer and may be left out; the overloads below need a real one.
    CharacterInfo *CreateCharacter(const Look &data, CharacterConfigType configType, bool combine, bool fast,
        bool fpsHands, bool giveWeapon, bool freeAddressables, Scene *scene = nullptr);
    CharacterInfo *CreateCharacter(
        const std::string &data, CharacterConfigType configType, bool combine, bool fast, Scene &scene, bool fpsHands);
    CharacterInfo *CreateCharacter(
        const Look &data, CharacterConfigType configType, bool combine, bool fast, Scene &scene, bool fpsHands);
    void CacheCharacter(CharacterInfo &character);
    // Counts up before returning, so the first number given is 1 and 0 can stand for no character.
    int CreateCharacterID() { return ++lastCharacterId; }
    bool ValidBaseCharacter(int index) const;
    static bool MatchingCustomizations(const Look *a, const Look *b);
    std::shared_ptr<GeneratedCharacterAssets> FindDuplicate(const GeneratedCharacterAssets &assets, bool requireHands);
    std::shared_ptr<GeneratedCharacterAssets> FindMeshesDuplicate(const GeneratedCharacterAssets &assets);
    std::shared_ptr<GeneratedCharacterAssets> FindTexturesDuplicate(const GeneratedCharacterAssets &assets, bool exact);

private:
    void OnCreated() override;
    CharacterInfo *GetCharacterInstance(SkeletonType skeletonType, CharacterConfigType configType, Scene &scene);
    template <class Test>
    std::shared_ptr<GeneratedCharacterAssets> FindComplete(const GeneratedCharacterAssets &assets, Test test) const;
};

}
