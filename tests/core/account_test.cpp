/*
 * Plays the player's account against a pretend web service and pretend game services: login,
 * signing in and out, saving on the web, achievements and error reports. The fixture prepares
 * answers and the service's address, adds the client and then calls Begin, so the player starts
 * with all of it in place. A test changes an answer or the service's mood, acts through player,
 * lets frames pass until the work has ended, and then looks at the player's values and the
 * requests that arrived. Most scenarios build on the state their earlier steps left behind, so
 * their order matters.
 */
#include "core/player_stats_parser.h"
#include "core/production_error_log.h"
#include "engine/device.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"
#include "services/records.h"
#include "services/web_scripts.h"
#include "support/progress.h"

using namespace game;
using services::WebScripts;

namespace {

/// Game services as on a well-behaved phone, where somebody has an account.
class PhoneGames : public GameServices {
public:
    bool Available() override { return true; }
    bool Authenticated() override { return signedIn; }
    // Answers before it returns, so callers must be ready for StateChanged during the call. A
    // refusal also clears an earlier sign-in.
    void Authenticate() override {
        signedIn = willing;
        StateChanged(signedIn, willing ? "" : "cancelled");
    }
    std::string PlayerId() override { return "phone-player"; }
    std::string SignedProof() override { return "proof"; }
    void LoadCompletedAchievements(
        std::function<void(const std::vector<std::string> &, const std::string &)> answer) override {
        answer(completed, "");
    }
    // Keeps order and repeats, so an achievement reported twice shows up in a comparison.
    void ReportAchievement(const std::string &id, double) override { reported.push_back(id); }

    // "willing" is how the next request to sign in will be answered, "signedIn" how things stand
    // now.
    bool willing = true, signedIn = false;
    // "completed" is what the phone tells the game, "reported" what the game has told the phone.
    std::vector<std::string> completed, reported;
};

class AccountTest : public ProgressTest {
protected:
    AccountTest() {
        // The device takes ownership, and games keeps a plain pointer for the tests. It is valid
        // until the destructor hands the device something else.
        auto made = std::make_unique<PhoneGames>();
        games = made.get();
        Device::Use(std::move(made));
        // Three achievements belong to team 0 and one to team 1. The achievement test counts on
        // these limits.
        fill = [](PlayerData &data) {
            data.heistAchievementsInfo = {{.id = "two stars", .team = 0, .heistId = 3, .stars = 2},
                {.id = "old", .team = 0, .heistId = 5, .stars = 3}};
            data.mpScoreAchievementsInfo = {
                {.id = "money", .team = 0, .score = 1000}, {.id = "kills", .team = 1, .score = 5}};
        };
        service.Answer("getid.php", "1337,device-key");
        // Fields stand in round brackets, so a bracket within a name has to be written
        // differently: %1 and %2 come out as "(" and ")", which makes the name "Ada (one)".
        service.Answer("client_login.php",
            "(valid=1337)(id=52)(robber_money=100)(cop_money=200)(robber_weapons=-122)(nickname=Ada %1one%2)");
        service.Answer("gslogin.php", "1337,0");
        service.Answer("singleplayersave.php", "1337");
        Settings::SetText("webService", service.Address());
        SceneObject::New("client").Add<MPClient>();
        // Comes last, because the player must find the answers, the address and the client when it
        // starts.
        Begin();
    }
    ~AccountTest() override { Device::Use(std::unique_ptr<GameServices>()); }

