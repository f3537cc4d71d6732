/*
 * Builds both maps, the robbery panel and the beginners' hints, and ties them to one MapUIManager
 * that fills and switches them. Marks are children of the map picture and travel with it; the
 * small map keeps its picture under a turning root in a clipped window, while the big one is moved
 * by MapPan. The picture itself is drawn in a job and handed to the images that wait for it.
 * MakeMap must create the manager first, since the builders store their references in it;
 * ConnectMap later adds the player and the camera.
 */
#include "content/scenes/kit.h"

#include "content/city/map_picture.h"
#include "content/icons/glyph.h"
#include "content/sounds/interface_sounds.h"
#include "core/game_colors.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "heists/heist_icon.h"
#include "heists/heist_props.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/first_steps.h"
#include "ui/map_ui_manager.h"
#include "ui/tutorial.h"

/// The small map below the player's state, and the large one with the ways out of the game.
namespace content {

using namespace look;
using icons::Icon;

namespace {

constexpr float High = 280;          // units; a metre is 0.328 of them on both maps
constexpr Vec2 Window{97.6f, 63.8f}; // of the small map
constexpr Vec2 WindowPlace{58, -74}; // its middle, from the upper left corner
constexpr Vec2 BesideState{High * ControlsReference.x / ControlsReference.y, High}; // its layer, below the bars
constexpr float Rim = 3;             // round the window, so wide that its corners can be round
constexpr Vec2 Picture600{600, 600}; // units: both maps' pictures
constexpr Color Danger{0.86f, 0.16f, 0.12f, 0.34f}, Writing{0.13f, 0.16f, 0.24f}, Fuel{1, 0.58f, 0.10f};

// The picture

/// Drawn beside the game while the city loads.
SpritePtr MapSprite(std::shared_ptr<Texture> texture) {
    // The texture shows the land from MapLow to MapHigh, the picture a square of 600 units; low
    // and high are that square's corners in metres. The sprite's edges are their shares of the
    // land's size. Vertically they count from the top, so a square that ends at MapHigh.y begins
    // at 0.
    const Vec2 low = MapUIManager::MapToWorld(-Picture600 / 2.0f), high = MapUIManager::MapToWorld(Picture600 / 2.0f);
    const Vec2 whole = city::MapHigh - city::MapLow;
    Sprite sprite;
    sprite.texture = std::move(texture);
    sprite.low = {(low.x - city::MapLow.x) / whole.x, (city::MapHigh.y - high.y) / whole.y};
    sprite.high = {(high.x - city::MapLow.x) / whole.x, (city::MapHigh.y - low.y) / whole.y};
    return std::make_shared<Sprite>(sprite);
}

void ShowPicture(Ref<Image> onto) {
    static SpritePtr drawn;
    static std::vector<Ref<Image>> waiting;
    // Without drawing there will be no texture: the image gets an empty sprite and keeps the
    // colour of the sea it was made with.
    if (drawn || !App::Options().drawing) {
        onto->sprite = drawn;
        if (drawn) onto->color = colors::White;
        return;
    }
    waiting.push_back(onto);
    // The first image to wait starts the job; one that comes while it runs joins the list, so both
    // maps share a single drawing.
    if (waiting.size() > 1) return;
    // A slot that both functions hold, because the texture does not exist yet when they are
    // created: the first fills it, the second empties it.
    auto texture = std::make_shared<std::shared_ptr<Texture>>();
    Jobs::Run([texture] { *texture = city::DrawMap(1536); },
        [texture] {
            drawn = MapSprite(std::move(*texture));
            // Takes the list away and leaves an empty one. An image may have been destroyed during
            // the drawing, hence the check of each reference.
            for (const Ref<Image> &image : std::exchange(waiting, {}))
                if (image) {
                    image->sprite = drawn;
                    image->color = colors::White;
                }
        });
}

Image &MakePicture(SceneObject &parent, const char *name) {
    Image &picture = ui::NewImage(parent, name, Middle, {0, 0}, Picture600, city::MapSea);
    picture.takesFingers = false;
    ShowPicture(picture);
    return picture;
}

// What lies on it

UiRect &Container(SceneObject &parent, const char *name) {
    UiRect &rect = ui::NewRect(parent, name, Middle, {0, 0}, {0, 0});
    rect.Fill();
    return rect;
}

/// A firmer line round a tinted circle, which the rules size, tint and switch.
class CircleLine : public Component {
    void OnLateFrame() override {
        const Image &area = *Object().Parent()->Get<Image>();
        Image &line = *Get<Image>();
        if (line.IsEnabled() != area.IsEnabled()) line.SetEnabled(area.IsEnabled());
        // The wanted area's alpha of 0.34 becomes 0.816 here; from about 0.42 upwards the line is
        // simply opaque.
        line.color = area.color.WithAlpha(std::min(area.color.a * 2.4f, 1.0f));
    }
};

void DrawArea(SceneObject &object) {
    object.Add<UiRect>().Place(Middle, {0, 0}, {0, 0});
    object.Add<Image>([](Image &image) {
        // A radius of at least half the width makes a circle, so this one serves for areas up to
        // 560 units across.
        image.corner = High;
        image.takesFingers = false;
        image.SetEnabled(false);
    });
    Image &line = ui::NewImage(object, "Line", Middle, {0, 0}, {0, 0}, colors::Clear);
    line.Get<UiRect>()->Fill();
    line.corner = High;
    line.ring = 1;
    line.takesFingers = false;
    line.Object().Add<CircleLine>();
}

/// A dot in somebody's colour with a white rim.
void DrawDot(SceneObject &object) {
    object.Add<UiRect>().Place(Middle, {0, 0}, {5, 5});
    Image &dot = object.Add<Image>([](Image &image) {
        image.takesFingers = false;
        image.SetEnabled(false);
    });
    Image &rim = ui::NewImage(object, "Rim", Middle, {0, 0}, {0, 0}, colors::White);
    rim.Get<UiRect>()->Fill(-1, -1, -1, -1);
    rim.corner = 20;
    rim.ring = 1.2f;
    rim.takesFingers = false;
    ShowWith(dot, {&rim});
}

SpritePtr Dot() {
    return icons::Own([](Glyph &glyph) { glyph.Disc({0, 0}, 0.9f); });
}
SpritePtr DeadDot() {
    return icons::Own([](Glyph &glyph) {
        // After Cut the two strokes are taken out of the disc, which leaves a cross through which
        // the map shows.
        glyph.Disc({0, 0}, 0.9f)
            .Cut()
            .Path({{-0.4f, 0.4f}, {0.4f, -0.4f}}, 0.16f)
            .Path({{0.4f, 0.4f}, {-0.4f, -0.4f}}, 0.16f);
    });
}
SpritePtr Target() { // turns round the place that it marks
    return icons::Own([](Glyph &glyph) {
        // Each arc runs 60 degrees and the next begins 90 after it, which leaves four gaps of 30;
        // without them nobody could see it turn.
        for (float from : {15.0f, 105.0f, 195.0f, 285.0f})
            glyph.Arc({0, 0}, 0.7f, 0.12f, from, from + 60);
    });
}
SpritePtr Goal() {
    return icons::Own([](Glyph &glyph) {
        glyph.Disc({0, 0}, 0.26f);
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)}) {
            // aside is the way turned by a quarter and shortened to 0.3. For the upward way (0, 1)
            // the corners are (0, 0.42), (0.3, 0.88) and (-0.3, 0.88): a triangle whose tip points
            // at the disc.
            const Vec2 aside(way.y * 0.3f, -way.x * 0.3f);
            glyph.Area({way * 0.42f, way * 0.88f + aside, way * 0.88f - aside}, 0.05f);
        }
    });
}
SpritePtr Sight() { // the middle of the view, where a marker is set
    return icons::Own([](Glyph &glyph) {
        for (Vec2 way : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)})
            glyph.Line(way * 0.72f, way * 0.92f, 0.05f);
    });
}

