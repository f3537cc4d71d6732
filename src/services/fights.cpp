/*
 * Keeps the health and armour of the guests and decides what shots, grenades and blows do to them.
 * Messages from the games are tested against what the server itself knows of the sender, his
 * weapon and his place before they count. Damage by others goes through Hurt, which hands over to
 * Kill when no health is left; what a guest reports about himself goes through SetHealth instead.
 * OnFrame does what depends on time: it lets grenades explode, ends drugs and tasering, heals, and
 * watches over cuffs, held buttons and those who wait for help.
 */
#include "services/fights.h"

#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "services/festivals.h"
#include "services/game_server.h"
#include "services/purse.h"
#include "services/rights.h"
#include "services/vehicles.h"
#include "services/wanted.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

constexpr float Full = 100, TaseredFor = 5, WantedForACop = 30; // seconds

/// Nobody walks about with 0.
int Shown(float value) { return static_cast<int>(std::ceil(value - 0.001f)); }
// Rounded up, so that 0.4 is shown as 1. The small amount taken off first keeps a remainder such
// as 50.0005 from being shown as 51.
PlayerHealthEntry EntryOf(const Guest &guest) { return {guest.Number(), Shown(guest.health), Shown(guest.armour)}; }

}

void Fights::OnFrame() {
    AskForExplosions();
    Heal();
    WatchCuffs();
    WatchButtons();
    WatchWaiting();
}

void Fights::OnSpawned(Guest &guest) {
    // Has to look at the flag before the next line clears it, or the others would go on seeing him
    // in handcuffs.
    if (guest.handcuffed) server.CommandAll(server_command::Handcuffed, guest.Number(), 0);
    guest.handcuffed = false;
    guest.tasered = guest.drugged = guest.waitsForHelp = 0;
    guest.hurtBy.clear();
    guest.cuffing = {};
    SetHealth(guest, Full, Full);
}

void Fights::OnGone(Guest &guest) {
    guest.holds = {};
    guest.waitsForHelp = 0;
    // In the other cases his hits stay on record, and Kill can still reward him for them as a
    // helper.
    if (guest.going != Guest::Going::Leaves && guest.going != Guest::Going::Lost) return;
    for (Guest &other : server.guests) { // the next to get his number has done nothing
        other.hurtBy.erase(guest.Number());
        if (other.cuffing.cop == guest.Number()) other.cuffing = {};
    }
}

// Health

void Fights::TellHealth(const Guest &about, int cause) {
    PlayerHealthMessage message;
    message.time = server.clock;
    message.cause = cause;
    message.players = {EntryOf(about)};
    server.SendToAll(message);
}

void Fights::SetHealth(Guest &guest, float health, float armour) {
    guest.health = health;
    guest.armour = armour;
    TellHealth(guest, PlayerHealthMessage::News);
}

/// He may lose health by his own account, but not win any.
void Fights::OnOwnDamage(Guest &from, const PlayerHealthMessage &message) {
    if (message.players.size() != 1 || !from.Lives()) return;
    const auto &[player, health, armour] = message.players[0];
    // Compared with the rounded values, the ones his game was told: with 49.3 left it knows of 50,
    // and a report of 50 is no loss.
    if (health >= Shown(from.health) && armour >= Shown(from.armour)) return;
    from.hurt = Time::Precise();
    // The lower value is taken for health and armour separately, so a report that lowers one
    // cannot raise the other.
    SetHealth(
        from, std::min(from.health, static_cast<float>(health)), std::min(from.armour, static_cast<float>(armour)));
    // Such a death does not pass through Kill: no kill message is sent here and nobody is paid for
    // it.
    if (from.health <= 0) server.EachSubject([&](Subject &subject) { subject.OnDied(from); });
}

void Fights::Heal() {
    constexpr float Rest = 5, Slowly = 2, Drugged = 6.7f; // seconds; points a second
    const double now = Time::Precise();
    // Health grows in every frame but is told once a second, to keep the messages few.
    const bool tells = now - lastHealing >= 1;
    if (tells) lastHealing = now;
    PlayerHealthMessage message;
    for (Guest &guest : server.guests) {
        if (!guest.Lives()) continue;
        // Both drugged and tasered hold the moment when the effect ends, and 0 when there is none.
        if (guest.drugged > 0 && now >= guest.drugged) {
            guest.drugged = 0;
            server.Command(guest, server_command::DrugsOver, 0, 0);
            server.CommandAll(server_command::Drugged, guest.Number(), 0, guest.Number());
        }
        if (guest.tasered > 0 && now >= guest.tasered) {
            guest.tasered = 0;
            server.CommandAll(server_command::Tasered, guest.Number(), 0);
        }
        // Healing waits until 5 seconds after the last hurt, but drugs heal during that time, too.
        // From 40 to 100 it takes 30 seconds without drugs and about 9 with them.
        if (guest.health >= Full || (guest.drugged == 0 && now - guest.hurt < Rest)) continue;
        guest.health = std::min(guest.health + Time::Delta() * (guest.drugged > 0 ? Drugged : Slowly), Full);
        // Reaching the full value is told at once, because from the next frame on he is skipped
        // above and the last step would never be sent.
        if (tells || guest.health >= Full) message.players.push_back(EntryOf(guest));
    }
    if (message.players.empty()) return;
    message.time = server.clock;
    server.SendToAll(message);
}

