#pragma once

#include "core/game.h"

namespace game {

/// Three hints for new players: a finger bobs beside what to touch until they have touched it.
class Tutorial : public Component {
public:
    Ref<MapUIManager> mapUIManager;
    Ref<WeapsManager> weapsManager;
    Ref<Canvas> canvas;
    Ref<SceneObject> minimapTouchTutorial, bigMapTouchTutorial, shopTouchTutorial;
    Ref<UiRect> bigMapTouchTutorialRect, shopTouchTutorialRect;
    Ref<UiRect> minimapTouchIcon, bigMapTouchIcon, shopTouchIcon;
    bool minimapDone = false, bigMapDone = false, shopDone = false;
    float bounceOffset = 0; // units
    int bounceDirection = 1;

private:
    void OnStart() override;
    void OnFrame() override;
    float Bounce(float limit);
    void HintAtSmallMap();
    void HintAtRobbery();
    void HintAtShop();
    void Finish(bool &done, int bit, SceneObject &hint);
};

}
