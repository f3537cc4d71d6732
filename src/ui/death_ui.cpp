/*
 * Draws what happens to the player's view: the death screen and its panels, blood, shot arrows,
 * the taser flicker, blindness and short lines of text. The effects run as routines, and those
 * with a handle are stopped before they start again, so that two fades never write to the same
 * image. Damage and shot events hooked up in OnStart drive the blood and the arrows. Whether
 * diedText is enabled is the shared sign that the death screen is up; panels and routines check it
 * to decide whether to open, go on or hide.
 */
#include "ui/death_ui.h"

#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/weapons.h"
#include "engine/input.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "ui/characters_dialog.h"
#include "ui/enable.h"
#include "ui/game_screen.h"
#include "ui/multiplayer_ui.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float BoxesHidden = -400, BoxesShown = -115; // height of the teammates' row
constexpr float RewardHeight = 24, RewardRise = 15;    // units, units a second
constexpr float FullBlindness = 3;                     // seconds before the end at which it begins to fade

// A panel that is not set is skipped, so callers need no check of their own.
void Activate(const Ref<UiRect> &rect, bool on) {
    if (rect) rect->Object().SetActive(on);
}

}

void DeathCharacterBox::TakeControl() {
    SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    // Availability is checked again at the press, since the teammate's state may have changed
    // after the box was drawn.
    if (target && crew.AvailableForControl(*target)) crew.TakeControl(*target);
}

void DeathUI::OnCreated() { Instance = *this; }

void DeathUI::OnStart() {
    // PlayerController's instance and its character must be in place by now, as neither is
    // checked.
    CharacterInfo &player = *PlayerController::Instance->playerCharacterInfo;
    player.health->OnTakeDamage.Add(this, &DeathUI::OnPlayerTakeDamage);
    player.OnShotInfo.Add(this, &DeathUI::OnPlayerShotInfo);
}

// The death screen

void DeathUI::ShowDeathScreen(float t) {
    // The caller drives the opening by t: exactly 0 sets the screen up, values up to 1 scale the
    // text (0.25 gives a quarter of its size), and values above 1 or below 0 change nothing.
    if (t > 0) {
        if (t <= 1) diedText->Object().SetLocalScale(One * t);
        return;
    }
    if (t < 0) return;
    // A fade still running from the last hit would keep lowering the alpha and switch the blood
    // off at its end.
    Stop(bloodRoutine);
    Enable(true, bloodScreen, bloodScreenCanvas);
    bloodScreen->color = colors::White;
    diedText->SetEnabled(true);
    diedText->Object().SetLocalScale(Zero);
    Activate(deathCharactersRect, false);
    // The row goes back to its hidden height while inactive, so that DeathCharactersRoutine can
    // slide it up from there next time.
    if (deathCharactersRect)
        deathCharactersRect->SetAnchoredPosition({deathCharactersRect->AnchoredPosition().x, BoxesHidden});
}

void DeathUI::HideDeathScreen() {
    Enable(false, bloodScreen, bloodScreenCanvas);
    diedText->SetEnabled(false);
    // ShowMPKilledBy may have put the arrest text here, so the usual one is restored for the next
    // death.
    diedText->SetText(Died);
    for (const Ref<UiRect> &panel : {deathCharactersRect, mpKilledByRect, waitForReviveRect})
        Activate(panel, false);
}

bool DeathUI::DeathScreenVisible() const { return diedText && diedText->IsEnabled(); }

void DeathUI::ShowDeathScreenCharacters(float respawnTime) {
    // An active row means that its countdown has already been started; a second call must not
    // start another beside it.
    if (!deathCharactersRect || deathCharactersRect->Object().IsActive()) return;
    Input::Allow(*PlayerController::Instance); // the dead choose how to go on
    Tell(&CharactersDialog::UpdateCharacterViews);
    deathCharactersRect->Object().SetActive(true);
    Start(DeathCharactersRoutine(respawnTime));
}

