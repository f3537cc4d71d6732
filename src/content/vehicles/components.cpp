/*
 * Turns a built tree of vehicle parts into something that can be driven, heard and ridden, by
 * hanging components on its objects and wiring them together. AddComponents is the way in: it
 * fills a VehicleInfo from the model and the tree, then hands both to the helpers. What a helper
 * makes, such as a controller, a siren or the water cannon, it stores back in that VehicleInfo.
 * The controllers therefore have to come before sound and riders, which copy their references from
 * there. RollingTyres and EngineClatter then run by themselves, each steering one sound source
 * that starts switched off.
 */
#include "content/vehicles/vehicle_tree.h"

#include "content/effects/effects.h"
#include "content/icons/icons.h"
#include "content/people/skeleton.h"
#include "content/sounds/street_sounds.h"
#include "content/vehicles/bike_body.h"
#include "content/vehicles/drivers.h"
#include "content/vehicles/handling.h"
#include "content/vehicles/vehicle_sounds.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/navigation.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/the_player.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_drive_to_checkpoint.h"
#include "traffic/car_ai_obstacles.h"
#include "traffic/car_ai_path_find.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/car_ai_traffic_driving.h"
#include "vehicles/biker_animations.h"
#include "vehicles/car_audio.h"
#include "vehicles/firetruck_cannon.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_details.h"
#include "vehicles/vehicle_siren.h"
#include "vehicles/wheel_effects.h"
#include "world/lightmaps.h"

