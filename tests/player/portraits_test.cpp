/*
 * Has a picture made of somebody 900 m away who lies down with his skin switched off, and checks
 * that he is upright and visible at the moment he is shown, and that posture and skin are restored
 * afterwards.
 */
#include "appearance/preview_generator.h"
#include "engine/graphics.h"
#include "support/world.h"

using namespace game;

namespace {

/// Notes how somebody is seen when he comes near enough.
class Witness : public Component {
public:
    Ref<SceneObject> head;
    Ref<SkinnedRenderer> skin;
    std::vector<float> seenAt; // metres

private:
    void OnCreated() override { Get<DetailLevels>()->Changed.Add(this, &Witness::See); }
    // Records the head's height at the very change to the nearest level, so a posture set after
    // that change would be noticed.
    void See(int level) {
        if (level == 0 && skin->IsEnabled()) seenAt.push_back(head->LocalPosition().y);
    }
};

using PortraitsTest = World;

}

TEST_F(PortraitsTest, WhoLiesHiddenFarAwayIsPicturedUpright) {
    constexpr float Standing = 1.6f, Lying = 0.2f;
    SceneObject::New("player's eye").Add<Camera>();
    auto &generator = SceneObject::New("pictures").Add<PreviewGenerator>([](PreviewGenerator &made) {
        made.previewCamera = SceneObject::New("camera").Add<Camera>();
        made.previewCamera->Object().SetActive(false);
    });
    SceneObject &mate = SceneObject::New("mate"), &head = mate.AddChild("Head", {0, Lying, 1});
    mate.SetPosition({900, 0, 0});
    auto &skin = head.Add<SkinnedRenderer>([](SkinnedRenderer &made) { made.mesh = std::make_shared<Mesh>(); });
    skin.SetEnabled(false);
    mate.Add<DetailLevels>([&](DetailLevels &made) { made.levels = {{16, {skin}}}; });
    auto &witness = mate.Add<Witness>([&](Witness &made) { made.head = head, made.skin = skin; });
    auto &portrait = mate.Add<GeneratePreview>([&](GeneratePreview &made) {
        // The pose for the picture: the head at 1.6 instead of the 0.2 at which it lies.
        made.posture = {{head, {{0, Standing, 0}, NoRotation}}};
    });

    generator.AddForGenerate(&portrait);
    Pass(1);
    EXPECT_TRUE(portrait.generatedPreview);
    // Exactly one entry: he was shown once, and upright.
    EXPECT_EQ(witness.seenAt, std::vector{Standing});
    EXPECT_FLOAT_EQ(head.LocalPosition().y, Lying) << "he got up for the picture";
    EXPECT_FALSE(skin.IsEnabled());
}
