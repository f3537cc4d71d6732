/*
 * Draws the game's world and the flat pictures above it with OpenGL 3.3, into the window or into
 * textures. BeginFrame forgets the last frame's instances and bones and has to come before any
 * drawing. DrawScreen then makes the shadow maps, draws the cameras that paint into textures, then
 * those of the screen, turns light into screen colours and lays the flat pictures on top. For each
 * camera, SendLight fills the uniform blocks, Collect lists what is seen, the lists are sorted,
 * and DrawItems joins equal neighbours into instanced calls. Programs are built on first use from
 * words that become defines. Meshes and textures go to the card when first needed and their names
 * come back through a locked queue.
 */
#include "engine/painter.h"

#include "engine/app.h"
#include "engine/log.h"
#include "engine/shaders.h"
#include "engine/time.h"

#include <mutex>

namespace engine {

// The lamp grid spans LampCells * LampCellSize = 512 metres. A cell stores a lamp's number plus
// one in a single byte, with 0 for none, so 255 is the greatest number of lamps. Their block takes
// 255 * 3 vectors of 16 bytes, 12240 in all, which stays under the 16384 that OpenGL guarantees.
constexpr int ShadowSize = 2048, LampCells = 64, LampsInCell = 8, MostLamps = 255, BonesInRow = 256;
constexpr float LampCellSize = 8;

// The sRGB curve backwards: straight near black, a power above. Negative input gives 0, which also
// keeps the power from a negative base, while values above 1 simply go on along the curve. For
// example 0.5 becomes (0.555 / 1.055) ^ 2.4, about 0.214.
static float ToLinear(float c) {
    return c <= 0.04045f ? std::max(c, 0.0f) / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
}
static Vec3 ToLinear(Color color) { return {ToLinear(color.r), ToLinear(color.g), ToLinear(color.b)}; }

// What was uploaded may be let go of in any thread and after the window has closed.
struct Trash {
    std::mutex mutex;
    // The context whose names may be queued, 0 while no painter is open. A name is just a number,
    // so one left from an older context could mean something else in the present one and must not
    // reach it.
    int context = 0;
    std::vector<GLuint> buffers, arrays, textures;
};
static Trash &GetTrash() {
    static Trash *trash = new Trash; // outlives every static mesh
    return *trash;
}

Mesh::Uploaded::~Uploaded() {
    Trash &trash = GetTrash();
    std::lock_guard lock(trash.mutex);
    // The context is compared under the lock, since a painter may open or close in another thread
    // meanwhile. Names of a context that has gone need no deleting, they went with it.
    if (trash.context != context) return;
    trash.arrays.push_back(array);
    trash.buffers.insert(trash.buffers.end(), {buffer, corners});
}

Texture::Uploaded::~Uploaded() {
    Trash &trash = GetTrash();
    std::lock_guard lock(trash.mutex);
    if (trash.context == context) trash.textures.push_back(texture);
}

// Does the deleting that the destructors put off, so it must run in the thread that has the
// context. Counts of zero are harmless to OpenGL, so empty lists need no test of their own.
static void EmptyTrash() {
    Trash &trash = GetTrash();
    std::lock_guard lock(trash.mutex);
    glDeleteBuffers(static_cast<GLsizei>(trash.buffers.size()), trash.buffers.data());
    glDeleteVertexArrays(static_cast<GLsizei>(trash.arrays.size()), trash.arrays.data());
    glDeleteTextures(static_cast<GLsizei>(trash.textures.size()), trash.textures.data());
    trash.buffers.clear();
    trash.arrays.clear();
    trash.textures.clear();
}

// Programs

struct Painter::Program {
    GLuint id = 0;
    // Places of the uniforms, found once after linking. What a program doesn't use has the place
    // -1, and OpenGL quietly ignores values sent there, so the callers set them without asking
    // which words the program was built with.
    GLint textureFrame, baseColor, surface, glow, waves, snow, grain, dyeColor, heaven, toWorld, shadowView, texel,
        options, screen, faded;
    // The material whose values the uniforms hold now. DrawItems puts it back to null at its
    // start, which makes SetMaterial send everything again.
    const Material *material = nullptr; // set last
    // Items without baked light carry -1, so -2 stands for nothing set yet and differs from that
    // too.
    int lightmap = -2;
};

constexpr int MostFaded = 8; // things in one mesh; the program has room for as many

// Texture units, the same for every program. Finish reuses Mask and GlowPicture for the two sizes
// of glare and reaches the second as Mask + 1, so these two must stay neighbours. Texture units
// keep what was bound when the program changes.
enum Unit { Picture0, Mask, GlowPicture, LightmapUnit, ShadowMap, LampCellsUnit, BoneRows };

// The #version line has to come first in a shader, so the defines follow it, then the shared
// declarations if they are wanted, then the text itself. A shader that doesn't compile throws with
// the driver's message, cut to what 2000 characters hold.
static GLuint Compile(GLenum type, const std::string &defines, const char *text, bool needsFrame) {
    const std::string whole = "#version 330 core\n" + defines + (needsFrame ? shaders::Frame : "") + text;
    const char *source = whole.c_str();
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char message[2000] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        throw std::runtime_error(fmt::format("The graphics card refuses a program ({}): {}", defines, message));
    }
    return shader;
}

// Gives the program for a list of words and makes it current. The words alone are the key: vertex
// and fragment are looked at on first use and not afterwards, so the same words must go with the
// same sources. The first use compiles and links, which can hold up a frame; Rehearse and Play
// exist to get that done earlier.
Painter::Program &Painter::Use(const std::string &kind, const char *vertex, const char *fragment) {
    std::unique_ptr<Program> &program = programs[kind];
    if (!program) {
        program = std::make_unique<Program>();
        std::string defines = reversed ? "#define FAR 0.0\n" : "#define FAR 1.0\n";
        std::string word;
        // Each word becomes a define, so "LIT SHINY" gives "#define LIT" and "#define SHINY". The
        // space added at the end closes the last word, and empty words from doubled spaces are
        // skipped.
        for (const char letter : kind + " ") {
            if (letter != ' ')
                word += letter;
            else if (!word.empty()) {
                defines += "#define " + word + "\n";
                word.clear();
            }
        }
        // The addresses are compared, not the texts: callers must pass these very constants for
        // the shared declarations to be put in front.
        const bool world = vertex == shaders::Vertex || vertex == shaders::SkyVertex;
        const GLuint parts[2] = {
            Compile(GL_VERTEX_SHADER, defines, vertex, world), Compile(GL_FRAGMENT_SHADER, defines, fragment, world)};
        program->id = glCreateProgram();
        for (const GLuint part : parts)
            glAttachShader(program->id, part);
        glLinkProgram(program->id);
        // Deleting an attached shader just marks it. It goes when the program does, so the link
        // below isn't disturbed.
        for (const GLuint part : parts)
            glDeleteShader(part);
        GLint fine = 0;
        glGetProgramiv(program->id, GL_LINK_STATUS, &fine);
        if (!fine) {
            char message[2000] = "";
            glGetProgramInfoLog(program->id, sizeof message, nullptr, message);
            throw std::runtime_error(fmt::format("The graphics card refuses a program ({}): {}", kind, message));
        }
        // glUniform1i writes into the current program, so this one must be current before its
        // samplers are given their units.
        glUseProgram(program->id);
        const auto at = [&](const char *name) { return glGetUniformLocation(program->id, name); };
        program->textureFrame = at("textureFrame");
        program->baseColor = at("baseColor");
        program->surface = at("surface");
        program->glow = at("glow");
        program->waves = at("waves");
        program->snow = at("snow");
        program->grain = at("grain");
        program->heaven = at("heaven");
        program->dyeColor = at("dyeColor");
        program->toWorld = at("toWorld");
        program->shadowView = at("shadowView");
        program->texel = at("texel");
        program->options = at("options");
        program->screen = at("screen");
        program->faded = at("faded");
        // Two names may share a unit, as "mask" and "softLight" do, when no program reads both.
        // Units are fixed, so setting them once here is enough; names the program doesn't have
        // give -1 and are passed over.
        const std::pair<const char *, int> samplers[] = {{"picture", Picture0}, {"source", Picture0}, {"mask", Mask},
            {"softLight", Mask}, {"glowPicture", GlowPicture}, {"widerLight", GlowPicture}, {"lightmap", LightmapUnit},
            {"shadowMap", ShadowMap}, {"lampCells", LampCellsUnit}, {"boneRows", BoneRows}};
        for (const auto &[name, unit] : samplers) {
            if (const GLint place = at(name); place >= 0) glUniform1i(place, unit);
        }
        // The same places are used where the buffers are bound: 0 in SendLight, 1 in SetLamps and
        // both in the constructor. A program without one of the blocks is left alone.
        const std::pair<const char *, int> blocks[] = {{"Frame", 0}, {"Lamps", 1}};
        for (const auto &[name, place] : blocks) {
            const GLuint block = glGetUniformBlockIndex(program->id, name);
            if (block != GL_INVALID_INDEX) glUniformBlockBinding(program->id, block, place);
        }
        current = nullptr;
    }
    // Changing programs costs time in the driver, so it is done just when another one was current
    // before.
    if (current != program.get()) glUseProgram(program->id);
    current = program.get();
    return *current;
}

// Opening and closing

struct FrameData {
    // Copied byte for byte into the uniform block at place 0. Whole matrices and four-part vectors
    // leave no gaps between fields; a lone float or Vec3 among them could shift what follows
    // against the shader's view of it. Spare fourth parts therefore carry flags and small numbers,
    // which SendLight fills in.
    Mat4 viewProjection{1}, shadowMatrix[2]{Mat4(1), Mat4(1)};
    Vec4 eye{0}, ambientSky{0}, ambientEquator{0}, ambientGround{0}, sunDirection{0, 1, 0, 0}, sunColor{0}, fogColor{0},
        fogRange{0}, zenith{0}, horizon{0}, sunGlow{0}, moonDirection{0, 1, 0, 0}, lampGrid{0}, shadowTexels{1};
};

// Makes a texture with a single level and leaves it bound on the active unit. The filter must not
// be one that asks for smaller levels, as there are none and the texture would count as
// incomplete. Null pixels reserve room with undefined contents.
static GLuint MakeTexture(
    int width, int height, GLenum inside, GLenum format, GLenum type, const void *pixels, GLenum filter) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, inside, width, height, 0, format, type, pixels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

