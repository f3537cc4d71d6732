#include "ui/map_ui_manager.h"

namespace game {

void MapUIManager::ShowWantedArea() { Unbuilt("MapUIManager::ShowWantedArea"); }

void MapUIManager::UpdateWantedArea(Vec3, float) { Unbuilt("MapUIManager::UpdateWantedArea"); }

void MapUIManager::HideWantedArea() { Unbuilt("MapUIManager::HideWantedArea"); }

void MapUIManager::ShowHighRiskArea(std::shared_ptr<SphereZone>) { Unbuilt("MapUIManager::ShowHighRiskArea"); }

void MapUIManager::HideHighRiskArea(const std::shared_ptr<SphereZone> &) { Unbuilt("MapUIManager::HideHighRiskArea"); }

void MapUIManager::UpdateHighRiskAreas(bool) { Unbuilt("MapUIManager::UpdateHighRiskAreas"); }

}
