#pragma once

#include <string>

namespace engine {

struct AppOptions {
    std::string title = "Game";
    int width = 1280, height = 720;
    bool window = true;  // false: nothing is shown; pictures can still be taken when `drawing` is on
    bool drawing = true; // false: no graphics at all, as in most tests
    bool sound = true;
    bool soundsAhead = true;    // false: a sound is computed when it first plays, as most never do in a test
    bool handDriven = false;    // the clock only moves by `Advance`
    std::string settingsFolder; // empty: the user's own
};

class SceneObject;

/// The program: opens what the machine offers and runs the frames.
///
/// A frame: queued work and finger events, physics steps, frame hooks, routines, animation, late hooks, drawing,
/// end-of-frame routines, destruction.
class App {
public:
    static void Open(const AppOptions &options); // throws with one sentence that says what is missing
    static void Run();                           // until Quit
    static void Quit();
    static void Close(); // everything is destroyed, in order

    static void RunFrame(float seconds);                         // one frame of that length
    static void Advance(float seconds, float frame = 1.0f / 30); // many frames, for tests and the tour
    static const AppOptions &Options();
    static int ScreenWidth();
    static int ScreenHeight();
    static void SetScreenSize(int width, int height);
};

/// What the frame calls in the layer's other parts, each in the file that owns it.
namespace phase {
void OpenGraphics(const AppOptions &options);
void CloseGraphics();
void OpenSound(const AppOptions &options);
void CloseSound();
void ReadInput();                        // window events and fingers, at the start of the frame
void CloseInput();                       // forgets fingers, keys and their table
void ForgetFingers(SceneObject &object); // something on it that listens to fingers was switched off
void SimulatePhysics();                  // one step, after the step hooks: simulation, then trigger and contact reports
void ClosePhysics();
void CloseWeb(); // what is still asked for is dropped
void Animate(float seconds);
void UpdateInterface(); // layout, before drawing
void Draw();            // also tells who is seen when nothing is drawn
void UpdateSound(float seconds);
void UpdateNavigation(float seconds);
}

}