// Needs the context to be current already, as the first thing it does is ask for extensions. With
// clip control, depth counts down from 1 to 0, which spreads the precision of floating point depth
// far better over long distances. With base instance, DrawItems can begin at any instance without
// moving the pointers.
Painter::Painter(int context)
    : context(context), reversed(epoxy_has_gl_extension("GL_ARB_clip_control")),
      startsAnywhere(epoxy_has_gl_extension("GL_ARB_base_instance")) {
    {
        // From here on, things uploaded under this number are queued for deletion when they are
        // let go of.
        std::lock_guard lock(GetTrash().mutex);
        GetTrash().context = context;
    }
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    samples = std::min(most, 4);

    // Textures of one pixel for what a material leaves out: white changes nothing when multiplied,
    // clear adds nothing. All bits are equal in each, so the order of bytes in memory doesn't
    // matter.
    const std::uint32_t solid = 0xffffffff, nothing = 0;
    white = MakeTexture(1, 1, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, &solid, GL_NEAREST);
    clear = MakeTexture(1, 1, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, &nothing, GL_NEAREST);
    // One cell is eight pixels side by side, so the texture is 512 wide and 64 high. Whole numbers
    // cannot be blended between pixels, hence the nearest filter.
    lampCells =
        MakeTexture(LampCells * LampsInCell, LampCells, GL_R8UI, GL_RED_INTEGER, GL_UNSIGNED_BYTE, nullptr, GL_NEAREST);
    // A bone takes three pixels, one for each row of its matrix, so a row of 768 pixels holds 256
    // bones. UploadBones gives it as many rows as the frame needs.
    boneRows = MakeTexture(BonesInRow * 3, 1, GL_RGBA32F, GL_RGBA, GL_FLOAT, nullptr, GL_NEAREST);

    constexpr int Spot = 64;
    std::vector<std::uint8_t> pixels(Spot * Spot * 4, 255);
    for (int i = 0; i < Spot * Spot; ++i) {
        // Measured from the middle of a pixel to the middle of the picture, in shares of half its
        // width: 0 in the centre, 1 at the rim and more in the corners, where the light is then
        // cut off at 0.
        const float distance = glm::length(Vec2(i % Spot, i / Spot) + 0.5f - Spot / 2.0f) / (Spot / 2.0f);
        const float light = std::max(0.0f, 1 - distance);
        // The light goes into alpha alone and follows a smooth curve without a visible rim:
        // halfway out it is 0.5, giving 0.25 * 2 = 0.5 and so 127. The colour stays white
        // everywhere, so filtering brings in no dark fringe.
        pixels[i * 4 + 3] = static_cast<std::uint8_t>(255 * light * light * (3 - 2 * light));
    }
    spot = MakeTexture(Spot, Spot, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data(), GL_LINEAR);

    // Two layers, one for each distance DrawShadows covers. In comparing mode a read returns how
    // far the given depth is at or before the stored one; together with linear filtering,
    // neighbouring answers are blended and shadow edges turn softer.
    glGenTextures(1, &shadowMap);
    glBindTexture(GL_TEXTURE_2D_ARRAY, shadowMap);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_DEPTH_COMPONENT24, ShadowSize, ShadowSize, 2, 0, GL_DEPTH_COMPONENT,
        GL_UNSIGNED_INT, nullptr);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glGenFramebuffers(1, &shadowFrame);

    // Textures are stored as sRGB and are normally turned into light when read. These samplers
    // skip that step and hand out the stored values. Their index is smooth + 2 * repeat, so 3 is
    // smooth and repeating, which is how Bind picks them. A first entry other than 0 tells the
    // rest of the painter that they are available.
    if (epoxy_has_gl_extension("GL_EXT_texture_sRGB_decode")) {
        glGenSamplers(4, codedSamplers);
        for (int i = 0; i < 4; ++i) {
            const GLuint sampler = codedSamplers[i];
            const bool smooth = i % 2;
            const GLint wrap = i / 2 ? GL_REPEAT : GL_CLAMP_TO_EDGE;
            glSamplerParameteri(sampler, GL_TEXTURE_SRGB_DECODE_EXT, GL_SKIP_DECODE_EXT);
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wrap);
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wrap);
            glSamplerParameteri(
                sampler, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST);
            glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
        }
    }

    glGenBuffers(1, &frameBlock);
    glGenBuffers(1, &lampBlock);
    glGenBuffers(1, &instanceBuffer);
    // The core profile draws nothing without a vertex array. This one has no fields and serves the
    // single triangles that cover the whole picture, whose corners the shader works out by itself.
    glGenVertexArrays(1, &emptyArray);

    glGenVertexArrays(1, &effectArray);
    glGenBuffers(1, &effectBuffer);
    glGenBuffers(1, &effectCorners);
    glBindVertexArray(effectArray);
    glBindBuffer(GL_ARRAY_BUFFER, effectBuffer);
    // The vertex array remembers this binding, so it must be bound first. SendEffects relies on
    // that and refills the corners through the array, without naming their buffer.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, effectCorners);
    using Corner = GraphicsWorld::EffectVertex;
    // Position, place and colour sit at 0, 2 and 4 as they do in meshes, because effects are drawn
    // with the same vertex shader. The places between get fixed values in DrawItems.
    const std::tuple<int, int, std::size_t> effectFields[] = {
        {0, 3, offsetof(Corner, position)}, {2, 2, offsetof(Corner, place)}, {4, 4, offsetof(Corner, color)}};
    for (const auto &[place, count, offset] : effectFields) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void *>(offset));
    }

    glGenVertexArrays(1, &flatArray);
    glGenBuffers(1, &flatBuffer);
    glGenBuffers(1, &flatCorners);
    glBindVertexArray(flatArray);
    glBindBuffer(GL_ARRAY_BUFFER, flatBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, flatCorners);
    using Flat = drawing::FlatVertex;
    const std::tuple<int, int, std::size_t> flatFields[] = {
        {0, 2, offsetof(Flat, place)}, {1, 2, offsetof(Flat, texture)}, {2, 4, offsetof(Flat, color)}};
    for (const auto &[place, count, offset] : flatFields) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, GL_FLOAT, GL_FALSE, sizeof(Flat), reinterpret_cast<void *>(offset));
    }
    glBindVertexArray(0);

    const std::pair<GLuint, std::size_t> blocks[] = {
        {frameBlock, sizeof(FrameData)}, {lampBlock, MostLamps * 3 * sizeof(Vec4)}};
    // The index is also the binding place, so the order of the two entries has to match the blocks
    // named in Use.
    for (GLuint place = 0; place < 2; ++place) {
        glBindBuffer(GL_UNIFORM_BUFFER, blocks[place].first);
        glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(blocks[place].second), nullptr, GL_STREAM_DRAW);
        glBindBufferBase(GL_UNIFORM_BUFFER, place, blocks[place].first);
    }

    // A triangle whose corners all lie in one point fills no pixel, yet it makes the driver
    // prepare a program in full. Its three corner numbers differ, so UploadCorners keeps it. The
    // second speck has weights as well, which gives it the layout of a skinned mesh.
    speck = std::make_shared<Mesh>();
    speck->positions.assign(3, Zero);
    speck->parts = {{0, 1, 2}};
    bonySpeck = std::make_shared<Mesh>(*speck);
    bonySpeck->weights.resize(3);

    unbaked = std::make_shared<Texture>(2, 2, std::vector<std::uint8_t>(2 * 2 * 4, 255), true, false);
    plain = std::make_shared<Material>();
    softSpot = std::make_shared<Material>(Material::Kind::Transparent);
    glowingSpot = std::make_shared<Material>(Material::Kind::Glow);
    // Rows lie in memory without gaps in both directions, so vectors of pixels can be handed over
    // whatever the width.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

Painter::~Painter() {
    // The trash is emptied while the context still lives, and before the lock below, as EmptyTrash
    // takes the same mutex and would wait for itself forever.
    EmptyTrash();
    std::lock_guard lock(GetTrash().mutex);
    GetTrash().context = 0; // the window takes the rest along
}

// Sending things to the card

struct MeshVertex {
    // One corner of a mesh in 36 bytes. The values given here, a normal straight up, zero places
    // and white, remain where the mesh has no such field.
    Vec3 position{0};
    std::array<std::int8_t, 4> normal{0, 127, 0, 0};
    Vec2 place{0}, lightmapPlace{0};
    std::array<std::uint8_t, 4> color{255, 255, 255, 255}; // roots of the light
};

static void UploadVertices(const Mesh &mesh, Mesh::Uploaded &card) {
    // The count is kept with the uploaded mesh because the positions may be dropped afterwards,
    // while UploadCorners still has to check corner numbers against it.
    const std::size_t count = card.vertices = mesh.positions.size();

    // All meshes have the same fields in the same places: a driver may compile a program anew for every other layout.
    const auto has = [count](const auto &field) { return !field.empty() && field.size() == count; };
    std::vector<MeshVertex> vertices(count);
    for (std::size_t i = 0; i < count; ++i) {
        MeshVertex &vertex = vertices[i];
        vertex.position = mesh.positions[i];
        if (has(mesh.normals))
            for (int axis = 0; axis < 3; ++axis)
                vertex.normal[axis] =
                    static_cast<std::int8_t>(std::lround(std::clamp(mesh.normals[i][axis], -1.0f, 1.0f) * 127));
        if (has(mesh.places)) vertex.place = mesh.places[i];
        if (has(mesh.lightmapPlaces)) vertex.lightmapPlace = mesh.lightmapPlaces[i];
        if (!has(mesh.colors)) continue;
        const Color color = mesh.colors[i];
        if (i > 0 && color == mesh.colors[i - 1]) { // as most have it; roots and powers take their time
            vertex.color = vertices[i - 1].color;
            continue;
        }
        const float parts[4] = {
            std::sqrt(ToLinear(color.r)), std::sqrt(ToLinear(color.g)), std::sqrt(ToLinear(color.b)), color.a};
        for (int part = 0; part < 4; ++part)
            vertex.color[part] = static_cast<std::uint8_t>(std::clamp(parts[part], 0.0f, 1.0f) * 255 + 0.5f);
    }

    glBindVertexArray(card.array);
    glBindBuffer(GL_ARRAY_BUFFER, card.buffer);
    // One buffer holds all vertices first and the weights behind them. With 100 vertices the
    // weights begin at byte 3600, and for this reason size is added to their offsets below.
    const std::size_t size = count * sizeof(MeshVertex),
                      weights = has(mesh.weights) ? count * sizeof(Mesh::Weights) : 0;
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size + weights), nullptr, GL_STATIC_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(size), vertices.data());
    const std::tuple<int, int, GLenum, std::size_t> fields[] = {{0, 3, GL_FLOAT, offsetof(MeshVertex, position)},
        {1, 3, GL_BYTE, offsetof(MeshVertex, normal)}, {2, 2, GL_FLOAT, offsetof(MeshVertex, place)},
        {3, 2, GL_FLOAT, offsetof(MeshVertex, lightmapPlace)}, {4, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, color)}};
    for (const auto &[place, numbers, type, offset] : fields) {
        glEnableVertexAttribArray(place);
        // Bytes are spread to -1..1 or 0..1 when read, floats are taken as they are.
        glVertexAttribPointer(
            place, numbers, type, type != GL_FLOAT, sizeof(MeshVertex), reinterpret_cast<void *>(offset));
    }
    // Switched off explicitly, as the same array may have had weights in an earlier version of the
    // mesh. A place that is off reads the fixed values DrawItems sets: the whole weight on the
    // first bone.
    for (const int place : {5, 6})
        (weights ? glEnableVertexAttribArray : glDisableVertexAttribArray)(place);
    if (weights) {
        glBufferSubData(
            GL_ARRAY_BUFFER, static_cast<GLintptr>(size), static_cast<GLsizeiptr>(weights), mesh.weights.data());
        glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, sizeof(Mesh::Weights),
            reinterpret_cast<void *>(size + offsetof(Mesh::Weights, bones)));
        glVertexAttribPointer(6, 4, GL_FLOAT, GL_FALSE, sizeof(Mesh::Weights),
            reinterpret_cast<void *>(size + offsetof(Mesh::Weights, shares)));
    }
    // These five move on once per instance instead of once per vertex. Here they are merely
    // enabled: PointToInstance must follow while this array is still bound, to say where they read
    // from.
    for (int place = 7; place <= 11; ++place) {
        glEnableVertexAttribArray(place);
        glVertexAttribDivisor(place, 1);
    }
}

// Puts the triangles of all parts into one buffer and notes for each part where it starts and how
// many corners it has. Parts keep their numbers even when nothing is left of them. If a part holds
// 1 2 3 and 5 5 6, the second triangle is dropped and the part counts 3 corners.
static void UploadCorners(const Mesh &mesh, Mesh::Uploaded &card) {
    std::vector<std::uint32_t> corners;
    corners.reserve(static_cast<std::size_t>(mesh.TriangleCount()) * 3);
    card.parts.clear();
    for (const auto &part : mesh.parts) {
        const std::size_t first = corners.size();
        // One or two corners left over at the end make no triangle and are passed over.
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const std::uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
            // A corner number beyond the vertices would make the card read outside the buffer, so
            // such a triangle is left out as well.
            if (a == b || b == c || std::max({a, b, c}) >= card.vertices)
                continue; // taken away by making its corners equal
            corners.insert(corners.end(), {a, b, c});
        }
        card.parts.emplace_back(first, static_cast<int>(corners.size() - first));
    }
    glBindVertexArray(card.array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card.corners);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * 4), corners.data(), GL_STATIC_DRAW);
}

// Sends a mesh if this context doesn't have it yet or if its version has changed, and otherwise
// returns at once. The mesh is const for callers because the drawn shape stays the same; what
// changes is its note of what lies on the card. It leaves the mesh's own array bound after
// sending, but binds nothing when the mesh was up to date.
Mesh::Uploaded &Painter::Upload(const Mesh &constant) {
    Mesh &mesh = const_cast<Mesh &>(constant);
    if (mesh.uploaded && mesh.uploaded->context == context && mesh.uploaded->version == mesh.Version())
        return *mesh.uploaded;
    if (!mesh.uploaded || mesh.uploaded->context != context) {
        mesh.uploaded = std::make_shared<Mesh::Uploaded>();
        mesh.uploaded->context = context;
        glGenVertexArrays(1, &mesh.uploaded->array);
        glGenBuffers(1, &mesh.uploaded->buffer);
        glGenBuffers(1, &mesh.uploaded->corners);
    }
    Mesh::Uploaded &card = *mesh.uploaded;
    card.version = mesh.Version();
    if (!mesh.positions.empty()) UploadVertices(mesh, card); // else they are there, and only the corners have changed
    UploadCorners(mesh, card);
    // Works on the array that UploadCorners has just left bound. Cards that can start at any
    // instance need no other pointer later on.
    PointToInstance(0);
    if (!mesh.keepsVertices) mesh.DropVertices();
    return card;
}

/// Where the bound mesh reads what differs from one of its instances to the next.
void Painter::PointToInstance(std::size_t first) {
    // A pointer remembers the buffer bound at the moment it is set, so this comes first. The rows
    // of the matrix go to places 7 to 9 and the lightmap frame to 10. Place 11 reads two numbers
    // from firstBone on, so what comes after that field in Instance must stay there.
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    const std::size_t start = first * sizeof(Instance);
    for (int row = 0; row < 3; ++row)
        glVertexAttribPointer(7 + row, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
            reinterpret_cast<void *>(start + offsetof(Instance, rows) + row * sizeof(Vec4)));
    glVertexAttribPointer(10, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
        reinterpret_cast<void *>(start + offsetof(Instance, lightmapFrame)));
    glVertexAttribPointer(
        11, 2, GL_FLOAT, GL_FALSE, sizeof(Instance), reinterpret_cast<void *>(start + offsetof(Instance, firstBone)));
}

