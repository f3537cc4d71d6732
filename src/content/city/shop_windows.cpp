/*
 * Divides the ground floor walls of shops into bays and fills them: every fourth bay holds a door,
 * the others a window with goods that match the shop's sign. DrawShopFront paints the wall,
 * ShopBaysOf lists the bays that no building covers, DrawShopBay draws one of them through Bay,
 * and BeforeShopDoor tells whether a place lies in front of a door. They agree on where bays lie
 * because the count comes from BaysBetween each time, and on doors through DoorBay. What a window
 * shows comes from dice seeded per bay, so the order of draws is part of the result.
 */
#include "content/city/shop_windows.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::city {

namespace {

/// A bay as one looks at it: metres from its lower left corner, and out of the wall.
class Bay {
public:
    // Keeps a reference to the place, so the ShopBay must outlive this object. One set of dice
    // serves the whole bay: an extra draw anywhere changes what is drawn after it.
    Bay(Mesh &mesh, const ShopBay &place)
        : brush{mesh}, place(place), width(place.width), height(place.height), dice(place.seed) {}

    void DrawWindow();
    void DrawDoor();

private:
    // The layers keep flat pieces out of each other's plane, where they would flicker: the window
    // pane lies at 0.02, goods at 0.06, labels 3 mm before them, planks at 0.11 and the frame at
    // 0.13. Whatever is laid upon goods needs Label or more.
    static constexpr float Goods = 0.06f, Depth = 0.13f, Label = Goods + 0.003f; // metres out of the wall

    // x runs along the wall and out points away from the building: the corners run against the
    // clock, so the street is on the right, opposite to LeftOf.
    Vec3 At(float x, float y, float out) const {
        return OnGround(place.corner + place.along * x - LeftOf(place.along) * out, place.bottom + y);
    }

    // The building's own parts
    void Flat(float x0, float y0, float x1, float y1, float out, Color color) {
        brush.Quad(At(x0, y0, out), At(x0, y1, out), At(x1, y1, out), At(x1, y0, out), color);
    }
    void Pane(float x0, float y0, float x1, float y1, float out) {
        brush.Quad(At(x0, y0, out), At(x0, y1, out), At(x1, y1, out), At(x1, y0, out), {0.74f, 0.68f, 0.64f}, Row::Lamp,
            LitPane.low, LitPane.high);
    }
    /// Beams that stand out from the wall: with both sides, or with the one that is seen from the street.
    void Upright(float x0, float x1, float y0, float y1, float out, Color color) {
        Flat(x0, y0, x1, y1, out, color);
        brush.Quad(At(x0, y0, 0), At(x0, y1, 0), At(x0, y1, out), At(x0, y0, out), Shade(color, 0.86f));
        brush.Quad(At(x1, y0, out), At(x1, y1, out), At(x1, y1, 0), At(x1, y0, 0), Shade(color, 0.86f));
    }
    void Level(float x0, float x1, float y0, float y1, float out, Color color, bool fromAbove) {
        Flat(x0, y0, x1, y1, out, color);
        if (fromAbove)
            brush.Quad(At(x0, y1, out), At(x0, y1, 0), At(x1, y1, 0), At(x1, y1, out), color);
        else
            brush.Quad(At(x0, y0, 0), At(x0, y0, out), At(x1, y0, out), At(x1, y0, 0), Shade(color, 0.6f));
    }

