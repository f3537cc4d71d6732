#pragma once

#include "content/sounds/synthesizer.h"
#include "content/tour/tour.h"
#include "engine/sound.h"

namespace content {

/// What reaches the ears while the tour goes on, and what measures say of it.
class Recording {
public:
    void Go(Tour &tour, float seconds);

    float Loudness() const;                      // of both ears, as of a `Wave`
    float Loudness(float hertz) const;           // of what sounds near that tone
    float Differs(const Recording &other) const; // decibels, in the octave where it is heard most
    float Peak() const;                          // 1 is full scale
    float Silence() const;                       // seconds, the longest stretch without any tone
    float Offset() const;                        // of the middle line
    float Lean() const;                          // decibels by which one ear hears more than the other
    struct Heard {
        float at, above; // seconds; decibels by which it is louder than all else meanwhile
    };
    std::vector<Heard> Find(const engine::SoundClip &sound) const; // each time that it is heard, however softly

    void Save(const std::string &path) const; // as a .wav file

private:
    Wave sides[2]{Wave::Silence(0), Wave::Silence(0)};
};

/// Opens the ears, which are closed otherwise: the tour is faster without.
class Listening {
public:
    explicit Listening(Tour &tour);
    ~Listening();

    const Recording &Record(const std::string &name, float seconds);
    const Recording &Keep(const std::string &name, Recording recording); // among the tour's pictures
    float Measure(const std::string &name, float seconds);               // how loud it is
    void Complain(std::string fault) { faults.push_back(std::move(fault)); }
    void Finish() const; // throws whatever was complained of

private:
    Tour &tour;
    Recording last;
    std::vector<std::string> faults;
};

}
