#pragma once

#include "core/game.h"

namespace game {

/// A name tag over a character's head, with health and armour.
class MPFloatingNickname : public Component {
public:
    // Set with the scene
    Ref<Camera> uiCamera;
    Ref<UiRect> canvasRect, myRect;
    Ref<Label> nicknameText;
    Ref<Image> health, armour; // bars
    Ref<UiRect> contents;      // all of it, which makes room for nearer names
    Ref<SceneObject> friendMark, friendArrow;

    std::string displayedName;
    Color nameColor = colors::White;
    bool drugged = false, waitingRevive = false; // the second calls for help
    bool dead = false;

    void UpdateNameTag(const std::string &text);
    void SetNameColor(Color colour);
    void UpdateHealth(float value);
    void UpdateArmour(float value);
    void SetDrugged(bool on);
    void SetWaitingRevive(bool on) { waitingRevive = on; }
    void SetFriend(bool on); // of the player's own team
    void UpdatePosition(Vec3 position, Vec3 up, bool visible, bool inVehicle, bool helicopter = false);
    void SetActive(bool on);

private:
    bool IsSeen(Vec3 position, bool inVehicle);
    void Blink();
    void Pulse();
    void MakeRoom();

    int frameCounter = 0, blinkState = 0, pulseDirection = 1;
    float blinkTimer = 0;        // seconds
    float distance = 0;          // squared metres from the player
    float raise = 0, raised = 0; // units; on its way there
    bool inSight = true, wasRequested = false;
};

}
