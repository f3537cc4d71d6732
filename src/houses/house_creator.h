#pragma once

#include "houses/house_object.h"

namespace game {

class HouseInterior;

/// What makes one house differ from the next.
class HouseStyle {
public:
    virtual ~HouseStyle() = default;
    virtual std::shared_ptr<Material> Paint(const std::shared_ptr<Material> &material, int house) = 0;
    virtual void Dress(HouseObject &object, int house) = 0; // has just been placed
    virtual void Finish(HouseInterior &house) = 0;          // all stands
};

/// Builds the insides of houses when they are needed. Lives in a scene of its own, with all it has built.
class HouseCreator : public Component {
public:
    static inline Ref<HouseCreator> Instance; // the first stays

    // Set with the scene
    std::vector<Template> models; // of house objects, by their number
    std::vector<std::shared_ptr<Material>> wallType1Materials, wallType2Materials, floorMaterials, ceilingMaterials,
        propsMaterials;
    std::shared_ptr<Material> windowsGlassMaterial;
    Template interiorRootTemplate;     // with a HouseInterior
    std::shared_ptr<HouseStyle> style; // none: all look alike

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
