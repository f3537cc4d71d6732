#include "ui/map_ui_manager.h"

namespace game {

void MapUIManager::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void MapUIManager::ShowMiniMap() { Unbuilt("MapUIManager::ShowMiniMap"); }

void MapUIManager::HideMiniMap() { Unbuilt("MapUIManager::HideMiniMap"); }

void MapUIManager::ShowBigMap() { Unbuilt("MapUIManager::ShowBigMap"); }

void MapUIManager::HideBigMap(bool) { Unbuilt("MapUIManager::HideBigMap"); }

void MapUIManager::SetInInterior(bool) { Unbuilt("MapUIManager::SetInInterior"); }

void MapUIManager::SetPlayerArrowColor(Color) { Unbuilt("MapUIManager::SetPlayerArrowColor"); }

void MapUIManager::BigMapIconsToggleChanged() { Unbuilt("MapUIManager::BigMapIconsToggleChanged"); }

void MapUIManager::BigMapMPlayersToggleChanged() { Unbuilt("MapUIManager::BigMapMPlayersToggleChanged"); }

void MapUIManager::AddMarker() { Unbuilt("MapUIManager::AddMarker"); }

Vec2 MapUIManager::GetMarkerWorldPosition() const { return MapToWorld(markerMapPosition); }

void MapUIManager::ShowObjective(Vec3, Color) { Unbuilt("MapUIManager::ShowObjective"); }

void MapUIManager::HideObjective() { Unbuilt("MapUIManager::HideObjective"); }

void MapUIManager::ShowFuelMarker() { Unbuilt("MapUIManager::ShowFuelMarker"); }

void MapUIManager::HideFuelMarker() { Unbuilt("MapUIManager::HideFuelMarker"); }

}
