/*
 * Sets up a plain with the managers, pools, spawn places and walkable ground that the player's
 * crew needs. The constructor leaves the crew without a team; a test calls Gather to choose one
 * and wait for the characters, and only then uses Member. Further characters and hits can be made
 * by hand with Somebody and Hitting.
 */
#pragma once

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "characters/actors_manager.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "characters/waiting_spots.h"
#include "content/people/casting.h"
#include "core/addressables_manager.h"
#include "core/areas.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "support/street.h"
#include "weapons/shooting_controller.h"
#include "world/pool_manager.h"

using namespace game;

/// The player with his crew of three on the plain.
class Crew : public Street {
protected:
    Crew() {
        CharactersManager::Instance = nullptr; // the street's only stand in
        CharacterGenerator::Instance = nullptr;
        PoolManager::Instance = nullptr;
        SceneObject &managers = SceneObject::New("Managers");
        managers.Add<CharactersManager>();
        managers.AddChild("Assets").Add<AddressablesManager>();
        managers.Add<CharacterGenerator>();
        content::CastCharacters(managers);
        SceneObject::New("Pools").Add<PoolManager>();
        content::FillPool(*PoolManager::Instance);
        Physics::SetLayersMeet(layer::Ragdoll, layer::Character, false);
        single = &managers.Add<Singleplayer>();
        managers.Add<ActorsManager>([](ActorsManager &actors) {
            actors.streetCopModels = {"0,1", "0,2"};
            actors.civilianModels = {"0,3", "1,4"};
            actors.securityModels = {"0,5"};
        });
        crew = &managers.Add<SinglePlayerCharacters>();
        GameController::Instance->soundsAudioSource = managers.Add<SoundSource>();
        // The ground is at height 3, so the spawns are 5 cm above it. The third, at x = 300, lies
        // far outside the pavement, which ends at 60.
        for (float x : {-4.0f, 4.0f, 300.0f})
            crew->robberSpawns.emplace_back(SceneObject::New("Spawn", &managers)).Get()->SetPosition({x, 3.05f, 2});
        crew->copSpawns = crew->robberSpawns;
        MakeWalkable();
        PassFrame();
    }
    // The navigation is shared by the whole program, so this pavement would otherwise remain for
    // the next test.
    ~Crew() override { Navigation::Clear(); }

    /// A pavement of 120 × 120 m, less the walls.
    static void MakeWalkable(const std::vector<NavSource::Region> &walls = {}) {
        constexpr float Half = 60, Ground = 3; // metres
        NavSource source;
        source.regions = walls;
        // One square of four corners, cut along its diagonal into the triangles 0, 1, 2 and 0, 2,
        // 3.
        source.surfaces.push_back(
            {{{-Half, Ground, -Half}, {-Half, Ground, Half}, {Half, Ground, Half}, {Half, Ground, -Half}},
                {0, 1, 2, 0, 2, 3}, area::CivilianSpawn});
        Navigation::Build(source);
        // Lets the work handed to other threads finish before a test relies on the new ground.
        Jobs::WaitForAll();
        PassFrame();
    }

    void Gather(Team team) {
        GameManager::Instance->playerTeam = team;
        single->SetPlayerTeam(team);
        // Gives up after 200 frames, so characters that never get ready fail the test instead of
        // hanging it. The ASSERT below leaves only Gather; the calling test goes on unless it
        // checks for the failure itself.
        for (int i = 0; i < 200 && !crew->CharactersReady(); i++) {
            PassFrame();
            Jobs::WaitForAll();
        }
        ASSERT_TRUE(crew->CharactersReady());
        crew->RespawnPlayerCharacters(PlayerPosition::Instance->GetPlayerPosition());
        GameManager::Instance->SetPlayerHealth(100, 100);
        Pass(0.5f);
    }

    Player3RDCharacter &Member(int id) { return *crew->playerCharacters.at(static_cast<std::size_t>(id)); }
    CharacterInfo &Somebody(CharacterConfigType kind, Vec3 where, float yaw = 0) {
        CharacterInfo &made =
            *CharactersManager::Instance->CreateCharacter(std::vector{0, 1}, kind, true, true, Scenes::Main(), false);
        made.Initialize();
        // Placed before it is made active, so that whatever starts with activation finds it where
        // it belongs.
        made.Object().SetPose(where, FromAngles(0, yaw, 0));
        made.Object().SetActive(true);
        return made;
    }
    static TargetHitInfo Hitting(SceneObject &target, float damage, float distance = 1) {
        TargetHitInfo hit;
        hit.transform = target;
        hit.point = target.Position();
        // Takes the plain distance but stores its square: 3 becomes 9.
        hit.sqrDistance = distance * distance;
        hit.damage = damage;
        return hit;
    }
    static CharacterInfo &Player() { return *GameManager::Instance->playerCharacterInfo; }

    // Both are components of the Managers object, which owns them; the constructor only keeps
    // their addresses.
    Singleplayer *single = nullptr;
    SinglePlayerCharacters *crew = nullptr;
};
