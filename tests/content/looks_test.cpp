/*
 * Checks how people are made from a look, a list of numbers, up to the finished meshes. The
 * fixture sets up a manager, which takes requests, and a generator, which works through them in a
 * queue; a test asks for people and then runs the queue empty before it touches their meshes.
 * Reading a look, the rules between parts, the shape and skinning of the result, and the sharing
 * and release of meshes are tested one after another. The generator's customizations hold one look
 * at a time, so each reading replaces the one before.
 */
#include "appearance/character_generator.h"
#include "appearance/character_parts.h"
#include "appearance/characters_manager.h"
#include "appearance/part_selectors.h"
#include "content/people/casting.h"
#include "content/people/catalogue.h"
#include "content/people/colors.h"
#include "content/people/parts.h"
#include "content/vehicles/drivers.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "player/character_info.h"
#include "support/world.h"

using namespace game;

namespace {

class LooksTest : public World {
protected:
    LooksTest() {
        // The manager of the assets comes first, as making the people below borrows from it.
        SceneObject::New("Assets").Add<AddressablesManager>();
        SceneObject &managers = SceneObject::New("Managers");
        manager = &managers.Add<CharactersManager>();
        generator = &managers.Add<CharacterGenerator>();
        content::CastCharacters(managers);
        MakeAll(); // the drivers
    }
    // Only what the tests vary is left open: fast, and hands for separate hands as seen from close
    // up. The person isn't finished on return; MakeAll has to run before his meshes are used.
    CharacterInfo &Ask(const CustomCharacterData &look, bool fast = true, bool hands = false) {
        return *manager->CreateCharacter(
            look, CharacterConfigType::MainMenu, true, fast, hands, false, true, &Scenes::Main());
    }
    // Waiting for the jobs in each frame makes the number of frames independent of the machine's
    // speed, and 2000 of them are the limit for a queue that never empties. One more frame follows
    // for what is done after the last request.
    void MakeAll() {
        for (int i = 0; i < 2000 && generator->generateQueueCount() > 0; i++) {
            PassFrame();
            Jobs::WaitForAll();
        }
        ASSERT_EQ(generator->generateQueueCount(), 0);
        PassFrame();
    }
    // Numbers that can't be used are gone from the result, which makes it the tidy form of a look.
    // It leaves this look behind in the generator's customizations.
    CustomCharacterData ReadAndWrite(const CustomCharacterData &look) {
        generator->customizations->DeserializeData(look);
        return generator->customizations->SerializeData();
    }

    CharactersManager *manager;
    CharacterGenerator *generator;
};

}

TEST_F(LooksTest, LooksComeBackAsTheyWereWritten) {
    PlayerData &data = SceneObject::New("Player data").Add<PlayerData>();
    // Two default looks and the slots of both teams make the eight that are expected below.
    std::vector<CustomCharacterData> looks{
        CharacterGenerator::DefaultLook(SkeletonType::Male), CharacterGenerator::DefaultLook(SkeletonType::Female)};
    for (int team : {0, 1})
        for (int slot = 0; slot < data.CustomCharactersCount(team); slot++)
            looks.push_back(data.GetCustomCharacterData(team, slot));
    EXPECT_EQ(looks.size(), 8u);
    Random random(1);
    // Ten looks for each of the nine roles. The fixed seed makes a failure repeatable.
    for (int i = 0; i < 90; i++)
        looks.push_back(content::DrawLook(*generator, static_cast<content::PersonRole>(i % 9), random));
    for (const CustomCharacterData &look : looks) {
        EXPECT_EQ(ReadAndWrite(look), look);
        EXPECT_LE(look.size(), 127u); // other players get them with a byte for the length and one for each number
        EXPECT_TRUE(std::all_of(look.begin(), look.end(), [](int number) { return number >= 0 && number < 256; }));
    }
}

