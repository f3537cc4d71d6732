/*
 * Keeps a list of dots whose entries are reused once their owner is gone; callers hold an entry's
 * index and feed it through SetMPlayerPosition. That method moves the small map's dot at once but,
 * while the big map is closed, usually only stores the position, which PlaceBigMapPlayerIcons
 * applies on opening. Following a player swaps his small dot for a pointer that UpdateChasePointer
 * places each frame, until he disconnects or is no longer spawned. Both maps share one blink
 * timer, since only one of them is updated in a frame.
 */
#include "ui/map_ui_manager.h"

#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"

/// Dots of everybody else on both maps, and the pointer to the one player who is followed.
namespace game {

namespace {

constexpr float MiniDot = 5, BigDot = 7, TrackedDot = 10; // units
constexpr float LitFor = 0.4f, DarkFor = 0.4f;            // seconds
constexpr float BlinkStep = 0.15f, SpottedFor = 2;        // seconds
// HiddenForNow marks a dot that belongs on the map but is dark because of the toggle or the
// blinking, so it can be lit again. Hidden means there is nothing to bring back until a new
// position arrives.
enum BigMapState { Hidden = 0, Shown = 1, HiddenForNow = 2 };

void SetSize(const Ref<Image> &dot, float size) { dot->Get<UiRect>()->SetSizeDelta(Vec2(size)); }

// Null when not online, so callers check it before use.
MPPlayersList *PlayersOnline() { return Online() ? MPClient::Instance->playersList.get() : nullptr; }

// Offline, or with an owner the list doesn't know, the answer is no.
bool IsSpawned(int owner) {
    MPPlayersList *players = PlayersOnline();
    const MPPlayerInfo *player = players ? players->GetPlayerInfo(owner) : nullptr;
    return player && player->isSpawned;
}

}

/// Dots lie above the robberies' icons, so their containers come after those.
void MapUIManager::MakePlayerIcons() {
    const auto above = [](const UiRect &icons) {
        SceneObject &parent = *icons.Object().Parent();
        UiRect &dots = ui::NewRect(parent, "People", {0.5f, 0.5f}, {0, 0}, {0, 0});
        dots.Fill();
        return Ref<UiRect>(dots);
    };
    miniMapPlayerIcons = above(*miniMapIcons);
    bigMapPlayerIcons = above(*bigMapIcons);
    miniMapData.spottedIcon->Object().MoveToBack();
    bigMapData.spottedIcon->Object().MoveToBack();
    bigMapData.playerArrow->Object().MoveToBack(); // the crew stands around him
}

// Takes the first free entry or makes a new one. The owner's number must not be 0, since that
// marks an entry as free and the next call would hand it out again.
int MapUIManager::CreateMPlayerIcon(int ownerId, Color color, float) {
    const auto free = std::find_if(
        playerIcons.begin(), playerIcons.end(), [](const PlayerIconEntry &entry) { return entry.ownerId == 0; });
    // Worked out before the list grows, because growing invalidates the iterator. With three
    // entries and none free it gives 3, the index of the one about to be made.
    const int id = static_cast<int>(free - playerIcons.begin());
    if (free == playerIcons.end()) {
        PlayerIconEntry &made = playerIcons.emplace_back();
        made.miniMapIcon = characterDot.Copy(&miniMapPlayerIcons->Object()).Get<Image>();
        made.bigMapIcon = characterDot.Copy(&bigMapPlayerIcons->Object()).Get<Image>();
        made.miniMapIcon->SetEnabled(false);
        made.bigMapIcon->SetEnabled(false);
        // The small dot keeps this size for good. The big one is sized at each reuse below, since
        // following a player enlarges it.
        SetSize(made.miniMapIcon, MiniDot);
    }
    PlayerIconEntry &entry = playerIcons[static_cast<std::size_t>(id)];
    entry.ownerId = ownerId;
    // Nothing is drawn until SetMPlayerPosition supplies a place.
    entry.bigMapState = Hidden;
    entry.status = 0;
    entry.miniMapIcon->sprite = entry.bigMapIcon->sprite = mPlayerNormalSprite;
    SetSize(entry.bigMapIcon, BigDot);
    SetMPlayerColor(id, color);
    return id;
}

// Null for -1 too, so chasedIcon can be passed in when nobody is followed. The pointer holds only
// until the list grows.
PlayerIconEntry *MapUIManager::PlayerIcon(int id) {
    return id >= 0 && id < static_cast<int>(playerIcons.size()) ? &playerIcons[static_cast<std::size_t>(id)] : nullptr;
}

void MapUIManager::DeleteMPlayerIcon(int id) {
    PlayerIconEntry *entry = PlayerIcon(id);
    if (!entry) return;
    if (id == chasedIcon) StopChasingPlayer(false); // or the next owner of this entry would be followed
    // The entry stays in the list, so the numbers of those after it remain right.
    entry->ownerId = 0;
    entry->bigMapState = Hidden;
    entry->miniMapIcon->SetEnabled(false);
    entry->bigMapIcon->SetEnabled(false);
}

void MapUIManager::SetMPlayerColor(int id, Color color) {
    const PlayerIconEntry *entry = PlayerIcon(id);
    if (!entry) return;
    entry->miniMapIcon->color = entry->bigMapIcon->color = color;
    if (chasing && id == chasedIcon) chaseIcon->color = color;
}

void MapUIManager::UpdateMPlayerStatus(int id, float health) {
    PlayerIconEntry *entry = PlayerIcon(id);
    const int status = health <= 0 ? 1 : 0;
    // An unchanged status ends here, so calling this repeatedly with the same health costs little.
    if (!entry || entry->status == status) return;
    entry->status = status;
    const SpritePtr &sprite = status == 1 ? mPlayerDeadSprite : mPlayerNormalSprite;
    entry->miniMapIcon->sprite = entry->bigMapIcon->sprite = sprite;
    if (id == chasedIcon) chaseIcon->sprite = sprite;
}

void MapUIManager::SetMPlayerPosition(int id, Vec3 position, bool showOnMiniMap, bool showOnBigMap, bool forceBigMap) {
    PlayerIconEntry *entry = PlayerIcon(id);
    if (!entry) return;
    const MPClient *client = Online() ? MPClient::Instance.Get() : nullptr;
    bool tracked = id == chasedIcon;
    if (tracked) chasePosition = position;
    // Whoever is due on the small map, or is being followed, belongs on the big one as well.
    showOnBigMap = showOnBigMap || showOnMiniMap || tracked;
    showOnMiniMap = showOnMiniMap && !tracked; // the pointer stands for it
    // The server's ban ends the chase no matter whose position has come in. tracked has to drop
    // with it, or the rest of this call would still treat the dot as the followed one.
    if (client && client->serverInfo.disablePlayerTracking && chasing) {
        StopChasingPlayer(false);
        tracked = false;
    }
    const bool visible = !client || !client->serverInfo.hidePlayersMapIcon;

    const Vec2 place = WorldToMap(position);
    const bool onMiniMap = visible && showOnMiniMap;
    if (entry->miniMapIcon->IsEnabled() != onMiniMap) entry->miniMapIcon->SetEnabled(onMiniMap);
    if (onMiniMap) entry->miniMapIcon->Get<UiRect>()->SetAnchoredPosition(place);

    Image &dot = *entry->bigMapIcon;
    if (visible && showOnBigMap) {
        // The followed dot's state is left alone here, because BlinkBigMap switches it in turn.
        if (PeopleOnBigMap() && !tracked) entry->bigMapState = Shown;
        // Stored before the early return, as PlaceBigMapPlayerIcons needs it when the map opens.
        // forceBigMap moves the dot even while the map is closed.
        entry->position = position;
        if (!bigMapShown && !forceBigMap) return;
        dot.Get<UiRect>()->SetAnchoredPosition(place);
        if (!dot.IsEnabled() && entry->bigMapState == Shown) dot.SetEnabled(true);
    } else if ((dot.IsEnabled() || entry->bigMapState != Hidden) && !tracked) {
        dot.SetEnabled(false);
        // This keeps PlaceBigMapPlayerIcons from lighting the dot again when the map is next
        // opened.
        entry->bigMapState = Hidden;
    }
}

// The big map

/// Alone, one switch serves for robberies and people.
bool MapUIManager::PeopleOnBigMap() const {
    return bigMapMPlayersToggle->IsOn() && (!Alone() || bigMapIconsToggle->IsOn());
}

/// While the map is closed, they stay where they were.
void MapUIManager::PlaceBigMapPlayerIcons() {
    for (const PlayerIconEntry &entry : playerIcons) {
        if (entry.ownerId == 0 || entry.bigMapState == Hidden) continue;
        // Online, somebody who isn't spawned stays dark but keeps his state.
        const bool there = !Online() || IsSpawned(entry.ownerId);
        if (there) entry.bigMapIcon->Get<UiRect>()->SetAnchoredPosition(WorldToMap(entry.position));
        entry.bigMapIcon->SetEnabled(there && PeopleOnBigMap());
    }
}

void MapUIManager::ShowBigMapPlayerIcons(bool on) {
    for (PlayerIconEntry &entry : playerIcons) {
        // Showing wakes only dots that were hidden for now and hiding takes only shown ones, so a
        // Hidden dot can't be lit by the toggle.
        if (entry.ownerId == 0 || entry.bigMapState != (on ? HiddenForNow : Shown)) continue;
        entry.bigMapState = on ? Shown : HiddenForNow;
        entry.bigMapIcon->SetEnabled(on);
    }
}

// Following somebody

void MapUIManager::MakeChasePointer() {
    // Copied beside the robberies' icons rather than among them. Image and canvas are both off
    // until somebody is followed.
    SceneObject &pointer = chasePointer.Copy(miniMapIcons->Object().Parent());
    chaseIconRect = pointer.Get<UiRect>();
    chaseIcon = pointer.Get<Image>();
    chaseIconLayer = pointer.Get<Canvas>();
    chaseIcon->SetEnabled(false);
    chaseIconLayer->SetEnabled(false);
}

void MapUIManager::StartChasingPlayer(int ownerId) {
    const auto found = std::find_if(playerIcons.begin(), playerIcons.end(),
        [ownerId](const PlayerIconEntry &entry) { return entry.ownerId != 0 && entry.ownerId == ownerId; });
    // Nothing happens if the player has no dot or, as when not online, no pointer was made.
    if (found == playerIcons.end() || !chaseIcon) return;
    // Gives the player followed until now his small dot back. It doesn't change the list, so the
    // iterator stays good.
    StopChasingPlayer(true); // of another
    chasing = true;
    chasedIcon = static_cast<int>(found - playerIcons.begin());
    // The last stored position serves until the next SetMPlayerPosition.
    chasePosition = found->position;
    chaseIcon->color = found->miniMapIcon->color;
    chaseIcon->sprite = mPlayerNormalSprite;
    // With the small map closed the pointer stays dark; ShowPointerLayers lights it later because
    // chasing is set.
    chaseIcon->SetEnabled(miniMapShown);
    chaseIconLayer->SetEnabled(miniMapShown);
    found->miniMapIcon->SetEnabled(false);
    SetSize(found->bigMapIcon, TrackedDot);
}

// Does nothing if nobody is followed. Without restoreMiniIcon the small dot stays dark until
// SetMPlayerPosition decides about it anew.
void MapUIManager::StopChasingPlayer(bool restoreMiniIcon) {
    if (chasedIcon == -1) return;
    chasing = false;
    chaseIcon->SetEnabled(false);
    chaseIconLayer->SetEnabled(false);
    PlayerIconEntry &entry = playerIcons.at(static_cast<std::size_t>(chasedIcon));
    entry.miniMapIcon->SetEnabled(restoreMiniIcon);
    SetSize(entry.bigMapIcon, BigDot);
    chasedIcon = -1;
}

int MapUIManager::GetChaseOwnerId() const {
    return chasedIcon == -1 ? -1 : playerIcons.at(static_cast<std::size_t>(chasedIcon)).ownerId;
}

void MapUIManager::UpdateChasePointer() {
    const int owner = GetChaseOwnerId();
    MPPlayersList *players = PlayersOnline();
    // Checked each frame, so the pointer goes as soon as the player disconnects or is no longer
    // spawned.
    if (owner > 0 && players && players->IsPlayerConnected(owner) && IsSpawned(owner))
        PlaceMiniMapPointer(*chaseIconRect, WorldToMap(chasePosition));
    else
        StopChasingPlayer(false);
}

// Blinking

bool MapUIManager::WaitsForRevive(const PlayerIconEntry &entry) const {
    // The order matters: offline there is no list to ask, and free entries have no player to ask
    // about.
    MPPlayersList *players = PlayersOnline();
    return players && entry.ownerId != 0 && entry.bigMapState != Hidden &&
           players->GetPlayerData(entry.ownerId).waitingRevive > 0;
}

/// 1: the lit phase begins, −1: the dark one.
int MapUIManager::CountBlink() {
    blinkTimer += Time::Delta();
    // The timer counts from 0 to 0.4 for the dark phase, jumps to -0.5 and climbs to -0.1 for the
    // lit one, then returns to 0. Each change is reported once; the frames between give 0.
    if (blinkTimer > DarkFor) {
        blinkTimer = -LitFor - 0.1f;
        return 1;
    }
    if (blinkTimer <= -0.1f || blinkTimer >= 0) return 0;
    blinkTimer = 0;
    return -1;
}

/// Who waits to be revived shows the dead and the usual picture in turn.
void MapUIManager::BlinkWaiting(bool lit, bool onMiniMap) {
    if (!Online()) return;
    for (int id = 0; id < static_cast<int>(playerIcons.size()); ++id) {
        const PlayerIconEntry &entry = *PlayerIcon(id);
        if (!WaitsForRevive(entry)) continue;
        // On the small map the followed player's dot is off, so the pointer blinks in its place.
        const Ref<Image> &dot = !onMiniMap ? entry.bigMapIcon : id == chasedIcon ? chaseIcon : entry.miniMapIcon;
        dot->SetEnabled(lit);
        // The picture is swapped as the dot goes dark, so the change isn't seen. The health is
        // made up to flip the status: 100 turns a dead picture into the usual one, 0 the other way
        // round.
        if (!lit) UpdateMPlayerStatus(id, entry.status == 1 ? 100 : 0);
    }
}

void MapUIManager::BlinkMiniMap() {
    if (const int phase = CountBlink()) BlinkWaiting(phase > 0, true);
}

void MapUIManager::BlinkBigMap() {
    const int phase = CountBlink();
    if (phase == 0) return;
    const bool lit = phase > 0;
    bigMapData.playerArrow->SetEnabled(lit);
    if (PlayerIconEntry *tracked = PlayerIcon(chasedIcon)) {
        tracked->bigMapIcon->SetEnabled(lit);
        // The state changes along with the picture, because SetMPlayerPosition lights any dot that
        // is Shown and would otherwise end the dark phase early.
        tracked->bigMapState = lit ? Shown : HiddenForNow;
    }
    BlinkWaiting(lit, false);
}

// Seen by the police

void MapUIManager::ShowSpottedIcon(int id) {
    const PlayerIconEntry *entry = PlayerIcon(id);
    if ((!miniMapShown && !bigMapShown) || !entry || inInterior) return;
    SceneObject &mark = miniMapData.spottedIcon->Object();
    miniMapData.spottedIcon->SetEnabled(true);
    entry->miniMapIcon->Object().MoveToBack();
    // As a child of the dot the mark moves along with it, so only its rotation needs care.
    mark.SetParent(&entry->miniMapIcon->Object(), false);
    mark.Get<UiRect>()->SetAnchoredPosition({0, 0});
    mark.SetLocalRotation(IconCounterRotation());
    // An earlier blink has to end first, or two routines would switch the same picture; the new
    // one runs its full time.
    Stop(spottedRoutine);
    Start(spottedRoutine, BlinkSpottedIcon(SpottedFor));
}

Routine MapUIManager::BlinkSpottedIcon(float seconds) {
    // Two seconds in steps of 0.15 make 14 passes, lit and dark in turn, beginning lit.
    for (bool lit = true; seconds > 0; lit = !lit, seconds -= BlinkStep) {
        // The map may have turned during the wait, so the mark is set upright again each time it
        // lights.
        if (lit) miniMapData.spottedIcon->Object().SetLocalRotation(IconCounterRotation());
        miniMapData.spottedIcon->SetEnabled(lit);
        co_await Seconds(BlinkStep);
    }
    miniMapData.spottedIcon->SetEnabled(false);
}

}
