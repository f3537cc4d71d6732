/*
 * Turns what the local player does into messages for the server. Small commands pack three numbers
 * into a ClientCommandMessage, mostly through SendClientMessage, while larger ones fill a message
 * type of their own; both end in Send, which serializes and hands the bytes to SendBytes with a
 * channel. Friend, block and clan calls also write the expected result into the local player data,
 * and that mark is what stops a repeated request. Shop and reward questions hold a PendingRequest
 * until an answer handler here, or the next question after the time limit, empties it. Object
 * status questions are only collected by RequestMPObjectStatus and leave when
 * SendObjectStatusRequest runs.
 */
#include "multiplayer/mp_client.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/object.h"
#include "engine/time.h"
#include "menu/hold_to_load.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/combat_messages.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/protocol/vehicle_messages.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "ui/players_dialogs.h"
#include "weapons/grenade.h"

#include <algorithm>

namespace game {

namespace {
// A question aged exactly this long still counts as waiting, because MayAsk compares with <=.
constexpr float AnswerWithin = 10; // seconds
// Both outcomes arrive under this one name: with a byte it is the server's answer, without a value
// the question failed.
constexpr const char *Response = "OnMPResponse";

// Keeps the low eight bits, so 256 would become 0. It also turns enums, flags and ints into the
// one-byte type that the admin orders below put in their value lists.
template <class T> std::uint8_t Byte(T value) { return static_cast<std::uint8_t>(value); }

// Types other than these two give 0, and the throw message is still sent with that kind.
int KindOf(const Grenade &grenade) {
    return grenade.grenadeType == GrenadeType::Grenade       ? explosion::Grenade
           : grenade.grenadeType == GrenadeType::StunGrenade ? explosion::StunGrenade
                                                             : 0;
}

// The values carry no names, so their position in the list is their meaning; inserting or swapping
// one changes what the following ones say.
AdminCommandMessage Order(int command, std::vector<DnmValue> values) {
    AdminCommandMessage message(command);
    message.data.values = std::move(values);
    return message;
}

// Fills a vehicle list with exactly one entry. Seat and siren stay 0 for actions that don't use
// them, as with Exit.
VehicleActionMessage Action(int kind, int vehicleNumber, int seat = 0, int siren = 0) {
    VehicleActionMessage message;
    message.kind = kind;
    message.vehicles.resize(1);
    message.vehicles.front().vehicle = vehicleNumber;
    message.vehicles.front().seat = seat;
    message.vehicles.front().siren = siren;
    return message;
}

// Null when the vehicle has no multiplayer identity, or an identity without a record. The pointer
// is borrowed from the identity, so use it at once and don't keep it.
const MPVehicleInfo *RecordOf(const VehicleInfo &vehicle) {
    return vehicle.mpVehicleIdentity ? vehicle.mpVehicleIdentity->mpVehicleInfo.get() : nullptr;
}

}

// Calls that name no channel take the default from the class declaration.
void MPClient::Send(const NetMsg &message, int channel) { SendBytes(message.Serialize(), channel); }

// What argument and value mean depends on the command. Doors put the object in value, while stolen
// loot puts the house in argument, so check the order for each command before copying a call.
void MPClient::SendClientMessage(int command, int argument, int value) {
    Send(ClientCommandMessage(command, argument, value));
}

// The player himself

void MPClient::UpdateMyPlayerInfo(int playerNumber) {
    // With -1 the number stays as it is and only changed fields are gathered. Any other number is
    // stored and listed first, since myPlayerData() and myPlayerInfo() below are asked without
    // one.
    if (playerNumber != -1) {
        myPlayerId = playerNumber;
        playersList->AddPlayer(playerNumber);
        myPlayerData().fullyConnected = true;
    }
    MPPlayerInfo *mine = myPlayerInfo();
    if (!mine) return;
    MPPlayerInfo changes(0); // the server knows who sends
    PlayerData *progress = PlayerData::Instance.Get();
    GameController *controller = GameController::Instance.Get();
    // Copies and marks a field only where it differs from the player's own record. With a recorded
    // team of 1, a chosen team of 1 marks nothing, while 2 goes into changes and sets the
    // playerTeam bit.
    const auto update = [&](auto MPPlayerInfo::*field, const auto &value, MPPlayerInfoField bit) {
        if (mine->*field == value) return;
        changes.*field = value;
        changes.MarkChanged(bit);
    };
    if (progress) update(&MPPlayerInfo::playerName, progress->GetMultiplayerName(), MPPlayerInfoField::playerName);
    // Without a controller the team becomes -1, and that is compared and sent like any other team.
    const int team = controller ? controller->tmpTeam : -1;
    update(&MPPlayerInfo::playerTeam, team, MPPlayerInfoField::playerTeam);
    if (controller && progress && mine->playerCharacter != controller->tmpCharacter) {
        // One's own characters come first in the choice, ready-made ones after them, as negative numbers.
        const int chosen = controller->tmpCharacter;
        // With two custom characters, choices 0 and 1 send their own data, and tmpCharacter then
        // takes the number returned for them. A choice of 5 becomes -5.
        if (chosen >= 0 && chosen < progress->CustomCharactersCount(team)) {
            changes.playerCharacterData = progress->GetCustomCharacterData(team, chosen);
            controller->tmpCharacter = progress->GetCustomCharacterDataCount(team, chosen);
        } else if (chosen != -1) {
            // Taking the absolute value first lets an already negative choice pass unchanged: -5
            // stays -5 instead of flipping back to 5.
            controller->tmpCharacter = -std::abs(chosen);
        }
        // tmpCharacter and the record get the same number, otherwise the comparison above would
        // see a new character on the next call.
        changes.playerCharacter = controller->tmpCharacter;
        changes.MarkChanged(MPPlayerInfoField::playerCharacter);
        SendClientMessage(client_command::ChangedCharacter, 0, client_command::CharacterChange);
    }
    const int spawned = Multiplayer::Instance && Multiplayer::Instance->isSpawned ? 1 : 0;
    update(&MPPlayerInfo::isSpawned, spawned, MPPlayerInfoField::isSpawned);
    const int badges = progress && progress->AchievementsCompleted(team) ? 1 : 0;
    update(&MPPlayerInfo::levelBadges, badges, MPPlayerInfoField::levelBadges);

    // The own record takes the changes too, so the next call compares against what was last sent
    // and doesn't mark the same fields again.
    mine->TakeChanges(changes);
    // The message goes out even when no field differed.
    PlayerInfoListMessage message;
    message.players = {changes};
    Send(message, OwnRecord);
}

// Talk

void MPClient::SendChatMessage(const std::string &text, int chat) {
    ChatMessage message;
    message.chat = chat;
    message.text = text;
    Send(message);
}

void MPClient::SendPrivateMessage(int playerNumber, const std::string &text) {
    PrivateMessage message;
    message.player = playerNumber;
    message.text = text;
    Send(message);
}

// The chat itself is not attached; includeChat is only a flag in the message.
void MPClient::SendPlayerReport(
    int playerNumber, const std::string &name, const std::string &reason, bool includeChat) {
    PlayerReportMessage message;
    message.player = playerNumber;
    message.name = name;
    message.reason = reason;
    message.includeChat = includeChat;
    Send(message);
}

// Friends and blocked players

void MPClient::SendFriendRequest(int playerNumber) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    // Only a player with no relation yet can be asked, so a friendship, a block or a request
    // already under way is not overwritten. RequestSent below makes a second press do nothing.
    if (!player.connected || player.isFriend != relation::None) return;
    SendClientMessage(client_command::Friendship, playerNumber, client_command::AsksFriendship);
    player.isFriend = relation::RequestSent;
}

