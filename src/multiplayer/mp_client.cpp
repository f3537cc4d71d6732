/*
 * Runs one player's connection to a game server from joining to leaving. ConnectToServer clears
 * what an earlier server left and opens the transport; from then on OnFrame checks the deadlines,
 * runs the quarter-second and one-second work and lets PollNetwork take the waiting events. The
 * connected event sends the join request, and the first server info accepted gives the player's
 * number and loads the city scene. The Obeys and Hears objects between the methods handle single
 * commands and messages. Failures and farewells end in DisconnectFromServer, which picks the
 * dialog and closes the transport through Shutdown, directly or by way of Leave.
 */
#include "multiplayer/mp_client.h"

#include "admin/admin_panel.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "heists/mp_heists.h"
#include "menu/loading_screen.h"
#include "menu/main_dialog.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_property_owners.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/ping_servers.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/weaps_stats_ui.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float ConnectWithin = 5, AnswerWithin = 10, Quarter = 0.25f, Second = 1, ObjectRequestAfter = 0.5f; // seconds
constexpr int LowestSalt = 500, HighestSalt = 9998;
constexpr int ReportSent = -1;
constexpr int MostPlayers = 249; // a number above is no player's

/// A kind of acknowledgement stands for the number of messages that may be under way.
constexpr int FirstAcknowledgement = 1, LastAcknowledgement = 4;

void HideLoadingScreen() {
    if (GameController::Instance->loading) GameController::Instance->loading->HideLoadingScreen();
}

void ShowLoadingScreen() {
    if (GameController::Instance->loading) GameController::Instance->loading->ShowLoadingScreen();
}

void Explain(const std::string &title, const std::string &text, Vec2 size, bool toMenu) {
    if (!GameController::Instance->mainDialog) return;
    GameController::Instance->mainDialog->ShowMessage("<color=red>" + title + "</color>", text, "OK", size.x, size.y,
        toMenu ? MainDialog::LoadsMainMenu : MainDialog::Nothing);
}

}

// myClanInfo starts as an empty clan with clanId 0 rather than as null, since the join request
// reads its clanId unchecked.
MPClient::MPClient()
    : playersList(std::make_unique<MPPlayersList>(MAX_PLAYERS)), vehiclesList(std::make_unique<MPVehiclesList>()),
      myClanInfo(std::make_shared<ClanInfo>()),
      positionsWriteMessage(std::make_unique<PositionsUpdateMessage>(MAX_PLAYERS)) {}

MPClient::~MPClient() = default;

void MPClient::OnCreated() {
    if (Instance) return;
    Instance = this;
    db_Address = Settings::GetText("webService");
    if (!db_Address.empty() && db_Address.back() != '/') db_Address += '/'; // names of scripts follow
}

MPPlayerData &MPClient::myPlayerData() const { return playersList->GetPlayerData(myPlayerId); }
MPPlayerInfo *MPClient::myPlayerInfo() const { return playersList->GetPlayerInfo(myPlayerId); }
std::string MPClient::LevelBadgesSprites(int badges) { return badges & 1 ? "<sprite=13>" : "<sprite=0>"; }
int MPClient::CurrentPing() const { return myPlayerData().lastPing; }
int MPClient::currentMsTimestamp() const { return static_cast<int>(Time::UniversalSeconds()) + serverTimeOffset; }

// Gives 0, which is no player's number, for a character without an MPCharacterIdentity.
int MPClient::PlayerNumberOf(CharacterInfo &character) const {
    const auto *identity = character.Get<MPCharacterIdentity>();
    return identity ? identity->owner : 0;
}

// Joining