bool Fights::MayHurt(const Guest &shooter, const Guest &victim) const {
    return rights::MayHurt(server.info, shooter, victim, server.wanted->GroundOf(victim));
}

// Armour takes the damage first: with 30 armour and 100 health, 50 damage leaves 0 and 80. It
// neither asks MayHurt nor tells anybody the new values; both are up to the caller, who has to
// read the health after this call.
void Fights::Hurt(Guest &victim, int killer, int weapon, float damage) {
    if (!victim.Lives()) return;
    const float stopped = std::min(victim.armour, damage);
    victim.armour -= stopped;
    victim.health = std::max(victim.health - (damage - stopped), 0.0f);
    victim.hurt = Time::Precise();
    // Remembered for the reward of helpers in Kill; a killer of 0 leaves no trace.
    if (killer != 0) victim.hurtBy[killer] = Time::Precise();
    // A remainder this small counts as dead, and Kill then sets it to exactly 0.
    if (victim.health < 0.01f) Kill(victim, killer, weapon);
}

/// First who did it, then what became of the loot: the reward goes by it.
void Fights::Kill(Guest &victim, int killer, int weapon) {
    constexpr float Remembered = 30; // seconds
    victim.health = 0;
    KillMessage message;
    message.killer = killer;
    message.weapon = weapon;
    message.victim = victim.Number();
    server.SendToAll(message);
    Guest *by = server.Find(killer);
    // Nobody is paid when the killer is not among the guests, or is the victim himself.
    if (by && by != &victim) server.purse->Killed(*by, victim, weapon);
    // Other cops who hit a robber within the last 30 seconds are rewarded as helpers. The killer
    // is left out, as he was dealt with above.
    for (const auto &[number, when] : victim.hurtBy)
        if (Guest *helper = server.Find(number);
            helper && helper != by && helper->IsCop() && victim.IsRobber() && Time::Precise() - when < Remembered)
            server.purse->Helped(*helper);
    server.EachSubject([&](Subject &subject) { subject.OnDied(victim); });
}

// Shots

/// What he holds, sees and has reloaded.
void Fights::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    const int number = from.Number(), value = message.value;
    constexpr int MostRounds = 60;
    switch (message.command) {
    case HoldsWeapon:
        // Putting the weapon away, which is 0, is possible for somebody who is not free; taking
        // one up is not.
        if (value < 0 || value > WeaponsCatalog::WeaponsCount || (value != 0 && !from.IsFree()) ||
            !server.purse->Owns(from, value))
            return;
        from.weapon = value;
        return server.CommandAll(server_command::WeaponChanged, number, value, number);
    case Reloaded:
        if (value >= 0 && value <= MostRounds) server.CommandAll(server_command::Reload, number, value, number);
        return;
    case SeesCharacter:
        if (const Guest *other = server.Find(message.argument)) {
            PlayerStatusListMessage status;
            status.players = {{other->Number(), Shown(other->health), Shown(other->armour), other->weapon,
                other->drugged > 0, other->handcuffed}};
            server.Send(from, status);
        }
        return;
    case StartsHolding:
        if (from.IsFree() && message.argument >= 1 && message.argument <= 4 && rights::InTime(from, StartsHolding, 3))
            from.holds = {message.argument, Time::Precise(), 0};
        return;
    case StopsHolding:
        from.holds = {};
        return;
    case WaitsForRevive:
        return WaitForHelp(from);
    case Revived:
        if (Guest *other = server.Find(value)) Revive(from, *other);
        return;
    case Uncuffs:
        if (Guest *other = server.Find(message.argument)) Uncuff(from, *other);
        return;
    default:
        return;
    }
}

