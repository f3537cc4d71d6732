/*
 * Builds the page where the player picks a side, then a character, and dresses him. One
 * CharacterCustomizationMenu stands in the centre: the makers below fill its fields and send their
 * keys' presses to it, to the colors panel or to the camera controls. The lines of options are
 * templates that the options panel copies as needed, while two small components keep the panels'
 * height and the place of "Save" and "Cancel" right in each late frame. The menu must exist first,
 * and the colors panel before the options. MainMenuCharacters must already be in the scene, since
 * its camera is used.
 */
#include "content/scenes/characters_page.h"

#include "content/scenes/kit.h"
#include "content/scenes/menu_stage.h"
#include "content/weapons/models.h"

#include "appearance/character_customization_camera.h"
#include "appearance/character_customization_menu.h"
#include "appearance/character_customization_widgets.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "menu/loading_screen.h"
#include "menu/main_menu_characters.h"
#include "player/fp_button.h"

namespace content {

using namespace look;
using namespace kit;

namespace {

using Kind = CustomizationMenuOptionType;
using Menu = CharacterCustomizationMenu;

constexpr int Order = 20;
constexpr float CanvasHigh = 450;
constexpr float PanelWide = 392, LeastHigh = 190, MostHigh = 440, Margin = 8;
// 392 - 16 - 8 = 368.
constexpr float RowWide = PanelWide - 2 * Margin - 8; // beside the bar that shows how far it is scrolled

// The size of zero does not matter, as Fill stretches the object over its parent.
SceneObject &Whole(SceneObject &parent, const char *name) {
    return ui::NewRect(parent, name, Middle, {0, 0}, {0, 0}).Fill().Object();
}

// Returns the widget itself, so that a key can be made, placed and passed on in one expression.
// Place and size are measured from the anchor to the pivot, which is the middle unless another is
// given.
template <class Widget> Widget &Placed(Widget &widget, Vec2 anchor, Vec2 place, Vec2 size, Vec2 pivot = {0.5f, 0.5f}) {
    widget.Object().template Need<UiRect>().Place(anchor, place, size, pivot);
    return widget;
}

/// A panel that is as high as what lies in it, up to the screen's height; then it scrolls.
class FitsContent : public Component {
public:
    Ref<UiRect> content;

private:
    // Sizes the panel at once when it appears, without waiting for the next late frame.
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        // Content of 300 gives a panel of 316. Content of 100 would give 116 and is raised to 190;
        // content of 500 would give 516 and is held at 440, where scrolling begins.
        const float wanted = Clamp(content->Size().y + 2 * Margin, LeastHigh, MostHigh);
        if (UiRect &rect = Object().Need<UiRect>(); rect.Size().y != wanted) rect.SetHeight(wanted);
    }
};

/// "Save" and "Cancel" lie below the last option, and stay in sight when that is not.
class KeepsKeysInSight : public Component {
public:
    static constexpr float KeysHigh = 62; // with the gap below
    Ref<UiRect> list, scrolled, keys;     // with room for the keys at its end; what scrolls of it; where the keys hang

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        // Both sizes are read anew in each frame, because the list grows and shrinks with the open
        // category and FitsContent changes the panel's height after it.
        const float high = list->Size().y, room = Object().Need<UiRect>().Size().y - 2 * Margin;
        // The room for the keys is taken off the end of what scrolls, since the keys hang outside
        // it.
        if (scrolled->Size().y != high - KeysHigh) scrolled->SetHeight(high - KeysHigh);
        // A key placed at the end of the list must end inside the panel. A list of 500 in a panel
        // of 440 has a room of 424, so the keys move up by 76, less the margin: 68. Their end then
        // lies 432 below the upper edge, with 8 to spare. A list of 300 fits, and the result is
        // -8, just where the list begins.
        keys->SetAnchoredPosition({keys->AnchoredPosition().x, std::max(0.0f, high - room) - Margin});
    }
};

