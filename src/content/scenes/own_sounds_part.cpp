/*
 * Plays the sounds of the player's own doings by watching the game's state instead of being told.
 * In each frame OwnSounds compares money, wanted level, messages, health, weapon, fuel and the
 * like with what it remembered, and plays a sound where they differ. Only drawers and doors that
 * lead elsewhere report themselves, through events joined in OnStart. Sounds that come in two
 * steps or after a wait run as routines. MakeOwnSounds creates the object with its three sources
 * and asks for many of the clips beforehand.
 */
#include "content/scenes/game_scene.h"
#include "content/sounds/handling_sounds.h"
#include "content/sounds/house_sounds.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/robbery_sounds.h"
#include "content/sounds/street_sounds.h"
#include "content/sounds/voices.h"
#include "content/sounds/world_sounds.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "core/weapons.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/interactable_object.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/multiplayer_ui.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

/// What the player's own doings sound like: car doors, drawers, old floors, money, messages on the screen, the radio of
/// a police car; and what is done to him: a hit, the hunt.
namespace content {

namespace {

class OwnSounds : public Component {
public:
    Ref<SoundSource> source, hands; // the second lies where he reaches
    Ref<SoundSource> pump;          // of the station that fills his tank

private:
    void OnStart() override {
        // Takes the present values as known, or the first frame would sound as if all the money
        // had just been earned.
        money = player::Money();
        stars = player::Stars();
        InteractableObject::Slides.Add(this, [this](const InteractableObject &furniture) {
            // The source moves to the furniture first, so that the drawer is heard from there.
            hands->Object().SetPosition(furniture.Position());
            if (Setting(BoolSetting::Sound)) hands->PlayOnce(RobberySounds::Drawer());
        });
        Door::LeadsElsewhere.Add(this, [this] {
            if (Setting(BoolSetting::Sound)) source->PlayOnce(HouseSounds::DoorShuts(), 0.7f); // behind him
        });
    }

    void OnFrame() override {
        // The remembered values up to the sound setting are renewed even in silence. Otherwise
        // switching the sound on would play a change of money from long ago.
        const int had = std::exchange(money, player::Money()), wasHunted = std::exchange(hunted, Hunted());
        const void *who = PlayerController::Instance->current3RDCharacter.Get();
        const bool same = who == std::exchange(himself, who); // another of the crew has his own money and wounds
        // Must come before MessageSound and BeginsTogether, which look at the message stored by
        // it.
        const bool informed = Read();
        const VehicleInfo *vehicle = PlayerController::Instance->playerState == PlayerState::InVehicle
                                         ? PlayerController::Instance->currentVehicle.Get()
                                         : nullptr;
        // Getting in and getting out are both a change of this value; on foot there is no vehicle,
        // whatever was driven last.
        const bool sat = std::exchange(sits, vehicle != nullptr);
        if (vehicle)
            hasDoors = vehicle->vehicleType != VehicleType::CivMoto && vehicle->vehicleType != VehicleType::PoliceMoto;
        if (!Setting(BoolSetting::Sound)) return;

        // Gaining is played in full, spending at 0.4. Nothing is heard if another character has
        // just taken over.
        if (same && money != had) source->PlayOnce(InterfaceSounds::Money(), money > had ? 1 : 0.4f);
        // A first star and each further one call the radio; falling from 3 to 2 is silent, and
        // only the drop to 0 brings the notification.
        if (hunted > wasHunted) source->PlayOneOf(Voices::PoliceRadio());
        if (wasHunted > 0 && hunted == 0) source->PlayOnce(InterfaceSounds::Notification(), 0.5f);
        Feel(same);
        Handle();
        Refuel(vehicle);
        if (informed) source->PlayOnce(MessageSound(), BeginsTogether() ? 1.0f : 0.6f); // an alarm rings with it
        Count();
        Rise();
        Chat();
        Move();
        // hasDoors is renewed only while he sits, so on getting out it still describes the vehicle
        // he leaves. Motorbikes stay silent.
        if (sits != sat && hasDoors) Start(door, UseDoor());
        // The first call comes 5 to 15 seconds after getting in, later ones 20 to 45 seconds
        // apart, and only in a police vehicle.
        if (sits && !sat) nextCall = Time::Now() + random.Real(5, 15);
        if (vehicle && vehicle->IsPoliceVehicle() && Time::Now() > nextCall) {
            source->PlayOneOf(Voices::PoliceRadio(), 0.5f);
            nextCall = Time::Now() + random.Real(20, 45);
        }
    }

