/*
 * Sells weapons, ammunition and items, and lays the entries out in a grid. BuyWeapon starts a
 * purchase: it refuses, buys at once when the player is alone, or sends a request when he is
 * online; a locked weapon first goes through the confirm dialog. Online nothing is added or paid
 * until OnMPResponse brings the answer, which then runs the same AddPurchase or Unlock as a game
 * alone. Both end in Finish, which takes the money, updates the weapon data and redraws the entry.
 * Negative numbers are items, positive ones weapons.
 */
#include "weapons/weapon_shop.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons_catalog.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "player/fp_weapon_list.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/first_steps.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float AnswerSeconds = 5;
constexpr int Columns = 3;
constexpr Vec2 Cell{165, 105}; // units

/// So that nobody saves for a weapon that is worse than his own.
std::string Compare(int number) {
    constexpr float Slow = 0.5f; // seconds between shots, of which each must do
    const WeaponDefinition &offered = WeaponsCatalog::Weapon(number);
    // The offered weapon picks the measure and the player's own are put on the same one, so that
    // the numbers can be compared. With 30 damage, one bullet and 0.25 seconds between shots it is
    // 30 / 0.25 = 120 a second; with 10 damage, 8 bullets and 0.8 seconds it is 80 a shot.
    const bool slow = offered.fireRate >= Slow;
    const auto damage = [slow](const WeaponDefinition &weapon) {
        const float shot = weapon.damage * static_cast<float>(weapon.bulletsPerShot);
        return static_cast<int>(slow ? shot : shot / weapon.fireRate);
    };
    int best = 0;
    for (const Ref<WeaponInfo> &own : FP_WeaponList::Instance->weapons)
        if (const WeaponDefinition &values = WeaponsCatalog::Weapon(own->weapIndex);
            own->available && values.countsForWeaponMaster && values.fireRate > 0)
            best = std::max(best, damage(values));
    // best is still 0 when he owns nothing that counts, and then there is nothing to compare with.
    if (!offered.countsForWeaponMaster || best == 0) return "";
    return fmt::format("Damage {}: {}\nYour best weapon: {}", slow ? "of a shot" : "a second", damage(offered), best);
}

}

void ShopWeaponInfo::OnSetUp() {
    Receive("OnMPResponse", &ShopWeaponInfo::OnMPResponse);
    myRect = Get<UiRect>();
    // The parts are found by their place among the children, so the order in the scene must match
    // the lines below.
    if (Object().ChildCount() < 6) return;
    weaponPreview = Object().Child(0).Get<Image>();
    lockedIcon = Object().Child(1).Get<Image>();
    magazineIcon = Object().Child(2).Get<Image>();
    ammoIcon = Object().Child(3).Get<Image>();
    ammoText = Object().Child(4).Get<Label>();
    priceText = Object().Child(5).Get<Label>();
}

void ShopWeaponInfo::OnEnabled() {
    AdjustMagPrice();
    UpdateWeaponInfo();
}

bool ShopWeaponInfo::IsOffered() const {
    return (Online() ? multiplayerShop : singleplayerShop) &&
           (player::IsCop() ? availableForCops : availableForRobbers);
}

void ShopWeaponInfo::AdjustMagPrice() {
    // The first price is kept and later ones are worked out from it, or the discount would be
    // taken off an already reduced price at each opening.
    if (baseMagPrice == 0) baseMagPrice = magPrice;
    magPrice = player::IsCop() ? ShopPrice(baseMagPrice, freeForCops, discountForCops)
                               : ShopPrice(baseMagPrice, freeForRobbers, 0);
}

int ShopWeaponInfo::ItemCount() const {
    FP_WeaponList &list = *FP_WeaponList::Instance;
    switch (weaponId) {
    case item::Armour:
        return list.HaveArmours();
    case item::C4:
        return list.HaveC4();
    case item::Drill:
        return list.HaveDrill();
    case item::Fuel:
        return list.HaveFuel();
    case item::MedKit:
        return list.HaveMedKit();
    case item::Drugs:
        return list.HaveDrugs();
    default:
        return 0;
    }
}

void ShopWeaponInfo::SetItemCount(int count) {
    // Fuel has no case here although ItemCount knows it: BuyWeapon and OnMPResponse turn it away
    // before a purchase gets this far.
    FP_WeaponList &list = *FP_WeaponList::Instance;
    switch (weaponId) {
    case item::Armour:
        list.SetArmours(count);
        break;
    case item::C4:
        list.SetC4(count);
        break;
    case item::Drill:
        list.SetDrill(count);
        break;
    case item::MedKit:
        list.SetMedKit(count);
        break;
    case item::Drugs:
        list.SetDrugs(count);
        break;
    default:
        break;
    }
}