/// How the bound texture is read.
static void SetReading(const Texture &texture) {
    // With no smaller forms this limit is 0, and the filters below, which ask for smaller levels,
    // still find the texture complete. The settings are sent once, when the texture first reaches
    // this context.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.smallerForms);
    const GLint wrap = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(
        GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
    // Without a card a single picture of a road seen flat would take minutes with it
    const std::string_view card = reinterpret_cast<const char *>(glGetString(GL_RENDERER));
    if (card.find("llvmpipe") == card.npos && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic"))
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
}

// Leaves early if the card has this version. A texture it knows gets just the changed rows, a new
// one is sent whole. When there is something to send, the texture is bound on whichever unit is
// active, so callers choose that unit first.
Texture::Uploaded &Painter::Upload(Texture &texture) {
    const bool known = texture.uploaded && texture.uploaded->context == context;
    if (known && texture.uploaded->version == texture.Version()) return *texture.uploaded;
    if (!known) {
        texture.uploaded = std::make_shared<Texture::Uploaded>();
        texture.uploaded->context = context;
        glGenTextures(1, &texture.uploaded->texture);
    }
    texture.uploaded->version = texture.Version();
    glBindTexture(GL_TEXTURE_2D, texture.uploaded->texture);
    if (known) {
        // With a width of 256 and changes in rows 10 to 13, from is 10 and changedEnd is 14, so
        // four rows are sent beginning at byte 10 * 256 * 4 = 10240.
        const int from = texture.changedFrom, rows = texture.changedEnd - from;
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, texture.Width(), rows, GL_RGBA, GL_UNSIGNED_BYTE,
            texture.Pixels().data() + static_cast<std::ptrdiff_t>(from) * texture.Width() * 4);
    } else {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_SRGB8_ALPHA8, texture.Width(), texture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
            texture.Pixels().data());
        SetReading(texture);
    }
    // An empty range turned inside out: it starts at the end and ends at the start, so the next
    // change can widen it with a plain minimum and maximum.
    texture.changedFrom = texture.Height();
    texture.changedEnd = 0;
    if (texture.smallerForms > 0) glGenerateMipmap(GL_TEXTURE_2D);
    // Swapping with an empty vector gives the memory back, where clear would keep it reserved.
    if (!texture.keepsPixels) std::vector<std::uint8_t>().swap(texture.Pixels());
    return *texture.uploaded;
}

void Painter::Bind(int unit, const std::shared_ptr<Texture> &texture, GLuint otherwise, bool coded) {
    // The unit must be active before Upload is called, as sending a texture binds it on the active
    // one and would otherwise push out what another unit holds.
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture ? Upload(*texture).texture : otherwise);
    // A sampler overrides the filter and wrapping of the texture on its unit. The painter's own
    // textures get 0, which means their own settings. Without coded the unit's sampler isn't
    // touched, which is why ForgetSamplers has to follow a coded stretch.
    if (coded) glBindSampler(unit, texture ? codedSamplers[texture->smooth + 2 * texture->repeat] : 0);
}

// Samplers belong to units and not to programs, so one left behind would also change how later
// passes read their pictures. These three are the units that coded reading is used on.
void Painter::ForgetSamplers() {
    for (const int unit : {Picture0, Mask, GlowPicture})
        glBindSampler(unit, 0);
}

void Painter::Free(Buffers &buffers) {
    const GLuint frames[] = {buffers.resolvedFrame, buffers.frame}, stores[] = {buffers.color, buffers.depth};
    // Without multisampling both names are the same framebuffer and it must be deleted once; the
    // resolved one stands first so that a count of 1 is enough. Names of 0 are ignored by OpenGL,
    // so an empty Buffers may be freed too.
    glDeleteFramebuffers(buffers.frame == buffers.resolvedFrame ? 1 : 2, frames);
    glDeleteRenderbuffers(2, stores);
    const GLuint textures[] = {buffers.resolved, buffers.resolvedDepth};
    glDeleteTextures(2, textures);
    buffers = {};
}

// Makes room for a picture of the world, and does so again when size, samples or format have
// changed. With samples, drawing goes into renderbuffers and is copied to the resolved textures
// later. With none, both framebuffers are one and there is nothing to copy.
void Painter::Resize(Buffers &buffers, int width, int height, int wanted, GLenum format) {
    if (buffers.width == width && buffers.height == height && buffers.samples == wanted && buffers.format == format)
        return;
    Free(buffers);
    buffers.format = format;
    buffers.width = width;
    buffers.height = height;
    buffers.samples = wanted;
    // MakeTexture binds on the active unit; unit 0 is chosen because it is bound anew before each
    // use, while the shadow map and the lamp cells must stay on theirs.
    glActiveTexture(GL_TEXTURE0);
    buffers.resolved = MakeTexture(
        width, height, format, GL_RGBA, format == GL_RGBA8 ? GL_UNSIGNED_BYTE : GL_HALF_FLOAT, nullptr, GL_LINEAR);
    glGenFramebuffers(1, &buffers.resolvedFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, buffers.resolvedFrame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, buffers.resolved, 0);
    buffers.resolvedDepth =
        MakeTexture(width, height, GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT, nullptr, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, buffers.resolvedDepth, 0);
    if (wanted == 0) {
        buffers.frame = buffers.resolvedFrame;
        return;
    }
    glGenRenderbuffers(1, &buffers.color);
    glGenRenderbuffers(1, &buffers.depth);
    glGenFramebuffers(1, &buffers.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, buffers.frame);
    glBindRenderbuffer(GL_RENDERBUFFER, buffers.color);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, wanted, GL_RGBA16F, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers.color);
    glBindRenderbuffer(GL_RENDERBUFFER, buffers.depth);
    // The same depth format as the resolved texture above: OpenGL refuses to copy depth between
    // different formats, and DarkenCorners makes such a copy.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, wanted, GL_DEPTH_COMPONENT32F, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffers.depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("The graphics card has no room for a picture of light.");
}

void Painter::Free(Picture &picture) {
    glDeleteFramebuffers(1, &picture.frame);
    glDeleteTextures(1, &picture.texture);
    picture = {};
}

void Painter::Resize(Picture &picture, int width, int height, GLenum format) {
    // The format is not compared, so each picture has to be asked for with the same one every
    // time.
    if (picture.width == width && picture.height == height) return;
    Free(picture);
    picture.width = width;
    picture.height = height;
    glActiveTexture(GL_TEXTURE0);
    picture.texture = MakeTexture(
        width, height, format, GL_RGBA, format == GL_RGBA8 ? GL_UNSIGNED_BYTE : GL_HALF_FLOAT, nullptr, GL_LINEAR);
    glGenFramebuffers(1, &picture.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.texture, 0);
}

// Light

static float Smooth(float low, float high, float value) { return Smooth(InverseLerp(low, high, value)); }

/// The light that reaches what a camera sees.
struct Painter::Heaven {
    // Worked out anew from the lights and the environment wherever it is needed. DrawShadows and
    // SendLight each make one for the camera's layers, and both must come to the same direction,
    // or shadows would not fit the light that falls. Everything here is in linear light.
    Vec3 towardsLight{0, 1, 0}, light{0};
    Vec3 towardsSun{0, 1, 0}, towardsMoon{0, 1, 0};
    Vec3 ambientSky{0}, ambientEquator{0}, ambientGround{0};
    Vec3 zenith{0}, horizon{0}, glow{0};
    float night = 0, dim = 0; // the second: under the open sky
    float low = 0;            // the sun stands near the horizon
    // The first is set when there is a sun and no parallel light replaces it, the second when
    // there is a sun at all. The third tells that lamps under a ceiling have taken the place of
    // sun or moon, and their direction is used for shadows as well.
    bool casts = false, disc = false, inside = false;

    /// The moon's shadows are seen close by only.
    bool Faint() const { return night >= 1 && !inside; }

    explicit Heaven(LayerMask layers) {
        constexpr float Ambient = 0.5f, SunStrength = 1.5f, MoonStrength = 0.16f;
        const Environment &environment = Environment::Get();
        const Light *sun = nullptr, *parallel = nullptr;
        for (const Light *one : GraphicsWorld::Get().lights) {
            if (!(one->layers & layers)) continue;
            if (one->kind == Light::Kind::Sun) sun = one;
            // A parallel light counts if it shines on every layer the camera sees. With camera
            // layers 110 and light layers 010, the bit 100 is left over and the light is passed
            // by. Of several that fit, the last in the list wins, as with suns.
            if (one->kind == Light::Kind::Parallel && !(layers & ~one->layers)) parallel = one;
        }
        ambientSky = ToLinear(environment.ambientSky) * Ambient;
        ambientEquator = ToLinear(environment.ambientEquator) * Ambient;
        ambientGround =
            ToLinear(environment.ambientGround) * Ambient + ambientEquator * 0.3f; // what the ground throws back

        const Vec3 aim = sun ? sun->ForwardAxis() : Vec3(0.3f, -0.8f, 0.5f);
        towardsSun = -aim;
        // For a direction of length 1 this is the sine of the sun's height above the horizon: 1
        // overhead, 0 at the horizon, negative below.
        const float height = towardsSun.y;
        const float day = Smooth(-0.12f, 0.3f, height);
        // Night begins a little under the horizon, at about 2 degrees, and is complete at about
        // 12. Without a sun there is no night.
        night = sun ? Smooth(-0.03f, -0.205f, height) : 0;
        // A bell with its top just above the horizon: 1 at a height of 0.02 and about 0.37 at 0.16
        // or -0.12.
        low = std::exp(-std::pow((height - 0.02f) / 0.14f, 2.0f));

        // The usual exposure is chosen so that brightness below comes out as 1 at both ends: 1.5 /
        // 1.5 by day and 5 / 5 in full night. A value from the sky's material then makes it
        // brighter or darker in proportion. Values of 0 or less count as not set.
        float thickness = 0.8f, exposure = night > 0.5f ? 5 : 1.5f;
        Vec3 tint(1);
        if (environment.sky) {
            if (const float value = environment.sky->GetNumber("_AtmosphereThickness"); value > 0) thickness = value;
            if (const float value = environment.sky->GetNumber("_Exposure"); value > 0) exposure = value;
            if (const Vec4 value = environment.sky->GetVector("_SkyTint"); value.w > 0)
                tint = ToLinear({value.x, value.y, value.z, 1}) * 4.6f; // middle grey changes nothing
        }
        const float brightness = exposure / (1.5f + 3.5f * night), air = std::clamp(thickness / 0.8f, 0.0f, 1.5f);
        const Vec3 dayZenith(0.055f, 0.235f, 0.67f), dayHorizon(0.42f, 0.69f, 0.90f);
        const Vec3 duskZenith(0.07f, 0.09f, 0.30f), duskHorizon(0.95f, 0.36f, 0.16f);
        const Vec3 nightZenith(0.004f, 0.007f, 0.022f), nightHorizon(0.016f, 0.026f, 0.07f);
        zenith = glm::mix(nightZenith, dayZenith * (0.4f + 0.6f * air), day);
        horizon = glm::mix(nightHorizon, dayHorizon, day);
        // Dusk is mixed in by at most 60 percent overhead and 75 percent at the horizon, and less
        // where the air is thin. The tint is for the zenith alone, so the horizon keeps its
        // colour.
        zenith = glm::mix(zenith, duskZenith, low * 0.6f * std::min(air, 1.0f)) * brightness * tint;
        horizon = glm::mix(horizon, duskHorizon, low * 0.75f * std::min(air, 1.0f)) * brightness;
        glow = glm::mix(Vec3(1.0f, 0.85f, 0.6f) * 0.5f, Vec3(1.0f, 0.42f, 0.12f) * 1.3f, low) * (1 - night);
        disc = sun != nullptr;

        // By night the moon stands opposite, never lower than its light is pleasant
        towardsMoon = glm::normalize(Vec3(-towardsSun.x, std::max(std::abs(height), 0.5f), -towardsSun.z));
        if (parallel) {
            towardsLight = -parallel->ForwardAxis();
            light = ToLinear(parallel->color) * parallel->strength * SunStrength * 0.8f;
            // A parallel light fixes the whole scene: the night is taken back and the steps below
            // are left out, so it throws no shadows and the surrounding light stays as the
            // environment gives it.
            night = 0;
            return;
        }
        if (!sun) return;
        const Vec3 color = ToLinear(sun->color) * sun->strength;
        const Vec3 warmth = glm::mix(Vec3(1.0f, 0.40f, 0.13f), Vec3(1.05f, 0.95f, 0.78f), Smooth(0.0f, 0.42f, height));
        constexpr float gone = -0.12f; // dusk lasts until the lamps burn
        // Both the sun's and the moon's strength are 0 at this height and grow away from it. The
        // direction can therefore jump from one to the other without anyone seeing the light
        // change place.
        if (height > gone) {
            towardsLight = glm::normalize(
                Vec3(towardsSun.x, std::max(height, 0.06f), towardsSun.z)); // never quite level, or shadows have no end
            light = color * warmth * SunStrength * Smooth(gone, 0.10f, height);
        } else {
            towardsLight = towardsMoon;
            light = color * Vec3(0.55f, 0.7f, 1.0f) * MoonStrength * Smooth(gone, -0.2f, height);
        }
        casts = true;
        dim = night * std::clamp(environment.outdoors, 0.0f, 1.0f);
        const Vec3 blue =
            glm::mix(Vec3(1), Vec3(0.92f, 1.02f, 1.24f), day * environment.outdoors); // what the sky adds to the shade
        // First all three are tinted, for blue daylight shade, for night and for dusk. The sums
        // further down come after that on purpose: what they add is not tinted again.
        for (Vec3 *ambient : {&ambientSky, &ambientEquator, &ambientGround})
            *ambient *= blue * glm::mix(Vec3(1), Vec3(0.35f, 0.49f, 0.92f), dim) *
                        glm::mix(Vec3(1), Vec3(1.0f, 0.84f, 0.88f), low * environment.outdoors);
        const float dusk = low * environment.outdoors, open = day * environment.outdoors;
        ambientSky *= 1 + 0.4f * open; // shade is soft under a bright sky
        ambientEquator *= 1 + 0.15f * open;
        ambientGround += Vec3(0.06f, 0.038f, 0.02f) * open; // sunlit streets are warm
        ambientSky += Vec3(0.34f, 0.21f, 0.25f) * dusk;
        ambientEquator += Vec3(0.16f, 0.08f, 0.09f) * dusk;
        ambientSky *= glm::mix(Vec3(1), Vec3(1.25f, 1.25f, 2.3f), dim); // blue between the lamps' warm pools
        ambientEquator *= 1 + 0.3f * dim; // lit streets and windows show people and leaves, from below too
        // Taken after the equator has been raised, so the ground gets half of the brighter value.
        ambientGround += ambientEquator * 0.5f * dim;
        if (environment.outdoors < 1) { // inside, lamps under the ceiling give the walls their shades
            // The strength goes over gradually: at outdoors 0.25 the light is three quarters lamp
            // and one quarter sky. The direction changes at once, as soon as outdoors falls below
            // 1.
            light = glm::mix(Vec3(0.55f, 0.52f, 0.46f), light, std::max(environment.outdoors, 0.0f));
            towardsLight = glm::normalize(Vec3(0.30f, 0.90f, -0.25f));
            inside = true;
            ambientGround += ambientEquator * 0.25f * (1 - environment.outdoors); // floors light the ceiling
            for (Vec3 *ambient : {&ambientSky, &ambientEquator, &ambientGround})
                *ambient *= 1.15f;
        }
    }
};

