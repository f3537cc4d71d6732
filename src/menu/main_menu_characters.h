#pragma once

#include "core/game.h"

namespace game {

/// The player's own robbers and cops, who stand in the menu as he has dressed them.
class MainMenuCharacters : public Component {
public:
    // Set with the scene
    std::vector<Ref<SceneObject>> robbersPositions, copsPositions; // one for each slot
    Ref<SceneObject> camera3D;                                     // may hang on something that sways

    std::vector<Ref<CharacterInfo>> robberCharacters, copCharacters;
    Vec3 cameraStartPosition = Zero; // both on what the camera hangs on
    Quat cameraStartRotation = NoRotation;
    float cameraRestoreSpeed = 5; // of what is left, a second

    void CreatePlayerCharacters();
    bool CharactersReady() const;
    void ShowCharacters();
    void HideCharacters();
    void UpdatePlayerCharacter(int team, int slot);
    void UpdateAllPlayerCharacters();
    int RobberCharactersCount() const { return static_cast<int>(robberCharacters.size()); }
    int CopCharactersCount() const { return static_cast<int>(copCharacters.size()); }
    CharacterInfo *GetCharacter(int team, int slot) const;
    void RestoreCamera();

    /// For whoever makes people for a stage: they stand where they are put, and hold a weapon ready.
    static void Prepare(CharacterInfo &character);

private:
    void OnCreated() override;
    CharacterInfo *Make(int team, int slot) const;
    std::vector<Ref<CharacterInfo>> *Side(int team);
    Routine MakeOneAFrame();
    Routine WaitAndShowCharacters();
    Routine RestoreCameraRoutine();
    RoutineHandle making, showing, restoring;
    bool shown = false;
};

}
