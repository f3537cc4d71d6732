#include "ui/map_ui_manager.h"

namespace game {

void MapUIManager::ShowMiniMap() { Unbuilt("MapUIManager::ShowMiniMap"); }

void MapUIManager::HideMiniMap() { Unbuilt("MapUIManager::HideMiniMap"); }

void MapUIManager::HideBigMap(bool) { Unbuilt("MapUIManager::HideBigMap"); }

void MapUIManager::HideAdminPanel(bool) { Unbuilt("MapUIManager::HideAdminPanel"); }

void MapUIManager::SetInInterior(bool) { Unbuilt("MapUIManager::SetInInterior"); }

void MapUIManager::SetMPlayerColor(int, Color) { Unbuilt("MapUIManager::SetMPlayerColor"); }

void MapUIManager::SetPlayerArrowColor(Color) { Unbuilt("MapUIManager::SetPlayerArrowColor"); }

void MapUIManager::ShowFuelMarker() { Unbuilt("MapUIManager::ShowFuelMarker"); }

void MapUIManager::HideFuelMarker() { Unbuilt("MapUIManager::HideFuelMarker"); }

void MapUIManager::ShowBigMap() { Unbuilt("MapUIManager::ShowBigMap"); }

bool MapUIManager::BigMapActive() const {
    Unbuilt("MapUIManager::BigMapActive");
    return false;
}

bool MapUIManager::MiniMapActive() const {
    Unbuilt("MapUIManager::MiniMapActive");
    return true;
}

}
