/*
 * Builds the player's weapons and the screens that go with them: hands and weapons before the eyes
 * with a camera of their own, the sights, the weapons menu and the shop. MakeWeapons adds the
 * components to the player and stores them in the game scene, then fills the weapon list, from
 * which MakeMenu makes its cards; MakeShop hangs its panel on the canvas that MakeMenu made, so
 * their order is fixed. Taps go from the cards to WeapsManager or, in the shop, to the entry
 * itself. ConnectWeapons then joins these components to one another, to the buttons and to the
 * pools.
 */
#include "content/scenes/kit.h"
#include "content/scenes/screen.h"
#include "content/scenes/touch_controls.h"

#include "content/effects/effects.h"
#include "content/icons/icons.h"
#include "content/sounds/world_sounds.h"
#include "content/weapons/hand_held.h"
#include "content/weapons/moves.h"
#include "core/items.h"
#include "core/layers.h"
#include "core/tags.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "menu/hold_to_load.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/fp_controller.h"
#include "player/fp_weapon_list.h"
#include "player/fps_hands_rig.h"
#include "player/the_player.h"
#include "ui/first_steps.h"
#include "weapons/impact_effects.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weapon_shop.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"
#include "world/small_components.h"

/// The weapons in the player's hands, the menu from which he takes them, and the shop.
namespace content {

namespace {

using namespace look;
using icons::Icon;

constexpr Color Card{0.36f, 0.42f, 0.54f, 0.95f}; // light enough for black weapons

// On the screen of the first-person view

void MakeSights(GameScene &game) {
    SceneObject &canvas = game.canvases.FirstPersonView->Object();
    ShootingController &shooting = *game.shootingController;
    // Made without a size and then stretched over the whole canvas. It must not take fingers, or
    // it would catch the touches meant for looking and shooting.
    shooting.scopeBig = ui::NewImage(canvas, "Telescope", Middle, {0, 0}, {0, 0}, colors::White, icons::Scope());
    shooting.scopeBig->Get<UiRect>()->Fill();
    shooting.scopeBig->takesFingers = false;
    shooting.scopeBig->SetEnabled(false);
    shooting.scopeBig->Object().MoveToFront(); // beneath the buttons
    shooting.crosshair =
        Picture(canvas, "Crosshair", Middle, {0, 0}, {46, 46}, icons::Get(Icon::Crosshair), {1, 1, 1, 0.9f});
    shooting.theDot = Picture(canvas, "Dot", Middle, {0, 0}, {4, 4}, icons::Get(Icon::Disc));
    shooting.crosshit = Picture(canvas, "Hit", Middle, {0, 0}, {60, 60}, icons::Get(Icon::HitMark));
    shooting.crosshit->SetEnabled(false);

    // Corner, place, size and icon come from the table of touch controls, so the button is moved
    // there and not here. The object bears the design's name.
    const TouchControl &design = TouchControlOf("Scope");
    Image &scope = ui::NewImage(
        canvas, design.name, design.corner, design.place, Vec2(design.size), Ground, icons::Get(Icon::Disc));
    Picture(scope.Object(), "Rim", Middle, {0, 0}, Vec2(design.size), icons::Get(Icon::Ring), {1, 1, 1, 0.55f});
    Picture(scope.Object(), "Icon", Middle, {0, 0}, {32, 32}, icons::Get(design.icon));
    Tappable(scope).Pressed.Add(&shooting, &ShootingController::SniperScopeButtonPressed);
    LetAdjust(scope.Object());
    shooting.scopeButton = scope;
}

// The menu

/// The rows grow with what lies in them; the sheet that is scrolled grows along.
class GrowsWithRows : public Component {
public:
    // Held by Ref and set by MakeMenu right after the component is added. With no rows the width
    // would become 0.
    std::vector<Ref<UiRect>> rows;

private:
    // Asks the rows anew each frame, since cards may widen them at any time. Rows of 640 and 480
    // give a sheet of 640. The width is written only when it differs, so an unchanged menu is not
    // laid out again; the exact comparison works because the value is copied from a row and not
    // calculated.
    void OnFrame() override {
        float width = 0;
        for (const Ref<UiRect> &row : rows)
            width = std::max(width, row->Size().x);
        if (Get<UiRect>()->Size().x != width) Get<UiRect>()->SetWidth(width);
    }
};

// Makes the card at the row's left end whatever else lies there; its width and margin are handed
// to WeaponSelect for the arrangement. The picture is 16 narrower than the card, which leaves 8 on
// either side. Things that are not weapons pass -1 as their number.
WeaponSelect &MakeSelect(SceneObject &row, const char *name, float width, SpritePtr sprite, int weapon) {
    Image &card = Panel(row, name, {0, 0.5f}, {0, 0}, {width, 116}, Card);
    Picture(card.Object(), "Picture", Middle, {0, 4}, {width - 16, 92}, std::move(sprite));
    Tappable(card);
    return card.Object().Add<WeaponSelect>([&](WeaponSelect &select) {
        select.weaponId = weapon;
        select.realWidth = width;
        select.margin = 8;
    });
}

/// How much he has of what the thing restores.
class OwnShare : public Component {
public:
    // Which value to show, so that one component serves both health and armour. OnFrame calls
    // through it without a check, so it must be set as soon as the component is added.
    float (CharacterHealth::*of)() const = nullptr;

private:
    void OnFrame() override {
        // The player is looked up each frame because there may be none; the bar then keeps its
        // last length. A value of 75 fills it to 0.75.
        if (const CharacterInfo *player = player::Himself()) Get<Image>()->fill = (player->health.Get()->*of)() / 100;
    }
};

/// Used when the whole card has filled under the finger.
void MakeHeld(SceneObject &card, HoldToLoad::Action action, ScrollArea &list) {
    constexpr Color Red{0.85f, 0.15f, 0.13f}, Blue{0.3f, 0.55f, 0.92f}, Green{0.10f, 0.62f, 0.26f},
        Violet{0.60f, 0.30f, 0.78f};
    // Whatever is neither of these two is treated as drugs: it gets the violet filling and no bar
    // of its own below.
    const bool heals = action == HoldToLoad::Action::MedKit, protects = action == HoldToLoad::Action::Armour;
    Text(card, "Hint", {0.5f, 0}, {0, 13}, {88, 18}, "HOLD", 14).bold = true;
    // As large as the card that MakeSelect makes for a thing, 92 by 116, so that the filling
    // covers it entirely. The share is a child of the track and is hidden and shown with it.
    Image &track = ui::NewImage(card, "Progress", Middle, {0, 0}, {92, 116}, {0, 0, 0, 0.12f});
    Image &share = ui::NewImage(track.Object(), "Share", Middle, {0, 0}, {92, 116},
        heals      ? Green
        : protects ? Blue
                   : Violet);
    // Neither may take fingers, or it would come between the finger and the card that is being
    // held.
    track.takesFingers = share.takesFingers = false;
    track.corner = share.corner = 10;
    share.filling = Image::Filling::Vertical;
    share.fill = 0;
    track.Object().SetActive(false);
    track.Object().MoveToFront(); // beneath the picture
    // Only health and armour have a level to show. The bar of 74 by 9 lies in a ground of 78 by
    // 13, which leaves a rim of 2 all round.
    if (heals || protects) {
        Image &ground = ui::NewImage(card, "Own", Above, {0, -12}, {78, 13}, Ground);
        Image &own = ui::NewImage(ground.Object(), "Share", Middle, {0, 0}, {74, 9}, heals ? Red : Blue);
        ground.takesFingers = own.takesFingers = false;
        ground.corner = 4;
        own.corner = 2;
        own.filling = Image::Filling::Horizontal;
        own.Object().Add<OwnShare>().of = heals ? &CharacterHealth::GetHealth : &CharacterHealth::GetArmour;
    }
    // The track is what appears during the hold, the share what fills. The component sits on the
    // card itself, which receives the touch.
    card.Add<HoldToLoad>([&](HoldToLoad &hold) {
        hold.eventType = action;
        hold.holdInfo = track.Object();
        hold.holdLoadingBar = share;
        hold.scrollRect = list;
    });
}

// Returns the button without an action of its own, so that the caller adds what is to be closed.
Button &MakeCross(SceneObject &panel, const char *name, Vec2 place) {
    Image &close = ui::NewImage(panel, name, {1, 1}, place, {40, 40}, Raised, icons::Get(Icon::Disc));
    Picture(close.Object(), "Cross", Middle, {0, 0}, {20, 20}, icons::Get(Icon::Cross));
    return kit::LeadsBack(Tappable(close));
}

void MakeMenu(GameScene &game) {
    WeapsManager &manager = *game.weapsManager;
    FP_WeaponList &list = *game.weaponList;
    SceneObject &canvas = ui::NewCanvas("Weapons menu", nullptr, 30, {800, 450});
    canvas.MoveToScene(game.scene);
    manager.weapsMenuCanvas = canvas.Get<Canvas>();
    manager.weapsMenuCanvas->SetEnabled(false);
    // Made first, so that it lies beneath the strip. It covers the whole canvas, and a tap beside
    // the menu closes it.
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.02f, 0.03f, 0.05f, 0.55f});
    shade.Get<UiRect>()->Fill();
    shade.Object().Add<Button>().Pressed.Add(&manager, &WeapsManager::HideWeapsMenu);

