/*
 * Keeps a crowd on the pavements around the player and walks each person about. PassersBy::OnStep
 * creates people one at a time up to a limit, then uses the same ones over and over: SendAway
 * hides those left behind and Place puts them down somewhere else. A shown PasserBy chooses in his
 * own OnStep between lying, standing, finding a way and walking it. While filled is false the
 * whole crowd is looked at in each step and may appear in view; afterwards one person has his turn
 * in each step, and places near the player that the camera sees are turned down.
 */
#include "characters/passers_by.h"

#include "appearance/characters_manager.h"
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "core/game_manager.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/ragdoll.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>

namespace game {

namespace {

// Metres from the player
constexpr float Nearest = 12, NearestWhenSeen = 45, Farthest = 85, LeftBehind = 100;
constexpr float FarWay = 45; // of one walk
// Walks end on ground where civilians spawn, but the way there may also cross other walkable
// ground.
constexpr AreaMask Streets = AreaBit(area::CivilianSpawn) | AreaBit(area::Walkable);

// Being run over
constexpr float Harmless = 4, Deadly = 14; // metres a second
constexpr float LiesAtLeast = 2.5f;        // seconds

Random &Dice() { return Random::Shared(); }

/// Paths cut corners at the kerb; people keep a step away from it.
Vec3 AwayFromKerb(Vec3 corner) {
    constexpr float Step = 0.8f;
    Vec3 free = Zero;
    // Looks in eight directions and adds up those that have ground. In the open they cancel out
    // and the corner stays. At a straight kerb the three towards the road are missing, so the sum
    // points inward with length 2.4, and 0.3 of it moves the corner about 0.7 m.
    for (int turn = 0; turn < 360; turn += 45) {
        const Vec3 way = FromAngles(0, static_cast<float>(turn), 0) * Forward;
        const NavPoint there = Navigation::Nearest(corner + way * Step, 0.5f, Streets);
        if (there && SquaredLength(Flat(there.position - corner - way * Step)) < 0.01f) free += way;
    }
    return corner + ClampLength(free * 0.3f, Step);
}

}

void PasserBy::OnSetUp() { character = Get<CharacterInfo>(); }

void PasserBy::StartWalking() {
    way.clear();
    // The same person is used again after he was sent away, so what is left of his last walk must
    // go.
    standing = stuck = lying = 0;
    speed = Dice().Real(1.05f, 1.5f);
    if (Dice().Chance(0.25f)) Pause();
}

void PasserBy::Stand(float seconds) {
    way.clear();
    // The way is already dropped, so when this time has run out OnStep looks for a new one from
    // where he stands.
    standing = seconds;
    stuck = 0;
    character->animations->ChangeMovement(MovementState::Idle);
}

/// Waits for somebody, or tells him where he is.
void PasserBy::Pause() {
    constexpr float WorthACall = 5; // seconds
    Stand(Dice().Real(2, 14));
    if (standing > WorthACall && character->configType == CharacterConfigType::Civilian && Dice().Chance(0.6f))
        character->animations->PlayOtherAnimation(OtherAnimation::PhoneTalking);
}

void PasserBy::ChooseWay() {
    const Vec3 here = Position();
    const Vec2 there = Dice().InCircle() * FarWay;
    const NavPoint goal = Navigation::Nearest(here + Vec3(there.x, 0, there.y), 8, AreaBit(area::CivilianSpawn));
    NavPath path;
    if (!goal || !Navigation::FindPath(here, goal.position, path, Streets) || path.corners.size() < 2) {
        // Waiting before the next try also keeps a person with nowhere to go from searching for a
        // path in every step.
        Stand(Dice().Real(1, 3));
        return;
    }
    // Stored back to front, so the next corner is the last element and is cheap to remove. At
    // least two corners were asked for above, so one remains after the start is taken off.
    way.assign(path.corners.rbegin(), path.corners.rend());
    way.pop_back(); // where he stands
    for (Vec3 &corner : way)
        corner = AwayFromKerb(corner);
    character->animations->ChangeMovement(MovementState::Walking);
}

void PasserBy::OnStep() {
    CharacterAnimations &body = *character->animations;
    if (!character->IsAlive()) return;
    if (lying > 0) {
        GetUpWhenStill();
        return;
    }
    // A call counts as stopped below, where the step ends before standing is counted down. So the
    // time runs down here, and the call ends with it.
    if (body.CurrentOtherAnimation() == OtherAnimation::PhoneTalking && (standing -= Time::Step) <= 0)
        body.PlayOtherAnimation(OtherAnimation::None);
    const bool stopped =
        body.IsHandcuffed() || body.additiveMask != 0 || body.CurrentOtherAnimation() != OtherAnimation::None;
    if (stopped) {
        // Stand empties the way, so this happens once, at the start of the interruption.
        if (!way.empty()) Stand(Dice().Real(0.5f, 2));
        return;
    }
    if (standing > 0)
        standing -= Time::Step;
    else if (way.empty())
        ChooseWay();
    else
        WalkOn();
}

void PasserBy::WalkOn() {
    constexpr float Arrived = 0.35f, TurnSpeed = 220, GivesUp = 1.5f;
    const Vec3 left = Flat(way.back() - Position());
    if (SquaredLength(left) < Arrived * Arrived) {
        way.pop_back();
        // Four times in ten he rests at the end of a walk; otherwise the next step chooses another
        // way.
        if (way.empty() && Dice().Chance(0.4f)) Pause();
        return;
    }
    Body &legs = Object().Need<Body>();
    const Vec3 now = legs.Velocity(), heading = Normalized(left);
    const float yaw = MoveTowardsAngle(YawOf(Rotation()), YawOf(LookRotation(heading)), TurnSpeed * Time::Step);
    const Quat turned = FromAngles(0, yaw, 0);
    Object().SetRotation(turned);
    // He walks where he faces and slows while he turns: 60 degrees off means half speed, and it
    // does not fall below a fifth. The upward part of his velocity is kept, so that he still falls
    // and follows slopes.
    legs.SetVelocity(turned * Forward * speed * std::max(0.2f, glm::dot(turned * Forward, heading)) + Up * now.y);

    // Judged by how the body really moved. At a speed of 1.2 anything below 0.36 m a second
    // counts, and after 1.5 seconds of it without a break he drops this way.
    stuck = Length(Flat(now)) < speed * 0.3f ? stuck + Time::Step : 0;
    if (stuck > GivesUp) Stand(Dice().Real(0, 1));
}

/// A slow car pushes, a fast one throws him down.
void PasserBy::OnContactBegin(const Contact &contact) {
    if (contact.Other().Tag() != tag::Car || !character->IsAlive() || lying > 0) return;
    const float impact = Length(contact.relativeVelocity);
    if (impact < Harmless) return;
    const VehicleInfo *vehicle = contact.Other().GetAbove<VehicleInfo>();
    const Vec3 push = (Normalized(Flat(contact.relativeVelocity)) + Up * 0.25f) * std::min(impact * 16, 260.0f);
    // Any value above zero marks him as lying. It is set before the damage, so further contacts
    // with the car are ignored.
    lying = Time::Step;
    // From 4 to 14 m a second the damage rises from 5 to 105: an impact of 9 gives 100 * 0.5 + 5 =
    // 55.
    character->health->TakeDamage(100 * Clamp01((impact - Harmless) / (Deadly - Harmless)) + 5, push,
        vehicle ? vehicle->GetDriver() : nullptr, true);
    if (character->IsAlive()) character->animations->PlayRagdollAnimation(push);
}

void PasserBy::GetUpWhenStill() {
    lying += Time::Step;
    if (lying < LiesAtLeast) return;
    const RagdollController *fall = character->animations->ragdollController.Get();
    const Ragdoll *ragdoll = fall ? fall->ragdoll.Get() : nullptr;
    // He stays down while the first body of the ragdoll still moves faster than about 0.3 m a
    // second.
    if (ragdoll && SquaredLength(ragdoll->bodies.front()->rigidBody->Velocity()) > 0.1f) return;
    lying = 0;
    const Vec3 hips = Position();
    // The ray starts a metre above the hips, so that it finds the ground even when they have sunk
    // a little into it. He is then set upright there and keeps only his heading.
    const Hit ground = Physics::Ray(hips + Up, -Up, 3, Bits(layer::Default, layer::Terrain));
    Object().SetPose(ground ? ground.point : hips, FromAngles(0, YawOf(Rotation()), 0));
    character->animations->PlayOtherAnimation(OtherAnimation::None);
    Stand(2); // until he is on his feet
}

// Around the player

bool PassersBy::Wanted() const {
    const ActorsManager *actors = ActorsManager::Instance.Get();
    // Without an actors manager the answer may still be yes, but the player's position must exist,
    // because OnStep and Place use it without asking again.
    return Navigation::IsReady() && PlayerPosition::Instance && GameManager::Instance &&
           !GameManager::Instance->PlayerInInterior() && (!actors || actors->requestPeds);
}

std::vector<PasserBy *> PassersBy::Shown() const {
    std::vector<PasserBy *> shown;
    for (const Ref<PasserBy> &person : people)
        if (person && person->Object().IsActive()) shown.push_back(person.Get());
    return shown;
}

/// Somebody new: mostly civilians, a patrolling cop and a gangster here and there.
void PassersBy::Invite() {
    constexpr int Looks = 20; // who look the same share their clothes
    const int number = static_cast<int>(people.size());
    // Of each eight in a row number 3 is a cop and number 7 a gangster, so 11 is a cop again and
    // 15 a gangster.
    const CharacterConfigType kind = number % 8 == 3   ? CharacterConfigType::StreetCop
                                     : number % 8 == 7 ? CharacterConfigType::RobberGangster
                                                       : CharacterConfigType::Civilian;
    const CharactersManager::Look look{kind == CharacterConfigType::Civilian ? number % 2 : 0, number % Looks};
    CharacterInfo *character = CharactersManager::Instance ? CharactersManager::Instance->CreateCharacter(
                                                                 look, kind, true, true, Object().Scene(), false)
                                                           : nullptr;
    if (!character) {
        // Lowering the limit to those already there stops further tries and lets the crowd count
        // as complete.
        most = number;
        return;
    }
    people.emplace_back(character->Object().Add<PasserBy>());
}

void PassersBy::SendAway(PasserBy &person) {
    if (!person.Object().IsActive()) return;
    // He is only hidden and stays in the list, ready for Place to use him again.
    person.Object().SetActive(false);
    person.character->CharacterStreamedOut();
}

/// Somewhere on a pavement, where the player does not see him appear.
bool PassersBy::Place(PasserBy &person, float nearest) {
    constexpr Vec3 Room{0.6f, 1, 0.6f};
    const Vec3 centre = PlayerPosition::Instance->position();
    const float turn = Dice().Real(0, 360), far = Dice().Real(nearest, Farthest);
    const NavPoint place =
        Navigation::Nearest(centre + FromAngles(0, turn, 0) * Forward * far, 10, AreaBit(area::CivilianSpawn));
    // The nearest pavement may be up to 10 m from the chosen point, so the distance is checked
    // again. False leaves him hidden until his next turn.
    if (!place || SquaredDistance(place.position, centre) < nearest * nearest) return false;
    const Camera *camera = filled ? Camera::Main() : nullptr;
    if (camera && SquaredDistance(place.position, centre) < NearestWhenSeen * NearestWhenSeen &&
        camera->Sees({place.position - Room, place.position + Room * 2.0f}))
        return false;
    // Characters and cars are among the layers so that the ray meets them first when the spot is
    // taken, and the test below then turns it down.
    const Hit ground = Physics::Ray(place.position + Up * 1.5f, -Up, 3,
        Bits(layer::Default, layer::Terrain, layer::Character, layer::VehicleCollider));
    if (!ground || (ground.Object().Layer() != layer::Default && ground.Object().Layer() != layer::Terrain))
        return false;

    CharacterInfo &character = *person.character;
    character.Initialize();
    // The pose is set before he becomes active, so he does not show for a moment at his old place.
    character.Object().SetPose(ground.point, FromAngles(0, Dice().Real(0, 360), 0));
    character.Object().SetActive(true);
    character.CharacterStreamedIn();
    person.StartWalking();
    return true;
}

void PassersBy::OnStep() {
    if (!Wanted()) {
        for (const Ref<PasserBy> &person : people)
            if (person) SendAway(*person);
        // When people are wanted again, the streets fill all at once.
        filled = false;
        return;
    }
    // People destroyed elsewhere leave empty references, which the loop and the test at the end
    // would follow.
    std::erase_if(people, [](const Ref<PasserBy> &person) { return !person; });
    if (static_cast<int>(people.size()) < most) Invite();
    if (people.empty()) return;

    // At first all at once, later one in each step.
    const Vec3 centre = PlayerPosition::Instance->position();
    // The counter goes round the list from step to step. With 30 people and one look a step, each
    // has his turn every 30th step.
    for (std::size_t looked = filled ? 1 : people.size(); looked > 0; --looked) {
        PasserBy &person = *people[next++ % people.size()];
        const bool here = person.Object().IsActive();
        // Below -5 he is taken to have dropped out of the streets and is sent away like one left
        // behind.
        if (here && (SquaredDistance(person.Position(), centre) > LeftBehind * LeftBehind || person.Position().y < -5))
            SendAway(person);
        else if (here)
            person.character->animations->SkinnedMeshQuality(SquaredDistance(person.Position(), centre));
        else if (person.character->GenerationComplete())
            Place(person, filled ? 25 : Nearest);
    }
    if (static_cast<int>(people.size()) >= most &&
        std::all_of(people.begin(), people.end(),
            [](const Ref<PasserBy> &person) { return person->character->GenerationComplete(); }))
        filled = true;
}

}
