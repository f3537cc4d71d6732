#pragma once

#include "engine/web.h"
#include "services/records.h"

namespace services {

/// The scripts of the web service: what they answer, from the records. Who asks is known by his key.
class Scripts {
public:
    explicit Scripts(std::shared_ptr<Records> records) : records(std::move(records)) {}
    /// None: there is no such script.
    std::optional<std::string> Answer(const engine::WebRequest &request);

private:
    using Request = engine::WebRequest;
    /// The account whose key came along, when the number beside it fits; 0: nobody's.
    int Speaker(const Request &request, const char *number, const char *key) const;
    static constexpr const char *LogInAgain = "0,Please log in again!";

    // scripts_account.cpp
    std::string GetId(const Request &request);
    std::string Login(const Request &request);
    std::string GamesLogin(const Request &request);
    std::string SaveProgress(const Request &request);
    std::string SetName(const Request &request);
    std::string GenerateTransferCode(const Request &request);
    std::string TransferAccount(const Request &request);
    std::string DeleteAccount(const Request &request);
    // scripts_list.cpp
    std::string ServerList(const Request &request);
    std::string Unfriend(const Request &request);
    std::string BlockPlayer(const Request &request);
    // scripts_clans.cpp
    std::string LoadClanInfo(const Request &request);
    std::string LoadClanInfoBasic(const Request &request);
    std::string CreateClan(const Request &request);
    std::string SaveClanEdit(const Request &request);
    std::string ClanMemberAction(const Request &request);
    std::string LeaveClan(const Request &request);
    std::string GetKickReason(const Request &request);
    std::string MemberText(const Clans::Member &member) const;
    std::string News(int account) const;
    // scripts_boards.cpp
    std::string LoadTop(const Request &request);
    std::string LoadClansTop(const Request &request);
    std::string PropertyOwners(const Request &request);
    std::string CreatePrivateGame(const Request &request);

    std::shared_ptr<Records> records;
    struct {
        std::string answer;
        std::int64_t when = 0;
    } clansTop; // as it was made last
};

}
