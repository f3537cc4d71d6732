#pragma once

#include "services/database.h"

#include <optional>

namespace services {

class Records;

/// Clans, their members and ranks, and who may do what there: in the menu and in the game alike.
/// What may be refused answers with the reason, and with an empty text when it is done.
class Clans {
public:
    static constexpr int MostRanks = 20;
    enum Right : int { Invites = 1, KicksLower = 2, KicksSame = 4, Promotes = 8, Demotes = 16, Edits = 32, All = 63 };
    struct Rank {
        std::string name;
        int rights = 0;
    };
    /// What everybody may see.
    struct Clan {
        int id = 0;
        std::string name, tag, color = "FFFFFF", motto, description; // line breaks as a backslash and an n
        int focus = 0;                                               // 0 both teams, 1 robbers, 2 cops
        bool publicDescription = true, publicLog = false;
        int revision = 1;
    };
    struct Member {
        int account = 0, clan = 0, rank = 0, order = 0; // rank 1 is the highest; in the order of joining
        int unseen = 0;                                 // changes that he has not loaded yet
    };
    /// What an edit changes.
    struct Changes {
        std::optional<std::string> name, tag, motto, description, color;
        std::optional<int> focus;
        std::optional<std::vector<Rank>> ranks; // all of them
        std::optional<bool> publicDescription, publicLog;
    };

    Clans(Records &records, Database &database);

    std::optional<Clan> Find(int clan);
    std::vector<Clan> Everyone();
    std::vector<Rank> Ranks(int clan);
    std::vector<Member> Members(int clan);
    std::optional<Member> MemberOf(int account); // none without a clan
    int ClanOf(int account);
    bool May(int account, Right right);
    std::string Log(int clan, std::int64_t localMinusOurs = 0); // the latest first, times as on the reader's clock
    void Saw(int account, int changes);                         // has loaded so many of them

    std::string Create(int founder, const std::string &name, const std::string &tag);
    std::string Join(int account, int inviter); // who had invited him
    std::string Edit(int account, int clan, const Changes &changes);
    std::string SetRank(int by, int member, int rank, bool up);
    std::string Kick(int by, int member, const std::string &reason);
    std::string Leave(int account);

    /// He was removed and has not asked why yet.
    bool NoticeWaits(int account);
    std::optional<std::string> KickReason(int account); // and he has been told

private:
    void Remove(const Member &member);
    void Changed(int clan, const std::string &text = ""); // for the log
    std::string NameError(const std::string &name, const std::string &tag, int own);

    Records &records;
    Database &database;
};

}
