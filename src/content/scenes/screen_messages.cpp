/*
 * Builds the layers that talk to the player: objectives and work progress, effects of hits and
 * drowning, the death screen and the dialogs. The Make functions put a rules component such as
 * ObjectivesUI, DeathUI or DialogsUI on a layer, build the widgets and store references to them in
 * its fields, through which the rules later write, fill and switch them. What is built starts
 * hidden, either as a disabled component or as an inactive object, and has to be shown the same
 * way. Small components defined here run late in the frame and carry the rules' state over to
 * decoration the rules do not know. The order numbers given to the layers decide what covers what,
 * so a new layer has to be fitted in between them.
 */
#include "content/scenes/kit.h"
#include "content/scenes/screen.h"

#include "content/icons/glyph.h"
#include "core/game_colors.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "heists/business_robbery.h"
#include "heists/heists_manager.h"
#include "heists/mp_heists.h"
#include "menu/hold_to_load.h"
#include "menu/menu_button.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/single_button.h"
#include "ui/stats_ui.h"
#include "ui/underwater_ui.h"

/// What the game says to the player: objectives over the world, the death screen, dialogs.
namespace content {

using namespace look;
using icons::Icon;

namespace {

// Switches off the components alone, not their objects. A child picture or text therefore has to
// be listed as well, unless it follows a listed one through ShowWith.
void Hide(std::initializer_list<Component *> parts) {
    for (Component *part : parts)
        part->SetEnabled(false);
}

/// A ground of plain colour that lets fingers through.
Image &Plate(
    SceneObject &parent, const char *name, Vec2 anchor, Vec2 place, Vec2 size, Color color = Ground, float corner = 9) {
    Image &image = ui::NewImage(parent, name, anchor, place, size, color);
    image.corner = corner;
    image.takesFingers = false;
    return image;
}

/// On narrow screens the box in it moves aside from the small map, which lies on top.
class BesideSmallMap : public Component {
public:
    // The notification plate. Its width is read anew each frame, so the shift stays right when the
    // rules resize it.
    Ref<UiRect> box;

private:
    // Compares the map's right edge with the left edge the box would have in the middle, and moves
    // the holder by the difference.
    void OnLateFrame() override {
        const MapUIManager *map = MapUIManager::Instance.Get();
        float aside = 0;
        if (map && map->MiniMapActive()) {
            constexpr float Gap = 10;
            const UiRect &window = *map->miniMapMask;
            // The negated lower left corner is the upper right one, as seen from the window's
            // middle. It goes through screen coordinates because map and objectives lie on
            // different layers, whose units may differ.
            const float edge = Object().Parent()->Get<UiRect>()->FromScreen(window.ToScreen(-window.LocalLow())).x;
            // With the box 200 wide and the map ending at -150, the sum is -150 + 10 + 100 = -40,
            // so the box stays in the middle. With the map ending at -60 it is 50: the box then
            // begins at -50, which is 10 beside the map.
            aside = std::max(0.0f, edge + Gap + box->Size().x / 2);
        }
        // Written even when it is 0, so that the box returns to the middle once the map closes.
        // The holder moves and not the box, whose own position is left to the rules.
        Get<UiRect>()->SetAnchoredPosition({aside, 0});
    }
};

/// Goes with the other objectives, but lies above or below what they do not.
class ActionLayer : public Component {
public:
    Ref<Canvas> objectives;

private:
    // Marks and Actions are layers of their own, so switching the objectives' canvas does not
    // reach them; its state is copied here frame by frame.
    void OnLateFrame() override {
        const bool dead = DeathUI::Instance && DeathUI::Instance->DeathScreenVisible();
        Get<Canvas>()->SetEnabled(objectives->IsEnabled() && !dead); // the dead have nothing to do
    }
};

/// Four wedges that point at the place.
SpritePtr Target() {
    // A wedge has its tip at 0.36 from the middle and its base at 0.88, 0.34 to either side. The
    // way up, (0, 1), gives aside (1, 0) and so the corners (0, 0.36), (0.34, 0.88) and (-0.34,
    // 0.88); the other three are the same wedge turned by quarters.
    return icons::Own([](Glyph &glyph) {
        glyph.Disc({0, 0}, 0.2f);
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)}) {
            const Vec2 aside(way.y, -way.x);
            glyph.Area({way * 0.36f, way * 0.88f + aside * 0.34f, way * 0.88f - aside * 0.34f}, 0.04f);
        }
    });
}

