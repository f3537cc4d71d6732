/*
 * Keeps the two seasonal switches in the settings and drives the Halloween things on the map. The
 * switches are read when map parts start, and EndOldHolidays turns them off when the last day
 * noted by HolidayGoesOn is too far away. The rest is independent components: mist that plays on
 * request, props shown while the player is in the mansion's trigger, a floating info pickup, and
 * ghosts that fade in and out along pairs of checkpoints.
 */
#include "world/halloween_decorations.h"

#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "ui/dialogs_ui.h"
#include "world/map_streamer.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

namespace game {

bool IsHalloween() { return Settings::GetInt("halloweenDecorations") == 1; }
bool IsChristmas() { return Settings::GetInt("ChristmasDecorations") == 1; }

static int Today() {
    const Time::Date now = Time::LocalDate();
    const std::chrono::year_month_day date{std::chrono::year(now.year),
        std::chrono::month(static_cast<unsigned>(now.month)), std::chrono::day(static_cast<unsigned>(now.day))};
    // Counts days on one continuous line, so differences are right across months and years: 31
    // January to 2 February is 2.
    return static_cast<int>(std::chrono::sys_days(date).time_since_epoch().count());
}

void HolidayGoesOn() { Settings::SetInt("LastHoliday", Today()); }

void EndOldHolidays() {
    constexpr int Lasts = 3; // days
    if (!Settings::Has("LastHoliday")) return HolidayGoesOn();
    // Three days' distance still keeps the season, four ends it. The absolute value treats a clock
    // that was set back in the same way. Without a noted day, today is noted and the switches
    // stay.
    if (std::abs(Today() - Settings::GetInt("LastHoliday")) <= Lasts) return;
    for (const char *season : {"halloweenDecorations", "ChristmasDecorations"})
        if (Settings::GetInt(season) != 0) Settings::SetInt(season, 0);
}

// Mist

void HalloweenBlackMyst::OnSetUp() {
    if (!particleSystem) particleSystem = Get<Particles>();
    if (!audioSource) audioSource = Get<SoundSource>();
}

/// Nothing smokes until somebody asks for it.
void HalloweenBlackMyst::OnStart() {
    if (particleSystem->Alive().empty() && !audioSource->IsPlaying()) Stop();
}

void HalloweenBlackMyst::Play() {
    particleSystem->Play();
    audioSource->Play();
}

void HalloweenBlackMyst::Stop() {
    particleSystem->StopEmitting();
    audioSource->Stop();
}

// The mansion's things

/// Other hunters touch the rooms anew, too, when the player is moved.
void HalloweenInteriorDecorations::Show(const Collider &visitor, bool &skip, bool on) {
    // The tag is tested first, so that only the player's own touch uses up the skip; exchange
    // clears the flag as it reads it.
    if (visitor.Object().Tag() != tag::Player || std::exchange(skip, false)) return;
    for (const Ref<SceneObject> &prop : props)
        prop->SetActive(on);
}

void HalloweenInteriorDecorations::OnTriggerEnter(Collider &other) { Show(other, SkipOneTriggerEnter, true); }
void HalloweenInteriorDecorations::OnTriggerLeave(Collider &other) { Show(other, SkipOneTriggerExit, false); }

void HalloweenInfoPickup::OnFrame() {
    moveProgress += Time::Delta() * moveSpeed;
    if (moveProgress >= 1) {
        moveDirection = -moveDirection;
        moveProgress = 0;
    }
    // Runs from -moveAmount to +moveAmount as progress goes from 0 to 1. At the turn both progress
    // and direction flip, so the height carries on from the same end without a jump.
    const float height = (moveProgress * 2 - 1) * moveAmount * static_cast<float>(moveDirection);
    modelTransform->SetLocalPosition({0, height, 0});
    modelTransform->SetLocalAngles({0, modelTransform->LocalAngles().y + rotationSpeed * Time::Delta(), 0});
}

void HalloweenInfoPickup::OnTriggerEnter(Collider &other) {
    if (other.Object().Tag() == tag::Player) Tell(&DialogsUI::ShowHalloweenMansionDialog);
}

// Ghosts

void HalloweenGhost::OnCreated() {
    // The ghost gets a material of its own, since fading a shared one would fade everything else
    // that uses it.
    ghostMaterial = std::make_shared<Material>(*ghostMeshRenderer->materials.at(0));
    ghostMeshRenderer->materials.at(0) = ghostMaterial;
}

void HalloweenGhost::OnFrame() {
    constexpr float FadesFor = 0.2f, Strongest = 0.5f; // shares of the way, and of full opacity
    const float seconds = Time::Delta();
    if (cooldownTimer > 0) {
        cooldownTimer -= seconds;
        return;
    }
    // The speed is in hundredths of the way per second, whatever its length: 50 crosses it in two
    // seconds.
    moveProgress += seconds * moveSpeed / 100;
    const auto pair = static_cast<std::size_t>(checkpointIndex);
    // Checkpoints come in pairs of start and end, so checkpointIndex has to be even and have a
    // successor.
    const SceneObject &from = *checkpoints.at(pair), &to = *checkpoints.at(pair + 1);
    levitationProgress += seconds * levitationSpeed;
    const float height = Lerp(levitationHeights.x, levitationHeights.y, Clamp01(levitationProgress));
    if (levitationProgress >= 1) {
        levitationProgress = 0;
        // Negating both heights turns the movement round: -1 to 1 becomes 1 to -1. It joins
        // without a jump when the two are opposites.
        levitationHeights = -levitationHeights;
    }
    ghostTransform->SetPose(Lerp(from.Position(), to.Position(), Clamp01(moveProgress)) + Up * height, from.Rotation());

    // Stays 0 when the way ends, so the ghost is invisible during the cooldown, when OnFrame
    // returns early. At a tenth of the way the fade is 0.5 and the opacity 0.25.
    float fade = 0;
    if (moveProgress >= 1)
        NextWay();
    else
        fade = Clamp01(std::min(moveProgress, 1 - moveProgress) / FadesFor);
    if (fade * Strongest == fadeAlpha) return;
    fadeAlpha = fade * Strongest;
    ghostMaterial->SetNumber("_FadeAlpha", fadeAlpha);
}

void HalloweenGhost::NextWay() {
    const int count = static_cast<int>(checkpoints.size());
    // Draws an even index and avoids the pair just used. With 6 checkpoints a repeated 2 becomes 4
    // and a repeated 4 becomes 2; with a single pair it stays 0. There must be at least one pair
    // to draw from.
    int next = 2 * Random::Shared().Below(count / 2);
    if (next == checkpointIndex) {
        if (next + 3 < count)
            next += 2;
        else if (next >= 2)
            next -= 2;
    }
    checkpointIndex = next;
    moveProgress = 0;
    cooldownTimer = cooldownTime;
}

// The block

void HalloweenMapUpdate::OnStart() {
    if (IsHalloween()) {
        if (interiorDecorations) interiorDecorations->SetActive(true);
        if (dustStorm && !PlayerData::Instance->GetBoolSetting(BoolSetting::HighGraphics)) dustStorm->SetActive(false);
        return;
    }
    if (interiorDecorations) interiorDecorations->SetActive(false);
    // The props are looked up one by one, so they may stand anywhere in the block's list.
    if (blockProps)
        std::erase_if(blockProps->props, [this](const Ref<MapStreamerProp> &prop) {
            return std::find(halloweenProps.begin(), halloweenProps.end(), prop) != halloweenProps.end();
        });
    Object().SetActive(false);
}

}
