#pragma once

#include "content/sounds/synthesizer.h"
#include "content/tour/tour.h"

namespace content {

/// What reaches the ears while the tour goes on, and what measures say of it.
class Recording {
public:
    void Go(Tour &tour, float seconds);

    float Loudness() const;            // of both ears, as of a `Wave`
    float Loudness(float hertz) const; // of what sounds near that tone
    float Peak() const;                // 1 is full scale
    float Silence() const;             // seconds, the longest stretch without any tone
    float Offset() const;              // of the middle line
    float Lean() const;                // decibels by which one ear hears more than the other

    void Save(const std::string &path) const; // as a .wav file

private:
    Wave sides[2]{Wave::Silence(0), Wave::Silence(0)};
};

}