    /// Frames pass until it is so.
    static bool PassUntil(const std::function<bool()> &done, float most = 60) {
        // Asks before the first frame, so nothing passes if it is already so. Time is counted in
        // frames of 1/30 s: the default of 60 s means about 1800 frames. The last question decides
        // the result, even when time has run out.
        for (float passed = 0; passed < most && !done(); passed += 1.0f / 30)
            PassFrame();
        return done();
    }
    // Open means that no answer came in the time allowed, which a test can tell apart from a
    // refusal.
    enum class Outcome { Open, Good, Bad };
    /// Calls what takes its time and tells through the callback how it ended.
    Outcome After(std::function<void(bool)> &completion, const std::function<void()> &begin) {
        Outcome outcome = Outcome::Open;
        // Set before begin runs, since the answer may come during that call. It is emptied
        // afterwards because it refers to the local outcome, which is gone once this returns.
        completion = [&](bool good) { outcome = good ? Outcome::Good : Outcome::Bad; };
        begin();
        PassUntil([&] { return outcome != Outcome::Open; });
        completion = {};
        return outcome;
    }
    Outcome Login() {
        player->LoginToMultiplayer();
        // There is no callback here: the routine's end is awaited, and the player's own flag tells
        // how it went.
        PassUntil([this] { return !player->loginRoutine; });
        return player->multiplayerLoggedIn ? Outcome::Good : Outcome::Bad;
    }
    Outcome SignIn() {
        return After(player->GSSignInComplete, [this] { player->GSSignIn(); });
    }
    Outcome SignOut() {
        return After(player->GSSignOutComplete, [this] { player->GSSignOut(); });
    }
    // Also true at once when no save is running, so it does not prove that one took place; tests
    // count the requests or look at the counters for that.
    bool SaveEnds() {
        return PassUntil([this] { return !player->webSaveRoutine.Running(); });
    }
    std::size_t Saves() const { return service.Received("singleplayersave.php").size(); }

    WebScripts service;
    PhoneGames *games = nullptr;
};

}

TEST_F(AccountTest, ADeviceGetsOneAccountAndKeepsIt) {
    ASSERT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(player->GetMultiplayerId(), 52);
    EXPECT_EQ(player->GetMultiplayerName(), "Ada (one)");
    EXPECT_EQ(player->multiplayerStats->copMoney, 200);
    EXPECT_EQ(player->multiplayerStats->robberWeapons[3], 990);
    EXPECT_EQ(player->multiplayerStats->robberWeapons[0], -1337);
    EXPECT_EQ(player->GetAchievementScore(1, 0), 100);
    // A second start on the same device. It has to log in with the stored key, so getid.php must
    // not be asked again.
    Begin();
    ASSERT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(service.Received("getid.php").size(), 1u);
    EXPECT_EQ(service.Received("client_login.php").back().at("multiplayerId"), "device-key");
    EXPECT_FALSE(Settings::Has("multiplayer_uid")) << "the key lies among the secrets";
}

TEST_F(AccountTest, TheGameTakesWhatTheServiceTellsOfProgress) {
    const std::string login = "(valid=1337)(id=52)";
    MPPlayerStats before(1), after(1);
    PlayerStatsParser::Parse(login, before);
    services::Progress().EachValue([&](const char *, const char *name, const auto &value) {
        // EachValue passes values of different types. The type decides whether a single number or
        // a list of six is put into the answer.
        const bool isNumber = std::is_same_v<decltype(value), const int &>;
        if (!*name) return;
        for (const std::string team : {"robber_", "cop_"}) {
            PlayerStatsParser::Parse(login + "(" + team + name + (isNumber ? "=77)" : "=7,7,7,7,7,7)"), after);
            EXPECT_FALSE(after == before) << "nobody reads " << team << name;
        }
    });
}

TEST_F(AccountTest, ASlowServiceMakesNoSecondAccount) {
    // Both slow attempts are given up, and the third succeeds, yet the service may see one request
    // for a new account. Asking again each time could leave several accounts for one device.
    service.Feel(WebScripts::Mood::Slow);
    EXPECT_EQ(Login(), Outcome::Bad) << "given up after some seconds";
    EXPECT_EQ(Login(), Outcome::Bad);
    service.Feel(WebScripts::Mood::Well);
    EXPECT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(service.Received("getid.php").size(), 1u);
}