// Makes two buttons of the same look, one that is tapped and one that is held down. ObjectivesUI
// gets picture, writing and button of both as separate fields, and Hide switches them off one by
// one. Showing a button again therefore takes all of its parts, and for the held one the
// HoldToLoad script too.
void MakeActionButtons(SceneObject &canvas, ObjectivesUI &objectives) {
    const auto make = [&](const char *name) -> Image & {
        Image &button = ui::NewImage(canvas, name, Middle, {0, 0}, {136, 42}, colors::White);
        button.corner = 12;
        button.edge = 3;
        button.shadow = 5;
        return button;
    };
    const auto write = [](Image &button) -> Label & {
        Label &label = Text(button.Object(), "Text", Middle, {0, 1}, {124, 34}, "", 19);
        label.bold = label.fits = true;
        label.sprites = icons::For(icons::Label::Game);
        return label;
    };
    Image &tap = make("Objective button");
    objectives.buttonImage = tap;
    objectives.buttonInfo = write(tap);
    objectives.buttonButton = Tappable(tap);
    objectives.buttonButton->Pressed.Add(&objectives, &ObjectivesUI::OnButtonPress);

    Image &hold = make("Hold button");
    objectives.holdButtonImage = hold;
    objectives.holdButtonInfo = write(hold);
    objectives.holdButtonButton = Tappable(hold);
    HoldToLoad &script = hold.Object().Add<HoldToLoad>();
    script.eventType = HoldToLoad::Action::Revive;
    // The button reaches down to -21 and the track from -26 to -38, which leaves 5 between them.
    // The share is 6 shorter and 6 lower than its track, so a dark rim of 3 stays around it.
    Image &track = Plate(hold.Object(), "Progress", Middle, {0, -32}, {136, 12}, Ground, 5);
    script.holdLoadingBar = Plate(track.Object(), "Share", Middle, {0, 0}, {130, 6}, colors::White, 2);
    script.holdLoadingBar->filling = Image::Filling::Horizontal;
    script.holdLoadingBar->fill = 0;
    // The script gets the track's object and not its picture: switching the object takes the share
    // in it along, so neither needs a place in the Hide list below.
    script.holdInfo = track.Object();
    track.Object().SetActive(false);
    objectives.holdButtonScript = script;
    Hide({&tap, objectives.buttonInfo.Get(), objectives.buttonButton.Get(), &hold, objectives.holdButtonInfo.Get(),
        objectives.holdButtonButton.Get(), &script});
}

/// What the robbery that he works at has brought so far, running up; and how much of this till or safe is in the bag.
class CashCounter : public Component {
public:
    Ref<Label> sum;
    Ref<Image> share;
    // Decides two things: its fill is the share shown, and its being enabled means that someone is
    // at work.
    Ref<Image> bag; // which the rules fill

private:
    // Looks for the sum in three places and takes the first that answers: the online heist, then a
    // robbery whose collecting is under way, then the money StatsUI counts. The last step relies
    // on StatsUI being there; MakeScreen builds it before the objectives.
    void OnLateFrame() override {
        // Copied before the test below, so the bar is already right in the frame in which the
        // counter appears.
        share->fill = bag->fill;
        if (!bag->IsEnabled()) return;
        // The return ends the search here, so an online heist wins over the local robberies. The
        // cast drops fractions of a dollar.
        if (const MPHeist *online = MPHeists::Instance ? MPHeists::Instance->CurrentHeistInfo() : nullptr)
            return sum->SetText(Dollars(static_cast<int>(online->stolenMoney)));
        if (HeistsManager::Instance)
            for (const auto &heist : HeistsManager::Instance->heists) {
                // An entry may have no robber heist, and that object may carry no BusinessRobbery;
                // both cases end as null and are passed over.
                const BusinessRobbery *robbery =
                    heist.robberHeist ? heist.robberHeist->Get<BusinessRobbery>() : nullptr;
                if (robbery && robbery->collectRoutine)
                    return sum->SetText(Dollars(static_cast<int>(robbery->totalCashStolen)));
            }
        sum->SetText(Dollars(StatsUI::Instance->GetHeistMoney())); // in a house: all that he carries
    }
};

/// Notes fly from what he empties into the bag, which swells a little with each.
class FlyingNotes : public Component {
public:
    // Where the flights end, measured from the middle of the layer, where they begin.
    Vec2 bag{0, 0};
    Ref<Image> share;             // of the bag that is full
    std::vector<Ref<Image>> full; // pictures of the bag

private:
    // Makes the notes once and reuses them. The array starts at 0, which would mean that all notes
    // are just setting off, so they are put to rest at 1 first.
    void OnCreated() override {
        for (float &way : ways)
            way = 1;
        for (std::size_t i = 0; i < notes.size(); ++i) {
            Image &note = Plate(Object(), "Note", Middle, {0, 0}, {19, 10}, {0.50f, 0.83f, 0.48f}, 2);
            note.edge = 2;
            note.SetEnabled(false);
            notes[i] = note;
        }
    }

