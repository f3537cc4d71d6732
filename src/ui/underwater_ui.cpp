/*
 * Works out how high the water surface stands in the camera's view and stretches the overlay to
 * it. The ground is toggled off while the overlay is on, and both change together only when it
 * appears or goes.
 */
#include "ui/underwater_ui.h"

#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "player/player_controller.h"
#include "player/player_position.h"

namespace game {

void UnderwaterUI::OnCreated() {
    Instance = *this;
    canvas = Get<Canvas>();
    screenRect = Get<UiRect>();
}

void UnderwaterUI::ShowUnderwaterEffect(float waterHeight) {
    const PlayerController &player = *PlayerController::Instance;
    const Camera &camera = *player.GetCurrentPlayerCamera();
    const Vec3 eye = camera.Position(), looks = camera.ForwardAxis(),
               ahead = PlayerPosition::Instance->Player->ForwardAxis();

    // Where the surface, followed ahead of the player, cuts the camera's near plane
    const Vec3 surface(eye.x, waterHeight, eye.z);
    // The point sought lies `nearPlane` deep along the view. Looking level and straight ahead, the
    // slope is 1 and `away` equals `nearPlane`; a slope near zero would blow up the division, so 0
    // is used.
    const float slope = glm::dot(ahead, looks);
    const float away = std::abs(slope) < 1e-6f ? 0 : (glm::dot(eye - surface, looks) + camera.nearPlane) / slope;
    waterlinePoint = Vec2(camera.ToViewport(surface + ahead * away));

    const bool alive = player.playerCharacterInfo->IsAlive();
    // The waterline is below the view. A living player loses the overlay, a dead one keeps it as
    // it was.
    if (waterlinePoint.y <= 0) {
        if (alive) HideUnderwaterEffect();
        return;
    }
    constexpr float Overlap = 0.005f;
    // Adding 1 for the dead lifts any visible waterline past the top, and the clamp below makes
    // that full height.
    waterlinePoint.y += Overlap + (alive ? 0 : 1); // the dead see nothing else
    screenImage->Get<UiRect>()->SetHeight(screenRect->Size().y * Clamp01(waterlinePoint.y));
    if (!IsShown()) {
        screenImage->SetEnabled(true);
        canvas->SetEnabled(true);
        PlayerPosition::Instance->ToggleGround(false);
    }
    lastUnderwaterTime = Time::Now();
}

void UnderwaterUI::HideUnderwaterEffect() {
    if (!IsShown()) return;
    screenImage->SetEnabled(false);
    canvas->SetEnabled(false);
    PlayerPosition::Instance->ToggleGround(true);
}

bool UnderwaterUI::IsShown() const { return screenImage && screenImage->IsEnabled(); }
bool UnderwaterUI::IsUnderwater() const {
    // Still counts for one second after the last covered frame; a negative time means it never
    // happened.
    return IsShown() || (lastUnderwaterTime >= 0 && Time::Now() - lastUnderwaterTime < 1);
}

}
