#pragma once

#include "core/game.h"

#include <array>

/// What a robbery breaks, drills, blows up or takes. Each does its own show and knows nothing of who robs whom.
namespace game {

/// The round door that flies into the vault. Its own object stays on while the vault is near.
class VaultDoorPieces : public Component {
public:
    // Set with the scene
    Ref<Body> mainDoor;
    std::array<Ref<Body>, 7> pieces;
    Ref<SceneObject> explosion;        // the fragments fly away from here
    Vec3 endPos = Zero, endRot = Zero; // where the blown door ends, in the world

    void Explode();
    void ShowAsAlreadyExploded();
    void Hide();

private:
    void LetPass(bool lies);
    void RestorePlacement();
    Routine SwingMainDoor();
    Routine HidePiecesLater();

    std::array<Vec3, 8> initialPositions{}, initialRotations{}; // the door, then its fragments
};

class TheExplosion : public Component {
public:
    Ref<Particles> particles;
    Ref<SoundSource> audioSource;

    void Explode();

private:
    void OnStart() override;
};

/// Drills a safe open. One that was hidden while drilling goes on when it is shown.
class TheDrill : public Component {
public:
    Ref<SoundSource> audioSource;
    ClipPtr startClip; // before the drilling itself
    Ref<Animator> animation;
    Ref<Particles> sparksParticles;
    Ref<Body> rigidBody;
    bool isDrilling = false;
    float progress = 0; // 0 to 1, where one knows it

    void ShowDrill();
    void HideDrill();
    void StartDrill();
    void StopDrill();
    void MoveDrill(Vec3 position, Vec3 angles);

private:
    void OnEnabled() override;
};

/// Glass that falls out of a display case.
class TheGlassBreak : public Component {
public:
    Ref<SoundSource> audioSource;
    Ref<Particles> piecesParticles;

    void Play(Vec3 position);
};

/// A screen that blinks until it is hacked; then code runs over it in jerks.
class ConsoleHacking : public Component {
public:
    bool hacking = false;
    Ref<MeshRenderer> renderer;
    Vec2 hackingSpeed{0.03f, 0.15f}; // shortest and longest time between two lines, seconds
    float hackingOffsetValue = 0.03f;

private:
    void OnSetUp() override;
    void OnStart() override;
    void OnFrame() override;

    Material *material = nullptr; // the renderer's own
    float timer = 0, interval = 0, codeOffset = 0;
    int blinkPhase = 0;
};

/// A screen on which files run by, as long as it is enabled.
class ConsoleCopying : public Component {
public:
    Ref<MeshRenderer> renderer;
    Vec2 copySpeed{0.04f, 0.2f}; // shortest and longest time between two lines, seconds
    float codeOffsetStep = 0.03f;

private:
    void OnSetUp() override;
    void OnStart() override;
    void OnFrame() override;

    Material *material = nullptr;
    float timer = 0, interval = 0, codeOffset = 0;
};

/// Makes a picture look as if a security camera took it: a sliding band and a blinking mark.
class SecurityCameraAnimation : public Component {
public:
    Ref<UiRect> scanLines;
    Ref<Label> recText;

private:
    void OnFrame() override;

    float scanOffset = 0, blinkTimer = 0;
};

/// A robbery in the list of achievements.
struct StarHeistAchievementMenuBox {
    bool used = false;
    Ref<UiRect> achievementBoxRect;
    Ref<Image> thumbnail;
    Ref<Label> title, description;
    Ref<Image> starsClear, starsFull; // filled by a third for each star
};

}
