/*
 * Parses the comma-separated list of the service into a MasterServerAnswer, or into nothing if a
 * check fails. The text is split into views, the three flags are taken from the end, and one
 * FieldReader then walks the rest in a fixed order: regions, servers, friends, blocked players,
 * clan. Each part begins where the one before it stopped, so a wrong length in one would shift all
 * that follow. Damaged is thrown from any depth and caught in Read, which drops the half-filled
 * answer.
 */
#include "menu/master_server_answer.h"

#include "engine/text.h"

#include <algorithm>
#include <span>

namespace game {

using engine::ReadInt, engine::ToInt;

namespace {

constexpr std::size_t ShortestAnswer = 11; // characters
constexpr int FlagsAtEnd = 3;              // Christmas, time, Halloween

using Fields = std::span<const std::string_view>;

struct Damaged {};

/// Thousands of fields: none is copied before it is known to be wanted.
std::vector<std::string_view> FieldsOf(std::string_view text) {
    // The views point into the caller's text, which must outlive them; in Read it does.
    std::vector<std::string_view> fields;
    fields.reserve(static_cast<std::size_t>(std::ranges::count(text, ',')) + 1);
    for (std::size_t comma; (comma = text.find(',')) != std::string::npos; text.remove_prefix(comma + 1))
        fields.push_back(text.substr(0, comma));
    // What follows the last comma is a field too, even if empty: "a,,b" gives three fields and
    // "a," two.
    fields.push_back(text);
    return fields;
}

/// Goes through the fields from the first to the last. Whatever leads past the end, or is no number where one must
/// stand, ends the reading.
class FieldReader {
public:
    explicit FieldReader(Fields fields) : left(fields) {}

    Fields Take(int count) {
        if (count < 0 || static_cast<std::size_t>(count) > left.size()) throw Damaged();
        const auto taken = left.first(static_cast<std::size_t>(count));
        left = left.subspan(taken.size());
        return taken;
    }
    std::string Text() { return std::string(Take(1)[0]); }
    int Number() { return Number(Take(1)[0]); }
    int Lenient() { return ToInt(Take(1)[0]); }
    /// How many groups of at least so many fields follow.
    int Count(int fieldsOfOne) {
        const int count = Lenient();
        // Dividing instead of multiplying keeps a huge count from overflowing. With 40 fields left
        // and 19 to a group, 2 passes and 3 is damage.
        if (count < 0 || static_cast<std::size_t>(count) > left.size() / static_cast<std::size_t>(fieldsOfOne))
            throw Damaged();
        return count;
    }
    Fields Left() const { return left; }

