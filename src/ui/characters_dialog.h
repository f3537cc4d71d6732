#pragma once

#include "core/game.h"

namespace game {

/// Where the player chooses among his characters.
class CharactersDialog : public Component {
public:
    static inline Ref<CharactersDialog> Instance;

    void Show();
    void Hide();
    void CreateCharacterViews();
    void UpdateCharacterViews();

private:
    void OnCreated() override { Instance = *this; }
};

}
