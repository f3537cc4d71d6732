#pragma once

#include "content/vehicles/car_look.h"
#include "content/vehicles/signs.h"
#include "content/vehicles/vehicle_part.h"
#include "core/game.h"
#include "engine/mesh.h"

#include <array>
#include <memory>

namespace content {

class Panels;

/// Builds the meshes of a four-wheeled vehicle from its look. The shell is stretched over cross-sections along the car;
/// each has nine points on either side: 0 sill, 1 and 2 door, 3 below the window, 4 foot of the window, 5 head of the
/// window, 6 and 7 roof, 8 its middle.
class CarBody {
public:
    explicit CarBody(const CarLook &look) : look(look) {}

    std::shared_ptr<Mesh> Near() const; // with an inside, without wheels
    std::shared_ptr<Mesh> Far() const;  // wheels and all in some 250 triangles; Paint and Trim only
    std::shared_ptr<Mesh>
    Shadow() const; // of the body: the far form, a little smaller, so that it does not darken the near one
    std::shared_ptr<Mesh> SecondPaint() const; // roof and a band over the doors; empty on the services' vehicles
    std::shared_ptr<Mesh> Wheel(bool right) const;
    std::shared_ptr<Mesh> Hull() const; // for collisions, high enough at both ends to climb kerbs
    std::shared_ptr<Mesh> RearLamps(bool reverse, bool right) const; // what shines when they are on
    std::shared_ptr<Mesh> RunningLamps() const;                      // in front and behind, while it is dark

    /// A point of the outer skin; its rotation looks outwards. Sections may be asked between their points.
    Pose Side(float z, float point, bool right) const;
    Pose Face(bool front, float x, float y) const; // of the front and rear ends
    static constexpr float LightBarWidth = 1.16f;
    Vec3 LightBar() const; // its middle, on the roof
    float WaistHeight() const { return ShoulderAt(0); }
    Vec3 HeadLamp(bool right) const;

private:
    static constexpr int Points = 9;
    enum class Kind { Low, Cabin, Box }; // of a section: bonnet and boot, windows and roof, box
    struct Station {
        float z;
        Kind kind;
    };
    using Section = std::array<Vec3, Points>;

    std::vector<Station> Stations(bool near) const;
    Kind KindAt(float z) const;
    Section At(Station station, bool arches) const;
    float TopAt(float z, Kind kind) const;
    float ShoulderAt(float z) const;
    float HalfWidthAt(float z) const;
    float ArchAt(float z) const; // lower edge of the side
    Vec3 Bent(Vec3 point) const; // the ends bowed and raked
    Vec3 FacePoint(bool front, const Section &end, int row, int column) const;
    Color PaintAt(float z, int row) const;

    void AddShell(Panels &panels, bool near) const;
    void AddEnds(Panels &panels, bool near) const;
    void AddBed(Panels &panels) const;
    void AddInside(Mesh &mesh) const;
    void AddFittings(Mesh &mesh) const;
    void AddTail(Mesh &mesh) const;  // what a driver looks at for hours
    void AddDress(Mesh &mesh) const; // what the services wear
    struct Bar {
        float y, high, proud, halfWidth;
    };
    void AddRearBar(Mesh &mesh, const Bar &bar, Color color, int part) const; // bent as the tail is
    void AddSeam(Mesh &mesh, float z, float from, float to) const;
    /// Something thin on the side: x of the corners along the car, y above the road.
    void AddPatch(
        Mesh &mesh, Vec2 low, Vec2 high, bool right, int part, Color color, const Signs::Place &picture = {}) const;
    void AddSideWriting(Mesh &mesh, const std::string &text, Color ink, float z, float y, float height) const;
    void AddSign(Mesh &mesh, const std::string &text, Color ink, Color ground, Pose place, float height) const;
    float PointAt(float z, float height) const;

    CarLook look;
};

}
