/*
 * Runs an apparition that waits, appears, hunts the nearest victim, strikes and vanishes again.
 * Alone, OnFrame counts down to his coming, notices his defeat and picks the victim, while OnStep
 * chases and attacks. Online, OnStateUpdateReceived stores what the messages say and OnStep glides
 * towards it and plays the strikes. SetAppeared makes the change between hidden and shown and
 * resets the timers, the victim and the hit points. Alone, hitPoints is a copy of what
 * CharacterHealth holds, and the damage handlers keep the two in step.
 */
#include "characters/grim_reaper_controller.h"

#include "characters/single_player_characters.h"
#include "core/areas.h"
#include "core/game_controller.h"
#include "core/world_numbers.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "houses/interiors.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "world/halloween_decorations.h"

#include <algorithm>

namespace game {

namespace {

constexpr float Full = 100, FullAlone = 150;                                     // hit points
constexpr float SearchInterval = 2, AttackInterval = 2, DestinationInterval = 1; // seconds
constexpr float LoudestBreath = 0.7f;
constexpr AreaMask OwnGround = AreaBit(area::MansionInterior);

}

void GrimReaperController::OnCreated() {
    Instance = this;
    updateMsg = std::make_shared<GrimReaperUpdateMsg>();
    if (!Online()) JoinGame();
    appearTimer = 5;
    SetAppeared(false);
    // SetAppeared plays the mist at each change, so hiding him at the start has set it going; it
    // is stopped again here.
    if (blackMyst) blackMyst->Stop();
}

void GrimReaperController::OnEnabled() { Instance = this; }

void GrimReaperController::OnDisabled() {
    // Alone he only leaves the list of enemies; his hit points and timers stay as they are.
    if (!Online()) {
        CountAmongEnemies(false);
        return;
    }
    // With the last number at zero, the next update with a number above zero counts as newer,
    // wherever the count has got to.
    lastSequence = 0;
    SetAppeared(false);
}

/// Alone he has a life of his own, which the player and the crew can take.
void GrimReaperController::JoinGame() {
    characterInfo =
        Object().Add<CharacterInfo>([](CharacterInfo &info) { info.configType = CharacterConfigType::GrimReaper; });
    characterHealth = Object().Add<CharacterHealth>();
    characterHealth->SetHealth(hitPoints);
    characterHealth->OnTakeDamage.Add(this, &GrimReaperController::HandleDamage);
    characterHealth->OnDeath.Add(this, &GrimReaperController::HandleDeath);
    characterInfo->interiorId = Mansion;
}

// The health has already gone down when this runs, so the damage is the difference from the copy:
// 150 here and 100 left there gives 50. False keeps GetHit from writing the same value back.
void GrimReaperController::HandleDamage(CharacterInfo *) { GetHit(hitPoints - characterHealth->GetHealth(), false); }
// Takes whatever is left, which brings the copy to zero, and CheckDefeated then sends him away in
// OnFrame.
void GrimReaperController::HandleDeath() { GetHit(hitPoints, false); }

void GrimReaperController::GetHit(float damage, bool updateHealth) {
    hitPoints -= damage;
    animator->Trigger("Hit");
    if (updateHealth && characterHealth) characterHealth->SetHealth(hitPoints);
}

void GrimReaperController::OnMultiplayerGiveDamage() { animator->Trigger("Hit"); }

void GrimReaperController::CandyFoundPause() {
    // While he is hidden this only restarts the countdown; while he is shown it also makes him
    // vanish.
    appearTimer = 20;
    if (!appeared) return;
    hitPoints = 0;
    SetAppeared(false);
}

// Coming and going

/// The crew fights him while he hunts one of them, and calms down when he has gone.
void GrimReaperController::CountAmongEnemies(bool on) {
    // The character exists only when playing alone, so online this does nothing.
    if (!characterInfo) return;
    std::vector<Ref<CharacterInfo>> &enemies = SinglePlayerCharacters::Instance->playerEnemies;
    // Erasing first keeps him from standing in the list twice, since ChooseVictim calls this again
    // at each search.
    std::erase(enemies, characterInfo);
    if (on) enemies.push_back(characterInfo);
}

void GrimReaperController::SetAppeared(bool shown) {
    appeared = shown;
    hitPoints = shown ? Full : 0;
    if (collider) collider->SetEnabled(shown);
    navAgent->SetEnabled(shown);
    // The agent only works out the way, and OnStep moves the body along it. Otherwise both would
    // move him.
    navAgent->movesObject = false;
    victim = nullptr;
    // Zero stands for "not yet": he may strike as soon as somebody is in reach, and the first step
    // of the chase asks for a path at once.
    lastDestinationTime = lastVictimSearchTime = lastAttackTime = 0;
    pendingAttack = 0;
    directChase = false;
    if (characterHealth) {
        // Alone he gets 150 in place of 100, and the health gets the same number, because
        // HandleDamage works from the difference between the two.
        if (shown) {
            hitPoints = FullAlone;
            characterHealth->SetHealth(hitPoints);
        }
        // He leaves the list even when he appears. ChooseVictim puts him back once he has somebody
        // to hunt.
        CountAmongEnemies(false);
    }
    for (const Ref<SkinnedRenderer> &renderer : renderers)
        renderer->SetEnabled(shown);
    for (const Ref<MeshRenderer> &thing : belongings)
        thing->SetEnabled(shown);
    if (blackMyst) blackMyst->Play();
    animator->Set("Idle", true);
    animator->Set("Running", false);
    if (sfxAudio) sfxAudio->Stop();
    breathVolume = 0;
    if (!breathAudio) return;
    if (shown)
        breathAudio->Play();
    else
        breathAudio->Stop();
}

void GrimReaperController::OnFrame() {
    UpdateAppearTimer();
    // This comes before the search, so that a beaten reaper does not pick a victim and return to
    // the list of enemies in the same frame.
    CheckDefeated();
    if (!Online() && appeared && Time::Now() - lastVictimSearchTime >= SearchInterval) ChooseVictim();
    UpdateBreath();
}

void GrimReaperController::UpdateAppearTimer() {
    if (Online() || appeared) return;
    appearTimer -= Time::Delta();
    // Without a place to appear the timer stays below zero, and he tries again in the next frame.
    if (appearTimer > 0 || spawnsRoot->ChildCount() == 0) return;
    const SceneObject &place = *Random::Shared().Pick(spawnsRoot->Children());
    // He is moved while still hidden, so the agent is switched on at the new place and not at the
    // one where he vanished.
    Object().SetPose(place.Position(), place.Rotation());
    SetAppeared(true);
}

void GrimReaperController::CheckDefeated() {
    if (!appeared || hitPoints > 0) return;
    appearTimer = Random::Shared().Real(10, 30);
    SetAppeared(false);
}

void GrimReaperController::UpdateBreath() {
    // The breath gives way to the scream. It changes by one a second, so it fades from 0.7 to
    // silence in 0.7 seconds, and comes back at the same rate when the two seconds of the strike
    // are over.
    const bool strikes = lastAttackTime > 0 && Time::Now() - lastAttackTime < AttackInterval;
    breathVolume = Clamp(breathVolume + (strikes ? -Time::Delta() : Time::Delta()), 0, LoudestBreath);
    if (breathAudio) breathAudio->volume = appeared ? breathVolume : 0;
}

// Whom he hunts

CharacterInfo *GrimReaperController::VictimCharacter(SceneObject *one) const {
    // Only the player and his teammates can be victims; anybody else gives null, which
    // IsValidVictim turns down.
    if (!one) return nullptr;
    CharacterInfo *player = player::Himself();
    if (player && &player->Object() == one) return player;
    const SinglePlayerCharacters &crew = *SinglePlayerCharacters::Instance;
    return crew.IsTeammate(one) ? one->Get<CharacterInfo>() : nullptr;
}

// Asked again at each use of the victim, because he may die or leave the mansion between two
// searches.
bool GrimReaperController::IsValidVictim(SceneObject *one) const {
    const CharacterInfo *character = VictimCharacter(one);
    return character && character->IsAlive() && character->GetInteriorId() == Mansion;
}

void GrimReaperController::ChooseVictim() {
    lastVictimSearchTime = Time::Now();
    // Each search starts from nobody, so a victim who has died or left is dropped. If no other is
    // found, the last line takes the reaper off the list of enemies.
    victim = nullptr;
    float best = std::numeric_limits<float>::infinity();
    const auto consider = [&](SceneObject &one, Vec3 place) {
        const float far = SquaredDistance(place, Position());
        if (!IsValidVictim(&one) || far >= best) return;
        best = far;
        victim = one;
    };
    for (const Ref<Player3RDCharacter> &member : SinglePlayerCharacters::Instance->playerCharacters)
        if (member) consider(member->Object(), member->Position());
    consider(PlayerController::Instance->playerCharacterInfo->Object(), player::Place());
    CountAmongEnemies(static_cast<bool>(victim));
}

/// At the feet; the player's own place is the middle of his body.
Vec3 GrimReaperController::VictimPoint() const {
    // Zero means that there is no victim, and TurnWhileAttacking tests for it.
    if (!IsValidVictim(victim.Get())) return Zero;
    const bool player = &PlayerController::Instance->playerCharacterInfo->Object() == victim.Get();
    return victim->Position() - Up * (player ? 0.5f : 0.0f);
}

/// Farther off only while he stands nearly still.
bool GrimReaperController::InReach(float squaredDistance) const {
    // These are squares: 5 is about 2.2 m and 20 about 4.5 m, and nearly still means slower than
    // about 2.2 m a second.
    constexpr float Near = 5, Far = 20, Still = 5;
    return squaredDistance < Near || (squaredDistance < Far && SquaredLength(navAgent->Velocity()) < Still);
}

// Moving

void GrimReaperController::OnStep() {
    if (appeared) {
        if (Online())
            FollowNetworkState();
        else
            ChaseVictim();
    }
    if (!Online()) TryAttack();
    TurnWhileAttacking();
    // A strike that had to wait is offered again in each step until the one before it is over.
    if (pendingAttack > 0) PlayReceivedAttack(pendingAttack);
}

void GrimReaperController::ChaseVictim() {
    constexpr float CloseEnough = 2, Across = 0.1f; // square metres
    const float step = navAgent->speed * Time::Step;
    Vec3 next = Position();
    if (directChase && IsValidVictim(victim.Get())) {
        const Vec3 point = VictimPoint();
        // He halts about 1.4 m away, the root of 2, so that he does not walk into his victim.
        if (SquaredDistance(point, Position()) > CloseEnough) next = MoveTowards(Position(), point, step);
        const Vec3 way = Flat(point - Position());
        if (SquaredLength(way) > 0.01f)
            Object().SetRotation(RotateTowards(Rotation(), LookRotation(way), navAgent->turnSpeed * Time::Step));
    } else if (navAgent->IsOnLink()) {
        Vec3 end = navAgent->LinkEnd();
        // The end is brought to his own height, so only the level distance counts. On a link that
        // climbs he would otherwise not come within the roughly 0.3 m that end the crossing.
        end.y = Position().y;
        next = MoveTowards(Position(), end, step);
        const Vec3 way = Flat(navAgent->LinkEnd() - navAgent->LinkStart());
        if (SquaredLength(way) > 0.01f)
            Object().SetRotation(RotateTowards(Rotation(), LookRotation(way), navAgent->turnSpeed * Time::Step));
        if (SquaredDistance(next, end) < Across) {
            // The agent does not move the object itself, so both are set to the same spot once the
            // link is done. The zero time then makes the next step ask for a new path without
            // waiting a second.
            navAgent->CompleteLink();
            Object().SetPosition(next);
            navAgent->Warp(next);
            lastDestinationTime = 0;
            return;
        }
    } else {
        next = navAgent->NextPosition();
    }
    // He counts as moving when he covers more than a fifth of a full step, 0.04 being the square
    // of 0.2. Smaller shifts would make the animation flicker.
    const bool moves = SquaredDistance(next, Position()) > step * step * 0.04f;
    animator->Set("Running", moves);
    animator->Set("Idle", !moves);
    rigidBody->MoveTo(next);
    if (Time::Now() - lastDestinationTime >= DestinationInterval || lastDestinationTime == 0) RenewDestination();
}

void GrimReaperController::RenewDestination() {
    constexpr float Upstairs = -13, UpstairsFrom = -13.3f, Downstairs = -16.8f; // heights of the floors
    // The first path after appearing or after a link starts at almost full speed; later ones, a
    // second apart, speed up gently.
    navAgent->acceleration = lastDestinationTime == 0 ? 999.0f : 8.0f;
    lastDestinationTime = Time::Now();
    if (!IsValidVictim(victim.Get())) return;
    Vec3 point = VictimPoint();
    NavPoint place = Navigation::Nearest(point, 1, OwnGround);
    if (!place) {
        // A victim too far above or below the mesh is put on the height of a floor and looked for
        // again, within 2 m. Height -13.1 lies above -13.3 and becomes -13, while -15 becomes
        // -16.8.
        point.y = point.y > UpstairsFrom ? Upstairs : Downstairs;
        place = Navigation::Nearest(point, 2, OwnGround);
    }
    // He goes straight for the victim when no mesh is near, and also when the path finder does not
    // take the goal.
    directChase = !place || !navAgent->SetDestination(place.position);
}

void GrimReaperController::FollowNetworkState() {
    const float far = Clamp(SquaredDistance(networkPosition, Position()), 1, 2);
    // A share of the remaining way and not a fixed length, so he slows as he comes near. At speed
    // 5 and a step of 0.02 seconds it is 0.1 when near and 0.2 when farther off; the cap at 1
    // keeps him from overshooting.
    const float share = std::min(navAgent->speed * far * Time::Step, 1.0f);
    const bool moves = SquaredDistance(networkPosition, Position()) > 0.01f;
    animator->Set("Running", moves);
    animator->Set("Idle", !moves);
    rigidBody->MoveTo(Lerp(Position(), networkPosition, share));
    rigidBody->TurnTo(Slerp(Rotation(), FromAngles(0, networkYaw, 0), share));
}

// Striking

void GrimReaperController::TryAttack() {
    if (!appeared || !IsValidVictim(victim.Get()) || !InReach(SquaredDistance(VictimPoint(), Position())) ||
        (lastAttackTime > 0 && Time::Now() - lastAttackTime < AttackInterval))
        return;
    const int type = Random::Shared().Inclusive(1, 2);
    attackTurnTime = AttackInterval;
    StartAttack(type);
    // The blow lands some time after the animation starts, later for the second kind of strike.
    Start(DamageRoutine(type == 1 ? 0.5f : 0.7f));
}

void GrimReaperController::StartAttack(int type) {
    lastAttackTime = Time::Now();
    animator->Set("AttackType", type);
    animator->Trigger("Attack");
    PlayAttackSounds(type);
}

void GrimReaperController::PlayReceivedAttack(int type) {
    const bool waits = lastAttackTime > 0 && Time::Now() - lastAttackTime < AttackInterval;
    // Only one strike can wait, and a later one takes its place. Once it starts, the zero written
    // here keeps OnStep from playing it again.
    pendingAttack = waits ? type : 0;
    if (!waits) StartAttack(type);
}

void GrimReaperController::TurnWhileAttacking() {
    // Only TryAttack sets this time, so online he turns by the heading from the messages alone.
    if (attackTurnTime <= 0) return;
    attackTurnTime -= Time::Step;
    const Vec3 point = VictimPoint(), way = Flat(point - Position());
    // The agent's speed is read as radians a second here: 3 becomes about 172 degrees a second.
    if (point != Zero && SquaredLength(way) > 0.01f)
        Object().SetRotation(RotateTowards(Rotation(), LookRotation(way), glm::degrees(navAgent->speed) * Time::Step));
}

void GrimReaperController::PlayAttackSounds(int type) {
    if (!IsActiveAndEnabled() || !sfxAudio) return;
    sfxAudio->PlayOneOf(type == 1 ? scream1Clip : scream2Clip);
    sfxAudio->pitch = Random::Shared().Real(0.9f, 1.2f);
    // The swing is heard 0.2 seconds before the blow of the same kind lands: 0.3 against 0.5, and
    // 0.5 against 0.7.
    Start(SwingSoundRoutine(type == 1 ? 0.3f : 0.5f));
}

Routine GrimReaperController::SwingSoundRoutine(float delay) {
    co_await Seconds(delay);
    sfxAudio->PlayOnce(swingClip);
}

Routine GrimReaperController::DamageRoutine(float delay) {
    constexpr float Damage = 50;
    for (float left = delay; left > 0; left -= Time::Delta())
        co_await NextFrame();
    // The victim is looked at afresh after the wait. Whoever has died, left or got out of reach by
    // now is spared, and if a search has changed the victim meanwhile, the new one is struck.
    CharacterInfo *struck = IsValidVictim(victim.Get()) ? VictimCharacter(victim.Get()) : nullptr;
    if (!struck || !InReach(SquaredDistance(VictimPoint(), Position()))) co_return;
    struck->health->TakeDamage(Damage, Zero, characterInfo.Get(), false);
    if (sfxAudio) sfxAudio->PlayOnce(hitClip);
}

// Online

void GrimReaperController::OnStateUpdateReceived() {
    constexpr int Grimness = 1; // cause of death
    const GrimReaperUpdateMsg &state = *updateMsg;
    // Hits are dealt with before the test for the order of updates, so one that arrives late still
    // counts, even while the reaper is disabled.
    if (state.hasHit && state.hit.player != 0 &&
        MPClient::Instance->HPUpdate(0, state.hit, Grimness, state.hitTime, Zero) && sfxAudio)
        sfxAudio->PlayOnce(hitClip);
    if (!IsActiveAndEnabled()) return;
    if (state.attack != 0) PlayReceivedAttack(state.attack);

    constexpr int NearlyAround = 199, BegunAnew = 49; // numbers wrap at 255
    // After 250 an update numbered 3 counts as newer, because the count has wrapped. After 100 one
    // numbered 90 is old and changes neither his place nor whether he is shown.
    const bool newer = state.update > lastSequence || (lastSequence > NearlyAround && state.update <= BegunAnew);
    if (!newer) return;
    lastSequence = state.update;
    networkPosition = state.position;
    networkYaw = state.heading;
    if (state.active == appeared) return;
    // He is put in his place before he shows; otherwise he would appear where he last stood and
    // glide across.
    if (state.active) Object().SetPose(networkPosition, FromAngles(0, networkYaw, 0));
    SetAppeared(state.active);
}

const Hears<GrimReaperUpdateMsg> updates([](const GrimReaperUpdateMsg &message) {
    GrimReaperController *reaper = GrimReaperController::Instance.Get();
    if (!reaper) return;
    // The message is copied, because updateMsg is kept after this call has ended.
    reaper->updateMsg = std::make_shared<GrimReaperUpdateMsg>(message);
    reaper->OnStateUpdateReceived();
});

}
