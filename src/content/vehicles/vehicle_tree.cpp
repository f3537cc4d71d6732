/*
 * Builds a vehicle's scene objects below a given root and records in a VehicleTree those that
 * other code needs to reach. GrowVehicle picks one of three growers by type; each adds body and
 * colliders, the drawn model in a near and a far form, then wheels or rotors, seats and lamps.
 * Meshes are made once and shared by all copies, while each copy gets its own paint. Parts of the
 * near form must hang below the model before AddDetailLevels collects them. VehicleTemplate wraps
 * the whole as a template, and MakeNextCar makes the car meshes ahead of use.
 */
#include "content/vehicles/vehicle_tree.h"

#include "content/vehicles/bike_body.h"
#include "content/vehicles/car_body.h"
#include "content/vehicles/handling.h"
#include "content/vehicles/helicopter_body.h"
#include "content/vehicles/night_lights.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"

namespace content {

namespace {

using MeshPtr = std::shared_ptr<Mesh>;
using MaterialPtr = std::shared_ptr<Material>;

// Up to 38 the near form is drawn, from there to 230 the far one.
constexpr float NearFormUpTo = 38, FarFormUpTo = 230; // metres from the camera
constexpr Color Red{1, 0.10f, 0.08f}, Green{0.1f, 1, 0.3f}, Blue{0.15f, 0.35f, 1};

// Shared by all vehicles, in the order of `VehiclePart`. Paint comes first and is each copy's own.
std::vector<MaterialPtr> Finish(Color paint) {
    // Made at the first call and shared from then on, so a change to one of these shows on every
    // vehicle.
    static const std::vector<MaterialPtr> common = [] {
        std::vector<MaterialPtr> made;
        // The first is Trim, the second Gloss. Glass and Writing follow, so together with the
        // paint the list matches the enum; meshes pick their material by that position.
        for (const float shine : {0.1f, 0.75f})
            made.push_back(std::make_shared<Material>()), made.back()->shine = shine;
        made.push_back(std::make_shared<Material>(Material::Kind::Transparent, Color{0.05f, 0.07f, 0.09f, 0.80f}));
        made.back()->shine = 0.95f;
        made.push_back(Signs::Paint());
        return made;
    }();
    // New at each call, so a copy can be repainted without recolouring the others.
    std::vector<MaterialPtr> all{std::make_shared<Material>(Material::Kind::Lit, paint)};
    all.front()->shine = 0.55f;
    all.insert(all.end(), common.begin(), common.end());
    return all;
}

// One unlit material for each colour, shared by all lamps that shine in it. The few colours in use
// make a plain search enough.
MaterialPtr Shining(Color color) {
    static std::vector<std::pair<Color, MaterialPtr>> made;
    for (const auto &[known, material] : made) {
        if (known == color) return material;
    }
    return made.emplace_back(color, std::make_shared<Material>(Material::Kind::Unlit, color)).second;
}

// The materials go by the mesh's part numbers. The renderer is returned so that callers can still
// set its shadow.
MeshRenderer &Show(SceneObject &object, const MeshPtr &mesh, const std::vector<MaterialPtr> &materials) {
    return object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = mesh;
        renderer.materials = materials;
    });
}

// The flare hangs below the lamp, so switching the lamp object switches both, and FlashSirens
// finds the flare from the lamp. The lamp is returned switched on; callers turn it off where it
// has to wait.
SceneObject &AddLamp(
    SceneObject &parent, std::string_view name, const MeshPtr &mesh, Vec3 flareAt, Color color, float flareSize) {
    SceneObject &lamp = parent.AddChild(name);
    Show(lamp, mesh, {Shining(color)}).castsShadow = false;
    lamp.AddChild("Flare", flareAt).Add<Flare>([&](Flare &flare) {
        flare.color = color;
        flare.size = flareSize;
        flare.fadeDistance = 120;
    });
    return lamp;
}

