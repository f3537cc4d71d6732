/*
 * Keeps computer characters in pools and moves them in and out of the scene by their distance from
 * the player. FillPools makes a stock at the start. Later GetActor takes a fitting one from a pool
 * or makes him, Place poses him, StreamInActor activates him and StreamOutActor sends him back.
 * OnStep drives the sweeps by timers, and each sweep goes on from its cursor. The lists overlap:
 * static and managed tell who is claimed, free and active where he is, and pedMembers to which
 * pool he returns. Deletion goes through deleteQueue and waits until the actor is free.
 */
#include "characters/actors_manager.h"

#include "appearance/characters_manager.h"
#include "appearance/generated_character_assets.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/singleplayer.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/the_player.h"

#include <algorithm>

namespace game {

namespace {

constexpr int ActorsAtOnce = 2;

bool Holds(const ActorsManager::Actors &list, const AICharacter &actor) {
    return std::find(list.begin(), list.end(), &actor) != list.end();
}

void Drop(ActorsManager::Actors &list, const AICharacter &actor) {
    std::erase_if(list, [&](const Ref<AICharacter> &one) { return one == &actor; });
}

std::vector<int> ReadLook(const std::string &data) {
    std::vector<int> look;
    // A piece that is no number becomes 0 and is not left out, so those after it keep their
    // positions: "4,x,7" gives 4, 0, 7.
    for (const std::string &piece : Split(data, ','))
        look.push_back(ReadInt(piece).value_or(0));
    return look;
}

}

/// The player begins when all are there.
Routine ActorsManager::FillPools() {
    using Kind = CharacterConfigType;
    constexpr int AFrame = 8;
    int made = 0;
    for (const Kind kind : {Kind::Civilian, Kind::StreetCop, Kind::SWAT, Kind::FBI, Kind::Security}) {
        const bool walks = kind == Kind::Civilian || kind == Kind::StreetCop;
        // A copy, because the loop waits for frames in between and the list could change
        // meanwhile. ModelsOf has a list for each of these five kinds, so the pointer is not null.
        const Models models = *ModelsOf(kind);
        for (const std::string &model : models) {
            if (AICharacter *one = Create(model, kind)) {
                // ReturnToPool later tells by this list whether somebody belongs in freePeds or in
                // freeActors.
                if (walks) pedMembers.emplace_back(*one);
                (walks ? freePeds : freeActors).emplace_back(*one);
            }
            // Failed attempts count as well: a frame passes after the 8th model, the 16th and so
            // on, across the kinds.
            if (++made % AFrame == 0) co_await NextFrame();
        }
    }
    ++Singleplayer::Instance->readyToSetupPlayer;
}

void ActorsManager::OnStep() {
    // The timers advance before the checks that read them. Distant people leave ahead of
    // SpawnNextPed, so pedsCount has already fallen when it runs.
    for (Turn *turn : {&pedsTurn, &actorsTurn, &staticTurn, &spawnTurn})
        turn->timer += Time::Step;
    CheckDistance(activePeds, pedsTurn, pedsPerCheck, pedsStreamDistance);
    CheckDistance(activeActors, actorsTurn, ActorsAtOnce, actorsStreamDistance);
    SpawnNextPed();
    CheckStaticActors();
    DeleteNext();
}

// Where actors come from

const ActorsManager::Models *ActorsManager::ModelsOf(CharacterConfigType kind) const {
    switch (kind) {
    case CharacterConfigType::Civilian:
        return &civilianModels;
    case CharacterConfigType::StreetCop:
        return &streetCopModels;
    case CharacterConfigType::SWAT:
        return &swatModels;
    case CharacterConfigType::FBI:
        return &fbiModels;
    case CharacterConfigType::Security:
        return &securityModels;
    case CharacterConfigType::RobberGangster:
        return &robberGangsterModels;
    case CharacterConfigType::RobberMedium:
        return &robberMediumModels;
    case CharacterConfigType::RobberRifle:
        return &robberRifleModels;
    default:
        return nullptr;
    }
}

// Enters the new actor in allActors but in no pool; the caller decides where he goes. Null if no
// character was made or if it has no AICharacter.
AICharacter *ActorsManager::Create(const std::string &data, CharacterConfigType kind) {
    CharacterInfo *made = CharactersManager::Instance->CreateCharacter(data, kind, true, true, Object().Scene(), false);
    AICharacter *actor = made ? made->Get<AICharacter>() : nullptr;
    if (actor) allActors.emplace_back(*actor);
    return actor;
}

/// From a pool, or newly made. Without a look, kinds that have no list give nobody.
AICharacter *ActorsManager::GetActor(CharacterConfigType kind, const std::vector<int> *look) {
    // freePeds comes first, so a free pedestrian of the right kind may also serve as a static or
    // managed actor.
    for (Actors *pool : {&freePeds, &freeActors}) {
        AICharacter *found = TakeFromPool(kind, look, *pool);
        if (!found) continue;
        found->characterInfo->Initialize();
        return found;
    }
    if (!look) {
        const Models *models = ModelsOf(kind);
        return models && !models->empty() ? Create(models->at(RandomModelIndex(models->size())), kind) : nullptr;
    }
    CharacterInfo *made =
        CharactersManager::Instance->CreateCharacter(*look, kind, true, false, false, false, true, &Object().Scene());
    AICharacter *actor = made ? made->Get<AICharacter>() : nullptr;
    if (actor) allActors.emplace_back(*actor);
    return actor;
}

/// One of the first five that fit.
AICharacter *ActorsManager::TakeFromPool(CharacterConfigType kind, const std::vector<int> *look, Actors &pool) {
    Actors fitting;
    for (const Ref<AICharacter> &actor : pool) {
        const CharacterInfo &character = *actor->characterInfo;
        if (character.configType != kind) continue;
        if (look && !CharactersManager::MatchingCustomizations(
                        look, character.generatedData ? &character.generatedData->data : nullptr))
            continue;
        fitting.push_back(actor);
    }
    if (fitting.empty()) return nullptr;
    constexpr int AmongFirst = 5;
    // The roll is taken modulo the number of those who fit: among 3, a roll of 4 gives index 1.
    // Among 12, the last seven are not considered.
    AICharacter &taken = *fitting[static_cast<std::size_t>(Random::Shared().Below(AmongFirst)) % fitting.size()];
    Drop(pool, taken);
    // DeleteFromMemory took him out of allActors, so he is entered there again. Left in the queue,
    // he would be deleted once he was back in freeActors.
    if (Holds(deleteQueue, taken)) { // he is needed again
        Drop(deleteQueue, taken);
        allActors.emplace_back(taken);
    }
    return &taken;
}

std::size_t ActorsManager::RandomModelIndex(std::size_t count) {
    // The range starts at 0 and is widened after each pick by the frame number modulo 100, for
    // instance by 50 at frame 250. The remainder brings the pick into the list, so count must not
    // be 0; GetActor checks for an empty list beforehand.
    const int picked = Random::Shared().Below(modelPickRange);
    modelPickRange += Time::Frame() % 100;
    return static_cast<std::size_t>(picked) % count;
}

// Coming and going

AICharacter *ActorsManager::Place(AICharacter *actor, Vec3 position, Vec3 angles, bool spawnNow) {
    if (!actor) return nullptr;
    // The pose comes first, so that he does not become active at his old place.
    SetActorPosition(*actor, position, angles);
    if (spawnNow) StreamInActor(*actor);
    return actor;
}

AICharacter *ActorsManager::CreateStaticActor(
    CharacterConfigType kind, const std::string &data, Vec3 position, Vec3 angles, bool spawnNow) {
    const std::vector<int> look = ReadLook(data);
    AICharacter *actor = GetActor(kind, &look);
    // Without spawnNow he stays out of sight until CheckStaticActors finds the player near.
    if (actor) AddToStatic(*actor);
    return Place(actor, position, angles, spawnNow);
}

AICharacter *ActorsManager::CreateStaticActor(CharacterConfigType kind, Vec3 position, Vec3 angles, bool spawnNow) {
    AICharacter *actor = GetActor(kind, nullptr);
    if (actor) AddToStatic(*actor);
    return Place(actor, position, angles, spawnNow);
}

AICharacter *ActorsManager::CreateManagedActor(
    CharacterConfigType kind, const std::string &data, Vec3 position, Vec3 angles, bool spawnNow) {
    const std::vector<int> look = ReadLook(data);
    AICharacter *actor = GetActor(kind, &look);
    // Without spawnNow he waits for SpawnActor, as CheckStaticActors does not look at
    // managedActors.
    if (actor) AddToManaged(*actor);
    return Place(actor, position, angles, spawnNow);
}

AICharacter *ActorsManager::CreateManagedActor(CharacterConfigType kind, Vec3 position, Vec3 angles, bool spawnNow) {
    AICharacter *actor = GetActor(kind, nullptr);
    if (actor) AddToManaged(*actor);
    return Place(actor, position, angles, spawnNow);
}

AICharacter *ActorsManager::SpawnActor(AICharacter &actor, Vec3 position, Vec3 angles) {
    return Place(&actor, position, angles, true);
}

AICharacter *ActorsManager::SpawnTempActor(CharacterConfigType kind, Vec3 position, Vec3 angles) {
    // He is put on neither the static nor the managed list, so StreamOutActor counts him as free
    // and can return him to a pool.
    return Place(GetActor(kind, nullptr), position, angles, true);
}

void ActorsManager::SetActorPosition(AICharacter &actor, Vec3 position, Vec3 angles) {
    actor.Object().SetPose(position, FromAngles(angles));
}

void ActorsManager::SetActorPosition(AICharacter &actor, Vec3 position) { actor.Object().SetPosition(position); }

void ActorsManager::StreamInActor(AICharacter &actor) {
    // Whoever comes this way is kept in activeActors, even a member of pedMembers, so
    // actorsStreamDistance applies to him and pedsCount stays as it is.
    if (!Holds(activeActors, actor)) activeActors.emplace_back(actor);
    actor.Object().SetActive(true);
    actor.characterInfo->CharacterStreamedIn();
}

/// Who belongs to somebody stays with his owner, the others go back to where they came from.
void ActorsManager::StreamOutActor(AICharacter &actor, bool returnToPool) {
    // Read before any list changes, because it decides which list he leaves and whether pedsCount
    // falls.
    const bool wasPed = Holds(activePeds, actor);
    const bool free = wasPed || (!Holds(staticActors, actor) && !Holds(managedActors, actor));
    actor.Object().SetActive(false);
    actor.characterInfo->CharacterStreamedOut();
    if (returnToPool && free) ReturnToPool(actor);
    // ForceStreamOutAllActors clears the active lists and the count itself afterwards.
    if (streamingOutAll) return;
    Drop(wasPed ? activePeds : activeActors, actor);
    if (wasPed) --pedsCount;
}

void ActorsManager::ReturnToPool(AICharacter &actor) {
    Actors &pool = Holds(pedMembers, actor) ? freePeds : freeActors;
    // A second entry would let the same actor be given out twice.
    if (!Holds(pool, actor)) pool.emplace_back(actor);
    actor.characterInfo->Initialize();
}

void ActorsManager::AddToStatic(AICharacter &actor) {
    if (!Holds(staticActors, actor)) staticActors.emplace_back(actor);
}

void ActorsManager::AddToManaged(AICharacter &actor) {
    if (!Holds(managedActors, actor)) managedActors.emplace_back(actor);
}

std::nullptr_t ActorsManager::DisposeActor(AICharacter &actor, bool streamOut, bool returnToPool) {
    // He leaves both lists first, because StreamOutActor returns a claimed actor to no pool.
    // Without streamOut he only loses his claim and remains active if he was.
    Drop(staticActors, actor);
    Drop(managedActors, actor);
    if (streamOut) StreamOutActor(actor, returnToPool);
    return nullptr;
}

void ActorsManager::ForceStreamOutAllActors() {
    streamingOutAll = true;
    // Done before the loop, so that managed actors count as free and go back to the pools. Static
    // ones keep their claim and can appear again later.
    managedActors.clear(); // their owners are gone, too
    // The loop goes through copies, while the real lists stay filled until it ends: StreamOutActor
    // still looks in activePeds to tell pedestrians from the rest.
    for (const Actors &list : {Actors(activePeds), Actors(activeActors)})
        for (const Ref<AICharacter> &actor : list)
            if (actor) StreamOutActor(*actor, true);
    streamingOutAll = false;
    activePeds.clear();
    activeActors.clear();
    pedsCount = 0;
    lastSpawnAround = Zero; // the next ones come at once
}

void ActorsManager::DeleteFromMemory(AICharacter &actor) {
    deleteQueue.emplace_back(actor);
    Drop(allActors, actor);
    // Starts the pause anew, so that DeleteNext removes nobody within two seconds of this call.
    lastDeleteTime = Time::Now();
}

void ActorsManager::DeleteNext() {
    constexpr float Pause = 2; // seconds
    if (Time::Now() - lastDeleteTime <= Pause) return;
    // Set even when nobody can be deleted, so the queue is looked at about every two seconds.
    lastDeleteTime = Time::Now();
    // Just the front is considered: while he is not in freeActors, those behind him wait too.
    if (deleteQueue.empty() || !Holds(freeActors, *deleteQueue.front())) return;
    // Refers to the actor and not to the entry in the queue, so it stays valid after the erase.
    AICharacter &actor = *deleteQueue.front();
    Drop(freeActors, actor);
    deleteQueue.erase(deleteQueue.begin());
    actor.characterInfo->DeleteCharacter();
}

// Near and far

bool ActorsManager::Turn::IsDue() {
    if (timer <= interval) return false;
    // Zeroed here, so that a check that finds work can afterwards set it to half the interval.
    // With 0.25 seconds, the next turn then comes after a little more than 0.125.
    timer = 0;
    return true;
}

/// Sooner again while there is something to do.
void ActorsManager::CheckDistance(Actors &actors, Turn &turn, int atOnce, float farthest) {
    if (!turn.IsDue()) return;
    // Empty entries go first, because the loop dereferences what it finds without asking.
    std::erase(actors, nullptr);
    const Vec3 player = player::Place();
    std::size_t left = actors.size();
    for (int looked = 0; looked < atOnce && left > 0 && !actors.empty(); ++looked, ++turn.cursor) {
        if (turn.cursor >= actors.size()) turn.cursor = 0;
        AICharacter &actor = *actors[turn.cursor];
        const float far = SquaredDistance(actor.Position(), player);
        // Pedestrians who may leave early go at 60 percent of the distance: with 100 m, beyond 60
        // m, which is 3600 when squared. Those in activeActors get the full distance.
        const float leaves = &actors == &activePeds && MayLeaveEarly(actor) ? farthest * HiddenShare : farthest;
        if (far <= leaves * leaves) {
            actor.characterInfo->animations->SkinnedMeshQuality(far);
            continue;
        }
        const bool boards = &actors == &activeActors && actor.aiAggressive && actor.aiAggressive->UnstreamInVehicle();
        if (!boards) StreamOutActor(actor, true);
        turn.timer = turn.interval / 2;
        // Once StreamOutActor has removed the entry, the next actor stands in its place, so this
        // cancels the step of the loop. From 0 the unsigned cursor wraps round, and the increment
        // brings it back to 0.
        --turn.cursor;
        --left;
    }
}

/// The dead stay away: shop assistants until their robbery is offered again, the crew until they are respawned.
void ActorsManager::CheckStaticActors() {
    if (!staticTurn.IsDue()) return;
    std::erase(staticActors, nullptr);
    const Vec3 player = player::Place();
    const std::size_t count = staticActors.size();
    // StreamInActor does not touch staticActors, so count holds throughout, and the second limit
    // keeps a lone actor from being looked at twice in one turn.
    for (std::size_t looked = 0; looked < ActorsAtOnce && looked < count; ++looked, ++staticTurn.cursor) {
        if (staticTurn.cursor >= count) staticTurn.cursor = 0;
        AICharacter &actor = *staticActors[staticTurn.cursor];
        if (actor.Object().IsActive() || actor.characterInfo->InVehicle() || !actor.characterInfo->IsAlive()) continue;
        // At exactly this distance nobody comes in, while CheckDistance lets an active one stay.
        // Squares are compared, 40000 for 200 m.
        if (SquaredDistance(actor.Position(), player) >= actorsStreamDistance * actorsStreamDistance) continue;
        if (!Physics::Ray(actor.Position() + Up, -Up, 3)) continue; // the city is not there yet
        StreamInActor(actor);
        staticTurn.timer = staticTurn.interval / 2;
    }
}

}
