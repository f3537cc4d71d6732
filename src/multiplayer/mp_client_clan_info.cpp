/*
 * Ties the player's own clan record to the server's clan list and fills listed clans with details
 * from the web service. StartFetchingClanInfoBasic keeps one fetch routine running at a time; the
 * routine waits its turn, asks, and lets TakeInfo copy the answer into the shared list entry. A
 * clan with detailsLoaded set is not asked for again.
 */
#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/json.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"

namespace game {

namespace {

constexpr float BetweenRequests = 5, GivenUpAfter = 15; // seconds

/// What everybody may know of a clan. The names are those of the answer.
struct ClanInfoReader {
    int clanId = 0, updates = 0;
    std::string motto;
    int public_description = 0;
    std::string description;
    int focusTeam = 0, member_count = 0, totalLevel = 0, robberLevel = 0, copLevel = 0;

    explicit ClanInfoReader(const Json &json) {
        json.Read("clanId", clanId);
        json.Read("updates", updates);
        json.Read("motto", motto);
        json.Read("public_description", public_description);
        json.Read("description", description);
        json.Read("focusTeam", focusTeam);
        json.Read("member_count", member_count);
        json.Read("totalLevel", totalLevel);
        json.Read("robberLevel", robberLevel);
        json.Read("copLevel", copLevel);
    }
};

bool TakeInfo(ClanInfo &clan, const ServiceAnswer &answer) {
    const Json json(answer.data);
    const ClanInfoReader info(json);
    // The id must match the clan asked for, and this is tested before the first assignment, so a
    // refused answer leaves the entry as it was.
    if (!answer || !json.Good() || info.clanId <= 0 || info.clanId != clan.clanId) return false;
    clan.updates = info.updates;
    clan.motto = info.motto;
    clan.description = info.description;
    clan.descriptionPublic = info.public_description;
    clan.focusTeam = info.focusTeam;
    clan.memberCount = info.member_count;
    clan.totalLevel = info.totalLevel;
    clan.robberLevel = info.robberLevel;
    clan.copLevel = info.copLevel;
    clan.detailsLoaded = true;
    return true;
}

}

/// The server lists the clan itself before or after it tells who belongs to it.
void MPClient::TakeOwnClan(int clanId) {
    const auto listed = clanId > 0 ? clanList.FindClanById(clanId) : nullptr;
    // Shares the list's entry if there is one, so details fetched later show up here too.
    // Otherwise it is a fresh one, so the pointer is not null.
    myClanInfo = listed ? listed : std::make_shared<ClanInfo>();
    if (clanId <= 0) return;
    myClanInfo->clanId = clanId;
    myClanInfo->members.resize(static_cast<std::size_t>(MAX_PLAYERS)); // ranks may have been told already
}

void MPClient::StartFetchingClanInfoBasic(int clanId) {
    // Measured from the last request. Until a running fetch is given up or done, calls for other
    // clans are dropped.
    if (Time::Now() - clanInfoFetchTime > GivenUpAfter) clanInfoFetch.Stop();
    if (!clanInfoFetch) Start(clanInfoFetch, FetchClanInfoBasic(clanId));
}

Routine MPClient::FetchClanInfoBasic(int clanId) {
    // The pause is shared by all clans: 2 seconds after a request, the next one waits 3 more. The
    // clan is looked up afterwards, since the list can change meanwhile.
    while (Time::Now() - clanInfoFetchTime < BetweenRequests)
        co_await NextFrame();
    clanInfoFetchTime = Time::Now();
    const auto clan = clanList.FindClanById(clanId);
    if (!clan || clan->detailsLoaded) co_return;
    PlayerData &player = *PlayerData::Instance;
    Fields query{{"clanId", std::to_string(clanId)}, {"playerId", std::to_string(player.GetMultiplayerId())}};
    if (clanId == myClanInfo->clanId) query.emplace_back("aid", player.GetMultiplayerUId()); // he may read all of it
    const WebAnswer request = WebService::Get("loadclaninfobasic.php", query);
    co_await Answered(request);
    const ServiceAnswer answer(request, ServiceAnswer::Form::Json);
    if (TakeInfo(*clan, answer)) co_return;
    // With detailsLoaded false a later call asks again; until then the description carries the
    // error text.
    clan->updates = -1;
    clan->detailsLoaded = false;
    clan->description =
        answer.kind == ServiceAnswer::Kind::Refusal ? answer.message : "Something went wrong!\nPlease try again later!";
}

}
