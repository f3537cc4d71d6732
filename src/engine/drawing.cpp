#include "engine/drawing.h"

#include "engine/app.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/rehearsal.h"
#include "engine/scene.h"
#include "engine/time.h"

#include "engine/text.h"

#include <SDL2/SDL.h>

namespace engine {

static SDL_Window *window = nullptr;
static SDL_GLContext context = nullptr;
static std::unique_ptr<Painter> painter;
static std::vector<std::shared_ptr<const drawing::FlatPicture>> flatPictures;

namespace drawing {

SDL_Window *Window() { return window; }

void FlatPicture::Clear() {
    vertices.clear();
    corners.clear();
    batches.clear();
}

void FlatPicture::Add(const FlatVertex *added, int vertexCount, const std::uint32_t *addedCorners, int cornerCount,
    const std::shared_ptr<Texture> &texture, const FlatBatch &clipping) {
    if (vertexCount <= 0 || cornerCount <= 0) return;
    const auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), added, added + vertexCount);
    FlatBatch *batch = batches.empty() ? nullptr : &batches.back();
    const bool joins =
        batch && batch->texture == texture && batch->clipped == clipping.clipped &&
        (!batch->clipped || (batch->clipLow == clipping.clipLow && batch->clipHigh == clipping.clipHigh));
    if (!joins) {
        batches.push_back(clipping);
        batch = &batches.back();
        batch->texture = texture;
        batch->firstCorner = static_cast<int>(corners.size());
        batch->corners = 0;
    }
    for (int i = 0; i < cornerCount; ++i)
        corners.push_back(first + addedCorners[i]);
    batch->corners += cornerCount;
}

void ShowFlat(std::vector<std::shared_ptr<const FlatPicture>> pictures) { flatPictures = std::move(pictures); }

}

static bool slowCard = false;
static float sharpness = 1; // of the frames that are shown without a graphics card; adapts to the time they take

/// Physics hears of a change of place only if somebody has looked at the place since the last one. Before a picture
/// everything is looked at, so that a hand-driven game goes on the same way whatever the picture shows, even if nothing
/// is drawn.
static void LookAtEverything() {
    if (!App::Options().handDriven) return;
    std::vector<const Scene *> scenes = {&Scenes::Surviving()};
    for (const Scene *scene : Scenes::All())
        scenes.push_back(scene);
    for (const Scene *scene : scenes)
        for (const SceneObject *root : scene->Roots())
            root->Visit([](const SceneObject &object) { object.Matrix(); });
}

/// Simple: at that share of the screen's size; 0: in full beauty.
static void DrawWorld(float simple, bool inWindow = false) {
    GraphicsWorld &world = GraphicsWorld::Get();
    world.nearForms = simple > 0 ? 0.6f : 1;
    world.Refresh(); // here, too
    world.TakeSmoothPoses();
    if (!painter) return;
    painter->BeginFrame();
    painter->DrawScreen(App::ScreenWidth(), App::ScreenHeight(), flatPictures, simple, inWindow);
}

void drawing::ShowFrame(float wanted) {
    if (!painter) return;
    const double before = Time::RealSeconds();
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // A loading screen that stands still leaves the machine to whoever loads
    static std::tuple<std::vector<std::shared_ptr<const FlatPicture>>, int, int> last;
    std::tuple now(flatPictures, width, height);
    if (painter->worldLeftOut && !painter->Rehearsing() && now == last) return;
    last = std::move(now);
    const bool straight = slowCard && width == App::ScreenWidth() && height == App::ScreenHeight();
    DrawWorld(!slowCard ? 0 : wanted > 0 ? wanted : sharpness, straight);
    if (!straight) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, painter->ScreenBuffer());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(
            0, 0, App::ScreenWidth(), App::ScreenHeight(), 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    }
    SDL_GL_SwapWindow(window);
    if (!slowCard) return;
    glFinish();
    if (painter->LeavesWorldOut() || !Camera::Main()) return; // only the interface was drawn
    constexpr float Least = 0.5f, Step = 0.02f;
    constexpr double TooLong = 0.026, Short = 0.02; // seconds for a picture; the rest of a thirtieth is the game's
    const double took = Time::RealSeconds() - before;
    if (took > TooLong)
        sharpness = std::max(sharpness - Step, Least);
    else if (took < Short)
        sharpness = std::min(sharpness + Step, 1.0f);
}

