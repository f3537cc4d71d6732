/*
 * Rules that adjust the generator's current parts: one takes off what does not go with a worn
 * part, one swaps parts or just their meshes, and one picks the neck's picture. They work directly
 * on the generator and on each part's finalMeshData, so their result depends on which parts are
 * current when they run.
 */
#include "appearance/mesh_rules.h"

#include "appearance/character_customization_menu.h"
#include "appearance/character_generator.h"
#include "appearance/character_parts.h"
#include "appearance/part_selectors.h"

#include <algorithm>

namespace game {

void RCCM_Incompatibilities::ApplyCustomizations(RCC_MeshInfo *target) {
    CharacterGenerator &generator = *CharacterGenerator::Instance;
    // The target wins, but only while it is worn itself.
    if (!generator.IsCurrentMesh(target)) return;
    for (const Ref<RCC_MeshInfo> &part : incompatibleMeshes) {
        if (!generator.IsCurrentMesh(part.Get())) continue;
        if (CharacterCustomizationMenu *menu = CharacterCustomizationMenu::Instance.Get(); menu && !message.empty())
            menu->updateMenuAfterCharacterGeneration = true;
        // Set even when empty, so no older message stays behind.
        part->finalMeshData.message = message;
        generator.RemoveFromCurrentMeshes(*part);
    }
}

void RCCM_MeshReplace::ApplyCustomizations(RCC_MeshInfo *) {
    CharacterGenerator &generator = *CharacterGenerator::Instance;
    if (toReplace.size() != replaceWith.size())
        Log::Error("{}: toReplace meshes length does not match replaceWith length!", Object().Name());
    const auto worn = [&](const Ref<RCC_MeshInfo> &part) { return generator.IsCurrentMesh(part.Get()); };
    // An empty condition lets the rule through; otherwise one worn part of the list is enough.
    if (!haveMeshCondition.empty() && std::none_of(haveMeshCondition.begin(), haveMeshCondition.end(), worn)) return;
    // Pairs beyond the shorter list are left out. They take effect in turn, so A to B followed by
    // B to C ends with C.
    for (std::size_t i = 0; i < std::min(toReplace.size(), replaceWith.size()); ++i) {
        if (!worn(toReplace[i])) continue;
        if (addressableOnly) {
            toReplace[i]->finalMeshData.meshReference = replaceWith[i]->meshAssetReference;
            continue;
        }
        generator.RemoveFromCurrentMeshes(*toReplace[i]);
        // An empty replacement just takes the part off.
        if (replaceWith[i]) generator.AddToCurrentMeshes(*replaceWith[i]);
    }
}

void RCCM_MotoHelmetNeck::ApplyCustomizations(RCC_MeshInfo *) {
    // Skin tone gives the start and hair colour the offset: 6 and 2 pick picture 8.
    const int picture = skinTones->Chosen().faceStartId + hairStyles->ChosenColor().headTextureId;
    FinalMeshData &neck = skinTarget->finalMeshData;
    // Both lists are emptied together because PlaceOnSheet pairs them by index, and the new
    // picture has to come first.
    neck.textureReferences.clear();
    neck.uvRects.clear();
    neck.AddTexture(skinTarget->texturesAssetReference.at(static_cast<std::size_t>(picture)));
    CharacterGenerator::Instance->AddNeutralColor(neck);
}

}