void MPClient::ConnectToServer(
    const std::string &address, int port, int maxPlayers, int pingServerId, const TransportNumbers &transportSettings) {
    if (transportOpen) return;
    Tell(&PingServers::PausePingUpdate);
    serverAddress = address;
    serverPort = port;
    // The lists below are sized by this, so it is limited first: 400 becomes 249 and 0 becomes 1.
    MAX_PLAYERS = std::clamp(maxPlayers, 1, MostPlayers);
    CurrentHostName = PingServers::Instance ? PingServers::Instance->GetServerHostname(pingServerId) : " ";
    ShowLoadingScreen();
    GameController::Instance->tmpTeam = GameController::Instance->tmpCharacter = -1;

    myPlayerId = 0;
    PlayerSalt = Random::Shared().Inclusive(LowestSalt, HighestSalt);
    serverInfo = {};
    // This flag makes the next server info count as the answer to the join request, whatever its
    // index, and lets the timer in OnFrame run.
    awaitingJoinAnswer = true;
    serverInfoReceived = false;
    clientReportStep = 0;
    connectTimer = 0;
    vehiclesList->ResetAll();
    playersList->Resize(MAX_PLAYERS);
    clanList.Clear();
    objectStatusRequest.clear();
    OpenTransport(transportSettings);
}

void MPClient::OpenTransport(const TransportNumbers &numbers) {
    transportOpen = true;
    const auto [acknowledgement, ping, timeout, queue, update, delay] = numbers;
    // A kind such as 0 or 5 ends the attempt before a transport exists; Shutdown then takes back
    // the transportOpen set above.
    if (acknowledgement < FirstAcknowledgement || acknowledgement > LastAcknowledgement)
        return DisconnectFromServer(NoConnection);
    TransportSettings settings;
    settings.channels = {ChannelKinds.begin(), ChannelKinds.end()};
    settings.pingTimeout = ping;
    settings.disconnectTimeout = timeout;
    settings.longestSendQueue = queue;
    settings.leastUpdateTimeout = update;
    settings.sendDelay = delay;
    transport = std::make_unique<TransportHost>(settings);
    connectionId = transport->Connect(serverAddress, serverPort);
    // Nothing is closed here: TakeEvent logs the text, and if no other event comes first, the
    // timer in OnFrame gives up after five seconds with NoConnection.
    if (connectionId < 0) networkError = "the server's address is unusable";
}

void MPClient::OnTransportConnected() {
    // From here on a failure is explained to the player; while quickConnecting is set,
    // DisconnectFromServer shuts down after one without a word.
    quickConnecting = false;
    connected = true;
    // The wait for the answer starts at zero, so the server has its full ten seconds however long
    // connecting took.
    connectTimer = 0;
    JoinRequestMessage request;
    request.joinNumber = PlayerSalt;
    request.clanId = myClanInfo->clanId;
    request.userId = PlayerData::Instance->GetMultiplayerUId();
    request.password = std::exchange(clientGamePassword, {}); // for one attempt at one server
    Send(request);
}

/// What the message lacks stays as it is.
const HearsBytes serverInfos(ServerInfoMessage::Number, [](std::span<const std::uint8_t> bytes) {
    ServerInfoMessage message;
    message.serverInfo = Client().serverInfo;
    message.accountId = PlayerData::Instance->GetMultiplayerId();
    if (message.Deserialize(bytes)) Client().OnServerInfo(message);
});

void MPClient::OnServerInfo(const ServerInfoMessage &message) {
    if (message.playerNumber < 1 || message.playerNumber > playersList->Count()) return;
    // Once joined, only a newer index is taken: with 7 held, another 7 or a late 6 is dropped and
    // 8 replaces it.
    if (!awaitingJoinAnswer && serverInfo.index >= message.serverInfo.index) return;
    serverInfo = message.serverInfo;
    serverInfoReceived = true;
    // The offset turns the local clock into the server's: told 1000 at local second 990 it is 10,
    // so at 995 currentMsTimestamp gives 1005. AdjustRewardEntries below needs it set already.
    serverTimeOffset = serverInfo.msTimestamp - static_cast<int>(Time::UniversalSeconds());
    PlayerData *player = PlayerData::Instance.Get();
    if (player && player->multiplayerStats) player->multiplayerStats->AdjustRewardEntries(currentMsTimestamp());
    if (GameManager::Instance) GameManager::Instance->SyncWithServerSettings(serverInfo);
    Tell(&MPPropertyOwners::SetUpdates, serverInfo.property_owners_updates);

    if (awaitingJoinAnswer) {
        awaitingJoinAnswer = false;
        if (player) player->SetMultiplayerId(message.accountId);
        UpdateMyPlayerInfo(message.playerNumber);
        if (GameController::Instance) {
            GameController::Instance->isSingleplayer = false;
            GameController::Instance->isMultiplayer = true;
            Scenes::LoadInBackground("CityMainScene");
        }
        // The admin panel and the heist button below are told of changes while playing; the answer
        // to the join request stops here.
        return;
    }
    if (const MPPlayerInfo *me = myPlayerInfo(); me && me->isAdmin == 1) Tell(&AdminPanel::GameSettingsUpdated);
    if (!MPHeists::Instance || MPHeists::Instance->currentHeistInfo == -1) return;
    Tell(serverInfo.heistsMode == HeistsMode::Allow ? &WeapsStatsUI::ShowHeistInfoButton
                                                    : &WeapsStatsUI::HideHeistInfoButton);
    Tell(&WeapsStatsUI::UpdateHeistInfoButton);
}