/// From afar one sees little but the colour of a chest; some see no red and green.
TEST_F(LooksTest, CopsRobbersAndPassersByAreToldApartByColor) {
    using namespace content;
    // Red and green count by their mean, blue for itself. Pure red and pure green are 0 apart, as
    // (1 - 1) / 2 is 0, while pure red and pure blue are about 1.12 apart.
    const auto apart = [](Color a, Color b) { return Length(Vec3((a.r + a.g - b.r - b.g) / 2, a.b - b.b, 0)); };
    for (int robber : wear::RobberTops) {
        EXPECT_GT(apart(wear::Cloth()[robber], wear::PoliceShirt), 0.4f) << robber;
        for (int other : wear::CrowdTops)
            EXPECT_GT(apart(wear::Cloth()[robber], wear::Cloth()[other]), 0.15f) << robber << ", " << other;
    }
    for (int other : wear::CrowdTops)
        EXPECT_GT(apart(wear::PoliceShirt, wear::Cloth()[other]), 0.24f) << other;
}

TEST_F(LooksTest, DamagedLooksAreReadAsFarAsTheyGo) {
    // A look starts with the skeleton, followed by groups of a part's number, a count and that
    // many values: 37, 1, 5 gives part 37 the one value 5.
    const CustomCharacterData plain = ReadAndWrite({0}), dark = ReadAndWrite({0, 37, 1, 5});
    EXPECT_NE(plain, dark);
    // Reading data must give the same look as the tidy one beside it. An unknown skeleton, a value
    // out of range or a missing one falls back to the plain look. After an unknown part or a count
    // that is negative or far too big, the rest has no effect: the later 37, 1, 0 does not undo
    // the 5. What was read before that stays.
    struct Case {
        CustomCharacterData data, same;
    } cases[] = {{{7}, plain}, {{0, 37, 1, 99}, plain}, {{0, 37, 1}, plain}, {{0, 37, 1, 5, 99, 1, 1, 37, 1, 0}, dark},
        {{0, 37, 1, 5, 200, 1, 1, 37, 1, 0}, dark}, {{0, 37, 1, 5, -3, 1}, dark}, {{0, 37, 1, 5, 36, -4, 1}, dark},
        {{0, 37, 1, 5, 36, 2000000000, 0}, dark}, {{0, 36, 1, 0, 37, 1, 5}, dark}};
    for (const Case &one : cases)
        EXPECT_EQ(ReadAndWrite(one.data), one.same) << testing::PrintToString(one.data);
    EXPECT_EQ(ReadAndWrite({1}).front(), 1);
}

TEST_F(LooksTest, PeopleOfEveryKindAreWhole) {
    Random random(4);
    for (int role = 0; role < 9; role++) {
        for (int i = 0; i < 4; i++) {
            CharacterInfo &person = Ask(content::DrawLook(*generator, static_cast<content::PersonRole>(role), random));
            MakeAll();
            // The second mesh is the coarse one, which also serves from afar, so it has a much
            // smaller budget of triangles.
            const Mesh *mesh = person.renderers.front()->mesh.get(), *far = person.renderers.front()->shadowMesh.get();
            ASSERT_TRUE(mesh && far) << person.dataString;
            EXPECT_LT(mesh->TriangleCount(), 5000);
            EXPECT_LT(far->TriangleCount(), 750);
            EXPECT_EQ(mesh->weights.size(), mesh->positions.size());
            EXPECT_EQ(mesh->lightmapPlaces.size(), mesh->positions.size());
            int odd = 0; // the strongest bone comes first: far away only it counts
            // Shares must add up to 1, or a vertex would be drawn towards the origin or away from
            // it when the bones move it.
            for (const Mesh::Weights &weights : mesh->weights)
                odd +=
                    weights.shares[0] < weights.shares[1] ||
                    std::abs(weights.shares[0] + weights.shares[1] + weights.shares[2] + weights.shares[3] - 1) > 1e-3f;
            EXPECT_EQ(odd, 0);
            // The mesh stands on its origin, with soles within 1 cm of 0 and the top between 1.6
            // and 2 m.
            EXPECT_NEAR(mesh->Bounds().high.y, 1.8f, 0.2f);
            EXPECT_NEAR(mesh->Bounds().low.y, 0, 0.01f);
        }
    }
}

