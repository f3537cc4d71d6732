/*
 * Keeps the robberies' icons on both maps and the panel that tells about one of them.
 * CreateHeistIcon hands out a number that is also the entry's index in heistIcons, and the other
 * methods find the entry by it. UpdateHeistIconInfo stores the panel's contents and ties the big
 * icon's button to ShowHeistInfo, which fills the panel and remembers the number for
 * HeistInfoButtonPressed. DeleteHeistIcon only marks an entry as free, so the numbers of the
 * others go on matching their places. The flags inUse and shown decide which icons return when a
 * whole map's icons are switched on.
 */
#include "ui/map_ui_manager.h"

#include "core/game_colors.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "heists/heist_icon.h"
#include "player/the_player.h"

#include <algorithm>

namespace game {

namespace {

constexpr float StarShare = 0.33f;   // of the picture of three stars
constexpr int Marks = 1, Starts = 2; // what the panel's button does

// With two of three stars earned, the empty row is filled to 0.99 and the full row to 0.66. Both
// pictures are dereferenced unchecked, so callers test starsFull first.
void Fill(const HeistIconEntry &entry) {
    entry.starsClear->fill = static_cast<float>(entry.info.maxStars) * StarShare;
    entry.starsFull->fill = static_cast<float>(entry.info.stars) * StarShare;
}

/// None earned: no stars at all. All earned: the full ones alone.
void ShowStars(const HeistIconEntry &entry, bool on) {
    // Only entries of type sgHeistIcon own star rows; for the other types both references stay
    // empty.
    if (!entry.starsFull) return;
    const bool any = on && entry.info.stars > 0;
    entry.starsFull->SetEnabled(any);
    entry.starsClear->SetEnabled(any && entry.info.stars < entry.info.maxStars);
}

}

int MapUIManager::CreateHeistIcon(Vec3 worldPosition, MapIconType type, SpritePtr sprite) {
    const bool alone = type == MapIconType::sgHeistIcon;
    // A free entry is reused only for its own type, because the star rows are made once, together
    // with the entry, and depend on the type.
    auto found = std::find_if(heistIcons.begin(), heistIcons.end(),
        [&](const HeistIconEntry &entry) { return !entry.inUse && entry.type == type; });
    if (found == heistIcons.end()) {
        HeistIconEntry made;
        // Taken before the insertion, so the number equals the index the entry is about to get:
        // the first one is 0.
        made.id = static_cast<int>(heistIcons.size());
        made.type = type;
        made.miniMapIcon = heistIcon.Copy(&miniMapIcons->Object()).Get<HeistIcon>();
        made.bigMapIcon = heistIcon.Copy(&bigMapIcons->Object()).Get<HeistIcon>();
        if (alone) {
            made.starsClear = emptyStars.Copy(&bigMapStars->Object()).Get<Image>();
            made.starsFull = fullStars.Copy(&bigMapStars->Object()).Get<Image>();
        }
        // Inserting may move the whole list, so the iterator is renewed from the result. For the
        // same reason no reference to an entry may be held across a call of this method.
        found = heistIcons.insert(heistIcons.end(), std::move(made));
    }
    HeistIconEntry &entry = *found;
    entry.inUse = entry.shown = true;
    for (const Ref<HeistIcon> &icon : {entry.miniMapIcon, entry.bigMapIcon}) {
        icon->mainRect->SetAnchoredPosition(WorldToMap(worldPosition));
        icon->image->sprite = sprite;
        // A reused icon may still have its button and animation on from its last robbery. The
        // button comes back with UpdateHeistIconInfo.
        icon->DisableButton();
        icon->AnimateObjective(false);
    }
    entry.bigMapIcon->mainRect->SetSizeDelta(alone ? Vec2(48, 32) : Vec2(24, 24));
    entry.miniMapIcon->Show();
    if (bigMapIconsToggle->IsOn())
        entry.bigMapIcon->Show();
    else
        entry.bigMapIcon->Hide();
    // The stars wait for UpdateHeistIconInfo, since the counts in a reused entry still belong to
    // the robbery before.
    ShowStars(entry, false);
    return entry.id;
}

// Searches by comparison, so an unknown number does nothing here, whereas the methods that use
// at() throw. The pictures are kept for the next robbery of the same type.
void MapUIManager::DeleteHeistIcon(int id) {
    for (HeistIconEntry &entry : heistIcons) {
        if (entry.id != id) continue;
        entry.inUse = entry.shown = false;
        entry.miniMapIcon->FullHide();
        entry.bigMapIcon->FullHide();
        ShowStars(entry, false);
    }
}

// The entry stays in use, so it can't be handed out again; clearing shown also keeps the methods
// for whole maps from bringing the icon back.
void MapUIManager::HideHeistIcon(int id) {
    HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(id));
    entry.shown = false;
    entry.miniMapIcon->Hide();
    entry.bigMapIcon->Hide();
    ShowStars(entry, false);
}

