#pragma once

#include "engine/math.h"

#include <string>
#include <vector>

namespace engine {

class Component;
class SceneObject;

/// A finger's event on a control of the interface. Pixels, origin at the lower left.
struct PointerEvent {
    int finger = 0;
    Vec2 position{0, 0}, pressedAt{0, 0}, moved{0, 0}; // moved since the last event
    SceneObject *pressed = nullptr;                    // the control it went down on: it gets the later events too
    SceneObject *over = nullptr;
    bool used = false;     // set it to keep controls further up from seeing the event
    bool dragging = false; // moved far enough not to be a click
};

/// Fingers, mouse and keys. A mouse is one finger; keys hold on-screen controls down as a small table says.
class Input {
public:
    // Everything is off as long as anybody holds it off: all controls are let go of, and a finger counts again only
    // after it was lifted. Who is destroyed holds nothing off.
    static void HoldOff(const Component &by);
    static void Allow(const Component &by);
    static bool IsEnabled();

    struct Finger {
        int id;
        Vec2 position, pressedAt;
        bool onControl;
    };
    static const std::vector<Finger> &Fingers();
    static std::vector<Finger> FingersOn(const SceneObject &control); // that went down on it or below, oldest first

    // Played by hand: tests, the tour, and the desk's keys use the same way as real fingers
    static void FingerDown(int id, Vec2 position);
    static void FingerMove(int id, Vec2 position);
    static void FingerUp(int id);
    static void ReleaseAll();
    static void ReleaseBelow(SceneObject &control); // fingers on it and on what lies below

    // Keys by name: "W", "Space", "Left Ctrl", "F1", "Mouse Left" …
    static bool KeysInUse(); // the last thing touched was a key, not the screen
    static bool IsHeld(const std::string &key);
    static Vec2 MouseMoved();                       // pixels in this frame
    static Vec2 MousePosition();
    static float Wheel();

    static void KeyDown(const std::string &key); // by hand, as fingers
    static void KeyUp(const std::string &key);
    static void MoveMouse(Vec2 pixels);

    struct KeyFinger {
        std::string key;     // "W", "Mouse Left" …
        std::string control; // name of the on-screen control that it holds down, the first active one
        Vec2 push{0, 0};     // from the control's middle, as a share of half its size: a stick is pushed there
    };
    static void UseKeys(std::vector<KeyFinger> table);
    /// The moving mouse drags the first active control of these names; while one is active, the pointer is caught. Esc
    /// frees it.
    static void UseMouseFor(std::vector<std::string> controls, float pixelsPerCount = 1);

    // Text typed into the focused field comes through ui.h
};

}
