/*
 * Loads the menu scene in slices and builds its screen. PrepareMenuBeside starts the slow jobs
 * while the logo shows and, once they are done, leaves a street in firstStreet. BuildMenuScene
 * takes that street or makes its own, sets its pieces a few at a time, and ends with the stage and
 * then the screen. MakeScreen puts MainMenu, the backdrop and the settings on the canvas before
 * the home page, since the keys there reach for them.
 */
#include "content/scenes/characters_page.h"
#include "content/scenes/controls_editor.h"
#include "content/scenes/kit.h"
#include "content/scenes/menu_pages.h"
#include "content/scenes/menu_seasons.h"
#include "content/scenes/menu_stage.h"
#include "content/scenes/online_menu.h"

#include "content/city/city.h"
#include "content/city/piece_scenes.h"
#include "content/people/clips.h"
#include "content/people/skeleton.h"
#include "content/weapons/models.h"
#include "core/businesses.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/rehearsal.h"
#include "engine/text.h"
#include "menu/achievements_page.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "menu/menu_settings.h"
#include "ui/controls_customizations.h"

/// The main menu: both sides wait for the player on a street at sunset.
namespace content {

using namespace look;
using icons::Icon;

namespace {

/// Darkens the stage behind a page, as far as the page has grown, and keeps the fingers from what lies below.
class Backdrop : public Component {
public:
    std::vector<Ref<SceneObject>> pages;

private:
    // The widest active page sets the measure: at a scale of 0.5 the alpha is 0.175, at 1 it is
    // 0.35. Fingers are stopped from the first trace of growth, not only at full size.
    void OnLateFrame() override {
        float grown = 0;
        for (const Ref<SceneObject> &page : pages)
            if (page->IsActive()) grown = std::max(grown, page->LocalScale().x);
        Image &sheet = *Get<Image>();
        sheet.takesFingers = grown > 0;
        sheet.color.a = 0.35f * grown;
    }
};

/// What he has reached on this side, or what awaits him there.
std::string StarsOf(Team team, const char *otherwise) {
    // Stations count in neither sum for the cops. If two businesses offer 3 stars each and 2 and 1
    // are earned, robbers read "3 of 6 stars from robberies"; with none earned the given line
    // comes back.
    int earned = 0, most = 0;
    for (int number = 0; number < business::Count; ++number) {
        if (team == Team::Cops && business::IsStation(number)) continue;
        earned += PlayerData::Instance->GetHeistStatus(Number(team), number);
        most += business::facts[number].stars;
    }
    if (earned == 0) return otherwise;
    return fmt::format("{} of {} stars from {}", earned, most, team == Team::Robbers ? "robberies" : "calls");
}

// The kit's key gets no text, so its object is named afterwards and the icon and labels are laid
// on its face. The stars are counted once, as the key is made.
void AddTeamKey(
    SceneObject &row, const char *name, const char *line, Icon icon, Color color, MainMenu &menu, Team team) {
    Button &key =
        kit::Key(row, "", color, menu, [&menu, team] { menu.LoadSingleplayer(Number(team)); }, Icon::Count, {0, 72, 1});
    key.Object().SetName(name);
    SceneObject &face = key.face->Object();
    Picture(face, "Icon", Left, {44, 1}, {46, 46}, icons::Get(icon));
    const auto write = [&](const char *text, float y, float high, float size) -> Label & {
        Label &label = ui::NewLabel(face, text, Left, {0, 0}, {0, 0}, text, size, Label::Align::Left);
        label.Get<UiRect>()->Place(Left, {84, y}, {230, high}, Left);
        label.takesFingers = label.wraps = false;
        return label;
    };
    Label &title = write(name, 12, 36, 29);
    title.SetText(ToUpper(name));
    title.bold = true;
    title.outline = {0, 0, 0, 0.28f};
    write(line, -17, 20, 14).SetText(StarsOf(team, line));
}

/// The key leads to the page, and the page back by itself.
void Opens(Button &key, MainMenu &menu, SceneObject &page) {
    menu.menus.emplace_back(page);
    menu.Object().GetBelow<Backdrop>()->pages.emplace_back(page);
    // Since page is itself a reference, the handler holds the object and not this function's
    // parameter; the page must live as long as the key.
    key.Pressed.Add(&menu, [&menu, &page] { menu.ShowMenu(&page); });
}

/// Both sides, and below them the ways to everything else.
void MakeHomePage(Scene &scene, SceneObject &canvas, MainMenu &menu) {
    SceneObject &home = ui::NewRect(canvas, "Home page", Middle, {0, 0}, {0, 0}).Fill().Object();
    menu.menus.emplace_back(home);
    GameName(home, Above, {0, -34}, 56);

    SceneObject &notice = ui::NewRect(home, "Optimizing", Above, {0, -94}, {260, 44}).Object();
    kit::Paint(notice, kit::Ground);
    ui::NewLabel(notice, "Text", Middle, {0, 0}, {240, 30}, "Optimizing...", 16).takesFingers = false;
    notice.Get<Image>()->takesFingers = false;
    notice.SetActive(false);
    menu.optimizingNotification = notice;

    UiRect &keys = ui::NewRect(home, "Keys", Below, {0, 10}, {0, 130}, Below);
    // The anchors span the whole width, so the size below is a difference: with a Side of 20 the
    // keys are 64 narrower than the page.
    keys.SetAnchors({0, 0}, {1, 0});
    keys.SetSizeDelta({-2 * kit::Side() - 24, 130});
    keys.Object().Add<kit::Stack>().gap = 4;
    SceneObject &teams = kit::Across(keys.Object(), "Teams", {0, 72}, 16);
    AddTeamKey(teams, "Robbers", "Rob the city, outrun the law", Icon::Mask, kit::No, menu, Team::Robbers);
    AddTeamKey(teams, "Cops", "Answer the calls, stop them", Icon::Badge, kit::Chosen, menu, Team::Cops);
    SceneObject &others = kit::Across(keys.Object(), "Others");
    const auto key = [&](const char *text, Color color, Icon icon, float share) -> Button & {
        return kit::Key(others, text, color, icon, {0, kit::Row, share});
    };
    Opens(key("Play online", kit::Yes, Icon::Globe, 4.8f), menu, MakeOnlineMenu(scene, menu));
    // Opens would also enter this page in the backdrop's list, so its place in menus and its
    // handler are added by hand.
    SceneObject &characters = MakeCharactersPage(scene);
    menu.menus.emplace_back(characters); // on the stage itself, which stays bright
    key("Characters", kit::Plain, Icon::Person, 4.4f).Pressed.Add(&menu, [&menu, &characters] {
        menu.ShowMenu(&characters);
    });
    Button &achievements = key("Achievements", kit::Plain, Icon::Trophy, 4.8f);
    achievements.Pressed.Add(&menu, [&menu] { menu.Get<AchievementsPage>()->UpdateAchievementsMenu(); });
    Opens(achievements, menu, MakeAchievementsPage(canvas, menu));
    Button &settings = key("Settings", kit::Plain, Icon::Settings, 3.7f);
    settings.Pressed.Add(menu.settings.Get(), [&menu] {
        menu.settings->UpdateSettingsMenu();
        menu.settings->ShowSettingsPanel(MenuSettings::Audio);
    });
    Opens(settings, menu, MakeSettingsPage(canvas, menu));
}

// Needs the stage to be made already: front() must find a MainMenuCharacters, and DressMenuStage
// looks the stage up. Dressing comes last because it writes into menu.settings and reads
// menu.characters.
void MakeScreen(Scene &scene) {
    SceneObject &canvas = kit::Layer(scene, "Main menu", 10);
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.05f, 0.02f, 0.08f, 0.26f}, icons::Shade());
    shade.Get<UiRect>()->Fill();
    shade.takesFingers = false;
    MainMenu &menu = canvas.Add<MainMenu>();
    kit::Sheet(canvas, 0).Object().Add<Backdrop>();
    menu.characters = scene.All<MainMenuCharacters>().front();
    menu.settings = canvas.Add<MenuSettings>();
    menu.settings->controls = MakeControlsEditor(scene, menu);
    MakeHomePage(scene, canvas, menu);
    DressMenuStage(scene, menu);
}

