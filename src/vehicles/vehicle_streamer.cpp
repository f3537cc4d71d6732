/*
 * Keeps vehicles near the player active and the rest switched off, and reuses instances through
 * two pools. SpawnVehicle takes one from a pool, or copies a template, and lists it in
 * spawnedVehicles; OnStep looks at a few entries at a time and shows, stills or hides them by
 * distance. Hidden vehicles wait in a queue and return to their pool at the end of the step, while
 * placed and garage vehicles stay listed. The same list serves to alert police cars and to switch
 * lights. Distances are squared once OnStart has run.
 */
#include "vehicles/vehicle_streamer.h"

#include "characters/singleplayer.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "core/vehicles.h"
#include "core/world_numbers.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/traffic_manager.h"
#include "vehicles/car_audio.h"
#include "vehicles/car_controller.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

namespace {

using Entry = std::shared_ptr<VehicleData>;

// Kinds and models share one number: -1 is either road car, small values are a VehicleType, and
// values from LeastModel on are models.
constexpr int AnyRoadCar = -1, LeastModel = vehicle::Saloon;
constexpr int GarageFields = 7, EmptyGarage = 5; // the second: characters
constexpr float MostStored = 100000;             // of any number in a garage
constexpr Vec3 OutOfSight{1000, 500, 100};
constexpr float PoliceClearPause = 30, AlertPause = 2;              // seconds
// 60 m and 200 m.
constexpr float AlertNear = 3600, AlertFar = 40000;                 // squared metres
// About 35 m in any direction, and 50 m within 120 degrees to either side of straight ahead.
constexpr float SeesNear = 1250, SeesAhead = 2500, ViewAngle = 120; // squared metres, degrees
constexpr float RestrictedBlock = 5000;                             // squared metres

// Draws above 100 are cut to a full tank, so with a most of 120 some vehicles start full.
float SomeFuel(float most) { return Clamp(Random::Shared().Real(30, most), 0, 100); }
CarAI *PoliceDriver(const Entry &entry) {
    CarAI *driver = entry->vehicleInfo ? entry->vehicleInfo->carAI.Get() : nullptr;
    return driver && driver->IsCopCar() ? driver : nullptr;
}
// Free means shown, driven by an enabled computer driver and not yet on duty.
CarAI *FreePoliceDriver(const Entry &entry) {
    CarAI *driver = PoliceDriver(entry);
    return driver && entry->vehicleInfo->Object().IsActive() && driver->IsEnabled() && !driver->CopOnDuty() ? driver
                                                                                                            : nullptr;
}

}

// Beginning

void VehicleStreamer::OnCreated() {
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
    // Saved before OnStart squares streamDistance; ResumeVehicleStreaming starts from it.
    baseStreamDistance = streamDistance;
    playerPosition = PlayerPosition::Instance;
}

void VehicleStreamer::OnStart() {
    if (!playerPosition) playerPosition = PlayerPosition::Instance;
    AdoptPlacedVehicles();
    // Must come before the next line, which squares streamDistance. With 150 the vehicles stream
    // at 22500 and are stilled beyond 7500, which is 150 m and about 87 m.
    updateDistance = streamDistance * streamDistance / 3;
    streamDistance *= streamDistance;
    vehiclesPerStep = Setting(BoolSetting::HighGraphics) ? 3 : 1;
    Start(filling, Fill());
}

Routine VehicleStreamer::Fill() {
    if (Alone()) {
        constexpr std::size_t AFrame = 8;
        const std::vector<Template> wanted = TrafficPool();
        for (std::size_t i = 0; i < wanted.size(); ++i) {
            // Copies eight vehicles a frame to spread the load. OnStep waits until this routine
            // has ended.
            if (i > 0 && i % AFrame == 0) co_await NextFrame();
            AddCopy(wanted[i], cachedVehicles);
        }
        RestoreGarages();
    }
    ++Singleplayer::Instance->readyToSetupPlayer;
    Object().SetActive(false); // until the single-player game resumes it
}

