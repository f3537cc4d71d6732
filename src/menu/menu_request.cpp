/*
 * Sends one request of the online menu in turn with the refreshes of its list. Ask, Get or Post
 * only store what to send; Answered polls Advance, which claims the menu, sends, and turns the
 * reply into a ServiceAnswer. The destructor gives the menu back and reports to the panel.
 */
#include "menu/menu_request.h"

#include "core/player_data.h"
#include "engine/time.h"
#include "menu/mp_main_menu.h"

namespace game {

constexpr float LongestWait = 10; // seconds, for the refresh that is under way

// The wait counts from construction, not from the call of Answered.
MenuRequest::MenuRequest(MPMainMenu &menu) : menu(menu), waitsUntil(Time::Now() + LongestWait) {}

MenuRequest::MenuRequest(MPMainMenu &menu, RequestPanel &panel) : MenuRequest(menu) {
    this->panel = panel;
    panel.SetInteractable(false);
    panel.ShowMessage("Please wait!");
}

MenuRequest::~MenuRequest() {
    const bool unsure = sent && answer.kind == ServiceAnswer::Kind::Failure; // it may have happened all the same
    if (unsure && MPMainMenu::Instance) MPMainMenu::Instance->lastFullFriendsList = MPMainMenu::Never;
    End();
    if (!panel) return;
    if (!Accepted()) panel->ShowMessage(answer.kind == ServiceAnswer::Kind::Refusal ? answer.message : "ERROR");
    panel->SetInteractable(true);
}

void MenuRequest::End() {
    // A request that never got its turn must not release the menu while another one holds it.
    // Clearing the pointer below makes a second call, such as the destructor's, do nothing.
    if (menu && menu->request == this) {
        menu->request = nullptr;
        menu->ResumeMasterServer();
    }
    menu = nullptr;
}

void MenuRequest::Ask(std::string to, Fields query, Form expected) {
    Fields all{{"pid", std::to_string(PlayerData::Instance->GetMultiplayerId())},
        {"aid", PlayerData::Instance->GetMultiplayerUId()}};
    all.insert(all.end(), query.begin(), query.end());
    Prepare(std::move(to), std::move(all), expected, false);
}

void MenuRequest::Get(std::string to, Fields query, Form expected) {
    Prepare(std::move(to), std::move(query), expected, false);
}

void MenuRequest::Post(std::string to, Fields all, Form expected) {
    Prepare(std::move(to), std::move(all), expected, true);
}

void MenuRequest::Prepare(std::string to, Fields all, Form expected, bool asForm) {
    script = std::move(to);
    fields = std::move(all);
    form = expected;
    posts = asForm;
}

Wait MenuRequest::Answered() {
    return Wait(Wait::Until::Condition, 0, [this] { return Advance(); });
}

bool MenuRequest::Advance() {
    if (!sent) {
        // Keeps waiting while another request holds the menu or the refresh can't be paused. It is
        // over, with nothing sent, once the menu is gone or the time is up.
        if (!menu || menu->request || !menu->PauseMasterServer(false)) return !menu || Time::Now() >= waitsUntil;
        menu->request = this;
        sent = true;
        request = posts ? WebService::Post(script, fields) : WebService::Get(script, fields);
    }
    if (request && !request.Done()) return false;
    answer = ServiceAnswer(request, form);
    return true;
}

}
