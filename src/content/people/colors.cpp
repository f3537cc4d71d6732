/*
 * Holds the colours of cloth, hair, skin and eyes, and lists that pick cloth for several kinds of
 * people. Cloth() puts 24 hand-picked colours first and computes 60 more behind them. The lists
 * name cloth by its index, so inserting or moving a colour would dress people differently.
 */
#include "content/people/colors.h"

#include <algorithm>
#include <cmath>

namespace content::wear {

using namespace engine;

const std::vector<Color> &Cloth() {
    static const std::vector<Color> all = [] {
        std::vector<Color> colors = {{1, 1, 1}, {0.86f, 0.83f, 0.75f}, {0.62f, 0.62f, 0.62f}, {0.24f, 0.32f, 0.48f},
            {0.74f, 0.82f, 0.92f}, {0.21f, 0.23f, 0.3f}, {0.34f, 0.44f, 0.58f}, {0.8f, 0.8f, 0.8f},
            {0.2f, 0.21f, 0.24f}, {0.42f, 0.43f, 0.46f}, {0.42f, 0.27f, 0.17f}, {0.13f, 0.13f, 0.14f},
            // Calm ones for trousers and jackets
            {0.42f, 0.36f, 0.3f}, {0.27f, 0.33f, 0.45f}, {0.52f, 0.48f, 0.43f}, {0.66f, 0.58f, 0.45f},
            {0.39f, 0.44f, 0.37f}, {0.45f, 0.41f, 0.26f}, {0.74f, 0.67f, 0.53f}, {0.2f, 0.24f, 0.34f},
            {0.5f, 0.26f, 0.22f}, {0.34f, 0.42f, 0.52f}, {0.57f, 0.57f, 0.5f}, {0.4f, 0.3f, 0.37f}};
        // Five rows round the colour circle: soft, bright, full, dark, pale
        constexpr int Row = 12;
        // x is the saturation, y the brightness. Row r, column i lands at 24 + 12 * r + i: the
        // robbers' red, 36, is row 1, column 0.
        const Vec2 tones[] = {{0.3f, 0.76f}, {0.62f, 0.78f}, {0.48f, 0.56f}, {0.45f, 0.3f}, {0.1f, 0.92f}};
        for (Vec2 tone : tones) {
            for (int i = 0; i < Row; i++) {
                const auto channel = [&](float shift) {
                    const float hue = std::fmod(i / static_cast<float>(Row) * 6 + shift, 6.0f);
                    // The strongest channel gets y, the weakest y * (1 - x). For i = 0 in the
                    // first row the shifts 5, 3 and 1 give 0.76, 0.532 and 0.532, a soft red.
                    return tone.y * (1 - tone.x * Clamp01(std::min(hue, 4 - hue)));
                };
                colors.push_back({channel(5), channel(3), channel(1)});
            }
        }
        // Row 2, column 7, which the circle would make a blue of about {0.29, 0.43, 0.56}.
        colors[55] = {0.22f, 0.49f, 0.46f}; // the first mate's: from behind he is no cop
        return colors;
    }();
    return all;
}

// Indices into Cloth(), so they must stay below 84.
const std::vector<int> CrowdTops{
    0, 0, 1, 1, 2, 4, 7, 15, 18, 21, 22, 24, 25, 26, 27, 28, 28, 29, 30, 33, 34, 35, 72, 73, 74, 76, 78, 80, 82},
    CrowdTrousers{6, 6, 9, 12, 12, 14, 14, 15, 15, 16, 17, 18, 18, 21, 22, 22}, CrowdSuits{9, 14, 15, 16, 22, 23},
    Shirts{0, 0, 1, 4, 4, 7, 72, 74, 78, 79}, RobberTops{36, 36, 37}, RobberTrousers{8, 11, 11, 12};

const Color Hair[] = {{0.06f, 0.05f, 0.048f}, {0.16f, 0.1f, 0.065f}, {0.3f, 0.18f, 0.09f}, {0.58f, 0.42f, 0.22f},
    {0.55f, 0.24f, 0.1f}, {0.66f, 0.66f, 0.65f}};
const Color Skin[] = {{0.93f, 0.75f, 0.64f}, {0.88f, 0.68f, 0.55f}, {0.8f, 0.59f, 0.43f}, {0.66f, 0.45f, 0.31f},
    {0.47f, 0.31f, 0.21f}, {0.35f, 0.225f, 0.155f}};
const Color Eyes[] = {{0.3f, 0.18f, 0.09f}, {0.16f, 0.1f, 0.06f}, {0.28f, 0.45f, 0.6f}, {0.3f, 0.44f, 0.3f},
    {0.42f, 0.32f, 0.16f}, {0.42f, 0.46f, 0.5f}};

}