    // Invisible, yet it takes fingers, so that the row can also be dragged between the cards. That
    // keeps taps from the shade beneath, which is why the strip needs the same closing action.
    Image &panel = ui::NewImage(canvas, "Strip", Middle, {0, -10}, {0, 290}, colors::Clear);
    panel.Get<UiRect>()->SetAnchors({0, 0.5f}, {1, 0.5f});
    // The anchors span the width of the canvas and the delta takes off 20: on a canvas 800 wide
    // the strip measures 780, with 10 free at either end.
    panel.Get<UiRect>()->SetSizeDelta({-20, 290});
    panel.Object().Add<Button>().Pressed.Add(&manager, &WeapsManager::HideWeapsMenu); // beside the cards
    manager.weapsPanel = panel.Object();
    // The pivot is at the left edge, as with the rows, so that the sheet grows to the right when
    // GrowsWithRows widens it.
    UiRect &sheet = ui::NewRect(panel.Object(), "Sheet", {0, 0.5f}, {0, 0}, {100, 290}, {0, 0.5f});
    ScrollArea &scrolled = panel.Object().Add<ScrollArea>();
    scrolled.content = sheet;
    scrolled.horizontal = true;
    scrolled.vertical = false;
    manager.weapsPanelScrollRect = scrolled;
    // Cards are 116 high. Around 72 they reach from 14 to 130, around -53 from -111 to 5, which
    // leaves 9 between the rows and keeps both within the strip's 290.
    UiRect &big = ui::NewRect(sheet.Object(), "Big weapons", {0, 0.5f}, {0, 72}, {20, 135}, {0, 0.5f});
    UiRect &small = ui::NewRect(sheet.Object(), "Small weapons and things", {0, 0.5f}, {0, -53}, {20, 135}, {0, 0.5f});
    list.bigSelectContainer = big;
    list.smallSelectContainer = small;
    sheet.Object().Add<GrowsWithRows>().rows = {big, small};

