/*
 * Moves the parts of tills, safes and vaults that are opened in a robbery and shut again
 * afterwards. Scene pieces are handed in one at a time, and the other methods work with whatever
 * has been taken so far. Tills and drilled safes remember where a piece stood when it was first
 * taken and use that as their rest position. A vault keeps a state instead, from which its pieces
 * are shown or hidden.
 */
#include "heists/business_fittings.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "heists/business.h"
#include "heists/heist_props.h"
#include "world/small_components.h"

namespace game {

// Tills

void Till::TakeDrawer(SceneObject &piece) {
    drawer = piece;
    // Noted only the first time, so a drawer handed in again while pulled out does not shift the
    // closed position.
    if (!closedPosition) closedPosition = piece.LocalPosition();
}

void Till::Close() {
    if (drawer && closedPosition) drawer->SetLocalPosition(*closedPosition);
    opened = false;
}

Routine Till::OpenDrawer() {
    constexpr float Way = 0.15f; // metres, and seconds
    for (float way = 0; way < Way && drawer;) {
        co_await EndOfFrame();
        way += Time::Delta();
        if (drawer) drawer->SetLocalPosition(*closedPosition - way * Forward);
    }
}

// Safes

void DrilledSafe::TakeDoor(SceneObject &piece) { safeDoor = piece.GetBelow<Body>(); }

void DrilledSafe::TakeDrill(SceneObject &piece) {
    theDrill = piece.GetBelow<TheDrill>();
    if (!drillRest) drillRest = {theDrill->Position(), theDrill->Rotation()};
}

void DrilledSafe::CloseDoor() {
    if (!safeDoor) return;
    safeDoor->Object().SetAngles({0, doorTurn.closed, 0});
    safeDoor->SetDetectCollisions(true);
}

Routine DrilledSafe::OpenSafeDoor() {
    if (safeDoor) safeDoor->SetDetectCollisions(false);
    while (safeDoor) {
        const float yaw = safeDoor->Object().Angles().y;
        // The first yaw inside the window ends the turn. SafeAtBets starts at 180 and turns by -50
        // degrees a second, so it reaches 80 after about 2 seconds.
        if (yaw >= doorTurn.openLow && yaw <= doorTurn.openHigh) co_return;
        safeDoor->TurnTo(safeDoor->Rotation() * FromAngles(safeDoorTurnSpeed * Time::Step));
        co_await NextStep();
    }
}

void DrilledSafe::HangDrill() {
    if (theDrill && drillRest) theDrill->MoveDrill(drillRest->position, ToAngles(drillRest->rotation));
}

void DrilledSafe::LayDrill(Vec3 before) {
    if (!drillRest) return;
    constexpr Vec3 Aside{1.15f, -0.93f, 0.05f};
    const Quat looks = drillRest->rotation * FromAngles(-90, 0, 0);
    LayDrill({before + looks * Aside, ToAngles(looks * FromAngles(-90, 0, 50))});
}

void DrilledSafe::LayDrill(const HeistSpot &place) {
    if (theDrill) theDrill->MoveDrill(place.position, place.angles);
}

// Vaults

void Vault::Take(SpecialObject &piece) {
    SceneObject &object = piece.Object();
    switch (piece.elementId) {
    case pieces::vault::Door:
        safeDoor = object;
        break;
    case pieces::vault::Charges:
        theBombs = object;
        break;
    case pieces::vault::Explosion:
        theExplosion = object.GetBelow<TheExplosion>();
        break;
    case pieces::vault::Money:
        theCash = object;
        break;
    case pieces::vault::Bare:
        theCashChange = object;
        break;
    case pieces::vault::Fragments:
        vaultDoorPieces = object.GetBelow<VaultDoorPieces>();
        vaultDoorPieces->Hide();
        break;
    default:
        break;
    }
    // Pieces can come in any order and in any state of the vault, so a new one is fitted to the
    // state at once.
    Show();
}

void Vault::Show() const {
    // `state < Open` leans on the order of the enum: the door stands while Closed or Mined.
    for (const auto &[piece, on] : {std::pair(&safeDoor, state < Open), {&theBombs, state == Mined},
             {&theCash, state == Open}, {&theCashChange, state == Emptied}})
        if (*piece) (*piece)->SetActive(on);
}

void Vault::Set(State now) {
    state = now;
    // Only closing clears the fragments away; they stay through Open and Emptied.
    if (vaultDoorPieces && state == Closed) vaultDoorPieces->Hide();
    Show();
}

void Vault::Blow() {
    if (theExplosion) theExplosion->Explode();
    Set(Open);
    if (vaultDoorPieces) vaultDoorPieces->Explode();
}

}
