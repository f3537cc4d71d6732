#pragma once

namespace game {

/// What a client tells the server. The comment names argument and value. The compiler lists who lacks a new one.
namespace client_command {
enum Command : int {
    HoldsWeapon = 1,       // 0, weapon
    SeesCharacter = 2,     // player
    Reloaded = 3,          // 0, rounds + 10 if some were left
    UsesObject = 4,        // new state, object
    SeesVehicle = 5,       // vehicle
    LosesVehicle = 6,      // vehicle
    WantsFuel = 7,         // station
    FuelBill = 8,          // 1 pays, 2 does not
    Leaves = 9,            //
    MovesDoor = 10,        // new status, door
    Crew = 11,             // 1 joins, 2 leaves; robbery
    JewelryStore = 12,     // case, piece
    Buys = 13,             // 1 rounds or item, 2 weapon; which
    EmptiesFuelCan = 14,   // 1
    Acknowledges = 15,     //
    StartsHolding = 16,    // what the button does
    StopsHolding = 17,     // the same
    Friendship = 18,       // player, -3 asks or 1 accepts
    WaitsForRevive = 19,   //
    Revived = 20,          // 0, player
    WatchShop = 21,        // case, watch
    ClaimsReward = 22,     // reward
    WantsVideo = 23,       // 1
    WatchedVideo = 24,     // 1, result
    Blocks = 25,           // player, flags
    MakesAdmin = 26,       // player
    UnmakesAdmin = 27,     // player
    LiftsBan = 28,         // ban number
    PaintsVehicle = 29,    // colour, vehicle
    RemovesVehicle = 30,   // vehicle
    ClanInvitation = 31,   // player, 1 invites or 2 accepts
    ClanPromotes = 32,     // player, new rank
    ClanDemotes = 33,      // player, new rank
    ClanKicks = 34,        // player
    LeavesClan = 35,       //
    HouseInterior = 36,    // 1 enters, 2 leaves; house
    StealsLoot = 37,       // house, place
    CollectsSafe = 38,     // house, safe
    WantsHouse = 39,       // house
    BuysFireworks = 40,    // fireworks
    Uncuffs = 41,          // player
    WantsFireworks = 42,   // fireworks
    ChangedCharacter = 43, // 0, 420
    WantsCandy = 44,       //
    TakesCandy = 45,       // candy
};
constexpr int CharacterChange = 420, AsksFriendship = -3, AcceptsFriendship = 1, Invites = 1, AcceptsInvitation = 2;
}

}
