#include "ui/characters_dialog.h"

namespace game {

void CharactersDialog::Show() {
    UpdateCharacterViews();
    Object().SetActive(true);
}

void CharactersDialog::Hide() { Object().SetActive(false); }

void CharactersDialog::CreateCharacterViews() { Unbuilt("CharactersDialog::CreateCharacterViews"); }

void CharactersDialog::UpdateCharacterViews() { Unbuilt("CharactersDialog::UpdateCharacterViews"); }

}
