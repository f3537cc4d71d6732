/*
 * Plain functions for numbers, angles, vectors, rotations and colours, with no state between
 * calls. The clamped forms limit t and pass it to the unclamped ones. Input without a direction or
 * a range gets a fixed answer, such as Zero or NoRotation, in place of a division by zero. Turning
 * works through AngleAxis and FromToRotation, and ToAngles reads back the angles that FromAngles
 * puts together.
 */
#include "engine/math.h"

namespace engine {

// Points on the faces count as inside.
bool Box::Contains(Vec3 point) const {
    return glm::all(glm::greaterThanEqual(point, low)) && glm::all(glm::lessThanEqual(point, high));
}

// A default box already holds the origin, so begin with low and high at the first point unless the
// origin belongs in it.
void Box::Include(Vec3 point) {
    low = glm::min(low, point);
    high = glm::max(high, point);
}

// Numbers

float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
float Clamp01(float value) { return Clamp(value, 0, 1); }
float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
// Works for falling ranges too: from 10 to 0 the value 5 gives -5 / -10 = 0.5.
float InverseLerp(float from, float to, float value) { return from == to ? 0 : Clamp01((value - from) / (to - from)); }
float Smooth(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

float SignOrOne(float value) { return value < 0 ? -1 : 1; }
float SignOrZero(float value) { return value < 0 ? -1 : value > 0 ? 1 : 0; }

float MoveTowards(float from, float to, float most) {
    // A negative step moves away from the target.
    return std::abs(to - from) <= most ? to : from + SignOrOne(to - from) * most;
}

// The tolerance is relative for values above 1 and a fixed 1e-6 below, where a relative one would
// shrink to nothing near zero.
bool Nearly(float a, float b) { return std::abs(a - b) <= std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-6f); }

float Repeat(float value, float length) {
    float rest = value - std::floor(value / length) * length;
    // Rounding can lift the rest to length itself: -1e-9 with length 360 becomes 360 as a float,
    // and so 0.
    return rest >= length || rest < 0 ? 0 : rest;
}

// Angles

float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    // From 350 to 10 the rest is 20; from 10 to 350 it is 340, which becomes -20. A half turn
    // stays +180.
    return delta > 180 ? delta - 360 : delta;
}

// The result is not wrapped: from 350 to 10 with t = 1 gives 370.
float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

Vec3 LerpAngles(Vec3 from, Vec3 to, float t) {
    return {LerpAngle(from.x, to.x, t), LerpAngle(from.y, to.y, t), LerpAngle(from.z, to.z, t)};
}

// Vectors

static constexpr float Shortest = 1e-5f; // a vector below this length has no direction

Vec3 Normalized(Vec3 v) {
    float length = Length(v);
    return length > Shortest ? v / length : Zero;
}

Vec2 Normalized(Vec2 v) {
    float length = glm::length(v);
    return length > Shortest ? v / length : Vec2(0);
}

float Length(Vec3 v) { return glm::length(v); }
float SquaredLength(Vec3 v) { return glm::dot(v, v); }
float Distance(Vec3 a, Vec3 b) { return Length(a - b); }
float SquaredDistance(Vec3 a, Vec3 b) { return SquaredLength(a - b); }
Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
Vec3 LerpUnclamped(Vec3 from, Vec3 to, float t) { return from + (to - from) * t; }
Vec3 Lerp(Vec3 from, Vec3 to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * Clamp01(t); }

Vec3 MoveTowards(Vec3 from, Vec3 to, float most) {
    float distance = Distance(from, to);
    return distance <= most || distance == 0 ? to : from + (to - from) / distance * most;
}

Vec3 ClampLength(Vec3 v, float most) {
    float length = Length(v);
    return length > most ? v / length * most : v;
}

Vec3 Project(Vec3 v, Vec3 onto) {
    float squared = SquaredLength(onto);
    return squared > 0 ? onto * (glm::dot(v, onto) / squared) : Zero;
}

Vec3 ProjectOnPlane(Vec3 v, Vec3 normal) { return v - Project(v, normal); }

float Angle(Vec3 a, Vec3 b) {
    // Exact for small angles too, where the arc cosine is not.
    float across = Length(glm::cross(a, b)), along = glm::dot(a, b);
    // The cross product carries the sine and the dot product the cosine, both scaled by the two
    // lengths, so neither vector needs normalizing.
    return across == 0 && along == 0 ? 0 : std::atan2(across, along) * ToDegrees;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    // Positive when the turn from the first to the second runs about the axis, negative when it
    // runs against it.
    return Angle(from, to) * SignOrOne(glm::dot(axis, glm::cross(from, to)));
}

Vec3 RotateTowards(Vec3 from, Vec3 to, float degrees) {
    float angle = Angle(from, to);
    if (angle <= degrees) return Normalized(to) * Length(from);
    Vec3 axis = glm::cross(from, to);
    // Opposite directions: any way round will do.
    if (Length(axis) < Shortest * Length(from) * Length(to)) {
        // Up is no help for a nearly vertical direction, as their cross product would vanish too;
        // Right is used there.
        axis = glm::cross(from, std::abs(Normalized(from).y) < 0.9f ? Up : Right);
    }
    return AngleAxis(degrees, axis) * from;
}