// Chooses the lamps near the eye, writes them into the block at place 1 and notes for each cell of
// a square grid on the ground which lamps matter there. A pixel then has to look at no more than
// eight lamps instead of 255.
void Painter::SetLamps(LayerMask layers, Vec3 eye) {
    struct Near {
        const Light *light;
        Vec3 position;
        float distance;
    };
    // Kept between calls to spare allocations, as are the lists below, so this must not run in two
    // threads at once.
    static std::vector<Near> near;
    near.clear();
    const float reach = LampCells * LampCellSize / 2;
    for (const Light *one : GraphicsWorld::Get().lights) {
        if (one->kind == Light::Kind::Sun || one->kind == Light::Kind::Parallel || !(one->layers & layers) ||
            one->strength <= 0 || one->range <= 0)
            continue;
        const Vec3 position(GraphicsWorld::Get().DrawnMatrix(one->Object())[3]);
        // Distance to the rim of the lamp's reach, negative when the eye is within it. A strong
        // lamp far away can so come before a weak one nearby.
        const float distance = Distance(position, eye) - one->range;
        if (distance < reach) near.push_back({one, position, distance});
    }
    float last = 1e9f; // what lies farther is left out, so the farthest ones fade
    if (near.size() > MostLamps) {
        // Puts the 255 nearest in front without ordering them, which is cheaper than a full sort.
        // What stands at the next place is the nearest lamp left out, and its distance is where
        // the fading ends.
        std::nth_element(near.begin(), near.begin() + MostLamps, near.end(),
            [](const Near &a, const Near &b) { return a.distance < b.distance; });
        last = near[MostLamps].distance;
        near.resize(MostLamps);
    }
    // Collect asks these spheres whether a thing is lit by a lamp. They are filled before the
    // return below, so they are up to date even when nothing is sent.
    lampReach.clear();
    for (const Near &one : near)
        lampReach.emplace_back(one.position, one.light->range);
    // If lamps burned the last time, the empty cells are still sent once, so that the old ones
    // don't remain on the card.
    if (near.empty() && !lampsLit) return; // by day
    lampsLit = !near.empty();
    static std::vector<Vec4> lamps;
    lamps.assign(MostLamps * 3, Vec4(0));
    static std::vector<std::array<std::uint8_t, LampsInCell>> cells;
    static std::vector<std::array<float, LampsInCell>> strengths;
    cells.assign(LampCells * LampCells, {});
    strengths.assign(LampCells * LampCells, {});
    // The grid moves in whole cells, so a lamp doesn't wander between cells with each step. An eye
    // at x = 19 gives 16 - 256 = -240. SendLight works out the same corner for the shader, and the
    // two must agree.
    const Vec2 corner = glm::floor(Vec2(eye.x, eye.z) / LampCellSize) * LampCellSize - reach;
    for (std::size_t i = 0; i < near.size(); ++i) {
        constexpr float Fading = 25; // metres
        const Light &light = *near[i].light;
        const Vec3 position = near[i].position;
        // Over the last 25 metres before the nearest lamp left out, light fades: one 10 metres
        // nearer than that shines with 0.4 of its strength. If none was left out, last is so great
        // that the share is 1.
        const float shines = light.strength * Clamp01((last - near[i].distance) / Fading);
        // A cosine is never below -1, so -2 leaves a lamp without any cone. A spot of 90 degrees
        // gets outer 0.707 and edge 0.146, half of what lies between the rim and the middle of the
        // cone. Clamping the angle keeps edge above 0 for the division.
        float outer = -2, edge = 1;
        if (light.kind == Light::Kind::Spot) {
            outer = std::cos(std::clamp(light.angle, 1.0f, 179.0f) * ToRadians / 2);
            edge = (1 - outer) * 0.5f;
        }
        lamps[i * 3] = Vec4(position, 1 / (light.range * light.range));
        lamps[i * 3 + 1] = Vec4(ToLinear(light.color) * shines * 1.6f, 1 / edge);
        lamps[i * 3 + 2] = Vec4(light.ForwardAxis(), outer);
        const Vec2 place = (Vec2(position.x, position.z) - corner) / LampCellSize;
        const float span = light.range / LampCellSize;
        // Cells the lamp may touch, cut to the grid. For a lamp wholly outside it the upper end
        // falls below the lower and the loops do nothing.
        const int lowX = std::max(0, static_cast<int>(std::floor(place.x - span))),
                  highX = std::min(LampCells - 1, static_cast<int>(std::floor(place.x + span)));
        const int lowZ = std::max(0, static_cast<int>(std::floor(place.y - span))),
                  highZ = std::min(LampCells - 1, static_cast<int>(std::floor(place.y + span)));
        for (int z = lowZ; z <= highZ; ++z) {
            for (int x = lowX; x <= highX; ++x) {
                // The point of the cell nearest to the lamp, which is the lamp's own place when it
                // stands inside. If even this lies beyond its range, the lamp can't light anything
                // in the cell.
                const Vec2 nearest = glm::clamp(place, Vec2(x, z), Vec2(x + 1, z + 1));
                const float away = glm::distance(place, nearest) / std::max(span, 0.01f);
                if (away >= 1) continue;
                const float strength = shines * (1 - away);
                auto &weakest = strengths[z * LampCells + x];
                // Empty slots have strength 0, so they are filled first and from the front. After
                // that a lamp must beat the weakest one to take its slot.
                const std::size_t slot = std::min_element(weakest.begin(), weakest.end()) - weakest.begin();
                if (strength <= weakest[slot]) continue;
                weakest[slot] = strength;
                // Counted from 1, as 0 means an empty slot; the last of 255 lamps just fits into
                // the byte.
                cells[z * LampCells + x][slot] = static_cast<std::uint8_t>(i + 1);
            }
        }
    }
    for (std::size_t cell = 0; quick && cell < cells.size(); ++cell) { // only the first ones are read
        // Slots fill in order, so an empty fifth one means there are four lamps or fewer and they
        // all stand in the half that is read. Otherwise the strongest are moved to the front, with
        // the strengths negated to sort them downwards.
        if (!cells[cell][LampsInCell / 2]) continue;
        std::array<std::pair<float, std::uint8_t>, LampsInCell> ordered;
        for (std::size_t slot = 0; slot < LampsInCell; ++slot)
            ordered[slot] = {-strengths[cell][slot], cells[cell][slot]};
        std::sort(ordered.begin(), ordered.end());
        for (std::size_t slot = 0; slot < LampsInCell; ++slot)
            cells[cell][slot] = ordered[slot].second;
    }
    glActiveTexture(GL_TEXTURE0 + LampCellsUnit);
    glBindTexture(GL_TEXTURE_2D, lampCells);
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, 0, 0, LampCells * LampsInCell, LampCells, GL_RED_INTEGER, GL_UNSIGNED_BYTE, cells.data());
    glBindBuffer(GL_UNIFORM_BUFFER, lampBlock);
    // The buffer is given whole new contents instead of being changed in place, so the driver need
    // not wait for earlier draws that still read the old ones.
    glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(lamps.size() * sizeof(Vec4)), lamps.data(), GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 1, lampBlock);
}

// What is drawn

void Painter::BeginFrame() {
    EmptyTrash();
    instances.clear();
    // One entry for each watched thing, -1 until it is first drawn. The list of watched things
    // must be complete before this and keep its order through the frame, because entries are found
    // by index.
    instanceOf.assign(GraphicsWorld::Get().watched.size(), -1);
    bones.clear();
    bonesUploaded = 0;
    shadowsReady = false;
    current = nullptr;
}

// Gives the number of a thing's instance, writing it on first demand. Shadows and all cameras of a
// frame share it, so matrices and bones are worked out once. A number is returned and not a
// reference, as the list may move when it grows.
int Painter::InstanceOf(std::size_t index) {
    if (instanceOf[index] >= 0) return instanceOf[index];
    const GraphicsWorld &world = GraphicsWorld::Get();
    const GraphicsWorld::Watched &one = world.watched[index];
    Instance instance;
    // Turned so that its rows can be stored one by one. The fourth is 0 0 0 1 for every such
    // matrix and is left out, which saves a quarter.
    const Mat4 matrix = glm::transpose(world.DrawnMatrix(*one.object));
    for (int row = 0; row < 3; ++row)
        instance.rows[row] = matrix[row];
    instance.lightmapFrame = one.renderer->lightmapPlace;
    if (one.skinned) {
        const auto &renderer = static_cast<const SkinnedRenderer &>(*one.renderer);
        const auto &poses = one.mesh->bindPoses;
        // Bones are counted in matrices and the list in rows: if 40 bones are there already, it
        // holds 120 rows and this mesh begins at 40.
        instance.firstBone = static_cast<float>(bones.size() / 3);
        instance.bonesPerVertex = static_cast<float>(renderer.bonesPerVertex);
        // At least one bone is written, so a skinned mesh without poses still has a matrix to
        // follow. A bone whose object has gone takes the matrix of the thing itself, and one
        // without a pose uses none.
        for (std::size_t bone = 0; bone < std::max<std::size_t>(poses.size(), 1); ++bone) {
            const SceneObject *follows = bone < renderer.bones.size() ? renderer.bones[bone].Get() : nullptr;
            const Mat4 rows =
                follows ? glm::transpose(world.DrawnMatrix(*follows) * (bone < poses.size() ? poses[bone] : Mat4(1)))
                        : matrix;
            bones.insert(bones.end(), {rows[0], rows[1], rows[2]});
        }
    }
    instances.push_back(instance);
    return instanceOf[index] = static_cast<int>(instances.size()) - 1;
}

void Painter::UploadBones() {
    // Within a frame the list just grows, so an equal count means that the card has it all. The
    // shadows may have sent the bones of some things and a camera then adds others.
    if (bones.size() == bonesUploaded) return;
    bonesUploaded = bones.size();
    constexpr std::size_t Row = BonesInRow * 3;
    // Rounded up to whole rows: 300 bones are 900 pixels, which need 2 rows of 768. The copy is
    // filled up to that length, as the card reads every row to its end.
    const std::size_t rows = (bones.size() + Row - 1) / Row;
    bones.reserve(rows * Row);
    std::vector<Vec4> padded(bones);
    padded.resize(rows * Row);
    glActiveTexture(GL_TEXTURE0 + BoneRows);
    glBindTexture(GL_TEXTURE_2D, boneRows);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, Row, static_cast<GLsizei>(rows), 0, GL_RGBA, GL_FLOAT, padded.data());
}

// Such materials mix with what is behind them, leave depth unwritten and throw no shadow. A sky
// part of 3 or more is the plain colour and covers fully.
static bool IsBlended(const Material &material) {
    return material.order > 2500 || material.kind == Material::Kind::Transparent ||
           material.kind == Material::Kind::Glow || material.kind == Material::Kind::Water ||
           (material.kind == Material::Kind::Sky && material.GetNumber("_Part") < 3);
}

/// Of what has the same order: first the sky, its plain colour behind the stars and these behind the clouds.
static int DepthInSky(const Material &material) {
    return material.kind == Material::Kind::Sky ? -static_cast<int>(material.GetNumber("_Part")) : 0;
}