    static int Number(std::string_view text) {
        if (const std::optional<int> number = ReadInt(text)) return *number;
        throw Damaged();
    }

private:
    Fields left;
};

using Answer = MasterServerAnswer;

Answer::Server ReadServer(Fields fields) {
    const auto number = [&](std::size_t at) { return FieldReader::Number(fields[at]); };
    Answer::Server server;
    server.id = number(0);
    server.region = number(1);
    server.name = fields[2];
    server.players = fields[3];
    // Fields 3 and 4 are kept both as text and as numbers, so they must be numeric although the
    // text is stored as it came.
    server.playersOnline = number(3);
    server.mostPlayers = fields[4];
    server.maxPlayers = number(4);
    server.mode = fields[5];
    server.address = fields[6];
    server.port = number(7);
    server.isPrivate = number(8) == 1;
    server.locked = number(9) == 1;
    server.clansOnly = number(10) == 1;
    // Field 11 holds the number of settings, which start at 12. ReadServers insists on at least
    // six, so 12 to 17 exist; further ones are skipped with the group.
    for (std::size_t i = 0; i < server.transportSettings.size(); ++i)
        server.transportSettings[i] = number(12 + i);
    return server;
}

/// All groups are as long as the first, which says itself how many settings and further fields it has.
void ReadServers(FieldReader &reader, std::vector<Answer::Server> &servers) {
    constexpr int Settings = 11, LeastSettings = 6, WithoutBoth = 13;
    const int count = reader.Count(WithoutBoth + LeastSettings);
    if (count == 0) return;
    // Looks ahead without consuming, since the first group must still be read as a server. Count
    // has made sure that at least 19 fields are left, so index 11 exists.
    const auto all = reader.Left();
    const int most = static_cast<int>(all.size()), settings = ToInt(all[Settings]);
    // The upper limit keeps the next index, 12 + settings, inside the fields.
    if (settings < LeastSettings || settings > most - WithoutBoth) throw Damaged();
    const int more = ToInt(all[static_cast<std::size_t>(Settings + 1 + settings)]);
    if (more < 0 || more > most) throw Damaged();
    // The 13 are the eleven fixed fields and the two counts. With 6 settings and 2 further fields,
    // the second count is at 18 and a group has 21 fields.
    const int size = WithoutBoth + settings + more;
    if (count > most / size) throw Damaged();
    for (int i = 0; i < count; ++i)
        servers.push_back(ReadServer(reader.Take(size)));
}

void ReadFriends(FieldReader &reader, std::vector<Answer::Friend> &friends) {
    // Five is the least a friend takes; one with a clan takes seven. Count therefore can't vouch
    // for the whole list, and a shortage shows when Take throws.
    for (int left = reader.Count(5); left > 0; --left) {
        Answer::Friend one;
        one.id = reader.Number();
        one.name = reader.Text();
        one.secondsSinceActive = reader.Number();
        one.server = reader.Lenient();
        one.clan = reader.Number();
        if (one.clan >= 1) {
            one.tag = reader.Text();
            one.color = reader.Text();
        }
        friends.push_back(std::move(one));
    }
}

void ReadClan(FieldReader &reader, Answer &answer) {
    answer.clan = reader.Lenient();
    answer.clanRevision = reader.Lenient();
    // Without a clan the answer may end here, and clanNews then stays 0.
    if (answer.clan < 1 && reader.Left().empty()) return;
    answer.clanNews = reader.Lenient();
    if (answer.clan < 1) return;
    answer.clanTag = reader.Text();
    answer.clanColor = reader.Text();
    answer.clanMembers = reader.Number();
    const int online = reader.Number();
    for (int i = 0; i < online; ++i) {
        // Id and seconds get their own declaration so that the three fields are read in the order
        // in which they stand.
        const int id = reader.Number(), seconds = reader.Number();
        answer.membersOnline.push_back({id, seconds, reader.Number()});
    }
}

}

std::optional<Answer> Answer::Read(const std::string &text, bool withRegions) try {
    if (text.size() < ShortestAnswer || !text.starts_with("1337")) return {};
    const std::vector<std::string_view> fields = FieldsOf(text);
    if (fields.size() < 1 + FlagsAtEnd) return {};
    const Fields all(fields), flags = all.last(FlagsAtEnd);
    Answer answer;
    answer.christmas = ToInt(flags[0]) == 1;
    answer.time = ToInt(flags[1]);
    answer.halloween = ToInt(flags[2]) == 1;
    if (answer.time < 1) return {};

    constexpr int FieldsOfRegion = 5;
    // Leaves out the first field, which holds the prefix, and the three flags, so no list can run
    // into them.
    FieldReader reader(all.subspan(1, all.size() - 1 - FlagsAtEnd));
    const auto regions = reader.Left();
    // Without regions one field is still taken and its value ignored; no region fields are
    // expected after it.
    const int count = withRegions ? reader.Count(FieldsOfRegion) : (reader.Take(1), 0);
    reader.Take(count * FieldsOfRegion);
    // The copy begins with the count itself and ends where the reader now stands: two regions give
    // 1 + 2 * 5 = 11 strings.
    if (withRegions)
        answer.regions.assign(regions.begin(), regions.end() - static_cast<std::ptrdiff_t>(reader.Left().size()));
    ReadServers(reader, answer.servers);
    ReadFriends(reader, answer.friends);
    for (int left = reader.Count(4); left > 0; --left) {
        const auto one = reader.Take(4);
        answer.blocked.push_back({std::string(one[0]), std::string(one[1]), std::string(one[2]), std::string(one[3])});
    }
    ReadClan(reader, answer);
    return answer;
} catch (const Damaged &) {
    return {};
}

}