    // Sends off a note while the bag's fill grows, moves those in the air and lets the bag swell
    // when one ends its flight. The list of bag pictures must not be empty: its first entry tells
    // whether the bag is shown.
    void OnLateFrame() override {
        // Notes leave at 0, 0.17, 0.34 and 0.51 seconds, and the first has landed at 0.55, before
        // a fifth could leave at 0.68. Four notes are therefore enough; a longer flight or a
        // shorter pause would need more.
        constexpr float Every = 0.17f, Flight = 0.55f, Swells = 0.13f; // seconds, share
        // Growth is measured against the frame before. When the fill stands still or falls back
        // for the next till, no new note leaves, while those in the air fly on.
        const bool more = full.front()->IsEnabled() && share->fill > before;
        before = share->fill;
        sinceLast += Time::Delta();
        // Falls from 1 to 0 within one pause between notes, so the bag is back at its size before
        // the next note can land.
        swelling = std::max(0.0f, swelling - Time::Delta() / Every);
        for (std::size_t i = 0; i < notes.size(); ++i) {
            if (ways[i] >= 1) {
                if (!more || sinceLast < Every) continue;
                // Setting the clock back here makes the other resting notes fail the test above,
                // so at most one leaves per frame. The chosen note goes on below and takes its
                // first step at once.
                sinceLast = ways[i] = 0;
                notes[i]->SetEnabled(true);
            }
            ways[i] += Time::Delta() / Flight;
            // A bag that is switched off ends the flights too; otherwise notes would go on towards
            // an empty place.
            if (ways[i] >= 1 || !full.front()->IsEnabled()) {
                ways[i] = 1;
                notes[i]->SetEnabled(false);
                swelling = 1;
                continue;
            }
            // Eases the flight in and out: a quarter of the time gives 0.0625 * 2.5 = 0.16 of the
            // way, half gives half. Notes with an even index swing to the left, odd ones to the
            // right.
            const float way = ways[i] * ways[i] * (3 - 2 * ways[i]), side = i % 2 ? 1.0f : -1.0f;
            UiRect &rect = *notes[i]->Get<UiRect>();
            // The sine is about 0 at both ends and 1 halfway, so the path bows out but still meets
            // the bag. For a bag at (-64, -112), an even note is halfway at (-32 - 26, -56) =
            // (-58, -56).
            rect.SetAnchoredPosition(bag * way + Vec2(side * 26 * std::sin(way * 3.14f), 0));
            rect.Object().SetLocalRotation(AngleAxis(side * 60 * way, Forward));
            // Follows the time and not the eased way: full up to 0.8 of the flight, half at 0.9,
            // gone on arrival.
            notes[i]->color.a = std::min(1.0f, (1 - ways[i]) * 5);
        }
        // The bag's pictures lie on one another, so they are scaled together, up to 1.13 times, to
        // stay in line.
        for (const Ref<Image> &picture : full)
            picture->Object().SetLocalScale(One * (1 + Swells * swelling));
    }

    std::array<Ref<Image>, 4> notes;
    std::array<float, 4> ways{}; // 0 to 1 of each note; 1: it rests
    // The fill of the frame before, the seconds since a note last left, and the swelling, from 1
    // at a landing down to 0.
    float before = 0, sinceLast = 0, swelling = 0;
};

/// Under the crosshair, where one looks while one works.
constexpr Vec2 WorkPlace{0, -112};

