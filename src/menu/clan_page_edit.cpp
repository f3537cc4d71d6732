/*
 * Runs the form in which a clan is edited, from filling it to saving it. FillEditPanel puts
 * shownClan into the controls, and the first edit makes BeginEdit keep a copy of the clan as it
 * was. Texts, color and choices then live in the controls, while edited ranks are read from
 * editCopy. SaveEdit sends the differences that ChangedFields finds, waits for the clan to be
 * loaded again and refills the form. EndEdit drops the copy, and its absence means that there is
 * nothing unsaved.
 */
#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"
#include "menu/menu_request.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "ui/tag_color_preview.h"

/// The form that changes a clan. Its rows place themselves: a message or another rank moves what lies below.
namespace game {

namespace {

constexpr const char *Saved = "Saved successfully!";

std::string Typed(const Ref<MenuInputField> &field) { return field->input->Text(); }
// The stored text holds a line break as the two characters backslash and n; the input field needs
// a real one.
std::string WithLineBreaks(const std::string &stored) { return Replace(stored, "\\n", "\n"); }

// Selects the button at position which and deselects the others, so the order of the list gives
// each choice its number. A number outside the list leaves none selected.
void Select(std::initializer_list<Ref<MenuButton>> buttons, int which) {
    int number = 0;
    for (const Ref<MenuButton> &button : buttons)
        button->SetSelected(number++ == which);
}

// The reverse of Select for the focus buttons, in the same order: 0 both, 1 robbers, 2 cops. With
// none selected it gives 0.
int FocusOf(const ClanPanels::EditPanel &panel) {
    return panel.focus_cops->selected ? 2 : panel.focus_robbers->selected ? 1 : 0;
}

}

// Filling it

void MainMenuClanPage::FillEditPanel() {
    ClanPanels::EditPanel &panel = panels.edit;
    const ClanInfo &clan = *shownClan;
    const std::pair<MenuInputField &, std::string> fields[]{{*panel.nameInput, clan.name}, {*panel.tagInput, clan.tag},
        {*panel.mottoInput, clan.motto}, {*panel.descriptionInput, WithLineBreaks(clan.description)}};
    for (const auto &[field, text] : fields) {
        field.input->Set(text);
        field.SetError({});
    }
    Select({panel.privateDescription, panel.publicDescription}, clan.descriptionPublic == 1);
    Select({panel.focus_both, panel.focus_robbers, panel.focus_cops}, clan.focusTeam);
    panel.colorPreview->color = GameColors::HexStringToColor(clan.color);
    panel.tagColorPreview->tag = "[" + Label::Plain(clan.tag) + "]";
    // At level 0 the hint shows and the button is locked; from level 1 on it is the other way
    // round.
    const bool mayColor = clan.totalLevel >= 1;
    panel.colorError->SetText("Clan Level <sprite=13>1 needed to change clan color!");
    panel.colorError->SetEnabled(!mayColor);
    panel.colorButton->SetInteractable(mayColor);
    FillRanks();
    Select({panel.privateLogButton, panel.publicLogButton}, clan.logPublic == 1);
    RelayoutEditPanel();
}

// Hides the save message, so a caller that wants to show one has to call SaySaving after this, not
// before.
void MainMenuClanPage::RelayoutEditPanel() { panels.edit.saveError->SetEnabled(false); }

// Editing

void MainMenuClanPage::BeginEdit() {
    // Later edits return here, so the copy stays as the clan was at the first one. It is taken
    // from shownClan, not from the controls, so it doesn't matter that a control has already
    // changed by then.
    if (editCopy || !shownClan) return;
    editCopy = std::make_shared<ClanInfo>(*shownClan);
    editCopy->members.clear();
    // Ranks are compared through editCopy itself, so their starting state needs copies of its own.
    startRankNames = editCopy->rankNames;
    startRankPermissions = editCopy->rankPermissions;
    UpdateMainButtons(badgeColor, badgeText, historyNotice, historyNoticeWidth); // marked as unsaved
}

// Leaves the controls as they are; only FillEditPanel puts the clan's values back.
void MainMenuClanPage::EndEdit() {
    editCopy = nullptr;
    UpdateMainButtons(badgeColor, badgeText, historyNotice, historyNoticeWidth);
}

bool MainMenuClanPage::IsEditing() {
    return editCopy && panels.edit.mainPanel->IsActiveInTree() && shownClan->HasPermission(ClanPermission::Edit);
}

/// They may be his own: a save can succeed though its answer is lost.
void MainMenuClanPage::WarnOfChanges() {
    if (!editCopy) return;
    const auto texts = [](const ClanInfo &clan) {
        return std::tie(clan.name, clan.tag, clan.motto, clan.description, clan.color, clan.descriptionPublic,
            clan.focusTeam, clan.logPublic);
    };
    // First test: is the loaded clan still the one that editing began with? Typing doesn't disturb
    // this, as the texts of editCopy stay untouched while the controls change.
    if (texts(*editCopy) == texts(*shownClan) && startRankNames == shownClan->rankNames &&
        startRankPermissions == shownClan->rankPermissions)
        return;
    // Second test: does the form still differ from the newly loaded clan? If not, the changes have
    // arrived and count as saved. ChangedFields reads editCopy, so EndEdit must come after it.
    if (!ChangedFields(*shownClan, shownClan->rankNames, shownClan->rankPermissions).empty())
        return SaySaving("Somebody else has changed the clan meanwhile!", colors::Red);
    EndEdit();
    SaySaving(Saved, colors::White);
}

void MainMenuClanPage::ValidateEditInput(int which) {
    BeginEdit();
    const Ref<MenuInputField> *const fields[]{
        &panels.edit.nameInput, &panels.edit.tagInput, &panels.edit.mottoInput, &panels.edit.descriptionInput};
    // The number picks both the field and the kind of test: 0 name, 1 tag, 2 motto, 3 description.
    // Others only mark the form as edited.
    if (which >= 0 && which < 4) (*fields[which])->SetError(ValidateClanText(Typed(*fields[which]), which));
    RelayoutEditPanel();
}

void MainMenuClanPage::EditSelectFocusTeam(int team) {
    BeginEdit();
    Select({panels.edit.focus_both, panels.edit.focus_robbers, panels.edit.focus_cops}, team);
    RelayoutEditPanel();
}

void MainMenuClanPage::EditSelectDescriptionType(int type) {
    BeginEdit();
    Select({panels.edit.privateDescription, panels.edit.publicDescription}, type);
    RelayoutEditPanel();
}

void MainMenuClanPage::EditSelectLogType(int type) {
    BeginEdit();
    Select({panels.edit.privateLogButton, panels.edit.publicLogButton}, type);
    RelayoutEditPanel();
}

void MainMenuClanPage::ShowColorPickerPanel() {
    BeginEdit();
    panels.edit.editPanel->SetActive(false);
    mainButtons.Hide();
    panels.edit.colorPanel->SetActive(true);
    // The picker starts from the color in the form, which may be an unsaved choice, and the tag
    // preview is brought in line with it.
    panels.edit.colorPicker->Set(panels.edit.colorPreview->color);
    panels.edit.tagColorPreview->OnColorChanged(panels.edit.colorPreview->color);
}

void MainMenuClanPage::SaveClanColor() {
    // Changes the form only; the color is sent with the next save. CancelClanColor then serves to
    // close the picker, and called alone it leaves the old color in place.
    panels.edit.colorPreview->color = panels.edit.colorPicker->Value();
    CancelClanColor();
    RelayoutEditPanel();
}

void MainMenuClanPage::CancelClanColor() {
    panels.edit.editPanel->SetActive(true);
    mainButtons.Show();
    panels.edit.colorPanel->SetActive(false);
}

void MainMenuClanPage::EditCancelAndRestore() {
    if (!editCopy) return;
    // Refills from shownClan, so if the clan was loaded anew during the edit, the newer values
    // appear rather than those from its start.
    EndEdit();
    FillEditPanel();
}

// Saving

void MainMenuClanPage::SaySaving(const std::string &text, Color color) {
    Label &message = *panels.edit.saveError;
    message.SetText(text);
    message.color = color;
    message.SetEnabled(true);
}

// Goes through all the fields instead of stopping at the first mistake, so the player sees every
// error at once. Kind 4 is for rank names.
int MainMenuClanPage::CountMistakes() {
    int mistakes = 0;
    const auto test = [&](MenuInputField &field, int kind) {
        const std::optional<std::string> error = ValidateClanText(field.input->Text(), kind);
        if (!error) return;
        field.SetError(error);
        ++mistakes;
    };
    test(*panels.edit.nameInput, 0);
    test(*panels.edit.tagInput, 1);
    test(*panels.edit.mottoInput, 2);
    test(*panels.edit.descriptionInput, 3);
    for (int rank = 0; rank < ShownRanks(); ++rank)
        test(*panels.edit.clanRanks[static_cast<std::size_t>(rank)]->nameInput, 4);
    return mistakes;
}

void MainMenuClanPage::EditClanSave() {
    if (TextInput *typing = TextInput::Focused()) typing->Leave(); // which tests it
    if (!editCopy) return SaySaving("No changes to save!", colors::Red);
    if (const int mistakes = CountMistakes(); mistakes > 0) {
        RelayoutEditPanel();
        return SaySaving(fmt::format("You have {} errors to address before saving!", mistakes), colors::Red);
    }
    // A save already under way is left to finish, and no second one starts.
    if (!saveRoutine) PlayerData::Instance->Start(saveRoutine, SaveEdit());
}

/// Only what differs from how the clan was.
Fields MainMenuClanPage::ChangedFields(
    const ClanInfo &before, const std::vector<std::string> &rankNames, const std::vector<int> &rankPermissions) const {
    // Needs editCopy for the ranks. The caller chooses the state to compare with: SaveEdit passes
    // the clan as editing found it, WarnOfChanges the one loaded since.
    const ClanPanels::EditPanel &panel = panels.edit;
    Fields changed;
    const auto add = [&](const std::string &name, const std::string &now, const std::string &then) {
        if (now != then) changed.emplace_back(name, now);
    };
    const auto hex = [](Color color) { return GameColors::ColorToHexString(color); };
    add("clanName", Typed(panel.nameInput), before.name);
    add("clanTag", Typed(panel.tagInput), before.tag);
    add("clanMotto", Typed(panel.mottoInput), before.motto);
    add("clanDescription", Typed(panel.descriptionInput), WithLineBreaks(before.description));
    // Both sides pass through Color, so a stored string that is merely written differently doesn't
    // count as a change.
    add("clanColor", hex(panel.colorPreview->color), hex(GameColors::HexStringToColor(before.color)));
    add("clanFocusTeam", std::to_string(FocusOf(panel)), std::to_string(before.focusTeam));
    const ClanInfo &edited = *editCopy;
    // The count is compared first, because std::equal reads as many edited names as there were
    // before. One difference sends the whole set: with 5 ranks and one renamed, that is 1 count, 5
    // names and 5 permissions, 11 fields.
    if (static_cast<std::size_t>(ShownRanks()) != rankNames.size() ||
        !std::equal(rankNames.begin(), rankNames.end(), edited.rankNames.begin()) ||
        !std::equal(rankPermissions.begin(), rankPermissions.end(), edited.rankPermissions.begin())) {
        changed.emplace_back("clanRankCount", std::to_string(ShownRanks()));
        for (int rank = 0; rank < ShownRanks(); ++rank) {
            const auto number = static_cast<std::size_t>(rank);
            changed.emplace_back(fmt::format("clanRankName{}", rank), edited.rankNames[number]);
            changed.emplace_back(
                fmt::format("clanRankPermissions{}", rank), std::to_string(edited.rankPermissions[number]));
        }
    }
    add("clanPublicDescription", panel.publicDescription->selected ? "1" : "0",
        std::to_string(before.descriptionPublic));
    add("clanPublicLog", panel.publicLogButton->selected ? "1" : "0", std::to_string(before.logPublic));
    return changed;
}

void MainMenuClanPage::ShowForm() {
    SayNothing();
    changing.Stop();
    mainButtons.Show();
    panels.edit.mainPanel->SetActive(true);
}

/// Whatever goes wrong, the form stays as it was filled in, and the next attempt sends all of it again.
Routine MainMenuClanPage::SaveEdit() {
    constexpr float LongestWait = 10, LongestLoad = 15; // seconds
    report.clear();
    panels.edit.mainPanel->SetActive(false);
    LockKeys();
    Say("Saving...\nPlease wait!", true);
    // Two waits before sending: first for the pause between requests, then up to 10 seconds for a
    // running update to end.
    co_await Until([this] { return Time::Now() >= nextRequestTime; });
    nextRequestTime = Time::Now() + BetweenRequests;
    const float givenUpAt = Time::Now() + LongestWait;
    co_await Until([this, givenUpAt] { return !updatesRoutine || Time::Now() >= givenUpAt; });

    // Compared only after the waits, as WarnOfChanges may have ended the edit meanwhile. The form
    // is then empty, and that message replaces the one about a running update.
    Fields form = editCopy ? ChangedFields(*editCopy, startRankNames, startRankPermissions) : Fields();
    std::string failure;
    if (updatesRoutine) failure = "Save failed! Please try again later!";
    if (form.empty()) {
        failure = "No changes to save!";
        EndEdit();
    }
    MenuRequest request(Menu());
    if (failure.empty()) {
        savingEdit = true;
        for (const auto &field : OwnAccount())
            form.push_back(field);
        form.emplace_back("clanId", std::to_string(MPClient::Instance->myClanInfo->clanId));
        request.Post("saveclanedit.php", form, MenuRequest::Form::Result);
        co_await request.Answered();
        if (!request.WasSent()) failure = "Save failed! Please try again later!";
    }
    request.End();
    savingEdit = false;
    nextRequestTime = Time::Now() + BetweenRequests;
    const ServiceAnswer &answer = request.Answer();
    if (answer.kind == ServiceAnswer::Kind::Refusal) failure = answer.message;
    if (!answer) {
        const bool sees = shownAsOwn && clanPage->IsActiveInTree();
        if (sees) changing.Stop();
        // An empty failure here means that the request went out but brought no usable answer, so
        // the save may have succeeded; that is reported without reopening the form. Known failures
        // reopen it if the player still sees the page. Since editCopy is kept, a new attempt
        // compares with the same start.
        if (failure.empty() || !sees) co_return Report(failure.empty() ? ConnectionError : failure);
        ShowForm();
        co_return SaySaving(failure, colors::Red);
    }

    // The page loads the clan as soon as it has news, and the form begins with that.
    MPClient::Instance->myClanInfo->updates = answer.Int(1);
    Menu().TakeClanNews(answer.Int(2));
    const float loadedBy = Time::Now() + LongestLoad;
    // TakeClanNews is called before this wait, which ends when no updates are left to load or
    // after 15 seconds.
    co_await Until([this, loadedBy] { return Menu().clanUpdatesCount <= 0 || Time::Now() >= loadedBy; });
    const bool loaded = Menu().clanUpdatesCount <= 0;
    co_await Seconds(1);
    EndEdit();
    if (shownAsOwn && loaded) FillEditPanel(); // else it keeps what is saved by now, and follows with the next load
    // A player who has gone elsewhere gets a report, and the form isn't opened over what he sees
    // now.
    if (!shownAsOwn || !clanPage->IsActiveInTree()) co_return Report(Saved);
    ShowForm();
    // Comes after FillEditPanel, whose relayout would hide the message again.
    if (loaded) SaySaving(Saved, colors::White);
}

}
