/*
 * Draws the round-cornered map signs of the businesses. ForBusiness folds the business and the
 * side into one number, Pick finds the drawing function made for that number, and DrawSign paints
 * the plate before Draw adds the symbol in white. Shapes cover one another in the order they are
 * added, so the plate has to come first.
 */
#include "content/icons/businesses.h"

#include "content/icons/glyph.h"
#include "core/businesses.h"

#include <utility>

namespace content::icons {

namespace {

namespace business = game::business;

constexpr Color Red{0.80f, 0.14f, 0.14f}, Blue{0.13f, 0.36f, 0.80f}, White{1, 1, 1};

/// What would be cut out is painted in the ground's colour instead, or the map would show through.
void Draw(Glyph &g, int number, Color ground) {
    // There is no default: a number that no case names keeps its bare plate.
    switch (business::Number(number)) {
    case business::GasStation:
    case business::SecondGasStation: // fuel
        g.Bar({-0.12f, -0.02f}, {0.5f, 0.86f}, 0.07f)
            .Path({{0.18f, 0.1f}, {0.4f, 0.02f}, {0.4f, -0.3f}, {0.28f, -0.3f}}, 0.05f);
        // The ink holds until it is changed, so what follows Ink(ground) shows as a gap in the
        // white shape beneath.
        g.Path({{0.4f, 0.02f}, {0.4f, 0.26f}, {0.24f, 0.4f}}, 0.05f)
            .Ink(ground)
            .Bar({-0.12f, 0.2f}, {0.28f, 0.2f}, 0.03f);
        break;
    case business::BetCenter: // bets: the flag at the finish
        g.Path({{-0.34f, 0.46f}, {-0.34f, -0.5f}}, 0.055f)
            .Area({{-0.3f, 0.46f}, {0.42f, 0.36f}, {0.3f, 0.12f}, {0.42f, -0.1f}, {-0.3f, -0.02f}}, 0.03f);
        break;
    case business::JewelryStore: // a jewel
        g.Area({{-0.28f, 0.38f}, {0.28f, 0.38f}, {0.52f, 0.1f}, {0, -0.5f}, {-0.52f, 0.1f}}, 0.03f);
        g.Ink(ground)
            .Path({{-0.5f, 0.09f}, {0.5f, 0.09f}}, 0.028f)
            .Path({{-0.18f, 0.09f}, {0, -0.42f}, {0.18f, 0.09f}}, 0.028f);
        break;
    case business::Casino: // a die
        g.Bar({0, 0}, {0.84f, 0.84f}, 0.14f).Ink(ground);
        for (Vec2 dot :
            {Vec2(-0.22f, 0.22f), Vec2(0.22f, 0.22f), Vec2(0, 0), Vec2(-0.22f, -0.22f), Vec2(0.22f, -0.22f)})
            g.Disc(dot, 0.085f);
        break;
    case business::CentralBank: // the bank
        g.Area({{-0.52f, 0.16f}, {0.52f, 0.16f}, {0, 0.52f}}, 0.04f).Bar({0, -0.42f}, {1.0f, 0.14f}, 0.03f);
        for (float x : {-0.34f, 0.0f, 0.34f})
            g.Bar({x, -0.12f}, {0.15f, 0.44f}, 0.02f);
        break;
    case business::WatchShop: // a watch
        g.Ring({0, 0}, 0.43f, 0.075f).Path({{0, 0.24f}, {0, 0}, {0.17f, -0.1f}}, 0.055f);
        break;
    case business::BlueCorp: // a screen
        g.Bar({0, 0.08f}, {0.98f, 0.68f}, 0.07f)
            .Bar({0, -0.42f}, {0.5f, 0.1f}, 0.03f)
            .Bar({0, -0.32f}, {0.14f, 0.16f}, 0.01f);
        g.Ink(ground)
            .Path({{-0.3f, 0.24f}, {-0.12f, 0.1f}, {-0.3f, -0.04f}}, 0.045f)
            .Path({{0, -0.04f}, {0.28f, -0.04f}}, 0.045f);
        break;
    case business::StationA:
    case business::StationB: // the police
        g.Area({{0, 0.54f}, {0.44f, 0.38f}, {0.4f, -0.14f}, {0, -0.54f}, {-0.4f, -0.14f}, {-0.44f, 0.38f}}, 0.05f);
        g.Ink(ground).Star({0, 0.05f}, 0.26f, 0.11f);
    }
}

// The number holds the business times two, plus one for the defender: 7 is business 3 in blue, 6
// the same in red.
template <int Number> void DrawSign(Glyph &glyph) {
    const Color color = Number % 2 ? Blue : Red;
    // The coloured plate is 0.24 smaller than the white one, which leaves a white border of 0.12
    // on each side. The last Ink sets the colour that Draw starts with.
    glyph.Ink(White).Bar({0, 0}, {1.8f, 1.8f}, 0.42f).Ink(color).Bar({0, 0}, {1.56f, 1.56f}, 0.32f).Ink(White);
    Draw(glyph, Number / 2, color);
}

// A plain function pointer can't carry a number with it, so one DrawSign is made for each sign and
// the table is indexed instead. The index is not checked here.
template <int... Numbers> SpritePtr Pick(int number, std::integer_sequence<int, Numbers...>) {
    static constexpr void (*draw[])(Glyph &){DrawSign<Numbers>...};
    return Own(draw[number]);
}

}

SpritePtr ForBusiness(int business, bool defended) {
    // Numbers outside the range fall back to Last, which keeps the index within the table as long
    // as Last is below Count.
    const int known = business >= 0 && business < business::Count ? business : business::Last;
    return Pick(known * 2 + (defended ? 1 : 0), std::make_integer_sequence<int, business::Count * 2>());
}

}
