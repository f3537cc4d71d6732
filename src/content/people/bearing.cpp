/*
 * Runs beside a character and tells its animator how to stand, move and get up. OnFrame either
 * remembers how a limp body lies or works out legs, grip, fear and manner. Show passes a number on
 * only when it changed, with shown as the copy of what the animator holds. Remember and OnEnabled
 * share lay and place: a body enabled again right where it was last seen lying plays a clip of
 * getting up. Blows arrive apart from the frames, through OnTakeDamage.
 */
#include "content/people/bearing.h"

#include "characters/ai_character.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "player/ragdoll.h"

namespace content {

void Bearing::OnCreated() {
    info = Object().GetAbove<CharacterInfo>();
    mind = info ? info->Get<AICharacter>() : nullptr;
    if (info && info->health) info->health->OnTakeDamage.Add(this, &Bearing::Stagger);
}

/// Who looks the same walks the same, whenever one meets him.
static Stride StrideOf(const CharacterInfo &info) {
    if (info.configType != CharacterConfigType::Civilian) return Stride::Plain;
    unsigned number = 0;
    for (const char letter : info.dataString)
        number = number * 31 + static_cast<unsigned char>(letter);
    // The same string gives the same stride: for "A" the number is 65, 65 / 7 is 9 and 9 % 4 is 1.
    // Long strings merely wrap the unsigned number.
    return static_cast<Stride>(number / 7 % 4);
}

void Bearing::OnEnabled() {
    shown = {};
    if (info) animator->Set("Gait", static_cast<int>(StrideOf(*info)));
    restless = 0;
    constexpr float Just = 0.2f, SamePlace = 1; // seconds, metres
    // lay is -1 for somebody who never lay, which keeps the difference above Just from the first
    // moment on.
    if (Time::Now() - lay < Just && info && info->IsAlive() && Distance(Flat(place), Flat(Position())) < SamePlace)
        GetUp();
}

void Bearing::OnFrame() {
    if (!info || !info->animations) return;
    const CharacterAnimations &body = *info->animations;
    if (body.ragdollController && body.ragdollController->ragdoll) return Remember();
    const IKController *limbs = Get<IKController>();
    const MovementState moves = body.CurrentMovement();
    const bool rides = limbs && limbs->vehicleCharacter;
    const bool civil =
        info->configType == CharacterConfigType::Civilian || info->configType == CharacterConfigType::HeistActorScared;
    if (mind && !rides) MoveLegs(moves);
    Show("Grips", shown.grips, rides || body.IsHandcuffed());
    Show("Cuffed", shown.cuffed, body.IsHandcuffed());
    Show("Afraid", shown.afraid, civil && (moves == MovementState::Running || IsCornered()));
    Show("Manner", shown.manner, static_cast<int>(StandingManner(moves == MovementState::Idle && !rides)));
}

void Bearing::Show(const char *parameter, int &before, int now) {
    if (before != now) animator->Set(parameter, now);
    before = now;
}

/// He would run if he knew where to.
bool Bearing::IsCornered() const {
    constexpr float After = 1.5f; // seconds
    return legs.still > After && mind && mind->IsPedAlerted();
}

/// Who is held up does not run on the spot, and who turns round lifts his feet.
void Bearing::MoveLegs(MovementState told) {
    constexpr float HeldUp = 0.2f, Steps = 0.6f, Turns = 60; // metres and degrees a second
    constexpr float After = 0.2f, TurnsAfter = 0.08f;        // seconds
    const float seconds = Time::Delta(), yaw = YawOf(Rotation());
    // While the clock stands, the speeds below would divide by zero.
    if (seconds <= 0) return;
    const float speed = Length(Flat(Position() - legs.place)) / seconds;
    const float turn = std::abs(DeltaAngle(legs.yaw, yaw)) / seconds;
    legs.place = Position();
    legs.yaw = yaw;
    // Between 0.2 and 0.6 metres a second neither still nor stepping grows, so at 0.4 the legs do
    // as they are told unless he turns.
    legs.still = speed < HeldUp ? legs.still + seconds : 0;
    legs.turning = turn > Turns ? legs.turning + seconds : 0;
    legs.stepping = speed > Steps ? legs.stepping + seconds : 0;

    MovementState shows = told;
    if (told != MovementState::Idle && legs.still > After) shows = MovementState::Idle;
    if (shows == MovementState::Idle && (legs.turning > TurnsAfter || legs.stepping > TurnsAfter))
        shows = MovementState::Walking;
    // While the legs differ they are set every frame, and once more when they agree again, which
    // gives the animator the game's own state back.
    if (shows == told && !legs.differ) return;
    legs.differ = shows != told;
    animator->Set("Idle", shows == MovementState::Idle);
    animator->Set("Walking", shows == MovementState::Walking);
    animator->Set("Jogging", shows == MovementState::Jogging);
    animator->Set("Running", shows == MovementState::Running);
}

/// Who stands for a while settles down, and thinks better of it now and then.
Manner Bearing::StandingManner(bool stands) {
    constexpr float SettlesAfter = 1.5f; // seconds
    if (!stands) {
        restless = 0;
        return Manner::Plain;
    }
    // 0 marks that he has only just stopped. Until the time is up he keeps the manner shown, then
    // each draw holds for 9 to 25 seconds.
    if (restless == 0) restless = Time::Now() + SettlesAfter;
    if (Time::Now() < restless) return static_cast<Manner>(shown.manner);
    restless = Time::Now() + Random::Shared().Real(9, 25);
    switch (info->configType) {
    case CharacterConfigType::StreetCop:
    case CharacterConfigType::SWAT:
    case CharacterConfigType::FBI:
        return Random::Shared().Chance(0.7f) ? Manner::PoliceStance : Manner::LookingAround;
    case CharacterConfigType::Security:
        return Manner::GuardStance;
    default:
        static constexpr Manner Any[] = {
            Manner::AtEase, Manner::FoldedArms, Manner::OnHip, Manner::LookingAround, Manner::Plain};
        return Any[Random::Shared().Below(5)];
    }
}

void Bearing::Stagger(CharacterInfo *attacker) {
    HitFrom side = HitFrom::Anywhere;
    if (attacker) {
        // In his own directions, x to the right and z ahead, the larger part decides: a blow from
        // (-2, 0, 1) comes from the left. Equal parts count as front or back.
        const Vec3 from = Inverse(Rotation()) * (attacker->Position() - Position());
        if (std::abs(from.x) > std::abs(from.z))
            side = from.x < 0 ? HitFrom::Left : HitFrom::Right;
        else
            side = from.z < 0 ? HitFrom::Back : HitFrom::Front;
    }
    animator->Set("HitFrom", static_cast<int>(side));
}

void Bearing::Remember() {
    const SceneObject &hips = *animator->bones[bone::Hips];
    lay = Time::Now();
    place = hips.Position();
    // The hips' forward points out of the belly, so upwards means he lies on his back.
    onBack = (hips.Rotation() * Forward).y > 0;
    headwards = Flat(animator->bones[bone::Neck]->Position() - place);
}

void Bearing::GetUp() {
    lay = -1;
    // From his back he rises looking towards his feet, from his belly towards his head. A length
    // under 0.1 gives no clear direction, so he keeps the old one.
    if (Length(headwards) > 0.1f) info->Object().SetRotation(LookRotation(onBack ? -headwards : headwards));
    animator->Play(onBack ? "RiseFromBack" : "RiseFromBelly", 1);
}

}
