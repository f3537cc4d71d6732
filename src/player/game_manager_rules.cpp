/*
 * Decides whom the player may harm or handcuff, and works out whom a blast reaches and how hard
 * shots and blasts push. The permission checks depend on the game mode, the player's team and the
 * target's kind. Several refusals also put a warning on the screen, so asking is not free of side
 * effects. The explosion search gathers colliders, weakens or drops those behind cover, and then
 * leaves one filled entry for each body.
 */
#include "player/game_manager.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/tags.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "ui/death_ui.h"
#include "weapons/character_weapons.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

using Kind = CharacterConfigType;

constexpr const char *OwnSide = "<color=red>STOP</color> shooting your team!\nThey are not your enemy!";
constexpr const char *Civilians = "<color=red>STOP</color> shooting civilians!\nThey are not your enemy!";
constexpr float LeastPush = 150, MostPush = 260, MostShotForce = 50;

// Always false, so that a rule can warn and refuse in one return.
bool Refuse(const std::string &warning) {
    Tell(&DeathUI::ShowShootingWarning, warning);
    return false;
}

bool IsBystander(Kind kind) { return kind == Kind::Civilian || kind == Kind::HeistActorScared; }
bool IsPolice(Kind kind) {
    return kind == Kind::StreetCop || kind == Kind::SWAT || kind == Kind::FBI || kind == Kind::Security;
}

std::string ActorWarning(Team team) {
    const GameColors *colours = GameColors::Instance.Get();
    // The colour is that of the other side, whom the player should fight. Without GameColors a
    // default colour is used.
    const std::string colour = GameColors::ColorToHexString(!colours                ? Color{}
                                                            : team == Team::Robbers ? colours->copBlue
                                                                                    : colours->robberRed);
    return "<color=red>STOP</color> shooting civilians!\nFocus on the <color=#" + colour +
           (team == Team::Robbers ? ">cops</color>!" : ">wanted</color> robbers!");
}

}

bool GameManager::CanDamageCharacter(CharacterInfo *target) {
    const Kind kind = target->configType;
    if (GameController::Instance->isSingleplayer) {
        // Compares places in the enumeration, so reordering CharacterConfigType changes whom cops
        // may harm. It comes before the refusals below and overrides them for those kinds.
        if (playerTeam == Team::Cops && static_cast<int>(kind) > static_cast<int>(Kind::HeistActorScared)) return true;
        if (kind == Kind::Player3RD || (playerTeam == Team::Cops && IsPolice(kind))) return Refuse(OwnSide);
        return IsBystander(kind) ? Refuse(Civilians) : true;
    }
    if (GameController::Instance->isMultiplayer && kind == Kind::MPHeistActor) return Refuse(ActorWarning(playerTeam));
    return true;
}

bool GameManager::CanHandcuffCharacter(CharacterInfo *target) {
    // These cases are refused without a warning.
    if (!target->IsAlive() || target->InVehicle() || playerTeam != Team::Cops) return false;
    const Kind kind = target->configType;
    if (GameController::Instance->isSingleplayer) {
        if (kind == Kind::Player3RD) return Refuse("You cannot handcuff your teammates!");
        return IsBystander(kind) || kind == Kind::HeistActorAggresive ? true
                                                                      : Refuse("This person resists the handcuffing!");
    }
    if (!GameController::Instance->isMultiplayer) return false;
    if (kind == Kind::MPHeistActor) return Refuse("You cannot handcuff this actor!");
    return kind == Kind::MultiPlayer;
}

/// One entry for each body within the radius that the blast reaches. A car in between takes off much of it, anything
/// else all.
std::vector<TargetHitInfo> GameManager::GetExplosionHits(Vec3 centre, float radius) {
    constexpr float NeverCovered = 1, BehindCar = 2.5f; // squared metres, factor on the squared distance
    std::vector<TargetHitInfo> hits;
    for (Collider *collider : Physics::InSphere(centre, radius, explosionTargetMask)) {
        // Distance and direction go to the middle of the collider's bounds, not to its nearest
        // point.
        const Vec3 middle = collider->Bounds().Centre();
        TargetHitInfo hit;
        hit.transform = collider->Owner();
        hit.sqrDistance = SquaredDistance(centre, middle);
        hit.force = Normalized(middle - centre) * Random::Shared().Real(LeastPush, MostPush);
        if (hit.sqrDistance > NeverCovered) {
            const SceneObject *car = nullptr; // several of its colliders may lie in the way
            // The hits must come nearest first, since the search for cover ends at the target's
            // own object.
            for (const Hit &cover :
                Physics::RayAll(centre, middle - centre, Distance(centre, middle), explosionBlockMask)) {
                const SceneObject &object = cover.Object();
                if (hit.transform == &object) break;
                if (car == &object) continue;
                // A second car stops the blast just as a wall does.
                if (car || object.Tag() != tag::Car) {
                    hit.transform = nullptr;
                    break;
                }
                car = &object;
                // A first car makes the body count as further away: 16 becomes 40, as if it stood
                // 6.3 metres off and not 4.
                hit.sqrDistance *= BehindCar;
            }
        }
        hits.push_back(hit);
    }
    // The nearest collider speaks for its body.
    for (std::size_t i = 0; i < hits.size(); ++i)
        for (std::size_t j = i + 1; hits[i].transform && j < hits.size(); ++j) {
            if (hits[i].transform != hits[j].transform) continue;
            // On a tie the earlier entry stays. With 9, 4 and 6 for one body, the 4 first clears
            // the 9, which ends that inner loop, and then clears the 6.
            hits[hits[i].sqrDistance <= hits[j].sqrDistance ? j : i].transform = nullptr;
        }
    // Dropped entries are blanked and not removed, so callers must skip those without a transform.
    for (TargetHitInfo &hit : hits)
        if (!hit.transform) hit = {};
    return hits;
}

Vec3 GameManager::CalculateDamageForce(CharacterInfo *shooter) {
    const WeaponInfo *weapon = nullptr;
    // No shooter means the local player, whose weapon comes from WeapsManager.
    if (!shooter)
        weapon = WeapsManager::Instance->CurrentWeapon();
    else if (shooter->weapons && shooter->weapons->CurrentWeaponId() != 0)
        weapon = FP_WeaponList::Instance->GetWeapon(shooter->weapons->CurrentWeaponId());
    if (!weapon) return Zero;
    // The push follows the shooter's facing and grows with damage up to the cap: 30 gives 30, 80
    // gives 50.
    return (shooter ? shooter->ForwardAxis() : Player->ForwardAxis()) * Clamp(weapon->damage, 0, MostShotForce);
}

Vec3 GameManager::CalculateExplosionForce(Vec3 centre, CharacterInfo *target) {
    // A zero centre stands for no explosion. Otherwise the push is random within the two limits,
    // whatever the distance.
    if (centre == Zero) return Zero;
    const Vec3 hit = target ? target->Position() : Player->Position();
    return Normalized(hit - centre) * Random::Shared().Real(LeastPush, MostPush);
}

bool GameManager::IsPositionOnNavMesh(Vec3 position, int areaMask) {
    const NavPoint nearest = Navigation::Nearest(position, 3, static_cast<AreaMask>(areaMask));
    // The nearest mesh point must lie straight below or at the position. With that point at height
    // 10, a position at 12 passes and one at 9.9 fails.
    return nearest && Nearly(nearest.position.x, position.x) && Nearly(nearest.position.z, position.z) &&
           position.y >= nearest.position.y;
}

}
