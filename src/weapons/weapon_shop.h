/*
 * Declares a shop entry, which holds what is sold, its prices, the interface parts that show it
 * and the state of a request under way, and the list that places the offered entries whenever it
 * is enabled.
 */
#pragma once

#include "core/game.h"

namespace game {

/// One entry of the weapon shop.
class ShopWeaponInfo : public Component {
public:
    int sortId = 0, weaponId = 0; // weapon or item number
    // For a weapon maxAmmo limits the count in PlayerData, for an item the number carried.
    int unlockPrice = 0, magPrice = 0, maxAmmo = 0;
    bool availableForRobbers = true, availableForCops = true, freeForRobbers = false, freeForCops = false;
    bool singleplayerShop = false, multiplayerShop = false;
    float discountForCops = 0;
    // 0 until the first AdjustMagPrice, afterwards the price before the team's terms are applied.
    int baseMagPrice = 0;
    Ref<UiRect> myRect;
    Ref<Image> weaponPreview, lockedIcon, magazineIcon, ammoIcon;
    Ref<Label> ammoText, priceText;
    Color lockedColor{100 / 255.0f, 100 / 255.0f, 100 / 255.0f};
    bool waitingResponse = false;
    // Time::Now() when the request went out, 0 when none is waiting.
    float requestTime = 0;
    int shownPrice = 0;
    bool full = false; // he can carry no more of it

    void AdjustMagPrice();
    void UpdateWeaponInfo();
    void BuyWeapon();
    void OnDialogConfirm();
    void OnMPResponse(std::uint8_t result);
    bool WaitingMpResponse() const;
    void SetWaitingMpResponse(bool waiting);

    bool IsOffered() const; // to the player's team, in this shop

private:
    void OnSetUp() override;
    void OnEnabled() override;
    void OnFrame() override;

    void Request(int action, Label &text);
    void Refuse(const char *text);
    void AddPurchase();
    void Unlock();
    void Finish(int price);
    int ItemCount() const;
    void SetItemCount(int count);
};

class WeaponShopList : public Component {
public:
    Ref<UiRect> contentRect;
    std::vector<Ref<ShopWeaponInfo>> weapons;

    ShopWeaponInfo *GetWeaponShopInfo(int weaponId) const;

private:
    void OnEnabled() override;
};

}
