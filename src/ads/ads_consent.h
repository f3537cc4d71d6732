#pragma once

#include "core/game.h"

namespace engine {
class Toggle;
}

namespace game {

/// Asks once whether adverts may fit the player, where the device needs to know. Until he answers no advert is asked
/// for.
class AdsConsent : public Component {
public:
    enum Status : int { NotAsked = 0, Personalized = 1, NotPersonalized = 2 }; // stored under "ConsentStatus"

    // Set with the scene
    Ref<UiRect> consentDialogRect;
    Ref<Button> androidAcceptButton, optionsButton;
    Ref<SceneObject> optionsPanel;
    Ref<Toggle> allowPersonalizedToggle;

    static bool CurrentConsent() { return currentConsent; }
    bool NeedConsent(); // whether the question had to be shown
    void OptionsButtonPressed();
    void GiveAndroidConsent();

private:
    void OnStart() override;
    void ApplyConsent();
    Routine SlideInDialog();

    static inline bool currentConsent = false;
};

}