    // In the order in which the list looks for them; what heals is used by holding it
    using Hold = HoldToLoad::Action;
    // Has either a hold or a use, not both: without a hold, use is called at a tap and must be
    // set.
    struct Thing {
        const char *name;
        Icon icon;
        std::optional<Hold> hold;
        void (WeapsManager::*use)() = nullptr;
    };
    for (const Thing &thing : {Thing{"Armour", Icon::Vest, Hold::Armour}, {"C4", Icon::C4, {}, &WeapsManager::UseC4},
             {"Drill", Icon::Drill, {}, &WeapsManager::UseDrill},
             {"Fuel can", Icon::FuelCan, {}, &WeapsManager::UseFuel}, {"Med kit", Icon::MedKit, Hold::MedKit},
             {"Drugs", Icon::Drugs, Hold::Drugs}}) {
        WeaponSelect &select = MakeSelect(small.Object(), thing.name, 92, icons::Get(thing.icon), -1);
        list.specialWeaponsSelect.emplace_back(select);
        // A held thing gets no action for a tap, or a short touch would already use it; its use is
        // null as well.
        if (thing.hold) {
            MakeHeld(select.Object(), *thing.hold, scrolled);
            continue;
        }
        Button &button = *select.Object().Get<Button>();
        button.Pressed.Add(&manager, thing.use);
        // Added after the use, so that the menu closes once the thing has been put to work.
        button.Pressed.Add(&manager, &WeapsManager::HideWeapsMenu);
    }
    for (const Ref<WeaponInfo> &weapon : list.weapons) {
        // Bare hands lie on the strip and not in a row, so they stay in place while the cards
        // scroll. MakeSelect makes a card of full height, so card and picture are made smaller
        // afterwards; the picture is found by the name that MakeSelect gives it.
        if (weapon->weapIndex == 0) {
            WeaponSelect &hands = MakeSelect(panel.Object(), "Empty hands", 76, icons::Get(Icon::Fist), 0);
            hands.Object().Get<UiRect>()->Place({0, 1}, {52, 26}, {76, 44});
            hands.Object().Find("Picture")->Get<UiRect>()->Place(Middle, {0, 0}, {40, 36});
            weapon->weaponSelect = hands;
            continue;
        }
        const bool large = weapon->weaponSelectLocation == SelectLocation::Big;
        // The card is stored in the weapon as well, so that the two can be found together. Its
        // place in the rows follows from the weapon's own location, Big or not.
        weapon->weaponSelect = MakeSelect(large ? big.Object() : small.Object(), weapon->Object().Name().c_str(),
            large ? 196 : 112, icons::Weapon(weapon->weapIndex), weapon->weapIndex);
        // These two have their card like the others and merely go without the invitation.
        if (weapon->weapIndex == weapon::Taser || weapon->weapIndex == weapon::Handcuffs) continue; // lose every fight
        Invite(weapon->weaponSelect->Object(), [] {
            return FirstSteps::Invites({FirstSteps::Step::Weapon, FirstSteps::Step::Arms});
        });
    }

