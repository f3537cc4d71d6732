#pragma once

#include "engine/math.h"
#include "engine/random.h"

#include <string>

namespace content {

using namespace engine;

/// The two builds of people, numbered as the game's skeleton types.
enum class Build { Male, Female };

/// How somebody looks from whom parts are cut, in a few words.
struct PersonLook {
    enum class Hair { None, Stubbly, Short, Parted, Curly, Tail, Bob, Long, Bun, Crest, Swept };
    enum class Beard { None, Stubble, Sideburns, Moustache, Goatee, Full };
    enum class Top { TShirt, Vest, Shirt, Pullover, Hoodie, Jacket, Suit, Uniform, Blouse, Waistcoat };
    enum class Legs { Trousers, Jeans, Shorts, Skirt, Cargo };
    enum class Headwear { None, Cap, PeakedCap, Helmet, Beanie, Hood, Hat, Motorcycle };
    enum class Mask {
        None,
        Balaclava,
        Scarf,
        Plain,
        Grin,
        Skull
    }; // the last is a face, those before it are of plastic
    enum class Glasses { None, Clear, Dark };
    enum class Armour { None, Vest, Heavy };

    Build build = Build::Male;
    float weight = 0; // -1 slim to 1 heavy
    enum class Face { Even, Broad, Long, Rugged } face = Face::Even;
    Color skin{0.87f, 0.67f, 0.53f};
    Hair hair = Hair::Short;
    Color hairColor{0.15f, 0.1f, 0.07f};
    Beard beard = Beard::None;
    bool old = false;

    Top top = Top::TShirt;
    Color topColor{0.7f, 0.7f, 0.7f}, underColor{0.95f, 0.95f, 0.95f}; // what shows at the collar
    bool tie = false;
    bool open = false; // a jacket worn over something else
    bool shortSleeves = false;
    float loose = 0; // metres that clothes lie further off, to fit over others
    Legs legs = Legs::Jeans;
    Color legsColor{0.2f, 0.26f, 0.4f};
    Color shoes{0.1f, 0.1f, 0.1f};
    bool boots = false, gloves = false, belt = true;

    Headwear headwear = Headwear::None;
    Color headwearColor{0.1f, 0.1f, 0.1f};
    Mask mask = Mask::None;
    Color maskColor{0.9f, 0.9f, 0.88f};
    Glasses glasses = Glasses::None;
    Armour armour = Armour::None;
    Color armourColor{0.08f, 0.08f, 0.1f};
    std::string lettering;             // on chest and back, in capitals
    bool badge = false, radio = false; // on the chest

    bool operator==(const PersonLook &) const = default;
};

/// Who somebody is, told at first sight by clothes.
enum class PersonRole { Civilian, Police, Swat, Fbi, Guard, Gangster, Robber, Gunman, Clerk };

}