void VehicleStreamer::AdoptPlacedVehicles() {
    // A list of its own, because SetParent below takes vehicles out of the children while the loop
    // runs.
    const std::vector<SceneObject *> placed = Object().Children();
    for (SceneObject *object : placed) {
        auto *vehicle = object->Tag() == tag::Car ? object->Get<VehicleInfo>() : nullptr;
        if (!vehicle) continue;
        auto entry = std::make_shared<VehicleData>();
        entry->vehicleInfo = vehicle;
        // Static entries stay in spawnedVehicles for good and do not go to a pool.
        entry->_static = true;
        entry->originalSpawn = object->Position();
        entry->originalRot = object->Angles();
        vehicle->SetFuel(SomeFuel(120));
        spawnedVehicles.push_back(entry);
        object->SetActive(false);
        object->SetParent(nullptr);
    }
}

// The copy is switched off as it is made and lies in the pool until SpawnVehicle takes it out.
VehicleInfo &VehicleStreamer::AddCopy(const Template &from, std::vector<Ref<VehicleInfo>> &pool) {
    SceneObject &copy = from.Copy(
        nullptr, Zero, NoRotation, [](SceneObject &object) { object.SetActive(false); }, &Object().Scene());
    pool.emplace_back(copy.Need<VehicleInfo>());
    return *pool.back();
}

std::vector<Template> VehicleStreamer::TrafficPool() const {
    std::vector<Template> pool;
    // Goes round the templates from first: three templates, a count of 4 and first = 2 give 2, 0,
    // 1, 2. An empty list adds nothing.
    const auto fill = [&pool](const std::vector<Template> &templates, int count, int first) {
        for (int i = 0; !templates.empty() && i < count; ++i)
            pool.push_back(templates[static_cast<std::size_t>(first + i) % templates.size()]);
    };
    fill(policeCarTemplates, policeCacheCount, 0);
    if (swatCarTemplate) fill({swatCarTemplate}, swatCacheCount, 0);
    if (fbiCarTemplate) fill({fbiCarTemplate}, fbiCacheCount, 0);
    // A random start varies which models a pool smaller than the list receives.
    fill(civilianCarTemplates, civilianCacheCount,
        Random::Shared().Below(static_cast<int>(civilianCarTemplates.size())));
    return pool;
}

/// Garages hold seven numbers for each vehicle: model, place, yaw, colour, fuel.
void VehicleStreamer::RestoreGarages() {
    // Garages must be numbered without a gap, since the first missing one ends the loop.
    for (int garage = 0; Settings::Has(fmt::format("garage{}", garage)); ++garage) {
        const std::string stored = Settings::GetText(fmt::format("garage{}", garage));
        if (stored.size() <= EmptyGarage) continue;
        const std::vector<std::string> fields = Split(stored, ',');
        // Asks for one field beyond the seven, such as the empty one after a closing comma: 15
        // fields give two vehicles, 14 only one.
        for (std::size_t first = 0; first + GarageFields < fields.size(); first += GarageFields) {
            std::array<float, GarageFields> values{};
            bool readable = true;
            for (std::size_t i = 0; i < GarageFields; ++i) {
                const std::optional<float> value = ReadFloat(fields[first + i]);
                // Turns away text that is no number, and also infinities and NaN, which fail the
                // comparison and must not reach the casts to int.
                readable &= value && std::abs(*value) < MostStored;
                values[i] = value.value_or(0);
            }
            VehicleInfo *vehicle = readable ? SpawnVehicle(static_cast<int>(values[0]),
                                                  {values[1], values[2], values[3]}, values[4], false, false, false)
                                            : nullptr;
            if (!vehicle) {
                Log::Warning("A vehicle stored in garage {} could not be restored", garage);
                continue;
            }
            // Colour and fuel follow the spawning, because SpawnVehicle fills in a random amount
            // of fuel.
            vehicle->SetColor(static_cast<int>(values[5]));
            vehicle->savedInGarage = true;
            vehicle->SetFuel(values[6]);
        }
    }
}

