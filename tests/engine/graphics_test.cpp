/*
 * Checks what cameras show and what the drawing side works out without a picture. PictureTest
 * opens real graphics on a screen of 64 by 64, and its tests put simple boards before a camera,
 * take a picture and turn single pixels into colour names. GraphicsTest never opens graphics and
 * asks the objects themselves about visibility, viewport places, detail levels, smoothed poses and
 * particles. The Environment is shared by the whole program, so the picture fixture resets it
 * before and after each test. A last test goes through the triangles of built meshes.
 */
#include "engine/graphics_world.h"
#include "engine/physics.h"
#include "engine/smooth_follow.h"
#include "support/world.h"

using namespace engine;

// Drivers that are unloaded before the end leave memory behind that nobody can name any more.
extern "C" int dlclose(void *) { return 0; }

namespace {

// Unlit, so the colour in the picture depends on no light.
std::shared_ptr<Material> Plain(Color color) { return std::make_shared<Material>(Material::Kind::Unlit, color); }

/// Four metres wide, seen from where z is smaller.
std::shared_ptr<Mesh> Board(Color color = {}) {
    auto mesh = std::make_shared<Mesh>();
    // The corners run clockwise as seen from smaller z, which makes that side the front.
    mesh->AddQuad({-2, -2, 0}, {-2, 2, 0}, {2, 2, 0}, {2, -2, 0}, color);
    return mesh;
}

// The material may be null in tests that draw nothing and only ask what is seen.
MeshRenderer &Put(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Vec3 position, int layer = 0) {
    SceneObject &object = SceneObject::New("thing");
    object.SetPosition(position);
    object.SetLayer(layer);
    return object.Add<MeshRenderer>([&](MeshRenderer &made) {
        made.mesh = std::move(mesh);
        made.materials = {std::move(material)};
    });
}

Camera &Eye() {
    // With a plain colour behind everything, a pixel that nothing covers has a known value. The
    // camera stays at the origin and looks along z, so the tests place their boards at positive z.
    return SceneObject::New("eye").Add<Camera>([](Camera &made) { made.background = Camera::Background::Colour; });
}

class PictureTest : public World {
protected:
    PictureTest() {
        // The fixture works on its own copy of the options and turns drawing on there.
        AppOptions options = App::Options();
        options.drawing = true;
        phase::OpenGraphics(options);
        App::SetScreenSize(64, 64);
        Environment::Get() = {};
        Environment::Get().fog = false;
    }
    ~PictureTest() override {
        Environment::Get() = {};
        phase::CloseGraphics();
    }
};

// Each channel counts as lit above 0.3 and adds its bit to the index: red and green give 1 + 2 =
// 3, "yellow". Small errors of shading or mixing therefore don't change the name.
std::string Name(Color color) {
    const bool red = color.r > 0.3f, green = color.g > 0.3f, blue = color.b > 0.3f;
    const char *const names[] = {"black", "red", "green", "yellow", "blue", "violet", "turquoise", "white"};
    return names[red + 2 * green + 4 * blue];
}

std::string Middle(const Texture &picture) { return Name(picture.GetPixel(picture.Width() / 2, picture.Height() / 2)); }

TEST_F(PictureTest, SunLightsWhatFacesItAndCastsShadows) {
    Environment::Get().ambientSky = Environment::Get().ambientEquator =
        Environment::Get().ambientGround = {0.4f, 0.4f, 0.4f, 1};
    SceneObject &sun = SceneObject::New("sun");
    // The light falls at 60 degrees towards larger z, which leaves the box's side at z = 1 in the
    // shade.
    sun.SetAngles({60, 0, 0});
    sun.Add<Light>([](Light &light) { light.kind = Light::Kind::Sun; });
    auto box = std::make_shared<Mesh>(), ground = std::make_shared<Mesh>();
    box->AddBox({0, 1, 0}, {2, 2, 2});
    ground->AddBox({0, -0.5f, 0}, {30, 1, 30});
    Put(box, std::make_shared<Material>(Material::Kind::Lit, Color{0.8f, 0.1f, 0.1f, 1}), Zero);
    Put(ground, std::make_shared<Material>(Material::Kind::Lit, Color{0.5f, 0.5f, 0.5f, 1}), Zero);
    Camera &eye = Eye();
    eye.Object().SetPosition({0, 5, 8}); // looks back at the side that lies in the shade
    eye.Object().LookAt({0, 1, 0});
    const auto picture = Screen::Capture();
    const auto at = [&](Vec3 point) {
        // Viewport heights count from the bottom but picture rows from the top, hence 1 - y.
        const Vec3 place = eye.ToViewport(point);
        return picture->GetPixel(static_cast<int>(place.x * 64), static_cast<int>((1 - place.y) * 64));
    };
    // The box is 2 high and ends at z = 1; with the sun at 60 degrees its shadow reaches 2 / tan
    // 60 = 1.15 farther. The ground at z = 1.6 lies within it, while the one at x = 4 is free.
    const Color top = at({0, 2, 0}), shade = at({0, 1, 1}), sunny = at({4, 0, 0}), shadow = at({0, 0, 1.6f});
    EXPECT_GT(top.r, shade.r + 0.1f);
    // Ambient light alone still shows the box's own red, so the shaded side is neither black nor
    // grey.
    EXPECT_GT(shade.r, 3 * shade.g);
    EXPECT_GT(sunny.r, shadow.r + 0.1f);
}

TEST_F(PictureTest, CamerasDrawTheirLayersInOrder) {
    Put(Board(), Plain(colors::Red), {0, 0, 3});
    Put(Board(), Plain(colors::Green), {0, 0, 9}, 5); // farther away, but of a later camera
    // The camera that draws last is made first, so the order has to come from the order field and
    // not from creation.
    Camera &second = Eye(), &first = Eye();
    first.layers = ~Bit(5);
    first.backgroundColor = colors::Blue;
    second.layers = Bit(5);
    second.order = 1;
    // The colours of the first camera stay but its depths are cleared, so the green board at 9
    // covers the red one at 3.
    second.background = Camera::Background::DepthOnly;
    auto picture = Screen::Capture();
    EXPECT_EQ(Middle(*picture), "green");
    // At three times the distance the green board looks a third as wide, so towards the edges the
    // red one remains.
    EXPECT_EQ(Name(picture->GetPixel(12, 32)), "red");
    EXPECT_EQ(Name(picture->GetPixel(32, 0)), "red");
    second.SetEnabled(false);
    EXPECT_EQ(Middle(*Screen::Capture()), "red");
    // Turned round, the camera has nothing before it and shows its background.
    first.Object().SetAngles({0, 180, 0});
    EXPECT_EQ(Middle(*Screen::Capture()), "blue");
}

TEST_F(PictureTest, TransparentThingsMixFromFarToNear) {
    const auto glass = [](Color color) { return std::make_shared<Material>(Material::Kind::Transparent, color); };
    Environment::Get().ambientSky = Environment::Get().ambientEquator = Environment::Get().ambientGround =
        colors::White;
    Put(Board(), glass({0, 1, 0, 0.9f}), {0, 0, 3}); // added first, though drawn last
    Put(Board(), glass({1, 0, 0, 0.9f}), {0, 0, 4});
    Put(Board(), Plain(colors::Blue), {0, 0, 5});
    // From far to near the middle ends with 0.9 green, 0.09 red and 0.01 blue. The other way
    // round, red would have the 0.9.
    EXPECT_EQ(Middle(*Eye().TakePicture(32, 32)), "green");
}

// Red in front, green behind: wrong corners would show the inside.
TEST_F(PictureTest, CloudsLieBeforeThePlainSky) {
    auto dome = std::make_shared<Mesh>();
    dome->AddSphere(Zero, Vec3(100), 8, 12);
    std::vector<std::shared_ptr<Material>> sheets; // whichever lies first in memory
    for (int i = 0; i < 2; ++i)
        sheets.push_back(std::make_shared<Material>(Material::Kind::Sky));
    Eye().Object().SetAngles({-80, 0, 0});
    // The two sheets swap their parts, so a tie broken by address or by creation would fail in one
    // of the two rounds.
    for (const int clouds : {0, 1}) {
        for (int i = 0; i < 2; ++i) {
            // Equal orders leave only the part to decide which sheet lies in front.
            sheets[i]->order = 1000;
            sheets[i]->SetNumber("_Part", i == clouds ? 1.0f : 3.0f);
            sheets[i]->SetNumber("_Clouds", 3); // all over the sky
            sheets[i]->SetColor(i == clouds ? colors::Red : colors::Black);
        }
        SceneObject &first = Put(dome, sheets[0], Zero).Object(), &second = Put(dome, sheets[1], Zero).Object();
        EXPECT_EQ(Middle(*Screen::Capture()), "red") << clouds;
        first.Destroy();
        second.Destroy();
        // Gives the destroyed domes a frame to go before the next pair is put up.
        PassFrame();
    }
}

TEST_F(PictureTest, MirroredThingsShowTheirOutside) {
    // Only two sides of a box: red faces the camera and green faces away.
    Mesh box;
    box.AddQuad({-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}, colors::Red);
    box.AddQuad({1, -1, 1}, {1, 1, 1}, {-1, 1, 1}, {-1, -1, 1}, colors::Green);
    MeshRenderer &thing = Put(std::make_shared<Mesh>(box), Plain(colors::White), {0, 0, 5});
    Camera &eye = Eye();
    // An odd number of negative factors reverses the order of the corners, an even number doesn't:
    // (-1, 1, 1) mirrors, (-1, -1, 1) is just half a turn. Factor z stays positive, so red remains
    // the near side.
    for (const Vec3 scale : {Vec3(1, 1, 1), Vec3(-1, 1, 1), Vec3(-1, -1, 1), Vec3(1, -2, 1)}) {
        thing.Object().SetLocalScale(scale);
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "red") << scale.x << scale.y;
        thing.Object().SetLocalScale(One);
        const auto shared = thing.mesh;
        // Here the scale is worked into the vertices and the object has none, so the merging
        // itself has to turn the corners round.
        thing.mesh = Mesh::Merge({{&box,
            glm::mat4(Vec4(scale.x, 0, 0, 0), Vec4(0, scale.y, 0, 0), Vec4(0, 0, scale.z, 0), Vec4(0, 0, 0, 1))}});
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "red") << "merged " << scale.x << scale.y;
        thing.mesh = shared;
    }
}

