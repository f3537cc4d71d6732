/*
 * Turns the choices made about a character into numbers and back, and into the parts and pictures
 * from which it is built. SerializeData writes the customizationId of a choice, not its place, and
 * goes down into nested selectors; DeserializeData restores only the selector on which it is
 * called. CollectMeshes hands the chosen parts to the CharacterGenerator, and ApplyCustomizations
 * fills their finalMeshData. Several selectors work on the same part, so order counts: the face
 * gives the head a picture, hair exchanges it, and the skin tone looks that picture up to find its
 * own variant.
 */
#include "appearance/part_selectors.h"

#include "appearance/character_generator.h"
#include "appearance/character_parts.h"
#include "core/game_controller.h"
#include "engine/random.h"
#include "weapons/character_weapon_info.h"

namespace game {

namespace {

using Data = CustomCharacterData;

template <class List> int Size(const List &list) { return static_cast<int>(list.size()); }

template <class List> auto &At(List &list, int place) { return list.at(static_cast<std::size_t>(place)); }

// A record is the selector's number, the count of its values, then the values. Selector 7 with
// style 3 and colour 2 gives 7, 2, 3, 2. DeserializeData gets the index of the first value, here
// the 3.
void Write(Data &out, int selector, int value) { out.insert(out.end(), {selector, 1, value}); }
void Write(Data &out, int selector, int first, int second) { out.insert(out.end(), {selector, 2, first, second}); }

/// Makes it the part's picture, in place of the one that was chosen before.
void SetPicture(FinalMeshData &part, AssetReferencePtr picture) {
    // Throws on a part that has no picture yet, so AddTexture must have run for it before.
    part.textureReferences.at(0) = std::move(picture);
    // The rectangles run parallel to the pictures; the old one would cut the new picture as it did
    // the former.
    part.uvRects.at(0) = FinalMeshData::Whole;
}

void AddNeutralColor(FinalMeshData &part) { CharacterGenerator::Instance->AddNeutralColor(part); }

void AddColor(FinalMeshData &part, const RCCM_Colors &colors, int index) {
    part.AddTexture(colors.GetColorsTexture(index), colors.GetColorUvCoords(index));
    part.mode = TextureMode::Color;
    part.tintColor = colors.GetColor(index, false);
}

}

// Gender

void RCCM_GenderSelect::SerializeData(Data &out) {
    out.push_back(Chosen().customizationId);
    for (const Ref<RCCM_Customization> &one : Chosen().customizations)
        one->SerializeData(out);
}

void RCCM_GenderSelect::DeserializeData(const Data *data, int index) {
    currentGender = ValidateData(data, index, genders);
}

void RCCM_GenderSelect::CollectMeshes() {
    for (const Ref<RCCM_Customization> &one : Chosen().customizations)
        one->CollectMeshes();
}

void RCCM_GenderSelect::ApplyCustomizations(RCC_MeshInfo *) {
    for (const Ref<RCCM_Customization> &one : Chosen().customizations)
        one->ApplyCustomizations(nullptr);
}

// Face

void RCCM_FaceSelect::SerializeData(Data &out) {
    const RCCM_Face &face = Chosen();
    Write(out, customizationId, face.customizationId);
    for (const Ref<RCCM_Customization> &one : {face.eyesColor, face.hairStyles, face.beard, face.skinTone})
        if (one) one->SerializeData(out);
}

void RCCM_FaceSelect::DeserializeData(const Data *data, int index) { currentFace = ValidateData(data, index, faces); }

void RCCM_FaceSelect::CollectMeshes() {
    const RCCM_Face &face = Chosen();
    CharacterGenerator::Instance->AddToCurrentMeshes(*face.head);
    CharacterGenerator::Instance->AddToCurrentMeshes(*face.eyes);
    face.hairStyles->CollectMeshes();
    if (face.beard) face.beard->CollectMeshes();
}

/// Hair and skin put their pictures in place of the head's first.
void RCCM_FaceSelect::ApplyCustomizations(RCC_MeshInfo *) {
    const RCCM_Face &face = Chosen();
    // Picture and neutral colour come first because the nested selectors build on them: hair
    // replaces entry 0 and a painted beard entry 1, both through at(), which throws if the entry
    // is not there.
    face.head->finalMeshData.AddTexture(face.head->texturesAssetReference.at(0));
    AddNeutralColor(face.head->finalMeshData);
    if (face.eyesColor) face.eyesColor->ApplyCustomizations(face.eyes.Get());
    // Hair has to come before skin tone. The tone searches for the picture that hair has set and
    // moves on from it; the other way round, hair would overwrite the tone's picture.
    for (const Ref<RCCM_Customization> &one : {face.hairStyles, face.beard, face.skinTone})
        if (one) one->ApplyCustomizations(face.head.Get());
}

// Hair

void RCCM_HairStyleSelect::SerializeData(Data &out) {
    Write(out, customizationId, Chosen().customizationId, ChosenColor().customizationId);
}

void RCCM_HairStyleSelect::DeserializeData(const Data *data, int index) {
    // Set first, since the next line looks among the colours of the style chosen here.
    currentHairStyle = ValidateData(data, index, hairStyles);
    currentColor = ValidateData(data, index + 1, Chosen().hairColors);
}

void RCCM_HairStyleSelect::CollectMeshes() {
    if (Chosen().hairPart) CharacterGenerator::Instance->AddToCurrentMeshes(*Chosen().hairPart);
}

/// The flat forms are dyed too, in case a hat takes them.
void RCCM_HairStyleSelect::ApplyCustomizations(RCC_MeshInfo *head) {
    const RCCM_HairStyle &style = Chosen();
    const RCCM_HairStyleColor &color = ChosenColor();
    SetPicture(head->finalMeshData, At(head->texturesAssetReference, color.headTextureId));
    const auto dye = [&](RCC_MeshInfo &hair) {
        hair.finalMeshData.AddTexture(At(hair.texturesAssetReference, color.hairTextureId));
        if (color.colorId != 0)
            AddColor(hair.finalMeshData, *uvColors, color.colorId);
        else
            AddNeutralColor(hair.finalMeshData);
    };
    if (style.hairPart) dye(*style.hairPart);
    if (style.hairHatPart) {
        // CollectMeshes adds only hairPart, so the flat forms are cleared here; otherwise pictures
        // of an earlier run would stay in front of the new ones.
        style.hairHatPart->Reset();
        dye(*style.hairHatPart);
    }
    // Hat and helmet may share one part, which is then prepared only once.
    if (style.hairHelmetPart && style.hairHelmetPart.Get() != style.hairHatPart.Get()) {
        style.hairHelmetPart->Reset();
        dye(*style.hairHelmetPart);
    }
}

// Beard

void RCCM_BeardSelect::SerializeData(Data &out) {
    if (currentBeard == 0)
        Write(out, customizationId, Chosen().customizationId);
    else
        Write(out, customizationId, Chosen().customizationId, At(Chosen().colors, currentColor).customizationId);
}

void RCCM_BeardSelect::DeserializeData(const Data *data, int index) {
    currentBeard = ValidateData(data, index, beards);
    // Without a beard the record has one value, so index + 1 would already lie in the next record.
    // currentColor then stays as it was.
    if (currentBeard > 0) currentColor = ValidateData(data, index + 1, Chosen().colors);
}

void RCCM_BeardSelect::CollectMeshes() {
    if (currentBeard > 0 && Chosen().mesh) CharacterGenerator::Instance->AddToCurrentMeshes(*Chosen().mesh);
}

void RCCM_BeardSelect::ApplyCustomizations(RCC_MeshInfo *head) {
    if (currentBeard == 0) return;
    const int picture = At(Chosen().colors, currentColor).textureId;
    if (RCC_MeshInfo *mesh = Chosen().mesh.Get()) {
        mesh->finalMeshData.AddTexture(At(mesh->texturesAssetReference, picture));
        AddNeutralColor(mesh->finalMeshData);
        return;
    }
    FinalMeshData &face = head->finalMeshData;
    // With no mesh the beard is painted on the head's second entry. The first, which hair and skin
    // tone exchange, is left to them.
    face.textureReferences.at(1) = At(textureBeardSet->texturesAssetReference, picture);
    face.uvRects.at(1) = FinalMeshData::Whole;
    face.mode = TextureMode::Detail;
}

// Eyes

void RCCM_EyesColorSelect::SerializeData(Data &out) {
    Write(out, customizationId, At(eyeColors, currentEyesColor).customizationId);
}

void RCCM_EyesColorSelect::DeserializeData(const Data *data, int index) {
    currentEyesColor = ValidateData(data, index, eyeColors);
}

void RCCM_EyesColorSelect::ApplyCustomizations(RCC_MeshInfo *eyes) {
    eyes->finalMeshData.AddTexture(At(eyes->texturesAssetReference, At(eyeColors, currentEyesColor).textureId));
    AddNeutralColor(eyes->finalMeshData);
}

// Skin

void RCCM_SkinToneSelect::SerializeData(Data &out) { Write(out, customizationId, Chosen().customizationId); }

void RCCM_SkinToneSelect::DeserializeData(const Data *data, int index) {
    currentSkinTone = ValidateData(data, index, skinTones);
}

void RCCM_SkinToneSelect::ApplyCustomizations(RCC_MeshInfo *head) {
    const RCCM_SkinTone &tone = Chosen();
    // Such a part may also belong to a group of an RCCM_MeshSelect, and either may run first. If
    // the group did, entry 0 is replaced; if the tone did, the group finds a picture and adds no
    // default one.
    for (const Ref<RCC_MeshInfo> &part : bodyParts) {
        const AssetReferencePtr &picture = At(part->texturesAssetReference, tone.bodyPartsStartId);
        if (part->finalMeshData.textureReferences.empty()) {
            part->finalMeshData.AddTexture(picture);
            AddNeutralColor(part->finalMeshData);
        } else {
            part->finalMeshData.textureReferences[0] = picture;
        }
    }
    if (!head) return;
    const auto &all = head->texturesAssetReference;
    // The place of the head's picture is found by comparing pictures. If hair has set picture 2
    // and faceStartId is 4, the head ends with picture 6. A picture that is not among the head's
    // own leaves the head as it is.
    const auto found = std::find(all.begin(), all.end(), head->finalMeshData.textureReferences.at(0));
    if (found != all.end())
        head->finalMeshData.textureReferences[0] = At(all, static_cast<int>(found - all.begin()) + tone.faceStartId);
}

// Outfit

void RCCM_OutfitSelect::SerializeData(Data &out) {
    Write(out, customizationId, Chosen().customizationId);
    for (const Ref<RCCM_MeshSelect> &one : Chosen().collections)
        one->SerializeData(out);
}

void RCCM_OutfitSelect::DeserializeData(const Data *data, int index) {
    currentOutfit = ValidateData(data, index, outfits);
}

void RCCM_OutfitSelect::CollectMeshes() {
    for (const Ref<RCCM_MeshSelect> &one : Chosen().collections)
        one->CollectMeshes();
}

void RCCM_OutfitSelect::ApplyCustomizations(RCC_MeshInfo *target) {
    for (const Ref<RCCM_MeshSelect> &one : Chosen().collections)
        one->ApplyCustomizations(target);
    // These come after all the collections, so that they work on parts whose pictures are already
    // set.
    for (const Ref<RCCM_Customization> &one : Chosen().customizations)
        one->ApplyCustomizations(nullptr);
}

// Parts

void RCCM_MeshSelect::SerializeData(Data &out) {
    Write(out, customizationId, Chosen().customizationId);
    for (const RCCM_MeshGroup::MeshInfo &info : Chosen().meshes)
        for (const Ref<RCCM_Customization> &one : info.customizations)
            one->SerializeData(out);
}

void RCCM_MeshSelect::DeserializeData(const Data *data, int index) {
    currentMeshGroup = ValidateData(data, index, meshGroups);
}

void RCCM_MeshSelect::CollectMeshes() {
    for (const RCCM_MeshGroup::MeshInfo &info : Chosen().meshes) {
        CharacterGenerator::Instance->AddToCurrentMeshes(*info.mesh);
        for (const Ref<RCCM_Customization> &one : info.customizations)
            one->CollectMeshes();
    }
}

void RCCM_MeshSelect::ApplyCustomizations(RCC_MeshInfo *) {
    for (const RCCM_MeshGroup::MeshInfo &info : Chosen().meshes) {
        for (const Ref<RCCM_Customization> &one : info.customizations)
            one->ApplyCustomizations(info.mesh.Get());
        // Only a part that nobody has painted gets its first picture and the neutral colour. One
        // with a picture would otherwise receive a second set.
        if (!info.mesh->finalMeshData.textureReferences.empty()) continue;
        info.mesh->finalMeshData.AddTexture(info.mesh->texturesAssetReference.at(0));
        AddNeutralColor(info.mesh->finalMeshData);
    }
}

// Pattern and colour

void RCCM_TextureSelect::SerializeData(Data &out) {
    const RCCM_Texture &texture = Chosen();
    if (texture.colors)
        Write(out, customizationId, texture.customizationId, (*texture.colors)[currentColor].customizationId);
    else
        Write(out, customizationId, texture.customizationId);
}

void RCCM_TextureSelect::DeserializeData(const Data *data, int index) {
    currentTexture = ValidateData(data, index, textureList);
    currentShade = 0;
    RCCM_Colors *colors = Chosen().colors.Get();
    if (!colors) return;
    if (data) {
        // The palette object remembers the colour too. A later reset without data finds it there,
        // and selectors that share the palette then take the same colour.
        colors->currentColor = currentColor = ValidateData(data, index + 1, colors->GetColorsArray());
    } else { // the first reset picks a colour, later ones keep it
        if (colors->currentColor < 0) colors->currentColor = Random::Shared().Below(colors->Count());
        currentColor = colors->currentColor;
    }
    // With shades {0, 4}, a colour whose shadeId is 1 leads to the part's picture 4. A shadeId of
    // 2 or -1 is out of range and leaves shade 0.
    const int shade = (*colors)[currentColor].shadeId;
    if (shade >= 0 && shade < Size(Chosen().shades)) currentShade = shade;
}

void RCCM_TextureSelect::ApplyCustomizations(RCC_MeshInfo *part) {
    part->finalMeshData.AddTexture(At(part->texturesAssetReference, At(Chosen().shades, currentShade)));
    if (Chosen().colors) {
        AddColor(part->finalMeshData, *Chosen().colors, currentColor);
    } else {
        AddNeutralColor(part->finalMeshData);
        // Set last, so that it holds whatever mode AddNeutralColor leaves behind.
        part->finalMeshData.mode = TextureMode::Default;
    }
}

// Weapon

int RCCM_WeaponSelect::GetWeaponId() const {
    // Place 0 is answered without touching its weapon, which may be none.
    return currentWeapon == 0 ? 0 : At(weapons, currentWeapon).weapon->weaponId;
}

/// As the shop shows them. Numbers go with their weapons, so that data keeps its meaning.
void RCCM_WeaponSelect::SortWeapons() {
    if (sorted) return;
    sorted = true;
    if (weapons.empty()) return;
    // Sorting starts at the second entry, because place 0 has to remain the empty choice. Weapons
    // with an equal sort index keep their order among themselves.
    std::stable_sort(weapons.begin() + 1, weapons.end(), [](const RCCM_Weapon &a, const RCCM_Weapon &b) {
        return GameController::WeapSortIndex(a.weapon->weaponId - 1) <
               GameController::WeapSortIndex(b.weapon->weaponId - 1);
    });
}

void RCCM_WeaponSelect::SerializeData(Data &out) {
    Write(out, customizationId, At(weapons, currentWeapon).customizationId);
}

void RCCM_WeaponSelect::DeserializeData(const Data *data, int index) {
    // Comes first because ValidateData gives a place in the list, and a later sort would put
    // another weapon there.
    SortWeapons();
    currentWeapon = ValidateData(data, index, weapons);
}

}
