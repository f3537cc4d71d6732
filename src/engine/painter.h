#pragma once

#include "engine/drawing.h"
#include "engine/graphics_world.h"

#include <epoxy/gl.h>

namespace engine {

struct Mesh::Uploaded {
    GLuint array = 0, buffer = 0, corners = 0;
    std::vector<std::pair<std::size_t, int>> parts; // first corner and count
    std::size_t vertices = 0;
    std::uint64_t version = 0;
    int context = 0;
    ~Uploaded();
};

struct Texture::Uploaded {
    GLuint texture = 0;
    std::uint64_t version = 0;
    int context = 0;
    ~Uploaded();
};

/// Draws the graphics world with the graphics card.
class Painter {
public:
    explicit Painter(int context);
    ~Painter();

    void BeginFrame(); // what stands where may have changed
    /// Simple, for machines without a card: the world is drawn at that share of the size and stretched, straight in the
    /// screen's colours, with plainer light, thicker fog and rough edges. 0: in full beauty. In the window: straight
    /// into it, which must have the same size; else it can be read.
    void DrawScreen(int width, int height, const std::vector<std::shared_ptr<const drawing::FlatPicture>> &flat,
        float simple, bool inWindow = false);
    std::shared_ptr<Texture> TakePicture(const Camera &camera, int width, int height, bool withAlpha);
    std::shared_ptr<Texture> ReadScreen();
    GLuint ScreenBuffer() const { return screen.frame; }

    /// Draws each of these once where nobody sees it, and nothing else until that is done: a driver may work a program
    /// out only when something is drawn with it, which takes up to half a second without a card. One in each frame,
    /// more where it is quick.
    struct Surface {
        std::shared_ptr<Material> material; // none: a soft round spot
        int lightmap = -1;
        bool skinned = false, givesWay = false, castsShadow = false, effect = false;
        auto operator<=>(const Surface &) const = default;
    };
    void Rehearse(const std::set<Surface> &surfaces);
    bool Rehearsing() const { return !trials.empty(); }
    void EndRehearsal() { trials.clear(); }
    bool worldLeftOut = false; // also while nothing is rehearsed
    bool LeavesWorldOut() const { return worldLeftOut || Rehearsing(); }

    int calls = 0, triangles = 0;

private:
    struct Program;
    struct Buffers { // what a picture is drawn into
        int width = 0, height = 0, samples = 0;
        GLenum format = 0;
        GLuint frame = 0, color = 0, depth = 0;                    // with many samples; else the next ones
        GLuint resolvedFrame = 0, resolved = 0, resolvedDepth = 0; // light, before it is fitted to the screen
    };
    struct Picture {
        int width = 0, height = 0;
        GLuint frame = 0, texture = 0;
    };
    struct Instance {
        Vec4 rows[3]{}, lightmapFrame{};
        float firstBone = 0, bonesPerVertex = 0;
    };
    struct View {
        Mat4 camera{1}, viewProjection{1}, toWorld{1};
        Vec3 eye = Zero;
        bool follows = false; // something that is not to be hidden
        float sight = 1e9f; // metres, in the fog
        bool underWater = false;
        float night = 0; // 1: the sun is far below the horizon
        float zoom = 1;  // height of something one metre large at one metre, share of the screen
        LayerMask layers = AllLayers;
        bool flipped = false;
    };
    struct Item {
        const Material *material;
        const Mesh *mesh;
        int part, lightmap;
        bool mirrored, skinned, lamplit;
        const std::vector<MeshRenderer::Faded> *faded; // things within the mesh; none: all are whole
        int instance, effect;
        float distance, top, front; // of its bounds; the last: how far away they begin
    };
    struct Trial {
        enum class Pass { World, Shadow, Photograph, Sky } pass;
        std::shared_ptr<Material> material;
        Item item;
        float night = 0;
    };
    struct Heaven;

