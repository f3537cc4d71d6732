/*
 * Holds the GLSL text of the drawing programs, to be joined and compiled with macros that choose a
 * variant. Vertex, Fragment and Sky use names that Frame alone declares, so Frame has to stand
 * before them; FAR is declared in none of these strings and has to be defined ahead too. World and
 * sky passes write linear light, which Final turns into screen values; under QUICK Fragment and
 * Sky call ToScreen themselves, and a Final pass on top would apply the curve twice. Passes over
 * the whole picture take `at` from FullVertex, while FlatVertex and Flat draw in screen units with
 * no tone curve.
 */
#include "engine/shaders.h"

namespace engine::shaders {

// Every member is a vec4 or a mat4, so std140 adds no padding: 64 + 128 + 14 * 16 = 416 bytes,
// which the buffer's filler must match in order and size. SkyTowards takes a unit direction; its
// height stops at 0, so all below the horizon starts from the horizon's colour. The two sun glows
// are the 6th and 48th power of the cosine. The QUICK ToScreen leaves values up to 0.7 alone,
// rolls the rest off towards about 1.003, then imitates the sRGB curve with roots whose factors
// add up to 1. Pick decodes after filtering.
const char *const Frame = R"(
layout(std140) uniform Frame {
    mat4 viewProjection;
    mat4 shadowMatrix[2];
    vec4 eye;            // w: game time
    vec4 ambientSky;     // w: night under the open sky, 0 to 1
    vec4 ambientEquator, ambientGround;
    vec4 sunDirection;   // towards it; w: whether it casts shadows
    vec4 sunColor;       // w: shine of its disc
    vec4 fogColor;       // w: whether there is any
    vec4 fogRange;       // start, 1 / length, world height of the horizon
    vec4 zenith, horizon, sunGlow; // first w: the sun stands low; second: how far under the open sky
    vec4 moonDirection;  // w: night, 0 to 1
    vec4 lampGrid;       // x and z of its corner, 1 / cell, cells
    vec4 shadowTexels;   // metres a texel, near and far; 1: none far away, 2: and only a quarter of the map; lamps that light a place, 0 by day
};
vec3 SkyTowards(vec3 direction) {
    float height = max(direction.y, 0.0);
    float depth = 1.0 - height;
    vec3 color = mix(horizon.rgb, zenith.rgb, 1.0 - depth * depth * depth);
    float towardsSun = max(dot(direction, sunDirection.xyz), 0.0);
    float wide = towardsSun * towardsSun * towardsSun;
    wide *= wide;
    float narrow = wide * wide;
    narrow *= narrow;
    narrow *= narrow;
    color += sunGlow.rgb * (wide * 0.35 * (1.0 - height) + narrow * 0.35);
    return color;
}
#ifdef QUICK // straight to the screen
vec3 ToScreen(vec3 c) {
    vec3 over = max(c - 0.7, 0.0);
    c = clamp(c, 0.0, 0.7) + over / (1.0 + over * 3.3);
    vec3 second = sqrt(c), fourth = sqrt(second), eighth = sqrt(fourth);
    return 0.662 * second + 0.68412 * fourth - 0.32358 * eighth - 0.02254 * c;
}
#endif
vec4 Pick(sampler2D from, vec2 at) {
    vec4 color = texture(from, at);
#ifdef CODED // as in the file
    color.rgb *= color.rgb * (color.rgb * 0.305306 + 0.682171) + 0.012523;
#endif
    return color;
}
)";

const char *const Vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 place;
layout(location = 3) in vec2 lightmapPlace;
layout(location = 4) in vec4 color;
layout(location = 5) in uvec4 bones;
layout(location = 6) in vec4 shares;
layout(location = 7) in vec4 row0;
layout(location = 8) in vec4 row1;
layout(location = 9) in vec4 row2;
layout(location = 10) in vec4 lightmapFrame;
layout(location = 11) in vec2 skin; // first bone, bones for each vertex

uniform vec4 textureFrame; // scale, offset
#ifdef DEPTH
uniform mat4 shadowView;
#endif
#ifdef SKINNED
uniform highp sampler2D boneRows;
void AddBone(uint bone, float share, inout vec4 a, inout vec4 b, inout vec4 c) {
    int number = int(skin.x) + int(bone);
    ivec2 at = ivec2((number & 255) * 3, number >> 8);
    a += texelFetch(boneRows, at, 0) * share;
    b += texelFetch(boneRows, at + ivec2(1, 0), 0) * share;
    c += texelFetch(boneRows, at + ivec2(2, 0), 0) * share;
}
#endif

out vec3 worldPosition;
out vec3 worldNormal;
out vec4 tint;
out vec2 texturePlace;
out vec2 lightmapAt;
#ifdef FADED // things within the mesh: their first vertex, the one after their last, and how much of them shows
uniform vec3 faded[8];
out float opacity;
#endif
#ifdef DOME
out vec3 localDirection;
#endif