/// Stands upright on whatever turns below it.
class Upright : public Component {
    // Sets the rotation in the world, not the local one, and does so in each late frame, so that a
    // turn of the map is undone after it has happened.
    void OnLateFrame() override { Object().SetRotation(NoRotation); }
};

/// Something to go to: turned by the rules, with a picture that does not turn.
UiRect &MakePointer(SceneObject &parent, const char *name, float size, SpritePtr sprite, Color color, bool pin,
    float above = 0.42f) { // share of the pin's size by which its middle lies over the place
    Image &mark = Picture(parent, name, Middle, {0, 0}, Vec2(size), std::move(sprite), color);
    mark.SetEnabled(false);
    mark.Object().Add<Canvas>([](Canvas &layer) { layer.clipped = false; }); // whole on the small map's rim
    // The pin hangs in a holder that lies on the place and stays upright. Turning the pin itself
    // would not do: its offset is counted in the parent's axes and would swing round the place.
    // With size 22 it sits 22 * 0.42 = 9.24 units above.
    if (pin) {
        SceneObject &upright = ui::NewRect(mark.Object(), "Upright", Middle, {0, 0}, {0, 0}).Object();
        upright.Add<Upright>();
        Image &needle = Picture(upright, "Pin", Middle, {0, size * above}, Vec2(size), icons::Get(Icon::Pin), color);
        ShowWith(mark, {&needle});
    }
    return *mark.Get<UiRect>();
}

/// On a bright disc, for the arrow may be grey.
Image &MakeArrow(SceneObject &parent, float size) {
    Image &disc = ui::NewImage(parent, "Player", Middle, {0, 0}, Vec2(size), {1, 1, 1, 0.9f});
    disc.corner = size;
    disc.shadow = size * 0.12f;
    disc.takesFingers = false;
    // A second image on the same object, and the one that is returned: what the rules do to the
    // arrow's colour leaves the disc bright.
    return disc.Object().Add<Image>([](Image &arrow) {
        arrow.sprite = icons::Get(Icon::Pointer);
        arrow.takesFingers = false;
    });
}

