/*
 * Stations that stage traffic and police for the tour's pictures. They put the player at a chosen
 * place, set the hour or his wanted level through the game's singletons, then wait until the
 * living city brings about the moment. Waits under fire go through Survive, and pictures from
 * outside the player's eyes through PictureFrom. What a station sets in the singletons outlasts
 * it, so the hour and the wanted level at its end are what the next one finds. The constants at
 * the bottom enter the stations into the tour's list.
 */
#include "characters/actors_manager.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/tour/road.h"
#include "core/businesses.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/car_ai_traffic_driving.h"
#include "traffic/road_checkpoint.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"
#include "world/sky_manager.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace content {

using namespace game;

namespace {

// Parked cars drop out because only an enabled AI counts, and hidden ones because they would not
// be in the picture. The pointers belong to the streamer, so callers ask again at each check
// rather than keep the list.
std::vector<VehicleInfo *> DrivenNear(Vec3 place, float metres) {
    std::vector<VehicleInfo *> near;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
        if (VehicleInfo *vehicle = entry->vehicleInfo.Get(); vehicle && entry->visible && vehicle->carAI &&
                                                             vehicle->carAI->IsEnabled() &&
                                                             Distance(vehicle->Position(), place) < metres)
            near.push_back(vehicle);
    return near;
}

/// Police shoot while the tour waits for its picture.
void Survive(Tour &tour, const std::string &what, float seconds, const std::function<bool()> &happened) {
    // WaitUntil asks its condition once before every frame, so health is refilled that often. He
    // only has to live through the damage of a single frame.
    tour.WaitUntil(what, seconds, [&] {
        GameManager::Instance->SetPlayerHealth(100, 100);
        return happened();
    });
}

/// A camera of the tour's own, that looks from one point to another, and from before a wall rather than from within.
void PictureFrom(Tour &tour, Vec3 from, Vec3 to, const char *name, const char *seen) {
    // The line runs outwards from a point above the target, so it finds the wall nearest to the
    // target. The camera then stands 0.6 m from that wall on the target's side, and everything
    // below works with the moved point.
    if (const Hit wall = Physics::Line(to + Up, from, Bits(layer::Default, layer::Buildings)))
        from = wall.point + Normalized(to - from) * 0.6f;
    SceneObject &eye = SceneObject::New("Tour eye");
    eye.SetPose(from, LookRotation(to - from));
    eye.Add<Camera>([](Camera &camera) {
        camera.fieldOfView = 60;
        camera.farPlane = 400;
        camera.order = 50;
    });
    // Levels of detail follow the player's eye, not this one
    const auto show = [&](int level) {
        // Only vehicles within 35 units of the camera are forced, measured from where it stands
        // after the wall has been allowed for.
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (VehicleInfo *vehicle = entry->vehicleInfo.Get(); vehicle && Distance(vehicle->Position(), from) < 35)
                for (DetailLevels *detail : vehicle->Object().AllBelow<DetailLevels>())
                    detail->forced = level;
    };
    // The levels are forced before the wait, so that the frames leading up to the capture are
    // already drawn with them and through the new camera.
    show(0);
    tour.Wait(0.1f);
    tour.Picture(name, seen);
    // The forced level is replaced and the camera destroyed before the last wait, so that the next
    // step of a station sees the player's own view again.
    show(-1);
    eye.Destroy();
    tour.Wait(0.1f);
}

/// The longest queue before a red light around, the last car first.
std::vector<VehicleInfo *> LongestQueue() {
    // Ordered by number and not by address: addresses differ from run to run, and equally long
    // queues would then be chosen differently.
    const auto byNumber = [](const RoadCheckpoint *a, const RoadCheckpoint *b) { return a->id < b->id; };
    std::map<const RoadCheckpoint *, std::vector<VehicleInfo *>, decltype(byNumber)> queues;
    for (VehicleInfo *one : DrivenNear(player::Place(), 190)) {
        // A car belongs to the light that it is heading for at present. It counts as queuing when
        // that light is red, its speed is below 1 and it is less than 50 units away, which leaves
        // out cars still rolling up.
        const RoadCheckpoint *light = one->carAI->aiTrafficDriving->target[0].Get();
        if (light && light->trafficLightId > 0 && light->getTrafficColor() == TrafficColor::Red &&
            one->GetSpeed() < 1 && Distance(light->Position(), one->Position()) < 50)
            queues[light].push_back(one);
    }
    std::vector<VehicleInfo *> longest;
    for (auto &[light, queue] : queues) {
        // Farthest from the light comes first, so front() is the tail of the queue and the next
        // element is the car before it.
        std::sort(queue.begin(), queue.end(), [light = light](const VehicleInfo *a, const VehicleInfo *b) {
            return Distance(a->Position(), light->Position()) > Distance(b->Position(), light->Position());
        });
        // Strictly longer, so among equal queues the light with the lowest number wins. With no
        // queue at all the result is empty, and the caller has to check its size.
        if (queue.size() > longest.size()) longest = queue;
    }
    return longest;
}

void QueueAtRedLight(Tour &tour) {
    constexpr Vec3 Crossing{160, 3, 277};
    constexpr std::size_t Long = 3;
    // He stands 13 m from the crossing along both axes, and a yaw of 225 degrees turns him back
    // towards it.
    Appear(tour, Crossing + Vec3(13, 1.2f, 13), {0, 225, 0});
    SkyManager::Instance->SetTime(12, true);
    const int usual = std::exchange(TrafficManager::Instance->maxVehicles, 30); // the rush hour
    std::vector<VehicleInfo *> queue;
    // The condition stores the queue that it has just measured, so the cars used below are those
    // of the successful check. At least three of them also makes front() and queue[1] valid.
    tour.WaitUntil("a queue at a red light", 600, [&] { return (queue = LongestQueue()).size() >= Long; });
    TrafficManager::Instance->maxVehicles = usual;
    const VehicleInfo &last = *queue.front();
    // The spot is 4.4 m to the right of the last car and 5 m behind it. Looking from there at the
    // second last car brings the queue ahead into view.
    const Vec3 beside = last.Position() + last.Object().RightAxis() * 4.4f - last.ForwardAxis() * 5.0f;
    const float towards = YawOf(LookRotation(queue[1]->Position() - beside));
    GameManager::Instance->TeleportPlayer(beside + Up, {0, towards, 0}, false);
    tour.Wait(0.5f);
    tour.Picture("red-light", "a queue at a red light, from the pavement");
}

/// The next patrol may be far away.
void CallPatrol(const Stretch &street) {
    // In Chase this is 25 m behind the player's car, which is put at -20, so the patrol starts
    // just outside the 24 m that count as behind him and has to close up.
    VehicleInfo *patrol = VehicleStreamer::Instance->SpawnVehicle(
        vehicle::PoliceSaloon, street.At(-45), street.Heading(), false, false, true);
    // The AI is switched on first and then given the player's character as the one to hunt.
    patrol->carAI->SetEnabled(true);
    patrol->carAI->MakeCopOnDuty(&GameManager::Instance->playerCharacterInfo->Object());
}

void Chase(Tour &tour) {
    const Stretch street = StretchNear({16, 0, 200});
    Appear(tour, street.At(0, 1) + Up, {0, street.Heading(), 0});
    VehicleInfo &car = *VehicleStreamer::Instance->SpawnVehicle(
        vehicle::MuscleCar, street.At(-20), street.Heading(), false, true, false);
    tour.Wait(0.5f);
    PlayerController::Instance->PutPlayerInVehicle(&car.Object(), 0);
    Singleplayer::Instance->SetWantedLevel(2);
    CallPatrol(street);
    // Asked anew at every check, as both the car and its hunters move. Ordinary traffic nearby is
    // dropped, and only cars with a cop on duty remain.
    const auto hunters = [&] {
        auto near = DrivenNear(car.Position(), 24);
        std::erase_if(near, [](const VehicleInfo *one) { return !one->carAI->CopOnDuty(); });
        return near;
    };
    Survive(tour, "police behind the player", 90, [&] { return !hunters().empty(); });
    // Finger 1 stays on the pedal through both pictures, until the release further down.
    tour.Press("Gas", 1);
    Survive(tour, "the chase", 3, [&] { return car.GetSpeed() > 200; });
    tour.Picture("chase", "hunted, seen from behind the wheel");
    SkyManager::Instance->SetTime(23, true);
    tour.Wait(0.5f);
    // Taken once, so that the camera's place and its aim agree although the car drives on. At 20
    // m/s it gets about 2 m further during the short wait in PictureFrom.
    const Vec3 middle = car.Position();
    PictureFrom(tour, middle + Vec3(16, 26, -18), middle, "chase-from-above", "the same from above at night");
    tour.Release(1);
    SkyManager::Instance->SetTime(12, true);
    PlayerController::Instance->RemoveFromVehicle(true);
}

void OfficersGetOut(Tour &tour) {
    const Stretch street = StretchNear({160, 0, 340});
    Appear(tour, street.At(0, 6) + Up, {0, street.Heading(), 0});
    Singleplayer::Instance->SetWantedLevel(1);
    CallPatrol(street);
    // A car qualifies once its list of cops is no longer empty, that is, when officers have come
    // out. If several qualify in one check, the last in the streamer's list is kept.
    VehicleInfo *patrol = nullptr;
    Survive(tour, "officers beside their car", 120, [&] {
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles)
            if (VehicleInfo *one = entry->vehicleInfo.Get(); one && one->carAI && one->carAI->IsCopCar() &&
                                                             !one->carAI->aiPoliceChase->cops.empty() &&
                                                             Distance(one->Position(), player::Place()) < 40)
                patrol = one;
        return patrol != nullptr;
    });
    // This counts frames rather than seconds: the thirteenth check succeeds, after twelve frames.
    // The count survives between checks because Survive calls the same function object by
    // reference.
    Survive(tour, "a moment", 2, [passed = 0]() mutable { return ++passed > 12; });
    // The direction is flattened, so a difference in height does not tilt it. The camera stands 6
    // m from the car on the player's side and 2.6 m above it.
    const Vec3 player = player::Place(), towards = Normalized(Flat(patrol->Position() - player));
    PictureFrom(tour, patrol->Position() - towards * 6.0f + Up * 2.6f, patrol->Position(), "officers",
        "officers get out of their car");
    if (patrol->IsLocked()) throw std::runtime_error("the car that they have left is locked");
    Singleplayer::Instance->ClearWantedLevel(false, true);
}