TEST_F(LooksTest, WhateverPlayersPutOnTogetherCanBeWorn) {
    Random random(12);
    for (int i = 0; i < 120; i++) {
        // Alternates between the two skeletons, and every part then gets two random values, many
        // of them beyond what the part offers.
        CustomCharacterData look{i % 2};
        // Number 99 would end the reading, as the damaged looks show, and the parts after it would
        // go untested. So 98 is written twice.
        for (int number = 0; number < 140; number++)
            look.insert(look.end(), {number == 99 ? 98 : number, 2, random.Below(13), random.Below(84)});
        // The look is tidied first, so the numbers that remain are all valid and a fallback can't
        // be blamed on them.
        CharacterInfo &person = Ask(ReadAndWrite(look));
        MakeAll();
        ASSERT_TRUE(person.renderers.front()->mesh) << person.dataString;
        EXPECT_EQ(person.generatedData->data, generator->customizations->SerializeData()); // not the default look
        person.DeleteCharacter();
    }
}

/// Parts that are worn together change each other.
TEST_F(LooksTest, RulesDropExchangeAndMoveParts) {
    // The name must exist and belong to a mesh part: neither the search nor the cast is checked.
    const auto part = [&](const char *name) {
        const auto found = std::find_if(generator->components.begin(), generator->components.end(),
            [&](const Ref<RCC_Component> &one) { return one->Object().Name() == name; });
        return static_cast<RCC_MeshInfo *>(found->Get());
    };
    // Goes through the steps by hand without building a mesh: the old parts are dropped, the look
    // is read, its parts are collected, and then the rules may replace or remove some. The rules
    // work on the collected parts, so they come last.
    const auto wear = [&](const CustomCharacterData &look) {
        generator->currentMeshes.clear();
        generator->customizations->DeserializeData(look);
        generator->customizations->CollectMeshes();
        generator->customizations->ApplyCustomizations();
    };
    RCC_MeshInfo *glasses = part("Dark glasses"), *hair = part("Short hair"), *flat = part("Short hair under a hat"),
                 *jeans = part("jeans");
    // Part 101 with value 1 puts on the glasses, and 139 is what he has on his head. Under the cap
    // the hair is exchanged for a flatter form, under the closed helmet hair and glasses both go.
    wear({0, 101, 1, 1});
    EXPECT_TRUE(generator->IsCurrentMesh(glasses) && generator->IsCurrentMesh(hair));
    wear({0, 101, 1, 1, 139, 1, 1}); // a cap
    EXPECT_TRUE(generator->IsCurrentMesh(glasses) && generator->IsCurrentMesh(flat));
    EXPECT_FALSE(generator->IsCurrentMesh(hair));
    wear({0, 101, 1, 1, 139, 1, 4}); // a closed helmet
    EXPECT_FALSE(generator->IsCurrentMesh(glasses) || generator->IsCurrentMesh(hair) || generator->IsCurrentMesh(flat));
    EXPECT_EQ(glasses->finalMeshData.message, "Not under this helmet");
    wear({0, 62, 1, 2}); // boots
    EXPECT_TRUE(generator->IsCurrentMesh(jeans));
    // The jeans stay on, but their mesh is exchanged for one that fits into boots.
    EXPECT_EQ(jeans->finalMeshData.meshReference->key, "people/his jeans in boots");
    generator->currentMeshes.clear();

    // The highest that applies places it; triangles go from the part that it names
    RCC_MeshInfo &hat = *part("straw hat");
    // The glasses are not worn in this part of the test, so a rule that asks for them must not
    // apply.
    const int head = part("face 1")->componentId, nobody = glasses->componentId;
    auto mesh = std::make_shared<WornMesh>();
    mesh->AddBox(Zero, One);
    part("face 1")->finalMeshData.SetMesh(mesh);
    // The rule at 5 needs head and glasses and drops out. Of the two that remain for the place,
    // the one at 2 beats the one at 0. The third names triangle 3 of the face to be removed.
    hat.adjustments = {{AdjustmentType::Location, {head}, 0, {9, 9, 9}},
        {AdjustmentType::Location, {head}, 2, {0, 1, 0}, {0, 90, 0}, {2, 2, 2}},
        {AdjustmentType::DeletePolys, {head}, 2, Zero, Zero, One, {3}},
        {AdjustmentType::Location, {head, nobody}, 5, {7, 7, 7}}};
    hat.SendToProcessingRoom();
    EXPECT_TRUE(hat.ApplyAdjustments({*part("face 1"), hat}));
    // Two equal vertices, of which only the second is in the range to be moved; the first shows
    // that the others are left alone.
    std::vector<Vec3> vertices{{1, 0, 0}, {1, 0, 0}};
    EXPECT_TRUE(hat.ApplyTransformToMesh(vertices, 1, 2));
    EXPECT_EQ(vertices[0], Vec3(1, 0, 0));
    // Scaling by 2 gives (2, 0, 0), the turn by 90 degrees about the upright axis (0, 0, -2), and
    // the shift (0, 1, -2). Another order of these steps would end elsewhere.
    EXPECT_LT(Distance(vertices[1], {0, 1, -2}), 1e-4f);
    // Triangle 3 has the corners 9 to 11. It is removed by making corners equal, which leaves it
    // without area and keeps the places of all other triangles in the list; triangle 2, with
    // corners 6 to 8, is untouched.
    EXPECT_EQ(mesh->parts[0][9], mesh->parts[0][11]);
    EXPECT_NE(mesh->parts[0][6], mesh->parts[0][8]);
    hat.RemoveAdjustments();
    EXPECT_EQ(hat.Position(), Zero);
}

