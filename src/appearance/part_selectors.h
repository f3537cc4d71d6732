/*
 * Declares the choices about a character as a tree of selectors. A gender leads to further
 * customizations, a face to eyes, hair, beard and skin, an outfit to groups of parts, and a part
 * to its own pattern and colour. A selector holds a list and the place of the current entry; saved
 * data holds the entry's customizationId instead. The same overrides run down the tree to save,
 * collect, paint and build the menu. A place must stay within its list, since the lookups use at()
 * and throw otherwise.
 */
#pragma once

#include "appearance/customizations.h"

namespace game {

class CharacterWeaponInfo;
class CustomizationMenuColor;

// What can be chosen about a person. Every selector remembers places in its list, which are `current…`; the arrows of
// the menu step through them.

struct RCCM_Gender : RCCM_CustomizationItem {
    std::string name;
    // Asked in this order each time, so their records, parts and menu options come in this order
    // too.
    std::vector<Ref<RCCM_Customization>> customizations;
};

/// Stands first in the data, without the selector's number.
class RCCM_GenderSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Gender> genders;
    int currentGender = 0;

    void NextGender(CharacterCustomizationMenu &menu) { StepGender(menu, 1); }
    void PrevGender(CharacterCustomizationMenu &menu) { StepGender(menu, -1); }

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *target) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_Gender &Chosen() const { return genders.at(static_cast<std::size_t>(currentGender)); }
    void StepGender(CharacterCustomizationMenu &menu, int by);
};

struct RCCM_Face : RCCM_CustomizationItem {
    Ref<RCC_MeshInfo> head, eyes;
    // eyesColor, beard and skinTone may be none. The eye colour is applied to the eyes, the other
    // three to the head.
    Ref<RCCM_Customization> eyesColor, hairStyles, beard, skinTone;
};

// Adds head and eyes itself and leaves hair and beard to the nested selectors, which get the head
// to paint on.
class RCCM_FaceSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Face> faces;
    int currentFace = 0;

    void NextFace(CharacterCustomizationMenu &menu);
    void PrevFace(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *target) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_Face &Chosen() const { return faces.at(static_cast<std::size_t>(currentFace)); }
};

struct RCCM_HairStyleColor : RCCM_CustomizationItem {
    int headTextureId = 0, hairTextureId = 0; // among the pictures of the head and of the hair
    Color color;
    int colorId = 0; // on the palette; 0 none
};
struct RCCM_HairStyle : RCCM_CustomizationItem {
    std::string name;
    // Only hairPart is added to the character by the selector. The other two get the same dye but
    // are not added there.
    Ref<RCC_MeshInfo> hairPart, hairHatPart, hairHelmetPart; // the last two lie flat below what is worn
    std::vector<RCCM_HairStyleColor> hairColors;
};

// Keeps a style and a colour. The colours belong to the style, so currentColor means something
// only together with currentHairStyle, and goes back to 0 when a step leads to a style with too
// few colours.
class RCCM_HairStyleSelect : public RCCM_Customization {
public:
    std::vector<RCCM_HairStyle> hairStyles;
    // Read for colours whose colorId is not 0, so it must be set if a style has such a colour.
    Ref<RCCM_Colors> uvColors;
    int currentHairStyle = 0, currentColor = 0;

    const RCCM_HairStyle &Chosen() const { return hairStyles.at(static_cast<std::size_t>(currentHairStyle)); }
    const RCCM_HairStyleColor &ChosenColor() const {
        return Chosen().hairColors.at(static_cast<std::size_t>(currentColor));
    }
    void NextHairStyle(CharacterCustomizationMenu &menu) { StepHairStyle(menu, 1); }
    void PrevHairStyle(CharacterCustomizationMenu &menu) { StepHairStyle(menu, -1); }
    void NextHairStyleColor(CharacterCustomizationMenu &menu);
    void PrevHairStyleColor(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *head) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    void StepHairStyle(CharacterCustomizationMenu &menu, int by);
};

struct RCCM_BeardColor : RCCM_CustomizationItem {
    // Counts among the pictures of the beard's mesh or, if it has none, among those of
    // textureBeardSet.
    int textureId = 0;
    Color color;
};
struct RCCM_Beard : RCCM_CustomizationItem {
    std::string name;
    Ref<RCC_MeshInfo> mesh; // none: painted on the head
    std::vector<RCCM_BeardColor> colors;
};

/// The first beard is none.
class RCCM_BeardSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Beard> beards;
    Ref<RCC_TextureSet> textureBeardSet;
    // currentColor is saved and used only with a beard other than the first.
    int currentBeard = 0, currentColor = 0;

    void NextBeard(CharacterCustomizationMenu &menu) { StepBeard(menu, 1); }
    void PrevBeard(CharacterCustomizationMenu &menu) { StepBeard(menu, -1); }
    void NextBeardColor(CharacterCustomizationMenu &menu);
    void PrevBeardColor(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *head) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_Beard &Chosen() const { return beards.at(static_cast<std::size_t>(currentBeard)); }
    void StepBeard(CharacterCustomizationMenu &menu, int by);
};

struct RCCM_EyesColor : RCCM_CustomizationItem {
    int textureId = 0;
    Color color;
};

class RCCM_EyesColorSelect : public RCCM_Customization {
public:
    std::vector<RCCM_EyesColor> eyeColors;
    int currentEyesColor = 0;

