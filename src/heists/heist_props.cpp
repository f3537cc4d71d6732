/*
 * Plays the effects of a robbery: a vault door blown open, a blast that can hurt, a drill,
 * breaking glass and animated screens. Callers start the shows through public methods, while the
 * screens run by themselves from OnFrame. The vault door keeps the placement it first had, and its
 * public methods go back to that before they set a new state, so they can be called again and in
 * any order. Sounds start after a check of the sound setting, and missing particles or sound
 * sources are passed over.
 */
#include "heists/heist_props.h"

#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_position.h"

#include <cmath>

namespace game {

namespace {

float Between(Vec2 range) { return Random::Shared().Real(range.x, range.y); }

/// Lines of text that run upwards over a screen, again and again.
void NextLine(float &offset, float step) {
    // The offset goes from 0 down to -1 and starts again: with a step of 0.03 the 34th call
    // reaches -1.02 and puts it back to 0.
    offset -= step;
    if (offset <= -1) offset = 0;
}

}

// The vault door

/// Once the slab lies it is in nobody's way.
void VaultDoorPieces::LetPass(bool lies) {
    if (Collider *slab = mainDoor->Object().Get<Collider>()) slab->SetEnabled(!lies);
}

void VaultDoorPieces::RestorePlacement() {
    LetPass(false);
    for (std::size_t i = 0; i < initialPositions.size(); i++) {
        const Ref<Body> &body = i == 0 ? mainDoor : pieces[i - 1];
        if (!body) continue;
        SceneObject &object = body->Object();
        // The first call saves the scene's placement, with Zero meaning not saved yet; index 0 is
        // the door and index 3 is pieces[2]. Later calls put the bodies back there, so this has to
        // run before other code moves them.
        if (initialPositions[i] == Zero) {
            initialPositions[i] = object.Position();
            initialRotations[i] = object.Angles();
        }
        object.SetPose(initialPositions[i], FromAngles(initialRotations[i]));
        if (body->IsKinematic()) continue;
        // Without this a body that physics moves would carry the speed of the last blast into the
        // next show.
        body->SetVelocity(Zero);
        body->SetAngularVelocity(Zero);
    }
}

void VaultDoorPieces::Explode() {
    constexpr float Force = 200, Radius = 50, Upwards = 10;
    if (!IsActiveAndEnabled()) {
        ShowAsAlreadyExploded();
        return;
    }
    StopAllRoutines(); // of an earlier blast
    // This comes before SwingMainDoor starts, because the swing reads its first pose from the door
    // as it stands; after an earlier blast that would be the end pose.
    RestorePlacement();
    mainDoor->Object().SetActive(true);
    Start(SwingMainDoor());
    for (const Ref<Body> &piece : pieces) {
        if (!piece) continue;
        piece->Object().SetActive(true);
        piece->AddExplosion(Force, explosion->Position(), Radius, Upwards);
    }
    if (Online()) Start(HidePiecesLater());
}

Routine VaultDoorPieces::SwingMainDoor() {
    const Vec3 from = mainDoor->Position();
    const Quat fromRotation = mainDoor->Rotation();
    // The frame times add up to 1, so the swing takes about a second, and the slab still blocks
    // the way until it ends.
    for (float way = 0; way < 1;) {
        co_await EndOfFrame();
        way += Time::Delta();
        mainDoor->Object().SetPose(Lerp(from, endPos, way), Slerp(fromRotation, FromAngles(endRot), way));
    }
    LetPass(true);
}

Routine VaultDoorPieces::HidePiecesLater() {
    co_await Seconds(10);
    for (const Ref<Body> &piece : pieces)
        if (piece) piece->Object().SetActive(false);
}

void VaultDoorPieces::ShowAsAlreadyExploded() {
    StopAllRoutines();
    RestorePlacement();
    mainDoor->Object().SetPose(endPos, FromAngles(endRot));
    mainDoor->Object().SetActive(true);
    LetPass(true);
    for (const Ref<Body> &piece : pieces)
        if (piece) piece->Object().SetActive(false);
}

void VaultDoorPieces::Hide() {
    StopAllRoutines();
    RestorePlacement();
    mainDoor->Object().SetActive(false);
    for (const Ref<Body> &piece : pieces)
        if (piece) piece->Object().SetActive(false);
}

// The blast

void TheExplosion::OnStart() {
    if (particles) particles->StopEmitting();
}

void TheExplosion::Explode() {
    constexpr float Reach = 15, SameFloor = 4, Deadly = 5, Most = 200, Strength = 400;
    if (particles) particles->Play();
    if (audioSource && Setting(BoolSetting::Sound)) audioSource->Play();
    const GameManager &game = *GameManager::Instance;
    if (!Alone() || !game.playerPosition || !game.playerCharacterInfo) return; // online the server hurts
    const Vec3 player = game.playerPosition->position();
    const float distance = Distance(player, Position());
    // Height is tested apart from distance: a player 4 units or more above or below is spared even
    // when the blast is near.
    if (distance >= Reach || std::abs(player.y - Position().y) >= SameFloor) return;
    // Under 5 units the damage is a flat 200; from there it falls with distance, so 5 units give
    // 80, 10 give 40 and just under 15 about 27.
    game.playerCharacterInfo->health->TakeDamage(distance < Deadly ? Most : Strength / distance, Zero, nullptr, false);
}

// The drill

void TheDrill::ShowDrill() { Object().SetActive(true); }
void TheDrill::HideDrill() { Object().SetActive(false); }

void TheDrill::StartDrill() {
    if (audioSource && Setting(BoolSetting::Sound)) {
        // isDrilling is set at the end, so this tells a fresh start from a second call; OnEnabled
        // resumes a hidden drill through here and skips the start clip.
        if (!isDrilling && startClip) audioSource->PlayOnce(startClip);
        audioSource->Play();
    }
    if (animation) animation->SetEnabled(true);
    if (sparksParticles) sparksParticles->Play();
    isDrilling = true;
}

void TheDrill::StopDrill() {
    if (audioSource) audioSource->Stop();
    if (animation) animation->SetEnabled(false);
    if (sparksParticles) sparksParticles->StopEmitting();
    isDrilling = false;
}

void TheDrill::OnEnabled() {
    if (isDrilling) StartDrill();
    if (rigidBody) rigidBody->SetDetectCollisions(false);
    Object().SetLayer(layer::Drill);
}

void TheDrill::MoveDrill(Vec3 position, Vec3 angles) {
    if (rigidBody) rigidBody->Object().SetPose(position, FromAngles(angles));
    if (!IsActiveAndEnabled()) Object().SetPose(position, FromAngles(angles));
}

void TheGlassBreak::Play(Vec3 position) {
    Object().SetPosition(position);
    if (audioSource && Setting(BoolSetting::Sound)) audioSource->Play();
    if (piecesParticles) piecesParticles->Play();
}

// Screens

void ConsoleHacking::OnSetUp() {
    if (!renderer) renderer = Get<MeshRenderer>();
    if (!renderer) Log::Error("ConsoleHacking ERROR: renderer not found!");
}

void ConsoleHacking::OnStart() {
    if (renderer) material = &renderer->OwnMaterial();
    interval = Between({0.1f, 0.3f});
}

void ConsoleHacking::OnFrame() {
    constexpr float BlinkTime = 0.75f;
    if (!material) return;
    timer += Time::Delta();
    if (hacking) {
        if (timer < interval) return;
        timer = 0;
        material->textureOffset = {0, codeOffset};
        interval = Between(hackingSpeed);
        NextLine(codeOffset, hackingOffsetValue);
    } else if (timer >= BlinkTime) {
        timer = 0;
        // Two offsets take turns, (0.5, 0.5) and (0.5, 0), so a full blink lasts 1.5 seconds.
        material->textureOffset = {0.5f, blinkPhase == 0 ? 0.5f : 0};
        blinkPhase = 1 - blinkPhase;
    }
}

void ConsoleCopying::OnSetUp() {
    if (!renderer) renderer = Get<MeshRenderer>();
    if (!renderer) Log::Error("ConsoleCopying ERROR: renderer not found!");
}

void ConsoleCopying::OnStart() {
    if (renderer) material = &renderer->OwnMaterial();
    interval = Between(copySpeed);
}

void ConsoleCopying::OnFrame() {
    if (!material) return;
    timer += Time::Delta();
    if (timer < interval) return;
    timer = 0;
    material->textureOffset = {0, codeOffset};
    interval = Between(copySpeed);
    NextLine(codeOffset, codeOffsetStep);
}

void SecurityCameraAnimation::OnFrame() {
    constexpr float Speed = 10, Lowest = -100, Highest = -54;
    blinkTimer += Time::Delta();
    if (blinkTimer > 1) {
        blinkTimer = 0;
        if (recText) recText->SetEnabled(!recText->IsEnabled());
    }
    scanOffset += Speed * Time::Delta();
    if (scanOffset > Highest) scanOffset = Lowest;
    if (!scanLines) return;
    // Both offsets move together and stay 100 apart: with scanOffset at -100 they are 100 and 0,
    // at -54 they are 54 and -46. At 10 units a second one slide takes 4.6 seconds.
    scanLines->SetOffsetHigh({0, -scanOffset});
    scanLines->SetOffsetLow({0, Lowest - scanOffset});
}

}