// Lists each part of each thing that passes the tests, for a camera or, without a view, for the
// shadow maps. In the second case smallest is a size in metres and ownShadows tells how near
// things keep their own shadow shape. With a view, SendLight must have run before, as sight, water
// and lamp spheres come from there.
void Painter::Collect(const std::function<bool(const GraphicsWorld::Watched &)> &sees, const View *view,
    LayerMask layers, float smallest, std::vector<Item> &items, Vec3 eye, float ownShadows) {
    const GraphicsWorld &world = GraphicsWorld::Get();
    for (std::size_t i = 0; i < world.watched.size(); ++i) {
        const GraphicsWorld::Watched &one = world.watched[i];
        if (!one.mesh || !one.nearEnough || !(layers & Bit(one.object->Layer()))) continue;
        if (view ? one.renderer->onlyShadow : !one.renderer->castsShadow) continue;
        if (!sees(one)) continue;
        const float distance = view ? Distance(one.centre, view->eye) : 0;
        const float size = std::max({one.halfSize.x, one.halfSize.y, one.halfSize.z}) * 2;
        // For a camera, size * zoom / distance is the share of the picture's height. With a field
        // of 60 degrees zoom is 0.866, so something 1 metre big falls below 0.0015 beyond about
        // 577 metres.
        if (view ? size * view->zoom < distance * smallest : size < smallest) continue;
        const auto &materials = one.renderer->materials;
        // Measured in multiples of its own size: something 1.8 metres tall takes the simpler shape
        // from 10.8 metres on if ownShadows is 6. With 0 it takes it at any distance.
        const bool farShadow = one.renderer->farShadow && Distance(one.centre, eye) >= size * ownShadows;
        const Mesh *mesh = view                       ? one.mesh
                           : farShadow                ? one.renderer->farShadow.get()
                           : one.renderer->shadowMesh ? one.renderer->shadowMesh.get()
                                                      : one.mesh;
        const int instance = InstanceOf(i);
        const Instance &placed = instances[instance];
        // The three rows span a negative volume when the matrix mirrors. Its triangles then run
        // the other way round, and DrawItems has to change which side counts as the front.
        const bool mirrored =
            glm::dot(Vec3(placed.rows[0]), glm::cross(Vec3(placed.rows[1]), Vec3(placed.rows[2]))) < 0;
        const float top = one.centre.y + one.halfSize.y;
        float front = 0;
        bool lamplit = false;
        const std::vector<MeshRenderer::Faded> *faded = nullptr;
        if (view) {
            const Vec3 way = glm::abs(one.centre - view->eye);
            // Distance from the eye to the nearest point of the thing's box, 0 when the eye is
            // inside. Solid things are sorted by it.
            front = glm::length(glm::max(way - one.halfSize, Zero));
            // What lies in the fog shows only where it stands out against the sky
            const float rise = quick ? 0.1f : 0;
            if (front > view->sight && (view->underWater || top - view->eye.y < front * rise)) continue;
            if (view->follows && !one.renderer->FadedThings().empty()) faded = &one.renderer->FadedThings();
            // Compares the gap between box and lamp with the lamp's range, both squared. In the
            // full way everything counts as lit, so that this doesn't split things into more
            // groups.
            lamplit = !quick || std::any_of(lampReach.begin(), lampReach.end(), [&](const Vec4 &lamp) {
                const Vec3 gap = glm::max(glm::abs(one.centre - Vec3(lamp)) - one.halfSize, Zero);
                return glm::dot(gap, gap) < lamp.w * lamp.w;
            });
            // Flat ground lies behind what stands on it
            if (one.halfSize.y < 0.1f * std::min(one.halfSize.x, one.halfSize.z))
                front = glm::length(way + one.halfSize);
        }
        for (std::size_t part = 0; part < mesh->parts.size(); ++part) {
            if (mesh->parts[part].empty()) continue;
            const Material *material =
                materials.empty() ? nullptr : materials[std::min(part, materials.size() - 1)].get();
            if (!material) material = plain.get();
            if (view && view->underWater && material->kind == Material::Kind::Sky) continue; // the surface mirrors it
            if (!view && (IsBlended(*material) || material->kind == Material::Kind::Sky)) continue;
            // Just surfaces with holes need their own picture in a shadow map. Giving the others
            // one common material lets DrawItems join them.
            if (!view && material->GetNumber("_Cutoff") <= 0) material = plain.get(); // one dark shape is like another
            items.push_back({material, mesh, static_cast<int>(part), one.renderer->lightmap, mirrored, one.skinned,
                lamplit, faded, instance, -1, distance, top, front});
        }
    }
}

/// None where nothing was baked.
static const std::shared_ptr<Texture> &LightmapOf(int number) {
    // A lasting empty pointer, because the function returns a reference and a temporary would be
    // gone by then.
    static const std::shared_ptr<Texture> none;
    const auto &lightmaps = Environment::Get().lightmaps;
    return number >= 0 && number < static_cast<int>(lightmaps.size()) ? lightmaps[number] : none;
}

void Painter::SetMaterial(Program &program, const Material &material, int lightmap, bool depthOnly) {
    // Nothing to do if this program was the last to be dressed and in the same things. Its own
    // notes would not be enough: another program may have bound different textures since, while
    // the uniforms here still look right.
    if (dressed == &program && program.material == &material && program.lightmap == lightmap) return;
    dressed = &program; // all programs share the bound textures
    program.material = &material;
    program.lightmap = lightmap;
    const GLuint ownSpot = &material == softSpot.get() || &material == glowingSpot.get() ? spot : white;
    const bool coded = quick && codedSamplers[0];
    Bind(Picture0, material.GetTexture(), ownSpot, coded);
    const Vec2 scale = material.textureScale, offset = material.textureOffset;
    glUniform4f(program.textureFrame, scale.x, scale.y, offset.x, offset.y);
    // A lightmap strength of -1 tells the shader that there is no baked light. A cutoff of 0 means
    // that no holes are cut.
    glUniform4f(program.surface, std::clamp(material.shine, 0.0f, 1.0f), material.GetNumber("_Cutoff"),
        LightmapOf(lightmap) ? Environment::Get().lightmapStrength : -1, material.twoSided);
    if (depthOnly) return;

    const Vec4 tint = material.GetVector("_TintColor"), brightness = material.GetVector("_EmisColor");
    Color color = material.GetColor();
    Vec3 base = ToLinear(color);
    // A fourth part above 0 marks the brightness as set. Lit surfaces don't use it.
    const bool bright = brightness.w > 0 && material.kind != Material::Kind::Lit;
    if (bright) base *= ToLinear(Color{brightness.x, brightness.y, brightness.z, 1});
    const float alpha = color.a * material.GetColor("_FadeAlpha").r; // 1 when not set
    glUniform4f(program.baseColor, base.x, base.y, base.z, alpha);
    const Vec3 dye = ToLinear(Color{tint.x, tint.y, tint.z, 1});
    glUniform3f(program.dyeColor, dye.x, dye.y, dye.z);
    const Vec3 glow = ToLinear(material.glow) * (material.kind == Material::Kind::Unlit ? 1.0f : 2.0f);
    glUniform3f(program.glow, glow.x, glow.y, glow.z);
    // Nothing is bound if the material has no mask, because KindOf then leaves out the word MASKED
    // and the program doesn't read it. The same goes for the glow picture.
    if (const auto mask = material.GetTexture("_MaskTex")) Bind(Mask, mask, clear, coded);
    if (const auto glowing = material.GetTexture("_GlowTex")) Bind(GlowPicture, glowing, white, coded);
    const auto &baked = LightmapOf(lightmap);
    Bind(LightmapUnit, baked ? baked : unbaked, white);
    glUniform1f(program.snow, material.GetNumber("_Snow"));
    glUniform1f(program.grain, material.GetNumber("_Grain"));
    if (material.kind == Material::Kind::Sky)
        glUniform4f(program.heaven, material.GetNumber("_Clouds") > 0 ? material.GetNumber("_Clouds") : 0.5f, 1,
            material.GetNumber("_Sun"), 1);
    if (material.kind == Material::Kind::Water) {
        Vec4 offsetNow = material.GetVector("_WaveOffset");
        // A material that moves its waves itself is obeyed. Otherwise they drift with the clock:
        // after 10 seconds by 1.4 and 0.8.
        if (offsetNow == Vec4(0)) offsetNow = Vec4(0.14f, 0.08f, 0, 0) * Time::Now();
        const float size = material.GetNumber("_WaveScale") > 0 ? material.GetNumber("_WaveScale") : 0.15f;
        glUniform4f(program.waves, offsetNow.x, offsetNow.y, size * 4, 0.075f);
    }
}

/// Names the program that draws it: what a surface lacks is left out.
std::string Painter::KindOf(const Item &item, bool depthOnly) const {
    // The words become defines in Use and the whole text is the key to the program, so a change in
    // their order makes another program. Play calls this too, which is how a rehearsal arrives at
    // the same programs as real drawing.
    const Material &material = *item.material;
    const bool blended = item.effect >= 0 || IsBlended(material), cutout = material.GetNumber("_Cutoff") > 0;
    std::string kind;
    if (depthOnly) {
        kind = "DEPTH";
    } else if (material.kind == Material::Kind::Sky) {
        const float drawn = material.GetNumber("_Part");
        // The limits lie halfway between the whole numbers, so small inaccuracies of a float don't
        // matter: 1 is clouds, 2 stars and 3 the plain dome.
        kind = drawn < 1.5f ? "DOME CLOUDS" : drawn < 2.5f ? "DOME STARS" : "DOME";
    } else if (material.kind == Material::Kind::Unlit || material.kind == Material::Kind::Glow) {
        kind = "UNLIT";
    } else {
        const bool water = material.kind == Material::Kind::Water, grained = material.GetNumber("_Grain") > 0;
        kind = water ? "WATER" : "LIT";
        if (grained) kind += " GRAINED";
        if (grained || material.shine > 0) kind += " SHINY";
        if (!water && material.GetNumber("_Snow") > 0) kind += " SNOWY";
        if (!grained || LightmapOf(item.lightmap)) kind += " LIGHTMAPPED";
    }
    if (!blended && !depthOnly) kind += " SOLID";
    if (item.skinned) kind += quick ? " SKINNED TWO_BONES" : " SKINNED";
    if (cutout) kind += " CUTOUT";
    if (item.faded) kind += " FADED";
    if (quick && !depthOnly) {
        kind += codedSamplers[0] ? " QUICK CODED" : " QUICK";
        // A processor works out what lamps and windows add even where they are dark
        if (material.GetNumber("_Grain") > 0 && !item.lamplit && ToLinear(material.glow) == Zero) kind += " BY_DAY";
    }
    // For depth the colour doesn't matter, so pictures and masks are named just where they cut
    // holes.
    if (!depthOnly || cutout) {
        if (material.GetTexture() || &material == softSpot.get() || &material == glowingSpot.get()) kind += " TEXTURED";
        if (material.GetTexture("_MaskTex")) kind += " MASKED";
        if (material.GetNumber("_Dyed") > 0) kind += " DYED";
        if (material.GetNumber("_Dissolves") > 0) kind += " DISSOLVING";
        if (material.GetVector("_TintColor").w > 0) kind += " TINTED";
        if (material.GetTexture("_GlowTex")) kind += " GLOW_TEXTURED";
    }
    return kind;
}

// Draws the items in the order given and joins neighbours that differ in nothing but their
// instance. Sorting is the caller's business, and it decides how many calls are saved. For shadows
// it relies on the state BeginShadows has set, and afterwards it leaves depth writing on and
// blending off.
void Painter::DrawItems(const std::vector<Item> &items, bool depthOnly, const Mat4 *shadowView, bool flipped) {
    if (items.empty()) return;
    UploadBones();
    // One entry per item and in the same order, so an item's index is also its place in the
    // buffer. Items without an instance get the values an Instance starts with.
    sent.clear();
    for (const Item &item : items)
        sent.push_back(item.instance >= 0 ? instances[item.instance] : Instance());
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(sent.size() * sizeof(Instance)), sent.data(), GL_STREAM_DRAW);
    // UploadBones returns early when there is nothing new, so the texture is bound here in either
    // case.
    glActiveTexture(GL_TEXTURE0 + BoneRows);
    glBindTexture(GL_TEXTURE_2D, boneRows);
    // What a mesh does not say for itself
    const auto setAbsent = [] {
        // Values for places whose array is off: a normal straight up, white, all weight on the
        // first bone, a matrix that moves nothing and a lightmap frame of full size.
        glVertexAttrib3f(1, 0, 1, 0);
        glVertexAttrib2f(2, 0, 0);
        glVertexAttrib2f(3, 0, 0);
        glVertexAttrib4f(4, 1, 1, 1, 1);
        glVertexAttribI4ui(5, 0, 0, 0, 0);
        glVertexAttrib4f(6, 1, 0, 0, 0);
        glVertexAttrib4f(7, 1, 0, 0, 0);
        glVertexAttrib4f(8, 0, 1, 0, 0);
        glVertexAttrib4f(9, 0, 0, 1, 0);
        glVertexAttrib4f(10, 1, 1, 0, 0);
        glVertexAttrib2f(11, 0, 0);
    };
    setAbsent();
    for (auto &[name, program] : programs)
        program->material = nullptr; // values may have changed since

    for (std::size_t first = 0; first < items.size();) {
        const Item &item = items[first];
        std::size_t end = first + 1;
        // Whatever needs another program, uniform or piece of a buffer ends the group. Items in
        // the order A A A B A make three calls of 3, 1 and 1 instances. Effects are drawn singly.
        while (end < items.size() && item.effect < 0 && items[end].effect < 0 && items[end].mesh == item.mesh &&
               items[end].part == item.part && items[end].material == item.material &&
               items[end].lightmap == item.lightmap && items[end].mirrored == item.mirrored &&
               items[end].faded == item.faded && items[end].lamplit == item.lamplit)
            ++end;
        const int count = static_cast<int>(end - first);
        const Material &material = *item.material;
        const bool blended = item.effect >= 0 || IsBlended(material);
        const std::string kind = KindOf(item, depthOnly);
        Program &program =
            Use(kind, shaders::Vertex, material.kind == Material::Kind::Sky ? shaders::Sky : shaders::Fragment);
        if (shadowView) glUniformMatrix4fv(program.shadowView, 1, GL_FALSE, &(*shadowView)[0][0]);
        SetMaterial(program, material, item.lightmap, depthOnly);
        if (item.faded) {
            // Sent for each group, as these values don't belong to the material. Unused entries
            // are zeros, and things beyond the eighth are not sent.
            std::array<Vec3, MostFaded> things{};
            for (std::size_t i = 0; i < std::min(item.faded->size(), things.size()); ++i)
                things[i] = {(*item.faded)[i].first, (*item.faded)[i].end, (*item.faded)[i].opacity};
            glUniform3fv(program.faded, MostFaded, &things[0].x);
        }

        if (!depthOnly) {
            if (blended || item.faded)
                glEnable(GL_BLEND);
            else
                glDisable(GL_BLEND);
            // Glowing things add their light to what is there and leave the picture's alpha alone.
            // All others cover it in part, and alpha then gathers how much is covered, which
            // pictures with a clear background need.
            if (material.kind == Material::Kind::Glow)
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
            else
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            // What is blended is tested against depth but leaves none, or it would hide things
            // that are drawn after it and lie behind.
            glDepthMask(!blended && material.kind != Material::Kind::Sky);
            if (material.twoSided || item.effect >= 0 || material.kind == Material::Kind::Sky)
                glDisable(GL_CULL_FACE);
            else
                glEnable(GL_CULL_FACE);
            // Corners run clockwise; mirrors and upside-down pictures turn that round
            glFrontFace(item.mirrored != flipped ? GL_CCW : GL_CW);
        }

        ++calls;
        if (item.effect >= 0) {
            const GraphicsWorld::Effect &effect = effects[item.effect];
            if (effect.overAll) glDisable(GL_DEPTH_TEST);
            glBindVertexArray(effectArray);
            // Set once more because drawing with an array switched on may leave the fixed value of
            // that place undefined.
            setAbsent();
            const int quads = static_cast<int>(effect.count / 4);
            // Four vertices are one quad and six corners: an effect that starts at vertex 8 is
            // quad 2 and starts at corner 12, which is byte 48.
            glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_INT,
                reinterpret_cast<void *>(effect.first / 4 * 6 * sizeof(std::uint32_t)));
            if (effect.overAll) glEnable(GL_DEPTH_TEST);
            triangles += quads * 2;
        } else {
            Mesh::Uploaded &mesh = Upload(*item.mesh);
            // Upload may have bound another array or none at all, so the mesh's own is bound in
            // either case.
            glBindVertexArray(mesh.array);
            const auto [corner, corners] = mesh.parts.at(item.part);
            void *const from = reinterpret_cast<void *>(corner * sizeof(std::uint32_t));
            if (startsAnywhere) {
                glDrawElementsInstancedBaseInstance(
                    GL_TRIANGLES, corners, GL_UNSIGNED_INT, from, count, static_cast<GLuint>(first));
            } else {
                // Without base instance the pointers themselves are moved to the group's first
                // entry, and the card counts from 0 again.
                PointToInstance(first);
                glDrawElementsInstanced(GL_TRIANGLES, corners, GL_UNSIGNED_INT, from, count);
            }
            triangles += corners / 3 * count;
        }
        first = end;
    }
    if (quick) ForgetSamplers();
    glBindVertexArray(0);
    // Clearing depth obeys this mask too, so it must be on again before the next camera clears its
    // picture.
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