/// Returns the object that holds what scrolls.
SceneObject &MakePanel(SceneObject &parent, const char *name) {
    // Three objects lie in each other: ground, window, content. Callers rely on this depth and
    // climb from the content with Parent(), once to the window and twice to the ground.
    Image &ground = ui::NewImage(parent, name, Middle, {0, 0}, {PanelWide, LeastHigh}, kit::Ground);
    ground.corner = 14;
    SceneObject &content = ScrollsPlaced(ground.Object());
    content.Parent()->Need<UiRect>().Fill(Margin, Margin, Margin, Margin);
    ground.Object().Add<FitsContent>().content = content.Get<UiRect>();
    return content;
}

// The lines of the options, from which the menu takes as many as it needs

/// Fills the root of a line, which hangs from the panel's upper edge.
template <class Option>
Template Line(const char *name, float high, std::function<void(SceneObject &root, Option &option)> fill) {
    // Everything is captured by value, so the recipe does not depend on this call's arguments
    // still being there when a line is built.
    return Template(name, [=](SceneObject &root) {
        Option &option = root.Add<Option>();
        // Anchor and pivot are both the upper edge, so a line's place is the distance from the
        // panel's top to its own. The rect is set before fill runs, which may therefore rely on
        // it.
        option.rect = root.Add<UiRect>().Place(Above, {0, 0}, {RowWide, high}, Above);
        fill(root, option);
    });
}

Template CategoryLine(Menu &menu) {
    constexpr float High = 38; // all eight stand in view, until one is open
    // The menu is held in a Ref by value, as the template lives on after this function.
    return Line<CustomizationMenuCategory>("Category", High, [menu = Ref(menu)](SceneObject &root, auto &option) {
        SceneObject &column = Column(root, "Column");
        column.Need<UiRect>().Fill();
        option.menu = menu;
        option.button = Tab(column, "Category", Icon::Count, {RowWide, High});
        option.button->buttonImage->template Get<UiRect>()->Fill(); // the rules leave a gap between two
        option.button->buttonButton->Pressed.Add(&option, &CustomizationMenuCategory::OnButtonPressed);
    });
}

/// As the shop shows them. Drawn beside the menu, long before somebody gets here.
std::shared_ptr<const SpriteSheet> Weapons() {
    // Built at the first call and shared by all later ones. Weapon numbers start at 1 but the
    // sprites at 0, so weapon 5 is sprite 4.
    static const auto sheet = [] {
        auto made = std::make_shared<SpriteSheet>();
        for (int number = 1; number < weapon::Count; ++number)
            made->sprites.push_back(icons::Weapon(number));
        return made;
    }();
    return sheet;
}

/// A weapon lies on a light ground, for most are black.
Template SwitchLine() {
    return Line<CustomizationMenuSwitch>("Switch", 84, [](SceneObject &root, auto &option) {
        // The value gets what the arrows leave: 368 - 132 - 16 = 220, which is 8 free on each
        // side.
        constexpr Vec2 Arrow{66, 62}, Value{RowWide - 2 * 66 - 16, 74};
        const auto arrow = [&](const char *called, Icon icon, float side) -> MenuButton & {
            // The side chooses both anchor and offset: -1 gives anchor 0 and +33, 1 gives anchor 1
            // and -33. Either way the arrow's outer edge meets that of the line.
            Button &key = Placed(Key(root, "", Plain, icon), {0.5f + side / 2, 0.5f}, {-side * Arrow.x / 2, 0}, Arrow);
            key.Object().SetName(called);
            return Hold<MenuButton>(key);
        };
        option.prevButton = arrow("Previous", Icon::ArrowLeft, -1);
        option.nextButton = arrow("Next", Icon::ArrowRight, 1);
        Image &light = ui::NewImage(root, "Light", Middle, {0, 0}, {190, Value.y}, {0.55f, 0.60f, 0.70f});
        light.corner = 10;
        // Swatch, name and weapon are all made in the middle of the line, and the option holds a
        // reference to each, so one template serves colors, words and weapons alike.
        Image &swatch = ui::NewImage(root, "Swatch", Middle, {0, 0}, {150, 44}, colors::White);
        swatch.corner = 10;
        swatch.edge = 3;
        option.colorPreview = swatch;
        Label &name = ui::NewLabel(root, "Name", Middle, {0, 0}, Value, "", 18);
        name.bold = name.fits = true;
        option.nameText = name;
        Label &weapon = ui::NewLabel(root, "Weapon", Middle, {0, 0}, Value, "", 52);
        weapon.sprites = Weapons();
        option.weaponSpriteText = weapon;
        // Ties the light ground to the weapon, so that it does not stay behind the name or the
        // swatch.
        ShowWith(weapon, {&light});
    });
}

