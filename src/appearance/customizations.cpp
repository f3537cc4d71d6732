/*
 * Moves a look between its number form and the catalogue's choices, and looks up colours, which
 * one list may borrow from another. Reading puts the choices back to their first items, lets
 * genderSelect read place 0, then walks the records behind it. Writing, collecting, applying and
 * building the menu all enter through genderSelect, so it must be set before any of them.
 */
#include "appearance/customizations.h"

#include "appearance/character_parts.h"
#include "appearance/part_selectors.h"

namespace game {

// Colours

const std::vector<RCCM_Color> &RCCM_Colors::Entries() const {
    // Borrowing may pass through several lists; the chain has to end in one that borrows from
    // nobody, or this loop never does.
    const RCCM_Colors *list = this;
    while (list->useOtherColorList)
        list = list->useOtherColorList.Get();
    return list->colors;
}

const std::vector<RCCM_Color> &RCCM_Colors::GetColorsArray() const {
    return useOtherColorList ? useOtherColorList->colors : colors;
}

// The range is tested first because operator[] throws outside it; so -1, not chosen yet, simply
// gives false.
bool RCCM_Colors::HasColor(int index) const { return index >= 0 && index < Count() && (*this)[index].sprite; }

AssetReferencePtr RCCM_Colors::GetColorsTexture(int index) const {
    if (!HasColor(index)) return nullptr;
    return textureSet->texturesAssetReference.at(static_cast<std::size_t>((*this)[index].textureId));
}

Color RCCM_Colors::GetColor(int index, bool multiplied) const {
    const RCCM_Color &entry = (*this)[index];
    return multiplied ? entry.color * entry.colorMultiplier : entry.color;
}

// The catalogue

void RCCM_Customizations::OnCreated() { Object().SurviveSceneChanges(); }

const CustomCharacterData &RCCM_Customizations::SerializeData() {
    serializedData.clear();
    genderSelect->SerializeData(serializedData);
    return serializedData;
}

void RCCM_Customizations::DeserializeData(const CustomCharacterData &data) {
    // Choices that the data leaves out thus fall back to their first item instead of keeping the
    // previous look's.
    for (std::size_t i = 1; i < deserializables.size(); ++i)
        if (deserializables[i]) deserializables[i]->DeserializeData(nullptr, 0);
    genderSelect->DeserializeData(&data, 0);

    // Whatever is no record ends the walk: old settings and other players may say anything.
    const int end = static_cast<int>(data.size());
    // For {1, 4, 2, 7, 8, 5, 1, 3} choice 4 reads from place 3, the walk jumps over its two values
    // to place 5, and choice 5 reads from place 7.
    for (int at = 1; at + 2 < end;) {
        const int id = data[static_cast<std::size_t>(at)], count = data[static_cast<std::size_t>(at) + 1];
        // The gender was read from place 0 already; a record with its number must not set it
        // again.
        if (id < 0 || id >= static_cast<int>(deserializables.size()) || id == genderSelect->customizationId) return;
        if (count < 0) return;
        at += 2;
        if (const Ref<RCCM_Customization> &choice = deserializables[static_cast<std::size_t>(id)])
            choice->DeserializeData(&data, at);
        // Compared with what is left rather than added first, so a huge count cannot overflow the
        // place.
        if (count >= end - at) return;
        at += count;
    }
}

void RCCM_Customizations::CollectMeshes() { genderSelect->CollectMeshes(); }
void RCCM_Customizations::ApplyCustomizations() { genderSelect->ApplyCustomizations(nullptr); }
void RCCM_Customizations::CreateMenuOptions(CharacterCustomizationMenu &menu) { genderSelect->CreateMenuOptions(menu); }

}