    // Flat shapes behind the pane; corners clockwise from the lower left
    void Shape(Vec2 a, Vec2 b, Vec2 c, Vec2 d, Ware ware, float shade = 1, float out = Goods) {
        const Vec2 spot(WareAt(ware), 0.5f);
        brush.Quad(At(a.x, a.y, out), At(b.x, b.y, out), At(c.x, c.y, out), At(d.x, d.y, out),
            Shade(WareColors[static_cast<std::size_t>(ware)], shade), Row::Door, spot, spot);
    }
    void Box(float x0, float y0, float x1, float y1, Ware ware, float shade = 1, float out = Goods) {
        Shape({x0, y0}, {x0, y1}, {x1, y1}, {x1, y0}, ware, shade, out);
    }
    /// Upright, and as wide to the left as to the right.
    void Tapered(float x, float y0, float half0, float y1, float half1, Ware ware, float shade = 1, float out = Goods) {
        Shape({x - half0, y0}, {x - half1, y1}, {x + half1, y1}, {x + half0, y0}, ware, shade, out);
    }
    void Disc(Vec2 middle, float radius, Ware ware, float out = Goods) {
        // About the cosine and sine of 22.5 degrees, so the three pieces make a regular octagon
        // with its corners on the circle. Up, down and sideways it reaches only 0.92 of the
        // radius.
        const float far = radius * 0.92f, near = radius * 0.38f;
        Tapered(middle.x, middle.y - far, near, middle.y - near, far, ware, 1, out);
        Tapered(middle.x, middle.y - near, far, middle.y + near, far, ware, 1, out);
        Tapered(middle.x, middle.y + near, far, middle.y + far, near, ware, 1, out);
    }
    // Draws among the wares that come before Paper, so their order matters: one added there joins
    // the colours that goods may have.
    Ware AnyColor() { return static_cast<Ware>(dice.Below(static_cast<int>(Ware::Paper))); }

    // What shops sell, each from its left foot, with room above it
    using Article = void (Bay::*)(float x, float foot, float room);
    static constexpr float Wide = 0.42f; // what most of them take, with a gap
    static const std::array<Article, 3> &Promised(int sign);
    void FillShelf(Article article, float x, float end, float foot, float room);
    void Books(float x, float foot, float room);
    void Bottles(float x, float foot, float room);
    void Loaf(float x, float foot, float);
    void Cake(float x, float foot, float);
    void Tins(float x, float foot, float);
    void Toy(float x, float foot, float);
    void Plant(float x, float foot, float room);
    void Shoes(float x, float foot, float);
    void Folded(float x, float foot, float);
    void Vase(float x, float foot, float room);
    void Medicine(float x, float foot, float);
    void Cover(float x, float foot, float);
    void Pizza(float x, float foot, float);
    void Burger(float x, float foot, float);
    void Bowl(float x, float foot, float);
    void Mannequin(float x, float foot, float high);