// Pools

VehicleInfo *VehicleStreamer::FindPooled(int kindOrModel, bool useCache) const {
    // The cache holds traffic, sought by kind or model; the trash holds other vehicles, sought by
    // model only. The result stays in its pool until the caller removes it.
    const auto &pool = useCache ? cachedVehicles : trashedVehicles;
    if (pool.empty()) return nullptr;
    // Walks once round the pool from start, so each instance is tried whatever the start.
    const auto first = [&pool](std::size_t start, auto fits) -> VehicleInfo * {
        for (std::size_t i = 0; i < pool.size(); ++i) {
            VehicleInfo *vehicle = pool[(start + i) % pool.size()].Get();
            if (vehicle && fits(*vehicle)) return vehicle;
        }
        return nullptr;
    };
    if (!useCache || kindOrModel >= LeastModel)
        return first(0, [=](const VehicleInfo &one) { return one.modelId == kindOrModel; });
    // Kinds after FBICar, such as helicopters and motorcycles, are found by model only.
    if (kindOrModel < AnyRoadCar || kindOrModel > static_cast<int>(VehicleType::FBICar)) return nullptr;

    // The random start keeps traffic from using the same cars over and over. With five in the pool
    // it falls on 0 to 3; the walk still reaches the last.
    const auto start = static_cast<std::size_t>(Random::Shared().Below(std::max(1, static_cast<int>(pool.size()) - 1)));
    if (kindOrModel == AnyRoadCar)
        return first(start, [](const VehicleInfo &one) {
            return one.vehicleType == VehicleType::CivilianCar || one.vehicleType == VehicleType::PoliceCar;
        });
    const auto kind = static_cast<VehicleType>(kindOrModel);
    // Swat and FBI cars are taken from the front, without chance.
    return first(kind == VehicleType::CivilianCar || kind == VehicleType::PoliceCar ? start : 0,
        [=](const VehicleInfo &one) { return one.vehicleType == kind; });
}

// Takes a vehicle from its pool, or copies a template, and returns it, or null when neither is to
// be had. Unless visible is set it stays inactive until Examine finds it in range. Colour is left
// as the last user had it, so callers set their own.
VehicleInfo *VehicleStreamer::SpawnVehicle(
    int kindOrModel, Vec3 position, float yaw, bool isStatic, bool visible, bool useCache) {
    auto &pool = useCache ? cachedVehicles : trashedVehicles;
    // Frees a car for a later call: the one called back reaches the pool at the end of a coming
    // step, too late for the search below.
    if (useCache)
        CallBackDeserted(kindOrModel == AnyRoadCar ? VehicleType::PoliceCar : static_cast<VehicleType>(kindOrModel));
    VehicleInfo *vehicle = FindPooled(kindOrModel, useCache);
    if (!vehicle) {
        // With the pool exhausted, a copy is made only if the list holds this very number.
        const auto found = std::find_if(
            allCarTemplates.begin(), allCarTemplates.end(), [=](const auto &one) { return one.first == kindOrModel; });
        if (found == allCarTemplates.end()) return nullptr;
        vehicle = &AddCopy(found->second, pool);
    }
    auto entry = std::make_shared<VehicleData>();
    entry->vehicleInfo = vehicle;
    entry->visible = visible;
    entry->_static = isStatic;
    // Decides which pool takes the vehicle when it streams out.
    entry->cache = useCache;
    entry->originalSpawn = position;
    entry->originalRot = {0, yaw, 0};
    vehicle->SetVehiclePosition(position, {0, yaw, 0});
    vehicle->drivenByPlayer = false;
    spawnedVehicles.push_back(entry);
    // A vehicle is either in a pool or in spawnedVehicles; left in both, it could be handed out
    // twice. This also removes a copy that AddCopy has just put in.
    std::erase(pool, vehicle);
    // Clears siren, mute and lights left from its last use.
    if (vehicle->vehicleSiren) vehicle->vehicleSiren->SetStatus(0);
    if (visible) vehicle->Object().SetActive(true);
    vehicle->SetFuel(SomeFuel(120));
    return vehicle;
}

