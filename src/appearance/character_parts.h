#pragma once

#include "appearance/generated_character_assets.h"

namespace game {

/// Pictures and meshes from which people are put together. The generator knows each by its place in `components`.
class RCC_Component : public Component {
public:
    int componentId = -1;
};

/// Pictures without a mesh: palettes and painted beards.
class RCC_TextureSet : public RCC_Component {
public:
    std::vector<AssetReferencePtr> texturesAssetReference;
};

/// What the second picture of a part is.
enum class TextureMode : int {
    Default = 0, // the palette's neutral colour
    Color = 1,   // the palette's colour that was chosen
    Detail = 2   // laid over the first by its alpha
};

enum class AdjustmentType : int { Location = 0, DeletePolys = 1 };

/// How a part is fitted to others that are worn with it.
struct MeshAdjustmentInfo {
    AdjustmentType adjustmentType = AdjustmentType::Location;
    std::vector<int> adjustmentForIds; // of parts that must all be worn; the first is the one it refers to
    int priority = 0;                  // only the highest that apply act, from 0 on
    Vec3 position = Zero, rotation = Zero, scale = One; // relative to that part
    std::vector<int> trisToDelete;                      // of that part's mesh
};

/// What one generation uses of a part.
class FinalMeshData {
public:
    static constexpr Vec4 Whole{0, 0, 1, 1}; // the full picture

    AssetReferencePtr meshReference;
    std::vector<AssetReferencePtr> textureReferences; // the part's picture, then its colour or mask
    std::vector<std::shared_ptr<Texture>> textures;   // once loaded, in the same order
    std::vector<Vec4> uvRects; // for each of them: left, bottom, width and height of what the part shows
    TextureMode mode = TextureMode::Default;
    Color tintColor = colors::White;
    std::string message; // for the menu: why the part was dropped. Outlives a reset.

    const std::shared_ptr<WornMesh> &GetMesh() const { return mesh; }
    void SetMesh(std::shared_ptr<WornMesh> to); // one use in the generator's cache
    void ClearMessage() { message.clear(); }
    void AddTexture(AssetReferencePtr reference, Vec4 rect = Whole);
    void Reset();

private:
    std::shared_ptr<WornMesh> mesh;
};

/// A head, a shirt, a hat: one thing that people wear or are made of.
class RCC_MeshInfo : public RCC_Component {
public:
    // Set with the scene
    bool fpsAvailable = false; // also seen in the first-person view
    AssetReferencePtr meshAssetReference;
    std::vector<AssetReferencePtr> texturesAssetReference; // choices name them by place
    std::vector<MeshAdjustmentInfo> adjustments;

    FinalMeshData finalMeshData;
    int assetsToLoad = 0, assetsLoaded = 0;
    Ref<RCC_MeshInfo> adjustmentTarget;
    bool transformAdjusted = false; // moved in this generation

    void LoadAddressables(GeneratedCharacterAssets &assets);
    bool AddressablesDoneLoading() const { return assetsLoaded == assetsToLoad; }

    // While a character is put together, its parts stand at the origin
    void SendToProcessingRoom();
    bool ApplyAdjustments(const std::vector<Ref<RCC_MeshInfo>> &parts); // true: triangles were taken away
    void ApplyTransformToMesh();
    bool ApplyTransformToMesh(std::vector<Vec3> &vertices, int start, int end) const; // true: they were moved
    void RemoveAdjustments();
    void Reset(); // answers that are still on their way count no more

private:
    void OnMeshLoaded(const std::shared_ptr<WornMesh> &loaded);
    void OnTextureLoaded(std::size_t index, std::shared_ptr<Texture> loaded);
    void MoveTo(const MeshAdjustmentInfo &adjustment, SceneObject &reference);

    Vec3 savedPosition = Zero, savedScale = Zero; // no scale: nothing is saved
    Quat savedRotation = NoRotation;
    Ref<SceneObject> savedParent;
    int loading = 0; // counts the generations
};

}