// The place given is that of the right lamp, and the left one mirrors it. No mesh is needed: the
// helicopter passes null and gets flares and light alone.
void AddBeams(VehicleTree &tree, Vec3 right, const MeshPtr &lamps) {
    SceneObject &beams = tree.root.AddChild("Beams");
    tree.beams = &beams;
    if (lamps) Show(beams, lamps, {Shining(colors::White)}).castsShadow = false;
    for (const float side : {-1.0f, 1.0f}) {
        // A lamp in the middle, as on a motorcycle, would mirror onto itself and shine twice.
        if (side < 0 && right.x == 0) continue;
        beams.AddChild("Flare", right * Vec3(side, 1, 1) + Vec3(0, 0, 0.05f)).Add<Flare>([](Flare &flare) {
            flare.color = WarmWhite, flare.size = 0.7f;
        });
    }
    // One spotlight in the middle serves both lamps, tilted by 9 degrees.
    beams.AddChild("Light", {0, right.y + 0.1f, right.z}, FromAngles(9, 0, 0)).Add<Light>([](Light &light) {
        light.kind = Light::Kind::Spot;
        light.color = WarmWhite;
        light.strength = 1.2f, light.range = 28, light.angle = 54;
    });
    // Off to begin with. Whatever is hung below the beams is switched with them, as the
    // helicopter's position lights are.
    beams.SetActive(false);
}

// Four lamps, the two left ones first: for a width of 0.70 they stand at -0.273, -0.119, 0.273 and
// 0.119. FlashSirens takes the first half of the list for the left, so this order must stay, and a
// vehicle needs this called once at most.
void AddSirenLights(VehicleTree &tree, Vec3 bar, float width, bool allBlue) {
    for (int i = 0; i < 4; ++i) {
        const bool left = i < 2;
        const Color color = left && !allBlue ? Red : Blue;
        const float x = (left ? -1 : 1) * width * (i % 2 ? 0.17f : 0.39f);
        auto mesh = std::make_shared<Mesh>();
        mesh->AddBox({x, bar.y + 0.012f, bar.z}, {width * 0.20f, 0.092f, 0.25f});
        SceneObject &light = AddLamp(tree.root, "Siren Light", mesh, {x, bar.y + 0.06f, bar.z}, color, 1.1f);
        light.SetActive(false);
        tree.sirenLights.push_back(&light);
    }
}

// Body, colliders and the volume in which one can get in
void AddSolids(VehicleTree &tree, const Box &bounds, float mass, Vec3 centreOfMass, float drag, float turnDrag,
    const MeshPtr &hull, const std::vector<Box> &simple) {
    // Tag, layer and body sit on the root, whereas the colliders for contact go to children
    // because they need layers of their own.
    SceneObject &root = tree.root;
    root.SetTag(tag::Car);
    root.SetLayer(layer::Vehicle);
    tree.body = &root.Add<Body>([&](Body &body) {
        body.SetMass(mass);
        body.SetCentreOfMass(centreOfMass);
        body.SetDrag(drag);
        body.SetAngularDrag(turnDrag);
        body.smooth = true;
    });
    // Added on both sides, hence doubled below: a vehicle 1.75 wide gets a trigger 5.35 wide.
    constexpr Vec3 Reach{1.8f, 0.6f, 1.2f}; // from two steps away
    tree.enterTrigger = &root.Add<BoxCollider>([&](BoxCollider &box) {
        box.SetTrigger(true);
        box.Set(bounds.Centre(), bounds.Size() + Reach * 2.0f);
    });
    // Wider and longer than the vehicle by 0.15 on each side, but no higher.
    tree.obstacle = &root.Add<NavObstacle>([&](NavObstacle &obstacle) {
        obstacle.centre = bounds.Centre();
        obstacle.size = bounds.Size() + Vec3(0.3f, 0, 0.3f);
        obstacle.cuts = false;
    });

    // Starts disabled, so a new vehicle rests on the simple boxes that follow.
    SceneObject &driving = root.AddChild("Driving Collider");
    driving.SetLayer(layer::VehicleCollider);
    tree.drivingCollider = &driving.Add<MeshCollider>([&](MeshCollider &collider) { collider.SetMesh(hull, true); });
    tree.drivingCollider->SetEnabled(false);

    SceneObject &resting = root.AddChild("Colliders");
    resting.SetLayer(layer::VehicleCollider);
    SceneObject &ragdolls = root.AddChild("Ragdoll Collider");
    ragdolls.SetLayer(layer::VehicleColliderFC);
    tree.ragdollCollider = &ragdolls;
    static const auto smooth = std::make_shared<Surface>(Surface{0, 0}); // or the fallen would stick to the bumper
    for (const Box &box : simple) {
        // Each box is made twice, once for the world and once on the ragdolls' layer with its own
        // surface. The list simpleColliders holds the first kind only, so the ragdolls' boxes are
        // reached through their object.
        const auto fill = [&](BoxCollider &collider) { collider.Set(box.Centre(), box.Size()); };
        tree.simpleColliders.push_back(&resting.Add<BoxCollider>(fill));
        ragdolls.Add<BoxCollider>(fill).SetSurface(smooth);
    }
}

