#pragma once

#include "engine/math.h"
#include "engine/ref.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class SceneObject;
}

/// Plays the real game without a display, by fingers on its real buttons, and keeps a picture of each station.
namespace content {

class Tour {
public:
    /// A place that the tour visits. Each stands as a constant in the file of its subject; the order says when its turn
    /// comes, and leaves room between two.
    struct Station {
        Station(int order, const char *name, void (*play)(Tour &));
        int order;
        const char *name;
        void (*play)(Tour &);
    };

    static inline float frame = 1.0f / 30; // seconds
    static inline std::uint64_t seed = 1;  // another one plays other games
    static inline std::size_t share = 1, shares = 1; // this tour plays the start and the second third of all: 2 of 3

    explicit Tour(std::string folder, std::string only = {}) : folder(std::move(folder)), only(std::move(only)) {}

    int Run(); // number of stations that failed; exceptions in the log count as one

    // What stations are made of. Each throws, with a sentence, when it can't be done.
    void Wait(float seconds);
    void WaitUntil(const std::string &what, float mostSeconds, const std::function<bool()> &happened);
    bool Shows(const std::string &control) const;
    void Tap(const std::string &control); // the first active control of that name, where a finger would hit it
    void Hold(const std::string &control, float seconds,
        engine::Vec2 push = {0, 0}); // push: share of half its size, as on a stick
    void Press(const std::string &control, int finger, engine::Vec2 push = {0, 0});  // until released
    void Push(const std::string &control, int finger, engine::Vec2 push, bool down); // on from where it is, or anew
    void Release(int finger);
    void Reveal(const std::string &control); // before each touch, if it lies in a list
    void Drag(const std::string &control, engine::Vec2 pixels, float seconds);
    void Picture(const std::string &name, const std::string &seen); // one line in the report
    const std::string &Folder() const { return folder; }            // empty when nothing is kept

private:
    static std::vector<Station> &Stations();
    bool Play(const Station &station);
    engine::Vec2 PlaceOf(const std::string &control, engine::Vec2 push) const;

    std::string folder; // for the pictures; empty: none are made
    std::string only;   // plays the start and the stations whose name holds one of these words
    int pictures = 0;
    engine::Ref<engine::SceneObject> pushed; // found once, as long as a finger stays on it
};

/// Frames as on a phone that is busy, for as long as this lives.
class BusyPhone {
public:
    BusyPhone();
    ~BusyPhone();

private:
    const bool already;
};

/// Ends a station with a sentence when something is not as it should be.
void Expect(bool holds, const std::string &otherwise);

/// Random fingers on all controls for that many minutes of game time. Returns the number of errors in the log.
int PlayRandomFingers(float minutes);

}
