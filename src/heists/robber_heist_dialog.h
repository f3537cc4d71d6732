#pragma once

#include "core/game.h"

namespace game {

class MenuButton;
class MPHeist;
class PlayersListRowInfo;
class PropertyBidPanel;

/// The robbery of the business in which the player stands: what is at stake, who belongs to the crew, and the way into
/// it. Cops see it, too, but can't join.
class RobberHeistDialog : public Component {
public:
    static inline Ref<RobberHeistDialog> Instance;

    // Set with the scene
    Ref<UiRect> mainRect;
    Ref<Label> heistName, heistInfo, crewText, crewCountText, someInfo;
    Ref<MenuButton> joinButton;
    Color buttonImageDisabled{0.35f, 0.35f, 0.35f};
    Template crewRowTemplate; // `PlayersListRowInfo`
    Ref<UiRect> crewContent;
    Ref<PropertyBidPanel> bidPanel;

    std::vector<Ref<PlayersListRowInfo>> crewRows;
    RoutineHandle refreshRoutine;

    void UpdateInfo();
    void UnfreezeButton() { buttonFrozen = false; } // the server has answered
    void ButtonPressed();

private:
    enum Action : std::uint8_t { Nothing = 0, Join = 1, Leave = 2 };
    struct Offer {
        std::string advice;
        const char *button = "Join";
        Action action = Nothing;
        bool shown = true;
    };

    void OnSetUp() override { Instance = this; }
    void OnEnabled() override;
    Routine RefreshRoutine();
    std::string Stakes(const MPHeist &heist) const;
    int ListCrew(const MPHeist &heist); // rows shown
    Offer OfferOf(const MPHeist &heist) const;
    void ShowButton(const Offer &offer);

    Action buttonAction = Nothing;
    bool buttonFrozen = false; // pressed, and not answered yet
};

}