Image &MakeSpottedMark(SceneObject &parent, float size) {
    Image &mark = Picture(parent, "Spotted", Middle, {0, 0}, Vec2(size), icons::Get(Icon::Eye), Gold);
    mark.SetEnabled(false);
    return mark;
}

Image &MakeWantedArea(SceneObject &parent) {
    SceneObject &object = parent.AddChild("Wanted area");
    DrawArea(object);
    return *object.Get<Image>();
}

// Robberies

void DrawHeistIcon(SceneObject &object) {
    HeistIcon &icon = object.Add<HeistIcon>();
    icon.mainRect = object.Add<UiRect>().Place(Middle, {0, 0}, {17, 17}); // the small map's
    Image &ring = ui::NewImage(object, "Objective", Middle, {0, 0}, {0, 0}, Gold, Target());
    ring.Get<UiRect>()->Fill();
    ring.takesFingers = false;
    ring.SetEnabled(false);
    icon.objective = ring;
    icon.objectiveRect = ring.Get<UiRect>();
    Image &picture = ui::NewImage(object, "Robbery", Middle, {0, 0}, {0, 0}, colors::White);
    // Anchors instead of sizes keep the proportions when the rules resize mainRect: at 17 units
    // the picture is 13.6 across and the ring the full 17.
    picture.Get<UiRect>()->SetAnchors({0.1f, 0.1f}, {0.9f, 0.9f});
    picture.keepAspect = true;
    icon.image = picture;
    icon.imageRect = picture.Get<UiRect>();
    icon.button = Tappable(picture);
}

void DrawStars(SceneObject &object, bool empty, float width) {
    object.Add<UiRect>().Place(Middle, {0, 0}, {width, width / 3});
    object.Add<Image>([&](Image &stars) {
        stars.sprite = icons::ThreeStars(empty);
        stars.color = empty ? colors::White : Gold;
        // Filled from the side, so that a part of the three stars can be shown over the empty
        // ones.
        stars.filling = Image::Filling::Horizontal;
        stars.takesFingers = false;
        stars.SetEnabled(false);
    });
}

/// Over the picture of a business that cops are called to: the siren's two colours in turn, robbers and the police
/// star.
class CallForCops : public Component {
public:
    Ref<UiRect> red, blue, signs;

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        constexpr float Turn = 0.4f; // seconds
        // Red has the first 0.4 of each 0.8 seconds: at 0.9 the remainder is 0.1 and red shows, at
        // 0.5 it is blue's turn. The component sits on the picture and switches its children, so
        // it goes on running while they are off.
        const bool on = player::IsCop(), first = std::fmod(Time::Now(), 2 * Turn) < Turn;
        signs->Object().SetActive(on);
        red->Object().SetActive(on && first);
        blue->Object().SetActive(on && !first);
    }
};

/// Seen by the business's own camera: bands of light run down the picture, and a lamp says that it records.
void AddRecording(Image &picture) {
    constexpr float Period = 46, Taller = 100; // units, as the bands are moved
    picture.Object().Add<Clipping>();
    UiRect &bands = ui::NewRect(picture.Object(), "Bands", Middle, {0, 0}, {0, 0}).Fill();
    const float high = picture.Get<UiRect>()->Size().y + Taller;
    // The preview is 38 high, so high is 138 and bands begin at 0, 46 and 92, two at each. They
    // reach past the picture so that there are more to come when they are moved, and the clipping
    // hides the excess.
    for (float top = 0; top < high; top += Period)
        for (const auto &[below, thick, light] : {std::tuple{0.0f, 16.0f, 0.10f}, {5.0f, 6.0f, 0.12f}}) {
            Image &band = ui::NewImage(bands.Object(), "Band", Above, {0, -top - below - thick / 2}, {0, thick},
                colors::White.WithAlpha(light));
            band.Get<UiRect>()->SetAnchors({0, 1}, {1, 1});
            band.takesFingers = false;
        }
    Label &lamp = Text(picture.Object(), "Recording", UpperLeft, {16, -6}, {30, 10}, "<color=red>●</color> REC", 7);
    lamp.bold = true;
    picture.Object().Add<SecurityCameraAnimation>([&](SecurityCameraAnimation &animation) {
        animation.recText = lamp;
        animation.scanLines = bands;
    });
}

