#pragma once

#include "content/tour/errand.h"
#include "engine/math.h"
#include "engine/navigation.h"

#include <deque>
#include <functional>
#include <vector>

namespace content {

/// Drives along the streets with the keys of a desk: gas, brake, left and right. What he sees he answers a moment
/// later. Backs out of where he is stuck.
class Driver {
public:
    using Wish = std::function<float(engine::Vec3 place)>; // the more, the sooner he turns towards it at a crossing

    explicit Driver(Tour &tour) : tour(tour) {}
    ~Driver() { LetGo(); }

    float late = 0.2f, fastest = 17; // seconds, metres a second
    Wish wish;                       // none: any way

    bool GetIn(Errand &walker, float mostMetres = 80); // the nearest car that stands and may be taken

    /// By the shortest way along the streets, as a map shows it. Gives back where they pass nearest to the place.
    engine::Vec3 HeadFor(engine::Vec3 place);

    void GoOn(); // one frame
    void Stop();
    void LetGo();

    float stood = 0; // seconds without getting on, backing out included

private:
    struct Keys {
        bool gas = false, brake = false;
        float steer = 0; // to the right
    };
    Keys Decide();
    Keys Wriggle(float speed);
    int NearestWay() const;
    int WayFrom(int checkpoint) const;
    engine::Vec3 Ahead();
    float FreeWay(float aside, float length) const; // metres, that many degrees aside
    float OpenSide() const;
    void Press(const Keys &keys);

    Tour &tour;
    int next = -1, then = -1; // the city's checkpoints that he drives to
    std::vector<float> togo;  // metres from each of them to where he heads for; empty: nowhere
    bool astray = false;      // until the first of them
    engine::NavPath back;     // to it
    float planned = 0;        // seconds since he last looked for it
    float turns = 0;          // to which side, while he is caught between two things
    bool forth = false;
    float backing = 0, standing = 0;
    engine::Vec3 here{0, 0, 0}; // where he got on last
    std::deque<Keys> decided;
};

}
