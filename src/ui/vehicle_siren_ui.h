/*
 * Declares the siren button and its two panels, of which at most one is open at a time.
 */
#pragma once

#include "core/game.h"

namespace game {

class FP_Button;
class VehicleSiren;

class VehicleSirenUI : public Component {
public:
    struct PoliceSirenPanel {
        Ref<SceneObject> panel;
        Ref<Image> siren1Button, siren2Button, siren3Button, muteButton;
    };
    struct AmbulanceSirenPanel {
        Ref<SceneObject> panel;
        Ref<Image> sirenButton, muteButton;
    };
    Ref<FP_Button> sirenButton;
    Ref<Image> sirenButtonImage;
    Ref<VehicleSiren> currentSiren;
    PoliceSirenPanel policeSirenPanel;
    AmbulanceSirenPanel ambulanceSirenPanel;
    /* The panel now showing, one of the two above, or null while closed. */
    Ref<SceneObject> openPanel;
    RoutineHandle panelCloseRoutine;
    /* holdTimer runs from -1 to 0 during a press; lastPressTime is the last press that Accepts did
       not refuse for coming too soon. */
    float lastPressTime = 0, holdTimer = 0;

    void ShowButton(VehicleSiren *siren);
    void HideButton();
    bool ButtonVisible() const;
    void ButtonOnPress();
    void ButtonIsPressed();
    void ButtonOnRelease();
    void SirenPressed(int tone);
    void MutePressed();
    void HornPressed();

private:
    bool Accepts();
    void RefreshColors();
    void OpenPanel();
    void ClosePanel();
    void RestartCloseTimer();
    Routine PanelCloseRoutine();
    void SendSirenState(bool horn);
};

}
