/*
 * Builds the table of shared objects from two compact texts and looks things up in it. The houses
 * come first, then the city, and an object's place in this sequence is its number. Since game and
 * server tell each other these numbers, inserting or removing a word shifts those of everything
 * behind it. The table is made on first use and then only read.
 */
#include "multiplayer/shared_objects.h"

#include "core/businesses.h"
#include "core/world_numbers.h"

#include <array>
#include <cstddef>
#include <cstdlib>
#include <string_view>
#include <vector>

namespace game {

namespace {

// How many things (I) and doors (D) follow each other in a house, from the last house to the first
constexpr std::array<std::string_view, house::Count> houses{"I17 D12 I38", "I22 D12 I33", "I11 D12 I51", "I19 D12 I29",
    "I2 D11 I31", "I19 D11 I28", "I34 D9 I15", "I8 D9 I30", "I23 D9 I17", "I22 D9 I21", "I10 D9 I30", "I26 D9 I17",
    "I18 D12 I32", "I30 D12 I24", "I25 D12 I19", "I37 D9 I12", "I35 D9 I22", "I32 D24 I71", "I16 D13 I47",
    "I27 D12 I24", "I20 D11 I14", "I14 D9 I23", "I37 D12 I11", "I44 D9 I6", "I27 D8 I13", "I30 D8 I8", "I24 D8 I16",
    "I30 D8 I12", "I24 D8 I14", "I2 D8 I26", "I17 D10 I35", "I15 D10 I42", "I27 D9 I25", "I9 D9 I34", "I26 D12 I31",
    "I21 D12 I62", "I19 D12 I57", "I74 D10", "I60 D10", "I67 D10", "I32 D8 I8", "I8 D8 I30", "I32 D10 I26",
    "I12 D9 I39", "I61 D12", "I58 D10", "I42 D12 I2", "I47 D12 I4", "I44 D12 I2", "I46 D12", "I56 D10 I6 D2 I2",
    "I42 D12 I10"};

// The city: doors (D) and pieces (O) of a robbery with their number there, and doors that belong to none
constexpr std::string_view city =
    "D8.17 O9.26 D2.0 D6.1 D7.2 D6.2 O0.6 O5.7 D7.0 D1.2 O3.6 D8.2 D3.2 D8.21 D4.4 D1.1 D9.16 D7.3 D4.1 O7.10 D4.2 "
    "D8.19 D D9.3 D9.12 D D3.0 D6.0 D4.3 D0.0 O1.3 O4.5 D7.4 O1.5 D2.1 D9.20 O6.3 D9.11 O1.6 D8.1 O2.4 D9.8 D8.23 "
    "D3.3 O1.7 D9.23 D8.20 O5.6 D9.13 D9.15 O6.5 D9.1 D9.17 D9.6 D3.1 O0.5 D9.7 D9.5 O3.8 D O9.25 D0.1 D9.4 D9.22 "
    "D7.1 D8.16 O3.5 D7.8 D D9.24 D9.10 D8.22 O3.9 D0.2 D8.24 D D8.3 O1.4 O7.9 D5.2 D5.3 O5.10 O5.5 D5.4 O0.4 D9.21 "
    "D9.14 O4.10 D9.9 D8.18 D8.0 D9.18 D1.0 D9.2 D9.0 D7.7 D7.6 D7.5 D9.19 O4.6 D8.5 O6.4 D8.4 O5.8 D O5.9 D O0.3 "
    "D5.0 D5.1 O0.7 O4.8 O4.9 D D D D D D D D D D D D D D D D D D D D D D D O3.4 O3.7 O2.3 D D D D D8.12 D8.15 D8.14 "
    "D8.13 O3.10 D D D D D O4.7 D D D D D D D8.10 D8.9 D8.11 D8.8 D8.7 D8.6 O8.26 O8.25 O2.5 O2.2 D D4.0 D D D D D D";

// Words must be parted by exactly one space: two in a row would hand over an empty word, and the
// callers look at its first letter. The last word has no space behind it, and substr then takes
// all that is left.
template <class Take> void ForEachWord(std::string_view text, Take take) {
    while (!text.empty()) {
        const std::size_t end = text.find(' ');
        take(text.substr(0, end));
        text = end == text.npos ? "" : text.substr(end + 1);
    }
}

// The end of the view is not heeded: atoi reads on in the text behind it. That works because the
// views are cut from literals, which end in a zero: "17 D12" gives 17, "8.17" gives 8.
int ReadNumber(std::string_view text) { return std::atoi(std::string_view(text).data()); } // up to the first non-digit

std::vector<SharedObject> MakeTable() {
    std::vector<SharedObject> table;
    table.reserve(SharedObject::Count);
    for (int i = 0; i < house::Count; i++)
        ForEachWord(houses[static_cast<std::size_t>(i)], [&](std::string_view run) {
            SharedObject one;
            // The text begins with the last house. Its "I17 D12 I38" makes objects 0 to 16 things,
            // 17 to 28 doors and 29 to 66 things again.
            one.house = house::Count - 1 - i;
            one.type = run[0] == 'D' ? MPObjectType::Door : MPObjectType::Interactable;
            // Things in houses keep element 0, doors get -1; neither belongs to a robbery.
            if (run[0] == 'D') one.elementId = -1;
            table.insert(table.end(), static_cast<std::size_t>(ReadNumber(run.substr(1))), one);
        });
    ForEachWord(city, [&](std::string_view word) {
        SharedObject &one = table.emplace_back();
        one.type = word[0] == 'D' ? MPObjectType::Door : MPObjectType::Other;
        // "D8.17" is a door of robbery 8 with element 17; a lone "D" gets -1 for both.
        one.heistId = word.size() > 1 ? ReadNumber(word.substr(1)) : -1;
        one.elementId = word.size() > 1 ? ReadNumber(word.substr(word.find('.') + 1)) : -1;
        // The cells of the police stations
        one.availableForRobbers = !business::IsStation(one.heistId) || one.elementId < 16 || one.elementId > 19;
    });
    // Both are lone doors of the city, its 23rd and 60th word, which start open. If the texts
    // change, these numbers have to move along.
    for (std::size_t openAtFirst : {3220, 3257})
        table.at(openAtFirst).status = 1;
    return table;
}

const std::vector<SharedObject> &Table() {
    static const std::vector<SharedObject> table = MakeTable();
    return table;
}

}

// A number out of range throws; a negative one becomes huge in the cast and throws too.
const SharedObject &SharedObjectAt(int objectId) { return Table().at(static_cast<std::size_t>(objectId)); }

int ObjectOf(int heistId, int elementId) {
    // The sum of all runs in the houses, so it must follow each change there. Objects before it
    // have no robbery and could not match.
    constexpr int FirstInTheCity = 3198;
    // A negative robbery is refused, since doors without one carry -1 and would be found.
    for (int id = FirstInTheCity; heistId >= 0 && id < SharedObject::Count; id++)
        if (SharedObjectAt(id).heistId == heistId && SharedObjectAt(id).elementId == elementId) return id;
    return -1;
}

}