void MPClient::SendFriendRequestResponse(int playerNumber, bool accept) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    if (player.connected && player.isFriend == relation::RequestReceived) {
        // Declining is purely local: the relation goes back to None and the server gets no
        // message.
        if (accept) SendClientMessage(client_command::Friendship, playerNumber, client_command::AcceptsFriendship);
        player.isFriend = accept ? relation::AcceptanceSent : relation::None;
    }
    // Runs even when no request was open, so the notifications are refreshed after each response.
    Tell(&PlayersDialogs::UpdateMiniNotifications);
}

void MPClient::SendBlockRequest(int playerNumber, int flags) {
    MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    // Unlike a friend request, a block replaces whatever relation there was, friendship included.
    // Only a block already sent stops it.
    if (!player.connected || player.isFriend == relation::BlockSent) return;
    SendClientMessage(client_command::Blocks, playerNumber, flags);
    player.isFriend = relation::BlockSent;
}

// Things of the world

void MPClient::SendDoorCommand(int objectId, int status) {
    SendClientMessage(client_command::MovesDoor, status, objectId);
}

void MPClient::SendInteractableCommand(int objectId, int state) {
    SendClientMessage(client_command::UsesObject, state, objectId);
}

/// Pieces of the city appear many at a time, so they ask together, half a second after the last.
void MPClient::RequestMPObjectStatus(int objectId) {
    // Each call restarts the wait by renewing the time. Repeated ids are kept and asked for again.
    objectStatusRequest.push_back(objectId);
    objectStatusRequestTime = Time::Now();
}

