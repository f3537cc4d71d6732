/*
 * Asks the touch controls afresh on each call and stores nothing itself. A control that is not set
 * counts as untouched and gives zero or false.
 */
#include "player/fp_input.h"

#include "player/fp_button.h"
#include "player/fp_joystick.h"

namespace game {

Vec3 FP_Input::MoveInput() const { return mobileInputs.moveJoystick ? mobileInputs.moveJoystick->MoveInput() : Zero; }
bool FP_Input::Run() const { return mobileInputs.runButton && mobileInputs.runButton->IsPressed(); }
bool FP_Input::Jump() const { return mobileInputs.jumpButton && mobileInputs.jumpButton->IsPressed(); }
// Reads the toggle, not the press, unlike running and jumping.
bool FP_Input::Crouch() const { return mobileInputs.crouchButton && mobileInputs.crouchButton->Toggle(); }
Vec2 FP_Input::LookInput() const { return mobileInputs.lookPad ? mobileInputs.lookPad->LookInput() : Vec2(0, 0); }
Vec2 FP_Input::ShotInput() const {
    // The button reports raw pixels, so they are scaled here to match the look pad's input.
    return mobileInputs.shotButton ? OnReferenceScreen(mobileInputs.shotButton->MoveInput()) : Vec2(0, 0);
}
bool FP_Input::Shoot() const { return mobileInputs.shotButton && mobileInputs.shotButton->IsPressed(); }

}
