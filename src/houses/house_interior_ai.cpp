#include "houses/house_interior_ai.h"

namespace game {

Vec3 HouseInteriorAI::GetHouseInteriorDestination(Vec3) {
    Unbuilt("HouseInteriorAI::GetHouseInteriorDestination");
    return NothingToDo;
}
void HouseInteriorAI::ResetState() { Unbuilt("HouseInteriorAI::ResetState"); }

}
