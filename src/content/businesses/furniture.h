#pragma once

#include "content/businesses/decor.h"

/// Furniture that several businesses share. All stands where the decor's frame is, unless a fitting is given.
namespace content {

constexpr Color SteelGrey{0.62f, 0.65f, 0.70f}, DarkGrey{0.17f, 0.18f, 0.21f}, Brass{0.94f, 0.74f, 0.36f},
    WarmLight{1.0f, 0.88f, 0.70f}, ColdLight{0.88f, 0.94f, 1.0f};
constexpr Tone Steel{SteelGrey, Picture::Plain, Stuff::Polished}, BrassTone{Brass, Picture::Plain, Stuff::Polished},
    Dark{DarkGrey}, Lit{{1.0f, 0.96f, 0.88f}, Picture::Plain, Stuff::Glowing};

/// Calls it for each piece of that letter, standing on it, with half its size. The answer is how many there are.
int ForEach(Decor &decor, char kind, const std::function<void(Vec2 half, int number)> &build);

/// A counter as long as its letters, closed towards its neighbours. Gives back its ends.
Vec2 Counter(Decor &decor, Vec2 half, Tone body, Tone top, float height = 1.02f);
void Till(Decor &decor, Vec3 place);
void Monitor(Decor &decor, Vec3 place, float turned = 180, Picture picture = Picture::Screen);
void Chair(Decor &decor, Vec3 place, float turned, Color color);
void Stool(Decor &decor, Vec3 place, Color color, float height = 0.72f);
void Desk(Decor &decor, Vec2 half, Color wood, Color legs); // with screen, papers and chair
void DeskLamp(Decor &decor, Vec3 place, Color shade);
void Cabinet(Decor &decor, Vec2 half, Color color, Picture picture, float height = 1.9f, float deep = 0.5f);
void Sofa(Decor &decor, Vec2 half, Color color);
void Bench(Decor &decor, Vec2 half, Color seat);
void Palm(Decor &decor, Color pot);
void Pillar(Decor &decor, float radius, Tone shaft, Tone ends, int sides = 14);
/// Bars all round, for a bench and who must wait on it.
void Cage(Decor &decor, Vec2 half);
void Safe(Decor &decor, Vec2 half);
void CeilingCamera(Decor &decor, float column, float row, float turned);
/// A round security mirror under the ceiling.
void Mirror(Decor &decor, float column, float row, float turned);
/// The steel frame round a vault's door.
void VaultFrame(Decor &decor, Tone steel, Tone trim);

/// A lamp for every three letters of every room: the fixture and its light.
void HangLamps(Decor &decor, const std::function<void(float column, float row)> &hang, int step = 3);
/// A tube under the ceiling, along the rooms.
void Tube(Decor &decor, float column, float row, Color light, float strength, float range, float turned = 0);
/// A glowing ball on a rod.
void Globe(Decor &decor, float column, float row, Color light, float strength, float range);
/// A flat round lamp in the ceiling that lights what is below.
void Spot(Decor &decor, float column, float row, Color light, float strength, float cone, float range = 6);

}
