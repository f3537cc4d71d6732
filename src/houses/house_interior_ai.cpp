/*
 * Brings a crew member to the side of a house door where his target is.
 * GetHouseInteriorDestination goes by the target's height and by whether he is in a house himself,
 * and hands over to GoIn, GoOut or ComeDown. It has to be asked repeatedly: a door is chosen
 * first, then walked to, and passed once he is near targetPoint. Each passage ends in Arrive,
 * which clears the choices, while leftHouse outlives it for the way down from a balcony.
 */
#include "houses/house_interior_ai.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/ai_character_movement.h"
#include "characters/custom_agent.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "houses/door.h"
#include "houses/house_interiors_data.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "weapons/character_weapons.h"

#include <algorithm>

namespace game {

namespace {

constexpr float HousesLieBelow = -10; // the city lies above 0
constexpr float DoorReach = 2;        // metres
constexpr float ChoiceHolds = 5;      // seconds
constexpr float FarAway = 99999;

const HouseInteriorLayout *Layout(int interiorId) {
    const HouseInteriorsData &data = *HouseInteriorsData::Instance;
    const auto place = static_cast<std::size_t>(interiorId);
    return interiorId >= 0 && place < data.interiorData.size() ? &data.interiorData[place] : nullptr;
}
const HeistInteriorFixture &DoorOf(int interiorId, int door) {
    return Layout(interiorId)->doors.at(static_cast<std::size_t>(door));
}

}

void HouseInteriorAI::OnSetUp() {
    if (!character) character = Get<Player3RDCharacter>();
    if (character) character->houseInteriorAI = this;
}

Vec3 HouseInteriorAI::ExitDoorPosition(int interiorId, int door) {
    const HouseInteriorLayout &layout = *Layout(interiorId);
    return layout.ToWorld(layout.objects.at(static_cast<std::size_t>(DoorOf(interiorId, door).objectIndex)).position);
}
Vec3 HouseInteriorAI::ExitTeleportPosition(int interiorId, int door) {
    return Layout(interiorId)->ToWorld(DoorOf(interiorId, door).teleportPosition);
}
Quat HouseInteriorAI::ExitTeleportRotation(int interiorId, int door) {
    return FromAngles(DoorOf(interiorId, door).teleportRotation) * FromAngles(Layout(interiorId)->rotation);
}

bool HouseInteriorAI::Near(Vec3 point) const { return SquaredDistance(Position(), point) < DoorReach * DoorReach; }

bool HouseInteriorAI::Armed() const {
    const CharacterInfo &info = *character->characterInfo;
    return info.weapons && info.weapons->CurrentWeaponId() != 0;
}

// Heights from -10 to 0 count neither as house nor as city, so a target there starts no passage.
// Inside any house but Mansion the answer is then Handled, not NothingToDo.
Vec3 HouseInteriorAI::GetHouseInteriorDestination(Vec3 target) {
    const int inside = character->characterInfo->GetInteriorId();
    const bool inHouse = GameManager::IsHouseInterior(inside);
    if (target.y < HousesLieBelow && GameManager::Instance->PlayerInHouseInterior() != -1) {
        if (!inHouse) return GoIn();
    } else if (target.y > 0 && inHouse) {
        if (ChooseExitDoor(inside); exitIndex != -1) return GoOut(inside, target);
    }
    if (!inHouse && leftHouse != -1 && target.y > 0) return ComeDown(target);
    return inHouse && inside != Mansion ? Handled : NothingToDo;
}

Vec3 HouseInteriorAI::GoIn() {
    if (entryDoor && Near(targetPoint)) {
        const SceneObject &arrival = *entryDoor->teleport;
        const Vec3 spot = FindStandingSpot(arrival.Position(), arrival.Angles());
        if (spot == Zero) return NothingToDo;
        character->characterAI->aiCharacterMovement->SetInHouseInterior(true);
        // This point and the house are read before Arrive, because ResetState within it clears
        // entryDoor. An arrival point at z = 0 that faces +z gives a point to watch at z = -2.
        const Vec3 behind = arrival.Position() - arrival.ForwardAxis() * 2.0f;
        const Ref<game::InteriorConfig> house = entryDoor->interiorConfig;
        Arrive(spot, arrival.Rotation());
        character->characterInfo->SetInterior(house.Get());
        if (AIAggressive *fighter = character->characterAI->aiAggressive.Get(); fighter && Armed()) {
            fighter->AlwaysAim(true);
            fighter->SetLookTowards(behind);
        }
        return Handled;
    }
    // A choice holds for five seconds, then the doors are weighed again from where he stands by
    // then. Without a door, every call tries anew.
    if (!entryDoor || Time::Now() - entryDoorChoiceTime > ChoiceHolds)
        ChooseEntryDoor(GameManager::Instance->playerCharacterInfo->GetInterior());
    return entryDoor ? targetPoint : NothingToDo;
}

Vec3 HouseInteriorAI::GoOut(int interiorId, Vec3 target) {
    // Above 0 he is already up in the city though still entered as inside, so nearness to the door
    // is not asked for.
    if (!Near(targetPoint) && Position().y <= 0) return targetPoint;
    const int downstairs = DoorDownstairs(interiorId, ExitTeleportPosition(interiorId, exitIndex), target);
    return LeaveBy(interiorId, downstairs != -1 ? downstairs : exitIndex);
}

Vec3 HouseInteriorAI::LeaveBy(int interiorId, int door) {
    const Quat rotation = ExitTeleportRotation(interiorId, door);
    const Vec3 spot = FindStandingSpot(ExitTeleportPosition(interiorId, door), ToAngles(rotation));
    if (spot == Zero) return NothingToDo;
    character->characterAI->aiCharacterMovement->SetInHouseInterior(false);
    Arrive(spot, rotation);
    character->characterInfo->SetInterior(nullptr);
    if (character->characterAI->aiAggressive) character->characterAI->aiAggressive->AlwaysAim(false);
    // Kept so that ComeDown can pick another door of this house if he now stands off the
    // navigation mesh.
    leftHouse = interiorId;
    return Handled;
}

/// Who came out on a balcony goes back through the house when the others are down in the street.
Vec3 HouseInteriorAI::ComeDown(Vec3 target) {
    const CustomAgent *agent = character->characterAI->aiCharacterMovement->agent.Get();
    if (!agent || agent->IsOnNavMesh()) {
        leftHouse = -1;
        return NothingToDo;
    }
    // Up is added because DoorDownstairs takes it off again: a height of 4 is passed as 5 and
    // probed at 4.
    const int door = DoorDownstairs(leftHouse, Position() + Up, target);
    return door == -1 ? NothingToDo : LeaveBy(leftHouse, door);
}

void HouseInteriorAI::Arrive(Vec3 spot, Quat rotation) {
    character->Object().SetPose(spot, rotation);
    ResetState();
}

// With entryDoor gone, GoIn chooses at its next call. leftHouse is not touched, since ComeDown
// needs it after the arrival.
void HouseInteriorAI::ResetState() {
    targetPoint = Random::Shared().InSphere(); // nobody is near it
    exitIndex = -1;
    entryDoor = lastEntryDoor = nullptr;
    unreachableDoors.clear();
    entryDoorChoiceTime = 0;
    path.corners.clear();
}

// Each pass takes the best door not yet known as unreachable and looks for a path to it; a failure
// puts that door on the list, and the next pass tries the runner-up. When it ends without a door,
// entryDoor is null and GoIn answers NothingToDo.
void HouseInteriorAI::ChooseEntryDoor(game::InteriorConfig *interior) {
    entryDoor = nullptr;
    entryDoorChoiceTime = Time::Now();
    unreachableDoors.clear();
    if (!interior) return;
    for (std::size_t pass = 0; pass < interior->exteriorDoors.size(); ++pass) {
        Door *best = nullptr;
        float least = FarAway;
        for (const Ref<Door> &door : interior->exteriorDoors) {
            if (!door || std::find(unreachableDoors.begin(), unreachableDoors.end(), door) != unreachableDoors.end())
                continue;
            // Height counts extra: a door 10 metres off on his own level scores 10, one 7 metres
            // off but 3 metres higher scores 7 + 2 * 3 = 13.
            const float score =
                Distance(Position(), door->Position()) + 2 * std::abs(Position().y - door->Position().y);
            if (score >= least) continue;
            least = score;
            best = door.Get();
        }
        if (!best) return;
        // targetPoint still holds the end of the path found last time. Clearing lastEntryDoor
        // makes the following choice search again, so one path is reused only once.
        if (lastEntryDoor == best) { // the way to it is known
            entryDoor = best;
            lastEntryDoor = nullptr;
            return;
        }
        const CustomAgent *agent = character->characterAI->aiCharacterMovement->agent.Get();
        if (!agent || !agent->IsOnNavMesh() || Near(best->Position())) { // as on a balcony
            entryDoor = lastEntryDoor = best;
            targetPoint = best->Position();
            return;
        }
        const NavPoint before = Navigation::Nearest(best->Position(), 1);
        if (!before || !Navigation::FindPath(Position(), before.position, path) || path.corners.size() < 2) {
            unreachableDoors.emplace_back(*best);
            continue;
        }
        constexpr float NearEnough = 5; // squared metres
        // A path may stop short. Its end must lie within the root of 5, about 2.24 metres, of the
        // door, or the choice ends here with none.
        if (SquaredDistance(path.corners.back(), best->Position()) >= NearEnough) return;
        entryDoor = lastEntryDoor = best;
        // He walks to the path's end and not to the door itself, and GoIn measures nearness from
        // there too.
        targetPoint = path.corners.back();
        return;
    }
}

void HouseInteriorAI::ChooseExitDoor(int interiorId) {
    exitIndex = -1;
    const HouseInteriorLayout *layout = Layout(interiorId);
    // Squared distances are held against this, so doors beyond about 316 metres are not
    // considered.
    float least = FarAway;
    for (int door = 0; layout && door < static_cast<int>(layout->doors.size()); ++door) {
        if (!DoorOf(interiorId, door).hasTeleport) continue;
        const Vec3 place = ExitDoorPosition(interiorId, door);
        const float distance = SquaredDistance(place, Position());
        if (distance >= least) continue;
        least = distance;
        exitIndex = door;
        targetPoint = place;
    }
}

/// The one from which he can walk on to somebody who is downstairs already. -1: any will do.
int HouseInteriorAI::DoorDownstairs(int interiorId, Vec3 from, Vec3 target) const {
    const auto onGround = [](Vec3 body) {
        constexpr float Steps = 2; // metres; a balcony may hang over a landing
        return static_cast<bool>(Navigation::Nearest(body - Up, Steps));
    };
    if (onGround(from) || !onGround(target)) return -1;
    int downstairs = -1;
    float least = FarAway;
    for (int door = 0; door < static_cast<int>(Layout(interiorId)->doors.size()); ++door) {
        if (!DoorOf(interiorId, door).hasTeleport) continue;
        const Vec3 place = ExitTeleportPosition(interiorId, door);
        const float distance = Distance(place, target);
        // The distance is tested first, so the mesh is searched only for a door that would win.
        if (distance >= least || !onGround(place)) continue;
        least = distance;
        downstairs = door;
    }
    return downstairs;
}

// Tries left, then right, 0.7 metres beside the point, then both again a metre further ahead. The
// first spot wins that the capsule can move towards for more than 0.6 metres and that has
// something underneath.
Vec3 HouseInteriorAI::FindStandingSpot(Vec3 point, Vec3 angles) const {
    constexpr float Far = 5, Needed = 0.6f, Aside = 0.7f, Radius = 0.2f, RoomBehind = 0.65f;
    const Quat turn = FromAngles(angles);
    const Vec3 forward = turn * Forward, right = turn * Right;
    float ahead = 0;
    // In a house, with a weapon in hand and a wall less than 0.65 metres behind the point, the
    // tries start further forward: ahead is then 0.5 and 1.5 instead of 0 and 1.
    if (point.y < 0 && Armed())
        if (const Hit wall = Physics::Ray(point, -forward, Far); wall && wall.distance < RoomBehind) ahead = 0.5f;
    const auto stands = [](Vec3 spot) { // and does not fall off a balcony
        return static_cast<bool>(Physics::Ray(spot, -Up, 2, SeenLayers));
    };
    for (int attempt = 0; attempt < 2; ++attempt, ahead += 1)
        for (const Vec3 side : {-right, right}) {
            const Hit hit = Physics::SweepCapsule(point, point - Up * 0.5f, Radius, side + forward * ahead, Far);
            const Vec3 spot = point + side * Aside + forward * ahead;
            if ((!hit || hit.distance > Needed) && stands(spot)) return spot;
        }
    // Without footing on either side the point itself has to do. If a side has footing but is
    // blocked, zero makes GoIn and LeaveBy hold back until a later call.
    const bool narrow = !stands(point + right * Aside) && !stands(point - right * Aside);
    return narrow ? point : Zero;
}

}
