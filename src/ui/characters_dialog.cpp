/*
 * Shows the player's characters as columns, each paired with a box on the death screen that has
 * the same target. CreateCharacterViews hands out the columns, and a timer then refreshes the
 * active ones about once a second. A refresh walks down the column from top to bottom: each part
 * fills its elements and pushes layoutY further for the next. The controlled character gets poses,
 * the others get weapons, healing and orders. Buttons act on the target and then either close the
 * dialog or redraw their part.
 */
#include "ui/characters_dialog.h"

#include "appearance/preview_generator.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/player_teammate_ai.h"
#include "characters/single_player_characters.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "multiplayer/multi_player_characters.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/teammate_self_heal.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/ui_header_line.h"
#include "weapons/character_weapons.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

#include <cmath>

namespace game {

namespace {

constexpr float Margin = 10, Gap = 3; // units
constexpr int FarAway = 100;          // metres: no orders reach him
constexpr Color Fallen{0.32f, 0.3f, 0.34f};

struct Order {
    const char *text;
    AggressiveObjective marks; // what he does while it holds
};
// The position here is also the index into commandsButtons, and a command's number is its position
// plus one: StayHere is 4 and stands at index 3. Keep this list and the enum below in the same
// order.
constexpr std::array<Order, 4> orders{
    {{"Follow Me", AggressiveObjective::FollowTarget}, {"Lead The Way", AggressiveObjective::SeekAndDestroy},
        {"Fall Back", AggressiveObjective::FallBack}, {"Stay Here", AggressiveObjective::ProtectArea}}};
enum Command : int { FollowMe = 1, LeadTheWay, FallBack, StayHere };

// PlayAnimation and IsAnimationAvailable cast the position in this list to OtherAnimation, so an
// entry can't be moved or inserted without changing that enum alike.
constexpr std::array<const char *, 29> animationNames{"None", "Weapon Aim Off", "Surrender 1", "Surrender 2",
    "Surrender 3", "Surrender 4", "Hide", "Dance 1", "Dance 2", "Dance 3", "Dance 4", "Dance 5", "Dance 6", "Dance 7",
    "Dance 8", "Singing", "Talking 1", "Talking 2", "Talking 3", "Phone Talking", "Sit 1", "Sit 2", "Sit 3", "Sit 4",
    "Lay 1", "Lay 2", "Lay 3", "Sleep", "Fake Death"};

std::string Hex(Color color) { return GameColors::ColorToHexString(color); }

// Runs with each refresh, so a new sprite is made only when the portrait's texture has changed.
// Without a portrait the picture is switched off and keeps its old sprite.
void ShowPicture(Image &picture, const std::shared_ptr<Texture> &portrait, bool alive) {
    picture.SetEnabled(portrait != nullptr);
    if (portrait && (!picture.sprite || picture.sprite->texture != portrait))
        picture.sprite = std::make_shared<Sprite>(Sprite{portrait});
    picture.color = alive ? colors::White : Fallen;
}

// Both bars count to 100, so a health of 55 fills 0.55 of the bar. A dead character shows neither
// bar, and armour of 0 hides the second.
void ShowHealth(Image &health, Image &armour, const CharacterInfo &character) {
    const bool alive = character.IsAlive();
    health.SetEnabled(alive);
    health.fill = character.health->GetHealth() / 100;
    armour.SetEnabled(alive && character.health->GetArmour() > 0);
    armour.fill = character.health->GetArmour() / 100;
}

}

// The dialog

void CharactersDialog::Show() {
    UpdateCharacterViews();
    Object().SetActive(true);
}

void CharactersDialog::Hide() { Object().SetActive(false); }

void CharactersDialog::OnFrame() {
    if (Time::Now() - lastRefreshTime <= refreshInterval) return;
    lastRefreshTime = Time::Now();
    UpdateCharacterViews();
}

// Columns and boxes are reused: all are switched off first, then AddCharacterView switches on as
// many as there are characters. After a crew of three, a single online character leaves two
// columns hidden, still with their old targets.
void CharactersDialog::CreateCharacterViews() {
    for (const Ref<CharactersDialogView> &view : characterViews)
        view->Object().SetActive(false);
    for (const Ref<DeathCharacterBox> &box : deathCharacters)
        box->Object().SetActive(false);
    if (!characterView || !deathCharacterBox) return;
    // The right edge of what has been placed so far. Two columns 100 wide get their centres at 60
    // and 160, the edge ends at 210, and both parents become 220 wide.
    float right = Margin;
    if (Alone()) {
        const auto &crew = SinglePlayerCharacters::Instance->playerCharacters;
        for (std::size_t i = 0; i < crew.size(); ++i)
            AddCharacterView(*crew[i], right, i);
    } else if (Online() && MultiPlayerCharacters::Instance && MultiPlayerCharacters::Instance->playerCharacter) {
        AddCharacterView(*MultiPlayerCharacters::Instance->playerCharacter, right, 0);
    }
    myRect->SetWidth(right + Margin);
    deathCharactersRect->SetWidth(right + Margin);
}

// Grows each list by one copy at most, so the index must go up from 0 without gaps; a skipped one
// would make at() below throw.
void CharactersDialog::AddCharacterView(Player3RDCharacter &character, float &right, std::size_t index) {
    if (index == characterViews.size())
        characterViews.emplace_back(characterView.Copy(columns.Get()).Need<CharactersDialogView>());
    if (index == deathCharacters.size())
        deathCharacters.emplace_back(deathCharacterBox.Copy(&deathCharactersRect->Object()).Need<DeathCharacterBox>());
    CharactersDialogView &view = *characterViews.at(index);
    DeathCharacterBox &box = *deathCharacters.at(index);
    view.target = box.target = character;
    // The refresh writes into this box too, so the column needs it before UpdateCharacterView runs
    // for the first time.
    view.deathCharacterBox = box;
    const auto place = [&](UiRect &rect) {
        rect.SetAnchoredPosition({right + rect.Size().x / 2, rect.AnchoredPosition().y});
        rect.Object().SetActive(true);
    };
    place(*view.uiElements.myRect);
    place(*box.myRect);
    // Only the column's width moves the edge on, so the boxes stand at the same intervals as the
    // columns, whatever their own width.
    right += view.uiElements.myRect->Size().x;
}

void CharactersDialog::UpdateCharacterViews() {
    // Hidden columns may still point to a character of an earlier crew, so they are passed over.
    for (const Ref<CharactersDialogView> &view : characterViews)
        if (view->Object().IsActive() && view->target) view->UpdateCharacterView();
}

// One character

void CharactersDialogView::OnSetUp() {
    for (const Ref<WeaponSelect> &weapon : uiElements.weapons)
        weapon->OnWeaponSelectedEvent.Add(this, &CharactersDialogView::OnWeaponSelected);
}

bool CharactersDialogView::IsControlled() const { return PlayerController::Instance->current3RDCharacter == target; }
bool CharactersDialogView::IsInWorld() const { return target->Position() != parked::People; }

// The order of the calls is the order on screen, since each one places its elements below the
// last. ShowDistance also has to come before the control button, weapons and commands, which read
// the targetDistance it stores.
void CharactersDialogView::UpdateCharacterView() {
    layoutY = 8;
    uiElements.border->SetEnabled(IsControlled());
    uiElements.border->color =
        GameColors::Instance->teamColor().WithAlpha(player::Team() == Team::Robbers ? 0.5f : 0.75f);
    ShowPreview();
    ShowBars();
    ShowMoney();
    ShowDistance();
    ShowControlButton();
    ShowWeapons(true);
    ShowCommands(true);
    ShowAnimations();
    uiElements.contentRect->SetHeight(layoutY);
}

// Takes the element's centre as its position and counts downwards as negative. With layoutY at 8,
// an element 40 high and a gap of 3 goes to -28, and layoutY becomes 51.
void CharactersDialogView::Place(UiRect &element, float gap) {
    const float high = element.Size().y;
    element.SetAnchoredPosition({element.AnchoredPosition().x, -high / 2 - layoutY});
    layoutY += high + gap;
}

void CharactersDialogView::ShowPreview() {
    const std::shared_ptr<Texture> portrait = target->preview ? target->preview->generatedPreview : nullptr;
    const bool alive = target->characterInfo->IsAlive();
    ShowPicture(*uiElements.characterPreview, portrait, alive);
    ShowPicture(*deathCharacterBox->characterPreview, portrait, alive);
    Place(*uiElements.characterPreview->Get<UiRect>(), 1);
}

void CharactersDialogView::ShowBars() {
    ShowHealth(*uiElements.health, *uiElements.armour, *target->characterInfo);
    ShowHealth(*deathCharacterBox->health, *deathCharacterBox->armour, *target->characterInfo);
    Place(*uiElements.hpBackgroundRect, 0);
}

void CharactersDialogView::ShowMoney() {
    Label &text = *uiElements.moneyText;
    if (Online()) {
        text.SetText("$" + GameController::ShortMoney(player::Money(), -1));
    } else if (const int slot = SinglePlayerCharacters::Instance->GetCharacterId(target.Get()); slot >= 0) {
        text.SetText(Dollars(PlayerData::Instance->GetPlayerMoney(slot)));
    }
    text.color = GameColors::Instance->teamColor();
    Place(*text.Get<UiRect>(), 0);
}

void CharactersDialogView::ShowDistance() {
    Label &text = *uiElements.distanceText;
    const int money = target->teammateAI ? target->teammateAI->heistMoney : 0;
    // The controlled character and anyone in a vehicle count as 1 metre away, so the FarAway tests
    // never stop them. Otherwise the fraction is cut off: 99.9 metres become 99 and are still
    // within reach.
    const int distance = IsControlled() || target->characterInfo->InVehicle()
                             ? 1
                             : static_cast<int>(Distance(target->Position(), player::Place()));
    // For the controlled character the row exists only while he carries heist money; when it is
    // hidden it takes no room, and what follows moves up.
    const bool shown = !IsControlled() || money >= 1;
    text.SetEnabled(shown);
    targetDistance = distance;
    std::string told;
    if (money >= 1) told = "<sprite=11>" + Colored(Dollars(money), GameColors::Instance->heistMoneyColor());
    if (!IsControlled() && IsInWorld()) told += "<sprite=2>" + std::to_string(distance);
    text.SetText(told);
    if (shown) Place(*text.Get<UiRect>(), 0);
}

void CharactersDialogView::ShowControlButton() {
    const CharacterInfo &character = *target->characterInfo;
    const bool available = Alone() && SinglePlayerCharacters::Instance->AvailableForControl(*target);
    MenuButton &button = *uiElements.controlButton;
    // The same button has two uses: for the controlled character it switches the camera and
    // follows the rule for poses, for another it takes control and needs AvailableForControl.
    button.Show(IsControlled() ? CanUseAnimations() : available);
    // The first case that fits wins, so a dead character in a vehicle gets the sign for the dead.
    button.buttonText->SetText(!character.IsAlive()    ? "<sprite=5>"
                               : character.InVehicle() ? "<sprite=21>"
                               : IsControlled()        ? "<sprite=23>Switch Camera"
                                                       : "<sprite=24>Take Control");
    // Placed whether or not the button is shown, so the rows below don't jump when it comes and
    // goes.
    Place(*button.rect, Gap);

    deathCharacterBox->button->Show(available);
    // Being parked is asked before the distance, because the distance to the parking place means
    // nothing to the player. From 100 metres on, the number replaces the offer to take control.
    deathCharacterBox->button->buttonText->SetText(!character.IsAlive() ? "<sprite=5>"
                                                   : !IsInWorld()       ? "Away"
                                                   : targetDistance >= FarAway
                                                       ? "<sprite=2>" + std::to_string(targetDistance)
                                                       : "<sprite=24>Take Control");
}

// With `layout` false, only contents and states change. Calls from outside UpdateCharacterView
// need that, as layoutY then stands at the column's end and placing would move the rows down
// there.
void CharactersDialogView::ShowWeapons(bool layout) {
    const bool commanded = !IsControlled();
    uiElements.weaponsViewRect->Object().SetActive(commanded);
    if (!commanded) return uiElements.restoreHealthButton->Hide();
    const CharacterInfo &character = *target->characterInfo;
    const int slot = SinglePlayerCharacters::Instance->GetCharacterId(target.Get());
    const int held = character.weapons ? character.weapons->CurrentWeaponId() : 0;
    float right = 0;
    for (const Ref<WeaponSelect> &weapon : uiElements.weapons) {
        // Ammunition of 0 still means that he owns the weapon; only a negative number hides it.
        // Weapon 0 is offered without asking.
        const bool owned =
            weapon->weaponId == 0 || PlayerData::Instance->GetWeaponAmmo(weapon->weaponId, CurrentTeam, slot) >= 0;
        weapon->Object().SetActive(owned);
        if (!owned) continue;
        // Weapons he lacks leave no gap: two owned ones, each 50 wide, stand at 25 and 75, and the
        // content becomes 100 wide.
        weapon->rect->SetAnchoredPosition({right + weapon->GetSizeX() / 2, 0});
        weapon->button->usable = character.IsAlive() && targetDistance < FarAway && weapon->weaponId != held;
        right += weapon->GetSizeX();
    }
    uiElements.weaponsViewContentRect->SetWidth(right);
    if (layout) Place(*uiElements.weaponsViewRect, Gap);

    MenuButton &heal = *uiElements.restoreHealthButton;
    heal.Show(CanRestoreHealth());
    constexpr float Needy = 101;
    const std::string red = Hex(GameColors::Instance->robberRed);
    // Health and armour are added and rounded down before the comparison: 60 and 41.9 give 101 and
    // a red caption, 60 and 42 give 102 and a plain one.
    heal.buttonText->SetText(
        std::floor(character.health->GetHealth() + character.health->GetArmour()) <= Needy
            ? "<color=#" + red + "><sprite=12 color=#" + red + "> / <sprite=20 color=#" + red + "></color>"
            : "<sprite=12> / <sprite=20>");
    if (layout) Place(*heal.rect, Gap);
}

void CharactersDialogView::ShowCommands(bool layout) {
    if (IsControlled()) {
        uiElements.commandsHeaderLine->Hide();
        for (const Ref<MenuButton> &button : uiElements.commandsButtons)
            button->Hide();
        return;
    }
    if (layout) {
        uiElements.commandsHeaderLine->Show();
        Place(*uiElements.commandsHeaderLine->rect, Gap);
    }
    // Either part of the mind may be absent; then no order is marked as holding.
    const AICharacter *brain = target->characterAI.Get();
    const AIAggressive *mind = brain ? brain->aiAggressive.Get() : nullptr;
    for (std::size_t i = 0; i < orders.size(); ++i) {
        MenuButton &button = *uiElements.commandsButtons[i];
        button.Show(IsCommandAvailable(static_cast<int>(i) + 1));
        // The mark follows the objective he really has, not the last button pressed, so none is
        // marked while he pursues something else.
        const bool holds = target->characterInfo->IsAlive() && mind && mind->realObjective() == orders[i].marks;
        button.buttonText->SetText(
            holds ? "<sprite=22 color=#" + Hex(GameColors::Instance->teamColor()) + "> " + orders[i].text
                  : orders[i].text);
        if (layout) Place(*button.rect, Gap);
    }
}

// The pose buttons are made when a column first shows the controlled character, and are kept and
// merely hidden when control passes to another.
void CharactersDialogView::ShowAnimations() {
    std::vector<Ref<MenuButton>> &buttons = uiElements.animationsButtons;
    if (!IsControlled()) {
        uiElements.animationsHeaderLine->Hide();
        for (const Ref<MenuButton> &button : buttons)
            button->Hide();
        return;
    }
    uiElements.animationsHeaderLine->Show();
    Place(*uiElements.animationsHeaderLine->rect, Gap);
    const bool able = CanUseAnimations();
    for (int i = 0; i < static_cast<int>(animationNames.size()); ++i) {
        const auto number = static_cast<std::size_t>(i);
        if (number == buttons.size()) {
            MenuButton &made = makeAnimationButton(uiElements.contentRect->Object(), animationNames[number]);
            // The number is captured by value, because the loop variable is gone by the time the
            // button is pressed.
            made.buttonButton->Pressed.Add(this, [this, i] { PlayAnimation(i); });
            buttons.emplace_back(made);
        }
        // Unavailable poses keep their place in the list, so it doesn't shift while one of them
        // plays.
        buttons[number]->Show(able && IsAnimationAvailable(i));
        Place(*buttons[number]->rect, Gap);
    }
}

// What can be done

bool CharactersDialogView::CanUseAnimations() const {
    // Without a weapons manager nobody can be reloading, so its absence doesn't forbid poses.
    const WeapsManager *weapons = WeapsManager::Instance.Get();
    return !(weapons && weapons->shootingController->Reloading()) && !target->characterInfo->InVehicle() &&
           !player::Rides();
}

bool CharactersDialogView::IsAnimationAvailable(int animation) const {
    const auto wanted = static_cast<OtherAnimation>(animation);
    if (wanted == OtherAnimation::WeaponAimOff && !WeapsManager::Instance->CurrentWeapon()) return false;
    // The pose he already holds isn't offered again.
    return target->characterInfo->animations->CurrentOtherAnimation() != wanted;
}

bool CharactersDialogView::CanRestoreHealth() const {
    const CharacterInfo &character = *target->characterInfo;
    // Armour below 100 is enough, but health must fall below 80: health 85 with armour 100 is
    // refused, health 85 with armour 40 is accepted, and so is health 79 with full armour.
    constexpr float Hurt = 80, Full = 100;
    return character.IsAlive() && (character.health->GetHealth() < Hurt || character.health->GetArmour() < Full) &&
           target->selfHeal && !target->selfHeal->IsHealing();
}

bool CharactersDialogView::IsCommandAvailable(int command) const {
    if (!target->characterInfo->IsAlive() || targetDistance >= FarAway) return false;
    // Leading needs a target to go for and, unlike the other three orders, is also open to someone
    // in a vehicle.
    if (command == LeadTheWay) {
        const AICharacter *brain = target->characterAI.Get();
        return brain && brain->aiAggressive && brain->aiAggressive->HaveTarget();
    }
    // Staying behind is the one order that also depends on the player: it is refused while he
    // rides.
    return !target->characterInfo->InVehicle() && (command != StayHere || !player::Rides());
}

// What the player does

void CharactersDialogView::ControlButtonPressed() {
    // Must divide the cases as ShowControlButton does, or the button would do something other than
    // its caption says.
    if (IsControlled())
        PlayerController::Instance->SwitchPlayerCamera(false);
    else
        SinglePlayerCharacters::Instance->TakeControl(*target);
    Tell(&DialogsUI::HideCharactersDialog);
}

void CharactersDialogView::PlayAnimation(int animation) {
    PlayerController::Instance->PlayAnimation(static_cast<OtherAnimation>(animation));
    Tell(&DialogsUI::HideCharactersDialog);
}

void CharactersDialogView::OnWeaponSelected(int weaponId) {
    constexpr float Pause = 2; // seconds
    // A choice within two seconds of the last accepted one is dropped, not kept for later. The
    // start value of -1000 lets the first one through.
    if (Time::Now() - lastWeaponSelectTime < Pause) return;
    lastWeaponSelectTime = Time::Now();
    target->SelectWeapon(weaponId);
    UpdateCharacterView();
}

void CharactersDialogView::UseHealthArmour() {
    // Needs a selfHeal; CanRestoreHealth checks for it before the button is shown.
    TeammateSelfHeal &care = *target->selfHeal;
    care.TryStartSelfHeal();
    // Whether the attempt worked is read from IsHealing afterwards. On success only the weapons
    // part is redrawn, which also withdraws the heal button.
    if (care.IsHealing()) return ShowWeapons(false);
    DialogsUI &dialogs = *DialogsUI::Instance;
    dialogs.HideCharactersDialog(); // which would lie over the answer
    dialogs.ShowSmallDialog("Your mate doesn't have enough money to buy this item!", "Ok", "");
}

void CharactersDialogView::SendCommand(int command) {
    target->TeammateCommand(command);
    // Redraws captions and availability at once instead of waiting for the next refresh, and
    // leaves the rows where they are.
    ShowCommands(false);
}

}