void main() {
    vec4 a = row0, b = row1, c = row2;
#ifdef SKINNED
    a = b = c = vec4(0.0);
    float first = skin.y < 1.5 ? 1.0 : shares.x / max(shares.x + shares.y, 0.001), two = 1.0;
#ifndef TWO_BONES
    if (skin.y > 2.5) {
        two = shares.x + shares.y;
        AddBone(bones.z, shares.z, a, b, c);
        AddBone(bones.w, shares.w, a, b, c);
    }
#endif
    AddBone(bones.x, first * two, a, b, c);
    AddBone(bones.y, (1.0 - first) * two, a, b, c);
#endif
    vec4 local = vec4(position, 1.0);
    worldPosition = vec3(dot(a, local), dot(b, local), dot(c, local));
    // Cofactors carry normals through uneven and mirrored scales
    vec3 x = cross(b.xyz, c.xyz), y = cross(c.xyz, a.xyz), z = cross(a.xyz, b.xyz);
    worldNormal = vec3(dot(x, normal), dot(y, normal), dot(z, normal)) * (dot(a.xyz, x) < 0.0 ? -1.0 : 1.0);
    texturePlace = vec2(place.x, 1.0 - place.y) * textureFrame.xy + vec2(textureFrame.z, -textureFrame.w) + vec2(0.0, 1.0 - textureFrame.y);
    lightmapAt = vec2(lightmapPlace.x * lightmapFrame.x + lightmapFrame.z, 1.0 - lightmapPlace.y * lightmapFrame.y - lightmapFrame.w);
#ifdef DOME
    localDirection = position;
#endif
#ifdef FADED
    opacity = 1.0;
    for (int i = 0; i < 8; ++i)
        if (float(gl_VertexID) >= faded[i].x && float(gl_VertexID) < faded[i].y) opacity = faded[i].z;
#endif
#ifdef DEPTH
    tint = color;
    gl_Position = shadowView * vec4(worldPosition, 1.0);
    gl_Position.z = max(gl_Position.z, -gl_Position.w); // what lies before the near end still casts
#else
    tint = vec4(color.rgb * color.rgb, color.a); // sent as roots, which eight bits hold well
    gl_Position = viewProjection * vec4(worldPosition, 1.0);
#ifdef FADED
    if (opacity == 0.0) gl_Position = vec4(0.0, 0.0, 0.0, 1.0); // all its corners in one place
#endif
#ifdef DOME // as far as can be seen, around whoever looks
    gl_Position = viewProjection * vec4(worldPosition - vec3(a.w, b.w, c.w) + eye.xyz, 1.0);
    gl_Position.z = FAR * gl_Position.w;
#endif
#endif
}
)";

// Alpha is cut before light is worked out: DISSOLVING needs TEXTURED, which declares picked;
// CUTOUT tests before SOLID sets alpha to 1, and FADED overwrites it last. ShadowAt tries the near
// map, then the far one, and counts anything outside both as lit, fading to lit near the last
// edge. AddLamps reads up to shadowTexels.w of a cell's eight entries and stops at the first 0;
// entry 2 gives 2 * 3 = 6, so vectors 3, 4 and 5, and 765 vectors hold 255 lamps. A limit above
// eight would run into the next cell.
const char *const Fragment = R"(
in vec3 worldPosition;
in vec3 worldNormal;
in vec4 tint;
in vec2 texturePlace;
in vec2 lightmapAt;
#ifdef FADED
in float opacity;
#endif
uniform vec4 baseColor;     // linear
uniform vec3 dyeColor;
uniform vec4 surface;       // shine, cut-off, lightmap's strength or -1, both sides
uniform vec3 glow;
uniform sampler2D picture;
uniform sampler2D mask;
uniform sampler2D glowPicture;
uniform sampler2D lightmap;
uniform sampler2DArrayShadow shadowMap;
uniform highp usampler2D lampCells;
uniform vec4 waves;         // offset in x and z, scale, strength
uniform float snow;         // whitens what faces up
#ifdef GRAINED // the city's picture: that share of it, from the top, keeps crisp edges however near one comes
uniform float grain;
#endif
layout(std140) uniform Lamps { vec4 lamps[765]; };
out vec4 result;

