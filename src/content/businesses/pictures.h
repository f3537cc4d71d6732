#pragma once

#include "engine/mesh.h"

/// One picture for all that is inside the businesses: floors, walls and what hangs, stands or glows there. Colours
/// multiply with the vertices'.
namespace content {

enum class Picture : std::uint8_t {
    Plain,
    // Floors and ceilings; each goes on in its neighbours
    WetTiles,
    Horseshoes, // a carpet
    Marble,
    Fans, // a carpet
    Limestone,
    Parquet,
    IceFloor,
    Linoleum,
    Concrete,
    Coffers,
    Panels,
    Acoustic,
    // Walls
    Damask,
    Wainscot,
    Planks,
    Safes, // deposit boxes
    // Things
    Fridge,
    Goods,
    Snacks,
    Odds, // what the screens of the Bet Center show
    Race,
    Countdown,
    Reels, // of a slot machine
    SlotArt,
    Cards, // a gaming table
    Roulette,
    Wheel, // of fortune
    Clock,
    Badge,
    Wanted,
    Poster,
    Board, // photographs and red thread
    Rack,  // of servers
    Screen,
    Logo,
    Compass, // a rose in the floor
    Locker,
    Papers,
    Lottery,
    Stars, // hand-written prices
    Binders,
    Keypad,
    BetWord,
    ExchangeWord,
    CashierWord,
    PoliceWord,
    CorpWord,
    EvidenceWord,
    JewelWord,
    VaultWord,
    CellsWord,
    // Paintings and what else hangs on walls
    Hills,
    Harbour,
    Portrait,
    Shapes,
    CityMap,
    Chart,
    Notice, // rules that nobody reads
    Diploma,
    FireSign,
    PowerSign,
    Count
};

/// From 0 to 1 on the thing, upwards, to the place on the whole picture.
engine::Vec2 PlaceOn(Picture picture, engine::Vec2 at);
std::shared_ptr<engine::Texture> PaintPictures();

}
