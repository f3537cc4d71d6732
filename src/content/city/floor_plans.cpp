/*
 * Holds the plans of the shop and the garage and finds any plan by its name.
 */
#include "content/city/floor_plans.h"

#include <stdexcept>

namespace content::city {

// All rows of a plan need the same length, because Furnish takes the width from the first.
static const std::vector<FloorPlan> plans{
    // Small shops between the houses of the town
    {"Shop",
        {
            "####b###",
            "#SS..SS#",
            "#......#",
            "#.SS.*.#",
            "#.SS.CC#",
            "#......#",
            "#WWW#a##",
        },
        3.4f, 2, ""},

    {"Garage",
        {
            "##########",
            "#L......L#",
            "#........#",
            "#........#",
            "#........#",
            "#........#",
            "#OOOOOOOO#",
        },
        3.2f, 0, ""},
};

// The plans above are searched first and win over a business plan of the same name.
const FloorPlan &FindFloorPlan(std::string_view name) {
    for (const auto *list : {&plans, &BusinessPlans()})
        for (const FloorPlan &plan : *list)
            if (plan.name == name) return plan;
    throw std::invalid_argument("no such floor plan: " + std::string(name));
}

}
