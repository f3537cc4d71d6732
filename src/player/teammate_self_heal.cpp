/*
 * Lets a teammate restore his armour or health by a treatment that takes time and one item.
 * TryStartSelfHeal chooses the treatment and buys the item if he has none, StartTreatment sets one
 * of two timers, and SelfHealUpdate, meant to run once a frame, counts it down and then fills the
 * value. Damage, death and success all end in CancelSelfHeal, which clears the timers and gives up
 * the damage event.
 */
#include "player/teammate_self_heal.h"

#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "core/items.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "multiplayer/mp_floating_nickname.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/player_3rd_character.h"
#include "player/the_player.h"
#include "weapons/weapon_shop.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float Treatment = 5; // seconds
constexpr float FitHealth = 80, Full = 100;
constexpr float Distracted = 6, Ready = 1; // handicap in a fight

}

void TeammateSelfHeal::OnSetUp() {
    character = Get<Player3RDCharacter>();
    if (character) character->selfHeal = this;
}

/// Buys one of an item from the teammate's own money.
bool TeammateSelfHeal::Buy(int shopEntry, int position) {
    ShopWeaponInfo *entry = WeapsManager::Instance->weapsShopPanel
                                ? WeapsManager::Instance->weapsShopPanel->GetWeaponShopInfo(shopEntry)
                                : nullptr;
    if (!entry) return false;
    // Comes before the money is compared, so that the price checked is the price paid.
    entry->AdjustMagPrice();
    PlayerData &data = *PlayerData::Instance;
    const int team = Number(player::Team()), id = SinglePlayerCharacters::Instance->GetCharacterId(character.Get());
    if (data.GetPlayerMoney(id) < entry->magPrice) return false;
    data.GivePlayerMoney(-entry->magPrice, team, id);
    data.SetSpecialWeaponAmmo(position, 1, team, id);
    data.UpdateWeaponsData(team);
    return true;
}

void TeammateSelfHeal::TryStartSelfHeal() {
    const int team = Number(player::Team()), id = SinglePlayerCharacters::Instance->GetCharacterId(character.Get());
    const CharacterHealth &health = *character->characterInfo->health;
    const auto has = [&](int position) { return PlayerData::Instance->GetSpecialWeaponAmmo(position, team, id) > 0; };
    // Armour goes first, and Buy is reached only when he has none in stock. If he can neither find
    // nor pay for armour the whole condition fails, and health gets its chance below.
    if (health.GetArmour() < Full && (has(item::ArmourAt) || Buy(item::Armour, item::ArmourAt)))
        StartTreatment(0, Treatment);
    else if (health.GetHealth() < FitHealth && (has(item::MedKitAt) || Buy(item::MedKit, item::MedKitAt)))
        StartTreatment(Treatment, 0);
}

void TeammateSelfHeal::StartTreatment(float heal, float armour) {
    healTimer = heal;
    armourTimer = armour;
    if (character->characterAI && character->characterAI->aiAggressive)
        character->characterAI->aiAggressive->SetHandicap(Distracted);
    Event<CharacterInfo *> &damage = character->characterInfo->health->OnTakeDamage;
    // Removing first keeps a single subscription when a treatment starts while another is still
    // running.
    damage.Remove(this, &TeammateSelfHeal::OnDamage);
    damage.Add(this, &TeammateSelfHeal::OnDamage);
}

void TeammateSelfHeal::OnDamage(CharacterInfo *) { CancelSelfHeal(); }

void TeammateSelfHeal::CancelSelfHeal() {
    character->characterInfo->health->OnTakeDamage.Remove(this, &TeammateSelfHeal::OnDamage);
    healTimer = armourTimer = 0;
    // A living teammate gets his normal handicap back; for a dead one the AI is left alone.
    if (character->characterInfo->IsAlive() && character->characterAI && character->characterAI->aiAggressive)
        character->characterAI->aiAggressive->SetHandicap(Ready);
}

void TeammateSelfHeal::SelfHealUpdate() {
    CharacterHealth &health = *character->characterInfo->health;
    if (!character->characterInfo->IsAlive() || !IsHealing()) {
        CancelSelfHeal();
        return;
    }
    const bool heals = healTimer > 0;
    // A reference, so the subtraction below changes the member itself.
    float &timer = heals ? healTimer : armourTimer;
    timer -= Time::Delta();
    if (character->floatingInfo) {
        // Five seconds times 20 make 100: the bar starts at 0, not at his real value, and shows 40
        // after two seconds.
        const float shown = (Treatment - timer) * 20;
        if (heals)
            character->floatingInfo->UpdateHealth(shown);
        else
            character->floatingInfo->UpdateArmour(shown);
    }
    if (timer > 0) return;

    const int team = Number(player::Team()), id = SinglePlayerCharacters::Instance->GetCharacterId(character.Get());
    PlayerData &data = *PlayerData::Instance;
    // The item is used up at the end, so a treatment broken off by damage costs none, and one just
    // bought stays in stock.
    data.GiveSpecialWeaponAmmo(heals ? item::MedKitAt : item::ArmourAt, -1, team, id);
    data.UpdateWeaponsData(team);
    if (heals)
        health.SetHealth(Full);
    else
        health.SetArmour(Full);
    // Has to come before the next try, or it would wipe the timers that try has just set.
    CancelSelfHeal();
    // Looks at the other value: with armour filled and health at 60 a med kit follows. At 80 or
    // more he is done.
    if (heals ? health.GetArmour() < Full : health.GetHealth() < FitHealth) TryStartSelfHeal();
}

}