namespace content {

namespace {

template <class To, class From> std::vector<Ref<To>> Refs(const std::vector<From *> &from) {
    return {from.begin(), from.end()};
}

SoundSource &AddSource(SceneObject &parent, const char *name, float nearest, float farthest, bool loop) {
    return parent.AddChild(name).Add<SoundSource>([&](SoundSource &source) {
        source.loop = loop;
        source.nearest = nearest;
        source.farthest = farthest;
    });
}

constexpr float SirenCarries = 20, HornCarries = 8; // metres at full volume

/// Rubber on the road: what one hears of a car that passes.
class RollingTyres : public Component {
public:
    Ref<VehicleInfo> vehicle;
    Ref<SoundSource> source;

private:
    void OnFrame() override {
        constexpr float Within = 0.3f;              // how much of it one hears in the car itself
        constexpr float Loudest = 24, Fastest = 60; // metres a second; what is faster was put elsewhere
        constexpr float Audible = 60;               // metres
        const Vec3 place = Position();
        // Speed comes from the change of place, so it needs no body or controller. The exchange
        // hands out the old place while storing the new; with no time passed it is skipped, which
        // also avoids a division by zero. In the first frame last is still Zero, so a car far from
        // the origin seems to have leapt there and the Fastest limit keeps it silent.
        const float speed = Time::Delta() > 0 ? Distance(place, std::exchange(last, place)) / Time::Delta() : 0;
        const bool heard = speed > 1 && speed < Fastest && Setting(BoolSetting::Sound) &&
                           SquaredDistance(place, player::Place()) < Audible * Audible;
        // The volume changes by at most 2 a second, so a full fade takes half a second and nothing
        // clicks. At 12 m/s the goal is 12 / 24 = 0.5 on the street, but 0.5 * 0.3 = 0.15 in the
        // player's own car.
        source->volume = MoveTowards(source->volume,
            heard ? std::min(speed / Loudest, 1.0f) * (player::Car() == vehicle ? Within : 1) : 0, Time::Delta() * 2);
        source->pitch = 0.8f + 0.4f * std::min(speed / Loudest, 1.0f);
        // Judged by the faded volume and not by heard, so that the source stays on until the fade
        // has reached 0.
        if (const bool on = source->volume > 0; on != source->IsEnabled()) source->SetEnabled(on);
    }
    Vec3 last = Zero;
};

void AddTyreNoise(VehicleTree &tree, VehicleInfo &info) {
    tree.root.Add<RollingTyres>([&](RollingTyres &tyres) {
        tyres.vehicle = info;
        tyres.source = AddSource(tree.root, "Tyres", 5, 60, true);
        tyres.source->clip = VehicleSounds::Tyres();
        tyres.source->volume = 0;
        tyres.source->playOnStart = true;
        tyres.source->SetEnabled(false);
    });
}

/// Valves, chain and drawn air: all that a phone's loudspeaker leaves of an engine, which itself sounds far deeper.
class EngineClatter : public Component {
public:
    Ref<CarAudio> engine;
    Ref<SoundSource> source;

private:
    void OnFrame() override {
        constexpr float Idling = 0.25f; // the engine's pitch then
        const SoundSource *deep = engine->m_SoundStarted ? engine->engineSource.Get() : nullptr;
        // Stands before the return below, so that the clatter also goes off when there is no
        // engine source to follow.
        if (const bool on = deep && deep->IsEnabled(); on != source->IsEnabled()) source->SetEnabled(on);
        if (!deep) return;
        // At idle 0.25 / 0.25 gives 1. An engine pitch of 1 gives 4 to the power of 0.75, about
        // 2.83: the exponent below 1 lets the clatter rise less steeply than the engine. The
        // volume is divided by the same figure, here to about 0.35 of the engine's.
        source->pitch = std::pow(deep->pitch / Idling, 0.75f);
        source->volume = deep->volume / source->pitch; // at high revs the engine itself is shrill enough
        source->bright = deep->bright;
        source->placed = deep->placed;
        source->farthest = deep->farthest;
    }
};

// The type is asked before the electric flag, so an electric motorcycle still gets the Motorcycle
// sound. Only types that fall through the switch are told apart by drive and torque.
EngineSound EngineOf(const VehicleModel &model) {
    switch (model.type) {
    case VehicleType::PoliceHelicopter:
        return EngineSound::Helicopter;
    case VehicleType::PoliceMoto:
    case VehicleType::CivMoto:
        return EngineSound::Motorcycle;
    case VehicleType::SwatCar:
    case VehicleType::Ambulance:
    case VehicleType::Firetruck:
        return EngineSound::Diesel;
    default:
        break;
    }
    if (model.electric) return EngineSound::Electric;
    const Handling &handling = HandlingOf(model.number);
    // Torque counts double with all wheels driven: 500 becomes 1000 and is Strong, while the same
    // 500 in another layout stays Small. Exactly 900 is still Small.
    const float force = handling.torque * (handling.layout == DriveLayout::AllWheelDrive ? 2.0f : 1.0f);
    return force > 900 ? EngineSound::Strong : EngineSound::Small;
}

// Needs the controller to be in info already, as both references are copied here. AddComponents
// makes one of the two, a helicopter's or a car's.
void AddAudio(VehicleTree &tree, VehicleInfo &info) {
    info.carAudio = &tree.root.Add<CarAudio>([&](CarAudio &audio) {
        audio.highAccelClip = VehicleSounds::Engine(EngineOf(tree.model));
        audio.m_CarController = info.carController;
        audio.m_HeliController = info.heliController;
        if (info.helicopter()) audio.maxRolloffDistance = 150;
    });
    const ClipPtr clatter = VehicleSounds::Clatter(EngineOf(tree.model));
    if (!clatter) return;
    tree.root.Add<EngineClatter>([&](EngineClatter &one) {
        one.engine = info.carAudio;
        one.source = AddSource(tree.root, "Clatter", 1, 60, true);
        one.source->clip = clatter;
        one.source->playOnStart = true;
        one.source->SetEnabled(false);
    });
}

// Wheels

WheelEffects &AddWheelEffects(Wheel &wheel, std::size_t number) {
    // Static, so it is built when the first wheel asks for it and then shared by the wheels of all
    // vehicles.
    static const Template skidMark("SkidMark", [](SceneObject &root) {
        root.Add<Trail>([](Trail &trail) {
            trail.flat = true;
            trail.width = 0.22f;
            trail.seconds = 10;
            trail.color = {0.04f, 0.04f, 0.045f, 0.62f};
            trail.material = effects::SkidMarks();
            trail.endColor = {1, 1, 1, 0};
        });
    });
    SceneObject &object = wheel.Object();
    Particles &smoke = effects::AddRising(object, effects::Puff::TyreSmoke, 1, {0, -wheel.radius, 0});
    SoundSource &skid = object.Add<SoundSource>([number](SoundSource &source) {
        source.clip = VehicleSounds::Skid();
        source.loop = true;
        source.volume = 0;
        source.pitch = 0.92f + 0.06f * static_cast<float>(number); // four alike would sound as one
        source.nearest = 4, source.farthest = 60;
    });
    return object.Add<WheelEffects>([&](WheelEffects &effects) {
        effects.SkidTrailTemplate = skidMark;
        effects.skidParticles = &smoke;
        effects.skidAudio = &skid;
        effects.m_WheelCollider = &wheel;
    });
}

void AddCarController(VehicleTree &tree, VehicleInfo &info) {
    const Handling &handling = HandlingOf(tree.model.number);
    info.carController = &tree.root.Add<CarController>([&](CarController &car) {
        car.vehicleInfo = &info;
        car.m_Rigidbody = tree.body;
        car.m_CarControllerType = tree.handlebar ? ControllerKind::Motorcycle : ControllerKind::Car;
        car.m_CarDriveType = handling.layout;
        car.m_SpeedType = SpeedUnit::KPH;
        // Collider, mesh and effects of a wheel share one index, so tree.wheels and
        // tree.wheelMeshes must be in the same order.
        for (std::size_t i = 0; i < tree.wheels.size(); ++i) {
            car.m_WheelColliders[i] = tree.wheels[i];
            car.m_WheelMeshes[i] = tree.wheelMeshes[i];
            car.m_WheelEffects[i] = &AddWheelEffects(*tree.wheels[i], i);
        }
        car.m_CentreOfMassOffset = handling.centreOfMass;
        car.m_FullTorqueOverAllWheels = handling.torque, car.m_Acceleration = handling.pull,
        car.m_ReverseTorque = handling.reverseTorque;
        car.m_Topspeed = handling.topSpeed, car.NoOfGears = handling.gears, car.m_Downforce = handling.downforce;
        car.m_BrakeTorque = handling.brakeTorque, car.m_MaximumSteerAngle = handling.steerAngle,
        car.m_SteerHelper = handling.steerHelp;
        car.m_TractionControl = handling.tractionControl, car.m_SlipLimit = handling.slipLimit;
        car.canBurnout = handling.burnout, car.boostDriftSpeed = handling.driftBoost;
        // Leaves only this lambda: the far body below gets its CarLodInfo for cars and motorcycles
        // alike. A vehicle with a handlebar must also have a swing arm and, at index 1, its rear
        // wheel.
        if (!tree.handlebar) return;
        car.m_MotoParts = {tree.handlebar, tree.fork, nullptr, tree.stand};
        car.m_MotoRearSusp = &tree.swingArm->Add<MotoRearSuspension>(
            [&](MotoRearSuspension &arm) { arm.rearWheelCollider = &tree.wheels[1]->Object(); });
        car.m_MotoWheelieTorque = handling.wheelieTorque, car.m_MotoWheelieForce = handling.wheelieLift,
        car.m_MotoStoopieForce = handling.stoppieLift;
        car.motoCrashData.crashLeanAngle = handling.leanCrash;
    });
    CarController *car = info.carController.Get();
    tree.farBody->Object().Add<CarLodInfo>([&](CarLodInfo &lod) { lod.carController = car; });
}

// Riders. Places are the bike's own; a character's is that of the ground under him if he stood.

/// A hand's place, as the handlebar has it that turns it.
PosRotKey OnHandlebar(Vec3 place, Vec3 angles) {
    // Taking off the pivot and undoing the tilt of the steering axis gives the place in the bar's
    // own space. A hand set there goes round with the bar when it turns; the angles are carried
    // over in the same way.
    const Quat toBar = Inverse(BikeBody::SteeringAxis());
    return {toBar * (place - BikeBody::Steering), ToAngles(toBar * FromAngles(angles))};
}

BikerCharacterType RiderPoses(const char *name, Vec3 hips, Build build) {
    const Skeleton &skeleton = Skeleton::Of(build);
    const float size = skeleton.height / Skeleton::Of(Build::Male).height,
                toHips = skeleton.standing[bone::Hips].position.y;
    // The hips are the fixed point: the standing hip height is taken off to get from the seat to
    // the ground under him. With a size of 0.95 the last term is -0.03, and subtracting it moves
    // him 3 cm forward. For the male build size is 1 and the term is 0.
    const Vec3 root = hips - Vec3(0, toHips, (size - 1) * 0.6f); // shorter arms sit nearer to the bar
    constexpr Vec3 Mirror{-1, 1, 1};
    const Vec3 peg = BikeBody::Peg + Vec3(0, 0.09f, 0), ground{0.34f, 0.09f, hips.z + 0.20f},
               knee{0.30f, 0.80f, hips.z + 0.55f};
    BikerCharacterType type;
    type.name = name;
    type.rightHandPos = OnHandlebar(BikeBody::Grip, {18, 0, 90}),
    type.leftHandPos = OnHandlebar(BikeBody::Grip * Mirror, {18, 0, -90});

    // Filled by position: character, right foot, right knee, left foot, left knee, then the turns
    // of hips and head. The head turns against the hips, so that he looks ahead and not down.
    type.drivingPose = {
        {root, Zero}, {peg, Zero}, {knee, Zero}, {peg * Mirror, Zero}, {knee * Mirror, Zero}, {27, 0, 0}, {-19, 0, 0}};
    // Starts as a full copy, so only the left foot and knee differ and the right foot stays on its
    // peg. The reversing steps below copy this pose in turn and must come after it.
    type.idleStandingPose = type.drivingPose; // the bike leans on the left foot
    type.idleStandingPose.leftFootPos = {ground * Mirror, {0, -8, 0}};
    type.idleStandingPose.leftKneePos.pos.z -= 0.10f;
    type.wheeliePose = type.drivingPose;
    type.wheeliePose.characterPos.pos += Vec3(0, 0.02f, -0.10f);
    type.wheeliePose.hipsRot = {36, 0, 0}, type.wheeliePose.headRot = {-30, 0, 0};

    const float step = 0.16f * size; // backwards, foot by foot
    // Keys at 0, 0.45 and 0.9. The first and the last hold the same pose, so the cycle closes
    // without a jump when it is repeated.
    for (int i = 0; i < 3; ++i) {
        BikerPoseData pose = type.idleStandingPose;
        // The feet are in opposite positions: with size 1 the right one is 0.16 behind its middle
        // while the left is 0.16 before it and lifted by 0.05. In the middle key they swap.
        const float swing = i == 1 ? step : -step;
        pose.rightFootPos = {ground + Vec3(0, i == 1 ? 0.05f : 0, swing), Zero};
        pose.leftFootPos = {ground * Mirror + Vec3(0, i == 1 ? 0 : 0.05f, -swing), Zero};
        pose.headRot = {-15, 28, 0}; // looks over the shoulder
        type.reversingAnimation.push_back({0.45f * static_cast<float>(i), pose});
    }

    // He leans over the bar, or the outer hand would not reach its grip
    type.lowSpeedSteeringRight = {{41, 18, 0}, {-33, 8, 0}}, type.lowSpeedSteeringLeft = {{41, -18, 0}, {-33, -8, 0}};
    type.highSpeedSteeringRight = {
        {root + Vec3(0.01f, -0.02f, 0), {0, 0, -3}}, knee + Vec3(0.22f, -0.10f, -0.06f), {42, 18, -6}, {-32, -2, 7}};
    // The mirror image of the right-hand bend: x of places changes sign, and so do the y and z
    // angles, while the x angles stay. A change to one side has to be made on the other as well.
    type.highSpeedSteeringLeft = {{root + Vec3(-0.01f, -0.02f, 0), {0, 0, 3}},
        (knee + Vec3(0.22f, -0.10f, -0.06f)) * Mirror, {42, -18, 6}, {-32, 2, -7}};
    type.colliderInfo = {{0, toHips + 0.30f, 0.08f}, 1.05f * size};
    return type;
}

// The first seat is the driver's, the others are for pillions. Riders join vehicleCharacters in
// the order of the seats, so an index means the same in both.
void AddRiders(VehicleTree &tree, VehicleInfo &info) {
    for (std::size_t i = 0; i < tree.seats.size(); ++i) {
        SceneObject &seat = tree.root.AddChild("Rider");
        BikerAnimations &rider = seat.Add<BikerAnimations>([&](BikerAnimations &biker) {
            const Vec3 hips = tree.seats[i]->LocalPosition();
            biker.carController = info.carController;
            biker.bikerCharacterTypes = {
                RiderPoses("Male", hips, Build::Male), RiderPoses("Female", hips, Build::Female)};
            biker.ikHandles = {
                tree.rightHand, tree.leftHand, tree.rightFoot, tree.leftFoot, tree.rightKnee, tree.leftKnee};
            // Leaves only the lambda: the driver keeps the tree's handles, and he is still
            // switched off and listed below.
            if (i == 0) return;
            // The pillion has handles of his own: he holds on beside the driver's hips and never puts a foot down
            const auto handle = [&](const char *name) { return Ref<SceneObject>(&tree.root.AddChild(name)); };
            biker.ikHandles = {handle("Pillion Right Hand"), handle("Pillion Left Hand"), handle("Pillion Right Foot"),
                handle("Pillion Left Foot"), handle("Pillion Right Knee"), handle("Pillion Left Knee")};
            for (BikerCharacterType &type : biker.bikerCharacterTypes) {
                // These handles hang on the root and not on the handlebar, so the places are plain
                // ones of the bike and need no OnHandlebar. The hands stay at the driver's waist
                // when the bar turns.
                const Vec3 waist{0.17f, hips.y + 0.12f, hips.z + 0.30f}, foot{0.22f, 0.55f, -0.48f};
                type.rightHandPos = {waist, {0, -25, 20}}, type.leftHandPos = {waist * Vec3(-1, 1, 1), {0, 25, -20}};
                // Only feet, hips and head are replaced. The root and the knees stay as RiderPoses
                // derived them from this seat's hips.
                for (BikerPoseData *pose : {&type.drivingPose, &type.idleStandingPose, &type.wheeliePose}) {
                    pose->rightFootPos = {foot, Zero}, pose->leftFootPos = {foot * Vec3(-1, 1, 1), Zero};
                    pose->hipsRot = {10, 0, 0}, pose->headRot = {-6, 0, 0};
                }
                // Comes after the loop above, since it copies the finished standing pose. The
                // times remain, but with the same pose at each key he sits still while the driver
                // paddles.
                for (ReversingStep &step : type.reversingAnimation)
                    step.pose = type.idleStandingPose;
                // Upright in bends, too, or he would lie in the driver's back
                type.lowSpeedSteeringRight = {{10, 5, 0}, {-6, 12, 0}};
                type.lowSpeedSteeringLeft = {{10, -5, 0}, {-6, -12, 0}};
                type.highSpeedSteeringRight.hipsRot = {14, 5, -8}, type.highSpeedSteeringRight.headRot = {-8, 10, 9};
                type.highSpeedSteeringLeft.hipsRot = {14, -5, 8}, type.highSpeedSteeringLeft.headRot = {-8, -10, -9};
            }
        });
        seat.SetActive(false);
        info.vehicleCharacters.push_back(&rider);
    }
}

// Services

void AddPoliceSiren(VehicleTree &tree, VehicleInfo &info) {
    std::vector<Ref<FlickeringLight>> lights;
    for (SceneObject *object : tree.sirenLights) {
        lights.push_back(&object->Add<FlickeringLight>([&](FlickeringLight &light) {
            // Each siren light needs a Flare that GetBelow can find, for its colour is read in the
            // next line.
            light.flare = object->GetBelow<Flare>();
            light.baseColor = light.flare->color;
            light.waveform = Waveform::sqr;
        }));
    }
    SoundSource &tone = AddSource(tree.root, "Siren", SirenCarries, 220, true);
    SoundSource &horn = AddSource(tree.root, "Horn", HornCarries, 120, false);
    info.vehicleSiren = &tree.root.Add<PoliceSiren>([&](PoliceSiren &siren) {
        siren.sirenType = 1;
        siren.sirenAudioSource = &tone, siren.hornAudioSource = &horn;
        siren.wailSirenClip = VehicleSounds::Wail(), siren.yelpSirenClip = VehicleSounds::Yelp(),
        siren.prioritySirenClip = VehicleSounds::Priority();
        siren.hornClip = StreetSounds::Horn(tree.model.type == VehicleType::SwatCar ? CarHorn::Truck : CarHorn::Saloon);
        siren.lights = lights;
    });
}

void AddAmbulanceSiren(VehicleTree &tree, VehicleInfo &info) {
    std::vector<Ref<AmbulanceSirenLights>> lights;
    for (std::size_t i = 0; i < tree.sirenLights.size(); ++i) {
        lights.push_back(&tree.sirenLights[i]->Add<AmbulanceSirenLights>([&](AmbulanceSirenLights &light) {
            light.waveform = Waveform::sin;
            light.baseStart = 0.5f, light.amplitude = 0.5f;
            // The first two lights in tree.sirenLights form one side and the rest the other, so
            // their order counts. At 1.8 swings a second, half a swing takes 1 / 1.8 / 2, about
            // 0.28 s.
            light.frequency = 1.8f, light.phase = i < 2 ? 0.0f : 0.28f; // the sides take turns
        }));
    }
    SoundSource &tone = AddSource(tree.root, "Siren", SirenCarries, 220, true);
    SoundSource &horn = AddSource(tree.root, "Horn", HornCarries, 140, false);
    info.vehicleSiren = &tree.root.Add<AmbulanceSiren>([&](AmbulanceSiren &siren) {
        siren.sirenType = 2;
        siren.sirenAudioSource = &tone, siren.hornAudioSource = &horn;
        siren.sirenClip = VehicleSounds::TwoTone(), siren.hornClip = StreetSounds::Horn(CarHorn::Truck);
        siren.lights = lights;
    });
}

void AddWaterCannon(VehicleTree &tree, VehicleInfo &info) {
    // The jet hangs on the nozzle and so follows turret and barrel, whereas the splash has an
    // object of its own on the root, as it belongs where the water lands.
    Particles &splash = effects::Add(tree.root.AddChild("Splash"), effects::Puff::WaterSpray);
    Particles &jet = effects::Add(*tree.nozzle, effects::Puff::WaterJet);
    tree.nozzle->Add<WaterHoseCollision>(
        [&](WaterHoseCollision &hose) { hose.waterHose = &jet, hose.waterSplash = &splash; });
    info.firetruckCannon = &tree.root.Add<FiretruckCannon>([&](FiretruckCannon &cannon) {
        cannon.vehicleInfo = &info;
        cannon.horizontalTransform = tree.turret, cannon.verticalTransform = tree.barrel;
        cannon.fireParticles = {&jet};
        cannon.fireInputSprite = icons::Get(icons::Icon::Water);
    });
}

void AddHeliController(VehicleTree &tree, VehicleInfo &info) {
    SoundSource &cabin = AddSource(tree.root, "Cabin", 3, 12, false);
    cabin.placed = 0;
    info.interiorAudio = &cabin;
    info.heliController = &tree.root.Add<HeliController>([&](HeliController &heli) {
        heli.vehicleInfo = &info;
        heli.m_Rigidbody = tree.body;
        heli.mainRotor = tree.mainRotor, heli.tailRotor = tree.tailRotor;
        heli.warningBeepAudioclip = VehicleSounds::WarningBeep();
        heli.TurnForce = 24; // a quarter turn in three seconds
    });
    tree.blinker->Add<HelicopterLights>(
        [&](HelicopterLights &lights) { lights.lensFlare = tree.blinker->Get<Flare>(); });
}

}

/// The computer can drive what the traffic consists of.
static void AddComputerDriver(VehicleTree &tree, VehicleInfo &info) {
    const PersonRole role = info.vehicleType == VehicleType::PoliceCar ? PersonRole::Police
                            : info.vehicleType == VehicleType::SwatCar ? PersonRole::Swat
                            : info.vehicleType == VehicleType::FBICar  ? PersonRole::Fbi
                                                                       : PersonRole::Civilian;
    constexpr float Lining = 0.05f;
    // From the seat, where his hips are, up to the lining. A seat at 0.50 under a roof of 1.43
    // leaves 1.43 - 0.05 - 0.50 = 0.88, which SeatDriver fits him into.
    const float headroom = tree.model.look.roofHeight - Lining - tree.seats.front()->LocalPosition().y;
    tree.root.Add<CarAI>().figure = SeatDriver(*tree.seats.front(), role, headroom);
    tree.root.Add<CarAIObstacles>();
    tree.root.Add<CarAIPathFind>();
    tree.root.Add<CarAITrafficDriving>();
    tree.root.Add<CarAIDriveToCheckpoint>();
    if (info.IsPoliceVehicle())
        tree.root.Add<CarAIPoliceChase>([&](CarAIPoliceChase &chase) {
            if (info.vehicleType == VehicleType::SwatCar) chase.copsToSpawn = 4;
        });
}

// Expects a finished tree with obstacle, camera focus, seats and both bodies in place. Second
// paint, handlebar and turret may be missing and are tested before use. A second call would add a
// second set of components.
void AddComponents(VehicleTree &tree) {
    // Metal slips along walls and stays there: a body that rebounds turns the view round
    static const auto metal = std::make_shared<Surface>(Surface{0.1f, 0}),
                      motorcycle = std::make_shared<Surface>(Surface{0.475f, 0.4f}); // stops, and throws its rider
    const VehicleModel &model = tree.model;
    const float length = tree.obstacle->size.z;
    const bool flies = model.type == VehicleType::PoliceHelicopter,
               rides = model.type == VehicleType::CivMoto || model.type == VehicleType::PoliceMoto;
    const float focus = tree.cameraFocus->LocalPosition().y;
    VehicleInfo &info = tree.root.Add<VehicleInfo>([&](VehicleInfo &made) {
        made.modelId = model.number, made.vehicleType = model.type;
        made.armored = model.armored, made.electricVehicle = model.electric;
        // The whole vehicle and the road before it show, over a high roof from 6 m before the bumper; behind a
        // helicopter clear of the tail rotor
        made.viewDistance = flies ? 10 : std::max(3.6f, length * 0.9f + 0.6f) + (rides ? 0 : 0.8f);
        made.viewDistanceMax = made.viewDistance + 2;
        // Reads viewDistance, so it comes after it. For cars the largest of three terms wins. One
        // 8 m long with its focus at 2.2 m has a viewDistance of 7.8 + 0.8 = 8.6; the terms are
        // 1.2, 2.55 and 1.5 / 6 * (4 + 8.6) = 3.15, so the sight line over the roof decides. With
        // 4.6 m and 1.1 m they are 1.2, 1.175 and 0.52, and the floor of 1.2 holds.
        made.height =
            flies   ? 5.5f // it flies with its tail up: seen from above, or its dark belly fills the view
            : rides ? focus + 0.6f
                    : std::max({1.2f, 1.25f * focus - 0.2f, (focus - 0.7f) / 6 * (length / 2 + made.viewDistance)});
        made.cameraFocus = tree.cameraFocus;
        tree.cameraFocus->Add<CameraFocus>([&](CameraFocus &follows) {
            follows.height = focus;
            if (!flies) follows.width = tree.obstacle->size.x, follows.length = length;
        });
        made.car_Colors = model.colors;
        made.car_Color_Parts = {&tree.nearBody->Object()}; // all that is painted shares its material
        if (tree.secondPaint) made.car_Color_Parts.push_back(&tree.secondPaint->Object());
        made.fuel = 100;
        made.vehCollider = tree.drivingCollider;
        made.simpleColliders = Refs<Collider>(tree.simpleColliders);
        made.colliderFC = tree.ragdollCollider;
        made.carPhysicMaterial = rides ? motorcycle : metal;
        made.lights = Refs<SceneObject>(tree.lights);
        made.beams = tree.beams;
        made.seats = Refs<SceneObject>(tree.seats);
        made.carObstacle = tree.obstacle;
        made.enterTrigger = tree.enterTrigger;
    });
    for (MeshRenderer *form : {tree.nearBody, tree.farBody})
        form->Object().Add<VehicleVisibility>([&](VehicleVisibility &visibility) { visibility.vehicleInfo = &info; });
    for (MeshRenderer *form : {tree.nearBody, tree.farBody, tree.secondPaint}) {
        // The test for null must come first: a vehicle without second paint has no renderer to ask
        // for a mesh. Forms whose mesh has no places in a lightmap get no component.
        if (!form || form->mesh->lightmapPlaces.empty()) continue;
        info.lightmaps.emplace_back(
            form->Object().Add<VehicleLightmap>([&](VehicleLightmap &light) { light.infoId = model.number; }));
    }

    if (info.helicopter())
        AddHeliController(tree, info);
    else
        AddCarController(tree, info);
    AddTyreNoise(tree, info);
    AddAudio(tree, info);
    if (tree.handlebar) AddRiders(tree, info);
    if (tree.turret) AddWaterCannon(tree, info);
    // Ambulance and fire engine share one kind of siren. A police helicopter gets none, as the
    // second test leaves it out.
    if (model.type == VehicleType::Ambulance || model.type == VehicleType::Firetruck)
        AddAmbulanceSiren(tree, info);
    else if (info.IsPoliceVehicle() && !info.helicopter())
        AddPoliceSiren(tree, info);
    // Goes by the order of the enumerators: a type put before FBICar gets a computer driver, one
    // put after it does not.
    if (model.type <= VehicleType::FBICar) AddComputerDriver(tree, info);
}

}
