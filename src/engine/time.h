#pragma once

#include <cstdint>

namespace engine {

/// Game time goes on through scene changes and has no pause.
class Time {
public:
    static constexpr float Step = 0.02f;            // seconds, the length of a physics step
    static constexpr float LongestFrame = 1.0f / 3; // what a stall took longer is left out

    static float Now();      // seconds since the program started, one value for each frame or step
    static double Precise(); // the same, fine enough for long games
    static float Delta();    // length of the frame, or of the step when read inside one
    static bool InStep();
    static int Frame();          // number of the frame
    static float StepFraction(); // how far the frame lies between the last two physics steps, 1 when unknown

    static double RealSeconds();        // since the program started, also while the game clock is driven by hand
    static std::int64_t LocalSeconds(); // device's local time as seconds since 1970-01-01 00:00 local
    static std::int64_t UniversalSeconds();

    struct Date {
        int year, month, day, hour, minute, second;
    };
    static Date LocalDate();

    static void SetTargetFrameRate(float framesPerSecond);
    static float TargetFrameRate();
};

}
