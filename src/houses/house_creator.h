#pragma once

#include "houses/house_object.h"

namespace game {

class HouseInterior;

/// Builds the insides of houses when they are needed. Lives in a scene of its own, with all it has built.
class HouseCreator : public Component {
public:
    static inline Ref<HouseCreator> Instance; // the first stays

    // Set with the scene
    std::vector<Template> models; // of house objects, by their number
    std::vector<std::shared_ptr<Material>> wallType1Materials, wallType2Materials, floorMaterials, ceilingMaterials,
        propsMaterials;
    std::shared_ptr<Material> windowsGlassMaterial;
    Template interiorRootTemplate; // with a HouseInterior

    std::vector<Ref<HouseInterior>> loadedInteriors; // by the house's number, with gaps

    void LoadInterior(int interiorId);
    bool IsInteriorLoaded(int interiorId) const;
    bool IsInteriorLoading(int interiorId) const;
    HouseInterior *Interior(int interiorId) const; // begun or complete, or none
    std::shared_ptr<Material> GetMaterial(HouseMaterialType type, int index) const;
    void AsignMpObjectsData(int interiorId);

private:
    void OnCreated() override;
    void OnDisabled() override;
};

}
