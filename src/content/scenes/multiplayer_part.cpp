/*
 * Builds what a scene needs for an online game, in two separate steps. MakeOnlineGame, handed over
 * by the constant at the end, adds the rules, the online character and a screen layer for the
 * names. BuildMultiplayerScene, the one function visible outside, hangs the streamers of
 * characters and vehicles and their helpers below one object. NameTag and SolidBody return
 * templates, which the screen and the character streamer keep. Components get their references
 * while they are being added, so whatever they refer to is built before them.
 */
#include "content/people/ready_made.h"
#include "content/scenes/online_robberies.h"
#include "content/scenes/screen.h"

#include "content/city/city.h"
#include "content/city/plan.h"
#include "content/scenes/admin_panel_part.h"
#include "content/vehicles/vehicle_tree.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "multiplayer/mp_actors_manager.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_objects.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multi_player_characters.h"
#include "multiplayer/multiplayer.h"
#include "ui/multiplayer_ui.h"

/// What an online game adds to the city: the other players, their vehicles and their names.
namespace content {

using namespace look;

namespace {

constexpr int TagsOrder = 8; // of the layer: below the controls

/// Name, health and armour over a head.
Template NameTag() {
    return Template("Name tag", [](SceneObject &root) {
        UiRect &rect = root.Add<UiRect>();
        rect.Place(Middle, {0, 0}, {150, 36}, Below); // from afar a head is small, and it would cover the face
        SceneObject &contents = ui::NewRect(root, "Contents", Above, {0, 0}, {150, 30}, Above).Object();
        // Friend and foe are told apart by more than colours: a white arrow points at a friend, and frames his bar
        SceneObject &mark = ui::NewRect(contents, "Friend", Middle, {0, 0}, {0, 0}).Object();
        // The return type is written out because the lambda would otherwise deduce a value and try
        // to copy the object instead of passing the reference on.
        const auto white = [&](Vec2 place, Vec2 size, float turn) -> SceneObject & {
            Image &image = ui::NewImage(mark, "White", Middle, place, size, colors::White);
            image.takesFingers = false;
            image.Object().SetLocalRotation(FromAngles(0, 0, turn));
            return image.Object();
        };
        // A square turned by 45 degrees makes the arrow: 10 by 10 measures about 14 from corner to
        // corner, so around -14 its tip reaches down to about -21, below both bars. The plate
        // after it is 52 by 9 around the health bar's ground of 48 by 6, which leaves a white rim
        // of 2 at the sides and 1.5 above and below.
        SceneObject &arrow = white({0, -14}, {10, 10}, 45);
        white({0, -4}, {52, 9}, 0);
        mark.SetActive(false);
        Label &name = Text(contents, "Name", Middle, {0, 9}, {150, 18}, "", 12);
        name.wraps = false;
        name.sprites = icons::For(icons::Label::Game);
        // The ground is 2 larger than the filling both ways, which shows as a rim of 1: health is
        // 46 by 4 on a ground of 48 by 6.
        const auto bar = [&](const char *called, float y, float high, Color color) -> Image & {
            Image &ground = ui::NewImage(contents, "Ground", Middle, {0, y}, {48, high + 2}, Ground);
            ground.corner = 2;
            ground.takesFingers = false;
            Image &image = ui::NewImage(contents, called, Middle, {0, y}, {46, high}, color);
            image.filling = Image::Filling::Horizontal;
            image.corner = 1.5f;
            image.takesFingers = false;
            return image;
        };
        Image &health = bar("Health", -4, 4, {171 / 255.0f, 0, 0}),
              &armour = bar("Armour", -10, 2.5f, {0.55f, 0.68f, 0.9f});
        root.Add<MPFloatingNickname>([&](MPFloatingNickname &tag) {
            tag.myRect = rect;
            tag.nicknameText = name;
            tag.health = health;
            tag.armour = armour;
            tag.contents = contents.Get<UiRect>();
            tag.friendMark = mark;
            tag.friendArrow = arrow;
        });
    });
}

/// Where cops are safe until it is raided.
BoxCollider &StationArea(SceneObject &parent, int business) {
    // The centre lies at FloorHeight + 7 - 1, so the box reaches from 1 below the floor to 13
    // above it.
    constexpr float High = 14;
    // `business` is an index into openBuildings and must lie within it.
    const city::Footprint &area = city::TheCity().openBuildings[static_cast<std::size_t>(business)].area;
    SceneObject &object = parent.AddChild("Police station");
    // The plan's y is the world's z. An area whose right side points along (1, 0) gets no turn,
    // one along (0, 1) gets -90 degrees, so the box's own x follows the building.
    object.SetPose({area.centre.x, city::FloorHeight + High / 2 - 1, area.centre.y},
        FromAngles(0, std::atan2(-area.right.y, area.right.x) * ToDegrees, 0));
    return object.Add<BoxCollider>([&](BoxCollider &box) {
        // A trigger notices who is inside but holds nobody up. The plan gives half sizes, hence
        // the doubling below.
        box.SetTrigger(true);
        box.SetSize({2 * area.half.x, High, 2 * area.half.y});
        box.SetEnabled(false);
    });
}

void MakeOnlineGame(GameScene &game) {
    constexpr int DeathWishA = 8, DeathWishB = 9;
    SceneObject &rules = SceneObject::New("Online game", nullptr, &game.scene);
    rules.Add<Multiplayer>([&](Multiplayer &made) {
        // The rules are left disabled here, and so are both station areas that they receive.
        made.SetEnabled(false);
        made.otherAreas = {StationArea(rules, DeathWishA), StationArea(rules, DeathWishB)};
    });
    SceneObject::New("Online character", nullptr, &game.scene).Add<MultiPlayerCharacters>();
    SceneObject &layer = NewLayer(game, "Online", TagsOrder);
    layer.Add<MultiplayerUI>([&](MultiplayerUI &screen) {
        screen.myCanvas = layer.Get<Canvas>();
        screen.myCanvasGroup = &layer.Add<UiGroup>();
        screen.nameTag = NameTag();
    });
}

// What other players are made of for the physics. It starts inactive, so whoever uses the template
// has to switch its object on.
Template SolidBody() {
    return Template("Solid body", [](SceneObject &root) {
        root.SetActive(false);
        root.SetLayer(layer::MpCharCollider);
        root.Add<Body>([](Body &body) {
            body.SetMass(70);
            // Locked about all three axes, so that a push can't tip the capsule over.
            body.FreezeRotation(true, true, true);
        });
        // The origin is at the feet: a height of 1.7 around a centre at 0.85 reaches from 0 to
        // 1.7. Change both together, or the body sinks or floats.
        root.Add<CapsuleCollider>([](CapsuleCollider &capsule) {
            capsule.SetRadius(0.25f);
            capsule.SetHeight(1.7f);
            capsule.SetCentre({0, 0.85f, 0});
        });
        root.Add<MPCharacterCollider>();
    });
}

}

void BuildMultiplayerScene(Scene &scene) {
    SceneObject &root = SceneObject::New("Online", nullptr, &scene);
    root.AddChild("Characters").Add<MPCharactersStreamer>([](MPCharactersStreamer &streamer) {
        streamer.colliderTemplate = SolidBody();
        streamer.defaultRobberCharacters = ReadyMadeLooks(Team::Robbers);
        streamer.defaultCopCharacters = ReadyMadeLooks(Team::Cops);
    });
    root.AddChild("Vehicles").Add<MPVehiclesStreamer>([](MPVehiclesStreamer &streamer) {
        // One template for each known model, stored with its number so that it can be found by
        // that.
        for (const VehicleModel &model : VehicleModels())
            streamer.vehicleTemplates.emplace_back(model.number, VehicleTemplate(model.number));
    });
    root.AddChild("People in businesses").Add<MPActorsManager>();
    root.AddChild("Positions").Add<MPClientPositionsUpdate>();
    // This one gets the scene itself and not `root`, unlike the robberies below.
    MakeAdminPanel(scene);
    root.AddChild("Property owners").Add<MPPropertyOwners>();
    root.AddChild("Shared objects").Add<MPObjects>();
    MakeOnlineRobberies(root);
}

static const ScenePart part{95, MakeOnlineGame};

}
