/*
 * Packs moving players, vehicles and objects into one message of limited size. A sender calls
 * Clear, then the Add functions, which return false when a record does not fit, and Serialize
 * last; length keeps the size the message will have. The records are overwritten in place, and
 * only those below each count belong to the message. Reading goes through the same Describe
 * functions as writing.
 */
#include "multiplayer/protocol/positions_update_message.h"

namespace game {

// The bytes that the Describe functions write for one record. Reserve relies on them, so both must
// change together. A player takes 1 + 4 + 2 + 4 + 2 + 2 + 1 + 1 + 1 = 18, a full vehicle 12 + 28 +
// 2 + 3 = 45.
constexpr int PlayerBytes = 18, CompressedBytes = 21, VehicleBytes = PositionsUpdateMessage::LongestRecord, ObjectBytes = 21;

PositionsUpdateMessage::PositionsUpdateMessage(int playerSlots)
    : NetMsg(Number), players(static_cast<std::size_t>(playerSlots)) {}

PositionsUpdateMessage &PositionsUpdateMessage::Clear() {
    playerCount = vehicleCount = objectCount = 0;
    length = Header;
    return *this;
}

bool PositionsUpdateMessage::Reserve(int bytes) {
    // With players alone, 56 take 4 + 56 * 18 = 1012 bytes, and a 57th would need 1030, more than
    // the 1024.
    if (length + bytes > Longest) return false;
    length += bytes;
    return true;
}

template <class T> static bool Add(std::vector<T> &records, int &count, const T &record, bool fits) {
    if (!fits) return false;
    records[static_cast<std::size_t>(count++)] = record;
    return true;
}

bool PositionsUpdateMessage::AddPlayer(const PlayerPositionInfo &record) {
    // The free slot is tested first, as Reserve already counts the bytes and a refused record must
    // not use any up.
    return playerCount < static_cast<int>(players.size()) && Add(players, playerCount, record, Reserve(PlayerBytes));
}

bool PositionsUpdateMessage::AddVehicle(const VehiclePositionInfo &record) {
    return vehicleCount < static_cast<int>(vehicles.size()) &&
           Add(vehicles, vehicleCount, record, Reserve(record.compressed ? CompressedBytes : VehicleBytes));
}

bool PositionsUpdateMessage::AddObject(const ObjectPositionInfo &record) {
    return objectCount < static_cast<int>(objects.size()) && Add(objects, objectCount, record, Reserve(ObjectBytes));
}

static void Describe(MessageFields &fields, PlayerPositionInfo &player) {
    fields.Byte(player.forPlayer);
    fields.Float(player.position.x);
    fields.Hundredths(player.position.y);
    fields.Float(player.position.z);
    fields.Tenths(player.rotation);
    fields.NearestTime(player.timestamp);
    fields.SignedByte(player.aim);
    fields.Byte(player.movementType);
    fields.Byte(player.otherAnimation);
}

static void Describe(MessageFields &fields, VehiclePositionInfo &vehicle) {
    fields.Byte(vehicle.forVehicle);
    // Has to come before the parts that depend on it, as it chooses between the two forms.
    fields.Byte(vehicle.compressed);
    fields.Float(vehicle.position.x);
    fields.Hundredths(vehicle.position.y);
    fields.Float(vehicle.position.z);
    if (vehicle.compressed) {
        fields.Tenths(vehicle.angles.x);
        fields.Tenths(vehicle.angles.y);
        fields.Tenths(vehicle.angles.z);
        // Fills in rotation here too, so it is valid in both forms. The speeds and revs are not
        // sent and keep what the reused record held.
        if (fields.Reading()) vehicle.rotation = engine::FromAngles(vehicle.angles);
    } else {
        fields.Float(vehicle.rotation.x);
        fields.Float(vehicle.rotation.y);
        fields.Float(vehicle.rotation.z);
        fields.Float(vehicle.rotation.w);
        for (engine::Vec3 *speed : {&vehicle.velocity, &vehicle.avelocity}) {
            fields.Hundredths(speed->x);
            fields.Hundredths(speed->y);
            fields.Hundredths(speed->z);
        }
        fields.Revs(vehicle.revs);
    }
    fields.Time(vehicle.timestamp);
    fields.Byte(vehicle.actions);
}

static void Describe(MessageFields &fields, ObjectPositionInfo &object) {
    fields.Byte(object.kind);
    fields.Byte(object.objectId);
    fields.Byte(object.ownerId);
    fields.Float(object.position.x);
    fields.Hundredths(object.position.y);
    fields.Float(object.position.z);
    fields.Degrees(object.rotation.x);
    fields.Degrees(object.rotation.y);
    fields.Degrees(object.rotation.z);
    fields.Time(object.timestamp);
}

void PositionsUpdateMessage::Fields(MessageFields &fields) {
    fields.Byte(playerCount);
    fields.Byte(vehicleCount);
    fields.Byte(objectCount);
    const auto each = [&](auto &records, int &count) {
        if (count > static_cast<int>(records.size())) {
            // A count byte can go up to 255, beyond the records that exist. Drop stops the
            // reading, and the 0 keeps later loops over the count inside the list.
            fields.Drop();
            count = 0;
        }
        for (int i = 0; i < count && fields.Good(); i++)
            Describe(fields, records[static_cast<std::size_t>(i)]);
    };
    each(players, playerCount);
    each(vehicles, vehicleCount);
    each(objects, objectCount);
}

}
