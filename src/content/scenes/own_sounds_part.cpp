#include "content/scenes/game_scene.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/street_sounds.h"
#include "content/sounds/voices.h"
#include "core/player_data.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"

/// What the player's own doings sound like: car doors, money, messages on the screen, the radio of a police car.
namespace content {

namespace {

class OwnSounds : public Component {
public:
    Ref<SoundSource> source;

private:
    void OnStart() override { money = PlayerData::Instance->GetPlayerMoney(); }

    void OnFrame() override {
        const int had = std::exchange(money, PlayerData::Instance->GetPlayerMoney());
        const bool knew = std::exchange(informed, ObjectivesUI::Instance->NotificationVisible());
        const VehicleInfo *vehicle = PlayerController::Instance->playerState == PlayerState::InVehicle
                                         ? PlayerController::Instance->currentVehicle.Get()
                                         : nullptr;
        const bool sat = std::exchange(sits, vehicle != nullptr);
        if (vehicle)
            hasDoors = vehicle->vehicleType != VehicleType::CivMoto && vehicle->vehicleType != VehicleType::PoliceMoto;
        if (!Setting(BoolSetting::Sound)) return;

        if (money > had) source->PlayOnce(InterfaceSounds::Money());
        if (informed && !knew) source->PlayOnce(InterfaceSounds::Notification(), 0.6f);
        if (sits != sat && hasDoors) Start(door, UseDoor());
        if (sits && !sat) nextCall = Time::Now() + random.Real(5, 15);
        if (vehicle && vehicle->IsPoliceVehicle() && Time::Now() > nextCall) {
            source->PlayOnce(random.Pick(Voices::PoliceRadio()), 0.5f);
            nextCall = Time::Now() + random.Real(20, 45);
        }
    }

    Routine UseDoor() {
        source->PlayOnce(StreetSounds::CarDoorOpens());
        co_await Seconds(0.45f);
        source->PlayOnce(StreetSounds::CarDoorSlams());
    }

    Random random{11}; // its own, so that nothing else depends on what is heard
    RoutineHandle door;
    int money = 0;
    bool informed = false, sits = false, hasDoors = false;
    float nextCall = 0; // of the radio
};

void MakeOwnSounds(GameScene &game) {
    SceneObject &object = SceneObject::New("Own sounds", nullptr, &game.scene);
    object.Add<OwnSounds>().source = object.Add<SoundSource>([](SoundSource &source) { source.placed = 0; });
    for (const auto prepare : {&InterfaceSounds::Money, &InterfaceSounds::Notification, &StreetSounds::CarDoorOpens,
             &StreetSounds::CarDoorSlams})
        prepare();
    Voices::PoliceRadio();
}

const ScenePart part{68, MakeOwnSounds};

}

}
