/*
 * Draws the wire of a taser shot: Deploy puts both ends at the start, and the routine then moves
 * the far end to the target and lets the wire fade within a second.
 */
#include "weapons/taser_wire.h"

#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "player/fp_weapon_list.h"
#include "weapons/weapon_info.h"

namespace game {

namespace {

constexpr Color Copper{160 / 255.0f, 100 / 255.0f, 40 / 255.0f};

}

void TaserWire::Deploy(Vec3 start, Vec3 end) {
    lineRenderer->from = lineRenderer->to = start;
    // Also replaces the alpha that an earlier fade has left.
    lineRenderer->fromColor = lineRenderer->toColor = Copper;
    Start(ExtendRoutine(start, end));
}

/// Shoots out, then sags and fades.
Routine TaserWire::ExtendRoutine(Vec3 start, Vec3 end) {
    lineRenderer->SetEnabled(true);
    const WeaponInfo *taser = FP_WeaponList::Instance->GetWeapon(weapon::Taser);
    // Dividing by this share keeps the speed the same at any distance: at 5 of a reach of 10 and
    // wireSpeed 1, t grows by 2 a second and the wire arrives after half a second.
    const float share = Distance(start, end) / (taser ? taser->reachDistance : 10);
    float t = 0;
    while (t < 1) {
        co_await NextFrame();
        // A wire of no length arrives at once instead of dividing by zero. The cap at 1 lets the
        // fade below begin at full alpha.
        t = share > 0 ? std::min(t + Time::Delta() * wireSpeed / share, 1.0f) : 1;
        lineRenderer->to = Lerp(start, end, t);
    }
    while (t < 2) {
        co_await NextFrame();
        t += Time::Delta();
        lineRenderer->fromColor.a = lineRenderer->toColor.a = std::max(2 - t, 0.0f);
        lineRenderer->from.y -= 0.5f * Time::Delta();
    }
    lineRenderer->SetEnabled(false);
}

}