void MapUIManager::ShowHeistIcon(int id) {
    HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(id));
    // Set even if neither map can show the icon now: ShowMiniMapHeistIcons and
    // ShowBigMapHeistIcons read it later, on leaving an interior or turning the toggle on.
    entry.shown = true;
    if (!inInterior) entry.miniMapIcon->Show();
    if (!bigMapIconsToggle->IsOn()) return;
    entry.bigMapIcon->Show();
    ShowStars(entry, true);
}

void MapUIManager::AnimateHeistIcon(int id, Color color) {
    HeistIcon &icon = *heistIcons.at(static_cast<std::size_t>(id)).bigMapIcon;
    icon.SetObjectiveColor(color);
    icon.AnimateObjective(true);
}

void MapUIManager::StopHeistIconAnimation(int id) {
    heistIcons.at(static_cast<std::size_t>(id)).bigMapIcon->AnimateObjective(false);
}

void MapUIManager::UpdateHeistIconInfo(int id, Ref<SceneObject> heist, int previewIndex, std::string title,
    std::string money, int maxStars, int stars, int buttonMode) {
    HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(id));
    entry.info = {id, heist, previewIndex, std::move(title), std::move(money), maxStars, stars, buttonMode};
    HeistIcon &icon = *entry.bigMapIcon;
    icon.EnableButton();
    // Without clearing, each update would add one more handler and a single press would open the
    // panel several times. The handler captures the number, not the entry, because the list may
    // move.
    icon.button->Pressed.Clear();
    icon.button->Pressed.Add(this, [this, id] { ShowHeistInfo(id); });
    if (!entry.starsFull) return;
    // Shifts the row right when fewer stars are possible, as part of the picture is then unfilled:
    // three give 0, two 6.5 and one 13 units.
    const Vec2 below(13 - 6.5f * static_cast<float>(maxStars - 1), -22);
    for (const Ref<Image> &row : {entry.starsClear, entry.starsFull})
        row->Get<UiRect>()->SetAnchoredPosition(icon.mainRect->AnchoredPosition() + below);
    Fill(entry);
    ShowStars(entry, bigMapIconsToggle->IsOn());
}

// Changes only the earned stars; title, money and button stay as the longer overload left them.
// The panel picks up the new number the next time ShowHeistInfo runs.
void MapUIManager::UpdateHeistIconInfo(int id, int stars) {
    HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(id));
    entry.info.stars = stars;
    if (!entry.starsFull) return;
    Fill(entry);
    ShowStars(entry, bigMapIconsToggle->IsOn());
}

// The panel

void MapUIManager::ShowHeistInfo(int id) {
    const HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(id));
    const HeistIconInfo &info = entry.info;
    heistInfo.panel->Object().MoveToBack();
    heistInfo.panel->SetAnchoredPosition(entry.bigMapIcon->mainRect->AnchoredPosition());
    const auto picture = static_cast<std::size_t>(info.previewIndex);
    // A negative index becomes a huge unsigned number, so it ends like one past the end: with no
    // picture.
    heistInfo.preview->sprite = picture < previewSprites.size() ? previewSprites[picture] : nullptr;
    heistInfo.titleText->SetText(info.title);
    heistInfo.moneyText->SetText(info.moneyText);
    const GameColors &colours = *GameColors::Instance;
    const bool cop = player::IsCop();
    heistInfo.moneyText->color = cop ? colours.copBlue : colours.robberRed;

    // The same shift as below the icon, at the panel's scale: 0 for three stars, 8 for two, 16 for
    // one.
    const Vec2 place(24 - 8 * static_cast<float>(info.maxStars), -87);
    const auto row = [&](Image &image, int stars, bool on) {
        image.SetEnabled(on);
        if (!on) return;
        image.Get<UiRect>()->SetAnchoredPosition(place);
        image.fill = static_cast<float>(stars) * StarShare;
    };
    // The empty row reaches as far as the possible stars and the full row as far as the earned
    // ones; a row that is off keeps its old place and fill.
    row(*heistInfo.starsClear, info.maxStars, info.stars < info.maxStars);
    row(*heistInfo.starsFull, info.stars, info.stars > 0);

    constexpr Color Grey{0.27450982f, 0.27450982f, 0.27450982f, 1};
    heistInfo.button->color = info.buttonMode == Marks ? Grey : colours.copBlue;
    heistInfo.buttonText->SetText(info.buttonMode == Marks ? "Add Marker" : "Start");
    heistInfo.panel->Object().SetActive(true);
    shownHeistInfoIcon = id;
}

