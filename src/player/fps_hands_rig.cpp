/*
 * Cuts a body mesh down to the triangles of the arms, and late in each frame poses the bones from
 * a parallel list of offset objects. DeleteUnnecessaryTris fills the per-vertex tables that
 * IsHandVertex works on, so it has to prepare them before the first vertex is tested.
 */
#include "player/fps_hands_rig.h"

#include "engine/graphics.h"

namespace game {

void FPSHandsRig::OnLateFrame() { ApplyOffsets(); }

void FPSHandsRig::ApplyOffsets() {
    for (std::size_t i = 0; i < bones.size() && i < posOffsets.size(); ++i)
        bones[i]->SetPose(posOffsets[i]->Position(), posOffsets[i]->Rotation());
}

/// Keeps of a whole body what the first-person view shows.
std::shared_ptr<Mesh> FPSHandsRig::DeleteUnnecessaryTris(std::shared_ptr<Mesh> mesh) {
    // Works on a copy, so the mesh passed in keeps its triangles. Vertices are not removed, which
    // keeps the remaining indices and the bone weights valid.
    auto hands = std::make_shared<Mesh>(*mesh);
    boneWeights = hands->weights;
    vertexChecked.assign(hands->positions.size(), -1);
    vertexHandWeight.assign(hands->positions.size(), 0);
    handBoneIndices.clear();
    for (std::vector<std::uint32_t> &part : hands->parts) {
        std::vector<std::uint32_t> kept;
        for (std::size_t i = 0; i + 2 < part.size(); i += 3)
            if (IsHandVertex(part[i]) && IsHandVertex(part[i + 1]) && IsHandVertex(part[i + 2]))
                kept.insert(kept.end(), {part[i], part[i + 1], part[i + 2]});
        part = std::move(kept);
    }
    hands->Changed();
    return hands;
}

bool FPSHandsRig::IsHandVertex(std::size_t vertex) {
    float &weight = vertexHandWeight.at(vertex);
    if (vertexChecked[vertex] == -1) {
        vertexChecked[vertex] = 1;
        const Mesh::Weights &influences = boneWeights.at(vertex);
        // Adding stops at the threshold. With 0.9, hand shares of 0.6 and 0.35 make 0.95 and pass;
        // 0.6 and 0.2 make 0.8 and fail.
        for (std::size_t i = 0; i < influences.bones.size() && weight < handWeightThreshold; ++i)
            if (influences.shares[i] > 0 && IsHandBone(influences.bones[i])) weight += influences.shares[i];
    }
    return weight >= handWeightThreshold;
}

bool FPSHandsRig::IsHandBone(int bone) {
    if (handBoneIndices.empty()) {
        for (const Ref<SceneObject> &hand : bones) {
            const auto found = std::find(skin->bones.begin(), skin->bones.end(), hand);
            handBoneIndices.push_back(found == skin->bones.end() ? 0 : static_cast<int>(found - skin->bones.begin()));
        }
    }
    return std::find(handBoneIndices.begin(), handBoneIndices.end(), bone) != handBoneIndices.end();
}

}
