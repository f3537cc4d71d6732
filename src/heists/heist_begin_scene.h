#pragma once

#include "core/game.h"

namespace game {

/// The short scene before a cop's mission: the camera looks on for four seconds, then cuts to the business, and whoever
/// waits is told "StartHeist". Its object is switched off until then.
class HeistBeginScene : public Component {
public:
    // Set with the scene
    Ref<SceneObject> sceneCamera;
    Ref<Camera> uiCamera;         // for the dialog that follows
    Ref<SceneObject> cameraPos2;  // the second pose
    Ref<SceneObject> playerSpawn; // where the mission begins

    Ref<SceneObject> whoIsWaiting;
    int phase = 0; // 0 first pose, 1 looks on, 2 cut, 3 done

    void BeginScene(SceneObject &who);
    void EndScene();

private:
    void OnStart() override;
    void OnEnabled() override;
    void Restart();
    Routine PlayScene();

    bool startedOnce = false;
    Vec3 originalPos = Zero;
    Quat originalRot = NoRotation;
    RoutineHandle scene;
};

}
