/*
 * Builds the achievements page of the main menu: two scrolling lists side by side, robbers first,
 * and three templates for the boxes that go into them. MakeAchievementsPage lays out the page and
 * hands titles, list parents and templates to an AchievementsPage on the menu's object. BeginBox
 * makes what the boxes have in common, and each template adds its own figures. Two components then
 * follow the contents every late frame: Golden colours the sign, FitsWeapons sets the height.
 */
#include "content/scenes/menu_pages.h"

#include "content/scenes/kit.h"
#include "menu/achievements_page.h"
#include "menu/main_menu.h"

namespace content {

using namespace kit;
using namespace look;

namespace {

constexpr float Middle = 108, BoxHeight = 53.5f; // where the rules put a box, and how far apart
constexpr Vec2 StarsSize{54, 18};

/// What all boxes share: a round sign, a title, and a line across the whole.
template <class Box> Box &BeginBox(SceneObject &root, float width, float high) {
    Box &box = root.Add<Box>();
    // The pivot is given as a share of the width, so it lies 108 units from the left edge whatever
    // the width: for a box 322 wide it is 108 / 322, about 0.335.
    box.achievementBoxRect = root.Add<UiRect>().Place({0, 1}, {0, 0}, {width, high}, {Middle / width, 0.5f});
    Paint(root, Lifted);
    // Placed from the top by half the height of a common box, so the sign stays beside the title
    // in the taller weapon box too. Golden finds it by this name.
    Image &ground = ui::NewImage(root, "Sign", UpperLeft, {28, -BoxHeight / 2}, {38, 38}, Well);
    ground.corner = 19;
    box.thumbnail = Picture(ground.Object(), "Icon", look::Middle, {0, 0}, {26, 26}, {});
    const auto line = [&](const char *name, float y, float right, float size) -> Label & {
        Label &label = ui::NewLabel(root, name, UpperLeft, {0, 0}, {0, 0}, "", size, Label::Align::Left);
        // What is kept free on the right differs: the title leaves 70 for stars or figures, so in
        // a box 322 wide it gets 322 - 54 - 70 = 198.
        label.Get<UiRect>()->Place(UpperLeft, {54, y}, {width - 54 - right, size + 6}, UpperLeft);
        label.wraps = false;
        label.fits = true;
        return label;
    };
    box.title = line("Title", -6, 70, Body);
    box.title->bold = true;
    box.description = line("Description", -27, 8, Small);
    box.description->color = Soft;
    return box;
}

/// Golden when everything is reached.
template <class Box> class Golden : public Component {
public:
    // Must be set before the first late frame, since calling an empty std::function throws.
    std::function<bool(const Box &)> complete;

private:
    void OnLateFrame() override {
        Image &ground = *Object().Find("Sign")->template Get<Image>();
        ground.color = complete(*Get<Box>()) ? Color{0.45f, 0.33f, 0.08f} : Well;
    }
};

Template HeistBox(float width) {
    return Template("Heist achievement", [width](SceneObject &root) {
        auto &box = BeginBox<StarHeistAchievementMenuBox>(root, width, BoxHeight);
        for (bool empty : {true, false}) {
            Image &stars = ui::NewImage(root, empty ? "Stars" : "Earned stars", UpperRight, {0, 0}, StarsSize,
                empty ? Soft : Gold, icons::ThreeStars(empty));
            stars.Get<UiRect>()->Place(UpperRight, {-10, -7}, StarsSize, UpperRight);
            // With horizontal filling one picture of three stars can show just a part of its
            // width.
            stars.filling = Image::Filling::Horizontal;
            (empty ? box.starsClear : box.starsFull) = stars;
        }
        EndAlike(*box.starsClear, *box.starsFull);
        root.Add<Golden<StarHeistAchievementMenuBox>>().complete = [](const auto &one) {
            // The box counts as complete once its empty stars are switched off.
            return !one.starsClear->IsEnabled();
        };
    });
}

Label &Figures(SceneObject &root, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Label::Align align) {
    Label &label = ui::NewLabel(root, name, anchor, {0, 0}, {0, 0}, "", Body, align);
    // The anchor serves as pivot too, so place is the distance from a corner of the box to the
    // same corner of the text.
    label.Get<UiRect>()->Place(anchor, place, size, anchor);
    label.sprites = icons::For(icons::Label::Achievements);
    label.wraps = false;
    return label;
}

Template ScoreBox(float width) {
    return Template("Score achievement", [width](SceneObject &root) {
        auto &box = BeginBox<ScoreAchievementMenuBox>(root, width, BoxHeight);
        box.score = Figures(root, "Score", UpperRight, {-10, -6}, {110, 21}, Label::Align::Right);
        root.Add<Golden<ScoreAchievementMenuBox>>().complete = [](const auto &one) {
            // Completion is read from the text itself: sprite 0 among the figures turns the sign
            // golden. Whoever changes how the text marks it must change this search as well.
            return one.score->Text().find("<sprite=0>") != std::string::npos;
        };
    });
}

/// Two texts beside each other, a line for each weapon. The box grows with them.
class FitsWeapons : public Component {
    void OnLateFrame() override {
        const auto &box = *Get<WeaponMasterAchievementMenuBox>();
        // 58 units above the texts and 6 below them: kills 136 high make a box of 200.
        const float high = 64 + box.killsCount->PreferredHeight();
        UiRect &rect = *box.achievementBoxRect;
        if (rect.Size().y == high) return;
        rect.SetHeight(high);
        // Keeps the pivot 28 units below the top at any height, near the middle of a common box;
        // at 200 it is 1 - 0.14 = 0.86.
        rect.SetPivot({rect.Pivot().x, 1 - 28 / high});
        // The texts get the height of the whole box though they begin 58 lower; as they are
        // aligned to the top, their lines do not move.
        for (const Ref<Label> &text : {box.starsAndWeapons, box.killsCount})
            text->Get<UiRect>()->SetHeight(high);
    }
};

Template WeaponMasterBox(float width) {
    return Template("Weapon master", [width](SceneObject &root) {
        // The height of 200 is a start, which FitsWeapons replaces as soon as the kills need
        // another.
        auto &box = BeginBox<WeaponMasterAchievementMenuBox>(root, width, 200);
        box.starsAndWeapons = Figures(root, "Weapons", UpperLeft, {20, -58}, {width / 2, 100}, Label::Align::Left);
        box.starsAndWeapons->sprites = icons::For(icons::Label::Weapons);
        box.starsAndWeapons->ground = Lifted; // weapons never used are grey, and still to be seen
        box.killsCount = Figures(root, "Kills", UpperRight, {-20, -58}, {60, 100}, Label::Align::Right);
        for (const Ref<Label> &text : {box.starsAndWeapons, box.killsCount})
            text->upright = Label::Upright::Top;
        root.Add<FitsWeapons>();
    });
}

}

SceneObject &MakeAchievementsPage(SceneObject &canvas, MainMenu &menu) {
    const Vec2 screen = canvas.Get<Canvas>()->Size();
    const Vec2 size(std::min(700.0f, screen.x - 2 * Side()), std::min(440.0f, screen.y - 16));
    // Two columns share what the margins of 28 and the gap of 12 leave, less 8 each: a page 700
    // wide gives 660 / 2 - 8 = 322.
    const float width = (size.x - 28 - 12) / 2 - 8; // of a box
    SceneObject &page = Box(canvas, "Achievements page", size.x, size.y);
    // The first menu is looked up at the press, not now, so the list must hold one by then.
    Head(page, "Achievements").close.Pressed.Add(&menu, [&menu] { menu.ShowMenu(menu.menus.front().Get()); });
    AchievementsPage &achievements = menu.Object().Add<AchievementsPage>();
    SceneObject &columns = Across(page, "Teams", {0, 0, 1}, 12);
    // The number of the team is its place in both arrays: 0 for robbers, 1 for cops.
    for (std::size_t team = 0; team < 2; ++team) {
        SceneObject &column = Column(columns, team == 0 ? "Robbers' list" : "Cops' list", {0, 0, 1}, 2);
        SceneObject &head = Across(column, "Title", {0, 28});
        Sign(head, icons::Get(team == 0 ? Icon::Mask : Icon::Badge), 24, team == 0 ? No : Chosen);
        Label &title = Words(head, "", Strong, {0, 0, 1});
        title.sprites = icons::For(icons::Label::Achievements);
        achievements.achievementsTitles.at(team) = title;
        achievements.achievementsParents.at(team) = ScrollsPlaced(column).Get<UiRect>();
    }
    achievements.jobAchievementTemplate = HeistBox(width);
    achievements.scoreAchievementTemplate = ScoreBox(width);
    achievements.weaponMasterAchievementTemplate = WeaponMasterBox(width);
    return page;
}

}