const Obeys account(server_command::Account, [](int, int number) { Tell(&PlayerData::SetMultiplayerId, number); });

// Leaving

void MPClient::Shutdown() {
    reviveRoutine.Stop();
    transportOpen = connected = false;
    transport.reset();
    connectionId = -1;
    networkError.clear();
    clientGamePassword.clear();
    if (!quickConnecting) Tell(&PingServers::ResumePingUpdate);
}

void MPClient::DisconnectFromServer(int reason) {
    if (reason == ConnectionLost && leaveRoutine.Running()) return; // he leaves, and the server lets him go
    // A voluntary leaver still needs the transport to send the Leaves command, so for him Leave
    // closes it a second later.
    if (reason != Voluntarily) Shutdown();
    if (quickConnecting) return;
    const std::string again = "Please try again later or try another server! Sorry for that!";
    const std::string lost = "Lost connection with the server! ";
    switch (reason) {
    case NoConnection:
        Explain("Connection failed!", "Failed to connect with the server! " + again, {320, 180}, false);
        break;
    case Voluntarily:
        ShowLoadingScreen();
        SendClientMessage(client_command::Leaves, 0, 0);
        if (!leaveRoutine) Start(leaveRoutine, Leave());
        return;
    case ConnectionLost:
        // Without a server info the player never got as far as loading the city scene, so this
        // dialog does not send him to the menu.
        if (!serverInfoReceived) {
            Explain("Connection lost!",
                lost + "The server is FULL or an unexpected error occurred! Please try another server! Sorry for that!",
                {340, 210}, false);
            break;
        }
        if (!Online()) GameController::Instance->LoadMainMenu();
        Explain("Connection lost!", lost + again, {320, 180}, true);
        return;
    case LoggedOut:
        Tell(&PlayerData::ForceMultiplayerLogout);
        Explain("Connection lost!", lost + again, {320, 180}, true);
        return;
    case Idle:
        Explain("You have been kicked!",
            "The server decided to kick you for inactivity! If you think this is an error, please contact us!",
            {320, 180}, true);
        return;
    case WrongPassword:
        Explain("Wrong password!", "The password you entered is incorrect!", {375, 160}, false);
        break;
    case NoTalk:
    case NoTalkEither:
        Explain("Connection failed!",
            "Failed to communicate with the server! " + again + (reason == NoTalk ? " #1" : " #2"), {340, 180}, false);
        break;
    default:
        return;
    }
    // Only the cases that break come here. Their dialogs do not load the main menu, so the loading
    // screen raised by ConnectToServer has to be taken down.
    HideLoadingScreen();
}

// The command has its own small numbers: 1 and 2 are translated, 5 and above are passed on as they
// are, and the rest, such as 3, do nothing.
const Obeys disconnect(server_command::Disconnect, [](int reason, int) {
    if (reason == 1) Client().DisconnectFromServer(MPClient::NoTalk);
    if (reason == 2) Client().DisconnectFromServer(MPClient::LoggedOut);
    if (reason >= 5) Client().DisconnectFromServer(reason);
});

const Hears<AdminCommandMessage> kick([](const AdminCommandMessage &message) {
    if (message.command != AdminCommandMessage::KickOrBan) return;
    const std::string reason = Label::Plain(message.data.GetValue<std::string>(1));
    // DisconnectFromServer has no case for KickedByAdmin: it shuts down and shows nothing, which
    // leaves the dialog to the lines below, where the reason is known.
    Client().DisconnectFromServer(MPClient::KickedByAdmin);
    const std::string decided = "The game admin has decided to kick you!";
    Explain("You have been kicked!", reason.empty() ? decided : decided + "\nREASON: " + reason,
        {400, reason.empty() ? 150.0f : 180.0f}, true);
});

