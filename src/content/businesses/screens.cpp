/*
 * Paints one 256-pixel texture and wraps it in an unlit material: rows of coloured bars that pass
 * for code fill the left half, a bright and a dimmed lock the right.
 */
#include "content/businesses/prop_parts.h"
#include "engine/mesh.h"

namespace content {

std::shared_ptr<Material> CodeScreen() {
    // Allocated and never deleted, so nothing destroys it at exit; the initialiser runs once and
    // later calls share its material.
    static const auto &made = *new auto([] {
        constexpr int size = 256, half = size / 2;
        auto picture = std::make_shared<Texture>(size, size);
        city::Dice dice(2024);
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
                picture->SetPixel(x, y, {0.01f, 0.05f, 0.09f});
        const auto bar = [&](int left, int top, int width, int height, Color color) {
            for (int y = top; y < top + height; y++)
                for (int x = left; x < left + width; x++)
                    picture->SetPixel(x, y, color);
        };
        // Lines of code, the whole height long
        for (int y = 3; y < size; y += 8) {
            int x = 5 + 8 * dice.Below(4);
            while (x < half - 14) {
                const int word = dice.Between(4, 18);
                const Color tones[]{
                    {0.30f, 0.95f, 1}, {0.30f, 0.95f, 1}, {0.45f, 1, 0.55f}, {1, 1, 1}, {1, 0.72f, 0.30f}};
                // The cut keeps bars left of pixel 122: at x = 113, the last start the loop
                // allows, a word of 18 shrinks to 9.
                bar(x, y, std::min(word, half - 6 - x), 3, dice.Pick(tones));
                x += word + 4;
                if (dice.Chance(22)) break;
            }
        }
        // A lock, and the same without its light
        for (int i = 0; i < 2; i++) {
            // Both locks use the right half; the second starts 128 pixels further along y.
            const int left = half, top = i * half;
            const Color light = i == 0 ? Color{0.25f, 0.80f, 1} : Color{0.08f, 0.30f, 0.42f};
            bar(left + 38, top + 58, 52, 40, light);
            bar(left + 46, top + 34, 6, 26, light);
            bar(left + 76, top + 34, 6, 26, light);
            bar(left + 46, top + 30, 36, 6, light);
            // The keyhole has the background's colour, so it must be painted after the body it
            // cuts into.
            bar(left + 61, top + 70, 6, 16, {0.01f, 0.05f, 0.09f});
            bar(left + 14, top + 110, 100, 3, light);
            bar(left + 14, top + 12, 100, 3, light);
        }
        auto material = std::make_shared<Material>(Material::Kind::Unlit, Color{1.3f, 1.3f, 1.3f, 1}, picture);
        return material;
    }());
    return made;
}

}