bool Nearly(Vec3 a, Vec3 b) { return SquaredDistance(a, b) < 1e-10f; }

// Rotations

Quat AngleAxis(float degrees, Vec3 axis) {
    Vec3 direction = Normalized(axis);
    return direction == Zero ? NoRotation : glm::angleAxis(degrees * ToRadians, direction);
}

Quat FromAngles(float pitch, float yaw, float roll) {
    // The rightmost factor acts first.
    return AngleAxis(yaw, Up) * AngleAxis(pitch, Right) * AngleAxis(roll, Forward);
}

Quat FromAngles(Vec3 degrees) { return FromAngles(degrees.x, degrees.y, degrees.z); }

static float FullCircle(double radians) {
    double degrees = radians * (180 / 3.14159265358979323846);
    auto angle = static_cast<float>(degrees < 0 ? degrees + 360 : degrees);
    // A tiny negative angle plus 360 rounds up to 360 as a float.
    return angle >= 360 ? 0 : angle;
}

Vec3 ToAngles(Quat rotation) {
    glm::dquat exact = glm::normalize(glm::dquat(rotation));
    glm::dvec3 right = exact * glm::dvec3(1, 0, 0), up = exact * glm::dvec3(0, 1, 0),
               forward = exact * glm::dvec3(0, 0, 1);
    double level = std::hypot(forward.x, forward.z);
    // Lies between -90 and 90, since level is not negative; looking up by 30 degrees is returned
    // as 330.
    double pitch = std::atan2(-forward.y, level);
    // Straight up or down yaw and roll are the same turn; all of it is read as yaw.
    if (level < 1e-4) return {FullCircle(pitch), FullCircle(std::atan2(-right.z, right.x)), 0};
    // The heights of the right and up axes are the sine and cosine of the roll, both times the
    // cosine of the pitch, which cancels out.
    return {FullCircle(pitch), FullCircle(std::atan2(forward.x, forward.z)), FullCircle(std::atan2(right.y, up.y))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    Vec3 z = Normalized(forward);
    if (z == Zero) return NoRotation;
    Vec3 x = Normalized(glm::cross(up, z));
    // Looking along up leaves no sideways direction, so take the plain turn from Forward.
    if (x == Zero) return FromToRotation(Forward, z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quat FromToRotation(Vec3 from, Vec3 to) {
    Vec3 a = Normalized(from), b = Normalized(to);
    if (a == Zero || b == Zero) return NoRotation;
    // For opposite directions the sum below comes close to zero and names no axis; a half turn
    // about some perpendicular does it.
    if (glm::dot(a, b) < -0.999999f) return AngleAxis(180, glm::cross(a, std::abs(a.y) < 0.9f ? Up : Right));
    Vec3 axis = glm::cross(a, b);
    // One plus the cosine, with the cross product, is the half-angle quaternion before scaling. At
    // 90 degrees both parts have length 1, and normalizing gives 0.707 each.
    return glm::normalize(Quat(1 + glm::dot(a, b), axis.x, axis.y, axis.z));
}

Quat NlerpUnclamped(Quat from, Quat to, float t) {
    // A quaternion and its negative are the same rotation; the nearer one gives the short way
    // round.
    Quat near = glm::dot(from, to) < 0 ? -to : to;
    return glm::normalize(from * (1 - t) + near * t);
}

Quat SlerpUnclamped(Quat from, Quat to, float t) { return glm::normalize(glm::slerp(from, to, t)); }
Quat Nlerp(Quat from, Quat to, float t) { return NlerpUnclamped(from, to, Clamp01(t)); }
Quat Slerp(Quat from, Quat to, float t) { return SlerpUnclamped(from, to, Clamp01(t)); }

Quat RotateTowards(Quat from, Quat to, float degrees) {
    float angle = Angle(from, to);
    // A negative step stays at from, because Slerp clamps the share to 0.
    return angle <= degrees ? to : Slerp(from, to, degrees / angle);
}

Quat Inverse(Quat rotation) { return glm::inverse(rotation); }

float Angle(Quat a, Quat b) {
    Quat turn = glm::inverse(a) * b;
    // The absolute value picks the shorter of the two ways round, so the result is within 0 to
    // 180.
    return 2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)) * ToDegrees;
}

bool Nearly(Quat a, Quat b) { return std::abs(glm::dot(a, b)) > 1 - 1e-6f; }
float YawOf(Quat rotation) { return ToAngles(rotation).y; }

// Colours

Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
// Alpha is scaled along with the colour.
Color operator*(Color c, float factor) { return {c.r * factor, c.g * factor, c.b * factor, c.a * factor}; }

Color Lerp(Color from, Color to, float t) {
    t = Clamp01(t);
    return {LerpUnclamped(from.r, to.r, t), LerpUnclamped(from.g, to.g, t), LerpUnclamped(from.b, to.b, t),
        LerpUnclamped(from.a, to.a, t)};
}

}