void SwatBeforeTheBank(Tour &tour) {
    const city::OpenBuilding &bank = city::TheCity().openBuildings.at(business::CentralBank);
    Appear(tour, bank.arrival.position + Up, {0, bank.arrival.yaw, 0});
    Singleplayer::Instance->SetWantedLevel(3);
    CharacterInfo *player = player::Himself();
    std::vector<Ref<VehicleInfo>> cars;
    const VehicleInfo *arrived = nullptr;
    // Each check asks for one car until two have been granted, and a refusal is simply tried again
    // a frame later. The wait ends as soon as one car has let officers out, even if the second is
    // still missing.
    Survive(tour, "two SWAT cars before the bank", 150, [&] {
        if (cars.size() < 2)
            if (VehicleInfo *car = TrafficManager::Instance->RequestSwatCar(player)) {
                car->carAI->aiPoliceChase->copsToSpawn = 4;
                cars.emplace_back(car);
            }
        for (const Ref<VehicleInfo> &car : cars)
            if (!car->carAI->aiPoliceChase->cops.empty()) arrived = car.Get();
        return arrived != nullptr;
    });
    const Vec3 car = arrived->Position();
    // The centre of the bank's area is two-dimensional, and its y is the world's z. Pointing from
    // the bank to the car, this puts the camera behind the car, with the bank in the background.
    const Vec3 back = Normalized(Flat(car - Vec3(bank.area.centre.x, 0, bank.area.centre.y)));
    PictureFrom(tour, car + back * 8.0f + Up * 2.5f, car + Up, "swat", "SWAT cars before the robbed bank");
    Singleplayer::Instance->ClearWantedLevel(false, true);
}

const Tour::Station redLight{32, "traffic at a red light", QueueAtRedLight}, chase{33, "chase", Chase},
    officers{34, "officers get out", OfficersGetOut}, swat{35, "SWAT before the bank", SwatBeforeTheBank};

}

}
