#include "heists/heists_manager.h"

#include "characters/singleplayer.h"

namespace game {

void HeistsManager::OnStart() {
    if (Singleplayer::Instance) ++Singleplayer::Instance->readyToSetupPlayer;
}

void HeistsManager::HeistElementCreated(SpecialObject &) { Unbuilt("HeistsManager::HeistElementCreated"); }

void HeistsManager::HeistElementUnloaded(SpecialObject &) { Unbuilt("HeistsManager::HeistElementUnloaded"); }

void HeistsManager::CreateHeists(Team) { Unbuilt("HeistsManager::CreateHeists"); }

void HeistsManager::OnPlayerChangeTeam() { Unbuilt("HeistsManager::OnPlayerChangeTeam"); }

void HeistsManager::RemoveAllHeists() { Unbuilt("HeistsManager::RemoveAllHeists"); }

}