// Seat numbers are positions in this list, so the order of the places counts.
void AddSeats(VehicleTree &tree, const std::vector<Vec3> &places) {
    for (const Vec3 &place : places)
        tree.seats.push_back(&tree.root.AddChild("Seat", place));
}

// Near and far form get the same materials, so a change of paint shows on both.
SceneObject &AddModel(
    VehicleTree &tree, const MeshPtr &near, const MeshPtr &far, const std::vector<MaterialPtr> &finish) {
    SceneObject &model = tree.root.AddChild("Model");
    tree.nearBody = &Show(model.AddChild("Body"), near, finish);
    tree.farBody = &Show(model.AddChild("Far Body"), far, finish);
    return model;
}

// Everything drawn below the model belongs to the near form, but for the far body
void AddDetailLevels(SceneObject &model, const VehicleTree &tree) {
    model.Add<DetailLevels>([&](DetailLevels &detail) {
        DetailLevels::Level near{NearFormUpTo, {}}, far{FarFormUpTo, {tree.farBody}};
        // Looks at what hangs below the model at this moment. A renderer added later would be in
        // neither level and would not be switched with them.
        for (MeshRenderer *renderer : model.AllBelow<MeshRenderer>()) {
            if (renderer != tree.farBody) near.renderers.push_back(renderer);
        }
        detail.levels = {near, far};
    });
}

Wheel &AddWheel(VehicleTree &tree, std::string_view name, Vec3 centre, float radius, const Handling &handling) {
    constexpr float rest = 0.33f; // of the travel is pressed in when it stands
    // Raised by the part of the travel that is still free when standing, so that the wheel then
    // comes to rest at the given centre. With a travel of 0.2 that is 0.134.
    SceneObject &object = tree.root.AddChild(name, centre + Vec3(0, handling.travel * (1 - rest), 0));
    object.SetLayer(layer::WheelCollider);
    Wheel &wheel = object.Add<Wheel>([&](Wheel &made) {
        made.radius = radius;
        // Grows with the square of the radius: 0.345 gives about 21.6, and 40 is reached near
        // 0.47.
        made.mass = 40 * radius * radius / 0.22f;
        made.suspensionDistance = handling.travel, made.targetPosition = rest;
        made.spring = handling.spring, made.damper = handling.damper;
        made.forwardFriction = handling.along, made.sidewaysFriction = handling.across;
        // Behind the middle the sideways grip is scaled by tailGrip. This has to follow the
        // assignment above, which would overwrite it.
        if (centre.z < 0) made.sidewaysFriction.stiffness *= handling.tailGrip;
    });
    tree.wheels.push_back(&wheel);
    return wheel;
}

// White for models that cannot be painted, since the paint material needs some colour.
Color FirstPaint(const VehicleModel &model) { return model.colors.empty() ? colors::White : model.colors.front(); }

// Cars