Routine MPClient::Leave() {
    // The pause gives the Leaves command time to go out before Shutdown destroys the transport.
    co_await Seconds(1);
    Shutdown();
    GameController::Instance->LoadMainMenu();
}

// Every frame

void MPClient::OnFrame() {
    currentLocalTime += Time::Delta();
    // Subtracting keeps the overshoot: with a limit of 100, 100.02 goes on at 0.02.
    if (currentLocalTime > maxLocalTime) currentLocalTime -= maxLocalTime;
    if (serverInfoReceived) {
        // Between two server infos the clock of the game runs on by itself; past 24 it starts
        // again at 0, so 24.01 becomes 0.
        serverInfo.gameTime += Time::Delta() * serverInfo.gameTimeSpeed;
        if (serverInfo.gameTime > 24) serverInfo.gameTime = 0;
    }
    if (transportOpen && awaitingJoinAnswer) {
        connectTimer += Time::Delta();
        // Five seconds for the connection, then ten for the join answer. DisconnectFromServer
        // clears transportOpen, so this fires once for an attempt.
        if (connectTimer > (connected ? AnswerWithin : ConnectWithin))
            DisconnectFromServer(connected ? NoTalk : NoConnection);
    }
    if (connected) {
        if (Time::Now() - lastEveryQuarterUpdate >= Quarter) EveryQuarter();
        if (Time::Now() - lastEverySecondUpdate >= Second) EverySecond();
        SendClientReportOnce();
    }
    PollNetwork();
}

/// Claimed rewards count in quarter seconds, the others in seconds.
void MPClient::CountRewards(bool claimed) {
    MPPlayerStats *stats = PlayerData::Instance->multiplayerStats.get();
    if (!serverInfoReceived || !stats) return;
    // Every reward is looked at for both teams and goes down one step if its claimed state
    // matches, so 40 steps take about ten seconds when claimed and forty when not.
    for (int reward = 0; reward < static_cast<int>(TimedRewardDefinitions::All().size()); reward++)
        for (Team team : {Team::Robbers, Team::Cops})
            if (stats->HasReward(Number(team), reward) == claimed) stats->AddRewardProgress(Number(team), reward, -1);
}

void MPClient::EveryQuarter() {
    // The time is taken afresh instead of adding a quarter, so a long frame causes one call and
    // not several to catch up.
    lastEveryQuarterUpdate = Time::Now();
    CountRewards(true);
    if (!objectStatusRequest.empty() && Time::Now() - objectStatusRequestTime >= ObjectRequestAfter)
        SendObjectStatusRequest();
}

void MPClient::EverySecond() {
    lastEverySecondUpdate = Time::Now();
    CountRewards(false);
    for (int number = 1; number <= playersList->Count(); number++) {
        MPPlayerData &player = playersList->GetPlayerData(number);
        // The level of the others sinks by one a second and stops at 1: 5 reaches 1 after four
        // seconds, and the last step to 0 is not taken here.
        if (number != myPlayerId && player.connected && player.wanted > 1 && CanCalmDown(number))
            player.SetWanted(player.wanted - 1);
    }
}

/// Whoever hides in a house, on dangerous ground or in a stolen police car stays wanted.
bool MPClient::CanCalmDown(int playerNumber) const {
    const MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    if (player.currentHouseInterior != -1) return false;
    // inVehicle counts from 1 and the list from 0, so 7 asks for entry 6; if no vehicle is found,
    // the areas decide.
    const auto vehicle = vehiclesList->GetVehicleInfo(player.inVehicle - 1);
    if (vehicle && vehicle->IsPoliceVehicle()) return false;
    return !Multiplayer::Instance || (!Multiplayer::Instance->InHighRiskArea(playerNumber) &&
                                         !Multiplayer::Instance->InOtherArea(playerNumber, 0) &&
                                         !Multiplayer::Instance->InOtherArea(playerNumber, 1));
}

