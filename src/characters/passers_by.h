#pragma once

#include "core/game.h"

namespace game {

class AICharacter;
class CharacterInfo;

/// Walks from place to place along the pavements, and stands about now and then. Has no mind: whoever is stunned,
/// cuffed or dead just stops.
class PasserBy : public Component {
public:
    Ref<CharacterInfo> character;

    void StartWalking(); // from where he was put
    void Stand(float seconds);

private:
    void OnSetUp() override;
    void OnStep() override;
    void OnContactBegin(const Contact &contact) override;

    void Pause();
    void ChooseWay();
    void WalkOn();
    void GetUpWhenStill();

    std::vector<Vec3> way; // the last corner comes next
    float standing = 0;    // seconds left
    float stuck = 0;       // seconds without getting on
    float lying = 0;       // seconds since a car threw him down
    float speed = 1.25f;
};

/// Keeps a few people in the streets around the player, always the same ones: who is left behind comes along again
/// further on.
class PassersBy : public Component {
public:
    int most = 32;

    std::vector<PasserBy *> Shown() const;

private:
    void OnStep() override;

    bool Wanted() const;
    void Invite();
    bool Place(PasserBy &person, float nearest);
    void SendAway(PasserBy &person);

    std::vector<Ref<PasserBy>> people;
    std::size_t next = 0; // whose place is looked at in this step
    bool filled = false;  // the streets were peopled before anybody looked
};

}