#ifdef QUICK // only close by, from a quarter of the map
float ShadowAt(vec3 at, vec3 normal) {
    if (sunDirection.w < 0.5) return 1.0;
    vec3 place = (shadowMatrix[0] * vec4(at + normal * shadowTexels.x * 2.0, 1.0)).xyz;
    vec2 edge = abs(place.xy - 0.25);
    float most = max(edge.x, edge.y), sum = texture(shadowMap, vec4(place.xy, 0.0, place.z));
    return mix(sum, 1.0, smoothstep(0.20, 0.24, most));
}
#else
float ShadowAt(vec3 at, vec3 normal) {
    if (sunDirection.w < 0.5) return 1.0;
    float lean = 1.0 - clamp(dot(normal, sunDirection.xyz), 0.0, 1.0), middle = shadowTexels.z > 1.5 ? 0.25 : 0.5;
    for (int cascade = 0; cascade < 2; ++cascade) {
        if (cascade == 1 && shadowTexels.z > 0.5) break;
        float texel = cascade == 0 ? shadowTexels.x : shadowTexels.y;
        vec3 place = (shadowMatrix[cascade] * vec4(at + normal * texel * (1.0 + 2.0 * lean), 1.0)).xyz;
        vec2 edge = abs(place.xy - middle) * (0.5 / middle);
        float most = max(edge.x, edge.y);
        if (most > 0.49 || place.z > 1.0) continue;
        float layer = float(cascade), step = (cascade == 0 ? 1.2 : 0.8) / 2048.0;
        float sum = texture(shadowMap, vec4(place.xy + vec2(-0.9, -0.4) * step, layer, place.z))
            + texture(shadowMap, vec4(place.xy + vec2(0.4, -0.9) * step, layer, place.z))
            + texture(shadowMap, vec4(place.xy + vec2(0.9, 0.4) * step, layer, place.z))
            + texture(shadowMap, vec4(place.xy + vec2(-0.4, 0.9) * step, layer, place.z));
        sum *= 0.25;
        return cascade == 1 || shadowTexels.z > 0.5 ? mix(sum, 1.0, smoothstep(0.40, 0.49, most)) : sum;
    }
    return 1.0;
}
#endif

void AddLamps(vec3 at, vec3 normal, vec3 towardsEye, float shine, inout vec3 soft, inout vec3 gloss) {
    ivec2 cell = ivec2(floor((at.xz - lampGrid.xy) * lampGrid.z));
    if (min(cell.x, cell.y) < 0 || float(max(cell.x, cell.y)) >= lampGrid.w) return;
    int most = int(shadowTexels.w);
    float around = 0.15 + 0.25 * moonDirection.w * (1.0 - max(normal.y, 0.0)); // by night lit ground throws some of it back
    for (int i = 0; i < most; ++i) {
        int number = int(texelFetch(lampCells, ivec2(cell.x * 8 + i, cell.y), 0).r) * 3;
        if (number == 0) return;
        // w: 1 / range squared, 1 / width of a spot's edge, where it ends; both as cosines
        vec4 place = lamps[number - 3], color = lamps[number - 2], aim = lamps[number - 1];
        vec3 way = place.xyz - at;
        float distance2 = dot(way, way), near = 1.0 - distance2 * place.w;
        if (near <= 0.0) continue;
        vec3 towards = way * inversesqrt(distance2);
        float aimed = clamp((-dot(towards, aim.xyz) - aim.w) * color.w, 0.0, 1.0);
        float fade = near * near * aimed * aimed * (3.0 - 2.0 * aimed);
        soft += color.rgb * (fade * clamp(mix(dot(normal, towards), 1.0, around), 0.0, 1.0));
#if defined(SHINY) && !defined(QUICK)
        gloss += color.rgb * fade * pow(max(dot(normal, normalize(towards + towardsEye)), 0.0), 8.0 + 120.0 * shine) * shine * 2.0;
#endif
    }
}

float Hash(vec2 p) { p = fract(p * vec2(0.1031, 0.1030)); p += dot(p, p.yx + 33.33); return fract((p.x + p.y) * p.x); }
float Noise(vec2 p) {
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    return mix(mix(Hash(cell), Hash(cell + vec2(1, 0)), part.x), mix(Hash(cell + vec2(0, 1)), Hash(cell + vec2(1, 1)), part.x), part.y) - 0.5;
}
#ifdef GRAINED // plaster, asphalt and grass near the eye
float GrainAt(vec3 at, vec3 normal, vec3 color, float away) {
    float level = step(0.6, normal.y);
    vec2 place = level > 0.5 ? at.xz : vec2(dot(at.xz, normalize(vec2(normal.z, -normal.x) + 0.0001)), at.y);
#ifdef QUICK
    return 1.0 + Noise(place * 17.0) * mix(0.12, 0.24, level) * smoothstep(16.0, 4.0, away);
#endif
    float rough = Noise(place * 1.3) * 0.18;
    if (away < 12.0) rough += Noise(place * 31.0) * mix(0.10, 0.24, level) * smoothstep(12.0, 3.0, away);
    float grown = smoothstep(0.02, 0.06, abs(normal.y)); // painted walls are upright, lawns and leaves never quite
    float green = grown * smoothstep(1.25, 1.7, color.g / max(max(color.r, color.b), 0.001));
    if (green > 0.0) { // two soft tones, and fine blades close by
        float tones = smoothstep(-0.06, 0.06, Noise(place * 0.5 + 9.0)) - 0.5;
        rough = mix(rough, tones * 0.18 + Noise(place * vec2(23.0, 37.0)) * 0.16 * smoothstep(14.0, 4.0, away), green);
    }
    return 1.0 + rough * smoothstep(45.0, 20.0, away);
}
#endif

