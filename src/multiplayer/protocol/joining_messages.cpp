/*
 * Describes the fields of the messages around joining and of the player lists that go with them.
 * Each Fields runs both ways: a writer takes the values out and a reader fills them in, in the
 * same order. Lists carry a count byte, borrow another list's count or run to the end of the
 * message, and such a rest has to come last.
 */
#include "multiplayer/protocol/joining_messages.h"

#include <algorithm>

namespace game {

void ServerCommandMessage::Fields(MessageFields &fields) {
    fields.Byte(command);
    fields.Byte(argument);
    // A lone 0 keeps the message at three bytes with its number; a reader finds nothing left and
    // puts the 0 back below.
    const bool single = values == std::vector<int>{0}; // need not be sent
    if (fields.Reading() || !single) fields.Rest(values, [&](int &value) { fields.Int(value); }, 4);
    if (values.empty()) values = {0};
}

void ClientCommandMessage::Fields(MessageFields &fields) {
    fields.Byte(command);
    fields.Byte(argument);
    // A 0 is left out, and its absence is read as 0.
    if (fields.Follows(value != 0))
        fields.Int(value);
    else
        value = 0;
}

void JoinRequestMessage::Fields(MessageFields &fields) {
    fields.UnsignedShort(joinNumber);
    fields.Int(clanId);
    fields.ShortText(userId);
    fields.ShortText(password);
}

void ServerInfoMessage::Fields(MessageFields &fields) {
    // With a block for each value, one that is too short cannot shift the values after it.
    const auto block = [&](auto form, auto &value) { fields.Block(true, [&] { (fields.*form)(value); }); };
    const auto byte = [&](auto &value) { fields.Block(true, [&] { fields.Byte(value); }); };
    const auto whole = [&](int &value) { fields.Block(true, [&] { fields.Int(value); }); };
    byte(playerNumber);
    whole(accountId);
    block(&MessageFields::Float, serverInfo.gameTime);
    whole(serverInfo.msTimestamp);
    block(&MessageFields::Float, serverInfo.gameTimeSpeed);
    block(&MessageFields::Flag, serverInfo.allowRewardedAds);
    byte(serverInfo.playerMoveType);
    block(&MessageFields::Flag, serverInfo.clansOnly);
    whole(serverInfo.property_owners_updates);
    byte(serverInfo.serverType);
    byte(serverInfo.gameMode);
    byte(serverInfo.deathmatchType);
    byte(serverInfo.heistsMode);
    byte(serverInfo.muteChatMode);
    block(&MessageFields::Flag, serverInfo.teamBalance);
    block(&MessageFields::Flag, serverInfo.hideNicknames);
    block(&MessageFields::Flag, serverInfo.hidePlayersMapIcon);
    block(&MessageFields::Flag, serverInfo.disablePlayerTracking);
    whole(serverInfo.index);
    // The text ends with its block. An empty name goes out as length 1 and a 0, because a patient
    // reader skips a length of 0 and would take the password's block for the name.
    block(&MessageFields::TextRest, serverInfo.gameName);
    block(&MessageFields::TextRest, serverInfo.gamePassword);
    block(&MessageFields::Flag, serverInfo.disableVehicleRespawn);
}

void MPPlayerInfo::Fields(MessageFields &fields) {
    using Field = MPPlayerInfoField;
    fields.Byte(connId);
    // Nothing on the wire marks an absent field, so both sides must get the same answers from
    // HasChange, or all that follows is shifted.
    fields.UnsignedShort(changes);
    if (HasChange(Field::playerName)) fields.ShortText(playerName);
    if (HasChange(Field::playerTeam)) fields.SignedByte(playerTeam);
    if (HasChange(Field::playerCharacter)) {
        fields.SignedByte(playerCharacter);
        // The character's number is also the count of its data bytes: 3 brings three, -1 none. A
        // writer needs at least that many in the list.
        fields.Entries(playerCharacterData, std::max(playerCharacter, 0), [&](int &value) { fields.Byte(value); });
    }
    if (HasChange(Field::playerLevel)) fields.Short(playerLevel);
    if (HasChange(Field::playerWanted)) fields.Short(playerWanted);
    if (HasChange(Field::isSpawned)) fields.SignedByte(isSpawned);
    if (HasChange(Field::levelBadges)) fields.SignedByte(levelBadges);
    if (HasChange(Field::playerClan)) fields.Int(playerClan);
    if (HasChange(Field::isFriend)) fields.SignedByte(isFriend);
    if (HasChange(Field::isAdmin)) fields.SignedByte(isAdmin);
}

void PlayerInfoListMessage::Fields(MessageFields &fields) {
    fields.List(players, [&](MPPlayerInfo &player) { player.Fields(fields); });
}

void PlayerStatusListMessage::Fields(MessageFields &fields) {
    fields.List(players, [&](PlayerStatusEntry &entry) {
        for (int *value :
            {&entry.player, &entry.health, &entry.armour, &entry.weapon, &entry.drugged, &entry.handcuffed})
            fields.Byte(*value);
    });
}

void HeistMoneyListMessage::Fields(MessageFields &fields) {
    bool nobody = false;
    fields.Rest(players, [&](Entry &entry) {
        fields.Byte(entry.player);
        nobody = entry.player == 0; // says that nobody carries anything, whatever came before
        nobody ? fields.SkipRest() : fields.Float(entry.money);
    });
    // The reader has already added an entry for the 0, and clearing removes that too: player 3,
    // its money and a 0 give an empty list.
    if (nobody) players.clear();
}

void PingListMessage::Fields(MessageFields &fields) {
    fields.Byte(probe);
    fields.List(players, [&](int &player) { fields.Byte(player); });
    // The pings have no count of their own and pair with the players by index, so a writer needs
    // one for each player.
    fields.Entries(pings, static_cast<int>(players.size()), [&](int &ping) { fields.UnsignedShort(ping); });
}

void ClientReportMessage::Fields(MessageFields &fields) {
    fields.Byte(kind);
    fields.PlainRest(text, 88);
}

}
