/*
 * Completes a lone plant or pot by building one mesh of both, with the pot at the origin and the
 * plant raised to stand in it. A pair counts as complete when the plant's position is close to
 * where the pot would hold it.
 */
#include "content/houses/potted_plants.h"

#include <algorithm>

namespace content::houses {

using game::HeistPropPlacement;

namespace {

constexpr int FirstPlant = 293, Tree = 397; // seven small plants, and one that nobody ever gave a pot
constexpr int Pots[] = {487, 489, 490, 491, 492, 493}, PlantPot = 492, TreePot = 490;
constexpr float Sunk = 0.83f; // of the pot's height: there a plant's foot is

bool IsPot(int model) { return std::find(std::begin(Pots), std::end(Pots), model) != std::end(Pots); }

bool Belong(const HeistPropPlacement &plant, const HeistPropPlacement &pot) {
    constexpr float Near = 0.05f; // metres
    // Pot 492 at scale 1 holds its plant 0.83 * 0.18 = 0.149 above its own position.
    const Vec3 foot = pot.position + Up * (Sunk * KindOf(pot.modelId).size.y * pot.scale.y);
    return IsPot(pot.modelId) && KindOf(plant.modelId).recipe == Recipe::Plant && Distance(plant.position, foot) < Near;
}

Mesh Scaled(int model, float size, float up) {
    Mesh mesh;
    // Scaled first and raised after, so that up itself is not scaled.
    mesh.Add(MakeShape(KindOf(model)).body, glm::translate(Mat4(1), Up * up) * glm::scale(Mat4(1), Vec3(size)));
    return mesh;
}

}

std::shared_ptr<Mesh> MissingHalf(const HeistPropPlacement &object, const game::HouseInteriorLayout &layout) {
    const ModelKind &kind = KindOf(object.modelId);
    const bool pot = IsPot(object.modelId);
    if (!pot && kind.recipe != Recipe::Plant) return nullptr;
    for (const HeistPropPlacement &other : layout.objects)
        if (pot ? Belong(other, object) : Belong(object, other)) return nullptr;
    auto whole = std::make_shared<Mesh>();
    if (pot) { // a plant twice as wide as its pot
        // Pot 487 gets plant 297, as 487 % 7 is 4.
        const int plant = FirstPlant + object.modelId % 7;
        const float size = 2 * kind.size.x / KindOf(plant).size.x;
        whole->Add(MakeShape(kind).body);
        whole->Add(Scaled(plant, size, Sunk * kind.size.y));
    } else {
        const int under = object.modelId == Tree ? TreePot : PlantPot;
        // Plant 293 gets pot 492 at 0.45 * 0.6 / 0.2 = 1.35 times its size, and is raised by
        // 0.202.
        const float size = 0.45f * kind.size.x / KindOf(under).size.x;
        whole->Add(Scaled(under, size, 0));
        whole->Add(Scaled(object.modelId, 1, Sunk * KindOf(under).size.y * size));
    }
    return whole;
}

}
