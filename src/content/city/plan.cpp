/*
 * Gives the hand-written data of the city: how wide each kind of street is, and one constant plan
 * with the streets, coast, districts, buildings and fixed places. Nothing is computed here;
 * whoever needs a place asks for the plan and reads from the one object, which is filled at the
 * first request and then stays unchanged. Several lists describe the same spot independently of
 * each other, so a street, a building and the things belonging to it have to be moved together.
 * Greater x is further east and greater z further north.
 */
#include "content/city/plan.h"

#include "core/businesses.h"

namespace content::city {

StreetWidth WidthOf(StreetKind kind) {
    switch (kind) {
    // The first number is half the carriageway, so the two lanes of a Traffic street share 10 m
    // and each is 5 m wide.
    case StreetKind::Traffic:
        return {5, 3.5f};
    case StreetKind::Quiet:
        return {4, 3};
    case StreetKind::Lane:
        return {3.25f, 2};
    case StreetKind::Alley:
        return {2.5f, 1.2f};
    // A half carriageway of 0 leaves no roadway at all: what remains is pavement, 1.5 m to either
    // side of the line. Code that divides by the carriageway has to expect this zero, here and for
    // Shore.
    case StreetKind::Path:
        return {0, 1.5f};
    case StreetKind::Shore:
        return {0, 3};
    }
    // Reached only by a value that is none of the enumerators, and then both widths are 0. The
    // switch has no default on purpose of this kind of fallback: a compiler that warns about
    // unhandled enumerators can name a new StreetKind that has no width yet.
    return {};
}

// The plan is built inside the function, at the first call, so code that runs during the start of
// the program can ask for it without depending on the order in which globals are initialised. If
// several threads come first together, the language lets one build it while the others wait. The
// two `using enum` lines allow the bare names in the tables; an enumerator of the same name in
// StreetKind and BlockUse would clash here, which is why Coast, left out of them, is written in
// full.
const Plan &ThePlan() {
    using enum StreetKind;
    using enum BlockUse;
    // The members must stand in the order in which Plan declares them, and one left out would
    // silently be empty or zero. The order of the districts matters too, since they overlap and
    // the first match wins: Shore spans nearly everything and must stay last, or it would swallow
    // those behind it. An exception overrules this for one block: {370, 620} lies in no district
    // but Shore, a Meadow, and becomes a Park. Street lines often overshoot their last crossing,
    // as Jewel Avenue does from -310 to 690, because they are split and trimmed there.
    static const Plan plan{
        .seed = 20261,
        .streets =
            {
                {"Coast Road", Traffic,
                    {{440.5f, 640}, {304, 676}, {160, 680}, {16, 680}, {-100, 680}, {-238, 662}, {-345, 560},
                        {-395, 420}, {-405, 277}, {-405, 134}, {-400, -9}, {-370, -152}, {-205, -286}, {-85, -302},
                        {16, -304}, {190, -300}, {304, -295}, {440.5f, -280}, {440.5f, 640}}},

                // From south to north
                {"Dockers Avenue", Traffic, {{-205, -286}, {-222, -152}, {-240, -9}, {-240, 420}, {-238, 662}}},
                {"Mill Avenue", Traffic, {{-85, -302}, {-92, -152}, {-100, -9}, {-100, 134}}},
                {"Mill Avenue North", Traffic, {{-100, 277}, {-100, 690}}},
                {"Jewel Avenue", Traffic, {{16, -310}, {16, 690}}},
                {"Palm Avenue", Traffic, {{190, -300}, {176, -152}, {160, -9}, {160, 690}}},
                {"Garden Avenue", Traffic, {{304, -295}, {304, 676}}},

                // From west to east
                {"Anchor Street", Traffic, {{-400, -9}, {-222, -152}, {450, -152}}},
                {"Customs Street", Traffic, {{-400, -9}, {450, -9}}},
                {"Park Street South", Traffic, {{-412, 134}, {450, 134}}},
                {"Park Street North", Traffic, {{-412, 277}, {450, 277}}},
                {"Museum Street", Traffic, {{-395, 420}, {450, 420}}},
                {"Station Street", Traffic, {{-395, 420}, {-240, 560}, {450, 560}}},

                // Between the houses of the suburb
                {"Elm Street", Quiet, {{300, 206.5f}, {445, 206.5f}}},
                {"Birch Street", Quiet, {{300, 350}, {513, 350}}},
                {"Rose Street", Quiet, {{10, 489.5f}, {513, 489.5f}}},
                {"Lindenway", Quiet, {{440.5f, 134}, {513, 134}}},
                {"Hazel Street", Quiet, {{440.5f, 277}, {513, 277}}},
                {"Maple Street", Quiet, {{440.5f, 420}, {513, 420}}},
                {"Cherry Street", Quiet, {{440.5f, 560}, {513, 560}}},
                {"Seaview", Quiet, {{508, 66}, {508, 565}}},
                {"Orchard Lane", Lane, {{300, 70.5f}, {513, 70.5f}}},
                {"Cottage Lane", Alley, {{376, 75}, {376, 30}, {445, 30}}},

                // Through the big blocks of the town
                {"Bank Street", Quiet, {{88, -14}, {88, 425}}},
                {"Theatre Street", Quiet, {{-42, 272}, {-42, 565}}},
                {"Baker Street", Quiet, {{240, 129}, {240, 425}}},
                {"Cooper Street", Quiet, {{-170, 272}, {-170, 565}}},
                {"Harbour Row", Quiet, {{-320, 129}, {-320, 425}}},
                {"Chapel Street", Quiet, {{88, 415}, {88, 565}}},
                {"Vine Street", Quiet, {{232, 415}, {232, 565}}},
                {"Mason Street", Quiet, {{-410, 205}, {-235, 205}}},
                {"Tailor Street", Quiet, {{-410, 60}, {165, 60}}},
                {"Anvil Street", Quiet, {{92, -157}, {88, -9}}},
                {"Organ Street", Quiet, {{88, 555}, {88, 685}}},
                {"Lantern Street", Quiet, {{-170, 560}, {-172, 680}}},
                {"Hotel Street", Quiet, {{100, -310}, {92, -147}}},
                {"Weaver Street", Quiet, {{232, -157}, {232, -4}}},
                {"Ferry Street", Quiet, {{-38, -157}, {-42, -4}}},

                // Ways to the water and through the parks
                {"Beach Walk", Path, {{16, -304}, {16, -358}}},
                {"Dune Walk", Path, {{190, -300}, {196, -356}}},
                {"Pine Walk", Path, {{304, -295}, {304, -352}}},
                {"Cape Walk", Path, {{440.5f, -280}, {458, -335}}},
                {"Crane Walk", Path, {{-85, -302}, {-92, -358}}},
                {"Rope Walk", Path, {{-205, -286}, {-226, -346}}},
                {"Tar Walk", Path, {{-370, -152}, {-440, -172}}},
                {"Net Walk", Path, {{-400, -9}, {-456, -9}}},
                {"Buoy Walk", Path, {{-405, 134}, {-462, 134}}},
                {"Gull Walk", Path, {{-405, 277}, {-460, 277}}},
                {"Tern Walk", Path, {{-395, 420}, {-446, 444}}},
                {"Heron Walk", Path, {{-345, 560}, {-388, 626}}},
                {"Pier Walk", Path, {{-238, 662}, {-250, 734}}},
                {"Light Walk", Path, {{-132, 668}, {-134, 760}}},
                {"Wave Walk", Path, {{160, 680}, {160, 766}}},
                {"Sail Walk", Path, {{304, 676}, {310, 754}}},
                {"Cliff Walk", Path, {{440.5f, 640}, {476, 692}}},
                {"East Walk", Path, {{508, 560}, {560, 560}}},
                {"Shell Walk", Path, {{508, 350}, {560, 350}}},
                {"Sand Walk", Path, {{508, 134}, {566, 134}}},
                {"Hill Walk", Path, {{440.5f, -9}, {600, -9}}},
                {"Wood Walk", Path, {{440.5f, -152}, {600, -152}}},
            },
        .shore = {{{460, -330}, Coast::Rocks}, {{540, -262}, Coast::Rocks}, {{584, -152}, Coast::Rocks},
            {{588, -80}, Coast::Rocks}, {{584, -9}, Coast::Rocks}, {{572, 60}, Coast::Rocks},
            {{556, 134}, Coast::Beach}, {{550, 240}, Coast::Beach}, {{550, 350}, Coast::Beach},
            {{550, 460}, Coast::Beach}, {{548, 560}, Coast::Beach}, {{522, 632}, Coast::Rocks},
            {{470, 686}, Coast::Rocks}, {{396, 724}, Coast::Rocks}, {{308, 746}, Coast::Quay},
            {{160, 756}, Coast::Quay}, {{16, 756}, Coast::Quay}, {{-100, 750}, Coast::Quay},
            {{-248, 726}, Coast::Rocks}, {{-322, 680}, Coast::Rocks}, {{-382, 616}, Coast::Rocks},
            {{-416, 530}, Coast::Beach}, {{-440, 440}, Coast::Beach}, {{-452, 360}, Coast::Beach},
            {{-456, 277}, Coast::Beach}, {{-456, 205}, Coast::Beach}, {{-456, 134}, Coast::Beach},
            {{-454, 60}, Coast::Quay}, {{-450, -9}, Coast::Quay}, {{-432, -168}, Coast::Quay},
            {{-340, -264}, Coast::Quay}, {{-222, -334}, Coast::Quay}, {{-90, -350}, Coast::Beach},
            {{16, -352}, Coast::Beach}, {{110, -352}, Coast::Beach}, {{195, -350}, Coast::Beach},
            {{304, -344}, Coast::Beach}, {{390, -340}, Coast::Rocks}},
        .districts =
            {
                {"Suburb", Suburb, {304, -9}, {545, 600}},
                {"Mansion Grounds", Park, {304, -295}, {440, -152}},
                {"Lake Park", Park, {-231, 143}, {7, 268}},
                {"Centre", Centre, {-42, 60}, {232, 420}},
                {"Old Town", Shops, {-100, 277}, {304, 680}},
                {"Market", Shops, {-100, -9}, {304, 277}},
                {"Seaside", Beachfront, {-92, -400}, {304, -152}},
                {"Docks", Industry, {-460, -400}, {-92, -9}},
                {"Terraces", Terraces, {-420, -152}, {304, 680}},
                {"Heights", Woods, {304, -400}, {600, 134}},
                {"Shore", Meadow, {-700, -700}, {700, 900}},
            },
        .exceptions =
            {
                {{52, 240}, Square},
                {{-170, 60}, Terraces},
                {{370, -80}, Woods},
                {{370, 620}, Park},
                {{60, 735}, Square},
                {{230, 735}, Beachfront},
                {{370, 700}, Park},
                {{-190, 700}, Park},
                {{240, -80}, Terraces},
                {{-380, -230}, Harbour},
                {{-410, -80}, Harbour},
                {{-150, -320}, Harbour},
                {{-300, -260}, Harbour},
            },
        .businesses =
            {
                {business::GasStation, "GasStation", {212.54f, 331}, 0},
                {business::SecondGasStation, "GasStation", {-133.81f, -104}, 0},
                {business::BetCenter, "BetCenter", {130, 446}, 2},
                {business::JewelryStore, "JewelryStore", {26.7f, 710}, 0},
                {business::Casino, "Casino", {250, -266}, 0},
                {business::CentralBank, "CentralBank", {52, 306}, 0},
                {business::WatchShop, "WatchShop", {190, 446}, 0},
                {business::BlueCorp, "BlueCorp", {124, 164}, 0},
                {business::StationA, "PoliceStation", {-205, 312}, 0},
                {business::StationB, "PoliceStation", {200, 26}, 0},
            },
        .stations = {{{212.54f, 3.11f, 310.64f}, false, 0}, {{-133.81f, 3.11f, -124.17f}, false, 0},
            {{-340.65f, 3.09f, 109.11f}, true, 2}, {{-90.94f, 3.18f, 704.41f}, true, 0}},
        .garages = {{-280, 300}, {262, 455}, {-60, 40}, {262, 20}, {-130, 600}, {60, -200}},
        .robberSpawns = {{{-107, 5}}, {{-60, -150}}, {{100, -160}}, {{234, 141}}, {{167, 285}}, {{327, 284}},
            {{298, 429}, 202}, {{153, 568}}, {{-36, 430}}, {{16, 130}},
            {{-246, 100}}}, // a walk round the town: one awakes near where one was
        .jewelrySafe = {29.70f, 3.257f, 717.285f},
        .fireworks = {41, -347.4f},
        .pier = {{16, -353}, {0, -1}, 78, 3.2f},
    };
    // The reference stays valid until the statics are destroyed at the end of the program, so
    // callers may keep pointers into the lists; quarters.cpp relies on the order of the districts
    // never changing.
    return plan;
}

}