TEST_F(AccountTest, ABrokenAnswerIsNoAnswer) {
    // In turn: nothing, a code without fields, a wrong code, an empty id, no id, a bracket left
    // open, and brackets in disorder.
    for (const char *answer :
        {"", "1337", "(valid=0)(id=5)", "(valid=1337)(id=)", "(valid=1337)(robber_money=5)", "(valid=1337", ")))((("}) {
        service.Answer("client_login.php", answer);
        EXPECT_EQ(Login(), Outcome::Bad) << answer;
        // One of the answers carries readable money but no id. Nothing of it may be taken over, so
        // the sum stays at 0.
        EXPECT_EQ(player->multiplayerStats->robberMoney, 0) << answer;
    }
    // The login itself is valid here, but its lists are damaged: one entry is no number, and 99
    // commas make a hundred empty entries. Readable entries are taken, the others keep their
    // values, and the login still succeeds.
    service.Answer("client_login.php", "(valid=1337)(id=7)(robber_weapons=5,x)(cop_weapons=" + std::string(99, ',') +
                                           ")(robber_rewards=1)(score_achievements=1,2,3,4)");
    EXPECT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(player->multiplayerStats->robberWeapons[0], 5);
    EXPECT_EQ(player->multiplayerStats->robberWeapons[1], 990) << "what cannot be read stays as it was";
}

TEST_F(AccountTest, WithoutAServiceOnePlaysOffline) {
    // Cleared after the start, so the player has a client but no address. The login must fail
    // without sending a request.
    MPClient::Instance->db_Address.clear();
    EXPECT_EQ(Login(), Outcome::Bad);
    EXPECT_TRUE(service.Received("getid.php").empty());
}

TEST_F(AccountTest, SigningInTakesTheRightAccount) {
    // Account and name are compared just for good outcomes, so the bad cases leave them out.
    struct Case {
        const char *answer;
        Outcome outcome;
        int account;
        const char *name;
    };
    ASSERT_EQ(Login(), Outcome::Good);
    // The cases run on one player. An answer without an account, with account 0 or without sense
    // is refused. "420,77" moves to account 77 and keeps the name, as none is given; "1337,52,Eve"
    // goes back to 52 and brings a new one.
    for (const Case &one : {Case{"1337", Outcome::Bad}, Case{"420,0", Outcome::Bad}, Case{"what?", Outcome::Bad},
             Case{"420,77", Outcome::Good, 77, "Ada (one)"}, Case{"1337,52,Eve", Outcome::Good, 52, "Eve"}}) {
        service.Answer("gslogin.php", one.answer);
        EXPECT_EQ(SignIn(), one.outcome) << one.answer;
        if (one.outcome == Outcome::Bad) continue;
        EXPECT_EQ(player->GetMultiplayerId(), one.account);
        EXPECT_EQ(player->GetMultiplayerName(), one.name);
    }
    EXPECT_EQ(service.Received("gslogin.php").front().at("local_MultiplayerUId"), "device-key");

    games->signedIn = false; // the next start signs in again
    Begin();
    // SignIn is not called after the new start, so the login itself has to bring back the phone's
    // id.
    ASSERT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(player->GetMultiplayerUId(), "phone-player");
}

TEST_F(AccountTest, EveryTenthChangeIsSavedOnTheWeb) {
    ASSERT_EQ(SignIn(), Outcome::Good);
    PlayAlone(Team::Robbers);
    // Counted from zero, so that nine gifts stay one below the limit and the tenth starts the
    // save.
    player->sgProgressChanges = 0;
    for (int i = 0; i < 9; i++)
        player->GivePlayerMoney(1);
    EXPECT_FALSE(player->webSaveRoutine.Running());
    player->GivePlayerMoney(1);
    player->GivePlayerMoney(1); // while it is saved
    ASSERT_TRUE(SaveEnds());
    ASSERT_EQ(Saves(), 1u);
    const WebScripts::Form saved = service.Received("singleplayersave.php").front();
    EXPECT_EQ(saved.at("multiplayerId"), "phone-player");
    EXPECT_EQ(saved.at("gs_Proof"), "proof");
    EXPECT_EQ(saved.at("progress"), "1");
    // 3000 at the start plus ten gifts. The eleventh came after the form was filled, so it is
    // missing here and is the one change still counted below.
    EXPECT_EQ(saved.at("robber_money"), "3010,3000,3000");
    EXPECT_EQ(saved.at("robber_weapons").substr(0, 15), "-420,-1337,990,");
    EXPECT_EQ(player->sgProgressChanges, 1);

    for (const char *script : {"client_login.php", "singleplayersave.php"})
        service.AnswerAsUsual(script);
    // Logging in anew must also save the one change that is left, although it is far below ten.
    player->ForceMultiplayerLogout();
    ASSERT_EQ(Login(), Outcome::Good);
    ASSERT_TRUE(SaveEnds());
    EXPECT_EQ(player->sgProgressChanges, 0) << "the service refuses the name of a value";
}