void MapUIManager::HideHeistInfo() { heistInfo.panel->Object().SetActive(false); }

bool MapUIManager::HeistInfoActive() const { return heistInfo.panel->Object().IsActive(); }

// Both icons got the same map position in CreateHeistIcon, so the small one serves as well.
// PlaceMarker moves a marker that is already set, where AddMarker would take it away.
void MapUIManager::MarkHeist(int id) {
    PlaceMarker(heistIcons.at(static_cast<std::size_t>(id)).miniMapIcon->mainRect->AnchoredPosition());
}

void MapUIManager::HeistInfoButtonPressed() {
    // Closing the panel leaves shownHeistInfoIcon as it was, so the entry can still be looked up
    // afterwards.
    HideHeistInfo();
    const HeistIconEntry &entry = heistIcons.at(static_cast<std::size_t>(shownHeistInfoIcon));
    if (entry.info.buttonMode == Marks) {
        MarkHeist(entry.id);
    } else if (entry.info.buttonMode == Starts) {
        HideBigMap(false);
        // The robbery's object may be empty; then the map closes and nothing is sent.
        if (entry.info.heistObject) entry.info.heistObject->Send("StartHeist");
    }
}

// Goes by list order and tests only inUse, so an icon hidden by HideHeistIcon counts too.
UiRect *MapUIManager::GetActiveIcon() const {
    for (const HeistIconEntry &entry : heistIcons)
        if (entry.inUse) return entry.bigMapIcon->mainRect.Get();
    return nullptr;
}

// Together

void MapUIManager::HideMiniMapHeistIcons() {
    for (const HeistIconEntry &entry : heistIcons)
        entry.miniMapIcon->Hide();
}

void MapUIManager::ShowMiniMapHeistIcons() {
    for (const HeistIconEntry &entry : heistIcons)
        if (entry.inUse && entry.shown) entry.miniMapIcon->Show();
}

void MapUIManager::ShowBigMapHeistIcons(bool on) {
    for (const HeistIconEntry &entry : heistIcons) {
        // Switching on passes over robberies hidden one by one; switching off takes every entry in
        // use. The flag shown isn't touched, so the toggle can go back and forth without losing
        // which ones were hidden.
        if (!entry.inUse || (on && !entry.shown)) continue;
        if (on)
            entry.bigMapIcon->Show();
        else
            entry.bigMapIcon->Hide();
        ShowStars(entry, on);
    }
}

/// Each frame while the small map is shown: they stay upright.
void MapUIManager::TurnMiniMapHeistIcons() {
    // Worked out once, as the map's angle is the same for all icons within a frame.
    const Quat upright = IconCounterRotation();
    for (const HeistIconEntry &entry : heistIcons)
        if (entry.inUse && entry.shown) entry.miniMapIcon->mainRect->Object().SetLocalRotation(upright);
}

/// Each frame while the big map is shown.
void MapUIManager::TurnBigMapObjectives() {
    constexpr float Speed = 40; // degrees a second
    for (const HeistIconEntry &entry : heistIcons) {
        if (!entry.inUse || !entry.shown || !entry.bigMapIcon->animateObjective) continue;
        SceneObject &ring = entry.bigMapIcon->objectiveRect->Object();
        // Multiplied onto the present rotation, so the ring goes on from where it stood; a frame
        // of 0.05 seconds adds 2 degrees.
        ring.SetLocalRotation(ring.LocalRotation() * FromAngles(0, 0, Speed * Time::Delta()));
    }
}

}
