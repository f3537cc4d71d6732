/*
 * Keeps the streets around the player populated and alerts the people there to crimes.
 * SpawnNextPed drives it: it measures how far the player has moved, looks for a place ahead of a
 * travelling player or a hidden one near a lingering player, and hands it to SpawnPedAt. Both
 * searches rely on IsPedSpawnPoint for crowding, sight and ground. Whoever appears enters
 * activePeds and raises pedsCount in the same step, so the two must change together. The alert
 * methods walk activePeds and return how many cops are now chasing.
 */
#include "characters/actors_manager.h"

#include "characters/ai_character.h"
#include "characters/ai_character_map_icon.h"
#include "characters/ai_cop.h"
#include "characters/singleplayer.h"
#include "core/areas.h"
#include "core/game_colors.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "houses/house_heists.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/the_player.h"

#include <algorithm>

/// People who come along the streets, and what they notice of the player's crimes.
namespace game {

namespace {

constexpr AreaMask Pavements = AreaBit(area::CivilianSpawn);
constexpr float AllAround = 180, Ahead = 70; // degrees to both sides
constexpr float NearestInSight = 80;         // metres; nobody appears in plain view nearer than this

/// Behind a loading screen, behind the player's back, or round a corner.
bool IsUnseen(Vec3 place) {
    constexpr Vec3 Room{0.6f, 0.1f, 0.6f};
    constexpr float Height = 1.9f;
    const Camera *camera = Camera::Main();
    // The null test comes first because the later terms use the camera. The last one draws a
    // single line to head height, and just the default layer blocks it, so people in between are
    // no cover.
    return !camera || !GameManager::Instance->playerReady() ||
           !camera->Sees({place - Room, place + Room + Up * Height}) ||
           Physics::Line(camera->Position(), place + Up * Height, Bits(layer::Default));
}

}

// Appearing

void ActorsManager::SpawnNextPed() {
    constexpr float Jump = 30, Strolls = 6; // metres in a step: he was put elsewhere; metres in a second
    if (!requestPeds || !Navigation::IsReady()) return;
    const Vec3 player = player::Place();
    // Measured on each call, before the timer is asked: compared from turn to turn instead, a fast
    // drive could pass for a jump.
    if (SquaredDistance(std::exchange(lastSpawnAround, player), player) > Jump * Jump) FillStreets();
    if (!spawnTurn.IsDue()) return;
    // Less than 6 m between two due turns counts as staying. This precedes the test for full
    // streets because MayLeaveEarly reads stays, and needs it current just when there is no room
    // left.
    stays = SquaredDistance(std::exchange(lastSeenAt, player), player) < Strolls * Strolls;
    if (pedsCount >= maxPeds) return;
    Vec3 position, angles;
    bool found = !stays && FindPedSpawnPoint(position, angles);
    for (int tries = 8; stays && !found && tries > 0; --tries)
        found = FindHiddenSpawnPoint(Ahead, position, angles);
    if (found) SpawnPedAt(position, angles);
}

/// The player comes into streets that are alive.
void ActorsManager::FillStreets() {
    const Vec3 player = player::Place();
    for (const Ref<AICharacter> &ped : Actors(activePeds))
        if (ped && SquaredDistance(ped->Position(), player) > pedsStreamDistance * pedsStreamDistance)
            StreamOutActor(*ped, true);
    Vec3 position, angles;
    // Places can keep failing, so tries are limited: 80 with maxPeds at 20. A refused place costs
    // one try, but a failed SpawnPedAt ends the filling, as PickFreePed had nobody to offer.
    for (int tries = 4 * maxPeds; tries > 0 && pedsCount < maxPeds; --tries)
        if (FindHiddenSpawnPoint(AllAround, position, angles) && !SpawnPedAt(position, angles)) return;
}

/// While the player stays, whom he does not see makes room for somebody nearer.
bool ActorsManager::MayLeaveEarly(const AICharacter &ped) const {
    return stays && ped.GetActiveAI() == ActiveAIType::Pedestrian && IsUnseen(ped.Position());
}

/// Nearby, where nobody sees him appear.
bool ActorsManager::FindHiddenSpawnPoint(float aside, Vec3 &position, Vec3 &angles) const {
    constexpr float Nearest = 12; // metres
    Random &dice = Random::Shared();
    const Vec3 player = player::Place();
    const Vec3 way = FromAngles(0, dice.Real(-aside, aside), 0) * PlayerPosition::Instance->forward();
    // The distance is checked again afterwards because IsPedSpawnPoint may shift the place by tens
    // of metres to reach a pavement, and so bring it too near.
    return IsPedSpawnPoint(player + way * dice.Real(Nearest, pedsStreamDistance * HiddenShare), position, angles) &&
           SquaredDistance(position, player) > Nearest * Nearest;
}

/// Ahead of the player, first straight ahead, then farther and farther to the sides.
bool ActorsManager::FindPedSpawnPoint(Vec3 &position, Vec3 &angles) {
    constexpr int MostAttempts = 6;
    constexpr float Far = 0.9f, Aside = 10; // of the stream distance; metres for each attempt
    const PlayerPosition &player = *PlayerPosition::Instance;
    const Vec3 forward = player.forward(), right = player.rotation() * Right;
    // The counter outlives the call. A success leaves 0, so the next search begins straight ahead
    // (10 m times 0) and widens to 10, 20 and at last 60 m to either side. A failure leaves 1, so
    // the next search skips straight ahead.
    while (spawnAttempts <= MostAttempts) {
        const float aside = Random::Shared().Real(-Aside, Aside) * static_cast<float>(spawnAttempts++);
        if (!IsPedSpawnPoint(
                player.position() + forward * (Far * pedsStreamDistance) + right * aside, position, angles))
            continue;
        spawnAttempts = 0;
        return true;
    }
    spawnAttempts = 1;
    return false;
}

/// A place on the pavement near there, with room to walk away and not too many people around.
bool ActorsManager::IsPedSpawnPoint(Vec3 candidate, Vec3 &position, Vec3 &angles) const {
    constexpr float Restricted = 50, Search = 50, TooClose = 5, Neighbourhood = 100; // metres
    if (restrictedAreaCenter != Zero && SquaredDistance(candidate, restrictedAreaCenter) < Restricted * Restricted)
        return false;
    const NavPoint place = Navigation::Nearest(candidate, Search, Pavements);
    if (!place) return false;
    int near = 0;
    for (const Ref<AICharacter> &ped : activePeds) {
        // An empty reference gets exactly 100 m squared, which fails both comparisons below: it
        // neither blocks the place nor counts as a neighbour.
        const float far = ped ? SquaredDistance(ped->Position(), place.position) : Neighbourhood * Neighbourhood;
        if (far < TooClose * TooClose) return false;
        near += far < Neighbourhood * Neighbourhood ? 1 : 0;
    }
    if (near >= pedsDensity) return false;

    const NavPoint edge = Navigation::NearestEdge(place.position, Pavements);
    if (!edge) return false;
    position = edge.position;
    // With the edge this near, the candidate probably lay off the pavement and was pulled to its
    // border. The place then moves 3 m on in the same direction: a candidate at 0 with the
    // pavement beginning at 4 ends at 7. Otherwise the edge itself is taken.
    if (SquaredDistance(edge.position, place.position) < 1) {
        constexpr float Inwards = 3;
        const NavPoint inner =
            Navigation::Nearest(edge.position + Normalized(edge.position - candidate) * Inwards, 1, Pavements);
        if (!inner) return false;
        position = inner.position;
    }
    if (SquaredDistance(position, player::Place()) < NearestInSight * NearestInSight && !IsUnseen(position))
        return false;
    // People and vehicles are in the mask so that they stop the ray and get the place refused;
    // without them it would pass through to the ground beneath.
    const Hit ground = Physics::Ray(
        position + Up * 1.5f, -Up, 3, Bits(layer::Default, layer::Terrain, layer::Character, layer::VehicleCollider));
    if (!ground || (ground.Object().Layer() != layer::Default && ground.Object().Layer() != layer::Terrain))
        return false; // somebody or something stands there
    position = ground.point;

    constexpr float FreeWay = 6; // metres
    // Both -2 and 2 mean 180 degrees. Up to four headings are tried from a random start until 6 m
    // of pavement lie clear. If none is clear, the last heading stays and the place is still
    // accepted.
    int quarter = Random::Shared().Inclusive(-2, 2);
    for (int tried = 0; tried < 4; ++tried, quarter = quarter == 2 ? -2 : quarter + 1) {
        angles = {0, 90.0f * static_cast<float>(quarter), 0};
        Vec3 met;
        if (!Navigation::Ray(position, position + FromAngles(angles) * Forward * FreeWay, met, Pavements)) break;
    }
    return true;
}

bool ActorsManager::SpawnPedAt(Vec3 position, Vec3 angles) {
    AICharacter *ped = PickFreePed();
    if (!ped) return false;
    std::erase(freePeds, Ref(*ped));
    activePeds.emplace_back(*ped);
    ++pedsCount;
    // Dressed and placed before he is switched on, so that he is not seen for a moment where he
    // was last.
    ped->characterInfo->Initialize();
    SetActorPosition(*ped, position, angles);
    ped->Object().SetActive(true);
    ped->characterInfo->CharacterStreamedIn();
    if (ped->IsCop() && Singleplayer::Instance->RobberyInProgress())
        ped->MakeAggressive(player::Himself(), 1);
    else
        ped->MakePedestrian();
    return true;
}

// The caller answers for the place: sight, crowding and maxPeds are not tested here. The count can
// rise above maxPeds, and SpawnNextPed then adds nobody until it has fallen below.
AICharacter *ActorsManager::SpawnPed(CharacterConfigType kind, Vec3 position, Vec3 angles) {
    AICharacter *ped = GetActor(kind, nullptr);
    if (!ped) return nullptr;
    if (std::find(pedMembers.begin(), pedMembers.end(), ped) == pedMembers.end()) pedMembers.emplace_back(*ped);
    activePeds.emplace_back(*ped);
    ++pedsCount;
    SetActorPosition(*ped, position, angles);
    ped->Object().SetActive(true);
    ped->characterInfo->CharacterStreamedIn();
    ped->MakePedestrian();
    return ped;
}

/// Anybody; a cop only when nobody else is left while no reinforcement is sent.
AICharacter *ActorsManager::PickFreePed() {
    AICharacter *cop = nullptr;
    const std::size_t first = static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(freePeds.size())));
    for (std::size_t i = 0; i < freePeds.size(); ++i) {
        AICharacter &ped = *freePeds[(first + i) % freePeds.size()];
        if (!ped.characterInfo->GenerationComplete()) continue; // has nothing on yet
        if (HoldsBack(ped)) {
            cop = nullptr;
            continue;
        }
        if (!ped.IsCop() || Singleplayer::Instance->sendReinforcement) return &ped;
        cop = &ped;
    }
    return cop;
}

