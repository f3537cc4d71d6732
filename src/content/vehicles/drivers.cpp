/*
 * Makes a small cast of seated drivers once and lets all cars share them. DressDrivers has each
 * one generated as a full character; when that is done, Model poses its skin, freezes it into a
 * plain mesh and destroys the character. SeatDriver hangs a renderer with that mesh and material
 * on a seat. It may be called before the clothes are ready, because the shared mesh object is
 * there from the start and only its contents are filled in later.
 */
#include "content/vehicles/drivers.h"

#include "appearance/character_generator.h"
#include "content/people/catalogue.h"
#include "content/people/postures.h"
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "player/character_info.h"

#include <array>
#include <map>

namespace content {

using namespace game;

namespace {

/// Different drivers of each role.
constexpr std::pair<PersonRole, int> Faces[] = {
    {PersonRole::Civilian, 8}, {PersonRole::Police, 3}, {PersonRole::Swat, 2}, {PersonRole::Fbi, 2}};

/// Shared by all cars that he drives; empty until he is dressed.
struct Driver {
    std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
    std::shared_ptr<Material> material = std::make_shared<Material>();
};

/// Where the bones are in the first moment of a clip.
std::array<Mat4, bone::Count> PosesOf(const Clip &clip, const Skeleton &skeleton) {
    std::array<Quat, bone::Count> turns;
    turns.fill(NoRotation);
    Vec3 shift = Zero;
    for (const Clip::Track &track : clip.tracks) {
        if (track.bone < 0) continue;
        if (!track.rotations.empty()) turns[static_cast<std::size_t>(track.bone)] = track.rotations.front().value;
        if (!track.positions.empty()) shift = track.positions.front().value;
    }
    std::array<Mat4, bone::Count> poses;
    // Climbs to the root and multiplies on the way back. Only a bone without a parent takes the
    // clip's shift; the others keep their offset and merely turn.
    const std::function<Mat4(int)> find = [&](int number) {
        const Skeleton::Bone &own = skeleton.bones[static_cast<std::size_t>(number)];
        const Mat4 above = own.parent < 0 ? Mat4(1) : find(own.parent);
        return above * glm::translate(Mat4(1), own.parent < 0 ? own.offset + shift : own.offset) *
               glm::mat4_cast(own.turn * turns[static_cast<std::size_t>(number)]);
    };
    for (int i = 0; i < bone::Count; ++i)
        poses[static_cast<std::size_t>(i)] = find(i);
    return poses;
}

/// The skin as it lies on the bones, without them: a still picture costs no more than a seat.
std::shared_ptr<Mesh> Freeze(const Mesh &skin, const std::array<Mat4, bone::Count> &poses) {
    auto still = std::make_shared<Mesh>(skin);
    for (std::size_t i = 0; i < skin.positions.size(); ++i) {
        // Starts from zero because the shares of up to four bones are added. Each bind pose takes
        // the point into its bone's space, and the pose brings it out in the new place.
        Mat4 moved(0);
        for (std::size_t w = 0; w < 4; ++w)
            if (const float share = skin.weights[i].shares[w]; share > 0)
                moved += poses[skin.weights[i].bones[w]] * skin.bindPoses[skin.weights[i].bones[w]] * share;
        still->positions[i] = Vec3(moved * Vec4(skin.positions[i], 1));
        // The 0 keeps the shift out of a direction. Blending several bones can shorten it, hence
        // the new length.
        if (!skin.normals.empty()) still->normals[i] = Normalized(Vec3(moved * Vec4(skin.normals[i], 0)));
    }
    still->weights.clear();
    still->bindPoses.clear();
    still->Changed();
    return still;
}

Driver &DriverLike(PersonRole role, int face) {
    // A map keeps its entries in place when others are added, so the pointer that Model holds
    // stays good. A pair asked for the first time gets an empty Driver.
    static std::map<std::pair<PersonRole, int>, Driver> all;
    return all[{role, face}];
}

/// Stands for a driver while his clothes are made, far below everything.
class Model : public Component {
public:
    Driver *driver = nullptr;

private:
    void OnCreated() override { Get<CharacterInfo>()->OnCharacterGenerated.Add(this, &Model::SitDown); }
    void SitDown() {
        const CharacterInfo &info = *Get<CharacterInfo>();
        SkinnedRenderer &skin = *info.renderers.front();
        const Build build = info.skeletonType == SkeletonType::Female ? Build::Female : Build::Male;
        if (skin.shadowMesh) {
            const auto sit = [](Build who) { return PosesOf(*SeatClips(who).front(), Skeleton::Of(who)); };
            // Worked out once for all drivers. The order must be that of the numbers in Build, by
            // which the array is read.
            static const std::array poses = {sit(Build::Male), sit(Build::Female)};
            *driver->mesh = *Freeze(*skin.shadowMesh, poses.at(static_cast<std::size_t>(build)));
            driver->material->SetTexture(skin.materials.front()->GetTexture());
            driver->material->SetNumber("_Dyed", 1);
        }
        skin.mesh = skin.shadowMesh = nullptr;
        Object().Destroy();
    }
};

}

void DressDrivers(SceneObject &managers) {
    CharacterGenerator &generator = managers.Need<CharacterGenerator>();
    for (const auto &[role, faces] : Faces) {
        for (int face = 0; face < faces; ++face) {
            Driver &driver = DriverLike(role, face);
            if (!driver.mesh->positions.empty()) continue;
            // The seed depends on face and role alone, so a face is drawn with the same numbers
            // each time.
            Random random(static_cast<std::uint64_t>(face) * 31 + static_cast<std::uint64_t>(role) + 1);
            const CustomCharacterData look = DrawLook(generator, role, random);
            SceneObject &model = managers.AddChild("Driver", {0, -500, 0});
            model.AddChild("Body").Add<SkinnedRenderer>();
            CharacterInfo &info = model.Add<CharacterInfo>(
                [&](CharacterInfo &one) { one.skeletonType = static_cast<SkeletonType>(look.front()); });
            // After CharacterInfo, which OnCreated looks up, and before GenerateCharacter, whose
            // end it waits for.
            model.Add<Model>([&](Model &one) { one.driver = &driver; });
            generator.GenerateCharacter(look, info, true, false, false, false, true);
        }
    }
}

/// In a low car he sinks into his seat and is a smaller person.
SceneObject &SeatDriver(SceneObject &seat, PersonRole role, float headroom) {
    constexpr float Head = 1.02f, Deepest = 0.08f; // its top above the hips; metres
    static int next = 0;
    const auto faces =
        std::find_if(std::begin(Faces), std::end(Faces), [&](const auto &one) { return one.first == role; });
    // Calls one after another for civilians take faces 0 to 7, then 0 again; the counter is shared
    // by all roles. The role has to be listed in Faces.
    const Driver &driver = DriverLike(role, next++ % faces->second);
    SceneObject &object = seat.AddChild("Driver");
    object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = driver.mesh;
        renderer.materials = {driver.material};
        renderer.castsShadow = false;
    });
    constexpr float SeenWithin = 60; // metres; the panes of a distant car are dark
    object.Add<DetailLevels>().levels = {{SeenWithin, {object.Get<MeshRenderer>()}}};
    // With a headroom of 0.88 he is 0.14 too tall: he sinks by the full 0.08 and is scaled to 0.96
    // / 1.02, about 0.94. With 0.98 sinking by 0.04 is enough and the scale stays 1.
    const float sinks = Clamp(Head - headroom, 0, Deepest);
    object.SetLocalPosition({0, -sinks, 0});
    object.SetLocalScale(Vec3(std::min(1.0f, (headroom + sinks) / Head)));
    object.SetActive(false);
    return object;
}

}
