#include "content/scenes/game_scene.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/robbery_sounds.h"
#include "content/sounds/street_sounds.h"
#include "content/sounds/voices.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_info.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/interactable_object.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"

/// What the player's own doings sound like: car doors, drawers, old floors, money, messages on the screen, the radio of
/// a police car.
namespace content {

namespace {

class OwnSounds : public Component {
public:
    Ref<SoundSource> source, hands; // the second lies where he reaches

private:
    void OnStart() override {
        money = player::Money();
        stars = Stars();
        InteractableObject::Slides.Add(this, [this](const InteractableObject &furniture) {
            hands->Object().SetPosition(furniture.Position());
            if (Setting(BoolSetting::Sound)) hands->PlayOnce(RobberySounds::Drawer());
        });
        Door::LeadsElsewhere.Add(this, [this] {
            if (Setting(BoolSetting::Sound)) source->PlayOnce(HouseSounds::DoorShuts(), 0.7f); // behind him
        });
    }

    void OnFrame() override {
        const int had = std::exchange(money, player::Money());
        const bool informed = Read();
        const VehicleInfo *vehicle = PlayerController::Instance->playerState == PlayerState::InVehicle
                                         ? PlayerController::Instance->currentVehicle.Get()
                                         : nullptr;
        const bool sat = std::exchange(sits, vehicle != nullptr);
        if (vehicle)
            hasDoors = vehicle->vehicleType != VehicleType::CivMoto && vehicle->vehicleType != VehicleType::PoliceMoto;
        if (!Setting(BoolSetting::Sound)) return;

        if (money > had) source->PlayOnce(InterfaceSounds::Money());
        if (informed) source->PlayOnce(MessageSound(), BeginsTogether() ? 1.0f : 0.6f); // an alarm rings with it
        Count();
        Rise();
        Chat();
        Move();
        if (sits != sat && hasDoors) Start(door, UseDoor());
        if (sits && !sat) nextCall = Time::Now() + random.Real(5, 15);
        if (vehicle && vehicle->IsPoliceVehicle() && Time::Now() > nextCall) {
            source->PlayOnce(random.Pick(Voices::PoliceRadio()), 0.5f);
            nextCall = Time::Now() + random.Real(20, 45);
        }
    }

    /// Whether there is another message than before. One may take the place of the last.
    bool Read() {
        const ObjectivesUI &screen = *ObjectivesUI::Instance;
        const std::string &title = screen.notificationTitle->Text();
        if (!screen.NotificationVisible()) message.clear();
        return screen.NotificationVisible() && title != std::exchange(message, title);
    }

    bool Says(const char *words) const { return message.find(words) != std::string::npos; }
    bool BeginsTogether() const { return Online() && Says("Robbery Started!"); }
    ClipPtr MessageSound() const {
        if (Says("Failed!")) return InterfaceSounds::Lost(player::Team());
        return BeginsTogether() ? InterfaceSounds::CountdownGo() : InterfaceSounds::Notification();
    }

    /// The numbers before something begins.
    void Count() {
        const Label &number = *ObjectivesUI::Instance->countdownText;
        const std::string &text = number.Text();
        if (!number.IsEnabled()) return counted.clear();
        if (text != std::exchange(counted, text)) source->PlayOnce(InterfaceSounds::CountdownTick());
    }

    /// A new line, unless he is reading there.
    void Chat() {
        const MultiplayerUI *screen = MultiplayerUI::Instance.Get();
        const void *newest = screen ? screen->chatMessages.front().get() : nullptr, *last = std::exchange(line, newest);
        if (last && newest != last && !screen->ChatOpen()) source->PlayOnce(InterfaceSounds::Chat());
    }

    static int Stars() {
        int sum = 0;
        for (int heist = 0; heist < business::Count; ++heist)
            sum += PlayerData::Instance->GetHeistStatus(Number(player::Team()), heist);
        return sum;
    }

    /// A star more on the win screen; the next level online.
    void Rise() {
        const bool celebrated = std::exchange(celebrates, WinScreenUI::Instance && WinScreenUI::Instance->IsVisible());
        if (celebrates && !celebrated)
            if (const int had = std::exchange(stars, Stars()); stars > had) Start(star, AwardStar());
        const MPPlayerInfo *player = Online() ? MPClient::Instance->myPlayerInfo() : nullptr;
        const int before = std::exchange(level, player ? player->playerLevel : 0);
        if (before > 0 && level > before) source->PlayOnce(InterfaceSounds::LevelUp());
    }

    /// Now and then a jump costs breath, and a board gives way.
    void Move() {
        const FP_Controller &legs = *PlayerController::Instance->fp_Controller;
        if (const int before = std::exchange(jumps, legs.jumpsSinceLanding); jumps > before && ++efforts % 3 == 0) {
            const CharacterInfo &body = *PlayerController::Instance->playerCharacterInfo;
            source->PlayOnce(random.Pick(Voices::Effort(body.skeletonType == SkeletonType::Female)), 0.5f);
        }
        const bool onBoards = legs.IsGrounded() && legs.IsMoving() && legs.SurfaceTag() == tag::Wood &&
                              GameManager::Instance->PlayerInHouseInterior() != -1;
        if (!onBoards || (untilCreak -= Time::Delta()) > 0) return;
        untilCreak = random.Real(7, 14); // one step in twenty
        source->PlayOnce(random.Pick(HouseSounds::FloorCreaks()), 0.7f);
    }

    /// When the band has played, and the star is seen.
    Routine AwardStar() {
        co_await Seconds(5);
        source->PlayOnce(InterfaceSounds::LevelUp());
    }

    Routine UseDoor() {
        source->PlayOnce(StreetSounds::CarDoorOpens());
        co_await Seconds(0.45f);
        source->PlayOnce(StreetSounds::CarDoorSlams());
    }

    Random random{11}; // its own, so that nothing else depends on what is heard
    RoutineHandle door, star;
    int money = 0;
    bool sits = false, hasDoors = false, celebrates = false;
    int stars = 0, level = 0, jumps = 0, efforts = 0;
    float untilCreak = 5;
    std::string message, counted;
    const void *line = nullptr; // of the chat
    float nextCall = 0;         // of the radio
};

void MakeOwnSounds(GameScene &game) {
    SceneObject &object = SceneObject::New("Own sounds", nullptr, &game.scene);
    OwnSounds &sounds = object.Add<OwnSounds>();
    sounds.source = object.Add<SoundSource>([](SoundSource &source) { source.placed = 0; });
    sounds.hands = object.AddChild("Hands").Add<SoundSource>([](SoundSource &source) {
        source.nearest = 1;
        source.farthest = 15;
    });
    for (const auto prepare : {&InterfaceSounds::Money, &InterfaceSounds::Notification, &StreetSounds::CarDoorOpens,
             &StreetSounds::CarDoorSlams})
        prepare();
    for (const auto prepare : {&InterfaceSounds::CountdownTick, &InterfaceSounds::CountdownGo,
             &InterfaceSounds::LevelUp, &InterfaceSounds::Chat, &RobberySounds::Drawer, &HouseSounds::DoorShuts})
        prepare();
    Voices::PoliceRadio();
    HouseSounds::FloorCreaks();
}

const ScenePart part{68, MakeOwnSounds};

}

}
