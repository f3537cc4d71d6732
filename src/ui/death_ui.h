/*
 * Declares the death screen's component and the teammate boxes on it. Callers reach the screen
 * through Instance, which is set on creation, and use the Show and Hide pairs. The private
 * routines carry the effects over many frames, working on the labels, images and panels held here.
 */
#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CharacterInfo;
class MenuButton;
class Player3RDCharacter;

/// A teammate's box on the death screen.
class DeathCharacterBox : public Component {
public:
    Ref<UiRect> myRect;
    Ref<Image> characterPreview;
    Ref<Component> characterPreviewEffect;
    Ref<Image> health, armour;
    Ref<MenuButton> button;
    // May be unset; TakeControl then does nothing.
    Ref<Player3RDCharacter> target;

    void TakeControl();
};

/// The death screen, and what damage does to the view.
class DeathUI : public Component {
public:
    // Sets the size of the per-arrow arrays. Images beyond this number are not used.
    static constexpr int Arrows = 5;
    static constexpr const char *Died = "YOU DIED", *Arrested = "ARRESTED";
    static inline Ref<DeathUI> Instance;

    Ref<Canvas> myCanvas;
    Ref<UiRect> myCanvasRect;
    Ref<Camera> uiCamera;
    // May hold fewer images than Arrows; the shorter length decides how many slots are in use.
    std::vector<Ref<Image>> shotsDirImages;
    Ref<Image> bloodScreen, electricScreen, blindScreen;
    Ref<Canvas> bloodScreenCanvas, electricScreenCanvas, blindScreenCanvas;
    Ref<Label> diedText;
    Ref<UiRect> mpKilledByRect;
    Ref<Label> mpKilledByWeap, mpKilledByName;
    Ref<UiRect> waitForReviveRect;
    Ref<Label> waitForReviveText, killRewardText;
    Ref<UiRect> deathCharactersRect;
    Ref<MenuButton> respawnButton;
    Ref<Label> shootingWarningText;
    // Indexed like shotsDirImages; 0 marks a free slot, so a shooter's id has to differ from it.
    std::array<int, Arrows> shotIndicatorShooters{};
    std::array<bool, Arrows> shotIndicatorHits{};
    // The slot to be taken over next when all are held by other shooters.
    int shotIndicatorNext = 0;
    // The routines for the panels and the respawn countdown have no handle, so they must end by
    // themselves.
    RoutineHandle bloodRoutine, electricRoutine, blindRoutine, warningRoutine, rewardRoutine;
    std::array<RoutineHandle, Arrows> arrowRoutines;

    // Call with 0 first, then with rising values up to 1 to grow the text.
    void ShowDeathScreen(float t);
    void HideDeathScreen();
    bool DeathScreenVisible() const;
    // The time is in seconds and drives the number shown on the respawn button.
    void ShowDeathScreenCharacters(float respawnTime);
    // May be called shortly before ShowDeathScreen, as the panel waits for it. The weapon also
    // picks the wording and the sprite.
    void ShowMPKilledBy(const std::string &killerName, int weapon);
    void ShowWaitForRevive();
    void UpdateWaitForRevive(const std::string &text);
    bool WaitingForRevive() const;
    void RespawnNow();
    void ShowBloodScreen();
    bool BloodScreen() const;
    void ShowElectricScreen();
    void HideElectricScreen();
    bool ElectricScreen() const;
    void ShowBlindScreen(float seconds);
    // Can be called at any moment to cut the blindness short.
    void HideBlindScreen();
    void ShowShootingWarning(const std::string &text);
    void HideShootingWarning();
    void ShowKillReward(const std::string &text, Color colour, float seconds);

private:
    void OnCreated() override;
    void OnStart() override;
    void OnPlayerTakeDamage(CharacterInfo *attacker);
    void OnPlayerShotInfo(SceneObject *shooter, int shooterId, bool hit);
    void SetBlindness(float share);
    Routine DeathCharactersRoutine(float respawnTime);
    Routine GrowPanel(Ref<UiRect> panel);
    Routine MPKilledByRoutine();
    Routine BloodScreenRoutine();
    Routine ShotIndicatorRoutine(int arrow);
    Routine ElectricScreenRoutine();
    Routine BlindScreenRoutine(float seconds);
    Routine ShootingWarningRoutine();
    Routine KillRewardRoutine(float seconds);
};

}