Template ColorLine(CustomizationMenuColorsPanel &panel) {
    // All color lines refer to the same panel, which is why it has to be made before this
    // template.
    return Line<CustomizationMenuColor>("Color", 50, [panel = Ref(panel)](SceneObject &root, auto &option) {
        Button &key = Placed(Key(root, "Color", Plain), Middle, {0, 0}, {200, 50});
        Image &swatch = ui::NewImage(key.face->Object(), "Icon", Left, {25, 1}, {30, 30}, colors::White);
        swatch.corner = 8;
        swatch.ring = 0;
        swatch.takesFingers = false;
        Label &words = TextOf(key);
        // The swatch reaches from 10 to 40, so the words begin 5 units after it.
        words.Get<UiRect>()->Fill(45, 3, 8, 0);
        words.align = Label::Align::Left;
        option.button = Hold<MenuButton>(key);
        option.button->rect = key.Get<UiRect>();
        option.colorsPanel = panel;
        key.Pressed.Add(&option, &CustomizationMenuColor::ShowColorsPanel);
    });
}

Template HeaderLine() {
    return Line<CustomizationMenuHeader>("Header", 26, [](SceneObject &root, auto &option) {
        Label &title =
            ui::NewLabel(root, "Title", Middle, {0, -3}, {RowWide - 8, 22}, "", 15, Label::Align::Left, Soft);
        title.bold = true;
        option.title = title;
    });
}

Template MessageLine() {
    return Line<CustomizationMenuMessage>("Message", 30, [](SceneObject &root, auto &option) {
        Image &ground = ui::NewImage(root, "Ground", Middle, {0, 0}, {RowWide, 30}, Mistake.WithAlpha(0.16f));
        ground.corner = 8;
        option.title = ui::NewLabel(
            root, "Message", Middle, {0, 0}, {RowWide - 16, 30}, "", 15, Label::Align::Middle, Color{1, 0.72f, 0.66f});
    });
}

