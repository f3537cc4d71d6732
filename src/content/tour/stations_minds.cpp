/*
 * Puts the player among characters that act for themselves and pictures how they behave: people in
 * the street after a shot, cops against his crew, and the reaper with his victim. Since they
 * decide for themselves, the stations wait for conditions rather than fixed times where the
 * outcome varies, and step in where chance could spoil it, by refilling health or felling enemies.
 * The first two stations start from the same crossing at noon. The third needs the Halloween
 * setting and puts it back to 0 at the end.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/grim_reaper_controller.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/areas.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/navigation.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "weapons/weaps_manager.h"
#include "world/sky_manager.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

namespace {

constexpr int Pistol = 1;

void StandAtCrossing(Tour &tour) {
    BeginAnew(tour);
    // Characters can't be given a place or find their way before the walkable ground is ready,
    // hence the long limit.
    tour.WaitUntil("the walkable ground", 600, Navigation::IsReady);
    Appear(tour, BusyCorner, {0, 296, 0});
    SkyManager::Instance->SetTime(12, true);
}

void TakePistol() {
    // Ammunition comes first, then the weapons are brought in line with the player's data, and
    // then the pistol can be selected.
    PlayerData::Instance->AdjustWeaponAmmo(Pistol, 60);
    WeapsManager::Instance->SyncWithTeamWeapons();
    WeapsManager::Instance->SelectWeapon(Pistol, true, false);
}

// The two pictures before the shot show the street at ease, for comparison. Of the later ones, the
// last comes 2 + 8 = 10 seconds after the first.
void WatchStreet(Tour &tour) {
    StandAtCrossing(tour);
    tour.Wait(6);
    tour.Picture("crossing", "a crossing at noon");
    tour.Wait(4);
    tour.Picture("crossing-later", "four seconds later");

    TakePistol();
    tour.Wait(1);
    tour.Hold("Fire", 0.3f);
    tour.Wait(0.6f);
    tour.Picture("startled", "a shot: they start");
    tour.Wait(2);
    tour.Picture("panic", "the street in panic");
    tour.Wait(8);
    tour.Picture("deserted", "ten seconds later");
}

/// Two cops against the player and his crew. One of them falls, and gets up again.
void FightWithCrew(Tour &tour) {
    StandAtCrossing(tour);
    ActorsManager &actors = *ActorsManager::Instance;
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    CharacterInfo &player = *GameManager::Instance->playerCharacterInfo;
    const Vec3 here = player::Place();
    Ref<AICharacter> cop;
    for (const float yaw : {300.0f, 335.0f}) {
        // Aims 30 ahead in the given direction, then takes the nearest walkable point within 15
        // where civilians may spawn, so that no cop starts inside a house. Adding 180 to the yaw
        // turns him back towards the player: 300 becomes 480, which is 120.
        const NavPoint place =
            Navigation::Nearest(here + FromAngles(0, yaw, 0) * Forward * 30.0f, 15, AreaBit(area::CivilianSpawn));
        // The variable keeps the last cop, the one at 335 degrees, and the camera is turned to him
        // later.
        cop = actors.SpawnPed(CharacterConfigType::StreetCop, place.position, {0, yaw + 180, 0});
    }
    tour.Wait(1);
    actors.AlertPeds(&player, here, true);
    tour.Wait(4);
    LookAt(cop->Position() + Up);
    tour.Wait(0.5f);
    tour.Picture("fight", "cops shoot, the crew shoots back");
    const float joinsIn = Time::Now() + 30; // more cops may come than the crew can stand
    // The condition also acts whenever it is checked: it refills the player's health, and after 30
    // seconds it fells the living enemies. It walks over a copy of the list because a death may
    // change the list itself. Enemies that are gone, inactive or dead don't count, so an empty
    // list ends the fight at once.
    tour.WaitUntil("the fight to end", 120, [&] {
        GameManager::Instance->SetPlayerHealth(100, 100);
        if (Time::Now() > joinsIn)
            for (const Ref<CharacterInfo> &enemy : std::vector(crew.playerEnemies))
                if (enemy && enemy->IsAlive()) enemy->health->TakeDamage(500, Zero, nullptr, true);
        return std::none_of(crew.playerEnemies.begin(), crew.playerEnemies.end(),
            [](const Ref<CharacterInfo> &enemy) { return enemy && enemy->Object().IsActive() && enemy->IsAlive(); });
    });
    Singleplayer::Instance->ClearWantedLevel(false, false);
    tour.Wait(1.5f); // the last ones fall
    tour.Picture("fight-won", "the fight is over");

    Player3RDCharacter &fallen = *crew.playerCharacters.at(1);
    // He may have fallen in the fight already; then he is left as he is.
    if (fallen.characterInfo->IsAlive()) fallen.characterInfo->health->TakeDamage(500, Zero, nullptr, true);
    tour.Wait(3);
    // He may lie against a wall, and more cops may come: then from another side
    for (int side = 0; side < 6 && !fallen.characterInfo->IsAlive(); ++side) {
        // Wanted level, chasing cops and remaining enemies are cleared in every round, as a new
        // attack would break off the reviving.
        Singleplayer::Instance->ClearWantedLevel(false, false);
        actors.ClearChasingCops();
        for (const Ref<CharacterInfo> &enemy : std::vector(crew.playerEnemies))
            if (enemy && enemy->IsAlive()) enemy->health->TakeDamage(500, Zero, nullptr, true);
        GameManager::Instance->SetPlayerHealth(100, 100);
        FP_WeaponList::Instance->SetMedKit(3);
        // Each round stands 60 degrees further round him, at a distance of 1.25: 70 degrees at
        // first, then 130, and 370, which is 10, in the sixth.
        const Vec3 beside = FromAngles(0, 70 + 60 * static_cast<float>(side), 0) * Forward * 1.25f;
        PlayerPosition::Instance->SetPlayerPosition(fallen.Position() + beside + Up * 1.1f, false, false);
        LookAt(fallen.Position());
        tour.Wait(0.2f);
        if (side == 0) tour.Picture("fallen", "one of the crew lies there, and can be revived");
        tour.Wait(4);
        // Without the button he can't be revived from here, and the next round tries another side.
        // Once he lives, the loop ends.
        if (tour.Shows("Hold button")) {
            LookAt(fallen.Position()); // a car may have pushed him aside
            tour.Wait(0.2f);
            tour.Hold("Hold button", 6);
        }
        tour.Wait(0.8f);
    }
    // Stands 2.5 in front of him, along his own forward axis, so that the picture shows his face.
    PlayerPosition::Instance->SetPlayerPosition(
        fallen.Position() + fallen.Object().ForwardAxis() * 2.5f + Up * 1.1f, false, false);
    LookAt(fallen.Position() + Up);
    tour.Wait(0.2f);
    tour.Picture("revived", "he stands again");
    // Checked after the picture, which then shows how he lies if all six sides have failed.
    if (!fallen.characterInfo->IsAlive()) throw std::runtime_error("he was not revived");
}

void MeetReaper(Tour &tour) {
    // Has to be set before the game begins anew, as the reaper belongs to these decorations.
    Settings::SetInt("halloweenDecorations", 1);
    BeginAnew(tour);
    ComeToHouse(tour, Mansion);
    tour.Tap("Door handle");
    tour.Wait(1.5f);
    GrimReaperController &reaper = *GrimReaperController::Instance;
    // Besides measuring the distance, each call puts the reaper's hit points back to 100, both in
    // his own field and in his health.
    const auto far = [&] {
        reaper.hitPoints = 100; // the crew would drive him away
        reaper.characterHealth->SetHealth(reaper.hitPoints);
        return Distance(reaper.Position(), player::Place());
    };
    // The distance is asked last, so his health is refilled only once he has appeared and has a
    // victim. The next wait calls it at each check.
    tour.WaitUntil("the reaper", 120, [&] { return reaper.appeared && reaper.victim && far() < 7; });
    LookAt(reaper.Position() + Up * 1.2f);
    tour.Wait(0.1f);
    tour.Picture("reaper", "the reaper has found his victim");
    tour.WaitUntil("his blow", 30, [&] { return far() < 3; });
    LookAt(reaper.Position() + Up * 1.2f);
    tour.Wait(0.4f);
    tour.Picture("reaper-strikes", "he strikes");
    Settings::SetInt("halloweenDecorations", 0);
}

const Tour::Station streetStation{92, "street life", WatchStreet};
const Tour::Station fightStation{94, "crew fight", FightWithCrew};
const Tour::Station reaperStation{1115, "reaper", MeetReaper};

}

}
