#include "heists/business_fittings.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "heists/heist_props.h"

namespace game {

// Tills

void Till::TakeDrawer(SceneObject &piece) {
    drawer = piece;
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

}
