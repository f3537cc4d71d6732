/*
 * Keeps the books on generated meshes, textures and materials, and holds what one character got.
 * The cache has one list entry for each use; ReleaseAll gives back one entry for each thing the
 * character holds, and Clean rebuilds the lists from the characters the manager knows. References
 * to loaded assets are counted apart, by the loader, and go back through ReleaseAssetReferences.
 * RectOf and SamePlaces answer where pictures lie on a sheet, so that a mesh and a sheet made for
 * different characters can be matched.
 */
#include "appearance/generated_character_assets.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "player/character_info.h"

#include <algorithm>

namespace game {

// Counting

namespace {

// Takes out a single entry, since other users of the same object have their own. One that is not
// listed is passed over, which can happen after Clean.
template <class T> void RemoveOne(std::vector<std::shared_ptr<T>> &uses, const std::shared_ptr<T> &one) {
    const auto found = std::find(uses.begin(), uses.end(), one);
    if (found != uses.end()) uses.erase(found);
}

/// Returns how many are used no more.
template <class T> int Renew(std::vector<std::shared_ptr<T>> &uses, std::vector<std::shared_ptr<T>> now) {
    // Must run before the old list is replaced. It counts entries, not objects: a mesh listed
    // twice and now worn by nobody gives 2, while one that went from three uses to one gives 0.
    const auto dropped = std::count_if(
        uses.begin(), uses.end(), [&](const auto &one) { return std::find(now.begin(), now.end(), one) == now.end(); });
    uses = std::move(now);
    return static_cast<int>(dropped);
}

}

void CharacterGeneratorCache::AddMesh(const std::shared_ptr<Mesh> &mesh) { meshes.push_back(mesh); }
void CharacterGeneratorCache::AddTexture(const std::shared_ptr<Texture> &texture) { textures.push_back(texture); }
void CharacterGeneratorCache::AddMaterial(const std::shared_ptr<Material> &material) { materials.push_back(material); }
void CharacterGeneratorCache::ReleaseMesh(const std::shared_ptr<Mesh> &mesh) { RemoveOne(meshes, mesh); }
void CharacterGeneratorCache::ReleaseTexture(const std::shared_ptr<Texture> &texture) { RemoveOne(textures, texture); }
void CharacterGeneratorCache::ReleaseMaterial(const std::shared_ptr<Material> &material) {
    RemoveOne(materials, material);
}

void CharacterGeneratorCache::Clean() {
    std::vector<std::shared_ptr<Mesh>> newMeshes;
    std::vector<std::shared_ptr<Texture>> newTextures;
    std::vector<std::shared_ptr<Material>> newMaterials;
    // Without a manager the new lists stay empty and every count is dropped.
    if (const CharactersManager *manager = CharactersManager::Instance.Get()) {
        for (const Ref<CharacterInfo> &character : manager->characters) {
            if (!character || !character->generatedData) continue;
            const GeneratedCharacterAssets &worn = *character->generatedData;
            newMeshes.insert(newMeshes.end(), worn.meshes.begin(), worn.meshes.end());
            // The hands share the list of the other meshes, as ReleaseAll gives them back through
            // the same ReleaseMesh.
            if (worn.handsMesh) newMeshes.push_back(worn.handsMesh);
            newTextures.insert(newTextures.end(), worn.textures.begin(), worn.textures.end());
            newMaterials.insert(newMaterials.end(), worn.materials.begin(), worn.materials.end());
        }
    }
    const int meshesDropped = Renew(meshes, std::move(newMeshes)),
              texturesDropped = Renew(textures, std::move(newTextures)),
              materialsDropped = Renew(materials, std::move(newMaterials));
    Log::Info("CharacterGeneratorCache clean results: -{} meshes, -{} textures, -{} materials.", meshesDropped,
        texturesDropped, materialsDropped);
}

// The sheet

Vec4 TextureAtlas::RectOf(const AssetReferencePtr &reference) const {
    const auto found = std::find(textureReferences.begin(), textureReferences.end(), reference);
    if (found == textureReferences.end())
        throw std::runtime_error("The sheet lacks the picture " + (reference ? reference->key : "none"));
    // Rects and references run in parallel, so the place in one list is the place in the other.
    return rects[static_cast<std::size_t>(found - textureReferences.begin())];
}

// One character's

void GeneratedCharacterAssets::AddMeshReference(const AssetReferencePtr &reference) {
    // Kept twice: this list stays for comparing after the loader's count has been given back, the
    // other says what is still to be given back.
    meshReferences.push_back(reference);
    heldReferences.push_back(reference);
}

void GeneratedCharacterAssets::AddTextureReference(const AssetReferencePtr &reference) {
    textureReferences.push_back(reference);
    heldReferences.push_back(reference);
}

void GeneratedCharacterAssets::ReleaseAssetReferences() {
    // The list is emptied before the first release, so a second call finds nothing and no
    // reference is given back twice.
    for (const AssetReferencePtr &reference : std::exchange(heldReferences, {}))
        if (reference) Tell(&AddressablesManager::ReleaseAddressable, reference);
}

void GeneratedCharacterAssets::ReleaseAll() {
    data.clear();
    // The destructor comes here too, perhaps after the generator has gone; then there is no cache
    // left to tell. The uses are given back before the lists below are cleared, as those lists say
    // what to give back.
    if (CharacterGenerator *generator = CharacterGenerator::Instance.Get()) {
        for (const auto &material : materials)
            generator->cache.ReleaseMaterial(material);
        for (const auto &mesh : meshes)
            generator->cache.ReleaseMesh(mesh);
        for (const auto &texture : textures)
            generator->cache.ReleaseTexture(texture);
        if (handsMesh) generator->cache.ReleaseMesh(handsMesh);
    }
    materials.clear();
    meshes.clear();
    textures.clear();
    uvRects.clear();
    atlas = nullptr;
    handsMesh = nullptr;
    ReleaseAssetReferences();
    meshReferences.clear();
    textureReferences.clear();
}

// The pictures themselves may differ, say in colour; what counts is that the meshes, the shown
// parts and the places on the sheet agree, and that both have a sheet or neither has.
bool GeneratedCharacterAssets::SamePlaces(const GeneratedCharacterAssets &other) const {
    if (meshReferences != other.meshReferences || uvRects != other.uvRects || !atlas != !other.atlas) return false;
    if (textureReferences.size() != other.textureReferences.size()) return false;
    // Pictures are compared by their position in the list, so both must have been added in the
    // same order. Without sheets their number is enough.
    for (std::size_t i = 0; atlas && i < textureReferences.size(); ++i)
        if (atlas->RectOf(textureReferences[i]) != other.atlas->RectOf(other.textureReferences[i])) return false;
    return true;
}

}