struct CarMeshes {
    // Members are set up in the order they are declared, so body must stay the first of them:
    // nearly all the others are made from it.
    explicit CarMeshes(const CarLook &look)
        : body(look), near(body.Near()), far(body.Far()), second(body.SecondPaint()), rightWheel(body.Wheel(true)),
          leftWheel(body.Wheel(false)), hull(body.Hull()), shadow(body.Shadow()), wheelShadow(std::make_shared<Mesh>()),
          runningLamps(body.RunningLamps()) {
        // Kept smaller than the wheel, with 80% of its width and 93% of its radius, so that the
        // shadow shape stays inside the tyre.
        const float half = look.wheelWidth * 0.4f, radius = look.wheelRadius * 0.93f;
        wheelShadow->AddCylinder({-half, 0, 0}, {half, 0, 0}, radius, radius, 9);
        // Lamps 0 and 1 become brake lights in GrowCar, 2 and 3 reverse lights.
        for (int i = 0; i < 4; ++i)
            rearLamps[i] = body.RearLamps(i > 1, i % 2 == 1);
        // The near form's length is used for all three meshes, so their night light runs over the
        // same stretch and matches when one form replaces the other.
        const Box whole = near->Bounds();
        MapNightLight(*near, {whole.low.z, whole.high.z}, Writing);
        for (const MeshPtr &form : {far, second})
            MapNightLight(*form, {whole.low.z, whole.high.z});
    }
    CarBody body;
    MeshPtr near, far, second, rightWheel, leftWheel, hull, shadow, wheelShadow, runningLamps;
    std::array<MeshPtr, 4> rearLamps;
};

// The meshes are built when a number is first met and found again afterwards. A map does not move
// its entries, so the returned reference stays good as more cars are added.
const CarMeshes &CarMeshesOf(const VehicleModel &model) {
    static std::map<int, CarMeshes> made;
    return made.try_emplace(model.number, model.look).first->second;
}

// Even seats are on the left, odd ones on the right, two to a row. With five seats, 0 and 1 take
// row 0, 2 and 3 row 1, and the last sits at the middle of the rear row. With six, 4 and 5 need a
// third row, and at throws if the look has none.
std::vector<Vec3> CarSeats(const VehicleModel &model) {
    const CarLook &look = model.look;
    constexpr float Hips = 0.12f; // above the cushion
    std::vector<Vec3> seats;
    for (int i = 0; i < model.seats; ++i) {
        const bool middle = i == 4 && model.seats == 5; // of the rear bench
        const std::size_t row = middle ? look.seatRows.size() - 1 : static_cast<std::size_t>(i / 2);
        seats.push_back(
            {middle ? 0 : look.seatSide * (i % 2 ? 1.0f : -1.0f), look.seatHeight + Hips, look.seatRows.at(row)});
    }
    return seats;
}

void AddTurret(VehicleTree &tree, const std::vector<MaterialPtr> &finish) {
    const CarLook &look = tree.model.look;
    const Color steel{0.62f, 0.64f, 0.66f}, red{0.72f, 0.05f, 0.04f};
    // The same two meshes serve every turret, so they are built at the first call and must not
    // depend on the look.
    static const auto [turretMesh, barrelMesh] = [&] {
        auto turret = std::make_shared<Mesh>(), barrel = std::make_shared<Mesh>();
        turret->AddCylinder({0, 0, 0}, {0, 0.10f, 0}, 0.30f, 0.28f, 12, steel, Trim);
        turret->AddCylinder({0, 0.10f, 0}, {0, 0.34f, 0}, 0.13f, 0.11f, 10, red, Gloss);
        for (const float side : {-1.0f, 1.0f})
            turret->AddBox({side * 0.13f, 0.42f, 0}, {0.04f, 0.24f, 0.16f}, steel, Gloss);
        barrel->AddCylinder({0, 0, -0.28f}, {0, 0, 0.75f}, 0.085f, 0.060f, 10, red, Gloss);
        barrel->AddCylinder({0, 0, 0.75f}, {0, 0, 1.05f}, 0.055f, 0.085f, 10, steel, Gloss);
        return std::pair(turret, barrel);
    }();
    // Barrel hangs on turret and nozzle on barrel, so turning the turret carries both along and
    // raising the barrel moves the nozzle. The nozzle is at 1.06, just beyond the muzzle at 1.05.
    tree.turret = &tree.root.AddChild("Turret", {0, look.roofHeight + 0.01f, 1.62f});
    Show(*tree.turret, turretMesh, finish);
    tree.barrel = &tree.turret->AddChild("Barrel", {0, 0.46f, 0});
    Show(*tree.barrel, barrelMesh, finish);
    tree.nozzle = &tree.barrel->AddChild("Nozzle", {0, 0, 1.06f});
}

