/*
 * Tests the service's scripts by handing them requests directly, with no web server between. A
 * text file drives the main test: its @ lines change the records, its > lines become requests, and
 * its < lines are compared with the latest answer. Comparing also stores parts of the answer by
 * name, and later lines put them back in, so the order of the file matters. Two more tests flood
 * the service with new keys and with damaged requests.
 */
#include "engine/random.h"
#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/message_examples.h"
#include "services/scripts.h"
#include "support/world.h"

#include <sstream>

using namespace services;

namespace {

/// Plays the story of web_examples.txt to the service, from the first account to the last. The file's head explains it.
class WebExamplesTest : public World {
protected:
    std::map<std::string, std::string> known; // texts that turn out otherwise, by name
    std::shared_ptr<Records> records = Records::Open(":memory:");
    Scripts scripts{records};

    /// With what stood where backticks are.
    std::string Filled(const std::string &line) {
        // Pieces with an odd index stood between backticks. A bare name is looked up in known,
        // where one never stored gives an empty text. With a colon, the part after it is sent and
        // nothing is stored: new:Ada becomes Ada.
        const std::vector<std::string> pieces = Split(line, '`');
        std::string text;
        for (std::size_t i = 0; i < pieces.size(); i++) {
            const std::size_t colon = pieces[i].find(':');
            text += i % 2 == 0                   ? pieces[i]
                    : colon == std::string::npos ? known[pieces[i]]
                                                 : pieces[i].substr(colon + 1);
        }
        return text;
    }

    // Walks along the answer, with at behind what has matched so far. Say ada:7 stands in
    // backticks between "1," and ",x", and the answer is 1,52,x: the search for ",x" from position
    // 2 finds it at 4, and 52 is stored as ada. The 7 is only a sample and is not compared.
    bool Matches(const std::string &line, const std::string &answer) {
        const std::vector<std::string> pieces = Split(line, '`');
        std::size_t at = 0;
        for (std::size_t i = 0; i < pieces.size(); i++) {
            const std::size_t colon = pieces[i].find(':');
            const bool open = i % 2 == 1 && colon != std::string::npos;
            if (open) {
                const std::string &next = pieces[i + 1];
                // The value ends where the next plain piece first occurs, so it must not contain
                // that piece. If that piece is empty, the value is the rest of the answer.
                const std::size_t end = next.empty() ? answer.size() : answer.find(next, at);
                if (end == std::string::npos) return false;
                known[pieces[i].substr(0, colon)] = answer.substr(at, end - at);
                at = end;
                continue;
            }
            const std::string text = i % 2 == 0 ? pieces[i] : known[pieces[i]];
            if (answer.compare(at, text.size(), text) != 0) return false;
            at += text.size();
        }
        return at == answer.size();
    }

    // A line holds a method, an address and perhaps a form, divided by blanks. In POST a.php k=v
    // the blanks are at 4 and 10, so the address has 10 - 4 - 1 = 5 characters. A form wins over
    // fields after a question mark.
    std::string Ask(const std::string &line) {
        const std::string text = Filled(line);
        const std::size_t blank = text.find(' '), form = text.find(' ', blank + 1);
        const std::string address = text.substr(blank + 1, form == std::string::npos ? form : form - blank - 1);
        engine::WebRequest request;
        request.method = text.substr(0, blank);
        request.script = address.substr(0, address.find('?'));
        const std::string fields = form != std::string::npos                ? text.substr(form + 1)
                                   : address.find('?') != std::string::npos ? address.substr(address.find('?') + 1)
                                                                            : "";
        if (!fields.empty()) request.fields = engine::Web::Decode(fields);
        return scripts.Answer(request).value_or("(no such script)");
    }

    int Account(const std::string &name) { return ToInt(known[name]); }

    // The events share these few variables, and the order of words in a line is not always that of
    // the call: owns reads the team last but passes it second.
    void Happen(const std::string &line) {
        std::istringstream words(line);
        std::string what, who, other, rest;
        int a = 0, b = 0, c = 0, d = 0;
        words >> what;
        if (what == "region") {
            words >> a >> b >> who >> c >> rest;
            records->regions.push_back({a, b, rest, who, c});
        } else if (what == "server") {
            words >> a >> b >> c >> d;
            std::getline(words >> std::ws, rest);
            records->servers[a] = {a, b, rest, d, c};
        } else if (what == "seen") {
            words >> who >> a >> b;
            records->Seen(Account(who), b, a);
        } else if (what == "earns") {
            words >> who >> other >> a >> b;
            records->Earn(Account(who), other == "cop" ? Team::Cops : Team::Robbers, a, b);
        } else if (what == "friends") {
            words >> who >> other;
            records->Befriend(Account(who), Account(other));
        } else if (what == "joins") {
            words >> who >> other;
            EXPECT_EQ(records->clans.Join(Account(who), Account(other)), "");
        } else if (what == "owns") {
            words >> who >> a >> b >> c >> d;
            records->Give(Account(who), static_cast<Team>(d), a, b, c);
        } else if (what == "passes") {
            words >> a;
            records->Pass(a);
        } else {
            ADD_FAILURE() << "unknown: " << what;
        }
    }
};

}