void MPClient::SendObjectStatusRequest() {
    // Splits the list into messages of at most Most ids. If Most were 50, then 120 waiting ids
    // would leave as 50, 50 and 20; an empty list sends nothing.
    for (std::size_t at = 0; at < objectStatusRequest.size(); at += ObjectStatusRequestMessage::Most) {
        const auto first = objectStatusRequest.begin() + static_cast<std::ptrdiff_t>(at);
        const std::size_t count =
            std::min<std::size_t>(ObjectStatusRequestMessage::Most, objectStatusRequest.size() - at);
        ObjectStatusRequestMessage message;
        message.objects.assign(first, first + static_cast<std::ptrdiff_t>(count));
        Send(message);
    }
    // Must come after the loop, because first points into this list. Each message already holds
    // its own copy of the ids.
    objectStatusRequest.clear();
}

void MPClient::SendHouseInteriorChange(int house, bool entered) {
    // Entering is 1 and leaving is 2, so 0 is not used for either.
    Send(ClientCommandMessage(client_command::HouseInterior, entered ? 1 : 2, house), House);
}

void MPClient::SendHouseLootStealCommand(int house, int place) {
    SendClientMessage(client_command::StealsLoot, house, place);
}

void MPClient::SendHouseSafeCollectCommand(int house, int safe) {
    // Takes the Unreliable channel, unlike the loot command above, and nothing here repeats it.
    Send(ClientCommandMessage(client_command::CollectsSafe, house, safe), Unreliable);
}

void MPClient::RequestHouseHeistUpdate(int house) { SendClientMessage(client_command::WantsHouse, house, 0); }

void MPClient::SendPropertyOffer(int type, int property, int amount) {
    PropertyOfferMessage message;
    message.type = type;
    message.property = property;
    message.offer = amount;
    Send(message);
}

void MPClient::SendFireworksBuyCommand(int fireworks) {
    SendClientMessage(client_command::BuysFireworks, fireworks, 0);
}
void MPClient::SendFireworksUpdateRequest(int fireworks) {
    SendClientMessage(client_command::WantsFireworks, fireworks, 0);
}
// The command alone says everything; both numbers are fillers.
void MPClient::SendCandySpawnRequest() { SendClientMessage(client_command::WantsCandy, 0, 0); }
void MPClient::SendCandyPickupRequest(int candy) { SendClientMessage(client_command::TakesCandy, candy, 0); }

// Buttons that are held, and purchases

void MPClient::SetCurrentHoldToLoadScript(HoldToLoad *control) { currentHoldToLoad = control; }
void MPClient::SendOtherLoadingStartRequest(int kind) { SendClientMessage(client_command::StartsHolding, kind, 0); }
void MPClient::SendOtherLoadingStopRequest(int kind) { SendClientMessage(client_command::StopsHolding, kind, 0); }

/// One question at a time. One that was never answered fails when the next is asked.
static bool MayAsk(MPClient::PendingRequest &pending) {
    // For a question asked at second 100, another is refused up to second 110. At 111 the old
    // receiver is told of the failure and the new question may go.
    if (pending.receiver && Time::Now() - pending.time <= AnswerWithin) return false;
    // The exchange empties the slot before the old receiver hears of it, so no later answer can
    // reach that receiver for the expired question.
    if (SceneObject *receiver = std::exchange(pending.receiver, nullptr).Get()) receiver->Send(Response);
    return true;
}