    Brush brush;
    const ShopBay &place;
    float width, height;
    Dice dice;
};

void Bay::Books(float x, float foot, float room) {
    const float end = x + Wide;
    const int first = dice.Below(static_cast<int>(Ware::Paper));
    for (int i = 0; x + 0.10f < end; i++) {
        // Books come in pairs of a colour, and each pair moves three wares on: books 0 and 1 take
        // first, 2 and 3 take first + 3, and so on round.
        const auto color = static_cast<Ware>((first + i / 2 * 3) % static_cast<int>(Ware::Paper));
        const float wide = dice.Real(0.055f, 0.10f), high = std::min(dice.Real(0.32f, 0.47f), room);
        // A leaning book comes after four upright ones at the earliest and ends the row: those
        // take 0.22 m or more and the step below at least 0.20 m, which is all of the 0.42 m. If
        // it has no room to lean, the gap just stays empty.
        if (i > 3 && dice.Chance(16)) { // the last of a row leans on the others
            if (x + 0.17f < end)
                Shape({x + 0.10f, foot}, {x + 0.005f, foot + high * 0.93f}, {x + 0.07f, foot + high * 0.96f},
                    {x + 0.17f, foot + 0.02f}, color);
            x += dice.Real(0.20f, 0.32f);
            continue;
        }
        Box(x, foot, x + wide - 0.006f, foot + high, color);
        if (wide > 0.08f)
            Box(x + 0.012f, foot + high * 0.66f, x + wide - 0.018f, foot + high * 0.8f, Ware::Paper, 1, Label);
        x += wide;
    }
}

void Bay::Bottles(float x, float foot, float room) { // three of a kind
    const Ware glass = AnyColor();
    const float high = std::min(dice.Real(0.38f, 0.48f), room);
    for (const float middle : {x + 0.05f, x + 0.175f, x + 0.30f}) {
        Box(middle - 0.05f, foot, middle + 0.05f, foot + high * 0.62f, glass);
        Tapered(middle, foot + high * 0.62f, 0.05f, foot + high * 0.76f, 0.017f, glass);
        Box(middle - 0.017f, foot + high * 0.76f, middle + 0.017f, foot + high, glass, 0.8f);
        Box(middle - 0.05f, foot + high * 0.18f, middle + 0.05f, foot + high * 0.46f, Ware::Paper, 1, Label);
    }
}

// Goods that leave room unnamed have a fixed height, up to 0.36 m. They fit below the next plank
// in bays from about 2.2 m high, where the shelves are 0.40 m apart.
void Bay::Loaf(float x, float foot, float) {
    const float middle = x + 0.17f;
    Tapered(middle, foot, 0.17f, foot + 0.13f, 0.15f, Ware::Crust);
    Tapered(middle, foot + 0.13f, 0.15f, foot + 0.19f, 0.08f, Ware::Crust, 1.12f);
    for (const float cut : {-0.07f, 0.01f, 0.09f})
        Shape({middle + cut - 0.03f, foot + 0.07f}, {middle + cut, foot + 0.15f}, {middle + cut + 0.02f, foot + 0.15f},
            {middle + cut - 0.01f, foot + 0.07f}, Ware::Sponge, 1.05f, Label);
}

void Bay::Cake(float x, float foot, float) {
    const float middle = x + 0.18f;
    Tapered(middle, foot, 0.07f, foot + 0.08f, 0.02f, Ware::Paper);
    Box(x, foot + 0.08f, x + 0.36f, foot + 0.10f, Ware::Paper);
    Box(x + 0.04f, foot + 0.10f, x + 0.32f, foot + 0.20f, Ware::Sponge);
    Box(x + 0.04f, foot + 0.20f, x + 0.32f, foot + 0.27f, AnyColor());
    for (const float cherry : {-0.09f, 0.0f, 0.09f})
        Tapered(middle + cherry, foot + 0.27f, 0.02f, foot + 0.30f, 0.016f, Ware::Red);
}

void Bay::Tins(float x, float foot, float) { // a small pyramid
    const Ware colors[]{AnyColor(), AnyColor()};
    for (int row = 0; row < 2; row++)
        for (int i = 0; i < 3 - row; i++) {
            const float left = x + 0.125f * (static_cast<float>(i) + 0.5f * static_cast<float>(row)),
                        low = foot + 0.165f * static_cast<float>(row);
            Box(left, low, left + 0.118f, low + 0.16f, colors[row]);
            Box(left, low + 0.05f, left + 0.118f, low + 0.11f, Ware::Paper, 1, Label);
        }
}

void Bay::Toy(float x, float foot, float) {
    const Ware color = AnyColor();
    if (dice.Chance(50)) {
        // The octagon's lowest edge is 0.129 m below its middle, so at 0.13 m the ball rests on
        // the shelf. The band reaches 0.125 m to each side, just within the ball.
        Disc({x + 0.18f, foot + 0.13f}, 0.14f, color);
        Box(x + 0.055f, foot + 0.10f, x + 0.305f, foot + 0.16f, Ware::Paper, 1, Label);
        return;
    }
    Box(x, foot, x + 0.17f, foot + 0.17f, color); // bricks
    Box(x + 0.18f, foot, x + 0.35f, foot + 0.17f, AnyColor());
    Box(x + 0.09f, foot + 0.175f, x + 0.26f, foot + 0.345f, Ware::Honey);
}

void Bay::Plant(float x, float foot, float room) {
    constexpr Ware blossoms[]{Ware::Rose, Ware::Sun, Ware::Paper, Ware::Mauve};
    const Ware blossom = dice.Pick(blossoms);
    // From the middle the leaves reach 0.21 m either way, the full 0.42 m of Wide, so plants side
    // by side just touch.
    const float high = std::min(dice.Real(0.42f, 0.56f), room), middle = x + 0.19f;
    Tapered(middle, foot, 0.06f, foot + 0.15f, 0.09f, dice.Chance(65) ? Ware::Clay : Ware::Cream);
    for (const float side : {-1.0f, 1.0f})
        Shape({middle - 0.015f, foot + 0.15f}, {middle + side * 0.16f - 0.05f, foot + high * 0.62f},
            {middle + side * 0.16f + 0.05f, foot + high * 0.66f}, {middle + 0.03f, foot + 0.15f}, Ware::Leaf,
            side < 0 ? 0.85f : 1);
    Tapered(middle, foot + 0.15f, 0.03f, foot + high * 0.7f, 0.07f, Ware::Leaf, 1.15f);
    for (const Vec2 at : {Vec2(-0.13f, 0.72f), Vec2(0, 0.87f), Vec2(0.13f, 0.74f)})
        Disc({middle + at.x, foot + high * at.y}, 0.055f, blossom, Label);
}

void Bay::Shoes(float x, float foot, float) {
    const Ware leather = AnyColor();
    // Two shoes of 0.25 m with 0.04 m between them make 0.54 m, more than Wide; FillShelf gives
    // this article its own step for that.
    for (const float heel : {x, x + 0.29f}) {
        Box(heel, foot, heel + 0.25f, foot + 0.025f, Ware::Steel);
        Shape({heel, foot + 0.025f}, {heel, foot + 0.16f}, {heel + 0.09f, foot + 0.16f}, {heel + 0.12f, foot + 0.025f},
            leather);
        Shape({heel + 0.10f, foot + 0.025f}, {heel + 0.09f, foot + 0.12f}, {heel + 0.22f, foot + 0.07f},
            {heel + 0.25f, foot + 0.025f}, leather, 1.1f);
    }
}

// Unlike with the goods, x is the middle here and not the left edge. Heights are shares of high,
// but widths stay in metres, so a shorter dummy looks broader.
void Bay::Mannequin(float x, float foot, float high) {
    const Ware upper = AnyColor(), lower = AnyColor();
    const auto part = [&](float y0, float half0, float y1, float half1, Ware ware, float out = Goods) {
        Tapered(x, foot + high * y0, half0, foot + high * y1, half1, ware, 1, out);
    };
    part(0, 0.10f, 0.015f, 0.10f, Ware::Steel); // its stand
    if (dice.Chance(50)) {                      // a dress
        part(0.015f, 0.012f, 0.20f, 0.012f, Ware::Steel);
        part(0.20f, 0.20f, 0.58f, 0.085f, upper);
        part(0.58f, 0.085f, 0.82f, 0.15f, upper);
        part(0.56f, 0.088f, 0.60f, 0.088f, lower, Label);
    } else {
        for (const float leg : {-0.065f, 0.065f})
            Tapered(x + leg, foot + high * 0.03f, 0.045f, foot + high * 0.50f, 0.065f, lower);
        part(0.46f, 0.13f, 0.82f, 0.17f, upper);
        part(0.66f, 0.012f, 0.82f, 0.05f, Ware::Paper, Label); // the shirt under the jacket
    }
    for (const float side : {-1.0f, 1.0f}) // sleeves
        Shape({x + side * 0.19f - 0.035f, foot + high * 0.52f}, {x + side * 0.15f - 0.035f, foot + high * 0.81f},
            {x + side * 0.15f + 0.035f, foot + high * 0.81f}, {x + side * 0.19f + 0.035f, foot + high * 0.52f}, upper,
            0.86f);
    part(0.82f, 0.030f, 0.92f, 0.030f, Ware::Cream); // into the head
    Disc({x, foot + high * 0.92f}, 0.085f, Ware::Cream);
}

void Bay::Folded(float x, float foot, float) {
    for (int i = 0; i < 3; i++) {
        const float low = foot + 0.075f * static_cast<float>(i);
        Box(x, low, x + 0.34f, low + 0.068f, AnyColor());
    }
    // Starts where the third piece ends: 0.15 + 0.068 m.
    Tapered(x + 0.17f, foot + 0.218f, 0.07f, foot + 0.235f, 0.05f, Ware::Paper); // a collar
}

void Bay::Vase(float x, float foot, float room) {
    const Ware glaze = AnyColor();
    const float high = std::min(dice.Real(0.34f, 0.50f), room), middle = x + 0.17f;
    Tapered(middle, foot, 0.06f, foot + high * 0.45f, 0.13f, glaze);
    Tapered(middle, foot + high * 0.45f, 0.13f, foot + high * 0.80f, 0.045f, glaze, 1.08f);
    Tapered(middle, foot + high * 0.80f, 0.045f, foot + high, 0.075f, glaze);
    // The band must stay within the belly, which is 0.119 m to each side at 38 percent of the
    // height and 0.118 m at 50 percent. As all heights are shares, that holds for every vase.
    Tapered(middle, foot + high * 0.38f, 0.117f, foot + high * 0.50f, 0.117f, Ware::Cream, 1, Label);
}

void Bay::Medicine(float x, float foot, float) { // three of a kind
    const Ware label = dice.Chance(50) ? Ware::Leaf : Ware::Sky;
    for (const float left : {x, x + 0.125f, x + 0.25f}) {
        Box(left, foot, left + 0.10f, foot + 0.20f, Ware::Paper);
        Box(left + 0.02f, foot + 0.20f, left + 0.08f, foot + 0.25f, label);
        Box(left + 0.04f, foot + 0.05f, left + 0.06f, foot + 0.14f, label, 1, Label); // a cross
        Box(left + 0.015f, foot + 0.085f, left + 0.085f, foot + 0.105f, label, 1, Label);
    }
}

void Bay::Cover(float x, float foot, float) {
    Box(x, foot, x + 0.34f, foot + 0.36f, AnyColor());
    if (dice.Chance(50)) {
        Disc({x + 0.17f, foot + 0.16f}, 0.12f, Ware::Steel, Label);
        Disc({x + 0.17f, foot + 0.16f}, 0.04f, Ware::Sun, Label + 0.003f);
    } else {
        Box(x + 0.03f, foot + 0.26f, x + 0.31f, foot + 0.33f, Ware::Paper, 1, Label);
        Tapered(x + 0.17f, foot + 0.04f, 0.12f, foot + 0.22f, 0.03f, AnyColor(), 1, Label);
    }
}

void Bay::Pizza(float x, float foot, float) {
    const Vec2 middle(x + 0.18f, foot + 0.17f);
    Disc(middle, 0.175f, Ware::Crust);
    Disc(middle, 0.145f, Ware::Honey, Label);
    for (const Vec2 at : {Vec2(-0.07f, 0.04f), Vec2(0.06f, 0.06f), Vec2(0.01f, -0.06f)})
        Disc(middle + at, 0.035f, Ware::Red, Label + 0.003f);
}

// Stacked from below: each layer starts at the height where the last one ended, so who makes one
// thicker must move all above it.
void Bay::Burger(float x, float foot, float) {
    const float middle = x + 0.17f;
    Tapered(middle, foot, 0.13f, foot + 0.06f, 0.15f, Ware::Crust);
    Box(x + 0.015f, foot + 0.06f, x + 0.325f, foot + 0.085f, Ware::Leaf);
    Box(x + 0.02f, foot + 0.085f, x + 0.32f, foot + 0.13f, Ware::Wood);
    Box(x + 0.01f, foot + 0.13f, x + 0.33f, foot + 0.15f, Ware::Sun);
    Tapered(middle, foot + 0.15f, 0.155f, foot + 0.25f, 0.08f, Ware::Crust, 1.1f);
}

void Bay::Bowl(float x, float foot, float) {
    const float middle = x + 0.17f;
    Tapered(middle, foot, 0.06f, foot + 0.13f, 0.16f, AnyColor());
    Tapered(middle, foot + 0.13f, 0.14f, foot + 0.18f, 0.08f, Ware::Sun);
    Shape({x + 0.16f, foot + 0.15f}, {x + 0.30f, foot + 0.36f}, {x + 0.32f, foot + 0.35f}, {x + 0.19f, foot + 0.15f},
        Ware::Wood, 1, Label);
}

/// What the word over the shop promises; each shelf has one of the three.
const std::array<Bay::Article, 3> &Bay::Promised(int sign) {
    constexpr auto Loaves = &Bay::Loaf, Cakes = &Bay::Cake, Drinks = &Bay::Bottles, Tinned = &Bay::Tins,
                   Printed = &Bay::Books, Plants = &Bay::Plant, Games = &Bay::Toy, Clothes = &Bay::Folded,
                   Footwear = &Bay::Shoes, Vases = &Bay::Vase, Pills = &Bay::Medicine, Covers = &Bay::Cover;
    // One row per sign, in the order of the signs; sign is the index and must lie below
    // BusinessSigns. A repeated article is drawn more often: with Loaves, Loaves, Cakes two
    // shelves in three hold loaves on average.
    static constexpr std::array<Article, 3> words[]{{Loaves, Loaves, Cakes}, {Tinned, Cakes, Tinned},
        {Printed, Printed, Printed}, {Plants, Plants, Plants}, {Games, Games, Games},
        {&Bay::Pizza, &Bay::Pizza, Drinks}, {Footwear, Footwear, Footwear}, {Pills, Drinks, Pills},
        {Drinks, Tinned, Loaves}, {Pills, Pills, Pills}, {Covers, Printed, Covers}, {Covers, Covers, Covers},
        {&Bay::Burger, &Bay::Burger, Drinks}, {Clothes, Clothes, Footwear}, {Drinks, Tinned, Loaves},
        {Cakes, Tinned, Cakes}, {Plants, Plants, Plants}, {&Bay::Bowl, &Bay::Bowl, Drinks}, {Plants, Plants, Vases},
        {Vases, Printed, Vases}, {Clothes, Clothes, Clothes}, {Covers, Games, Covers}, {Tinned, Drinks, Tinned},
        {Clothes, Clothes, Clothes}};
    static_assert(std::size(words) == BusinessSigns);
    return words[sign];
}

void Bay::FillShelf(Article article, float x, float end, float foot, float room) {
    const float apart = article == &Bay::Shoes ? 0.62f : Wide;
    // The last article needs no gap after it, hence the 0.06. On 1.5 m, 1.56 / 0.42 gives 3
    // articles; of the 0.30 m left over half goes before the first, which leaves 0.15 m free at
    // either end. A shelf too short for one stays empty.
    const int count = static_cast<int>((end - x + 0.06f) / apart);
    x += (end - x + 0.06f - apart * static_cast<float>(count)) / 2;
    for (int i = 0; i < count; i++, x += apart)
        (this->*article)(x, foot, room);
}

void Bay::DrawWindow() {
    constexpr int shelves = 3;
    // Shares of the bay, so windows grow with it. In a bay 3 m high the pane runs from 0.39 to
    // 2.04 m and the shelves are 0.55 m apart, which leaves goods 0.45 m of room.
    const float left = width * 0.08f, right = width * 0.92f, low = height * 0.13f, high = height * 0.68f,
                middle = (left + right) / 2, apart = (high - low) / shelves;
    Pane(left, low, right, high, 0.02f);
    const std::array<Article, 3> &goods = Promised(place.sign);
    // One draw decides for the whole window. A sign with Clothes alone always gets dummies; the
    // one that mixes them with Footwear gets them in two of three cases and otherwise shelves,
    // where folded clothes may still lie.
    if (dice.Pick(goods) == &Bay::Folded) { // worn by dummies
        for (const float share : {0.14f, 0.38f, 0.62f, 0.86f})
            Mannequin(left + (right - left) * share, low, std::min(high - low - 0.12f, 1.85f));
    } else {
        for (int i = 0; i < shelves; i++)
            for (const auto &[from, to] : {std::pair{left, middle - 0.03f}, {middle + 0.03f, right}}) {
                const float foot = low + apart * static_cast<float>(i);
                // The lowest shelf needs no plank, as it stands on the sill. The planks above show
                // their top while they lie below 1.5 m, and their underside higher up: in a bay of
                // 4 m the first is at 1.25 m and the second at 1.99 m.
                if (i > 0)
                    Level(from, to, foot - 0.035f, foot, 0.11f, WareColors[static_cast<std::size_t>(Ware::Wood)],
                        foot < 1.5f);
                FillShelf(dice.Pick(goods), from + 0.04f, to - 0.04f, foot, apart - 0.10f);
            }
    }
    Upright(left - 0.08f, left, low, high, Depth, place.frame);
    Upright(right, right + 0.08f, low, high, Depth, place.frame);
    Upright(middle - 0.03f, middle + 0.03f, low, high, Depth, place.frame);
    // This beam is seen from below and the sill from above. In a bay of 3 m the frame ends at 2.12
    // m, under the name board, which DrawShopFront starts at 2.205 m.
    Level(left - 0.08f, right + 0.08f, high, high + 0.08f, Depth, place.frame, false);
    Level(left - 0.12f, right + 0.12f, low - 0.09f, low, 0.20f, Shade(place.frame, 0.94f), true);
}

/// Two leaves of glass with bars of brass.
void Bay::DrawDoor() {
    constexpr Color metal{0.24f, 0.25f, 0.27f}, brass{0.86f, 0.68f, 0.34f};
    const float left = width * 0.26f, right = width * 0.74f, high = height * 0.66f, middle = (left + right) / 2;
    Flat(left, 0, right, high, 0.03f, metal);
    for (const float side : {-1.0f, 1.0f}) {
        // Left of the middle, outer is the smaller of the two, hence min and max below: with its
        // ends swapped the quad would turn its back to the street.
        const float inner = middle + side * 0.05f, outer = side < 0 ? left + 0.08f : right - 0.08f,
                    bar = middle + side * 0.13f;
        Pane(std::min(inner, outer), 0.32f, std::max(inner, outer), high - 0.09f, 0.04f);
        Upright(bar - 0.018f, bar + 0.018f, 0.90f, 1.50f, 0.09f, brass);
    }
    Upright(left - 0.14f, left, 0, high, Depth, place.frame);
    Upright(right, right + 0.14f, 0, high, Depth, place.frame);
    Level(left - 0.14f, right + 0.14f, high, high + 0.14f, Depth, place.frame, false);
}

// Counted from 0, so bays 2, 6 and 10 have doors and a wall with fewer than three bays has none.
constexpr int DoorBay = 2; // of each four

// Rounds up from 0.65 of a bay: 2.7 widths give 3 bays and 2.6 give 2. A wall shorter than 0.65 of
// one has none. Callers then stretch or shrink the bays to fill the wall.
int BaysBetween(Vec2 a, Vec2 b) { return static_cast<int>(std::floor(glm::length(b - a) / BayWidth + 0.35f)); }

}

