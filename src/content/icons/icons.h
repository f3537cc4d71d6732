#pragma once

#include "engine/ui.h"

namespace content {
class Glyph;
}

namespace content::icons {

using namespace engine;

enum class Icon {
    // Shapes for buttons and bars, to be tinted
    Disc,
    Ring,
    Knob,
    StickBase,
    Soft,
    Panel,
    PanelLine,
    // Thumbs on foot
    Fire,
    Aim,
    Reload,
    Jump,
    Crouch,
    Run,
    SwitchView,
    WeaponsMenu,
    Grenade,
    StunGrenade,
    Handcuffs,
    Fist,
    TurnLeft,
    TurnRight,
    // Vehicles and doors
    Car,
    Drive,
    Passenger,
    LeaveVehicle,
    DoorOpen,
    DoorClosed,
    Accelerate,
    Brake,
    Handbrake,
    SteerLeft,
    SteerRight,
    LookBack,
    Horn,
    Siren,
    Lights,
    SwitchSeat,
    LiftUp,
    LiftDown,
    Helicopter,
    Motorcycle,
    Water,
    Wrench,
    // State of the player
    Health,
    Armour,
    Money,
    MoneyBag,
    Dollar,
    Ammo,
    Magazine,
    Star,
    StarEmpty,
    Fuel,
    Electric,
    Wanted,
    Danger,
    Skull,
    Badge,
    Mask,
    Clock,
    // Things one carries
    MedKit,
    C4,
    Drill,
    FuelCan,
    Drugs,
    Vest,
    // People
    Person,
    People,
    AddFriend,
    Friends,
    Crown,
    Trophy,
    Shield,
    Block,
    Revive,
    Follow,
    Stay,
    Attack,
    Microphone,
    Dance,
    Surrender,
    // Getting around
    Map,
    Locate,
    Pin,
    ArrowUp,
    ArrowDown,
    ArrowLeft,
    ArrowRight,
    Pointer,
    Compass,
    House,
    Shop,
    // The rest of the interface
    Settings,
    Chat,
    Letter,
    Phone,
    Pause,
    Play,
    Fast,
    Lock,
    Unlock,
    Tick,
    Cross,
    Plus,
    Minus,
    Info,
    Question,
    Search,
    Gift,
    Video,
    Sound,
    SoundOff,
    Exit,
    Bin,
    Edit,
    Eye,
    Flag,
    Globe,
    Finger,
    Crosshair,
    HitMark,
    ShotArrow,
    Level,
    LevelGold,
    Online,
    Offline,
    // Settings and administration
    Note,
    Screen,
    Stopwatch,
    Send,
    Devices,
    Boot,
    Roller,
    AddCar,
    RemoveCar,
    Teleport,
    StarGold,
    Count
};

/// One family of white pictures with a dark rim, drawn once. Colours multiply with the image's.
SpritePtr Get(Icon icon);
/// A picture of the same family that only one subject needs: drawn by a function of its own file, once.
SpritePtr Own(void (*draw)(Glyph &glyph));
/// Rounded panel that keeps its corners at any size; `line`: only its border.
SpritePtr Panel(bool line = false);

/// A weapon as the shop shows it, and its bright outline for the screen and the list of kills. Weapon numbers from 1.
SpritePtr Weapon(int number);
SpritePtr WeaponOutline(int number);

/// The little pictures that labels call by number. The numbers belong to the label, so there is a set for each kind.
enum class Label { Game, Rewards, Heists, Clans, ClanPage, Weapons, Achievements };
std::shared_ptr<const SpriteSheet> For(Label label);

/// Three stars beside each other, to be filled from the left; `empty`: their outlines only.
SpritePtr ThreeStars(bool empty);
/// Ground of the fuel gauge, with a pump or a flash beside the slot. 98 × 24 units.
SpritePtr FuelGauge(bool electric);

// Pictures that cover the whole screen
SpritePtr Scope();
SpritePtr Blood(); // red, thick at the edges
SpritePtr Electricity();
SpritePtr Shade();     // soft dark edges
SpritePtr NightCity(); // a skyline over the harbour

}