// The camera's place and axes without the scale of its object. A scaled object would otherwise
// stretch the picture and spoil the distances taken from it.
static Mat4 DrawnPose(const Camera &camera) {
    Mat4 pose = GraphicsWorld::Get().DrawnMatrix(camera.Object());
    for (int axis = 0; axis < 3; ++axis)
        pose[axis] = Vec4(Normalized(Vec3(pose[axis])), 0);
    return pose;
}

// Two square maps of what the light meets first: a fine one close by, a coarse one of the streets around.
void Painter::DrawShadows(const Camera &camera) {
    // Runs for the main camera before anything reads the maps. Each early return leaves
    // shadowsReady as it was at the start of the frame, and SendLight then tells the shaders to go
    // without.
    const Heaven heaven(camera.layers);
    if (!Environment::Get().shadows || !heaven.casts) return;
    if (quick && heaven.towardsSun.y < -0.05f && !heaven.inside) return; // the moon's are faint
    // Axes of the light's own view, with z running the way the light travels. If that is nearly
    // straight up or down, Up would give a cross product of almost nothing, so Forward is taken
    // instead.
    const Vec3 z = -heaven.towardsLight, x = glm::normalize(glm::cross(std::abs(z.y) < 0.99f ? Up : Forward, z)),
               y = glm::cross(z, x);
    const Vec3 eye = camera.Position(), forward = camera.ForwardAxis();
    const Frustum picture(camera.Projection() * glm::inverse(DrawnPose(camera)));
    constexpr float Depth = 400; // metres, before and behind
    const bool coarse = quick || !Environment::Get().detailed; // a quarter of the map, which costs a quarter
    const int size = coarse ? ShadowSize / 2 : ShadowSize;
    BeginShadows(size);
    const bool far = !quick && Environment::Get().detailed && !heaven.Faint();
    for (int cascade = 0; cascade < (far ? 2 : 1); ++cascade) {
        // The fine map covers 48 metres, which makes its texels about 2.3 centimetres at full
        // size. The coarse one widens as the eye rises: 110 metres to each side at the ground, 300
        // from a height of 95.
        const float radius = cascade == 0 ? 24 : std::clamp(110 + eye.y * 2, 110.0f, 300.0f),
                    texel = radius * 2 / static_cast<float>(size);
        // Moved forward, since little behind the eye is needed: with a radius of 24 the map
        // reaches from 4.8 metres behind to 43.2 metres ahead.
        const Vec3 centre = eye + forward * radius * 0.8f;
        // Steps of whole texels keep the edges still while the camera moves
        const float across = std::round(glm::dot(centre, x) / texel) * texel,
                    along = std::round(glm::dot(centre, y) / texel) * texel, deep = glm::dot(centre, z);
        Mat4 view(1);
        for (int axis = 0; axis < 3; ++axis) {
            view[axis][0] = x[axis] / radius;
            view[axis][1] = y[axis] / radius;
            view[axis][2] = z[axis] / Depth;
        }
        view[3] = Vec4(-across / radius, -along / radius, -deep / Depth, 1);
        const float share = coarse ? 0.25f : 0.5f; // of the map, from its middle
        // Leads from -1..1 to places in the map. With a share of 0.5 that is 0..1; with 0.25 it is
        // 0..0.5, the corner that the smaller viewport fills. Depth goes to 0..1 in both cases.
        const Mat4 half(Vec4(share, 0, 0, 0), Vec4(0, share, 0, 0), Vec4(0, 0, 0.5f, 0), Vec4(share, share, 0.5f, 1));
        shadowMatrices[cascade] = half * view;
        shadowTexels[cascade] = texel;

        AimAtShadows(cascade);
        std::vector<Item> items;
        constexpr float OwnShadows = 6; // times somebody's height away all throw the same one
        const Frustum lit(view);
        const auto seen = [&](const GraphicsWorld::Watched &one) {
            // A thing must lie in the light's box, and the picture is asked with the light's way
            // over 400 metres, as something outside the picture may still throw its shadow into
            // it.
            return lit.Sees(one.centre, one.halfSize) && picture.Sees(one.centre, one.halfSize, z * Depth);
        };
        // Things smaller than eight texels are left out: for the fine map at full size about 19
        // centimetres.
        Collect(seen, nullptr, camera.layers, texel * 8, items, eye,
            cascade > 0 ? 0 : OwnShadows); // hands alone before the eye cast none
        // The lamp hangs below the ceiling: only people and furniture stand in its way
        if (heaven.inside)
            std::erase_if(items, [&](const Item &item) { return item.top > eye.y + 0.9f || item.top < eye.y - 4; });
        // Near and far don't matter for depth alone, so the order serves just to bring equal
        // things together for DrawItems.
        std::sort(items.begin(), items.end(), [](const Item &a, const Item &b) {
            return std::tie(a.material, a.mesh, a.part, a.mirrored) < std::tie(b.material, b.mesh, b.part, b.mirrored);
        });
        DrawItems(items, true, &view, false);
    }
    EndShadows();
    shadowsReady = true;
}

void Painter::BeginShadows(int size) {
    // Shadow maps are drawn with ordinary depth even where the world's runs backwards, because
    // their matrices and the comparison of the map expect it. EndShadows goes back.
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_NEGATIVE_ONE_TO_ONE);
    glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
    glViewport(0, 0, size, size);
    glScissor(0, 0, size, size);
    // Clearing ignores the viewport but obeys the scissors, so with the smaller size just the used
    // corner is cleared.
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LESS);
    glDepthMask(GL_TRUE);
    glClearDepth(1);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Pushes the stored depth a little away from the light, more on slanted surfaces. Without it
    // surfaces would shade themselves in stripes.
    glPolygonOffset(1.5f, 2);
}

void Painter::AimAtShadows(int cascade) {
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, shadowMap, 0, cascade);
    // There is no colour picture here, and OpenGL 3.3 calls a framebuffer incomplete if it is told
    // to draw to or read from one that is missing.
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void Painter::EndShadows() {
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_POLYGON_OFFSET_FILL);
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
}

