/*
 * Turns one placed thing, such as a lamp, bench or crane, into triangles at the end of a mesh, and
 * builds plain boxes and discs for its shade. DrawThing notes the size of the mesh, draws by kind,
 * and then hands the corners added since to LightLamps and, for some things nearby, to LetFade;
 * both have to come after the drawing. Kinds without a case of their own go on to DrawStreetLife.
 * DrawThingShade is a separate path whose measures are written out again, so a change to a shape
 * may need one there too. LetFade adds no triangles, only entries that tie a range of corners to a
 * box.
 */
#include "content/city/model.h"
#include "content/city/murals.h"
#include "content/city/piece.h"
#include "content/city/quarters.h"
#include "core/businesses.h"

#include <algorithm>
#include <cmath>

namespace content::city {

namespace {

constexpr Color iron = IronTone, lamp = LampLight, plank = PlankTone, concrete = ConcreteTone, steel = SteelTone;

/// A round thing without a pattern.
void Ball(Mesh &mesh, Vec3 centre, Vec3 radii, int rings, int sides, Color color) {
    // AddSphere appends, so the corners from first on belong to this ball. All get one and the
    // same place in the plain row, which leaves no pattern. places has to run parallel to
    // positions, as the count of one indexes the other.
    std::size_t first = mesh.positions.size();
    mesh.AddSphere(centre, radii, rings, sides, color);
    for (std::size_t i = first; i < mesh.places.size(); i++)
        mesh.places[i] = {0.5f, BandOf(Row::Plain).At(0.5f)};
}

/// Cut, but never quite straight: that is what parts leaves from painted walls.
void DrawHedge(Brush &brush, const Footprint &foot, float ground, float height, Color leaves) {
    // Shares of the height, and how far each ring is drawn in. At a height of 0.98 the sides lean
    // in by 0.05 up to 0.784 and by 0.16 at the top. Each inset counts from the first outline, not
    // from the ring below, so half the hedge's thickness must exceed 0.16; DrawThing passes 0.33.
    const struct { float up, in; } rings[]{{0, 0}, {0.80f, 0.05f}, {1, 0.16f}};
    Outline below = foot.Corners();
    for (int ring = 1; ring < 3; ring++) {
        const Outline above = foot.Grown(-rings[ring].in).Corners();
        const float low = ground + rings[ring - 1].up * height, high = ground + rings[ring].up * height;
        for (std::size_t i = 0; i < 4; i++) {
            const std::size_t next = (i + 1) % 4;
            brush.Quad(OnGround(below[i], low), OnGround(above[i], high), OnGround(above[next], high),
                OnGround(below[next], low), Shade(leaves, 0.92f + 0.06f * static_cast<float>(ring)));
        }
        // The ring just built carries the next one, and after the last pass it is the outline of
        // the flat top.
        below = above;
    }
    brush.Flat(below, ground + height, Shade(leaves, 1.1f));
}

/// On the side away from the street, high above whoever passes: a banner, or a basket of flowers.
void DressLamp(Model &model, const PlacedThing &thing) {
    const Quarter &quarter = QuarterAt(FromAbove(model.foot));
    // The remainder by 3 gives a banner for 1, a basket for 2 and a bare post for 0. LampB takes
    // no banner, whose top at 3.85 would reach past its post of 3.4, and LampA takes no basket;
    // there the post stays bare.
    if (thing.variant % 3 == 1 && thing.thing != Thing::LampB) {
        // Negative values lie behind the post, on the side away from front. Each of the three
        // bands is (3.85 - 2.6) / 3, about 0.42, high.
        constexpr float bottom = 2.6f, top = 3.85f, near = -0.13f, far = -0.73f, third = (top - bottom) / 3;
        const auto band = [&](float from, float to, Color color) {
            model.Sheet(model.At(0, from, far), model.At(0, to, far), model.At(0, to, near), model.At(0, from, near),
                color, 0.92f);
        };
        band(bottom, bottom + third, quarter.cloth);
        band(bottom + third, top - third, quarter.stripe);
        band(top - third, top, quarter.cloth);
        for (const float up : {bottom, top})
            model.Rod(model.At(0, up, 0), model.At(0, up, far - 0.04f), 0.018f, iron);
    } else if (thing.variant % 3 == 2 && thing.thing != Thing::LampA) {
        constexpr float up = 2.62f, far = -0.36f;
        const Vec3 basket = model.At(0, up, far);
        model.Rod(model.At(0, up + 0.02f, 0), model.At(0, up + 0.02f, far), 0.018f, iron);
        model.brush.Post(basket - Vec3(0, 0.08f, 0), 0.20f, 0.10f, 6, {0.46f, 0.33f, 0.24f}, 0.21f, false);
        DrawClump(
            model.brush.mesh, basket + Vec3(0, 0.14f, 0), {0.24f, 0.13f, 0.24f}, {0.34f, 0.55f, 0.27f}, thing.variant);
        for (int i = 0; i < 6; i++) {
            const Vec2 out = FromYaw(60.0f * static_cast<float>(i)) * (i % 2 ? 0.20f : 0.11f);
            model.brush.Post(basket + OnGround(out, i % 2 ? 0.14f : 0.21f), 0.09f, 0.075f, 3,
                i % 2 ? quarter.stripe : quarter.cloth, 0.01f);
        }
    }
}

void DrawLamp(Model &model, const PlacedThing &thing) {
    DressLamp(model, thing);
    switch (thing.thing) {
    case Thing::LampA: // an arm over the street
        model.brush.Post(model.foot, 6.6f, 0.09f, 5, steel);
        model.Box(0, 6.45f, 0.8f, 0.10f, 0.08f, 1.7f, steel, true);
        model.Box(0, 6.38f, 1.5f, 0.30f, 0.10f, 0.62f, {0.85f, 0.86f, 0.88f});
        // The glowing face lies 0.01 below the lamp head, which starts at 6.38; in one plane the
        // two would flicker. The traffic light and the canopy keep the same gap.
        model.brush.Under(
            Footprint{model.At(0, 1.5f), model.right, {0.13f, 0.28f}}.Corners(), model.foot.y + 6.37f, lamp);
        break;
    case Thing::LampB: { // a lantern in front of the houses
        model.brush.Post(model.foot, 3.4f, 0.07f, 5, iron);
        model.Box(0, 3.36f, 0, 0.28f, 0.04f, 0.28f, iron, true);
        model.Box(0, 3.4f, 0, 0.34f, 0.42f, 0.34f, lamp, true);
        // Eaves for a small pyramid. They stand 0.07 out from the lantern, whose half width is
        // 0.17, and begin at its top, 3.4 + 0.42 = 3.82. The face drawn below them closes the part
        // that stands out.
        const Outline eaves = Footprint{FromAbove(model.foot), model.right, {0.24f, 0.24f}}.Corners();
        const float low = model.foot.y + 3.82f;
        for (std::size_t i = 0; i < 4; i++)
            model.brush.Triangle(
                OnGround(eaves[i], low), model.At(0, 4.08f, 0), OnGround(eaves[(i + 1) % 4], low), iron);
        model.brush.Under(eaves, low, Shade(iron, 0.7f));
        break;
    }
    default: // two globes
        model.brush.Post(model.foot, 4.4f, 0.08f, 5, iron);
        model.Box(0, 4.2f, 0, 1.3f, 0.07f, 0.07f, iron, true);
        for (float side : {-0.62f, 0.62f})
            Ball(model.brush.mesh, model.At(side, 4.48f, 0), Vec3(0.25f), 3, 4, lamp);
        break;
    }
}

void DrawContainers(Model &model, const PlacedThing &thing) {
    const Color paints[]{{0.75f, 0.30f, 0.24f}, {0.24f, 0.46f, 0.66f}, {0.30f, 0.56f, 0.42f}, {0.88f, 0.62f, 0.22f},
        {0.70f, 0.70f, 0.70f}};
    Dice dice(static_cast<std::uint64_t>(thing.variant));
    // The number of containers is thrown once, before the loop; paint and shift follow for each
    // one. Another order of throws would change the stacks.
    for (int i = 0, high = dice.Between(1, 3); i < high; i++) {
        Color paint = dice.Pick(paints);
        Footprint box{FromAbove(model.foot) + model.right * dice.Real(-0.15f, 0.15f), model.right, {1.22f, 3.05f}};
        Outline corners = box.Corners();
        float low = model.foot.y + 2.6f * static_cast<float>(i);
        for (std::size_t s = 0; s < 4; s++)
            model.brush.Wall(corners[s], corners[(s + 1) % 4], low, low + 2.6f, paint, Row::Planks);
        model.brush.Flat(corners, low + 2.6f, Shade(paint, 0.95f));
        // Each container is shifted on its own by up to 0.15 either way, so an upper one can stand
        // out over the one below and show its underside. The lowest stands at the foot and needs
        // none.
        if (i > 0) model.brush.Under(corners, low, Shade(paint, 0.5f));
    }
}

}

void DrawThingShade(const PlacedThing &thing, Mesh &mesh) {
    Model model(thing, mesh);
    const auto roof = [&](float up, float radius) {
        Outline rim;
        for (int i = 0; i < 8; i++)
            rim.push_back(FromAbove(thing.position) + FromYaw(-45.0f * static_cast<float>(i)) * radius);
        model.brush.Flat(rim, thing.position.y + up, {});
    };
    // x and z are half widths, so the factor 1.8 at the end makes nine tenths of the whole width.
    // The cases below replace the size where the solid body is not what should throw the shade; a
    // height of 0 that stays 0 means no box.
    Vec3 size = SolidSize(thing);
    switch (thing.thing) {
    case Thing::LampA:
        // These heights are cut to four fifths at the end: 7.8 becomes 6.24, below LampA's post of
        // 6.6, and the traffic light's 6.6 becomes 5.28, below its 5.5.
        size.y = 7.8f;
        break;
    case Thing::LampB:
    case Thing::LampC:
        size.y = 5;
        break;
    case Thing::TrafficLight:
        size.y = 6.6f;
        break;
    case Thing::Parasol:
        // Returns at once, so only the disc throws shade. A café table with a parasol gets both
        // its disc and the box.
        return roof(2, 1.5f);
    case Thing::Bush:
        size = Vec3(0.7f, 0.9f, 0.55f) * thing.size;
        break;
    case Thing::BusStop:
        // Fills 2.3 to 2.4 and so ends where the drawn roof begins.
        model.Box(0, 2.3f, -0.05f, 3.2f, 0.1f, 1.2f, {});
        break;
    case Thing::Stall:
        model.Box(0, 2.2f, -0.1f, 3.0f, 0.1f, 1.8f, {});
        break;
    case Thing::CafeTable:
        if (HasParasol(thing)) roof(2.2f, 1.28f);
        break;
    default:
        break;
    }
    // Smaller than the thing itself, which would lie in its own shade
    if (size.y > 0) model.Box(0, 0, 0, size.x * 1.8f, size.y * 0.8f, size.z * 1.8f, {});
}

// Records up to two boxes for the corners from first to the end of the mesh: one around what lies
// 0.4 to 2.9 m above ground, one for 2.9 to 8 m. Both entries name the same corners. The range
// ends at the present size of the mesh, so call this before anything else is drawn. What lies
// lower or higher does not widen a box.
void LetFade(Mesh &mesh, std::size_t first, float ground) {
    constexpr float heights[]{0.4f, 2.9f, 8}; // metres: crowns and the arms of lamps are wider than what carries them
    const std::vector<std::uint32_t> &corners = mesh.parts[0];
    for (int part = 0; part < 2; part++) {
        const float low = ground + heights[part], high = ground + heights[part + 1];
        // Starts inside out, so that the first point sets both ends. If no edge touches the band
        // it stays so, and the test after the loop leaves out the entry.
        engine::Box body{Vec3(1e9f), Vec3(-1e9f)};
        // Walks back from the end and stops at the first index below first, which spares the rest
        // of the mesh. This relies on the thing's triangles standing together at the end of
        // parts[0].
        for (std::size_t end = corners.size(); end > 0 && corners[end - 1] >= first; end--) {
            // Pairs each corner with the next of its triangle, which yields all three edges. For
            // places 3, 4 and 5 in the list, end = 4 pairs 3 with 4, end = 5 pairs 4 with 5, and
            // end = 6 turns back from 5 to 3.
            const Vec3 a = mesh.positions[corners[end - 1]],
                       b = mesh.positions[corners[end % 3 == 0 ? end - 3 : end]]; // the triangle's next
            if (std::max(a.y, b.y) < low || std::min(a.y, b.y) > high) continue;
            for (const float height : {low, high}) {
                // Cuts the edge to the band. From 0 to 6 m above ground, the first band gives
                // shares of 0.4 / 6 and 2.9 / 6, so only the piece between them widens the box;
                // clamping keeps an end that already lies inside. A level edge has no rise to
                // divide by: low then yields a, and high yields b.
                const float rise = b.y - a.y, share = std::abs(rise) < 0.001f
                                                          ? float(height == high)
                                                          : std::clamp((height - a.y) / rise, 0.0f, 1.0f);
                const Vec3 on = a + (b - a) * share;
                body = {glm::min(body.low, on), glm::max(body.high, on)};
            }
        }
        if (body.low.x <= body.high.x)
            mesh.things.push_back({static_cast<int>(first), static_cast<int>(mesh.positions.size()), body});
    }
}

void DrawThing(const PlacedThing &thing, Mesh &mesh, bool near) {
    std::size_t first = mesh.positions.size();
    Model model(thing, mesh);
    Brush &brush = model.brush;
    const Vec2 front = model.front;
    switch (thing.thing) {
    case Thing::Tree:
    case Thing::Pine:
    case Thing::Palm:
        DrawTree(model, thing, near);
        break;
    case Thing::LampA:
    case Thing::LampB:
    case Thing::LampC:
        DrawLamp(model, thing);
        break;
    case Thing::TrafficLight:
        brush.Post(model.foot, 5.5f, 0.07f, 5, steel);
        model.Box(-0.6f, 5.38f, 0, 1.2f, 0.07f, 0.07f, steel, true); // a lamp for the crossing
        model.Box(-1.2f, 5.34f, 0, 0.62f, 0.10f, 0.28f, {0.85f, 0.86f, 0.88f});
        brush.Under(Footprint{model.At(-1.2f, 0), model.right, {0.27f, 0.11f}}.Corners(), model.foot.y + 5.33f, lamp);
        model.Box(0, 2.6f, 0.12f, 0.36f, 1.05f, 0.22f, {0.13f, 0.14f, 0.15f}, true);
        for (int i = 0; i < 3; i++) { // dark; what shines is put before them
            constexpr Color lenses[]{{0.10f, 0.19f, 0.13f}, {0.22f, 0.18f, 0.08f}, {0.22f, 0.09f, 0.08f}};
            // Green at the bottom, then amber, then red. The housing's front is at 0.12 + 0.11 =
            // 0.23 and a lens reaches 0.245, so it stands out by 0.015.
            model.Box(0, 2.68f + 0.32f * static_cast<float>(i), 0.235f, 0.2f, 0.24f, 0.02f, lenses[i]);
        }
        break;
    case Thing::Bench:
        for (float side : {-0.7f, 0.7f}) {
            model.Box(side, 0, 0, 0.08f, 0.42f, 0.45f, iron);
            model.Box(side, 0.42f, -0.28f, 0.07f, 0.54f, 0.05f, iron);
        }
        for (float slat : {-0.12f, 0.14f})
            model.Box(0, 0.42f, slat, 1.8f, 0.055f, 0.22f, plank, true);
        for (float slat : {0.58f, 0.78f})
            model.Box(0, slat, -0.24f, 1.8f, 0.15f, 0.045f, Shade(plank, 1.04f), true);
        break;
    case Thing::MailBox:
        model.Box(0, 0, 0, 0.12f, 0.7f, 0.12f, iron);
        model.Box(0, 0.7f, 0, 0.46f, 0.58f, 0.38f, {0.92f, 0.72f, 0.16f}, true);
        if (near) { // what runs through it shows on both sides
            // Each piece here is slightly larger than the body of 0.46 by 0.38 in the direction
            // where it should show; at equal size it would lie in the same plane.
            model.Box(0, 0.7f, 0, 0.48f, 0.07f, 0.40f, iron, true);
            model.Box(0, 0.84f, 0, 0.26f, 0.17f, 0.39f, {0.95f, 0.94f, 0.90f});
            model.Box(0, 1.11f, 0, 0.32f, 0.045f, 0.39f, {0.14f, 0.13f, 0.13f});
        }
        model.Box(0, 1.28f, 0, 0.50f, 0.05f, 0.42f, {0.80f, 0.58f, 0.10f}, true);
        break;
    case Thing::PhoneBox:
        model.Box(0, 0, 0, 0.95f, 0.12f, 0.95f, {0.72f, 0.16f, 0.16f});
        for (float x : {-0.42f, 0.42f})
            for (float z : {-0.42f, 0.42f})
                model.Box(x, 0.12f, z, 0.10f, 2.1f, 0.10f, {0.72f, 0.16f, 0.16f});
        for (const Vec2 side : {Vec2(0, -1), Vec2(1, 0), Vec2(-1, 0)}) { // lit from within, open in front
            const Vec2 out = model.right * side.x + front * side.y, along = LeftOf(out);
            // Each pane is drawn twice, 0.44 and 0.42 from the middle. face also turns half round,
            // which reverses the order of the corners, so one copy shows from outside and the
            // other from inside.
            for (const float face : {1.0f, -1.0f}) {
                const Vec2 middle = FromAbove(model.foot) + out * (0.43f + 0.01f * face), half = along * (0.38f * face);
                brush.Quad(OnGround(middle - half, model.foot.y + 0.12f), OnGround(middle - half, model.foot.y + 2.2f),
                    OnGround(middle + half, model.foot.y + 2.2f), OnGround(middle + half, model.foot.y + 0.12f),
                    {1, 1, 1}, Row::Lamp, LitPane.low, LitPane.high);
            }
            for (const float up : {0.75f, 1.4f})
                brush.Box({FromAbove(model.foot) + out * 0.43f, along, {0.38f, 0.03f}}, model.foot.y + up,
                    model.foot.y + up + 0.05f, {0.72f, 0.16f, 0.16f}, false);
        }
        model.Box(0, 1.05f, -0.26f, 0.34f, 0.5f, 0.16f, {0.15f, 0.16f, 0.18f});
        model.Box(0, 2.2f, 0, 1.0f, 0.28f, 1.0f, {0.80f, 0.18f, 0.18f}, true);
        // Sits 0.01 before the roof's front. The text runs along -right, because whoever reads it
        // faces the box and has its right on their left.
        brush.Sign(model.At(0, 2.34f, 0.51f), -model.right, 0.13f, PhoneSign, {1, 0.97f, 0.92f});
        break;
    case Thing::BlueBin:
    case Thing::RedBin: {
        Color paint = thing.thing == Thing::BlueBin ? Color{0.20f, 0.42f, 0.72f} : Color{0.78f, 0.24f, 0.20f};
        brush.Post(model.foot, 0.82f, 0.25f, 8, paint, 0.30f);
        brush.Post(model.foot + Vec3(0, 0.82f, 0), 0.14f, 0.32f, 8, Shade(paint, 0.6f), 0.18f);
        break;
    }
    case Thing::Hydrant:
        brush.Post(model.foot, 0.62f, 0.14f, 6, {0.85f, 0.22f, 0.16f}, 0.13f);
        brush.Post(model.foot + Vec3(0, 0.62f, 0), 0.16f, 0.17f, 6, {0.90f, 0.80f, 0.30f}, 0.05f);
        model.Box(0, 0.36f, 0, 0.46f, 0.13f, 0.13f, {0.90f, 0.80f, 0.30f}, true);
        break;
    case Thing::StreetName: {
        brush.Post(model.foot, 2.9f, 0.04f, 4, steel);
        int sign = StreetSigns + thing.variant;
        // Worked from left to right in floating point, 0.17 * 20 / 14 is about 0.243. Brackets
        // around 20 / 14 would make it a whole-number division with the result 1.
        float wide = 0.17f * 20 / 14 * SignAt(sign).ratio;
        Vec2 right = -LeftOf(front);
        // Two plates back to back, 0.05 to either side of the post's middle. Both move by half
        // their width, so the name stands out to one side of the post, and the reading direction
        // turns with face.
        for (float face : {1.0f, -1.0f})
            brush.Sign(model.foot + Vec3(0, 2.72f, 0) + OnGround(front * (face * 0.05f) + right * (wide / 2), 0),
                right * -face, 0.17f, sign, {1, 1, 1});
        break;
    }
    case Thing::Sign: {
        for (float side : {-1.1f, 1.1f})
            model.Box(side, 0, 0, 0.18f, 5.6f, 0.18f, steel);
        // A variant other than 0 gives the green board with ChargeSign, 0 the red one of the gas
        // station. Canopy chooses its paint by the same test, so a board and a roof that belong
        // together need variants that agree in this.
        Color paint = thing.variant ? Color{0.24f, 0.62f, 0.40f} : Color{0.86f, 0.26f, 0.18f};
        model.Box(0, 3.2f, 0, 2.7f, 2.3f, 0.3f, paint, true);
        Vec2 right = -LeftOf(front);
        for (float face : {1.0f, -1.0f})
            brush.Sign(model.At(0, 4.35f, face * 0.17f), right * -face, 0.36f,
                thing.variant ? ChargeSign : BusinessSigns + int(business::GasStation), {1, 1, 1});
        break;
    }
    case Thing::Bush:
        for (const float side : {-0.32f, 0.36f})
            DrawClump(mesh, model.At(side * thing.size, (side < 0 ? 0.42f : 0.34f) * thing.size, 0),
                Vec3(0.66f, side < 0 ? 0.62f : 0.48f, 0.62f) * thing.size, LeavesOf(thing.variant), thing.variant);
        break;
    case Thing::Hedge:
        DrawHedge(brush, {FromAbove(model.foot), model.right, {thing.size / 2, 0.33f}}, model.foot.y, 0.98f,
            LeavesOf(thing.variant));
        break;
    case Thing::Fence:
        for (float up : {0.35f, 0.75f})
            model.Box(0, up, 0, thing.size, 0.12f, 0.05f, {0.94f, 0.93f, 0.90f});
        for (float side : {-0.5f, 0.5f})
            model.Box(thing.size * side, 0, 0, 0.10f, 1.0f, 0.10f, {0.94f, 0.93f, 0.90f});
        break;
    case Thing::Planter:
        model.Box(0, 0, 0, 1.6f, 0.55f, 1.6f, concrete);
        for (int i = 0; i < 4; i++) { // three bushes and a taller one
            // The first three stand 120 degrees apart and turn with the planter's yaw. For i = 3
            // the distance is 0, which puts the tall one in the middle.
            const Vec2 out = FromYaw(thing.yaw + 120.0f * static_cast<float>(i)) * (i < 3 ? 0.36f : 0.0f);
            DrawClump(mesh, model.foot + OnGround(out, i < 3 ? 0.70f : 0.95f), Vec3(0.42f, i < 3 ? 0.36f : 0.5f, 0.42f),
                LeavesOf(thing.variant + i % 2), thing.variant + i);
        }
        break;
    case Thing::Fountain:
        // Built upwards: basin to 0.55, water to 0.57, column to 2.1, a bowl that widens from 0.5
        // to 1.3 up to 2.35, and the jet to 3.25. The water is 0.4 narrower than the basin all
        // round, which leaves a rim.
        brush.Post(model.foot, 0.55f, 3.6f, 12, concrete, 3.6f);
        brush.Post(model.foot + Vec3(0, 0.56f, 0), 0.01f, 3.2f, 12, {0.42f, 0.68f, 0.80f}, 3.2f);
        brush.Post(model.foot + Vec3(0, 0.5f, 0), 1.6f, 0.35f, 8, concrete, 0.25f);
        brush.Post(model.foot + Vec3(0, 2.1f, 0), 0.25f, 0.5f, 10, concrete, 1.3f);
        brush.Post(model.foot + Vec3(0, 2.35f, 0), 0.9f, 0.22f, 6, {0.75f, 0.90f, 0.97f}, 0.03f);
        break;
    case Thing::Pump:
        model.Box(0, 0, 0, 1.2f, 0.16f, 2.4f, concrete);
        model.Box(0, 0.16f, 0, 0.62f, 1.65f, 0.85f, {0.93f, 0.93f, 0.92f});
        model.Box(0, 1.25f, 0, 0.66f, 0.42f, 0.6f, {0.16f, 0.18f, 0.21f}, true);
        model.Box(0, 1.81f, 0, 0.70f, 0.22f, 0.93f, {0.88f, 0.28f, 0.18f}, true);
        break;
    case Thing::Charger:
        model.Box(0, 0, 0, 0.9f, 0.14f, 1.6f, concrete);
        model.Box(0, 0.14f, 0, 0.5f, 1.9f, 0.45f, {0.95f, 0.96f, 0.96f});
        model.Box(0, 1.2f, 0, 0.54f, 0.12f, 0.49f, {0.3f, 1.1f, 0.6f});
        break;
    case Thing::Canopy: {
        Color paint = thing.variant ? Color{0.24f, 0.62f, 0.40f} : Color{0.88f, 0.28f, 0.18f};
        for (float x : {-4.4f, 4.4f}) {
            const std::size_t post = mesh.positions.size();
            model.Box(x, 0, 0, 0.35f, 4.7f, 0.35f, {0.85f, 0.86f, 0.87f});
            // Each post gets entries of its own before the roof is added. A single call after the
            // roof would stretch the box over the whole canopy.
            LetFade(mesh, post, model.foot.y);
        }
        model.Box(0, 4.7f, 0, 13, 0.7f, 8, paint, true);
        model.Box(0, 5.4f, 0, 12.6f, 0.06f, 7.6f, {0.88f, 0.88f, 0.88f});
        for (float x : {-3.5f, 0.0f, 3.5f})
            brush.Under(Footprint{model.At(x, 0), model.right, {0.8f, 2.4f}}.Corners(), model.foot.y + 4.69f, lamp);
        break;
    }
    case Thing::Container:
        DrawContainers(model, thing);
        break;
    case Thing::Crane:
        for (float x : {-5.0f, 5.0f})
            for (float z : {-4.0f, 4.0f})
                model.Box(x, 0, z, 0.9f, 18, 0.9f, {0.90f, 0.62f, 0.18f});
        model.Box(0, 18, 0, 11, 1.4f, 9, {0.90f, 0.62f, 0.18f}, true);
        // With a length of 38 around 6, the boom reaches 25 forwards and 13 back.
        model.Box(0, 19.4f, 6, 1.6f, 1.4f, 38, {0.94f, 0.68f, 0.22f}, true);
        model.Box(0, 15.6f, 14, 2.2f, 2.4f, 2.2f, {0.85f, 0.86f, 0.88f}, true);
        model.Box(0, 20.8f, -1, 1.2f, 6, 1.2f, {0.90f, 0.62f, 0.18f});
        break;
    case Thing::Tank:
        brush.Post(model.foot, 7.5f, 4.2f, 12, {0.86f, 0.87f, 0.87f}, 4.2f);
        brush.Post(model.foot + Vec3(0, 7.5f, 0), 0.9f, 4.2f, 12, {0.78f, 0.79f, 0.80f}, 0.3f);
        break;
    case Thing::Parasol: {
        const Color cloths[]{
            {0.92f, 0.36f, 0.28f}, {0.98f, 0.80f, 0.30f}, {0.26f, 0.62f, 0.78f}, {0.96f, 0.95f, 0.92f}};
        brush.Post(model.foot, 2.2f, 0.04f, 4, {0.95f, 0.94f, 0.90f});
        Color cloth = cloths[static_cast<std::size_t>(thing.variant % 4)];
        brush.Post(model.foot + Vec3(0, 1.9f, 0), 0.55f, 1.5f, 8, cloth, 0.02f);
        model.Box(1.1f, 0.12f, 0.5f, 0.7f, 0.12f, 1.9f, Shade(cloth, 1.05f), true);
        break;
    }
    case Thing::Boat:
        // The hull reaches 0.5 below the boat's own height and ends 3.5 in front. From there three
        // triangles form the bow: a deck up to the tip at 5.6, and two sides that share the edge
        // from the tip down to -0.4.
        model.Box(0, -0.5f, 0, 2.4f, 1.1f, 7, {0.95f, 0.95f, 0.94f});
        model.Box(0, 0.6f, -0.8f, 1.8f, 1.1f, 2.6f, {0.30f, 0.48f, 0.66f});
        brush.Triangle(
            model.At(-1.2f, 0.6f, 3.5f), model.At(0, 0.7f, 5.6f), model.At(1.2f, 0.6f, 3.5f), {0.72f, 0.52f, 0.36f});
        brush.Triangle(
            model.At(-1.2f, 0.6f, 3.5f), model.At(0, -0.4f, 4.2f), model.At(0, 0.7f, 5.6f), {0.9f, 0.9f, 0.9f});
        brush.Triangle(
            model.At(0, 0.7f, 5.6f), model.At(0, -0.4f, 4.2f), model.At(1.2f, 0.6f, 3.5f), {0.9f, 0.9f, 0.9f});
        break;
    case Thing::Rock:
        DrawClump(mesh, model.foot + Vec3(0, 0.25f, 0), Vec3(1.1f, 0.9f, 1.1f) * thing.size, {0.58f, 0.56f, 0.53f},
            thing.variant);
        break;
    case Thing::BusStop:
        for (float side : {-1.5f, 1.5f})
            model.Box(side, 0, -0.5f, 0.08f, 2.4f, 0.08f, steel);
        model.Box(0, 0.3f, -0.55f, 3.0f, 1.9f, 0.04f, {0.60f, 0.74f, 0.82f});
        model.Box(0, 2.4f, -0.05f, 3.3f, 0.10f, 1.3f, {0.28f, 0.46f, 0.62f}, true);
        brush.Sign(model.At(-1.1f, 2.58f, 0.55f), -model.right, 0.18f, BusSign, {1, 0.97f, 0.92f});
        // The back wall's front is at -0.55 + 0.02 = -0.53, so the advert hangs 0.02 before it.
        // The remainder by Adverts lets larger variants begin again at the first.
        brush.Mural(model.At(0.85f, 1.4f, -0.51f), -model.right, 1.25f, thing.variant % Adverts, {1, 1, 1});
        model.Box(0, 0.42f, -0.3f, 2.2f, 0.06f, 0.36f, plank, true);
        break;
    case Thing::Kiosk:
        model.Box(0, 0, 0, 3.6f, 2.7f, 2.6f, {0.34f, 0.58f, 0.52f});
        model.Box(0, 2.7f, 0.2f, 4.2f, 0.18f, 3.4f, {0.94f, 0.92f, 0.86f}, true);
        model.Box(0, 1.0f, 1.32f, 2.8f, 1.1f, 0.06f, {0.24f, 0.30f, 0.34f});
        model.Box(0, 0.92f, 1.45f, 3.0f, 0.08f, 0.4f, plank, true);
        break;
    case Thing::Wall:
        // Starts 0.3 below the foot, so that no gap shows where the ground dips a little, and ends
        // at 2.1, where the wider top course begins.
        model.Box(0, -0.3f, 0, thing.size, 2.4f, 0.35f, {0.80f, 0.76f, 0.70f});
        model.Box(0, 2.1f, 0, thing.size, 0.1f, 0.5f, {0.92f, 0.90f, 0.86f}, true);
        break;
    default:
        DrawStreetLife(model, thing);
        break;
    }
    LightLamps(mesh, first);
    // Things far away get no entries here; only the canopy's posts make theirs at any distance.
    if (near && Fades(thing.thing)) LetFade(mesh, first, model.foot.y);
}

}