/// Far away all cars throw the same shadow, which one call draws.
const MeshPtr &FarShadow() {
    // On the heap and never freed, so it outlasts anything that is destroyed when the program
    // ends.
    static const MeshPtr &mesh = *new auto([] {
        auto made = std::make_shared<Mesh>();
        made->AddBox({0, 0.5f, 0}, {1.75f, 0.8f, 4.3f});
        made->AddBox({0, 1.1f, -0.2f}, {1.4f, 0.5f, 2.2f});
        return made;
    }());
    return mesh;
}

// The growing of a car follows an order: solids, model, second paint and wheels, then the detail
// levels, which need all of these. Seats and lamps hang on the root and stay outside the levels.
void GrowCar(VehicleTree &tree) {
    const VehicleModel &model = tree.model;
    const CarLook &look = model.look;
    const CarMeshes &meshes = CarMeshesOf(model);
    const Handling &handling = HandlingOf(model.number);
    const std::vector<MaterialPtr> finish = Finish(FirstPaint(model));

    // The upper box is 0.12 narrower on each side than the lower one, as the cabin leans inwards.
    const float waist = meshes.body.WaistHeight(), half = look.width / 2 - 0.04f, roof = half - 0.12f;
    const bool box = look.back == CarLook::Back::Box;
    const Box lower{{-half, look.clearance + 0.10f, look.rear + 0.08f}, {half, waist, look.front - 0.12f}};
    // Windscreens slope, so the box starts halfway between foot and head and ends likewise at the
    // rear. The sports coupe's runs from 0.32 back to -1.11. A box body carries it on almost to
    // the rear end.
    const Box upper{{-roof, waist, box ? look.rear + 0.08f : (look.rearScreenFoot + look.roofEnd) / 2},
        {roof, look.roofHeight, (look.screenFoot + look.screenHead) / 2}};
    AddSolids(tree, {{-look.width / 2, 0, look.rear}, {look.width / 2, look.roofHeight, look.front}}, handling.mass,
        handling.centreOfMass, handling.drag, handling.turnDrag, meshes.hull, {lower, upper});

    SceneObject &shown = AddModel(tree, meshes.near, meshes.far, finish);
    for (MeshRenderer *body : {tree.nearBody, tree.farBody}) {
        body->shadowMesh = meshes.shadow;
        // The shared shadow is 4.3 long and 1.35 high, so it stands in for low and short cars
        // only. The hatchback, 1.50 high and 4.02 long, uses it; the van at 2.02 does not.
        if (look.roofHeight < 1.7f && look.front - look.rear < 5.2f) body->farShadow = FarShadow();
    }
    // Takes a paint material of its own, so it can differ from the body's. Cars that cannot be
    // painted, or whose mesh for it is empty, get none and leave secondPaint unset here.
    if (!model.colors.empty() && meshes.second->TriangleCount() > 0) {
        tree.secondPaint = &Show(shown.AddChild("Second Paint"), meshes.second, {Finish(FirstPaint(model)).front()});
        tree.secondPaint->castsShadow = false;
    }
    // Leaves the wheel's outer face 0.01 inside the car's side: for a width of 1.88 and wheels of
    // 0.27 the centre is at 0.795.
    const float track = look.width / 2 - look.wheelWidth / 2 - 0.01f;
    // Front left, front right, rear left, rear right. The physical wheel and the drawn one are
    // added in the same pass, so the same index in wheels and wheelMeshes means the same wheel.
    for (const float axle : {look.frontAxle, look.rearAxle}) {
        for (const bool right : {false, true}) {
            const std::string name =
                fmt::format("{} {} Wheel", axle == look.frontAxle ? "Front" : "Rear", right ? "Right" : "Left");
            const Vec3 centre{right ? track : -track, look.wheelRadius, axle};
            AddWheel(tree, name, centre, look.wheelRadius, handling);
            SceneObject &mesh = shown.AddChild(name, centre);
            Show(mesh, right ? meshes.rightWheel : meshes.leftWheel, finish).shadowMesh = meshes.wheelShadow;
            tree.wheelMeshes.push_back(&mesh);
        }
    }
    // Second paint and wheels must be in place by now to belong to the near form.
    AddDetailLevels(shown, tree);

    AddSeats(tree, CarSeats(model));
    // Above the roof: between a car and a wall the view would lie against the door
    tree.cameraFocus = &tree.root.AddChild("Camera Focus", {0, std::max(look.roofHeight, look.boxHeight) + 0.1f, 0});
    // The flare sits 0.06 behind the lamp's middle, clear of the body. All four start switched
    // off.
    for (int i = 0; i < 4; ++i) {
        const MeshPtr &lamp = meshes.rearLamps[i];
        SceneObject &light = AddLamp(tree.root, i < 2 ? "Brake Light" : "Reverse Light", lamp,
            lamp->Bounds().Centre() - Vec3(0, 0, 0.06f), i < 2 ? Red : WarmWhite, i < 2 ? 0.5f : 0.3f);
        light.SetActive(false);
        tree.lights.push_back(&light);
    }
    AddBeams(tree, meshes.body.HeadLamp(true), meshes.runningLamps);
    // Plain cars and taxis have no light bar, and the ambulance's is blue on both sides.
    if (look.livery != CarLook::Livery::Plain && look.livery != CarLook::Livery::Taxi)
        AddSirenLights(tree, meshes.body.LightBar(), CarBody::LightBarWidth, look.livery == CarLook::Livery::Ambulance);
    if (model.type == VehicleType::FBICar)
        AddSirenLights(
            tree, {0, look.roofHeight - 0.14f, look.screenHead + 0.02f}, 0.70f, false); // behind the windscreen
    if (model.type == VehicleType::Firetruck) AddTurret(tree, finish);
}

