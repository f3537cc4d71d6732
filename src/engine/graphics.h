#pragma once

#include "engine/event.h"
#include "engine/mesh.h"
#include "engine/physics.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

/// Draws a mesh where its object stands.
class MeshRenderer : public Component {
public:
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials; // one for each of the mesh's parts; the last serves the rest
    int lightmap = -1;                                // number among the environment's; -1 none
    Vec4 lightmapPlace = {1, 1, 0, 0};                // scale and offset
    bool castsShadow = true;
    bool onlyShadow = false; // itself unseen
    bool givesWay = false;   // things within its mesh fade while they hide what a camera follows
    std::shared_ptr<Mesh> shadowMesh; // a simpler form with the same bones for the shadow; none: the mesh itself
    std::shared_ptr<Mesh> farShadow;  // the same where shadows are coarse; many who share it cost one call; empty: none

    Material &OwnMaterial(int part = 0); // copied for this renderer at the first call
    virtual Box Bounds() const;          // in the world
    bool IsSeen() const { return seen; } // by any camera in the last frame, also when nothing is drawn

    struct Faded {
        int first, end; // vertices
        float opacity;
        bool hides;
    };
    const std::vector<Faded> &FadedThings() const { return faded; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class GraphicsWorld;
    std::vector<Faded> faded;
    bool seen = false, nearEnough = true; // the second as its detail levels say
    int place = -1;                       // in the list of those that are on
    std::vector<bool> ownMaterials;
};

/// A mesh that follows bones.
class SkinnedRenderer : public MeshRenderer {
public:
    std::vector<Ref<SceneObject>> bones; // in the order of the mesh's bind poses
    int bonesPerVertex = 4;              // 4, 2 or 1

    Box Bounds() const override;
};

/// Shows its children's near form up to a distance from the camera, then the far form, then nothing.
class DetailLevels : public Component {
public:
    struct Level {
        float upTo = 0; // metres
        std::vector<Ref<MeshRenderer>> renderers;
    };
    std::vector<Level> levels;
    int forced = -1;                        // this level whatever the distance, as for a photograph; -1: by distance
    int Current() const { return current; } // -1: nothing shows
    Event<int> Changed;

private:
    friend class GraphicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    int current = -1;
    bool applied = false;
};

/// Looks at the scene. Several draw in one frame, from low to high order.
class Camera : public Component {
public:
    enum class Background { Sky, Colour, DepthOnly, Keep };

    int order = 0;
    LayerMask layers = AllLayers;
    float fieldOfView = 60; // vertical, degrees
    float nearPlane = 0.1f, farPlane = 1000;
    bool orthographic = false;
    float orthographicSize = 5; // half the height, metres
    float aspect = 0;           // 0: the screen's
    Vec3 followed = Zero;       // the middle of what is not to be hidden
    float followedSize = 0;     // metres to its sides; 0: nothing gives way
    Background background = Background::Sky;
    Color backgroundColor = colors::Black;
    std::shared_ptr<Texture> target; // none: the screen

    static Camera *Main(); // enabled and tagged "MainCamera", or else the first that draws the world
    Mat4 View() const;
    Mat4 Projection() const;
    Vec3 ToViewport(Vec3 worldPoint) const; // x and y 0 to 1 from the lower left, z metres in front (negative: behind)
    bool Sees(const Box &box) const;
    std::shared_ptr<Texture> TakePicture(int width, int height, bool withAlpha = false); // at once, on demand

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Draws an object that is moved in physics steps, and all below it, between its last two places, as `Body::smooth`
/// does for bodies. A jump, and whatever was turned since the last step, shows at once.
class SmoothMotion : public Component {
private:
    friend class GraphicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStep() override;
    Pose before, latest; // at the ends of the last two steps' hooks
};

class Light : public Component {
public:
    enum class Kind {
        Sun, // warm near the horizon; when it points upwards the moon shines instead
        Lamp,
        Spot,
        Parallel // from one direction at any hour; replaces the sun for cameras that see no other layers than its own
    };
    Kind kind = Kind::Lamp;
    Color color;
    float strength = 1;
    float range = 10; // metres
    float angle = 60; // of a spot, degrees
    LayerMask layers = AllLayers;

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// What surrounds everything: one for the game.
class Environment {
public:
    // Ambient light from above, from the sides and from below; white everywhere is a bright day.
    Color ambientSky{0.55f, 0.6f, 0.7f}, ambientEquator{0.45f, 0.45f, 0.45f}, ambientGround{0.25f, 0.23f, 0.2f};
    float outdoors = 1; // how far the hour colours the light; 0 inside buildings, where no sun shines either
    bool fog = true;
    Color fogColor{0.7f, 0.8f, 0.9f};
    float fogStart = 150, fogEnd = 290; // metres
    float waterLevel = -10000;          // outdoors an eye up to 12 m below this height looks through water
    std::shared_ptr<Material> sky;      // none: the camera's colour
    std::vector<std::shared_ptr<Texture>> lightmaps;
    float lightmapStrength = 1;
    bool shadows = true; // of the sun, near the camera
    // Shaded corners, smooth edges and the shadows of distant houses: more than a phone's memory can feed
    bool detailed = true;

