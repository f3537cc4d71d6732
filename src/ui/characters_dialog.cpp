#include "ui/characters_dialog.h"

#include "appearance/preview_generator.h"
#include "characters/single_player_characters.h"
#include "core/game_controller.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "ui/death_ui.h"

namespace game {

namespace {

constexpr float Margin = 10; // units
constexpr int FarAway = 100; // metres
constexpr Color Fallen{0.32f, 0.3f, 0.34f};

}

void CharactersDialog::Show() {
    UpdateCharacterViews();
    Object().SetActive(true);
}

void CharactersDialog::Hide() { Object().SetActive(false); }

void CharactersDialog::CreateCharacterViews() {
    for (const Ref<DeathCharacterBox> &box : deathCharacters)
        box->Object().SetActive(false);
    if (!GameController::Instance->isSingleplayer || !deathCharacterBox) return;
    float right = Margin;
    const auto &crew = SinglePlayerCharacters::Instance->playerCharacters;
    for (std::size_t i = 0; i < crew.size(); ++i) {
        DeathCharacterBox &box = Box(i);
        box.target = crew[i];
        box.Object().SetActive(true);
        const float width = box.myRect->Size().x;
        box.myRect->SetAnchoredPosition({right + width / 2, box.myRect->AnchoredPosition().y});
        right += width;
    }
    deathCharactersRect->SetWidth(right + Margin);
}

DeathCharacterBox &CharactersDialog::Box(std::size_t index) {
    if (index == deathCharacters.size())
        deathCharacters.emplace_back(deathCharacterBox.Copy(&deathCharactersRect->Object()).Need<DeathCharacterBox>());
    return *deathCharacters.at(index);
}

void CharactersDialog::UpdateCharacterViews() {
    for (const Ref<DeathCharacterBox> &box : deathCharacters)
        if (box->Object().IsActive() && box->target) UpdateBox(*box);
}

void CharactersDialog::UpdateBox(DeathCharacterBox &box) {
    const CharacterInfo &character = *box.target->characterInfo;
    const bool alive = character.IsAlive();
    const std::shared_ptr<Texture> portrait = box.target->preview ? box.target->preview->generatedPreview : nullptr;
    Image &picture = *box.characterPreview;
    picture.SetEnabled(portrait != nullptr);
    if (portrait && (!picture.sprite || picture.sprite->texture != portrait))
        picture.sprite = std::make_shared<Sprite>(Sprite{portrait});
    picture.color = alive ? colors::White : Fallen;
    const float health = character.health->GetHealth(), armour = character.health->GetArmour();
    box.health->SetEnabled(alive);
    box.health->fill = health / 100;
    box.armour->SetEnabled(alive && armour > 0);
    box.armour->fill = armour / 100;

    const int away = character.InVehicle()
                         ? 1
                         : static_cast<int>(Distance(box.target->Position(), PlayerPosition::Instance->position()));
    box.button->Show(SinglePlayerCharacters::Instance->AvailableForControl(*box.target));
    box.button->buttonText->SetText(!alive            ? "<sprite=5>"
                                    : away >= FarAway ? "<sprite=2>" + std::to_string(away)
                                                      : "<sprite=24>Take Control");
}

}
