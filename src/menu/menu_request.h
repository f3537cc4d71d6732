#pragma once

#include "core/game.h"
#include "core/web_service.h"

namespace game {

class MPMainMenu;

/// What a request is sent from: it says how things stand, and its keys are locked meanwhile.
class RequestPanel : public Component {
public:
    virtual void ShowMessage(const std::string &text) = 0;
    virtual void SetInteractable(bool on) = 0;
};

/// One request of the online menu, an object of the routine that sends it. It waits until the list is between two
/// refreshes, which then rest until this is gone: however the routine ends, they go on, and the panel has its keys back
/// and says what went wrong.
///
///     MenuRequest request(*menu, *friendInfoDialog); // g++ 12 wants it as a statement of its own
///     request.Ask("unfriend.php", {{"fid", std::to_string(friendId)}});
///     co_await request.Answered();
///     if (request.Accepted()) …
class MenuRequest {
public:
    using Form = ServiceAnswer::Form;

    explicit MenuRequest(MPMainMenu &menu);
    MenuRequest(MPMainMenu &menu, RequestPanel &panel); // says "Please wait!" at once
    ~MenuRequest();
    MenuRequest(const MenuRequest &) = delete;
    MenuRequest &operator=(const MenuRequest &) = delete;

    // What to send. `Ask` names the player's account ("pid") and its key ("aid") first
    void Ask(std::string script, Fields query, Form form = Form::Done);
    void Get(std::string script, Fields query, Form form = Form::Done);
    void Post(std::string script, Fields form, Form expected);

    /// Also over when the refresh did not end within ten seconds: then nothing was sent.
    Wait Answered();
    bool WasSent() const { return sent; }
    bool Accepted() const { return static_cast<bool>(answer); }
    const ServiceAnswer &Answer() const { return answer; }
    /// Lets the refresh go on before the routine ends.
    void End();

private:
    void Prepare(std::string script, Fields fields, Form form, bool posts);
    bool Advance();

    Ref<MPMainMenu> menu;
    Ref<RequestPanel> panel;
    std::string script;
    Fields fields;
    Form form = Form::Done;
    bool posts = false, sent = false;
    float waitsUntil = 0; // game clock
    WebAnswer request;
    ServiceAnswer answer{"", Form::Done};
};

}
