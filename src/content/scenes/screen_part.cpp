/*
 * Builds what the player watches while playing: health, money and wanted level on one layer,
 * weapon, ammunition, siren, fuel and robbery buttons on another, and the small shops on a third.
 * The rules components StatsUI, WeapsStatsUI, VehicleSirenUI, VehicleFuelUI and the shops receive
 * references to the widgets and do the switching; plates and symbols they have no field for follow
 * a leading picture through ShowWith. MakeScreen runs the builders, including those for messages,
 * death and dialogs. ConnectScreen comes afterwards, since it joins the money display to a menu
 * that is not built here.
 */
#include "content/scenes/screen.h"

#include "engine/graphics.h"
#include "player/fp_button.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "ui/dialogs_ui.h"
#include "ui/first_steps.h"
#include "ui/floating_shops.h"
#include "ui/stats_ui.h"
#include "ui/vehicle_fuel_ui.h"
#include "ui/vehicle_siren_ui.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/car_input.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

/// What the player reads at a glance, in the upper corners, away from the thumbs: his state on the left, what he holds
/// on the right.
namespace content {

using namespace look;
using icons::Icon;

namespace {

// His state

Image &MakeBar(SceneObject &canvas, const char *name, float y, Icon icon, Color iconColor, Color color) {
    // Ground, mark and bar lie side by side on the layer, not in one another, so a bar that
    // changes its width leaves the other two as they are. The ground spans 10 to 140 and the full
    // bar 38 to 138, just inside it.
    Image &ground = ui::NewImage(canvas, "Ground", UpperLeft, {75, y}, {130, 24}, Ground);
    ground.corner = 7;
    ground.takesFingers = false;
    Image &mark = Picture(canvas, "Mark", UpperLeft, {24, y}, {18, 18}, icons::Get(icon), iconColor);
    Image &bar = ui::NewImage(canvas, name, UpperLeft, {0, 0}, {100, 20}, color);
    // The pivot is on the left, so a narrower bar keeps its beginning: at a width of 50 it runs
    // from 38 to 88.
    bar.Get<UiRect>()->Place(UpperLeft, {38, y}, {100, 20}, Left);
    bar.corner = 5;
    bar.takesFingers = false;
    ShowWith(bar, {&ground, &mark});
    return bar;
}

/// Its size is set by the rules, for one to three stars or a time.
void MakeWanted(SceneObject &canvas, StatsUI &stats) {
    Image &panel = ui::NewImage(canvas, "Wanted", Above, {0, 0}, {220, 128}, Ground);
    // Hung by its upper edge, so resizing and the scaling below keep it 8 under the top of the
    // screen and centred. At 0.36 the 220 by 128 come out as about 79 by 46.
    panel.Get<UiRect>()->Place(Above, {0, -8}, {220, 128}, Above);
    panel.Object().SetLocalScale(One * 0.36f);
    panel.corner = 30;
    panel.takesFingers = false;
    Image &lamp = Picture(panel.Object(), "Mark", Left, {64, 0}, {88, 88}, icons::Get(Icon::Siren), Alarm);
    ShowWith(panel, {&lamp});
    // Both rows lie on the same place, pale behind gold. A star is 70 wide, so a fill of two
    // thirds shows two of three.
    const auto row = [&](const char *name, bool empty, Color color) -> Image & {
        Image &stars = ui::NewImage(panel.Object(), name, Left, {0, 0}, {210, 70}, color, icons::ThreeStars(empty));
        stars.Get<UiRect>()->Place(Left, {132, 0}, {210, 70}, Left);
        stars.filling = Image::Filling::Horizontal;
        stars.takesFingers = false;
        return stars;
    };
    stats.wantedStats = panel;
    stats.wantedStars = row("Stars behind", true, {1, 1, 1, 0.8f});
    stats.wantedStars2 = row("Stars", false, Gold);
    // Starts at 123, where the stars lie too, so the panel is meant to show either the time or the
    // stars.
    stats.wantedTimeText = Text(panel.Object(), "Time", Left, {188, 0}, {130, 60}, "", 44);
    stats.wantedTimeText->bold = stats.wantedTimeText->fits = true;
    stats.wantedTimeText->wraps = false;
}

}

// Fills the layer with the player's state and leaves it hidden until the rules know the values. It
// uses ControlsReference, the layout for layers that the player can scale, so its measures are not
// those of the 800 by 450 layers.
void MakeStatistics(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Statistics", 12, ControlsReference);
    StatsUI &stats = canvas.Add<StatsUI>();
    stats.healthUI = MakeBar(canvas, "Health", -22, Icon::Health, {1, 0.4f, 0.38f}, {171 / 255.0f, 0, 0});
    // A child that fills the health bar, so it shrinks along with it. The bar's colour can then
    // stay as it is.
    Image &light = ui::NewImage(stats.healthUI->Object(), "Light", Middle, {0, 0}, {0, 0}, {1, 0.42f, 0.38f, 0.42f});
    light.Get<UiRect>()->Fill(); // as bright as the armour
    light.corner = 5;
    light.takesFingers = false;
    ShowWith(*stats.healthUI, {&light});
    stats.armourUI = MakeBar(canvas, "Armour", -49, Icon::Armour, {0.55f, 0.75f, 1}, {0.25f, 0.5f, 0.85f});
    stats.playerMoney = Text(canvas, "Money", UpperLeft, {226, -22}, {150, 30}, "$0", 24, Label::Align::Left);
    stats.playerMoney->bold = true;
    MakeWanted(canvas, stats);

    // Clear itself: it is there for the rules to switch and measure, while the ground and the bag
    // are what is seen and follow it.
    Image &loot = ui::NewImage(canvas, "Heist money", UpperLeft, {0, 0}, {105, 64}, colors::Clear);
    loot.Get<UiRect>()->Place(UpperLeft, {146, -50}, {105, 64}, Left);
    loot.takesFingers = false;
    Image &ground = ui::NewImage(loot.Object(), "Ground", Middle, {0, 0}, {0, 0}, Ground);
    // The margins leave a ground of 73 by 30 out of 105 by 64. It grows with the carrier when the
    // rules widen that for a longer sum.
    ground.Get<UiRect>()->Fill(0, 17, 32, 17); // the rules leave room behind the sum
    ground.corner = 9;
    ground.takesFingers = false;
    Image &bag = Picture(loot.Object(), "Bag", Left, {20, 1}, {26, 26}, icons::Get(Icon::MoneyBag), Gold);
    ShowWith(loot, {&ground, &bag});
    stats.heistMoney = loot;
    stats.heistMoneyText = Text(loot.Object(), "Amount", Left, {98, 0}, {120, 28}, "", 18, Label::Align::Left);
    stats.heistMoneyText->bold = true;

    // Begins at -59, while the wanted panel at its first size ends at -54, so the two can be shown
    // together.
    Image &timer = ui::NewImage(canvas, "Objective timer", Above, {0, -74}, {108, 30}, colors::White);
    timer.corner = 9;
    timer.takesFingers = false;
    Image &clock = Picture(timer.Object(), "Clock", Left, {18, 0}, {20, 20}, icons::Get(Icon::Clock));
    ShowWith(timer, {&clock});
    stats.objectiveTimer = timer;
    stats.objectiveTimerText = Text(timer.Object(), "Time", Middle, {12, 0}, {80, 26}, "", 18);
    stats.objectiveTimerText->bold = true;
    // Graphic is the common base of pictures and writing, so one list can hold both. Grounds and
    // marks are missing on purpose: they follow their leaders.
    for (const Ref<Graphic> &hidden : {Ref<Graphic>(stats.healthUI), Ref<Graphic>(stats.armourUI),
             Ref<Graphic>(stats.playerMoney), Ref<Graphic>(stats.wantedStats), Ref<Graphic>(stats.wantedStars),
             Ref<Graphic>(stats.wantedStars2), Ref<Graphic>(stats.wantedTimeText), Ref<Graphic>(loot),
             Ref<Graphic>(stats.heistMoneyText), Ref<Graphic>(timer), Ref<Graphic>(stats.objectiveTimerText)})
        hidden->SetEnabled(false);
}

// What he holds

namespace {

/// Shows what is in hand and opens the weapons menu.
void MakeWeaponsButton(GameScene &game, SceneObject &canvas) {
    // Lays one outline per weapon on the same spot of the button and gives it to the weapon as
    // spriteSmall, so changing weapons comes down to switching pictures. The weapon list therefore
    // has to be filled before this runs.
    Image &button = Panel(canvas, "Weapons", UpperRight, {-76, -33}, {128, 46});
    Tappable(button).Pressed.Add(game.weapsManager, &WeapsManager::ShowWeapsMenu);
    for (const Ref<WeaponInfo> &weapon : game.weaponList->weapons) {
        Image &picture =
            Picture(button.Object(), "Picture", Middle, {0, 0}, {92, 40}, icons::WeaponOutline(weapon->weapIndex));
        // Starts with the weapon of index 0 in hand; without this, the outlines would lie over one
        // another.
        picture.SetEnabled(weapon->weapIndex == 0);
        weapon->spriteSmall = picture;
    }
    Invite(button.Object(), [] {
        return FirstSteps::ThingToBuy() != 0 || FirstSteps::Invites({FirstSteps::Step::Weapon, FirstSteps::Step::Arms});
    });
}

// Offers two counts, a wide one with a symbol for rounds and a narrow one for grenades. Both end
// at -56 from the right edge and overlap, so they take turns.
void MakeAmmunition(SceneObject &canvas, WeapsStatsUI &panel) {
    Image &ground = ui::NewImage(canvas, "Ammunition", UpperRight, {-106, -71}, {100, 24}, Ground);
    ground.corner = 7;
    ground.takesFingers = false;
    Image &rounds = Picture(ground.Object(), "Rounds", Left, {14, 0}, {16, 16}, icons::Get(Icon::Ammo), Gold);
    ShowWith(ground, {&rounds});
    panel.weaponAmmo = ground;
    panel.weaponAmmoText = Text(ground.Object(), "Count", Middle, {10, 0}, {76, 22}, "", 16);
    Image &few = ui::NewImage(canvas, "Grenades", UpperRight, {-79, -71}, {46, 24}, Ground);
    few.corner = 7;
    few.takesFingers = false;
    panel.weaponAmmoText2 = Text(canvas, "Count of grenades", UpperRight, {-79, -71}, {46, 22}, "", 16);
    // Here the writing leads and the ground follows, since the panel has a field for the number
    // alone. With the rounds above, the ground is the leader.
    ShowWith(*panel.weaponAmmoText2, {&few});
    panel.weaponAmmoText->bold = panel.weaponAmmoText2->bold = true;
    // Has to come last, as it works on the fields filled above.
    panel.HideWeaponAmmo();
}

// The siren

/// A picture that the rules tint and switch, on a round ground.
Image &MakeLamp(SceneObject &canvas, const char *name, Vec2 place, Icon icon, float size = 44) {
    // Only the returned picture is switched, and ground and rim follow it. It covers 0.72 of the
    // size, 36 of 50, and stays open to fingers because callers put their buttons on it.
    Image &ground = ui::NewImage(
        canvas, "Ground", UpperRight, place, Vec2(size), {0.08f, 0.1f, 0.16f, 0.75f}, icons::Get(Icon::Disc));
    Image &rim = Picture(canvas, "Rim", UpperRight, place, Vec2(size), icons::Get(Icon::Ring), {1, 1, 1, 0.55f});
    Image &lamp = ui::NewImage(canvas, name, UpperRight, place, Vec2(size * 0.72f), colors::White, icons::Get(icon));
    ground.takesFingers = false;
    ShowWith(lamp, {&ground, &rim});
    return lamp;
}

// Describes one key of a siren panel. The text may be empty, which means no caption, but not null,
// since its first letter is read. The lamp points to the field that receives the key's ground, and
// is null for a key that the rules do not light.
struct SirenKey {
    const char *name;
    Icon icon;
    const char *text;
    std::function<void(VehicleSirenUI &)> press;
    Ref<Image> *lamp;
};

// Lays the keys out from left to right and writes the grounds back through the lamp pointers.
// These have to point into something that outlives the call, here the siren component itself.
SceneObject &MakeSirenPanel(SceneObject &canvas, VehicleSirenUI &siren, const char *name, std::vector<SirenKey> keys) {
    constexpr float Key = 46, Height = 26; // over the middle of the screen, below what the game says there
    // Five keys give 5 * 46 + 8 = 238, three give 146. Half the width is taken off the place
    // below, so the right edge stays at -116 however many keys there are.
    const float width = Key * static_cast<float>(keys.size()) + 8;
    Image &panel = Panel(canvas, name, {1, 0.5f}, {-116 - width / 2, Height}, {width, 54});
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const SirenKey &key = keys[i];
        // The middles lie at 27, 73, 119 and so on. Keys are 42 wide, which leaves 4 between them
        // and 6 at both ends.
        Image &ground = ui::NewImage(
            panel.Object(), key.name, Left, {Key * (static_cast<float>(i) + 0.5f) + 4, 0}, {42, 44}, {0, 0, 0, 0.5f});
        ground.corner = 8;
        // With a caption above it, the symbol moves down by 4; without one it sits in the middle.
        Picture(ground.Object(), "Icon", Middle, {0, key.text[0] ? -4.0f : 0.0f}, {26, 26}, icons::Get(key.icon));
        if (key.text[0]) Text(ground.Object(), "Text", Middle, {0, 15}, {42, 14}, key.text, 11).bold = true;
        // The function is copied into the handler because the list of keys is gone once this call
        // returns. The siren is held by reference and has to live as long as the button.
        ground.Object().Add<Button>().Pressed.Add(&siren, [&siren, press = key.press] { press(siren); });
        if (key.lamp) *key.lamp = ground;
    }
    panel.Object().SetActive(false);
    return panel.Object();
}

// Makes the round siren button and the two panels of keys, one for police cars and one for
// ambulances. Both panels call the same VehicleSirenUI, which is also handed to the weapon panel
// and to the car's input.
void MakeSiren(GameScene &game, SceneObject &canvas, WeapsStatsUI &panel) {
    VehicleSirenUI &siren = canvas.Add<VehicleSirenUI>();
    Image &lamp = MakeLamp(canvas, "Siren", {-88, -118}, Icon::Siren, 50);
    siren.sirenButtonImage = lamp;
    lamp.Object().Add<UiGroup>();
    siren.sirenButton = lamp.Object().Add<FP_Button>([](FP_Button &button) { button.defaultAlpha = 1; });
    const auto tone = [](int number) { return [number](VehicleSirenUI &ui) { ui.SirenPressed(number); }; };
    const auto mute = [](VehicleSirenUI &ui) { ui.MutePressed(); };
    const auto horn = [](VehicleSirenUI &ui) { ui.HornPressed(); };
    // Has to be a reference: the keys take the addresses of its fields, and in a copy the lamps
    // would be lost to the siren.
    auto &police = siren.policeSirenPanel;
    police.panel = MakeSirenPanel(canvas, siren, "Police siren",
        {{"Siren 1", Icon::Siren, "WAIL", tone(1), &police.siren1Button},
            {"Siren 2", Icon::Siren, "YELP", tone(2), &police.siren2Button},
            {"Siren 3", Icon::Siren, "PIERCE", tone(3), &police.siren3Button},
            {"Mute siren", Icon::SoundOff, "", mute, &police.muteButton}, {"Horn", Icon::Horn, "", horn, nullptr}});
    auto &ambulance = siren.ambulanceSirenPanel;
    ambulance.panel = MakeSirenPanel(canvas, siren, "Ambulance siren",
        {{"Ambulance siren on", Icon::Siren, "", tone(1), &ambulance.sirenButton},
            {"Mute ambulance", Icon::SoundOff, "", mute, &ambulance.muteButton},
            {"Ambulance horn", Icon::Horn, "", horn, nullptr}});
    lamp.SetEnabled(false);
    panel.vehicleSiren = siren;
    game.carInput->vehicleSirenUI = siren;
}

// The fuel gauge

/// The rules draw the bar faintly. This one lies on it and shows its colour in full.
class BrightBar : public Component {
    // Takes on the hue of the bar beneath but not its faintness: an opacity of 0.3 becomes 0.95,
    // while 0 stays 0, so a bar faded out by the rules does not come back. It is a component
    // beside the picture, so it runs on while that is switched off and can switch it on again.
    void OnLateFrame() override {
        const Image &faint = Object().Parent()->Need<Image>();
        Image &bright = *Get<Image>();
        bright.SetEnabled(faint.IsEnabled());
        bright.color = faint.color.WithAlpha(faint.color.a > 0 ? 0.95f : 0);
    }
};

}