CustomizationMenuOptionsPanel &MakeOptions(SceneObject &parent, Menu &menu, CustomizationMenuColorsPanel &colors) {
    SceneObject &scrolled = MakePanel(parent, "Options");
    SceneObject &window = *scrolled.Parent(), &ground = *window.Parent();
    // Replaces the margins from MakePanel: 62 + 8 = 70 stay free below, so the options are cut off
    // above the keys and do not run beneath them.
    window.Need<UiRect>().Fill(Margin, Margin + KeepsKeysInSight::KeysHigh, Margin, Margin);
    // Makes a rect of no height across the parent's upper edge. What is put into it is measured
    // downwards from there, which gives the list and the keys the same origin.
    const auto hang = [](SceneObject &from, const char *name) -> UiRect & {
        UiRect &rect = ui::NewRect(from, name, Above, {0, 0}, {0, 0}, Above);
        rect.SetAnchors({0, 1}, {1, 1});
        rect.SetSizeDelta({0, 0});
        return rect;
    };
    UiRect &list = hang(scrolled, "List"), &keys = hang(ground, "Keys");
    // Half of the 8 units that the bar takes, so that the keys are centred under the lines.
    keys.SetAnchoredPosition({-4, 0}); // as the list, which leaves room for its bar
    // MakePanel gave it the scrolled object, which is 62 shorter than the list. With that one the
    // panel would be too low to hold the keys as well.
    ground.Get<FitsContent>()->content = list;
    ground.Add<KeepsKeysInSight>([&](KeepsKeysInSight &kept) {
        kept.list = list;
        kept.scrolled = scrolled.Get<UiRect>();
        kept.keys = keys;
    });
    SceneObject &content = list.Object();
    auto &panel = ground.Add<CustomizationMenuOptionsPanel>();
    panel.contentRect = list;
    panel.optionTemplates = {CategoryLine(menu), SwitchLine(), ColorLine(colors), HeaderLine(), MessageLine()};
    Label &message = ui::NewLabel(content, "Message", Above, {0, -46}, {RowWide, 60}, "", 20);
    message.bold = true;
    panel.bigMessageText = message;
    // The keys hang from their own rect in the ground, so scrolling does not move them. Both start
    // at the same place; the rect is handed over with each, so that they can be set apart.
    const auto key = [&](const char *text, Color color, auto action) -> MenuButton & {
        Button &made = Placed(Key(keys.Object(), text, color, menu, action), Above, {0, 0}, {88, 52}, Above);
        MenuButton &held = Hold<MenuButton>(made);
        held.rect = made.Get<UiRect>();
        return held;
    };
    panel.saveButton = key("Save", Yes, &Menu::SaveButtonPressed);
    GoesOn(*panel.saveButton->buttonButton);
    panel.cancelButton = key("Cancel", Plain, &Menu::CancelButtonPressed);
    LeadsBack(*panel.cancelButton->buttonButton);
    return panel;
}

CustomizationMenuColorsPanel &MakeColors(SceneObject &parent, Menu &menu) {
    // 13 * 28 = 364, within the 368 of a line.
    constexpr float Cell = 28; // thirteen of them are as wide as the panel
    SceneObject &content = MakePanel(parent, "Colors");
    // The component belongs on the ground, two levels above the content, so that switching its
    // object on or off takes the whole panel with it.
    auto &panel = content.Parent()->Parent()->Add<CustomizationMenuColorsPanel>();
    panel.menu = menu;
    panel.contentRect = content.Get<UiRect>();
    Label &title = ui::NewLabel(content, "Title", Above, {0, 0}, {RowWide, 36}, "", 20);
    title.bold = true;
    Placed(title, Above, {0, 0}, {RowWide, 36}, Above);
    panel.titleText = title;
    panel.colorButtonTemplate = Template("Swatch", [](SceneObject &root) {
        // The anchor is the upper left corner but the pivot the middle of the upper edge, so a
        // cell's place names its top centre.
        root.Add<UiRect>().Place(UpperLeft, {0, 0}, {Cell, Cell}, Above);
        root.Add<Image>().color = colors::Clear; // the gap belongs to it
        Image &face = ui::NewImage(root, "Face", Middle, {0, 0}, {24, 24}, colors::White);
        face.corner = 6;
        root.Add<Button>().face = face;
    });
    // One swatch is made at once, so the list is not empty from the start.
    panel.colorButtons.emplace_back(panel.colorButtonTemplate.Copy(&content).Need<Button>());
    Image &ring = ui::NewImage(content, "Chosen", UpperLeft, {0, 0}, {32, 32}, colors::White);
    // The ring is 4 larger than a cell, so its pivot lies at 30 / 32 = 0.9375 of its height, 2
    // below its top. Given the same place as a cell, it stands out by 2 on all sides.
    Placed(ring, UpperLeft, {0, 0}, {32, 32}, {0.5f, (32 + Cell) / 2 / 32});
    ring.corner = 9;
    ring.ring = 2.5f;
    ring.takesFingers = false;
    panel.selectedIcon = ring;
    panel.hintText = ui::NewLabel(content, "Hint", Above, {0, 0}, {RowWide, 30},
        "Touch a color: it is tried on at once.", 16, Label::Align::Middle, Soft);
    Button &done =
        Placed(Key(content, "Done", Yes, panel, &CustomizationMenuColorsPanel::DoneButtonPressed, Icon::Tick), Above,
            {0, 0}, {160, 60});
    // This one key is marked both as the way on and as the way back: a color is already tried on
    // when touched, so closing the panel is all that remains.
    panel.doneButton = Hold<MenuButton>(LeadsBack(GoesOn(done)));
    panel.doneButton->rect = done.Get<UiRect>();
    return panel;
}

