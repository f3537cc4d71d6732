/*
 * Draws and times every frame of a running game and tells of those that take too long or send too
 * much to the graphics driver. WatchFrames puts counting functions in place of three OpenGL
 * entries and adds the Waiting component. The counting functions add to sent, and Waiting takes
 * the sum and clears it once a frame; ReportFrames prints the totals.
 */
#include "benchmarks/waiting.h"

#include "benchmarks/benchmark.h"
#include "core/game_controller.h"
#include "engine/drawing.h"
#include "engine/object.h"
#include "menu/loading_screen.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>
#include <utility>

namespace {

std::size_t sent = 0; // bytes since the last frame

// Four bytes a pixel are assumed whatever the format, so 1024 x 1024 counts as 4 MB.
std::size_t SizeOf(GLsizei width, GLsizei height) {
    return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
}

/// What the driver is handed passes here: these are the entries through which it is called.
void CountSent() {
    // The real entries are kept in statics so that lambdas without captures, which plain function
    // pointers require, can reach them. Statics are set only once, so even a second call would not
    // make a counter call itself.
    static const auto picture = epoxy_glTexImage2D;
    static const auto part = epoxy_glTexSubImage2D;
    static const auto buffer = epoxy_glBufferData;
    epoxy_glTexImage2D = [](GLenum target, GLint level, GLint inside, GLsizei width, GLsizei height, GLint border,
                             GLenum format, GLenum type, const void *pixels) {
        // Without pixels the driver only reserves room and nothing is sent. The same holds for
        // buffers without data.
        sent += pixels ? SizeOf(width, height) : 0;
        picture(target, level, inside, width, height, border, format, type, pixels);
    };
    epoxy_glTexSubImage2D = [](GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height,
                                GLenum format, GLenum type, const void *pixels) {
        sent += SizeOf(width, height);
        part(target, level, x, y, width, height, format, type, pixels);
    };
    epoxy_glBufferData = [](GLenum target, GLsizeiptr size, const void *data, GLenum usage) {
        sent += data ? static_cast<std::size_t>(size) : 0;
        buffer(target, size, data, usage);
    };
}

class Waiting : public engine::Component {
public:
    int frames = 0, late = 0, heavy = 0;

private:
    void OnFrame() override {
        constexpr double Late = 16; // milliseconds
        constexpr std::size_t Megabyte = 1 << 20, Heavy = 8 * Megabyte;
        const double rules = Worked() - before;
        engine::drawing::ShowFrame(0.3f);
        // Moves the mark to where the picture began, so the next difference is the drawing alone
        // and the next frame's rules start after it.
        before += rules;
        const double picture = Worked() - before;
        before += picture;
        const std::size_t bytes = std::exchange(sent, 0);
        // Frames under the loading screen and the first one after it are not judged. Their bytes
        // have already been taken from sent, so they do not burden a later frame.
        sinceLoading = game::GameController::Instance->loading->IsShown() ? 0 : sinceLoading + 1;
        if (sinceLoading < 2) return;
        // Without a graphics card each picture takes long: only what is beyond the usual one counts
        if (sinceLoading == 2) usual = picture;
        const double took = rules + std::max(0.0, picture - usual);
        // The usual time follows slowly, a tenth of the difference each frame. With usual 20 and a
        // picture of 50 ms, 30 ms are counted and usual becomes 23.
        usual += (picture - usual) * 0.1;
        ++frames;
        late += took > Late;
        heavy += bytes > Heavy;
        if (took > Late || bytes > Heavy)
            fmt::print("{:4.0f} s: a frame took {:.1f} ms, its picture {:.1f} instead of {:.1f}, and sent {:.1f} MB\n",
                SinceStart(), rules, picture, usual, static_cast<double>(bytes) / Megabyte);
    }
    double before = 0, usual = 0;
    int sinceLoading = 0;
};

Waiting *waiting = nullptr;

}

void WatchFrames() {
    CountSent();
    waiting = &game::GameController::Instance->Object().Add<Waiting>();
}

void ReportFrames() {
    if (waiting)
        fmt::print("{} frames drawn, {} took longer than 16 ms, {} sent more than 8 MB\n", waiting->frames,
            waiting->late, waiting->heavy);
}