namespace phase {

void OpenGraphics(const AppOptions &options) {
    if (!options.drawing) return;
    if (!options.window) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // Ctrl+C ends it at once: there is no window to close
    }
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("No picture can be shown: {}", SDL_GetError()));
    if (const std::string driver = SDL_GetCurrentVideoDriver();
        options.window && !std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("There is no display to play on.");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the world is drawn elsewhere first
    const Uint32 look =
        SDL_WINDOW_OPENGL | (options.window ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
    if (SDL_Rect room; options.window && SDL_GetDisplayUsableBounds(0, &room) == 0)
        App::SetScreenSize(std::min(options.width, room.w), std::min(options.height, room.h)); // no edge lies outside
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        App::ScreenWidth(), App::ScreenHeight(), look);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        const std::string reason = SDL_GetError();
        CloseGraphics();
        throw std::runtime_error(fmt::format("The graphics driver offers no OpenGL 3.3: {}", reason));
    }
    const std::string card = reinterpret_cast<const char *>(glGetString(GL_RENDERER));
    static int contexts = 0;
    painter = std::make_unique<Painter>(++contexts);
    slowCard = Contains(card, "llvmpipe") || Contains(card, "softpipe");
    sharpness = 0.7f;
    // More pictures than the screen shows only heat the card; one that is late is shown at once where that is possible.
    if (slowCard || !options.window)
        SDL_GL_SetSwapInterval(0);
    else if (SDL_GL_SetSwapInterval(-1) != 0)
        SDL_GL_SetSwapInterval(1);
    Log::Info("Pictures are drawn by {}.", card);
}

void CloseGraphics() {
    flatPictures.clear();
    painter.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    context = nullptr;
    window = nullptr;
}

void Draw() {
    GraphicsWorld &world = GraphicsWorld::Get();
    world.Simulate(Time::Delta());
    world.Refresh();
    world.GiveWay(Time::Delta());
    world.Judge();
    if (App::Options().window) drawing::ShowFrame(); // else pictures are drawn when they are asked for
    world.TellSeen();
}

}

std::shared_ptr<Texture> Camera::TakePicture(int width, int height, bool withAlpha) {
    width = std::clamp(width, 1, 4096);
    height = std::clamp(height, 1, 4096);
    LookAtEverything();
    GraphicsWorld::Get().Refresh();         // the game may hear of it, whether or not something is drawn
    GraphicsWorld::Get().TakeSmoothPoses(); // which physics hears of
    if (!painter) {                         // nothing is drawn: the picture shows the background
        auto blank = std::make_shared<Texture>(width, height, std::vector<std::uint8_t>(), true, false);
        for (int i = 0; i < width * height; ++i)
            blank->SetPixel(i % width, i / width, withAlpha ? backgroundColor : backgroundColor.WithAlpha(1));
        return blank;
    }
    painter->BeginFrame();
    return painter->TakePicture(*this, width, height, withAlpha);
}

std::shared_ptr<Texture> Screen::Capture(bool simple) {
    LookAtEverything();
    phase::UpdateInterface();
    DrawWorld(simple ? 0.8f : 0);
    return painter ? painter->ReadScreen() : std::make_shared<Texture>(App::ScreenWidth(), App::ScreenHeight());
}

void Rehearsal::LeaveWorldOut() {
    if (painter && App::Options().window) painter->worldLeftOut = true;
}

bool Rehearsal::LeavesWorldOut() { return painter && painter->LeavesWorldOut(); }

void Rehearsal::Begin() {
    if (!painter || !App::Options().window) return;
    std::set<Painter::Surface> surfaces{{.effect = true}};
    const auto look = [&](SceneObject &object) {
        for (const MeshRenderer *one : object.All<MeshRenderer>())
            for (const auto &material : one->materials)
                if (material)
                    surfaces.insert({material, one->lightmap, dynamic_cast<const SkinnedRenderer *>(one) != nullptr,
                        one->givesWay, one->castsShadow});
        for (const Particles *one : object.All<Particles>())
            surfaces.insert({.material = one->material, .effect = true});
        for (const Trail *one : object.All<Trail>())
            surfaces.insert({.material = one->material, .effect = true});
    };
    std::vector<const Scene *> scenes{&Scenes::Surviving()};
    for (const Scene *scene : Scenes::All())
        scenes.push_back(scene);
    for (const Scene *scene : scenes)
        for (const SceneObject *root : scene->Roots())
            root->Visit(look);
    painter->Rehearse(surfaces);
}

bool Rehearsal::Running() { return painter && painter->Rehearsing(); }
void Rehearsal::End() {
    if (!painter) return;
    painter->EndRehearsal();
    painter->worldLeftOut = false;
}

int Screen::DrawCalls() { return painter ? painter->calls : 0; }
int Screen::Triangles() { return painter ? painter->triangles : 0; }

}