    /// Whether there is another message than before. One may take the place of the last.
    bool Read() {
        const ObjectivesUI &screen = *ObjectivesUI::Instance;
        const std::string &title = screen.notificationTitle->Text();
        // Forgetting a message once it is gone lets the same words count as new when they appear
        // again. While it stays visible, an unchanged title is reported once.
        if (!screen.NotificationVisible()) message.clear();
        return screen.NotificationVisible() && title != std::exchange(message, title);
    }

    bool Says(const char *words) const { return message.find(words) != std::string::npos; }
    bool BeginsTogether() const { return Online() && Says("Robbery Started!"); }
    ClipPtr MessageSound() const {
        // Failure is tested first, so it wins over the other two sounds.
        if (Says("Failed!")) return InterfaceSounds::Lost(player::Team());
        return BeginsTogether() ? InterfaceSounds::CountdownGo() : InterfaceSounds::Notification();
    }

    /// The numbers before something begins.
    void Count() {
        const Label &number = *ObjectivesUI::Instance->countdownText;
        const std::string &text = number.Text();
        // Forgets the last number when the countdown is hidden, so that the next one ticks from
        // its first number even if it is the same.
        if (!number.IsEnabled()) return counted.clear();
        if (text != std::exchange(counted, text)) source->PlayOnce(InterfaceSounds::CountdownTick());
    }

    /// A new line, unless he is reading there.
    void Chat() {
        const MultiplayerUI *screen = MultiplayerUI::Instance.Get();
        // Only the address of the newest line is compared, never what it says. The first line seen
        // has nothing before it and stays silent, and without a multiplayer screen there is none.
        const void *newest = screen ? screen->chatMessages.front().get() : nullptr, *last = std::exchange(line, newest);
        if (last && newest != last && !screen->ChatOpen()) source->PlayOnce(InterfaceSounds::Chat());
    }

    /// A star more on the win screen; the next level online.
    void Rise() {
        const bool celebrated = std::exchange(celebrates, WinScreenUI::Instance && WinScreenUI::Instance->IsVisible());
        // Stars are compared only at the moment the win screen appears. A win that adds none plays
        // nothing here.
        if (celebrates && !celebrated)
            if (const int had = std::exchange(stars, player::Stars()); stars > had) Start(star, AwardStar());
        const MPPlayerInfo *player = Online() ? MPClient::Instance->myPlayerInfo() : nullptr;
        // The level counts as 0 while offline or without player information. Requiring more than 0
        // before keeps the first known level, say from 0 to 12, from sounding like a rise.
        const int before = std::exchange(level, player ? player->playerLevel : 0);
        if (before > 0 && level > before) source->PlayOnce(InterfaceSounds::LevelUp());
    }

    /// Now and then a jump costs breath, and a board gives way.
    void Move() {
        const FP_Controller &legs = *PlayerController::Instance->fp_Controller;
        // The count falls back on landing, which is no jump. Efforts grow only with a real jump,
        // and every third one is heard.
        if (const int before = std::exchange(jumps, legs.jumpsSinceLanding); jumps > before && ++efforts % 3 == 0) {
            const CharacterInfo &body = *PlayerController::Instance->playerCharacterInfo;
            source->PlayOneOf(Voices::Effort(body.skeletonType == SkeletonType::Female), 0.5f);
        }
        const bool onBoards = legs.IsGrounded() && legs.IsMoving() && legs.SurfaceTag() == tag::Wood &&
                              GameManager::Instance->PlayerInHouseInterior() != -1;
        // The time runs down only while he walks on wood inside a house, since the first test ends
        // the line before anything is subtracted.
        if (!onBoards || (untilCreak -= Time::Delta()) > 0) return;
        untilCreak = random.Real(7, 14); // one step in twenty
        source->PlayOneOf(HouseSounds::FloorCreaks(), 0.7f);
    }

    // Being wanted counts as at least 1, even at level 0, so that OnFrame notices both the
    // beginning and the end of the hunt.
    static int Hunted() { return player::Wanted() ? std::max(1, player::WantedLevel()) : 0; }

