#pragma once

#include "content/city/brush.h"

/// The ground floor of a shop: what lies behind its panes is painted from afar, and has shapes near by.
namespace content::city {

/// One outer wall of it. Each bay is a window or a door.
void DrawShopFront(Brush &brush, Vec2 a, Vec2 b, float bottom, float top, Color color, Row row);

/// A window or a door to the street, three metres wide or a little more.
struct ShopBay {
    int sign; // whose word the goods keep
    Color frame;
    Vec2 corner, along; // seen from the street: its lower left
    float width, bottom, height;
    int number;         // within its wall
    std::uint64_t seed; // of what stands in it
    Vec2 Middle() const { return corner + along * (width / 2); }
};
std::vector<ShopBay> ShopBaysOf(const City &city, const Building &building);
bool BeforeShopDoor(const Building &building, Vec2 place); // somebody who goes in or out would pass there
void DrawShopBay(const ShopBay &bay, Mesh &mesh);

}
