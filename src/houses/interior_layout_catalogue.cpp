#include "houses/house_interiors_data.h"

#include <charconv>
#include <string_view>

namespace game {

namespace {

// What stands where in each house, one thing a line. The first letter tells what the line holds:
//   h  place and turn of the house, middle and size of its box
//   o  object: model, room, material, place, turn, scale
//   a  interact area: place, yaw, scale, middle and size of its trigger, then pairs of object and part
//   d  door: object, "turn" and the open leaf's turn, or "out" and place and turn of who comes out
//   w  waiting spot in the world; the first is the middle of the group
// Metres and degrees, local to the house. Turns and scales at the end that are left out are 0 and 1.
const char *const texts[]{
#include "houses/layouts/house_00.txt"
    ,
#include "houses/layouts/house_01.txt"
    ,
#include "houses/layouts/house_02.txt"
    ,
#include "houses/layouts/house_03.txt"
    ,
#include "houses/layouts/house_04.txt"
    ,
#include "houses/layouts/house_05.txt"
    ,
#include "houses/layouts/house_06.txt"
    ,
#include "houses/layouts/house_07.txt"
    ,
#include "houses/layouts/house_08.txt"
    ,
#include "houses/layouts/house_09.txt"
    ,
#include "houses/layouts/house_10.txt"
    ,
#include "houses/layouts/house_11.txt"
    ,
#include "houses/layouts/house_12.txt"
    ,
#include "houses/layouts/house_13.txt"
    ,
#include "houses/layouts/house_14.txt"
    ,
#include "houses/layouts/house_15.txt"
    ,
#include "houses/layouts/house_16.txt"
    ,
#include "houses/layouts/house_17.txt"
    ,
#include "houses/layouts/house_18.txt"
    ,
#include "houses/layouts/house_19.txt"
    ,
#include "houses/layouts/house_20.txt"
    ,
#include "houses/layouts/house_21.txt"
    ,
#include "houses/layouts/house_22.txt"
    ,
#include "houses/layouts/house_23.txt"
    ,
#include "houses/layouts/house_24.txt"
    ,
#include "houses/layouts/house_25.txt"
    ,
#include "houses/layouts/house_26.txt"
    ,
#include "houses/layouts/house_27.txt"
    ,
#include "houses/layouts/house_28.txt"
    ,
#include "houses/layouts/house_29.txt"
    ,
#include "houses/layouts/house_30.txt"
    ,
#include "houses/layouts/house_31.txt"
    ,
#include "houses/layouts/house_32.txt"
    ,
#include "houses/layouts/house_33.txt"
    ,
#include "houses/layouts/house_34.txt"
    ,
#include "houses/layouts/house_35.txt"
    ,
#include "houses/layouts/house_36.txt"
    ,
#include "houses/layouts/house_37.txt"
    ,
#include "houses/layouts/house_38.txt"
    ,
#include "houses/layouts/house_39.txt"
    ,
#include "houses/layouts/house_40.txt"
    ,
#include "houses/layouts/house_41.txt"
    ,
#include "houses/layouts/house_42.txt"
    ,
#include "houses/layouts/house_43.txt"
    ,
#include "houses/layouts/house_44.txt"
    ,
#include "houses/layouts/house_45.txt"
    ,
#include "houses/layouts/house_46.txt"
    ,
#include "houses/layouts/house_47.txt"
    ,
#include "houses/layouts/house_48.txt"
    ,
#include "houses/layouts/house_49.txt"
    ,
#include "houses/layouts/house_50.txt"
    ,
#include "houses/layouts/house_51.txt"

};

/// Reads the words of one line.
class Words {
public:
    explicit Words(std::string_view line) : at(line.data()), end(at + line.size()) {}

    bool More() {
        while (at < end && *at == ' ')
            ++at;
        return at < end;
    }
    std::string_view Word() {
        More();
        const char *first = at;
        while (at < end && *at != ' ')
            ++at;
        return {first, static_cast<std::size_t>(at - first)};
    }
    template <class T> T Number(T otherwise = 0) {
        if (More()) at = std::from_chars(at, end, otherwise).ptr;
        return otherwise;
    }
    Vec3 Vector(Vec3 otherwise = Zero) {
        for (int axis = 0; axis < 3; ++axis)
            otherwise[axis] = Number(otherwise[axis]);
        return otherwise;
    }

private:
    const char *at, *end;
};

HeistPropPlacement ReadObject(Words &words) {
    HeistPropPlacement object;
    object.modelId = words.Number<int>();
    object.roomId = words.Number<int>();
    object.materialIndex = words.Number<int>();
    object.position = words.Vector();
    object.rotation = words.Vector();
    object.scale = words.Vector(One);
    return object;
}

HeistLootSpot ReadArea(Words &words) {
    HeistLootSpot area;
    area.position = words.Vector();
    area.yaw = words.Number<float>();
    area.scale = words.Vector();
    area.triggerCenter = words.Vector();
    area.triggerSize = words.Vector();
    while (words.More())
        area.parts.push_back(words.Number<int>());
    return area;
}

HeistInteriorFixture ReadDoor(Words &words) {
    HeistInteriorFixture door;
    door.objectIndex = words.Number<int>();
    door.hasTeleport = words.Word() == "out";
    if (door.hasTeleport) {
        door.teleportPosition = words.Vector();
        door.teleportRotation = words.Vector();
    } else {
        door.moveRot = {true};
        door.openRot = {words.Vector()};
    }
    return door;
}

void Read(std::string_view text, HouseInteriorLayout &layout) {
    while (!text.empty()) {
        const std::size_t length = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, length);
        text.remove_prefix(std::min(length + 1, text.size()));
        if (line.empty()) continue;
        Words words(line.substr(1));
        switch (line.front()) {
        case 'h':
            layout.position = words.Vector();
            layout.rotation = words.Vector();
            layout.areaCenter = words.Vector();
            layout.areaSize = words.Vector();
            break;
        case 'o':
            layout.objects.push_back(ReadObject(words));
            break;
        case 'a':
            layout.interactAreas.push_back(ReadArea(words));
            break;
        case 'd':
            layout.doors.push_back(ReadDoor(words));
            break;
        case 'w':
            layout.waitingSpots.push_back(words.Vector());
            break;
        }
    }
}

}

void InteriorLayoutCatalogue(std::vector<HouseInteriorLayout> &layouts) {
    for (std::size_t house = 0; house < std::min(layouts.size(), std::size(texts)); ++house) {
        layouts[house] = {};
        layouts[house].objects.reserve(1500);
        Read(texts[house], layouts[house]);
        layouts[house].objects.shrink_to_fit();
    }
}

}