TEST_F(PictureTest, SkinFollowsItsBones) {
    SceneObject &body = SceneObject::New("body");
    SceneObject &still = body.AddChild("still"), &moving = body.AddChild("moving");
    body.SetPosition({0, 0, 5});
    auto mesh = Board();
    // With identity bind poses the vertices count as given in the space of their bone.
    mesh->bindPoses = {Mat4(1), Mat4(1)};
    // All four corners hang with full weight on bone 1, the moving one. That is why 4, 2 and 1
    // bones per vertex must give the same picture.
    mesh->weights.assign(4, {{1, 0, 0, 0}, {1, 0, 0, 0}});
    SkinnedRenderer &skin = body.Add<SkinnedRenderer>([&](SkinnedRenderer &made) {
        made.mesh = mesh;
        made.materials = {Plain(colors::Red)};
        made.bones = {still, moving};
    });
    Camera &eye = Eye();
    for (const int bones : {4, 2, 1}) {
        skin.bonesPerVertex = bones;
        moving.SetLocalPosition(Zero);
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "red");
        // The board now spans 0.5 to 4.5 in x, which bares the middle and leaves red to the right
        // of it.
        moving.SetLocalPosition({2.5f, 0, 0});
        const auto moved = eye.TakePicture(32, 32);
        EXPECT_EQ(Middle(*moved), "black");
        EXPECT_EQ(Name(moved->GetPixel(24, 16)), "red");
    }
}