// Places the gauge on the layer it is given; on the weapon panel it appears and vanishes with that
// canvas.
void MakeFuelGauge(SceneObject &canvas) {
    VehicleFuelUI &gauge = canvas.Add<VehicleFuelUI>();
    gauge.carFuelBgSprites = {icons::FuelGauge(false), icons::FuelGauge(true)};
    Image &ground =
        ui::NewImage(canvas, "Fuel gauge", Below, {0, 24}, {98, 24}, {1, 1, 1, 160 / 255.0f}, icons::FuelGauge(false));
    Image &bar = ui::NewImage(ground.Object(), "Fuel", Left, {59, 0}, {66, 9}, colors::Green);
    Image &bright = ui::NewImage(bar.Object(), "Bright", {0, 0}, {0, 0}, {0, 0}, colors::Green);
    // Fills the bar, so it follows the width that the rules set through carFuelValRect.
    bright.Get<UiRect>()->Fill();
    bright.corner = 2;
    bright.Object().Add<BrightBar>();
    for (Image *image : {&ground, &bar, &bright}) {
        image->takesFingers = false;
        image->SetEnabled(false);
    }
    gauge.carFuelBgImage = ground;
    gauge.carFuelValImage = bar;
    gauge.carFuelValRect = bar.Get<UiRect>();
}

