#pragma once

#include "content/tour/tour.h"

namespace game {
class VehicleInfo;
}
namespace content::city {
struct Spot;
}

/// The way to where a station plays.
namespace content {

constexpr engine::Vec3 BusyCorner{166.3f, 4.2f, 262.6f}; // where one meets anybody sooner or later

bool Loading();
bool InMenu();
bool InCity();

void ToSettings(Tour &tour, const char *tab);             // from the menu's home page
void GoHome(Tour &tour);                                  // to the menu's first page
void BeginAnew(Tour &tour, const char *team = "Robbers"); // a new game with empty hands, whatever was played before
void BeInCity(Tour &tour);                                // a new game unless one goes on
void Appear(Tour &tour, engine::Vec3 place, engine::Vec3 angles); // begins the next life there: the middle of the body

void LookAt(engine::Vec3 point); // turns and tilts the player's head at once
void TakeWheel(Tour &tour, game::VehicleInfo &vehicle); // by the real button, from beside the driver's door

engine::Vec3 OnGround(engine::Vec2 place); // of the city

/// Before a house's door: the middle of whoever stands there and looks at it.
city::Spot BeforeHouse(int house, std::size_t door = 0, float metres = 0.9f);
void ComeToHouse(Tour &tour, int house, std::size_t door = 0);
void AwaitHouse(Tour &tour, int house); // until it is built behind the door before which he stands

/// Through the lobby of an online game, into the city as whom it offers first. Tests and benchmarks go the same way.
void PassLobby(Tour &tour, const char *side = "robbers");

/// Lets time go by until cars and people are before those eyes, or hardly more will come.
void AwaitStreetLife(Tour &tour, engine::Vec3 eye, float yaw);

/// A stretch of street, seen from its pavement.
struct Stretch {
    engine::Vec3 middle, along, aside;
    engine::Vec3 At(float forward, float right = 0) const; // on the ground
    float Heading() const { return engine::YawOf(engine::LookRotation(along)); }
};
Stretch StretchNear(engine::Vec3 place);

}
