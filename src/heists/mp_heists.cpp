/*
 * Keeps the game's picture of the online robberies in step with the server. Each robbery enters
 * itself in the registry during Setup, so the registry has to exist by then. An incoming update is
 * matched to its robbery by number, copied into it, and the change from the old step to the new
 * one decides what its business, its icon and its countdown do. The people of the business take
 * their pose from the same step when they come into sight.
 */
#include "heists/mp_heists.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "heists/mp_businesses.h"
#include "heists/robber_heist_dialog.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_actors_manager.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/world_messages.h"
#include "multiplayer/shared_objects.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/weaps_stats_ui.h"

#include <algorithm>

namespace game {

// One robbery

void MPHeist::Setup(const SceneObject &iconPlace) {
    MPHeists &heists = *MPHeists::Instance;
    const auto number = static_cast<std::size_t>(heistId);
    // Robberies may set up in whatever order: the list grows to fit the number, and the gaps stay
    // empty, which is why the loops over it test each entry. The id must be set before, as it is
    // the index.
    if (heists.heistInfo.size() <= number) heists.heistInfo.resize(number + 1);
    heists.heistInfo[number] = this;

    heistElements.clear();
    // The size of the list is the next element to ask for, so an element's index is its number in
    // the business. The first -1 ends it.
    for (int object; (object = ObjectOf(heistId, static_cast<int>(heistElements.size()))) != -1;)
        heistElements.push_back(object);

    highRiskAreaId = -1;
    // The scale is a width and the area wants a radius: 120 across gives 60.
    if (highRiskArea && Multiplayer::Instance)
        highRiskAreaId =
            Multiplayer::Instance->CreateHighRiskArea(highRiskArea->Position(), highRiskArea->LocalScale().x / 2);
    robbersIconId = AddIcon(robbersIconSprite, iconPlace.Position());
    copsIconId = AddIcon(copsIconSprite, iconPlace.Position());

    // A second Setup does not send the people again. Each character needs a spawn of the same
    // index, or at() throws.
    if (!heistActors.empty() || !MPActorsManager::Instance) return;
    for (std::size_t i = 0; i < heistActorCharacter.size(); i++) {
        const SceneObject &spawn = *heistActorSpawn.at(i);
        MPHeistActor *actor =
            MPActorsManager::Instance->CreateHeistActor(heistActorCharacter[i], spawn.Position(), spawn.Angles());
        heistActors.emplace_back(actor);
        if (actor) actor->mpHeistId = heistId;
    }
}

/// It appears once the player's team is known.
int MPHeist::AddIcon(const SpritePtr &sprite, Vec3 place) const {
    MapUIManager *map = MapUIManager::Instance.Get();
    if (!sprite || !map) return -1;
    const int icon = map->CreateHeistIcon(place, MapIconType::mpHeistIcon, sprite);
    map->HideHeistIcon(icon);
    return icon;
}

// Both icons go first, so that a change of team leaves none of the old one. Somebody who is
// neither robber nor cop sees neither icon.
void MPHeist::SyncWithTeam() {
    for (int icon : {robbersIconId, copsIconId})
        if (icon != -1) Tell(&MapUIManager::HideHeistIcon, icon);
    const Team team = player::Team();
    const int own = team == Team::Robbers ? robbersIconId : team == Team::Cops ? copsIconId : -1;
    if (own != -1) Tell(&MapUIManager::ShowHeistIcon, own);
    if (mainTrigger) mainTrigger->SetEnabled(true);
}

void MPHeist::ShowHeistInfoDialog() {
    Tell(&RobberHeistDialog::UpdateInfo);
    Tell(&DialogsUI::ShowRobberHeistDialog);
}

// A crew count of 0 is taken as 1 to avoid dividing by zero. Cents are dropped: 20000 among 3
// gives 6666 each.
int MPHeist::Share() const { return currentMoney / std::max(startCrewCount, 1); }

// Its people

CharacterAnimations *MPHeistActor::animations() const {
    return characterInfo ? characterInfo->animations.Get() : nullptr;
}

void MPHeistActor::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (characterInfo) characterInfo->OnCharacterStreamIn.Add(this, &MPHeistActor::OnCharacterStreamIn);
}