TEST_F(PictureTest, PhotographsKeepTheirBackgroundClear) {
    Put(Board(), Plain(colors::Red), {0, 0, 8});
    Camera &eye = Eye();
    // A camera that is off takes no part in the screen but can still take a picture when asked.
    eye.SetEnabled(false);
    eye.backgroundColor = {0.2f, 0.2f, 0.2f, 0};
    // The last argument keeps the background's alpha of 0, so the picture can be laid over
    // something else.
    const auto picture = eye.TakePicture(48, 32, true);
    EXPECT_EQ(picture->Width(), 48);
    EXPECT_EQ(Middle(*picture), "red");
    EXPECT_EQ(picture->GetPixel(24, 16).a, 1);
    EXPECT_EQ(picture->GetPixel(1, 1).a, 0);
}

TEST_F(PictureTest, WholeThingsFadeBeforeWhatIsFollowed) {
    auto posts = std::make_shared<Mesh>();
    for (const float x : {0.0f, 2.0f}) {
        const int first = static_cast<int>(posts->positions.size());
        posts->AddQuad({x - 0.4f, -2, 0}, {x - 0.4f, 2, 0}, {x + 0.4f, 2, 0}, {x + 0.4f, -2, 0}, colors::Red);
        // Each post names its range of vertices and its bounds, so that it can fade on its own
        // although both share one mesh.
        posts->things.push_back({first, first + 4, {{x - 0.4f, -2, 0}, {x + 0.4f, 2, 0}}});
    }
    MeshRenderer &row = Put(posts, Plain(colors::White), {0, 0, 4});
    row.givesWay = true;
    Put(Board(), Plain(colors::Blue), {0, 0, 9});
    Camera &eye = Eye();
    eye.followed = {0, 0, 9};
    const auto seen = [&] {
        // A second lets the fading come to its end before the picture is taken.
        Pass(1);
        const auto picture = Screen::Capture();
        return Middle(*picture) + " " + Name(picture->GetPixel(59, 32));
    };
    EXPECT_EQ(seen(), "red red");
    // Nothing gave way while the followed size was still at its default; the post in the middle
    // does so now.
    eye.followedSize = 0.5f;
    EXPECT_EQ(seen(), "blue red");
    // The line of sight to (9, 0, 9) crosses z = 4 at x = 4, beyond both posts, so the faded one
    // comes back.
    eye.followed = {9, 0, 9};
    EXPECT_EQ(seen(), "red red");
    eye.followed = {0, 0, 9};
    // The renderer gets an equal mesh at another address and the old one is let go, so what was
    // remembered about the first must not be used for the second.
    row.mesh = std::make_shared<Mesh>(*posts);
    posts = nullptr;
    EXPECT_EQ(seen(), "blue red") << "another form has come in its place";
}

