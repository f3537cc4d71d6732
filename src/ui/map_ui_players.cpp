#include "ui/map_ui_manager.h"

namespace game {

int MapUIManager::CreateMPlayerIcon(int, Color, float) {
    Unbuilt("MapUIManager::CreateMPlayerIcon");
    return -1;
}

void MapUIManager::DeleteMPlayerIcon(int) { Unbuilt("MapUIManager::DeleteMPlayerIcon"); }

void MapUIManager::SetMPlayerColor(int, Color) { Unbuilt("MapUIManager::SetMPlayerColor"); }

void MapUIManager::UpdateMPlayerStatus(int, float) { Unbuilt("MapUIManager::UpdateMPlayerStatus"); }

void MapUIManager::SetMPlayerPosition(int, Vec3, bool, bool, bool) { Unbuilt("MapUIManager::SetMPlayerPosition"); }

void MapUIManager::StartChasingPlayer(int) { Unbuilt("MapUIManager::StartChasingPlayer"); }

void MapUIManager::StopChasingPlayer(bool) { Unbuilt("MapUIManager::StopChasingPlayer"); }

int MapUIManager::GetChaseOwnerId() const {
    Unbuilt("MapUIManager::GetChaseOwnerId");
    return -1;
}

void MapUIManager::ShowSpottedIcon(int) { Unbuilt("MapUIManager::ShowSpottedIcon"); }

}
