/*
 * Runs the hunt for candies in the mansion: a candy is put in a hiding place, becomes visible when
 * the player enters that place's volume, and is picked up by touch. Alone, the manager's timer
 * draws type and place, and a pickup pays at once and starts the timer again. Online, the server's
 * messages spawn, pay and clear, and a touch only sends a request. CandyId and CurrentCandyType
 * tell what is in play; HideAllCandies resets both, so whatever reads them has to run before it.
 */
#include "world/halloween_candy.h"

#include "appearance/preview_generator.h"
#include "characters/grim_reaper_controller.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "core/world_numbers.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/world_messages.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "ui/death_ui.h"
#include "ui/dialogs_ui.h"
#include "ui/objectives_ui.h"
#include "world/halloween_decorations.h"

namespace game {

namespace {

constexpr float FirstCandyAfter = 1, NextCandyAfter = 5, PickupPause = 3; // seconds
constexpr int OtherPlace = 6; // how far on the next hiding place lies when the same was drawn

bool InMansion() { return player::Himself() && player::Himself()->GetInteriorId() == Mansion; }

// Gives null for an index out of range, so type and place numbers from the server can be passed in
// unchecked as long as the result is tested.
template <class List> auto *At(const List &list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<std::size_t>(index)].Get() : nullptr;
}

void Announce(const std::string &text) {
    Tell(&ObjectivesUI::ShowCountdownText, "<color=#ff6800>" + text + "</color>", 1.0f, 0.3f);
}

}

// A candy

void HalloweenCandy::SetVisible(bool on) { Object().SetActive(on); }

void HalloweenCandy::OnFrame() {
    if (!previewReady) {
        const PreviewGenerator &generator = *PreviewGenerator::Instance;
        // Until the preview exists the candy doesn't turn; after that previewReady saves asking
        // the generator again.
        if (!generator.HavePreview(preview.Get())) return; // its picture is taken while it stands still
        previewReady = true;
    }
    candyTransform->SetLocalAngles({0, candyTransform->LocalAngles().y + animationSpeed * Time::Delta(), 0});
}

void HalloweenCandy::OnTriggerEnter(Collider &other) {
    if (other.Object().Tag() == tag::Player) Tell(&HalloweenCandyManager::SendCandyPickupRequest, *this);
}

// Where it can be hidden

void HalloweenCandySpawn::Spawn(HalloweenCandy &hidden) {
    // The place only remembers the candy and keeps it hidden. Its own object must be active for
    // its trigger to reveal the candy later.
    candy = hidden;
    hidden.SetVisible(false);
    Object().SetActive(true);
}

void HalloweenCandySpawn::Kill() {
    if (!candy) return;
    candy->CandyId = 0;
    candy->SetVisible(false);
    candy = nullptr;
    Object().SetActive(false);
}

void HalloweenCandySpawn::OnTriggerEnter(Collider &other) {
    if (!candy || other.Object().Tag() != tag::Player) return;
    // The candy is moved here only on entering, because one object per type serves all hiding
    // places.
    candy->Object().SetPosition(Position());
    candy->SetVisible(true);
}

void HalloweenCandySpawn::OnTriggerLeave(Collider &other) {
    if (candy && other.Object().Tag() == tag::Player) candy->SetVisible(false);
}

// The hunt

void HalloweenCandyManager::OnEnabled() {
    if (!Instance) Instance = *this;
    if (Online()) {
        HideAllCandies();
        // Online the server is asked for the current candy, so what was known before is cleared
        // first. Alone, only the mark -1 starts the timer, so enabling this again neither restarts
        // a countdown nor adds a second candy.
        Tell(&MPClient::SendCandySpawnRequest);
    } else if (newCandyTimer == -1) {
        newCandyTimer = FirstCandyAfter;
    }
    QueuePreviews();
}