void MPClient::SendClientReportOnce() {
    // Looked at once a second at most until the player has spawned; after sending, ReportSent
    // keeps this from running until ConnectToServer sets the step back to 0.
    if (clientReportStep != 0 || Time::Now() - clientReportCheckTime <= Second) return;
    clientReportCheckTime = Time::Now();
    const MPPlayerInfo *me = myPlayerInfo();
    if (!me || me->isSpawned != 1) return;
    ClientReportMessage report;
    report.text = "0,420";
    Send(report);
    clientReportStep = ReportSent;
}

void MPClient::SendBytes(std::span<const std::uint8_t> bytes, int channel) {
    // transportOpen is tested before the pointer is used, since Shutdown destroys the transport.
    // Bytes offered without a connection are dropped silently; a refused send is logged by
    // TakeEvent.
    if (transportOpen && connected && !transport->Send(connectionId, channel, bytes))
        networkError = "too much waits to be sent";
}

bool MPClient::HandleMessage(std::span<const std::uint8_t> bytes) {
    return !bytes.empty() && bytes.size() <= BUFFER_SIZE && Deliver(bytes);
}

const Obeys acknowledge(
    server_command::Acknowledge, [](int, int) { Client().SendClientMessage(client_command::Acknowledges, 0, 0); });

/// Whatever waits, or in a fight the others would be seen ever later.
void MPClient::PollNetwork() {
    constexpr int MostInAFrame = 200;
    // transportOpen is tested again before each event because the one before may have led to
    // Shutdown, after which there is no transport to ask. Of 250 waiting events 200 are taken now
    // and 50 in the next frame.
    for (int i = 0; i < MostInAFrame && transportOpen && TakeEvent(); i++) {
    }
}

/// False when there is none.
bool MPClient::TakeEvent() {
    // An error counts as an event: it returns true so that the loop goes on to the transport, and
    // clearing it logs it once.
    if (!networkError.empty()) {
        Log::Warning("Network error is occurred: {}", networkError);
        networkError.clear();
        return true;
    }
    const TransportEvent event = transport->Next();
    if (event.kind == TransportEvent::Kind::None) return false;
    if (logMessages)
        Log::Info("{} messages until now, this one of kind {}", ++receivedMessageCount, static_cast<int>(event.kind));
    switch (event.kind) {
    case TransportEvent::Kind::Connected:
        OnTransportConnected();
        break;
    case TransportEvent::Kind::Disconnected:
        // DisconnectFromServer returns without Shutdown while Leave is running, so the flag is
        // cleared here to stop further sending.
        connected = false;
        DisconnectFromServer(ConnectionLost);
        break;
    default:
        HandleMessage(event.data);
    }
    return true;
}

// The maps

void MPClient::OnCharacterStreamedIn(int index) {
    const MPCharacterIdentity &character = *charactersStreamer->spawnedCharacters.at(static_cast<std::size_t>(index));
    SendClientMessage(client_command::SeesCharacter, character.owner, 0);
    if (character.iconId != -1)
        Tell(&MapUIManager::SetMPlayerPosition, character.iconId, character.Position(), true, true, false);
}

/// Far away, cops see their colleagues and who is wanted; robbers see everybody.
bool MPClient::IsShownOnBigMap(int playerNumber) const {
    const MPPlayerData &player = playersList->GetPlayerData(playerNumber);
    const bool cop = GameManager::Instance && player::IsCop();
    // To a cop, a robber at wanted 0 is hidden and at 1 shown; a player without info is judged by
    // his level alone. Without a GameManager everybody is shown.
    return !cop || (player.mpPlayerInfo && player.mpPlayerInfo->playerTeam == Number(Team::Cops)) || player.wanted > 0;
}

void MPClient::OnCharacterStreamedOut(int index) {
    const MPCharacterIdentity &character = *charactersStreamer->spawnedCharacters.at(static_cast<std::size_t>(index));
    if (character.iconId == -1) return;
    Tell(&MapUIManager::SetMPlayerPosition, character.iconId, character.Position(), false,
        IsShownOnBigMap(character.owner), false);
    Tell(&MapUIManager::UpdateMPlayerStatus, character.iconId, 100.0f);
}

}