    Image &shop = Panel(panel.Object(), "Shop", {1, 1}, {-52, 26}, {104, 44}, Raised);
    Picture(shop.Object(), "Picture", {0, 0.5f}, {20, 0}, {26, 26}, icons::Get(Icon::Shop));
    manager.weapsShopText = Text(shop.Object(), "Text", Middle, {14, 0}, {66, 36}, "SHOP", 20);
    manager.weapsShopText->bold = true;
    Tappable(shop).Pressed.Add(&manager, &WeapsManager::ShowWeapsShop);
    // Zero stands for nothing to buy. That is free for the purpose, because weapon 0 is the bare
    // hands, which are not sold; things have negative numbers and weapons positive ones.
    Invite(shop.Object(), [] { return FirstSteps::ThingToBuy() != 0; });
    // Beside what the shop sells: who taps it again buys nothing
    MakeCross(panel.Object(), "Close weapons", {-126, 26}).Pressed.Add(&manager, &WeapsManager::HideWeapsMenu);
}

// The shop

/// As on the shelf; the catalogue's own names are those of its records.
std::string NameOnShelf(const std::string &name) {
    static const std::map<std::string, std::string> names{{"Pistol2", "Pistol"}, {"Micro_SMG", "Micro SMG"},
        {"MP5SmallF", "MP5"}, {"CopShotgun", "Riot shotgun"}, {"Sniper", "Sniper rifle"}, {"AK47U", "AK-47U"},
        {"GrenadeGun", "Grenade gun"}, {"StunGrenade", "Stun grenade"}, {"MedKit", "Med kit"}};
    // A name that is not listed is shown as it is, so a new weapon needs an entry only if its
    // record's name reads badly.
    const auto found = names.find(name);
    return found == names.end() ? name : found->second;
}

