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
    Last = TakesCandy
};
constexpr int CharacterChange = 420, AsksFriendship = -3, AcceptsFriendship = 1, Invites = 1, AcceptsInvitation = 2;
}

/// What the server tells or orders: a is the argument, v the first value, u the second.
namespace server_command {
enum Command : int {
    Account = 0,          // v account
    Disconnect = 1,       // a why
    PlayerLeft = 2,       // v player
    WeaponChanged = 3,    // a player, v weapon
    Reload = 4,           // a player, v rounds + 10 if some were left
    LeaveVehicle = 5,     //
    TimeOfDay = 6,        // v hour * 100, u speed * 1000
    FuelStation = 7,      // a 1 bill, 2 bill settled, 3 stop; v dollars
    Wanted = 8,           // a player, v seconds
    HeistMoney = 9,       // a percent or 100 + player, v the robbery's whole loot
    Progress = 10,        // a 1 drill, 2 C4, 3 hacking; v percent
    ShopAnswer = 11,      // a answer, v what was asked for
    SafeNotice = 12,      // a 1 needs a drill, 2 needs C4, 3 open
    ItemCount = 13,       // a 102 C4, 103 drills; v how many
    Escaped = 14,         //
    Participation = 15,   //
    Acknowledge = 16,     // wants client command 15
    OtherHolds = 17,      // v percent
    Tasered = 18,         // a player, v seconds * 10
    Friendship = 19,      // a player, v relation
    Revive = 20,          // a player, v seconds * 10 or a mark
    DrugsOver = 21,       //
    ConfirmGrenade = 22,  // a thrower, v grenade; wants message 21
    RewardAnswer = 23,    // a answer, v reward
    Drugged = 24,         // a player, v above 0: yes
    ShowVideo = 25,       //
    TeleportArrived = 26, //
    TakeAuthority = 27,   // a vehicle
    DisableMap = 28,      //
    Blocked = 29,         // a player, v relation
    AdminAnswer = 30,     // a 1 close, v page
    AdminMade = 31,       // a player
    AdminUnmade = 32,     // a player
    VehicleColor = 33,    // a colour, v vehicle
    SitInVehicle = 34,    // v vehicle
    VehicleDeleted = 35,  // a vehicle
    ClanGone = 36,        // v clan
    ClanLeft = 37,        // a 1 left, 0 failed
    ClanAnswer = 38,      // a 1 done
    ClanInvitation = 39,  // a player
    ClanKick = 40,        //
    ClanRank = 41,        //
    ReportAnswer = 42,    // a 1 sent, 2 not
    HouseLoot = 43,       // v dollars more
    HouseInterior = 44,   // a player, v house, -1 none
    SafeLoot = 45,        // a percent, v dollars in all
    PropertyOwners = 46,  // v number of the list
    Money = 47,           // a team + 1, v dollars
    Handcuffing = 48,     // a status
    Handcuffed = 49,      // a player, v 1 on
    HandcuffWarning = 50, //
    Fireworks = 51,       // a which, v begun seconds ago or a mark
    CandyRespawn = 52,    // a candy's type
    CandyReward = 53,     // v times the candy's reward
    CandyCountdown = 54,  // a seconds
    Last = CandyCountdown
};
}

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
