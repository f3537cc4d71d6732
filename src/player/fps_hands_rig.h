/*
 * Declares the component that poses the first-person arms and trims a body mesh to fit them.
 */
#pragma once

#include "core/game.h"

#include "engine/mesh.h"

namespace game {

/// The arms in the first-person view.
class FPSHandsRig : public Component {
public:
    Ref<SceneObject> fpsRigRoot, weaponMount;
    Ref<SkinnedRenderer> skin;
    // Matched by index: posOffsets[i] gives the pose for bones[i].
    std::vector<Ref<SceneObject>> bones, posOffsets;
    std::vector<int> handBoneIndices;
    std::vector<Mesh::Weights> boneWeights;
    // -1 until a vertex is examined, then 1, after which its vertexHandWeight is reused.
    std::vector<int> vertexChecked;
    std::vector<float> vertexHandWeight;
    float handWeightThreshold = 0.9f;

    void ApplyOffsets();
    std::shared_ptr<Mesh> DeleteUnnecessaryTris(std::shared_ptr<Mesh> mesh);

private:
    bool IsHandBone(int bone);
    bool IsHandVertex(std::size_t vertex);
    void OnLateFrame() override;
};

}
