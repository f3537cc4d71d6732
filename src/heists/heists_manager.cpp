#include "heists/heists_manager.h"

namespace game {

void HeistsManager::OnElementCreated(SpecialObject&)
{
    Unbuilt("HeistsManager::OnElementCreated");
}

void HeistsManager::OnElementDestroyed(SpecialObject&)
{
    Unbuilt("HeistsManager::OnElementDestroyed");
}

}