namespace {

/// A mesh as its bones hold it now.
std::vector<Vec3> Moved(const Mesh &mesh, const SkinnedRenderer &renderer) {
    // The bind pose takes a vertex into the space of its bone, and the bone's matrix takes it from
    // there to where the bone is now. Each vertex becomes the mean of its four bones' results,
    // weighted by their shares. The bones of the renderer must be in the order of the mesh's bind
    // poses.
    std::vector<Mat4> poses;
    for (std::size_t i = 0; i < mesh.bindPoses.size(); i++)
        poses.push_back(renderer.bones[i]->Matrix() * mesh.bindPoses[i]);
    std::vector<Vec3> moved;
    for (std::size_t i = 0; i < mesh.positions.size(); i++) {
        Vec3 place = Zero;
        for (int w = 0; w < 4; w++)
            place += mesh.weights[i].shares[w] * Vec3(poses[mesh.weights[i].bones[w]] * Vec4(mesh.positions[i], 1));
        moved.push_back(place);
    }
    return moved;
}

/// Looks at a joint from all sides, as people do, and counts how often one sees into the body. Backs are not drawn.
int Openings(const Mesh &mesh, const std::vector<Vec3> &moved, Vec3 joint, int looks, Random &random) {
    constexpr float Around = 0.07f, Largest = 0.4f; // metres: near the joint; of a triangle
    int open = 0;
    for (int look = 0; look < looks; look++) {
        // Mostly from above, from any side, as the pitch runs from -5 to 60 degrees.
        const Vec3 way = FromAngles(random.Real(-5, 60), random.Real(0, 360), 0) * Forward;
        // The eye starts 1.5 m before the joint and is shifted by up to 7 cm along each axis, so
        // the looks pass beside the joint as well as through it.
        const Vec3 eye = joint - 1.5f * way + Around * Vec3(random.Real(-1, 1), random.Real(-1, 1), random.Real(-1, 1));
        // Farther than any hit can be from an eye that is 1.5 m from the joint, so 9 means that
        // nothing was hit.
        float front = 9, back = 9;
        for (std::size_t i = 0; i < mesh.parts[0].size(); i += 3) {
            const std::uint32_t *corners = &mesh.parts[0][i];
            const Vec3 a = moved[corners[0]], b = moved[corners[1]], c = moved[corners[2]];
            // As way has length 1, this is the squared distance of a corner from the line of
            // sight. A triangle no wider than 0.4 m can't reach the line from farther off. That
            // saves most of the work, but larger triangles would be missed.
            if (SquaredLength(glm::cross(a - eye, way)) > Largest * Largest) continue;
            const Vec3 normal = glm::cross(b - a, c - a);
            // A normal that points along the look belongs to a back. If the look runs parallel to
            // the triangle, along is 0 and t infinite or not a number; the negated condition below
            // drops both.
            const float along = glm::dot(normal, way), t = glm::dot(normal, a - eye) / along;
            float &nearest = along > 0 ? back : front;
            if (!(t > 0 && t < nearest)) continue;
            const Vec3 at = eye + way * t;
            // The point lies in the triangle if it is on the inner side of all three edges.
            if (glm::dot(glm::cross(b - a, at - a), normal) >= 0 && glm::dot(glm::cross(c - b, at - b), normal) >= 0 &&
                glm::dot(glm::cross(a - c, at - c), normal) >= 0)
                nearest = t;
        }
        // A hole shows when the first back lies more than 4 cm before the first front: 1.40
        // against 1.50 m counts, 1.47 does not. The margin forgives parts that merely poke through
        // each other.
        open += back < front - 0.04f;
    }
    return open;
}

}