void Fights::OnShooting(Guest &from, const ShootingInfoMessage &message) {
    constexpr float Slack = 5, AtOnce = 5; // metres; shots that messages may bunch up
    if (!from.IsFree()) return;
    const WeaponDefinition &weapon = WeaponsCatalog::Weapon(from.weapon);
    ShootingInfoMessage told;
    told.shooter = from.Number();
    told.firing = message.firing;
    told.time = server.clock; // one clock for shots and health, or misses after a hit would seem late
    const float pause = weapon.fireRate * 0.8f;
    const double now = Time::Precise();
    // Shots are saved up with time, so that messages which arrive in a bunch still count. At a
    // fire rate of 0.5 the pause is 0.4, and one second brings 2.5 shots, with never more than 5
    // in store. The test for 0 avoids a division by it.
    if (pause > 0) from.shots = std::min(from.shots + static_cast<float>(now - from.lastShot) / pause, AtOnce);
    from.lastShot = now;
    // The whole message costs one shot, however many bullets hit, but it may not name more hits
    // than the weapon has bullets. Messages without hits cost nothing.
    const bool counts = !message.hits.empty() && static_cast<int>(message.hits.size()) <= weapon.bulletsPerShot &&
                        from.shots >= 1 && rights::Granted(from);
    if (counts) from.shots--;
    for (const ShootingInfoMessage::Hit &hit : message.hits) {
        if (counts && hit.target == ShootingInfoMessage::Reaper) server.festivals->HitReaper(from, weapon.damage);
        // When the message does not count, no victim is looked up and nobody is hurt, but the
        // firing is still told below.
        Guest *victim = counts ? server.Find(hit.target) : nullptr;
        // The victim has to be within the weapon's reach of the shooter, and the point of the hit
        // near the victim, both by the places the server knows. The slack of 5 metres allows for
        // movement while the message was under way.
        if (!victim || victim == &from || !victim->Lives() ||
            Distance(from.place.position, victim->place.position) > weapon.reach + Slack ||
            Distance(hit.point, victim->place.position) > Slack)
            continue;
        // Handcuffs pass the same tests of distance as a shot, but end here: they do no damage,
        // and no shot is told for them.
        if (from.weapon == weapon::Handcuffs) {
            Cuff(from, *victim);
            continue;
        }
        if (!MayHurt(from, *victim)) continue;
        if (from.IsRobber() && victim->IsCop()) server.wanted->Seek(from, WantedForACop);
        if (from.weapon == weapon::Taser) Taser(*victim, from);
        Hurt(*victim, from.Number(), from.weapon, weapon.damage);
        // Added after Hurt, so that it carries what is left. Several bullets in one victim give
        // several entries, the last one being the latest.
        told.health.push_back(EntryOf(*victim));
    }
    if (from.weapon == weapon::Handcuffs) return;
    server.SendToAll(told, told.health.empty() ? from.Number() : 0);
}

void Fights::Taser(Guest &victim, Guest &by) {
    // A second hit does not make it last longer, and nobody in a vehicle is tasered. The caller
    // does the damage in either case.
    if (victim.vehicle >= 0 || victim.tasered > 0) return;
    victim.tasered = Time::Precise() + TaseredFor;
    // Sent in tenths of a second: 50 for 5 seconds.
    server.CommandAll(server_command::Tasered, victim.Number(), static_cast<int>(TaseredFor * 10));
    server.purse->Tasered(by);
}

// Grenades

void Fights::OnGrenadeThrow(Guest &from, const GrenadeThrowMessage &message) {
    constexpr float Fuse = 4, Pause = 2; // seconds
    constexpr int MostNumber = 99;
    const bool stuns = message.kind == explosion::StunGrenade;
    // The pause between throws is asked about last, only for a throw that is allowed otherwise.
    if (!from.IsFree() || (!stuns && message.kind != explosion::Grenade) || message.grenadeId < 1 ||
        message.grenadeId > MostNumber || !server.purse->Holds(from, stuns ? weapon::StunGrenade : weapon::Grenade) ||
        !rights::InTime(from, rights::OfMessage + message.OP, Pause))
        return;
    // The start serves as its place until OnGrenadePlace brings a later one.
    grenades.push_back({from.Number(), message.grenadeId, message.kind, message.start, Time::Precise() + Fuse});
    GrenadeThrowMessage told = message;
    // Filled in from the sender himself, not from what his message says.
    told.thrower = from.Number();
    server.SendToAll(told, from.Number());
}

void Fights::OnGrenadePlace(const ObjectPositionInfo &record) {
    for (Thrown &grenade : grenades)
        if (grenade.thrower == record.ownerId && grenade.number == record.objectId) grenade.place = record.position;
}