void DrawShopFront(Brush &brush, Vec2 a, Vec2 b, float bottom, float top, Color color, Row row) {
    const int bays = BaysBetween(a, b);
    if (bays < 1) {
        brush.Wall(a, b, bottom, top, color, Row::Bare, top - bottom);
        return;
    }
    constexpr float board = 0.735f; // above the windows, with the shop's name
    // The pattern of a row spans four bays, so six bays repeat it one and a half times. The seam
    // has the same share in the pattern as in the wall, which lets both pieces join without a
    // shift.
    const float to = static_cast<float>(bays) / 4, seam = bottom + (top - bottom) * board;
    const Color pale = engine::Lerp(color, Color{0.96f, 0.95f, 0.92f}, 0.55f); // so goods keep their own colours
    brush.Quad(
        OnGround(a, bottom), OnGround(a, seam), OnGround(b, seam), OnGround(b, bottom), pale, row, {0, 0}, {to, board});
    brush.Quad(
        OnGround(a, seam), OnGround(a, top), OnGround(b, top), OnGround(b, seam), color, row, {0, board}, {to, 1});
}

std::vector<ShopBay> ShopBaysOf(const City &city, const Building &building) {
    std::vector<ShopBay> bays;
    if (!HasShop(building)) return bays;
    const Massing &ground = building.parts[0];
    const Outline corners = ground.area.Corners();
    for (const std::size_t side : {0u, 1u, 3u}) { // behind lies the yard
        const Vec2 a = corners[side], b = corners[(side + 1) % 4], along = Direction(a, b);
        const int count = BaysBetween(a, b);
        const float width = glm::length(b - a) / static_cast<float>(count);
        for (int i = 0; i < count; i++) {
            // The last value is the seed: sides are 16 apart and buildings 64, so the bays of a
            // building differ as long as a side has no more than 16 of them. Building seed 5, side
            // 1, bay 2 gives 338.
            const ShopBay bay{building.sign, engine::Lerp(ground.color, engine::colors::White, 0.4f),
                a + along * (width * static_cast<float>(i)), along, width, ground.bottom, ground.top - ground.bottom, i,
                building.seed * 64 + side * 16 + static_cast<std::uint64_t>(i)};
            // Looks at a point 0.4 m in front of the bay; if a building stands there the bay is
            // dropped. The others keep their number, so doors stay where they are.
            const auto covers = [before = bay.Middle() - LeftOf(along) * 0.4f](
                                    const auto &other) { return other.area.Contains(before); };
            if (std::any_of(city.buildings.begin(), city.buildings.end(), covers) ||
                std::any_of(city.openBuildings.begin(), city.openBuildings.end(), covers))
                continue; // wall to wall
            bays.push_back(bay);
        }
    }
    return bays;
}

bool BeforeShopDoor(const Building &building, Vec2 place) {
    constexpr float Aside = 1.9f, Far = 4; // metres from its middle
    const Outline corners = building.parts[0].area.Corners();
    for (const std::size_t side : {0u, 1u, 3u}) {
        const Vec2 a = corners[side], b = corners[(side + 1) % 4], along = Direction(a, b), from = place - a;
        const int count = BaysBetween(a, b);
        // Here away is how far the place lies in front of the wall, negative on the inner side.
        // With bays of 3 m the first door has its middle at 7.5 m, and places from 5.6 to 9.4 m
        // along the wall count.
        const float width = glm::length(b - a) / static_cast<float>(count), away = -Cross(along, from);
        for (int bay = DoorBay; bay < count && away > 0 && away < Far; bay += 4)
            if (std::abs(glm::dot(from, along) - width * (static_cast<float>(bay) + 0.5f)) < Aside) return true;
    }
    return false;
}

void DrawShopBay(const ShopBay &bay, Mesh &mesh) {
    Bay draw(mesh, bay);
    // Must agree with the loop in BeforeShopDoor, which steps by four from the same DoorBay.
    bay.number % 4 == DoorBay ? draw.DrawDoor() : draw.DrawWindow();
}

}
