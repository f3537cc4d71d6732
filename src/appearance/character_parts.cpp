/*
 * Prepares one part of a character for a generation: loads its mesh and pictures, fits it to the
 * other worn parts and puts it back afterwards. LoadAddressables asks for the assets and counts
 * the answers until AddressablesDoneLoading holds. SendToProcessingRoom has to come before
 * ApplyAdjustments, and ApplyTransformToMesh before RemoveAdjustments, because these steps hand on
 * the object's pose and its saved home. FinalMeshData holds what the generation uses; its mesh
 * counts as one use in the generator's cache until SetMesh or Reset lets it go.
 */
#include "appearance/character_parts.h"

#include "appearance/character_generator.h"

#include <algorithm>

namespace game {

// What one generation uses

void FinalMeshData::SetMesh(std::shared_ptr<WornMesh> to) {
    // Without this, setting the same mesh again could release its last use before the new one is
    // added.
    if (to == mesh) return;
    if (CharacterGenerator *generator = CharacterGenerator::Instance.Get()) {
        if (mesh) generator->cache.ReleaseMesh(mesh);
        if (to) generator->cache.AddMesh(to);
    }
    mesh = std::move(to);
}

// Both lists grow together, so index i means the same picture in each. LoadAddressables makes the
// matching slots in textures.
void FinalMeshData::AddTexture(AssetReferencePtr reference, Vec4 rect) {
    textureReferences.push_back(std::move(reference));
    uvRects.push_back(rect);
}

void FinalMeshData::Reset() {
    // Goes through SetMesh, not a plain assignment, so that the use in the cache is given back.
    SetMesh(nullptr);
    meshReference = nullptr;
    textureReferences.clear();
    textures.clear();
    uvRects.clear();
    mode = TextureMode::Default;
    tintColor = colors::White;
}

// Loading

void RCC_MeshInfo::LoadAddressables(GeneratedCharacterAssets &assets) {
    AddressablesManager *loader = AddressablesManager::Instance.Get();
    if (!loader) return;
    // The mesh is the one on top: a part with 2 pictures waits for 3 answers.
    assetsToLoad = static_cast<int>(finalMeshData.textureReferences.size()) + 1;
    assetsLoaded = 0;
    // Each request keeps the number of its generation. A later load or Reset raises loading, so a
    // late answer finds another number and is dropped.
    const auto current = [self = Ref(*this), now = ++loading] { return self && self->loading == now; };
    if (!finalMeshData.meshReference) finalMeshData.meshReference = meshAssetReference;
    assets.AddMeshReference(finalMeshData.meshReference);
    loader->LoadAddressable<WornMesh>(finalMeshData.meshReference, [=, this](std::shared_ptr<WornMesh> mesh) {
        if (current()) OnMeshLoaded(mesh);
    });
    finalMeshData.textures.assign(finalMeshData.textureReferences.size(), nullptr);
    for (std::size_t i = 0; i < finalMeshData.textures.size(); ++i) {
        assets.AddTextureReference(finalMeshData.textureReferences[i]);
        loader->LoadAddressable<Texture>(
            finalMeshData.textureReferences[i], [=, this](std::shared_ptr<Texture> texture) {
                if (current()) OnTextureLoaded(i, std::move(texture));
            });
    }
}

/// The part's own copy: adjustments never touch what others wear.
void RCC_MeshInfo::OnMeshLoaded(const std::shared_ptr<WornMesh> &loaded) {
    // A mesh that did not arrive is not counted, so AddressablesDoneLoading stays false.
    if (!loaded || finalMeshData.GetMesh()) return;
    finalMeshData.SetMesh(std::make_shared<WornMesh>(*loaded));
    ++assetsLoaded;
}

void RCC_MeshInfo::OnTextureLoaded(std::size_t index, std::shared_ptr<Texture> loaded) {
    if (finalMeshData.textures[index]) return;
    finalMeshData.textures[index] = std::move(loaded);
    ++assetsLoaded;
}

void RCC_MeshInfo::Reset() {
    ++loading;
    finalMeshData.Reset();
}

// Fitting it to the others

void RCC_MeshInfo::SendToProcessingRoom() {
    // Call it once per RemoveAdjustments: a second call in between would save the origin as the
    // part's home.
    SceneObject &object = Object();
    savedPosition = object.Position();
    savedRotation = object.Rotation();
    savedScale = object.LocalScale();
    savedParent = object.Parent();
    object.SetPose(Zero, NoRotation);
    object.SetLocalScale(One);
    transformAdjusted = false;
}

// Finds the highest priority that applies, then carries out each adjustment of that priority. With
// priorities 0, 2 and 5, where a part needed for 5 is not worn, only 2 acts.
bool RCC_MeshInfo::ApplyAdjustments(const std::vector<Ref<RCC_MeshInfo>> &parts) {
    const auto worn = [&](int id) {
        return std::any_of(
            parts.begin(), parts.end(), [id](const auto &part) { return part && part->componentId == id; });
    };
    const auto applies = [&](const MeshAdjustmentInfo &one) {
        return std::all_of(one.adjustmentForIds.begin(), one.adjustmentForIds.end(), worn);
    };
    int best = 0;
    for (const MeshAdjustmentInfo &one : adjustments)
        if (one.priority > best && applies(one)) best = one.priority;

    bool deleted = false;
    for (const MeshAdjustmentInfo &one : adjustments) {
        if (one.priority != best || !applies(one)) continue;
        auto *reference = static_cast<RCC_MeshInfo *>(
            CharacterGenerator::Instance->components.at(static_cast<std::size_t>(one.adjustmentForIds.at(0))).Get());
        adjustmentTarget = reference;
        if (one.adjustmentType == AdjustmentType::Location) {
            MoveTo(one, reference->Object());
            continue;
        }
        const std::shared_ptr<WornMesh> &mesh = reference->finalMeshData.GetMesh();
        std::vector<std::uint32_t> &corners = mesh->parts.at(0);
        for (int triangle : one.trisToDelete) {
            const std::size_t first = static_cast<std::size_t>(triangle) * 3;
            // Three equal corners make a triangle without area, which is not drawn. Number 5 turns
            // indices 15, 16 and 17 into the value at 15; as the list keeps its length, the other
            // triangle numbers stay right.
            corners.at(first + 1) = corners.at(first + 2) = corners[first];
        }
        mesh->Changed();
        deleted = true;
    }
    return deleted;
}

void RCC_MeshInfo::MoveTo(const MeshAdjustmentInfo &adjustment, SceneObject &reference) {
    // The adjustment's numbers are relative to the reference, so it is the parent while they are
    // set.
    Object().SetParent(&reference);
    Object().SetLocalPose(adjustment.position, FromAngles(adjustment.rotation));
    Object().SetLocalScale(adjustment.scale);
    Object().SetParent(savedParent.Get());
    transformAdjusted = true;
}

// Works on start up to but not including end, scaling first, then turning, then moving: (1, 0, 0)
// with scale 2, no turn and position (0, 1, 0) becomes (2, 1, 0).
bool RCC_MeshInfo::ApplyTransformToMesh(std::vector<Vec3> &vertices, int start, int end) const {
    if (!transformAdjusted) return false;
    const Vec3 position = Object().Position(), scale = Object().LocalScale();
    const Quat rotation = Object().Rotation();
    for (int i = start; i < end; ++i) {
        Vec3 &vertex = vertices[static_cast<std::size_t>(i)];
        vertex = rotation * (vertex * scale) + position;
    }
    return true;
}

void RCC_MeshInfo::ApplyTransformToMesh() {
    const std::shared_ptr<WornMesh> &mesh = finalMeshData.GetMesh();
    if (ApplyTransformToMesh(mesh->positions, 0, static_cast<int>(mesh->positions.size()))) mesh->Changed();
}

void RCC_MeshInfo::RemoveAdjustments() {
    // A zero scale means that nothing is saved, so a repeated call leaves the object where it is.
    if (SquaredLength(savedScale) < 1e-10f) return;
    Object().SetPose(savedPosition, savedRotation);
    Object().SetLocalScale(savedScale);
    savedScale = Zero;
}

}