/// The thrower's game knows whom it reaches there. Every grenade explodes, also when nobody answers.
void Fights::AskForExplosions() {
    constexpr float AnswersWithin = 1; // seconds
    const double now = Time::Precise();
    for (std::size_t i = 0; i < grenades.size();) {
        Thrown &grenade = grenades[i];
        const Guest *thrower = server.Find(grenade.thrower);
        // Thrown at 0, a grenade is asked about once after 4 seconds. If no answer has removed it
        // by 5 seconds, it explodes without targets; if the thrower is gone, it does so at 4
        // already.
        if (now >= grenade.explodes && !grenade.asked && thrower) {
            grenade.asked = true;
            server.Command(*thrower, server_command::ConfirmGrenade, grenade.thrower, grenade.number);
        }
        if (now < grenade.explodes + (thrower ? AnswersWithin : 0)) {
            i++;
            continue;
        }
        // Copied because the reference is no longer good after the erase. The index stays, as the
        // next grenade moves into this place.
        const Thrown over = grenade;
        grenades.erase(grenades.begin() + static_cast<std::ptrdiff_t>(i));
        Explode(over, {});
    }
}

void Fights::OnGrenadeConfirmation(Guest &from, const GrenadeConfirmationMessage &message) {
    constexpr float Pause = 0.8f, Reach = 200; // seconds, metres
    std::vector<std::pair<int, int>> targets;
    // The two lists belong together by index, and what one has beyond the other is ignored.
    for (std::size_t i = 0; i < std::min(message.targetKinds.size(), message.targetIds.size()); i++)
        targets.emplace_back(message.targetKinds[i], message.targetIds[i]);
    // This kind was never announced by a throw, so there is no record to compare with, and the
    // tests of a throw are made here.
    if (message.kind == explosion::AtAPlace) {
        if (!from.IsFree() || from.weapon != weapon::GrenadeGun || !message.hasPosition ||
            !rights::Near(from, message.position, Reach) ||
            !rights::InTime(from, rights::OfMessage + message.OP, Pause))
            return;
        return Explode({from.Number(), message.grenadeId, message.kind, message.position, 0}, targets);
    }
    // An answer that comes before the question finds nothing, and neither does a second one,
    // because the first removes the grenade.
    const auto asked = std::ranges::find_if(grenades, [&](const Thrown &grenade) {
        return grenade.asked && grenade.thrower == from.Number() && grenade.number == message.grenadeId;
    });
    if (asked == grenades.end()) return; // each explodes once
    const Thrown grenade = *asked;
    grenades.erase(asked);
    // Too far from the thrower it still explodes for all to see, but reaches nobody.
    if (Distance(grenade.place, from.place.position) > Reach) targets.clear();
    Explode(grenade, targets);
}

void Fights::Explode(const Thrown &grenade, const std::vector<std::pair<int, int>> &targets) {
    constexpr float Damage = 100, ByMetre = 10, Slack = 2, InVehicles = 0.5f;
    GrenadeExplosionMessage told;
    told.kind = grenade.kind;
    told.time = server.clock;
    told.owner = grenade.thrower;
    told.grenadeId = grenade.number;
    told.hasPosition = grenade.kind == explosion::AtAPlace;
    told.position = grenade.place;
    Guest *thrower = server.Find(grenade.thrower);
    const auto reach = [&](Guest &victim, float share) {
        // The first 2 metres cost nothing, then each metre takes off 10: at 5 metres 70 damage are
        // left, 35 in a vehicle, and from 12 metres on none.
        const float metres = std::max(Distance(victim.place.position, grenade.place) - Slack, 0.0f);
        const float damage = (Damage - ByMetre * metres) * share;
        // The entries to be sent also serve as the list of those already reached. Whoever is named
        // twice, or both himself and through his vehicle, is hurt once, with the share that came
        // first.
        const bool known = std::ranges::any_of(
            told.health, [&](const PlayerHealthEntry &entry) { return entry.player == victim.Number(); });
        // The thrower can hurt himself without MayHurt being asked. Once he has left, there is
        // nobody to ask it about, and the others are reached as well.
        if (known || damage <= 0 || !victim.Lives() || (thrower != &victim && thrower && !MayHurt(*thrower, victim)))
            return;
        const int weapon = grenade.kind == explosion::AtAPlace ? weapon::GrenadeGun : weapon::Grenade;
        // A stun grenade takes no health and makes nobody wanted, but whom it reached is told all
        // the same.
        if (grenade.kind != explosion::StunGrenade) {
            if (thrower && thrower->IsRobber() && victim.IsCop()) server.wanted->Seek(*thrower, WantedForACop);
            Hurt(victim, grenade.thrower, weapon, damage);
        }
        told.health.push_back(EntryOf(victim));
    };
    for (const auto &[kind, number] : targets) {
        if (kind == GrenadeConfirmationMessage::Character) {
            if (Guest *victim = server.Find(number)) reach(*victim, 1);
        } else if (kind == GrenadeConfirmationMessage::Vehicle) {
            // A vehicle stands for all who sit in it, each with half the damage at his own
            // distance.
            for (Guest &guest : server.guests)
                if (guest.vehicle == number) reach(guest, InVehicles);
        }
    }
    server.SendToAll(told);
}

}
