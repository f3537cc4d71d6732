/*
 * Decides which view, input and interface the player has at a given moment. Two enums hold the
 * mode: on foot or in a vehicle, and first or third person while on foot. The vehicle, seat and
 * door in use are shared fields that entering, leaving and the per-frame check read and clear, so
 * a change to one must leave the others consistent. The lock methods cut across this: they take
 * the controls away for a taser or death and give them back according to the current mode and
 * seat.
 */
#pragma once

#include "core/game.h"

namespace game {

class CAR_Input;
class CarController;
class CharacterInfo;
class Door;
class FP_CameraLook;
class FP_Controller;
class HELI_Input;
class HeliController;
class InteriorConfig;
class MPVehicleIdentity;
class Player3RDCharacter;
class Ragdoll;
class TP_Input;
class ThirdPersonCamera;
class VehicleInfo;
class WeapsManager;
enum class OtherAnimation : int;
enum class VehicleType : int;

enum class PlayerState : int { OnFoot = 0, InVehicle = 1 };
enum class PlayerCameraState : int { FirstPerson = 0, ThirdPerson = 1 }; // while on foot

struct Canvases {
    Ref<Canvas> FirstPersonView, ThirdPersonView, CarView, HelicopterView;
};

/// Switches the player between views, vehicles, doors and interiors, and locks his controls.
class PlayerController : public Component {
public:
    static inline Ref<PlayerController> Instance;

    // Set with the scene
    Canvases canvases;
    Ref<SceneObject> Player, PlayerHead;
    Ref<Camera> PlayerCamera, UICamera, SkyCamera;
    PlayerState playerState = PlayerState::OnFoot;
    PlayerCameraState playerCameraState = PlayerCameraState::FirstPerson;
    Ref<ThirdPersonCamera> thirdPersonCamera;
    Ref<TP_Input> tp_Input;
    SpritePtr enterCarDriveIcon, enterCarPassengerIcon;
    Ref<Image> enterCarButton;
    // The vehicle that the enter button offers. It is dropped as soon as it is inactive, locked
    // or, online, full.
    Ref<SceneObject> candidateVehicle;
    Ref<CharacterInfo> playerCharacterInfo;
    Ref<FP_Controller> fp_Controller;
    Ref<FP_CameraLook> fP_CameraLook;
    Ref<WeapsManager> weapsManager;
    Ref<WalkerCapsule> characterController;
    Ref<Body> headBody;
    std::vector<Ref<Collider>> headColliders = std::vector<Ref<Collider>>(3);
    Ref<CAR_Input> car_Input;
    Ref<HELI_Input> heli_Input;
    Ref<CarController> carController;
    Ref<HeliController> heliController;
    Ref<VehicleInfo> currentVehicle;
    // -1 stands for no vehicle and 1 upwards for passengers. Online it is also the index into the
    // vehicle's list of seats.
    int currentSeat = -1; // 0 drives
    // Weapon index to give back after a taser. 0 means there is nothing to give back, so a second
    // hit may fill it only then.
    int weaponBeforeTaser = 0;
    SpritePtr openDoorSprite, closeDoorSprite;
    Ref<Image> fpDoorHandle;
    Ref<Button> fpDoorHandleButton;
    Ref<Image> carDoorHandle;
    Ref<Door> currentDoor;
    bool pressedEarly = false; // he goes in once there is something behind the door
    float lastPreExitTime = 0;
    std::uint32_t playerCameraCullingMask = 0;
    Ref<Player3RDCharacter> current3RDCharacter;
    // Remembered so that its collisions with the head can be switched on again later.
    Ref<Ragdoll> ignoredRagdoll;
    bool handcuffed = false;
    // A repeated warning moves this time on instead of starting a second blinking routine.
    float handcuffsWarningUntil = 0;
    RoutineHandle handcuffsWarningRoutine;
    Ref<Image> handcuffedIcon;

    // Views and cameras
    Camera *GetCurrentPlayerCamera() const;
    void ShowControlsCanvases();
    void HideControlsCanvases();
    void ResetInputs();
    void RestorePlayerCameraCullingMask();
    void EnablePlayerView();
    void DisablePlayerView();
    void HideVehicleView();
    void TurnPlayerOffCompletely();
    void SwitchPlayerCamera(bool instant);
    void ToggleMovieCamera(bool on);
    void PlayAnimation(OtherAnimation animation);

    // Vehicles
    void ShowEnterVehicleButton(Collider &collider);
    bool OfferSeat(SceneObject &vehicle);
    void HideEnterVehicleButton(Collider *collider);
    void EnterVehicle();
    // A null vehicle means the current candidate. Seat -1 means the first free seat online and the
    // driver's seat offline.
    void PutPlayerInVehicle(SceneObject *vehicle, int seat);
    int FindFreeSeat(MPVehicleIdentity &vehicle);
    bool IsSeatFree(MPVehicleIdentity &vehicle, int seat);
    void ShowVehicleView(VehicleType type);
    // With false the caller has to place the player and switch his view on, as the crash does.
    void RemoveFromVehicle(bool placeAtExit);
    void ExitVehicle();
    void LoseSeat();
    void PreExitVehicle();
    void CrashEjectFromVehicle(Vec3 force);

    // Doors and interiors
    bool EnteredDoorArea(SceneObject &door);
    void UpdateDoor();
    void DoorHandlePressed();
    void ExitedDoorArea(SceneObject *door);
    void SetPlayerInterior(InteriorConfig *config);

    // Locked controls, death, taser, handcuffs
    void TogglePlayerControllable(bool controllable, bool holsterWeapon, bool dead);
    void ToggleHeadColliders(bool on);
    void IgnoreRagdollColliders(Ragdoll *ragdoll, bool ignore);
    void StartTaserOnPlayer(float seconds);
    void StopTaserOnPlayer();
    void SafeTaserStop();
    void SetHandcuffed(bool on);
    bool IsHandcuffed() const { return handcuffed; }
    void ShowHandcuffsWarning();

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    void ToThirdPerson();
    void ToFirstPerson();
    Routine FlyToHead(float speed);
    void EndFlight();
    Routine BlinkHandcuffsWarning();
    Routine EndTaser(float seconds);
    void AttachInterfaceCamera(Camera &to);
    bool PullOutDriver(VehicleInfo &vehicle);
    void FollowVehicle(VehicleInfo &vehicle);
    void TakeControls(VehicleInfo &vehicle, bool drives);
    void TintDoorHandle(bool minded);
    void ShowDoorHandles();
    void HideDoorHandles();
    void UseDoor(Door &door);
    // Holds the pending end of a taser, so that a new hit or death can cancel it.
    RoutineHandle flightRoutine, taserRoutine;
    bool controllable = true; // neither dead nor tasered nor held by the game
};

}
