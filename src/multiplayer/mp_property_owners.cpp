/*
 * Keeps who owns each house and business and for how much, as loaded from the web service. The
 * game server only tells a revision number, which SetUpdates stores; RequestUpdatedOwners starts
 * Load, and ReadOwners enters the records of the answer. The getters and TmpPropertyInfo go
 * through Find, so an unknown kind or number leads to a default or to nothing, not to a bad
 * access.
 */
#include "multiplayer/mp_property_owners.h"

#include "core/game_colors.h"
#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/hears.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/server_commands.h"

namespace game {

constexpr float GivenUpAfter = 30;  // seconds
constexpr int MostProperties = 255; // of a kind: their numbers are bytes elsewhere

void MPPropertyOwners::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    if (MPClient::Instance) SetUpdates(MPClient::Instance->serverInfo.property_owners_updates); // told on joining
}

void MPPropertyOwners::SetUpdates(int revision) {
    serverUpdates = revision;
    toldAt = Time::Now();
}

void MPPropertyOwners::RequestUpdatedOwners() {
    // One load runs at a time. A load older than 30 seconds is stopped, so that an answer that
    // never comes does not block later requests.
    if (Time::Now() - loadStartTime > GivenUpAfter) loadRoutine.Stop();
    if (loadRoutine) return;
    loadStartTime = Time::Now();
    Start(loadRoutine, Load());
}

Routine MPPropertyOwners::Load() {
    const int revision = serverUpdates; // a newer one that comes meanwhile is not what is loaded
    const int player = PlayerData::Instance->GetMultiplayerId();
    const WebAnswer request = WebService::Get("propertyowners.php", {{"pid", std::to_string(player)}});
    co_await Answered(request);
    // A cut-off answer leaves loadedUpdates as it was, although its whole records have been
    // entered.
    if (ReadOwners(ServiceAnswer(request, ServiceAnswer::Form::Fields))) loadedUpdates = revision;
}

/// Records of 4, 8 or 10 fields follow the two counts. False when the last one is not whole: the others hold.
bool MPPropertyOwners::ReadOwners(const ServiceAnswer &answer) {
    if (!answer) return false;
    const auto size = [](std::vector<PropertyOwnerInfo> &owners, int count) {
        // An unchanged count keeps the entries, a different one empties them all. Counts of 0,
        // below it or above 255 leave the list alone.
        if (count > 0 && count <= MostProperties && static_cast<std::size_t>(count) != owners.size())
            owners.assign(static_cast<std::size_t>(count), {});
    };
    size(houseOwners, answer.Int(1));
    size(businessOwners, answer.Int(2));
    for (std::size_t at = 3; at < answer.fields.size();) {
        if (at + 4 > answer.fields.size()) return false;
        const int type = answer.Int(at), index = answer.Int(at + 1), value = answer.Int(at + 2);
        // A record is type, number, value and owned flag; an owned one goes on with owner, team,
        // name and clan number, and one in a clan with tag and colour.
        const bool owned = answer.Int(at + 3) == 1, inClan = owned && answer.Int(at + 7) >= 1;
        const std::size_t owner = at + 4;
        // Moves on before the entry is looked up, so skipping an unknown property does not lose
        // the place. An owned house in a clan that starts at field 3 is followed by the next
        // record at 13.
        at += owned ? inClan ? 10 : 8 : 4;
        if (at > answer.fields.size()) return false; // cut off
        // The cast only lifts the const that Find adds; the entries belong to this object, which
        // is not const here.
        PropertyOwnerInfo *entry = const_cast<PropertyOwnerInfo *>(Find(type, index));
        if (!entry) continue;
        entry->value = value;
        entry->owned = owned;
        entry->ownerId = owned ? answer.Int(owner) : 0;
        if (!owned) continue;
        entry->ownerTeam = answer.Int(owner + 1);
        entry->ownerName = Label::Plain(answer.Text(owner + 2));
        if (!inClan) continue;
        const std::string tag = "[" + Label::Plain(answer.Text(owner + 4)) + "]", color = answer.Text(owner + 5);
        // The colour goes into a tag, so text that is no hex colour must not get there; the clan's
        // tag is then shown without one.
        const bool plain = color == "FFFFFF" || !GameColors::IsHexColor(color);
        entry->ownerName = (plain ? tag + " " : "<color=#" + color + ">" + tag + "</color> ") + entry->ownerName;
    }
    return true;
}

// The single place where kind and number are checked; nullptr for another kind, a negative number
// or one past the end.
const PropertyOwnerInfo *MPPropertyOwners::Find(int type, int index) const {
    if (type != House && type != Business) return nullptr;
    const std::vector<PropertyOwnerInfo> &owners = type == House ? houseOwners : businessOwners;
    return index >= 0 && index < static_cast<int>(owners.size()) ? &owners[static_cast<std::size_t>(index)] : nullptr;
}

bool MPPropertyOwners::IsPropertyOwned(int type, int index) const {
    const PropertyOwnerInfo *entry = Find(type, index);
    return entry && entry->owned;
}

int MPPropertyOwners::GetPropertyValue(int type, int index) const {
    const PropertyOwnerInfo *entry = Find(type, index);
    return entry ? entry->value : 0;
}

/// A tenth more than what the owner paid.
int MPPropertyOwners::GetPropertyMinimumOffer(int type, int index) const {
    const int value = GetPropertyValue(type, index);
    // The tenth is rounded down: 1005 gives 1105, and a value below 10 gains nothing. Without an
    // owner the value itself is the least offer.
    return IsPropertyOwned(type, index) ? value + value / 10 : value;
}

int MPPropertyOwners::GetPropertyOwnerId(int type, int index) const {
    const PropertyOwnerInfo *entry = Find(type, index);
    return entry ? entry->ownerId : 0;
}

std::string MPPropertyOwners::GetPropertyOwnerName(int type, int index) const {
    const PropertyOwnerInfo *entry = Find(type, index);
    // "Invalid" is for a property that does not exist; one without an owner gives the name its
    // entry holds.
    return entry ? entry->ownerName : "Invalid";
}

int MPPropertyOwners::GetPropertyOwnerTeam(int type, int index) const {
    const PropertyOwnerInfo *entry = Find(type, index);
    return entry ? entry->ownerTeam : 0;
}

// Enters a new owner without waiting for a load. Name and team are not given here and keep their
// values until ReadOwners brings new ones.
void MPPropertyOwners::TmpPropertyInfo(int type, int index, int ownerId, int value) {
    PropertyOwnerInfo *entry = const_cast<PropertyOwnerInfo *>(Find(type, index));
    if (!entry) return;
    entry->owned = true;
    entry->ownerId = ownerId;
    entry->value = value;
}

const Obeys propertyOwners(
    server_command::PropertyOwners, [](int, int updates) { Tell(&MPPropertyOwners::SetUpdates, updates); });

}
