#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

// Metres, seconds, degrees. x right, y up, z forward; positive yaw turns right, positive pitch looks down.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

constexpr Vec3 Zero{0, 0, 0}, One{1, 1, 1}, Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};
constexpr Quat NoRotation{1, 0, 0, 0};
constexpr float Pi = 3.14159265f, ToRadians = Pi / 180, ToDegrees = 180 / Pi;

struct Pose {
    Vec3 position = Zero;
    Quat rotation = NoRotation;
};

/// An axis-aligned box.
struct Box {
    Vec3 low = Zero, high = Zero;

    Vec3 Centre() const { return (low + high) * 0.5f; }
    Vec3 Size() const { return high - low; }
    bool Contains(Vec3 point) const;
    void Include(Vec3 point);
};

// Numbers
float Clamp(float value, float low, float high);
float Clamp01(float value);
float Lerp(float from, float to, float t); // t is held within 0 to 1, here and below unless the name says otherwise
float LerpUnclamped(float from, float to, float t);
float InverseLerp(float from, float to, float value);
float Smooth(float t); // 0 to 1 with soft ends
float MoveTowards(float from, float to, float most);
float SignOrOne(float value);  // 1 for zero
float SignOrZero(float value); // 0 for zero
bool Nearly(float a, float b);
float Repeat(float value, float length); // 0 <= result < length, also for negative values

// Angles in degrees
float LerpAngle(float from, float to, float t); // the short way round
float DeltaAngle(float from, float to);         // -180 to 180
Vec3 LerpAngles(Vec3 from, Vec3 to, float t);   // each the short way round

// Vectors
Vec3 Normalized(Vec3 v); // zero stays zero
Vec2 Normalized(Vec2 v);
float Length(Vec3 v);
float SquaredLength(Vec3 v);
float Distance(Vec3 a, Vec3 b);
float SquaredDistance(Vec3 a, Vec3 b);
Vec3 Flat(Vec3 v); // the same with y = 0
Vec3 Lerp(Vec3 from, Vec3 to, float t);
Vec3 LerpUnclamped(Vec3 from, Vec3 to, float t);
Vec2 Lerp(Vec2 from, Vec2 to, float t);
Vec3 MoveTowards(Vec3 from, Vec3 to, float most);
Vec3 ClampLength(Vec3 v, float most);
Vec3 Project(Vec3 v, Vec3 onto);
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal);
Vec3 RotateTowards(Vec3 from, Vec3 to, float degrees); // turns a direction, keeps its length
float Angle(Vec3 a, Vec3 b);                           // 0 to 180; 0 when either has no length
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
bool Nearly(Vec3 a, Vec3 b);

// Rotations: roll (z) is applied first, then pitch (x), then yaw (y)
Quat FromAngles(Vec3 degrees);
Quat FromAngles(float pitch, float yaw, float roll);
Vec3 ToAngles(Quat rotation); // each within 0 to 360
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = Up);
Quat FromToRotation(Vec3 from, Vec3 to);
Quat Nlerp(Quat from, Quat to, float t);
Quat Slerp(Quat from, Quat to, float t);
Quat NlerpUnclamped(Quat from, Quat to, float t);
Quat SlerpUnclamped(Quat from, Quat to, float t);
Quat RotateTowards(Quat from, Quat to, float degrees);
Quat Inverse(Quat rotation);
float Angle(Quat a, Quat b);
bool Nearly(Quat a, Quat b);
float YawOf(Quat rotation);

/// Red, green, blue and alpha; values above 1 are kept and clamped when drawn.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Color &) const = default;
};
Color operator*(Color a, Color b);
Color operator*(Color c, float factor);
Color Lerp(Color from, Color to, float t);

namespace colors {
constexpr Color White{1, 1, 1, 1}, Black{0, 0, 0, 1}, Clear{0, 0, 0, 0}, Red{1, 0, 0, 1}, Green{0, 1, 0, 1},
    Blue{0, 0, 1, 1}, Yellow{1, 0.92f, 0.016f, 1}, Grey{0.5f, 0.5f, 0.5f, 1};
}

}
