#include "characters/actors_manager.h"

namespace game {

AICharacter*ActorsManager::SpawnPed(int, Vec3, Vec3)
{
    Unbuilt("ActorsManager::SpawnPed");
    return nullptr;
}

}