static void AnswerRequest(MPClient::PendingRequest &pending, int value, int answer) {
    // An answer counts only for the value that was asked. While 7 is waiting, an answer for 5
    // finds no receiver and 7 goes on waiting.
    SceneObject *receiver = pending.value == value ? pending.receiver.Get() : nullptr;
    if (!receiver) return;
    // Freed before the receiver is told, so it may ask its next question from within its handler.
    // Clearing afterwards would wipe out that new question.
    pending.receiver = nullptr;
    receiver->Send(Response, static_cast<std::uint8_t>(answer));
}

// The server sends the answer first and the value second, the reverse of what AnswerRequest takes.
// Client() is looked up only when an answer arrives, not when this object is constructed.
const Obeys shopAnswer(
    server_command::ShopAnswer, [](int answer, int value) { AnswerRequest(Client().shopRequest, value, answer); });
const Obeys rewardAnswer(
    server_command::RewardAnswer, [](int answer, int value) { AnswerRequest(Client().rewardRequest, value, answer); });

// False means nothing was sent and this receiver will get no response. The answer is matched by
// value alone; kind is not remembered.
bool MPClient::SendWeaponShopCommand(int kind, int value, SceneObject &receiver) {
    if (!MayAsk(shopRequest)) return false;
    SendClientMessage(client_command::Buys, kind, value);
    shopRequest = {receiver, value, Time::Now()};
    return true;
}

// The reward travels as the argument with a value of 0, yet it is stored as the pending value,
// because the answer brings it back in that place.
bool MPClient::SendRewardsClaim(int reward, SceneObject &receiver) {
    if (!MayAsk(rewardRequest)) return false;
    SendClientMessage(client_command::ClaimsReward, reward, 0);
    rewardRequest = {receiver, reward, Time::Now()};
    return true;
}

// Weapons

void MPClient::SendWeaponsData(const std::vector<int> &changes) {
    WeaponsDataMessage message;
    // The list is flat, three numbers to an entry: the team, then two for that team's list. Seven
    // numbers give two entries and the last one is ignored, as is an entry for another team.
    for (std::size_t i = 0; i + 2 < changes.size(); i += 3) {
        if (changes[i] == Number(Team::Robbers)) message.robbers.push_back({changes[i + 1], changes[i + 2]});
        if (changes[i] == Number(Team::Cops)) message.cops.push_back({changes[i + 1], changes[i + 2]});
    }
    Send(message, Unreliable);
}

void MPClient::SendWeaponChange(int weapon) {
    // Shares the OwnRecord channel with the player record sent by UpdateMyPlayerInfo.
    Send(ClientCommandMessage(client_command::HoldsWeapon, 0, weapon), OwnRecord);
}

void MPClient::SendWeaponReload(int count, bool notEmpty) {
    // One number carries both facts: a count of 3 goes as 3, or as 13 when notEmpty is set. The
    // count has to stay below 10 for the two to be told apart.
    SendClientMessage(client_command::Reloaded, 0, count + (notEmpty ? 10 : 0));
}

void MPClient::SendShootingInfo(
    bool firing, const std::vector<std::uint8_t> &hitPlayers, const std::vector<Vec3> &hitPoints, bool reliable) {
    ShootingInfoMessage message;
    message.firing = firing;
    message.time = currentLocalTime;
    // Pairs players with points by position and stops at the shorter list, so three players and
    // two points give two hits. With no hits the message still reports firing.
    for (std::size_t i = 0; i < std::min(hitPlayers.size(), hitPoints.size()); i++)
        message.hits.push_back({hitPlayers[i], hitPoints[i]});
    Send(message, reliable ? Reliable : Unreliable);
}

void MPClient::SendGrenadeThrowInfo(Grenade &grenade) {
    GrenadeThrowMessage message;
    message.thrower = myPlayerId;
    message.grenadeId = Grenade::GetNewGrenadeId();
    message.kind = KindOf(grenade);
    message.start = grenade.Position();
    // The grenade gets the same number as the message, and gets it before it joins the list of
    // grenades to sync.
    grenade.SetMultiplayerId(message.grenadeId, myPlayerId);
    Send(message);
    // It stays in this list until StopSyncingGrenade takes it out.
    if (clientPositionsUpdate) clientPositionsUpdate->grenadesToSync.emplace_back(grenade);
}