void AddCall(Image &picture) {
    const Vec2 size = picture.Get<UiRect>()->Size();
    const auto half = [&](const char *name, float side, Color color) -> UiRect & {
        // Each half is centred a quarter of the width from the middle: with 122 units the centres
        // lie at -30.5 and 30.5, and each half is 61 wide.
        Image &image = ui::NewImage(
            picture.Object(), name, Middle, {side * size.x / 4, 0}, {size.x / 2, size.y}, color.WithAlpha(0.55f));
        image.takesFingers = false;
        return *image.Get<UiRect>();
    };
    UiRect &red = half("Red", -1, {0.95f, 0.12f, 0.10f}), &blue = half("Blue", 1, {0.12f, 0.32f, 1});
    UiRect &signs = ui::NewRect(picture.Object(), "Signs", Middle, {0, 0}, size);
    for (const float side : {-1.0f, 1.0f})
        Picture(signs.Object(), "Robber", Middle, {side * 32, 0}, {27, 27}, icons::Get(Icon::Mask));
    Picture(signs.Object(), "Police", Middle, {0, 0}, {27, 27}, icons::Get(Icon::Badge));
    picture.Object().Add<CallForCops>([&](CallForCops &call) {
        call.red = red;
        call.blue = blue;
        call.signs = signs;
    });
}

/// Hangs from its icon and covers what lies below it.
void MakeHeistPanel(SceneObject &parent, MapUIManager &map) {
    Image &ground = ui::NewImage(parent, "Robbery information", Middle, {0, 0}, {132, 142}, kit::Ground);
    // The pivot is the middle of the upper edge, so the panel's position is the point it hangs
    // from, and BringIntoView counts its height downwards from there.
    ground.Get<UiRect>()->SetPivot(Above);
    ground.corner = 9;
    ground.shadow = 6;
    SceneObject &panel = ground.Object();
    MapUIManager::HeistInfoPanel &info = map.heistInfo;
    info.panel = panel.Get<UiRect>();
    info.preview = ui::NewImage(panel, "Preview", Above, {0, -24}, {122, 38}, colors::White);
    info.preview->takesFingers = false;
    AddRecording(*info.preview);
    AddCall(*info.preview);
    const auto line = [&](const char *name, float y, float size) -> Label & {
        Label &label = ui::NewLabel(panel, name, Above, {0, y}, {122, 18}, "", size);
        label.bold = label.fits = true;
        label.wraps = false;
        label.ground = kit::Ground;
        return label;
    };
    info.titleText = line("Title", -54, 14);
    info.moneyText = line("Money", -72, 13);
    // The empty stars are made first, so the earned ones lie over them. DrawStars centres its
    // object in the parent, so the place is set anew here.
    for (bool empty : {true, false}) {
        SceneObject &stars = panel.AddChild(empty ? "Stars" : "Earned stars");
        DrawStars(stars, empty, 48);
        stars.Get<UiRect>()->Place(Above, {0, -87}, {48, 16});
        (empty ? info.starsClear : info.starsFull) = stars.Get<Image>();
    }
    Image &button = ui::NewImage(panel, "Robbery button", Below, {0, 22}, {122, 34}, kit::Chosen);
    button.corner = 8;
    button.edge = 2.5f;
    info.button = button;
    info.buttonText = ui::NewLabel(button.Object(), "Text", Middle, {0, 1}, {116, 24}, "", 14);
    info.buttonText->bold = true;
    Tappable(button).Pressed.Add(&map, &MapUIManager::HeistInfoButtonPressed);
    button.Object().Add<kit::Painted>();
    panel.SetActive(false);
}

// The small map

