#pragma once

#include "engine/math.h"

#include <vector>

/// Every colour that people wear, near and far, on foot and at the wheel. By them one knows at 30 metres who somebody
/// is, also without telling red from green: cops wear a blue that nobody else has, under white caps, robbers red and
/// orange over dark trousers, passers-by soft and light colours.
namespace content::wear {

using engine::Color;

// Cops
constexpr Color PoliceShirt{0.13f, 0.32f, 0.72f}, PoliceTrousers{0.09f, 0.13f, 0.27f}, PoliceCap{0.11f, 0.19f, 0.43f},
    CapTop{0.93f, 0.94f, 0.97f}, MotorcycleHelmet{0.86f, 0.88f, 0.92f};
constexpr Color SwatSuit{0.14f, 0.22f, 0.4f}, SwatTrousers{0.11f, 0.18f, 0.32f}, SwatVest{0.07f, 0.1f, 0.17f};
constexpr Color FbiShirt{0.8f, 0.84f, 0.9f}, FbiSuit{0.13f, 0.14f, 0.17f}, FbiVest{0.1f, 0.2f, 0.5f};
constexpr Color GuardShirt{0.84f, 0.83f, 0.76f}, GuardTrousers{0.06f, 0.06f, 0.065f},
    ServiceShoes{0.06f, 0.06f, 0.065f};
// Where one can't read POLICE any more, nor see whose eyes they are
constexpr Color Letters{0.9f, 0.92f, 0.95f}, FarEyes{0.05f, 0.045f, 0.045f};

// Robbers
constexpr Color RedScarf{0.88f, 0.13f, 0.1f}, BlackScarf{0.09f, 0.09f, 0.1f}, BlueScarf{0.13f, 0.24f, 0.46f},
    GreenScarf{0.2f, 0.32f, 0.17f};

/// Cloth that can be dyed, twelve colours a row. Stored looks name them by their places: new ones go to the end.
const std::vector<Color> &Cloth();

// What strangers wear of it
extern const std::vector<int> CrowdTops, CrowdTrousers, CrowdSuits, Shirts, RobberTops, RobberTrousers;

constexpr int Natural = 6; // colours of hair, skin and eyes
extern const Color Hair[Natural], Skin[Natural], Eyes[Natural];

}