#ifdef GRAINED
/// Enlarged texels keep their colour up to a pixel's width from their edge.
vec4 Crisp(sampler2D from, vec2 at) {
    vec2 size = vec2(textureSize(from, 0)), texel = at * size, wide = min(fwidth(texel), 1.0), seam = floor(texel + 0.5);
    vec2 place = (seam + clamp((texel - seam) / max(wide, 0.001), -0.5, 0.5)) / size;
    return textureGrad(from, grain > at.y ? place : at, dFdx(at), dFdy(at));
}
#endif

vec3 Fogged(vec3 color) {
    if (fogColor.w < 0.5) return color;
    float share = clamp((distance(worldPosition, eye.xyz) - fogRange.x) * fogRange.y, 0.0, 1.0);
    return mix(color, fogColor.rgb, share * share * (3.0 - 2.0 * share));
}

void main() {
#ifdef DEPTH
#ifdef CUTOUT
    if (texture(picture, texturePlace).a < surface.y) discard;
#endif
    result = vec4(1.0);
#else
    vec4 color = baseColor * tint;
    float pane = 0.0;
#ifdef TEXTURED
#if defined(GRAINED) && !defined(QUICK)
    vec4 picked = Crisp(picture, texturePlace);
#else
    vec4 picked = Pick(picture, texturePlace);
#endif
    pane = smoothstep(0.055, 0.09, picked.b - picked.r);
    color *= picked;
#endif
#ifdef DISSOLVING // with its alpha the thin places go first, and the edge stays crisp
    color.a = baseColor.a * clamp((picked.a + tint.a - 1.0) * 7.0, 0.0, 1.0);
#endif
#ifdef MASKED
    vec4 over = Pick(mask, texturePlace);
    color.rgb = mix(color.rgb, over.rgb, over.a);
#endif
#ifdef TINTED // buckles and soles keep their own
    color.rgb *= mix(dyeColor, vec3(1.0), tint.a);
#endif
#ifdef DYED // the second place holds a colour, or a mask with alpha
    vec4 dye = Pick(picture, lightmapAt);
    color.rgb = mix(color.rgb * mix(dye.rgb, vec3(1.0), tint.a), dye.rgb, dye.a);
#endif
#ifdef CUTOUT
    if (color.a < surface.y) discard;
#endif
#ifdef SOLID
    color.a = 1.0;
#endif
#ifdef UNLIT
    result = vec4(Fogged(color.rgb + glow), color.a);
#else
    vec3 normal = normalize(worldNormal);
    vec3 towardsEye = normalize(eye.xyz - worldPosition);
    if (surface.w > 0.5 && dot(normal, towardsEye) < 0.0) normal = -normal;
    float shine = surface.x;
#ifdef GRAINED
    float away = distance(worldPosition, eye.xyz);
    if (pane > 0.0) shine = max(shine, pane * 0.75); // bluish panes of the picture mirror the sky
    else if (away < 45.0) color.rgb *= GrainAt(worldPosition, normal, tint.rgb, away);
#endif
#ifdef WATER
    vec2 at = worldPosition.xz * waves.z;
    vec2 slope = vec2(0.0);
    slope += vec2(0.8, 0.6) * cos(dot(at, vec2(0.8, 0.6)) * 0.9 + waves.x * 6.0);
    slope += vec2(-0.5, 0.86) * cos(dot(at, vec2(-0.5, 0.86)) * 1.7 + waves.y * 7.0) * 0.8;
    slope += vec2(0.95, -0.3) * cos(dot(at, vec2(0.95, -0.3)) * 3.1 - waves.x * 11.0 + slope.y) * 0.6;
    slope += vec2(0.2, 0.98) * cos(dot(at, vec2(0.2, 0.98)) * 5.3 - waves.y * 13.0 + slope.x * 2.0) * 0.45;
    float far = distance(worldPosition, eye.xyz);
    normal = normalize(vec3(-slope.x, 1.0 / (waves.w / (1.0 + far * 0.01)), -slope.y));
#endif
#ifdef SNOWY
    { // less of it where the vertex colour is clear, as on a road
        float drift = 0.10 * sin(worldPosition.x * 0.9 + 2.0 * sin(worldPosition.z * 0.37)) * cos(worldPosition.z * 1.1);
        float lies = snow * tint.a * smoothstep(0.34, 0.72, normal.y + drift);
        color.rgb = mix(color.rgb, vec3(0.52, 0.61, 0.77) * (1.0 + 0.9 * drift), lies);
        shine *= 1.0 - lies;
    }
#endif
    float facing = max(dot(normal, sunDirection.xyz), 0.0);
    float shadow = facing > 0.0 ? ShadowAt(worldPosition, normalize(worldNormal)) : 0.0;
    vec3 ambient = normal.y > 0.0 ? mix(ambientEquator.rgb, ambientSky.rgb, normal.y) : mix(ambientEquator.rgb, ambientGround.rgb, -normal.y);
#ifdef LIGHTMAPPED
    if (surface.z >= 0.0) ambient = texture(lightmap, lightmapAt).rgb * surface.z;
#endif
    vec3 soft = ambient + sunColor.rgb * facing * shadow;
    if (ambientSky.w > 0.0) { // the glow of a city leaves nothing that stands in it quite black
        float dark = clamp(1.0 - 2.5 * max(color.r, max(color.g, color.b)), 0.0, 1.0) * (1.0 - pane);
        float level = normal.y * normal.y;
        soft += vec3(0.24, 0.23, 0.22) * (dark * ambientSky.w * (1.0 - level * level));
    }
    vec3 gloss = vec3(0.0);
#ifndef BY_DAY
    vec3 lamplight = vec3(0.0);
    AddLamps(worldPosition, normal, towardsEye, shine, lamplight, gloss);
    float brightest = max(lamplight.r, max(lamplight.g, lamplight.b)); // right below a street lamp all keeps its colour
    soft += lamplight * (1.0 - 0.55 * horizon.w * max(brightest - 0.7, 0.0) / max(brightest, 0.001));
#endif
#ifdef SKINNED // hands and white shirts close to a lamp keep their shape
    soft -= max(soft - 0.7, 0.0) * 0.7 * moonDirection.w;
#endif
#if defined(WATER)
    float grazing = 1.0 - max(dot(normal, towardsEye), 0.0);
    float mirror = 0.03 + 0.75 * grazing * grazing * grazing * grazing;
    vec3 reflected = reflect(-towardsEye, normal);
    reflected.y = abs(reflected.y);
    vec3 lit = color.rgb * soft;
    lit += color.rgb * ambient * max(slope.x + slope.y, 0.0) * 0.12; // crests let light through
    vec3 sky = SkyTowards(reflected);
    result.rgb = mix(lit, sky, mirror) + min(gloss, 0.3); // headlights leave no glare on it
    result.rgb += sunColor.rgb * shadow * pow(max(dot(reflected, sunDirection.xyz), 0.0), 220.0) * 3.0;
    result.a = mix(color.a, 1.0, mirror);
    if (eye.y < worldPosition.y) { // from below: the sky through a round window overhead, dark water around it
        vec3 up = -towardsEye;
        float window = smoothstep(0.60, 0.78, up.y + (slope.x + slope.y) * 0.05);
        result = vec4(mix(fogColor.rgb * (1.3 + slope.x * 0.25), SkyTowards(up) * 0.8, window), 1.0);
    }
#else
    result.rgb = color.rgb * soft;
#ifdef SHINY
    {
        float grazing = 1.0 - max(dot(normal, towardsEye), 0.0);
        float grazing2 = grazing * grazing, mirror = shine * shine * (0.08 + 0.92 * grazing2 * grazing2);
        vec3 reflected = reflect(-towardsEye, normal);
        vec3 sky = SkyTowards(reflected) * (0.4 + 0.6 * min(dot(ambientEquator.rgb, vec3(0.7)), 1.0));
        // Below the horizon lies the street, with a crisp edge as on polished paint
        vec3 around = mix(ambientEquator.rgb * 0.12, sky, smoothstep(-0.06, 0.06, reflected.y));
        result.rgb = mix(result.rgb, around, mirror);
        gloss += sunColor.rgb * shadow * pow(max(dot(normal, normalize(sunDirection.xyz + towardsEye)), 0.0), 12.0 + 400.0 * shine * shine) * shine * 1.5;
        color.a = mix(color.a, 1.0, mirror);
    }
#endif
#ifdef SKINNED // by night an edge of light parts dark clothes from dark streets
    if (moonDirection.w > 0.0) {
        float edge = 1.0 - max(dot(normal, towardsEye), 0.0);
        gloss += (vec3(0.045, 0.058, 0.085) + soft * 0.125) * edge * edge * edge * moonDirection.w;
        result.rgb += (color.rgb + 0.015) * vec3(0.10, 0.10, 0.12) * ambientSky.w;
    }
#endif
    result.rgb += gloss;
    result.a = color.a;
#endif
#if defined(BY_DAY)
#elif defined(GLOW_TEXTURED)
#if defined(GRAINED) && !defined(QUICK)
    result.rgb += glow * Crisp(glowPicture, texturePlace).rgb;
#else
    result.rgb += glow * Pick(glowPicture, texturePlace).rgb;
#endif
#else
    result.rgb += glow;
#endif
    result.rgb = min(Fogged(result.rgb), vec3(12.0));
#endif
#ifdef FADED
    result.a = opacity;
#endif
#ifdef QUICK
    result.rgb = ToScreen(result.rgb);
#endif
#endif
}
)";

