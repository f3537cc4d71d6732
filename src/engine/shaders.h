#pragma once

/// The programs that run on the graphics card, within what GLSL ES 3.00 offers too.
namespace engine::shaders {

extern const char *const Frame;    // what all that draw the world share
extern const char *const Vertex;   // SKINNED, DEPTH
extern const char *const Fragment; // LIT, UNLIT, WATER or DEPTH; CUTOUT
extern const char *const SkyVertex;
extern const char *const Sky; // HEAVEN for whole sky; also on domes
extern const char *const FullVertex;
extern const char *const Corners, *const Mean, *const Copy; // less light where surfaces meet
extern const char *const Bright, *const Blur, *const Final;
extern const char *const FlatVertex, *const Flat;

}
