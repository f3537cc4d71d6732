/*
 * Builds a vehicle's seat from two tilted boxes.
 */
#include "content/vehicles/vehicle_part.h"

namespace content {

void AddSeat(Mesh &mesh, Vec3 place, float width, Color cloth) {
    // Centred 0.07 below the place, about half its height of 0.15, so that its top meets it.
    mesh.AddBox(place + Vec3(0, -0.07f, 0.08f), {width, 0.15f, 0.50f}, cloth, Trim, FromAngles(-6, 0, 0));
    mesh.AddBox(place + Vec3(0, 0.27f, -0.24f), {width, 0.60f, 0.13f}, cloth, Trim, FromAngles(-14, 0, 0));
}

}