TEST_F(AccountTest, TheServiceMayGoAwayInTheMiddleOfASave) {
    using Mood = WebScripts::Mood;
    ASSERT_EQ(SignIn(), Outcome::Good);
    PlayAlone(Team::Cops);
    for (const Mood mood : {Mood::BreaksOff, Mood::Nonsense, Mood::Refuses}) {
        service.Feel(mood);
        // One below the limit, so a single gift starts a save.
        player->sgProgressChanges = 9;
        player->GivePlayerMoney(100);
        ASSERT_TRUE(SaveEnds());
        EXPECT_EQ(player->sgProgressChanges, 10) << "unsaved changes stay counted";
        service.Feel(Mood::Well);
        // Read after the failed save, so the rise by one below belongs to the save that succeeds.
        // The gift that follows is the eleventh change and starts a new attempt.
        const int before = player->sgProgress;
        player->GivePlayerMoney(100);
        ASSERT_TRUE(SaveEnds());
        // The sum on the web must include the gift whose own save failed.
        EXPECT_EQ(service.Received("singleplayersave.php").back().at("cop_money"),
            std::to_string(player->sgCopMoney[0]) + ",1000,1000");
        EXPECT_EQ(player->sgProgress, before + 1);
    }
}

TEST_F(AccountTest, TheNewerProgressWins) {
    const std::string login = "(valid=1337)(id=9)",
                      copy = "(sg_robber_money=7)(sg_robber_weapons=5,10,20)(sg_cop_money=1,x)(copsCharacter0=4,5)";
    ASSERT_EQ(SignIn(), Outcome::Good);
    // The device and the web both stand at 5 at first. On a tie the device keeps its values and
    // sends nothing.
    player->sgProgress = 5;
    service.Answer("client_login.php", login + "(sg_valid=1337)(progress=5)" + copy);
    ASSERT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(player->sgRobberMoney[0], 3000);
    EXPECT_EQ(Saves(), 0u);

    // Logged out first, so that the next login reads the new answer.
    player->ForceMultiplayerLogout();
    service.Answer("client_login.php", login + "(sg_valid=1337)(progress=6)" + copy);
    ASSERT_EQ(Login(), Outcome::Good);
    EXPECT_EQ(player->sgProgress, 6);
    // The web's 6 beats the device's 5, so its copy is taken, but only as far as it goes: "7"
    // replaces the first of three slots, and of "1,x" the 1 is used while the x leaves 1000 in
    // place.
    EXPECT_EQ(player->sgRobberMoney, (PlayerData::SlotNumbers{7, 3000, 3000}));
    EXPECT_EQ(player->sgCopMoney, (PlayerData::SlotNumbers{1, 1000, 1000}));
    // Of "5,10,20" the second and third numbers become the first two weapons of slot 0. Slot 1 is
    // not covered and keeps its 990.
    EXPECT_EQ(player->sgRobberWeapons[0][0], 10);
    EXPECT_EQ(player->sgRobberWeapons[0][1], 20);
    EXPECT_EQ(player->sgRobberWeapons[1][1], 990);
    EXPECT_EQ(player->copsCharacters[0], (PlayerData::Look{4, 5}));
    // The copy must also reach the stored settings, or the next start would bring back the old
    // sum.
    EXPECT_EQ(Settings::GetText("r_money"), "7,3000,3000");

    player->ForceMultiplayerLogout();
    // Now the device is ahead, 6 against 2. It keeps its values, and the login starts a save.
    service.Answer("client_login.php", login + "(sg_valid=1337)(progress=2)" + copy);
    ASSERT_EQ(Login(), Outcome::Good);
    ASSERT_TRUE(SaveEnds());
    EXPECT_EQ(Saves(), 1u) << "the device knows more and tells it";
}