// Turns a spawned vehicle into traffic: once out of range, it goes to the cache. A vehicle that is
// not listed is ignored.
void VehicleStreamer::CacheVehicle(VehicleInfo &vehicle) {
    for (const Entry &entry : spawnedVehicles) {
        if (entry->vehicleInfo != &vehicle) continue;
        entry->_static = false;
        entry->cache = entry->visible = true;
    }
}

// Streaming

void VehicleStreamer::PauseVehicleStreaming() { streamDistance = 0; }
// Squares the base again, since a pause has set the distance to 0, and has the next step look at
// the whole list.
void VehicleStreamer::ResumeVehicleStreaming() {
    streamDistance = baseStreamDistance * baseStreamDistance;
    resumed = true;
}

// Runs one step over the whole list. What lies within streamDistance stays, so everything goes
// only after PauseVehicleStreaming.
void VehicleStreamer::UnstreamAllVehicles() {
    const int before = std::exchange(vehiclesPerStep, 99999);
    nextVehicleIndex = 0;
    OnStep();
    vehiclesPerStep = before;
}

// Only hides the vehicle and moves it far off; the entry stays listed until Examine finds it out
// of range and queues it. Indices therefore stay valid over several calls. An index out of range
// throws.
void VehicleStreamer::ForceUnstream(int index) {
    SceneObject &vehicle = spawnedVehicles.at(static_cast<std::size_t>(index))->vehicleInfo->Object();
    vehicle.SetActive(false);
    vehicle.SetPosition(OutOfSight);
}

void VehicleStreamer::ForceUnstream(const std::vector<int> &indices) {
    for (int index : indices)
        ForceUnstream(index);
}

void VehicleStreamer::CallBack(const VehicleInfo &vehicle) {
    for (std::size_t i = 0; i < spawnedVehicles.size(); ++i)
        if (spawnedVehicles[i]->vehicleInfo == &vehicle) ForceUnstream(static_cast<int>(i));
}

/// When no police car is free, the farthest whose officers have fallen or gone off on foot makes room for others,
/// as soon as nobody sees it.
void VehicleStreamer::CallBackDeserted(VehicleType kind) {
    const auto isOne = [kind](const Ref<VehicleInfo> &vehicle) { return vehicle && vehicle->vehicleType == kind; };
    // One car of the kind in the pool is enough.
    if (std::any_of(cachedVehicles.begin(), cachedVehicles.end(), isOne)) return;
    float farthest = 9; // squared metres: nearer ones he may stand behind
    int deserted = -1;
    for (std::size_t i = 0; i < spawnedVehicles.size(); ++i) {
        const Entry &entry = spawnedVehicles[i];
        const CarAI *driver = PoliceDriver(entry);
        // Deserted means a disabled driver with no officers left in the chase. Static and garage
        // vehicles are left out, as they would not return to the cache.
        if (!driver || driver->IsEnabled() || !driver->aiPoliceChase->cops.empty() || !entry->cache || entry->_static ||
            !isOne(entry->vehicleInfo))
            continue;
        const VehicleInfo &vehicle = *entry->vehicleInfo;
        const float distance = SquaredDistance(vehicle.Position(), playerPosition->position());
        // Besides finding the farthest, the start value of 9 rules out cars within 3 m.
        if (vehicle.drivenByPlayer || vehicle.visibleToCamera || distance < farthest) continue;
        farthest = distance;
        deserted = static_cast<int>(i);
    }
    if (deserted >= 0) ForceUnstream(deserted);
}

