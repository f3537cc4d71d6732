#include "engine/app.h"

#include "engine/user_folder.h"

#include "engine/clock.h"
#include "engine/jobs.h"
#include "engine/lifecycle.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"

#include <csignal>
#include <filesystem>
#include <thread>

#include <fcntl.h>
#include <malloc.h>
#include <unistd.h>

namespace engine {

static AppOptions appOptions;
static bool quitting = false;
static double notYetStepped = 0; // seconds of the last frames that no physics step has covered

std::string UserFolder(const std::string &title) {
    const char *data = std::getenv("XDG_DATA_HOME");
    const char *home = std::getenv("HOME");
    std::filesystem::path folder =
        data && *data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share";
    return folder / ToLower(title);
}

/// Whoever started the program may close its log, or allow it no larger files. That ends nothing, and no file is opened
/// in the log's place.
static void OutliveTheLog() {
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);
    int file;
    while ((file = open("/dev/null", O_RDWR)) >= 0 && file <= STDERR_FILENO) {
    }
    close(file);
}

void App::Open(const AppOptions &options) {
    OutliveTheLog();
    appOptions = options;
    quitting = false;
    notYetStepped = 0;
    // Pictures and forms go back to the system as soon as nobody has them; by itself the allocator keeps ever larger
    // ones.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
    if (options.handDriven) { // every run is the same, whatever went before
        Random::Shared() = Random(1);
        Clock::now = 100; // what happened at 0 is long ago
        Clock::frame = Clock::step = Clock::endOfFrame = 0;
    }
    if (!Settings::Open(options.settingsFolder.empty() ? UserFolder(options.title) : options.settingsFolder))
        throw std::runtime_error(fmt::format("{} runs already: go back to it, or close it first", options.title));
    phase::OpenGraphics(options);
    phase::OpenSound(options);
}

void App::Close() {
    Scenes::RemoveAll();
    phase::CloseWeb();
    Jobs::WaitForAll();
    phase::CloseInput();
    phase::ClosePhysics();
    phase::CloseSound();
    phase::CloseGraphics();
    Settings::Close();
}

void App::Quit() { quitting = true; }
const AppOptions &App::Options() { return appOptions; }
int App::ScreenWidth() { return appOptions.width; }
int App::ScreenHeight() { return appOptions.height; }

void App::SetScreenSize(int width, int height) {
    appOptions.width = std::max(width, 1);
    appOptions.height = std::max(height, 1);
}

void App::Run() {
    double last = Time::RealSeconds();
    while (!quitting) {
        double next = last + 1 / static_cast<double>(Time::TargetFrameRate());
        if (double left = next - Time::RealSeconds(); left > 0)
            std::this_thread::sleep_for(std::chrono::duration<double>(left));
        double now = Time::RealSeconds();
        RunFrame(static_cast<float>(now - last));
        last = now;
    }
}

void App::Advance(float seconds, float frame) {
    constexpr float nothing = 1e-4f; // what rounding leaves over is no frame
    Jobs::awaited = true;
    for (float left = seconds; left > nothing; left -= frame) {
        Jobs::WaitForWork(); // or what happens would depend on how busy the machine is
        RunFrame(left < frame + nothing ? left : frame);
    }
    Jobs::awaited = false;
}

void App::RunFrame(float seconds) {
    const Settings::Together stored;
    seconds = std::clamp(seconds, 0.0f, Time::LongestFrame);
    Clock::frame++;
    Clock::now += seconds;
    Clock::delta = seconds;
    Jobs::RunPosted();
    Scenes::Update();
    phase::ReadInput();

    const double frameTime = Clock::now, step = 0.02;
    notYetStepped += seconds;
    Clock::inStep = true;
    Clock::delta = Time::Step;
    while (notYetStepped >= step - 1e-7) {
        notYetStepped -= step;
        Clock::now = frameTime - notYetStepped;
        Clock::step++;
        Lifecycle::StartWaiting();
        phase::UpdateNavigation(Time::Step); // agents go on in steps, as the bodies that follow them do
        Lifecycle::RunSteps();
        Lifecycle::AdvanceRoutines(Wait::Until::NextStep);
        phase::SimulatePhysics();
    }
    Clock::inStep = false;
    Clock::now = frameTime;
    Clock::delta = seconds;
    Clock::stepFraction = static_cast<float>(std::clamp(notYetStepped / step, 0.0, 1.0));

    Lifecycle::StartWaiting();
    Lifecycle::RunFrames();
    for (auto wait : {Wait::Until::NextFrame, Wait::Until::Time, Wait::Until::Condition})
        Lifecycle::AdvanceRoutines(wait);
    phase::Animate(seconds);
    Lifecycle::RunLateFrames();
    phase::UpdateSound(seconds);
    phase::UpdateInterface();
    phase::Draw();
    Clock::endOfFrame++;
    Lifecycle::AdvanceRoutines(Wait::Until::EndOfFrame);
    Lifecycle::DestroyDoomed();
}

}