TEST_F(PictureTest, TrianglesThatAreTakenAwayAreGone) {
    Camera &eye = Eye();
    // Both ways of keeping the mesh have to take over changed corners.
    for (const bool keepsVertices : {true, false}) {
        MeshRenderer &thing = Put(Board(), Plain(colors::Red), {0, 0, 3});
        thing.mesh->keepsVertices = keepsVertices;
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "red");
        const std::vector<std::uint32_t> corners = thing.mesh->parts[0];
        // Triangles whose corners are all vertex 0 have no area and leave no pixel, while the
        // number of corners stays the same.
        thing.mesh->parts[0].assign(corners.size(), 0);
        // The picture follows edited corners only after the mesh has been told of the change.
        thing.mesh->Changed();
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "black");
        thing.mesh->parts[0] = corners; // it is put up again
        thing.mesh->Changed();
        EXPECT_EQ(Middle(*eye.TakePicture(32, 32)), "red");
        // Out of the way, or the red board of this round would still stand in the next.
        thing.SetEnabled(false);
    }
}

class Watcher : public Component {
public:
    std::string told;

private:
    void OnSeen() override { told += "seen "; }
    void OnUnseen() override { told += "unseen "; }
};

class GraphicsTest : public World {};

TEST_F(GraphicsTest, ObjectsLearnWhetherACameraSeesThem) {
    MeshRenderer &thing = Put(Board(), nullptr, {0, 0, 10});
    Watcher &watcher = thing.Object().Add<Watcher>();
    Camera &eye = Eye();
    PassFrame();
    EXPECT_EQ(watcher.told, "seen ");
    EXPECT_TRUE(thing.IsSeen());
    eye.Object().SetAngles({0, 180, 0});
    PassFrame();
    PassFrame();
    // Two frames have passed, but the change is told once.
    EXPECT_EQ(watcher.told, "seen unseen ");
    thing.Object().SetPosition({0, 0, -10});
    PassFrame();
    thing.SetEnabled(false);
    PassFrame();
    // A renderer that is switched off in view counts as unseen, too.
    EXPECT_EQ(watcher.told, "seen unseen seen unseen ");
}