void VehicleStreamer::OnStep() {
    if (filling.Running()) return;
    // Entries of destroyed vehicles go first, since Examine follows vehicleInfo without a test.
    std::erase_if(spawnedVehicles, [](const Entry &entry) { return !entry->vehicleInfo; });
    const int count = static_cast<int>(spawnedVehicles.size());
    if (nextVehicleIndex >= count) nextVehicleIndex = 0;
    // Both a pause and the first step after it look at the whole list.
    const bool all = streamDistance == 0 ||
                     std::exchange(resumed, false); // after a pause nothing may appear before the player's eyes
    const int first = all ? 0 : nextVehicleIndex, end = all ? count : std::min(count, first + vehiclesPerStep);
    // Examine gets its own copy of the pointer, because a garage respawn can append to
    // spawnedVehicles and move its elements. Entries added that way wait for a later step, as end
    // is fixed.
    for (int i = first; i < end; ++i)
        Examine(Entry(spawnedVehicles[static_cast<std::size_t>(i)]));
    // Moves on by one, not by vehiclesPerStep: with 3 a step, the windows are 0 to 2, then 1 to 3,
    // and so on.
    ++nextVehicleIndex;
    // Emptied after the loop, since removing entries during it would shift the indices.
    EmptyQueue(vehiclesToCache, cachedVehicles);
    EmptyQueue(vehiclesToTrash, trashedVehicles);
    ClearIdlePoliceCar();
}

// Compares squared distances and makes one change at most: out, in, awake or still. Between
// updateDistance and streamDistance a parked vehicle is seen but does no work, while traffic keeps
// running.
void VehicleStreamer::Examine(const Entry &entry) {
    VehicleInfo &vehicle = *entry->vehicleInfo;
    const float distance = SquaredDistance(playerPosition->position(), vehicle.Position());
    const bool toPool = entry->cache && !entry->_static; // also when it was never shown
    if ((entry->visible || toPool) && distance > streamDistance) {
        StreamOut(entry);
    } else if (!entry->visible && distance < streamDistance) {
        entry->visible = true;
        vehicle.Object().SetActive(true);
    } else if (!vehicle.IsEnabled() && distance < updateDistance) {
        vehicle.SetEnabled(true);
    } else if (!vehicle.trafficVehicle && distance > updateDistance &&
               (vehicle.IsEnabled() ||
                   (vehicle.carAudio && vehicle.carAudio->m_SoundStarted))) { // far and parked: spare its work
        vehicle.SetEnabled(false);
        if (vehicle.carAudio) vehicle.carAudio->ForceStop();
    }
    // During a pause placed vehicles go back to their starting places, whether they were shown or
    // not.
    if (entry->_static && streamDistance == 0) PutBack(*entry);
}

void VehicleStreamer::StreamOut(const Entry &entry) {
    VehicleInfo &vehicle = *entry->vehicleInfo;
    entry->visible = false;
    vehicle.Object().SetActive(false);
    vehicle.OnVehicleUnstreamed(entry->_static);
    // The entry stays listed, so the vehicle appears again where it was when the player returns.
    if (entry->_static) return;
    if (!entry->cache) {
        // One saved in a garage is not queued; it stays listed and is shown again later.
        if (!vehicle.savedInGarage) vehiclesToTrash.push_back(entry);
        return;
    }
    Tell(&TrafficManager::Release, vehicle);
    vehiclesToCache.push_back(entry);
    // The instance goes to the cache, so a garage needs another in its place. Its position is
    // still the one in the garage here.
    RespawnInGarage(vehicle);
}

