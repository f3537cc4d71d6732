#pragma once

#include "core/web_service.h"
#include "menu/clan_panels.h"
#include "multiplayer/mp_clan_list.h"
#include "ui/rows.h"

namespace game {

class ClanMemberRow;
class MenuRequest;
class MPMainMenu;
class ServiceAnswer;

/// The page of the player's clan, or of another one: what it has done, its members, its log and, for those who may, a
/// form to change it. Without a clan: founding one, or why he was removed.
class MainMenuClanPage : public Component {
public:
    enum Panel : int { Info, Members, Log, Edit };
    enum KeyBar : int { Tabs, MemberLists };

    struct MainButtons {
        Ref<UiRect> mainRect;
        Ref<MenuButton> clanInfo, members, clanLog, edit;
        Ref<Label> historyNots;
        Ref<Image> membersBadge;
        Ref<Label> membersBadgeText;

        void Show();
        void Hide();
        MenuButton *Of(int panel) const;
    };
    struct MembersButtons {
        Ref<UiRect> mainRect;
        Ref<MenuButton> backButton, totalButton, monthButton, rankButton, onlineButton;

        void Show();
        void Hide();
        MenuButton &Of(int sort) const;
    };

    // Set with the scene
    Ref<SceneObject> clanPage;
    Ref<SceneObject> refreshing; // turns while something is asked for
    Ref<Label> pleaseWaitText;
    Ref<SceneObject> messageReadButton; // below a message that no tab leads on from
    ClanPanels panels;
    MainButtons mainButtons;
    MembersButtons membersButtons;
    Template memberRow;

    // Which clan
    static inline std::shared_ptr<ClanInfo> shownClan;
    std::vector<std::shared_ptr<ClanInfo>> otherClans; // that were looked at
    int shownClanId = 0;                               // whose loaded data the page shows
    void Show(int clanId);                             // 0: the player has none
    void Hide();
    void Clear(); // the account has changed

    // Which part of it
    int currentPanel = Info, shownButtonBar = Tabs;
    void ShowPanel(int panel);
    void UpdateMainButtons(
        Color badge, const std::string &badgeText, const std::string &historyText, float historyWidth);

    void MessageRead();

    // Removed from his clan
    void ShowKickReason();
    void DismissClanKickReason();

    // Founding one. Whoever leaves the form finds it again as he left it
    static std::optional<std::string> ValidateClanText(const std::string &text, int kind); // none: it passes
    void ShowCreateClan();
    void CancelCreateClan();
    void ValidateCreateInput(int which); // 0 name, 1 tag
    void CreateClanPressed();

    // What the clan has done: clan_page_info.cpp
    enum Content : int { InfoAndLog = 1, MembersLists, EditForm };
    void RefreshDisplay(int content);

    // Members: clan_page_members.cpp
    Rows<ClanMemberRow> onlineMembersRows;
    std::array<Rows<ClanMemberRow>, 3> memberRows; // by rank, by this month's score, by the total
    float membersRefreshTime = 0;                  // game clock
    int MemberScore(int index, int kind) const;    // 0 this month, 1 in total
    void UpdateOnlineMembers(bool force);
    ClanMemberRow *GetMemberRow(int memberId);
    void SetMembersSort(int list);
    void MembersBackButton();
    void ShowLeaveClan(); // that he is leaving it
    void LeaveClanFailed(const std::string &text);

    // The form: clan_page_edit.cpp. Nothing leaves it before it is saved
    std::shared_ptr<ClanInfo> editCopy; // how the clan was when editing began; but the ranks in it are edited
    std::vector<std::string> startRankNames;
    std::vector<int> startRankPermissions;
    bool savingEdit = false;
    void FillEditPanel();
    void RelayoutEditPanel();
    void ValidateEditInput(int which);
    void EditSelectFocusTeam(int team);
    void EditSelectDescriptionType(int type);
    void EditSelectLogType(int type);
    void ShowColorPickerPanel();
    void SaveClanColor();
    void CancelClanColor();
    void EditClanSave();
    void EditCancelAndRestore();

    // Its ranks: clan_page_ranks.cpp
    static std::string PermissionsText(int mask);
    void ValidateRankInput(int rank); // from 0
    void EditAddNewRank();
    void EditRemoveLastRank();
    void EditAddPermission();
    void EditRemovePermission();
    void EditPermissionsDropdownsChanged();

    RoutineHandle updatesRoutine, webRoutine, kickReasonRoutine, saveRoutine, buttonBarRoutine;

private:
    static constexpr float BetweenRequests = 5; // seconds
    static constexpr const char *ConnectionError =
        "Connection error!\nNo internet or something went wrong!\nSorry for that, try again later!";

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    MPMainMenu &Menu() const;
    static bool IsOwn(const std::shared_ptr<ClanInfo> &clan);
    void ChooseClan(int clanId);
    void HideAll();
    void HidePanel(int panel);
    void OpenPanel(int panel);
    void Say(const std::string &text, bool busy); // in the place of a panel
    void SayNothing();
    void Report(const std::string &text);
    void SlideTo(int bar, bool instant);
    Routine SlideButtonBars(int bar, bool instant);
    void LayoutMainButtons(Color badge, const std::string &online, const std::string &news, float newsWidth);
    static Fields OwnAccount();
    Routine FetchKickReason();
    void TakeKickReason(const std::string &text);
    void ForgetKickReason();
    void ShowWithoutClan();
    void ShowNoClan();
    Routine CreateClan();

    Routine LoadClanInfo();
    static bool TakeClan(ClanInfo &clan, const std::string &json);
    void ShowInfo();
    void FitClanLog();

    void ListMembers();
    template <class Better> void ListMembers(Rows<ClanMemberRow> &rows, int sort, Better better);
    void FillMemberRow(ClanMemberRow &row, const ClanMember &member) const;

    void BeginEdit();
    void EndEdit();
    bool IsEditing();
    void WarnOfChanges(); // that somebody else has made since he began
    int CountMistakes();
    void SaySaving(const std::string &text, Color color); // beside the form
    void ShowForm();
    Fields ChangedFields(const ClanInfo &before, const std::vector<std::string> &rankNames,
        const std::vector<int> &rankPermissions) const;
    Routine SaveEdit();

    void FillRanks();
    EditClanRank &ShowRank(int rank, const std::string &name, int permissions);
    int ShownRanks() const;
    void RefreshRankOptions();
    void ChangePermission(bool add);

    bool IsChanging() const; // the own clan: it is saved, or he leaves it
    void LockKeys();
    Routine AwaitChange();
    RoutineHandle changing;

    bool shownAsOwn = false;
    bool founding = false; // the form is filled in
    std::string report;    // what came of his last request, until he goes on from there
    Color badgeColor = colors::Grey;
    std::string badgeText, historyNotice;
    float historyNoticeWidth = 0;
    float nextLoadTime = 0, nextRequestTime = 0; // game clock
};

}
