#include "multiplayer/mp_objects.h"

namespace game {

void MPObjects::ObjectLoaded(SpecialObject &) { Unbuilt("MPObjects::ObjectLoaded"); }

void MPObjects::ObjectUnloaded(SpecialObject &) { Unbuilt("MPObjects::ObjectUnloaded"); }

}