void MakeSmallMap(GameScene &game, MapUIManager &map) {
    SceneObject &canvas = kit::Layer(game.scene, "Small map layer", 14, High);
    map.miniMapCanvas = canvas.Get<Canvas>();
    map.miniMapCanvas->SetReferenceSize(BesideState);
    map.miniMapCanvas->SetEnabled(false);
    // The rim counts on both sides: 103.6 by 69.8 units. With its middle at x = 58 the frame
    // begins 6.2 units from the left.
    const Vec2 whole = Window + Vec2(Rim * 2);
    Image &frame = ui::NewImage(canvas, "Small map", UpperLeft, WindowPlace, whole, kit::Ground);
    frame.corner = 8;
    frame.shadow = 3;
    Tappable(frame).Pressed.Add(&map, [&map] {
        map.ShowBigMap();
        map.Get<SoundSource>()->PlayOnce(InterfaceSounds::MapOpens());
    });

    Invite(frame.Object(), [] { return FirstSteps::Invites({FirstSteps::Step::Call, FirstSteps::Step::City}); });

    Image &window = ui::NewImage(frame.Object(), "Window", Middle, {0, 0}, Window, {0.13f, 0.16f, 0.22f});
    window.takesFingers = false;
    window.Object().Add<Clipping>();
    map.miniMapMask = window.Get<UiRect>();
    for (const float across : {26.0f, 56.0f, 86.0f}) { // seen inside buildings only, where the streets say nothing
        Image &ring = ui::NewImage(window.Object(), "Distance", Middle, {0, 0}, Vec2(across), {1, 1, 1, 0.13f});
        ring.corner = across;
        ring.ring = 0.7f;
        ring.takesFingers = false;
    }
    // The player's arrow is not below this root but on the window, so it does not travel with the
    // picture that turns and shifts under it. The pointers belong to the picture and use its
    // coordinates.
    map.miniMapRoot = ui::NewRect(window.Object(), "Turning", Middle, {0, 0}, {0, 0});
    UiRect &hung = ui::NewRect(map.miniMapRoot->Object(), "Hung", Middle, -MapUIManager::mapOffset, {0, 0});
    Image &picture = MakePicture(hung.Object(), "Picture");
    map.miniMapImage = picture;
    map.miniMapData.wantedArea = MakeWantedArea(picture.Object());
    map.miniMapIcons = Container(picture.Object(), "Robberies");
    map.markerMiniMap = MakePointer(picture.Object(), "Marker", 15, Target(), Gold, true, 0); // not over money and bag
    map.objectiveMiniMap = MakePointer(picture.Object(), "Objective", 17, Goal(), colors::White, false);
    map.fuelMiniMap = MakePointer(picture.Object(), "Fuel", 18, icons::Get(Icon::Fuel), Fuel, false);
    map.miniMapData.spottedIcon = MakeSpottedMark(picture.Object(), 14);
    map.miniMapData.playerArrow = MakeArrow(window.Object(), 15);

    map.miniNotifications = Text(canvas, "Notifications", UpperLeft, {WindowPlace.x, WindowPlace.y - whole.y / 2 - 9},
        {whole.x, 14}, "", 11, Label::Align::Left);
    map.miniNotifications->sprites = icons::For(icons::Label::Game);
    map.miniNotifications->SetEnabled(false);
}

// The big map

constexpr float KeyWidth = 172; // of a page's units

/// How far the big map's keys reach in from the sides.
float KeysEnd() { return (kit::Side() + KeyWidth) * High / kit::High; }

/// Fingers move the map; left alone it glides on for a moment. Some land always stays in the middle.
class MapPan : public Component {
public:
    Ref<UiRect> map;
    Ref<UiRect> hint; // the finger that shows new players a robbery, while it is there

private:
    void OnPointerDown(PointerEvent &) override {
        // A finger stops a gliding map at once.
        speed = {0, 0};
        held = true;
    }
    // With two fingers on the map, lifting one leaves it held.
    void OnPointerUp(PointerEvent &) override { held = !Input::FingersOn(Object()).empty(); }
    void OnDisabled() override { held = false; }
    void OnPointerDrag(PointerEvent &event) override {
        const UiRect &view = *Get<UiRect>();
        // Both points are converted before subtracting, which gives the way in the view's units
        // whatever the screen's resolution. The map follows at once; dragged gathers the events of
        // one frame, from which OnFrame gets the speed.
        const Vec2 way = view.FromScreen(event.position) - view.FromScreen(event.position - event.moved);
        Move(way);
        dragged += way;
    }
    void OnPointerClick(PointerEvent &event) override {
        if (!event.dragging) Tell(&MapUIManager::HideHeistInfo);
    }
    void OnFrame() override {
        const float seconds = Time::Delta();
        // The division below needs a frame with a length. dragged is left alone here, so its way
        // is not lost but counted in the next such frame.
        if (seconds <= 0) return;
        const Vec2 way = std::exchange(dragged, {0, 0});
        BringIntoView(seconds, way != Vec2(0));
        if (held) {
            // Mixes in 14 times the frame's length of the new speed: about 23 percent at 60 frames
            // a second, all of it from 71 ms upwards. A finger that rests before it lifts brings
            // the speed down, so the map is not flung.
            speed = Lerp(speed, way / seconds, std::min(1.0f, seconds * 14));
        } else if (speed != Vec2(0)) {
            Move(speed * seconds);
            // Speed falls to 37 percent in 0.2 seconds whatever the frame rate, so a glide that
            // starts at 300 units a second goes about 60 units.
            speed *= std::exp(-5 * seconds);
            if (glm::length(speed) < 3) speed = {0, 0};
        }
    }
    void Move(Vec2 way) {
        constexpr float Half = Picture600.x / 2;
        // hung minus the map's position is the point of the map in the middle of the screen, and
        // that point is what gets clamped to the land. From (-300, 300) a drag of 50 to the right
        // asks for the point (-50, 0) and moves the map to (-250, 300).
        const Vec2 hung(-Half, Half); // with the picture's middle in the middle of the screen
        const Vec2 low = MapUIManager::WorldToMap({city::MapLow.x, 0, city::MapLow.y}),
                   high = MapUIManager::WorldToMap({city::MapHigh.x, 0, city::MapHigh.y});
        map->SetAnchoredPosition(hung - glm::clamp(hung - map->AnchoredPosition() - way, low, high));
    }
    /// What a robbery offers, and the one that a finger shows, come out from under the keys and the edge, unless he
    /// moves the map himself.
    void BringIntoView(float seconds, bool byHand) {
        const MapUIManager &manager = *MapUIManager::Instance;
        const bool offered = manager.HeistInfoActive();
        const UiRect &view = *Get<UiRect>(), *wanted = offered ? manager.heistInfo.panel.Get() : hint.Get();
        if (!wanted) {
            // Forgotten, so that the same panel is brought into view again when it opens the next
            // time.
            seen = {};
            return;
        }
        // A robbery's panel is a child of the picture, so its position stays the same while the
        // map moves. The pair changes when something else is shown or when it is placed anew.
        const std::pair now(wanted, wanted->AnchoredPosition());
        // His own drag counts as having seen it, and the next line then leaves the map alone.
        if (byHand) seen = now;
        if (seen == now) return;
        constexpr Vec2 IconAndFinger{48, 56};
        constexpr float Edge = 6, Clock = 32, Icon = 16, Speed = 8; // units, the last a second
        const Vec2 half = view.Size() * 0.5f, place = view.FromScreen(wanted->ToScreen({0, 0})),
                   size = offered ? wanted->Size() : IconAndFinger; // below the icon's middle
        // In a narrow view the keys may leave no room. 0 then keeps the lower limit from passing
        // the upper one, which clamp needs, and the panel goes to the middle of the width.
        const float free = std::max(0.0f, half.x - KeysEnd() - Edge / 2 - size.x / 2);
        // y is measured at the point from which the panel hangs. In a view 280 high, the panel of
        // 142 may lie from 142 + 6 - 140 = 8, where its lower edge still clears the screen's, up
        // to 140 - 32 = 108, below the clock.
        const Vec2 low(-free, size.y + Edge - half.y), high(free, half.y - Clock - (offered ? 0 : Icon)),
            way = glm::clamp(place, low, high) - place;
        // Goes 8 times the frame's length of the remaining way, so it slows down towards the end;
        // with less than one unit to go it counts as seen and stops.
        Move(way * std::min(1.0f, Speed * seconds));
        if (glm::length(way) < 1) seen = now;
    }