void MPClient::StopSyncingGrenade(Grenade &grenade) {
    // Removes every entry for this grenade; a grenade that isn't listed changes nothing.
    if (clientPositionsUpdate) std::erase(clientPositionsUpdate->grenadesToSync, Ref<Grenade>(grenade));
}

void MPClient::SendPlayerTakeDamage() {
    const GameManager *manager = GameManager::Instance.Get();
    const CharacterInfo *player = manager ? manager->playerCharacterInfo.Get() : nullptr;
    if (!player || !player->health) return;
    PlayerHealthMessage message;
    message.time = currentLocalTime;
    message.cause = PlayerHealthMessage::OwnReport;
    // Limits to 0 to 255 first, then drops the fraction: 87.9 becomes 87, -4 becomes 0, 300
    // becomes 255 and 0.4 already reads as 0.
    const auto whole = [](float value) { return static_cast<int>(std::clamp(value, 0.0f, 255.0f)); };
    // The entry carries 0 in place of myPlayerId, with OwnReport as the cause telling whose health
    // it is.
    message.players = {{0, whole(player->health->GetHealth()), whole(player->health->GetArmour())}};
    Send(message, Health);
}

void MPClient::SendUncuffCommand(int playerNumber) { SendClientMessage(client_command::Uncuffs, playerNumber, 0); }

// Vehicles

void MPClient::SendPositionsUpdate() { Send(*positionsWriteMessage, Unreliable); }

void MPClient::OnPlayerEnterVehicle(VehicleInfo &vehicle, int seat) {
    // The server is told the record's vehicleId; a vehicle without a record is entered without any
    // message.
    if (const MPVehicleInfo *record = RecordOf(vehicle))
        Send(Action(VehicleActionMessage::Enter, record->vehicleId, seat), Vehicle);
}

void MPClient::OnPlayerExitVehicle(VehicleInfo &vehicle) {
    if (const MPVehicleInfo *record = RecordOf(vehicle))
        Send(Action(VehicleActionMessage::Exit, record->vehicleId), Vehicle);
}

void MPClient::SendVehicleSirenChange(int vehicleNumber, int status) {
    const auto vehicle = vehiclesList->GetVehicleInfo(vehicleNumber);
    // Only a client whose authority over the vehicle is 1 may report its siren; an unknown vehicle
    // is ignored too.
    if (vehicle && vehicle->authority() == 1)
        Send(Action(VehicleActionMessage::Siren, vehicleNumber, 0, status), Vehicle);
}

void MPClient::SendFiretruckCannonUpdate(float turn, float lift, bool spraying) {
    FiretruckCannonMessage message;
    message.time = currentLocalTime;
    message.turn = turn;
    message.lift = lift;
    message.spraying = spraying;
    Send(message, Unreliable);
}

// Clans

void MPClient::SendClanInvitation(int playerNumber) {
    MPPlayerInfo *player = playersList->GetPlayerInfo(playerNumber);
    // Needs a clan of one's own and a player without one. Setting playerClan to -1 below makes a
    // second invitation fail this same test.
    if (myClanInfo->clanId < 1 || !player || player->playerClan != 0) return;
    SendClientMessage(client_command::ClanInvitation, playerNumber, client_command::Invites);
    player->playerClan = -1;
}

void MPClient::SendClanInviteResponse(int playerNumber, bool accept) {
    // Each inviter has a bit in clanInvites. With invites 0110 and an open bit of 0010, answering
    // leaves 0100. Declining only clears the bit and sends nothing.
    const std::uint32_t open = MPPlayerData::InviteBit(playerNumber);
    if (myPlayerData().clanInvites & open) {
        if (accept) SendClientMessage(client_command::ClanInvitation, playerNumber, client_command::AcceptsInvitation);
        myPlayerData().clanInvites &= ~open;
    }
    Tell(&PlayersDialogs::UpdateMiniNotifications);
}

