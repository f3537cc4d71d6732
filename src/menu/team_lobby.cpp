/*
 * Runs the lobby of an online game, in which the player picks a side, waits for the server's
 * answer, picks a character and enters the city. Open waits for the world and brings up the side
 * panel; OnTeamSelected sends the wish, and TeamConfirmation either leads on through
 * PopOutTeamSelect to SetupCharacterSelect or returns to the choice. The wish is kept in
 * GameController's tmpTeam, not in the lobby, and closes both join keys while it is set.
 * RequestSpawn ends the lobby by unloading its scene.
 */
#include "menu/team_lobby.h"

#include "appearance/characters_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/rehearsal.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/loading_screen.h"
#include "menu/main_dialog.h"
#include "menu/main_menu_characters.h"
#include "menu/menu_button.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "ui/game_screen.h"
#include "ui/key_lock.h"
#include "world/scene_streamer.h"

#include <algorithm>
#include <set>

namespace game {

namespace {

constexpr int NoTeam = -1, Robbers = Number(Team::Robbers), Cops = Number(Team::Cops);
constexpr float MusicVolume = 0.6f;

// Gives a reference, so the wish is both read and set through it; NoTeam means that nothing is
// asked for.
int &WantedTeam() { return GameController::Instance->tmpTeam; }

}

// Poses on the stage: metres and degrees
const TeamLobby::CameraPose TeamLobby::JoinPanelPose{{-0.97f, 13.1f, 29.93f}, {-32, -90, 0}};
// Indexed by team number, so the order of the views must follow that of the teams. NoTeam would
// make at() throw.
const std::array<TeamLobby::TeamView, 2> TeamLobby::CarouselPoses = {
    {{{{-2.01f, 1.7f, 7.73f}, {12.412f, -191.793f, 1.775f}},
         {{0.441f, -0.374f, -3.472f}, {11.133f, -191.529f, 1.776f}}},
        {{{7.14f, -0.95f, 70.98f}, {-18.597f, -361.094f, 0}}, {{6.953f, -5.892f, 81.084f}, {3.44f, -361.094f, 0}}}}};

void TeamLobby::OnStart() {
    GameScreen::Cover(*this);
    Start(panelRoutine, Open());
}

void TeamLobby::OnDisabled() {
    GameScreen::Uncover(*this, false); // whoever enters the city sees it once he stands there
    // Clan news that comes later must not reach a lobby that is gone. The client itself may have
    // gone first, hence the check.
    if (MPClient::Instance) Client().teamLobby = nullptr;
}

// Nothing is shown until the streamer is ready and the rehearsal is over, since the panels come
// last. The lobby makes itself known to the client first, so that lists are kept up while it
// waits.
Routine TeamLobby::Open() {
    co_await Seconds(1);
    while (!SceneStreamer::Instance || !SceneStreamer::Instance->IsReady())
        co_await NextFrame();
    Client().teamLobby = this;
    // News that came before the lobby was known to the client had no lobby to refresh, so the
    // lists are filled once here.
    UpdatePlayersLists();
    if (Client().serverInfoReceived) Tell(&GameManager::SyncWithServerSettings, Client().serverInfo);
    if (PlayerController::Instance) { // he has no body in the city meanwhile
        PlayerController::Instance->TurnPlayerOffCompletely();
        Input::Allow(*PlayerController::Instance);
    }
    Rehearsal::Begin();
    while (Rehearsal::Running())
        co_await NextFrame();
    Rehearsal::End();
    co_await NextFrame(); // the first picture of a scene takes longest
    GameController &controller = *GameController::Instance;
    // Taken away after the rehearsal and one more frame, so that neither is seen.
    controller.loading->HideLoadingScreen();
    if (controller.PlayingMusic())
        controller.ReduceMainMenuMusic(MusicVolume);
    else
        controller.PlayAudio(GameController::GameSound::MainMenu, MusicVolume);
    // All panels start switched off; ShowTeamSelect and the later steps switch on what they need.
    for (const Ref<UiRect> &panel : {exitToMainMenu, teamSelect, characterSelect})
        panel->Object().SetActive(false);
    ShowLoading(false);
    ShowTeamSelect();
}

void TeamLobby::ShowLoading(bool on) { loadingUI->SetEnabled(on); }

void TeamLobby::Look(const CameraPose &pose) {
    _Camera->SetLocalPosition(pose.position);
    _Camera->SetLocalRotation(FromAngles(pose.angles));
}

// Choosing a side

void TeamLobby::ShowTeamSelect() {
    ShowStats(myRobberStats, Team::Robbers);
    ShowStats(myCopStats, Team::Cops);
    Look(JoinPanelPose);
    Start(panelRoutine, PopInTeamSelect());
}

// A player without stats gets zero money and kills, and the level that goes with zero kills,
// rather than empty labels.
void TeamLobby::ShowStats(const myLobbyStats &labels, Team team) const {
    PlayerData &player = *PlayerData::Instance;
    const MPPlayerStats *stats = player.multiplayerStats.get();
    const bool cops = team == Team::Cops;
    const int money = !stats ? 0 : cops ? stats->copMoney : stats->robberMoney;
    const int kills = !stats ? 0 : cops ? stats->copKills : stats->robberKills;
    const GameColors &colors = *GameColors::Instance;
    labels.money->SetText(Colored(Dollars(money), cops ? colors.copBlue : colors.robberRed));
    const int badges = player.AchievementsCompleted(Number(team)) ? 1 : 0;
    labels.level->SetText("Level: " + MPClient::LevelBadgesSprites(badges) + " " +
                          std::to_string(GameController::GetLevelFromStats(kills, 10, 1, 1)) +
                          "  ·  Kills: " + std::to_string(kills));
}

Routine TeamLobby::PopInTeamSelect() {
    constexpr float Speed = 1.5f;
    SceneObject &panel = teamSelect->Object();
    // Shrunk before it is switched on, or it would flash up at full size for a moment.
    panel.SetLocalScale(Zero);
    panel.SetActive(true);
    for (float scale = 0; scale < 1; co_await NextFrame()) {
        // At 1.5 a second the panel is full grown after two thirds of a second; the clamp keeps a
        // long frame from making it too big.
        scale = Clamp01(scale + Speed * Time::Delta());
        teamSelect->Object().SetLocalScale(One * scale);
    }
    ShowExitButton();
}

void TeamLobby::ShowExitButton() {
    // A key that is already there must not jump back and slide in again.
    if (exitToMainMenu->Object().IsActive()) return;
    exitToMainMenu->SetAnchoredPosition({60, exitToMainMenu->AnchoredPosition().y});
    exitToMainMenu->Object().SetActive(true);
    Start(SlideInExitButton());
}

/// After a second and a half.
Routine TeamLobby::SlideInExitButton() {
    // Time runs from -3 to 1 at 2 a second: 1.5 seconds of waiting below 0, then half a second in
    // which x goes from 60 to -60. Switching the key off ends the slide early.
    for (float time = -3; time < 1 && exitToMainMenu->Object().IsActive(); co_await NextFrame()) {
        time = std::min(time + 2 * Time::Delta(), 1.0f);
        if (time >= 0) exitToMainMenu->SetAnchoredPosition({60 - 120 * time, exitToMainMenu->AnchoredPosition().y});
    }
}

Routine TeamLobby::PopOutTeamSelect() {
    constexpr float Speed = 1.5f;
    // Read once at the start, because the loop moves the key by 120 from this place: from -60 it
    // goes back to 60, where ShowExitButton puts it.
    const float x = exitToMainMenu->AnchoredPosition().x;
    teamSelect->Object().SetActive(true);
    for (float gone = 0; gone < 1; co_await NextFrame()) {
        gone = Clamp01(gone + Speed * Time::Delta());
        teamSelect->Object().SetLocalScale(One * (1 - gone));
        exitToMainMenu->SetAnchoredPosition({x + 120 * gone, exitToMainMenu->AnchoredPosition().y});
    }
    teamSelect->Object().SetActive(false);
    exitToMainMenu->Object().SetActive(false);
    // Started after the panel is gone. The loading sign is still on since OnTeamSelected and stays
    // until the characters are dressed.
    Start(characterRoutine, SetupCharacterSelect());
}

void TeamLobby::UpdatePlayersLists() {
    ShowPlayers(Team::Robbers);
    ShowPlayers(Team::Cops);
    // Asked once, so that both keys are judged by the same answer.
    const int available = Client().TeamAvailableToJoin(Client().myPlayerId, false);
    ShowJoinButton(robbersJoinButton, Team::Robbers, available);
    ShowJoinButton(copsJoinButton, Team::Cops, available);
}

// Rows are used again from call to call. New ones are copied when more players stand on a side
// than there are rows, and spare ones are hidden at the end, not destroyed. Player numbers count
// from 1, rows from 0.
void TeamLobby::ShowPlayers(Team team) {
    constexpr float Middle = 125.75f, First = 15, RowHeight = 23, BelowLast = 26.5f;
    std::vector<Ref<LobbyPlayerInfoRow>> &rows = team == Team::Cops ? copRows : robberRows;
    UiRect &list = team == Team::Cops ? *copsListContainer : *robbersListContainer;
    MPPlayersList &players = *Client().playersList;
    std::size_t shown = 0;
    for (int number = 1; number <= players.Count(); ++number) {
        if (!players.IsPlayerConnected(number) || players.GetPlayerInfo(number)->playerTeam != Number(team)) continue;
        if (shown == rows.size()) rows.emplace_back(playerRow.Copy(&list.Object()).Need<LobbyPlayerInfoRow>());
        LobbyPlayerInfoRow &row = *rows[shown];
        const float above = RowHeight * static_cast<float>(shown);
        row.mainRect->SetAnchoredPosition({Middle, -First - above});
        // The list grows with its rows: three players stand at -15, -38 and -61, and the list is
        // 46 + 26.5 = 72.5 high.
        list.SetSizeDelta({0, above + BelowLast});
        row.UpdateInfo(players.GetPlayerData(number));
        row.Object().SetActive(true);
        ++shown;
    }
    for (std::size_t i = shown; i < rows.size(); ++i)
        rows[i]->Object().SetActive(false);
}

void TeamLobby::ShowJoinButton(const joinButtonInfo &key, Team team, int available) const {
    constexpr Color RobbersGround{34 / 255.0f, 14 / 255.0f, 14 / 255.0f, 196 / 255.0f},
        CopsGround{8 / 255.0f, 28 / 255.0f, 60 / 255.0f, 196 / 255.0f},
        CopsText{39 / 255.0f, 84 / 255.0f, 168 / 255.0f},
        ClosedGround{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 96 / 255.0f}, ClosedText{0.5f, 0.5f, 0.5f, 0.5f};
    const ServerInfo &server = Client().serverInfo;
    // A side is full when balance is on and the client names the other side alone as free. If the
    // cops alone are free, the robbers' key closes; with Both, or without balance, neither side is
    // full.
    const bool cops = team == Team::Cops, waits = WantedTeam() != NoTeam,
               full = available != Number(team) && available != MPClient::Both && server.teamBalance;
    const bool open = !waits && !full;
    key.button->usable = open;
    key.image->color = !open ? ClosedGround : cops ? CopsGround : RobbersGround;
    key.text->color = !open ? ClosedText : cops ? CopsText : GameColors::Instance->robberRed;
    // While an answer is awaited the text stays as it was. On a server for clans a closed side
    // keeps its name instead of FULL.
    if (!waits) key.text->SetText(full && !server.clansOnly ? "FULL" : cops ? "COPS" : "ROBBERS");
}

void TeamLobby::OnTeamSelected(int team) {
    // One wish at a time: a second press before the answer is dropped, and so is one after a yes.
    if (WantedTeam() != NoTeam) return;
    awaitingTeamConfirmation = true;
    // Set before UpdatePlayersLists, since ShowJoinButton reads it there to close both keys.
    WantedTeam() = team;
    GameController::Instance->tmpCharacter = -1;
    UpdatePlayersLists();
    Client().UpdateMyPlayerInfo(-1);
    ShowLoading(true);
    // A wait for an earlier wish may still be running, as a refusal does not stop it. Refused
    // after 2 seconds and asked again at 3, the old wait would end the new wish after 7 seconds
    // instead of 10.
    confirmationRoutine.Stop();
    Start(confirmationRoutine, AwaitConfirmation());
}

/// A server that says nothing must not keep him here for ever. Its yes may still come: he takes back his wish.
Routine TeamLobby::AwaitConfirmation() {
    constexpr float AnswerWithin = 10; // seconds
    co_await Seconds(AnswerWithin);
    if (!awaitingTeamConfirmation) co_return;
    // Takes the way of a refusal, so the wish is cleared before the client sends the player's info
    // again.
    TeamConfirmation(NoTeam);
    Client().UpdateMyPlayerInfo(-1);
}

void TeamLobby::TeamConfirmation(int team) {
    // The flag is taken down by the first answer, so a late or repeated one changes nothing.
    if (!std::exchange(awaitingTeamConfirmation, false)) return;
    // Anything but the side he asked for counts as a no. After a yes the wish stays set, for the
    // character steps read the team from it.
    if (team != NoTeam && team == WantedTeam()) {
        currentCharacter = PlayerData::Instance->GetCurrentMpCharacter(team);
        Start(panelRoutine, PopOutTeamSelect());
        return;
    }
    WantedTeam() = NoTeam;
    ShowLoading(false);
    UpdatePlayersLists();
}

void TeamLobby::ExitToMainMenu() { Client().DisconnectFromServer(MPClient::Voluntarily); }

// Choosing a character

static const std::vector<std::string> &ReadyMadeCharacters(int team) {
    // Lives as long as the program, so a reference to it can be returned when there is no streamer
    // or no team.
    static const std::vector<std::string> None;
    const MPCharactersStreamer *streamer = Client().charactersStreamer.Get();
    if (!streamer || (team != Robbers && team != Cops)) return None;
    return team == Cops ? streamer->defaultCopCharacters : streamer->defaultRobberCharacters;
}

int TeamLobby::CharacterCount(int team) const {
    return PlayerData::Instance->CustomCharactersCount(team) + static_cast<int>(ReadyMadeCharacters(team).size());
}

// His own characters come first: with 2 of them, entry 1 is his second and entry 3 is ready-made
// number 1. An entry past the end makes at() throw.
std::string TeamLobby::GetCharacterData(int entry, int team) const {
    const int own = PlayerData::Instance->CustomCharactersCount(team);
    if (entry < own) return PlayerData::Instance->GetCustomCharacterDataString(team, entry);
    return ReadyMadeCharacters(team).at(static_cast<std::size_t>(entry - own));
}

int TeamLobby::Neighbour(int entry, int direction) const {
    const int count = static_cast<int>(selectionCharacters.size());
    // Adding the count keeps a step back from going below 0: of 5, entry 0 leads back to 4, and 4
    // leads on to 0. The list must not be empty, or this divides by zero.
    return (entry + direction + count) % count;
}

// Fills one slot of selectionCharacters, which must have been sized before. If no character could
// be made the slot stays null, and the other methods pass over it.
void TeamLobby::CreateCharacter(int entry) {
    const int team = WantedTeam();
    CharacterInfo *character = CharactersManager::Instance->CreateCharacter(
        GetCharacterData(entry, team), CharacterConfigType::Selection, true, true, Object().Scene(), false);
    selectionCharacters.at(static_cast<std::size_t>(entry)) = character;
    if (!character) return;
    const SceneObject &point = team == Cops ? *copSelectionPos : *robberSelectionPos;
    character->Object().SetPose(point.Position(), point.Rotation());
    MainMenuCharacters::Prepare(*character);
}

bool TeamLobby::IsDressed(int entry) const {
    const Ref<CharacterInfo> &character = selectionCharacters.at(static_cast<std::size_t>(entry));
    // An empty slot counts as dressed, or the routines that wait for it would never end.
    return !character || character->GenerationComplete();
}

void TeamLobby::ShowCurrentCharacter(bool on) {
    const Ref<CharacterInfo> &character = selectionCharacters.at(static_cast<std::size_t>(currentCharacter));
    if (!character) return;
    character->Object().SetActive(on);
    if (on) character->CharacterStreamedIn();
}

Routine TeamLobby::SetupCharacterSelect() {
    const int count = CharacterCount(WantedTeam());
    // Checked before anything else, because Neighbour cannot work with a count of 0 and there
    // would be no entry to show.
    if (count == 0) {
        ShowLoading(false);
        GameController::Instance->mainDialog->ShowMessage("No characters!",
            "This side has nobody to play. Please make a character first!", "OK", 320, 180, MainDialog::LoadsMainMenu);
        co_return;
    }
    currentCharacter = PlayerData::Instance->GetCurrentMpCharacter(WantedTeam());
    if (currentCharacter >= count) currentCharacter = 0; // it is no longer there
    selectionCharacters.assign(static_cast<std::size_t>(count), nullptr);
    // A set, since neighbours may coincide: with two characters the previous and the next are the
    // same, with one all three are. Otherwise a slot would be filled twice and the first body lost
    // from the list.
    const std::set<int> first{currentCharacter, Neighbour(currentCharacter, -1), Neighbour(currentCharacter, 1)};
    for (int entry : first)
        CreateCharacter(entry);
    // Waits for all of them, so that the first step to either side finds somebody ready.
    while (!std::all_of(first.begin(), first.end(), [this](int entry) { return IsDressed(entry); }))
        co_await NextFrame();
    ShowLoading(false);
    // The camera jumps to the start of its flight here; FlyCameraToCharacters sets out from
    // wherever it stands.
    Look(CarouselPoses.at(static_cast<std::size_t>(WantedTeam())).start);
    ShowCurrentCharacter(true);
    characterSelect->SetOffsetLow({characterSelect->OffsetLow().x, -600});
    characterSelect->Object().SetActive(true);
    Start(panelRoutine, FlyCameraToCharacters());
}

Routine TeamLobby::FlyCameraToCharacters() {
    constexpr float Speed = 0.5f, PanelWay = 300;
    const Vec3 place = _Camera->LocalPosition();
    const Quat turn = _Camera->LocalRotation();
    const CameraPose end = CarouselPoses.at(static_cast<std::size_t>(WantedTeam())).end;
    const auto liftPanel = [this](float y) { characterSelect->SetOffsetLow({characterSelect->OffsetLow().x, y}); };
    for (float time = 0; time < 1; co_await NextFrame()) {
        time += Speed * Time::Delta();
        // The flight takes 2 seconds, and the panel rises with it: -150 at half the way, 0 at the
        // end. The minimum holds it there when the last frame overshoots.
        liftPanel(std::min(PanelWay * time - PanelWay, 0.0f));
        _Camera->SetLocalPosition(Lerp(place, end.position, time));
        _Camera->SetLocalRotation(Slerp(turn, FromAngles(end.angles), time));
    }
}

// Goes one on in the circle and prepares the one beyond, so that he is ready for the next press.
// Of six, with 5, 0 and 1 made and 0 shown, a step to 1 makes 2.
void TeamLobby::ChangeCharacter(int direction) {
    const int step = direction == 1 || direction == -1 ? direction : 0;
    if (selectionCharacters.empty()) return;
    ShowCurrentCharacter(false);
    currentCharacter = Neighbour(currentCharacter, step);
    ShowCurrentCharacter(true);
    const int next = step == 0 ? 0 : Neighbour(currentCharacter, step);
    if (selectionCharacters.at(static_cast<std::size_t>(next))) return;
    ShowLoading(true);
    Start(characterRoutine, PreloadCharacter(next));
}

Routine TeamLobby::PreloadCharacter(int entry) {
    // Held until the routine ends, across all its waits, so that the keys stay locked while the
    // neighbour is being made.
    const KeyLock lock(selectionButtons);
    CreateCharacter(entry);
    while (!IsDressed(entry))
        co_await NextFrame();
    ShowLoading(false);
}

void TeamLobby::RequestSpawn() {
    if (!Client().IsConnected() || WantedTeam() == NoTeam) return;
    // Remembered for this side, so that the next visit starts with the same character.
    PlayerData::Instance->SetCurrentMpCharacter(WantedTeam(), currentCharacter);
    GameController::Instance->tmpCharacter = currentCharacter; // the client writes there what it has sent
    Client().UpdateMyPlayerInfo(-1);
    GameManager::Instance->SetupPlayer();
    // Comes last, as the lobby itself belongs to the scene that goes.
    Scenes::Unload(Object().Scene().Name());
}

// Rows

void LobbyPlayerInfoRow::UpdateInfo(const MPPlayerData &player) {
    const MPPlayerInfo &info = *player.mpPlayerInfo;
    nameText->SetText(Client().playersList->GetDisplayName(info.connId, true, true));
    nameText->color = colors::White;
    levelText->SetText(MPClient::LevelBadgesSprites(info.levelBadges) + " " + std::to_string(info.playerLevel));
}

}
