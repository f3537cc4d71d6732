#pragma once

#include "content/city/city.h"
#include "core/game.h"

/// What the props of the businesses are made of.
namespace content {

using namespace game;

constexpr float SafeHalfDepth = 0.45f, SafeDoorWidth = 0.92f, SafeDoorHeight = 1.02f; // metres
constexpr float TillHeight = 1.05f; // of a drawer's floor, just above the counter

/// A piece that robberies take by the number of the business and its own.
SceneObject &AddElement(
    SceneObject &parent, const city::OpenBuilding &open, int element, const char *name, Vec3 position, Quat rotation);
MeshRenderer &AddLook(SceneObject &object, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material);
SoundSource &AddSound(SceneObject &object, ClipPtr clip, bool loop, float farthest);

std::shared_ptr<Material> Metal();
std::shared_ptr<Material> Plain();
/// Running code on the left half; the right half has the two pictures between which a console blinks.
std::shared_ptr<Material> CodeScreen();

// Money. The place is the middle of what it lies on.
void AddBundles(Mesh &mesh, Vec3 place, int high, city::Dice &dice); // a stack of banded notes
void AddGoldBar(Mesh &mesh, Vec3 place);
void AddNote(Mesh &mesh, Vec3 place, city::Dice &dice); // lies flat, turned anyhow

// The larger sets of props
void AddVault(SceneObject &parent, const city::OpenBuilding &open, int first);
void AddEvidence(SceneObject &parent, const city::OpenBuilding &open, int first);

}