    Vec2 speed{0, 0}, dragged{0, 0}; // units
    bool held = false;
    std::pair<const UiRect *, Vec2> seen; // what has been brought into view, and where it lay
};

/// Whatever this lies on is brought into view.
class SeenOnBigMap : public Component {
    // Searches upwards from the moved root, whose parent carries the MapPan. That has one place
    // for a hint, so a later one replaces an earlier one.
    MapPan &Pan() { return *MapUIManager::Instance->bigMapRoot->Object().GetAbove<MapPan>(); }
    void OnEnabled() override { Pan().hint = Get<UiRect>(); }
    void OnDisabled() override { Pan().hint = nullptr; }
};

/// Gives way to what a robbery's panel says there.
class MiddleMark : public Component {
    void OnLateFrame() override {
        const MapUIManager &map = *MapUIManager::Instance;
        const bool on = !map.HeistInfoActive() || !map.heistInfo.panel->ContainsScreen(Get<UiRect>()->ToScreen({0, 0}));
        if (Get<Image>()->IsEnabled() != on) Get<Image>()->SetEnabled(on);
    }
};

/// Keys are as large as on any page, whose canvas is higher.
SceneObject &Corner(SceneObject &canvas, const char *name, Vec2 corner, float width) {
    constexpr float Size = High / kit::High;
    const float aside = kit::Side() * Size;
    const Vec2 place(corner.x > 0.5f ? -aside : aside, corner.y > 0.5f ? -6.0f : 6.0f);
    // The corner is anchor and pivot at once, so the box grows and is scaled inwards from there.
    // Its height of 0 is left to the stack.
    SceneObject &box = ui::NewRect(canvas, name, corner, place, {width, 0}, corner).Object();
    box.SetLocalScale(One * Size);
    box.Add<kit::Stack>();
    return box;
}

Toggle &MakeSwitch(SceneObject &parent, const char *name, Icon icon) {
    SceneObject &touch = kit::Across(parent, name, {0, kit::Row}, 0, {0, 4, 0, 4});
    // Invisible, but it takes fingers over the full 52 units, while the margins of 4 leave the
    // face inside 44 high: faces stand 8 apart, and a touch between them still hits one.
    touch.Add<Image>([](Image &image) { image.color = colors::Clear; });
    SceneObject &face = kit::Across(touch, "Face", {0, 0, 1}, 10, {14, 0, 14, 0});
    Image &ground = kit::Paint(face, kit::Ground);
    ground.edge = 3;
    kit::Sign(face, icons::Get(icon));
    kit::Words(face, name, 16, {0, 0, 1}).bold = true;
    Image &mark = kit::Sign(face, icons::Get(Icon::Tick), 24, kit::Money);
    return touch.Add<Toggle>([&](Toggle &toggle) {
        toggle.face = ground;
        toggle.mark = mark;
        // Set before MakeKeys adds its handlers, so this first change calls nothing in the map.
        toggle.Set(true);
    });
}