    void DrawCamera(const Camera &camera, float aspect, const Buffers &into, bool flipped, bool shadowed);
    void SendLight(View &view, bool shadowed);
    void AddEffects(const Camera &camera, const View &view, const Frustum &frustum, std::vector<Item> &blended);
    static void SortSolid(std::vector<Item> &items);
    static void SortBlended(std::vector<Item> &items);
    void DrawShadows(const Camera &camera);
    /// Smallest: a share of the picture's height, or metres for shadows.
    void Collect(const std::function<bool(const GraphicsWorld::Watched &)> &sees, const View *view, LayerMask layers,
        float smallest, std::vector<Item> &items, Vec3 eye = Zero, float ownShadows = 0);
    void DrawItems(const std::vector<Item> &items, bool depthOnly, const Mat4 *shadowView, bool flipped);
    void DrawSky(const Material &sky, const View &view);
    void BeginWorld(const Buffers &into);
    void BeginShadows(int size);
    void EndShadows();
    void AimAtShadows(int cascade);
    void SendEffects();
    void RehearseSome();
    void Play(const Trial &trial);
    void DarkenCorners(const Buffers &buffers, const Mat4 &projection);
    void DrawFlat(
        const std::vector<std::shared_ptr<const drawing::FlatPicture>> &pictures, GLuint frame, int width, int height);
    void Finish(const Buffers &from, GLuint frame, int width, int height, bool glare, bool withAlpha);
    void SetLamps(LayerMask layers, Vec3 eye);
    int InstanceOf(std::size_t watched);
    void PointToInstance(std::size_t first);
    std::string KindOf(const Item &item, bool depthOnly) const;
    void UploadBones();

    Program &Use(const std::string &kind, const char *vertex, const char *fragment);
    void SetMaterial(Program &program, const Material &material, int lightmap, bool depthOnly);
    void Bind(int unit, const std::shared_ptr<Texture> &texture, GLuint otherwise, bool coded = false);
    void ForgetSamplers();
    Mesh::Uploaded &Upload(const Mesh &mesh);
    Texture::Uploaded &Upload(Texture &texture);
    void Resize(Buffers &buffers, int width, int height, int samples, GLenum format = GL_RGBA16F);
    void Resize(Picture &picture, int width, int height, GLenum format);
    void Free(Buffers &buffers);
    void Free(Picture &picture);

    int context;
    bool reversed;       // depth counts down from 1, which keeps far things apart
    bool startsAnywhere; // a draw may begin with any of the sent instances
    int samples;
    bool quick = false; // simple, as without a card
    std::unordered_map<std::string, std::unique_ptr<Program>> programs;
    Program *current = nullptr;

    Buffers main, small;
    Picture screen, photograph, corners, softCorners, bright[2], blurred[2];
    GLuint white = 0, clear = 0, spot = 0, lampCells = 0, boneRows = 0;
    GLuint codedSamplers[4] = {}; // read a picture's colours as they stand in the file: rough, smooth, each repeated
    GLuint shadowMap = 0, shadowFrame = 0;
    GLuint frameBlock = 0, lampBlock = 0, instanceBuffer = 0, effectArray = 0, effectBuffer = 0, effectCorners = 0,
           emptyArray = 0;
    GLuint flatArray = 0, flatBuffer = 0, flatCorners = 0;
    std::size_t effectQuads = 0;

    std::vector<Instance> instances, sent;
    std::vector<int> instanceOf; // by place among the watched ones, -1: not yet
    std::vector<Vec4> bones;
    std::size_t bonesUploaded = 0;
    std::vector<GraphicsWorld::EffectVertex> effectVertices;
    std::vector<GraphicsWorld::Effect> effects;
    Mat4 shadowMatrices[2]{Mat4(1), Mat4(1)};
    float shadowTexels[2]{1, 1};
    bool shadowsReady = false, lampsLit = true;
    std::vector<Vec4> lampReach; // place and range
    std::shared_ptr<Material> plain, softSpot, glowingSpot;
    std::shared_ptr<Texture> unbaked; // read as lightmaps are, or a driver would compile the program twice
    const Program *dressed = nullptr; // whose material was set last

    std::vector<Trial> trials;
    std::set<std::string> rehearsed;
    std::shared_ptr<Mesh> speck, bonySpeck; // a triangle without size
};

}
