/*
 * Plays a camera cut as a small state machine that runs one phase a frame in a routine; switching
 * the object on starts it anew from the first pose, and the cut also sends the waiting object its
 * message.
 */
#include "heists/heist_begin_scene.h"

#include "engine/time.h"

namespace game {

namespace {

constexpr float FirstShot = 4; // seconds

}

void HeistBeginScene::BeginScene(SceneObject &who) {
    whoIsWaiting = who;
    Object().SetActive(true);
}

void HeistBeginScene::EndScene() { Object().SetActive(false); }

void HeistBeginScene::OnStart() {
    startedOnce = true;
    Restart();
}

void HeistBeginScene::OnEnabled() {
    if (startedOnce) Restart();
}

void HeistBeginScene::Restart() {
    // Zero means not saved yet, and saving must come before phase 2 moves the camera, or a replay
    // would open on the second pose.
    if (originalPos == Zero) {
        originalPos = sceneCamera->Position();
        originalRot = sceneCamera->Rotation();
    }
    phase = 0;
    Stop(scene);
    Start(scene, PlayScene());
}

Routine HeistBeginScene::PlayScene() {
    for (float time = 0;; time += Time::Delta()) {
        if (phase == 0) {
            sceneCamera->SetPose(originalPos, originalRot);
            phase = 1;
        } else if (phase == 1) {
            if (time > FirstShot) phase = 2;
        } else if (phase == 2) {
            sceneCamera->SetPose(cameraPos2->Position(), cameraPos2->Rotation());
            phase = 3;
            if (whoIsWaiting) whoIsWaiting->Send("StartHeist");
        }
        co_await NextFrame();
    }
}

}
