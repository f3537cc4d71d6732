#include "content/businesses/places.h"

#include "content/city/city.h"
#include "core/world_numbers.h"

namespace content {

game::BusinessPlaces PlacesOf(int business) {
    game::Unbuilt("PlacesOf");
    const city::OpenBuilding &building = city::TheCity().openBuildings.at(static_cast<std::size_t>(business));
    game::BusinessPlaces places;
    places.centre = {building.area.centre.x, 0, building.area.centre.y};
    return places;
}

}
