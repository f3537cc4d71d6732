#pragma once

namespace engine {

/// What the frame loop tells the rest of the layer about time. The game reads `Time`.
struct Clock {
    static inline double now = 0;  // game time of the frame or step
    static inline float delta = 0; // length of the frame or step
    static inline bool inStep = false;
    static inline float stepFraction = 1;

    // Numbers of the frame, the physics step and the end of frame that are going on or were the last.
    static inline int frame = 0, step = 0, endOfFrame = 0;
};

}
