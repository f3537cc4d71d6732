/*
 * Joins a character's current parts into one mesh that needs a single sheet of pictures.
 * CombineTextures gathers each loaded picture once and Pack lays them out; CombineMeshesStep then
 * passes over the parts several times, adding their vertices, moving their texture places onto the
 * sheet and transforming their positions. Its progress lives in combineStep, combineMeshIndex and
 * vertexStart, so the work can be spread over many calls, during which the parts and their order
 * must not change. TakeCombinedMesh hands over the result and resets that state for the next mesh.
 */
#include "appearance/character_generator.h"
#include "appearance/character_parts.h"

#include <algorithm>
#include <bit>
#include <numeric>

namespace game {

// One sheet from all pictures

namespace {

constexpr int MostWidth = 2048, MostSmallerForms = 3; // more would mix neighbours

/// Puts pictures side by side in rows of that width, in the given order; returns the height they take.
int FillRows(const std::vector<std::shared_ptr<Texture>> &pictures, const std::vector<int> &order, int width,
    std::vector<glm::ivec2> &corners) {
    glm::ivec2 at{0, 0};
    int row = 0;
    for (int i : order) {
        const Texture &picture = *pictures[static_cast<std::size_t>(i)];
        // A picture that would stick out starts a new row below the tallest of this one. With
        // width 512, pictures of 256x256, 256x128 and 128x128 land at (0, 0), (256, 0) and (0,
        // 256), and the height is 256 + 128 = 384.
        if (at.x + picture.Width() > width) at = {0, at.y + row}, row = 0;
        // Stored under the picture's own number, not its turn, so the corners stay parallel to the
        // pictures.
        corners[static_cast<std::size_t>(i)] = at;
        at.x += picture.Width();
        row = std::max(row, picture.Height());
    }
    return at.y + row;
}

/// The tallest first, on the smallest sheet that holds them.
void Pack(const std::vector<std::shared_ptr<Texture>> &pictures, TextureAtlas &atlas) {
    std::vector<int> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    const auto picture = [&](int i) -> const Texture & { return *pictures[static_cast<std::size_t>(i)]; };
    // With falling heights the first picture of a row sets its height and little is wasted. Equal
    // heights keep their order, so the same sizes in the same order give the same places, which
    // SamePlaces looks for.
    std::stable_sort(
        order.begin(), order.end(), [&](int a, int b) { return picture(a).Height() > picture(b).Height(); });
    std::vector<glm::ivec2> corners(pictures.size());
    int width = 1, height = 0;
    // Starting from the widest picture, rounded up to a power of two, each picture fits into a
    // row.
    for (const auto &one : pictures)
        width = std::max(width, static_cast<int>(std::bit_ceil(static_cast<unsigned>(one->Width()))));
    // Doubles the width until the sheet is no taller than wide. The three pictures above need 512
    // rows at width 256, which is too tall; at 512 their 384 rows round up to 512 and it stops.
    // From MostWidth on the height is taken as it comes.
    for (;; width *= 2) {
        height = static_cast<int>(std::bit_ceil(static_cast<unsigned>(FillRows(pictures, order, width, corners))));
        if (height <= width || width >= MostWidth) break;
    }
    for (std::size_t i = 0; i < pictures.size(); i++) {
        const int across = pictures[i]->Width(), up = pictures[i]->Height();
        // Corners count from the first pixel row, rects from the opposite edge, hence the
        // subtraction. On that 512x512 sheet the 256x128 picture at (256, 0) gets (0.5, 0.75, 0.5,
        // 0.25).
        atlas.rects.push_back(
            Vec4(corners[i].x, height - corners[i].y - up, across, up) / Vec4(width, height, width, height));
    }
    // Captures copies, so it holds the pictures and corners itself and may run after this function
    // has returned. Space that no picture covers stays opaque white.
    const auto draw = [=] {
        std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4, 255);
        for (std::size_t i = 0; i < pictures.size(); i++) {
            const Texture &from = *pictures[i];
            for (int y = 0; y < from.Height(); y++)
                std::copy_n(from.Pixels().begin() + static_cast<std::ptrdiff_t>(y) * from.Width() * 4, from.Width() * 4,
                    pixels.begin() + (static_cast<std::ptrdiff_t>(corners[i].y + y) * width + corners[i].x) * 4);
        }
        return pixels;
    };
    atlas.texture = std::make_shared<Texture>(width, height, draw, true, false);
    atlas.texture->smallerForms = MostSmallerForms;
    atlas.texture->keepsPixels = false;
}

/// Seen from afar, by everybody else, and by the player on his own arms.
const Mesh *FarFormOf(const RCC_MeshInfo &part) { return part.finalMeshData.GetMesh()->farForm.get(); }
// Without a finer form the ordinary mesh serves for the hands.
const Mesh *CloseFormOf(const RCC_MeshInfo &part) {
    const std::shared_ptr<WornMesh> &mesh = part.finalMeshData.GetMesh();
    return mesh->closeForm ? mesh->closeForm.get() : mesh.get();
}

/// Places on the part's pictures become places on the sheet, so far inside that smaller forms mix no neighbours in.
void PlaceOnSheet(const RCC_MeshInfo &part, const TextureAtlas &atlas, Mesh &mesh, std::size_t start, std::size_t end) {
    const FinalMeshData &data = part.finalMeshData;
    mesh.lightmapPlaces.resize(mesh.places.size());
    // The second picture starts from the same original places, so they are copied before the loop
    // overwrites them for the first.
    if (data.uvRects.size() > 1)
        std::copy(mesh.places.begin() + static_cast<std::ptrdiff_t>(start),
            mesh.places.begin() + static_cast<std::ptrdiff_t>(end),
            mesh.lightmapPlaces.begin() + static_cast<std::ptrdiff_t>(start));
    for (std::size_t picture = 0; picture < std::min<std::size_t>(data.uvRects.size(), 2); ++picture) {
        // Each picture of the part must be on the sheet; RectOf throws otherwise.
        const Vec4 shown = data.uvRects[picture], sheet = atlas.RectOf(data.textureReferences.at(picture));
        const Vec2 pixels(atlas.texture->Width(), atlas.texture->Height());
        // 1 << 2 gives 4 pixels, half of the 8 that one pixel of the third smaller form covers.
        // Half the picture's size is the limit, or low would pass high on tiny pictures and the
        // clamp would have no valid range.
        const Vec2 margin = glm::min(Vec2(1 << (MostSmallerForms - 1)) / pixels, Vec2(sheet.z, sheet.w) * 0.5f);
        const Vec2 low = Vec2(sheet) + margin, high = Vec2(sheet) + Vec2(sheet.z, sheet.w) - margin;
        std::vector<Vec2> &places = picture == 0 ? mesh.places : mesh.lightmapPlaces;
        for (std::size_t i = start; i < end; ++i)
            places[i] = glm::clamp(
                (places[i] * Vec2(shown.z, shown.w) + Vec2(shown)) * Vec2(sheet.z, sheet.w) + Vec2(sheet), low, high);
    }
}

}