// Draws one triangle from three vertex numbers without any vertex input: the corners (-1, -1), (3,
// -1) and (-1, 3) reach past the screen and cover it with no diagonal seam. The 0 in w keeps
// toWorld's translation out, so moving the eye does not shift the sky. The direction is not of
// unit length; it is interpolated as it is, evenly across the screen since w is 1 at every corner,
// and Sky normalizes it for each pixel. The depth lands on FAR itself, so a depth test has to let
// equal values pass where the buffer was cleared to FAR.
const char *const SkyVertex = R"(
out vec3 localDirection;
uniform mat4 toWorld; // from the screen's corners to directions
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    localDirection = (toWorld * vec4(corner, 1.0, 0.0)).xyz;
    gl_Position = vec4(corner, FAR, 1.0);
}
)";

// HEAVEN layers from back to front: gradient, sun, stars, moon, clouds, fog. Without it, CLOUDS,
// STARS or a plain colour is written with alpha for blending. Facets skews squares into triangles
// and weighs their corners by shares that add up to 1: part (0.7, 0.2) gives 0.3, 0.5 and 0.2. The
// clouds' edge drops from 0.76 to 0.46 as heaven.x goes from 0 to 1, so more is covered. A star's
// middle lies 0.2 to 0.8 into its cell and its radius stays at or below 0.16, so no cell border
// cuts it.
const char *const Sky = R"(
in vec3 localDirection;
uniform vec4 baseColor;
uniform vec4 heaven; // clouds, stars, whether a plain sky shows the sun; w: brightness
out vec4 result;

