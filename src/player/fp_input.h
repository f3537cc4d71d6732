/*
 * Gathers the touch controls behind one set of questions, so the camera and the controller need
 * not know which control answers.
 */
#pragma once

#include "core/game.h"

namespace game {

class FP_Button;
class FP_Joystick;
class FP_Lookpad;

/// Reads the first-person controls.
class FP_Input : public Component {
public:
    struct Inputs {
        Ref<FP_Joystick> moveJoystick;
        Ref<FP_Lookpad> lookPad;
        Ref<FP_Button> runButton, jumpButton, crouchButton, shotButton;
    };
    // When false, the controller reads keys and the camera reads the mouse instead.
    bool UseMobileInput = true;
    Inputs mobileInputs;

    Vec3 MoveInput() const;
    bool Run() const;
    bool Jump() const;
    bool Crouch() const;
    Vec2 LookInput() const;
    Vec2 ShotInput() const;
    bool Shoot() const;
};

}