TEST_F(GraphicsTest, PointsHaveTheirPlaceInTheView) {
    Camera &eye = Eye();
    eye.aspect = 2;
    eye.fieldOfView = 90;
    eye.Object().SetPosition({10, 0, 0});
    eye.Object().SetAngles({0, 90, 0}); // looks along x
    // At distance 5 a field of 90 degrees reaches 5 up, and with aspect 2 it reaches 10 sideways.
    // Looking along x, the right-hand side is at smaller z. The last point lies behind the eye and
    // has a negative depth.
    const std::pair<Vec3, Vec3> cases[] = {{{15, 0, 0}, {0.5f, 0.5f, 5}}, {{15, 5, 0}, {0.5f, 1, 5}},
        {{15, 0, -10}, {1, 0.5f, 5}}, {{5, 0, 0}, {0.5f, 0.5f, -5}}};
    for (const auto &[point, expected] : cases) {
        const Vec3 place = eye.ToViewport(point);
        EXPECT_LT(Distance(place, expected), 1e-4f) << point.x << " " << point.y << " " << point.z;
    }
}

TEST_F(GraphicsTest, FarFormsReplaceNearOnes) {
    MeshRenderer &close = Put(Board(), nullptr, {0, 0, 50}), &far = Put(Board(), nullptr, {0, 0, 50});
    DetailLevels &levels = close.Object().Add<DetailLevels>([&](DetailLevels &made) {
        // Both forms stand at z = 50. Eyes at 0, 40 and -80 are 50, 10 and 130 away: the second
        // level, the first, and none at all.
        made.levels = {{20, {close}}, {100, {far}}};
    });
    Camera &eye = Eye();
    const std::tuple<float, int, bool, bool> cases[] = {
        {0, 1, false, true}, {40, 0, true, false}, {-80, -1, false, false}};
    for (const auto &[z, level, seesClose, seesFar] : cases) {
        eye.Object().SetPosition({0, 0, z});
        PassFrame();
        EXPECT_EQ(levels.Current(), level) << z;
        EXPECT_EQ(close.IsSeen(), seesClose) << z;
        EXPECT_EQ(far.IsSeen(), seesFar) << z;
    }
    eye.Object().SetPosition(Zero);
    // The distance is still 50, so only the narrower field can bring the near form back.
    eye.fieldOfView = 15;
    PassFrame();
    EXPECT_EQ(levels.Current(), 0) << "a scope enlarges a far form";
}

class Walker : public Component {
    void OnStep() override { Object().SetPosition(Position() + Vec3(0.1f, 0, 0)); }
};

TEST_F(GraphicsTest, WhatMovesInStepsIsDrawnInBetween) {
    SceneObject &object = SceneObject::New("walker");
    SceneObject &eye = object.AddChild("eye", {0, 2, 0});
    object.Add<SmoothMotion>();
    object.Add<Walker>();
    GraphicsWorld &world = GraphicsWorld::Get();
    const auto drawn = [&] {
        // The poses for drawing have to be worked out before a drawn matrix is asked for.
        world.TakeSmoothPoses();
        return world.DrawnMatrix(eye)[3].x;
    };
    PassFrame(0.03f); // one step and a half
    // One step has led from 0 to 0.1 and half a step is left over, so the drawn place is halfway,
    // at 0.05. The child goes along with its parent.
    EXPECT_NEAR(drawn(), 0.05f, 1e-4f);
    PassFrame(0.02f);
    // Two steps are done by now and the drawn place lies halfway between 0.1 and 0.2, while the
    // object itself is already at 0.2.
    EXPECT_NEAR(drawn(), 0.15f, 1e-4f);
    EXPECT_NEAR(eye.Position().x, 0.2f, 1e-4f);
    object.SetPosition({50, 0, 0}); // a jump shows at once
    EXPECT_NEAR(drawn(), 50, 1e-4f);
}