/// While the player drives, wanted, cops on foot come along rarely.
bool ActorsManager::HoldsBack(const AICharacter &ped) {
    const int wanted = player::WantedLevel();
    if (!ped.IsCop() || wanted < 1 || !PlayerPosition::Instance->InVehicle()) return false;
    // Asking changes the answer. At wanted level 3 cops are held back for 30 seconds; the first
    // one asked about after that restarts the wait and then passes with an even chance, so a lost
    // toss costs another 30 seconds.
    if (Time::Now() - lastCopPassTime <= static_cast<float>(wanted) * 10) return true;
    lastCopPassTime = Time::Now();
    return !Random::Shared().Chance(0.5f);
}

// Crimes

int ActorsManager::AlertPeds(CharacterInfo *source, Vec3 point, bool wide) {
    constexpr float Pause = 4, Wide = 200, Near = 50; // seconds, metres
    // While lastAlertTime is 0 there is no pause, so an alert in the first seconds of the clock is
    // not lost. A wide alert ignores the pause but starts a new one, as does a call without a
    // source.
    if (!wide && Time::Now() - lastAlertTime < Pause && lastAlertTime > 0) return 0;
    lastAlertTime = Time::Now();
    if (!source || HouseHeists::IsHalloweenMansion(source->GetInteriorId())) return 0;
    const float within = wide ? Wide * Wide : Near * Near;
    const bool police = player::IsCop();
    int chasing = 0;
    for (const Ref<AICharacter> &ped : Actors(activePeds)) {
        // Being near either place is enough: somebody 120 m from the source but 20 m from the
        // point is alerted.
        if (!ped || (SquaredDistance(ped->Position(), source->Position()) >= within &&
                        SquaredDistance(ped->Position(), point) >= within))
            continue;
        if (ped->IsCop() && police) continue;
        ped->SetAlerted(source, false);
        chasing += ped->IsCopAlerted() ? 1 : 0;
    }
    return chasing;
}

