/*
 * Builds the menu options of the selectors and moves their choices when an arrow is pressed. A
 * selector with a category of its own creates it and fills it only while it is selected. The
 * switches are given place and count when they are made, and their arrows call back into the
 * selector, which holds the choice. A step moves the place, brings places that depend on it, such
 * as a colour, back into range, and only then tells the menu.
 */
#include "appearance/part_selectors.h"

#include "appearance/character_customization_menu.h"
#include "appearance/character_customization_widgets.h"
#include "appearance/character_generator.h"
#include "appearance/character_parts.h"
#include "weapons/character_weapon_info.h"

namespace game {

namespace {

using Menu = CharacterCustomizationMenu;

template <class List> int Size(const List &list) { return static_cast<int>(list.size()); }

// The category is made even when it is closed, so that it can be picked. Only the selected one
// gets options, and a null result counts as closed.
bool Opened(Menu &menu, const char *category) {
    const CustomizationMenuCategory *made = menu.CreateCategory(category);
    return made && made->IsSelected();
}

/// One more switch; its arrows call these operations of the selector.
template <class Selector, class Show>
void AddSwitch(Menu &menu, Selector &selector, int current, int count, const Show &show, void (Selector::*next)(Menu &),
    void (Selector::*previous)(Menu &)) {
    CustomizationMenuSwitch *made = menu.CreateSwitchOption(current, count);
    if (!made) return;
    show(*made);
    // The actions run after this function has returned, so they hold Refs. Capturing menu and
    // selector themselves with [=] would copy the objects.
    const Ref<Menu> shown = menu;
    const Ref<Selector> self = selector;
    made->NextAction([=] { ((*self).*next)(*shown); });
    made->PrevAction([=] { ((*self).*previous)(*shown); });
}

auto Named(std::string name) {
    return [=](CustomizationMenuSwitch &one) { one.SetName(name); };
}
auto Colored(Color color) {
    return [=](CustomizationMenuSwitch &one) { one.SetColorPreview(color); };
}

/// Moves a place in a list; false at either end.
bool Move(int &place, int count, int by) {
    // There is no wrapping round: with 3 entries, place 2 and a step of 1 give 3, which is
    // refused, and the place stays 2.
    if (place + by < 0 || place + by >= count) return false;
    place += by;
    return true;
}
void Step(Menu &menu, int &place, int count, int by) {
    if (Move(place, count, by)) menu.OnOptionValueChanged();
}

template <class List> void CreateAll(Menu &menu, const List &choices) {
    // Choices that are none are skipped; the first one that returns false ends the row.
    for (const auto &one : choices)
        if (one && !one->CreateMenuOptions(menu)) return;
}

}

// Gender

bool RCCM_GenderSelect::CreateMenuOptions(Menu &menu) {
    if (Opened(menu, "Gender"))
        AddSwitch(menu, *this, currentGender, Size(genders), Named(Chosen().name), &RCCM_GenderSelect::NextGender,
            &RCCM_GenderSelect::PrevGender);
    // Stands outside the condition, since nested selectors have categories of their own that must
    // appear even while Gender is closed.
    CreateAll(menu, Chosen().customizations);
    return true;
}

void RCCM_GenderSelect::StepGender(Menu &menu, int by) {
    if (!Move(currentGender, Size(genders), by)) return;
    // The data passed on holds only the new gender, in the form in which SerializeData begins,
    // since the nested choices belonged to the former one.
    CharacterGenerator::Instance->customizations->DeserializeData({Chosen().customizationId});
    menu.OnOptionValueChanged();
}

// Face

bool RCCM_FaceSelect::CreateMenuOptions(Menu &menu) {
    if (Opened(menu, "Face"))
        AddSwitch(menu, *this, currentFace, Size(faces), Named("Face " + std::to_string(currentFace + 1)),
            &RCCM_FaceSelect::NextFace, &RCCM_FaceSelect::PrevFace);
    const RCCM_Face &face = Chosen();
    CreateAll(menu, std::array{face.eyesColor, face.hairStyles, face.beard, face.skinTone});
    return true;
}

void RCCM_FaceSelect::NextFace(Menu &menu) { Step(menu, currentFace, Size(faces), 1); }
void RCCM_FaceSelect::PrevFace(Menu &menu) { Step(menu, currentFace, Size(faces), -1); }

// Hair

bool RCCM_HairStyleSelect::CreateMenuOptions(Menu &menu) {
    // Returns true even when closed, since false would keep CreateAll from asking the selectors
    // that follow.
    if (!Opened(menu, "Hair Style")) return true;
    AddSwitch(menu, *this, currentHairStyle, Size(hairStyles), Named(Chosen().name),
        &RCCM_HairStyleSelect::NextHairStyle, &RCCM_HairStyleSelect::PrevHairStyle);
    if (Chosen().hairColors.size() >= 2)
        AddSwitch(menu, *this, currentColor, Size(Chosen().hairColors), Colored(ChosenColor().color),
            &RCCM_HairStyleSelect::NextHairStyleColor, &RCCM_HairStyleSelect::PrevHairStyleColor);
    return true;
}

void RCCM_HairStyleSelect::StepHairStyle(Menu &menu, int by) {
    if (!Move(currentHairStyle, Size(hairStyles), by)) return;
    // Colour 4 stays if the new style has five colours and becomes 0 if it has three. This comes
    // before the menu is told, because ChosenColor throws on a place past the end.
    if (currentColor >= Size(Chosen().hairColors)) currentColor = 0;
    menu.OnOptionValueChanged();
}

void RCCM_HairStyleSelect::NextHairStyleColor(Menu &menu) { Step(menu, currentColor, Size(Chosen().hairColors), 1); }
void RCCM_HairStyleSelect::PrevHairStyleColor(Menu &menu) { Step(menu, currentColor, Size(Chosen().hairColors), -1); }

// Beard

bool RCCM_BeardSelect::CreateMenuOptions(Menu &menu) {
    if (!Opened(menu, "Beard")) return true;
    AddSwitch(menu, *this, currentBeard, Size(beards), Named(Chosen().name), &RCCM_BeardSelect::NextBeard,
        &RCCM_BeardSelect::PrevBeard);
    if (currentBeard > 0 && !Chosen().colors.empty())
        AddSwitch(menu, *this, currentColor, Size(Chosen().colors),
            Colored(Chosen().colors.at(static_cast<std::size_t>(currentColor)).color),
            &RCCM_BeardSelect::NextBeardColor, &RCCM_BeardSelect::PrevBeardColor);
    return true;
}

void RCCM_BeardSelect::StepBeard(Menu &menu, int by) {
    if (!Move(currentBeard, Size(beards), by)) return;
    if (currentColor >= Size(Chosen().colors)) currentColor = 0;
    menu.OnOptionValueChanged();
}

void RCCM_BeardSelect::NextBeardColor(Menu &menu) { Step(menu, currentColor, Size(Chosen().colors), 1); }
void RCCM_BeardSelect::PrevBeardColor(Menu &menu) { Step(menu, currentColor, Size(Chosen().colors), -1); }

// Eyes and skin

bool RCCM_EyesColorSelect::CreateMenuOptions(Menu &menu) {
    if (Opened(menu, "Eyes"))
        AddSwitch(menu, *this, currentEyesColor, Size(eyeColors),
            Colored(eyeColors.at(static_cast<std::size_t>(currentEyesColor)).color),
            &RCCM_EyesColorSelect::NextEyesColor, &RCCM_EyesColorSelect::PrevEyesColor);
    return true;
}

void RCCM_EyesColorSelect::NextEyesColor(Menu &menu) { Step(menu, currentEyesColor, Size(eyeColors), 1); }
void RCCM_EyesColorSelect::PrevEyesColor(Menu &menu) { Step(menu, currentEyesColor, Size(eyeColors), -1); }

bool RCCM_SkinToneSelect::CreateMenuOptions(Menu &menu) {
    // With a single tone the test stops before Opened, so not even the category appears.
    if (skinTones.size() >= 2 && Opened(menu, "Skin Tone"))
        AddSwitch(menu, *this, currentSkinTone, Size(skinTones), Colored(Chosen().color),
            &RCCM_SkinToneSelect::NextSkinTone, &RCCM_SkinToneSelect::PrevSkinTone);
    return true;
}

void RCCM_SkinToneSelect::NextSkinTone(Menu &menu) { Step(menu, currentSkinTone, Size(skinTones), 1); }
void RCCM_SkinToneSelect::PrevSkinTone(Menu &menu) { Step(menu, currentSkinTone, Size(skinTones), -1); }

// Outfit

int RCCM_OutfitSelect::TeamOutfitIndex(const Menu &menu) const {
    if (Chosen().team != menu.currentTeam) return 0;
    // Counts the team's outfits before the current one: for teams 1, 1, 2, 2 and currentOutfit 3,
    // team 2 gets 1.
    return static_cast<int>(std::count_if(outfits.begin(), outfits.begin() + currentOutfit,
        [&](const RCCM_Outfit &one) { return one.team == menu.currentTeam; }));
}

int RCCM_OutfitSelect::TeamOutfitsCount(const Menu &menu) const {
    return static_cast<int>(std::count_if(outfits.begin(), outfits.end(),
        [&](const RCCM_Outfit &one) { return one.team == menu.currentTeam && (showHiddenOutfits || !one.hidden); }));
}

/// To the nearest outfit of the team in that direction; false when there is none.
bool RCCM_OutfitSelect::StepOutfit(int team, int by) {
    for (int place = currentOutfit + by; place >= 0 && place < Size(outfits); place += by) {
        if (outfits[static_cast<std::size_t>(place)].team != team) continue;
        currentOutfit = place;
        return true;
    }
    return false;
}

void RCCM_OutfitSelect::NextOutfit(Menu &menu) {
    const bool moved = StepOutfit(menu.currentTeam, 1);
    // The exchange stands first so that it runs in every case and clears the flag even if no
    // outfit was found. Placed behind moved, it could be skipped, and the flag would silence a
    // later press.
    if (!std::exchange(silentChange, false) && moved) menu.OnOptionValueChanged();
}

void RCCM_OutfitSelect::PrevOutfit(Menu &menu) {
    if (StepOutfit(menu.currentTeam, -1)) menu.OnOptionValueChanged();
}

bool RCCM_OutfitSelect::CreateMenuOptions(Menu &menu) {
    if (Chosen().team != menu.currentTeam) {
        // The menu is being built at this moment, so the step to the team's outfit must not report
        // a change.
        silentChange = true;
        NextOutfit(menu);
    }
    const auto createAll = [&](bool ownCategory) {
        for (const Ref<RCCM_MeshSelect> &one : Chosen().collections)
            if (one->ownCategory == ownCategory && !one->CreateMenuOptions(menu)) return;
    };
    if (Opened(menu, "Outfit")) {
        AddSwitch(menu, *this, TeamOutfitIndex(menu), TeamOutfitsCount(menu), Named(Chosen().name),
            &RCCM_OutfitSelect::NextOutfit, &RCCM_OutfitSelect::PrevOutfit);
        createAll(false);
    }
    // Collections with their own category are asked even while Outfit is closed; the others appear
    // only inside it.
    createAll(true);
    return true;
}

// Parts

int RCCM_MeshSelect::MenuOptionsCount() {
    int count = meshGroups.size() >= 2 ? 1 : 0;
    // Three groups, and one part with two patterns and five colours, make 1 + 2 = 3 options.
    for (const RCCM_MeshGroup::MeshInfo &info : Chosen().meshes)
        for (const Ref<RCCM_Customization> &one : info.customizations)
            count += one->MenuOptionsCount();
    return count;
}

bool RCCM_MeshSelect::CreateMenuOptions(Menu &menu) {
    if (ownCategory) {
        if (!Opened(menu, name.c_str())) return true;
    } else if (MenuOptionsCount() > 0 && !name.empty()) {
        menu.CreateHeader(name);
    }
    if (meshGroups.size() >= 2)
        AddSwitch(menu, *this, currentMeshGroup, Size(meshGroups), Named(Chosen().name),
            &RCCM_MeshSelect::NextMeshGroup, &RCCM_MeshSelect::PrevMeshGroup);
    const auto &meshes = Chosen().meshes;
    const auto dropped = std::find_if(
        meshes.begin(), meshes.end(), [](const auto &one) { return !one.mesh->finalMeshData.message.empty(); });
    if (dropped != meshes.end()) menu.CreateOptionMessage(dropped->mesh->finalMeshData.message);
    for (const RCCM_MeshGroup::MeshInfo &info : meshes)
        CreateAll(menu, info.customizations);
    return true;
}

void RCCM_MeshSelect::NextMeshGroup(Menu &menu) { Step(menu, currentMeshGroup, Size(meshGroups), 1); }
void RCCM_MeshSelect::PrevMeshGroup(Menu &menu) { Step(menu, currentMeshGroup, Size(meshGroups), -1); }

// Pattern and colour

int RCCM_TextureSelect::MenuOptionsCount() {
    // Has to match the conditions in CreateMenuOptions, which adds the switch from two patterns on
    // and the button from two colours on.
    return (textureList.size() >= 2 ? 1 : 0) + (Chosen().colors && Chosen().colors->Count() >= 2 ? 1 : 0);
}

bool RCCM_TextureSelect::CreateMenuOptions(Menu &shown) {
    menu = shown;
    if (textureList.size() >= 2)
        AddSwitch(shown, *this, currentTexture, Size(textureList),
            Named(name + " Texture " + std::to_string(currentTexture + 1)), &RCCM_TextureSelect::NextTexture,
            &RCCM_TextureSelect::PrevTexture);
    RCCM_Colors *colors = Chosen().colors.Get();
    if (!colors || colors->Count() < 2) return true;
    colorButton = shown.CreateColorSelectButton();
    if (!colorButton) return true;
    colorButton->SetName(name + " Color");
    colorButton->SetPreviewColor(colors->GetColor(currentColor, true));
    colorButton->AddColors(name + " Color", *colors, currentColor);
    // The action runs later, so it holds a Ref instead of a plain this.
    colorButton->SetColorChangeAction([self = Ref(*this)] { self->OnColorChange(); });
    return true;
}

void RCCM_TextureSelect::OnColorChange() {
    RCCM_Colors &colors = *Chosen().colors;
    // Stored in the palette too, so that a later reset without data keeps this colour.
    colors.currentColor = currentColor = colorButton->GetSelectedColor();
    const int shade = colors[currentColor].shadeId; // not every pattern has as many
    currentShade = shade >= 0 && shade < Size(Chosen().shades) ? shade : 0;
    menu->OnColorsPanelChanged();
}

/// Colours that the new pattern lacks go back to its first.
void RCCM_TextureSelect::StepTexture(Menu &shown, int by) {
    if (!Move(currentTexture, Size(textureList), by)) return;
    const RCCM_Texture &texture = Chosen();
    // A pattern without colours leaves currentColor alone, so colour 5 is back once a step reaches
    // a pattern that has enough of them.
    if (texture.colors && currentColor >= texture.colors->Count()) currentColor = 0;
    if (currentShade >= Size(texture.shades)) currentShade = 0;
    shown.OnOptionValueChanged();
}

// Weapon

static bool Available(const RCCM_Weapon &weapon, int team) {
    if (team == Number(Team::Robbers)) return weapon.availableForRobbers;
    // A team that is neither robbers nor cops can have every weapon.
    return team != Number(Team::Cops) || weapon.availableForCops;
}

void RCCM_WeaponSelect::NextWeapon(Menu &menu) {
    // If no later weapon suits the team, the loop ends with the old choice and the menu is not
    // told.
    for (int place = currentWeapon + 1; place < Size(weapons); ++place) {
        if (!Available(weapons[static_cast<std::size_t>(place)], menu.currentTeam)) continue;
        currentWeapon = place;
        menu.OnWeaponChanged(GetWeaponId());
        return;
    }
}

void RCCM_WeaponSelect::PrevWeapon(Menu &menu) {
    if (currentWeapon == 0) return;
    // Goes back at least one place and on over weapons that the team may not have. Place 0 ends
    // the search without being tested, so there is always somewhere to stop.
    do
        --currentWeapon;
    while (currentWeapon > 0 && !Available(weapons[static_cast<std::size_t>(currentWeapon)], menu.currentTeam));
    menu.OnWeaponChanged(GetWeaponId());
}

bool RCCM_WeaponSelect::CreateMenuOptions(Menu &menu) {
    // Comes before currentWeapon is read, since sorting moves the places.
    SortWeapons();
    if (!Opened(menu, "Weapon")) return true;
    // A plain this is enough here, because AddSwitch calls show at once and does not keep it.
    const auto show = [this](CustomizationMenuSwitch &one) {
        if (currentWeapon > 0)
            one.SetWeaponSprite(GetWeaponId());
        else
            one.SetName("None");
    };
    AddSwitch(menu, *this, currentWeapon, Size(weapons), show, &RCCM_WeaponSelect::NextWeapon,
        &RCCM_WeaponSelect::PrevWeapon);
    return true;
}

}
