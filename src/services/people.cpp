/*
 * Keeps what the guests of a game know of each other: their records, talk, reports, friendships
 * and clans. What a game says of its player enters through OnOwnRecord, is cut down to what it may
 * say, and goes out through Tell and TellOne, which add what hangs on the receiver. Settled
 * relations lie in server.records, while open requests lie in lists here, by account, until they
 * are answered, dropped or lapse in OnFrame. The talk and the guests who have left are remembered
 * for reports.
 */
#include "services/people.h"

#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/protocol/client_commands.h"
#include "multiplayer/protocol/joining_messages.h"
#include "multiplayer/protocol/server_commands.h"
#include "multiplayer/protocol/social_messages.h"
#include "multiplayer/team_rules.h"
#include "services/game_server.h"
#include "services/rights.h"

#include <algorithm>
#include <cmath>

namespace services {

namespace {

using Field = MPPlayerInfoField;
constexpr int Bit(Field field) { return 1 << static_cast<int>(field); }
// Bits 0 to 9, so 1023. A field numbered 10 or higher would not be told with the rest.
constexpr int AllFields = (1 << 10) - 1;

// What a game may say of its player; the rest is the server's to know.
constexpr int OwnFields = Bit(Field::playerName) | Bit(Field::playerTeam) | Bit(Field::playerCharacter) |
                          Bit(Field::isSpawned) | Bit(Field::levelBadges);
constexpr int WhoHeIs = Bit(Field::playerName) | Bit(Field::playerLevel) | Bit(Field::levelBadges);

// Talk and reports count as OfMessage plus their OP, so 5 must not be the OP of a message that is
// limited in the same way, or the two would share a pause.
constexpr int NewLooks = rights::OfMessage + 5; // as a deed
constexpr float LooksEvery = 1;                 // seconds

/// Of the values that say what is blocked.
enum BlockBit : int { PrivateMessages = 0, PublicChat = 1, TeamChat = 2 };

}

// Records

void People::OnJoined(Guest &guest) {
    guest.info.playerClan = server.records->clans.ClanOf(guest.account);
    // No team is chosen yet, and without one the level is 1, as in TellLevel.
    guest.info.playerLevel = 1;
    TellClans(guest);
    TellOne(guest, guest, Bit(Field::playerClan)); // else his game takes him for a guest without a clan
    TellMembers(guest);
    for (const Guest &other : server.guests)
        if (other.Number() != 0 && &other != &guest) TellOne(guest, other, AllFields);
    // The others hear of his clan before they get his record, which names the clan only by its
    // number.
    if (guest.info.playerClan)
        for (const Guest &other : server.guests)
            if (other.Number() != 0 && &other != &guest) TellClans(other, guest.info.playerClan);
    Tell(guest, AllFields, guest.Number());
    if (const auto member = server.records->clans.MemberOf(guest.account)) TellRank(guest, member->rank);
}

void People::OnGone(Guest &guest) {
    // OnOwnRecord also calls Gone for a change of team and a respawn. He stays in the game then,
    // and so must his requests and his clan.
    if (guest.going != Guest::Going::Leaves && guest.going != Guest::Going::Lost) return;
    const auto his = [&](const Asked &one) { return one.who == guest.account || one.whom == guest.account; };
    std::erase_if(friendships, his);
    std::erase_if(invitations, his);
    constexpr std::size_t Remembered = 100;
    // Reported searches these, so that a guest can still be reported after leaving. Past 100 the
    // oldest goes first.
    gone.push_back({guest.Number(), guest.account, guest.info.playerName});
    if (gone.size() > Remembered) gone.erase(gone.begin());
    const int clan = std::exchange(guest.info.playerClan, 0);
    if (clan) ClanLeft(clan);
}

void People::Tell(const Guest &about, int fields, int except) {
    for (const Guest &to : server.guests)
        if (to.Number() != 0 && to.Number() != except) TellOne(to, about, fields);
}

// The whole record is copied, and the changes say which of its fields count. The relation is the
// receiver's view, so the same guest may be a friend in one message and a stranger in the next.
// The wanted level is rounded up: 2.1 is told as 3, and anything above 0 as at least 1.
void People::TellOne(const Guest &to, const Guest &about, int fields) {
    PlayerInfoListMessage message;
    message.players = {about.info};
    message.players[0].changes = fields;
    message.players[0].isFriend = RelationOf(to, about);
    message.players[0].playerWanted = static_cast<int>(std::ceil(about.wanted));
    server.Send(to, message);
}

void People::TellLevel(Guest &guest) {
    const int level = guest.info.playerTeam < 0 ? 1 : server.records->Level(guest.account, guest.TheTeam());
    // The exchange stores the new level and hands back the old one, so nothing is sent when they
    // are equal.
    if (std::exchange(guest.info.playerLevel, level) != level) Tell(guest, Bit(Field::playerLevel));
}

bool People::MayJoin(const Guest &guest, int team) const {
    TeamSizes sizes;
    for (const Guest &other : server.guests) {
        // He is left out of the count himself, or he would still weigh on the team he wants to
        // leave.
        if (&other == &guest || other.Number() == 0) continue;
        const bool same = guest.info.playerClan > 0 && other.info.playerClan == guest.info.playerClan;
        sizes.robbers += other.IsRobber();
        sizes.cops += other.IsCop();
        sizes.clanRobbers += same && other.IsRobber();
        sizes.clanCops += same && other.IsCop();
    }
    const int open = AvailableTeam(server.info, server.mostPlayers, sizes, guest.info.playerClan);
    return open == BothTeams || open == team;
}

/// Teams are granted or refused; he waits for the answer.
void People::OnOwnRecord(Guest &from, const PlayerInfoListMessage &message) {
    if (message.players.size() != 1) return;
    MPPlayerInfo wish = message.players[0];
    // Whatever else his game claims, such as a level or administrator's rights, is dropped here.
    wish.changes &= OwnFields;
    // Where not everybody is welcome, the name in the records stands, whatever his game calls him.
    if (wish.HasChange(Field::playerName)) {
        if (server.welcomesAll)
            server.records->Granted([&] { return server.records->Rename(from.account, wish.playerName); });
        else
            wish.playerName = server.records->NameOf(from.account);
    }
    const bool asksTeam = wish.HasChange(Field::playerTeam);
    if (asksTeam) {
        // A refused team becomes -1. That differs from any team he had, so a refusal also takes
        // him out of the old one, and the message to himself below tells him.
        if (wish.playerTeam < 0 || wish.playerTeam > 1 || !MayJoin(from, wish.playerTeam)) wish.playerTeam = -1;
        if (from.info.playerTeam >= 0 && wish.playerTeam != from.info.playerTeam) {
            // Called before TakeChanges, while his record still shows the old team.
            server.Gone(from, Guest::Going::ChangesTeam);
            from.info.isSpawned = 0;
        }
    }
    const bool tellsLife = wish.HasChange(Field::isSpawned);
    // Taken out so that TakeChanges leaves the old state alone: the steps below compare it with
    // the wish to tell a spawn from a death.
    if (tellsLife) wish.changes &= ~Bit(Field::isSpawned);
    from.info.TakeChanges(wish);
    if (asksTeam) {
        from.info.playerLevel = wish.playerTeam < 0 ? 1 : server.records->Level(from.account, from.TheTeam());
        wish.changes |= Bit(Field::playerLevel) | Bit(Field::levelBadges);
    }

    const bool lives = wish.isSpawned == 1 && from.info.playerTeam >= 0 && from.info.playerCharacter != -1;
    // A guest who says he lives although his health here is 0 has died and come back: he is gone
    // first, then spawns below. One who says so in good health is neither, and one who says he
    // does not live is only gone.
    if (tellsLife && from.IsSpawned() && (!lives || from.health <= 0)) {
        server.Gone(from, Guest::Going::Respawns);
        from.info.isSpawned = 0;
    }
    const bool spawns = tellsLife && lives && !from.IsSpawned();
    if (tellsLife) {
        from.info.isSpawned = lives;
        wish.changes |= Bit(Field::isSpawned);
    }
    // New looks cost every game that sees him some time.
    if (wish.HasChange(Field::playerCharacter) && !rights::InTime(from, NewLooks, LooksEvery)) {
        // The new looks are in his record already, and only the telling is put off. OnFrame does
        // it once the pause is over, with whatever looks he has by then.
        wish.changes &= ~Bit(Field::playerCharacter);
        from.looksWait = true;
    }
    if (wish.changes) Tell(from, wish.changes, from.Number());
    if (asksTeam)
        TellOne(from, from,
            Bit(Field::playerTeam) | Bit(Field::playerLevel) | Bit(Field::playerClan) | Bit(Field::isAdmin));
    if (!spawns) return;
    from.place.lastUpdate = 0; // his first places may be here already, which is no jump
    from.jumped = -9999;
    // After the others have been told that he lives, so what the subjects send about him comes
    // later than that.
    server.EachSubject([&](Subject &subject) { subject.OnSpawned(from); });
    server.TellPlaces(from);
}

// Talk

void People::OnChat(Guest &from, const ChatMessage &message) {
    constexpr int Longest = 88, Remembered = 100;
    constexpr float Pause = 2;
    // Counted in UTF-16 units, so a sign beyond the basic plane, such as most emoji, counts as two
    // of the 88.
    const int length = Utf16Length(message.text);
    const bool team = message.chat == ChatMessage::Team;
    if ((!team && message.chat != ChatMessage::Public) || length < 1 || length > Longest) return;
    const MuteChatMode muted = server.info.muteChatMode;
    const bool mute = muted == MuteChatMode::All || muted == (team ? MuteChatMode::Team : MuteChatMode::Public);
    // The pause is asked last, only for a line that may otherwise go out. Administrators may speak
    // in a muted chat.
    if ((mute && !from.info.isAdmin) || !rights::InTime(from, rights::OfMessage + message.OP, Pause)) return;
    ChatMessage told = message;
    // Set here, so that no game can speak in another's name.
    told.sender = from.Number();
    told.color = static_cast<int>(from.IsCop() ? ChatColor::CopBlueBr : ChatColor::White);
    std::string &line = talk.emplace_back(from.info.playerName + ": " + message.text);
    // Where char is signed, the bytes of UTF-8 letters beyond ASCII are negative. Without the test
    // for 0 they would count as control signs and become spaces.
    std::ranges::replace_if(
        line, [](char letter) { return letter >= 0 && letter < ' '; }, ' '); // it is one line
    if (talk.size() > Remembered) talk.erase(talk.begin());
    // The sender gets his own line back too. A block counts from the receiver's side and for each
    // kind of chat by itself.
    for (const Guest &to : server.guests)
        if (to.Number() != 0 && (!team || to.info.playerTeam == from.info.playerTeam) &&
            !server.records->HasBlocked(to.account, from.account, team ? TeamChat : PublicChat))
            server.Send(to, told);
}

void People::OnPrivateMessage(Guest &from, const PrivateMessage &message) {
    constexpr int Longest = 120;
    const Guest *other = server.Find(message.player);
    const int length = Utf16Length(message.text);
    if (!other || other == &from || length < 1 || length > Longest || RelationOf(from, *other) != relation::Friends ||
        server.records->HasBlocked(other->account, from.account, PrivateMessages) ||
        !rights::InTime(from, rights::OfMessage + message.OP, 1))
        return;
    PrivateMessage told = message;
    // The field changes its meaning on the way: it arrives with the addressee's number and leaves
    // with the sender's.
    told.player = from.Number();
    server.Send(*other, told);
}

/// Whoever has left while somebody wrote about him is meant all the same, not the next one with his number. Who was
/// blocked has no name in the reporter's game.
int People::Reported(const Guest &by, const PlayerReportMessage &message) const {
    // If number 4 has left and somebody else now bears it, the name does not fit the new one, and
    // the search goes on among those gone. A reporter cannot mean himself.
    const auto is = [&](const Known &one) {
        return one.number == message.player && one.account != by.account &&
               (one.name == message.name || server.records->RelationOf(by.account, one.account) > relation::Blocked);
    };
    if (const Guest *other = server.Find(message.player))
        if (is({other->Number(), other->account, other->info.playerName})) return other->account;
    // From the newest backwards, as several may have borne the number. 0 means that nobody fits.
    const auto found = std::find_if(gone.rbegin(), gone.rend(), is);
    return found == gone.rend() ? 0 : found->account;
}

void People::OnReport(Guest &from, const PlayerReportMessage &message) {
    constexpr int Shortest = 3, Longest = 250;
    constexpr float Pause = 10;
    constexpr int Most = 10, Sent = 1, NotSent = 2;
    const int whom = Reported(from, message), length = Utf16Length(message.reason);
    // The report is written last, after all other conditions hold. Only a kept one counts towards
    // the 10, but he gets an answer either way.
    const bool kept = whom != 0 && length >= Shortest && length <= Longest && from.reports < Most &&
                      rights::InTime(from, rights::OfMessage + message.OP, Pause) && server.records->Granted([&] {
                          std::string text = message.reason;
                          for (const std::string &line : talk)
                              if (message.includeChat) text += "\n" + line;
                          server.records->Report(from.account, whom, text);
                          return true;
                      });
    if (kept) from.reports++;
    server.Command(from, server_command::ReportAnswer, kept ? Sent : NotSent, 0);
}

// Friends and blocked players

People::Asked *People::Find(std::vector<Asked> &list, const Guest &who, const Guest &whom) {
    // The direction matters: a request from one to the other is not found the other way round. The
    // pointer leads into the vector and holds only until that changes.
    const auto found = std::ranges::find_if(
        list, [&](const Asked &one) { return one.who == who.account && one.whom == whom.account; });
    return found == list.end() ? nullptr : &*found;
}

int People::RelationOf(const Guest &guest, const Guest &to) const {
    // A settled relation goes before any open request. The same request reads as sent for the one
    // and received for the other.
    const int value = server.records->RelationOf(guest.account, to.account);
    if (value != relation::None) return value;
    for (const Asked &one : friendships) {
        if (one.who == guest.account && one.whom == to.account) return relation::RequestSent;
        if (one.who == to.account && one.whom == guest.account) return relation::RequestReceived;
    }
    return relation::None;
}

/// Who hears nothing may ask again after a while.
void People::OnFrame() {
    for (Guest &guest : server.guests)
        if (guest.looksWait && rights::InTime(guest, NewLooks, LooksEvery)) {
            guest.looksWait = false;
            Tell(guest, Bit(Field::playerCharacter), guest.Number());
        }
    const double now = Time::Precise();
    const auto tellAsker = [&](std::vector<Asked> &list, int field) {
        for (std::size_t i = 0; i < list.size();) {
            if (now < list[i].until) {
                i++;
                continue;
            }
            // Copied, since the entry is erased before it is used. It must be gone by then, or
            // RelationOf would still find the request and tell the asker that it is open. The
            // index stays, as the next entry moves into its place.
            const Asked over = list[i];
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
            // Found by account, for a number may have a new bearer by now. If either has left,
            // there is nothing to tell.
            const auto who = std::ranges::find(server.guests, over.who, &Guest::account);
            const auto whom = std::ranges::find(server.guests, over.whom, &Guest::account);
            if (who != server.guests.end() && whom != server.guests.end()) TellOne(*who, *whom, field);
        }
    };
    tellAsker(friendships, Bit(Field::isFriend));
    tellAsker(invitations, Bit(Field::playerClan));
}

void People::AskFriendship(Guest &from, Guest &other, int value) {
    constexpr float Open = 300; // seconds
    Records &records = *server.records;
    if (records.RelationOf(from.account, other.account) != relation::None ||
        records.RelationOf(other.account, from.account) != relation::None)
        return;
    if (Asked *asked = Find(friendships, other, from)) { // both want it, or he agrees
        const bool written = records.Granted([&] {
            records.Befriend(from.account, other.account);
            return true;
        });
        // If the records could not be written, the request stays open and neither is told of a
        // friendship.
        if (!written) return;
        friendships.erase(friendships.begin() + (asked - friendships.data()));
        std::erase_if(
            friendships, [&](const Asked &one) { return one.who == from.account && one.whom == other.account; });
        server.Command(other, server_command::Friendship, from.Number(), relation::Friends);
        server.Command(from, server_command::Friendship, other.Number(), relation::Friends);
    } else if (value == client_command::AsksFriendship && !Find(friendships, from, other)) {
        friendships.push_back({from.account, other.account, Time::Precise() + Open});
        server.Command(other, server_command::Friendship, from.Number(), relation::RequestReceived);
    }
}

void People::Block(Guest &from, Guest &other, int value) {
    Records &records = *server.records;
    // Read before the records change, for afterwards nobody could tell that a friendship has ended
    // and the other must hear of it.
    const bool friends = records.RelationOf(from.account, other.account) == relation::Friends;
    if (value == relation::None || value == relation::BlockAll)
        records.Granted([&] { return records.Block(from.account, other.account, value); });
    std::erase_if(friendships, [&](const Asked &one) {
        return (one.who == from.account && one.whom == other.account) ||
               (one.who == other.account && one.whom == from.account);
    });
    // Read back from the records, so his game shows what holds even if the change was not written
    // or the value was none of the two.
    server.Command(from, server_command::Blocked, other.Number(), records.RelationOf(from.account, other.account));
    if (friends) TellOne(other, from, Bit(Field::isFriend));
    if (value == relation::None) TellOne(from, other, WhoHeIs); // his game has written over them
}

void People::OnCommand(Guest &from, const ClientCommandMessage &message) {
    using namespace client_command;
    const auto done = [&](int command, bool good) { server.Command(from, command, good, 0); };
    Guest *other = server.Find(message.argument);
    // A guest who names himself is treated as having named nobody.
    if (other == &from) other = nullptr;
    Clans &clans = server.records->clans;
    switch (message.command) {
    case Friendship:
        if (other) AskFriendship(from, *other, message.value);
        return;
    case Blocks:
        if (other) Block(from, *other, message.value);
        return;
    case client_command::ClanInvitation:
        if (other) InviteToClan(from, *other, message.value);
        return;
    case ClanPromotes:
    case ClanDemotes: {
        const bool up = message.command == ClanPromotes;
        // The clan methods return a text, and an empty one means success. Without another guest
        // this is false, and he still gets his answer.
        const bool good = other && server.records->Granted([&] {
            return clans.SetRank(from.account, other->account, message.value, up).empty();
        });
        if (good) {
            TellRank(*other, message.value);
            server.Command(*other, server_command::ClanRank, 0, 0);
        }
        return done(server_command::ClanAnswer, good);
    }
    case ClanKicks:
        return KickFromClan(from, message.argument, "");
    case LeavesClan: {
        // Kept before TakeClan, because ClanLeft needs the number of the clan he was in.
        const int clan = from.info.playerClan;
        const bool good = server.records->Granted([&] { return clans.Leave(from.account).empty(); });
        if (good) {
            TellRank(from, 0);
            TakeClan(from);
            ClanLeft(clan);
        }
        return done(server_command::ClanLeft, good);
    }
    default:
        return;
    }
}

}