Preparation PrepareMenu() {
    Preparation ready;
    ready.Run([] { city::TheCity(); });
    ready.Run([] { city::CityMaterial(); });
    ready.Run([] { icons::NightCity(); });
    // The job copies build, as the loop's variable may be gone by the time it runs.
    for (Build build : {Build::Male, Build::Female})
        ready.Run([build] { PersonPlan(build)->Prepare(); });
    // One job keeps the order: the icons come only after the weapons from 1 up have been through
    // InOnePiece.
    ready.Run([] {
        for (int weapon = 1; weapon < weapon::Count; ++weapon)
            weapons::InOnePiece(weapon);
        icons::For(icons::Label::Weapons);
    });
    return ready;
}

std::unique_ptr<city::Surroundings> MakeStreet() { return std::make_unique<city::Surroundings>(MenuStreet(), 300); }

std::unique_ptr<city::Surroundings> firstStreet; // made beside the logo

// The jobs start as the component is made, and each frame asks whether they are done. It then
// switches itself off, or it would make a new street every frame. Until then firstStreet stays
// empty.
class PreparesMenu : public Component {
private:
    void OnFrame() override {
        if (!ready.Done()) return;
        firstStreet = MakeStreet();
        ShowOnce();
        SetEnabled(false);
    }
    /// What takes the graphics driver longest is drawn below the black sheet, while the name has hardly begun to show.
    void ShowOnce() {
        SceneObject &below = kit::Layer(Object().Scene(), "Below", -1);
        ui::NewImage(below, "Night", Middle, {0, 0}, {0, 0}, colors::White, icons::NightCity()).Get<UiRect>()->Fill();
        Picture(below, "Icon", Middle, {0, 0}, {9, 9}, icons::Get(Icon::Badge));
        Object().AddChild("Wall").Add<MeshRenderer>([](MeshRenderer &wall) {
            wall.materials = {city::CityMaterial()};
            wall.givesWay = true;
        });
        Rehearsal::Begin();
    }
    Preparation ready = PrepareMenu();
};

}

void PrepareMenuBeside(SceneObject &logo) { logo.Add<PreparesMenu>(); }

// Returns true while there is more to do. Each build must start with slice 0, which refills the
// statics; after a false, a call without it would reach for the back of an empty list.
bool BuildMenuScene(Scene &scene, int slice) {
    static Preparation ready;
    static std::unique_ptr<city::Surroundings> street;
    static std::vector<void (*)(Scene &)> left;
    if (slice == 0) {
        ready = PrepareMenu();
        street = std::move(firstStreet);
        // Taken from the back, one a call: the stage comes first, then the screen that needs it.
        left = {MakeScreen, MakeMenuStage};
    }
    if (!ready.Done()) return true;
    if (!street) street = MakeStreet();
    constexpr int PiecesAtOnce = 10;
    // If BuildNext says true 25 times, three calls take 10, 10 and 5, and the third goes on to
    // make the stage. Later calls pass through here again and must get false at once.
    for (int i = 1; street->BuildNext(scene); ++i)
        if (i == PiecesAtOnce) return true;
    left.back()(scene);
    left.pop_back();
    return !left.empty();
}

}
