/*
 * Lays out the vehicle messages field by field. A MessageFields either reads or writes, so the
 * same lines serve both directions, and a change in their order or width changes the format for
 * both ends. Values handled early, such as kind and hasMoved, decide which fields follow.
 */
#include "multiplayer/protocol/vehicle_messages.h"

namespace game {

void VehicleListMessage::Fields(MessageFields &fields) {
    // Shared by both places of a vehicle, so they have one layout: height in tenths, angles in
    // whole degrees, the rest as full floats.
    const auto place = [&](Place &one) {
        fields.Float(one.position.x);
        fields.Tenths(one.position.y);
        fields.Float(one.position.z);
        fields.Degrees(one.angles.x);
        fields.Degrees(one.angles.y);
        fields.Degrees(one.angles.z);
    };
    fields.List(vehicles, [&](Entry &entry) {
        fields.Byte(entry.vehicle);
        place(entry.spawn);
        fields.Byte(entry.model);
        fields.SignedByte(entry.color);
        fields.Flag(entry.hasMoved);
        // When reading, the flag just read decides; without it, `now` keeps its zeros.
        if (entry.hasMoved) place(entry.now);
    });
    fields.Flag(spawnNow);
}

void VehicleActionMessage::Fields(MessageFields &fields) {
    fields.Byte(kind);
    if (kind == SeatLists) {
        fields.List(vehicles, [&](VehicleActionEntry &entry) {
            fields.Byte(entry.vehicle);
            fields.List(entry.seats, [&](std::uint8_t &player) { fields.Byte(player); });
        });
        return;
    }
    // The other kinds concern one vehicle. An empty list, as when reading into a new message, gets
    // a blank entry to fill; several entries are replaced by one blank.
    if (vehicles.size() != 1) vehicles.assign(1, {});
    VehicleActionEntry &entry = vehicles.front();
    fields.Byte(entry.vehicle);
    switch (kind) {
    case Enter:
    case Exit:
        fields.Byte(entry.player);
        fields.Byte(entry.seat);
        break;
    case State:
        fields.Byte(entry.authority);
        fields.Byte(entry.siren);
        fields.Rest(entry.seats, [&](std::uint8_t &player) { fields.Byte(player); });
        break;
    case Siren:
        fields.Byte(entry.siren);
        break;
    case Authority:
        fields.Byte(entry.authority);
        break;
    case Fuel:
        fields.Tenths(entry.fuel);
        break;
    default:
        // Kinds without a case, such as the initial 0 or 4, end here.
        fields.Drop();
    }
}

void FiretruckCannonMessage::Fields(MessageFields &fields) {
    fields.Time(time);
    fields.Byte(vehicle);
    fields.Tenths(turn);
    fields.Tenths(lift);
    fields.Flag(spraying);
}

}