// The camera's controls

CharacterCustomizationCamera &MakeCameraControls(SceneObject &page, SceneObject &parent, Menu &menu, Camera &camera) {
    constexpr float Wide = 62, SliderLong = 260;
    // The component sits on the page itself, while its widgets lie in the parent, which is the
    // page of parts.
    auto &controls = page.Add<CharacterCustomizationCamera>();
    controls.menu = menu;
    controls.camera3D = camera;
    SceneObject &panel = ui::NewRect(parent, "Camera", Middle, {-500, 0}, {Wide, 400}).Object();
    controls.controlsPanelRect = panel.Get<UiRect>();
    const auto zoom = [&](const char *name, Icon icon, float y, auto action) -> MenuButton & {
        Button &key = Placed(Key(panel, "", Plain, icon), Above, {0, y}, {Wide, Wide});
        key.Object().SetName(name);
        key.Pressed.Add(&controls, action);
        return Hold<MenuButton>(key);
    };
    // The keys are centred at -31 and -97, each 62 high, which leaves a gap of 4. They end at
    // -128, and the slider's ground begins at -140 in the panel of 400.
    controls.zoomInButton = zoom("Zoom in", Icon::Plus, -Wide / 2, &CharacterCustomizationCamera::ZoomIn);
    controls.zoomOutButton = zoom("Zoom out", Icon::Minus, -Wide * 1.5f - 4, &CharacterCustomizationCamera::ZoomOut);
    Image &ground = ui::NewImage(panel, "Ground", Below, {0, SliderLong / 2}, {Wide, SliderLong}, kit::Ground);
    ground.corner = 10;
    // Made lying, 230 long and 62 wide, then turned upright. That leaves 15 free at each end of
    // its ground.
    Slider &height = ui::NewSlider(panel, "Height", Below, {0, SliderLong / 2}, {SliderLong - 30, Wide});
    height.Object().SetLocalRotation(FromAngles(0, 0, -90)); // from the head down to the feet
    height.handle->SetWidth(34);
    height.handle->SetHeight(34);
    // Half of the handle's 34, which makes it round.
    height.face->Get<Image>()->corner = 17;
    controls.cameraHeightSlider = height;
    return controls;
}

/// Whatever lies free between the panels turns him.
FP_Lookpad &MakeTurningPad(SceneObject &page) {
    SceneObject &pad = Whole(page, "Turn him");
    // Nothing is to be seen of it, but the image gives the pad a surface that can be touched.
    pad.Add<Image>().color = colors::Clear;
    return pad.Add<FP_Lookpad>();
}

void MakeSlotChoice(SceneObject &page, Menu &menu) {
    Image &ground = ui::NewImage(page, "Choice", Middle, {-210, -280}, {300, 76}, kit::Ground);
    ground.corner = 14;
    // The two arrows have no words, so a name is passed for each object. A Ref is returned because
    // a plain auto would copy the button.
    const auto key = [&](const char *name, const char *text, Icon icon, Color color, float x, float wide, auto action) {
        Button &made = Placed(Key(ground.Object(), text, color, menu, action, icon), Middle, {x, 0}, {wide, 62});
        made.Object().SetName(name);
        return Ref(made);
    };
    // Widths of 62, 144 and 62 at -111, 0 and 111 leave 8 between the keys and 8 at both ends of
    // the 300.
    key("Previous character", "", Icon::ArrowLeft, Plain, -111, 62, &Menu::PrevCharacter);
    GoesOn(*key("Select", "Dress", Icon::Tick, Yes, 0, 144, &Menu::SelectCharacter));
    key("Next character", "", Icon::ArrowRight, Plain, 111, 62, &Menu::NextCharacter);
    menu.characterSelectPanelRect = ground.Get<UiRect>();
}