// Motorcycles

struct BikeMeshes {
    // The shadow is made from the far form, so far must stay declared before it.
    explicit BikeMeshes(const BikeBody &bike)
        : frame(bike.Frame()), far(bike.Far()), handlebar(bike.Handlebar()), fork(bike.Fork()), arm(bike.SwingArm()),
          frontWheel(bike.Wheel(true)), rearWheel(bike.Wheel(false)), stand(bike.Stand()),
          shadow(Mesh::Merge({{far.get(), Mat4(1)}})) {}
    MeshPtr frame, far, handlebar, fork, arm, frontWheel, rearWheel, stand, shadow;
};

void GrowMotorcycle(VehicleTree &tree) {
    using Bike = BikeBody;
    const bool police = tree.model.type == VehicleType::PoliceMoto;
    // Both sets are built when the first motorcycle of either kind is grown.
    static const BikeMeshes civilian{Bike(false)}, service{Bike(true)};
    const BikeMeshes &meshes = police ? service : civilian;
    const Handling &handling = HandlingOf(tree.model.number);
    const std::vector<MaterialPtr> finish = Finish(FirstPaint(tree.model));

    const Box bounds{{-0.38f, 0, -1.04f}, {0.38f, 1.15f, 1.04f}};
    const Box solid{{-0.17f, 0.30f, -0.92f}, {0.17f, 0.95f, 0.92f}},
        bars{{-0.36f, 0.95f, 0.20f}, {0.36f, 1.08f, 0.50f}};
    // One hull for both kinds, which holds as long as neither box depends on the model.
    static const MeshPtr hull = [&] {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddBox(solid.Centre(), solid.Size());
        mesh->AddBox(bars.Centre(), bars.Size());
        return mesh;
    }();
    AddSolids(
        tree, bounds, handling.mass, handling.centreOfMass, handling.drag, handling.turnDrag, hull, {solid, bars});
    // Locks the roll about the long axis, without which two wheels in line would let it fall over.
    tree.body->FreezeRotation(false, false, true); // it stands until it has crashed

    SceneObject &shown = AddModel(tree, meshes.frame, meshes.far, finish);
    tree.farBody->shadowMesh = meshes.shadow;
    const auto add = [&](SceneObject &parent, const char *name, const MeshPtr &mesh, Vec3 place,
                         Quat turn = NoRotation) -> SceneObject & {
        SceneObject &part = parent.AddChild(name, place, turn);
        Show(part, mesh, finish);
        return part;
    };
    // The fork slides along the handlebar's axis and carries the wheel; the swing arm looks at the rear one
    tree.handlebar = &add(shown, "Handlebar", meshes.handlebar, Bike::Steering, Bike::SteeringAxis());
    // A child of the handlebar, so steering turns the fork and the wheel on it too.
    tree.fork = &add(*tree.handlebar, "Fork", meshes.fork, Zero);
    tree.swingArm = &add(shown, "Swing Arm", meshes.arm, Bike::ArmJoint, Bike::ArmAxis());
    const Vec3 rearAxle{0, Bike::WheelRadius, Bike::RearAxle};
    // Front before rear, as the physical wheels are added below. The rear wheel lies along the arm
    // at the distance from joint to axle. The arm points backwards, so half a turn faces the wheel
    // forwards again.
    tree.wheelMeshes = {&add(*tree.fork, "Front Wheel", meshes.frontWheel, {0, 0, Bike::ForkLength}),
        &add(*tree.swingArm, "Rear Wheel", meshes.rearWheel, {0, 0, Distance(Bike::ArmJoint, rearAxle)},
            AngleAxis(180, Up))};
    tree.stand = &add(shown, "Stand", meshes.stand, Bike::StandJoint);
    // The physical wheels come after this and draw nothing, so the levels do not miss them.
    AddDetailLevels(shown, tree);
    AddWheel(tree, "Front Wheel", {0, Bike::WheelRadius, Bike::FrontAxle}, Bike::WheelRadius, handling);
    AddWheel(tree, "Rear Wheel", rearAxle, Bike::WheelRadius, handling);

    constexpr float Hips = 0.10f;
    std::vector<Vec3> seats{{0, Bike::SeatHeight + Hips, Bike::RiderSeat}};
    // The second seat is 0.10 higher than the rider's; the police motorcycle has only one.
    if (tree.model.seats > 1) seats.push_back({0, Bike::SeatHeight + Hips + 0.10f, Bike::PillionSeat});
    AddSeats(tree, seats);
    tree.cameraFocus = &tree.root.AddChild("Camera Focus", {0, 1.1f, 0});

    const Vec3 mirror{-1, 1, 1}, knee{0.26f, 0.78f, 0.14f};
    // Hands hang on the handlebar and follow the steering, while feet and knees are fixed to the
    // root. The left ones are the right ones with x negated.
    tree.rightHand = &tree.handlebar->AddChild("Right Hand"), tree.leftHand = &tree.handlebar->AddChild("Left Hand");
    tree.rightFoot = &tree.root.AddChild("Right Foot", Bike::Peg),
    tree.leftFoot = &tree.root.AddChild("Left Foot", Bike::Peg * mirror);
    tree.rightKnee = &tree.root.AddChild("Right Knee", knee),
    tree.leftKnee = &tree.root.AddChild("Left Knee", knee * mirror);

    const auto tailLamp = [](float proud, Color color) {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddBox({0, 0.885f, -0.950f - proud}, {0.11f, 0.055f, 0.03f}, color);
        return mesh;
    };
    // The braking lamp stands 0.004 further out than the running one in the same place, so it
    // covers that one when lit instead of flickering against it.
    static const MeshPtr running = tailLamp(0, TailRed), braking = tailLamp(0.004f, {});
    SceneObject &brake = AddLamp(tree.root, "Brake Light", braking, {0, 0.885f, -1.0f}, Red, 0.45f);
    brake.SetActive(false);
    tree.lights = {&brake};
    AddBeams(tree, police ? Vec3(0, 0.95f, 0.80f) : Vec3(0, 0.92f, 0.71f), running);
    if (police) AddSirenLights(tree, {0, 0.93f, 0.66f}, 0.52f, false);
}