void ShopWeaponInfo::UpdateWeaponInfo() {
    const GameColors &colours = *GameColors::Instance;
    const auto stocked = [&](bool shown) {
        magazineIcon->SetEnabled(shown);
        ammoIcon->SetEnabled(shown);
        ammoText->SetEnabled(shown);
    };
    priceText->color = magPrice != 0 ? colours.teamColor() : colours.robberGreen;
    if (magPrice == 0) priceText->SetText("FREE");

    int price = magPrice;
    if (weaponId < 0) {
        lockedIcon->SetEnabled(false);
        stocked(true);
        full = ItemCount() == maxAmmo;
        ammoText->SetText(full ? "FULL" : std::to_string(ItemCount()));
    } else {
        const WeaponInfo *weapon = FP_WeaponList::Instance->GetWeapon(weaponId);
        const bool owned = weapon && weapon->available;
        weaponPreview->color = owned ? colors::White : lockedColor;
        lockedIcon->SetEnabled(!owned);
        stocked(owned);
        const int ammo = PlayerData::Instance->GetWeaponAmmo(weaponId);
        full = owned && ammo >= maxAmmo;
        ammoText->SetText(full ? "FULL" : std::to_string(std::max(ammo, 0)));
        if (!owned) price = unlockPrice;
    }
    // OnFrame compares this with his money, so it is 0 for a free entry and the unlock price for a
    // locked weapon.
    shownPrice = magPrice > 0 ? price : 0;
    if (magPrice > 0) priceText->SetText(Dollars(price));
}

void ShopWeaponInfo::Refuse(const char *text) { DialogsUI::Instance->ShowSmallDialog(text, "Ok", ""); }

void ShopWeaponInfo::BuyWeapon() {
    PlayerData &data = *PlayerData::Instance;
    if (weaponId < 0) {
        // Drugs has the lowest number of the items sold, so anything below it is turned away.
        if (weaponId == item::Fuel || weaponId < item::Drugs) return;
        if (data.GetPlayerMoney() < magPrice)
            Refuse("You don't have enough money to buy this item!");
        else if (ItemCount() == maxAmmo)
            return;
        else if (Alone())
            AddPurchase();
        else
            Request(1, *ammoText);
        return;
    }
    const WeaponInfo *weapon = FP_WeaponList::Instance->GetWeapon(weaponId);
    if (!weapon) return;
    if (!weapon->available) {
        if (data.GetPlayerMoney() < unlockPrice) {
            Refuse("You don't have enough money to buy this weapon!");
            return;
        }
        DialogsUI::Instance->ShowSmallDialog(
            "You will pay " + Colored(Dollars(unlockPrice), GameColors::Instance->teamColor()) +
                " to unlock this weapon!",
            Compare(weaponId), "Confirm", "Cancel", false);
        DialogsUI::Instance->SmallDialogConfirmEvent.Add(this, &ShopWeaponInfo::OnDialogConfirm);
        return;
    }
    if (data.GetWeaponAmmo(weaponId) >= maxAmmo) return;
    if (data.GetPlayerMoney() < magPrice)
        Refuse("You don't have enough money to buy more ammunition!");
    else if (Alone() && singleplayerShop)
        AddPurchase();
    else if (Online() && multiplayerShop)
        Request(1, *ammoText);
}

void ShopWeaponInfo::OnDialogConfirm() {
    // Ownership and money are checked again, because both may have changed while the dialog was
    // open.
    const WeaponInfo *weapon = weaponId > 0 ? FP_WeaponList::Instance->GetWeapon(weaponId) : nullptr;
    if (!weapon || weapon->available) return;
    if (player::Money() < unlockPrice)
        Refuse("You don't have enough money to buy this weapon!");
    else if (Alone())
        Unlock();
    else
        Request(2, *priceText);
}

void ShopWeaponInfo::Request(int action, Label &text) {
    // Action 1 asks for one more, 2 for unlocking, and OnMPResponse takes the same numbers as a
    // yes. While an answer is due, or if sending returns false, label and state stay as they were.
    if (WaitingMpResponse() || !MPClient::Instance->SendWeaponShopCommand(action, weaponId, Object())) return;
    text.SetText("...");
    SetWaitingMpResponse(true);
}

