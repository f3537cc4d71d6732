/*
 * Lays out each combat message once, for sending and receiving alike: every `Fields` passes its
 * members to `MessageFields`, which writes or fills them. The order of the calls is therefore the
 * order on the wire. Counts, kinds and flags come before whatever depends on them, since a reader
 * has only what it has already read.
 */
#include "multiplayer/protocol/combat_messages.h"

namespace game {

void ShootingInfoMessage::Fields(MessageFields &fields) {
    fields.Byte(shooter);
    fields.Flag(firing);
    fields.Time(time);
    if (!fields.Follows(true)) return; // whole though short

    if (!fields.Reading()) {
        // Target 0 stands for no hit and is not sent. If more than `MostHits` remain, all are
        // given up, since the receiver refuses a larger count.
        std::erase_if(hits, [](const Hit &hit) { return hit.target == 0; });
        if (hits.size() > MostHits) hits.clear();
    }
    // The sign tells which list follows: three hits give 3, two health entries give -2. One list
    // must be empty, or the difference fits neither. When reading, the received number replaces
    // it.
    int count = static_cast<int>(hits.size()) - static_cast<int>(health.size());
    fields.SignedByte(count);
    if (count > MostHits) fields.Drop();
    fields.Entries(hits, std::max(count, 0), [&](Hit &hit) {
        fields.Byte(hit.target);
        fields.Tenths(hit.point.x);
        fields.Tenths(hit.point.y);
        fields.Tenths(hit.point.z);
    });
    fields.Entries(health, std::max(-count, 0), [&](PlayerHealthEntry &entry) { entry.Fields(fields); });
}

void KillMessage::Fields(MessageFields &fields) {
    fields.Byte(killer);
    fields.Byte(weapon);
    fields.Byte(victim);
}

void PlayerHealthMessage::Fields(MessageFields &fields) {
    fields.Time(time);
    fields.SignedByte(cause);
    fields.List(players, [&](PlayerHealthEntry &entry) { entry.Fields(fields); });
}

void WeaponsDataMessage::Fields(MessageFields &fields) {
    int robberCount = static_cast<int>(robbers.size()), copCount = static_cast<int>(cops.size());
    const auto entry = [&](Entry &one) {
        fields.Byte(one.weapon);
        fields.Int(one.value);
    };
    // Both counts precede both lists, so neither list carries its own.
    fields.Byte(robberCount);
    fields.Byte(copCount);
    fields.Entries(robbers, robberCount, entry);
    fields.Entries(cops, copCount, entry);
}

void GrenadeThrowMessage::Fields(MessageFields &fields) {
    fields.Byte(thrower);
    fields.Byte(grenadeId);
    fields.Byte(kind);
    fields.Byte(hold);
    fields.Vector(start);
}

void GrenadeConfirmationMessage::Fields(MessageFields &fields) {
    fields.Byte(kind);
    if (kind < explosion::Grenade || kind > explosion::AtAPlace) fields.Drop();
    if (kind != explosion::AtAPlace) {
        fields.Byte(owner);
        fields.Byte(grenadeId);
    }
    fields.List(targetKinds, [&](int &target) { fields.Byte(target); });
    // No count of its own: the ids pair with the kinds by place, so both lists must be equally
    // long and the kinds come first.
    fields.Entries(targetIds, static_cast<int>(targetKinds.size()), [&](int &target) { fields.Byte(target); });
    fields.Flag(hasPosition);
    if (hasPosition) fields.Vector(position);
}

void GrenadeExplosionMessage::Fields(MessageFields &fields) {
    fields.Byte(kind);
    fields.Time(time);
    fields.Byte(owner);
    // Unlike in the confirmation, the owner travels for every kind; only the grenade's number
    // depends on it.
    if (kind == explosion::Grenade || kind == explosion::StunGrenade) fields.Byte(grenadeId);
    fields.List(health, [&](PlayerHealthEntry &entry) { entry.Fields(fields); });
    fields.Flag(hasPosition);
    if (hasPosition) fields.Vector(position);
}

}
