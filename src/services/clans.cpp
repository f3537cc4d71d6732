/*
 * Keeps clans, their ranks, members, logs and kick notices in the database and decides who may
 * change them. The public actions check first and return a message for the player, or an empty
 * string on success; their writes are then grouped in one Together call. Changed records what
 * happened and raises the counters that tell members of news, while Kick and Leave share Remove,
 * which keeps a clan from being left without a leader. Rank 1 is the highest, and larger numbers
 * stand lower.
 */
#include "services/clans.h"

#include "core/name_validator.h"
#include "engine/text.h"
#include "services/records.h"

#include <algorithm>
#include <ctime>

#include <fmt/core.h>

namespace services {

namespace {

// The level is asked of a founder, the reason is measured in UTF-16 units, and the log limit holds
// for one clan, not for the whole table.
constexpr int LeastLevel = 5, MostMembers = 100, LongestReason = 250, LogEntries = 100;

/// Line breaks travel as a backslash and an n.
std::string OneLine(const std::string &text) { return Replace(Replace(text, "\r", ""), "\n", "\\n"); }

/// For labels that obey tags.
std::string WithoutTags(const std::string &text) { return Replace(text, "<", ""); }

// Accepts exactly six hexadecimal digits in capitals: "FF00AA" passes, "ff00aa" and "#FF00AA" do
// not.
bool IsColor(const std::string &text) {
    return text.size() == 6 && text.find_first_not_of("0123456789ABCDEF") == std::string::npos;
}

// Reads columns by position from SELECT *, so the order must stay that of the clan table in the
// constructor.
Clans::Clan ClanIn(const Database::Row &row) {
    return {row.Int(0), row.Text(1), row.Text(2), row.Text(3), row.Text(4), row.Text(5), row.Int(6), row.Int(7) == 1,
        row.Int(8) == 1, row.Int(9)};
}
// Also bound to the column order of its table: account, clan, rank, place, unseen.
Clans::Member MemberIn(const Database::Row &row) {
    return {row.Int(0), row.Int(1), row.Int(2), row.Int(3), row.Int(4)};
}

}

Clans::Clans(Records &records, Database &database) : records(records), database(database) {
    // Runs at each construction but leaves existing tables as they are, so an altered column here
    // does not reach an old database. With the account as primary key of `member`, nobody can be
    // in two clans; `removal` likewise holds one notice per account.
    for (const char *table : {
             "CREATE TABLE IF NOT EXISTS clan (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, tag TEXT, color TEXT, "
             "motto TEXT, description TEXT, focus INTEGER, public_description INTEGER, public_log INTEGER, revision "
             "INTEGER)",
             "CREATE TABLE IF NOT EXISTS rank (clan INTEGER, rank INTEGER, name TEXT, rights INTEGER, PRIMARY KEY "
             "(clan, rank)) WITHOUT ROWID",
             "CREATE TABLE IF NOT EXISTS member (account INTEGER PRIMARY KEY, clan INTEGER, rank INTEGER, place "
             "INTEGER, unseen INTEGER)",
             "CREATE INDEX IF NOT EXISTS members ON member (clan)",
             "CREATE TABLE IF NOT EXISTS log (id INTEGER PRIMARY KEY, clan INTEGER, time INTEGER, text TEXT)",
             "CREATE TABLE IF NOT EXISTS removal (account INTEGER PRIMARY KEY, reason TEXT, told INTEGER)",
         })
        database.Ask(table);
}

std::optional<Clans::Clan> Clans::Find(int clan) {
    const auto rows = database.Ask("SELECT * FROM clan WHERE id = ?", clan);
    return rows.empty() ? std::nullopt : std::optional(ClanIn(rows[0]));
}

std::vector<Clans::Clan> Clans::Everyone() {
    std::vector<Clan> clans;
    for (const auto &row : database.Ask("SELECT * FROM clan ORDER BY id"))
        clans.push_back(ClanIn(row));
    return clans;
}

// Create and Edit number the ranks from 1 without gaps, so entry i of the result is rank i + 1.
// SetRank relies on this.
std::vector<Clans::Rank> Clans::Ranks(int clan) {
    std::vector<Rank> ranks;
    for (const auto &row : database.Ask("SELECT name, rights FROM rank WHERE clan = ? ORDER BY rank", clan))
        ranks.push_back({row.Text(0), row.Int(1)});
    return ranks;
}

// The order matters to Remove: the first entry is a leader or, if none is left, the one next in
// line.
std::vector<Clans::Member> Clans::Members(int clan) {
    std::vector<Member> members;
    for (const auto &row : database.Ask("SELECT * FROM member WHERE clan = ? ORDER BY rank, place", clan))
        members.push_back(MemberIn(row));
    return members;
}

std::optional<Clans::Member> Clans::MemberOf(int account) {
    const auto rows = database.Ask("SELECT * FROM member WHERE account = ?", account);
    return rows.empty() ? std::nullopt : std::optional(MemberIn(rows[0]));
}

// Callers take 0 to mean no clan; the ids in the table start at 1.
int Clans::ClanOf(int account) { return database.Number("SELECT clan FROM member WHERE account = ?", account); }

bool Clans::May(int account, Right right) {
    const auto member = MemberOf(account);
    // Someone without a clan may do nothing, and a leader may do everything, whatever rights are
    // stored for rank 1. Other ranks are tested against their bit mask below.
    if (!member || member->rank == 1) return member.has_value();
    const int rights =
        database.Number("SELECT rights FROM rank WHERE clan = ? AND rank = ?", member->clan, member->rank);
    return rights & right;
}

// Lists the newest entry first, joined by the two characters backslash and n. The offset is in
// seconds and is added before formatting as UTC, which yields the reader's local time: an entry at
// time 0 with an offset of 3600 shows as 1970-01-01 01:00.
std::string Clans::Log(int clan, std::int64_t localMinusOurs) {
    std::string log;
    for (const auto &row : database.Ask("SELECT time, text FROM log WHERE clan = ? ORDER BY id DESC", clan)) {
        const std::time_t when = row.Long(0) + localMinusOurs;
        std::tm date{};
        gmtime_r(&when, &date);
        log += fmt::format("{}{:04}-{:02}-{:02} {:02}:{:02}  {}", log.empty() ? "" : "\\n", date.tm_year + 1900,
            date.tm_mon + 1, date.tm_mday, date.tm_hour, date.tm_min, row.Text(1));
    }
    return log;
}

void Clans::Saw(int account, int changes) {
    // Subtracts what was seen instead of clearing the counter, so changes made in the meantime
    // stay unseen: 5 waiting and 3 seen leave 2. The counter does not fall below 0.
    if (changes > 0) database.Ask("UPDATE member SET unseen = max(unseen - ?, 0) WHERE account = ?", changes, account);
}

/// Also counts as a change for whoever made it: his page waits for that.
void Clans::Changed(int clan, const std::string &text) {
    database.Ask("UPDATE clan SET revision = revision + 1 WHERE id = ?", clan);
    database.Ask("UPDATE member SET unseen = unseen + 1 WHERE clan = ?", clan);
    // An empty text raises the counters without a log entry; SetRank uses this when the rank stays
    // the same.
    if (text.empty()) return;
    database.Ask(
        "INSERT INTO log (clan, time, text) VALUES (?, ?, ?)", clan, records.Now(), OneLine(WithoutTags(text)));
    // Trims the clan's log right after adding to it: the 101st entry pushes out the oldest. Ids
    // serve as the order in time, since several entries can share a second.
    database.Ask("DELETE FROM log WHERE clan = ?1 AND id NOT IN (SELECT id FROM log WHERE clan = ?1 ORDER BY id DESC "
                 "LIMIT ?2)",
        clan, LogEntries);
}

// Returns the first complaint, or an empty string if both texts will do. `own` is the clan being
// edited, which may keep its name and tag; Create passes 0, which matches no clan.
std::string Clans::NameError(const std::string &name, const std::string &tag, int own) {
    using NameValidator::ClanText;
    for (const auto &error :
        {NameValidator::ClanTextError(name, ClanText::Name), NameValidator::ClanTextError(tag, ClanText::Tag)})
        if (!error.empty()) return error;
    // Letters and digits alone decide: nobody poses as another clan by a dot or a capital.
    const auto plain = [](const std::string &text) {
        // "A.B-1" and "ab1" both become "ab1" and so count as the same name.
        std::string letters;
        for (const char32_t character : ToUtf32(ToLower(text)))
            if (IsLetter(character) || IsDigit(character)) letters += ToUtf8(std::u32string_view(&character, 1));
        return letters;
    };
    for (const Clan &clan : Everyone()) {
        if (clan.id == own) continue;
        if (plain(clan.name) == plain(name)) return "This name is taken!";
        if (plain(clan.tag) == plain(tag)) return "This tag is taken!";
    }
    return "";
}

std::string Clans::Create(int founder, const std::string &name, const std::string &tag) {
    if (ClanOf(founder)) return "You are in a clan already!";
    if (!records.Reached(founder, LeastLevel)) return fmt::format("Reach level {} first!", LeastLevel);
    if (const std::string error = NameError(name, tag, 0); !error.empty()) return error;
    // The checks are done, so a refusal has written nothing.
    database.Together([&] {
        database.Ask("INSERT INTO clan (name, tag, color, motto, description, focus, public_description, public_log, "
                     "revision) VALUES (?, ?, 'FFFFFF', '', '', 0, 1, 0, 0)",
            name, tag);
        // Must be read before the next insert, since the ranks, the log and the member below need
        // the id of the new clan.
        const int clan = database.LastRow();
        database.Ask("INSERT INTO rank VALUES (?1, 1, 'Leader', ?2), (?1, 2, 'Member', 0)", clan, All);
        // Comes before the founder's row is inserted, so his unseen counter starts at 0 while the
        // log still gets its entry.
        Changed(clan, records.NameOf(founder) + " made the clan.");
        database.Ask("INSERT INTO member VALUES (?, ?, 1, 1, 0)", founder, clan);
        // Being in a clan again makes the notice about an earlier kick pointless.
        database.Ask("DELETE FROM removal WHERE account = ?", founder);
    });
    return "";
}

std::string Clans::Join(int account, int inviter) {
    const int clan = ClanOf(inviter);
    // Judged when the invitation is accepted: it lapses if the inviter has meanwhile left his clan
    // or lost the right to invite.
    if (clan == 0 || !May(inviter, Invites)) return "This invitation is not valid any more!";
    if (ClanOf(account)) return "You are in a clan already!";
    if (database.Number("SELECT count(*) FROM member WHERE clan = ?", clan) >= MostMembers) return "This clan is full!";
    database.Together([&] {
        // Before the insert, as in Create, so the newcomer does not find his own arrival among the
        // unseen changes.
        Changed(clan, records.NameOf(account) + " joined.");
        // He starts at the lowest rank, placed behind everyone. Places may have gaps after someone
        // leaves, but keep the order of joining, which decides between members of equal rank.
        const int last = database.Number("SELECT max(rank) FROM rank WHERE clan = ?", clan);
        const int place = database.Number("SELECT max(place) FROM member WHERE clan = ?", clan) + 1;
        database.Ask("INSERT INTO member VALUES (?, ?, ?, ?, 0)", account, clan, last, place);
        database.Ask("DELETE FROM removal WHERE account = ?", account);
    });
    return "";
}

// Fields left empty in `changes` stay as they are. Everything is checked before the first write,
// so one bad field refuses the whole edit.
std::string Clans::Edit(int account, int id, const Changes &changes) {
    using NameValidator::ClanText;
    const auto clan = Find(id);
    // The right counts for his own clan alone, so the id must match it as well.
    if (!clan || ClanOf(account) != id || !May(account, Edits)) return "You must not edit this clan!";
    // Name and tag are checked as a pair, with the present value standing in for the one that is
    // not changed.
    if (changes.name || changes.tag)
        if (std::string error = NameError(changes.name.value_or(clan->name), changes.tag.value_or(clan->tag), id);
            !error.empty())
            return error;
    if (changes.motto)
        if (std::string error = NameValidator::ClanTextError(*changes.motto, ClanText::Motto); !error.empty())
            return error;
    if (changes.description)
        if (std::string error = NameValidator::ClanTextError(*changes.description, ClanText::Description);
            !error.empty())
            return error;
    if (changes.color && (!IsColor(*changes.color) || records.ClanLevel(id) < 1))
        return "Your clan needs a level to change its color!";
    if (changes.focus && (*changes.focus < 0 || *changes.focus > 2)) return "This focus does not exist!";
    if (changes.ranks) {
        // The lowest rank that somebody holds. If a member is at rank 4, a list of three ranks is
        // refused, as his number would no longer exist.
        const int lowest = database.Number("SELECT max(rank) FROM member WHERE clan = ?", id);
        const int count = static_cast<int>(changes.ranks->size());
        if (count < 2 || count > MostRanks) return "A clan has 2 to 20 ranks!";
        if (count < lowest) return "Some members hold the last rank!";
        for (const Rank &rank : *changes.ranks)
            if (std::string error = NameValidator::ClanTextError(rank.name, ClanText::RankName); !error.empty())
                return error;
    }
    database.Together([&] {
        // Skips absent fields. Each statement must take the value first and the clan's id second.
        const auto set = [&](const char *statement, const auto &value) {
            if (value) database.Ask(statement, *value, id);
        };
        // Encodes line breaks but keeps an absent text absent, so that `set` still skips it.
        const auto line = [](const auto &text) { return text ? std::optional(OneLine(*text)) : std::nullopt; };
        set("UPDATE clan SET name = ? WHERE id = ?", changes.name);
        set("UPDATE clan SET tag = ? WHERE id = ?", changes.tag);
        set("UPDATE clan SET color = ? WHERE id = ?", changes.color);
        set("UPDATE clan SET motto = ? WHERE id = ?", line(changes.motto));
        set("UPDATE clan SET description = ? WHERE id = ?", line(changes.description));
        set("UPDATE clan SET focus = ? WHERE id = ?", changes.focus);
        set("UPDATE clan SET public_description = ? WHERE id = ?", changes.publicDescription);
        set("UPDATE clan SET public_log = ? WHERE id = ?", changes.publicLog);
        if (changes.ranks) {
            // The list is replaced as a whole while members keep their rank numbers, so reordering
            // it changes the title and rights of those who hold them.
            database.Ask("DELETE FROM rank WHERE clan = ?", id);
            for (std::size_t i = 0; i < changes.ranks->size(); i++) {
                const Rank &rank = (*changes.ranks)[i];
                // The first rank gets every right, whatever was sent; for the others, bits outside
                // All are dropped.
                database.Ask("INSERT INTO rank VALUES (?, ?, ?, ?)", id, i + 1, rank.name,
                    i == 0 ? int{All} : rank.rights & All);
            }
        }
        Changed(id, records.NameOf(account) + " changed the clan.");
    });
    return "";
}

std::string Clans::SetRank(int by, int account, int rank, bool up) {
    const auto own = MemberOf(by), member = MemberOf(account);
    if (!own || !member || own->clan != member->clan) return "He is no member of your clan!";
    const std::vector<Rank> ranks = Ranks(own->clan);
    const int lowest = static_cast<int>(ranks.size());
    const bool leader = own->rank == 1;
    // For a member at rank 3 of 5, going up allows 1 to 3 and going down 3 to 5. His present rank
    // passes both ways and changes nothing but the counters.
    if (up ? rank < 1 || rank > member->rank : rank < member->rank || rank > lowest) return "This rank does not fit!";
    if (!leader) {
        if (!May(by, up ? Promotes : Demotes)) return "Your rank does not allow it!";
        // Without being leader one can move only members below oneself, and raise them no higher
        // than just below: from rank 2, somebody at 4 can be put at 3 but not at 2.
        if (member->rank <= own->rank || (up && rank <= own->rank)) return "He stands too high for that!";
    }
    // A leader can step down or be lowered only while another member also holds rank 1.
    if (member->rank == 1 && rank != 1 &&
        database.Number("SELECT count(*) FROM member WHERE clan = ? AND rank = 1", own->clan) == 1)
        return "The clan needs a leader!";
    database.Together([&] {
        database.Ask("UPDATE member SET rank = ? WHERE account = ?", rank, account);
        const std::string &name = ranks.at(static_cast<std::size_t>(rank - 1)).name;
        // Even an unchanged rank is passed on, because the page of whoever asked waits for a
        // change.
        Changed(own->clan, rank == member->rank ? "" : fmt::format("{} is {} now.", records.NameOf(account), name));
    });
    return "";
}

std::string Clans::Kick(int by, int account, const std::string &reason) {
    const auto own = MemberOf(by), member = MemberOf(account);
    // Nobody can kick himself; Leave is the way out.
    if (!own || !member || own->clan != member->clan || by == account) return "He is no member of your clan!";
    // A leader may remove anybody else, even another leader. Other ranks need one right for those
    // below them and a different one for their equals; those above are out of reach.
    const bool may = own->rank == 1 || (member->rank > own->rank && May(by, KicksLower)) ||
                     (member->rank == own->rank && May(by, KicksSame));
    if (!may) return "You must not kick him!";
    if (engine::Utf16Length(reason) > LongestReason) return "This reason is too long!";
    database.Together([&] {
        // Taken out first, so the kicked player gets no unseen change. The clan itself survives,
        // since the one who kicks is still in it.
        Remove(*member);
        Changed(own->clan, fmt::format("{} removed {}.", records.NameOf(by), records.NameOf(account)));
        // Replaces any older notice and marks it as untold, so a second kick is announced again.
        database.Ask("REPLACE INTO removal VALUES (?, ?, 0)", account, OneLine(reason));
    });
    return "";
}

std::string Clans::Leave(int account) {
    const auto member = MemberOf(account);
    if (!member) return "You are in no clan!";
    database.Together([&] {
        Remove(*member);
        // Remove may just have deleted the clan along with its last member; a log entry would then
        // belong to nothing.
        if (Find(member->clan)) Changed(member->clan, records.NameOf(account) + " left.");
    });
    return "";
}

/// The last leader hands on; the last member takes the clan with him.
void Clans::Remove(const Member &member) {
    // Deleted before the list is read, so that `others` holds just those who stay.
    database.Ask("DELETE FROM member WHERE account = ?", member.account);
    const std::vector<Member> others = Members(member.clan);
    if (others.empty()) {
        database.Ask("DELETE FROM clan WHERE id = ?", member.clan);
        database.Ask("DELETE FROM rank WHERE clan = ?", member.clan);
        database.Ask("DELETE FROM log WHERE clan = ?", member.clan);
    } else if (others.front().rank != 1) {
        // No leader is left, so the first in order takes over: of two members at rank 2 with
        // places 5 and 7, the one at 5 becomes rank 1.
        database.Ask("UPDATE member SET rank = 1 WHERE account = ?", others.front().account);
    }
}

// Just asks; the notice goes on waiting until KickReason is called.
bool Clans::NoticeWaits(int account) {
    return database.Number("SELECT 1 FROM removal WHERE account = ? AND told = 0", account) == 1;
}

std::optional<std::string> Clans::KickReason(int account) {
    const auto rows = database.Ask("SELECT reason FROM removal WHERE account = ?", account);
    if (rows.empty()) return std::nullopt;
    // Marks the notice as told but keeps it, so the reason can be read again until the player
    // joins or founds a clan.
    database.Ask("UPDATE removal SET told = 1 WHERE account = ?", account);
    return rows[0].Text(0);
}

}