/// A placed vehicle returns to where it stood at the beginning.
void VehicleStreamer::PutBack(const VehicleData &entry) {
    VehicleInfo &vehicle = *entry.vehicleInfo;
    // Must come before the move, because the garage copy takes over the present position.
    RespawnInGarage(vehicle);
    vehicle.SetVehiclePosition(entry.originalSpawn, entry.originalRot);
    if (vehicle.carController) vehicle.carController->ResetMotoState();
    vehicle.SetFuel(SomeFuel(130));
    if (vehicle.vehicleSiren) vehicle.vehicleSiren->SetStatus(0);
}

/// What the player left in a garage stays there, though its instance goes back to a pool.
void VehicleStreamer::RespawnInGarage(VehicleInfo &vehicle) {
    if (!vehicle.savedInGarage) return;
    // The mark passes to the copy; left on a pooled instance, it would make a later user look like
    // garage property.
    vehicle.savedInGarage = false;
    VehicleInfo *kept =
        SpawnVehicle(vehicle.modelId, vehicle.Position(), vehicle.Object().Angles().y, false, false, false);
    if (!kept) return;
    kept->SetColor(vehicle.currentColor);
    kept->SetFuel(vehicle.GetFuel());
    // Keeps StreamOut from sending the copy to the trash.
    kept->savedInGarage = true;
}

void VehicleStreamer::EmptyQueue(std::vector<Entry> &queue, std::vector<Ref<VehicleInfo>> &pool) {
    for (const Entry &entry : queue) {
        std::erase(spawnedVehicles, entry);
        // A pooled vehicle must not keep a driver at work, and AlertCopCars passes over disabled
        // ones.
        if (entry->vehicleInfo->carAI) entry->vehicleInfo->carAI->SetEnabled(false);
        pool.push_back(entry->vehicleInfo);
    }
    queue.clear();
}

// While the player is indoors, sends away at most one idle traffic police car every 30 s. The
// pause starts only once he is found indoors.
void VehicleStreamer::ClearIdlePoliceCar() {
    if (!Alone() || Time::Now() - lastPoliceClearTime <= PoliceClearPause) return;
    if (!GameManager::Instance->PlayerInInterior()) return;
    lastPoliceClearTime = Time::Now();
    for (std::size_t i = 0; i < spawnedVehicles.size(); ++i) {
        const CarAI *driver = PoliceDriver(spawnedVehicles[i]);
        if (!driver || !spawnedVehicles[i]->vehicleInfo->trafficVehicle || driver->CopOnDuty() ||
            !driver->aiPoliceChase->cops.empty())
            continue;
        ForceUnstream(static_cast<int>(i));
        return;
    }
}

// Lights

template <class Change> void VehicleStreamer::ChangeRunning(Change change) {
    // Hidden vehicles and those with the engine off keep their lights as they are.
    for (const Entry &entry : spawnedVehicles)
        if (entry->visible && entry->vehicleInfo && entry->vehicleInfo->EngineStarted()) change(*entry->vehicleInfo);
}

void VehicleStreamer::ActivateVehiclesLights() {
    ChangeRunning([](VehicleInfo &vehicle) { vehicle.ShowNightLights(false); });
}
void VehicleStreamer::DeactivateVehiclesLights() {
    ChangeRunning([](VehicleInfo &vehicle) { vehicle.HideNightLights(); });
}

// Police cars

int VehicleStreamer::AlertCopCars(CharacterInfo *offender, Vec3 position, bool forced) {
    // Forced alerts skip the pause but start it anew for the next unforced one.
    if (!forced && Time::Now() - lastAlertTime < AlertPause) return 0;
    lastAlertTime = Time::Now();
    if (offender->interiorId == Mansion && Settings::GetInt("halloweenDecorations") == 1) return 0;
    float radius = forced ? AlertFar : AlertNear;
    int alerted = 0;
    for (const Entry &entry : spawnedVehicles) {
        CarAI *driver = FreePoliceDriver(entry);
        if (!driver) continue;
        const Vec3 place = entry->vehicleInfo->Position();
        // Being near either the reported place or the offender is enough. Cars far from both get
        // their off-duty update instead.
        if (SquaredDistance(place, position) >= radius && SquaredDistance(place, offender->Position()) >= radius) {
            driver->StartOffDutyCopUpdate();
            continue;
        }
        driver->MakeCopOnDuty(&offender->Object());
        ++alerted;
        // At wanted level 1 the first car alerted narrows the circle from 200 m to 60 m for the
        // rest, so the order of the list decides who comes from afar.
        if (player::WantedLevel() == 1) radius = AlertNear;
    }
    return alerted;
}

