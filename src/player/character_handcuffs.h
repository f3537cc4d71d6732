/*
 * Declares pooled handcuffs that hold one character's hands by four IK targets and know whether
 * their own uncuff button is on screen.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class IKController;

class CharacterHandcuffsV2 : public Component {
public:
    Ref<CharacterInfo> handcuffedCharacter;
    SkeletonType configType = SkeletonType::Male;
    Ref<SceneObject> rightHandIKH, leftHandIKH, rightElbowIKH, leftElbowIKH;
    /* The position and rotation are relative to the chest bone; the shoulder rotations are applied
       anew by each UpdateHandcuffs. */
    Vec3 handcuffsPos = Zero;
    Quat handcuffsRot = NoRotation, leftShoulderRot = NoRotation, rightShoulderRot = NoRotation;
    bool uncuffButtonShown = false;
    float lastUncuffTime = 0;

    IKController *ikController() const;
    Animator *animator() const;
    void Setup(CharacterInfo &character);
    void Dispose();
    void UpdateHandcuffs();
    void OnButtonPress();

private:
    void OnSetUp() override;
    void OnFrame() override;
    void OnDisabled() override;
    void TakeHands();
    void HideUncuffButton();
};

}
