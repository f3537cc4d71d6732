#include "content/vehicles/drivers.h"

#include "content/people/body.h"
#include "content/people/postures.h"
#include "engine/graphics.h"
#include "engine/mesh.h"

#include <array>
#include <map>

namespace content {

using namespace engine;

namespace {

constexpr int Faces = 8; // different drivers of each role

struct Driver {
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Material> material;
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
        Mat4 moved(0);
        for (std::size_t w = 0; w < 4; ++w)
            if (const float share = skin.weights[i].shares[w]; share > 0)
                moved += poses[skin.weights[i].bones[w]] * skin.bindPoses[skin.weights[i].bones[w]] * share;
        still->positions[i] = Vec3(moved * Vec4(skin.positions[i], 1));
        if (!skin.normals.empty()) still->normals[i] = Normalized(Vec3(moved * Vec4(skin.normals[i], 0)));
    }
    still->weights.clear();
    still->bindPoses.clear();
    still->Changed();
    return still;
}

const Driver &DriverLike(PersonRole role, int face) {
    static std::map<std::pair<PersonRole, int>, Driver> all;
    Driver &driver = all[{role, face}];
    if (driver.mesh) return driver;
    Random random(static_cast<std::uint64_t>(face) * 31 + static_cast<std::uint64_t>(role) + 1);
    const PersonLook look = LookOf(role, random);
    const PersonBody body = MakeBody(look);
    driver.mesh = Freeze(*body.far, PosesOf(*SeatClips(look.build).front(), Skeleton::Of(look.build)));
    driver.material = std::make_shared<Material>(Material::Kind::Lit, colors::White, body.picture);
    return driver;
}

}

SceneObject &SeatDriver(SceneObject &seat, PersonRole role) {
    static int next = 0;
    const Driver &driver = DriverLike(role, next++ % Faces);
    SceneObject &object = seat.AddChild("Driver");
    object.Add<MeshRenderer>([&](MeshRenderer &renderer) {
        renderer.mesh = driver.mesh;
        renderer.materials = {driver.material};
        renderer.castsShadow = false;
    });
    object.SetActive(false);
    return object;
}

}