    /// Whatever costs health or armour is heard, or one would die of shots that one never noticed.
    void Feel(bool same) {
        const CharacterInfo *body = player::Himself();
        const CharacterHealth *health = body ? body->health.Get() : nullptr;
        // Health and armour are added, so a hit caught by armour counts too. From 150, a fall to
        // 149.5 is ignored and one to 149 is heard. The new sum is stored before any return, so a
        // skipped loss is not heard later.
        const float now = health ? health->GetHealth() + health->GetArmour() : 0, before = std::exchange(strength, now);
        if (!body || !same || now > before - 1) return;
        constexpr float Apart = 0.12f; // seconds between two blows
        // Several hits within 0.12 seconds make one sound, as with a burst of shots.
        if (Time::Now() - lastBlow < Apart) return;
        lastBlow = Time::Now();
        source->PlayOneOf(WorldSounds::Struck());
        // The blow has been heard by now; the cry is rarer, with 0.9 to 1.6 seconds between two,
        // and the dead do not cry.
        if (Time::Now() < nextCry || !body->IsAlive()) return;
        nextCry = Time::Now() + random.Real(0.9f, 1.6f);
        source->PlayOneOf(Voices::Pain(body->skeletonType == SkeletonType::Female), 0.8f);
    }

    void Handle() {
        const WeaponInfo *held = WeapsManager::Instance->CurrentWeapon();
        // No weapon counts as bare hands, so putting one away changes the value but makes no
        // sound.
        const int before = std::exchange(weapon, held ? held->weapIndex : weapon::Hands);
        if (weapon != before && weapon != weapon::Hands) source->PlayOnce(HandlingSounds::Drawn());
        const bool low = PlayerController::Instance->fp_Controller->IsCrouching();
        if (low != std::exchange(kneels, low)) source->PlayOnce(HandlingSounds::Kneels());
    }

    void Refuel(const VehicleInfo *vehicle) {
        const float now = vehicle ? vehicle->GetFuel() : 0, before = std::exchange(fuel, now);
        // Each rise of fuel in the same vehicle keeps the pump going for another 0.3 seconds,
        // which bridges frames in which the fuel stands still.
        if (vehicle && vehicle == std::exchange(refuelled, vehicle) && now > before) pumpsUntil = Time::Now() + 0.3f;
        // Started and stopped only when the state differs, or the loop would begin again in every
        // frame.
        if (const bool pumps = Time::Now() < pumpsUntil; pumps != pump->IsPlaying())
            pumps ? pump->Play() : pump->Stop();
    }

    /// When the band has played, and the star is seen.
    Routine AwardStar() {
        co_await Seconds(5);
        source->PlayOnce(InterfaceSounds::LevelUp());
    }

    Routine UseDoor() {
        source->PlayOnce(StreetSounds::CarDoorOpens());
        // The pause between opening and slamming; the same two sounds serve for getting in and
        // out.
        co_await Seconds(0.45f);
        source->PlayOnce(StreetSounds::CarDoorSlams());
    }

    Random random{11}; // its own, so that nothing else depends on what is heard
    RoutineHandle door, star;
    int money = 0, hunted = 0, weapon = 0;
    const void *himself = nullptr; // this and the next are compared only
    const VehicleInfo *refuelled = nullptr;
    float strength = 0, lastBlow = 0, nextCry = 0; // health with armour; game time
    float fuel = 0, pumpsUntil = 0;
    bool kneels = false;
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
    // Unlike the hands, which have a nearest and a farthest distance, this source and the pump are
    // not placed in the world.
    sounds.source = object.Add<SoundSource>([](SoundSource &source) { source.placed = 0; });
    sounds.pump = object.AddChild("Pump").Add<SoundSource>([](SoundSource &source) {
        source.placed = 0;
        source.loop = true;
        source.clip = HandlingSounds::Refuels();
    });
    sounds.hands = object.AddChild("Hands").Add<SoundSource>([](SoundSource &source) {
        source.nearest = 1;
        source.farthest = 15;
    });
    // Called only to have the clips made while the scene is built, and not in the frame that first
    // plays them; the results are dropped.
    for (const auto prepare : {&InterfaceSounds::Money, &InterfaceSounds::Notification, &StreetSounds::CarDoorOpens,
             &StreetSounds::CarDoorSlams})
        prepare();
    for (const auto prepare : {&InterfaceSounds::CountdownTick, &InterfaceSounds::CountdownGo,
             &InterfaceSounds::LevelUp, &InterfaceSounds::Chat, &RobberySounds::Drawer, &HouseSounds::DoorShuts})
        prepare();
    for (const auto prepare : {&HandlingSounds::Drawn, &HandlingSounds::Kneels})
        prepare();
    WorldSounds::Struck();
    Voices::PoliceRadio();
    HouseSounds::FloorCreaks();
}

const ScenePart part{68, MakeOwnSounds};

}

}