    void NextEyesColor(CharacterCustomizationMenu &menu);
    void PrevEyesColor(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void ApplyCustomizations(RCC_MeshInfo *eyes) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;
};

// With four hair colours, the tones could begin at 0, 4 and 8 among the head's pictures. Hair
// picture 2 under the second tone is then picture 6.
struct RCCM_SkinTone : RCCM_CustomizationItem {
    Color color;
    int faceStartId = 0;      // where its pictures begin among the head's: one for each hair colour
    int bodyPartsStartId = 0; // its picture among those of hands, arms and legs
};

class RCCM_SkinToneSelect : public RCCM_Customization {
public:
    std::vector<RCCM_SkinTone> skinTones;
    // Painted whenever the tone is applied, even without a head. Each needs a picture at the
    // bodyPartsStartId of every tone.
    std::vector<Ref<RCC_MeshInfo>> bodyParts;
    int currentSkinTone = 0;

    const RCCM_SkinTone &Chosen() const { return skinTones.at(static_cast<std::size_t>(currentSkinTone)); }
    void NextSkinTone(CharacterCustomizationMenu &menu);
    void PrevSkinTone(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void ApplyCustomizations(RCC_MeshInfo *head) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;
};

struct RCCM_MeshGroup : RCCM_CustomizationItem {
    struct MeshInfo {
        Ref<RCC_MeshInfo> mesh;
        // Applied to this mesh in this order. If none of them gives it a picture, it gets its
        // first one.
        std::vector<Ref<RCCM_Customization>> customizations;
    };
    std::string name;
    std::vector<MeshInfo> meshes;
};

/// Picks one of several groups of parts, as a hat or trousers with their belt.
class RCCM_MeshSelect : public RCCM_Customization {
public:
    std::vector<RCCM_MeshGroup> meshGroups;
    std::string name;
    // If false, its options stand in the outfit's category, below a header with the name.
    bool ownCategory = false; // in the menu
    int currentMeshGroup = 0;

    void NextMeshGroup(CharacterCustomizationMenu &menu);
    void PrevMeshGroup(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *target) override;
    // Lets the header be left out when no options would stand below it.
    int MenuOptionsCount() override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_MeshGroup &Chosen() const { return meshGroups.at(static_cast<std::size_t>(currentMeshGroup)); }
};

struct RCCM_Outfit : RCCM_CustomizationItem {
    int team = 0;
    bool hidden = false; // players cannot choose it
    std::string name;
    std::vector<Ref<RCCM_MeshSelect>> collections;
    // Applied after all the collections and without a target part, as suits rules between parts.
    std::vector<Ref<RCCM_Customization>> customizations;
};

class RCCM_OutfitSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Outfit> outfits;
    int currentOutfit = 0;
    bool showHiddenOutfits = false;
    // Cleared by the next call of NextOutfit, whether or not that finds an outfit.
    bool silentChange = false; // the next step tells nobody

    // A place among the outfits of the menu's team, for the switch; currentOutfit is a place among
    // those of all teams.
    int TeamOutfitIndex(const CharacterCustomizationMenu &menu) const;
    int TeamOutfitsCount(const CharacterCustomizationMenu &menu) const;
    void NextOutfit(CharacterCustomizationMenu &menu);
    void PrevOutfit(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void CollectMeshes() override;
    void ApplyCustomizations(RCC_MeshInfo *target) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_Outfit &Chosen() const { return outfits.at(static_cast<std::size_t>(currentOutfit)); }
    // Changes only the place and leaves it to the caller to tell the menu.
    bool StepOutfit(int team, int by);
};

struct RCCM_Texture : RCCM_CustomizationItem {
    // Must not be empty, since shade 0 is the fallback. The default leads to the part's first
    // picture.
    std::vector<int> shades{0}; // places among the part's pictures
    Ref<RCCM_Colors> colors;
};

/// Pattern and colour of one part.
class RCCM_TextureSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Texture> textureList;
    std::string name;
    // currentShade is not saved; it follows from the colour's shadeId when the choice is restored.
    int currentTexture = 0, currentColor = 0, currentShade = 0;
    Ref<CharacterCustomizationMenu> menu; // the last that showed it, and its button there
    Ref<CustomizationMenuColor> colorButton;

    void NextTexture(CharacterCustomizationMenu &menu) { StepTexture(menu, 1); }
    void PrevTexture(CharacterCustomizationMenu &menu) { StepTexture(menu, -1); }
    // Runs from the colour button's action and needs menu and colorButton, which CreateMenuOptions
    // sets.
    void OnColorChange();

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    void ApplyCustomizations(RCC_MeshInfo *part) override;
    int MenuOptionsCount() override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;

private:
    const RCCM_Texture &Chosen() const { return textureList.at(static_cast<std::size_t>(currentTexture)); }
    void StepTexture(CharacterCustomizationMenu &menu, int by);
};

struct RCCM_Weapon : RCCM_CustomizationItem {
    Ref<CharacterWeaponInfo> weapon;
    // The menu's arrows step over a weapon that the team may not have.
    bool availableForRobbers = true, availableForCops = true;
};

/// What a character holds when a game begins. The first is nothing.
class RCCM_WeaponSelect : public RCCM_Customization {
public:
    std::vector<RCCM_Weapon> weapons;
    int currentWeapon = 0;
    // Keeps the order fixed after the first sort, because currentWeapon is a place in the sorted
    // list.
    bool sorted = false;

    int GetWeaponId() const; // 0 none
    void SortWeapons();
    void NextWeapon(CharacterCustomizationMenu &menu);
    void PrevWeapon(CharacterCustomizationMenu &menu);

    void SerializeData(CustomCharacterData &out) override;
    void DeserializeData(const CustomCharacterData *data, int index) override;
    bool CreateMenuOptions(CharacterCustomizationMenu &menu) override;
};

}
