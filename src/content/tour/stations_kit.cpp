/*
 * Fills sample pages with parts of the kit so that pictures show how they look: a list of games, a
 * form, keys and fields in several states, icons and a question. For each page ShowPages makes a
 * layer over the last scene, lets one function fill it, takes the picture and destroys the layer
 * before the next page begins. The contents are made up, and no key on the pages is tapped.
 */
#include "content/scenes/kit.h"
#include "content/tour/tour.h"
#include "engine/scene.h"

namespace content {

using namespace look;
using namespace kit;

namespace {

// The numbers are worked out from the row: the first game shows 23 / 24 and 38ms, the ninth 15 /
// 24 and 174ms. More than 24 rows would bring the players below zero.
void ShowGames(SceneObject &layer, int count) {
    SceneObject &page = Box(layer, "Games", 600, 330);
    Tabs(Across(page, "Lists"), {"Recommended", "Public", "Private", "Clans only"}, 0);
    SceneObject &list = Scrolls(page);
    for (int number = 0; number < count; ++number) {
        SceneObject &row = Across(list, "Game", {0, Row}, 10, {12, 0, 6, 0});
        Paint(row, Lifted);
        Words(row, fmt::format("Downtown Heat {}", number + 1), 16, {0, 0, 1});
        Words(row, fmt::format("{} / 24", 23 - number), Body, {60, 0});
        Words(row, fmt::format("{}ms", 38 + 17 * number), Body, {56, 0}, Label::Align::Right);
        Key(row, "Join", Yes, Icon::Count, {78, Row});
    }
}

// The last number given to a field repeats the upper limit named in its hint, so the two have to
// be changed together.
void ShowCreateGame(SceneObject &layer) {
    SceneObject &box = Box(layer, "Create game", 520);
    Words(box, "Create game", kit::Title, {}, Label::Align::Middle);
    SceneObject &first = Across(box, "First", {0, 66}, 12);
    Choice(first, "Host", {"Frankfurt - 38ms", "London - 51ms"});
    Field(first, "Name", "3 to 32 characters", 32);
    SceneObject &second = Across(box, "Second", {0, 66}, 12);
    Switch(second, "Password", true);
    Field(second, "Password", "3 to 10 letters or digits", 10);
    SceneObject &keys = Across(box, "Keys");
    Key(keys, "Back", Plain, Icon::ArrowLeft);
    Key(keys, "Create", Yes, Icon::Tick);
}

/// Keys and fields in all their states.
void ShowStates(SceneObject &layer) {
    SceneObject &box = Box(layer, "States", 600);
    Head(box, "As the rules paint them");
    Tabs(Across(box, "Tabs"), {"Sound", "Graphics", "Controls"}, 2);
    SceneObject &keys = Across(box, "Keys");
    Hold<MenuButton>(Key(keys, "Join", No, Icon::Tick));
    Hold<MenuButton>(Key(keys, "Leave", Plain, Icon::Tick));
    Hold<MenuButton>(Key(keys, "Join", Lifted, Icon::Tick)).SetInteractable(false);
    SceneObject &colours = Across(box, "Colours");
    // These three are made Plain and coloured afterwards, so the picture shows what SetButtonColor
    // makes of a finished key; the second colour is half transparent.
    Hold<MenuButton>(Key(colours, "Start Movie Camera", Plain, Icon::SwitchView)).SetButtonColor({0, 0.9f, 0.2f});
    Hold<MenuButton>(Key(colours, "WATCH\nVIDEO", Plain, Icon::Video)).SetButtonColor({0.22f, 0.86f, 0.13f, 0.5f});
    Hold<MenuButton>(Key(colours, "Stop", Plain, Icon::Send)).SetButtonColor(colors::White);
    SceneObject &fields = Across(box, "Fields", {}, 12);
    Field(fields, "Clan name", "3 to 24 letters", 24).Set("Harbour Foxes");
    TextInput &tag = Field(fields, "Clan tag", "2 to 6 letters", 6);
    // One letter, fewer than the hint asks for, to go with the error, which is set by hand below.
    tag.Set("F");
    tag.Get<MenuInputField>()->SetError("The clan tag must be between 2 and 6 characters long!");
    Image &share = Meter(box, No);
    share.fill = 0.4f;
    TextOf(share).SetText("NEXT LEVEL: 12 KILLS");
}

void ShowIcons(SceneObject &layer) {
    SceneObject &box = Box(layer, "Icons", 480);
    for (int row = 0; row < 2; ++row) {
        SceneObject &line = Across(box, "Row", {0, 84}, 12);
        // Shows eleven icons from Icon::Note on, six in the first row and five in the second. They
        // must follow one another in the enumeration.
        for (int i = 0; i < 6 && row * 6 + i < 11; ++i)
            Sign(line, icons::Get(static_cast<Icon>(static_cast<int>(Icon::Note) + row * 6 + i)), 62);
    }
}

}

/// Pages made of the kit, over the main menu.
static void ShowPages(Tour &tour) {
    const auto show = [&](const char *name, const char *seen, const std::function<void(SceneObject &)> &make) {
        SceneObject &layer = Layer(*Scenes::All().back(), name, 20);
        make(layer);
        tour.Wait(0.2f);
        // Only the page of games has this list. It is dragged before the picture, which so shows
        // it scrolled.
        if (layer.Find("Games/Scrolls")) tour.Drag("Scrolls", {0, 150}, 0.3f);
        tour.Picture(name, seen);
        // Goes before the next page is made, or the pages would lie on top of one another.
        layer.Destroy();
        tour.Wait(0.1f);
    };
    show("games", "tabs over a list that scrolls", [](SceneObject &layer) { ShowGames(layer, 9); });
    show("create-game", "a form", ShowCreateGame);
    show("states", "tabs, keys and fields in all their states", ShowStates);
    show("icons", "the newest icons", ShowIcons);
    show("question", "a question with two answers", [](SceneObject &layer) {
        Ask(layer, "Leave clan", "Are you sure you want to leave the clan?", "Leave", "Cancel", No);
    });
}

const Tour::Station kitStation{50, "kit", ShowPages};

}
