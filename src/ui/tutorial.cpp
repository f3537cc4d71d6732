/*
 * Drives three hints, each remembered as one bit of the saved tutorial status. Every frame an
 * unfinished hint appears while its target is on screen, and it is finished once the player has
 * opened what it points to. The robbery hint waits for the minimap hint, while the shop hint is
 * independent. When nothing is left to teach, the object switches itself off.
 */
#include "ui/tutorial.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "ui/first_steps.h"
#include "ui/map_ui_manager.h"
#include "weapons/weaps_manager.h"

namespace game {

constexpr float BounceSpeed = 7;

void Tutorial::OnStart() {
    const int status = PlayerData::Instance->GetTutorialStatus();
    // A status of 5 is 1 + 4: minimap and shop are done, the big map is not.
    minimapDone = status & 1;
    bigMapDone = status & 2;
    shopDone = status & 4;
    for (const Ref<SceneObject> &hint : {minimapTouchTutorial, bigMapTouchTutorial, shopTouchTutorial})
        hint->SetActive(false);
}

float Tutorial::Bounce(float limit) {
    // Speed grows with the offset, but never falls below that of offset 1, or the finger would
    // stick near zero.
    const float step = Time::Delta() * BounceSpeed * std::max(bounceOffset, 1.0f);
    // A slow frame must not carry it away
    bounceOffset = Clamp(bounceOffset + step * static_cast<float>(bounceDirection), -1, limit + 1);
    // The turn comes only past an end, which is why the clamp leaves one unit of room on both
    // sides.
    if (bounceOffset > limit) bounceDirection = -1;
    if (bounceOffset < 0) bounceDirection = 1;
    return bounceOffset;
}

void Tutorial::Finish(bool &done, int bit, SceneObject &hint) {
    hint.SetActive(false);
    done = true;
    // The other bits must survive: finishing the shop with status 1 saves 5.
    PlayerData::Instance->SetTutorialStatus(PlayerData::Instance->GetTutorialStatus() | bit);
}

void Tutorial::OnFrame() {
    if (!mapUIManager || !weapsManager) return;
    if (!minimapDone) HintAtSmallMap();
    if (minimapDone && !bigMapDone && Alone()) HintAtRobbery();
    if (!shopDone) HintAtShop();
    // The robbery hint runs only in `Alone()`, so online play does not wait for it.
    if (shopDone && minimapDone && (bigMapDone || Online())) Object().SetActive(false);
}

void Tutorial::HintAtSmallMap() {
    if (mapUIManager->MiniMapActive()) {
        minimapTouchTutorial->SetActive(true);
        minimapTouchIcon->SetAnchoredPosition({115 - Bounce(15), -53.3f});
    } else if (mapUIManager->BigMapActive()) {
        Finish(minimapDone, 1, *minimapTouchTutorial);
    } else {
        minimapTouchTutorial->SetActive(false);
    }
}

void Tutorial::HintAtRobbery() {
    const UiRect *icon = mapUIManager->BigMapActive() ? mapUIManager->GetActiveIcon() : nullptr;
    if (!icon) {
        bigMapTouchTutorial->SetActive(false);
    } else if (!bigMapTouchTutorial->IsActive()) {
        // An anchored position counts from the parent, so the hint must share the icon's parent
        // before it copies the position.
        bigMapTouchTutorial->SetParent(icon->Object().Parent(), false);
        bigMapTouchTutorialRect->SetAnchoredPosition(icon->AnchoredPosition());
        bigMapTouchTutorial->SetActive(true);
    } else if (mapUIManager->HeistInfoActive()) {
        // Reached only with the hint already on, so robbery details opened before it appeared do
        // not finish it in that frame.
        Finish(bigMapDone, 2, *bigMapTouchTutorial);
    } else {
        bigMapTouchIcon->SetAnchoredPosition({0, 10 - Bounce(10)});
    }
}

void Tutorial::HintAtShop() {
    using Step = FirstSteps::Step;
    const bool needsWeapon = FirstSteps::Invites({Step::Weapon, Step::Arms}); // one of his own, and at once
    // The hint is held back while the first steps ask for a weapon, yet opening the shop then
    // still finishes it.
    if (weapsManager->IsWeapsMenuVisible() && !needsWeapon) {
        if (!shopTouchTutorial->IsActive()) {
            const UiRect &text = *weapsManager->weapsShopText->Get<UiRect>();
            shopTouchTutorial->SetParent(text.Object().Parent(), false);
            shopTouchTutorialRect->SetAnchoredPosition(text.AnchoredPosition() - Vec2(0, 7));
            shopTouchTutorial->SetActive(true);
        }
        shopTouchIcon->SetAnchoredPosition({0, 10 - Bounce(10)});
    } else if (weapsManager->IsWeapsShopVisible()) {
        Finish(shopDone, 4, *shopTouchTutorial);
    } else {
        shopTouchTutorial->SetActive(false);
    }
}

}