void Painter::DrawSky(const Material &sky, const View &view) {
    // Draws the sky as one triangle over the whole picture. Depth is tested but not written, so it
    // may come before the solid things or after them. A material of another kind, or a sky part of
    // 3, gives a plain colour.
    const bool plainColor = sky.kind != Material::Kind::Sky || sky.GetNumber("_Part") > 2.5f;
    std::string kind = plainColor ? "PLAIN_SKY" : "HEAVEN";
    if (!plainColor && view.night > 0) kind += " NIGHT";
    if (!plainColor && sky.GetNumber("_Clouds") > 0) kind += " CLOUDED";
    if (quick) kind += " QUICK";
    Program &program = Use(kind, shaders::SkyVertex, shaders::Sky);
    glUniformMatrix4fv(program.toWorld, 1, GL_FALSE, &view.toWorld[0][0]);
    const Vec3 color = ToLinear(sky.GetColor());
    glUniform4f(program.baseColor, color.x, color.y, color.z, 1);
    const float stars = sky.GetNumber("_Stars");
    glUniform4f(program.heaven, sky.GetNumber("_Clouds"), stars > 0 ? stars : 1, 0, 1);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glDepthMask(GL_FALSE);
    glBindVertexArray(emptyArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthMask(GL_TRUE);
    ++calls;
}

void Painter::BeginWorld(const Buffers &into) {
    glBindFramebuffer(GL_FRAMEBUFFER, into.frame);
    glViewport(0, 0, into.width, into.height);
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    glEnable(GL_DEPTH_TEST);
    // Backwards depth is cleared to 0, the farthest, and greater is nearer. Equal depth passes in
    // both ways. The clearing itself is left to ClearBehind.
    glDepthFunc(reversed ? GL_GEQUAL : GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glClearDepth(reversed ? 0 : 1);
}

/// Depth from -1 to 1, or counted down from 1.
static Mat4 ProjectionOf(const Camera &camera, float aspect, bool flipped, bool reversed) {
    // The planes are kept at least a centimetre from the eye and from each other, so no division
    // below meets zero.
    const float nearest = std::max(camera.nearPlane, 0.01f), farthest = std::max(camera.farPlane, nearest + 0.01f),
                upwards = flipped ? -1.0f : 1.0f;
    Mat4 projection(0);
    if (camera.orthographic) {
        const float half = std::max(camera.orthographicSize, 1e-4f);
        projection[0][0] = 1 / (half * aspect);
        projection[1][1] = upwards / half;
        projection[2][2] = reversed ? -1 / (farthest - nearest) : 2 / (farthest - nearest);
        projection[3][2] = reversed ? farthest / (farthest - nearest) : -(farthest + nearest) / (farthest - nearest);
        projection[3][3] = 1;
    } else {
        const float zoom = 1 / std::tan(std::clamp(camera.fieldOfView, 1.0f, 179.0f) * ToRadians / 2);
        projection[0][0] = zoom / aspect;
        projection[1][1] = zoom * upwards;
        // Worked through for backwards depth: at the near plane (-n * n + f * n) / (f - n),
        // divided by the distance n, gives 1; at the far plane the sum is 0. In the ordinary way
        // the same points give -1 and 1.
        projection[2][2] = reversed ? -nearest / (farthest - nearest) : (farthest + nearest) / (farthest - nearest);
        projection[2][3] = 1;
        projection[3][2] =
            reversed ? farthest * nearest / (farthest - nearest) : -2 * farthest * nearest / (farthest - nearest);
    }
    return projection;
}

/// Light, fog and lamps for everything that is drawn next. How far one sees in the fog is noted in the view.
void Painter::SendLight(View &view, bool shadowed) {
    // Besides filling the block, this writes night, sight and underWater into the view. Collect
    // and DrawSky read them, so it has to come before both.
    const Heaven heaven(view.layers);
    view.night = heaven.night;
    const Environment &environment = Environment::Get();
    FrameData frame;
    frame.viewProjection = view.viewProjection;
    for (int cascade = 0; cascade < 2; ++cascade)
        frame.shadowMatrix[cascade] = shadowMatrices[cascade];
    // Must come before the next lines, as it decides whether lamps are lit.
    SetLamps(view.layers, view.eye);
    const int lampsSeen = quick ? LampsInCell / 2 : LampsInCell;
    frame.shadowTexels = {shadowTexels[0], shadowTexels[1],
        environment.detailed ? static_cast<float>(heaven.Faint()) : 2, lampsLit ? lampsSeen : 0};
    frame.eye = Vec4(view.eye, Time::Now());
    frame.ambientSky = Vec4(heaven.ambientSky, heaven.dim);
    frame.ambientEquator = Vec4(heaven.ambientEquator, 0);
    frame.ambientGround = Vec4(heaven.ambientGround, 0);
    // The fourth part switches shadows on. All three have to hold: this camera wants them, the
    // maps of this frame are ready and the light casts any.
    frame.sunDirection = Vec4(heaven.towardsLight, shadowed && shadowsReady && heaven.casts ? 1 : 0);
    frame.sunColor = Vec4(heaven.light, heaven.disc ? 1 : 0);
    const Vec3 fog = glm::mix(ToLinear(environment.fogColor), heaven.horizon, heaven.low * 0.7f) *
                     glm::mix(Vec3(1), Vec3(0.30f, 0.37f, 0.62f), heaven.night);
    frame.fogColor = Vec4(fog, environment.fog ? 1 : 0);
    float fogStart = environment.fogStart, fogEnd = environment.fogEnd;
    if (environment.fog) view.sight = fogEnd;
    if (quick && environment.fog) {
        constexpr float Sight = 180; // metres, further from high up
        // In the quick way an eye 40 metres up sees at most 220 metres, and the fog starts no
        // later than at 88. Less is drawn, and the fog hides where it ends.
        fogEnd = std::min(fogEnd, Sight + std::max(view.eye.y, 0.0f));
        fogStart = std::min(fogStart, fogEnd * 0.4f);
        view.sight = fogEnd;
    }
    constexpr float Deepest = 12, Sight = 22; // metres
    if (const float depth = environment.waterLevel - view.eye.y;
        depth > 0 && depth < Deepest && environment.outdoors > 0) {
        const float light = std::max(heaven.ambientSky.g, 0.04f);
        frame.fogColor = Vec4(Vec3(0.03f, 0.20f, 0.25f) * light, 1);
        fogStart = 0;
        view.sight = fogEnd = Sight;
        view.underWater = true;
    }
    // The shader gets the start and one over the length, so it needs no division. The lower limit
    // keeps that finite when start and end coincide.
    frame.fogRange = {fogStart, 1 / std::max(fogEnd - fogStart, 0.1f), 0, 0};
    frame.zenith = Vec4(heaven.zenith, heaven.low);
    frame.horizon = Vec4(heaven.horizon, std::clamp(environment.outdoors, 0.0f, 1.0f));
    frame.sunGlow = Vec4(heaven.glow, 0);
    frame.moonDirection = Vec4(heaven.towardsMoon, heaven.night);
    const float reach = LampCells * LampCellSize / 2;
    const Vec2 corner = glm::floor(Vec2(view.eye.x, view.eye.z) / LampCellSize) * LampCellSize - reach;
    // The same corner as in SetLamps, from the same eye. If one of the two is changed, pixels look
    // up lamps in the wrong cells.
    frame.lampGrid = {corner, 1 / LampCellSize, LampCells};
    glBindBuffer(GL_UNIFORM_BUFFER, frameBlock);
    glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBlock);
    glActiveTexture(GL_TEXTURE0 + ShadowMap);
    glBindTexture(GL_TEXTURE_2D_ARRAY, shadowMap);
}

// Clears what the camera's background asks for. A sky that exists covers everything, so depth
// alone is cleared for it; one that is missing falls back to the colour, multiplied by its alpha.
// With Keep, even the depth of the camera before remains.
static void ClearBehind(const Camera &camera, bool sky) {
    using Background = Camera::Background;
    if (camera.background == Background::Colour || (camera.background == Background::Sky && !sky)) {
        const Vec3 color = ToLinear(camera.backgroundColor) * camera.backgroundColor.a;
        glClearColor(color.x, color.y, color.z, camera.backgroundColor.a);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    } else if (camera.background != Background::Keep) {
        glClear(GL_DEPTH_BUFFER_BIT);
    }
}

void Painter::AddEffects(const Camera &camera, const View &view, const Frustum &frustum, std::vector<Item> &blended) {
    effectVertices.clear();
    effects.clear();
    GraphicsWorld::Get().DrawEffects(camera, view.camera, frustum, effectVertices, effects);
    for (GraphicsWorld::EffectVertex &vertex : effectVertices) {
        // Brought into the form the colours of meshes have, the root of the light, because the
        // same shader reads both. Alpha stays as it is.
        for (int part = 0; part < 3; ++part)
            vertex.color[part] = std::sqrt(ToLinear(vertex.color[part]));
    }
    for (std::size_t i = 0; i < effects.size(); ++i) {
        const GraphicsWorld::Effect &effect = effects[i];
        const Material *material = effect.material ? effect.material
                                   : effect.glows  ? glowingSpot.get()
                                                   : softSpot.get();
        // The item keeps an index into effects, which therefore must not change until the items
        // are drawn. Having no material of its own, an effect gets one of the two round spots.
        blended.push_back({material, nullptr, 0, -1, false, false, false, nullptr, -1, static_cast<int>(i),
            Distance(effect.centre, view.eye), 0, 0});
    }
    if (!effects.empty()) SendEffects();
}

/// In groups that one call draws, each group as near as its nearest member: what lies behind is seldom lit.
void Painter::SortSolid(std::vector<Item> &items) {
    const auto group = [](const Item &item) {
        return std::tie(item.material, item.mesh, item.part, item.lightmap, item.mirrored, item.faded, item.lamplit);
    };
    // Three steps: bring equal things together with the nearest first, give each group the
    // distance of its nearest, then order the groups. A at 2 and 50 metres and B at 10 becomes A A
    // B, one call less than by distance alone.
    std::sort(items.begin(), items.end(),
        [&](const Item &a, const Item &b) { return group(a) != group(b) ? group(a) < group(b) : a.front < b.front; });
    for (std::size_t i = 1; i < items.size(); ++i)
        if (group(items[i]) == group(items[i - 1])) items[i].front = items[i - 1].front;
    // It has to be stable: groups with the same rank would otherwise get mixed, and DrawItems
    // could no longer join them.
    std::stable_sort(items.begin(), items.end(), [](const Item &a, const Item &b) {
        const auto rank = [](const Item &item) { // what is faded comes last: something shows through
            return std::tuple(item.material->order, DepthInSky(*item.material), item.faded != nullptr, item.front);
        };
        return rank(a) < rank(b);
    });
}

/// The farthest first.
void Painter::SortBlended(std::vector<Item> &items) {
    // The material's order goes before distance. Equal distances keep the order they came in, so
    // things don't flicker by changing places from frame to frame.
    std::stable_sort(items.begin(), items.end(), [](const Item &a, const Item &b) {
        return a.material->order != b.material->order ? a.material->order < b.material->order : a.distance > b.distance;
    });
}

void Painter::DrawCamera(const Camera &camera, float aspect, const Buffers &into, bool flipped, bool shadowed) {
    View view;
    view.camera = DrawnPose(camera);
    view.eye = Vec3(view.camera[3]);
    view.layers = camera.layers;
    view.follows = camera.followedSize > 0;
    view.flipped = flipped;
    const Mat4 projection = ProjectionOf(camera, aspect, flipped, reversed), looks = glm::inverse(view.camera);
    view.zoom = camera.orthographic ? 0 : std::abs(projection[1][1]) / 2; // 0: size doesn't depend on the distance
    view.viewProjection = projection * looks;
    // Leads from a place in the picture, -1 to 1, to a direction in the world. Dividing by the
    // projection undoes its zoom and also the sign of a picture drawn upside down.
    view.toWorld = Mat4(view.camera[0] / projection[0][0], view.camera[1] / projection[1][1], view.camera[2], Vec4(0));
    SendLight(view, shadowed);

    BeginWorld(into);
    const Material *sky = camera.background == Camera::Background::Sky ? Environment::Get().sky.get() : nullptr;
    ClearBehind(camera, sky);

    // Its far side goes by distance, as depth may count backwards
    const Frustum frustum(ProjectionOf(camera, aspect, flipped, false) * looks);
    std::vector<Item> all, solid, blended;
    View sized = view;
    // The 0 from above would make everything count as too small, so Collect gets a huge zoom here,
    // and things are kept whatever their distance.
    if (camera.orthographic) sized.zoom = 1e9f;
    const auto seen = [&](const GraphicsWorld::Watched &one) { return frustum.Sees(one.centre, one.halfSize); };
    Collect(seen, &sized, camera.layers, quick ? 0.004f : 0.0015f, all);
    bool domes = false;
    for (const Item &item : all) {
        // The list is chosen by order alone. A transparent material with a low order goes among
        // the solid ones; DrawItems still blends it.
        const bool last = item.material->order > 2500;
        domes |= item.material->kind == Material::Kind::Sky && !last;
        (last ? blended : solid).push_back(item);
    }
    AddEffects(camera, view, frustum, blended);
    SortSolid(solid);
    SortBlended(blended);

    // Sky domes are meshes that lie over the sky, so the sky must be there before them. Without
    // them it comes after the solid things and is worked out just where nothing stands before it.
    if (sky && domes) DrawSky(*sky, view);
    DrawItems(solid, false, nullptr, flipped);
    // Done between the two lists, while depth holds the solid things alone. It is kept for the
    // main camera's own picture and needs one drawn with samples.
    if (&into == &main && into.samples > 0 && !camera.orthographic && &camera == Camera::Main())
        DarkenCorners(into, projection);
    if (sky && !domes) DrawSky(*sky, view);
    DrawItems(blended, false, nullptr, flipped);
}

void Painter::SendEffects() {
    glBindVertexArray(effectArray);
    glBindBuffer(GL_ARRAY_BUFFER, effectBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(effectVertices.size() * sizeof(GraphicsWorld::EffectVertex)),
        effectVertices.data(), GL_STREAM_DRAW);
    // The corners of a quad are the same every time, so they are sent anew just when there are too
    // few, and then for twice as many: 100 vertices are 25 quads and make room for 50.
    if (effectVertices.size() / 4 > effectQuads) {
        effectQuads = effectVertices.size() / 2;
        std::vector<std::uint32_t> corners;
        for (std::uint32_t quad = 0; quad < effectQuads; ++quad) {
            for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3})
                corners.push_back(quad * 4 + corner);
        }
        glBufferData(
            GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * 4), corners.data(), GL_STATIC_DRAW);
    }
    glBindVertexArray(0);
}

// Before the first sight

void Painter::Rehearse(const std::set<Surface> &surfaces) {
    using Pass = Trial::Pass;
    // An empty list that isn't null is enough to add the word FADED. It has to be static, as the
    // trials keep its address until they are played.
    static const std::vector<MeshRenderer::Faded> nothing;
    for (const Surface &surface : surfaces) {
        const std::shared_ptr<Material> &material = surface.material ? surface.material : softSpot;
        Item item{material.get(), surface.skinned ? bonySpeck.get() : speck.get(), 0, surface.lightmap, false,
            surface.skinned, false, nullptr, -1, surface.effect ? 0 : -1, 0, 0, 0};
        const bool solid = !surface.effect && !IsBlended(*material) && material->kind != Material::Kind::Sky;
        if (surface.castsShadow && solid) trials.push_back({Pass::Shadow, material, item});
        const bool furniture = material->GetTexture("_GlowTex") && material->GetNumber("_Grain") <= 0;
        if (surface.skinned || furniture) // people have their portraits, and so has loot
            trials.push_back({Pass::Photograph, material, item});
        // With and without lamps, with and without fading and with two lightmaps a surface gives
        // up to eight trials. Many lead to the same program; Play notices that and skips them.
        for (const bool lamplit : {false, true})
            for (const auto *faded : {static_cast<const std::vector<MeshRenderer::Faded> *>(nullptr), &nothing}) {
                if (faded && !surface.givesWay) continue;
                item.lamplit = lamplit;
                item.faded = faded;
                for (const int lightmap : {surface.lightmap, 0}) { // the same walls stand in rooms with their own light
                    item.lightmap = lightmap;
                    trials.push_back({Pass::World, material, item});
                }
            }
    }
    trials.push_back({Pass::World, glowingSpot,
        {glowingSpot.get(), speck.get(), 0, -1, false, false, false, nullptr, -1, 0, 0, 0, 0}});
    if (const std::shared_ptr<Material> &sky = Environment::Get().sky)
        for (const float night : {0.0f, 1.0f})
            trials.push_back({Pass::Sky, sky, {}, night});
}

void Painter::RehearseSome() {
    constexpr double Most = 0.05; // seconds: a still picture stands before it
    const double until = Time::RealSeconds() + Most;
    const bool simple = quick;
    // The clock is looked at between trials, so a single slow program can go beyond the limit.
    // What is left waits for the next call.
    while (!trials.empty() && Time::RealSeconds() < until) {
        const Trial next = std::move(trials.back());
        trials.pop_back();
        // Portraits are taken in the full way even when the screen is drawn quickly, so their
        // programs must be rehearsed without the quick words.
        quick = simple && next.pass != Trial::Pass::Photograph;
        Play(next);
    }
    quick = simple;
}

void Painter::Play(const Trial &trial) {
    using Pass = Trial::Pass;
    const Material &material = *trial.material;
    if (trial.pass == Pass::Sky) {
        View view;
        view.night = trial.night;
        BeginWorld(main);
        return DrawSky(material, view);
    }
    const bool shadow = trial.pass == Pass::Shadow;
    // A driver's work also depends on how the pictures are read
    std::string kind =
        fmt::format("{} {} {}", KindOf(trial.item, shadow), static_cast<int>(trial.pass), trial.item.effect);
    for (const char *name : {"_MainTex", "_MaskTex", "_GlowTex"})
        if (const auto texture = material.GetTexture(name))
            kind += fmt::format(" {}{}", texture->smooth, texture->repeat);
    // Already played in this form, so the driver has nothing left to prepare.
    if (!rehearsed.insert(kind).second) return;

    if (shadow) {
        BeginShadows(1);
        AimAtShadows(0);
        const Mat4 view(1);
        DrawItems({trial.item}, true, &view, false);
        EndShadows();
        return;
    }
    if (trial.pass == Pass::Photograph) Resize(small, 64, 64, samples);
    BeginWorld(trial.pass == Pass::Photograph ? small : main);
    if (trial.item.effect >= 0) {
        effectVertices.assign(4, {});
        // One effect of four equal corners, which covers no pixel. The item's effect is 0 and so
        // points at this one entry.
        effects = {{&material, Zero, 0, 4}};
        SendEffects();
    }
    DrawItems({trial.item}, false, nullptr, false);
}

