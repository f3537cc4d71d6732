#pragma once

#include "core/carried.h"
#include "services/clans.h"

#include <map>
#include <memory>

namespace services {

using namespace game;

/// What an account has earned in one team.
struct Progress {
    struct Sum {
        int kills = 0, dollars = 0;
        int clanKills = 0, clanDollars = 0; // of these on servers for clans only
    };
    int money = 0; // that he has now
    Sum total, month;
    int monthNumber = 0;
    std::vector<int> weapons; // rounds of weapon 1, 2 …; empty: as everybody begins
    std::vector<int> masters; // kills with each; empty: none
    ItemCounts items{ItemCounts::NoneOnline};
    std::vector<int> rewards; // end and times sped up, for each timed reward; empty: none

    const Sum &Month(int present) const;

    /// Everything above, with its column in the records and its name in the answer to a login, if the game is told.
    template <class Each> void EachValue(Each each) {
        each("money", "money", money);
        each("kills", "kills", total.kills);
        each("dollars", "", total.dollars);
        each("clan_kills", "", total.clanKills);
        each("clan_dollars", "", total.clanDollars);
        each("month", "", monthNumber);
        each("month_kills", "", month.kills);
        each("month_dollars", "", month.dollars);
        each("month_clan_kills", "", month.clanKills);
        each("month_clan_dollars", "", month.clanDollars);
        each("weapons", "weapons", weapons);
        each("items", "s_weapons", items.packed);
        each("masters", "weapon_master", masters);
        each("rewards", "rewards", rewards);
    }
};

/// A game server that is running now.
struct RunningServer {
    int id = 0, region = 0;
    std::string name;
    int mostPlayers = 24, port = 0;
    bool isPrivate = false, hasPassword = false, clansOnly = false;
    int owner = 0; // account, of a private game
};

struct Region {
    int id = 0, room = 0; // for so many servers
    std::string name, address;
    int port = 0; // of its ping server
};

/// A house or a business.
struct Property {
    enum Kind : int { House = 1, Business = 2 };
    int kind = 0, number = 0, dollars = 0;
    int owner = 0; // account, 0: nobody's
    int team = 0;
};

/// What a clan's members have earned together.
struct ClanFigures {
    struct Side {
        Progress::Sum total, month;
        int Level() const;
    } robbers, cops;
    int Level() const { return robbers.Level() + cops.Level(); }
};

/// What is true of everybody's accounts, friends, clans and properties. The web service and all game servers of the
/// program ask here, so that each rule stands once. What was granted outlives a killed program.
class Records {
public:
    explicit Records(const std::string &file = ":memory:");

    /// Those of this program: the ones that are open, or new ones in memory. They go with whoever held them last.
    static std::shared_ptr<Records> Shared();
    static std::shared_ptr<Records> Open(const std::string &file); // to be shared from now on

    struct {
        int kills = 0, robberMoney = 3000, copMoney = 1000;
        int friendOfAll = 0; // an account that everybody new knows already
    } beginners;
    struct {
        bool christmas = false, halloween = false;
    } festivals;

    void Together(const std::function<void()> &changes) { database.Together(changes); } // or none of them
    /// What a change answers. False, too, when the disk is full: then nothing was written.
    bool Granted(const std::function<bool()> &change);
    void KeepCopies() { database.KeepCopies(); } // of a file that is in use for months
    std::int64_t Now() const;                    // seconds since 1970
    int Present() const;                         // number of the month
    void Pass(int seconds) { passed += seconds; }

