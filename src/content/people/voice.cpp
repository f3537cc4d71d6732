/*
 * Lets a character cry out when fear, pain or a visible suspect sets in. OnFrame watches the mind
 * for such changes and CryOut answers damage; both go through Say, which holds back each voice by
 * its own quiet time and all voices together by a shared turn.
 */
#include "content/people/voice.h"

#include "content/sounds/voices.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/the_player.h"

#include <algorithm>
#include <cmath>

namespace content {

void Voice::Prepare() {
    // Covers each list that Say is given below; a new kind of cry belongs here too.
    for (const auto takes :
        {&Voices::Startled, &Voices::Screams, &Voices::CallsForHelp, &Voices::Pain, &Voices::Orders})
        for (bool woman : {false, true})
            takes(woman);
}

void Voice::OnCreated() {
    mind = Object().GetAbove<AICharacter>();
    info = Object().GetAbove<CharacterInfo>();
    if (info && info->health) info->health->OnTakeDamage.Add(this, &Voice::CryOut);
}

/// A crowd does not cry out with one voice. False: it is not his turn.
bool Voice::Say(const std::vector<ClipPtr> &takes, float quietFor, float apart) {
    constexpr float Audible = 40;     // metres, beyond which none takes a turn
    static float last = 0, pause = 1; // the second: a share, or they would scream to a beat
    // The absolute difference keeps voices from falling silent for long if game time starts again
    // below `last`.
    if (Time::Now() < quietUntil || std::abs(Time::Now() - last) < apart * pause || takes.empty()) return false;
    quietUntil = Time::Now() + quietFor;
    // Too far to be heard: he counts as having spoken, but the shared turn stays free for someone
    // nearer.
    if (Distance(mouth->Position(), player::Place()) > Audible) return true;
    last = Time::Now();
    pause = Random::Shared().Real(0.6f, 2.6f);
    mouth->pitch = Random::Shared().Real(0.92f, 1.08f);
    mouth->PlayOneOf(takes);
    return true;
}

void Voice::CryOut(CharacterInfo *) { Say(Voices::Pain(info->skeletonType == SkeletonType::Female), 0.8f); }

void Voice::OnFrame() {
    constexpr float Pause = 0.25f;
    if (Time::Now() < nextLook || !mind || !info->IsAlive()) return;
    nextLook = Time::Now() + Pause;
    const bool woman = info->skeletonType == SkeletonType::Female;
    const bool wasAfraid = std::exchange(afraid, mind->IsPedAlerted());
    if (afraid && !wasAfraid) {
        Say(Voices::Startled(woman), 0.7f);
        screams = Random::Shared().Chance(0.5f);
        cries = 0;
    } else if (afraid && screams && Time::Now() > quietUntil) {
        // Nobody screams for ever: each pause is longer than the one before, up to nine times
        constexpr float Apart = 1.1f, Longest = 9;
        // The factor is 1 at first, 1.74 after one cry and reaches 9 after fifteen, so pauses grow
        // from 4-9 s to 36-81 s.
        const float patience = std::min(std::pow(static_cast<float>(cries + 1), 0.8f), Longest);
        if (Say(callsNext ? Voices::CallsForHelp(woman) : Voices::Screams(woman),
                Random::Shared().Real(4, 9) * patience, Apart)) {
            callsNext = !callsNext;
            ++cries;
        }
    }
    // Orders are shouted only at the moment the target comes into sight, and again if it was lost
    // in between.
    const bool chased = std::exchange(chases, mind->IsCopAlerted() && mind->aiAggressive->targetVisible);
    if (chases && !chased) Say(Voices::Orders(woman), Random::Shared().Real(5, 10));
}

}
