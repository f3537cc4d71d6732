/*
 * Holds several small independent components: moving water with its underwater view, sounds with
 * particles, props that break into pieces, objects that report to the heist or multiplayer
 * managers, and objects that hide or destroy themselves. They share little beyond the frame
 * events, except that DestructiblePropFx plays its sound through the SFXAutoplay on the same
 * object.
 */
#include "world/small_components.h"

#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heists_manager.h"
#include "houses/door.h"
#include "multiplayer/mp_objects.h"
#include "player/game_manager.h"
#include "player/interactable_object.h"
#include "player/player_position.h"
#include "ui/underwater_ui.h"

#include <cmath>

namespace game {

// Water

namespace {

constexpr int FramesBetweenLooks = 30;
constexpr float SmallWaterNear = 60, LargeWaterNear = 600; // metres; of the second: from the middle of the island on

void Switch(const Ref<SceneObject> &object, bool on) {
    if (object && object->IsActive() != on) object->SetActive(on);
}

}

void WaterBasic::OnStart() {
    playerPosition = PlayerPosition::Instance;
    // The swell is measured from this height each frame, so it cannot drift.
    restHeight = Position().y;
    const auto *surface = Get<MeshRenderer>();
    if (!surface || surface->materials.empty()) return;
    material = surface->materials.front();
    waveSpeed = material->GetVector("WaveSpeed");
    waveScale = material->GetNumber("_WaveScale");
}

void WaterBasic::OnLateFrame() {
    if (!playerPosition) return;
    const Vec3 player = playerPosition->position();
    if (Time::Frame() % FramesBetweenLooks == 0) {
        // The two tests run opposite ways. A small water is near within 60 metres of itself; the
        // large one is near once the player is more than 600 metres away from its parent, or from
        // the origin if it has none.
        if (smallWater)
            waterNear = SquaredDistance(Position(), player) < SmallWaterNear * SmallWaterNear;
        else
            waterNear = SquaredDistance(Object().Parent() ? Object().Parent()->Position() : Zero, player) >
                        LargeWaterNear * LargeWaterNear;
        Switch(underwaterGround, waterNear);
        // Here the waves are only switched off; whether they show near the water is decided every
        // frame below.
        if (!waterNear) Switch(underwaterWaves, false);
    }
    if (!waterNear) {
        ShowUnder(false);
        return;
    }

    waveOffset = waveSpeed * (Time::Now() / 20 * waveScale);
    if (material) material->SetVector("_WaveOffset", waveOffset);
    if (!smallWater) {
        Vec3 place = Position();
        // Swings by 30 times moveSpeed to either side of the height at rest.
        place.y = restHeight - std::cos(Time::Now()) * moveSpeed * 30;
        Object().SetPosition(place);
    }

    // Measured against height 0, not against the moving surface.
    const bool under = player.y < 0 && !GameManager::Instance->PlayerInInterior();
    Switch(underwaterWaves, under);
    ShowUnder(under);
}

void WaterBasic::ShowUnder(bool on) {
    // Several waters share one UnderwaterUI. Only the one that showed the effect may hide it, or a
    // distant water would switch it off for the one the player is in.
    if (!UnderwaterUI::Instance || (!on && !showsUnder)) return;
    showsUnder = on;
    if (on)
        UnderwaterUI::Instance->ShowUnderwaterEffect(Position().y);
    else
        UnderwaterUI::Instance->HideUnderwaterEffect();
}

// Sounds and pieces

void SFXAutoplay::OnStart() {
    if (autoPlay) PlaySFX(1);
}

void SFXAutoplay::PlaySFX(float volume) {
    if (audioSource && !clips.empty()) {
        // The ear hears a bump with a tenth of the force a fifth as loud.
        audioSource->volume = hardest > 0 ? std::pow(volume / hardest, 0.75f) : volume;
        const auto count = static_cast<float>(clips.size());
        const float force = hardest > 0 ? volume / hardest : Random::Shared().Real(0, 1);
        // With hardest set, clips must run from soft to hard: of 4 clips, a volume of 5 with
        // hardest 10 takes index 2. Full force would give 4, and the clamp brings it to 3. Without
        // hardest the choice is random.
        audioSource->clip = clips[static_cast<std::size_t>(Clamp(force * count, 0, count - 1))];
        audioSource->pitch = Random::Shared().Real(minPitch, maxPitch);
    }
    if (particles) {
        particles->speedLow = particles->speedHigh = Random::Shared().Real(2, 4);
        // The burst grows with the volume, so 0.5 throws 15 particles; it is set before Play.
        particles->firstBurst = static_cast<int>(30 * volume);
        particles->Play();
    }
    if (audioSource) audioSource->Play();
}

void DestructiblePropFx::OnSetUp() {
    sfx = Get<SFXAutoplay>();
    // The three lists are filled together: the same index means the same piece in each of them.
    for (Body *body : Object().AllBelow<Body>()) {
        bodies.emplace_back(*body);
        bodiesPos.push_back(body->Object().LocalPosition());
        bodiesRot.push_back(body->Object().LocalRotation());
    }
}

void DestructiblePropFx::PlayFx(Vec3 direction, float force) {
    startTime = Time::Now();
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        // Pieces return to their first pose and come to rest before they are shown, so nothing of
        // the previous use carries over into the new push.
        bodies[i]->Object().SetLocalPose(bodiesPos[i], bodiesRot[i]);
        bodies[i]->SetVelocity(Zero);
        bodies[i]->SetAngularVelocity(Zero);
    }
    Object().SetActive(true);
    for (const Ref<Body> &body : bodies)
        body->AddImpulse(direction * force * 20.0f);
    // A force of 9 gives 0.6, give or take 0.2. The clamp works before the random part, so the
    // volume lies between 0.1 and 1.
    if (sfx) sfx->PlaySFX(Clamp(force / 15, 0.3f, 0.8f) + Random::Shared().Real(-0.2f, 0.2f));
}