namespace {

// Gathers the weapon button, ammunition, siren, fuel gauge and robbery buttons on one layer. Its
// canvas starts switched off, which hides them together whatever their own state.
void MakeWeaponPanel(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Weapon panel", 13, ControlsReference);
    WeapsStatsUI &panel = canvas.Add<WeapsStatsUI>();
    panel.canvas = canvas.Get<Canvas>();
    panel.canvas->SetEnabled(false);
    MakeWeaponsButton(game, canvas);
    MakeAmmunition(canvas, panel);
    MakeSiren(game, canvas, panel);
    MakeFuelGauge(canvas);
    const auto robbery = [&](const char *name, Vec2 place, Icon icon, void (WeapsStatsUI::*press)()) -> Image & {
        Image &lamp = MakeLamp(canvas, name, place, icon);
        lamp.Object().Add<Button>().Pressed.Add(&panel, press);
        lamp.SetEnabled(false);
        return lamp;
    };
    // Not switched off here like the robbery buttons, so it appears as soon as the canvas does.
    Image &crew = MakeLamp(canvas, "Characters", {-168, -34}, Icon::People);
    panel.charactersDialogButton = crew.Object().Add<Button>();
    Invite(crew.Object(), [] { return FirstSteps::Invites({FirstSteps::Step::Crew, FirstSteps::Step::Share}); });
    // This and the house robbery take the same place, so they are meant to be shown in turn. They
    // end 3 to the left of the siren's ground.
    panel.heistInfoButton = robbery("Robbery", {-138, -112}, Icon::Mask, &WeapsStatsUI::HeistInfoButtonPressed);
    panel.houseHeistButton =
        robbery("House robbery", {-138, -112}, Icon::House, &WeapsStatsUI::HouseHeistButtonPressed);
}

// Shops that sell one thing

void MakeFloatingShops(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Floating shops", 11);
    FloatingShopsCanvas &shops = canvas.Add<FloatingShopsCanvas>();
    shops.canvas = canvas.Get<Canvas>();
    shops.canvas->SetEnabled(false);
    shops.canvasRect = canvas.Get<UiRect>();
    shops.uiCamera = *game.uiCamera;
    // Takes the common base of the shops, so one furnishing serves both kinds. The object is
    // switched off at the end, with everything in it.
    const auto fill = [&](FloatingShopUI &shop, const char *button, Icon icon) {
        SceneObject &object = shop.Object();
        shop.positionRect = object.Get<UiRect>();
        Image &buy = Panel(object, button, Middle, {0, 0}, {132, 46});
        Picture(buy.Object(), "Icon", Left, {26, 0}, {32, 32}, icons::Get(icon));
        shop.priceText = Text(buy.Object(), "Price", Middle, {20, 0}, {84, 36}, "", 22);
        shop.priceText->bold = true;
        Tappable(buy).Pressed.Add(&shop, &FloatingShopUI::OnButtonPress);
        shop.buyButton = buy.Object();
        // Hangs on the shop and not on the button, so it can still be read when the button has
        // been switched off.
        shop.confirmationText = Text(object, "Confirmation", Middle, {0, 0}, {260, 60}, "", 20);
        shop.confirmationText->bold = true;
        object.SetActive(false);
    };
    shops.fuelShopUI = ui::NewRect(canvas, "Fuel shop", Middle, {0, 0}, {132, 46}).Object().Add<FloatingFuelShopUI>();
    fill(*shops.fuelShopUI, "Buy fuel can", Icon::FuelCan);
    shops.fireworksShopUI =
        ui::NewRect(canvas, "Fireworks shop", Middle, {0, 0}, {132, 46}).Object().Add<FloatingFireworksShopUI>();
    fill(*shops.fireworksShopUI, "Buy fireworks", Icon::Star);
}

}

void MakeScreen(GameScene &game) {
    MakeStatistics(game);
    MakeWeaponPanel(game);
    MakeFloatingShops(game);
    MakeObjectives(game);
    MakeDeathScreen(game);
    MakeDialogs(game);
}

// Needs StatsUI from MakeScreen and the canvas of the weapons menu, so both have to exist by now;
// with no StatsUI in the scene there would be no front entry to take.
void ConnectScreen(GameScene &game) {
    StatsUI &stats = *game.scene.All<StatsUI>().front();
    SceneObject &weapons = game.weapsManager->weapsMenuCanvas->Object();
    Label &purse = Text(weapons, "Money to spend", UpperLeft, {100, -22}, {170, 30}, "$0", 24, Label::Align::Left);
    purse.bold = true;
    // Both labels go into the one list, so the sum in the menu and the one on the screen are
    // written from the same place. The assignment replaces whatever the list held before.
    game.gameManager->moneyText = {stats.playerMoney, purse};
}

// A static object that hands over both functions as the program starts, so nothing here has to
// call them by name.
static const ScenePart part{70, MakeScreen, ConnectScreen};

}