void HalloweenCandyManager::QueuePreviews() {
    if (previewsQueued) return;
    previewsQueued = true;
    for (std::size_t i = 0; i < candyTypes.size(); ++i) {
        // Types get consecutive numbers from candyId on, so the third type has candyId + 2.
        candyTypes[i]->preview->previewId = PreviewGenerator::candyId + static_cast<int>(i);
        PreviewGenerator::Instance->AddForGenerate(candyTypes[i]->preview.Get());
    }
}

void HalloweenCandyManager::OnFrame() {
    if (Alone()) UpdateNewCandyTimer();
}

void HalloweenCandyManager::UpdateNewCandyTimer() {
    if (newCandyTimer <= 0) return;
    newCandyTimer -= Time::Delta();
    if (newCandyTimer > 0) return;
    // Exactly 0 means that the timer rests while a candy lies hidden; SendCandyPickupRequest sets
    // it going again. A remainder below zero is not kept, as -1 has a meaning of its own in
    // OnEnabled.
    newCandyTimer = 0;
    const int type = Random::Shared().Below(static_cast<int>(candyTypes.size())),
              places = static_cast<int>(candySpawns.size());
    int place = Random::Shared().Below(places);
    // Avoids the same place twice running. With 8 places, a repeated 1 becomes 7 and a repeated 7
    // becomes 1, while 3 has no place six away on either side and becomes 4. A single place stays
    // 0.
    if (place == lastSpawnIndex) {
        if (place + OtherPlace < places)
            place += OtherPlace;
        else if (place >= OtherPlace)
            place -= OtherPlace;
        else
            place = (place + 1) % places;
    }
    lastSpawnIndex = place;
    // Alone the candy has no server number, and 0 is enough because a pickup is then settled
    // without looking at CandyId.
    SpawnNewCandy(0, type, place, candyTypes.at(static_cast<std::size_t>(type))->reward);
}

void HalloweenCandyManager::SpawnNewCandy(int candyId, int type, int place, int reward) {
    HalloweenCandy *candy = At(candyTypes, type);
    HalloweenCandySpawn *spawn = At(candySpawns, place);
    if (!candy || !spawn || (Online() && !InMansion())) return;
    // Must be asked before HideAllCandies, which sets every type's CandyId to 0 and so wipes out
    // the mark of the demonstration.
    if (Online() && candy->CandyId == HalloweenCandy::Demonstration) {
        candyMyst->Play();
        if (player::Lives()) Announce("Good Luck!");
    }
    HideAllCandies();
    candy->CandyId = candyId;
    candy->reward = reward;
    spawn->Spawn(*candy);
    CurrentCandyType = type;
}

void HalloweenCandyManager::HideAllCandies() {
    for (const Ref<HalloweenCandySpawn> &spawn : candySpawns)
        spawn->Kill();
    for (const Ref<HalloweenCandy> &candy : candyTypes) {
        if (candy->CandyId == HalloweenCandy::Demonstration) candy->SetVisible(false); // it lies in no hiding place
        candy->CandyId = 0;
    }
    CurrentCandyType = -1;
}

void HalloweenCandyManager::SendCandyPickupRequest(HalloweenCandy &candy) {
    if (Online()) {
        // The trigger can fire repeatedly while an answer is under way; touches within three
        // seconds of the last accepted one are dropped.
        if (Time::Now() - lastPickupRequestTime < PickupPause) return;
        lastPickupRequestTime = Time::Now();
        if (candy.CandyId != 0 && candy.CandyId != HalloweenCandy::Demonstration)
            Tell(&MPClient::SendCandyPickupRequest, candy.CandyId);
        return;
    }
    // Alone the amount is already in dollars, and the reward is paid before the candy is cleared.
    GiveCandyReward(candy.reward);
    HideAllCandies();
    newCandyTimer = NextCandyAfter;
}