float Hash(vec2 p) { p = fract(p * vec2(0.1031, 0.1030)); p += dot(p, p.yx + 33.33); return fract((p.x + p.y) * p.x); }
float Noise(vec2 p) {
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    return mix(mix(Hash(cell), Hash(cell + vec2(1, 0)), part.x), mix(Hash(cell + vec2(0, 1)), Hash(cell + vec2(1, 1)), part.x), part.y);
}
/// Straight between the corners of triangles. y: the triangle's own tone
vec2 Facets(vec2 p) {
    p += (p.x + p.y) * 0.366;
    vec2 cell = floor(p), part = p - cell, side = part.x > part.y ? vec2(1, 0) : vec2(0, 1);
    vec3 corners = vec3(Hash(cell), Hash(cell + side), Hash(cell + 1.0));
    float most = max(part.x, part.y), least = min(part.x, part.y);
    return vec2(dot(corners, vec3(1.0 - most, most - least, least)), fract(dot(corners, vec3(3.7, 5.1, 7.9))));
}
vec4 Clouds(vec3 direction, vec3 light) {
    if (direction.y < 0.02) return vec4(0.0);
    vec2 at = direction.xz / (direction.y + 0.12) * 1.6, large = Facets(at * 1.2), small = Facets(at * 3.3 + 7.3);
    float thick = large.x * 0.66 + small.x * 0.34, edge = 0.76 - heaven.x * 0.3, soft = max(fwidth(thick), 0.002);
    float cover = smoothstep(edge - soft, edge + soft, thick);
    float shade = 0.5 * small.y + 0.2 * large.y + 2.0 * clamp(thick - edge - 0.05, 0.0, 0.2);
    light *= mix(vec3(1.0), vec3(0.42, 0.62, 1.25), moonDirection.w);
    light *= mix(vec3(1.0), mix(vec3(0.95, 0.42, 0.30), vec3(0.62, 0.55, 0.80), shade), zenith.w);
    return vec4(light * (1.0 - vec3(0.34, 0.25, 0.14) * shade), cover * smoothstep(0.02, 0.2, direction.y) * 0.9);
}
vec3 Stars(vec3 direction) {
    if (direction.y < 0.0) return vec3(0.0);
    vec2 at = direction.xz / (direction.y + 0.6) * 60.0;
    vec2 cell = floor(at);
    float chance = Hash(cell + 3.1);
    if (chance < 0.93) return vec3(0.0);
    vec2 star = cell + 0.2 + 0.6 * vec2(Hash(cell + 11.0), Hash(cell + 29.0));
    float large = fract(chance * 91.0), size = 0.05 + 0.11 * large * large * large;
    float spot = smoothstep(size, 0.0, length(at - star));
    return mix(vec3(1.0, 0.85, 0.7), vec3(0.75, 0.85, 1.0), fract(chance * 37.0)) * spot * 1.2 * smoothstep(0.0, 0.25, direction.y);
}

