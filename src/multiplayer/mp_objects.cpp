#include "multiplayer/mp_objects.h"

namespace game {

void MPObjects::ObjectStatusChanged(int, int) { Unbuilt("MPObjects::ObjectStatusChanged"); }

void MPObjects::ObjectLoaded(SpecialObject &) { Unbuilt("MPObjects::ObjectLoaded"); }

void MPObjects::ObjectUnloaded(SpecialObject &) { Unbuilt("MPObjects::ObjectUnloaded"); }

}