/// One at a time; the answer makes room for the next.
bool MPClient::BeginClanAction(int action) {
    // The action is marked here before the caller sends it, so a second one is refused whatever
    // its kind until clanAction is None again.
    if (myClanInfo->clanId < 1 || myPlayerData().clanAction != clan_action::None) return false;
    myPlayerData().clanAction = action;
    return true;
}

void MPClient::SendClanLeaveRequest() {
    if (BeginClanAction(clan_action::Leaving)) SendClientMessage(client_command::LeavesClan, 0, 0);
}

void MPClient::SendClanPromoteAction(int playerNumber, int rank) {
    if (BeginClanAction(clan_action::Promoting)) SendClientMessage(client_command::ClanPromotes, playerNumber, rank);
}

void MPClient::SendClanDemoteAction(int playerNumber, int rank) {
    if (BeginClanAction(clan_action::Demoting)) SendClientMessage(client_command::ClanDemotes, playerNumber, rank);
}

void MPClient::SendClanKickAction(int playerNumber, const std::string &reason) {
    if (!BeginClanAction(clan_action::Kicking)) return;
    // Without a reason the short command is enough; text needs an admin order. Both ways hold the
    // same Kicking mark.
    if (reason.empty())
        SendClientMessage(client_command::ClanKicks, playerNumber, 0);
    else
        Send(Order(AdminCommandMessage::ClanKick, {Byte(playerNumber), reason}));
}

// Administration

void MPClient::SendAdminGameSettings(const std::string &gameName, const std::string &password,
    DeathmatchType deathmatchType, bool teamBalance, HeistsMode heistsMode, bool hideNicknames, bool hidePlayersMapIcon,
    bool disablePlayerTracking, MuteChatMode muteChatMode, bool disableVehicleRespawn) {
    // The order here is not that of the parameters: muteChatMode moves ahead of the three hiding
    // and tracking flags.
    Send(Order(AdminCommandMessage::GameSettings,
        {gameName, password, Byte(deathmatchType), Byte(teamBalance), Byte(heistsMode), Byte(muteChatMode),
            Byte(hideNicknames), Byte(hidePlayersMapIcon), Byte(disablePlayerTracking), Byte(disableVehicleRespawn)}));
}

void MPClient::SendAdminTimeWeatherUpdate(int hour, int minute, int timeSpeed) {
    // These go as full ints, not through Byte like the settings above.
    Send(Order(AdminCommandMessage::TimeWeather, {hour, minute, timeSpeed}));
}

void MPClient::SendAdminKickCommand(int playerNumber, const std::string &reason) {
    // The leading 1 means kick and 2 means ban; the rest of the order is the same for both.
    Send(Order(AdminCommandMessage::KickOrBan, {Byte(1), Byte(playerNumber), reason}));
}

void MPClient::SendAdminBanCommand(int playerNumber, const std::string &reason) {
    Send(Order(AdminCommandMessage::KickOrBan, {Byte(2), Byte(playerNumber), reason}));
}

// Takes the number of the ban, not that of a player.
void MPClient::SendAdminUnbanPlayer(int banNumber) { SendClientMessage(client_command::LiftsBan, banNumber, 0); }
void MPClient::SendAdminPromoteCommand(int playerNumber) {
    SendClientMessage(client_command::MakesAdmin, playerNumber, 0);
}
void MPClient::SendAdminDemoteCommand(int playerNumber) {
    SendClientMessage(client_command::UnmakesAdmin, playerNumber, 0);
}

void MPClient::SendAdminSpawnVehicle(int model, Vec3 position, float heading) {
    // The position is spread into three separate values, so the heading is the fifth.
    Send(Order(AdminCommandMessage::SpawnVehicle, {model, position.x, position.y, position.z, heading}));
}

void MPClient::SendAdminChangeVehicleColor(int vehicleNumber, int color) {
    // The color comes first and the vehicle second, while removing a vehicle puts the vehicle
    // first.
    SendClientMessage(client_command::PaintsVehicle, color, vehicleNumber);
}

void MPClient::SendAdminDeleteVehicle(int vehicleNumber) {
    SendClientMessage(client_command::RemovesVehicle, vehicleNumber, 0);
}

void MPClient::SendAdminTeleportCommand(int playerNumber, Vec3 position) {
    TeleportMessage message;
    message.player = playerNumber;
    message.position = position;
    Send(message);
}

}