/// None when there are fewer than two pictures.
std::shared_ptr<TextureAtlas> CharacterGenerator::CombineTextures() const {
    auto atlas = std::make_shared<TextureAtlas>();
    std::vector<std::shared_ptr<Texture>> pictures;
    for (const Ref<RCC_MeshInfo> &part : currentMeshes) {
        const FinalMeshData &data = part->finalMeshData;
        for (std::size_t i = 0; i < data.textureReferences.size(); ++i) {
            const AssetReferencePtr &reference = data.textureReferences[i];
            // Parts that share a picture share its place too.
            const bool known = std::find(atlas->textureReferences.begin(), atlas->textureReferences.end(), reference) !=
                               atlas->textureReferences.end();
            if (known || !data.textures[i]) continue;
            // Both lists grow together, and Pack adds its rects in this order; RectOf depends on
            // it.
            atlas->textureReferences.push_back(reference);
            pictures.push_back(data.textures[i]);
        }
    }
    if (pictures.size() < 2) return nullptr;
    Pack(pictures, *atlas);
    return atlas;
}

// One mesh from all parts

/// One slice: a part is added, placed on the sheet or moved. All of them when it is urgent.
void CharacterGenerator::CombineMeshesStep(const TextureAtlas &atlas, bool fast) {
    const bool hands = stage == GenerationStage::FPSHandsCombine;
    const auto formOf = [&](const RCC_MeshInfo &part) {
        return hands ? CloseFormOf(part) : static_cast<const Mesh *>(part.finalMeshData.GetMesh().get());
    };
    // Made by the first step and kept between calls until ResetCombine lets go of it.
    if (!combinedMesh) combinedMesh = std::make_shared<WornMesh>();
    const auto step = [&] {
        if (combineStep == MeshCombineStep::Saving) {
            if (!hands) combinedMesh->farForm = CombineFarForm(atlas);
            combinedMesh->bindPoses = baseSkeletons.at(static_cast<std::size_t>(skeletonIndex))->bindPoses;
            combinedMesh->Changed();
            combineStep = MeshCombineStep::Done;
            return;
        }
        // The end of a pass: the next value of the enum is the next pass, so its order is the
        // order of work. Without parts each pass ends at once.
        if (combineMeshIndex == currentMeshes.size()) {
            combineStep = static_cast<MeshCombineStep>(static_cast<int>(combineStep) + 1);
            // Each pass walks the same ranges again from 0: parts with 100 and 50 vertices take 0
            // to 100 and 100 to 150 every time.
            combineMeshIndex = vertexStart = 0;
            return;
        }
        const RCC_MeshInfo &part = *currentMeshes[combineMeshIndex++];
        const Mesh &mesh = *formOf(part);
        // The range comes from the source mesh's vertex count, so all passes must pick the same
        // form of a part; a change of stage in between would shift the ranges.
        const std::size_t start = vertexStart, end = start + mesh.positions.size();
        if (combineStep == MeshCombineStep::GetData)
            combinedMesh->Add(mesh, Mat4(1), 0);
        else if (combineStep == MeshCombineStep::ModifyUVS)
            PlaceOnSheet(part, atlas, *combinedMesh, start, end);
        else
            part.ApplyTransformToMesh(combinedMesh->positions, static_cast<int>(start), static_cast<int>(end));
        vertexStart = end;
    };
    // Once Done is reached the mesh has to be taken before the next call, as a further step would
    // transform the first part again.
    do
        step();
    while (fast && combineStep != MeshCombineStep::Done);
}