void MakeTeamPage(SceneObject &page, Menu &menu) {
    const auto key = [&](const char *name, const char *title, const char *line, Icon icon, Color color, Team team) {
        // Robbers stand at the left, cops at the right. Keys 330 wide, centred at -172 and 172,
        // leave 14 between them.
        const float side = team == Team::Robbers ? -1.0f : 1.0f;
        Button &made = Placed(Key(page, "", color), Below, {172 * side, 122}, {330, 88});
        made.Object().SetName(name);
        // The team is copied into the handler, since the parameter is gone when the key is
        // pressed. The menu is held by reference and lives on the page above these keys.
        made.Pressed.Add(&menu, [&menu, team] { menu.SelectTeam(Number(team)); });
        SceneObject &face = made.face->Object();
        Picture(face, "Icon", Left, {50, 2}, {50, 50}, icons::Get(icon));
        Label &words = Text(face, "Title", Left, {200, 14}, {220, 40}, title, 30, Label::Align::Left);
        words.bold = true;
        ui::NewLabel(face, "Line", Left, {200, -18}, {220, 24}, line, 15, Label::Align::Left, {1, 1, 1, 0.92f});
    };
    key("Dress robbers", "ROBBERS", "Dress your three robbers", Icon::Mask, No, Team::Robbers);
    key("Dress cops", "COPS", "Dress your three cops", Icon::Badge, Chosen, Team::Cops);
    LeadsBack(Placed(Key(page, "Back", Plain, menu, &Menu::Leave, Icon::ArrowLeft), Below, {0, 42}, {160, 64}));
}

}

SceneObject &MakeCharactersPage(Scene &scene) {
    SceneObject &page = Whole(Layer(scene, "Characters' canvas", Order, CanvasHigh), "Characters page");
    // Takes the first one without asking whether there is any, so this page has to be built after
    // the menu's characters.
    MainMenuCharacters &people = *scene.All<MainMenuCharacters>().front();
    Menu &menu = page.Add<Menu>();
    menu.robberPosition = DressingPlace(scene, Team::Robbers);
    menu.copPosition = DressingPlace(scene, Team::Cops);
    menu.teamPage = Whole(page, "Sides");
    MakeTeamPage(*menu.teamPage, menu);

    SceneObject &parts = Whole(page, "Parts");
    menu.customizationsPage = parts;
    // Made before the panels so that it lies beneath them, and connected further down, when the
    // camera controls exist.
    FP_Lookpad &pad = MakeTurningPad(parts);
    MakeSlotChoice(parts, menu);
    // The colors and the options share this one place, so one is meant to be seen at a time.
    UiRect &panels = ui::NewRect(parts, "Panels", Middle, {600, 0}, {PanelWide, MostHigh});
    menu.customizationsPanelRect = panels;
    menu.colorsPanel = MakeColors(panels.Object(), menu);
    // Needs the colors panel of the line above, because the template of a color line keeps a
    // reference to it.
    menu.optionsPanel = MakeOptions(panels.Object(), menu, *menu.colorsPanel);
    // Works with the camera that already shows the characters; the page makes none of its own.
    menu.cameraControls = MakeCameraControls(page, parts, menu, *people.camera3D->Get<Camera>());
    menu.cameraControls->rotateLookpad = pad;
    // Hangs from the page and not from the parts, so it can be shown over the choice of sides as
    // well.
    menu.loadingIcon = Busy(page);
    // Switched off only when all is connected. The caller gets the page back to show it.
    page.SetActive(false);
    return page;
}

}