TEST_F(WebExamplesTest, TheServiceAnswersAsWritten) {
    std::string answer, asked;
    int answers = 0;
    for (const std::string &line : game::ReadLines("web_examples.txt")) {
        // Drops the mark and the blank after it. A lone < thus expects an empty answer, and an
        // empty line has no mark and is passed over.
        const std::string rest = line.size() > 2 ? line.substr(2) : "";
        if (line[0] == '@') {
            Happen(rest);
        } else if (line[0] == '>') {
            asked = rest;
            answer = Ask(rest);
        } else if (line[0] == '<') {
            answers++;
            EXPECT_TRUE(Matches(rest, answer)) << asked.substr(0, 200) << "\nexpected " << rest.substr(0, 900)
                                               << "\nanswered " << answer.substr(0, 900);
        }
    }
    // An empty or shortened file would otherwise pass without comparing anything.
    EXPECT_GT(answers, 50);
}

TEST_F(WebExamplesTest, NobodyMakesThousandsOfAccounts) {
    // Login gives 0 for a refused key. Of a hundred new keys in a row, between 11 and 49 must get
    // in.
    int made = 0;
    for (int i = 0; i < 100; i++)
        made += records->Login(Records::NewKey()) != 0;
    EXPECT_GT(made, 10);
    EXPECT_LT(made, 50);
    // The first round expects this key to be refused, the second to be let in, although a hundred
    // newcomers have asked in between. It must therefore be the same key both times.
    const std::string patient = Records::NewKey();
    for (const bool again : {false, true}) {
        EXPECT_EQ(records->Login(patient) != 0, again);
        records->Pass(12);
        for (int i = 0; i < 100; i++)
            records->Login(Records::NewKey());
    }
    records->Pass(60);
    EXPECT_NE(records->Login(Records::NewKey()), 0);
}

/// Requests of somebody who tries everything, for a second here; `./check fuzz MINUTES` goes on longer.
TEST_F(WebExamplesTest, DamagedRequestsChangeNothingOfOthers) {
    const std::string eve = Records::NewKey(), own = Records::NewKey();
    const int victim = records->Login(own), attacker = records->Login(eve);
    records->Rename(victim, "Vera");
    records->Earn(victim, Team::Robbers, 200, 5000);
    records->Earn(attacker, Team::Robbers, 200, 0);
    ASSERT_EQ(records->clans.Create(victim, "Night Owls", "OWL"), "");
    records->Give(victim, Team::Robbers, Property::House, 3, 700000);
    // What the requests must leave as it is, eve's own robber money included. Looking up the
    // account by its key also shows whether that key still works.
    const auto state = [&] {
        const auto clan = records->clans.Find(records->clans.ClanOf(victim));
        const Progress robber = records->ProgressOf(victim, Team::Robbers);
        return fmt::format("{} {} {} {} {} {} {} {} {}", records->NameOf(victim), robber.money, robber.total.kills,
            clan ? clan->name + clan->tag + clan->motto : "no clan", records->clans.Members(clan ? clan->id : 0).size(),
            records->PropertyAt(Property::House, 3).owner, records->AccountOf(own), records->SaveOf(victim),
            records->ProgressOf(attacker, Team::Robbers).money);
    };
    const std::string before = state();

    std::vector<std::string> requests;
    for (const std::string &line : game::ReadLines("web_examples.txt"))
        if (line[0] == '>' && line.size() < 2000 && line.find("private.php") == std::string::npos &&
            line.find("gslogin") == std::string::npos && line.find("deleteaccount") == std::string::npos)
            requests.push_back(line.substr(2));
    // The names ada and cleo stand for the victim's account, but each key is eve's, so requests
    // ask for somebody else's things with a key that belongs to another account.
    known = {{"ada", ToText(victim)}, {"bob", ToText(attacker)}, {"cleo", ToText(victim)}, {"owls", "1"},
        {"ada.key", eve}, {"bob.key", eve}, {"cleo.key", eve}, {"code", "ABCDEF"}};
    const char *minutes = std::getenv("FUZZ_MINUTES");
    const double until = engine::Time::RealSeconds() + (minutes ? std::strtod(minutes, nullptr) * 60 : 1);
    engine::Random random(5);
    long long count = 0;
    for (; engine::Time::RealSeconds() < until; count++) {
        std::string request = Filled(random.Pick(requests));
        // Damage begins at the question mark, or else at the blank before the form; searching from
        // 5 steps over the blank after GET or POST. With neither, start is npos and the request
        // goes out undamaged.
        const std::size_t start = request.find('?') == std::string::npos ? request.find(' ', 5) : request.find('?');
        for (int times = random.Below(4); times > 0 && start < request.size(); times--) {
            const auto at = start + static_cast<std::size_t>(random.Below(static_cast<int>(request.size() - start)));
            static const std::array pieces{
                "'", "%27--", "%00", "-1", "99999999999", "-99999999999999999999", "%2C", "%0A", "{", "&", "=", "%FF"};
            if (random.Chance(0.5f))
                request.insert(at, random.Pick(pieces));
            else
                request.erase(at, static_cast<std::size_t>(random.Below(5)));
        }
        if (request.find(' ') == std::string::npos) continue;
        Ask(request);
    }
    // Compared once after all requests, so a failure tells that something changed, but not which
    // request did it.
    EXPECT_EQ(state(), before);
    if (minutes) fmt::print("{} damaged requests\n", count);
}
