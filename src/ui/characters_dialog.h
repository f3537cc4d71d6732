#pragma once

#include "core/game.h"

namespace game {

class DeathCharacterBox;
class Player3RDCharacter;

/// Where the player chooses among his characters, also from the death screen's boxes.
class CharactersDialog : public Component {
public:
    static inline Ref<CharactersDialog> Instance;

    std::vector<Ref<DeathCharacterBox>> deathCharacters; // one for each of the crew
    Ref<UiRect> deathCharactersRect;
    Template deathCharacterBox; // more boxes are copied from it

    void Show();
    void Hide();
    void CreateCharacterViews();
    void UpdateCharacterViews();

private:
    void OnCreated() override { Instance = *this; }
    DeathCharacterBox &Box(std::size_t index);
    void UpdateBox(DeathCharacterBox &box);
};

}
