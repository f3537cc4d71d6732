#pragma once

#include "content/tour/tour.h"
#include "core/game.h"

#include <map>
#include <stdexcept>

namespace content::city {
struct DoorPlace;
}

namespace content {

const city::DoorPlace &FrontDoor(int business);

/// How well somebody plays. The tour's player does everything at once and can't be killed, so that one sees things to
/// their end.
struct Skill {
    float notices = 0;      // seconds until he reacts to an enemy who has come into view
    float turns = 360;      // degrees a second
    float misses = 0;       // degrees beside the mark
    bool sidesteps = false; // while he shoots
    bool careful = false;   // reloads in time, and finishes one enemy before the next
    bool mortal = false;
};

struct Killed : std::runtime_error {
    Killed() : std::runtime_error("he was killed") {}
};

/// A player who knows the way: his thumbs lead him over the walkable ground, turn his view, open doors and fire.
class Errand {
public:
    explicit Errand(Tour &tour) : tour(tour) {}
    ~Errand();

    Skill skill;
    bool armed = false;           // fires at whoever fights him
    bool runs = false;            // wherever he goes
    std::function<bool()> spared; // ends a way that has become needless
    std::function<bool()> enough; // throws him out of whatever he does

    void Buy(const char *thing); // in the shop of the weapons menu
    void Arm(int weapon);
    void Use(const char *thing); // armour or a med kit: held for five seconds
    void PutWeaponAway();
    void WalkTo(engine::Vec3 place, float near = 0.5f, float mostSeconds = 60); // metres around the place
    void LeaveBusiness(int business); // by the door to the street behind, or else as he came
    void EnterBusiness(int business); // from its pavement
    void WaitUntil(const std::string &what, float mostSeconds, const std::function<bool()> &happened);
    void Wait(float seconds);
    bool Face(engine::Vec3 point); // turns until he looks at it; not, if something turns him away
    void LetGo();                  // of all controls

private:
    void GoOn(engine::Vec2 push); // one frame
    void LookAround();
    void Heal();
    void TurnTowards(engine::Vec3 point);
    engine::Vec2 Sidestep() const;
    void OpenDoor();
    void PassDoor(const city::DoorPlace &door, bool in);
    bool Sees(const game::CharacterInfo &somebody) const;

    Tour &tour;
    std::map<const game::CharacterInfo *, float> inView; // seconds
    std::map<const game::CharacterInfo *, float> struck; // him: when he forgets it
    float left = 0;                                      // of health and armour, a frame ago
    const game::CharacterInfo *enemy = nullptr;          // the nearest whom he has noticed
    engine::Vec3 miss{0, 0, 0};                          // where he aims, from the mark, a metre away
    float calm = 0;                                      // seconds without an enemy
    engine::Vec2 viewFinger{0, 0};
    engine::Vec3 bearing{0, 0, 0}; // angles towards what he looks at
    engine::Vec3 post{0, 0, 0};    // where he means to stand
    int frames = 0;
    bool walking = false, running = false, turning = false, firing = false;
};

}