// Counts down on its own copy of the time and ends early if the death screen is hidden. Reaching
// zero does not respawn anyone here; it just ends the countdown. The teammates' views are
// refreshed on every tenth frame, and the slide and the button text begin with the second frame.
Routine DeathUI::DeathCharactersRoutine(float respawnTime) {
    for (int frame = 0; respawnTime > 0 && DeathScreenVisible(); ++frame) {
        respawnTime -= Time::Delta();
        if (frame % 10 == 0) Tell(&CharactersDialog::UpdateCharacterViews);
        if (frame > 0) {
            const Vec2 place = deathCharactersRect->AnchoredPosition();
            // Covers a share of the way left: with a frame of 0.02 s that is a tenth, so the first
            // move goes from -400 to -371.5.
            deathCharactersRect->SetAnchoredPosition({place.x, Lerp(place.y, BoxesShown, Time::Delta() * 5)});
            // Rounds up, so 4.2 s left reads as 5. The max keeps a long last frame from showing a
            // negative number.
            const int seconds = static_cast<int>(std::ceil(std::max(respawnTime, 0.0f)));
            respawnButton->buttonText->SetText(
                "respawn in " + Colored(std::to_string(seconds), GameColors::Instance->teamColor()) + " seconds");
        }
        co_await NextFrame();
    }
}

void DeathUI::RespawnNow() {
    // The wait for a revive is ended first, so that it no longer stands when the respawn is asked
    // for.
    if (Online()) MPClient::Instance->myPlayerData().waitingRevive = 0;
    GameManager::Instance->RespawnNow();
}

// Online

Routine DeathUI::GrowPanel(Ref<UiRect> panel) {
    // Scaled to nothing before it is activated, so the panel does not flash at full size.
    panel->Object().SetLocalScale(Zero);
    panel->Object().SetActive(true);
    for (float grown = 0; grown < 1; grown += Time::Delta()) {
        panel->Object().SetLocalScale(One * grown);
        co_await NextFrame();
    }
    // The loop stops once grown reaches 1 without drawing that value, so the full size is set
    // here.
    panel->Object().SetLocalScale(One);
}

void DeathUI::ShowMPKilledBy(const std::string &killerName, int weapon) {
    const bool arrested = weapon == weapon::Handcuffs; // and nobody freed him in time
    if (arrested) diedText->SetText(Arrested);
    mpKilledByRect->Object().SetLocalScale(Zero);
    mpKilledByName->SetText(killerName);
    // Sprites are numbered from 0 and weapons one higher: weapon 3 shows sprite 2.
    mpKilledByWeap->SetText(
        std::string(arrested ? "Arrested" : "Killed") + " By\n<sprite=" + std::to_string(weapon - 1) + ">");
    Start(MPKilledByRoutine());
}

/// The message may come before the death itself.
Routine DeathUI::MPKilledByRoutine() {
    // Looks once a frame for the death screen and gives up after two seconds, leaving the panel
    // closed if no death follows.
    for (float waited = 0; !DeathScreenVisible(); waited += Time::Delta()) {
        if (waited > 2) co_return;
        co_await NextFrame();
    }
    co_await Seconds(0.1f);
    Start(GrowPanel(mpKilledByRect));
}

void DeathUI::ShowWaitForRevive() {
    // Without the death screen the panel would stay up, since HideDeathScreen is what closes it.
    if (!DeathScreenVisible()) return;
    Input::Allow(*PlayerController::Instance);
    Start(GrowPanel(waitForReviveRect));
}

void DeathUI::UpdateWaitForRevive(const std::string &text) { waitForReviveText->SetText(text); }
bool DeathUI::WaitingForRevive() const { return waitForReviveRect && waitForReviveRect->Object().IsActive(); }

// Blood

void DeathUI::OnPlayerTakeDamage(CharacterInfo *) { ShowBloodScreen(); }

void DeathUI::ShowBloodScreen() {
    // A new hit drops the running fade and begins again at full strength.
    Stop(bloodRoutine);
    Start(bloodRoutine, BloodScreenRoutine());
}

Routine DeathUI::BloodScreenRoutine() {
    Enable(true, bloodScreen, bloodScreenCanvas);
    // Alpha loses half a step's length each step: with a step of 0.02 it falls by 0.01, which
    // makes about 100 steps.
    for (float alpha = 1; alpha > 0; alpha -= Time::Step / 2) {
        bloodScreen->color = colors::White.WithAlpha(alpha);
        co_await NextStep();
    }
    Enable(false, bloodScreen, bloodScreenCanvas);
}

