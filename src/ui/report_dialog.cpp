/*
 * Takes a written report on one player, sends it and closes when the answer comes. waitingResponse
 * tells that an answer is due, while sent tells whether the report on display is the one that went
 * out. Show clears sent only, so a late answer does not close a dialog opened anew.
 */
#include "ui/report_dialog.h"

#include "engine/input.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"

namespace game {

namespace {

constexpr std::size_t ShortestReport = 3, LongestReport = 250; // letters
constexpr float BetweenReports = 10, AnswerWithin = 15;        // seconds
constexpr int MostReports = 10;                                // in one game
constexpr const char *NotSent = "Your report has not been sent. Sorry for that, please try again!";

}

void ReportDialog::Show(int number) {
    MPPlayersList &players = *MPClient::Instance->playersList;
    player = number;
    // Stores the new name and hands back the old one for the comparison below. A player without
    // info gets an empty name.
    const std::string before = std::exchange(
        playerName, players.GetPlayerInfo(player) ? players.GetPlayerInfo(player)->playerName : std::string());
    active = true;
    // The exchange stands first so that it always runs: sent must be cleared even when the name is
    // the same.
    if (std::exchange(sent, false) || before != playerName) inputField->Set(""); // else he goes on writing
    infoText->SetText("Please write briefly your report on " + players.GetDisplayName(player, true, true) + ":");
    includeChatToggle->Set(false);
    buttonText->SetText("Send");
    Object().SetActive(true);
    if (Input::KeysInUse()) inputField->Focus();
}

void ReportDialog::Hide(int next) {
    active = false;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, next);
}

void ReportDialog::SendButtonPressed() {
    const float now = Time::Now();
    if (sent && waitingResponse && now - lastSendTime < AnswerWithin) return; // one that never comes locks nothing
    const std::size_t length = ToUtf16(inputField->Text()).size();
    // A time of 0 means that nothing was sent yet. After a report at 100 seconds, a press at 110
    // is still too soon and one at 111 goes through.
    const bool soon = lastSendTime > 0 && now - lastSendTime <= BetweenReports;
    if (length < ShortestReport || length > LongestReport || soon) {
        if (soon) Say(NotSent, ChatColor::Orange);
        Hide(PlayersDialogs::BackToPlay);
        return;
    }
    if (reportCount == MostReports) {
        Say("You have reached the limit of reports for this game!", ChatColor::Orange);
        Hide(PlayersDialogs::BackToPlay);
        return;
    }
    sent = true;
    lastSendTime = now;
    ++reportCount;
    buttonText->SetText("Wait");
    waitingResponse = true;
    MPClient::Instance->SendPlayerReport(player, playerName, inputField->Text(), includeChatToggle->IsOn());
}

// Any answer ends the wait. One other than 1 or 2 says nothing, yet still closes the dialog that
// sent the report.
void ReportDialog::ReportResponseReceived(int answer) {
    waitingResponse = false;
    if (answer == 1) Say("Your report has been sent successfully!", ChatColor::White);
    if (answer == 2) Say(NotSent, ChatColor::Orange);
    if (active && sent) Hide(PlayersDialogs::BackToPlay); // he may be writing about somebody else by now
}

const Obeys reportAnswer(server_command::ReportAnswer, [](int answer, int) {
    if (PlayersDialogs::Instance && PlayersDialogs::Instance->reportDialog)
        PlayersDialogs::Instance->reportDialog->ReportResponseReceived(answer);
});

}
