#pragma once

#include "core/addressables_manager.h"

#include "engine/mesh.h"

namespace game {

/// A mesh that people wear, with the same thing in fewer triangles for the distance and in more for the player's own
/// eyes. Small things have no far form.
class WornMesh : public Mesh {
public:
    std::shared_ptr<Mesh> farForm, closeForm;
};

/// Counts who uses the meshes, sheets and materials that were made for people. Each lasts as long as its last user.
class CharacterGeneratorCache {
public:
    // One entry for each use
    std::vector<std::shared_ptr<Mesh>> meshes;
    std::vector<std::shared_ptr<Texture>> textures;
    std::vector<std::shared_ptr<Material>> materials;

    void AddMesh(const std::shared_ptr<Mesh> &mesh);
    void AddTexture(const std::shared_ptr<Texture> &texture);
    void AddMaterial(const std::shared_ptr<Material> &material);
    void ReleaseMesh(const std::shared_ptr<Mesh> &mesh);
    void ReleaseTexture(const std::shared_ptr<Texture> &texture);
    void ReleaseMaterial(const std::shared_ptr<Material> &material);
    void Clean(); // counts anew what live characters wear, and drops the rest
};

/// One sheet with the pictures of all parts.
struct TextureAtlas {
    std::vector<Vec4> rects; // of each picture: left, bottom, width and height, as shares of the sheet
    std::shared_ptr<Texture> texture;
    std::vector<AssetReferencePtr> textureReferences; // which pictures these are

    Vec4 RectOf(const AssetReferencePtr &reference) const; // throws when it has no such picture
};

/// What was made for one character's look, and from what.
class GeneratedCharacterAssets {
public:
    GeneratedCharacterAssets() = default;
    GeneratedCharacterAssets(const GeneratedCharacterAssets &) = delete;
    ~GeneratedCharacterAssets() { ReleaseAll(); }

    std::vector<int> data; // the look; element 0 is the skeleton's kind
    bool combined = false; // one mesh with one sheet

    // One use each
    std::vector<std::shared_ptr<WornMesh>> meshes; // one for each renderer
    std::vector<std::shared_ptr<Texture>> textures;
    std::vector<std::shared_ptr<Material>> materials;
    std::shared_ptr<Mesh> handsMesh; // for the first-person view
    std::shared_ptr<TextureAtlas> atlas;

    // What it was made from, only to compare with
    std::vector<AssetReferencePtr> meshReferences, textureReferences;
    std::vector<Vec4> uvRects;                     // what is shown of each picture
    std::vector<AssetReferencePtr> heldReferences; // of which the loader counts this user

    /// One that is being loaded for it.
    void AddMeshReference(const AssetReferencePtr &reference);
    void AddTextureReference(const AssetReferencePtr &reference);
    void ReleaseAssetReferences();
    void ReleaseAll();

    /// Whether a mesh made for one shows the right places of the other's sheet.
    bool SamePlaces(const GeneratedCharacterAssets &other) const;
};

}
