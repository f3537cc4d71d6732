/*
 * Supplies the materials and the even lightmaps that insides are drawn with. Both are made on
 * first use and then shared, so a change to one shows wherever it is used.
 */
#include "content/businesses/prop_parts.h"

#include "content/businesses/inside.h"
#include "content/businesses/pictures.h"
#include "engine/graphics.h"

#include <algorithm>

namespace content {

std::vector<std::shared_ptr<Material>> InsideMaterials() {
    // Never deleted, so it outlives whatever still draws at exit. Callers get a new vector, but
    // the same materials.
    static const auto &made = *new auto([] {
        const std::shared_ptr<Texture> picture = PaintPictures();
        constexpr float brighter = 1.3703f; // twice as bright as what vertices can hold
        const auto make = [&](Material::Kind kind, Color color, float shine) {
            auto material = std::make_shared<Material>(kind, color, picture);
            material->shine = shine;
            return material;
        };
        auto glass = make(Material::Kind::Transparent, {}, 0.3f);
        glass->twoSided = true;
        // The order is the contract with the mesh's parts: plain, polished, glowing, glass.
        return std::vector{make(Material::Kind::Lit, {brighter, brighter, brighter, 1}, 0),
            make(Material::Kind::Lit, {brighter, brighter, brighter, 1}, 0.38f),
            make(Material::Kind::Unlit, {1.15f, 1.15f, 1.15f, 1}, 0), glass};
    }());
    return made;
}

/// One even tone: the painted light says the rest.
static std::shared_ptr<Texture> Even(float tone) {
    return std::make_shared<Texture>(
        2, 2, std::vector<std::uint8_t>(2 * 2 * 4, static_cast<std::uint8_t>(tone * 255)), true, false);
}

int InsideLight(bool closed) {
    static const auto &shops = *new auto(Even(1)), &insides = *new auto(Even(0.674f)); // 0.42 of the light
    auto &pictures = Environment::Get().lightmaps;
    const std::shared_ptr<Texture> &wanted = closed ? insides : shops;
    // Looks for the same texture, not an equal one, and appends it if absent. The number holds
    // only while the entries before it stay in place.
    auto found = std::find(pictures.begin(), pictures.end(), wanted);
    if (found == pictures.end()) found = pictures.insert(pictures.end(), wanted);
    return static_cast<int>(found - pictures.begin());
}

}
