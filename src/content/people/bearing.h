#pragma once

#include "content/people/clips.h"
#include "core/game.h"

namespace game {
class CharacterInfo;
enum class MovementState : int;
}

namespace content {

using namespace game;

/// Adds to what the game tells a body: how it stands about, fear, cuffed and gripping hands, where a blow comes from,
/// and how somebody gets up from where he lay.
class Bearing : public Component {
public:
    Ref<Animator> animator;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    void Show(const char *parameter, int &before, int now);
    void MoveLegs(MovementState told);
    bool IsCornered() const;
    Manner StandingManner(bool stands);
    void Stagger(CharacterInfo *attacker);

    // Lying and getting up
    void Remember();
    void GetUp();

    Ref<CharacterInfo> info;
    Ref<AICharacter> mind; // of a computer character
    struct {
        int grips = 0, cuffed = 0, afraid = 0, manner = 0;
    } shown; // as the animator knows it
    struct {
        Vec3 place = Zero;
        float yaw = 0;                              // degrees
        float still = 0, turning = 0, stepping = 0; // seconds
        bool differ = false;                        // from what the game told them
    } legs;
    float restless = 0; // when the manner changes; 0 while on the way
    float lay = -1;     // when he was last seen lying
    Vec3 place = Zero, headwards = Zero;
    bool onBack = true;
};

}