void main() {
    vec3 direction = normalize(localDirection);
    float night = moonDirection.w;
#ifdef HEAVEN
    vec3 color = SkyTowards(direction);
    float sun = dot(direction, sunDirection.xyz);
    if (sunColor.w > 0.0) color += sunGlow.rgb * (smoothstep(0.9994, 0.9997, sun) * 8.0) * sunColor.w;
#ifdef NIGHT
    {
        color += Stars(direction) * smoothstep(0.5, 1.0, night) * heaven.y;
        float moon = dot(direction, moonDirection.xyz);
        vec3 side = normalize(cross(moonDirection.xyz, vec3(0.0, 1.0, 0.0)));
        float disc = smoothstep(0.99935, 0.9995, moon);
        float spots = 0.85 + 0.15 * Noise(vec2(dot(direction, side), direction.y) * 160.0);
        color = mix(color, vec3(0.95, 0.95, 0.85) * spots * 1.4, disc * night);
        color += vec3(0.10, 0.12, 0.18) * pow(max(moon, 0.0), 300.0) * night;
    }
#endif
#ifdef CLOUDED
    {
        vec3 light = mix(horizon.rgb * 0.8 + sunColor.rgb * 0.35, zenith.rgb * 2.0 + 0.012, night);
        vec4 clouds = Clouds(direction, light);
        color = mix(color, clouds.rgb, clouds.a);
    }
#endif
    if (fogColor.w > 0.5) color = mix(fogColor.rgb, color, smoothstep(-0.01, 0.14, direction.y));
    result = vec4(color * heaven.w, 1.0);
#else
#if defined(CLOUDS)
        vec4 clouds = Clouds(direction, baseColor.rgb * heaven.w);
        result = vec4(clouds.rgb, clouds.a * baseColor.a);
#elif defined(STARS)
        vec3 stars = Stars(direction) * heaven.w * baseColor.rgb;
        result = vec4(stars, max(stars.r, max(stars.g, stars.b)));
        if (result.a > 0.0) result.rgb /= result.a;
        result.a = min(result.a, 1.0);
#else
        vec3 color = baseColor.rgb * heaven.w;
        if (heaven.z > 0.0) {
            float sun = dot(direction, sunDirection.xyz), around = max(sun * 3.0 - 2.0, 0.0);
            color += sunGlow.rgb * (around * around * around * 0.25);
            color = mix(color, vec3(1.3, 1.2, 0.95), smoothstep(0.9991, 0.9995, sun) * (1.0 - night));
        }
        if (fogColor.w > 0.5) color = mix(fogColor.rgb, color, smoothstep(-0.01, 0.14, direction.y));
        result = vec4(color, baseColor.a);
#endif
#endif
#ifdef QUICK
    result.rgb = ToScreen(result.rgb);
#endif
}
)";

// Three vertex numbers make one triangle with corners at (-1, -1), (3, -1) and (-1, 3), so no
// vertex input is needed, but the draw has to start at vertex 0. `at` reaches 2 at the far corners
// and so runs from 0 to 1 over the visible part: the screen's middle at (0, 0) gets (0.5, 0.5). A
// single triangle has no diagonal along which pixel blocks would be shaded twice. Depth is fixed
// at 0, not FAR, so a depth test left on would compare the pass with the scene.
const char *const FullVertex = R"(
out vec2 at;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    at = corner;
    gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
}
)";

// options undoes the projection: z = options.y / (depth - options.x), then width and height grow
// with z. FAR above 0.5 marks depth stored as 0 to 1 for a clip range of -1 to 1, so it is
// stretched first. PlaceAt snaps to the pixel's centre so that place and depth belong together.
// The normal takes the neighbour with the smaller step in depth on each axis, as the other may lie
// across an edge. The samples' turn has sixteen steps of 0.3927, a full circle over four by four
// pixels. Light never falls below 0.3.
const char *const Corners = R"(
in vec2 at;
uniform sampler2D source; // depth
uniform vec2 texel;
uniform vec4 options;     // of the projection: depth's factor and offset, half the view's width and height at one metre
out vec4 result;
vec3 PlaceAt(vec2 p) {
    vec2 size = vec2(textureSize(source, 0));
    ivec2 pixel = ivec2(clamp(p * size, vec2(0.0), size - 1.0));
    p = (vec2(pixel) + 0.5) / size;
    float depth = texelFetch(source, pixel, 0).r;
    if (FAR > 0.5) depth = depth * 2.0 - 1.0;
    float z = options.y / (depth - options.x);
    return vec3((p * 2.0 - 1.0) * options.zw * z, z);
}
void main() {
    vec3 here = PlaceAt(at);
    result = vec4(1.0);
    if (here.z < 0.0 || here.z > 90.0) return;
    vec3 right = PlaceAt(at + vec2(texel.x, 0.0)) - here, left = here - PlaceAt(at - vec2(texel.x, 0.0));
    vec3 up = PlaceAt(at + vec2(0.0, texel.y)) - here, down = here - PlaceAt(at - vec2(0.0, texel.y));
    vec3 normal = normalize(cross(abs(up.z) < abs(down.z) ? up : down, abs(right.z) < abs(left.z) ? right : left));
    float reach = 0.45 + here.z * 0.04; // metres
    vec2 radius = min(vec2(0.5) * reach / (options.zw * here.z), vec2(0.12));
    vec2 pixel = mod(gl_FragCoord.xy, 4.0);
    float turn = (pixel.x * 4.0 + pixel.y) * 0.3927, sum = 0.0;
    for (int i = 0; i < 10; ++i) {
        float angle = float(i) * 2.3999 + turn;
        vec3 way = PlaceAt(at + vec2(cos(angle), sin(angle)) * radius * sqrt((float(i) + 0.6) / 10.0)) - here;
        float distance2 = dot(way, way);
        float near = max(1.0 - distance2 / (reach * reach), 0.0);
        sum += near * max(dot(way, normal) * inversesqrt(distance2 + 0.0001) - 0.12, 0.0);
    }
    result = vec4(vec3(mix(max(1.0 - sum * 0.26, 0.3), 1.0, smoothstep(50.0, 90.0, here.z))), 1.0);
}
)";

