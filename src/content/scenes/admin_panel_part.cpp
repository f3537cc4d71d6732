/*
 * Builds the administrators' panel: ten keys in two columns on the left and the page they choose
 * on the right, under a common headline. MakeAdminPanel creates the AdminPanel first; the Make
 * functions then build one page after another, store the widgets in the panel's page structures
 * and tie presses and changes to the panel's methods. A page is known by its place in panel.pages,
 * so pages have to be added in the order of the keys. The headline comes before the film page,
 * which uses one of its labels. No setting is applied here; that is left to AdminPanel.
 */
#include "content/scenes/admin_panel_part.h"

#include "admin/admin_items.h"
#include "admin/admin_panel.h"
#include "content/icons/glyph.h"
#include "content/scenes/kit.h"
#include "content/scenes/player_row.h"
#include "content/vehicles/vehicle_models.h"
#include "ui/players_dialogs.h"

namespace content {

namespace {

using namespace kit;
using look::Gold, look::Middle;

constexpr int Order = 50; // as all dialogs
constexpr float PanelHigh = 280, Line = 44, Narrow = 6, TextSize = 13, ListRow = 24, PoseRow = 40;
// The step leaves 3 units between keys. Five rows take 4 * 53 + 50 = 262 units, which just fits
// into the 280 of the layer less an edge of 8 above and below.
constexpr Vec2 Tile{56, 50}, TileStep{59, 53};
constexpr const char *Save = "Save";

/// Two reels on a body with its lens.
SpritePtr MovieCameraSign() {
    return icons::Own([](Glyph &glyph) {
        glyph.Disc({-0.42f, 0.46f}, 0.3f).Disc({0.26f, 0.5f}, 0.34f).Bar({-0.1f, -0.22f}, {1.14f, 0.76f}, 0.1f);
        glyph.Area({{0.5f, -0.22f}, {0.92f, 0.12f}, {0.92f, -0.56f}});
        // After Cut() come smaller discs at the centres of both reels and of the body, which
        // become their holes.
        glyph.Cut().Disc({-0.42f, 0.46f}, 0.11f).Disc({0.26f, 0.5f}, 0.13f).Disc({-0.1f, -0.22f}, 0.17f);
    });
}

// The ten keys

Image &MakeTile(SceneObject &parent, int page, SpritePtr icon, const char *word) {
    // Keys run left to right, then down, by whole division: page 3 stands in column 1, row 1, at
    // (59, -53). Half a key is added below because the image is placed by its middle, here (87,
    // -78).
    const Vec2 place(static_cast<float>(page % 2) * TileStep.x, -static_cast<float>(page / 2) * TileStep.y);
    Image &face =
        ui::NewImage(parent, std::string(word) + " page", {0, 1}, place + Vec2(Tile.x, -Tile.y) * 0.5f, Tile, Lifted);
    face.corner = 10;
    face.edge = 3;
    look::Picture(face.Object(), "Icon", Middle, {0, 8}, Vec2(22), std::move(icon));
    Label &text = ui::NewLabel(face.Object(), "Text", Middle, {0, -13}, {Tile.x - 4, 14}, word, 10.5f);
    text.bold = text.fits = true;
    text.wraps = false;
    Image &bar = ui::NewImage(face.Object(), "Bar", {0, 0.5f}, {3.5f, 0}, {3, 24}, Gold);
    bar.corner = 1.5f;
    // The bar lies upon the key and must not keep a finger from it.
    bar.takesFingers = false;
    look::Tappable(face);
    face.Object().Add<Painted>();
    return face;
}

void MakeTiles(SceneObject &parent, AdminPanel &panel) {
    // In the order of the page numbers, as the loop below takes entry by number. A new page needs
    // an entry at its own place here and its page built at the same place in MakeAdminPanel.
    constexpr std::pair<Icon, const char *> Tiles[]{{Icon::Settings, "Settings"}, {Icon::Crown, "Admins"},
        {Icon::Boot, "Kick, ban"}, {Icon::Block, "Banned"}, {Icon::Clock, "Time"}, {Icon::AddCar, "Spawn"},
        {Icon::Roller, "Paint"}, {Icon::RemoveCar, "Delete"}, {Icon::Teleport, "Teleport"}, {Icon::Video, "Film"}};
    SceneObject &tiles = Column(parent, "Pages", {TileStep.x + Tile.x, 0});
    // MakeTile places the keys by hand in two columns; a working stack would line them up in one.
    tiles.Get<Stack>()->SetEnabled(false);
    for (int page = 0; page < admin_page::Count; ++page) {
        const auto &[icon, word] = Tiles[page];
        // The film key gets its own drawing, so Icon::Video from the table is passed over for it.
        Image &face =
            MakeTile(tiles, page, page == admin_page::MovieCamera ? MovieCameraSign() : icons::Get(icon), word);
        // The page number is copied into the handler, since the loop variable is gone when the key
        // is pressed.
        face.Get<Button>()->Pressed.Add(&panel, [&panel, page] { panel.MainButtonPressed(page); });
        panel.mainButtons.emplace_back(face);
    }
}

// What pages are made of

SceneObject &Page(SceneObject &box, const char *name) { return Column(box, name, {0, 0, 1}, Narrow); }
/// One of the panels of a page, of which one shows.
SceneObject &Part(SceneObject &page, const char *name) { return Column(page, name, {0, 0, 1}, Narrow); }
// An empty column that takes up the free room. One above the keys pushes them to the bottom; one
// on each side of a text holds it in the middle.
void Rest(SceneObject &column) { Column(column, "Rest", {0, 0, 1}); }
UiRect &List(SceneObject &part) { return *ScrollsPlaced(part).Get<UiRect>(); }
Label &Name(SceneObject &part) {
    Label &name = Words(part, "", Strong, {0, 46}, Label::Align::Middle);
    name.fits = true;
    return name;
}

// A key of the panel's usual height, tied to a method of the panel. In a row it takes an equal
// share of the width, so three keys get a third each, less the gaps; in a column the share would
// stretch its height instead, so there it is 0 and the height stays 44.
template <class Action>
Button &Does(
    SceneObject &parent, const char *text, Color color, AdminPanel &panel, Action action, Icon icon = Icon::Count) {
    const bool shares = parent.Get<Stack>() && parent.Get<Stack>()->across;
    return Key(parent, text, color, panel, action, icon, {0, Line, shares ? 1.0f : 0.0f});
}

/// The title stands above and says the value.
Slider &Titled(SceneObject &parent, const char *name, float high, float highest) {
    // The parts add up to the height asked for: 17 for the title, high - 20 for the slider and 3
    // below. A card of 48 has a slider of 28. Whoever changes one of them must change the others.
    SceneObject &card = Column(parent, "Card", {0, high, 0}, 0, {12, 0, 12, 3});
    Paint(card, Lifted);
    Label &title = Words(card, "", TextSize, {0, 17});
    title.fits = true;
    title.wraps = false;
    Slider &slider = ui::NewSlider(card, name, Middle, {0, 0}, {180, high - 20}, 0, highest);
    slider.whole = true;
    slider.Object().Add<Cell>([&](Cell &cell) { cell.size.y = high - 20; });
    return slider;
}

Toggle &Asks(SceneObject &parent, const char *title) {
    // The words take the width that the toggle leaves and shrink rather than wrap, so a long title
    // does not make the line higher.
    SceneObject &line = kit::Line(parent, "Line", {0, 40, 1});
    Label &words = Words(line, title, TextSize, {0, 0, 1});
    words.fits = true;
    words.wraps = false;
    Toggle &toggle = ui::NewToggle(line, title, Middle, {0, 0}, {42, 26});
    toggle.Object().Add<Cell>([](Cell &cell) { cell.size = {42, 26}; });
    return toggle;
}

SceneObject &Pair(SceneObject &form) { return Across(form, "Pair", {0, 0}, Narrow); }

// Settings and time

void MakeSettings(SceneObject &box, AdminPanel &panel) {
    GameSettingsPage &page = panel.gameSettingsPage;
    // The form scrolls by itself, while Save is added to the page around it and so stays in sight
    // below.
    SceneObject &all = Page(box, "Settings"), &form = Scrolls(all, {0, 0, 1}, Narrow);
    form.Parent()->SetName("Settings form");
    panel.pages.emplace_back(all);

    SceneObject &names = Pair(form);
    page.hostDropdown = Choice(names, "Host", {""}, {0, 0, 1});
    page.hostDropdown->usable = page.hostDropdown->dims = false; // it stays where it is
    page.nameInput = Field(names, "Name", "", 32);

    SceneObject &secret = Pair(form), &wanted = Column(secret, "Password", {0, 0, 1}, 2);
    Words(wanted, "Password", Small, {0, 18}, Label::Align::Left, Soft);
    SceneObject &answers = Across(wanted, "Answers", {0, Line}, Narrow);
    // Makes one of two keys that together answer yes or no. Both call the same method with their
    // own answer, and the page keeps their images, not the keys.
    const auto answer = [&](const char *text, bool on) -> Image & {
        MenuButton &tab = Tab(answers, text, Icon::Count, {0, Line, 1});
        tab.buttonButton->Pressed.Add(&panel, [&panel, on] { panel.PasswordButtonPressed(on); });
        return *tab.buttonImage;
    };
    page.passwordNoButton = answer("No", false);
    page.passwordYesButton = answer("Yes", true);
    page.passwordInput = Field(secret, " ", "Password", 10);
    // Set apart from the name field above, whose text stays readable.
    page.passwordInput->secret = true;

    SceneObject &sides = Pair(form), &rules = Pair(form);
    page.deathmatchDropdown = Choice(sides, "Deathmatch", {"Teams", "Free for all", "No killing"}, {0, 0, 1});
    page.teamBalanceDropdown = Choice(sides, "Team balance", {"Off", "On"}, {0, 0, 1});
    page.heistsDropdown = Choice(rules, "Heists", {"Allowed", "Disabled"}, {0, 0, 1});
    page.muteChatDropdown = Choice(rules, "Mute chat", {"None", "All", "Public", "Team"}, {0, 0, 1});
    SceneObject &hidden = Pair(form), &off = Pair(form);
    page.hideNicknamesToggle = Asks(hidden, "Hide nicknames");
    page.hidePlayersMapIconToggle = Asks(hidden, "Hide map icons");
    page.disablePlayerTrackingToggle = Asks(off, "No tracking");
    page.disableVehicleRespawnToggle = Asks(off, "No car respawn");
    Does(all, Save, Yes, panel, &AdminPanel::GameSettingsSave, Icon::Tick);
}

void MakeTime(SceneObject &box, AdminPanel &panel) {
    TimeWeatherPage &page = panel.timeWeatherPage;
    SceneObject &all = Page(box, "Time");
    panel.pages.emplace_back(all);
    // Fills the two references of the page by name, so slider and text belong together. The
    // handler drops the new value: all three sliders call the same method, which has to look at
    // the sliders itself.
    const auto scale = [&](const char *name, Ref<Slider> &slider, Ref<Label> &text, float highest) {
        slider = Titled(all, name, 48, highest);
        text = TextOf(*slider);
        slider->Changed.Add(&panel, [&panel](float) { panel.TimeWeatherSlidersUpdated(); });
    };
    // Sliders begin at 0, take whole steps and include their highest value, so the hours run from
    // 0 to 23 and the minutes from 0 to 59.
    scale("Hour", page.hourSlider, page.hourSliderText, 23);
    scale("Minute", page.minuteSlider, page.minuteSliderText, 59);
    scale("Time speed", page.timeSpeedSlider, page.timeSpeedSliderText, 31);
    Rest(all);
    Does(all, Save, Yes, panel, &AdminPanel::TimeWeatherSave, Icon::Tick);
}

// Players

void MakeAdmins(SceneObject &box, AdminPanel &panel) {
    AdminListPage &page = panel.adminListPage;
    // The page has three panels: the list and the questions before a demotion and a promotion.
    // They fill the same room, so one is meant to show at a time; the choice is not made here.
    SceneObject &all = Page(box, "Admins"), &list = Part(all, "List");
    panel.pages.emplace_back(all);
    page.adminListPanel = list;
    page.contentRect = List(list);
    // The key is a child of the list's contents, so it scrolls with them. Nothing stacks these
    // contents, hence the place given by hand.
    Button &add =
        Does(page.contentRect->Object(), "Add admin", Plain, panel, &AdminPanel::AddAdminSelected, Icon::Plus);
    page.addAdminButton = add.Get<UiRect>();
    page.addAdminButton->Place({0.5f, 1}, {0, 0}, {200, Line});

    // Builds one question with its own text and action; the label is handed back through info, the
    // panel as the result. Cancel is the same method for both questions, so it cannot tell by
    // itself which one was open.
    const auto confirm = [&](const char *name, Ref<Label> &info, const char *text, Color color, auto action) {
        SceneObject &part = Part(all, name);
        Rest(part);
        info = Name(part);
        Rest(part);
        SceneObject &keys = Across(part, "Keys", {0, Line}, Narrow);
        GoesOn(Does(keys, text, color, panel, action));
        LeadsBack(Does(keys, "Cancel", Plain, panel, &AdminPanel::AdminConfirmCancelPress));
        return Ref<SceneObject>(part);
    };
    page.demoteConfirmPanel =
        confirm("Demotion", page.demoteConfirmInfo, "Demote", No, &AdminPanel::AdminDemoteConfirmPress);
    page.promoteConfirmPanel =
        confirm("Promotion", page.promoteConfirmInfo, "Promote", Yes, &AdminPanel::AdminPromoteConfirmPress);
}

void MakeKickBan(SceneObject &box, AdminPanel &panel) {
    constexpr int LongestReason = 80;
    KickBanPage &page = panel.kickBanPage;
    // One confirmation serves both kick and ban: the name and the reason are shared, and the key
    // pressed decides which of the two is done.
    SceneObject &all = Page(box, "Kick, ban"), &list = Part(all, "List"), &confirm = Part(all, "Confirmation");
    panel.pages.emplace_back(all);
    page.playersPanel = list;
    page.contentRect = List(list);
    page.confirmPanel = confirm;
    page.confirmInfo = Name(confirm);
    // The last but one argument limits the text to 80 characters.
    page.reasonInput = Field(confirm, "Reason", "", LongestReason, {0, 0});
    page.reasonInput->Object().SetName("Kick reason");
    Rest(confirm);
    SceneObject &keys = Across(confirm, "Keys", {0, Line}, Narrow);
    GoesOn(Does(keys, "Kick", No, panel, &AdminPanel::KickConfirm));
    Does(keys, "Ban", No, panel, &AdminPanel::BanConfirm);
    LeadsBack(Does(keys, "Cancel", Plain, panel, &AdminPanel::KickBanCancel));
}

void MakeBanned(SceneObject &box, AdminPanel &panel) {
    BannedListPage &page = panel.bannedListPage;
    SceneObject &all = Page(box, "Banned"), &list = Part(all, "List"), &confirm = Part(all, "Confirmation");
    panel.pages.emplace_back(all);
    page.bannedListPanel = list;
    page.contentRect = List(list);
    page.confirmPanel = confirm;
    // Unlike the question before a kick there is nothing to type here, so the name stands in the
    // middle between two rests.
    Rest(confirm);
    page.confirmInfo = Name(confirm);
    Rest(confirm);
    SceneObject &keys = Across(confirm, "Keys", {0, Line}, Narrow);
    GoesOn(Does(keys, "Unban", Yes, panel, &AdminPanel::UnbanConfirm));
    LeadsBack(Does(keys, "Cancel", Plain, panel, &AdminPanel::UnbanCancel));
}

void MakeTeleport(SceneObject &box, AdminPanel &panel) {
    SceneObject &all = Page(box, "Teleport");
    panel.pages.emplace_back(all);
    // Just the empty scrolling list is made here; the panel gets its rectangle to put rows into.
    panel.teleportPage.contentRect = List(all);
}

// Vehicles

constexpr Vec2 GridCell{115, 90}, GridFace{109, 84};

/// A face in its cell, which takes the finger as a whole.
template <class Item> Image &MakeGridItem(SceneObject &root, Item &item) {
    item.rectTransform = root.Add<UiRect>().Place({0, 1}, {0, 0}, GridCell);
    // Invisible, but it covers the whole cell, so a tap on the gap around the face counts as well.
    root.Add<Image>([](Image &touch) { touch.color = colors::Clear; });
    Image &face = ui::NewImage(root, "Face", Middle, {0, 0}, GridFace, Plain);
    face.corner = 10;
    root.Add<Button>([&](Button &button) {
        button.face = face;
        button.Pressed.Add(&item, &Item::ItemSelected);
    });
    return face;
}

Template VehicleItem() {
    return Template("Vehicle", [](SceneObject &root) {
        ASpawnVehicleItem &item = root.Add<ASpawnVehicleItem>();
        Image &face = MakeGridItem(root, item);
        face.edge = 3;
        // Symbol and preview share their middle and begin without a picture. The preview, 103
        // wide, leaves the face's edge of 3 free on both sides: 109 - 6 = 103.
        item.waiting = look::Picture(face.Object(), "Icon", Middle, {0, 1}, Vec2(34), {}, Soft);
        item.preview = look::Picture(face.Object(), "Picture", Middle, {0, 1}, {103, 77}, {});
    });
}

Template ColorItem() {
    return Template("Colour", [](SceneObject &root) {
        AVehicleColorItem &item = root.Add<AVehicleColorItem>();
        Image &face = MakeGridItem(root, item);
        item.colorImage = face;
        // A faint line around the face, so that a colour close to that of the ground can still be
        // made out.
        Image &rim = ui::NewImage(face.Object(), "Rim", Middle, {0, 0}, GridFace, {1, 1, 1, 0.3f});
        rim.corner = face.corner;
        rim.ring = 1;
        rim.takesFingers = false;
    });
}

// Room for three cells in a row and 8 more: 3 * 115 + 8 = 353 units.
UiRect &Grid(SceneObject &page) { return *ScrollsPlaced(page, {3 * GridCell.x + 8, 0, 1}).Get<UiRect>(); }

void MakeVehicles(SceneObject &box, AdminPanel &panel) {
    SceneObject &spawn = Page(box, "Spawn"), &paint = Page(box, "Paint"), &away = Page(box, "Delete");
    // Three pages are added at once, and their order here gives them their numbers, right after
    // Time and before Teleport.
    for (SceneObject *page : {&spawn, &paint, &away})
        panel.pages.emplace_back(page);
    panel.spawnVehiclePage.contentRect = Grid(spawn);
    panel.spawnVehiclePage.item = VehicleItem();
    // Both kinds of motorcycle share a symbol and the helicopter has its own; whatever else there
    // is, a new type included, shows as a car.
    panel.spawnVehiclePage.symbolOf = [](VehicleType type) {
        const bool bike = type == VehicleType::CivMoto || type == VehicleType::PoliceMoto;
        return icons::Get(type == VehicleType::PoliceHelicopter ? Icon::Helicopter
                          : bike                                ? Icon::Motorcycle
                                                                : Icon::Car);
    };
    // The part spans 0.58 of the width and 0.435 of the height, a ratio of 4 to 3. The preview of
    // 103 by 77 has nearly the same, so a part of a square picture is not stretched.
    panel.spawnVehiclePage.previewPart.low = {0.24f, 0.28f};
    panel.spawnVehiclePage.previewPart.high = {0.82f, 0.715f};
    for (const VehicleModel &model : VehicleModels())
        panel.spawnVehiclePage.models.emplace_back(model.number, model.type);
    panel.vehicleColorPage.contentRect = Grid(paint);
    panel.vehicleColorPage.item = ColorItem();

    SceneObject &confirm = Part(away, "Confirmation");
    // An empty panel that takes the place of the question; the page needs both, as one of them is
    // to show.
    panel.deleteVehiclePage.emptyPanel = Part(away, "Nothing");
    panel.deleteVehiclePage.confirmPanel = confirm;
    Rest(confirm);
    Words(confirm, "Your vehicle disappears for everybody.", Body, {0, 24}, Label::Align::Middle);
    Rest(confirm);
    GoesOn(Does(confirm, "Delete vehicle", No, panel, &AdminPanel::DeleteVehicleConfirm, Icon::Bin));
}

// The movie camera

Template PoseItem() {
    return Template("Pose", [](SceneObject &root) {
        UiRect &rect = root.Add<UiRect>().Place({0.5f, 1}, {0, 0}, {178, PoseRow});
        root.Add<Stack>([](Stack &stack) {
            stack.across = true;
            stack.grows = false;
            stack.gap = 3;
        });
        root.Add<MovieCameraPoseRow>([&](MovieCameraPoseRow &row) {
            row.rect = rect;
            // Load takes what the others leave: 178 less two keys of 36 and two gaps of 3 is 100
            // units. Its label is kept for the row to write in.
            Button &load = Key(root, "Load", Plain, row, &MovieCameraPoseRow::LoadPose, Icon::Count, {0, PoseRow, 1});
            row.loadText = TextOf(load);
            row.moveButton =
                Key(root, "", Plain, row, &MovieCameraPoseRow::MovePose, Icon::ArrowUp, {36, PoseRow}).Object();
            Key(root, "", Plain, row, &MovieCameraPoseRow::DeletePose, Icon::Bin, {36, PoseRow});
        });
    });
}

/// In the panel's first line while the page is open.
class InHeadline : public Component {
public:
    Ref<Label> label;

private:
    // The label lies outside the page and would not vanish with it, so it follows the page by
    // these two calls.
    void OnEnabled() override { label->SetEnabled(true); }
    void OnDisabled() override { label->SetEnabled(false); }
};

void MakeFilmForm(SceneObject &form, AdminPanel &panel) {
    MovieCameraPage &page = panel.movieCameraPage;
    // Takes any argument, as sliders, toggles and the dropdown report values of different types,
    // and drops it. Each change leads to the same method, which has to read the widgets itself.
    const auto changed = [&panel](auto) { panel.MovieCameraSettingsUpdated(); };
    const auto scale = [&](Ref<Slider> &slider, Ref<Label> &text, float highest) {
        slider = Titled(form, "Slider", Line, highest);
        text = TextOf(*slider);
        slider->Changed.Add(&panel, changed);
    };
    const auto asks = [&](Ref<Toggle> &toggle, const char *title) {
        toggle = Asks(form, title);
        toggle->Changed.Add(&panel, changed);
    };
    constexpr float FastestMove = 100, FastestLook = 100, Smoothest = 100; // twice metres a second; look speed 50 jumps
    scale(page.moveSpeedSlider, page.moveSpeedText, FastestMove);
    scale(page.lookSpeedSlider, page.lookSpeedText, FastestLook);
    asks(page.lookAtTargetToggle, "Look at target");
    asks(page.moveWithTargetToggle, "Move with target");
    asks(page.rotateWithTargetToggle, "Rotate with target");
    Does(form, "Target is this place", Plain, panel, &AdminPanel::MovieCameraSetTargetPosition, Icon::Pin);
    page.customActionDropdown =
        Choice(form, "Two taps on \"Pose\"", {"Nothing", "Jump to the next pose", "Fly to the next pose"}, {0, 0});
    page.customActionDropdown->Changed.Add(&panel, changed);
    scale(page.moveStartSmoothSlider, page.moveStartSmoothText, Smoothest);
    scale(page.moveStopSmoothSlider, page.moveStopSmoothText, Smoothest);
    scale(page.lookStartSmoothSlider, page.lookStartSmoothText, Smoothest);
    scale(page.lookStopSmoothSlider, page.lookStopSmoothText, Smoothest);
    // Has the same title as a toggle among the settings, but belongs to the movie camera: it takes
    // effect through changed, not through Save.
    asks(page.hideNicknames, "Hide nicknames");
    asks(page.instantMoveToggle, "Move at full speed");
    asks(page.instantLookToggle, "Turn at full speed");
    asks(page.swipeToSpinToggle, "Swipe to spin");
    asks(page.moveXAxisToggle, "Move sideways");
    asks(page.moveYAxisToggle, "Move forward");
    asks(page.lookXAxisToggle, "Look sideways");
    asks(page.lookYAxisToggle, "Look up and down");
    Does(form, "Reset", Plain, panel, &AdminPanel::MovieCameraResetSettings);
}

void MakeFilm(SceneObject &box, AdminPanel &panel) {
    MovieCameraPage &page = panel.movieCameraPage;
    // A row instead of a column, with the camera on the left and its poses on the right. It is
    // still one object in panel.pages, so it counts as one page.
    SceneObject &all = Across(box, "Film", {0, 0, 1}, Narrow);
    panel.pages.emplace_back(all);
    // The label is copied from the page at this moment, so MakeHeadline must have run before;
    // otherwise the reference would be empty when the page is shown.
    all.Add<InHeadline>([&](InHeadline &headline) { headline.label = page.currentTargetText; });

    SceneObject &left = Column(all, "Camera", {0, 0, 1}, Narrow);
    Button &toggle = Does(left, "Start Movie Camera", Yes, panel, &AdminPanel::ToggleMovieCameraButton, Icon::Video);
    // The key is made with Icon::Video so that it has an image named "Icon" at all; the drawing is
    // then exchanged for the one on the film tile.
    toggle.face->Object().Find("Icon")->Get<Image>()->sprite = MovieCameraSign();
    page.toggleMovieCameraButton = Hold<SingleButton>(toggle);
    MakeFilmForm(Scrolls(left, {0, 0, 1}, 4), panel);

    constexpr float SaveHigh = 42, SavePlace = -18;
    // 8 units wider than the rows and the save key, which are 178.
    SceneObject &poses = ScrollsPlaced(all, {186, 0});
    page.contentRect = poses.Get<UiRect>();
    // The key's middle lies 18 below the top and half its height is 21, so the contents begin 39
    // high and just hold the key while there are no poses.
    page.contentRect->SetHeight(-SavePlace + SaveHigh / 2);
    page.poseRow = PoseItem();
    Button &save = Does(poses, "Save pose", Plain, panel, &AdminPanel::MovieCameraSavePose, Icon::Plus);
    save.Get<UiRect>()->Place({0.5f, 1}, {0, SavePlace}, {178, SaveHigh});
}

// The frame

void MakeHeadline(SceneObject &box, AdminPanel &panel) {
    SceneObject &line = Across(box, "Headline", {0, 36}, Narrow, {8, 0, 0, 0});
    panel.movieCameraPage.currentTargetText = Words(line, "", TextSize);
    // Off from the start, since the film page need not be the first one shown; InHeadline turns it
    // on.
    panel.movieCameraPage.currentTargetText->SetEnabled(false);
    panel.infoLabel = Words(Column(line, "Info", {0, 0, 1}), "", TextSize, {0, 36}); // keeps its room while it blinks
    // Closing goes through PlayersDialogs and not through the panel itself, unlike the other keys
    // here.
    LeadsBack(
        Key(line, "", Plain, panel, [] { Tell(&PlayersDialogs::HideAdminPanel, false); }, Icon::Cross, {Line, Line}))
        .Object()
        .SetName("Close administration");
}

// Kept in loadingPage and not added to panel.pages, so it has no number and no key.
SceneObject &MakeWaiting(SceneObject &box) {
    SceneObject &page = Page(box, "Waiting");
    Rest(page);
    Busy(page);
    Rest(page);
    return page;
}

}

void MakeAdminPanel(Scene &scene) {
    SceneObject &layer = Layer(scene, "Administration", Order, PanelHigh);
    // Side() is measured on a layer High units high. This one has 280, so the margin is scaled to
    // cover the same part of the screen.
    const float side = Side() * PanelHigh / High, edge = 8;
    layer.Add<AdminPanel>([&](AdminPanel &panel) {
        SceneObject &view = ui::NewRect(layer, "Panel", Middle, {0, 0}, {0, 0}).Object();
        panel.view = view;
        view.Get<UiRect>()->Fill(side, edge, side, edge);
        // The sheet is a child of the inset view, so the negative margins cancel the inset and it
        // reaches the borders of the screen again.
        Sheet(view, 0.3f).Get<UiRect>()->Fill(-side, -edge, -side, -edge);
        view.Add<Stack>([](Stack &stack) {
            stack.across = true;
            stack.grows = false;
            stack.gap = Narrow;
        });
        MakeTiles(view, panel);
        SceneObject &box = Column(view, "Page", {0, 0, 1}, Narrow, {Narrow, Narrow, Narrow, Narrow});
        Paint(box, Ground, 14).shadow = 10;
        MakeHeadline(box, panel);
        // Settings must come first and film last: MainButtonPressed gets the number of a key, and
        // a page put in elsewhere would shift all behind it to the wrong keys.
        MakeSettings(box, panel); // in the order of their numbers
        MakeAdmins(box, panel);
        MakeKickBan(box, panel);
        MakeBanned(box, panel);
        MakeTime(box, panel);
        MakeVehicles(box, panel);
        MakeTeleport(box, panel);
        MakeFilm(box, panel);
        panel.loadingPage = MakeWaiting(box);
        panel.playerRow = PlayerRow(ListRow);
    });
}

}
