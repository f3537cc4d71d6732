/*
 * Fills the rank part of the edit form and takes the player's changes to it. FillRanks shows the
 * ranks of shownClan; the handlers call BeginEdit before they write, and their changes go to
 * editCopy, so shownClan stays as it was. Rows are made once, hidden when not needed and shown
 * again later. The number of ranks in the form is therefore the number of options in
 * ranksDropdown, not the length of clanRanks or of editCopy's lists, which may be longer.
 */
#include "engine/ui.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_input_field.h"

/// The ranks of a clan and what they may do, as a part of the form.
namespace game {

namespace {

constexpr int MostRanks = 20;
// The place of a name is its bit in the mask. Moving a name would change what the masks already
// stored are shown to allow.
constexpr std::array Permissions{
    "Invite", "Kick lower ranks", "Kick same rank", "Promote members", "Demote members", "Edit clan"};

void Write(Label &message, const std::string &text, Color color) {
    message.SetText(text);
    message.color = color;
    message.SetEnabled(true);
}

}

std::string MainMenuClanPage::PermissionsText(int mask) {
    if (mask == 0) return "No permissions";
    std::string text;
    // Mask 5 has bits 0 and 2 and gives "Invite, Kick same rank". Bits above the last name are
    // passed over.
    for (std::size_t bit = 0; bit < Permissions.size(); ++bit)
        if (mask >> bit & 1) text += (text.empty() ? "" : ", ") + std::string(Permissions[bit]);
    return text;
}

// As ranks count from 0, this is also the index that the next new rank gets.
int MainMenuClanPage::ShownRanks() const { return static_cast<int>(panels.edit.ranksDropdown->options.size()); }

EditClanRank &MainMenuClanPage::ShowRank(int rank, const std::string &name, int permissions) {
    ClanPanels::EditPanel &panel = panels.edit;
    const auto number = static_cast<std::size_t>(rank);
    // A row is made only for the index just past the last one, so ranks must be shown in ascending
    // order without gaps.
    if (number == panel.clanRanks.size()) {
        EditClanRank &made = panel.clanRank.Copy(panel.clanRanksRect.Get()).Need<EditClanRank>();
        made.number->SetText(std::to_string(rank + 1));
        // Added once, when the row is made. It holds the index, which stays right because rows
        // never change places.
        made.nameInput->input->Ended.Add(this, [this, rank](const std::string &) { ValidateRankInput(rank); });
        panel.clanRanks.emplace_back(made);
    }
    EditClanRank &row = *panel.clanRanks[number];
    row.nameInput->input->Set(name);
    row.nameInput->SetError({});
    row.permissionsText->SetText(PermissionsText(permissions));
    row.Object().SetActive(true);
    return row;
}

void MainMenuClanPage::FillRanks() {
    ClanPanels::EditPanel &panel = panels.edit;
    const ClanInfo &clan = *shownClan;
    panel.ranksDropdown->options.clear();
    for (int rank = 0; rank < clan.rankCount; ++rank) {
        const auto number = static_cast<std::size_t>(rank);
        ShowRank(rank, clan.rankNames[number], clan.rankPermissions[number]);
        panel.ranksDropdown->options.push_back(Label::Plain(clan.rankNames[number]));
    }
    // After a clan with 5 ranks, one with 3 hides the rows 3 and 4.
    for (auto rank = static_cast<std::size_t>(clan.rankCount); rank < panel.clanRanks.size(); ++rank)
        panel.clanRanks[rank]->Object().SetActive(false);
    panel.ranksDropdown->Set(0);
    panel.clanRanksError->SetEnabled(false);
    panel.permissionsError->SetEnabled(false);
}

void MainMenuClanPage::RefreshRankOptions() {
    for (std::size_t rank = 0; rank < panels.edit.ranksDropdown->options.size(); ++rank)
        panels.edit.ranksDropdown->options[rank] = Label::Plain(editCopy->rankNames[rank]);
    panels.edit.ranksDropdown->Refresh();
}

/// A name that fails stays in its field only.
void MainMenuClanPage::ValidateRankInput(int rank) {
    if (rank >= ShownRanks()) return; // it went with the field
    BeginEdit();
    if (!editCopy) return;
    const auto number = static_cast<std::size_t>(rank);
    EditClanRank &row = *panels.edit.clanRanks[number];
    const std::string &name = row.nameInput->input->Text();
    const std::optional<std::string> error = ValidateClanText(name, 4);
    row.nameInput->SetError(error);
    if (!error) {
        row.permissionsText->SetText(PermissionsText(editCopy->rankPermissions[number]));
        editCopy->rankNames[number] = name;
        RefreshRankOptions();
    }
    RelayoutEditPanel();
}

void MainMenuClanPage::EditAddNewRank() {
    const int rank = ShownRanks();
    const auto number = static_cast<std::size_t>(rank);
    if (rank >= MostRanks) {
        Write(*panels.edit.clanRanksError, "The maximum number of ranks has been reached!", colors::Red);
        return RelayoutEditPanel();
    }
    BeginEdit();
    panels.edit.clanRanksError->SetEnabled(false);
    // The lists only grow here, as removed ranks may still have entries. With 3 ranks shown and 5
    // entries, entry 3 is used again and must be cleared.
    editCopy->rankNames.resize(std::max(editCopy->rankNames.size(), number + 1));
    editCopy->rankPermissions.resize(std::max(editCopy->rankPermissions.size(), number + 1));
    editCopy->rankNames[number].clear();
    editCopy->rankPermissions[number] = 0;
    ShowRank(rank, "", 0);
    panels.edit.ranksDropdown->options.emplace_back();
    panels.edit.ranksDropdown->Refresh();
    RelayoutEditPanel();
}

void MainMenuClanPage::EditRemoveLastRank() {
    // Members count ranks from 1 and rows from 0: with four ranks, members of rank 4 belong to row
    // 3.
    const int last = ShownRanks(); // as members count them
    if (last == 0) return;
    const auto members = std::ranges::count(shownClan->members, last, &ClanMember::rank);
    if (members == 0) {
        BeginEdit();
        panels.edit.clanRanks[static_cast<std::size_t>(last - 1)]->Object().SetActive(false);
        panels.edit.ranksDropdown->options.pop_back();
        // The chosen rank may be the one just removed, so the choice returns to the first.
        panels.edit.ranksDropdown->Set(0);
        panels.edit.clanRanksError->SetEnabled(false);
    } else {
        Write(*panels.edit.clanRanksError,
            fmt::format(
                "Last rank has {} members! Before remove, clear the rank of all members! (kick/promote)", members),
            colors::Red);
    }
    RelayoutEditPanel();
}

void MainMenuClanPage::EditAddPermission() { ChangePermission(true); }
void MainMenuClanPage::EditRemovePermission() { ChangePermission(false); }

void MainMenuClanPage::ChangePermission(bool add) {
    const auto rank = static_cast<std::size_t>(panels.edit.ranksDropdown->Value());
    Label &message = *panels.edit.permissionsError;
    if (rank == 0) {
        Write(message, "The first rank will always have all the permissions!", colors::Red);
    } else {
        BeginEdit();
        // The dropdown must list the permissions in the order of the table above. Choice 2 gives
        // 4, and removing it from mask 5 leaves 1.
        const int right = 1 << panels.edit.permissionsDropdown->Value();
        int &mask = editCopy->rankPermissions.at(rank);
        mask = add ? mask | right : mask & ~right;
        panels.edit.clanRanks.at(rank)->permissionsText->SetText(PermissionsText(mask));
        Write(message, add ? "Permission added!" : "Permission removed!", colors::White);
    }
    RelayoutEditPanel();
}

void MainMenuClanPage::EditPermissionsDropdownsChanged() {
    panels.edit.permissionsError->SetEnabled(false);
    RelayoutEditPanel();
}

}