namespace {

/// How far from a point inside a mesh ends that way; 0: it is open there.
float Outermost(const Mesh &mesh, Vec3 from, Vec3 way) {
    float farthest = 0;
    for (std::size_t i = 0; i < mesh.parts[0].size(); i += 3) {
        const Vec3 a = mesh.positions[mesh.parts[0][i]] - from, b = mesh.positions[mesh.parts[0][i + 1]] - from,
                   c = mesh.positions[mesh.parts[0][i + 2]] - from, normal = glm::cross(b - a, c - a);
        // A triangle parallel to the way gives no usable t, which is why along is tested against 0
        // below. Fronts and backs both count here, as the look goes from the inside out.
        const float along = glm::dot(normal, way), t = glm::dot(normal, a) / along;
        const Vec3 at = way * t;
        if (t > farthest && along != 0 && glm::dot(glm::cross(b - a, at - a), normal) >= 0 &&
            glm::dot(glm::cross(c - b, at - b), normal) >= 0 && glm::dot(glm::cross(a - c, at - c), normal) >= 0)
            farthest = t;
    }
    return farthest;
}

}

TEST_F(LooksTest, NobodyShowsHisSkullThroughHisHair) {
    using namespace content;
    using Hair = PersonLook::Hair;
    for (Build build : {Build::Male, Build::Female})
        for (int face = 0; face < 4; face++)
            for (int hair = static_cast<int>(Hair::Stubbly); hair <= static_cast<int>(Hair::Swept); hair++)
                for (bool covered : {false, true}) {
                    PersonLook look = Undyed(build);
                    look.face = static_cast<PersonLook::Face>(face);
                    look.hair = static_cast<Hair>(hair);
                    if (covered) look.headwear = PersonLook::Headwear::Cap;
                    // The head is cut without its hair and the hair without the head, so that both
                    // can be measured separately along the same line.
                    const auto head = CutPart({look, {Piece::Head}}),
                               grown = CutPart({look, {Piece::Hair, Piece::Rest}});
                    // The centre of the head serves for both pieces, or their distances could not
                    // be compared.
                    const Vec3 middle = head->Bounds().Centre();
                    int bald[2]{};
                    // With 24 directions round and 6 heights from 50 to 85 degrees, the top of the
                    // head is tried along 144 lines. It counts as bald where the skin lies farther
                    // out than the hair, or where there is no hair, as that gives 0.
                    for (int yaw = 4; yaw < 360; yaw += 15) // beside the seams
                        for (int up = 50; up < 90; up += 7) {
                            const Vec3 way = FromAngles(-static_cast<float>(up), static_cast<float>(yaw), 0) * Forward;
                            bald[0] += Outermost(*head, middle, way) > Outermost(*grown, middle, way);
                            bald[1] += Outermost(*head->farForm, middle, way) > Outermost(*grown->farForm, middle, way);
                        }
                    EXPECT_EQ(bald[0] + bald[1], 0) << bald[0] << " near, " << bald[1] << " far, hair " << hair
                                                    << ", face " << face << (covered ? ", under a cap" : "");
                }
}