void HalloweenCandyManager::GiveCandyReward(int amount) {
    const Color color = GameColors::Instance->teamColor();
    int money = amount;
    if (Online()) {
        const HalloweenCandy *candy = At(candyTypes, CurrentCandyType);
        if (!candy) return HideAllCandies();
        // Online the amount is a factor: 2 for a candy worth 1000 dollars pays 2000. The candy
        // comes from CurrentCandyType, so with none in play nothing is paid.
        money = amount * candy->reward;
        Tell(&DeathUI::ShowKillReward, Dollars(money), color, 3.0f);
    } else if (DialogsUI *dialogs = DialogsUI::Instance.Get()) {
        dialogs->ShowSmallDialog("<color=#ff6800>Well done!</color>",
            "Here is your reward of +" + Colored(Dollars(money), color) +
                "!\nA new candy has just been spawned!\nFind it and show Grim Reaper who's boss!",
            "", "", true);
    }
    PlayerData::Instance->GivePlayerMoney(money, CurrentTeam, CurrentSlot);
    candyAudio->Play();
    Tell(&GrimReaperController::CandyFoundPause);
}

void HalloweenCandyManager::RespawnPlayer(int type) {
    HalloweenCandy *candy = At(candyTypes, type);
    if (!candy || !InMansion() || !player::Lives()) return;
    // Moving the player makes him leave and enter the rooms' trigger; one event of each kind is
    // skipped so that the props don't switch on or off because of it.
    interiorDecorations->SkipOneTriggerEnter = interiorDecorations->SkipOneTriggerExit = true;
    PlayerPosition::Instance->SetPlayerPosition(playerSpawn->Position(), playerSpawn->Angles(), true, false);
    candy->Object().SetPosition(demoCandyPos->Position());
    // The mark keeps a touch from being sent as a pickup and makes the next SpawnNewCandy announce
    // the start. No hiding place holds this candy, so HideAllCandies has to hide it separately.
    candy->CandyId = HalloweenCandy::Demonstration;
    candy->SetVisible(true);
}

void HalloweenCandyManager::NewCandyCountdown(int seconds) { Announce(std::to_string(seconds)); }

int HalloweenCandyManager::HuntersCount() const {
    constexpr float Below = -10; // metres: whoever stands higher has left
    // Begins at 1 for the player himself, whose own number is passed over in the loop. Offline the
    // list is null, the loop doesn't run and the result is 1.
    int count = 1;
    MPPlayersList *players = Online() ? MPClient::Instance->playersList.get() : nullptr;
    for (int id = 1; players && id <= players->Count(); ++id) {
        if (id == MPClient::Instance->myPlayerId || !players->IsPlayerConnected(id)) continue;
        const MPPlayerInfo *info = players->GetPlayerInfo(id);
        const MPPlayerData &data = players->GetPlayerData(id);
        if (info && info->isSpawned && data.IsAlive(false) && data.currentHouseInterior == Mansion &&
            data.controlledCharacter && data.controlledCharacter->IsActiveAndEnabled() &&
            data.controlledCharacter->Position().y < Below)
            ++count;
    }
    return count;
}

// What the server says of it

const Hears<CandySpawnMessage> spawned([](const CandySpawnMessage &message) {
    Tell(&HalloweenCandyManager::SpawnNewCandy, message.candy, message.type, message.place, message.reward);
});

const Obeys candyRespawn(
    server_command::CandyRespawn, [](int type, int) { Tell(&HalloweenCandyManager::RespawnPlayer, type); });

const Obeys candyReward(server_command::CandyReward, [](int, int times) {
    constexpr int Most = 1000;
    // Above the limit the whole command is ignored, the clearing included. A factor of 0 or less
    // pays nothing but still clears the candies.
    if (times > Most) return;
    if (times > 0) Tell(&HalloweenCandyManager::GiveCandyReward, times);
    // Comes after the reward, which needs CurrentCandyType to find the candy's worth.
    Tell(&HalloweenCandyManager::HideAllCandies);
});

const Obeys candyCountdown(
    server_command::CandyCountdown, [](int seconds, int) { Tell(&HalloweenCandyManager::NewCandyCountdown, seconds); });

}