// Weapons and things share this one form, told apart by the sign of the number. The box is made in
// the corner of the sheet, and its place in the order goes on as sortId.
ShopWeaponInfo &MakeEntry(SceneObject &sheet, const WeaponDefinition &values, int number, int place) {
    constexpr Vec2 Size{157, 97};
    Image &box = Panel(sheet, values.name.c_str(), UpperLeft, {0, 0}, Size, Card);
    SceneObject &object = box.Object();
    // A further thing for sale needs its icon here, because at throws for a number that is not
    // listed.
    static const std::map<int, Icon> things{
        {item::Armour, Icon::Vest}, {item::C4, Icon::C4}, {item::Drill, Icon::Drill}, {item::MedKit, Icon::MedKit}};
    const bool thing = number < 0;
    // In the order in which the entry looks for them
    Image &picture = Picture(object, "Picture", Middle, {0, 2}, {thing ? 48.0f : 132.0f, 46},
        thing ? icons::Get(things.at(number)) : icons::Weapon(number));
    // Hangs under the picture and not under the box, so that it does not shift the order of the
    // box's own children. It is moved 36 down from the picture's middle to lie along the lower
    // edge.
    Image &foot = Panel(picture.Object(), "Foot", Middle, {0, -36}, {157, 27}, Ground); // the price is read on it
    foot.takesFingers = false;
    Picture(object, "Locked", {0, 1}, {15, -15}, {21, 21}, icons::Get(Icon::Lock)); // where his ammunition would stand
    Picture(object, "Magazine", {0, 0}, {16, 15}, {20, 20}, icons::Get(thing ? Icon::Plus : Icon::Magazine), Quiet);
    Picture(object, "Ammunition", {0, 1}, {15, -13}, {16, 16}, icons::Get(thing ? Icon::Person : Icon::Ammo), Quiet);
    Text(object, "Count", {0, 1}, {52, -13}, {52, 18}, "", 13, Label::Align::Left);
    Text(object, "Price", {1, 0}, {-46, 15}, {80, 22}, "", 17, Label::Align::Right).bold = true;
    Text(object, "Name", {1, 1}, {-59, -13}, {108, 18}, NameOnShelf(values.name), 12, Label::Align::Right).bold = true;
    ShopWeaponInfo &entry = object.Add<ShopWeaponInfo>([&](ShopWeaponInfo &made) {
        made.sortId = place;
        made.weaponId = number;
        made.unlockPrice = values.unlockPrice;
        made.magPrice = values.magPrice;
        // A thing's limit stands in its record, while a weapon's is worked out by MostRounds.
        made.maxAmmo = thing ? values.maxAmmo : values.MostRounds();
        made.availableForRobbers = values.availableForRobbers;
        made.availableForCops = values.availableForCops;
        made.freeForRobbers = values.freeForRobbers;
        made.freeForCops = values.freeForCops;
        made.singleplayerShop = made.multiplayerShop = true;
        made.discountForCops = values.copDiscount;
    });
    Tappable(box).Pressed.Add(&entry, &ShopWeaponInfo::BuyWeapon);
    // The number is captured by value, since the question is asked long after this function has
    // returned.
    Invite(object, [number] { return FirstSteps::ThingToBuy() == number; });
    return entry;
}

