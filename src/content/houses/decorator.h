#pragma once

#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "content/houses/surfaces.h"
#include "houses/house_creator.h"
#include "houses/house_interior_layout.h"

#include <map>
#include <optional>

namespace content::houses {

using namespace game;

/// Gives every house its owner's taste: woods, cloths and walls, and how worn they are.
class Decorator : public HouseStyle {
public:
    /// Fills the creator's lists of materials.
    Decorator(HouseCreator &creator, const Surfaces &surfaces);

    std::shared_ptr<Material> Paint(const std::shared_ptr<Material> &material, int house) override;
    void Dress(HouseObject &object, int house) override;
    void Finish(HouseInterior &house) override;

    std::shared_ptr<Material> Furniture(int house); // for what is not in the lists

private:
    std::shared_ptr<Mesh> Papered(const HouseObject &object, Color color);
    void CutForStairs(HouseObject &object, const Plan &plan);
    bool CutOpenings(HouseObject &object, const HouseInteriorLayout &layout, const Plan &plan);
    void Rebuild(HouseObject &object, Shape shape);
    void LayFloor(HouseObject &object);
    bool CloseWindow(HouseObject &object, int house);
    void PaperWall(HouseObject &object, int house);
    void PutOnLowboard(HouseObject &object);
    int Usual(int house, Recipe recipe);
    std::shared_ptr<Material> MainFloor(int house);
    const std::map<int, std::optional<Pose>> &Elsewhere(int house);

    std::map<int, std::weak_ptr<Material>> furniture, mainFloors; // by house, as long as it stands
    std::map<int, std::map<int, std::optional<Pose>>> elsewhere;  // by house, then by object
    std::map<std::pair<int, std::uint32_t>, std::weak_ptr<Mesh>> papered;
    std::map<std::pair<int, Recipe>, int> usual;
    std::vector<std::shared_ptr<Material>> papers, tiles, floors, props;
    std::shared_ptr<Texture> glows;
};

}