void DestructiblePropFx::OnFrame() {
    // Hidden, not destroyed: PlayFx can show the same object again.
    if (Time::Now() - startTime > lifeTime) Object().SetActive(false);
}

// Things that others know of

void SpecialObject::OnSetUp() {
    // References that were already set are kept.
    if (!door) door = Get<Door>();
    if (!interactable) interactable = Get<InteractableObject>();
}

void SpecialObject::OnStart() {
    if (!Online()) {
        if (haveMultiplayerHeist && HeistsManager::Instance) HeistsManager::Instance->HeistElementCreated(*this);
    } else if (MPObjects::Instance) {
        MPObjects::Instance->ObjectLoaded(*this);
    }
}

void SpecialObject::OnDestroyed() {
    // Has to come first, as the mode of play is read from this instance below.
    if (!GameController::Instance) return; // the program ends
    if (!GameController::Instance->isMultiplayer) {
        // Here -1 stands for no heist, and such an object is not reported.
        if (heistId != -1 && HeistsManager::Instance) HeistsManager::Instance->HeistElementUnloaded(*this);
    } else if (MPObjects::Instance) {
        MPObjects::Instance->ObjectUnloaded(*this);
    }
}

// Things that go by themselves

void SelfDisable::OnStart() {
    // If Spawn was called before the first start, a countdown is already pending and the object
    // must stay visible.
    if (!pendingDisable) Object().SetActive(false);
}

void SelfDisable::Spawn(Vec3 position, float seconds) {
    Object().SetPosition(position);
    Object().SetActive(true);
    // Ends the earlier countdown. If the object is spawned for 5 seconds and again after 3, it
    // would otherwise vanish 2 seconds into its second appearance.
    Stop(pendingDisable);
    Start(pendingDisable, Hide(seconds));
}

Routine SelfDisable::Hide(float seconds) {
    co_await Seconds(seconds);
    Object().SetActive(false);
}

void SelfDestroy::OnStart() {
    // With 0 nothing happens by itself, and the object stays until StartBomb is called.
    if (liveTime != 0) StartBomb(liveTime);
}

void SelfDestroy::StartBomb(float seconds) { Object().Destroy(seconds); }

}
