/*
 * Passes messages between the game, the businesses' pieces and the robberies. Each HeistInfo holds
 * an object for robbers and one for cops, and SideOf picks the one for a team; a side left empty
 * is skipped. Pieces register as they are created and are kept in activeHeistElements, so
 * ReloadHeistElements can hand them to a robbery later on. The player's team is read at the time
 * of the call, not stored.
 */
#include "heists/heists_manager.h"

#include "characters/singleplayer.h"
#include "player/the_player.h"
#include "world/small_components.h"

namespace game {

namespace {

const Ref<SceneObject> &SideOf(const HeistInfo &heist, Team team) {
    return team == Team::Robbers ? heist.robberHeist : heist.copHeist;
}

}

void HeistsManager::OnCreated() {
    // A second manager destroys itself and leaves the first in place.
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void HeistsManager::OnStart() { ++Singleplayer::Instance->readyToSetupPlayer; }

// Pieces of the businesses

void HeistsManager::HeistElementCreated(SpecialObject &element) {
    activeHeistElements.emplace_back(element);
    if (const Ref<SceneObject> &side = SideOf(heists.at(static_cast<std::size_t>(element.heistId)), player::Team()))
        side->Send("OnElementCreated", Ref<SpecialObject>(element));
}

void HeistsManager::HeistElementUnloaded(SpecialObject &element) {
    // References whose object is already gone are cleared out along with the one that leaves.
    std::erase_if(activeHeistElements,
        [&](const Ref<SpecialObject> &active) { return !active || active == Ref<SpecialObject>(element); });
}

void HeistsManager::ReloadHeistElements(int heistId, int side) {
    const HeistInfo &heist = heists.at(static_cast<std::size_t>(heistId));
    const Ref<SceneObject> listener = side == RobberSide ? heist.robberHeist
                                      : side == CopSide  ? heist.copHeist
                                                         : Ref<SceneObject>();
    if (!listener) return;
    // The loop runs over a copy, so it stays valid if a listener adds or removes pieces while it
    // handles the message.
    const std::vector<Ref<SpecialObject>> elements = activeHeistElements;
    for (const Ref<SpecialObject> &element : elements)
        if (element && element->heistId == heistId) listener->Send("OnElementCreated", element);
}

// From the robberies

void HeistsManager::OnHeistStarted(int heistId) {
    if (player::Team() == Team::Cops) UpdateHeistsAvailability(-1, false, heistId);
    heists.at(static_cast<std::size_t>(heistId)).heistActive = true;
}

void HeistsManager::OnHeistEnded() {
    if (player::Team() == Team::Cops) UpdateHeistsAvailability(-1, true, -1);
}

void HeistsManager::UpdateHeistsAvailability(int heistId, bool available, int exceptHeistId) {
    const char *message = available ? "MakeHeistAvailable" : "MakeHeistUnavailable";
    for (int number = 0; number < static_cast<int>(heists.size()); ++number) {
        // With heistId -1 all but exceptHeistId are told, so (-1, false, 3) skips 3; with (2,
        // true, -1) the message goes to 2 alone. An exception of -1 matches no number.
        if (heistId == -1 ? number == exceptHeistId : number != heistId) continue;
        if (const Ref<SceneObject> &side = SideOf(heists[static_cast<std::size_t>(number)], player::Team()))
            side->Send(message);
    }
}

// From the game

void HeistsManager::CreateHeists(Team team) {
    for (const HeistInfo &heist : heists)
        if (const Ref<SceneObject> &side = SideOf(heist, team)) side->Send("CreateHeist");
}

void HeistsManager::RemoveAllHeists() {
    for (const HeistInfo &heist : heists) {
        if (heist.copHeist) heist.copHeist->Send("RemoveHeist");
        if (heist.robberHeist) heist.robberHeist->Send("RemoveHeist");
    }
}

void HeistsManager::OnPlayerChangeTeam() {
    for (const HeistInfo &heist : heists)
        if (const Ref<SceneObject> &side = SideOf(heist, player::Team()); heist.heistActive && side)
            side->Send("ForceEndHeist");
}

}