TEST_F(GraphicsTest, ACameraKeepsToTheDrawnPlaceOfWhatItFollows) {
    SceneObject &car = SceneObject::New("car");
    Body &body = car.Add<Body>([](Body &made) {
        made.SetGravity(false);
        made.smooth = true;
    });
    car.Add<SphereCollider>();
    SceneObject &rig = SceneObject::New("rig");
    SceneObject &eye = rig.AddChild("eye", {0, 0, -5});
    eye.Add<SmoothFollow>().carrier = car;
    PassFrame();
    body.SetVelocity({20, 0, 0});
    GraphicsWorld &world = GraphicsWorld::Get();
    for (int i = 0; i < 20; ++i) {
        // Frames of a sixtieth don't match the steps of 0.02, so the share between two steps
        // differs from frame to frame.
        PassFrame(1 / 60.0f);
        // The rig takes the stepped place of the car, up to 0.4 ahead of the drawn one at this
        // speed. The eye has to make up for that when it is drawn.
        rig.SetPosition(car.Position());
        world.TakeSmoothPoses();
        EXPECT_NEAR(world.DrawnMatrix(eye)[3].x, world.DrawnMatrix(car)[3].x, 1e-3f);
    }
}

TEST_F(GraphicsTest, ParticlesAreBornFlyAndEnd) {
    Particles &sparks = SceneObject::New("sparks").Add<Particles>([](Particles &made) {
        made.loop = false;
        made.rate = 0;
        // With a rate of 0, these 30 are all that is born.
        made.firstBurst = 30;
        made.lifeLow = made.lifeHigh = 1;
        made.speedLow = made.speedHigh = 2;
        made.spread = 0;
    });
    Pass(0.5f);
    ASSERT_EQ(sparks.Alive().size(), 30u);
    // Without spread they fly straight along z: 0.5 s at speed 2.
    EXPECT_NEAR(sparks.Alive()[0].position.z, 1, 0.1f);
    // 1.1 s exceed the life of 1 s, and without a loop no new ones follow.
    Pass(0.6f);
    EXPECT_TRUE(sparks.Alive().empty());
    sparks.firstBurst = 15;
    sparks.Play();
    PassFrame();
    EXPECT_EQ(sparks.Alive().size(), 15u);

    Particles &smoke = SceneObject::New("smoke").Add<Particles>([](Particles &made) { made.emitting = false; });
    // Coming on again must not start what was told not to emit.
    smoke.Object().SetActive(false);
    smoke.Object().SetActive(true);
    Pass(0.5f);
    EXPECT_TRUE(smoke.Alive().empty()) << "it still waits to be told";
}

TEST(MeshTest, WhatIsBuiltFacesOutwards) {
    Mesh mesh;
    mesh.AddBox(Zero, {1, 2, 3});
    mesh.AddCylinder({0, -1, 0}, {0, 1, 0}, 1, 0.5f, 9);
    mesh.AddSphere(Zero, {1, 2, 1}, 6, 8);
    // The mesh adds a mirrored copy of itself, so its lists grow while they are the source, and
    // the corners need turning round.
    mesh.Add(mesh, glm::mat4(Vec4(-1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(0, 0, 0, 1)));
    const auto &corners = mesh.parts[0];
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vec3 a = mesh.positions[corners[i]], b = mesh.positions[corners[i + 1]],
                   c = mesh.positions[corners[i + 2]];
        const Vec3 normal = glm::cross(b - a, c - a);
        // The forms are convex and lie about the origin, so the sum of a triangle's corners points
        // outwards. The strict comparison also rejects triangles without area.
        ASSERT_GT(glm::dot(normal, a + b + c), 0) << "triangle " << i / 3;
        // The stored normal has to agree with the side that the corner order makes the front.
        ASSERT_GT(glm::dot(normal, mesh.normals[corners[i]]), 0) << "triangle " << i / 3;
    }
}

}