TEST_F(AccountTest, SigningOutAlwaysEnds) {
    ASSERT_EQ(Login(), Outcome::Good);
    for (const bool saving : {false, true}) {
        service.Answer("gslogin.php", "1337,0");
        ASSERT_EQ(SignIn(), Outcome::Good);
        ASSERT_TRUE(player->GSAuthenticated());
        // Unsaved changes are waiting in both rounds. In the second, a save has already been
        // started when the signing out begins, and that must not keep it from ending.
        player->sgProgressChanges = 3;
        if (saving) player->WebSaveSingleplayerChanges(true, false);
        EXPECT_EQ(SignOut(), Outcome::Good);
        EXPECT_FALSE(player->GSAuthenticated());
        // Without game services the player goes by the device's own key again.
        EXPECT_EQ(player->GetMultiplayerUId(), "device-key");
    }
    player->sgProgressChanges = 3; // and nobody is signed in to game services
    EXPECT_EQ(SignOut(), Outcome::Good);
}

TEST_F(AccountTest, NobodyAsksToSignInTooOften) {
    games->willing = false;
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(SignIn(), Outcome::Bad);
    // After five refusals the phone is no longer asked, so being willing does not help yet.
    games->willing = true;
    EXPECT_EQ(SignIn(), Outcome::Bad);
    Pass(29);
    // This attempt after 29 s fails and must not start the wait over, or the one after 31 s would
    // fail as well.
    EXPECT_EQ(SignIn(), Outcome::Bad);
    Pass(2);
    EXPECT_EQ(SignIn(), Outcome::Good);
}

TEST_F(AccountTest, AchievementsAreReportedOnce) {
    // Two stars in heist 3 are earned before the sign-in. Nothing can be reported yet, but it must
    // be made up for afterwards.
    player->SetHeistComplete(0, 3, 2);
    EXPECT_TRUE(games->reported.empty()) << "nobody is signed in";
    // The phone already knows this one, so reaching its three stars below must not report it
    // again.
    games->completed = {"old"};
    ASSERT_EQ(SignIn(), Outcome::Good);
    // One short of the 1000 that "money" needs; the single point given later reaches it. The 5000
    // in the next line go to 99, which no achievement in the list uses.
    player->GiveAchievementScore(1, 0, 999);
    player->SetAchievementScore(1, 99, 5000);
    EXPECT_EQ(games->reported, std::vector<std::string>{"two stars"});
    EXPECT_FALSE(player->AchievementsCompleted(0));
    player->GiveAchievementScore(1, 0, 1);
    player->SetHeistComplete(0, 5, 3);
    EXPECT_EQ(games->reported, (std::vector<std::string>{"two stars", "money"}));
    // True just now, when all three achievements of team 0 are done: one reported late, one known
    // to the phone and one earned by score.
    EXPECT_TRUE(player->AchievementsCompleted(0));
    EXPECT_FALSE(player->AchievementsCompleted(-1));
}

TEST_F(AccountTest, TheFirstErrorIsReportedWithoutSecrets) {
    ASSERT_EQ(Login(), Outcome::Good);
    ProductionErrorLog &log = SceneObject::New("errors").Add<ProductionErrorLog>();
    // Stands for the two Log::Error calls below; the warning is not counted.
    expectedErrors = 2;
    const auto reports = [this] { return service.Received("gameerrorlog.php"); };
    Log::Warning("only a warning");
    Log::Error("cannot read https://example.com/a.php?key=hush for device-key at noon");
    Log::Error("the second");
    // The warning and the second error must not be sent, so one report is all that arrives.
    ASSERT_TRUE(PassUntil([&] { return reports().size() == 1; }));
    const WebScripts::Form report = reports().front();
    EXPECT_EQ(report.at("player"), "52");
    // The address is cut down to its host, without path and query, and the account's key is
    // replaced by an ellipsis. The words around them stay readable.
    EXPECT_NE(report.at("error").find("(Error) cannot read https://example.com for … at noon"), std::string::npos)
        << report.at("error");
    // A forced entry is sent although the first error has already been reported, with its own
    // level, text and place.
    log.ForceLog("made on purpose", "here", LogLevel::Exception);
    ASSERT_TRUE(PassUntil([&] { return reports().size() == 2; }));
    EXPECT_NE(reports().back().at("error").find("(Exception) made on purpose\nhere\n\n"), std::string::npos);
}