TEST_F(LooksTest, NobodyComesApartWhateverHeDoes) {
    constexpr int Looks = 20, Joints[] = {bone::Neck, bone::Spine, bone::LeftHand, bone::RightHand, bone::LeftFoot,
                                  bone::RightFoot};
    Random random(5);
    // Index 0 is for the near mesh, 1 for the far one. Eight people in 32 poses with 20 looks at
    // each of 6 joints make 30720 looks for each, so fewer than 122 may see an opening.
    int open[2]{}, all = 0;
    // A role that is named again gives another person, since the random numbers go on.
    for (int role : {0, 0, 1, 2, 5, 0, 0, 8}) {
        CharacterInfo &person = Ask(content::DrawLook(*generator, static_cast<content::PersonRole>(role), random));
        MakeAll();
        person.Object().SetActive(true);
        Animator &animator = *person.Object().GetBelow<Animator>();
        for (int pose = 0; pose < 32; pose++) { // all that people do, then on foot and in a car
            // Every value is set for every pose, so that the one before is switched off: 0 to 27
            // are the other animations, then come running, walking, sitting and crouching.
            animator.Set("OtherAnimation", pose < 28 ? pose : 0);
            animator.Set("Running", pose == 28), animator.Set("Walking", pose == 29);
            animator.Set("Seat", pose == 30), animator.Set("Crouching", pose == 31);
            // Time for the animator to leave the last pose, as the bones are read right
            // afterwards.
            Pass(0.7f);
            const SkinnedRenderer &renderer = *person.renderers.front();
            for (int far : {0, 1}) {
                const Mesh &mesh = far ? *renderer.shadowMesh : *person.generatedData->meshes.front();
                const std::vector<Vec3> moved = Moved(mesh, renderer);
                for (int joint : Joints)
                    open[far] += Openings(mesh, moved, renderer.bones[joint]->Position(), Looks, random);
            }
            all += Looks * static_cast<int>(std::size(Joints));
        }
        person.DeleteCharacter();
    }
    EXPECT_LT(open[0], all / 250) << "near, of " << all;
    EXPECT_LT(open[1], all / 250) << "far, of " << all;
}

TEST_F(LooksTest, DriversSitInTheirClothes) {
    SceneObject &seat = SceneObject::New("Seat");
    for (int i = 0; i < 8; i++) {
        // All eight go onto the same seat. Their height of less than 1.6 m shows that the mesh was
        // made in the sitting pose and not standing.
        const auto &driver = content::SeatDriver(seat, content::PersonRole::Civilian, 1).Need<MeshRenderer>();
        EXPECT_GT(driver.mesh->TriangleCount(), 200);
        EXPECT_LT(driver.mesh->Bounds().Size().y, 1.6f);
        EXPECT_LT(driver.mesh->Bounds().high.y, 1.03f) << "his head comes through the roof";
        EXPECT_TRUE(driver.materials.front()->GetTexture());
    }
}

TEST_F(LooksTest, WhoLooksTheSameSharesAndNothingIsLeftBehind) {
    Random random(9);
    const CustomCharacterData look = content::DrawLook(*generator, content::PersonRole::Civilian, random);
    CharacterInfo &first = Ask(look);
    MakeAll();
    // The same look is asked for once more, and once with separate hands. The first of these must
    // get the very mesh and materials that the first person has, not equal copies.
    CharacterInfo &second = Ask(look), &bare = Ask(look, true, true);
    MakeAll();
    EXPECT_EQ(second.renderers.front()->mesh, first.renderers.front()->mesh);
    EXPECT_EQ(second.renderers.front()->materials, first.renderers.front()->materials);
    EXPECT_FALSE(second.handsMesh);
    ASSERT_TRUE(bare.handsMesh);
    EXPECT_GT(bare.handsMesh->TriangleCount(), 1000);                 // fingers for the closest view
    EXPECT_TRUE(AddressablesManager::Instance->loadedAssets.empty()); // all that was lent is given back

    for (int round = 0; round < 3; round++) {
        std::vector<CharacterInfo *> crowd;
        // Both ways of making people, fast and not, take turns, so neither may hold on to what it
        // borrowed.
        for (int i = 0; i < 12; i++)
            crowd.push_back(&Ask(content::DrawLook(*generator, content::PersonRole::Civilian, random), i % 2));
        // He goes while his request is still waiting, and the queue must get past him without
        // making or keeping anything.
        crowd.back()->DeleteCharacter(); // before he had anything on
        crowd.pop_back();
        MakeAll();
        for (CharacterInfo *one : crowd)
            one->DeleteCharacter();
    }
    // The mesh is shared, so it has to outlive the first of its wearers. The caches below may be
    // empty only once the last one is gone.
    first.DeleteCharacter();
    EXPECT_TRUE(second.renderers.front()->mesh);
    second.DeleteCharacter();
    bare.DeleteCharacter();
    EXPECT_TRUE(generator->cache.meshes.empty());
    EXPECT_TRUE(generator->cache.textures.empty());
    EXPECT_TRUE(generator->cache.materials.empty());
}