// Builds three gauges: the bag with its sum, a plain bar with a text, and the strength of a throw.
// The first two share one place, so they are meant to be shown in turn.
void MakeProgress(SceneObject &canvas, ObjectivesUI &objectives) {
    // The counter reaches from -92 to 92 across. The bag takes -85 to -43 of that and the sum
    // begins at -35, so a wider bag would run into the writing.
    constexpr Vec2 BagPlace = WorkPlace + Vec2(-64, 0), BagSize{42, 42};
    Image &counter = Plate(canvas, "Cash counter", Middle, WorkPlace, {184, 50}, Ground, 12);
    // The three bags lie on one spot, made from back to front: a dark one that stays whole and two
    // that fill from below over it.
    const auto bag = [&](const char *name, Color color, bool fills) -> Image & {
        Image &image = Picture(canvas, name, Middle, BagPlace, BagSize, icons::Get(Icon::MoneyBag), color);
        if (fills) image.filling = Image::Filling::Vertical;
        return image;
    };
    objectives.cashLoading = bag("Cash bag", {0.46f, 0.38f, 0.18f}, false);
    // Despite the field's name, this is the picture whose fill gives the progress; the counter and
    // the flying notes read it.
    objectives.cashLoadingEmpty = bag("Cash", {1, 0.9f, 0.6f}, true);
    objectives.cashLoadingFull = bag("Cash by fifths", Gold, true);
    Label &sum = Text(counter.Object(), "Sum", Middle, {24, 5}, {118, 28}, "", 25);
    sum.color = Gold;
    sum.bold = true;
    Image &track = Plate(counter.Object(), "Track", Middle, {24, -15}, {112, 6}, {0, 0, 0, 0.5f}, 3);
    Image &share = Plate(counter.Object(), "Share", Middle, {24, -15}, {112, 6}, Gold, 3);
    share.filling = Image::Filling::Horizontal;
    // The rules know the bag but not the plate, sum and bar beside it, so these take their being
    // shown from the bag.
    ShowWith(*objectives.cashLoading, {&counter, &sum, &track, &share});
    canvas.Add<CashCounter>([&](CashCounter &cash) {
        cash.sum = sum;
        cash.share = share;
        cash.bag = objectives.cashLoadingEmpty;
    });
    canvas.Add<FlyingNotes>([&](FlyingNotes &notes) {
        notes.bag = BagPlace;
        notes.share = objectives.cashLoadingEmpty;
        // The dark bag has to come first, since FlyingNotes asks the front entry whether the bag
        // is shown.
        notes.full = {objectives.cashLoading, objectives.cashLoadingEmpty, objectives.cashLoadingFull};
    });

    Image &ground = Plate(canvas, "Progress", Middle, WorkPlace, {220, 50}, Ground, 12);
    Image &whole = Plate(ground.Object(), "Track", Middle, {0, -13}, {196, 8}, {0, 0, 0, 0.5f}, 4);
    // The track is tied to the ground because ObjectivesUI has no field for it. Bar and text do
    // have one and are switched by themselves.
    ShowWith(ground, {&whole});
    Image &bar = Plate(ground.Object(), "Share", Middle, {0, -13}, {196, 8}, colors::Green, 4);
    bar.filling = Image::Filling::Horizontal;
    objectives.basicLoading = ground;
    objectives.basicLoadingBar = bar;
    objectives.basicLoadingText = Text(ground.Object(), "Text", Middle, {0, 7}, {208, 26}, "", 18);
    objectives.basicLoadingText->sprites = icons::For(icons::Label::Game);
    objectives.basicLoadingText->bold = objectives.basicLoadingText->fits = true;

    // Reaches from -67 to -81, while the plates at the work place begin at -87, so a throw can be
    // shown together with either of them.
    Image &reach = Plate(canvas, "Throw", Middle, {0, -74}, {140, 14}, Ground, 6);
    Image &force = Plate(reach.Object(), "Force", Middle, {0, 0}, {134, 8}, Gold, 3);
    force.filling = Image::Filling::Horizontal;
    objectives.grenadeDistanceBg = reach;
    objectives.grenadeDistanceFill = force;
    objectives.grenadeDistanceTitle = Text(reach.Object(), "Text", Middle, {0, 17}, {140, 20}, "Distance", 14);
    Hide({objectives.cashLoading.Get(), objectives.cashLoadingEmpty.Get(), objectives.cashLoadingFull.Get(), &ground,
        &bar, objectives.basicLoadingText.Get(), &reach, &force, objectives.grenadeDistanceTitle.Get()});
}

}