bool DeathUI::BloodScreen() const { return bloodScreen && bloodScreen->IsEnabled(); }

// Where shots come from

void DeathUI::OnPlayerShotInfo(SceneObject *shooter, int shooterId, bool hit) {
    // Neither the images nor the fixed arrays may be overrun, so the smaller size counts. With no
    // images there is nothing to turn.
    const int count = std::min(static_cast<int>(shotsDirImages.size()), Arrows);
    if (!shooter || count == 0) return;
    const PlayerController &player = *PlayerController::Instance;
    // In a vehicle or in third person the view is the camera's, so directions are measured from it
    // and not from the player's own object.
    const bool behind =
        player.playerState == PlayerState::InVehicle || player.playerCameraState == PlayerCameraState::ThirdPerson;
    const SceneObject &eye = behind ? *player.thirdPersonCamera->CameraTransform : PlayerPosition::Instance->Object();
    // The angle is signed about the up axis; swapping the first two arguments would mirror the
    // arrows left to right.
    const float angle = SignedAngle(shooter->Position() - eye.Position(), eye.ForwardAxis(), Up);

    // Looks for the first slot that is free (shooter 0) or already belongs to this shooter, and
    // stops at the last slot at the latest.
    int arrow = 0;
    const auto shooterOf = [this](int i) { return shotIndicatorShooters[static_cast<std::size_t>(i)]; };
    while (arrow < count - 1 && shooterOf(arrow) != 0 && shooterOf(arrow) != shooterId)
        ++arrow;
    // Finding the first slot usable restarts the turn order. With a single image this branch also
    // takes that slot over from another shooter.
    if (arrow == 0) {
        shotIndicatorNext = 0;
    } else if (arrow == count - 1 && shooterOf(arrow) != 0 && shooterOf(arrow) != shooterId) { // all are taken: in turn
        // With five slots all held by others and the turn at 0, this shooter gets slot 0 and the
        // next such one slot 1; after slot 4 it wraps to 0.
        arrow = shotIndicatorNext;
        shotIndicatorNext = (shotIndicatorNext + 1) % count;
    }
    const auto index = static_cast<std::size_t>(arrow);
    // A miss does not repaint an arrow that still shows a hit, nor does it prolong its fade.
    if (shotIndicatorHits[index] && !hit) return;
    shotsDirImages[index]->Object().SetLocalAngles({0, 0, angle});
    shotIndicatorShooters[index] = shooterId;
    shotIndicatorHits[index] = hit;
    // The old fade would otherwise reach its end first and free the slot that has just been given
    // out.
    Stop(arrowRoutines[index]);
    Start(arrowRoutines[index], ShotIndicatorRoutine(arrow));
}

Routine DeathUI::ShotIndicatorRoutine(int arrow) {
    const auto index = static_cast<std::size_t>(arrow);
    for (float alpha = 1; alpha > 0; alpha -= Time::Step) {
        // Checked again at each step, so an arrow vanishes under the death screen or a cover while
        // its fade runs on, and returns if there is time left.
        shotsDirImages[index]->SetEnabled(!DeathScreenVisible() && !GameScreen::Covered());
        shotsDirImages[index]->color = (shotIndicatorHits[index] ? colors::Red : colors::White).WithAlpha(alpha);
        co_await NextStep();
    }
    shotsDirImages[index]->SetEnabled(false);
    // Frees the slot for OnPlayerShotInfo; until here it stays bound to its shooter.
    shotIndicatorShooters[index] = 0;
    shotIndicatorHits[index] = false;
}

// Taser

void DeathUI::ShowElectricScreen() {
    Stop(electricRoutine);
    Start(electricRoutine, ElectricScreenRoutine());
}

// Swings the alpha between 0 and 1 without end; HideElectricScreen has to stop it. The first rise
// takes five frames of 0.2 each, and later swings take a random 2 to 9 frames, so the pace follows
// the frame rate.
Routine DeathUI::ElectricScreenRoutine() {
    Enable(true, electricScreen, electricScreenCanvas);
    float alpha = 0, direction = 1;
    int steps = 5;
    while (true) {
        alpha += direction / static_cast<float>(steps);
        electricScreen->color = colors::White.WithAlpha(alpha);
        if ((direction < 0 && alpha <= 0) || (direction > 0 && alpha >= 1)) {
            // Put exactly on the limit, so that an overshoot does not carry over into the swing
            // back.
            alpha = direction < 0 ? 0 : 1;
            direction = -direction;
            steps = Random::Shared().Inclusive(2, 9);
        }
        co_await NextFrame();
    }
}

