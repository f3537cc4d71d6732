#include "ui/map_ui_manager.h"

namespace game {

int MapUIManager::CreateHeistIcon(Vec3, MapIconType, SpritePtr) {
    Unbuilt("MapUIManager::CreateHeistIcon");
    return -1;
}

void MapUIManager::DeleteHeistIcon(int) { Unbuilt("MapUIManager::DeleteHeistIcon"); }

void MapUIManager::HideHeistIcon(int) { Unbuilt("MapUIManager::HideHeistIcon"); }

void MapUIManager::ShowHeistIcon(int) { Unbuilt("MapUIManager::ShowHeistIcon"); }

void MapUIManager::AnimateHeistIcon(int, Color) { Unbuilt("MapUIManager::AnimateHeistIcon"); }

void MapUIManager::StopHeistIconAnimation(int) { Unbuilt("MapUIManager::StopHeistIconAnimation"); }

void MapUIManager::UpdateHeistIconInfo(int, Ref<SceneObject>, int, std::string, std::string, int, int, int) {
    Unbuilt("MapUIManager::UpdateHeistIconInfo");
}

void MapUIManager::UpdateHeistIconInfo(int, int) { Unbuilt("MapUIManager::UpdateHeistIconInfo"); }

void MapUIManager::ShowHeistInfo(int) { Unbuilt("MapUIManager::ShowHeistInfo"); }

void MapUIManager::HideHeistInfo() { Unbuilt("MapUIManager::HideHeistInfo"); }

void MapUIManager::HeistInfoButtonPressed() { Unbuilt("MapUIManager::HeistInfoButtonPressed"); }

bool MapUIManager::HeistInfoActive() const {
    Unbuilt("MapUIManager::HeistInfoActive");
    return false;
}

UiRect *MapUIManager::GetActiveIcon() const {
    Unbuilt("MapUIManager::GetActiveIcon");
    return nullptr;
}

void MapUIManager::HideMiniMapHeistIcons() { Unbuilt("MapUIManager::HideMiniMapHeistIcons"); }

void MapUIManager::ShowMiniMapHeistIcons() { Unbuilt("MapUIManager::ShowMiniMapHeistIcons"); }

void MapUIManager::ShowBigMapHeistIcons(bool) { Unbuilt("MapUIManager::ShowBigMapHeistIcons"); }

/// Each frame while the small map is shown: they stay upright.
void MapUIManager::TurnMiniMapHeistIcons() {
    if (!heistIcons.empty()) Unbuilt("MapUIManager::TurnMiniMapHeistIcons");
}

/// Each frame while the big map is shown, 40 degrees a second.
void MapUIManager::TurnBigMapObjectives() {
    if (!heistIcons.empty()) Unbuilt("MapUIManager::TurnBigMapObjectives");
}

}