void MakeShop(GameScene &game) {
    WeapsManager &manager = *game.weapsManager;
    // Lies on the menu's canvas, so MakeMenu must have run. Being made after the strip, it is
    // drawn over it, and it starts switched off.
    Image &panel = Panel(manager.weapsMenuCanvas->Object(), "Weapon shop", Middle, {0, 0}, {540, 400}, Ground);
    panel.Object().SetActive(false);
    MakeCross(panel.Object(), "Close shop", {-2, -2}).Pressed.Add(&manager, &WeapsManager::HideWeapsShop);

    UiRect &window = ui::NewRect(panel.Object(), "Window", Middle, {0, 0}, {495, 380});
    window.Object().Add<Clipping>();
    // The sheet is itself an invisible image, so that a drag beginning between two entries still
    // scrolls. Its width of 495 has room for three entries of 157, which take 471.
    Image &catcher = ui::NewImage(window.Object(), "Sheet", {0.5f, 1}, {0, 0}, {495, 380}, colors::Clear);
    UiRect &sheet = *catcher.Get<UiRect>();
    // Held at its upper edge, so that a longer list grows downwards and the first entries stay at
    // the top.
    sheet.SetPivot({0.5f, 1});
    window.Object().Add<ScrollArea>().content = sheet;

    WeaponShopList &shop = panel.Object().Add<WeaponShopList>();
    shop.contentRect = sheet;
    using namespace weapons;
    // Counts on through both loops: the four things take 0 to 3 and the twenty weapons 4 to 23, so
    // things come first.
    int place = 0;
    for (int thing : {item::Armour, item::MedKit, item::Drill, item::C4})
        shop.weapons.emplace_back(MakeEntry(catcher.Object(), WeaponsCatalog::Item(thing), thing, place++));
    constexpr int sold[]{weapon::Glock, weapon::Pistol2, weapon::Deagle, weapon::Taser, weapon::MicroSmg, weapon::Mp7,
        weapon::Mp5, weapon::Ump, weapon::R90, weapon::Shotgun, weapon::CopShotgun, weapon::Ak47u, weapon::G36c,
        weapon::M416, weapon::M4, weapon::Scar, weapon::Sniper, weapon::Grenade, weapon::StunGrenade,
        weapon::GrenadeGun};
    // Stops the build when a weapon is added to the game but not to this list. One that is not for
    // sale must raise the 2 instead.
    static_assert(std::size(sold) == weapon::Count - 2, "all but bare hands and handcuffs can be bought");
    for (const int number : sold)
        shop.weapons.emplace_back(MakeEntry(catcher.Object(), WeaponsCatalog::Weapon(number), number, place++));
    manager.weapsShopPanel = shop;
}

void GiveSteps(FP_FootSteps &steps) {
    steps.jumpSound = WorldSounds::Jump();
    steps.landSound = WorldSounds::Land();
    for (const char *surface :
        {tag::Untagged, tag::Pavement, tag::Road, tag::Grass, tag::Sand, tag::Wood, tag::Metal, tag::Glass})
        steps.footsteps.push_back({surface, WorldSounds::Steps(surface)});
    // Keeps its own tag but sounds like metal, just as MakeImpacts gives it the sparks of metal.
    steps.footsteps.push_back({tag::StreetProps, WorldSounds::Steps(tag::Metal)});
}

/// By surface. The second is what a bullet passes once, the fourth is pushed by it; the last two are the taser's and
/// that of all other surfaces.
std::vector<std::shared_ptr<ImpactEffects>> MakeImpacts() {
    std::vector<std::shared_ptr<ImpactEffects>> all;
    // Positions count from 0: Glass is 1, Ragdoll 3, Taser 9 and Untagged 10. A new surface
    // therefore belongs between Ragdoll and Taser, where it moves none of the places that carry a
    // meaning.
    for (const char *surface : {tag::Character, tag::Glass, tag::Car, tag::Ragdoll, tag::Metal, tag::Wood, tag::Grass,
             tag::Sand, tag::StreetProps, "Taser", tag::Untagged}) {
        auto effects = std::make_shared<ImpactEffects>();
        effects->SurfaceTag = surface;
        // The tag stays that of the surface hit, while street props borrow the effect of metal.
        // Before the two colons the name means the namespace, in spite of the local variable
        // called the same.
        effects->effect = effects::Impact(surface == tag::StreetProps ? tag::Metal : surface);
        all.push_back(std::move(effects));
    }
    return all;
}

}

