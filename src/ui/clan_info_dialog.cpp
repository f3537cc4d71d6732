/*
 * Shows a clan's name, motto, figures, description and team levels in a dialog that sizes itself
 * to them. Show looks the clan up in MPClient's list: with the details there it hands over to
 * LayOut, without them it clears the parts and starts fetching, or shows the error. Nothing here
 * waits for the answer, so Show has to be called again to bring the dialog up to date. lastClanId
 * carries the clan from one call to the next, until the dialog is closed or leaving is confirmed.
 */
#include "ui/clan_info_dialog.h"

#include "engine/text.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/dialogs_ui.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"
#include "ui/players_list_dialog.h"

#include <algorithm>

namespace game {

namespace {

constexpr Vec2 LoadingSize{370, 265};
constexpr float LoadingContent = 243, NarrowestText = 320, Aside = 50, Widest = 550;
constexpr float SidePlace = 30; // of the two teams from the middle

/// Stacks what is shown from the upper edge down.
class Column {
public:
    float depth = 0;
    // Places the middle of the rect, so half its height is added before and half after. From depth
    // 30, a rect 40 high with 10 above and 5 below lands at -60 and leaves the depth at 85.
    void Put(UiRect &rect, float above, float below) {
        const float half = rect.Size().y / 2;
        depth += above + half;
        rect.SetAnchoredPosition({0, -depth});
        depth += half + below;
        rect.Object().SetActive(true);
    }
};

}

void ClanInfoDialog::Show(int clanId) {
    const int id = clanId != 0 ? clanId : lastClanId;
    if (id == 0) return;
    active = true;
    lastClanId = id;
    const auto clan = MPClient::Instance->clanList.FindClanById(id);
    if (clan && clan->detailsLoaded) {
        loading->SetActive(false);
        loadingError->SetEnabled(false);
        LayOut(*clan);
    } else {
        // Passing false keeps lastClanId, which a later Show(0) needs.
        Hide(false);
        if (clan) {
            // A failure counts only when the same clan is shown once more; asking for it by its id
            // tries again.
            const bool failed = clanId == 0 && clan->updates == -1;
            loading->SetActive(!failed);
            loadingError->SetEnabled(failed);
            if (!failed) MPClient::Instance->StartFetchingClanInfoBasic(id);
            dialogRect->SetSizeDelta(LoadingSize);
            contentRect->SetHeight(LoadingContent);
            contentRect->SetAnchoredPosition({0, 0});
        }
    }
    Object().SetActive(true);
}

void ClanInfoDialog::Hide(bool close) {
    loading->SetActive(false);
    loadingError->SetEnabled(false);
    for (const Ref<Label> &label : {nameAndTagText, mottoText, clanStatsText})
        label->Object().SetActive(false);
    for (const Ref<UiRect> &rect : {clanDescriptionRect, teamStatsRect, leaveButton})
        rect->Object().SetActive(false);
    if (!close) return;
    lastClanId = 0;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, static_cast<int>(PlayersDialogs::PlayersList));
}

/// As wide as its longest line, then as high as the lines need. Other people's words are shown as they were written.
void ClanInfoDialog::LayOut(const ClanInfo &clan) {
    nameAndTagText->SetText(Label::Plain(clan.name));
    mottoText->SetText(Label::Plain(clan.motto));
    clanStatsText->SetText(fmt::format("<sprite=13>{} <sprite=0>{}", clan.totalLevel, clan.memberCount));
    // The description bears its line breaks as a backslash and an n; they become real ones here.
    clanDescriptionText->SetText(Replace(Label::Plain(clan.description), "\\n", "\n"));
    float width = NarrowestText;
    for (const Ref<Label> &label : {nameAndTagText, mottoText, clanStatsText, clanDescriptionText})
        width = std::max(width, label->PreferredWidth());
    dialogRect->SetWidth(Clamp(width + Aside, LoadingSize.x, Widest));

    // It is looked at again and again: what stays on meanwhile is never switched off, or who presses it lets go of it.
    mottoText->Object().SetActive(!clan.motto.empty());
    clanDescriptionRect->Object().SetActive(!clan.description.empty());
    const bool own = clan.clanId == MPClient::Instance->myClanInfo->clanId;
    leaveButton->Object().SetActive(own);
    Column column;
    nameAndTagText->Object().SetActive(true);
    // The name is not moved; the column starts 6.5 below its height.
    column.depth = nameAndTagText->Get<UiRect>()->Size().y + 6.5f;
    if (!clan.motto.empty()) column.Put(*mottoText->Get<UiRect>(), 0, 0);
    column.Put(*clanStatsText->Get<UiRect>(), 0, 5);
    // Put counts only the rect's own height, so the text's height is added as space below it. That
    // height is taken after the dialog has got its new width.
    if (!clan.description.empty())
        column.Put(*clanDescriptionRect, 0, clanDescriptionText->PreferredHeight(dialogRect->Size().x - Aside) + 5);
    ShowTeams(clan);
    column.Put(*teamStatsRect, 10, 30);
    if (own) column.Put(*leaveButton, 10, 10);
    contentRect->SetHeight(column.depth);
}

void ClanInfoDialog::ShowTeams(const ClanInfo &clan) {
    enum Focus { Both = 0, Robbers = 1, Cops = 2 };
    // With no focus both teams stand side by side, at -30 and 30; with one, the other is hidden
    // and it takes the middle.
    const auto side = [&](UiRect &rect, Label &text, int level, int focus, float place) {
        rect.Object().SetActive(clan.focusTeam == Both || clan.focusTeam == focus);
        rect.SetAnchoredPosition({clan.focusTeam == Both ? place : 0, 0});
        text.SetText("<sprite=13>" + std::to_string(level));
    };
    side(*robberStatsRect, *robberStatsText, clan.robberLevel, Robbers, -SidePlace);
    side(*copStatsRect, *copStatsText, clan.copLevel, Cops, SidePlace);
}

// Leaving it

void ClanInfoDialog::LeaveButtonPressed() {
    DialogsUI *dialogs = DialogsUI::Instance.Get();
    // Left before the list is hidden: without the question, its cancel handler could not bring the
    // list back.
    if (!dialogs) return;
    PlayersDialogs::Instance->canvasPlayersList->SetEnabled(false);
    dialogs->ShowSmallDialog("<color=red>Leave clan</color>", "Are you sure you want to leave the clan?", "Leave",
        "Cancel", {"FF2F2F80"}, false);
    dialogs->SmallDialogConfirmEvent.Add(this, &ClanInfoDialog::OnDialogConfirm);
    dialogs->SmallDialogCancelEvent.Add(this, &ClanInfoDialog::OnDialogCancel);
}

void ClanInfoDialog::OnDialogConfirm() {
    lastClanId = 0;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, static_cast<int>(PlayersDialogs::BackToPlay));
    Tell(&MultiplayerUI::AddChatMessage, 0, ChatColor::Orange, "Leave clan request has been sent! Please wait!", 0);
    MPClient::Instance->SendClanLeaveRequest();
}

void ClanInfoDialog::OnDialogCancel() {
    PlayersDialogs::Instance->canvasPlayersList->SetEnabled(true);
    Tell(&DialogsUI::HideSmallDialog);
}

}
