#pragma once

#include "content/scenes/part_of.h"
#include "core/game.h"
#include "engine/scene.h"
#include "player/player_controller.h"

namespace engine {
class Preparation;
}

namespace game {
class CAR_Input;
class FP_Button;
class FP_CameraLook;
class FP_Controller;
class FP_Input;
class FP_Joystick;
class FP_Lookpad;
class FP_WeaponList;
class GameManager;
class HELI_Input;
class PlayerData;
class PlayerObjective;
class PlayerPosition;
class ShootingController;
class TP_Input;
class ThirdPersonCamera;
class VehicleStreamer;
class WeapsAnimations;
class WeapsManager;
}

/// The game's scene, "CityMainScene", is made in parts, each by its own file. A part first makes its objects, and when
/// all stand, fills its references to the others. "Created" hooks run after that.
namespace content {

using namespace game;

struct GameScene {
    explicit GameScene(Scene &scene) : scene(scene) {}
    Scene &scene;

    // The player's rig
    SceneObject *player = nullptr; // the first-person rig, tagged "Player"
    SceneObject *playerHead = nullptr;
    Camera *playerCamera = nullptr, *skyCamera = nullptr, *uiCamera = nullptr, *weapsCamera = nullptr;
    PlayerController *playerController = nullptr;
    PlayerPosition *playerPosition = nullptr;
    PlayerObjective *playerObjective = nullptr;
    CharacterInfo *playerCharacter = nullptr;
    FP_Controller *fpController = nullptr;
    FP_CameraLook *cameraLook = nullptr;
    FP_Input *fpInput = nullptr;
    ThirdPersonCamera *thirdPersonCamera = nullptr;

    // The controls
    Canvases canvases;
    FP_Joystick *moveJoystick = nullptr;
    FP_Lookpad *lookPad = nullptr, *thirdPersonLookPad = nullptr, *carLookPad = nullptr, *heliLookPad = nullptr;
    FP_Button *runButton = nullptr, *jumpButton = nullptr, *crouchButton = nullptr, *shotButton = nullptr,
              *reloadButton = nullptr;
    TP_Input *tpInput = nullptr;
    CAR_Input *carInput = nullptr;
    HELI_Input *heliInput = nullptr;

    // Weapons and vehicles
    WeapsManager *weapsManager = nullptr;
    WeapsAnimations *weapsAnimations = nullptr;
    ShootingController *shootingController = nullptr;
    FP_WeaponList *weaponList = nullptr;
    VehicleStreamer *vehicleStreamer = nullptr;

    GameManager *gameManager = nullptr;
};

using ScenePart = PartOf<GameScene>;
/// Makes something of "SingleplayerOnly", what lies on top of the city when one plays alone.
using SingleplayerPart = PartOf<Scene>;

// The parts of which tests make smaller worlds
void MakePlayer(GameScene &game); // rig, cameras, position tracker
void MakeControls(GameScene &game);
void MakeWeapons(GameScene &game);
void MakeVehicles(GameScene &game);
void MakeScreen(GameScene &game);
void ConnectPlayer(GameScene &game);
void ConnectControls(GameScene &game);
void ConnectWeapons(GameScene &game);
void ConnectVehicles(GameScene &game);
void ConnectScreen(GameScene &game);
void ConnectManagers(GameScene &game);

void BuildLogoScene(Scene &scene);             // "Logo", the first of all
void BuildStartScene(Scene &scene);            // "GameController": what lives as long as the program
void AddAchievements(PlayerData &player);      // what can be achieved: achievements.cpp
void BuildCharacterScene(Scene &scene);        // "CharacterGeneratorRuntime": what makes characters, likewise
bool BuildMenuScene(Scene &scene, int slice);  // "MainMenu"
void BuildMultiplayerScene(Scene &scene);      // "MultiplayerOnly", on top of the city online
bool BuildLobbyScene(Scene &scene, int slice); // "TeamLobby", likewise

void AddDaylight(Scene &scene); // sun, sky and fog at noon

/// Begins the work that the menu waits for, as long as the logo is shown.
void PrepareMenuBeside(SceneObject &logo);

/// Registers every scene of the game.
void RegisterScenes();
/// What a player is asked at his first start only, for games that begin by themselves.
void AnswerFirstQuestions();

}
