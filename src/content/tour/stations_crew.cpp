#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "weapons/weaps_manager.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

/// Both teams seen from outside, a fall, and the teammate who goes on.
static void PlayWithCrew(Tour &tour) {
    BeginAnew(tour, "Cops");
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("cop-outside", "a cop on the street, seen from behind him");

    BeginAnew(tour, "Robbers");
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("robber-outside", "a robber on the street, seen from behind him");

    GameManager::Instance->playerCharacterInfo->health->TakeDamage(500, {120, 30, 60}, nullptr, true);
    tour.Wait(0.5f);
    tour.Picture("fall", "he falls");
    tour.Wait(2.5f);
    tour.Picture("down", "he lies, the crew can go on");

    tour.Tap("Take control");
    tour.WaitUntil("the next of the crew to go on", 5, [] { return player::Lives(); });
    tour.Wait(0.5f);
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("teammate", "the next of the crew plays on");
}

namespace {

/// The nearest passer-by of that kind, who stops, met face to face from so many metres.
CharacterInfo &Meet(Tour &tour, CharacterConfigType kind, float metres) {
    AICharacter *nearest = nullptr;
    tour.WaitUntil("somebody like that in the streets", 120, [&] {
        const Vec3 here = player::Place();
        for (const Ref<AICharacter> &person : ActorsManager::Instance->activePeds)
            if (person->characterInfo->configType == kind && person->characterInfo->IsAlive() &&
                (!nearest || SquaredDistance(person->Position(), here) < SquaredDistance(nearest->Position(), here)))
                nearest = person.Get();
        return nearest != nullptr;
    });
    nearest->MakeIdle();
    const Vec3 chest = nearest->Position() + Up * 1.2f;
    float yaw = YawOf(nearest->Rotation());
    const auto ahead = [&] { return FromAngles(0, yaw, 0) * Forward; };
    for (int turn = 0; turn < 7 && Physics::Ray(chest, ahead(), metres + 0.5f, Bits(layer::Default)); turn++)
        yaw += 45; // no hedge or wall between them
    PlayerPosition::Instance->SetPlayerPosition(nearest->Position() + ahead() * metres, {0, yaw + 180, 0}, true, false);
    return *nearest->characterInfo;
}

/// At the chest: a kerb may stand between them, or have pushed the player aside.
void AimAt(const CharacterInfo &person) {
    constexpr float Chest = 1.1f, Eyes = 0.65f; // metres above his feet, and above the player's middle
    const Vec3 here = player::Place(), way = person.Position() - here;
    PlayerPosition::Instance->SetPlayerPosition(here, {0, YawOf(LookRotation(Flat(way))), 0}, true, false);
    PlayerController::Instance->fP_CameraLook->rotationY =
        glm::degrees(std::atan2(way.y + Chest - Eyes, Length(Flat(way))));
}

}

/// A passer-by is handcuffed by a cop, a cop is shot by a robber, and somebody stands in a car's way.
static void MeetPeople(Tour &tour) {
    WeapsManager *weapons = nullptr;
    BeginAnew(tour, "Cops");
    Appear(tour, BusyCorner, {0, 296, 0});
    Meet(tour, CharacterConfigType::Civilian, 1.6f);
    weapons = PlayerController::Instance->weapsManager.Get();
    weapons->SelectWeapon(weapon::Handcuffs, true, false);
    PlayerController::Instance->fP_CameraLook->rotationY = -32; // he will kneel
    tour.Wait(1);
    tour.Press("Fire", 1);
    tour.Wait(2);
    tour.Picture("surrender", "a passer-by holds still for the handcuffs");
    tour.Wait(3);
    tour.Release(1);
    tour.Wait(0.5f);
    tour.Picture("handcuffed", "he wears them");

    BeginAnew(tour, "Robbers");
    Appear(tour, BusyCorner, {0, 296, 0});
    CharacterInfo &cop = Meet(tour, CharacterConfigType::StreetCop, 2.5f);
    weapons = PlayerController::Instance->weapsManager.Get();
    PlayerData::Instance->AdjustWeaponAmmo(1, 60);
    weapons->SelectWeapon(1, true, false);
    tour.Wait(1);
    AimAt(cop);
    tour.Wait(0.5f);
    tour.Picture("cop-in-the-street", "a cop on his beat");
    for (int burst = 0; burst < 12 && cop.IsAlive(); ++burst) { // he does not stand still for it
        AimAt(cop);
        tour.Hold("Fire", 0.6f);
    }
    tour.Wait(1);
    tour.Picture("shot", "he was shot");
    if (cop.IsAlive()) throw std::runtime_error("the shots did not reach him");
}

const Tour::Station crewStation{70, "crew", PlayWithCrew};
const Tour::Station peopleStation{90, "people", MeetPeople};

}
