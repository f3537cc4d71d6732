/*
 * Parses floor plans from text compiled into the program and answers questions about them: which
 * room a place lies in, how high a storey is, where the opening above the stairs is. The text is
 * read once, at the first PlanOf, and the plans then stay for the whole run, so references to them
 * hold. Plan coordinates are seen from above: their y is the world's z.
 */
#include "content/houses/plans.h"

#include "core/world_numbers.h"

#include <algorithm>
#include <sstream>

namespace content::houses {

namespace {

const char *const text =
#include "content/houses/plans.txt"
    ;

// One record a line, led by its keyword; blank lines and unknown keywords are passed over. Records
// add to the latest plan, and a floor to its latest room, so a plan must precede the rest and a
// room its floors.
std::vector<Plan> Read() {
    std::vector<Plan> plans;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string word;
        if (!(words >> word)) continue;
        const auto vector = [&](Vec2 &to) { words >> to.x >> to.y; };
        if (word == "plan") {
            plans.emplace_back();
            for (int house; words >> house;)
                plans.back().houses.push_back(house);
        } else if (word == "room") {
            Plan::Room &room = plans.back().rooms.emplace_back();
            words >> room.storey >> room.kind;
        } else if (word == "floor") {
            Plan::Area &area = plans.back().rooms.back().floors.emplace_back();
            vector(area.low);
            vector(area.high);
        } else if (word == "gap") {
            Plan::Gap &gap = plans.back().gaps.emplace_back();
            words >> gap.storey;
            vector(gap.from);
            vector(gap.to);
            words >> gap.bottom >> gap.top;
        } else if (word == "rail") {
            Plan::Rail &rail = plans.back().rails.emplace_back();
            vector(rail.from);
            vector(rail.to);
        } else if (word == "stairs") {
            vector(plans.back().stairsFoot);
            vector(plans.back().stairsHead);
            words >> plans.back().stairsWidth;
        }
    }
    return plans;
}

}

float Plan::FloorOf(int storey) const {
    constexpr float Storey = 3.116f, Large = 3.739f;
    const int first = houses.front();
    if (first == game::Mansion) return Large * static_cast<float>(storey);
    // With house 10 first in the list, storey 0 lies at -3.116 and storey 1 at 0.
    return Storey * static_cast<float>(storey - (first == 10 || first == 11 ? 1 : 0)); // on a slope: one enters above
}

Plan::Area Plan::Opening() const {
    // Starting from a rail's end keeps the origin out of the box; the plan must have a rail.
    Area opening{rails.front().from, rails.front().from};
    for (const Rail &rail : rails)
        for (const Vec2 end : {rail.from, rail.to}) {
            opening.low = glm::min(opening.low, end);
            opening.high = glm::max(opening.high, end);
        }
    return opening;
}

int Plan::RoomAt(Vec3 place) const {
    int nearest = -1;
    float least = 0.6f;
    for (std::size_t i = 0; i < rooms.size(); ++i) {
        const float above = place.y - FloorOf(rooms[i].storey);
        // The bands overlap: a place at height 2.9 passes for storey 0 and for storey 1 at 3.116,
        // and the distance on the plan decides.
        if (above < -0.3f || above > 3.0f) continue;
        for (const Area &area : rooms[i].floors) {
            const Vec2 at{place.x, place.z}, inside = glm::clamp(at, area.low, area.high);
            const float away = glm::distance(at, inside);
            // Inside an area the distance is 0, so the first such room wins.
            if (away >= least) continue;
            least = away;
            nearest = static_cast<int>(i);
        }
    }
    return nearest;
}

const Plan &PlanOf(int house) {
    static const std::vector<Plan> plans = Read();
    const auto found = std::find_if(plans.begin(), plans.end(), [house](const Plan &plan) {
        return std::find(plan.houses.begin(), plan.houses.end(), house) != plan.houses.end();
    });
    return found == plans.end() ? plans.front() : *found;
}

int PlaceInPlan(int house) {
    const std::vector<int> &houses = PlanOf(house).houses;
    // For a house in no plan this is the first plan's house count, one past its last place.
    return static_cast<int>(std::find(houses.begin(), houses.end(), house) - houses.begin());
}

}