void ShopWeaponInfo::OnFrame() {
    constexpr float Faint = 0.4f; // what he can't pay for, or has no room for
    // Set each frame, since his money can change without a call of UpdateWeaponInfo.
    priceText->color.a = full || shownPrice > player::Money() ? Faint : 1;
}

/// One magazine, grenade or thing more.
void ShopWeaponInfo::AddPurchase() {
    if (weaponId < 0) {
        SetItemCount(ItemsAfterPurchase(weaponId, ItemCount()));
    } else if (WeaponInfo *weapon = FP_WeaponList::Instance->GetWeapon(weaponId)) {
        const WeaponDefinition &values = WeaponsCatalog::Weapon(weaponId);
        // What is sold singly goes into the weapon's loaded rounds; for the others the count in
        // PlayerData grows.
        if (values.soldSingly)
            weapon->AdjustAmmo(values.MoreRounds());
        else
            PlayerData::Instance->AdjustWeaponAmmo(weaponId, values.MoreRounds());
    }
    Finish(magPrice);
}

/// Comes with a loaded magazine and a spare one.
void ShopWeaponInfo::Unlock() {
    WeaponInfo &weapon = *FP_WeaponList::Instance->GetWeapon(weaponId);
    weapon.ammo = weapon.maxAmmo;
    PlayerData::Instance->AdjustWeaponAmmo(weaponId, WeaponsCatalog::Weapon(weaponId).FirstRounds());
    // Must come before Finish, whose redraw reads it to remove the lock.
    weapon.available = true;
    Finish(unlockPrice);
}

void ShopWeaponInfo::Finish(int price) {
    PlayerData::Instance->GivePlayerMoney(-price);
    PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
    UpdateWeaponInfo();
}

void ShopWeaponInfo::OnMPResponse(std::uint8_t result) {
    const bool known = weaponId != 0 && weaponId >= item::Drugs && weaponId != item::Fuel;
    // Each branch ends in UpdateWeaponInfo, directly or through Finish, and that replaces the dots
    // set by Request.
    if (result == 2 && weaponId > 0)
        Unlock();
    else if (result == 1 && known)
        AddPurchase();
    else
        UpdateWeaponInfo();
    SetWaitingMpResponse(false);
}

// A missing answer blocks the entry only for AnswerSeconds: after a request at 100, another is
// held back at 105 and goes out at 106.
bool ShopWeaponInfo::WaitingMpResponse() const { return waitingResponse && Time::Now() - requestTime <= AnswerSeconds; }

void ShopWeaponInfo::SetWaitingMpResponse(bool waiting) {
    waitingResponse = waiting;
    requestTime = waiting ? Time::Now() : 0;
}

// The grid

ShopWeaponInfo *WeaponShopList::GetWeaponShopInfo(int weaponId) const {
    for (const Ref<ShopWeaponInfo> &entry : weapons)
        if (entry && entry->weaponId == weaponId) return entry.Get();
    return nullptr;
}

void WeaponShopList::OnEnabled() {
    // Counts the offered entries only, so that a hidden one leaves no gap in the grid.
    int cell = 0;
    for (int position = 0; position < static_cast<int>(weapons.size()); ++position) {
        // sortId must run from 0 without gaps, since the first missing number ends the loop and
        // leaves later entries unplaced.
        const auto found = std::find_if(weapons.begin(), weapons.end(),
            [&](const Ref<ShopWeaponInfo> &entry) { return entry->sortId == position; });
        if (found == weapons.end()) break;
        const bool offered = (*found)->IsOffered();
        (*found)->Object().SetActive(offered);
        if (!offered) continue;
        // The fifth offered entry has cell 4: column 4 % 3 = 1, row 4 / 3 = 1. It goes to x = 165
        // + 82.5 = 247.5 and y = -105 - 52.5 = -157.5, and the content becomes 210 high.
        const Vec2 at(static_cast<float>(cell % Columns), static_cast<float>(cell / Columns));
        (*found)->myRect->SetAnchoredPosition({at.x * Cell.x + Cell.x / 2, -at.y * Cell.y - Cell.y / 2});
        contentRect->SetHeight((at.y + 1) * Cell.y);
        ++cell;
    }
    // Comes after the layout, because scrolling to the entry needs its final position.
    if (const ShopWeaponInfo *wanted = GetWeaponShopInfo(FirstSteps::ThingToBuy()))
        contentRect->Object().GetAbove<ScrollArea>()->Reveal(*wanted->myRect);
}

}