    // Accounts
    static std::string NewKey(); // nobody has it yet
    /// Whose key it is, 0: nobody's. That of game services needs the proof that came with it first.
    int AccountOf(const std::string &key, const std::string &proof = "");
    /// The same for game servers, which hear no proof: it must have come to the web service shortly before.
    int AccountOfGuest(const std::string &key);
    int Login(const std::string &key, const std::string &proof = ""); // a sound key without an account gets a new one
    int NewAccount(const std::string &name = "");
    std::string KeyOf(int account);       // for players of the program's own
    int Welcome(const std::string &name); // without a key, for tests and the tour
    bool Exists(int account);
    std::string NameOf(int account);
    bool Rename(int account, const std::string &name);
    struct SignIn {
        enum { Refused, TakenOver, New, Known } outcome;
        int account = 0;
    };
    /// From a device with an account of its own, or 0.
    SignIn SignInWithGames(const std::string &identifier, const std::string &proof, const std::string &deviceKey);
    std::string TransferCode(int account);
    /// The account of that code goes to who typed it; his own is deleted. An empty text, or why not.
    std::string Transfer(int to, const std::string &code);
    void Delete(int account);

    // Progress
    Progress ProgressOf(int account, Team team);
    void Keep(int account, Team team, Progress progress);
    void Earn(int account, Team team, int kills, int dollars, bool clansOnly = false);
    int Level(int account, Team team); // as others see it
    bool Reached(int account, int level);
    std::string SaveOf(int account); // of games alone: a form, empty without one
    bool KeepSave(int account, int progress, const std::string &form);

    // Where people are
    void Seen(int account, int server, int secondsAgo = 0); // 0: in the menu
    int ServerOf(int account) const;
    int IdleSeconds(int account);
    int PlayersOn(int server) const;
    std::map<int, RunningServer> servers;
    std::vector<Region> regions;

    // Friends and blocked players. The values are those of the game's `relation`
    struct Relation {
        int account = 0, value = 0;
        std::string nameThen;
    };
    int RelationOf(int account, int to);
    void SetRelation(int account, int to, int value);
    void Befriend(int one, int other);
    bool Unfriend(int one, int other);
    bool Block(int account, int other, int value); // above 10, or 0, which unblocks
    std::vector<Relation> Friends(int account);    // the latest active first
    std::vector<Relation> Blocked(int account);
    bool HasBlocked(int account, int other, int bit);
    void Report(int who, int whom, const std::string &text);

    // Houses and businesses
    int PropertiesRevision(); // grows with each sale
    std::vector<Property> Properties();
    Property PropertyAt(int kind, int number);
    int ValueOf(int account, Team team, int kind); // of all that he owns
    struct Sale {
        bool done = false;
        int formerOwner = 0, formerTeam = 0, repaid = 0; // he gets his money back
        int paid = 0;
    };
    Sale Offer(int account, Team team, int kind, int number, int dollars);
    void Give(int account, Team team, int kind, int number, int dollars);

    // Boards
    struct Standing {
        int account = 0;
        std::string name;
        int value = 0;
    };
    enum class Board { Richest, Robbers, Cops };
    std::vector<Standing> Top(Board board, bool month); // everybody, the first fifty
    /// Everybody's progress is read for a board, and whoever plays waits meanwhile: with many people one holds for a
    /// minute, and one at a time is made anew.
    bool BoardHolds(std::int64_t madeAt);
    ClanFigures FiguresOf(int clan);
    int ClanLevel(int clan) { return FiguresOf(clan).Level(); }

private:
    void Begin(int account);
    bool HasTurn(const std::string &key);
    void MakeTables();
    void MakeRoomForProgress();
    void BuildProperties();

    Database database;

public:
    Clans clans{*this, database};

private:
    std::int64_t passed = 0;
    bool full = false;                   // the disk, when something was to be written last
    std::vector<std::int64_t> newcomers; // when the accounts of the last minute were made
    struct Waiting {
        std::int64_t since = 0, last = 0;
    };
    std::map<std::string, Waiting> waiting; // keys that were too many, and when they asked
    struct Presence {
        std::int64_t when = 0, written = 0; // the latter outlives the program
        int server = 0;
    };
    std::map<int, Presence> present;
    struct Remembered {
        std::vector<Standing> standings;
        std::int64_t when = 0;
    };
    std::array<Remembered, 6> boards;                    // ever and this month
    int lastBoard = -1;                                  // frame in which one was made anew
    std::map<std::string, std::int64_t> proven;          // identifiers, and when
    std::map<int, std::vector<std::int64_t>> wrongCodes; // when they were typed, by account
};

}
