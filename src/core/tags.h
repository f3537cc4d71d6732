#pragma once

/// Tags of scene objects. Surfaces carry a tag of their own for steps and impacts.
namespace game::tag {

constexpr const char *Untagged = "Untagged", *Player = "Player", *PlayerPosition = "PlayerPosition",
                     *Character = "Character", *Ragdoll = "Ragdoll", *Car = "Car", *Door = "Door", *House = "House",
                     *InteractArea = "InteractArea", *Road = "Road", *StreetProps = "StreetProps",
                     *DestructiblePieces = "DestructiblePieces", *Grenade = "Grenade", *GrimReaper = "GrimReaper",
                     *MainCamera = "MainCamera";
// Surfaces by how they sound and what bullets leave on them; stone is "Untagged", asphalt is "Road"
constexpr const char *Pavement = "Pavement", *Grass = "Grass", *Sand = "Sand", *Wood = "Wood", *Metal = "Metal",
                     *Glass = "Glass";

}