// The mean of four by four, as the samples' directions repeat
const char *const Mean = R"(
in vec2 at;
uniform sampler2D source;
uniform vec2 texel;
out vec4 result;
void main() {
    vec2 corner = at + texel * 0.5;
    result = (texture(source, corner + texel) + texture(source, corner - texel) + texture(source, corner + vec2(texel.x, -texel.y))
        + texture(source, corner + vec2(-texel.x, texel.y))) * 0.25;
}
)";

// Hands the sample on with its alpha and without a tone curve, where Bright and Blur write 1 as
// alpha. Blending set for the draw therefore still sees the source's own alpha, and a target of
// another size is served by whatever filter the source has.
const char *const Copy = R"(
in vec2 at;
uniform sampler2D source;
out vec4 result;
void main() { result = texture(source, at); }
)";

// Keeps only what is brighter than the screen can show, judged by the strongest channel so that a
// pure red lamp counts as much as a white one. Up to 1 nothing passes, from 2.2 on the whole
// colour does, and at 1.6 smoothstep gives 0.5, so half of it. Four samples one texel off along
// both axes are cut first and averaged afterwards; averaging first would let a small light sink
// below the threshold. The cap of 4 works on each sample and channel, so (12, 6, 0) becomes (4, 4,
// 0) and a single spark adds at most 1 to the mean.
const char *const Bright = R"(
in vec2 at;
uniform sampler2D source;
uniform vec2 texel;
out vec4 result;
void main() {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        vec3 color = texture(source, at + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * texel).rgb;
        float most = max(color.r, max(color.g, color.b));
        sum += min(color * smoothstep(1.0, 2.2, most), vec3(4.0));
    }
    result = vec4(sum * 0.25, 1.0);
}
)";

const char *const Blur = R"(
in vec2 at;
uniform sampler2D source;
uniform vec2 texel; // along one axis
out vec4 result;
void main() {
    vec3 sum = texture(source, at).rgb * 0.227;
    sum += (texture(source, at + texel * 1.385).rgb + texture(source, at - texel * 1.385).rgb) * 0.316;
    sum += (texture(source, at + texel * 3.231).rgb + texture(source, at - texel * 3.231).rgb) * 0.0703;
    result = vec4(sum, 1.0);
}
)";

// Glare is added while the colour is still linear, before the curve, so that it rolls off together
// with the lights. With options.y set, the colour is divided by alpha to undo its
// premultiplication; alpha 0 is left out, as it would divide by zero. The max with 0 keeps
// negative values away from pow, which is undefined for them. ToScreen leaves up to 0.7 alone and
// bends the rest towards 1 without a kink: 1.0 becomes 0.7 + 0.3 * (1 - exp(-1)), about 0.89,
// before the sRGB step.
const char *const Final = R"(
in vec2 at;
uniform sampler2D source;
uniform sampler2D softLight, widerLight;
uniform vec4 options; // glare, whether alpha is kept
out vec4 result;
vec3 ToScreen(vec3 c) {
    vec3 over = max(c - 0.7, 0.0); // colours keep their tone, lights roll off
    c = min(c, 0.7) + 0.3 * (1.0 - exp(-over / 0.3));
    return mix(c * 12.92, 1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c));
}
void main() {
    vec4 color = texture(source, at);
    if (options.x > 0.0) color.rgb += (texture(softLight, at).rgb + texture(widerLight, at).rgb) * options.x;
    if (options.y > 0.5 && color.a > 0.0) color.rgb /= color.a;
    result = vec4(ToScreen(max(color.rgb, 0.0)), options.y > 0.5 ? color.a : 1.0);
}
)";

// Maps positions from 0 to screen onto clip space with y pointing up: on a screen of 800 by 600
// the point (400, 150) lands at (0, -0.5), and (0, 0) is the lower left corner. Both parts of
// screen have to be above zero. The picture's place passes through without the flip that Vertex
// makes, so callers give it as the texture is stored. Depth is the same for every vertex, so the
// order of drawing decides what lies on top.
const char *const FlatVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 color;
uniform vec2 screen;
out vec2 at;
out vec4 tint;
void main() {
    at = place;
    tint = color;
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Without CODED the sample counts as linear and is turned into sRGB here; with CODED it already
// holds the file's values and encoding it again would wash it out. The tint is multiplied in after
// that step, so its colours are screen values, not linear ones: a linear 0.5 becomes about 0.735,
// and a tint of 0.5 leaves 0.37. Clamping the tint keeps it from brightening the picture or giving
// alpha above 1. Alpha itself is never encoded, only scaled by the tint.
const char *const Flat = R"(
in vec2 at;
in vec4 tint;
uniform sampler2D picture;
out vec4 result;
void main() {
    vec4 color = texture(picture, at);
#ifndef CODED
    color.rgb = mix(color.rgb * 12.92, 1.055 * pow(color.rgb, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, color.rgb));
#endif
    result = color * clamp(tint, 0.0, 1.0);
}
)";

}