/// Who comes into sight during a robbery hides already.
void MPHeistActor::OnCharacterStreamIn() {
    const MPHeist *heist = mpHeistId != -1 && MPHeists::Instance ? MPHeists::Instance->HeistInfo(mpHeistId) : nullptr;
    if (!heist || !animations()) return;
    // Finished is greater than Begins too, so they go on hiding after the robbery until the step
    // falls back.
    animations()->PlayOtherAnimation(heist->heistStep >= MPHeist::Begins && heist->business->ClerksHide()
                                         ? OtherAnimation::Hide
                                         : OtherAnimation::None);
}

// All robberies

void MPHeists::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
}

// Compares ids instead of indexing, so a number that nobody has, such as -1, gives null.
MPHeist *MPHeists::HeistInfo(int number) const {
    for (const Ref<MPHeist> &heist : heistInfo)
        if (heist && heist->heistId == number) return heist.Get();
    return nullptr;
}

int MPHeists::FindPlayerHeistId(int playerNumber) const {
    for (std::size_t i = 0; i < heistInfo.size(); i++)
        if (heistInfo[i] && heistInfo[i]->IsMember(playerNumber)) return static_cast<int>(i);
    return -1;
}

void MPHeists::UpdateAllHeists() {
    for (const Ref<MPHeist> &heist : heistInfo)
        if (heist) heist->SyncWithTeam();
}

void MPHeists::HeistsUpdateReceived(const HeistsUpdateMessage &message) {
    for (const HeistData &record : message.heists)
        if (MPHeist *heist = HeistInfo(record.heist)) Apply(*heist, record);
}

const Hears<HeistsUpdateMessage> updates(
    [](const HeistsUpdateMessage &message) { Tell(&MPHeists::HeistsUpdateReceived, message); });

/// Steps are events: the same one may begin a countdown or tell of a success anew.
void MPHeists::Apply(MPHeist &heist, const HeistData &record) {
    // Must be read before the record overwrites it, since the branches below compare old and new.
    const int before = heist.heistStep;
    heist.DeserializeHeistData(record);
    const int now = heist.heistStep;
    const auto showPulse = [&](bool on) {
        if (heist.copsIconId == -1) return;
        if (on)
            Tell(&MapUIManager::AnimateHeistIcon, heist.copsIconId, colors::Red);
        else
            Tell(&MapUIManager::StopHeistIconAnimation, heist.copsIconId);
    };
    // A crew that breaks up while it gathers goes from Gathers to Open and matches no branch here:
    // there is nothing to reset yet.
    if (before == MPHeist::Finished && now == MPHeist::Open) {
        heist.business->OnHeistReset();
        showPulse(false);
    } else if (now == MPHeist::Begins) {
        heist.business->StartHeist();
        showPulse(true);
    } else if (now == MPHeist::Gathers) {
        // Counted anew from each record with this step: at 100 seconds with a startTime of 15 it
        // ends at 115.
        heist.startTimer = Time::Now() + static_cast<float>(heist.startTime);
        heist.stolenMoney = 0;
    } else if (now > MPHeist::Begins) {
        // A second Finished is not told to the crew again, while other steps may repeat.
        // Membership is judged by the crew that the record has just brought.
        const bool repeated = before == MPHeist::Finished && now == MPHeist::Finished;
        if (!repeated && heist.IsMember(MPClient::Instance->myPlayerId)) heist.business->OnObjectiveReached();
        if (now == MPHeist::Finished) showPulse(false);
    }
    // The button and the dialog show the robbery in whose business the player stands, so news of
    // others leaves them alone.
    if (heist.heistId != currentHeistInfo) return;
    Tell(&WeapsStatsUI::UpdateHeistInfoButton);
    Tell(&RobberHeistDialog::UnfreezeButton);
    Tell(&RobberHeistDialog::UpdateInfo);
}

void MPHeists::ElementStatusChanged(int heist, int element) {
    if (MPHeist *info = HeistInfo(heist)) info->business->ElementStatusChanged(element);
}

}
