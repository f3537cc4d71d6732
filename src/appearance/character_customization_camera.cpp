/*
 * Moves the camera of the dressing page and drives the controls that belong to it. When they open,
 * the panel slides in from the side of the team, and once it has arrived the player can turn the
 * character, zoom and shift the height. Each frame works out where the camera ought to be and
 * covers part of the way there. Without visible controls or a character with known bones, that
 * place is the one the scene gave it.
 */
#include "appearance/character_customization_camera.h"

#include "appearance/character_customization_menu.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/fp_button.h"

namespace game {

void CharacterCustomizationCamera::OnCreated() {
    homePosition = camera3D->Object().LocalPosition();
    homeRotation = camera3D->Object().LocalRotation();
}

void CharacterCustomizationCamera::OnEnabled() {
    // The camera's own aspect counts if it has one. The height is kept at 1 or more against a
    // division by nought.
    const float screen = static_cast<float>(App::ScreenWidth()) / static_cast<float>(std::max(App::ScreenHeight(), 1)),
                aspect = camera3D->aspect > 0 ? camera3D->aspect : screen;
    // At 16:9 and the usual field of view about 0.1 is left, at 4:3 about 0.54. Very wide screens
    // give less than nought, which OnFrame treats as 0.
    screenFitOffset = (1.77f - aspect) - (camera3D->fieldOfView / usualFieldOfView - 1) + 0.1f;
    rotateSensitivity = static_cast<float>(PlayerData::Instance->GetFPLookSensitivity()) / 100 * 3.3f;
}

// Controls

bool CharacterCustomizationCamera::ZoomedIn() const {
    // The pair of buttons is itself the state, so ZoomIn and ZoomOut must switch both.
    return zoomOutButton->Interactable() && !zoomInButton->Interactable();
}

void CharacterCustomizationCamera::ZoomIn() {
    zoomInButton->SetInteractable(false);
    zoomOutButton->SetInteractable(true);
}

void CharacterCustomizationCamera::ZoomOut() {
    zoomInButton->SetInteractable(true);
    zoomOutButton->SetInteractable(false);
}

void CharacterCustomizationCamera::ResetControls() {
    constexpr float Chest = 0.25f;
    cameraHeightSlider->Set(Chest);
    cameraHeightSlider->usable = false;
    ZoomOut();
    const CharacterInfo *character = menu->currentCharacter();
    const CharacterBoneHierarchy *bones = character ? character->boneHierarchy.Get() : nullptr;
    // Taken from whoever is shown when the controls open, and not fetched again for later
    // previews.
    headBone = bones ? (*bones)[bone::Head] : nullptr;
    footBone = bones ? (*bones)[bone::RightFoot] : nullptr;
}

void CharacterCustomizationCamera::ShowControls(int team) {
    if (team == Number(Team::Robbers)) controlsPanelRect->Object().SetLocalScale(One);
    // Mirrored, as the panel stands on the other side for this team.
    if (team == Number(Team::Cops)) controlsPanelRect->Object().SetLocalScale({-1, 1, 1});
    ResetControls();
    rotationEnabled = false;
    controlsPanelRect->Object().SetActive(true);
    Start(sliding, SlideInControls(team));
}

/// Nothing can be touched before it has arrived.
Routine CharacterCustomizationCamera::SlideInControls(int team) {
    constexpr float Speed = 2.5f, Outside = 500, Way = 132;
    const float side = team == Number(Team::Cops) ? 1.0f : -1.0f;
    for (float time = 0;; time += Time::Delta() * Speed) {
        // Goes from 500 to 368 units off the middle in 0.4 seconds. The place is set before the
        // end is tested, so the last pass puts it exactly there.
        controlsPanelRect->SetAnchoredPosition({side * (Outside - Way * Clamp01(time)), 0});
        if (time > 1) break;
        co_await NextFrame();
    }
    rotationEnabled = true;
    cameraHeightSlider->usable = true;
    // Takes back a zoom pressed while the panel was still moving.
    ZoomOut();
}

void CharacterCustomizationCamera::HideControls() {
    // A slide still running would switch turning on again after the panel has gone.
    sliding.Stop();
    controlsPanelRect->Object().SetActive(false);
    rotationEnabled = false;
}

// The camera

void CharacterCustomizationCamera::TurnCharacter() {
    const float across = rotateLookpad->LookInput().x;
    CharacterInfo *character = menu->currentCharacter();
    if (!rotationEnabled || across == 0 || !character) return;
    constexpr float DegreesPerPixel = 1.0f / 30; // before the player's sensitivity
    // 30 pixels at sensitivity 50, which OnEnabled makes 1.65, and smooth speed 5 turn him by 8.25
    // degrees against the sign of the drag.
    const float degrees = -across * rotateSensitivity * smoothSpeed * DegreesPerPixel;
    character->Object().SetRotation(character->Rotation() * FromAngles(0, degrees, 0));
}

void CharacterCustomizationCamera::OnFrame() {
    constexpr float Nearer = 0.4f; // of the way that is left to him
    constexpr float Down = 6, RobbersYaw = -4.5f, CopsYaw = 5.5f;
    TurnCharacter();
    SceneObject &eye = camera3D->Object();
    // At 60 frames a second this is about a twelfth of what is left, so the camera slows as it
    // nears. The limit makes frames longer than a fifth of a second land on the place, not beyond
    // it.
    const float part = Clamp01(Time::Delta() * smoothSpeed);
    const CharacterInfo *character = menu->currentCharacter();
    Vec3 place = homePosition;
    Quat turn = homeRotation;
    if (controlsPanelRect->Object().IsActiveInTree() && character && headBone && footBone) {
        const Vec3 him = character->Position();
        place = Lerp(homePosition, him, Clamp01(screenFitOffset));
        if (ZoomedIn()) place = Lerp(place, him, Nearer);
        // Replaces the height that the blends above gave. With the head at 1.7, the foot at 0.1
        // and the slider at 0.25 the camera stands at 1.3.
        place.y = LerpUnclamped(headBone->Position().y, footBone->Position().y, cameraHeightSlider->Value());
        turn = FromAngles(Down, menu->currentTeam == Number(Team::Robbers) ? RobbersYaw : CopsYaw, 0);
    }
    eye.SetLocalPosition(Lerp(eye.LocalPosition(), place, part));
    eye.SetLocalRotation(Slerp(eye.LocalRotation(), turn, part));
}

}
