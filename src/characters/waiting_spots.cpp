/*
 * Keeps groups of waiting spots and finds the nearest free one. Each WaitingSpotsGroup enters its
 * child objects as one group at its start. A user asks GetNearestSpot, which reserves nothing,
 * then calls UpdateSpot to take the spot and again within ten seconds to keep it; RemoveOwner
 * frees it early. A WaitingSpot is a group id and an index that Find looks up anew each time, so
 * one from a removed group is harmless.
 */
#include "characters/waiting_spots.h"

#include "engine/time.h"

#include <algorithm>

namespace game {

namespace {

constexpr float GroupWithin = 50, ReservedFor = 10; // metres, seconds

}

void WaitingSpots::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = *this;
}

// Groups

int WaitingSpots::AddGroup(Vec3 centre, bool listPosition) {
    groups.push_back({++lastGroupId, centre, {}});
    return listPosition ? static_cast<int>(groups.size()) - 1 : lastGroupId;
}

int WaitingSpots::GetGroupListIndex(int id) const {
    const auto group = std::find_if(groups.begin(), groups.end(), [id](const GroupInfo &one) { return one.id == id; });
    return group == groups.end() ? -1 : static_cast<int>(group - groups.begin());
}

// Replaces the spots that the group had; a position outside the list throws.
void WaitingSpots::AddSpots(int listPosition, std::vector<SpotInfo> spots) {
    groups.at(static_cast<std::size_t>(listPosition)).spots = std::move(spots);
}

void WaitingSpots::RemoveGroup(int id) {
    std::erase_if(groups, [id](const GroupInfo &group) { return group.id == id; });
}

// Spots

/// Of the first group near enough that has a free one, even when a later group has a nearer one.
WaitingSpot WaitingSpots::GetNearestSpot(Vec3 point, int groupId) const {
    for (const GroupInfo &group : groups) {
        if (groupId != -1 && group.id != groupId) continue;
        // Measured to the centre of the group, not to its spots.
        if (SquaredDistance(group.position, point) >= GroupWithin * GroupWithin) continue;
        WaitingSpot nearest;
        float best = std::numeric_limits<float>::infinity();
        for (std::size_t i = 0; i < group.spots.size(); ++i) {
            const SpotInfo &spot = group.spots[i];
            const float far = SquaredDistance(spot.position, point);
            // Zero marks a free spot and needs its own test: in the first ten seconds of the clock
            // it would otherwise look like a recent use. Of two equally near spots the earlier
            // wins.
            if ((spot.lastUsed > 0 && Time::Now() - spot.lastUsed <= ReservedFor) || far >= best) continue;
            best = far;
            nearest = {group.id, static_cast<int>(i)};
        }
        if (nearest.spot != -1) return nearest;
    }
    return {};
}

SpotInfo *WaitingSpots::Find(WaitingSpot spot) {
    const int group = GetGroupListIndex(spot.groupId);
    if (group == -1) return nullptr;
    std::vector<SpotInfo> &spots = groups[static_cast<std::size_t>(group)].spots;
    return spot.spot >= 0 && spot.spot < static_cast<int>(spots.size()) ? &spots[static_cast<std::size_t>(spot.spot)]
                                                                        : nullptr;
}

bool WaitingSpots::Exists(WaitingSpot spot) { return Find(spot) != nullptr; }

void WaitingSpots::UpdateSpot(WaitingSpot spot) {
    if (SpotInfo *held = Find(spot)) held->lastUsed = Time::Now();
}

void WaitingSpots::RemoveOwner(WaitingSpot spot) {
    if (SpotInfo *held = Find(spot)) held->lastUsed = 0;
}

// A missing spot gives the zero vector, so ask Exists when the difference matters.
Vec3 WaitingSpots::SpotPosition(WaitingSpot spot) {
    const SpotInfo *held = Find(spot);
    return held ? held->position : Zero;
}

void WaitingSpotsGroup::OnStart() {
    std::vector<SpotInfo> spots;
    for (SceneObject *spot : Object().Children())
        spots.push_back({spot->Position()});
    // Needs the Instance that WaitingSpots sets in OnCreated. The list position is used at once,
    // before another group can shift it.
    WaitingSpots &all = *WaitingSpots::Instance;
    all.AddSpots(all.AddGroup(Position(), true), std::move(spots));
}

}
