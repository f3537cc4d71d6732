/*
 * Turns the measurements in look into the meshes of a car, van or truck. A handful of functions of
 * z give the outline: half width, top, shoulder and wheel arches. At joins them into a
 * cross-section of the right half, Stations chooses where to cut, and AddShell and AddEnds span
 * panels between the cuts, with Bent rounding nose and tail as the last step. Side and Face ask
 * the same outline for a place and direction on the skin, which is how fittings, lettering and
 * lamps stay on the body when measurements change. z falls from front to rear, and lists of places
 * along the car are expected in that order.
 */
#include "content/vehicles/car_body.h"

#include "content/vehicles/panels.h"

#include <glm/gtc/matrix_transform.hpp>

namespace content {

namespace {

constexpr Color Rubber{0.07f, 0.07f, 0.075f}, Plastic{0.13f, 0.13f, 0.14f}, Dark{0.05f, 0.05f, 0.055f},
    Chrome{0.78f, 0.80f, 0.83f}, Lamp{0.95f, 0.96f, 0.98f}, LampGlass{0.42f, 0.45f, 0.50f}, RedLens{1.0f, 0.09f, 0.07f},
    Amber{0.95f, 0.45f, 0.05f}, Lining{0.55f, 0.54f, 0.52f}, Window{0.10f, 0.12f, 0.15f};

// Two round ones on either side: share of the nose's half width, and radius as a share of the lamp's height
constexpr float HeadLampPlaces[] = {0.70f, 0.86f}, HeadLampSize = 0.40f;

// How far the side stands in at a share of the height between sill and window
float SideProfile(float share) {
    // Pairs of height share and inset in metres; the side is widest at 0.55. A share of 0.355 lies
    // half-way between 0.16 and 0.55 and gives half of 0.022, so 0.011. Beyond 1 the last inset
    // holds.
    constexpr Vec2 Profile[] = {{0, 0.065f}, {0.16f, 0.022f}, {0.55f, 0}, {0.84f, 0.014f}, {1, 0.05f}};
    for (int i = 1; i < 5; ++i) {
        if (share <= Profile[i].x)
            return Lerp(Profile[i - 1].y, Profile[i].y, InverseLerp(Profile[i - 1].x, Profile[i].x, share));
    }
    return Profile[4].y;
}

}

// The outline

float CarBody::HalfWidthAt(float z) const {
    // Both tapers work over the last 0.9 m and grow with the square: 0.45 m behind the front, a
    // quarter of the nose taper has come off the width. The corner term takes another 5 percent
    // over the last 14 cm, which rounds the car's corners seen from above. At the very front the
    // factor is 1 - noseTaper - 0.05.
    const float nose = InverseLerp(look.front - 0.9f, look.front, z),
                tail = InverseLerp(look.rear + 0.9f, look.rear, z);
    const float corner =
        std::max(InverseLerp(look.front - 0.14f, look.front, z), InverseLerp(look.rear + 0.14f, look.rear, z));
    return look.width / 2 * (1 - look.noseTaper * nose * nose - look.tailTaper * tail * tail - 0.05f * corner * corner);
}

// The kind is passed in rather than derived from z, because at the foot of either screen two kinds
// share one z: the bonnet ends and the cabin starts there. A box is flat. The bonnet bulges by up
// to 4.5 cm half-way along, and the deck is a straight line.
float CarBody::TopAt(float z, Kind kind) const {
    if (kind == Kind::Box) return look.boxHeight;
    if (kind == Kind::Low) {
        if (z >= look.screenFoot) {
            const float t = InverseLerp(look.front, look.screenFoot, z);
            return Lerp(look.noseHeight, look.screenFootHeight, t) + 0.045f * std::sin(t * Pi);
        }
        return Lerp(look.deckHeight, look.tailHeight, InverseLerp(look.rearScreenFoot, look.rear, z));
    }
    if (z > look.screenHead)
        return Lerp(look.screenFootHeight, look.roofHeight, InverseLerp(look.screenFoot, look.screenHead, z));
    // The drop grows with the square, the arch is highest in the middle: half-way along the roof a
    // quarter of the drop is off and the full 2.5 cm is on. At the roof's end the arch is zero
    // again, so the rear screen starts exactly at roofHeight - roofDrop.
    const float along = InverseLerp(look.screenHead, look.roofEnd, z);
    if (z >= look.roofEnd) return look.roofHeight - look.roofDrop * along * along + 0.025f * std::sin(along * Pi);
    return Lerp(look.roofHeight - look.roofDrop, look.deckHeight, InverseLerp(look.roofEnd, look.rearScreenFoot, z));
}

// The shoulder is the edge between side and top. Along the cabin it runs straight from screen foot
// to deck, as the line under the windows; before and behind, it follows bonnet and deck. A box
// uses the deck's shoulder too, so its wall above is the rise from there to boxHeight.
float CarBody::ShoulderAt(float z) const {
    if (z >= look.screenFoot || z <= look.rearScreenFoot) {
        const float edge = TopAt(z, Kind::Low) - look.shoulder;
        // Wings rise over the wheels of a low car
        const float wing = 2 * look.wheelRadius + look.archGap + 0.07f;
        // The wing lies 7 cm above the top of the arch opening. It applies fully within 0.275 m of
        // an axle (1.5 - 0.5 = 1) and is gone at 0.825 m. The max with zero lets it raise an edge
        // but never lower one that is already higher.
        const float away = std::min(std::abs(z - look.frontAxle), std::abs(z - look.rearAxle));
        return edge + std::max(wing - edge, 0.0f) * Smooth(Clamp01(1.5f - away / 0.55f));
    }
    return Lerp(look.screenFootHeight, look.deckHeight, InverseLerp(look.screenFoot, look.rearScreenFoot, z)) -
           look.shoulder;
}

// Lower end of the side at z. Over a wheel it follows a circle around the wheel's centre: with a
// wheel radius of 0.32 and a gap of 0.05 the opening is 0.69 high above the axle and comes down to
// 0.32 at 0.37 from it. From there it falls to the clearance within the 3 cm lip instead of at
// once, so there is one height for each z.
float CarBody::ArchAt(float z) const {
    const float radius = look.wheelRadius + look.archGap, lip = 0.03f;
    for (const float axle : {look.frontAxle, look.rearAxle}) {
        const float away = std::abs(z - axle);
        if (away < radius) return look.wheelRadius + std::sqrt(radius * radius - away * away);
        if (away < radius + lip) return Lerp(look.wheelRadius, look.clearance, (away - radius) / lip);
    }
    return look.clearance;
}

// Shifts a point along z only, so heights and widths from the outline stay true. The shift depends
// on where the point is, so apply it once, as the last step: a point bent twice goes too far. The
// share of the half width enters squared, which makes left and right alike.
Vec3 CarBody::Bent(Vec3 point) const {
    const float bumper = look.clearance + 0.28f, out = point.x / HalfWidthAt(point.z),
                arch = look.wheelRadius + look.archGap + 0.04f;
    // Only what lies beyond the wheels bends, and never so much that it folds
    const auto back = [&](float overhang, float bow, float rake) {
        // Above the bumper the rake grows towards the nose height and is capped at 1; below it the
        // skin tucks in by up to 5 cm, reached at the clearance.
        const float above = std::max(point.y - bumper, 0.0f) / std::max(look.noseHeight - bumper, 0.1f);
        const float below = std::max(bumper - point.y, 0.0f) / 0.28f;
        const float whole = bow * out * out + rake * std::min(above * std::sqrt(above), 1.0f) + 0.05f * below * below;
        // Limits bow and rake together to 60 percent of the overhang. With an overhang of 0.5 and
        // a bow and rake of 0.4 in sum, the factor is 0.3 / 0.4 = 0.75. Without it a short nose
        // would be pushed back past its own start.
        return whole * std::min(1.0f, 0.6f * overhang / std::max(bow + rake, 0.01f));
    };
    const float noseStart = look.frontAxle + arch, tailStart = look.rearAxle - arch;
    const float nose = Smooth(InverseLerp(noseStart, look.front, point.z)),
                tail = Smooth(InverseLerp(tailStart, look.rear, point.z));
    if (nose > 0) point.z -= nose * back(look.front - noseStart, look.noseBow, look.noseRake);
    if (tail > 0) point.z += tail * back(tailStart - look.rear, look.tailBow, look.tailRake);
    return point;
}

// For callers who have just a place on the car. At the foot of a screen it decides for the outer
// kind, bonnet, deck or box, never for the cabin. A pickup's bed counts as Low.
CarBody::Kind CarBody::KindAt(float z) const {
    if (z >= look.screenFoot) return Kind::Low;
    if (z > look.rearScreenFoot) return Kind::Cabin;
    return look.back == CarLook::Back::Box ? Kind::Box : Kind::Low;
}

// Nine points of the right half, from sill to middle: 0 to 4 climb the side to the shoulder, 5 to
// 8 go over the top, the last at x = 0. A number means the same place in each section, so
// neighbours can be joined number by number, and callers pick places by it: 2 to 3 is the band of
// the lamps, 4 to 5 the windows.
CarBody::Section CarBody::At(Station station, bool arches) const {
    const float z = station.z, half = HalfWidthAt(z), shoulder = ShoulderAt(z), top = TopAt(z, station.kind);
    const float lowest = arches ? ArchAt(z) : look.clearance, height = shoulder - look.clearance;

    Section section;
    const float rows[5] = {0, 0.16f, 0.55f, 0.84f, 1};
    for (int i = 0; i < 5; ++i) {
        // Points that would lie in the wheel opening are lifted to its edge, so several may share
        // one height there. The edge itself is held 5 cm below the shoulder, which keeps the order
        // of the points on a low car with big wheels.
        const float y = std::max(look.clearance + rows[i] * height, std::min(lowest, shoulder - 0.05f));
        float x =
            half - (station.kind == Kind::Box ? (i == 0 ? 0.03f : 0.015f) : SideProfile((y - look.clearance) / height));
        // The flare is strongest at the opening's edge and fades out 16 cm from it. The shoulder,
        // point 4, is left out, so the line under the windows stays straight.
        if (arches && i < 4) {
            for (const float axle : {look.frontAxle, look.rearAxle}) {
                const float away = std::hypot(z - axle, y - look.wheelRadius) - look.wheelRadius - look.archGap;
                x += look.flare * Smooth(Clamp01(1 - away / 0.16f));
            }
        }
        section[i] = {x, y, z};
    }

    const float edge = section[4].x, rise = top - shoulder;
    if (station.kind == Kind::Low) {
        // Height follows 1 - share to the fourth: at 0.90 of the width a third of the rise is
        // reached, at 0.60 already 87 percent, at 0.30 over 99. The bonnet is thus nearly flat
        // with a round edge.
        const float shares[4] = {0.90f, 0.60f, 0.30f, 0};
        for (int i = 0; i < 4; ++i)
            section[5 + i] = {edge * shares[i], shoulder + rise * (1 - std::pow(shares[i], 4.0f)), z};
        return section;
    }
    // Above the shoulder come pane, rounded rail and roof. The rail takes 10 cm, but at most 40
    // percent of the rise: at the foot of the windscreen the rise is just look.shoulder, and a
    // fixed rail could be higher than that.
    const float rail = std::min(0.10f, rise * 0.4f), lean = station.kind == Kind::Box ? 0.01f : look.lean;
    const float pane = edge - 0.012f - lean * (rise - rail);
    const float roof = pane - std::min(0.10f, rise * 0.3f);
    section[5] = {pane, shoulder + rise - rail, z};
    section[6] = {roof, shoulder + rise - rail * 0.22f, z};
    section[7] = {roof * 0.55f, shoulder + rise, z};
    section[8] = {0, shoulder + rise + 0.008f, z};
    return section;
}

// Chooses the cuts from front to rear. The far car makes do with the corners of the outline; the
// near one adds cuts for rounder ends, the arches and the edges of the panes, so that a window
// begins exactly where a cut is.
std::vector<CarBody::Station> CarBody::Stations(bool near) const {
    std::vector<float> places{
        look.front, look.front - 0.16f, look.rear + 0.16f, look.rear, look.screenHead, look.roofEnd};
    if (near) {
        places.insert(places.end(), {look.front - 0.05f, look.front - 0.42f, look.rear + 0.05f, look.rear + 0.42f});
        places.push_back((look.screenHead + look.roofEnd) / 2);
        const float radius = look.wheelRadius + look.archGap;
        for (const float axle : {look.frontAxle, look.rearAxle}) {
            // Shares of the arch radius, closer together towards its ends, where the circle is
            // steep: the heights there are 1, 0.91, 0.64, 0.28 and 0 of the radius. Share 0 is
            // added once, as both signs give the same place.
            for (const float share : {0.0f, 0.42f, 0.77f, 0.96f, 1.0f}) {
                places.push_back(axle + share * radius);
                if (share > 0) places.push_back(axle - share * radius);
            }
            // The 3 cm match the lip in ArchAt, so the edge of the opening gets its own short
            // strip. Change them together.
            places.push_back(axle + radius + 0.03f);
            places.push_back(axle - radius - 0.03f);
        }
        for (const Vec2 pane : look.panes)
            places.insert(places.end(), {pane.x, pane.y});
    }
    // Reverse iterators sort the largest z first, the order on which the loop below and AddShell
    // rely.
    std::sort(places.rbegin(), places.rend());

    const bool box = look.back == CarLook::Back::Box;
    std::vector<Station> stations;
    const auto add = [&](float z, Kind kind) {
        // Cuts less than 8 mm apart would give slivers. Only cuts of the same kind are dropped:
        // the two at the foot of a screen share one z and are both needed.
        if (!stations.empty() && stations.back().kind == kind && stations.back().z - z < 0.008f) return;
        stations.push_back({z, kind});
    };
    bool inCabin = false, behind = false;
    for (const float z : places) {
        // The first place behind a screen's foot brings two cuts at the foot itself, one of the
        // kind before and one of the kind after. The strip between them closes the step from
        // bonnet to windscreen or from cabin to box. Both get the same value of z, which AddShell
        // tests for.
        if (!inCabin && z < look.screenFoot) {
            add(look.screenFoot, Kind::Low);
            add(look.screenFoot, Kind::Cabin);
            inCabin = true;
        }
        if (!behind && z < look.rearScreenFoot) {
            add(look.rearScreenFoot, Kind::Cabin);
            add(look.rearScreenFoot, box ? Kind::Box : Kind::Low);
            behind = true;
        }
        add(z, !inCabin ? Kind::Low : !behind ? Kind::Cabin : box ? Kind::Box : Kind::Low);
    }
    return stations;
}

// The shell

Color CarBody::PaintAt(float z, int row) const {
    // The row is the lower point of a strip, as numbered in At. Row 0 is the sill, and rows from 5
    // up are rail and roof.
    const float shade = row == 0 ? 0.72f : row == 1 ? 0.92f : 1; // less light reaches the lower edge
    const Color white = Color{0.95f, 0.95f, 0.96f} * shade, black = Color{0.045f, 0.045f, 0.055f};
    // Door edges run from front to rear, so the first is the largest z and the last the smallest.
    const bool doors = !look.doorEdges.empty() && z < look.doorEdges.front() && z > look.doorEdges.back();
    switch (look.livery) {
    case CarLook::Livery::Police:
        return (doors && row < 4) || (row >= 5 && z < look.screenHead && z > look.roofEnd) ? white : black;
    case CarLook::Livery::Ambulance:
        return row == 1 ? Color{0.80f, 0.12f, 0.08f} : white;
    case CarLook::Livery::FireTruck:
        return row == 2 ? white : Color{0.72f, 0.05f, 0.04f} * shade;
    case CarLook::Livery::Taxi:
        return Color{0.95f, 0.68f, 0.04f} * shade;
    case CarLook::Livery::Swat:
        return Color{0.11f, 0.13f, 0.18f} * shade;
    case CarLook::Livery::Plain:
        break;
    }
    return Color{shade, shade, shade};
}

// Spans a strip between each two neighbouring cuts, for the right side and its mirror image at
// once. The far car skips points but keeps their numbers, so the tests on low below hold for both.
void CarBody::AddShell(Panels &panels, bool near) const {
    const std::vector<Station> stations = Stations(near);
    const std::vector<int> points =
        near ? std::vector<int>{0, 1, 2, 3, 4, 5, 6, 7, 8} : std::vector<int>{0, 2, 4, 5, 6, 8};
    const auto inPane = [&](float z) {
        return std::any_of(look.panes.begin(), look.panes.end(), [&](Vec2 pane) { return z < pane.x && z > pane.y; });
    };
    // In front of the last pane's end, what lies between the windows is a dark pillar; behind it
    // the body is painted. Without panes the limit is the screen's foot, which no cabin strip
    // passes, so the side stays painted, as on a van.
    const float lastPane = look.panes.empty() ? look.screenFoot : look.panes.back().y;
    // Far makes room for two parts only, so its windows are dark Trim instead of Glass.
    const int glass = near ? Glass : Trim;
    const Color tint = near ? Color{} : Window;

    for (std::size_t i = 1; i < stations.size(); ++i) {
        const Station ahead = stations[i - 1], behind = stations[i];
        const Section a = At(ahead, near), b = At(behind, near);
        const float middle = (ahead.z + behind.z) / 2;
        const bool cabin = ahead.kind == Kind::Cabin && behind.kind == Kind::Cabin;
        const bool screen =
            cabin && (middle > look.screenHead || (middle < look.roofEnd && look.back != CarLook::Back::Box));
        const bool open = look.back == CarLook::Back::Bed && middle < look.rearScreenFoot;
        const bool gutter = ahead.z == behind.z; // where windscreen and bonnet meet

        for (std::size_t p = 1; p < points.size(); ++p) {
            const int low = points[p - 1], high = points[p];
            // The near pickup leaves its top open for the hold from AddBed. The far one keeps the
            // strips as a dark lid, which saves the hold.
            if (open && low >= 5 && near) continue;
            int part = Paint;
            Color color = PaintAt(middle, low);
            // The first case that holds wins, so the order matters: bed and gutter come before the
            // windows, and a pane comes before the pillar around it. The wall where a box begins
            // is a gutter by its z, but stays painted.
            if (open && low >= 5)
                part = Trim, color = Dark;
            else if (gutter && behind.kind != Kind::Box)
                part = Trim, color = Dark;
            else if (cabin && low == 4 && inPane(middle))
                part = glass, color = tint;
            else if (cabin && low == 4 && middle > lastPane)
                part = Trim, color = Dark;
            else if (screen && low >= 6)
                part = glass, color = tint;
            else if (look.plasticSills && low == 0)
                part = Trim, color = Plastic;
            else if (near && low == 2 && middle > look.front - 0.17f)
                part = Gloss, color = LampGlass;
            else if (near && low == 2 && middle < look.rear + 0.17f)
                part = Gloss, color = RedLens;
            panels.AddBothSides(Bent(b[low]), Bent(b[high]), Bent(a[high]), Bent(a[low]), part, color);
        }
        // The floor of the strip reaches from sill to sill in one quad, so it goes in with Add
        // rather than being mirrored.
        const Vec3 left{-1, 1, 1};
        panels.Add(Bent(a[0]), Bent(a[0] * left), Bent(b[0] * left), Bent(b[0]), Trim, Dark);
    }
}

// A point on the closing face of nose or tail. Columns 0 to 4 stand below the top points 4 to 8.
// Lower rows take their own width times the column's share of the shoulder width: column 0 lies on
// the edge of the side, column 4 in the middle. The top row is the edge of the shell itself, so
// face and shell meet without a gap.
Vec3 CarBody::FacePoint(bool front, const Section &end, int row, int column) const {
    const Vec3 top = end[4 + column];
    if (row >= 4) return Bent(top);
    return Bent({end[row].x * top.x / end[4].x, end[row].y, front ? look.front : look.rear});
}

// Closes the shell at both ends. Rows and columns must name the same points that AddShell uses for
// near and far, or the edges no longer match.
void CarBody::AddEnds(Panels &panels, bool near) const {
    for (const bool front : {true, false}) {
        const Kind kind = !front && look.back == CarLook::Back::Box ? Kind::Box : Kind::Low;
        const Section end = At({front ? look.front : look.rear, kind}, near);
        const std::vector<int> rows = near ? std::vector<int>{0, 1, 2, 3, 4} : std::vector<int>{0, 2, 4};
        const std::vector<int> columns = near ? std::vector<int>{0, 1, 2, 3, 4} : std::vector<int>{0, 1, 2, 4};
        for (std::size_t r = 1; r < rows.size(); ++r) {
            for (std::size_t c = 1; c < columns.size(); ++c) {
                const int low = rows[r - 1], outer = columns[c - 1];
                int part = Paint;
                // The far box has no row 3, so its strip from 2 runs to the shoulder and on to the
                // roof. It takes the paint of row 4 and no lamps; otherwise the whole wall would
                // turn red.
                const bool wall = !near && kind == Kind::Box && low == 2; // one panel up to the roof
                Color color = PaintAt(front ? look.front : look.rear, wall ? 4 : low);
                if (low == 0)
                    part = Trim, color = near ? Plastic : Dark;
                else if (low == 2 && outer < 2 && !wall)
                    part = near ? Gloss : Trim, color = front ? (near ? LampGlass : Lamp) : RedLens;
                else if (!front && low == 2 && look.darkTail)
                    part = Trim, color = Dark;
                else if (front && low == 2 && outer >= 2 && look.grille > 0)
                    part = Trim, color = Dark;
                else if (front && low == 1 && outer >= 2)
                    part = Trim, color = Dark;
                const Vec3 a = FacePoint(front, end, low, outer), b = FacePoint(front, end, rows[r], outer);
                const Vec3 c1 = FacePoint(front, end, rows[r], columns[c]), d = FacePoint(front, end, low, columns[c]);
                // Seen from outside, right and left change places between nose and tail, so the
                // order of the corners turns round with them.
                if (front)
                    panels.AddBothSides(a, b, c1, d, part, color);
                else
                    panels.AddBothSides(d, c1, b, a, part, color);
            }
        }
    }
}

// The hold of a pickup: floor, walls facing inwards, and a painted rim that joins them to the
// shell. The floor lies 3 cm above the arch openings, so the wheels don't come through it.
void CarBody::AddBed(Panels &panels) const {
    const float floor = look.wheelRadius * 2 + look.archGap + 0.03f, thickness = 0.07f;
    // The tail is bowed forward at its sides by up to tailBow; the inner wall is straight and
    // stands 6 cm ahead of that.
    const float front = look.rearScreenFoot - 0.03f, rear = look.rear + look.tailBow + 0.06f;
    const Color inside{0.16f, 0.16f, 0.17f};
    const auto rim = [&](float z) { return At({z, Kind::Low}, true)[4]; };
    const Vec3 a = rim(front) - Vec3(thickness, 0, 0), b = rim(rear) - Vec3(thickness, 0, 0);
    const Vec3 lowA{a.x, floor, a.z}, lowB{b.x, floor, b.z}, left{-1, 1, 1};
    panels.AddBothSides(lowA, a, b, lowB, Trim, inside);
    panels.Add(lowB * left, lowA * left, lowA, lowB, Trim, inside);
    panels.Add(lowA * left, a * left, a, lowA, Trim, inside);
    panels.Add(lowB, b, b * left, lowB * left, Trim, inside);
    for (const auto &[from, to] : {std::pair(front, rear)}) { // the rim
        panels.AddBothSides(b, a, rim(from), rim(to), Paint);
    }
    panels.Add(b * left, b, Bent(rim(look.rear)), Bent(rim(look.rear) * left), Paint);
    panels.Add(a * left, rim(look.rearScreenFoot) * left, rim(look.rearScreenFoot), a, Paint);
}

// Places on the skin

Pose CarBody::Side(float z, float point, bool right) const {
    // Point counts along the section and may have a fraction: 3.05 is a twentieth of the way from
    // point 3 to 4. The kind is taken once, at z, so the samples 1 cm to either side stay on the
    // same sort of section even next to a screen's foot.
    const Kind kind = KindAt(z);
    const auto place = [&](float at, float share) {
        const Section section = At({at, kind}, true);
        // The last point has no panel after it; it is read as the end of the panel before, with a
        // share of 1.
        const int low = std::min(static_cast<int>(share), Points - 2);
        return Bent(LerpUnclamped(section[low], section[low + 1], share - static_cast<float>(low)));
    };
    const int panel = std::min(static_cast<int>(point), Points - 2);
    // Outwards is the cross product of the way up the whole panel and the way along the car.
    // Taking the whole panel gives one direction per panel, as the flat faces have. It is worked
    // out for the right side and mirrored for the left.
    Vec3 outwards = Normalized(
        glm::cross(place(z, panel + 1.0f) - place(z, panel), place(z + 0.01f, point) - place(z - 0.01f, point)));
    Vec3 position = place(z, point);
    if (!right) position.x = -position.x, outwards.x = -outwards.x;
    return {position, LookRotation(outwards)};
}

// Place on nose or tail, x from the middle and y from the road, both in metres. The pose looks out
// of the car. x is not held to the width, so callers derive it from the section's half width, as
// in nose[4].x * 0.72.
Pose CarBody::Face(bool front, float x, float y) const {
    const float end = front ? look.front : look.rear;
    const auto place = [&](float across, float up) { return Bent({across, up, end}); };
    const Vec3 outwards =
        Normalized(glm::cross(place(x, y + 0.01f) - place(x, y - 0.01f), place(x + 0.01f, y) - place(x - 0.01f, y)));
    return {place(x, y), LookRotation(front ? -outwards : outwards)};
}

// What is fixed to the shell

void CarBody::AddSeam(Mesh &mesh, float z, float from, float to) const {
    // A thin dark line from one point of the section to another, in one quad per panel, so it
    // folds with the skin. It stands 2 mm off the paint to stay visible.
    constexpr float HalfWidth = 0.005f, Proud = 0.002f;
    for (const bool right : {true, false}) {
        for (float point = from; point < to; ++point) {
            const Pose low = Side(z, point, right), high = Side(z, std::min(point + 1, to), right);
            // Near a wheel, At lifts several points to the same height; the pieces between them
            // have no length and no direction, so they are left out.
            if (Distance(low.position, high.position) < 0.01f) continue;
            // The sign of along turns with the side, so that both lines face outwards.
            const Vec3 out = low.rotation * Forward * Proud, along{0, 0, right ? HalfWidth : -HalfWidth};
            mesh.AddQuad(low.position + out - along, high.position + out - along, high.position + out + along,
                low.position + out + along, Dark, Trim);
        }
    }
}

// Reverses Side: from a height to the point there. With point 2 at 0.60 and point 3 at 0.80, a
// height of 0.65 gives 2.25. This works because heights rise from point to point. Above the roof
// it answers with the last point.
float CarBody::PointAt(float z, float height) const {
    const Section section = At({z, KindAt(z)}, false);
    for (int i = 1; i < Points; ++i) {
        if (height <= section[i].y)
            return static_cast<float>(i - 1) + InverseLerp(section[i - 1].y, section[i].y, height);
    }
    return Points - 1;
}

// Lays a rectangle, given as z and y of its corners, onto the side. It is split where the skin
// folds, but runs straight along z: over a curved stretch the caller must split it, as SecondPaint
// does.
void CarBody::AddPatch(
    Mesh &mesh, Vec2 low, Vec2 high, bool right, int part, Color color, const Signs::Place &picture) const {
    constexpr float Proud = 0.004f;
    // Folded where the skin is
    std::vector<float> heights{low.y};
    const Section middle = At({(low.x + high.x) / 2, KindAt((low.x + high.x) / 2)}, false);
    for (const Vec3 &point : middle) {
        // Folds closer than 1 cm to an edge are skipped, as they would only add slivers. Points
        // come in rising order, so the list needs no sorting.
        if (point.y > low.y + 0.01f && point.y < high.y - 0.01f) heights.push_back(point.y);
    }
    heights.push_back(high.y);
    const auto corner = [&](float z, float y) {
        const Pose skin = Side(z, PointAt(z, y), right);
        return skin.position + skin.rotation * Forward * Proud;
    };
    const float begin = right ? low.x : high.x, end = right ? high.x : low.x; // read from the left, seen from outside
    for (std::size_t i = 1; i < heights.size(); ++i) {
        const float from = heights[i - 1], to = heights[i];
        // The picture is shared out by height: on a patch from 1.00 to 1.20, a fold at 1.05 gets
        // the line a quarter of the way up. Otherwise the whole picture would repeat on each
        // piece.
        const auto up = [&](float y) {
            return LerpUnclamped(picture.low.y, picture.high.y, InverseLerp(low.y, high.y, y));
        };
        mesh.AddQuad(corner(begin, from), corner(begin, to), corner(end, to), corner(end, from), color, part,
            {picture.low.x, up(from)}, {picture.high.x, up(to)});
    }
}

// z and y name the middle of the text. Its length follows from the picture's shape, width over
// height: at 0.20 high and a shape of 4 it is 0.80 long. The length must fit the flat part of the
// side.
void CarBody::AddSideWriting(Mesh &mesh, const std::string &text, Color ink, float z, float y, float height) const {
    const Signs::Place picture = Signs::Write(text, ink);
    const Vec2 half(height * picture.shape / 2, height / 2);
    for (const bool right : {true, false})
        AddPatch(mesh, Vec2(z, y) - half, Vec2(z, y) + half, right, Writing, {}, picture);
}

// One flat quad 4 mm before the place, facing where the pose looks. Unlike AddPatch it does not
// follow the skin, so it suits plates, faces and roof signs. Clear as ground leaves the letters
// alone on the paint.
void CarBody::AddSign(Mesh &mesh, const std::string &text, Color ink, Color ground, Pose place, float height) const {
    const Signs::Place picture = Signs::Write(text, ink, ground);
    const Vec3 out = place.rotation * Forward, up = place.rotation * Up * (height / 2);
    const Vec3 right = glm::cross(out, Normalized(up)) * (height * picture.shape / 2); // the reader's
    const Vec3 middle = place.position + out * 0.004f;
    mesh.AddQuad(middle - right - up, middle - right + up, middle + right + up, middle + right - up, {}, Writing,
        picture.low, picture.high);
}

// A bar across the tail in five straight pieces, each end placed on the skin, so it follows the
// bow. Depth is sampled at the bar's middle height only, which keeps its face upright.
void CarBody::AddRearBar(Mesh &mesh, const Bar &bar, Color color, int part) const {
    constexpr int Pieces = 5;
    const auto at = [&](int piece, float up, float out) {
        const float x = bar.halfWidth * (2 * static_cast<float>(piece) / Pieces - 1);
        return Face(false, x, bar.y).position + Vec3(0, up * bar.high / 2, -out);
    };
    // The inner edge lies 3 cm inside the body, so no gap shows behind the bar. Thin strips such
    // as the chrome one with 0.018 get a face only; the bumper with 0.07 also gets a top and two
    // ends.
    const float in = -0.03f, out = bar.proud;
    for (int i = 0; i < Pieces; ++i)
        mesh.AddQuad(at(i, -1, out), at(i, 1, out), at(i + 1, 1, out), at(i + 1, -1, out), color, part);
    if (out < 0.03f) return; // nobody sees how thick it is
    for (int i = 0; i < Pieces; ++i)
        mesh.AddQuad(at(i, 1, out), at(i, 1, in), at(i + 1, 1, in), at(i + 1, 1, out), color, part);
    mesh.AddQuad(at(0, -1, in), at(0, 1, in), at(0, 1, out), at(0, -1, out), color, part);
    mesh.AddQuad(at(Pieces, -1, out), at(Pieces, 1, out), at(Pieces, 1, in), at(Pieces, -1, in), color, part);
}

/// Flat, and seen from behind only.
static void AddRearPlate(Mesh &mesh, Vec3 middle, Vec2 size, Color color, int part) {
    const Vec3 up{0, size.y / 2, 0}, right{size.x / 2, 0, 0};
    mesh.AddQuad(middle - right - up, middle - right + up, middle + right + up, middle + right - up, color, part);
}

// Dresses the tail of everything but trucks, whose box ends in a flat wall.
void CarBody::AddTail(Mesh &mesh) const {
    constexpr float BumperHeight = 0.185f, BumperHigh = 0.085f, Seam = 0.005f, Proud = 0.003f;
    const Section tail = At({look.rear, KindAt(look.rear)}, true);
    const float half = tail[4].x, bumper = look.clearance + BumperHeight;
    AddRearBar(mesh, {bumper, BumperHigh, 0.07f, half * 0.97f}, Plastic, Trim);
    AddRearBar(mesh, {Lerp(tail[2].y, tail[3].y, 0.25f), 0.022f, 0.018f, half * 0.52f}, Chrome, Gloss);
    for (const float side : {-1.0f, 1.0f}) { // the boot's edges, beside the lamps
        const float x = side * half * 0.585f;
        // Corners at the heights of the section's points, so the seam bends where the panels do.
        const std::array heights{bumper, tail[2].y, tail[3].y, tail[4].y};
        for (std::size_t i = 1; i < heights.size(); ++i) {
            const auto at = [&](float across, float y) {
                const Pose skin = Face(false, x + across, y);
                return skin.position + skin.rotation * Forward * Proud;
            };
            mesh.AddQuad(at(-Seam, heights[i - 1]), at(-Seam, heights[i]), at(Seam, heights[i]),
                at(Seam, heights[i - 1]), Dark, Trim);
        }
        if (!look.exhausts) continue;
        const Vec3 pipe = Face(false, side * half * 0.62f, look.clearance + 0.09f).position - Vec3(0, 0, 0.05f);
        AddRearPlate(mesh, pipe, {0.12f, 0.055f}, Chrome, Gloss);
        // The opening lies 2 mm behind the chrome plate and is smaller, so 14 mm of chrome is left
        // at its ends.
        AddRearPlate(mesh, pipe - Vec3(0, 0, 0.002f), {0.092f, 0.032f}, Dark, Trim);
    }
}

// Adds what sits on the finished shell, by asking Side and Face for places. Nothing here changes
// the shell, so the order of the blocks hardly matters; the livery comes last.
void CarBody::AddFittings(Mesh &mesh) const {
    for (const float edge : look.doorEdges)
        AddSeam(mesh, edge, 0, 4);

    const bool truck = look.back == CarLook::Back::Box;
    for (const bool right : {true, false}) {
        const float side = right ? 1 : -1;
        // Door handles stand at the rear edge of each door
        for (std::size_t i = 1; i < look.doorEdges.size(); ++i) {
            // Two neighbouring edges enclose a door and the second is its rear one, so the handle
            // sits 13 cm ahead of that. With fewer than two edges there are no doors and no
            // handles.
            const Pose place = Side(look.doorEdges[i] + 0.13f, 3.05f, right);
            mesh.AddBox(place.position, {0.13f, 0.022f, 0.035f}, Chrome, Gloss, place.rotation);
        }
        const Vec3 foot = Side(look.screenFoot - (truck ? 0.12f : 0.22f), 4, right).position;
        const Vec3 head = foot + Vec3(side * 0.13f, truck ? 0.26f : 0.09f, 0);
        mesh.AddBox((foot + head) / 2.0f - Vec3(0, 0.03f, 0), {0.14f, 0.03f, 0.04f}, Plastic, Trim);
        if (truck)
            mesh.AddBox(head, {0.17f, 0.34f, 0.08f}, Plastic, Trim);
        else
            mesh.AddSphere(head, {0.10f, 0.065f, 0.06f}, 4, 6, {}, Paint);
        // Mirror glass on the side that looks at the driver, just behind the housing.
        AddRearPlate(mesh, head - Vec3(0, 0, truck ? 0.045f : 0.058f), truck ? Vec2(0.14f, 0.30f) : Vec2(0.15f, 0.09f),
            {0.5f, 0.55f, 0.6f}, Gloss);
        // Indicators and reversing lamps
        const Section nose = At({look.front, Kind::Low}, true), tail = At({look.rear, KindAt(look.rear)}, true);
        const Pose front = Face(true, side * nose[4].x * 0.72f, Lerp(nose[1].y, nose[2].y, 0.78f));
        mesh.AddBox(front.position, {0.15f, 0.035f, 0.02f}, Amber, Gloss, front.rotation);
        // Used as a radius, so a lamp takes up 80 percent of its band and leaves a tenth free
        // above and below.
        const float lampSize = (nose[3].y - nose[2].y) * HeadLampSize;
        for (const float share : HeadLampPlaces) {
            const Pose lamp = Face(true, side * nose[4].x * share, (nose[2].y + nose[3].y) / 2);
            mesh.AddTurned({{lampSize, 0}, {lampSize * 0.7f, 0.012f}, {0, 0.014f}}, 8, Lamp, Gloss,
                glm::translate(Mat4(1), lamp.position) * glm::mat4_cast(lamp.rotation * AngleAxis(90, Right)));
        }
        const float lampFoot = tail[2].y, lampTop = tail[3].y;
        // Reversing lamp at 28 and indicator at 72 percent of the band's height. RearLamps lays
        // its lit lens over the same place, so the numbers have to agree.
        const Pose rear = Face(false, side * tail[4].x * 0.75f, Lerp(lampFoot, lampTop, 0.28f));
        mesh.AddBox(rear.position, {0.20f, (lampTop - lampFoot) * 0.22f, 0.02f}, Lamp, Gloss, rear.rotation);
        const Pose turn = Face(false, side * tail[4].x * 0.75f, Lerp(lampFoot, lampTop, 0.72f));
        mesh.AddBox(turn.position, {0.20f, (lampTop - lampFoot) * 0.22f, 0.02f}, Amber, Gloss, turn.rotation);
        // A bright line under the windows
        if (!truck && !look.panes.empty()) {
            // One straight strip from the first pane to the last, 6 mm off the skin at the
            // shoulder. The corner order differs by side so that both face outwards.
            const Vec2 end{look.panes.front().x - 0.02f, look.panes.back().y};
            const Vec3 a = Side(end.y, 4, right).position, b = Side(end.x, 4, right).position, out{side * 0.006f, 0, 0},
                       high{0, 0.018f, 0};
            if (right)
                mesh.AddQuad(a + out, a + out + high, b + out + high, b + out, Chrome, Gloss);
            else
                mesh.AddQuad(b + out, b + out + high, a + out + high, a + out, Chrome, Gloss);
        }
    }

    const Section nose = At({look.front, Kind::Low}, true);
    for (int i = 0; i < look.grille; ++i) {
        // The half step centres the bars in the band: three of them lie at 1/6, 1/2 and 5/6. With
        // a grille of 0 there are none, and AddEnds leaves the band painted.
        const float y = Lerp(nose[2].y, nose[3].y, (static_cast<float>(i) + 0.5f) / static_cast<float>(look.grille));
        // The bar is straight and the nose is bowed, so its depth is read at 35 percent of the
        // half width, and then x is set to the middle.
        mesh.AddBox(Face(true, nose[4].x * 0.35f, y).position * Vec3(0, 1, 1), {nose[4].x * 1.16f, 0.014f, 0.03f},
            Chrome, Gloss);
    }
    const Color ink{0.05f, 0.07f, 0.20f}, plate{0.92f, 0.92f, 0.88f};
    AddSign(mesh, look.plate, ink, plate, Face(true, 0, look.clearance + 0.17f), 0.11f);
    AddSign(mesh, look.plate, ink, plate, Face(false, 0, look.clearance + (truck ? 0.20f : 0.30f)), 0.11f);

    if (!truck) AddTail(mesh);
    if (look.spoiler) {
        const Vec3 end = Bent({0, look.tailHeight, look.rear});
        mesh.AddBox(end + Vec3(0, 0.15f, 0.10f), {look.width * 0.82f, 0.025f, 0.26f}, Plastic, Trim,
            FromAngles(-6, 0, 0)); // paint would vanish before the boot
        for (const float side : {-1.0f, 1.0f})
            mesh.AddBox(end + Vec3(side * look.width * 0.30f, 0.07f, 0.12f), {0.03f, 0.16f, 0.16f}, Plastic, Trim);
    }
    if (look.roofRails) {
        for (const bool right : {true, false}) {
            const Vec3 a = Side(look.screenHead - 0.25f, 6, right).position,
                       b = Side(look.roofEnd + 0.15f, 6, right).position;
            // One box along the roof, pitched by its slope. For such small angles the slope itself
            // serves as the angle: 3 cm lower at the rear over 1.5 m is -0.02, or about -1.1
            // degrees.
            mesh.AddBox((a + b) / 2.0f + Vec3(0, 0.07f, 0), {0.035f, 0.03f, a.z - b.z}, Chrome, Gloss,
                FromAngles((b.y - a.y) / (a.z - b.z) * ToDegrees, 0, 0));
            for (const Vec3 &end : {a - Vec3(0, 0, 0.06f), b + Vec3(0, 0, 0.06f)})
                mesh.AddBox(end + Vec3(0, 0.02f, 0), {0.03f, 0.06f, 0.06f}, Plastic, Trim);
        }
    }
    // Two stripes, each 22 cm wide around x = 0.20 and -0.20, over bonnet, roof and deck.
    if (look.stripes) {
        const auto along = [&](float from, float to) {
            for (const float side : {-1.0f, 1.0f}) {
                const float x = side * 0.20f;
                const auto at = [&](float z, float across) {
                    const Section section = At({z, KindAt(z)}, false);
                    int i = 5;
                    // Widths shrink from point 5 to the middle; the loop stops at the panel in
                    // which the stripe's edge lies, and the height is read between its two ends,
                    // plus 4 mm.
                    while (i < 7 && std::abs(across) < section[i + 1].x)
                        ++i;
                    const float share = InverseLerp(section[i].x, section[i + 1].x, std::abs(across));
                    return Bent({across, Lerp(section[i].y, section[i + 1].y, share) + 0.004f, z});
                };
                mesh.AddQuad(at(to, x - 0.11f), at(from, x - 0.11f), at(from, x + 0.11f), at(to, x + 0.11f),
                    {0.93f, 0.93f, 0.93f}, Gloss);
            }
        };
        // Uses the cuts of the near shell, so the stripes fold exactly where the panels do.
        const std::vector<Station> stations = Stations(true);
        for (std::size_t i = 1; i < stations.size(); ++i) {
            const float from = stations[i - 1].z, to = stations[i].z;
            const bool glass = (from <= look.screenFoot && to >= look.screenHead) ||
                               (from <= look.roofEnd && to >= look.rearScreenFoot);
            // Doubled cuts have no length and are skipped, as are the screens. Drawing in by a
            // tenth of a millimetre keeps both ends between the two cuts, so KindAt at the foot of
            // a screen gives the kind of this stretch and not of the next.
            if (from > to && !glass) along(from - 0.0001f, to + 0.0001f);
        }
    }
    if (look.bullBar) {
        const float z = look.front + 0.07f, high = look.noseHeight - 0.08f, low = look.clearance + 0.12f;
        for (const float side : {-1.0f, 1.0f})
            mesh.AddBox({side * 0.32f, (low + high) / 2, z}, {0.05f, high - low, 0.05f}, Plastic, Trim);
        for (const float y : {high, (low + high) / 2 + 0.04f})
            mesh.AddBox({0, y, z - 0.01f}, {look.width * 0.48f, 0.05f, 0.05f}, Plastic, Trim);
    }
    AddDress(mesh);
}

// Middle of the light bar, 42 cm behind the windscreen's upper edge. AddDress builds the bar
// around it, with its foot reaching down towards the roof.
Vec3 CarBody::LightBar() const {
    const float z = look.screenHead - 0.42f;
    return {0, TopAt(z, Kind::Cabin) + 0.075f, z};
}

// Lettering, lamps and extras of each livery. Doors is the middle of the front door, or 0 when
// there are no two door edges; waist lies half-way between the clearance and the shoulder there.
void CarBody::AddDress(Mesh &mesh) const {
    const Color white{0.95f, 0.95f, 0.96f}, navy{0.04f, 0.07f, 0.22f};
    const float doors = look.doorEdges.size() > 1 ? (look.doorEdges[0] + look.doorEdges[1]) / 2 : 0;
    const float waist = (look.clearance + ShoulderAt(doors)) / 2;
    const float boxMiddle = (look.rearScreenFoot + look.rear) / 2;
    // Plain cars and taxis carry no light bar. The others have blue on the right and red on the
    // left, save the ambulance, which is blue on both.
    if (look.livery != CarLook::Livery::Plain && look.livery != CarLook::Livery::Taxi) {
        const Vec3 bar = LightBar();
        const Color blue{0.08f, 0.20f, 0.85f},
            left = look.livery == CarLook::Livery::Ambulance ? blue : Color{0.85f, 0.06f, 0.05f};
        mesh.AddBox(bar - Vec3(0, 0.045f, 0), {LightBarWidth, 0.05f, 0.26f}, Dark, Trim);
        mesh.AddBox(bar, {0.14f, 0.08f, 0.20f}, {0.8f, 0.8f, 0.82f}, Gloss);
        for (const float side : {-1.0f, 1.0f})
            mesh.AddBox(bar + Vec3(side * 0.33f, 0.01f, 0), {0.50f, 0.085f, 0.24f}, side < 0 ? left : blue, Gloss);
    }
    switch (look.livery) {
    case CarLook::Livery::Plain:
        break;
    case CarLook::Livery::Police:
        AddSideWriting(mesh, "POLICE", navy, doors, waist + 0.10f, 0.20f);
        AddSign(mesh, "POLICE", white, colors::Clear, Face(false, 0, look.tailHeight - 0.16f), 0.11f);
        break;
    case CarLook::Livery::Taxi: {
        const Signs::Place chequers = Signs::Chequers();
        for (const bool right : {true, false}) {
            // One strip of chequers per door, 1 cm short of the seams, so these stay visible.
            // Edges fall towards the rear, so edge i is the low corner.
            for (std::size_t i = 1; i < look.doorEdges.size(); ++i)
                AddPatch(mesh, {look.doorEdges[i] + 0.01f, waist + 0.10f},
                    {look.doorEdges[i - 1] - 0.01f, waist + 0.22f}, right, Writing, {}, chequers);
        }
        // The sign is 0.15 deep, so its two texts sit at 0.075 before and behind the middle. The
        // rear one is turned by 180 degrees to be read from behind.
        const Vec3 roof{0, TopAt(look.screenHead - 0.45f, Kind::Cabin) + 0.09f, look.screenHead - 0.45f};
        mesh.AddBox(roof, {0.52f, 0.16f, 0.15f}, {0.95f, 0.85f, 0.35f}, Gloss);
        AddSign(mesh, "TAXI", colors::Black, {0.98f, 0.90f, 0.45f}, {roof + Vec3(0, 0, 0.075f), NoRotation}, 0.13f);
        AddSign(
            mesh, "TAXI", colors::Black, {0.98f, 0.90f, 0.45f}, {roof - Vec3(0, 0, 0.075f), AngleAxis(180, Up)}, 0.13f);
        break;
    }
    case CarLook::Livery::Swat:
        AddSideWriting(mesh, "SWAT", white, boxMiddle + 0.1f, look.deckHeight + 0.22f, 0.42f);
        for (const bool right : {true, false}) {
            // Fixed places in metres, not derived from look: the box has to reach back beyond
            // -2.57 and up beyond 2.24 for these windows to lie on it.
            for (const float z : {-0.55f, -1.45f, -2.35f})
                AddPatch(mesh, {z - 0.22f, 2.02f}, {z + 0.22f, 2.24f}, right, Gloss, {0.30f, 0.36f, 0.42f});
        }
        AddSign(mesh, "SWAT", white, colors::Clear, Face(false, 0, 1.9f), 0.30f);
        break;
    case CarLook::Livery::Ambulance: {
        const Color red{0.80f, 0.10f, 0.07f};
        AddSideWriting(mesh, "AMBULANCE", red, boxMiddle, 2.12f, 0.34f);
        for (const bool right : {true, false}) {
            AddPatch(mesh, {look.rear + 0.2f, 1.30f}, {look.rearScreenFoot - 0.05f, 1.46f}, right, Gloss, red);
            // Two crossed patches make the sign: 0.12 by 0.32 upright and 0.32 by 0.12 across,
            // both around a height of 1.76. They have one colour, so the overlap doesn't show.
            AddPatch(mesh, {boxMiddle - 0.06f, 1.60f}, {boxMiddle + 0.06f, 1.92f}, right, Gloss, {0.08f, 0.25f, 0.65f});
            AddPatch(mesh, {boxMiddle - 0.16f, 1.70f}, {boxMiddle + 0.16f, 1.82f}, right, Gloss, {0.08f, 0.25f, 0.65f});
        }
        AddSign(mesh, "AMBULANCE", red, colors::Clear, Face(false, 0, 2.25f), 0.22f);
        for (const float side : {-1.0f, 1.0f})
            mesh.AddBox(Face(false, side * 0.42f, 1.75f).position, {0.52f, 0.44f, 0.02f}, Window, Gloss);
        mesh.AddBox(Face(false, 0, 1.45f).position, {0.015f, 1.7f, 0.02f}, Dark, Trim);
        break;
    }
    case CarLook::Livery::FireTruck: {
        const Color gold{0.95f, 0.80f, 0.25f}, steel{0.62f, 0.64f, 0.66f};
        for (const bool right : {true, false}) {
            for (const float z : {0.42f, -0.72f, -3.20f}) { // lockers with roller shutters
                // The rearmost locker starts higher than the other two.
                const float low = z < -3 ? 0.95f : 0.62f;
                AddPatch(mesh, {z - 0.50f, low}, {z + 0.50f, 2.05f}, right, Trim, steel);
                // Lines of the shutters, 0.44 apart: from 0.62 they come at 0.92, 1.36 and 1.80,
                // from 0.95 at 1.25 and 1.69.
                for (float y = low + 0.3f; y < 1.9f; y += 0.44f)
                    AddPatch(mesh, {z - 0.50f, y}, {z + 0.50f, y + 0.012f}, right, Trim, steel * 0.55f);
            }
        }
        AddSideWriting(mesh, "FIRE RESCUE", gold, boxMiddle + 0.2f, 2.36f, 0.32f);
        AddSign(mesh, "FIRE", gold, colors::Clear, Face(false, 0, 2.3f), 0.30f);
        mesh.AddBox(Face(false, 0, 1.55f).position, {1.3f, 1.1f, 0.03f}, steel, Trim);
        // A ladder on the roof
        for (const float x : {-0.95f, -0.55f})
            mesh.AddBox({x, look.boxHeight + 0.14f, -1.6f}, {0.05f, 0.07f, 4.0f}, steel, Gloss);
        const float rung = look.boxHeight + 0.15f;
        // Nine rungs from -3.4 to 0.2, within the rails that run from -3.6 to 0.4. They end 5 mm
        // inside the rails, so no gap shows.
        for (float z = -3.4f; z < 0.3f; z += 0.45f)
            mesh.AddQuad({-0.93f, rung, z}, {-0.93f, rung, z + 0.04f}, {-0.57f, rung, z + 0.04f}, {-0.57f, rung, z},
                steel, Gloss);
        break;
    }
    }
}

// What is seen through the windows: lining, shelf, dashboard and seats. It needs at least one row
// of seats, since the first and last are read without a check.
void CarBody::AddInside(Mesh &mesh) const {
    // The back wall stands 55 cm behind the last row, but no further back than the foot of the
    // rear screen.
    const float floor = look.clearance + 0.08f, back = std::max(look.rearScreenFoot, look.seatRows.back() - 0.55f);
    Panels panels;
    // A point of the cabin's skin drawn inwards, and 3 cm lower from point 5 up, so that the
    // lining stays inside the shell.
    const auto inner = [&](float z, int point, float in) {
        const Vec3 p = At({z, Kind::Cabin}, false)[point];
        return Bent({p.x - in, p.y - (point > 4 ? 0.03f : 0), z});
    };
    const float front = look.screenFoot - 0.02f, left = -1;
    // Doors, floor, roof
    const Vec3 a = inner(front, 4, 0.05f), b = inner(back, 4, 0.05f), lowA{a.x, floor, a.z}, lowB{b.x, floor, b.z};
    panels.AddBothSides(lowA, a, b, lowB, Trim, Plastic);
    panels.Add(lowB * Vec3(left, 1, 1), lowA * Vec3(left, 1, 1), lowA, lowB, Trim, Dark);
    panels.Add(lowB, b, b * Vec3(left, 1, 1), lowB * Vec3(left, 1, 1), Trim, Plastic);
    const float roofBack = std::max(look.roofEnd, look.rearScreenFoot + 0.02f);
    for (const int point : {5, 6}) {
        // The ceiling has two strips per side: rail to roof edge, and roof edge to the middle,
        // where x is set to 0 so that both halves meet.
        const Vec3 c = inner(look.screenHead, point, 0.02f), d = inner(roofBack, point, 0.02f);
        const Vec3 e = point == 6 ? c * Vec3(0, 1, 1) : inner(look.screenHead, 6, 0.02f),
                   f = point == 6 ? d * Vec3(0, 1, 1) : inner(roofBack, 6, 0.02f);
        panels.AddBothSides(c, e, f, d, Trim, Lining);
    }
    // The shelf behind the seats
    if (back > look.rearScreenFoot + 0.05f) {
        // Needed only when the wall stands more than 5 cm ahead of the rear screen's foot;
        // otherwise there is no gap to cover.
        const Vec3 rear = inner(look.rearScreenFoot + 0.01f, 4, 0.03f);
        panels.Add(rear * Vec3(left, 1, 1), b * Vec3(left, 1, 1), b, rear, Trim, Plastic);
    }
    panels.AddTo(mesh);

    // Dashboard and steering wheel
    const float dash = look.screenFoot - 0.22f, dashTop = ShoulderAt(look.screenFoot) - 0.01f;
    mesh.AddBox({0, dashTop - 0.12f, dash}, {a.x * 2, 0.24f, 0.42f}, Plastic, Trim, FromAngles(4, 0, 0));
    // The wheel stands before the left front seat, so it shares that seat's distance from the
    // middle.
    const Vec3 hub{-look.seatSide, dashTop - 0.06f, dash - 0.32f};
    const Mat4 wheel = glm::translate(Mat4(1), hub) * glm::mat4_cast(FromAngles(-65, 0, 0));
    mesh.AddTurned({{0.17f, 0}, {0.19f, 0.012f}, {0.17f, 0.024f}, {0.165f, 0.012f}, {0.17f, 0}}, 8, Dark, Trim, wheel);
    // The bar across the wheel: 25 is 90 - 65, which lays its broad face into the plane of the
    // tilted rim.
    mesh.AddBox(hub, {0.34f, 0.03f, 0.02f}, Dark, Trim, FromAngles(25, 0, 0));

    for (const float row : look.seatRows) {
        // The first row has two single seats, the others a bench that reaches from the outer edge
        // of one front seat to that of the other. Benches in a box-backed vehicle go without
        // headrests.
        const bool bench = row != look.seatRows.front();
        if (bench) AddSeat(mesh, {0, look.seatHeight, row}, look.seatSide * 2 + 0.48f, look.cloth);
        for (const float side : {-1.0f, 1.0f}) {
            const Vec3 place{side * look.seatSide, look.seatHeight, row};
            if (!bench) AddSeat(mesh, place, 0.48f, look.cloth);
            if (!bench || look.back != CarLook::Back::Box)
                mesh.AddBox(place + Vec3(0, 0.64f, -0.33f), {0.25f, 0.15f, 0.09f}, look.cloth * 0.85f, Trim);
        }
    }
}

// The full car without its wheels, which come from Wheel. Shell, ends and bed are gathered in one
// set of panels before they go into the mesh; inside and fittings are added to the mesh directly.
std::shared_ptr<Mesh> CarBody::Near() const {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(VehiclePartCount);
    Panels panels;
    AddShell(panels, true);
    AddEnds(panels, true);
    if (look.back == CarLook::Back::Bed) AddBed(panels);
    panels.AddTo(*mesh);
    AddInside(*mesh);
    AddFittings(*mesh);
    mesh->Changed();
    return mesh;
}

// Coarse car with two parts. It brings its own wheels, so those from Wheel must not be drawn with
// it.
std::shared_ptr<Mesh> CarBody::Far() const {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(2);
    Panels panels;
    AddShell(panels, false);
    AddEnds(panels, false);
    panels.AddTo(*mesh);
    // Wheels are dark discs on the sides
    for (const float axle : {look.frontAxle, look.rearAxle}) {
        for (const float side : {-1.0f, 1.0f}) {
            // The discs stand 1.5 cm outside the car's widest line, since this shell has no arches
            // cut into it.
            const float x = side * (look.width / 2 + 0.015f);
            std::vector<int> rim;
            for (int i = 0; i < 8; ++i) {
                const float angle = static_cast<float>(i) / 8 * 2 * Pi, radius = look.wheelRadius + 0.03f;
                rim.push_back(
                    mesh->AddVertex({x, look.wheelRadius + radius * std::sin(angle), axle + radius * std::cos(angle)},
                        {side, 0, 0}, {}, Dark));
            }
            for (int i = 2; i < 8; ++i) {
                // A fan around the first corner. Its order is reversed on the left, so that both
                // discs face outwards.
                if (side > 0)
                    mesh->AddTriangle(rim[0], rim[i], rim[i - 1], Trim);
                else
                    mesh->AddTriangle(rim[0], rim[i - 1], rim[i], Trim);
            }
        }
    }
    mesh->Changed();
    return mesh;
}

// Stripes in a second colour for plain cars, along the doors and over the roof. For a livery the
// mesh comes back empty, so callers must cope with that. The roof is left out where stripes or
// rails already lie on it, and on a box.
std::shared_ptr<Mesh> CarBody::SecondPaint() const {
    auto mesh = std::make_shared<Mesh>();
    if (look.livery != CarLook::Livery::Plain) return mesh;
    constexpr int Steps = 3;
    // Three pieces each, as a patch is straight along z and would sink into the curved side if it
    // were one.
    const auto split = [](float from, float to, const auto &add) {
        for (int i = 0; i < Steps; ++i)
            add(Lerp(from, to, static_cast<float>(i) / Steps), Lerp(from, to, static_cast<float>(i + 1) / Steps));
    };
    const float arch = look.wheelRadius + look.archGap + 0.05f, low = look.clearance + 0.17f;
    split(look.rearAxle + arch, look.frontAxle - arch, [&](float from, float to) {
        for (const bool right : {true, false})
            AddPatch(*mesh, {from, low}, {to, low + 0.10f}, right, 0, {});
    });
    if (look.stripes || look.roofRails || look.back == CarLook::Back::Box) return mesh;
    Panels roof;
    split(look.roofEnd + 0.04f, look.screenHead - 0.04f, [&](float from, float to) {
        const Section behind = At({from, KindAt(from)}, true), ahead = At({to, KindAt(to)}, true);
        const auto above = [&](Vec3 place) { return Bent(place) + Vec3(0, 0.005f, 0); };
        for (int point = 6; point < 8; ++point)
            roof.AddBothSides(
                above(behind[point]), above(behind[point + 1]), above(ahead[point + 1]), above(ahead[point]), 0);
    });
    roof.AddTo(*mesh);
    mesh->Changed();
    return mesh;
}

// The coarse shell drawn in by 5 cm along its normals, so that it stays beneath the visible skin
// and the car doesn't shade its own paint.
std::shared_ptr<Mesh> CarBody::Shadow() const {
    auto mesh = std::make_shared<Mesh>();
    Panels panels;
    AddShell(panels, false);
    AddEnds(panels, false);
    panels.AddTo(*mesh, 180);
    for (std::size_t i = 0; i < mesh->positions.size(); ++i)
        mesh->positions[i] -= mesh->normals[i] * 0.05f;
    return Mesh::Merge({{mesh.get(), Mat4(1)}}); // one dark shape
}

// A cloud of corners around the body: eight cuts with six points each, on both sides, so 96.
// Points in the middle come twice, as their mirror image is the same place.
std::shared_ptr<Mesh> CarBody::Hull() const {
    auto hull = std::make_shared<Mesh>();
    for (const float z : {look.front, look.front - 0.35f, look.screenFoot, look.screenHead, look.roofEnd,
             look.rearScreenFoot, look.rear + 0.35f, look.rear}) {
        const Section section = At({z, KindAt(z)}, false);
        const bool end = z == look.front || z == look.rear;
        for (const int point : {0, 2, 4, 5, 6, 8}) {
            Vec3 corner = Bent(section[point]);
            // A step of a quarter of a metre is a matter for the wheels, even while the nose dips.
            if (point == 0) corner.y = std::max(corner.y + (end ? 0.16f : 0.05f), end ? 0.46f : 0.40f);
            for (const float side : {-1.0f, 1.0f})
                hull->positions.push_back(corner * Vec3(side, 1, 1));
        }
    }
    // No real surface: a fan from corner 0 that merely makes use of each corner.
    for (std::uint32_t i = 2; i < hull->positions.size(); ++i)
        hull->parts[0].insert(hull->parts[0].end(), {0, i - 1, i});
    hull->Changed();
    return hull;
}

// The lit lens of one side, to be shown over the painted lamp: the reversing lamp, or the brake
// lamp that fills 92 percent of the band's height.
std::shared_ptr<Mesh> CarBody::RearLamps(bool reverse, bool right) const {
    auto mesh = std::make_shared<Mesh>();
    const Section tail = At({look.rear, KindAt(look.rear)}, true);
    // The reversing lens sits on the lamp from AddFittings and is slightly larger in each
    // direction, 0.21 against 0.20 wide and 0.026 against 0.020 deep, so it covers it.
    const float share = reverse ? 0.28f : 0.5f, height = (tail[3].y - tail[2].y) * (reverse ? 0.24f : 0.92f);
    const Pose place =
        Face(false, (right ? 1 : -1) * tail[4].x * (reverse ? 0.75f : 0.80f), Lerp(tail[2].y, tail[3].y, share));
    mesh->AddBox(place.position, {reverse ? 0.21f : 0.26f, height, reverse ? 0.026f : 0.016f}, {}, 0, place.rotation);
    return mesh;
}

// One point for the two lamps of a side: 0.78 is the middle between their places at 0.70 and 0.86.
Vec3 CarBody::HeadLamp(bool right) const {
    const Section nose = At({look.front, Kind::Low}, true);
    return Face(true, (right ? 1 : -1) * nose[4].x * 0.78f, (nose[2].y + nose[3].y) / 2).position;
}

// Lamps that burn while driving, in one mesh. The rear ones are the brake lenses in another red,
// moved 4 mm into the car, so that a lit brake lamp lies over them.
std::shared_ptr<Mesh> CarBody::RunningLamps() const {
    auto mesh = std::make_shared<Mesh>();
    for (const bool right : {true, false}) {
        const std::shared_ptr<Mesh> lens = RearLamps(false, right);
        for (Color &color : lens->colors)
            color = TailRed;
        mesh->Add(*lens, glm::translate(Mat4(1), Vec3(0, 0, 0.004f)), 0); // braking covers it
    }
    const Section nose = At({look.front, Kind::Low}, true);
    const float size = (nose[3].y - nose[2].y) * HeadLampSize * 1.1f;
    for (const float share : HeadLampPlaces) {
        for (const float side : {-1.0f, 1.0f}) {
            const Pose place = Face(true, side * nose[4].x * share, (nose[2].y + nose[3].y) / 2);
            const Vec3 out = place.rotation * Forward;
            // A tenth larger than the lamps from AddFittings, so the glow covers them.
            mesh->AddCylinder(place.position, place.position + out * 0.018f, size, size * 0.8f, 8, WarmWhite);
        }
    }
    return mesh;
}

// Centred on the origin, with its outer face to the right or left. Everything is built with y as
// the axle and outwards as up; lay then turns up to the side asked for. Measurements from half are
// therefore depths below the outer face.
std::shared_ptr<Mesh> CarBody::Wheel(bool right) const {
    auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(3);
    constexpr int Sides = 16;
    const float radius = look.wheelRadius, half = look.wheelWidth / 2, rim = radius * 0.66f;
    // Turned about y, then laid on its side so that y points outwards
    const Mat4 lay = glm::mat4_cast(FromAngles(0, 0, right ? -90 : 90));
    mesh->AddTurned({{0, -half}, {radius, -half}, {radius, half - 0.03f}, {radius - 0.03f, half}, {rim, half - 0.01f}},
        Sides, Rubber, Trim, lay);
    mesh->AddTurned({{rim, half - 0.01f}, {rim - 0.026f, half - 0.025f}}, Sides, look.rim, Gloss, lay);
    // A dark disc 7 cm below the outer face closes the wheel behind the spokes.
    mesh->AddTurned({{rim, half - 0.07f}, {0, half - 0.07f}}, Sides, Dark, Trim, lay);
    for (int i = 0; i < look.spokes; ++i) {
        const Quat turn = AngleAxis(360.0f / static_cast<float>(look.spokes) * static_cast<float>(i), Up);
        Mesh spoke;
        // A spoke is a front face and two darker flanks that run back to the disc; its rear is
        // hidden and left out. It points along z, is turned about the axle first and laid over
        // after that. Five spokes stand 72 degrees apart; with 0 the loop never runs, so nothing
        // is divided by zero.
        spoke.AddQuad({-0.038f, half - 0.028f, 0}, {-0.026f, half - 0.032f, rim - 0.02f},
            {0.026f, half - 0.032f, rim - 0.02f}, {0.038f, half - 0.028f, 0}, look.rim);
        spoke.AddQuad({-0.038f, half - 0.075f, 0}, {-0.030f, half - 0.075f, rim - 0.02f},
            {-0.026f, half - 0.032f, rim - 0.02f}, {-0.038f, half - 0.028f, 0}, look.rim * 0.7f);
        spoke.AddQuad({0.038f, half - 0.028f, 0}, {0.026f, half - 0.032f, rim - 0.02f},
            {0.030f, half - 0.075f, rim - 0.02f}, {0.038f, half - 0.075f, 0}, look.rim * 0.7f);
        mesh->Add(spoke, lay * glm::mat4_cast(turn), Gloss);
    }
    mesh->AddTurned({{0.06f, half - 0.02f}, {0, half - 0.008f}}, 7, look.rim * 0.9f, Gloss, lay);
    mesh->Changed();
    return mesh;
}

}