// The helicopter

void GrowHelicopter(VehicleTree &tree) {
    using Machine = HelicopterBody;
    // Changes the mesh it is given and hands the same one back, so it runs once for each form,
    // inside the statics.
    const auto lit = [](MeshPtr form) {
        const Box whole = form->Bounds();
        MapNightLight(*form, {whole.low.z, whole.high.z});
        return form;
    };
    static const MeshPtr near = lit(Machine::Near()), far = lit(Machine::Far()), mainRotor = Machine::MainRotor(),
                         tailRotor = Machine::TailRotor();
    const std::vector<MaterialPtr> finish = Finish(colors::White);
    // The boom is among the simple boxes but left out of the hull, which takes cabin and skids
    // only.
    const Box cabin{{-0.90f, 0.55f, -1.4f}, {0.90f, 2.70f, 2.60f}}, boom{{-0.20f, 1.75f, -6.2f}, {0.20f, 2.40f, -1.4f}},
        skids{{-1.08f, 0, -1.2f}, {1.08f, 0.55f, 1.7f}};
    static const MeshPtr hull = [&] {
        auto mesh = std::make_shared<Mesh>();
        for (const Box &box : {cabin, skids})
            mesh->AddBox(box.Centre(), box.Size());
        return mesh;
    }();
    // The bounds end at -1.6 although the tail reaches -6.2, so one gets in near the cabin: the
    // trigger runs from -2.8 to 3.9. Mass and drag are given here and not looked up in HandlingOf.
    AddSolids(tree, {{-1.1f, 0, -1.6f}, {1.1f, 2.7f, 2.7f}}, 2100, {0, 1.1f, 0}, 0.25f, 1, hull, {cabin, boom, skids});

    SceneObject &shown = AddModel(tree, near, far, finish);
    AddDetailLevels(shown, tree); // the rotors show at any distance
    tree.mainRotor = &tree.root.AddChild("Main Rotor", Machine::Mast);
    tree.tailRotor = &tree.root.AddChild("Tail Rotor", Machine::TailHub);
    Show(*tree.mainRotor, mainRotor, finish);
    Show(*tree.tailRotor, tailRotor, finish);

    AddSeats(tree, {Machine::Seats.begin(), Machine::Seats.end()});
    tree.cameraFocus = &tree.root.AddChild("Camera Focus", {0, 1.9f, 0});
    tree.blinker = &tree.root.AddChild("Blinker", Machine::BellyLight);
    tree.blinker->Add<Flare>([](Flare &flare) { flare.color = Red, flare.size = 1.2f; });
    // Has to come before the position lights, which hang on the beams it creates. With x at 0
    // there is a single flare.
    AddBeams(tree, {0, 0.60f, 2.15f}, nullptr);
    for (const auto &[place, color] : {std::pair{Vec3(-1.08f, 2.18f, -5.05f), Red}, {Vec3(1.08f, 2.18f, -5.05f), Green},
             {Vec3(0, 3.4f, -6.3f), WarmWhite}}) {
        tree.beams->AddChild("Position light", place).Add<Flare>([&](Flare &flare) {
            flare.color = color, flare.size = 0.35f;
        });
    }
    tree.beams->AddChild("Hull light", {0, 4.4f, -3.4f}).Add<Light>([](Light &light) { // parts it from the dark city
        light.color = WarmWhite;
        light.strength = 0.6f, light.range = 8;
    });
}

}

