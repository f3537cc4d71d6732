/*
 * Takes received positions into a queue for each player and vehicle and moves a playback point
 * along it. `Apply` hands the records to the two `AddPosition` methods, which refuse late ones,
 * and stamps those taken with the local time. The `AdvancePosition` methods then spend a step, a
 * fraction of the way from the current place to the next, and return the progress on that segment.
 * Both sides share `currentPosIndex`, which counts the places still ahead, and `positionReached`,
 * which a new place clears and the end of the queue sets.
 */
#include "engine/math.h"
#include "engine/time.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/protocol/positions_update_message.h"
#include "weapons/grenade.h"
#include "world/pool_manager.h"

#include <algorithm>
#include <cmath>

/// Received places lie in a queue, the newest first. Characters and vehicles go along it, a few places behind the
/// newest, so that they keep moving when a message comes late.
namespace game {

namespace {

constexpr int MostAtOnce = 20;

/// Makes room at the front; a full queue loses its newest instead.
template <class Records> void MakeRoom(Records &records, int &current) {
    // Playback stands on the oldest record here, so shifting would push out the place it is
    // leaving. The caller overwrites the front instead.
    if (current >= static_cast<int>(records.size()) - 1) return;
    std::move_backward(records.begin(), records.end() - 1, records.end());
    // The records moved back by one, so the index follows and still names the same place.
    current++;
}

/// Older stamps count as late for so many seconds; after that somebody with another clock may have taken over.
template <class Record> bool IsLate(const Record &received, const Record &newest, float within, float seconds) {
    // With a newest stamp of 100 and `within` 0.95, stamps above 95 up to 100 are late, a repeated
    // 100 included. A stamp of 3, from a clock that began anew, passes at once.
    return received.timestamp <= newest.timestamp && received.timestamp > within * newest.timestamp &&
           Time::Now() - newest.lastUpdate < seconds;
}

}

// Players

bool MPPlayerData::AddPosition(const PlayerPositionInfo &received) {
    PlayerPositionInfo taken = received;
    if (received.movementType & movement::Teleport) {
        const int number = static_cast<int>(std::nearbyint(received.timestamp * 100));
        if (number == lastTeleportIndex) return false;
        lastTeleportIndex = number;
        // Keeps the sender's clock in the queue, because the next record is compared with this
        // stamp in `IsLate`.
        taken.timestamp = newestPosition().timestamp; // its own is the teleport's number
    } else if (IsLate(received, newestPosition(), 0.95f, 5)) {
        return false;
    }
    MakeRoom(playerPositions, currentPosIndex);
    playerPositions.front() = taken;
    // He had run out of places, so `DepthDivisor` first slows him until more than three wait.
    if (positionReached) collectPositions = true;
    positionReached = false;
    return true;
}

// Puts him on the newest place at once: every record becomes a copy of it, so no old segment can
// be played again. The teleport bit goes first, so that no copy carries it.
void MPPlayerData::ResetPositions() {
    positionReached = true;
    currentPosIndex = 0;
    currentPosTime = currentPosDistance = lastPosDistance = moveMaxSpeedMax = positionExtrapolated = 0;
    moveSpeedError = 1;
    newestPosition().movementType &= ~movement::Teleport;
    std::fill(playerPositions.begin() + 1, playerPositions.end(), playerPositions.front());
}

void MPPlayerData::StopAtNewest() {
    currentPosIndex = 0;
    currentPosTime = currentPosDistance = positionExtrapolated = 0;
    positionReached = true;
}

/// How fast he went between the two places, in metres a second.
float MPPlayerData::SegmentSpeed(float distance) {
    const PlayerPositionInfo &from = currentPosition(), &to = nextPosition();
    const float apart = SquaredLength(Flat(to.position - from.position));
    // `apart` is a squared horizontal distance, so a fall may drift about 2.2 m sideways at most.
    IsFalling =
        distance > 0.5f && to.movementType & movement::InTheAir && to.position.y < from.position.y - 0.1f && apart <= 5;
    if (IsFalling) {
        fallDistance += distance;
        lerpBoost = 2;
        // `moveMaxSpeed` still holds the previous segment's speed, so a long fall gathers speed
        // from one segment to the next: 12 becomes 22, then more, up to 80. Below 10 it stays at
        // 8.
        return moveMaxSpeed < 10 ? 8 : std::clamp(moveMaxSpeed + 10, 7.0f, 80.0f);
    }
    if (to.movementType & movement::Jumped) {
        lerpBoost = 1;
        return 8;
    }
    // Metres left to cover at 8 m/s after a jump or fall. After a fall, with 2 to spend, segments
    // of 0.7 m leave 1.3, 0.6 and -0.1, so three of them are fast.
    if (lerpBoost > 0) {
        lerpBoost -= distance;
        return 8;
    }
    constexpr float FastestJog = 6, FastestWalk = 2;
    if (to.movementType & movement::Jogs) return std::clamp(distance / posTimeLength, 0.01f, FastestJog);
    if (to.movementType & movement::Walks) return std::clamp(distance / posTimeLength, 0.01f, FastestWalk);
    return 7;
}

/// The more places wait, the faster he goes; when few do, he lets them gather.
float MPPlayerData::DepthDivisor() {
    if (collectPositions) {
        if (currentPosIndex <= 3) return 1.1f;
        collectPositions = false;
        return 1.05f;
    }
    // Six places waiting give 0.8, so 7 m/s becomes 8.75. The result is a divisor and would be
    // zero at index 30, so the index has to stay below that.
    if (currentPosIndex >= 2) return 1 - static_cast<float>(currentPosIndex) / 30;
    collectPositions = true;
    return 1.05f;
}

float MPPlayerData::AdvancePosition(float step, bool catchUp) {
    constexpr float Standing = 0.01f, TooFar = 5; // metres
    // A factor for starting and stopping: it begins at one half, needs half a second to reach 1,
    // and falls twice as fast while there is no distance to cover.
    if (currentPosDistance == 0)
        moveMaxSpeedMax = std::max(moveMaxSpeedMax - 2 * Time::Step, 0.0f);
    else
        moveMaxSpeedMax = std::clamp(moveMaxSpeedMax + Time::Step, 0.5f, 1.0f);
    if (positionReached) return 1;

    // A time of zero marks the start of a segment, the only moment when its distance and speed are
    // worked out. Places less than 1 cm apart are skipped, at most `MostAtOnce` in a call.
    if (currentPosTime == 0 && currentPosIndex > 0) {
        float distance = 0;
        for (int skipped = 0; skipped < MostAtOnce && distance < Standing && currentPosIndex > 0; skipped++) {
            distance = Distance(currentPosition().position, nextPosition().position);
            if (distance < Standing) currentPosIndex--;
        }
        currentPosDistance = distance;
        if (currentPosIndex == 0) {
            positionReached = true;
            return 1;
        }
        // Such a gap is no walk, so he appears at the newest place instead of gliding there.
        if (distance > TooFar) {
            ResetPositions();
            return 1;
        }
        if (distance >= Standing) {
            posTimeLength = MPClientPositionsUpdate::positionsUpdateRate;
            const float speed = SegmentSpeed(distance);
            moveMaxSpeed = speed / DepthDivisor();
            // The ratio of wanted to recorded speed. Half a metre in 0.1 s is 5 m/s; at a wanted 7
            // the steps grow by 1.4.
            moveSpeedError = moveMaxSpeed / (distance / posTimeLength);
            // The step was measured on the previous segment. If that was 1 m long and this one is
            // 0.5 m, the same way is twice the fraction.
            if (catchUp) step *= lastPosDistance / distance; // the same way on this segment
        } else {
            moveSpeedError = 1;
        }
        lastPosDistance = distance;
    }
    if (!catchUp) {
        step *= moveSpeedError;
        if (currentPosDistance > 0 && moveMaxSpeedMax > 0) step *= moveMaxSpeedMax;
    }
    const float progress = currentPosTime += step;
    if (progress < 1) return progress;

    // A new place raises the index to 2, which ends this branch, and playback turns to the next
    // segment.
    if (!catchUp && currentPosDistance > 0.1f && positionExtrapolated < 1 && currentPosIndex == 1 && !IsFalling) {
        positionExtrapolated += step; // beyond the newest place, until another comes
        return progress;
    }
    // After about one segment's length beyond the newest place he waits there: the step is taken
    // back, and `positionReached` stays false.
    if (positionExtrapolated >= 1 && currentPosIndex == 1) return currentPosTime = progress - step;
    positionExtrapolated = 0;
    currentPosTime = 0;
    // Above 1 means that a segment ended and the excess is left over: 1.3 leaves 0.3. Exactly 1 is
    // given as 0, because 1 tells the caller that there is nowhere left to go.
    if (--currentPosIndex > 0) return progress == 1 ? 0 : progress;
    currentPosIndex = 0;
    positionReached = true;
    return 1;
}

// Vehicles

bool MPVehicleInfo::AddPosition(const VehiclePositionInfo &received) {
    if (IsLate(received, newestPosition(), 0.9f, 1)) return false;
    MakeRoom(vehiclePositions, currentPosIndex);
    vehiclePositions.front() = received;
    vehiclePositions.front().velMagnitude = -1;
    if (positionReached) collectPositions = matchCurrentPosition = true;
    positionReached = false;
    return true;
}

// With `keepBuffer` only the playback state is cleared and the records stay. Otherwise all of them
// become the newest, without its actions.
void MPVehicleInfo::ResetPositions(bool keepBuffer) {
    currentPosIndex = 0;
    currentPosTime = currentPosDistance = currentPosSpeed = posTimeLength = posTimeError = lastPosTimeError =
        posVelocityError = lastPosVelocityError = positionExtrapolated = 0;
    positionReached = true;
    if (keepBuffer) return;
    newestPosition().actions = 0;
    std::fill(vehiclePositions.begin() + 1, vehiclePositions.end(), vehiclePositions.front());
}

float MPVehicleInfo::SpeedAt(VehiclePositionInfo &record) const {
    if (record.velMagnitude == -1)
        record.velMagnitude = std::min(Length(record.velocity), IsHelicopter() ? 43.0f : 40.0f);
    return record.velMagnitude;
}

/// False when the next place is so far away that the vehicle jumps there.
bool MPVehicleInfo::MeasureSegment() {
    constexpr float TooFar = 10, LongestGap = 1; // metres, seconds
    const float rate = MPClientPositionsUpdate::positionsUpdateRate;
    VehiclePositionInfo &from = currentPosition(), &to = nextPosition();
    currentPosDistance = Distance(from.position, to.position);
    if (currentPosDistance > TooFar) return false;
    posTimeError = posVelocityError = 1;
    if (currentPosDistance == 0) return true;
    // When the sender's clock begins anew between two places, say from 654.9 to 0.1, the
    // difference is negative, and adding the clock's span makes it a short gap again.
    posTimeLength = to.timestamp - from.timestamp;
    if (posTimeLength < 0) posTimeLength += MPClient::maxLocalTime;
    // A gap of over a second says nothing about the speed, so the usual rate stands in. The lower
    // bound keeps `posTimeError` from exceeding 2.
    posTimeLength = posTimeLength > LongestGap ? rate : std::max(posTimeLength, rate / 2);
    posTimeError = rate / posTimeLength;
    constexpr float Slowest = 0.8f; // who drives off reports hardly any speed yet
    // Only when the vehicle is not clearly slowing down. One metre in 0.1 s is 10 m/s; with 12
    // reported, the factor is 1.2.
    if (SpeedAt(to) > 0.9f * SpeedAt(from))
        posVelocityError = std::max(SpeedAt(to) / (currentPosDistance / posTimeLength), Slowest);
    return true;
}

float MPVehicleInfo::AdvancePosition(float step, bool chained) {
    constexpr float MostExtrapolated = 5; // steps
    if (positionReached) return 1;
    // A distance of zero means not yet measured; the end of each segment sets it back.
    if (currentPosDistance == 0 && currentPosIndex >= 1) {
        if (!MeasureSegment()) {
            ResetPositions(false);
            return 1;
        }
        // Carries a leftover step to the new segment by exchanging the old factors for the new.
        // They are zero after a reset, hence the test before dividing.
        if (chained && lastPosTimeError != 0 && lastPosVelocityError != 0)
            step *= posTimeError / lastPosTimeError * (posVelocityError / lastPosVelocityError);
        lastPosDistance = currentPosDistance;
        lastPosTimeError = posTimeError;
        lastPosVelocityError = posVelocityError;
    }
    if (!chained && !currentPosSpeedAdjusted) {
        currentPosSpeedAdjusted = true;
        currentPosSpeed = step *= posTimeError * posVelocityError;
    }
    const float progress = currentPosTime += step;
    if (progress < 1 && currentPosIndex != 0) return progress;
    // Only with a speed factor other than 1, so a vehicle that slows down does not shoot past its
    // last place.
    if (progress >= 1 && currentPosIndex == 1 && currentPosDistance > 0 && posVelocityError != 1 && step > 0 &&
        positionExtrapolated < MostExtrapolated) {
        positionExtrapolated += step; // goes on past the newest place
        return progress;
    }
    positionExtrapolated = currentPosDistance = currentPosTime = currentPosSpeed = 0;
    if (--currentPosIndex > 0) return progress == 1 ? 0 : progress;
    currentPosIndex = 0;
    positionReached = true;
    return 1;
}

// What arrives

static void Apply(const PositionsUpdateMessage &message) {
    MPPlayersList &players = *Client().playersList;
    const float now = Time::Now();
    for (int i = 0; i < message.playerCount; i++) {
        const PlayerPositionInfo &record = message.players[static_cast<std::size_t>(i)];
        if (!players.IsPlayerConnected(record.forPlayer)) continue;
        MPPlayerData &player = players.GetPlayerData(record.forPlayer);
        // `IsLate` measures the age of the newest record by this time, so only a record that was
        // taken may set it.
        if (player.AddPosition(record)) player.newestPosition().lastUpdate = now;
    }
    for (int i = 0; i < message.vehicleCount; i++) {
        VehiclePositionInfo record = message.vehicles[static_cast<std::size_t>(i)];
        const auto vehicle = Client().vehiclesList->GetVehicleInfo(record.forVehicle);
        const float turn = glm::length(record.rotation);
        // Dividing by the length makes the rotation a unit quaternion. The negated test also stops
        // a length that is not a number.
        if (!vehicle || !(turn > 0)) continue;
        record.rotation = record.rotation / turn;
        // Received places do not move a vehicle with authority 1, unless the server makes it
        // vanish; then authority is given up and the record is queued.
        if (vehicle->authority() == 1) {
            if (!(record.actions & driving::Vanishes)) continue;
            vehicle->SetAuthority(0);
        }
        if (!vehicle->AddPosition(record)) continue;
        vehicle->newestPosition().lastUpdate = now;
        for (int number : vehicle->seats) { // they travel with it
            if (!players.IsPlayerConnected(number)) continue;
            PlayerPositionInfo &seated = players.GetPlayerData(number).currentPosition();
            seated.position = record.position;
            seated.lastUpdate = now;
            // Where this is also his newest record, any later stamp above zero passes `IsLate`, so
            // his own places count again.
            seated.timestamp = 0;
        }
    }
    PoolManager *pool = PoolManager::Instance.Get();
    for (int i = 0; pool && i < message.objectCount; i++) {
        const ObjectPositionInfo &record = message.objects[static_cast<std::size_t>(i)];
        Grenade *grenade =
            record.kind == ObjectPositionInfo::Grenade       ? pool->GetGrenadeById(record.objectId, record.ownerId)
            : record.kind == ObjectPositionInfo::StunGrenade ? pool->GetStunGrenadeById(record.objectId, record.ownerId)
                                                             : nullptr;
        if (grenade && record.ownerId != Client().myPlayerId) grenade->UpdateMultiplayerPosition(record);
    }
}

/// Its records are used again. Nothing is shown before the city is there, and places grow old quickly.
const HearsBytes places(PositionsUpdateMessage::Number, [](std::span<const std::uint8_t> bytes) {
    static PositionsUpdateMessage message(Client().MAX_PLAYERS);
    // The message outlives the call that built it, so its size is brought up to date each time.
    message.players.resize(static_cast<std::size_t>(Client().MAX_PLAYERS));
    if (message.Clear().Deserialize(bytes) && Client().charactersStreamer) Apply(message);
});

}