void DeathUI::HideElectricScreen() {
    Stop(electricRoutine);
    Enable(false, electricScreen, electricScreenCanvas);
}

// The routine never ends by itself, so its running state tells whether the effect is on.
bool DeathUI::ElectricScreen() const { return electricRoutine.Running(); }

// Stun grenades

void DeathUI::SetBlindness(float share) {
    // The online interface fades against the white: a share of 0.25 leaves it at an opacity of
    // 0.75.
    blindScreen->color = colors::White.WithAlpha(share);
    if (Online() && MultiplayerUI::Instance) MultiplayerUI::Instance->myCanvasGroup->opacity = 1 - share;
}

void DeathUI::ShowBlindScreen(float seconds) {
    // Set before the image is enabled, so that an old alpha is not seen. 1.5 s gives a share of
    // 0.5, and three seconds or more give full white.
    SetBlindness(Clamp01(seconds / FullBlindness));
    Enable(true, blindScreen, blindScreenCanvas);
    // The new time replaces what was left of the old one, even when it is shorter.
    Stop(blindRoutine);
    Start(blindRoutine, BlindScreenRoutine(seconds));
    Tell(&GameController::PlayAudio, GameController::GameSound::BlindSound, Clamp(seconds / FullBlindness, 0.1f, 1));
}

Routine DeathUI::BlindScreenRoutine(float seconds) {
    for (; seconds > 0; seconds -= Time::Delta()) {
        SetBlindness(Clamp01(seconds / FullBlindness));
        co_await NextFrame();
    }
    // Running out and being cut short end in the same place, which also gives the online interface
    // its full opacity back.
    HideBlindScreen();
}

void DeathUI::HideBlindScreen() {
    Stop(blindRoutine);
    SetBlindness(0);
    Enable(false, blindScreen, blindScreenCanvas);
}

// Lines of text

void DeathUI::ShowShootingWarning(const std::string &text) {
    // Stopped first, or a fade from the last warning would dim the new text during its first
    // second.
    Stop(warningRoutine);
    shootingWarningText->SetText(text);
    shootingWarningText->color = colors::White;
    shootingWarningText->SetEnabled(true);
    Start(warningRoutine, ShootingWarningRoutine());
}

Routine DeathUI::ShootingWarningRoutine() {
    co_await Seconds(1);
    // HideShootingWarning only disables the label and leaves the routine alone; the fade notices
    // that here and ends.
    for (float alpha = 1; alpha > 0 && shootingWarningText->IsEnabled(); alpha -= Time::Delta()) {
        shootingWarningText->color.a = alpha;
        co_await NextFrame();
    }
    HideShootingWarning();
}

void DeathUI::HideShootingWarning() {
    if (shootingWarningText) shootingWarningText->SetEnabled(false);
}

void DeathUI::ShowKillReward(const std::string &text, Color colour, float seconds) {
    // A dead player gets no reward line.
    if (!PlayerController::Instance->playerCharacterInfo->IsAlive()) return;
    killRewardText->SetText(text);
    killRewardText->color = colour;
    killRewardText->SetEnabled(true);
    killRewardText->Get<UiRect>()->SetAnchoredPosition({0, RewardHeight});
    // The last line's routine would otherwise go on moving this text and hide it at its own end.
    Stop(rewardRoutine);
    Start(rewardRoutine, KillRewardRoutine(seconds));
}

Routine DeathUI::KillRewardRoutine(float seconds) {
    UiRect &rect = *killRewardText->Get<UiRect>();
    for (float shown = 0; shown < seconds;) {
        shown += Time::Delta();
        rect.SetAnchoredPosition({0, shown * RewardRise + RewardHeight});
        // Falls below 1 in the last two seconds: a line of 4 s starts near 2 and begins to fade
        // halfway, having risen from 24 to 54. A line of 1 s starts at about half strength.
        killRewardText->color.a = (seconds - shown) * 0.5f;
        co_await NextFrame();
    }
    killRewardText->SetEnabled(false);
}

}