void MakeWeapons(GameScene &game) {
    // Beside the player's other parts, whose neighbours they look for
    SceneObject &player = *game.player;
    game.weapsAnimations = &player.Add<WeapsAnimations>();
    game.shootingController = &player.Add<ShootingController>();
    game.weapsManager = &player.Add<WeapsManager>();
    GiveSteps(player.Need<FP_FootSteps>());

    // The head must already have a child named View, and the player his FP_FootSteps; both are
    // taken for granted here.
    SceneObject &eyes = *game.playerHead->Find("View");
    const weapons::HandsView view = weapons::MakeHandsView(eyes);
    game.weapsAnimations->mainAnimator = *view.animator;
    // Draws the Hands layer alone, over the finished picture: clearing just the depth keeps the
    // world behind and lets no wall cut into a weapon held close to it. The near plane of 2
    // centimetres suits things so near the eye, and 5 metres is far enough for them.
    game.weapsCamera = &eyes.AddChild("Weapons camera").Add<Camera>([](Camera &camera) {
        camera.order = 3;
        camera.layers = Bit(layer::Hands);
        camera.background = Camera::Background::DepthOnly;
        camera.nearPlane = 0.02f;
        camera.farPlane = 5;
        camera.fieldOfView = 60;
    });

    SceneObject &list = SceneObject::New("Player's weapons", nullptr, &game.scene);
    game.weaponList = &list.Add<FP_WeaponList>();
    // The order gives the index: the male hands are 0 and 1, the female ones 2 and 3.
    for (Build build : {Build::Male, Build::Female}) {
        for (int set = 0; set < 2; ++set)
            game.weaponList->hands.emplace_back(weapons::MakeHands(*view.lift, build, {}));
    }
    SceneObject &container = view.lift->AddChild("Weapons at rest");
    game.weapsManager->weapsContainer = container;
    // Added in the order of their numbers, so that a weapon's position in the list is its number
    // and the bare hands come first.
    for (int weapon = 0; weapon < weapon::Count; ++weapon)
        game.weaponList->weapons.emplace_back(weapons::MakeHandHeld(list, container, weapon));
    // Has to follow the making of hands and weapons, since it reaches the objects that are there
    // by now. On another layer the weapons camera would not draw them.
    view.animator->Object().SetLayerBelow(layer::Hands);

    // MakeMenu reads the weapon list filled above, and MakeShop the canvas that MakeMenu creates,
    // so neither can move up.
    MakeSights(game);
    MakeMenu(game);
    MakeShop(game);
}

// Makes hardly anything itself but joins what has been made, the buttons among it. The pointers
// are followed without a check, so each must have been set before this runs.
void ConnectWeapons(GameScene &game) {
    WeapsManager &manager = *game.weapsManager;
    manager.weapsCamera = *game.weapsCamera;
    manager.playerCharacterInfo = *game.playerCharacter;
    manager.playerWeapons = *game.weaponList;
    manager.weapsAnimations = *game.weapsAnimations;
    manager.shootingController = *game.shootingController;
    manager.fpController = *game.fpController;

    ShootingController &shooting = *game.shootingController;
    shooting.shotButton = *game.shotButton;
    shooting.reloadButton = *game.reloadButton;
    // Relies on a child called Icon on the shot button; its image is the one whose sprite changes.
    shooting.shotButtonImage = game.shotButton->Object().Find("Icon")->Get<Image>();
    // A list without names, so the order carries the meaning: shot, grenade, stun grenade,
    // handcuffs.
    shooting.shotButtonSprites = {
        icons::Get(Icon::Fire), icons::Get(Icon::Grenade), icons::Get(Icon::StunGrenade), icons::Get(Icon::Handcuffs)};
    shooting.weapsCamera = game.weapsCamera->Object();
    shooting.bulletImpactEffects = MakeImpacts();

    // Whatever pools are in the scene get the same set; with none, nothing happens. The grenade
    // gun's shell comes from ThrownGrenade too, under the gun's own number.
    for (PoolManager *pool : game.scene.All<PoolManager>()) {
        pool->grenade = weapons::ThrownGrenade(weapon::Grenade);
        pool->stunGrenade = weapons::ThrownGrenade(weapon::StunGrenade);
        pool->gunGrenade = weapons::ThrownGrenade(weapon::GrenadeGun);
        pool->grenadeExplosion = weapons::GrenadeBlast();
        pool->stunGrenadeExplosion = weapons::StunBlast();
        pool->taserWireProjectile = weapons::TaserWireTemplate();
    }
}

static const ScenePart part{50, MakeWeapons, ConnectWeapons};

}
