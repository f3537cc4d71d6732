/*
 * Registers a template for each listed kind of character in both skeletons, and gives the pool its
 * ragdoll, handcuffs and held things. The templates lead to BuildCast, which builds the common
 * body and adds what the kind needs. CastCharacters also fills the clothes catalogue and, if there
 * is player data, lets MenuClothes load the player's outfits early and release them later.
 * FillPool works on its own.
 */
#include "content/people/casting.h"

#include "content/people/catalogue.h"
#include "content/people/characters.h"
#include "content/people/minds.h"
#include "content/scenes/ground_spot.h"
#include "content/vehicles/drivers.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "characters/player_teammate_ai.h"
#include "core/player_data.h"
#include "houses/house_interior_ai.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/sync_player_controlled_position.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/teammate_self_heal.h"
#include "weapons/character_weapon_info.h"
#include "weapons/character_weapons.h"
#include "world/pool_manager.h"

namespace content {

namespace {

using Kind = CharacterConfigType;

constexpr Kind Kinds[] = {Kind::Player3RD, Kind::MainMenu, Kind::Civilian, Kind::StreetCop, Kind::SWAT, Kind::FBI,
    Kind::Security, Kind::RobberGangster, Kind::RobberMedium, Kind::RobberRifle, Kind::HeistActorAggresive,
    Kind::HeistActorScared, Kind::MPHeistActor, Kind::MultiPlayer, Kind::Selection};

// These kinds keep the empty entries in their weapon list, and of them only Player3RD is given a
// mind.
bool IsPlayers(Kind kind) {
    return kind == Kind::Player3RD || kind == Kind::MainMenu || kind == Kind::MultiPlayer || kind == Kind::Selection;
}

/// The body in which others see the player, or a teammate of his.
void AddMember(SceneObject &root) {
    root.Add<PlayerTeammateAI>();
    root.Add<TeammateSelfHeal>();
    root.Add<HouseInteriorAI>();
    // Added before Player3RDCharacter, which is handed a reference to it, and switched off from
    // the start.
    auto &sync = root.Add<SyncPlayerControlledPosition>([](auto &one) { one.SetEnabled(false); });
    root.Add<Player3RDCharacter>([&](Player3RDCharacter &member) {
        member.syncPosition = sync;
        member.cameraFocus = root.AddChild("Camera focus", {0, 1, 0});
    });
}

void BuildCast(SceneObject &root, SkeletonType skeleton, Kind kind) {
    // Comes first, as the steps below add to this body and the last one needs its
    // CharacterWeapons.
    BuildCharacter(root, skeleton, kind);
    if (kind == Kind::Player3RD) AddMember(root);
    if (kind == Kind::MainMenu || kind == Kind::Selection) DarkenGround(root, {0.5f, 0.42f});
    if (kind == Kind::MultiPlayer) root.Add<MPCharacterIdentity>();
    if (kind == Kind::Player3RD || !IsPlayers(kind)) GiveMind(root, kind);
    // Players' weapons stand in the catalogue's order. The others are told to take their first, second, third or any.
    if (!IsPlayers(kind))
        std::erase_if(root.Get<CharacterWeapons>()->availableWeapons,
            [](const Ref<CharacterWeaponInfo> &weapon) { return !weapon; });
}

/// The player's own six stand in the menu. Their clothes are made while its stage is built, before anybody else's.
class MenuClothes : public Component {
    // A part is noted once for each time LoadParts hands it out, even if two slots wear the same,
    // so PutAway releases it just as often. CastCharacters adds this component only where
    // PlayerData exists and beside the generator it asks.
    void OnStart() override {
        for (int team : {Number(Team::Robbers), Number(Team::Cops)})
            for (int slot = 0; slot < PlayerData::Instance->CustomCharactersCount(team); slot++)
                for (const AssetReferencePtr &part :
                    Get<CharacterGenerator>()->LoadParts(PlayerData::Instance->GetCustomCharacterData(team, slot)))
                    parts.push_back(part);
        Start(PutAway());
    }
    Routine PutAway() {
        co_await Seconds(10); // they are worn by then
        for (const AssetReferencePtr &part : parts)
            if (part) AddressablesManager::Instance->ReleaseAddressable(part);
        Destroy();
    }

    std::vector<AssetReferencePtr> parts;
};

}

void CastCharacters(SceneObject &managers) {
    CharactersManager *manager = managers.Get<CharactersManager>();
    CharacterGenerator *generator = managers.Get<CharacterGenerator>();
    if (!manager || !generator) return;
    for (Kind kind : Kinds) {
        for (SkeletonType skeleton : {SkeletonType::Male, SkeletonType::Female}) {
            // Skeleton and kind are captured by value, so a template does not depend on the loop
            // variables that are gone after the loop.
            manager->characterConfigs.push_back(
                {skeleton, kind, Template("Character", [=](SceneObject &root) { BuildCast(root, skeleton, kind); })});
        }
    }
    // Done before MenuClothes is added, which asks this generator for its parts.
    BuildCatalogue(*generator);
    if (PlayerData::Instance) managers.Add<MenuClothes>();
    DressDrivers(managers);
}

void FillPool(PoolManager &pool) {
    pool.ragdoll = RagdollTemplate();
    pool.maleHandcuffs = HandcuffsTemplate(SkeletonType::Male);
    pool.femaleHandcuffs = HandcuffsTemplate(SkeletonType::Female);
    for (SkeletonType skeleton : {SkeletonType::Male, SkeletonType::Female}) {
        // Makes four entries, one for each thing and skeleton. They are appended, so a second call
        // on the same pool would double them, while the three templates above would just be
        // replaced.
        for (AnimObjType type : {AnimObjType::Microphone, AnimObjType::Smartphone})
            pool.characterAnimObjTemplates.push_back({type, skeleton, HeldThingTemplate(type, skeleton)});
    }
}

}
