/*
 * Builds and plays the screen that celebrates a finished mission. The Add methods fill the list,
 * then Show measures everything, shrinks the dialog to nothing and starts Celebrate, which waits
 * for a good moment, takes over the screen, counts up the money and at last offers the close
 * button. Without Clear beforehand, boxes from the time before stay in the list. Hide may come at
 * any point and gives back what Celebrate has taken over.
 */
#include "ui/win_screen_ui.h"

#include "ads/custom_ads_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_dialog.h"
#include "multiplayer/mp_client.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/game_screen.h"

#include <algorithm>

namespace game {

namespace {

constexpr float Star = 0.33f; // of a row of three

bool OnPrivateServer() { return Online() && MPClient::Instance->serverInfo.serverType == ServerType::Private; }

}

void WinScreenUI::OnCreated() {
    Instance = *this;
    canvas->SetEnabled(false);
    winScreenCamera->SetEnabled(false);
}

bool WinScreenUI::IsVisible() const { return canvas && canvas->IsEnabled(); }

// What was completed

void WinScreenUI::Clear() {
    // Boxes are hidden, not removed, so that AddGrandHeistComplete can use them again.
    for (GrandHeistBoxInfo &box : grandHeists) {
        box.show = false;
        box.mainRect->Object().SetActive(false);
    }
    houseHeist.show = false;
    houseHeist.mainRect->Object().SetActive(false);
}

void WinScreenUI::AddGrandHeistComplete(
    const std::string &heistName, int stars, int maxStars, const std::string &extraInfo) {
    auto free = std::find_if(grandHeists.begin(), grandHeists.end(), [](const auto &box) { return !box.show; });
    // Inserting may move the whole vector, so free has to take the iterator that insert returns.
    if (free == grandHeists.end()) free = grandHeists.insert(free, newBox());
    free->show = true;
    free->heistName->SetText(heistName);
    for (const Ref<Image> &row : {free->starsClear, free->starsFull}) {
        UiRect &rect = row->Object().Need<UiRect>();
        // Shifts the row 11 to the right for each star short of three: three gives 0, two 11, one
        // 22.
        rect.SetAnchoredPosition({33 - static_cast<float>(maxStars) * 11, rect.AnchoredPosition().y});
    }
    free->starsClear->fill = static_cast<float>(maxStars) * Star;
    free->starsFull->fill = static_cast<float>(std::max(stars, 0)) * Star;
    // The empty row goes off when all stars were won, the full one when none was.
    free->starsClear->SetEnabled(stars < maxStars);
    free->starsFull->SetEnabled(stars > 0);
    free->extraInfo->SetText(extraInfo);
    free->mainRect->Object().SetActive(true);
}

void WinScreenUI::AddHouseHeistsComplete(int houses, int cash) {
    houseHeist.show = true;
    houseHeist.heistName->SetText("House Heists");
    houseHeist.extraInfo->SetText("You stole " + Colored(Dollars(cash), GameColors::Instance->heistMoneyColor()) +
                                  " from " + std::to_string(houses) + (houses > 1 ? " houses!" : " house!"));
    houseHeist.mainRect->Object().SetActive(true);
}

// Showing it

std::string WinScreenUI::MoneyText(int shown) const {
    if (!OnPrivateServer()) return "+$" + std::to_string(shown);
    return "<s color=#ff0000> $" + std::to_string(shown) +
           " </s>\n<size=10><color=red>!! <u>Private Game</u> !!</color></size>";
}

void WinScreenUI::Show(const std::string &title, const std::string &info, int money) {
    const GameColors &colours = *GameColors::Instance;
    dialogRect->Object().SetLocalScale(One); // texts are measured at full size
    background->color = colors::Clear;
    background->takesFingers = false; // he plays on until it begins
    canvas->SetEnabled(true);
    titleText->SetText(title);
    titleText->color = player::IsCop() ? colours.copBlue : colours.robberGreen;
    infoText->SetText(info);
    moneyText->SetText(MoneyText(0));
    moneyText->color = player::IsCop() ? colours.copBlue : colours.heistMoneyColor();
    // A run that Hide stopped in the middle of its blinking may have left the money off.
    moneyText->SetEnabled(true);
    LayOut();
    closeButton->SetActive(false);
    heistsScroll->Object().Need<ScrollArea>().SetEnabled(false); // it can't measure what has no size
    // Comes after LayOut, which needs the full size; Celebrate grows the dialog back.
    dialogRect->Object().SetLocalScale(Zero);
    Start(celebration, Celebrate(money));
    Settings::SetInt("GameReviewWins", Settings::GetInt("GameReviewWins") + 1);
}

/// As wide as the longest text, as high as the list.
void WinScreenUI::LayOut() {
    float width = std::max(titleText->PreferredWidth(), infoText->PreferredWidth()) + 40, listed = 0;
    const auto place = [&](const auto &box) {
        box.mainRect->Object().SetActive(box.show);
        if (!box.show) return;
        const float height = box.mainRect->Size().y;
        // Boxes stack downwards and are placed by their middle: two of height 30 stand at -15 and
        // -45, and listed ends at 60.
        box.mainRect->SetAnchoredPosition({0, -height / 2 - listed});
        listed += height;
        width = std::max(width, box.extraInfo->PreferredWidth() + 50);
    };
    heistsScrollContent->SetAnchoredPosition({0, 0});
    bool robberies = false;
    for (const GrandHeistBoxInfo &box : grandHeists) {
        place(box);
        robberies = robberies || box.show;
    }
    place(houseHeist);
    heistsScrollContent->SetHeight(listed);
    heistsScroll->Object().SetActive(listed > 0);

    // The list gets 55 with a grand heist in it, 32 with houses alone, however long it is; the
    // rest is scrolled to. The private game's second line takes 14 more, so a grand heist there
    // makes 85 + 55 + 14 = 154.
    float height = listed > 0 ? 85 : 78;
    if (listed > 0) {
        const float list = robberies ? 55 : 32;
        height += list;
        heistsScroll->SetHeight(list);
        heistsScroll->SetAnchoredPosition({0, robberies ? -97.5f : -86});
    }
    if (OnPrivateServer()) height += 14;
    dialogRect->SetSizeDelta({width, height});
}

Routine WinScreenUI::Celebrate(int money) {
    co_await Seconds(1);
    while (!player::Lives() || GameScreen::Covered()) // he is paid already, and reads it when he stands and looks up
        co_await NextFrame();
    PlayerController &player = *PlayerController::Instance;
    background->takesFingers = true;
    hiddenLayers.HideBelow(canvas->order);
    Input::HoldOff(*this);
    player.ResetInputs();
    winScreenCamera->SetEnabled(true);
    GameController::Instance->PlayAudio(player::IsCop() ? GameController::GameSound::copsMissionComplete
                                                        : GameController::GameSound::robbersMissionComplete,
        1);

    constexpr float Dark = 0.7f;
    // Grows by 1 a second, so the darkening takes 0.7 seconds, and the dialog's growing below
    // takes one.
    for (float alpha = 0; alpha < Dark; alpha += Time::Delta()) {
        background->color = colors::Black.WithAlpha(alpha);
        co_await NextFrame();
    }
    for (float scale = 0; scale < 1; scale += Time::Delta()) {
        dialogRect->Object().SetLocalScale(Vec3(scale));
        co_await NextFrame();
    }
    dialogRect->Object().SetLocalScale(One);
    heistsScroll->Object().Need<ScrollArea>().SetEnabled(true);

    // One step each tenth of a second: 1000 rises by 50 in 20 steps, about 2 seconds, and 9000 by
    // 300 in 30, about 3. The least step is 1, since 10 / 20 is 0 and the loop would never end.
    const int step = std::max(1, money < 5000 ? money / 20 : money / 30);
    for (int shown = 0; shown < money;) {
        co_await Seconds(0.1f);
        // The cap takes care of a remainder: 1010 goes up by 50 to 1000, then to 1010 and not
        // 1050.
        shown = std::min(shown + step, money);
        moneyText->SetText(MoneyText(shown));
    }
    constexpr int Flips = 12;
    // An even number of flips ends as it began, with the money showing.
    for (int flip = 0; flip < Flips; ++flip) {
        co_await Seconds(0.3f);
        moneyText->SetEnabled(!moneyText->IsEnabled());
    }
    moneyText->SetEnabled(true);
    co_await Seconds(1);

    MainDialog *dialog = GameController::Instance->mainDialog.Get();
    // An ad is asked for only when no review question can be shown; Hide is what brings that
    // question up.
    if (!dialog || !dialog->CanShowReviewDialog_AfterWin()) {
        Tell(&CustomAdsManager::ShowInterstitialAd, 0.0f);
        Tell(&CustomAdsManager::RequestInterstitialAd, 60.0f);
    }
    co_await Seconds(2);
    closeButton->SetActive(true);
    Input::Allow(*this);
    Start(ScrollList());
}

/// Shows the whole list by itself, until the player moves it.
Routine WinScreenUI::ScrollList() {
    constexpr float Speed = 27.5f; // units a second
    if (!heistsScroll->Object().IsActive()) co_return;
    float hidden = heistsScrollContent->Size().y - heistsScroll->Size().y;
    // Goes on only while the list stands exactly where this loop put it, so a drag ends it for
    // good. A list of 110 in a window of 55 takes 2 seconds.
    for (Vec2 place{0, 0}; hidden > 0 && heistsScrollContent->AnchoredPosition() == place;) {
        place.y += Time::Delta() * Speed;
        hidden -= Time::Delta() * Speed;
        heistsScrollContent->SetAnchoredPosition(place);
        co_await NextFrame();
    }
}

void WinScreenUI::Hide() {
    // Ends Celebrate and ScrollList wherever they are, so neither goes on working on a closed
    // screen.
    StopAllRoutines();
    hiddenLayers.Show();
    // Needed here too, as Celebrate may have been stopped before its own Allow.
    Input::Allow(*this);
    winScreenCamera->SetEnabled(false);
    canvas->SetEnabled(false);
    if (MainDialog *dialog = GameController::Instance->mainDialog.Get()) dialog->ShowReviewDialog_AfterWin();
}

}
