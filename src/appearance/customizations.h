#pragma once

#include "core/addressables_manager.h"

namespace game {

class CharacterCustomizationMenu;
class RCC_MeshInfo;
class RCC_TextureSet;
class RCCM_GenderSelect;
class RCCM_WeaponSelect;

/// A person's look as numbers: the gender, then for each choice its number, how many values follow, and these. They lie
/// in the settings and travel to other players, a byte each.
using CustomCharacterData = std::vector<int>;

/// One thing that can be picked. Its number is what the data says; its place in the list may change.
struct RCCM_CustomizationItem {
    int customizationId = -1;
};

/// A choice about somebody's look, or a rule about what goes together.
class RCCM_Customization : public Component {
public:
    int customizationId = -1; // in the data, and its place among the catalogue's `deserializables`

    virtual void SerializeData(CustomCharacterData &) {}
    /// Reads from that place on; without data: back to the first of everything.
    virtual void DeserializeData(const CustomCharacterData *, int /*index*/) {}
    virtual void CollectMeshes() {}
    virtual void ApplyCustomizations(RCC_MeshInfo * /*target*/) {}
    virtual int MenuOptionsCount() { return 0; }
    virtual bool CreateMenuOptions(CharacterCustomizationMenu &) { return true; } // false: no more after these

protected:
    /// Place of the item that the data names; the first when it names none.
    template <class Item>
    static int ValidateData(const CustomCharacterData *data, int index, const std::vector<Item> &items) {
        if (!data || index < 0 || index >= static_cast<int>(data->size())) return 0;
        for (std::size_t i = 0; i < items.size(); ++i)
            if (items[i].customizationId == (*data)[static_cast<std::size_t>(index)]) return static_cast<int>(i);
        return 0;
    }
};

struct RCCM_Color : RCCM_CustomizationItem {
    int textureId = 0;            // which palette of the list's set holds it
    SpritePtr sprite;             // its swatch in the menu; without one it has no place on a palette
    Color color, colorMultiplier; // the second for the colour that the menu shows
    int shadeId = 0;              // the shade of a texture that goes with it
    Vec4 uvInfo{0, 0, 1, 1};      // where it lies on the palette
};

/// Colours to choose from.
class RCCM_Colors : public RCCM_Customization {
public:
    Ref<RCC_TextureSet> textureSet;
    std::vector<RCCM_Color> colors;
    Ref<RCCM_Colors> useOtherColorList; // instead of its own
    int currentColor = -1;              // shared by all that choose from this list; -1 not chosen yet

    int Count() const { return static_cast<int>(Entries().size()); }
    const RCCM_Color &operator[](int index) const { return Entries().at(static_cast<std::size_t>(index)); }
    const std::vector<RCCM_Color> &GetColorsArray() const;
    bool HasColor(int index) const;
    AssetReferencePtr GetColorsTexture(int index) const;
    Vec4 GetColorUvCoords(int index) const { return (*this)[index].uvInfo; }
    Color GetColor(int index, bool multiplied) const;

private:
    const std::vector<RCCM_Color> &Entries() const; // of the last list in the chain
};

/// The catalogue of all looks. It always stands at one of them: the last that was read or chosen.
class RCCM_Customizations : public Component {
public:
    std::vector<Ref<RCCM_Customization>> deserializables; // by number, with gaps
    Ref<RCCM_GenderSelect> genderSelect;
    Ref<RCCM_WeaponSelect> weaponSelect;

    const CustomCharacterData &SerializeData(); // copy it before the next call
    void DeserializeData(const CustomCharacterData &data);
    void CollectMeshes();
    void ApplyCustomizations();
    void CreateMenuOptions(CharacterCustomizationMenu &menu);

private:
    void OnCreated() override;
    CustomCharacterData serializedData;
};

}
