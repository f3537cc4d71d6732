/*
 * Runs timed firework shows and sells them to the player. A show runs while its group is enabled:
 * StartFireworks clears the stage and enables it, then OnLateFrame switches on what falls due,
 * plays the sounds and disables the group after the last firework. Fireworks and sound sources use
 * their object's active state as the mark for being in use. FireworksGroups finds a show by its
 * number, which the server's command needs to start one or to confirm a purchase. The shop area
 * takes the money at once when offline, and after the server's answer when online.
 */
#include "world/fireworks.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/server_commands.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/floating_shops.h"
#include "world/halloween_decorations.h"

namespace game {

// One firework

void FireworksParticleSystem::OnSetUp() {
    if (!particleSystem) particleSystem = Get<Particles>();
}

void FireworksParticleSystem::StartFirework() {
    startTime = Time::Now();
    Object().SetActive(true);
}

float FireworksParticleSystem::PlayTime() const { return Time::Now() - startTime; }

// The show

void FireworksGroup::OnCreated() {
    // Outside the season the group is not registered, so Item finds nothing under its number and a
    // server command for it has no effect. In season, FireworksGroups::Instance must be set before
    // this runs.
    if (!IsChristmas()) return;
    FireworksGroups::Instance->SetItem(*this);
    if (Online()) Tell(&MPClient::SendFireworksUpdateRequest, id);
}

void FireworksGroup::StartFireworks(float start) {
    startTime = start;
    // For a show that began 30 seconds ago this is 30, so a firework with delay 10 is left out and
    // one with delay 40 still comes. A fresh show gets -1, not 0, so that a delay of 0 passes the
    // "greater than" test in OnLateFrame.
    shownUntil = start < Time::Now() ? Time::Now() - start : -1; // who comes late has missed what was before
    lastDueIndex = -1;
    ResetFireworks();
    SetEnabled(true);
}

void FireworksGroup::ResetFireworks() {
    for (const Ref<FireworksParticleSystem> &firework : fireworks)
        firework->Object().SetActive(false);
    // Sources still sounding from an earlier run go back to their pools as well, since an inactive
    // source counts as free.
    for (const auto *pool : {&shootSources, &explosionSources})
        for (const Ref<SoundSource> &source : *pool)
            source->Object().SetActive(false);
}

/// After everything that moves, for it follows the rockets.
void FireworksGroup::OnLateFrame() {
    const float time = Time::Now() - startTime;
    const int count = static_cast<int>(fireworks.size());
    for (int i = 0; i < count; ++i)
        if (time >= fireworks[static_cast<std::size_t>(i)]->startDelayTime) lastDueIndex = i;

    bool busy = false;
    for (int i = 0; i < count; ++i) {
        FireworksParticleSystem &firework = *fireworks[static_cast<std::size_t>(i)];
        if (time < firework.startDelayTime) continue;
        const bool active = firework.Object().IsActive();
        // Starts each firework once: shownUntil is the show's time at the previous frame. With
        // delay 2, a step from 1.99 to 2.01 starts it; from then on shownUntil is past 2, so it is
        // not started again after it has ended.
        if (firework.startDelayTime > shownUntil && !active) firework.StartFirework();
        if (!firework.Object().IsActive()) continue;
        busy = true;
        PlaySounds(firework);
        // The duration is tested too because there may be no living particle right after the
        // start, or between two rockets.
        if (firework.particleSystem->Alive().empty() && firework.PlayTime() >= firework.totalDurationTime)
            firework.Object().SetActive(false);
    }
    shownUntil = time;
    // Stored after PlaySounds has run, so there it still holds the length of the frame before,
    // while Time::Delta() is that of the current one.
    lastFrame = Time::Delta();
    // An empty show stops in its first frame, as -1 >= -1 holds. Otherwise the last firework must
    // have fallen due, so a pause between two fireworks doesn't end the show.
    if (!busy && lastDueIndex >= count - 1) StopFireworks();
}

/// Rockets rise and burst after this: what is new has lived for the last frame, and who ends in this one bursts now.
void FireworksGroup::PlaySounds(const FireworksParticleSystem &firework) {
    for (const Particles::Living &rocket : firework.particleSystem->Alive()) {
        if (!firework.audioExplosion.empty() && rocket.life <= Time::Delta())
            PlayExplosionSound(firework, rocket.position);
        // With a life of 2 seconds and a last frame of 0.02, a rocket counts as just shot while at
        // least 1.98 seconds are left to it.
        if (!firework.audioShot.empty() && rocket.life >= rocket.startLife - lastFrame) PlayShootSound(firework);
    }
}

Ref<SoundSource> FireworksGroup::FreeSource(
    std::vector<Ref<SoundSource>> &pool, const Template &source, Vec3 position) {
    for (const Ref<SoundSource> &free : pool)
        if (!free->Object().IsActive()) return free;
    // The copy is switched off while it is being made; Play switches it on once clip, volume and
    // pitch are set. The pool grows only when all its sources are in use.
    SceneObject &made = source.Copy(&Object(), Zero, NoRotation, [](SceneObject &object) { object.SetActive(false); });
    made.SetPosition(position);
    pool.emplace_back(made.Get<SoundSource>());
    return pool.back();
}

void FireworksGroup::Play(SoundSource &source, const std::vector<ClipPtr> &clips, Vec2 volume, Vec2 pitch, float ends) {
    Random &random = Random::Shared();
    source.clip = random.Pick(clips);
    source.volume = random.Real(volume.x, volume.y);
    source.pitch = random.Real(pitch.x, pitch.y);
    source.Object().SetActive(true);
    source.Play();
    // Switching the source off after this time is what gives it back to its pool, so the time
    // should cover the length of the clip.
    Start(DisableSourceAfter(source, ends));
}

void FireworksGroup::PlayShootSound(const FireworksParticleSystem &firework) {
    Play(*FreeSource(shootSources, shootSoundTemplate, Position()), firework.audioShot,
        {firework.shootMinVolume, firework.shootMaxVolume}, {firework.shootPitchMin, firework.shootPitchMax},
        firework.shootDisposeTimer);
}

void FireworksGroup::PlayExplosionSound(const FireworksParticleSystem &firework, Vec3 position) {
    Play(*FreeSource(explosionSources, explosionSoundTemplate, position), firework.audioExplosion,
        {firework.explosionMinVolume, firework.explosionMaxVolume},
        {firework.explosionPitchMin, firework.explosionPitchMax}, firework.explosionDisposeTimer);
}

Routine FireworksGroup::DisableSourceAfter(Ref<SoundSource> source, float seconds) {
    co_await Seconds(seconds);
    // The source can be gone by the time the wait is over, hence the test.
    if (source) source->Object().SetActive(false);
}

/// It has begun so many seconds ago, or the value is one of two marks.
const Obeys fireworksStatus(server_command::Fireworks, [](int which, int begunAgo) {
    constexpr int BeginNow = -420, Bought = -1337;
    FireworksGroup *fireworks = FireworksGroups::Instance ? FireworksGroups::Instance->Item(which) : nullptr;
    if (!fireworks) return;
    // A value of 12 sets the start 12 seconds into the past, and StartFireworks then skips what is
    // over. A confirmed purchase goes through the shop area instead, whose Accept both takes the
    // money and starts the show.
    if (begunAgo != Bought)
        fireworks->StartFireworks(Time::Now() - (begunAgo == BeginNow ? 0 : static_cast<float>(begunAgo)));
    else if (fireworks->floatingShopArea)
        fireworks->floatingShopArea->OnMPResponse(1);
});

FireworksGroup *FireworksGroups::Item(int id) const {
    return id >= 0 && id < static_cast<int>(fireworks.size()) ? fireworks[static_cast<std::size_t>(id)].Get() : nullptr;
}

void FireworksGroups::SetItem(FireworksGroup &group) {
    const auto place = static_cast<std::size_t>(std::max(group.id, 0));
    // Number 3 in an empty list makes it four long, with places 0 to 2 empty. Item returns null
    // for such gaps as well as for numbers out of range.
    if (place >= fireworks.size()) fireworks.resize(place + 1);
    fireworks[place] = group;
}

// The shop

namespace {

constexpr float AnswerWithin = 10, ConfirmationFor = 3; // seconds

FloatingFireworksShopUI *Offer() {
    return FloatingShopsCanvas::Instance ? FloatingShopsCanvas::Instance->fireworksShopUI.Get() : nullptr;
}

}

void FloatingFireworksShopArea::ShowOffer() {
    // Without the canvas offerShown stays false, so OnTriggerStay tries again each time it is
    // called.
    if (!Offer()) return;
    Offer()->ShowButton(price);
    Offer()->OnButtonPressEvent.Add(this, &FloatingFireworksShopArea::OnBuyPressed);
    offerShown = true;
}

void FloatingFireworksShopArea::HideOffer() {
    if (Offer()) Offer()->Hide();
    offerShown = false;
}

void FloatingFireworksShopArea::OnTriggerEnter(Collider &other) {
    if (other.Object().Tag() != tag::PlayerPosition) return;
    if (!fireworks->Started()) ShowOffer();
    playerInArea = true;
}

void FloatingFireworksShopArea::OnTriggerStay(Collider &) {
    // The collider's tag isn't looked at here: playerInArea, set on entering, stands for it.
    if (!playerInArea) return;
    if (purchasePending && Time::Now() - askedAt >= AnswerWithin)
        purchasePending = offerShown = false; // nobody answers: offered anew
    if (!fireworks->Started()) {
        if (!offerShown) ShowOffer();
        if (Offer()) Offer()->UpdatePosition(floatingLocation->Position());
    } else if (offerShown) {
        HideOffer();
    }
}

void FloatingFireworksShopArea::OnTriggerLeave(Collider &other) {
    if (!playerInArea || other.Object().Tag() != tag::PlayerPosition) return;
    HideOffer();
    playerInArea = false;
}

void FloatingFireworksShopArea::OnDisabled() {
    if (playerInArea) HideOffer();
    playerInArea = false;
}

void FloatingFireworksShopArea::OnBuyPressed() {
    if (fireworks->Started()) return;
    if (player::Money() < price) {
        if (DialogsUI *dialogs = DialogsUI::Instance.Get())
            dialogs->ShowSmallDialog("You don't have enough money", "OK", "");
        offerShown = false; // offered anew: a press takes the button's handler away
        return;
    }
    // Offline the sale is done here. Online nothing is paid yet; OnMPResponse finishes it, and
    // until then further presses are ignored for up to AnswerWithin seconds.
    if (!Online()) return Accept();
    if (purchasePending && Time::Now() - askedAt < AnswerWithin) return;
    purchasePending = true;
    askedAt = Time::Now();
    Tell(&MPClient::SendFireworksBuyCommand, fireworks->id);
    Offer()->ShowConfirmation("...");
}

void FloatingFireworksShopArea::Accept() {
    PlayerData::Instance->GivePlayerMoney(-price);
    fireworks->StartFireworks(Time::Now());
    if (Offer())
        Offer()->ShowConfirmation(
            "Fireworks Started!\n" + Colored("-$" + std::to_string(price), GameColors::Instance->teamColor()));
    // A countdown left from an earlier sale would otherwise hide the new confirmation too early.
    Stop(hiding);
    Start(hiding, HideOfferAfter(ConfirmationFor));
    // The show has started by now, so with offerShown still set OnTriggerStay would hide the
    // confirmation at once instead of after ConfirmationFor seconds.
    offerShown = false;
}

void FloatingFireworksShopArea::OnMPResponse(int response) {
    if (response == 1) {
        Accept();
    } else if (response == 0) {
        HideOffer();
        playerInArea = false;
    }
    purchasePending = false;
}

Routine FloatingFireworksShopArea::HideOfferAfter(float seconds) {
    co_await Seconds(seconds);
    HideOffer();
    // The player has to leave and enter again before there is another offer.
    playerInArea = false;
}

}
