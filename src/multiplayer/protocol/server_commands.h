#pragma once

namespace game {

/// What the server tells or orders: a is the argument, v the first value, u the second. Each has an `Obeys`.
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
    End
};
}

}