    static Environment &Get();
};

/// Small flat pictures that fly.
class Particles : public Component {
public:
    struct Living {
        Vec3 position, velocity;
        float life = 0, startLife = 0; // seconds left, and at birth
        float size = 1, turn = 0;
        Color color;
    };

    // What is born
    bool playing = true, loop = true, emitting = true;
    float duration = 1; // seconds, when not looping
    float rate = 10;    // a second
    int firstBurst = 0;
    float lifeLow = 1, lifeHigh = 1, speedLow = 1, speedHigh = 1, sizeLow = 0.1f, sizeHigh = 0.1f;
    float spread = 25; // half angle of the cone along the object's z, degrees
    float startRadius = 0;
    Color colorLow, colorHigh;
    int most = 200;
    // What happens to it
    float gravity = 0; // share of the world's
    float drag = 0;
    Color endColor = {1, 1, 1, 0}; // multiplied in over the life
    float endSize = 1;             // factor at the end
    bool inWorld = true;           // stays behind when the object moves
    bool collides = false;         // against `hits`
    LayerMask hits = AllLayers;
    bool stretched = false; // along the flight, as sparks and rain
    float exposure = 0.03f; // seconds of flight that show when stretched
    float tilt = 180;       // at birth, up to so many degrees either way
    bool before = false;    // drawn just before the surface in which it lies, as holes, and never cut by it
    std::shared_ptr<Material> material;

    void Play(bool anew = true);
    void StopEmitting();
    void Clear();
    void Emit(int count);
    const std::vector<Living> &Alive() const { return living; }
    Event<const Hit &> Collided;

private:
    friend class GraphicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    std::vector<Living> living;
    float time = 0, due = 0;
    bool burst = false;                                   // the first burst has been
    bool enabledBefore = false, playsWhenEnabled = false; // as `playing` stood at first
};

/// Leaves a ribbon behind.
class Trail : public Component {
public:
    float width = 0.1f, seconds = 1, leastStep = 0.1f;
    Color color, endColor = {1, 1, 1, 0};
    bool flat = false; // lies on the ground, as tyre marks
    bool emitting = true;
    std::shared_ptr<Material> material;
    void Clear() { points.clear(); }

private:
    friend class GraphicsWorld;
    void OnEnabled() override;
    void OnDisabled() override;
    struct Point {
        Vec3 position, side;
        float born;
        bool ends;
    };
    std::vector<Point> points;
};

/// A line between two points of the world.
class Line : public Component {
public:
    Vec3 from = Zero, to = Zero;
    float width = 0.02f;
    Color fromColor, toColor;
    std::shared_ptr<Material> material;

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A glow around a lamp, drawn as long as the camera sees it.
class Flare : public Component {
public:
    Color color;
    float size = 1;
    float fadeDistance = 150; // metres
    bool blocked = true;      // hidden by what stands between

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

class Screen {
public:
    /// Draws the frame as it is now and reads it back. Simple: as it is seen without a graphics card.
    static std::shared_ptr<Texture> Capture(bool simple = false);
    static int DrawCalls(); // of the last drawn frame
    static int Triangles();
};

}
