#pragma once

#include "content/weapons/arms.h"
#include "content/weapons/models.h"
#include "core/game.h"

namespace game {
class CharacterWeapons;
class FPSHandsRig;
class WeaponInfo;
}

/// Objects made of the weapons' models, movements and sounds, with the game's components filled in.
namespace content::weapons {

using namespace game;

/// The whole first-person view, to be put where the eyes are: sways, shows and hides by `ViewPlan`. Arms belong below
/// `lift`.
struct HandsView {
    Animator *animator;
    SceneObject *lift;
};
HandsView MakeHandsView(SceneObject &eyes);

/// Arms that stand switched off until they take a weapon. They can be given another person's hands.
FPSHandsRig &MakeHands(SceneObject &lift, Build build, const ArmsLook &look);

/// The player's record of a weapon, its model switched off in the container.
WeaponInfo &MakeHandHeld(SceneObject &records, SceneObject &container, int weapon);

/// The weapons that a character may hold as others see him; the others stay empty. Its skeleton must stand.
void GiveWeapons(CharacterWeapons &owner, CharacterConfigType kind);
std::vector<int> WeaponsOf(CharacterConfigType kind); // missions pick by the place in this list

// What is thrown and fired, for the pools
Template ThrownGrenade(int weapon); // hand, stun and launcher grenade by weapon number
Template GrenadeBlast();
Template StunBlast();
Template TaserWireTemplate();

}