/// As the menu's preview is dressed anew with each choice.
TEST_F(LooksTest, WhatSomebodyTakesOffIsGone) {
    // Unlike in Ask, the third argument is false here: the parts stay on renderers of their own,
    // so that taking one off shows in their number.
    CharacterInfo &person = *manager->CreateCharacter({0, 40, 1, 5, 139, 1, 3, 101, 1, 1},
        CharacterConfigType::MainMenu, false, true, false, false, true, &Scenes::Main());
    MakeAll();
    const auto shown = [&] {
        return std::count_if(person.renderers.begin(), person.renderers.end(),
            [](const Ref<SkinnedRenderer> &one) { return one->IsEnabled() && one->mesh; });
    };
    const auto before = shown();
    EXPECT_GT(before, 8);
    // The same person is dressed again without the groups 139 and 101, so two renderers must fall
    // silent and not keep their old meshes.
    generator->GenerateCharacter({0, 40, 1, 5}, person, false, true, false, false, true);
    MakeAll();
    EXPECT_EQ(shown(), before - 2) << "hat and glasses";
    // Now everything is put together into one mesh with separate hands, and the renderers of the
    // single parts must no longer show anything.
    generator->GenerateCharacter({0, 40, 1, 5}, person, true, true, true, false, true);
    MakeAll();
    EXPECT_EQ(shown(), 1);
    EXPECT_TRUE(person.handsMesh);
    // Another value for part 40, without hands: the hands of the look before must not linger.
    generator->GenerateCharacter({0, 40, 1, 6}, person, true, true, false, false, true);
    MakeAll();
    EXPECT_FALSE(person.handsMesh);
    person.DeleteCharacter();
    EXPECT_TRUE(generator->cache.meshes.empty() && generator->cache.materials.empty());
    EXPECT_TRUE(AddressablesManager::Instance->loadedAssets.empty());
}

TEST_F(LooksTest, ALookThatFailsHoldsUpNobody) {
    expectedErrors = 3; // the part is asked for ahead, too
    Ref<RCC_MeshInfo> hat;
    // Takes the first part of that name and leaves any others as they are.
    for (const Ref<RCC_Component> &part : generator->components)
        if (part->Object().Name() == "straw hat" && !hat) hat = static_cast<RCC_MeshInfo *>(part.Get());
    // Its texture can't be found, so this hat fails to load while the rest of the look is in
    // order.
    hat->texturesAssetReference = {std::make_shared<AssetReference>(AssetReference{"nowhere"})};
    // The failing look is ahead of a good one in the queue, which shows whether the queue goes on.
    CharacterInfo &unlucky = Ask({0, 40, 1, 5, 139, 1, 3}), &next = Ask({0, 40, 1, 5});
    MakeAll();
    EXPECT_TRUE(unlucky.GenerationComplete());
    EXPECT_TRUE(unlucky.renderers.front()->mesh);
    // Who can't be made as asked wears the default look, and counts as complete, so nobody waits
    // for him for ever.
    EXPECT_EQ(unlucky.generatedData->data, CharacterGenerator::DefaultLook(SkeletonType::Male));
    EXPECT_TRUE(next.renderers.front()->mesh);
}
