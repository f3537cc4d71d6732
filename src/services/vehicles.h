#pragma once

#include "engine/math.h"
#include "services/subject.h"

#include <array>
#include <map>
#include <optional>

namespace game {
class FiretruckCannonMessage;
class MPVehicleInfo;
class VehicleActionMessage;
struct VehiclePositionInfo;
}

namespace services {

/// Seats, who moves a vehicle, fuel and its bills, and the way back to its place.
/// `MPVehicleInfo::authority` holds the number of who moves it and tells where it is.
class Vehicles : public Subject {
public:
    using Subject::Subject;
    void OnFrame() override;
    void OnJoined(Guest &guest) override;
    void OnSpawned(Guest &guest) override;
    void OnGone(Guest &guest) override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;

    void OnAction(Guest &from, const game::VehicleActionMessage &message);
    void OnWater(Guest &from, const game::FiretruckCannonMessage &message);
    /// What others are to hear of it, if he may move it.
    std::optional<game::VehiclePositionInfo> OnPlace(Guest &from, const game::VehiclePositionInfo &record);

    int Add(int model, engine::Vec3 position, float heading); // its number, -1: there is no room
    void Remove(int number);                                  // and everybody gets out
    void LeaveSeat(Guest &guest);

private:
    struct State {
        double empty = 0;   // since, game time
        double returns = 0; // when it stands at its place again; 0: it does not vanish
        float toldFuel = 60;
    };
    struct Bill {
        int station = -1;
        float dollars = 0;
        bool filling = false;
    };
    void TellVehicles(const Guest &to, int only = -1);
    void TellState(const Guest &to, const game::MPVehicleInfo &vehicle);
    void TellFuel(int number);
    void Enter(Guest &from, int number, int seat);
    void MovedBy(int number, int player);
    void LendParked(const Guest &driver, engine::Vec3 place);
    void Burn(int number, float seconds);
    void Return(int number);
    void Fill(Guest &guest, Bill &bill, float seconds);

    std::map<int, State> states;
    std::map<int, Bill> bills; // by player
    double lastSecond = 0;
};

}
