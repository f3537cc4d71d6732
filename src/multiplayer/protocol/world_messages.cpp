/*
 * Lays out the messages about objects, robberies, offers and events in the world. Most go through
 * a MessageFields, whose one sequence of calls both reads and writes. The list of houses needs the
 * layouts given to its constructor, because the message does not say how much each house holds.
 * The ping message stands apart and uses the engine's writer and reader directly.
 */
#include "multiplayer/protocol/world_messages.h"

#include "engine/transport.h"

namespace game {

void ObjectStatusListMessage::Fields(MessageFields &fields) {
    fields.List(objects, [&](Entry &entry) {
        fields.UnsignedShort(entry.object);
        fields.Int(entry.status);
    });
}

void ObjectStatusRequestMessage::Fields(MessageFields &fields) {
    fields.List(objects, [&](int &object) { fields.UnsignedShort(object); });
}

void HeistData::Fields(MessageFields &fields) {
    fields.Byte(heist);
    fields.Int(currentMoney);
    fields.Int(heistStep);
    fields.Float(sinceFinish);
    // Always five bytes, without a count, as the crew has a fixed size.
    for (std::uint8_t &player : crew)
        fields.Byte(player);
}

void HeistsUpdateMessage::Fields(MessageFields &fields) {
    fields.List(heists, [&](HeistData &heist) { fields.Block(false, [&] { heist.Fields(fields); }); });
}

void HouseHeistsDataMessage::Fields(MessageFields &fields) {
    // A house that is cut off or does not exist ends the list; those before it count.
    if (fields.Reading()) houses.clear();
    // No count is sent: a reader goes on while bytes are left, a writer while houses are.
    for (std::size_t i = 0; fields.Reading() ? fields.Left() > 0 : i < houses.size(); i++) {
        House house = fields.Reading() ? House() : houses[i];
        fields.Byte(house.house);
        // Without a layout the length of this house is unknown, so nothing behind it could be
        // found either.
        if (house.house >= static_cast<int>(layouts.size())) return;
        const Layout &layout = layouts[static_cast<std::size_t>(house.house)];
        // Two bytes for begun, one for each piece of loot, five for each safe (state and float).
        // With 3 pieces and 2 safes that is 2 + 3 + 10 = 15. Checked beforehand, so no half-read
        // house is added.
        if (fields.Reading() && fields.Left() < 2 + layout.loot + 5 * layout.safes) return;
        fields.Short(house.begun);
        fields.Entries(house.loot, layout.loot, [&](std::uint8_t &state) { fields.Byte(state); });
        fields.Entries(house.safes, layout.safes, [&](Safe &safe) {
            fields.Byte(safe.state);
            fields.Float(safe.money);
        });
        if (fields.Reading()) houses.push_back(std::move(house));
    }
}

void PropertyOfferMessage::Fields(MessageFields &fields) {
    fields.Byte(type);
    fields.Byte(property);
    fields.Int(offer);
}

void GrimReaperUpdateMsg::Fields(MessageFields &fields) {
    fields.Flag(active);
    fields.Float(position.x);
    fields.Hundredths(position.y);
    fields.Float(position.z);
    fields.Tenths(heading);
    fields.Byte(attack);
    fields.Byte(update);
    // Without a hit the message ends here, and the player is set to 0 so that none remains from an
    // earlier one.
    hasHit = fields.Follows(hasHit);
    hit.player = hasHit ? hit.player : 0;
    if (!hasHit) return;
    fields.Time(hitTime);
    hit.Fields(fields);
}

void CandySpawnMessage::Fields(MessageFields &fields) {
    fields.Byte(candy);
    fields.Byte(type);
    fields.Byte(place);
    fields.UnsignedShort(reward);
}

std::vector<std::uint8_t> PingServerMessage::Serialize() const {
    engine::MessageWriter writer;
    writer.Byte(OP).Int(value);
    return {writer.Data().begin(), writer.Data().end()};
}

bool PingServerMessage::Deserialize(std::span<const std::uint8_t> bytes) {
    engine::MessageReader reader(bytes);
    OP = reader.Byte();
    value = reader.Int();
    // The members are already overwritten when this fails, so use them only after true. Numbers
    // outside 37 to 40 are refused.
    return reader.Good() && OP >= Hello && OP <= Result;
}

}