// Makes the meshes of one car at each call, so a caller can spread the work, and returns false
// when none is left. The position is kept between calls and does not go back. Cars whose meshes
// exist already cost next to nothing but still count as a call.
bool MakeNextCar() {
    static std::size_t next = 0;
    const std::vector<VehicleModel> &models = VehicleModels();
    while (next < models.size() && !models[next].IsCar())
        ++next;
    if (next == models.size()) return false;
    CarMeshesOf(models[next++]);
    return true;
}

// The tree only points to objects below the root, so it is of use no longer than they live. Any
// type without a case of its own is grown as a car.
VehicleTree GrowVehicle(const VehicleModel &model, SceneObject &root) {
    VehicleTree tree(model, root);
    switch (model.type) {
    case VehicleType::PoliceHelicopter:
        GrowHelicopter(tree);
        break;
    case VehicleType::PoliceMoto:
    case VehicleType::CivMoto:
        GrowMotorcycle(tree);
        break;
    default:
        GrowCar(tree);
    }
    return tree;
}

// One template for each number, made when first asked for. The builder captures the number and
// looks the model up itself, so an unknown number throws there. AddComponents comes last because
// it takes the finished tree.
Template VehicleTemplate(int model) {
    static std::map<int, Template> made;
    Template &found = made[model];
    if (!found)
        found = Template(fmt::format("Vehicle{}", model), [model](SceneObject &root) {
            VehicleTree tree = GrowVehicle(VehicleModelOf(model), root);
            AddComponents(tree);
        });
    return found;
}

}
