#pragma once

#include "content/people/figure.h"

namespace content {

/// A way of going on two feet. The body stays in its place while the ground runs back under it.
struct Gait {
    float speed;    // metres a second
    float cycle;    // seconds for two steps
    float onGround; // share of the cycle that a foot stands
    float ahead;    // share of its way on the ground that lies before the body

    float width = 0.07f; // of a foot from the middle
    float lift = 0.1f;   // of a swinging ankle
    float tuck = 0;      // more lift behind, as runners do
    float strike = 18;   // toes up when the heel comes down, degrees
    float push = 45;     // heel up when the toes leave the ground

    float drop = 0.03f, bounce = 0.018f;    // of the hips below standing, and up and down
    float back = 0;                         // of the hips behind the feet, for balance
    float lean = 2;                         // of the trunk, degrees
    float turn = 6, tilt = 3, sway = 0.02f; // of the hips: degrees, degrees, metres

    float swing = 24, swingMiddle = 0; // of the arms, degrees
    float elbow = 18, elbowMore = 12;  // bent, and more so in front
    float out = 8;
    float fist = 0.25f;

    /// Poses the body for a share of the cycle. The left foot comes down at 0.
    void Pose(Figure &figure, float share) const;
};

}
