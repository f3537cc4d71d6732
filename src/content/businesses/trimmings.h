#pragma once

#include "content/businesses/furniture.h"

/// What hangs on bare walls and stands before them. Each is built where the decor's frame is: the wall at z 0, its room
/// towards -z.
namespace content {

struct Trimming {
    float wide;  // metres that it takes
    bool stands; // on the floor, and in the way
    std::function<void(Decor &)> build;
};

Trimming Framed(Picture picture, Vec2 size, Tone frame, bool lamp = false);
Trimming Sheet(Picture picture, Vec2 size); // pinned to the wall
Trimming Extinguisher();
Trimming WallClock();
Trimming FuseBox();
Trimming Pipes();
Trimming Sconce(Color light, Tone metal);
Trimming CagedLamp(Color light);
Trimming Alcove(bool necklace, Color gem, Tone frame, Color velvet);

Trimming PottedPlant(Tone pot);
Trimming Bin(Tone metal);
Trimming WaterCooler();
Trimming Cartons();
Trimming FilingCabinet(Color color);

/// Hangs and puts them in turn wherever a wall is free for long: nothing is drawn before it, no door is near, and
/// nobody's place. To be called when all else stands; the answer is none for rooms that stay as they are.
using Trimmings = std::vector<Trimming>;
void TrimWalls(Decor &decor, const std::function<const Trimmings *(float column, float row)> &trimmingsAt);

}