void WriteNames(SceneObject &picture) {
    for (const city::MapName &name : city::MapNames()) {
        std::string text = name.text;
        // toupper takes the values of an unsigned char; a negative char from a letter beyond ASCII
        // would be undefined behaviour.
        for (char &letter : text)
            letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
        Label &label = ui::NewLabel(picture, "Name", Middle, MapUIManager::WorldToMap({name.place.x, 0, name.place.y}),
            {130, 16}, text, name.large ? 11.0f : 9.0f, Label::Align::Middle, Writing);
        label.bold = true;
        label.outline = {1, 1, 1, 0.85f};
    }
}

void MakeKeys(SceneObject &canvas, MapUIManager &map) {
    kit::LeadsBack(
        kit::Key(Corner(canvas, "Upper left", UpperLeft, 132), "Close map", kit::Plain, Icon::Cross, {0, kit::Row}))
        .Pressed.Add(&map, [&map] { map.HideBigMap(true); });

    SceneObject &ways = Corner(canvas, "Lower left", {0, 0}, KeyWidth);
    kit::Key(ways, "Change team", kit::Ground, Icon::People, {0, kit::Row, 0, true}).Pressed.Add(&map, [] {
        Tell(&DialogsUI::ShowChangeTeam);
    });
    kit::Key(ways, "Leave game", kit::Ground, Icon::Exit, {0, kit::Row, 0, true}).Pressed.Add(&map, [] {
        Tell(&DialogsUI::ShowExitHome);
    });

    SceneObject &switches = Corner(canvas, "Upper right", UpperRight, KeyWidth);
    map.bigMapIconsToggle = MakeSwitch(switches, "Robberies", Icon::Mask);
    map.bigMapMPlayersToggle = MakeSwitch(switches, "People", Icon::Person);
    map.bigMapIconsToggle->Changed.Add(&map, [&map](bool) { map.BigMapIconsToggleChanged(); });
    map.bigMapMPlayersToggle->Changed.Add(&map, [&map](bool) { map.BigMapMPlayersToggleChanged(); });
    map.bigMapMPlayersToggle->Object().SetActive(false); // online only

    Button &marker =
        kit::Key(Corner(canvas, "Lower right", LowerRight, KeyWidth), "Add Marker", kit::Yes, Icon::Pin, {0, kit::Row});
    marker.Pressed.Add(&map, [&map] {
        map.AddMarker();
        // Asked after AddMarker, so the sound is heard when a marker is there afterwards and not
        // otherwise.
        if (map.MarkerActive()) map.Get<SoundSource>()->PlayOnce(InterfaceSounds::MapMark());
    });
    map.markerText = marker.face->Object().Find("Text")->Get<Label>();
}

void MakeClock(SceneObject &canvas, MapUIManager &map) {
    Image &ground = ui::NewImage(canvas, "Clock", Above, {0, -18}, {72, 25}, kit::Ground);
    ground.corner = 7;
    ground.takesFingers = false;
    map.clockIcon = Picture(ground.Object(), "Icon", Left, {14, 0}, {15, 15}, icons::Get(Icon::Clock));
    map.timeText = ui::NewLabel(ground.Object(), "Time", Middle, {10, 0}, {50, 20}, "", 14);
    map.timeText->bold = true;
}

void MakeBigMap(GameScene &game, MapUIManager &map) {
    SceneObject &canvas = kit::Layer(game.scene, "Big map layer", 20, High);
    map.bigMapCanvas = canvas.Get<Canvas>();
    map.bigMapCanvas->SetEnabled(false);
    Image &sea = ui::NewImage(canvas, "Big map", Middle, {0, 0}, {0, 0}, city::MapSea);
    sea.Get<UiRect>()->Fill();
    // Pivot and place have to agree with MapPan::Move, which takes (-300, 300) as the position
    // where the picture is centred.
    UiRect &root = ui::NewRect(sea.Object(), "Moving", Middle, {-300, 300}, Picture600, {0, 1});
    map.bigMapRoot = root;
    sea.Object().Add<MapPan>().map = root;

    Image &picture = MakePicture(root.Object(), "Picture");
    map.bigMapImage = picture;
    WriteNames(picture.Object());
    map.bigMapData.wantedArea = MakeWantedArea(picture.Object());
    map.bigMapStars = Container(picture.Object(), "Stars");
    map.bigMapIcons = Container(picture.Object(), "Robberies");
    map.fuelBigMap = MakePointer(picture.Object(), "Fuel", 26, icons::Get(Icon::Fuel), Fuel, false);
    map.objectiveBigMap = MakePointer(picture.Object(), "Objective", 24, Goal(), colors::White, false);
    map.markerBigMap = MakePointer(picture.Object(), "Marker", 22, Target(), Gold, true);
    map.bigMapData.spottedIcon = MakeSpottedMark(picture.Object(), 20);
    map.bigMapData.playerArrow = MakeArrow(picture.Object(), 22);
    // Made last of the picture's children, so that it lies over icons, pointers and arrow.
    MakeHeistPanel(picture.Object(), map);

    // What follows belongs to the canvas, not to the picture, and stays in place while that moves.
    Picture(canvas, "Middle", Middle, {0, 0}, {34, 34}, Sight(), colors::White).Object().Add<MiddleMark>();
    MakeClock(canvas, map);
    MakeKeys(canvas, map);
}

