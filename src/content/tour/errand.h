#pragma once

#include "content/tour/tour.h"
#include "core/game.h"

namespace content::city {
struct DoorPlace;
}

namespace content {

const city::DoorPlace &FrontDoor(int business);

/// A player who knows the way: his thumbs lead him over the walkable ground, turn his view, open doors and fire.
/// He can't be killed, so that one sees things to their end.
class Errand {
public:
    explicit Errand(Tour &tour) : tour(tour) {}
    ~Errand();

    bool armed = false;           // fires at whoever fights him
    std::function<bool()> spared; // ends a way that has become needless

    void Buy(const char *thing); // in the shop of the weapons menu
    void Arm(int weapon);
    void PutWeaponAway();
    void WalkTo(engine::Vec3 place, float near = 0.5f, float mostSeconds = 60); // metres around the place
    void LeaveBusiness(int business); // by the door to the street behind, or else as he came
    void EnterBusiness(int business); // from its pavement
    void WaitUntil(const std::string &what, float mostSeconds, const std::function<bool()> &happened);
    void Wait(float seconds);
    void Face(engine::Vec3 point); // turns until he looks at it
    void LetGo();                  // of all controls

private:
    void GoOn(engine::Vec2 push); // one frame
    void TurnTowards(engine::Vec3 point);
    void OpenDoor();
    void PassDoor(const city::DoorPlace &door, bool in);
    const game::CharacterInfo *Enemy() const;

    Tour &tour;
    engine::Vec2 viewFinger{0, 0};
    engine::Vec3 post{0, 0, 0}; // where he means to stand
    int frames = 0;
    bool walking = false, turning = false, firing = false;
};

}