// Where surfaces meet, less light arrives from around. Worked out from the solid things' depth, at half the size.
void Painter::DarkenCorners(const Buffers &buffers, const Mat4 &projection) {
    // Three passes: find the corners from depth, smooth the result, multiply it onto the picture.
    // Half the width and height means a quarter of the work for the first two.
    const int wide = std::max(buffers.width / 2, 1), high = std::max(buffers.height / 2, 1);
    Resize(corners, wide, high, GL_RGBA8);
    Resize(softCorners, wide, high, GL_RGBA8);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, buffers.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, buffers.resolvedFrame);
    // Samples can't be read as an ordinary texture, so depth is first brought down to one value
    // per pixel. OpenGL allows no filter but the nearest for depth.
    glBlitFramebuffer(
        0, 0, buffers.width, buffers.height, 0, 0, buffers.width, buffers.height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glBindVertexArray(emptyArray);
    glActiveTexture(GL_TEXTURE0);

    Program &find = Use("CORNERS", shaders::FullVertex, shaders::Corners);
    glUniform2f(find.texel, 1.0f / static_cast<float>(wide), 1.0f / static_cast<float>(high));
    // The two depth terms of the projection let the shader turn depth back into distance, the
    // other two give the width and height of the view there.
    glUniform4f(find.options, projection[2][2], projection[3][2], 1 / projection[0][0], 1 / projection[1][1]);
    glBindFramebuffer(GL_FRAMEBUFFER, corners.frame);
    glViewport(0, 0, wide, high);
    glBindTexture(GL_TEXTURE_2D, buffers.resolvedDepth);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Program &mean = Use("MEAN", shaders::FullVertex, shaders::Mean);
    glUniform2f(mean.texel, 1.0f / static_cast<float>(wide), 1.0f / static_cast<float>(high));
    glBindFramebuffer(GL_FRAMEBUFFER, softCorners.frame);
    glBindTexture(GL_TEXTURE_2D, corners.texture);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    Use("COPY", shaders::FullVertex, shaders::Copy);
    glBindFramebuffer(GL_FRAMEBUFFER, buffers.frame);
    glViewport(0, 0, buffers.width, buffers.height);
    glBindTexture(GL_TEXTURE_2D, softCorners.texture);
    glEnable(GL_BLEND);
    // The new picture is what is there times what is drawn: white changes nothing, 0.5 halves the
    // light.
    glBlendFunc(GL_ZERO, GL_SRC_COLOR);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}

// From light to the screen

void Painter::Finish(const Buffers &from, GLuint frame, int width, int height, bool glare, bool withAlpha) {
    // Brings samples together, adds glare and turns light into screen colours in the given
    // framebuffer. It ends with that framebuffer bound, and TakePicture reads its pixels right
    // after.
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_NEGATIVE_ONE_TO_ONE);
    if (from.frame != from.resolvedFrame) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, from.resolvedFrame);
        glBlitFramebuffer(
            0, 0, from.width, from.height, 0, 0, from.width, from.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(emptyArray);
    // Runs the current program over the whole target. The caller sets program and uniforms before,
    // as they differ from pass to pass.
    const auto pass = [&](GLuint source, GLuint into, int wide, int high) {
        glBindFramebuffer(GL_FRAMEBUFFER, into);
        glViewport(0, 0, wide, high);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, source);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    };
    if (glare) {
        for (int level = 0; level < 2; ++level) {
            // For 1920 by 1080 the glare is worked out at 480 by 270 and at 120 by 67. The second
            // starts from the blurred first one, which gives a wide glow for little work.
            const int share = level == 0 ? 4 : 16, wide = std::max(width / share, 1),
                      high = std::max(height / share, 1);
            Resize(bright[level], wide, high, GL_RGBA16F);
            Resize(blurred[level], wide, high, GL_RGBA16F);
            Program &filter = level == 0 ? Use("BRIGHT", shaders::FullVertex, shaders::Bright)
                                         : Use("BLUR", shaders::FullVertex, shaders::Blur);
            const GLuint source = level == 0 ? from.resolved : bright[0].texture;
            glUniform2f(filter.texel, 1.0f / from.width, level == 0 ? 1.0f / from.height : 0);
            pass(source, bright[level].frame, wide, high);
            Program &blur = Use("BLUR", shaders::FullVertex, shaders::Blur);
            // Across first and then down, twice: two narrow passes cost far less than one over a
            // whole square and look the same. The result ends up in bright again.
            for (int turn = 0; turn < 2; ++turn) {
                glUniform2f(blur.texel, 1.0f / wide, 0);
                pass(bright[level].texture, blurred[level].frame, wide, high);
                glUniform2f(blur.texel, 0, 1.0f / high);
                pass(blurred[level].texture, bright[level].frame, wide, high);
            }
        }
    }
    Program &program = Use("FINAL", shaders::FullVertex, shaders::Final);
    glUniform4f(program.options, glare ? 0.35f : 0, withAlpha, 0, 0);
    for (int level = 0; level < 2; ++level) {
        glActiveTexture(GL_TEXTURE0 + Mask + level);
        // These are the units of softLight and widerLight. Without glare the clear texture adds
        // nothing, so the same program serves both cases.
        glBindTexture(GL_TEXTURE_2D, glare ? bright[level].texture : clear);
    }
    pass(from.resolved, frame, width, height);
    glBindVertexArray(0);
}

void Painter::DrawScreen(int width, int height, const std::vector<std::shared_ptr<const drawing::FlatPicture>> &flat,
    float simple, bool inWindow) {
    // With simple at 0 everything is drawn in full. Otherwise it is the share of width and height
    // for the quick way: 0.5 draws a quarter of the pixels and stretches them.
    calls = triangles = 0;
    const bool worldLeftOut = LeavesWorldOut();
    const std::vector<Camera *> cameras =
        worldLeftOut ? std::vector<Camera *>() : GraphicsWorld::Get().CamerasInOrder();
    // What a later camera paints over as a whole need not be drawn
    const auto covering = std::find_if(cameras.rbegin(), cameras.rend(), [](const Camera *camera) {
        return !camera->target &&
               (camera->background == Camera::Background::Sky || camera->background == Camera::Background::Colour);
    });
    // A reverse iterator's base stands one behind its element, so one is taken off. With cameras
    // sky, keep, colour, keep, drawing starts at the third. If none covers everything, it starts
    // at the first.
    const auto seen = covering == cameras.rend() ? cameras.begin() : covering.base() - 1;
    quick = simple > 0;
    if (const Camera *eye = Camera::Main(); eye && !worldLeftOut) DrawShadows(*eye);
    // Cameras that paint into textures are drawn in the full way. They leave out shadows if the
    // screen is quick, because the maps were then made for the quick programs.
    quick = false;
    for (const Camera *camera : cameras) {
        if (!camera->target) continue;
        const int wide = camera->target->Width(), high = camera->target->Height();
        Resize(small, wide, high, samples);
        // Drawn upside down, since OpenGL's rows start at the bottom and those of our textures at
        // the top.
        DrawCamera(
            *camera, camera->aspect > 0 ? camera->aspect : static_cast<float>(wide) / high, small, true, simple == 0);
        const GLuint texture = Upload(*camera->target).texture;
        GLuint frame = 0;
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        Finish(small, frame, wide, high, false, false);
        glDeleteFramebuffers(1, &frame);
        // Finish leaves other textures bound, so this one is bound again to have its smaller forms
        // made from the new picture.
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, texture);
        glGenerateMipmap(GL_TEXTURE_2D);
    }

    quick = simple > 0;
    const float size = quick ? simple : 1;
    // The quick way has no final pass, so its programs write screen colours themselves and 8 bits
    // per channel are enough. Otherwise light may exceed 1 and needs floats.
    Resize(main, std::max(static_cast<int>(width * size), 1), std::max(static_cast<int>(height * size), 1),
        quick || !Environment::Get().detailed ? 0 : samples, quick ? GL_RGBA8 : GL_RGBA16F);
    Resize(screen, width, height, GL_RGBA8);
    const GLuint frame = inWindow ? 0 : screen.frame;
    glBindFramebuffer(GL_FRAMEBUFFER, main.frame);
    // Black remains wherever a camera with Keep comes first and draws nothing.
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    if (worldLeftOut) {
        RehearseSome();
        // Rehearsing may bind other framebuffers, and its skies do leave something visible, so the
        // picture is cleared again.
        glBindFramebuffer(GL_FRAMEBUFFER, main.frame);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    bool any = false;
    for (auto next = seen; next != cameras.end(); ++next) {
        const Camera *camera = *next;
        if (camera->target) continue;
        DrawCamera(
            *camera, camera->aspect > 0 ? camera->aspect : static_cast<float>(width) / height, main, false, true);
        any = true;
    }
    // Put back to false here, so pictures taken between frames are drawn in the full way.
    if (std::exchange(quick, false)) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, main.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
        glBlitFramebuffer(0, 0, main.width, main.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    } else if (any) {
        Finish(main, frame, width, height, true, false);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        // No camera drew, so the clear colour is still the black set above, and the flat pictures
        // stand on that.
        glClear(GL_COLOR_BUFFER_BIT);
    }
    DrawFlat(flat, frame, width, height);
}

void Painter::DrawFlat(
    const std::vector<std::shared_ptr<const drawing::FlatPicture>> &pictures, GLuint frame, int width, int height) {
    // Lays the flat pictures over the finished frame, each above the one before and without any
    // depth. Texts and pictures stay sharp in the quick way too, as this runs at the frame's full
    // size.
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_NEGATIVE_ONE_TO_ONE);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const bool coded = codedSamplers[0]; // the screen wants the colours as they stand in the file
    Program &program = Use(coded ? "FLAT CODED" : "FLAT", shaders::FlatVertex, shaders::Flat);
    glUniform2f(program.screen, static_cast<float>(width), static_cast<float>(height));
    glBindVertexArray(flatArray);
    for (const auto &picture : pictures) {
        if (!picture || picture->batches.empty()) continue;
        glBindBuffer(GL_ARRAY_BUFFER, flatBuffer);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(picture->vertices.size() * sizeof(drawing::FlatVertex)),
            picture->vertices.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(picture->corners.size() * 4),
            picture->corners.data(), GL_STREAM_DRAW);
        for (const drawing::FlatBatch &batch : picture->batches) {
            if (batch.clipped) {
                // Rounded to whole pixels and kept in order: OpenGL rejects a negative width or
                // height, and a clip turned inside out so becomes an empty one.
                const glm::ivec2 low = glm::max(glm::ivec2(glm::round(batch.clipLow)), glm::ivec2(0)),
                                 high = glm::max(glm::ivec2(glm::round(batch.clipHigh)), low);
                glEnable(GL_SCISSOR_TEST);
                glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
            } else {
                glDisable(GL_SCISSOR_TEST);
            }
            Bind(Picture0, batch.texture, white, coded);
            glDrawElements(GL_TRIANGLES, batch.corners, GL_UNSIGNED_INT,
                reinterpret_cast<void *>(static_cast<std::size_t>(batch.firstCorner) * 4));
            ++calls;
            triangles += batch.corners / 3;
        }
    }
    ForgetSamplers();
    // Clearing and copying obey the scissors as well, so they must not stay on for the next frame.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
}

std::shared_ptr<Texture> Painter::ReadScreen() {
    // Works on the painter's own screen picture, which DrawScreen fills when it doesn't draw into
    // the window. Rows arrive from the bottom up and are turned over; for a height of 3, row 0
    // comes from row 2.
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(screen.width) * screen.height * 4), turned(pixels.size());
    glBindFramebuffer(GL_FRAMEBUFFER, screen.frame);
    glReadPixels(0, 0, screen.width, screen.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    const std::size_t row = static_cast<std::size_t>(screen.width) * 4;
    for (int y = 0; y < screen.height; ++y)
        std::memcpy(&turned[y * row], &pixels[(screen.height - 1 - y) * row], row);
    for (std::size_t i = 3; i < turned.size(); i += 4)
        turned[i] = 255;
    return std::make_shared<Texture>(screen.width, screen.height, std::move(turned), true, false);
}

std::shared_ptr<Texture> Painter::TakePicture(const Camera &camera, int width, int height, bool withAlpha) {
    Resize(small, width, height, samples);
    Resize(photograph, width, height, GL_RGBA8);
    glBindFramebuffer(GL_FRAMEBUFFER, small.frame);
    const Vec3 color = ToLinear(camera.backgroundColor) * camera.backgroundColor.a;
    // Cleared by hand first, because a camera with Keep clears nothing and would show what the
    // shared picture held before.
    glClearColor(color.x, color.y, color.z, camera.backgroundColor.a);
    glClear(GL_COLOR_BUFFER_BIT);
    // The picture is drawn upside down already, so the rows come out from top to bottom and need
    // no turning, unlike in ReadScreen. Shadows are left out, as the maps lie around the main
    // camera.
    DrawCamera(camera, camera.aspect > 0 ? camera.aspect : static_cast<float>(width) / height, small, true, false);
    Finish(small, photograph.frame, width, height, false, withAlpha);
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * height * 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return std::make_shared<Texture>(width, height, std::move(pixels), true, false);
}

}
