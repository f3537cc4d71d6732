#pragma once

#include "core/game.h"

#include <string>
#include <vector>

namespace content {

using namespace game;

/// What a four-wheeled vehicle looks like. Metres; x from the middle, y from the road, z forward from half-way between
/// the axles.
struct CarLook {
    enum class Livery { Plain, Police, Swat, Taxi, Ambulance, FireTruck };
    enum class Back { Boot, Bed, Box }; // behind the cabin: closed, open, or a box as high as `boxHeight`

    // Outline
    float width = 1.80f, clearance = 0.19f;
    float front = 2.30f, rear = -2.30f;
    float frontAxle = 1.38f, rearAxle = -1.36f;
    float wheelRadius = 0.33f, wheelWidth = 0.23f, archGap = 0.05f;

    // The middle line of the top, from the front to the rear
    float noseHeight = 0.74f;
    float screenFoot = 0.88f, screenFootHeight = 0.97f; // where the windscreen stands
    float screenHead = 0.10f, roofHeight = 1.43f;       // where it meets the roof
    float roofEnd = -0.85f, roofDrop = 0.03f;
    float rearScreenFoot = -1.55f, deckHeight = 1.03f; // where the rear window ends
    float tailHeight = 0.99f;
    float boxHeight = 0;

    // How round it is
    float shoulder = 0.045f;                    // height of the rounded edge of bonnet and boot
    float lean = 0.30f;                         // of the side windows inwards, metres each metre up
    float noseTaper = 0.10f, tailTaper = 0.07f; // share of the width lost towards the ends
    float noseBow = 0.16f, tailBow = 0.09f;     // how far the middle stands before the corners
    float noseRake = 0.10f, tailRake = 0.05f;   // how far the upper edge stands back
    float flare = 0.022f;                       // of the wheel arches

    std::vector<Vec2> panes;      // side windows: front and rear end
    std::vector<float> doorEdges; // lines between the doors

    // Inside
    std::vector<float> seatRows;                // two seats in each
    float seatSide = 0.37f, seatHeight = 0.44f; // top of the cushion
    Color cloth{0.20f, 0.20f, 0.22f};

    // Dress
    Livery livery = Livery::Plain;
    Back back = Back::Boot;
    int grille = 3; // slats; 0 for an electric car's closed face
    int spokes = 5;
    Color rim{0.66f, 0.68f, 0.71f};
    bool spoiler = false, roofRails = false, plasticSills = false, bullBar = false, stripes = false, darkTail = false,
         exhausts = true;
    std::string plate = "TV 0000";
};

}
