#pragma once

#include "core/game.h"
#include "engine/mesh.h"

namespace content::weapons {

using namespace engine;
using namespace game;

/// How the right hand and the shoulder take it.
enum class Hold { None, Pistol, Short, Rifle, Pump, Ball, Cuffs };
/// How the left hand helps: round the right one, under the barrel, round a grip of its own, or not at all.
enum class Support { None, Cup, Under, Upright };

/// One weapon. The right palm closes round the origin, forward is z.
struct Model {
    struct Part { // moves by itself: "Slide", "Bolt", "Magazine", "Pump", "Drum", "Pin", "Lever", "Shell"
        std::string name;
        std::shared_ptr<const Mesh> mesh;
        Vec3 pivot = Zero;
    };
    Hold hold = Hold::None;
    std::shared_ptr<const Mesh> body; // none when all of it moves
    std::vector<Part> parts;
    Support supported = Support::None;
    Vec3 support = Zero; // what the left palm closes round or carries
    Vec3 muzzle = Zero;
    Vec3 port = Zero;     // where shells come out
    float barrel = 0.06f; // height of the barrel over the right palm

    const Part *Find(std::string_view name) const;
};

const Model &ModelOf(int weapon); // made at the first call; empty for bare hands
/// As others carry it: one piece, but for its shells and its pump. Like the model, made by whoever asks first.
std::shared_ptr<Mesh> InOnePiece(int weapon);
std::shared_ptr<Material> Metal(); // all weapons' surface
/// The whole weapon with its parts in place, turned for a picture from its right side with the muzzle to the right.
std::vector<std::pair<std::shared_ptr<const Mesh>, Mat4>> ForPicture(int weapon, float turn = 0);

}