// Spreads the objectives over three layers by what may cover them: marks lowest, texts and
// progress above, action buttons highest. One ObjectivesUI on the middle layer holds the
// references into all three.
void MakeObjectives(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Objectives", 11);
    ObjectivesUI &objectives = canvas.Add<ObjectivesUI>([&](ObjectivesUI &made) {
        made.myCanvas = canvas.Get<Canvas>();
        made.canvasRect = canvas.Get<UiRect>();
        made.uiCamera = *game.uiCamera;
    });
    SceneObject &below = NewLayer(game, "Marks", 9);      // under the buttons
    SceneObject &actions = NewLayer(game, "Actions", 17); // over the chat's keys, which would take the finger
    // Copies the reference to the canvas, so it has to come after the objectives have been given
    // theirs above.
    for (SceneObject *layer : {&below, &actions})
        layer->Add<ActionLayer>().objectives = objectives.myCanvas;
    objectives.objectiveMarker = Picture(below, "Objective marker", Middle, {0, 0}, {24, 24}, Target());
    MakeActionButtons(actions, objectives);
    MakeProgress(canvas, objectives);

    objectives.objectiveText = Text(canvas, "Objective text", Middle, {0, 0}, {300, 50}, "", 18);
    objectives.objectiveText->sprites = icons::For(icons::Label::Game);
    objectives.objectiveText->bold = true;

    // A holder without size between layer and box. BesideSmallMap shifts the holder and measures
    // in the layer, its parent, so the script belongs on this object and not on the box.
    SceneObject &free = ui::NewRect(canvas, "Beside the small map", Middle, {0, 0}, {0, 0}).Object();
    Image &box = Plate(free, "Notification", Middle, {0, 90}, {200, 25}, Ground, 9);
    free.Add<BesideSmallMap>().box = box.Get<UiRect>();
    objectives.notification = box;
    const auto line = [&](const char *name, float height, Vec2 anchor, float y, float size,
                          Label::Upright upright) -> Label & {
        Label &label = Text(box.Object(), name, anchor, {0, 0}, {0, 0}, "", size);
        // Replaces the place given above, using the anchor as pivot too. The title thus hangs from
        // the upper edge and the info stands on the lower one, whatever height the box gets. At
        // 640 the lines are far wider than the box is at first, so its width does not break them.
        label.Get<UiRect>()->Place(anchor, {0, y}, {640, height}, anchor);
        label.upright = upright;
        label.sprites = icons::For(icons::Label::Game);
        return label;
    };
    objectives.notificationTitle = line("Title", 22, Above, -1, 17, Label::Upright::Middle);
    objectives.notificationTitle->bold = true;
    objectives.notificationInfo = line("Info", 20, Below, 3, 14.5f, Label::Upright::Bottom);

    objectives.countdownText = Text(canvas, "Countdown", Middle, {0, 60}, {500, 90}, "", 64);
    objectives.countdownText->bold = true;
    Hide({objectives.objectiveMarker.Get(), objectives.objectiveText.Get(), &box, objectives.notificationTitle.Get(),
        objectives.notificationInfo.Get(), objectives.countdownText.Get()});
}

// Damage and death

namespace {

/// A picture over the whole screen on a layer of its own.
void MakeOverlay(
    GameScene &game, const char *name, int order, SpritePtr sprite, Ref<Image> &image, Ref<Canvas> &layer) {
    // Made without a size and then stretched to the layer's edges. It lets fingers through, so the
    // game can still be steered under it. Picture and canvas are both switched off, and both have
    // to be on for it to show.
    SceneObject &canvas = NewLayer(game, name, order);
    image = ui::NewImage(canvas, "Picture", Middle, {0, 0}, {0, 0}, colors::White, std::move(sprite));
    image->Get<UiRect>()->Fill();
    image->takesFingers = false;
    layer = canvas.Get<Canvas>();
    image->SetEnabled(false);
    layer->SetEnabled(false);
}

/// Rises from the lower edge up to the waterline.
void MakeUnderwaterTint(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Under water", 5);
    UnderwaterUI &water = canvas.Add<UnderwaterUI>();
    Image &tint = ui::NewImage(canvas, "Tint", Below, {0, 0}, {0, 0}, {0.03f, 0.28f, 0.38f, 0.62f});
    // Pivot and anchors lie on the lower edge and span the full width. A height set later
    // therefore grows upwards alone: 200 covers the lowest 200 units. At the start it has no
    // height.
    tint.Get<UiRect>()->SetPivot(Below);
    tint.Get<UiRect>()->SetAnchors({0, 0}, {1, 0});
    tint.takesFingers = false;
    water.screenImage = tint;
    tint.SetEnabled(false);
    canvas.Get<Canvas>()->SetEnabled(false);
}

// Furnishes one box on a bare object, which gets even its UiRect here. DeathCharacterBox ends up
// with references to the parts of its own box, so several boxes can stand side by side without
// sharing anything.
void BuildCrewBox(SceneObject &root) {
    constexpr Vec2 Size{136, 100};
    DeathCharacterBox &box = root.Add<DeathCharacterBox>();
    box.myRect = root.Add<UiRect>().Place(Left, {0, 12}, Size);
    // The plate is 8 narrower than the box, so boxes set edge to edge still show a gap of 8.
    Image &ground = Plate(root, "Ground", Middle, {0, 0}, {Size.x - 8, Size.y}, Ground, 10);
    box.characterPreview = Picture(ground.Object(), "Portrait", Middle, {0, 26}, {48, 48}, {});
    box.characterPreview->SetEnabled(false);
    // Returns the share and not its track, since the fill is what changes. The track is 2 longer
    // and 2 higher, which leaves a rim of 1.
    const auto bar = [&](const char *name, float y, Color color) -> Image & {
        Image &track = Plate(ground.Object(), "Track", Middle, {0, y}, {108, 7}, {0, 0, 0, 0.55f}, 3);
        Image &share = Plate(track.Object(), name, Middle, {0, 0}, {106, 5}, color, 2);
        share.filling = Image::Filling::Horizontal;
        return share;
    };
    box.health = bar("Health", -2, {0.85f, 0.15f, 0.13f});
    box.armour = bar("Armour", -11, {0.3f, 0.55f, 0.92f});
    Image &button = Panel(ground.Object(), "Take control", Middle, {0, -33}, {118, 28}, Raised);
    Label &text = Text(button.Object(), "Text", Middle, {0, 0}, {112, 24}, "", 14);
    text.sprites = icons::For(icons::Label::Game);
    text.bold = true;
    // Bound to this box, so a press takes over the character it stands for.
    Tappable(button).Pressed.Add(&box, &DeathCharacterBox::TakeControl);
    box.button = button.Object().Add<MenuButton>();
}

// Switched off as an object, which takes the texts and buttons put into it along. Whoever shows it
// has to activate the object behind the returned rectangle.
UiRect &MakeDeathPanel(SceneObject &canvas, const char *name, Vec2 place, Vec2 size) {
    Image &panel = Plate(canvas, name, Middle, place, size, Ground, 14);
    panel.Object().SetActive(false);
    return *panel.Get<UiRect>();
}

}

