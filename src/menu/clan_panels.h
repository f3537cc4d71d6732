#pragma once

#include "core/game.h"

#include <array>

namespace engine {
class ColorPicker;
class Dropdown;
}

namespace game {

class MenuButton;
class MenuInputField;
class TagColorPreview;

/// How far one of a side's three levels is from the next.
class ClanLevelBar : public Component {
public:
    Ref<Image> bar;
    Ref<Label> info, stars;
};

/// What one side of a clan has done, and its levels.
class ClanTeamStatsUI : public Component {
public:
    enum Level : int { Kills, Money, Trophies, LevelCount };

    Ref<UiRect> mainRect;
    Ref<Label> monthValues, totalValues;
    std::array<Ref<ClanLevelBar>, LevelCount> clanLevelBars;
};

/// A rank in the form that changes a clan.
class EditClanRank : public Component {
public:
    Ref<Label> number;
    Ref<MenuInputField> nameInput;
    Ref<Label> permissionsText;
};

/// What the clan page consists of. One panel is shown at a time.
struct ClanPanels {
    struct NoClanPanel {
        Ref<SceneObject> panel;
        Ref<MenuButton> createClanButton;
        Ref<Label> hintText; // why the key is off
    };
    struct KickMessagePanel {
        Ref<SceneObject> panel;
        Ref<Label> kickInfoText, kickReasonText; // the second is another player's and stays plain
    };
    struct CreateClanPanel {
        Ref<SceneObject> panel;
        Ref<MenuInputField> nameInput, tagInput;
    };
    struct ClanInfoPanel {
        Ref<SceneObject> panel;
        Ref<UiRect> contentRect;
        Ref<Label> clanNameText;
        Ref<UiRect> clanMottoRect;
        Ref<Label> clanMottoText;
        Ref<UiRect> myClanRankRect;
        Ref<Label> myClanRankText;
        Ref<UiRect> clanStatsRect;
        Ref<Label> clanStatsText;
        Ref<UiRect> clanDescriptionRect;
        Ref<Label> clanDescriptionText;
        Ref<UiRect> teamStatsRect;
        Ref<ClanTeamStatsUI> robberStatsBox, copStatsBox;
    };
    struct MembersPage {
        enum Sort : int { Online, Rank, Month, Total, SortCount };
        Ref<SceneObject> page, onlinePanel, rankPanel, monthPanel, totalPanel;
        Ref<UiRect> onlinePanelContent, rankPanelContent, monthPanelContent, totalPanelContent;
        int currentSort = Online;

        void Show(bool on);
        const Ref<SceneObject> &PanelOf(int sort) const;
        const Ref<UiRect> &ContentOf(int sort) const;
    };
    struct ClanLogPanel {
        Ref<SceneObject> panel;
        Ref<UiRect> contentRect;
        Ref<Label> contentText;
    };
    struct EditPanel {
        Ref<SceneObject> mainPanel, editPanel, colorPanel;
        Ref<MenuInputField> nameInput, tagInput, mottoInput, descriptionInput;
        Ref<MenuButton> publicDescription, privateDescription;
        Ref<MenuButton> focus_robbers, focus_cops, focus_both;
        Ref<MenuButton> colorButton;
        Ref<Image> colorPreview;
        Ref<Label> colorError;
        Ref<ColorPicker> colorPicker;
        Ref<TagColorPreview> tagColorPreview;
        Ref<SceneObject> clanRanksRect;
        Template clanRank;                        // copied into it for each rank
        std::vector<Ref<EditClanRank>> clanRanks; // hidden ones come last and are used again
        Ref<Label> clanRanksError;
        Ref<Dropdown> ranksDropdown, permissionsDropdown;
        Ref<Label> permissionsError;
        Ref<MenuButton> publicLogButton, privateLogButton;
        Ref<Label> saveError;
    };

    NoClanPanel noClan;
    KickMessagePanel kickMessage;
    CreateClanPanel createClan;
    ClanInfoPanel clanInfo;
    MembersPage membersPage;
    ClanLogPanel clanLog;
    EditPanel edit;
};

}
