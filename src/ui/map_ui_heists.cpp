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

}