int ActorsManager::SoftAlertCops(CharacterInfo *source) {
    // That is about 35 m all around, or 50 m when the source is in front of him, where the dot
    // product is positive. Civilians in range are alerted too; just the returned number is limited
    // to cops.
    constexpr float NoticedSquared = 1250, SeenSquared = 2500;
    if (!source) return 0;
    int chasing = 0;
    for (const Ref<AICharacter> &ped : Actors(activePeds)) {
        if (!ped) continue;
        const Vec3 way = source->Position() - ped->Position();
        const float far = SquaredLength(way);
        if (far >= NoticedSquared && (far >= SeenSquared || glm::dot(way, ped->ForwardAxis()) <= 0)) continue;
        ped->SetAlerted(source, false);
        chasing += ped->IsCopAlerted() ? 1 : 0;
    }
    return chasing;
}

// Cops

SceneObject *ActorsManager::GetOnDutyCop(int index, int list, int &iconId) const {
    // Set first, so that each return without an icon leaves -1. Null does not mark the end of a
    // list: it also stands for somebody who is no alerted cop, so a caller walking the indices
    // must go on.
    iconId = -1;
    const Actors *actors = list == 1 ? &activePeds : list == 2 ? &activeActors : nullptr;
    if (!actors || index < 0 || index >= static_cast<int>(actors->size())) return nullptr;
    AICharacter *cop = (*actors)[static_cast<std::size_t>(index)].Get();
    if (!cop || !cop->IsCopAlerted()) return nullptr;
    if (cop->aiCop->characterMapIcon) iconId = cop->aiCop->characterMapIcon->IconId;
    return &cop->Object();
}

int ActorsManager::CopsOnDuty() const {
    int cops = 0;
    for (const Actors *actors : {&activePeds, &activeActors})
        cops += static_cast<int>(std::count_if(actors->begin(), actors->end(),
            [](const Ref<AICharacter> &actor) { return actor && actor->IsCopAlerted(); }));
    return cops;
}

bool ActorsManager::AnyAlertedCops() const { return CopsOnDuty() > 0; }

void ActorsManager::SetupCopIcons() {
    for (const Actors *actors : {&activePeds, &activeActors})
        for (const Ref<AICharacter> &actor : *actors)
            if (actor && actor->aiCop && actor->aiCop->characterMapIcon)
                actor->aiCop->characterMapIcon->SetupIcon(GameColors::Instance->copBlue);
}

void ActorsManager::ClearChasingCops() {
    // Goes through allActors, so that cops who are switched off lose their icons as well.
    for (const Ref<AICharacter> &actor : Actors(allActors)) {
        if (!actor || !actor->IsCop()) continue;
        if (actor->Object().IsActive() && actor->IsCopAlerted()) actor->MakePedestrian();
        if (actor->aiCop->characterMapIcon) actor->aiCop->characterMapIcon->DeleteIcon();
    }
}

}