/// A sixth of the triangles: made in one go. Small things have no far form.
std::shared_ptr<Mesh> CharacterGenerator::CombineFarForm(const TextureAtlas &atlas) const {
    auto combined = std::make_shared<Mesh>();
    for (const Ref<RCC_MeshInfo> &part : currentMeshes) {
        const Mesh *mesh = FarFormOf(*part);
        // Skipped parts take up no range, as start is read from the mesh built so far.
        if (!mesh) continue;
        const std::size_t start = combined->positions.size(), end = start + mesh->positions.size();
        combined->Add(*mesh, Mat4(1), 0);
        PlaceOnSheet(*part, atlas, *combined, start, end);
        part->ApplyTransformToMesh(combined->positions, static_cast<int>(start), static_cast<int>(end));
    }
    combined->bindPoses = baseSkeletons.at(static_cast<std::size_t>(skeletonIndex))->bindPoses;
    return combined;
}

std::shared_ptr<WornMesh> CharacterGenerator::TakeCombinedMesh() {
    if (combineStep != MeshCombineStep::Done) return nullptr;
    // A holder of its own, since ResetCombine clears the member.
    const std::shared_ptr<WornMesh> mesh = combinedMesh;
    ResetCombine();
    return mesh;
}

// Also gives up a mesh that is only half made; the next step begins a new one.
void CharacterGenerator::ResetCombine() {
    combinedMesh = nullptr;
    combineStep = MeshCombineStep::GetData;
    combineMeshIndex = vertexStart = 0;
}

}
