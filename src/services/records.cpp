/*
 * Keeps accounts, keys, progress, saves, relations and reports in an SQLite database, while
 * presence, waiting newcomers, proven keys and wrong codes live in memory only. Login leads from a
 * key to an account and makes one through HasTurn, NewAccount and Begin if there is none. Changes
 * that belong together run inside `database.Together`. Writes may throw; callers who need a plain
 * yes or no wrap them in Granted. Times come from Now, so deadlines and ages share one clock.
 */
#include "services/records.h"

#include "core/game_controller.h"
#include "core/name_validator.h"
#include "engine/log.h"
#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/mp_player_stats.h"
#include "multiplayer/mp_players_list.h"

#include <algorithm>
#include <random>
#include <set>

#include <fmt/format.h>

namespace services {

namespace {

constexpr int LongestKey = 64, ShortestKey = 8, MostFriends = 500;

std::string Drawn(const char *letters, std::size_t many, int length) {
    std::random_device device; // nobody may guess them
    std::string text;
    // The upper bound is part of the distribution, hence `many - 1`.
    for (int i = 0; i < length; i++)
        text += letters[std::uniform_int_distribution<std::size_t>(0, many - 1)(device)];
    return text;
}

// Only lower-case hexadecimal digits, as NewKey makes them with 32 characters.
bool IsDeviceKey(const std::string &key) {
    return key.size() >= ShortestKey && key.size() <= LongestKey &&
           std::ranges::all_of(key, [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f'); });
}

/// What game services call a player.
bool IsIdentifier(const std::string &key) {
    return !key.empty() && key.size() <= LongestKey && std::ranges::all_of(key, [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_' ||
               c == '.' || c == ':';
    });
}

// Account 12 becomes Player7012.
std::string MadeUpName(int account) { return fmt::format("Player{}", 7000 + account); }

// Values of progress in the database

Database::Value Written(int number) { return std::int64_t{number}; }
// The list 3, 0, 12 is stored as "3,0,12" and an empty one as an empty text; Read below turns both
// back.
Database::Value Written(const std::vector<int> &numbers) { return fmt::format("{}", fmt::join(numbers, ",")); }

// The number's present value is handed along as the fallback, so a column without a readable
// number leaves the starting value.
void Read(const std::string &text, int &number) { number = ToInt(text, number); }
void Read(const std::string &text, std::vector<int> &numbers) {
    // The list must stay empty here, since an empty one is taken as not written yet, by Complete
    // among others.
    if (text.empty()) return;
    for (const std::string &piece : Split(text, ','))
        numbers.push_back(ToInt(piece));
}

/// Their columns, each as it stands in the pattern.
std::string Columns(const char *pattern) {
    // For columns a and b the pattern "{0} = excluded.{0}" gives "a = excluded.a, b = excluded.b".
    // The order is that of EachValue, on which ProgressOf and Keep rely when they match values to
    // columns.
    std::string text;
    Progress().EachValue([&](const char *column, const char *, auto &) {
        text += (text.empty() ? "" : ", ") + fmt::format(fmt::runtime(pattern), column);
    });
    return text;
}

/// Who played before the newest weapons came lacks their numbers.
void Complete(std::vector<int> &numbers, const WeaponNumbers &first) {
    // 20 stored numbers against 22 first ones get the last two appended; those already there stay.
    // An empty list is left alone.
    if (!numbers.empty() && numbers.size() < first.size())
        numbers.insert(numbers.end(), first.begin() + static_cast<std::ptrdiff_t>(numbers.size()), first.end());
}

std::weak_ptr<Records> &OpenOnes() {
    // Held weakly, so the records close with their last user and not at the end of the program.
    static std::weak_ptr<Records> records;
    return records;
}

}

const Progress::Sum &Progress::Month(int present) const {
    // A sum from an earlier month reads as zeros without the row being changed. It is static
    // because a reference to it is returned.
    static const Sum none;
    return monthNumber == present ? month : none;
}

std::shared_ptr<Records> Records::Shared() {
    if (auto records = OpenOnes().lock()) return records;
    // Without open records a database in memory is made, which is gone when the last holder lets
    // go.
    return Open(":memory:");
}

std::shared_ptr<Records> Records::Open(const std::string &file) {
    const auto records = std::make_shared<Records>(file);
    // From here on Shared gives these; whoever holds earlier ones keeps them.
    OpenOnes() = records;
    return records;
}

Records::Records(const std::string &file) : database(file, "SELECT 1 FROM account, key, progress, property") {
    MakeTables();
}

void Records::MakeTables() {
    // Runs at each opening, so existing tables are left as they are. AUTOINCREMENT keeps the
    // number of a deleted account from being given again. The progress table begins with its key
    // alone; MakeRoomForProgress adds the rest and therefore comes afterwards.
    for (const char *table : {
             "CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, active INTEGER)",
             "CREATE TABLE IF NOT EXISTS key (key TEXT PRIMARY KEY, account INTEGER, proof TEXT) WITHOUT ROWID",
             "CREATE TABLE IF NOT EXISTS progress (account INTEGER, team INTEGER, PRIMARY KEY (account, team)) WITHOUT "
             "ROWID",
             "CREATE TABLE IF NOT EXISTS save (account INTEGER PRIMARY KEY, progress INTEGER, form TEXT)",
             "CREATE TABLE IF NOT EXISTS relation (who INTEGER, whom INTEGER, value INTEGER, name_then TEXT, PRIMARY "
             "KEY (who, whom)) WITHOUT ROWID",
             "CREATE TABLE IF NOT EXISTS code (code TEXT PRIMARY KEY, account INTEGER, ends INTEGER) WITHOUT ROWID",
             "CREATE TABLE IF NOT EXISTS property (kind INTEGER, number INTEGER, dollars INTEGER, owner INTEGER, team "
             "INTEGER, PRIMARY KEY (kind, number)) WITHOUT ROWID",
             "CREATE TABLE IF NOT EXISTS sales (count INTEGER)",
             "CREATE TABLE IF NOT EXISTS report (who INTEGER, whom INTEGER, text TEXT, time INTEGER)",
         })
        database.Ask(table);
    MakeRoomForProgress();
    BuildProperties();
}

/// The file's version is the number of values that it has room for. Those of an earlier server get the columns that
/// have come since; whoever is in there begins with the new values as everybody does.
void Records::MakeRoomForProgress() {
    int values = 0;
    Progress().EachValue([&](const char *, const char *, auto &) { values++; });
    // Only the count is compared. A value that is renamed, or swapped for another, leaves it
    // unchanged, and no column would be made for the new name. A file with a higher count is left
    // alone.
    if (database.Number("PRAGMA user_version") >= values) return;
    database.Together([&] {
        std::set<std::string> known;
        for (const auto &column : database.Ask("SELECT name FROM pragma_table_info('progress')"))
            known.insert(column.Text(0));
        Progress().EachValue([&](const char *column, const char *, auto &value) {
            const char *kind = std::is_same_v<decltype(value), int &> ? "INTEGER" : "TEXT";
            if (!known.contains(column))
                database.Do(fmt::format("ALTER TABLE progress ADD COLUMN {} {}", column, kind));
        });
        database.Do(fmt::format("PRAGMA user_version = {}", values));
    });
}

bool Records::Granted(const std::function<bool()> &change) {
    try {
        const bool granted = change();
        // A granted change clears the mark, while a plain refusal says nothing about the disk and
        // leaves it. Failures in a row thus reach the log once, until something has succeeded
        // again.
        full = full && !granted;
        return granted;
    } catch (const std::exception &error) {
        if (!std::exchange(full, true)) Log::Error("the records cannot be written: {}", error.what());
        return false;
    }
}

std::int64_t Records::Now() const { return Time::UniversalSeconds() + passed; }

int Records::Present() const {
    const std::time_t now = Now();
    std::tm date{};
    gmtime_r(&now, &date);
    // Months counted from January 1900, so that neighbours differ by 1 across a new year: March
    // 2024 is 124 * 12 + 2 = 1490. Taken in UTC, so the month does not turn with the machine's
    // time zone.
    return date.tm_year * 12 + date.tm_mon;
}

// Accounts

std::string Records::NewKey() {
    constexpr char letters[] = "0123456789abcdef";
    return Drawn(letters, 16, 32);
}

int Records::AccountOf(const std::string &key, const std::string &proof) {
    if (key.empty()) return 0;
    const auto rows = database.Ask("SELECT account, proof FROM key WHERE key = ?", key);
    // A key stored without proof is enough by itself; one stored with proof needs the same again.
    // The account returned may be 0, when SignInWithGames wrote the key before there was an
    // account.
    if (rows.empty() || (!rows[0].Text(1).empty() && rows[0].Text(1) != proof)) return 0;
    if (!rows[0].Text(1).empty()) proven[key] = Now();
    return rows[0].Int(0);
}

int Records::AccountOfGuest(const std::string &key) {
    constexpr int Shortly = 300; // seconds; the online menu asks for its list every half a minute
    const auto found = proven.find(key);
    // Keys that were not proven since the start go through AccountOf without a proof, which
    // refuses those that need one. Proven ones pass for 300 seconds and then give 0 until the
    // proof is shown again.
    if (found == proven.end()) return AccountOf(key);
    return found->second + Shortly > Now() ? database.Number("SELECT account FROM key WHERE key = ?", key) : 0;
}

int Records::NewAccount(const std::string &name) {
    int account = 0;
    database.Together([&] {
        database.Ask("INSERT INTO account (name, active) VALUES (?, ?)", name, Now());
        // The made-up name contains the account's number, so the row has to exist before the name
        // can be set.
        account = database.LastRow();
        if (name.empty()) database.Ask("UPDATE account SET name = ? WHERE id = ?", MadeUpName(account), account);
        Begin(account);
        if (beginners.friendOfAll) Befriend(account, beginners.friendOfAll);
    });
    return account;
}

/// A damaged file may have lost some of his lines, but not his key.
void Records::Begin(int account) {
    // Adds only what is missing and never touches a row of progress that is there, so Login can
    // call it each time.
    if (!Exists(account)) database.Ask("INSERT INTO account VALUES (?, ?, ?)", account, MadeUpName(account), Now());
    for (const Team team : {Team::Robbers, Team::Cops}) {
        if (database.Number("SELECT 1 FROM progress WHERE account = ? AND team = ?", account, team) == 1) continue;
        Progress progress;
        progress.money = team == Team::Robbers ? beginners.robberMoney : beginners.copMoney;
        // Only robbers start with kills, and these count in the total but not in the month.
        if (team == Team::Robbers) progress.total.kills = beginners.kills;
        Keep(account, team, progress);
    }
}

int Records::Login(const std::string &key, const std::string &proof) {
    const auto rows = database.Ask("SELECT account, proof FROM key WHERE key = ?", key);
    // Three cases follow: a wrong proof is refused, a key with an account goes on with it, and a
    // key that is unknown or stands at account 0 may get a new one.
    if (!rows.empty() && rows[0].Text(1) != proof && !rows[0].Text(1).empty()) return 0;
    if (!rows.empty() && rows[0].Int(0) != 0) {
        Begin(rows[0].Int(0));
        return AccountOf(key, proof);
    }
    // Games whose account was lost with its file go on with a new one.
    if (proof.empty() ? !IsDeviceKey(key) : !IsIdentifier(key)) return 0;
    // Asked after the form of the key was checked, so that unusable keys take no place in the
    // queue.
    if (!HasTurn(key)) return 0; // his game tries again
    int account = 0;
    database.Together([&] {
        account = NewAccount();
        // REPLACE, because the key may already stand there with account 0.
        database.Ask("REPLACE INTO key VALUES (?, ?, ?)", key, account, proof);
    });
    newcomers.push_back(Now());
    // Goes through AccountOf once more so that a key with proof is noted as proven.
    return AccountOf(key, proof);
}

/// Nobody makes accounts by the thousand, nor does he keep others out: some places are for those who ask again, whoever
/// has waited longest.
bool Records::HasTurn(const std::string &key) {
    constexpr std::size_t MostInAMinute = 30, ForThePatient = 10, MostWaiting = 10000;
    constexpr int AsksAgainWithin = 30; // seconds
    // The distance is taken without its sign, so entries do not linger when the clock is set back.
    std::erase_if(newcomers, [&](std::int64_t when) { return std::abs(Now() - when) >= 60; });
    std::erase_if(waiting, [&](const auto &one) { return std::abs(Now() - one.second.last) > AsksAgainWithin; });
    // Below 30 new accounts in the last minute nobody waits. From 30 to 39 only the patient get
    // in, and at 40 nobody does.
    if (newcomers.size() < MostInAMinute) return true;
    if (waiting.size() >= MostWaiting && !waiting.contains(key)) return false;
    // An existing entry keeps its `since`; only `last` moves on.
    Waiting &own = waiting.try_emplace(key, Waiting{Now(), Now()}).first->second;
    own.last = Now();
    // He must have asked in at least two different seconds, and nobody else who did may have
    // waited longer. If one key came at 100 and again at 105, another at 102 and again at 106, the
    // first goes ahead. A first request at this stage is thus refused.
    const bool isFirst = own.last > own.since && std::ranges::none_of(waiting, [&](const auto &one) {
        return one.second.last > one.second.since && one.second.since < own.since;
    });
    if (!isFirst || newcomers.size() >= MostInAMinute + ForThePatient) return false;
    waiting.erase(key);
    return true;
}

std::string Records::KeyOf(int account) {
    // Only a key without proof will do here. An account that is reached by game services alone
    // gets a new one beside the others.
    const auto rows = database.Ask("SELECT key FROM key WHERE account = ? AND proof = ''", account);
    if (!rows.empty()) return rows[0].Text(0);
    const std::string key = NewKey();
    database.Ask("INSERT INTO key VALUES (?, ?, '')", key, account);
    return key;
}

int Records::Welcome(const std::string &name) {
    // The space keeps these apart from device keys and identifiers, neither of which may contain
    // one.
    const std::string key = "guest " + name;
    if (const int known = AccountOf(key); known != 0 && ServerOf(known) == 0) return known; // else a namesake
    const int account = NewAccount(NameValidator::IsValidPlayerName(name) ? name : "");
    // For a namesake this moves the key to his new account, so the name leads there from now on.
    // Without a name no key is kept, and each visit makes a new account.
    if (!name.empty()) database.Ask("REPLACE INTO key VALUES (?, ?, '')", key, account);
    return account;
}

bool Records::Exists(int account) { return database.Number("SELECT 1 FROM account WHERE id = ?", account) == 1; }

std::string Records::NameOf(int account) {
    const auto rows = database.Ask("SELECT name FROM account WHERE id = ?", account);
    return rows.empty() ? "" : rows[0].Text(0);
}

bool Records::Rename(int account, const std::string &name) {
    if (!NameValidator::IsValidPlayerName(name) || NameValidator::IsRude(name) || !Exists(account)) return false;
    database.Ask("UPDATE account SET name = ? WHERE id = ?", name, account);
    return true;
}

Records::SignIn Records::SignInWithGames(
    const std::string &identifier, const std::string &proof, const std::string &deviceKey) {
    const auto known = database.Ask("SELECT account, proof FROM key WHERE key = ?", identifier);
    if (proof.empty() || !IsIdentifier(identifier) || (!known.empty() && known[0].Text(1) != proof))
        return {SignIn::Refused};
    if (!known.empty() && known[0].Int(0) != 0) return {SignIn::Known, known[0].Int(0)};
    // 0 if the device has no account. The identifier is stored all the same, and the next Login
    // with it makes the account.
    const int account = AccountOf(deviceKey);
    database.Together([&] {
        database.Ask("REPLACE INTO key VALUES (?, ?, ?)", identifier, account, proof);
        if (account) database.Ask("DELETE FROM key WHERE key = ?", deviceKey); // the device begins anew
    });
    return {account ? SignIn::TakenOver : SignIn::New, account};
}

std::string Records::TransferCode(int account) {
    constexpr char letters[] = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ"; // none that look alike
    constexpr int Hour = 3600;
    // `sizeof` counts the closing zero, which must not be drawn. That leaves 32 letters and over a
    // billion codes.
    const std::string code = Drawn(letters, sizeof letters - 1, 6);
    database.Together([&] {
        // Clears his earlier code along with all expired ones, so an account has one code at a
        // time.
        database.Ask("DELETE FROM code WHERE account = ? OR ends < ?", account, Now());
        database.Ask("REPLACE INTO code VALUES (?, ?, ?)", code, account, Now() + Hour);
    });
    return code;
}

std::string Records::Transfer(int to, const std::string &code) {
    constexpr int MostWrong = 5, Pause = 600; // seconds
    std::vector<std::int64_t> &wrong = wrongCodes[to];
    // Wrong tries count for 600 seconds. After five of them even a right code is refused, without
    // being looked up.
    std::erase_if(wrong, [&](std::int64_t when) { return when + Pause < Now(); });
    if (wrong.size() >= MostWrong) return "Too many wrong codes! Please try again later!";
    const int from = database.Number("SELECT account FROM code WHERE code = ? AND ends >= ?", code, Now());
    // His own code counts as a wrong one: the steps below would delete the very account that is
    // meant to stay.
    if (from == 0 || from == to) {
        wrong.push_back(Now());
        return "This code is not valid any more!";
    }
    // The account that made the code survives, and the one that typed it goes. First the old keys
    // of the survivor are dropped, then the other's keys are pointed to it, and only then is the
    // other deleted, since Delete would take the keys along if they still led to him.
    database.Together([&] {
        database.Ask("DELETE FROM code WHERE account = ?", from);
        database.Ask("DELETE FROM key WHERE account = ?", from);
        database.Ask("UPDATE key SET account = ? WHERE account = ?", from, to);
        Delete(to);
    });
    return "";
}

void Records::Delete(int account) {
    database.Together([&] {
        // While his lines still exist, as everything about the account is removed below.
        if (clans.ClanOf(account)) clans.Leave(account);
        if (database.Number("SELECT count(*) FROM property WHERE owner = ?", account) > 0) {
            // His houses and businesses stay, without an owner. The sales count goes up by one,
            // however many there were.
            database.Ask("UPDATE property SET owner = 0 WHERE owner = ?", account);
            database.Ask("UPDATE sales SET count = count + 1");
        }
        for (const char *statement :
            {"DELETE FROM relation WHERE who = ?1 OR whom = ?1", "DELETE FROM progress WHERE account = ?",
                "DELETE FROM save WHERE account = ?", "DELETE FROM code WHERE account = ?",
                "DELETE FROM key WHERE account = ?", "DELETE FROM account WHERE id = ?"})
            database.Ask(statement, account);
    });
    present.erase(account);
}

// Progress

Progress Records::ProgressOf(int account, Team team) {
    // The columns do not change while the server runs, so the text is built once.
    static const std::string statement = "SELECT " + Columns("{}") + " FROM progress WHERE account = ? AND team = ?";
    Progress progress;
    const auto rows = database.Ask(statement.c_str(), account, team);
    if (rows.empty()) return progress;
    std::size_t field = 0;
    // Values come back in the order of Columns; another order here would put them into the wrong
    // fields.
    progress.EachValue([&](const char *, const char *, auto &value) { Read(rows[0].Text(field++), value); });
    Complete(progress.weapons, FirstWeapons(team, true));
    Complete(progress.masters, NoWeapons());
    // An end that is farther away than the reward takes was written while the clock was ahead.
    const auto &rewards = TimedRewardDefinitions::All();
    // With a reward of 60 minutes, an end two hours ahead becomes 0 and can be claimed at once.
    // Ends that were sped up are nearer and pass.
    for (std::size_t i = 0; i < rewards.size() && 2 * i < progress.rewards.size(); i++)
        if (int &end = progress.rewards[2 * i]; end > Now() + rewards[i].minutes * 60) end = 0;
    return progress;
}

/// What a later server has added to the row stays as it is.
void Records::Keep(int account, Team team, Progress progress) {
    // An update on conflict, not REPLACE, which would remove the row and with it the columns that
    // this server does not know.
    static const std::string statement = "INSERT INTO progress (account, team, " + Columns("{}") + ") VALUES (?, ?, " +
                                         Columns("?") + ") ON CONFLICT (account, team) DO UPDATE SET " +
                                         Columns("{0} = excluded.{0}");
    std::vector<Database::Value> values{Written(account), Written(Number(team))};
    progress.EachValue([&](const char *, const char *, const auto &value) { values.push_back(Written(value)); });
    database.Run(statement.c_str(), values);
}

void Records::Earn(int account, Team team, int kills, int dollars, bool clansOnly) {
    Progress progress = ProgressOf(account, team);
    // The first booking of a new month starts its sums at zero; until then the old ones stand in
    // the row and Month hides them.
    if (progress.monthNumber != Present()) progress.month = {};
    progress.monthNumber = Present();
    const auto add = [](int &sum, int more) {
        // Added in 64 bits and then held between 0 and two billion: 1,999,999,990 and 50 more give
        // 2,000,000,000, while 30 less 50 gives 0.
        sum = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{sum} + more, 0, 2'000'000'000));
    };
    add(progress.money, dollars);
    for (Progress::Sum *sum : {&progress.total, &progress.month}) {
        add(sum->kills, kills);
        add(sum->dollars, std::max(dollars, 0)); // what was spent was earned all the same
        if (!clansOnly) continue;
        add(sum->clanKills, kills);
        add(sum->clanDollars, std::max(dollars, 0));
    }
    Keep(account, team, progress);
}

int Records::Level(int account, Team team) {
    return GameController::GetLevelFromStats(ProgressOf(account, team).total.kills, 10, 1, 1);
}
bool Records::Reached(int account, int level) {
    // Either team's level is enough; they are not added up.
    return Level(account, Team::Robbers) >= level || Level(account, Team::Cops) >= level;
}

std::string Records::SaveOf(int account) {
    const auto rows = database.Ask("SELECT form FROM save WHERE account = ?", account);
    return rows.empty() ? "" : rows[0].Text(0);
}

bool Records::KeepSave(int account, int progress, const std::string &form) {
    constexpr std::size_t Longest = 16 << 10;
    if (form.size() > Longest) return false;
    const auto rows = database.Ask("SELECT progress FROM save WHERE account = ?", account);
    // An older state never replaces a newer one; the same progress may be written again.
    if (!rows.empty() && rows[0].Int(0) > progress) return false;
    database.Ask("REPLACE INTO save VALUES (?, ?, ?)", account, progress, form);
    return true;
}

// Where people are

void Records::Seen(int account, int server, int secondsAgo) {
    constexpr int Minute = 60;
    Presence &now = present[account];
    now.when = Now() - secondsAgo;
    // In memory each sighting counts, but the file is written only on a change of server or after
    // a minute. The exchange stands first so that the new server is noted in either case.
    if (std::exchange(now.server, server) == server && std::abs(now.when - now.written) < Minute) return;
    now.written = now.when;
    // The answer is ignored: a failed write only makes the stored time older, and a later one
    // makes up for it.
    Granted([&] {
        database.Ask("UPDATE account SET active = ? WHERE id = ?", now.when, account);
        return true;
    });
}

int Records::ServerOf(int account) const {
    const auto found = present.find(account);
    // A server that is no longer listed counts as none, even if somebody was last seen there.
    return found == present.end() || !servers.contains(found->second.server) ? 0 : found->second.server;
}

int Records::IdleSeconds(int account) {
    constexpr int BetweenRequests = 20; // of the menu: so long nobody has gone
    const auto found = present.find(account);
    const std::int64_t when = found != present.end()
                                  ? found->second.when
                                  : database.Number("SELECT active FROM account WHERE id = ?", account);
    // Off a server, 15 seconds without a sign count as 0 and 50 as 30; on one, the full time
    // counts.
    const std::int64_t idle = Now() - when - (ServerOf(account) == 0 ? BetweenRequests : 0);
    return static_cast<int>(std::clamp<std::int64_t>(idle, 0, INT32_MAX));
}

int Records::PlayersOn(int server) const {
    return static_cast<int>(
        std::ranges::count_if(present, [=](const auto &one) { return one.second.server == server; }));
}

// Friends and blocked players

int Records::RelationOf(int account, int to) {
    return database.Number("SELECT value FROM relation WHERE who = ? AND whom = ?", account, to);
}

void Records::SetRelation(int account, int to, int value) {
    if (value == relation::None)
        database.Ask("DELETE FROM relation WHERE who = ? AND whom = ?", account, to);
    else
        database.Ask("REPLACE INTO relation VALUES (?, ?, ?, ?)", account, to, value, NameOf(to));
}

void Records::Befriend(int one, int other) {
    const auto count = [&](int who) {
        return database.Number("SELECT count(*) FROM relation WHERE who = ? AND value = 1", who);
    };
    // Only the friends of `one` are counted, so `other` may hold more than 500, as the friend of
    // all beginners can.
    if (one == other || count(one) >= MostFriends) return;
    database.Together([&] {
        SetRelation(one, other, relation::Friends);
        SetRelation(other, one, relation::Friends);
    });
}

bool Records::Unfriend(int one, int other) {
    if (RelationOf(one, other) != relation::Friends) return false;
    database.Together([&] {
        SetRelation(one, other, relation::None);
        SetRelation(other, one, relation::None);
    });
    return true;
}

bool Records::Block(int account, int other, int value) {
    // Accepts None, which lifts a block, or a value above Blocked, whose surplus holds the bits;
    // Blocked alone would block nothing.
    if (account == other || !Exists(other) || (value != relation::None && value <= relation::Blocked)) return false;
    database.Together([&] {
        // Friendship goes in both directions first. The last line then clears what the other still
        // has, unless he has blocked in turn: that is his own and stays.
        Unfriend(account, other);
        SetRelation(account, other, value);
        if (RelationOf(other, account) < relation::Blocked) SetRelation(other, account, relation::None);
    });
    return true;
}

bool Records::HasBlocked(int account, int other, int bit) {
    const int value = RelationOf(account, other);
    // The surplus over Blocked is read bit by bit: a surplus of 3 has bits 0 and 1 set, but not 2.
    return value > relation::Blocked && (value - relation::Blocked) >> bit & 1;
}

void Records::Report(int who, int whom, const std::string &text) {
    database.Ask("INSERT INTO report VALUES (?, ?, ?, ?)", who, whom, text, Now());
}

std::vector<Records::Relation> Records::Friends(int account) {
    std::vector<Relation> friends;
    for (const auto &row :
        database.Ask("SELECT whom, value, name_then FROM relation WHERE who = ? AND value = 1", account))
        friends.push_back({row.Int(0), row.Int(1), row.Text(2)});
    // Whoever was active last comes first; equals keep the order of the database.
    std::ranges::stable_sort(friends, {}, [this](const Relation &one) { return IdleSeconds(one.account); });
    return friends;
}

std::vector<Records::Relation> Records::Blocked(int account) {
    std::vector<Relation> blocked;
    for (const auto &row :
        database.Ask("SELECT whom, value, name_then FROM relation WHERE who = ? AND value > 10", account))
        blocked.push_back({row.Int(0), row.Int(1), row.Text(2)});
    return blocked;
}

}
