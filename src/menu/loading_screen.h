#pragma once

#include "core/game.h"

namespace game {

class LoadingScreen : public Component {
public:
    Ref<SceneObject> view;
    void ShowLoadingScreen();
    void HideLoadingScreen();
    bool IsShown() const;
};

/// Holds the review dialog.
class MainDialog : public Component {};

}
