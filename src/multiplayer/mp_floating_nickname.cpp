/*
 * Puts a character's name tag over his head on the screen and decides whether it shows.
 * UpdatePosition drives the rest: it turns down tags by distance and server setting, then tests
 * line of sight and the place on the screen, and only for a tag that shows does it run MakeRoom,
 * Blink and Pulse. The setters store or paint single values. displayedName and nameColor hold what
 * Blink must put back after its call for help, and distance and raise are also read by the other
 * tags.
 */
#include "multiplayer/mp_floating_nickname.h"

#include "core/game_controller.h"
#include "core/layers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "player/player_position.h"
#include "ui/multiplayer_ui.h"
#include "ui/world_point.h"

#include <functional>

namespace game {

namespace {

constexpr int LookEvery = 16;                                  // placements
// Compared with SquaredDistance, so no root is taken: 2000 is about 45 metres, 10000 is 100
// metres.
constexpr float SeenWithin = 2000, SeenInTheAirWithin = 10000; // squared metres
constexpr float AboveHead = 0.33f, BlinkEvery = 1, PulseSpeed = 1.3f;
constexpr Color Healthy{171 / 255.0f, 0, 0};
constexpr float DarkestRed = 120 / 255.0f;

LayerMask Blocking(bool inVehicle) {
    return inVehicle ? Bits(layer::Default, layer::Terrain)
                     : Bits(layer::Default, layer::VehicleCollider, layer::Terrain, layer::InteriorCollider,
                           layer::IgnoreExplosionRaycast);
}

}

// Blink also comes here to restore the name, so only the real name may be passed, never the call
// for help.
void MPFloatingNickname::UpdateNameTag(const std::string &text) {
    displayedName = text;
    nicknameText->SetText(text);
    nicknameText->SetEnabled(!text.empty());
}

void MPFloatingNickname::SetNameColor(Color colour) { nicknameText->color = nameColor = colour; }
void MPFloatingNickname::UpdateHealth(float value) { health->fill = Clamp01(value / 100); }
void MPFloatingNickname::UpdateArmour(float value) { armour->fill = Clamp01(value / 100); }
void MPFloatingNickname::SetActive(bool on) { Object().SetActive(on); }

void MPFloatingNickname::SetFriend(bool on) {
    if (friendMark) friendMark->SetActive(on);
}

// Switching off must repaint the bar, since Pulse leaves it at whatever red it had reached.
void MPFloatingNickname::SetDrugged(bool on) {
    drugged = on;
    if (on)
        pulseDirection = 1;
    else
        health->color = Healthy;
}

/// Called every frame with the point above which it floats.
void MPFloatingNickname::UpdatePosition(Vec3 position, Vec3 up, bool visible, bool inVehicle, bool helicopter) {
    const MultiplayerUI *screen = MultiplayerUI::Instance.Get();
    const PlayerPosition *player = PlayerPosition::Instance.Get();
    if (!screen || !screen->IsVisible() || !player || !uiCamera || !canvasRect) return SetActive(false);
    frameCounter = (frameCounter + 1) % LookEvery;
    const bool hidden = Online() && MPClient::Instance->serverInfo.hideNicknames;
    // Stored before the tag can be turned down, because MakeRoom of other tags compares it with
    // theirs.
    distance = SquaredDistance(player->position(), position);
    const bool requested = visible && !hidden;
    if (!requested || distance >= (helicopter ? SeenInTheAirWithin : SeenWithin)) {
        wasRequested = requested;
        return SetActive(false);
    }
    // The order matters: Covers tests the rectangle that PutOver has just placed.
    const bool seen = IsSeen(position, inVehicle) && // of who stands behind, a shoulder may still reach into the view
                      PutOver(*myRect, position + up * AboveHead, *canvasRect, *uiCamera) && !screen->Covers(*myRect);
    // Set only after IsSeen, which needs the value from the placement before.
    wasRequested = true;
    SetActive(seen);
    if (!seen) return;
    MakeRoom();
    Blink();
    if (drugged) Pulse();
}

/// Of people who stand together the nearest keeps his name over his head, the others' lie above it.
void MPFloatingNickname::MakeRoom() {
    if (!contents) return;
    constexpr float High = 25, Speed = 150; // units, units a second
    const auto half = [](const MPFloatingNickname &tag) {
        constexpr float Bars = 52;
        return std::max(Bars, tag.nicknameText->PreferredWidth() + 4) / 2;
    };
    const Vec2 place = myRect->AnchoredPosition();
    raise = 0;
    // Each move can run into a tag already passed, so the search starts over until a whole pass
    // finds no overlap. It ends because each move goes upwards. With a nearer tag at height 100
    // and this one at 110, raise becomes 15 and the tag lies at 125.
    for (bool free = false; !free;) {
        free = true;
        for (const SceneObject *tag : Object().Parent()->Children()) {
            const auto *other = tag->IsActive() ? tag->Get<MPFloatingNickname>() : nullptr;
            if (!other || other == this || other->distance > distance) continue;
            // At equal distance the address decides, so just one of the two gives way.
            if (other->distance == distance && std::less<>()(this, other)) continue;
            const Vec2 there = other->myRect->AnchoredPosition() + Vec2(0, other->raise);
            if (std::abs(place.x - there.x) >= half(*this) + half(*other)) continue;
            // The half unit of slack keeps a tag raised by exactly 25 from counting as an overlap
            // again through rounding.
            if (std::abs(place.y + raise - there.y) > High - 0.5f) continue;
            raise = there.y + High - place.y;
            free = false;
        }
    }
    // raise is the goal and raised what is shown: a step of 25 units takes a sixth of a second.
    raised += Clamp(raise - raised, -Speed * Time::Delta(), Speed * Time::Delta());
    contents->SetAnchoredPosition({0, raised});
    if (friendArrow) friendArrow->SetActive(raised < High / 2); // it would point at somebody else's name
}

/// Looks now and then only, and at once when it has just come near.
bool MPFloatingNickname::IsSeen(Vec3 position, bool inVehicle) {
    // Between looks the last answer holds, for up to 15 placements, which saves a ray for each tag
    // in each frame.
    if (frameCounter == 0 || !wasRequested)
        inSight = !Physics::Line(uiCamera->Position(), position, Blocking(inVehicle));
    return inSight;
}

void MPFloatingNickname::Blink() {
    enum State : int { Off, Name, Help };
    // After the revival the name is restored once; from then on Off returns early.
    if (!waitingRevive) {
        if (blinkState == Off) return;
        blinkState = Off;
        nicknameText->color = nameColor;
        return UpdateNameTag(displayedName);
    }
    if (blinkState == Off) {
        blinkState = Name;
        blinkTimer = 0;
    }
    blinkTimer += Time::Delta();
    if (blinkTimer <= BlinkEvery) return;
    blinkTimer = 0;
    if (blinkState == Name) {
        nicknameText->color = colors::White;
        // Set on the label directly, so that displayedName survives. The label must be enabled
        // too, as an empty name has switched it off.
        nicknameText->SetText("!!! HELP REVIVE !!!");
        nicknameText->SetEnabled(true);
        blinkState = Help;
    } else {
        nicknameText->color = nameColor;
        UpdateNameTag(displayedName);
        blinkState = Name;
    }
}

void MPFloatingNickname::Pulse() {
    const float red = health->color.r + static_cast<float>(pulseDirection) * PulseSpeed * Time::Delta();
    health->color = {red, 0, 0};
    // The direction is set, not flipped, so a frame that overshoots an end cannot turn it round
    // twice. One way from 0.47 to 1 takes about 0.4 seconds.
    if (red >= 1) pulseDirection = -1;
    if (red <= DarkestRed) pulseDirection = 1;
}

}
