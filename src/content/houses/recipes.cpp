/*
 * Turns a model number into a description (recipe, size and low corner) and that description into
 * a shape. The table of number ranges is unrolled once into an array with one entry per number,
 * which KindOf indexes. MakeShape looks only at the recipe to choose one of six makers, which gets
 * the whole description and fills in the shape. LampsOf goes through both steps to find the lights
 * of a model, and remembers the answer, because MakeShape keeps nothing and builds the shape anew
 * at each call.
 */
#include "content/houses/recipes.h"

#include <array>
#include <map>

namespace content::houses {

namespace {

// One line of the table: a run of neighbouring model numbers that share recipe, size and low
// corner. Models that look alike but start at another corner need rows of their own: walls 15 and
// 17 are both 1.23 by 2.87 by .123, but 15 begins at x = 0 and 17 at x = -1.23. Swapping the two
// would shift a wall by its whole length wherever a layout places it.
struct Row {
    // Both ends belong to the run, so a single model has the same number twice. {59, 60} stands
    // for two windows and {237, 256} for twenty toys. A row whose last is below its first would
    // describe no model at all, since the loop in KindOf would not run.
    int first, last;
    // Picks the maker in MakeShape, and through LampsOf also decides whether the model can shine.
    // MissingHalf knows a plant by it too, so another recipe for 293 to 299 would leave those
    // without a pot.
    Recipe recipe;
    // The low corner is in the model's own coordinates and so fixes where its origin lies. Plate 1
    // is .123 thick and starts at y = -.123, so its top is at height 0; clothes 134 start at -1.25
    // and hang down from the origin. For building parts size runs along x, y and z: stairs 0 are
    // 4.92 long and start at x = -2.46. Many other rows give width, height and depth, with the
    // width along z: cabinet 97 is .5 wide and starts at z = -.25, half of that. Check which one
    // applies before adding low and size.
    Vec3 size, low;
};

// Scaled up by the houses that use them, some of these are small
const Row rows[]{
    {0, 0, Recipe::Stairs, {4.92f, 3.116f, 1.64f}, {-2.46f, -1.558f, -.82f}},
    {1, 1, Recipe::Plate, {1.64f, .123f, 2.05f}, {-1.64f, -.123f, 0}},
    {2, 2, Recipe::Plate, {1.64f, .123f, 3.28f}, {-1.64f, -.123f, 0}},
    {3, 3, Recipe::Plate, {1.23f, .123f, 2.05f}, {-1.23f, -.123f, 0}},
    {4, 4, Recipe::Plate, {3.28f, .123f, 1.23f}, {0, -.123f, 0}},
    {5, 5, Recipe::Plate, {1.64f, .123f, 3.28f}, {-1.64f, -.123f, 0}},
    {6, 6, Recipe::Plate, {2.05f, .123f, 2.87f}, {-2.05f, -.123f, 0}},
    {7, 7, Recipe::Plate, {2.46f, .123f, 2.87f}, {-2.46f, -.123f, 0}},
    {8, 8, Recipe::Plate, {2.05f, .123f, 2.46f}, {-2.05f, -.123f, 0}},
    {9, 9, Recipe::Plate, {2.87f, .123f, 2.87f}, {-2.87f, -.123f, 0}},
    {10, 10, Recipe::Plate, {2.46f, .123f, 2.46f}, {-2.46f, -.123f, 0}},
    {11, 11, Recipe::Plate, {3.28f, .123f, 2.87f}, {-3.28f, -.123f, 0}},
    {12, 12, Recipe::Plate, {3.28f, .123f, 2.46f}, {-3.28f, -.123f, -2.46f}},
    {13, 13, Recipe::Plate, {3.28f, .123f, 3.28f}, {0, -.123f, -3.28f}},
    {14, 14, Recipe::Wall, {.41f, 2.87f, .123f}, {0, 0, -.123f}},
    {15, 15, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {16, 16, Recipe::Wall, {2.05f, 2.87f, .123f}, {0, 0, -.123f}},
    {17, 17, Recipe::Wall, {1.23f, 2.87f, .123f}, {-1.23f, 0, -.123f}},
    {18, 18, Recipe::Wall, {1.845f, 2.87f, .123f}, {0, 0, -.123f}},
    {19, 19, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {20, 20, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {21, 21, Recipe::Wall, {1.435f, 2.87f, .123f}, {-1.435f, 0, -.123f}},
    {22, 22, Recipe::Wall, {2.46f, 2.87f, .123f}, {-2.46f, 0, -.123f}},
    {23, 23, Recipe::Wall, {1.435f, 2.87f, .123f}, {-1.435f, 0, -.123f}},
    {24, 24, Recipe::Wall, {3.28f, 2.87f, .123f}, {0, 0, -.123f}},
    {25, 25, Recipe::Wall, {.41f, 2.87f, .123f}, {-.205f, 0, -.123f}},
    {26, 26, Recipe::Plate, {1.23f, .123f, .246f}, {0, -.123f, -.246f}},
    {27, 27, Recipe::Wall, {1.23f, 2.87f, .123f}, {-1.23f, 0, -.123f}},
    {28, 28, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {29, 29, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {30, 30, Recipe::Wall, {2.05f, 2.87f, .123f}, {-2.05f, 0, -.123f}},
    {31, 31, Recipe::Wall, {3.28f, 2.87f, .123f}, {-1.64f, 0, -.123f}},
    {32, 32, Recipe::Plate, {2.46f, .246f, .123f}, {0, 0, -.123f}},
    {33, 33, Recipe::Plate, {3.28f, .123f, 1.23f}, {0, -.123f, 0}},
    {34, 34, Recipe::Plate, {3.28f, .123f, 2.46f}, {0, -.123f, 0}},
    {35, 35, Recipe::Plate, {3.28f, .123f, 2.87f}, {0, -.123f, -2.87f}},
    {36, 36, Recipe::Plate, {3.28f, .123f, 3.28f}, {0, -.123f, -3.28f}},
    {37, 37, Recipe::Plate, {2.05f, .123f, 2.87f}, {-2.05f, -.123f, 0}},
    {38, 38, Recipe::Plate, {2.46f, .123f, 2.87f}, {-2.46f, -.123f, 0}},
    {39, 39, Recipe::Plate, {1.64f, .123f, 2.46f}, {-1.64f, -.123f, 0}},
    {40, 40, Recipe::Plate, {2.05f, .123f, 2.46f}, {-2.05f, -.123f, 0}},
    {41, 41, Recipe::Plate, {2.46f, .123f, 2.46f}, {-2.46f, -.123f, 0}},
    {42, 42, Recipe::Plate, {1.23f, .246f, 2.46f}, {-1.23f, 0, 0}},
    {43, 43, Recipe::Plate, {.82f, .246f, 2.46f}, {-.82f, 0, 0}},
    {44, 44, Recipe::Plate, {2.05f, .123f, 2.05f}, {-2.05f, -.123f, 0}},
    {45, 45, Recipe::Plate, {2.46f, .123f, 2.05f}, {-2.46f, -.123f, 0}},
    {46, 46, Recipe::Plate, {2.05f, .123f, 2.05f}, {-2.05f, -.123f, 0}},
    {47, 47, Recipe::Plate, {2.46f, .123f, 2.05f}, {-2.46f, -.123f, 0}},
    {48, 48, Recipe::Plate, {3.28f, .123f, 2.87f}, {0, -.123f, 0}},
    {49, 49, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {50, 50, Recipe::Plate, {1.23f, .123f, .123f}, {-1.23f, -.123f, -.123f}},
    {51, 51, Recipe::Wall, {.205f, 2.87f, .123f}, {0, 0, -.123f}},
    {52, 52, Recipe::Wall, {1.23f, 2.87f, .123f}, {-1.23f, 0, -.123f}},
    {53, 53, Recipe::Wall, {.41f, 2.87f, .123f}, {0, 0, -.123f}},
    {54, 54, Recipe::Wall, {1.435f, 2.87f, .123f}, {0, 0, -.123f}},
    {55, 55, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {56, 56, Recipe::Wall, {1.435f, 2.87f, .123f}, {0, 0, -.123f}},
    {57, 57, Recipe::Wall, {1.845f, 2.87f, .123f}, {0, 0, -.123f}},
    {58, 58, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {59, 60, Recipe::Window, {1.02f, 1.3f, .1f}, {-1.02f, 0, -.05f}},
    {61, 61, Recipe::Window, {1.86f, 1.3f, .1f}, {-1.86f, 0, -.05f}},
    {62, 66, Recipe::Window, {1.02f, 1.3f, .1f}, {-1.02f, 0, -.05f}},
    {67, 67, Recipe::Window, {1.86f, 1.3f, .1f}, {-1.86f, 0, -.05f}},
    {68, 68, Recipe::Window, {1.38f, 1.37f, .1f}, {-1.38f, 0, -.05f}},
    {69, 69, Recipe::Window, {.69f, 1.73f, .1f}, {-.69f, 0, -.05f}},
    {70, 70, Recipe::Window, {1.02f, 1.9f, .1f}, {-1.02f, 0, -.05f}},
    {71, 71, Recipe::Window, {1.02f, 1.3f, .1f}, {-1.02f, 0, -.05f}},
    {72, 72, Recipe::Window, {.93f, 1.3f, .1f}, {-.93f, 0, -.05f}},
    {73, 75, Recipe::Window, {1.02f, 1.3f, .1f}, {-1.02f, 0, -.05f}},
    {76, 76, Recipe::Window, {1.07f, 1.3f, .1f}, {-1.07f, 0, -.05f}},
    {77, 77, Recipe::Window, {1.86f, 1.3f, .1f}, {-1.86f, 0, -.05f}},
    {78, 78, Recipe::Window, {.69f, 1.37f, .1f}, {-.69f, 0, -.05f}},
    {79, 79, Recipe::Window, {2.05f, 1.73f, .1f}, {-2.05f, 0, -.05f}},
    {80, 80, Recipe::Window, {.82f, .5f, .1f}, {-.82f, 0, -.05f}},
    {81, 84, Recipe::Door, {1.024f, 2.25f, .06f}, {0, 0, -.03f}},
    {85, 85, Recipe::Door, {1.024f, 2.25f, .08f}, {0, 0, -.04f}},
    {86, 86, Recipe::Door, {1.024f, 2.25f, .06f}, {0, 0, -.03f}},
    {87, 94, Recipe::Door, {2.05f, 2.25f, .08f}, {0, 0, -.04f}},
    {95, 95, Recipe::Plate, {2.05f, .123f, .246f}, {0, -.123f, -.123f}},
    {96, 96, Recipe::Rail, {.6f, 1.2f, .1f}, {0, -.6f, -.3f}},
    {97, 97, Recipe::Cabinet, {.5f, 1.9f, .4f}, {0, 0, -.25f}},
    {98, 98, Recipe::Cabinet, {.8f, .8f, .4f}, {0, 0, -.4f}},
    {99, 99, Recipe::Shelf, {.6f, .15f, .2f}, {0, -.075f, -.3f}},
    {100, 100, Recipe::Cabinet, {.6f, .7f, .2f}, {0, -.35f, -.3f}},
    {101, 101, Recipe::Appliance, {.75f, 1, .7f}, {0, 0, -.375f}},
    {102, 102, Recipe::Rail, {.7f, .08f, .12f}, {0, -.04f, -.35f}},
    {103, 103, Recipe::Rail, {.6f, 1.5f, .12f}, {0, -.75f, -.3f}},
    {104, 104, Recipe::Chair, {.4f, .5f, .4f}, {-.2f, 0, -.2f}},
    {105, 105, Recipe::Bath, {.7f, .4f, .4f}, {-.2f, -.2f, -.35f}},
    {106, 106, Recipe::Picture, {.7f, .9f, .04f}, {0, -.45f, -.35f}},
    {107, 108, Recipe::Toilet, {.45f, .92f, .75f}, {0, -.46f, -.225f}},
    {109, 109, Recipe::Bath, {2.1f, 2.52f, 1.06f}, {-.53f, -1.261f, -1.05f}},
    {110, 110, Recipe::Bath, {1.9f, .65f, .85f}, {-.425f, 0, -.95f}},
    {111, 111, Recipe::Bed, {1.2f, 1.1f, 2.2f}, {-1.1f, -.55f, -.6f}},
    {112, 112, Recipe::Bed, {1.7f, .86f, 2.2f}, {-1.1f, -.43f, -.85f}},
    {113, 113, Recipe::Bed, {2.1f, 1.2f, 2.3f}, {-1.15f, -.6f, -1.05f}},
    {114, 114, Recipe::Bed, {2.2f, 2.6f, 1.2f}, {-.6f, -1.3f, -1.1f}},
    {115, 115, Recipe::Chair, {.5f, .63f, .5f}, {-.25f, -.315f, -.25f}},
    {116, 116, Recipe::Chair, {.45f, 1.1f, .5f}, {-.25f, 0, -.225f}},
    {117, 117, Recipe::Chair, {.7f, 1.05f, .7f}, {-.35f, 0, -.35f}},
    {118, 118, Recipe::Chair, {.6f, 1.554f, .6f}, {-.3f, -.777f, -.3f}},
    {119, 119, Recipe::Chair, {.6f, 1.3f, .6f}, {-.3f, -.56f, -.3f}},
    {120, 120, Recipe::Chair, {.6f, 1, .6f}, {-.3f, 0, -.3f}},
    {121, 122, Recipe::Chair, {.7f, 1.15f, .7f}, {-.35f, 0, -.35f}},
    {123, 123, Recipe::Cabinet, {1.13f, 2.4f, .62f}, {0, 0, 0}},
    {124, 124, Recipe::Cabinet, {1.8f, 2.43f, .66f}, {0, 0, 0}},
    {125, 125, Recipe::Cabinet, {2.7f, 2.43f, .66f}, {0, 0, 0}},
    {126, 126, Recipe::Cabinet, {1.12f, 2.4f, .5f}, {-.25f, -1.2f, -.56f}},
    {127, 127, Recipe::Cabinet, {.59f, 2.4f, .5f}, {0, 0, 0}},
    {128, 128, Recipe::Cabinet, {.59f, 1.2f, .5f}, {0, 0, 0}},
    {129, 129, Recipe::Cabinet, {.6f, .56f, .4f}, {0, 0, 0}},
    {130, 130, Recipe::Cabinet, {.54f, .355f, .45f}, {0, 0, 0}},
    {131, 131, Recipe::Cabinet, {.86f, .355f, .42f}, {0, 0, -.13f}},
    {132, 132, Recipe::Cabinet, {3.4f, .7f, .5f}, {0, 0, 0}},
    {133, 133, Recipe::Cabinet, {1.2f, 2.2f, .6f}, {0, 0, 0}},
    {134, 135, Recipe::Clothes, {.4f, 1.25f, .55f}, {-.275f, -1.25f, -.2f}},
    {136, 137, Recipe::Clothes, {.5f, 1.45f, .55f}, {-.275f, -1.45f, -.25f}},
    {138, 138, Recipe::Sofa, {.7f, .45f, .95f}, {-.475f, -.225f, -.35f}},
    {139, 139, Recipe::Sofa, {1.9f, .92f, .95f}, {-.475f, -.46f, -.95f}},
    {140, 140, Recipe::Sofa, {2.3f, .8f, .95f}, {-.475f, -.4f, -1.15f}},
    {141, 141, Recipe::Sofa, {1.1f, .8f, .95f}, {-.475f, -.4f, -.55f}},
    {142, 142, Recipe::Sofa, {2.6f, 1.03f, 1.7f}, {-.85f, -.515f, -1.3f}},
    {143, 143, Recipe::Sofa, {2, 1.03f, .95f}, {-.475f, -.515f, -1}},
    {144, 144, Recipe::Sofa, {2.3f, 1.14f, .95f}, {-.475f, -.57f, -1.15f}},
    {145, 145, Recipe::Sofa, {1.1f, 1.13f, .95f}, {-.475f, -.565f, -.55f}},
    {146, 146, Recipe::Sofa, {2.3f, 1.01f, .95f}, {-.475f, -.505f, -1.15f}},
    {147, 147, Recipe::Sofa, {1.1f, 1.01f, .95f}, {-.475f, -.505f, -.55f}},
    {148, 148, Recipe::Sofa, {2.2f, .9f, .95f}, {-.475f, -.45f, -1.1f}},
    {149, 149, Recipe::Table, {1.2f, .95f, .6f}, {-.3f, -.475f, -.6f}},
    {150, 150, Recipe::Desk, {2.1f, 1.012f, .8f}, {-.405f, -.506f, -1.05f}},
    {151, 151, Recipe::Desk, {1.9f, .892f, .8f}, {-.43f, -.446f, -.95f}},
    {152, 152, Recipe::Table, {1.6f, .986f, .75f}, {-.375f, -.493f, -.8f}},
    {153, 153, Recipe::Desk, {2.2f, .946f, .85f}, {-.42f, -.473f, -1.1f}},
    {154, 154, Recipe::Desk, {1.5f, .95f, .75f}, {-.4f, -.475f, -.78f}},
    {155, 156, Recipe::Appliance, {.92f, 1.115f, .65f}, {0, 0, -.46f}},
    {157, 158, Recipe::Appliance, {.6f, 1.115f, .65f}, {0, 0, -.3f}},
    {159, 159, Recipe::Appliance, {.9f, 1.9f, .72f}, {0, 0, 0}},
    {160, 160, Recipe::Cabinet, {3.39f, 1.39f, .8f}, {-.575f, -.812f, -1.695f}},
    {161, 161, Recipe::Cabinet, {1.72f, 1.39f, .8f}, {-.575f, -.812f, -1.72f}},
    {162, 162, Recipe::Cabinet, {2.9f, 1.09f, .72f}, {-.36f, -.545f, -1.45f}},
    {163, 163, Recipe::Cabinet, {1.72f, 1.09f, .72f}, {-.36f, -.545f, -1.72f}},
    {164, 164, Recipe::Cabinet, {2.5f, 1.39f, .8f}, {0, 0, 0}},
    {165, 165, Recipe::Cabinet, {1.64f, 1.39f, .8f}, {0, 0, 0}},
    {166, 166, Recipe::Cabinet, {1.72f, 1.39f, 1.17f}, {0, 0, 0}},
    {167, 167, Recipe::Cabinet, {2.7f, 1.09f, .72f}, {-.36f, -.545f, -1.35f}},
    {168, 168, Recipe::Cabinet, {1.72f, 1.09f, .72f}, {-.36f, -.545f, -1.72f}},
    {169, 169, Recipe::Appliance, {.55f, .33f, .42f}, {-.21f, 0, -.275f}},
    {170, 170, Recipe::Appliance, {.3f, .4f, .25f}, {-.125f, 0, -.15f}},
    {171, 171, Recipe::Turned, {.3f, .07f, .5f}, {-.25f, -.035f, -.15f}},
    {172, 172, Recipe::Turned, {.3f, .22f, .3f}, {-.15f, 0, -.15f}},
    {173, 173, Recipe::Turned, {.08f, .2f, .08f}, {-.04f, 0, -.04f}},
    {174, 174, Recipe::Turned, {.3f, .22f, .3f}, {-.15f, 0, -.15f}},
    {175, 175, Recipe::Turned, {.085f, .32f, .085f}, {-.043f, 0, -.043f}},
    {176, 177, Recipe::Device, {.05f, .32f, .03f}, {-.015f, -.16f, -.025f}},
    {178, 178, Recipe::Box, {.14f, .25f, .2f}, {-.1f, 0, -.07f}},
    {179, 179, Recipe::Turned, {.2f, .26f, .24f}, {-.12f, 0, -.1f}},
    {180, 180, Recipe::Turned, {.36f, .26f, .3f}, {-.15f, 0, -.18f}},
    {181, 181, Recipe::Appliance, {.28f, .38f, .35f}, {-.175f, 0, -.14f}},
    {182, 182, Recipe::Appliance, {.3f, .22f, .2f}, {-.1f, 0, -.15f}},
    {183, 183, Recipe::Box, {.42f, .22f, .28f}, {-.14f, 0, -.21f}},
    {184, 184, Recipe::Turned, {.2f, .2f, .2f}, {-.1f, 0, -.1f}},
    {185, 185, Recipe::Appliance, {.3f, .22f, .2f}, {-.1f, 0, -.15f}},
    {186, 186, Recipe::Turned, {.08f, .2f, .08f}, {-.04f, 0, -.04f}},
    {187, 187, Recipe::Turned, {.085f, .32f, .085f}, {-.043f, 0, -.043f}},
    {188, 188, Recipe::Turned, {.1f, .36f, .1f}, {-.05f, 0, -.05f}},
    {189, 189, Recipe::Turned, {.085f, .32f, .085f}, {-.043f, 0, -.043f}},
    {190, 190, Recipe::Cabinet, {3.5f, 1.51f, 1.27f}, {-.635f, -.755f, -1.75f}},
    {191, 191, Recipe::Cabinet, {1.17f, 1.39f, 1.72f}, {0, 0, 0}},
    {192, 192, Recipe::Shelf, {2.5f, 2, .5f}, {0, 0, -1.25f}},
    {193, 196, Recipe::Lamp, {.8f, .75f, .8f}, {-.4f, -.375f, -.4f}},
    {197, 199, Recipe::Shelf, {.45f, .25f, .35f}, {-.175f, 0, -.225f}},
    {200, 202, Recipe::Screen, {.75f, .52f, .2f}, {-.1f, 0, -.375f}},
    {203, 204, Recipe::Screen, {.38f, .26f, .28f}, {-.14f, 0, -.19f}},
    {205, 205, Recipe::Appliance, {.5f, .3f, .4f}, {-.2f, 0, -.25f}},
    {206, 206, Recipe::Device, {.2f, .35f, .22f}, {-.11f, 0, -.1f}},
    {207, 212, Recipe::Cloth, {.6f, .16f, .42f}, {-.21f, -.08f, -.3f}},
    {213, 214, Recipe::Shelf, {.8f, 1.9f, .35f}, {0, 0, -.4f}},
    {215, 216, Recipe::Shelf, {.95f, 1.8f, .45f}, {0, 0, 0}},
    {217, 217, Recipe::Shelf, {.9f, .313f, .35f}, {0, 0, -.45f}},
    {218, 218, Recipe::Shelf, {.9f, .61f, .35f}, {0, 0, 0}},
    {219, 226, Recipe::Book, {.066f, .3f, .22f}, {-.11f, -.15f, -.033f}},
    {227, 232, Recipe::Book, {.05f, .45f, .34f}, {-.17f, -.225f, -.025f}},
    {233, 236, Recipe::Book, {.16f, .28f, .2f}, {-.1f, -.14f, 0}},
    {237, 256, Recipe::Toy, {.24f, .24f, .24f}, {-.12f, -.12f, -.12f}},
    {257, 262, Recipe::WallPlate, {.5f, .5f, .01f}, {0, -.25f, -.25f}},
    {263, 265, Recipe::Toy, {.16f, .05f, .11f}, {-.055f, 0, -.08f}},
    {266, 270, Recipe::Lamp, {.5f, .16f, .5f}, {-.25f, 0, -.25f}},
    {271, 271, Recipe::Turned, {.13f, .26f, .13f}, {-.065f, -.13f, -.065f}},
    {272, 279, Recipe::Cloth, {.3f, .15f, .24f}, {-.12f, -.075f, -.15f}},
    {280, 281, Recipe::Turned, {.09f, .135f, .09f}, {-.045f, -.068f, -.045f}},
    {282, 282, Recipe::Device, {.2f, .09f, .18f}, {-.09f, 0, -.1f}},
    {283, 283, Recipe::Device, {.45f, .03f, .16f}, {-.08f, 0, -.225f}},
    {284, 284, Recipe::Device, {.07f, .035f, .11f}, {-.055f, 0, -.035f}},
    {285, 287, Recipe::Picture, {.2f, .26f, .06f}, {-.03f, 0, -.1f}},
    {288, 288, Recipe::Device, {.14f, .068f, .08f}, {-.04f, -.034f, -.07f}},
    {289, 289, Recipe::Appliance, {.22f, .54f, .5f}, {-.25f, -.27f, -.11f}},
    {290, 290, Recipe::Appliance, {.3f, .45f, .25f}, {-.125f, 0, -.15f}},
    {291, 291, Recipe::Picture, {.4f, .5f, .03f}, {0, -.14f, -.2f}},
    {292, 292, Recipe::Picture, {.5f, .4f, .03f}, {0, 0, -.25f}},
    {293, 299, Recipe::Plant, {.6f, .8f, .6f}, {-.3f, 0, -.3f}},
    {300, 300, Recipe::Turned, {.08f, .16f, .08f}, {-.04f, 0, -.04f}},
    {301, 301, Recipe::Cloth, {.4f, .12f, .12f}, {-.06f, -.06f, -.2f}},
    {302, 302, Recipe::Turned, {.09f, .12f, .09f}, {-.045f, 0, -.045f}},
    {303, 303, Recipe::Turned, {.16f, .29f, .16f}, {-.08f, 0, -.08f}},
    {304, 309, Recipe::Box, {.24f, .09f, .18f}, {-.09f, -.045f, -.12f}},
    {310, 311, Recipe::WallPlate, {.16f, .09f, .02f}, {0, -.045f, -.08f}},
    {312, 312, Recipe::Table, {1.25f, .93f, .95f}, {-.475f, 0, -.625f}},
    {313, 314, Recipe::Table, {1.2f, .36f, .7f}, {-.35f, 0, -.6f}},
    {315, 315, Recipe::Table, {.9f, .93f, .9f}, {-.45f, 0, -.45f}},
    {316, 317, Recipe::Table, {1.2f, .36f, .7f}, {-.35f, 0, -.6f}},
    {318, 318, Recipe::Table, {.55f, .776f, .55f}, {-.275f, -.388f, -.275f}},
    {319, 319, Recipe::Cabinet, {1.4f, .45f, .45f}, {-.225f, 0, -.7f}},
    {320, 320, Recipe::Table, {.4f, .6f, .4f}, {-.2f, 0, -.2f}},
    {321, 322, Recipe::Lamp, {.45f, .86f, .45f}, {-.225f, -.43f, -.225f}},
    {323, 323, Recipe::Box, {.2f, .2f, .12f}, {-.06f, 0, -.1f}},
    {324, 324, Recipe::Cloth, {.45f, 1.1f, .15f}, {0, -1.1f, -.225f}},
    {325, 325, Recipe::Rail, {.16f, .14f, .12f}, {0, -.07f, -.08f}},
    {326, 326, Recipe::Screen, {1.5f, .95f, .25f}, {-.125f, 0, -.75f}},
    {327, 327, Recipe::Appliance, {.4f, .09f, .3f}, {-.15f, -.045f, -.2f}},
    {328, 328, Recipe::Device, {.2f, .25f, .06f}, {-.03f, -.125f, -.1f}},
    {329, 329, Recipe::Shelf, {.8f, .04f, .25f}, {0, -.02f, -.4f}},
    {330, 331, Recipe::Shelf, {1.2f, .04f, .25f}, {0, -.02f, -.6f}},
    {332, 332, Recipe::Turned, {.5f, .65f, .5f}, {0, 0, -.25f}},
    {333, 338, Recipe::Cloth, {1.5f, 2.22f, .06f}, {0, -1.11f, -.75f}},
    {339, 346, Recipe::Curtain, {2.1f, 4, .2f}, {-.1f, -2, -1.05f}},
    {347, 349, Recipe::Rail, {2, .08f, .12f}, {-.06f, -.04f, -1}},
    {350, 352, Recipe::Picture, {1.4f, .9f, .04f}, {0, -.45f, -.7f}},
    {353, 360, Recipe::Picture, {.7f, .95f, .04f}, {0, -.475f, -.35f}},
    {361, 368, Recipe::Picture, {1.1f, .75f, .04f}, {0, -.375f, -.55f}},
    {369, 377, Recipe::Picture, {.8f, .8f, .04f}, {0, -.4f, -.4f}},
    {378, 381, Recipe::Picture, {1.6f, 1.1f, .04f}, {0, -.55f, -.8f}},
    {382, 386, Recipe::Cloth, {.45f, .7f, .06f}, {-.03f, -.7f, -.225f}},
    {387, 387, Recipe::Fireplace, {1.7f, 1.295f, .42f}, {0, 0, -.85f}},
    {388, 388, Recipe::Appliance, {.9f, 1.9f, .72f}, {0, 0, 0}},
    {389, 389, Recipe::Box, {.45f, .03f, .3f}, {-.15f, 0, -.225f}},
    {390, 390, Recipe::Turned, {.075f, .13f, .075f}, {-.037f, 0, -.037f}},
    {391, 391, Recipe::Turned, {.09f, .1f, .11f}, {-.055f, 0, -.045f}},
    {392, 392, Recipe::Turned, {.32f, .14f, .32f}, {-.16f, 0, -.16f}},
    {393, 394, Recipe::Turned, {.26f, .025f, .26f}, {-.13f, 0, -.13f}},
    {395, 395, Recipe::Appliance, {.9f, .575f, .6f}, {-.3f, -.287f, -.45f}},
    {396, 396, Recipe::WallPlate, {.2f, .28f, .04f}, {0, -.14f, -.02f}},
    {397, 397, Recipe::Plant, {.9f, 1.5f, .9f}, {-.45f, 0, -.45f}},
    {398, 399, Recipe::Box, {.3f, .4f, .2f}, {-.1f, 0, -.15f}},
    {400, 400, Recipe::WallPlate, {.09f, .09f, .02f}, {0, -.045f, -.01f}},
    {401, 401, Recipe::Book, {.21f, .013f, .29f}, {-.145f, 0, -.105f}},
    {402, 403, Recipe::Device, {.05f, .025f, .18f}, {-.09f, 0, -.025f}},
    {404, 404, Recipe::Turned, {.08f, .09f, .08f}, {-.04f, 0, -.04f}},
    {405, 405, Recipe::Device, {.05f, .025f, .18f}, {-.09f, 0, -.025f}},
    {406, 406, Recipe::Stairs, {.82f, .55f, 1.64f}, {-.41f, -.275f, -.82f}},
    {407, 418, Recipe::JewelCase, {.24f, .12f, .18f}, {-.09f, 0, -.12f}},
    {419, 419, Recipe::Money, {.24f, .12f, .18f}, {-.09f, 0, -.12f}},
    {420, 422, Recipe::JewelCase, {.24f, .12f, .18f}, {-.09f, 0, -.12f}},
    {423, 427, Recipe::Jewels, {.1f, .14f, .12f}, {-.06f, -.07f, -.05f}},
    {428, 428, Recipe::Money, {.34f, .12f, .16f}, {-.08f, -.06f, -.17f}},
    {429, 429, Recipe::Money, {.34f, .07f, .16f}, {-.08f, -.035f, -.17f}},
    {430, 430, Recipe::Safe, {.7f, 1.05f, .6f}, {-.3f, -.525f, -.35f}},
    {431, 434, Recipe::Safe, {.66f, 1.05f, .6f}, {-.3f, -.525f, -.33f}},
    {435, 435, Recipe::Safe, {.39f, .44f, .28f}, {-.14f, -.22f, -.195f}},
    {436, 436, Recipe::Screen, {1.9f, 1.1f, .12f}, {0, -.55f, -.95f}},
    {437, 438, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {439, 439, Recipe::Wall, {.41f, 2.87f, .123f}, {0, 0, -.123f}},
    {440, 440, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {441, 441, Recipe::Wall, {2.05f, 2.87f, .123f}, {0, 0, -.123f}},
    {442, 442, Recipe::Wall, {1.23f, 2.87f, .123f}, {-1.23f, 0, -.123f}},
    {443, 443, Recipe::Wall, {1.845f, 2.87f, .123f}, {0, 0, -.123f}},
    {444, 444, Recipe::Wall, {1.435f, 2.87f, .123f}, {0, 0, -.123f}},
    {445, 445, Recipe::Wall, {3.28f, 2.87f, .123f}, {0, 0, -.123f}},
    {446, 446, Recipe::Wall, {3.28f, 2.87f, .123f}, {-1.64f, 0, -.123f}},
    {447, 447, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {448, 448, Recipe::Wall, {1.435f, 2.87f, .123f}, {-1.435f, 0, -.123f}},
    {449, 449, Recipe::Wall, {2.46f, 2.87f, .123f}, {-2.46f, 0, -.123f}},
    {450, 451, Recipe::Wall, {1.435f, 2.87f, .123f}, {-1.435f, 0, -.123f}},
    {452, 452, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {453, 453, Recipe::Wall, {1.845f, 2.87f, .123f}, {0, 0, -.123f}},
    {454, 454, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {455, 455, Recipe::Wall, {.205f, 2.87f, .123f}, {0, 0, -.123f}},
    {456, 456, Recipe::Wall, {1.23f, 2.87f, .123f}, {-1.23f, 0, -.123f}},
    {457, 457, Recipe::Wall, {1.435f, 2.87f, .123f}, {0, 0, -.123f}},
    {458, 458, Recipe::Wall, {.41f, 2.87f, .123f}, {0, 0, -.123f}},
    {459, 459, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {460, 460, Recipe::Wall, {2.05f, 2.87f, .123f}, {-2.05f, 0, -.123f}},
    {461, 461, Recipe::Wall, {.41f, 2.87f, .123f}, {-.205f, 0, -.123f}},
    {462, 462, Recipe::Wall, {2.46f, 2.87f, .123f}, {0, 0, -.123f}},
    {463, 463, Recipe::Wall, {.205f, 2.87f, .123f}, {0, 0, -.123f}},
    {464, 464, Recipe::Plate, {2.46f, .246f, .123f}, {0, 0, -.123f}},
    {465, 465, Recipe::Wall, {1.23f, 2.87f, .123f}, {0, 0, -.123f}},
    {466, 466, Recipe::Stairs, {4.92f, 3.116f, 1.64f}, {-2.46f, -1.558f, -.82f}},
    {467, 467, Recipe::Stairs, {.82f, .55f, 1.64f}, {-.41f, -.275f, -.82f}},
    {468, 468, Recipe::Plate, {2.87f, .123f, 3.28f}, {-2.87f, -.123f, 0}},
    {469, 469, Recipe::Plate, {2.46f, .123f, 3.28f}, {-2.46f, -.123f, 0}},
    {470, 470, Recipe::Plate, {2.05f, .123f, 3.28f}, {-2.05f, -.123f, 0}},
    {471, 471, Recipe::Plate, {2.87f, .123f, 2.87f}, {-2.87f, -.123f, 0}},
    {472, 473, Recipe::Plate, {1.64f, .123f, 3.69f}, {-1.64f, -.123f, 0}},
    {474, 474, Recipe::Plate, {.82f, .123f, 2.87f}, {0, -.123f, 0}},
    {475, 476, Recipe::Wall, {2.87f, 2.87f, .123f}, {0, 0, -.123f}},
    {477, 478, Recipe::Wall, {1.64f, 2.87f, .123f}, {-1.64f, 0, -.123f}},
    {479, 480, Recipe::Wall, {.82f, 2.87f, .123f}, {0, 0, -.123f}},
    {481, 481, Recipe::Picture, {.7f, .9f, .04f}, {0, -.45f, -.35f}},
    {482, 482, Recipe::Table, {1.2f, .95f, 1.2f}, {-.6f, 0, 0}},
    {483, 484, Recipe::Device, {.3f, .42f, .3f}, {-.15f, 0, -.15f}},
    {485, 485, Recipe::Toy, {.2f, .8f, .12f}, {-.06f, -.4f, -.1f}},
    {486, 486, Recipe::Device, {.26f, .09f, .28f}, {-.14f, -.045f, -.13f}},
    {487, 487, Recipe::Turned, {.7f, .6f, .7f}, {-.35f, 0, -.35f}},
    {488, 488, Recipe::Shelf, {1, .9f, .5f}, {-.25f, -.45f, -.5f}},
    {489, 489, Recipe::Turned, {.25f, .16f, .25f}, {-.125f, 0, -.125f}},
    {490, 491, Recipe::Turned, {.3f, .35f, .3f}, {-.15f, 0, -.15f}},
    {492, 492, Recipe::Turned, {.2f, .18f, .2f}, {-.1f, 0, -.1f}},
    {493, 493, Recipe::Turned, {.22f, .25f, .22f}, {-.11f, 0, -.11f}},
    {494, 494, Recipe::Device, {.5f, .55f, .15f}, {0, 0, -.25f}},
    {495, 495, Recipe::Turned, {.11f, .1f, .11f}, {-.055f, -.05f, -.055f}},
    {496, 496, Recipe::Cabinet, {1.12f, 2.4f, .5f}, {-.25f, -1.2f, -.56f}},
    {497, 497, Recipe::Door, {2.05f, 2.25f, .08f}, {0, 0, -.04f}},
    {498, 498, Recipe::Door, {1.024f, 2.25f, .06f}, {0, 0, -.03f}},
    {499, 499, Recipe::Cabinet, {1, .9f, .45f}, {0, 0, -.5f}},
    {500, 500, Recipe::Picture, {1.08f, 1.06f, .05f}, {0, -.2f, -.54f}},
};

}

// Description of a model by its number. The result refers into an array that lives until the
// program ends and is not changed after it is built, so callers may keep the reference, as
// MissingHalf does while it works. Reading it costs one index, which is why Belong can afford to
// ask for two kinds for each object of a layout.
const ModelKind &KindOf(int number) {
    // The lambda runs at the first call only, and the language makes other threads wait until it
    // is done. Being const, the array can be read afterwards without further care. Building it
    // here rather than at program start also avoids depending on the order in which globals are
    // set up.
    static const std::array<ModelKind, ModelCount> kinds = [] {
        // A number that no row covers would keep whatever a fresh ModelKind holds, with no error.
        // The rows now run from 0 to 500 without a gap, so a new model needs both a row and room
        // in ModelCount.
        std::array<ModelKind, ModelCount> made;
        // Rows are written in table order, so where two overlap the later one would win silently.
        // The index is not checked here, hence the highest last must stay below ModelCount: with
        // 500 in the table, ModelCount has to be at least 501. Models of one row differ only in
        // the number stored with them: 219 to 226 become eight books of equal size, which a maker
        // can still tell apart.
        for (const Row &row : rows)
            for (int model = row.first; model <= row.last; ++model)
                made[static_cast<std::size_t>(model)] = {model, row.recipe, row.size, row.low};
        return made;
    }();
    // Checked access: a number of ModelCount or more throws std::out_of_range. So does a negative
    // one, because the cast turns -1 into the largest std::size_t. Nothing here replaces a wrong
    // number by a default model, so callers must pass a number from the table or be ready for the
    // exception.
    return kinds.at(static_cast<std::size_t>(number));
}

// Builds the geometry of one model, and its lamps if it has them. Nothing is remembered: two calls
// for the same kind do the work twice and give two independent shapes, which the caller owns.
// Callers that need a shape often should therefore keep it, as LampsOf keeps the lamps.
// MissingHalf calls this twice for an object it completes, once for the pot and once for the
// plant.
Shape MakeShape(const ModelKind &kind) {
    // Starts without content of its own from here; the one maker chosen below receives it by
    // reference and adds to it.
    Shape shape;
    // Recipes are grouped by maker, and each group hands over the kind unchanged, so the maker has
    // to look at the recipe again to know what to build. A recipe moved to another group must be
    // known to the maker there.
    switch (kind.recipe) {
    // The parts a house is put together from, whose sizes must agree with each other and with the
    // plans. Stairs 0 and 466 climb 3.116, the storey height that FloorOf uses for houses other
    // than the mansion, and a wall of 2.87 with two plates of .123 comes to the same 3.116.
    // Changing one of these alone would open gaps or make steps between storeys.
    case Recipe::Stairs:
    case Recipe::Plate:
    case Recipe::Wall:
    case Recipe::Window:
    case Recipe::Door:
        MakeBuilding(kind, shape);
        break;
    // One recipe covers very different proportions here. Shelf 329 is a board .04 high, while
    // shelf 213 stands 1.9 high; cabinet 130 is .54 wide and cabinet 190 is 3.5. The size in the
    // kind has to tell them apart, so a change to a furniture recipe should be tried on its
    // smallest and its largest row.
    case Recipe::Cabinet:
    case Recipe::Shelf:
    case Recipe::Table:
    case Recipe::Desk:
    case Recipe::Chair:
    case Recipe::Sofa:
    case Recipe::Bed:
        MakeFurniture(kind, shape);
        break;
    // Plants are made here, both the small ones, 293 to 299, and the larger 397. MissingHalf
    // scales and raises their meshes on the understanding that the foot is at height 0, as their
    // low corner says; if a plant began elsewhere, it would float above its pot or sink through
    // it.
    case Recipe::Curtain:
    case Recipe::Cloth:
    case Recipe::Clothes:
    case Recipe::Book:
    case Recipe::Plant:
        MakeSoftThings(kind, shape);
        break;
    // The pots that MissingHalf knows, 487 and 489 to 493, are turned things and come from this
    // maker. Their low corner is at height 0 too, so a pot stands on its origin, and the height in
    // the table is what the plant's position in it is reckoned from.
    case Recipe::Turned:
    case Recipe::Device:
    case Recipe::Box:
    case Recipe::Toy:
    case Recipe::Picture:
        MakeSmallThings(kind, shape);
        break;
    // These recipes fill the numbers 407 to 435 without a break. Model 419 has exactly the size
    // and low corner of the jewel cases around it, so only its recipe, Money, makes it a different
    // thing; merging its row with theirs would lose that.
    case Recipe::JewelCase:
    case Recipe::Money:
    case Recipe::Jewels:
    case Recipe::Safe:
        MakeTreasure(kind, shape);
        break;
    // Takes what no case above names: in the present table Rail, Appliance, Bath, Toilet, Lamp,
    // Screen, WallPlate and Fireplace. A recipe newly added to the enum also lands here until it
    // gets a case, and because there is a default, compilers usually do not warn that it is
    // missing from the switch. Both recipes that LampsOf accepts pass through this branch, so
    // their lamps come from this maker.
    default:
        MakeFittings(kind, shape);
    }
    return shape;
}

// The lights of a model, empty for one that does not shine. Finding them means building the
// complete shape, mesh included, of which only the lamps are kept, so the result is stored by
// number and the cost is paid once for each model. The returned reference stays good while other
// models are added, because a std::map does not move its elements when it grows.
const std::vector<LampSpot> &LampsOf(int number) {
    // Filled bit by bit as models are asked for, unlike the array in KindOf, which is made in one
    // go. Entries are not removed or replaced, so the map can reach one entry per model and no
    // more.
    static std::map<int, std::vector<LampSpot>> lamps;
    const auto known = lamps.find(number);
    // An empty list counts as known as well. The test is for the entry and not for its content;
    // otherwise dark models would be worked out again at every call.
    if (known != lamps.end()) return known->second;
    // Comes before anything is stored: a number outside the table throws here and leaves no entry
    // behind.
    const ModelKind &kind = KindOf(number);
    // Asked first so that no shape is built for the many models without light. In the table these
    // are the lamps 193 to 196, 266 to 270, 321 and 322, and fireplace 387. Another recipe gives
    // an empty list even if its maker puts lamps into the shape, so a new kind of light has to be
    // added here too.
    const bool shines = kind.recipe == Recipe::Lamp || kind.recipe == Recipe::Fireplace;
    // The right side is worked out before the entry is made, so a maker that throws leaves the
    // number unknown and the next call tries again. The assignment yields the vector inside the
    // map, and that is what the reference returned refers to, not the temporary shape, which is
    // gone after this line.
    return lamps[number] = shines ? MakeShape(kind).lamps : std::vector<LampSpot>();
}

}
