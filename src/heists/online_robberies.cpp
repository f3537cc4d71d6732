/*
 * Holds who takes part in a robbery and how it stands, and turns that into a record and back. The
 * crew has a fixed number of places: leaving sets one to 0 without moving the others, and joining
 * fills the first that is 0.
 */
#include "heists/online_robberies.h"

#include "engine/time.h"
#include "multiplayer/protocol/world_messages.h"

#include <algorithm>

namespace game {

int HeistState::CrewCount() const {
    return static_cast<int>(std::ranges::count_if(crew, [](int player) { return player != 0; }));
}

bool HeistState::IsMember(int playerNumber) const {
    return playerNumber > 0 && std::ranges::find(crew, playerNumber) != crew.end();
}

// A place is one byte wide, so the number must lie between 1 and 255.
bool HeistState::AddCrew(int playerNumber) {
    const auto place = std::ranges::find(crew, 0);
    if (place == crew.end()) return false;
    *place = static_cast<std::uint8_t>(playerNumber);
    return true;
}

bool HeistState::RemoveCrew(int playerNumber) {
    const auto place = std::ranges::find(crew, playerNumber);
    // 0 would otherwise match a free place and count as a removal.
    if (playerNumber <= 0 || place == crew.end()) return false;
    *place = 0;
    return true;
}

HeistData HeistState::SerializeHeistData() const {
    HeistData record;
    record.heist = heistId;
    record.currentMoney = currentMoney;
    record.heistStep = heistStep;
    record.sinceFinish = finishTime != 0 ? static_cast<float>(engine::Time::Precise() - finishTime) : 0;
    record.crew = crew;
    return record;
}

/// Clocks differ between machines, so the time that has passed travels.
void HeistState::DeserializeHeistData(const HeistData &record) {
    currentMoney = record.currentMoney;
    heistStep = record.heistStep;
    // With 40 seconds passed and the own clock at 500, the finish is put at 460.
    finishTime = heistStep == Finished ? engine::Time::Precise() - record.sinceFinish : 0;
    crew = record.crew;
}

}
