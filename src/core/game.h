#pragma once

#include "engine/event.h"
#include "engine/log.h"
#include "engine/object.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Animator;
class Body;
class BoxCollider;
class Button;
class Camera;
class Canvas;
class CapsuleCollider;
class Flare;
class Image;
class Label;
class Light;
class Line;
class Material;
class Mesh;
class MeshRenderer;
class NavLink;
class NavObstacle;
class Particles;
class ScrollArea;
class SkinnedRenderer;
class SoundClip;
class SoundSource;
class SphereCollider;
struct Surface;
class Texture;
class Trail;
class UiGroup;
class UiRect;
class WalkerCapsule;
class Wheel;
struct Sprite;
using SpritePtr = std::shared_ptr<const Sprite>;
}

/// What every game header needs: the engine's names, and the few enumerations that all subsystems share.
namespace game {

using namespace engine;

using ClipPtr = std::shared_ptr<const SoundClip>;

/// Calls it on the one instance of its class, when there is one: menus and tests lack many.
template <class T, class Answer, class... Wanted, class... Given>
void Tell(Answer (T::*what)(Wanted...), Given &&...given) {
    if (T *one = T::Instance.Get()) (one->*what)(std::forward<Given>(given)...);
}

enum class Team : int { Robbers = 0, Cops = 1 };
constexpr int Number(Team team) { return static_cast<int>(team); }
constexpr int CurrentTeam = -1; // for operations that take a team's number
constexpr int CurrentSlot = -1; // for operations that take a character's slot

enum class CharacterConfigType : int {
    Player = 0,
    Player3RD,
    MainMenu,
    Civilian,
    StreetCop,
    SWAT,
    FBI,
    Security,
    RobberGangster,
    RobberMedium,
    RobberRifle,
    HeistActorAggresive,
    HeistActorScared,
    MPHeistActor,
    MultiPlayer,
    Selection,
    GrimReaper
};
enum class SkeletonType : int { Male = 0, Female = 1 };
enum class AIObjective : int { None = 0, SeekAndDestroy = 1, ProtectArea = 2, FollowTarget = 3, FallBack = 4 };

enum class AdditiveFlag : int;
enum class AnimObjType : int;
enum class DestructiblePropType : int;
enum class HeistsMode : int;
enum class OtherAnimation : int;
enum class ServerType : int;
enum class VehicleType : int;

// What many headers name
class ActorsManager;
class AIAggressive;
class AICharacter;
class CarAI;
class CharacterAnimations;
class CharacterHealth;
class CharacterInfo;
class DialogsUI;
class Door;
class GameManager;
class HeistsManager;
class HouseExterior;
class MapUIManager;
class MPClient;
class MPPlayerInfo;
class MPVehicleInfo;
class ObjectivesUI;
class PlayerController;
class PlayerData;
class Singleplayer;
class TrafficManager;
class VehicleInfo;
class VehicleStreamer;
class WeapsManager;

}