// Hints for new players

/// A finger beside what to touch; the rules move it to and fro.
void AddHint(SceneObject &layer, const char *name, Vec2 place, float turn, Vec2 finger, Ref<SceneObject> &hint,
    Ref<UiRect> &icon) {
    SceneObject &object = ui::NewRect(layer, name, UpperLeft, place, {0, 0}).Object();
    hint = object;
    // The rules move this inner object, so the finger's own offset and turn below it stay as they
    // are set here.
    icon = ui::NewRect(object, "Moves", Middle, {0, 0}, {0, 0});
    Image &picture = Picture(icon->Object(), "Finger", Middle, finger, {26, 26}, icons::Get(Icon::Finger));
    picture.Object().SetLocalRotation(FromAngles(0, 0, turn));
}

void MakeHints(SceneObject &layer) {
    layer.Add<UiRect>().Fill();
    Canvas &canvas = layer.Add<Canvas>([](Canvas &made) {
        // Over the small map's 14 and the big map's 20. As the layer takes no fingers, a touch on
        // the hint reaches what it points at.
        made.order = 31;
        made.SetReferenceSize(BesideState);
        made.takesFingers = false;
    });
    FitNarrow(layer);
    Tutorial &tutorial = layer.Add<Tutorial>();
    tutorial.canvas = canvas;
    // The rules count from (115, -53), which is beside the small map here
    AddHint(layer, "Touch the small map", WindowPlace + Vec2(-40, 53.3f), 90, {0, 0}, tutorial.minimapTouchTutorial,
        tutorial.minimapTouchIcon);
    AddHint(layer, "Touch a robbery", {0, 0}, 0, {0, -30}, tutorial.bigMapTouchTutorial, tutorial.bigMapTouchIcon);
    AddHint(layer, "Touch the shop", {0, 0}, 0, {0, -34}, tutorial.shopTouchTutorial, tutorial.shopTouchIcon);
    tutorial.bigMapTouchTutorialRect = tutorial.bigMapTouchTutorial->Get<UiRect>();
    tutorial.bigMapTouchTutorial->Add<SeenOnBigMap>();
    tutorial.shopTouchTutorialRect = tutorial.shopTouchTutorial->Get<UiRect>();
    for (const Ref<UiRect> &rect : {tutorial.bigMapTouchTutorialRect, tutorial.shopTouchTutorialRect})
        rect->SetAnchors(Middle, Middle); // as what they are moved to
}

}

void MakeMap(GameScene &game) {
    MapUIManager &map = SceneObject::New("Map", nullptr, &game.scene).Add<MapUIManager>();
    // The handlers from MakeSmallMap and MakeKeys fetch this source from the map's object when
    // they are pressed.
    map.Object().Add<SoundSource>([](SoundSource &paper) { paper.placed = 0; });
    map.wantedAreaColor = map.highRiskAreaColor = Danger;
    map.heistIcon = Template("Robbery icon", DrawHeistIcon);
    map.emptyStars = Template("Empty stars", [](SceneObject &object) { DrawStars(object, true, 39); });
    map.fullStars = Template("Earned stars", [](SceneObject &object) { DrawStars(object, false, 39); });
    map.characterDot = Template("Dot", DrawDot);
    map.mPlayerNormalSprite = Dot();
    map.mPlayerDeadSprite = DeadDot();
    map.bigMapArea = map.miniMapArea = Template("Area", DrawArea);
    map.chasePointer = Template("Followed player", [](SceneObject &object) {
        object.Add<UiRect>().Place(Middle, {0, 0}, {10, 10});
        object.Add<Canvas>([](Canvas &layer) { layer.clipped = false; });
        object.Add<Image>([](Image &image) { image.takesFingers = false; });
    });
    map.canvasTutorial = Template("Hints", MakeHints);
    map.fuelSprites = {icons::Get(Icon::Fuel), icons::Get(Icon::Electric)};
    MakeSmallMap(game, map);
    MakeBigMap(game, map);
}

void ConnectMap(GameScene &game) {
    MapUIManager &map = *game.scene.All<MapUIManager>().front();
    map.playerPosition = game.playerPosition->Object();
    map.uiCamera = game.uiCamera;
}

static const ScenePart part{76, MakeMap, ConnectMap};

}