Template CrewBox() { return Template("Crew box", BuildCrewBox); }

// Sets up the death screen and the effects of being hurt, each on a layer of its own. Water,
// blood, electricity and shot arrows (5 to 8) stay beneath the objectives; blindness (35) covers
// those but not the death screen (40).
void MakeDeathScreen(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Death screen", 40);
    DeathUI &death = canvas.Add<DeathUI>();
    death.myCanvas = canvas.Get<Canvas>();
    death.myCanvasRect = canvas.Get<UiRect>();
    death.uiCamera = *game.uiCamera;
    MakeUnderwaterTint(game);
    MakeOverlay(game, "Blood", 6, icons::Blood(), death.bloodScreen, death.bloodScreenCanvas);
    MakeOverlay(game, "Electricity", 7, icons::Electricity(), death.electricScreen, death.electricScreenCanvas);
    // Has no sprite, so the plain white that MakeOverlay starts with covers the whole screen.
    MakeOverlay(game, "Blindness", 35, {}, death.blindScreen, death.blindScreenCanvas);

    SceneObject &shots = NewLayer(game, "Shots", 8); // beneath what is to be read or pressed
    for (int i = 0; i < DeathUI::Arrows; ++i) {
        Image &arrow = Picture(shots, "Shot arrow", Middle, {0, 0}, {54, 54}, icons::Get(Icon::ShotArrow));
        // The pivot lies 1.9 * 54 = 103 below the arrow's lower edge and sits on the middle of the
        // screen. Turning the rectangle thus carries the arrow around a ring between 103 and 157
        // from the middle, with no need to compute a position.
        arrow.Get<UiRect>()->Place(Middle, {0, 0}, {54, 54}, {0.5f, -1.9f}); // turns about the middle of the screen
        arrow.SetEnabled(false);
        death.shotsDirImages.emplace_back(arrow);
    }

    death.diedText = Text(canvas, "Banner", Middle, {0, 84}, {700, 110}, DeathUI::Died, 84);
    death.diedText->bold = true;
    death.diedText->color = Alarm;
    death.diedText->outline = {0.1f, 0.02f, 0.03f, 1};
    death.killRewardText = Text(canvas, "Reward", Middle, {0, 24}, {400, 34}, "", 24);
    death.killRewardText->bold = true;
    death.killRewardText->sprites = icons::For(icons::Label::Game);
    death.shootingWarningText = Text(canvas, "Warning", Middle, {0, 56}, {560, 30}, "", 20);
    death.shootingWarningText->bold = true;
    // Just the loose texts; the panels and the crew row are switched off as whole objects.
    Hide({death.diedText.Get(), death.killRewardText.Get(), death.shootingWarningText.Get()});

    death.mpKilledByRect = MakeDeathPanel(canvas, "Killed by", {0, -14}, {300, 92});
    death.mpKilledByWeap = Text(death.mpKilledByRect->Object(), "Weapon", Middle, {0, 16}, {220, 56}, "", 18);
    death.mpKilledByWeap->sprites = icons::For(icons::Label::Weapons);
    death.mpKilledByName = Text(death.mpKilledByRect->Object(), "Name", Middle, {0, -28}, {284, 28}, "", 20);
    death.mpKilledByName->bold = death.mpKilledByName->fits = true; // 24 wide letters are a name, too
    death.mpKilledByName->wraps = false;
    death.mpKilledByName->sprites = icons::For(icons::Label::Game);
    // Reaches from -77 down to -207 and the panel about the killer down to -60, so both can be
    // read at once.
    death.waitForReviveRect = MakeDeathPanel(canvas, "Waiting for revive", {0, -142}, {270, 130});
    SceneObject &waiting = death.waitForReviveRect->Object();
    death.waitForReviveText = Text(waiting, "Text", Middle, {0, 25}, {260, 66}, "", 20);
    Image &giveUp = Panel(waiting, "Respawn at once", Middle, {0, -36}, {200, 46}, Raised); // nobody else ends the wait
    Text(giveUp.Object(), "Text", Middle, {0, 0}, {190, 34}, "Respawn", 18).bold = true;
    kit::GoesOn(Tappable(giveUp)).Pressed.Add(&death, &DeathUI::RespawnNow);

    // Teammates to go on with, and the way back into the game
    UiRect &row = ui::NewRect(canvas, "Crew", Middle, {0, -400}, {700, 130});
    // On a layout 450 high the screen ends at -225, and the row's upper edge is at -335: it starts
    // out of sight below and has to be moved before it can be seen.
    death.deathCharactersRect = row;
    Image &respawn = Panel(row.Object(), "Respawn", Middle, {0, -72}, {270, 42}, Raised);
    Text(respawn.Object(), "Text", Middle, {0, 0}, {256, 34}, "", 18).bold = true;
    kit::GoesOn(Tappable(respawn)).Pressed.Add(&death, &DeathUI::RespawnNow);
    death.respawnButton = respawn.Object().Add<MenuButton>();
    row.Object().SetActive(false);
}

