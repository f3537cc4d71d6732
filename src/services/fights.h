/*
 * Declares the service for damage, grenades, healing, handcuffs and reviving on one server.
 * Messages from the games come in through the public handlers, and the server calls OnFrame in
 * each of its frames. What concerns one player, such as his handcuffs or his wait for help, is
 * kept in his Guest; the class itself adds only the thrown grenades and the time of the last
 * healing.
 */
#pragma once

#include "engine/math.h"
#include "services/subject.h"

#include <vector>

namespace game {
class GrenadeConfirmationMessage;
class GrenadeThrowMessage;
class PlayerHealthMessage;
class ShootingInfoMessage;
struct ObjectPositionInfo;
}

namespace services {

/// Shots, grenades, wounds and what heals them, handcuffs, help for who lies there.
class Fights : public Subject {
public:
    using Subject::Subject;
    void OnFrame() override;
    void OnSpawned(Guest &guest) override;
    void OnDied(Guest &guest) override;
    void OnGone(Guest &guest) override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;

    void OnShooting(Guest &from, const game::ShootingInfoMessage &message);
    void OnOwnDamage(Guest &from, const game::PlayerHealthMessage &message); // falls, water
    void OnGrenadeThrow(Guest &from, const game::GrenadeThrowMessage &message);
    void OnGrenadeConfirmation(Guest &from, const game::GrenadeConfirmationMessage &message);
    // Called for grenade and stun grenade records only, with ownerId already set to the number of
    // the guest who sent them.
    void OnGrenadePlace(const game::ObjectPositionInfo &record);

    /// Armour takes it first. By nobody: 0.
    void Hurt(Guest &victim, int killer, int weapon, float damage);
    void SetHealth(Guest &guest, float health, float armour); // and everybody hears it
    void TellHealth(const Guest &about, int cause);
    bool MayHurt(const Guest &shooter, const Guest &victim) const;

private:
    void Kill(Guest &victim, int killer, int weapon);
    void Heal();
    void AskForExplosions();
    void Taser(Guest &victim, Guest &by);

    // fights_help.cpp
    void Cuff(Guest &cop, Guest &robber);
    void WatchCuffs();
    void Uncuff(Guest &cop, Guest &other);
    void WatchButtons();
    // The kind is that of the held button, not an item; ItemOf translates it.
    void UseUp(Guest &guest, int kind);
    // Sets guest.waitsForHelp to the moment at which the wait ends; 0 means that he does not wait.
    void WaitForHelp(Guest &guest);
    void WatchWaiting();
    void Revive(Guest &helper, Guest &other);

    struct Thrown {
        int thrower, number, kind;
        engine::Vec3 place;
        double explodes;
        bool asked = false; // whom it reaches
    };
    void Explode(const Thrown &grenade, const std::vector<std::pair<int, int>> &targets); // kinds and numbers
    std::vector<Thrown> grenades;
    double lastHealing = 0;
};

}
