/*
 * Shows the effects of a pool in turn, passing over empty slots, so that a further shot reuses the
 * oldest.
 */
#include "weapons/impact_effects.h"

#include "world/small_components.h"

namespace game {

void ImpactEffects::Spawn(Vec3 position, float seconds) {
    if (pool.empty()) return;
    if (SelfDisable *effect = pool[static_cast<std::size_t>(current)].Get()) effect->Spawn(position, seconds);
    current = (current + 1) % static_cast<int>(pool.size());
}

}
