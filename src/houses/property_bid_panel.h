#pragma once

#include "core/game.h"

namespace engine {
class TextInput;
}

namespace game {

class MenuButton;

/// Who owns the house or business that its dialog shows, what he paid for it, and the way to offer more.
class PropertyBidPanel : public Component {
public:
    // Set with the scene
    Ref<UiRect> panelRect, valueRect, ownedByRect;
    Ref<Label> valueCashText, ownerText;
    Ref<MenuButton> offerMoreButton, payButton;
    Ref<TextInput> offerInput;
    Ref<SceneObject> loading;

    bool UpdateBidPanel(int type, int id); // whether it is shown; types as `MPPropertyOwners` has them
    void OfferMoreButtonPressed();
    void OnOfferInputChange();
    void BuyButtonPressed();
    void OnDialogConfirm();
    void OnDialogCancel();

private:
    enum View { Value, Entry };
    struct Offer {
        int total = 0, typed = 0; // dollars; the second is what he pays now
        bool valid = false;
    };
    void ResetBidPanel(int type, int id);
    Offer ValidateOffer() const;
    bool AddsToOwn() const; // he owns it, for the team that he plays for now
    void ShowValueView(bool canOffer);
    void ShowDialog(bool on) const;

    View currentView = Value;
    int currentInteriorType = 0, currentInteriorId = -1;
    int currentPlayerTeam = -1, currentOwner = 0, currentValue = 0;
    int pendingOffer = 0;
    float offerWaitUntil = 0; // seconds; 0: nothing is waited for
};

}
