#pragma once

namespace game {

/// Pages of the administration panel. Each waits for the answer to its last order.
namespace admin_page {
enum : int {
    GameSettings,
    Admins,
    KickBan,
    Banned,
    TimeWeather,
    SpawnVehicle,
    VehicleColor,
    DeleteVehicle,
    Teleport,
    MovieCamera,
    Count
};
}

}
