#pragma once

#include "appearance/customizations.h"

namespace game {

class RCCM_HairStyleSelect;
class RCCM_SkinToneSelect;

// Rules about parts that are worn together. They act in the order in which they stand among the choices.

/// What cannot be worn with a part is dropped, and the menu says why.
class RCCM_Incompatibilities : public RCCM_Customization {
public:
    std::vector<Ref<RCC_MeshInfo>> incompatibleMeshes;
    std::string message;

    void ApplyCustomizations(RCC_MeshInfo *target) override;
};

/// Exchanges parts for others, as hair for hair under a hat.
class RCCM_MeshReplace : public RCCM_Customization {
public:
    std::vector<Ref<RCC_MeshInfo>> toReplace, replaceWith; // in pairs; none: the part just goes
    std::vector<Ref<RCC_MeshInfo>> haveMeshCondition;      // at least one of these must be worn; empty: always
    bool addressableOnly = false;                          // the part stays and takes only the other's mesh

    void ApplyCustomizations(RCC_MeshInfo *target) override;
};

/// The neck below a motorcycle helmet has the skin of the head that it covers.
class RCCM_MotoHelmetNeck : public RCCM_Customization {
public:
    Ref<RCC_MeshInfo> skinTarget;
    Ref<RCCM_SkinToneSelect> skinTones;
    Ref<RCCM_HairStyleSelect> hairStyles;

    void ApplyCustomizations(RCC_MeshInfo *target) override;
};

}