// Dialogs

namespace {

/// The city steps back while one is asked. Who stands in it may go on without an answer, as from a pump; a page behind
/// the question waits for one.
class ShadeBehind : public Component {
public:
    Ref<Image> shade;
    Ref<SceneObject> dialog;

private:
    void OnLateFrame() override {
        // Compares first, so the shade is touched just when the dialog opens or closes.
        if (shade->IsEnabled() != dialog->IsActive()) shade->SetEnabled(dialog->IsActive());
        shade->takesFingers = GameScreen::Covered();
    }
};

/// The rules give its texts and sizes; what lies in it hangs from its edges.
void MakeSmallDialog(SceneObject &canvas, DialogsUI &dialogs) {
    // Made before the panel so that it lies behind it.
    Image &shade = ui::NewImage(canvas, "Shade", Middle, {0, 0}, {0, 0}, {0.02f, 0.03f, 0.05f, 0.5f});
    shade.Get<UiRect>()->Fill();
    shade.takesFingers = false;
    Image &panel = ui::NewPanel(canvas, "Small dialog", Middle, {0, 0}, {275, 120});
    SceneObject &object = panel.Object();
    SmallDialog &dialog = dialogs.smallDialog;
    dialog.dialogRect = panel.Get<UiRect>();
    const auto text = [&](const char *name, float size) -> Label & {
        Label &label = Text(object, name, Middle, {0, 0}, {300, 24}, "", size);
        label.sprites = icons::For(icons::Label::Game);
        label.ground = kit::Ground;
        return label;
    };
    dialog.titleText = text("Title", 19);
    dialog.titleText->bold = true;
    dialog.titleText->upright = Label::Upright::Top;
    dialog.titleText->Get<UiRect>()->Place(Above, {0, -11}, {300, 24}, Above);
    dialog.infoText = text("Info", 16);
    dialog.infoText->upright = Label::Upright::Bottom;
    // Its middle stays 74 above the lower edge, so it covers 56 to 92 and clears the buttons,
    // which end at 46.
    dialog.infoText->Get<UiRect>()->Place(Below, {0, 74}, {316, 36}, Middle);

    // The anchors low and high say which part of the width the button spans, and the -16 leaves 8
    // free on either side. In a panel 275 wide, half the width gives 121.5 and the whole gives
    // 259. The number is what DialogsUI is told when it is pressed.
    const auto button = [&](const char *name, int number, float low, float high) {
        Button &made = ui::NewButton(object, name, Below, {0, 0}, {120, 36}, "", colors::White);
        UiRect &rect = *made.Get<UiRect>();
        rect.SetAnchors({low, 0}, {high, 0});
        rect.SetPivot({0.5f, 0});
        rect.SetSizeDelta({low == high ? 120.0f : -16.0f, 36});
        rect.SetAnchoredPosition({0, 10});
        made.Pressed.Add(&dialogs, [&dialogs, number] { dialogs.SmallDialogButtonPressed(number); });
        made.Object().Add<kit::Painted>();
        return Ref<SingleButton>(made.Object().Add<SingleButton>());
    };
    dialog.button1 = button("Confirm", 1, 0, 0.5f);
    dialog.button2 = button("Cancel", 2, 0.5f, 1);
    // Lies across the other two, so a dialog shows either this one or the pair.
    dialog.bigButton = button("Ok", 3, 0, 1);
    kit::GoesOn(*dialog.button1->Get<Button>());
    kit::LeadsBack(*dialog.button2->Get<Button>());
    // With a single button, going on and going back both have to end at it.
    kit::LeadsBack(kit::GoesOn(*dialog.bigButton->Get<Button>()));
    Button &close = kit::LeadsBack(RoundButton(object, "Close dialog", UpperRight, {-2, -2}, 34, Icon::Cross));
    // Reports 4 and not the 2 of Cancel, so the rules can tell closing from declining.
    close.Pressed.Add(&dialogs, [&dialogs] { dialogs.SmallDialogButtonPressed(4); });
    dialog.closeButton = close.Object();
    object.SetActive(false);
    // Sits on the layer and not on the dialog: an inactive object could not notice that it has
    // been opened.
    canvas.Add<ShadeBehind>([&](ShadeBehind &behind) {
        behind.shade = shade;
        behind.dialog = object;
    });
}

void MakeAlarmDialog(SceneObject &canvas, DialogsUI &dialogs) {
    Image &panel = ui::NewPanel(canvas, "Robbery alarm", Middle, {0, 0}, {430, 300});
    SceneObject &object = panel.Object();
    CopHeistDialog &dialog = dialogs.copHeistDialog;
    dialog.dialog = object;
    dialog.titleText = Text(object, "Title", Above, {0, -24}, {400, 34}, "", 26);
    dialog.titleText->bold = true;
    const auto row = [&](const char *name, bool empty, Color color) -> Image & {
        // Three square stars of 21.3 in a row, so a fill of one third shows one star and two
        // thirds show two. Both rows take the same place, the pale one behind; since it can be
        // filled as well, fewer than three stars can be offered.
        Image &stars = ui::NewImage(object, name, Above, {0, -50.3f}, {63.9f, 21.3f}, color, icons::ThreeStars(empty));
        stars.filling = Image::Filling::Horizontal;
        return stars;
    };
    dialog.starsClear = row("Difficulty", true, {1, 1, 1, 0.8f});
    dialog.stars = row("Earned stars", false, Gold);
    dialog.infoText = Text(object, "Info", Above, {0, -134}, {400, 136}, "", 16);
    dialog.infoText->ground = kit::Ground;
    dialog.countdownText = Text(object, "Countdown", Below, {0, 80}, {200, 36}, "", 30);
    dialog.countdownText->bold = true;
    kit::GoesOn(ui::NewButton(object, "Start", Below, {0, 34}, {190, 44}, "START", {0.16f, 0.42f, 0.9f}))
        .Pressed.Add(&dialogs, &DialogsUI::CopHeistStart);
    object.SetActive(false);
}

}

// Puts the dialogs on the highest layer made here, above even the death screen. The canvas is
// switched off in addition to the dialogs on it, so showing one takes the canvas as well as the
// dialog's own object.
void MakeDialogs(GameScene &game) {
    SceneObject &canvas = NewLayer(game, "Dialogs", 50);
    DialogsUI &dialogs = canvas.Add<DialogsUI>();
    dialogs.dialogsCanvas = canvas.Get<Canvas>();
    dialogs.defaultUICamera = *game.uiCamera;
    dialogs.dialogsCanvas->camera = *game.uiCamera;
    MakeSmallDialog(canvas, dialogs);
    MakeAlarmDialog(canvas, dialogs);
    dialogs.dialogsCanvas->SetEnabled(false);
}

}
