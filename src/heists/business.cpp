/*
 * Gives businesses what their robberies share: an alarm that can soften with time, one movable
 * source for effects, trigger zones that start switched off, and notices on the screen.
 * BusinessMission builds on this for a player alone. CreateHeist puts the icon on the map and then
 * opens the business, RemoveHeist takes both back, and OnElementCreated sorts the arriving pieces
 * into doors and the rest. One clerk at a time is kept in worker, put back in his place while he
 * is there and let go on death or withdrawal.
 */
#include "heists/business.h"

#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/interact_area.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "world/small_components.h"

namespace game {

static constexpr float AlarmVolume = 0.5f;

void Business::OnCreated() {
    alarm = Object().AddChild("Alarm").Add<SoundSource>([this](SoundSource &source) {
        source.clip = sounds.alarm;
        source.loop = true;
        source.nearest = 12;
        source.farthest = 120;
    });
    alarm->Object().SetPosition(places.heistTrigger.centre);
    effects = Object().AddChild("Sounds").Add<SoundSource>([](SoundSource &source) {
        source.nearest = 3;
        source.farthest = 60;
    });
}

CustomTrigger &Business::AddZone(const char *name, const HeistZone &zone) { return AddZone(name, zone, zone.centre); }

// The object stands where the caller wants it, and the box is shifted so that it still covers the
// zone: with the zone's centre at x = 10 and the object at x = 8, the box is offset by 2.
CustomTrigger &Business::AddZone(const char *name, const HeistZone &zone, Vec3 stands) {
    SceneObject &object = Object().AddChild(name);
    object.SetActive(false);
    object.SetLayer(layer::Trigger);
    object.SetPosition(stands);
    object.Add<BoxCollider>([&](BoxCollider &box) {
        box.Set(zone.centre - stands, zone.size);
        box.SetTrigger(true);
    });
    return object.Add<CustomTrigger>([this](CustomTrigger &trigger) {
        // The lambda's this is the business, so Object() is the business's own object and not the
        // trigger's.
        trigger.owner = Object();
        trigger.sendInfo = true;
    });
}

void Business::RingAlarm(float seconds) {
    // A softening left over from an earlier ring would go on lowering the volume of this one.
    Stop(alarmRoutine);
    if (!sounds.alarm || !Setting(BoolSetting::Sound)) return;
    // Set anew each time, as SoftenLater may have left it lower.
    alarm->volume = AlarmVolume;
    alarm->Play();
    if (seconds > 0) Start(alarmRoutine, SoftenLater(seconds));
}

/// Nobody bears it for long, but without it a robbery would end in silence.
Routine Business::SoftenLater(float seconds) {
    constexpr float Left = 0.3f, Takes = 6; // share, seconds
    co_await Seconds(seconds);
    // Sinks from 0.5 to about 0.15 in 6 seconds, some 0.058 a second whatever the frame rate. The
    // alarm then rings on at that volume until SilenceAlarm.
    while (alarm->volume > AlarmVolume * Left) {
        alarm->volume -= AlarmVolume * (1 - Left) * Time::Delta() / Takes;
        co_await NextFrame();
    }
}

void Business::SilenceAlarm() {
    Stop(alarmRoutine);
    alarm->Stop();
}

void Business::PlaySound(const ClipPtr &clip, Vec3 place) {
    if (!clip || !Setting(BoolSetting::Sound)) return;
    effects->Object().SetPosition(place);
    effects->PlayOnce(clip);
}

void Business::PlaySound(const std::vector<ClipPtr> &takes, Vec3 place) {
    if (!Setting(BoolSetting::Sound)) return;
    effects->Object().SetPosition(place);
    effects->PlayOneOf(takes);
}

void Business::HearNotes() {
    // Limits the rate, so it may be called in every frame. nextBundle starts at 0, which lets the
    // first call be heard at once.
    if (Time::Now() < nextBundle) return;
    nextBundle = Time::Now() + Random::Shared().Real(0.7f, 1.5f);
    PlaySound(sounds.cash, player::Place());
}

void Business::Notify(const std::string &title, const std::string &text, float seconds) {
    Tell(&ObjectivesUI::ShowNotification, title, text, seconds);
}

void Business::Show(const Ref<SceneObject> &piece, bool on) {
    if (piece) piece->SetActive(on);
}

// Alone

void BusinessMission::OnSetUp() {
    Receive("CreateHeist", &BusinessMission::CreateHeist);
    Receive("RemoveHeist", &BusinessMission::RemoveHeist);
    Receive("MakeHeistAvailable", &BusinessMission::MakeHeistAvailable);
    Receive("MakeHeistUnavailable", &BusinessMission::MakeHeistUnavailable);
    Receive("ForceEndHeist", &BusinessMission::ForceEndHeist);
    Receive("OnElementCreated", &BusinessMission::OnElementCreated);
}

void BusinessMission::CreateHeist() {
    // A second call before RemoveHeist does nothing, so no second icon is made.
    if (std::exchange(heistCreated, true)) return;
    const Offer offer = Offered();
    heistComplete = PlayerData::Instance->GetHeistStatus(Number(offer.team), heistId);
    if (MapUIManager *map = MapUIManager::Instance.Get()) {
        heistIconId = map->CreateHeistIcon(places.centre, MapIconType::sgHeistIcon, iconSprite);
        map->UpdateHeistIconInfo(
            heistIconId, Object(), heistId, About().name, offer.reward, About().stars, heistComplete, offer.marker);
    }
    Tell(&HeistsManager::ReloadHeistElements, heistId,
        int(offer.team == Team::Robbers ? HeistsManager::RobberSide : HeistsManager::CopSide));
    // Last, because opening the business shows the icon and needs its number from above.
    MakeHeistAvailable();
}

void BusinessMission::RemoveHeist() {
    if (!std::exchange(heistCreated, false)) return;
    if (heistIconId != -1) Tell(&MapUIManager::DeleteHeistIcon, heistIconId);
    // -1 stands for no icon. It has to be set before MakeHeistUnavailable, which would otherwise
    // try to hide the icon just deleted.
    heistIconId = -1;
    OnWithdrawn();
    DismissWorker();
    MakeHeistUnavailable();
}

void BusinessMission::OnElementCreated(Ref<SpecialObject> element) {
    const auto number = static_cast<std::size_t>(element->elementId);
    // With three doors, 0 to 2 are doors and 3 onwards goes to TakePiece. A negative number turns
    // huge in the cast and so goes there too.
    if (number >= doors.size()) return TakePiece(*element);
    doors[number] = element->door;
    if (element->door) OnDoor(*element->door);
}

// The clerk

void BusinessMission::EmployWorker() { Employ(CharacterConfigType::HeistActorScared); }

/// Or calls back who was pushed aside or has run away.
void BusinessMission::Employ(CharacterConfigType kind) {
    if (places.workerSpawn.empty()) return;
    const HeistSpot &counter = places.workerSpawn[0];
    if (worker) return ActorsManager::Instance->SetActorPosition(*worker, counter.position, counter.angles);
    worker = ActorsManager::Instance->CreateStaticActor(
        kind, Random::Shared().Pick(places.workerCharacters), counter.position, counter.angles, false);
    if (worker) worker->OnDeathTriggerOnce.Add(this, &BusinessMission::OnWorkerDied);
}

void BusinessMission::Pose(OtherAnimation pose) {
    if (worker && worker->characterInfo->animations) worker->characterInfo->animations->PlayOtherAnimation(pose);
}

/// His body is left to the manager; somebody else works here when the business opens again.
void BusinessMission::OnWorkerDied(CharacterInfo *) { LetWorkerGo(false); }

void BusinessMission::LetWorkerGo(bool streamOut) {
    if (!worker) return;
    worker->characterInfo->OnCharacterStreamOut.RemoveAll(this);
    AICharacter &gone = *worker; // may come back here while he leaves
    // Cleared before DisposeActor, so that a call coming back finds no worker and returns at the
    // top; the reference still reaches him for the call itself.
    worker = nullptr;
    Tell(&ActorsManager::DisposeActor, gone, streamOut, true);
}

}