void VehicleStreamer::AlertCopCars() {
    for (const Entry &entry : spawnedVehicles)
        if (CarAI *driver = PoliceDriver(entry); driver && !driver->IsSearching()) driver->StartOffDutyCopUpdate();
}

// Alerts just the cars that could notice the offender. At 45 m, or 2025 squared, a car must have
// him within 120 degrees of its front; at 30 m, or 900, the direction does not matter.
int VehicleStreamer::SoftAlertCopCars(CharacterInfo *offender) {
    int alerted = 0;
    for (const Entry &entry : spawnedVehicles) {
        CarAI *driver = FreePoliceDriver(entry);
        if (!driver) continue;
        const Vec3 towards = offender->Position() - entry->vehicleInfo->Position();
        const float distance = SquaredLength(towards);
        if (distance >= SeesNear &&
            (distance >= SeesAhead || Angle(entry->vehicleInfo->ForwardAxis(), towards) >= ViewAngle))
            continue;
        driver->MakeCopOnDuty(&offender->Object());
        ++alerted;
    }
    return alerted;
}

// The index counts through spawnedVehicles, which changes as vehicles come and go, so results
// should not be kept. When null is returned, iconId is -1.
SceneObject *VehicleStreamer::GetOnDutyCop(int index, int &iconId) {
    iconId = -1;
    if (index < 0 || index >= LoadedVehiclesCount()) return nullptr;
    const Entry &entry = spawnedVehicles[static_cast<std::size_t>(index)];
    const CarAI *driver = entry->vehicleInfo ? entry->vehicleInfo->carAI.Get() : nullptr;
    if (!driver || !driver->CopOnDuty()) return nullptr;
    iconId = driver->iconId;
    return &entry->vehicleInfo->Object();
}

int VehicleStreamer::CopsOnDuty() {
    return static_cast<int>(std::count_if(spawnedVehicles.begin(), spawnedVehicles.end(), [](const Entry &entry) {
        const CarAI *driver = PoliceDriver(entry);
        // A car whose officers chase on foot counts too, as one and not by officers.
        return driver && (driver->CopOnDuty() || !driver->aiPoliceChase->cops.empty());
    }));
}

void VehicleStreamer::ClearChasingCops() {
    for (const Entry &entry : spawnedVehicles) {
        CarAI *driver = PoliceDriver(entry);
        if (!driver) continue;
        if (driver->CopOnDuty()) driver->MakeRunFromPlayer(GameManager::Instance->Player.Get());
        if (driver->aiPoliceChase && !driver->aiPoliceChase->cops.empty()) // they walk: it stands in nobody's place
            Tell(&TrafficManager::Release, *entry->vehicleInfo);
        driver->DeleteIcon();
    }
}

// Tests the middle of a block first and skips the block beyond about 71 m, so its areas are
// compared only when near. An area must lie close enough to that middle to be found. The caller
// chooses the radius: 35 squared metres is about 5.9 m.
bool VehicleStreamer::IsInRestrictedArea(Vec3 position, float radiusSquared) const {
    for (const VehicleRestrictedBlock &block : vehicleRestrictedAreas) {
        if (SquaredDistance(position, block.blockArea) >= RestrictedBlock) continue;
        for (const Vec3 &area : block.areas)
            if (SquaredDistance(position, area) < radiusSquared) return true;
    }
    return false;
}

}
