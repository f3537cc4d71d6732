/*
 * Logs the player in to the multiplayer web service, with the device's account or that of the
 * platform's game services, and keeps single-player progress in step with the service. A login
 * loads the stored ids, restores the game services sign-in, obtains a device account if there is
 * none, posts the key and takes the statistics from the answer. Signing in or out stores the
 * GSAuthenticated flag before any new login, because the login reads that flag to learn which
 * account to use. Saved progress carries a rising number that tells which side is newer.
 */
#include "core/player_data.h"

#include "core/key_value_answer.h"
#include "core/name_validator.h"
#include "core/player_stats_parser.h"
#include "core/web_service.h"
#include "engine/device.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "multiplayer/mp_client.h"

namespace game {

namespace {

constexpr int Success = 1337, AccountTakenOver = 420;
constexpr const char *AccountKey = "multiplayer_uid";
constexpr float LoginSeconds = 10, SignInSeconds = 25, RetrySeconds = 12, PauseSeconds = 30;
constexpr int MostSignIns = 5, ChangesForSave = 10;

bool Given(const std::function<void(bool)> &callback) { return static_cast<bool>(callback); }

/// Called once, then forgotten; the callback may set a new one.
void Finish(std::function<void(bool)> &callback, bool success) {
    // The slot is emptied before the call; emptying it afterwards would wipe out a callback stored
    // during the call.
    if (const auto call = std::exchange(callback, {}); Given(call)) call(success);
}

// No answer, a failed one and an empty body all give an empty text, so callers need a single test.
std::string BodyOf(const WebAnswer &answer) { return answer && answer.Succeeded() ? answer.Body() : std::string(); }

constexpr std::string_view Nameless = "Player"; // and a number

// With 500 the names run from Player500 to Player9998.
std::string MadeUpName(int lowest) {
    return std::string(Nameless) + std::to_string(Random::Shared().Inclusive(lowest, 9998));
}
// Player517 is made up, and so is Player alone, since no character after it breaks the rule;
// Player5x is not.
bool IsMadeUp(std::string_view name) {
    return name.starts_with(Nameless) &&
           name.substr(Nameless.size()).find_first_not_of("0123456789") == std::string_view::npos;
}

}

// Answers to AskToAuthenticate arrive through this listener, so authCallback stays unanswered
// while the component is disabled.
void PlayerData::OnEnabled() { Device::Games().StateChanged.Add(this, &PlayerData::OnAuthenticationChanged); }
void PlayerData::OnDisabled() { Device::Games().StateChanged.Remove(this, &PlayerData::OnAuthenticationChanged); }

// Identity

void PlayerData::LoadAccountIds() {
    // Stored in the new place before it is removed from the old one: if the game stops in between,
    // the key exists twice and the next login repeats the move, instead of the key being gone.
    if (Settings::Has(AccountKey)) { // where an older game kept it in the clear
        Secrets::Set(AccountKey, Settings::GetText(AccountKey));
        Settings::Remove(AccountKey);
    }
    if (Secrets::Has(AccountKey)) {
        multiplayerUid = Secrets::Get(AccountKey);
        multiplayerId = Settings::GetInt("multiplayer_id");
    } else if (Secrets::TakeLoss()) {
        accountLost = Settings::GetInt("multiplayer_id") != 0 || Settings::GetInt("gs_multiplayer_id") != 0;
    }
    TakeValidName(Settings::GetText("multiplayer_name"));
}

void PlayerData::TakeValidName(const std::string &name) {
    if (NameValidator::IsValidPlayerName(name)) {
        multiplayerName = name;
        return;
    }
    multiplayerName = MadeUpName(500);
    SaveMultiplayerName();
}

void PlayerData::SaveMultiplayerName() {
    // Each account has a name under its own key, so signing in leaves the device account's name in
    // place for FinishSignOut to read back.
    Settings::SetText(GSAuthenticated() ? "gs_multiplayer_name" : "multiplayer_name", multiplayerName);
}

int PlayerData::GetMultiplayerId() { return GSAuthenticated() ? gsMultiplayerId : multiplayerId; }
std::string PlayerData::GetMultiplayerUId() { return GSAuthenticated() ? gsPlayerId : multiplayerUid; }

void PlayerData::SetMultiplayerId(int id) {
    if (GSAuthenticated()) {
        gsMultiplayerId = id;
        Settings::SetInt("gs_multiplayer_id", id);
    } else {
        multiplayerId = id;
        Settings::SetInt("multiplayer_id", id);
    }
}

void PlayerData::SetMultiplayerName(const std::string &name) {
    multiplayerName = NameValidator::IsValidPlayerName(name) ? name : MadeUpName(100);
    SaveMultiplayerName();
}

void PlayerData::ForceMultiplayerLogout() {
    if (loginRoutine.Running()) { // its answer would be that of the account just left
        loginRoutine.Stop();
        // The stopped login would have logged the player in; the retry now does so instead.
        if (!loginRetryRoutine.Running()) Start(loginRetryRoutine, RetryLogin());
    }
    multiplayerLoggedIn = false;
    // Only memory is cleared. The ids and the key stay stored, and the next Login reads them back.
    multiplayerId = gsMultiplayerId = 0;
    multiplayerUid.clear();
    gsPlayerId.clear();
    multiplayerStats = std::make_shared<MPPlayerStats>(0);
    multiplayerStats->scoreAchievements.assign(mpScoreAchievementsInfo.size(), 0);
}

void PlayerData::DeletePlayerAccount() {
    nameForNewAccount.clear(); // the next account has a name of its own
    ResetPlayerProgress();
    SaveProgress(Everything, BothTeams);
    // Asked before the logout, which clears gsPlayerId. Asked afterwards, GSAuthenticated would
    // restore the sign-in from the stored values and undo part of the logout.
    const bool gameServices = GSAuthenticated();
    ForceMultiplayerLogout();
    if (gameServices) {
        Settings::Remove("gs_multiplayer_id");
    } else {
        Settings::Remove("multiplayer_id");
        // With the key gone, the next login finds no account and requests a new one.
        Secrets::Remove(AccountKey);
    }
}

// Login

void PlayerData::LoginToMultiplayer() {
    if (loginRoutine.Running()) {
        // Within ten seconds a repeated call changes nothing; an older login is taken to be stuck
        // and is replaced. The retry comes after 12 seconds and so gets past this test.
        if (Time::Now() - loginStartTime <= LoginSeconds) return;
        loginRoutine.Stop();
    }
    if (multiplayerLoggedIn) return;
    loginStartTime = Time::Now();
    Start(loginRoutine, Login());
    if (!loginRetryRoutine.Running()) Start(loginRetryRoutine, RetryLogin());
}

Routine PlayerData::Login() {
    // The order matters: this sets the device account's name, and RestoreSignInState then replaces
    // it with the game services' name if the player is signed in there.
    LoadAccountIds();
    RestoreSignInState();
    if (!WebService::Available()) {
        co_await NextFrame(); // offline: nothing to wait for
        co_return;
    }
    if (multiplayerUid.empty() && !deviceAccountRoutine.Running()) Start(deviceAccountRoutine, RequestDeviceAccount());
    // Looks five times a second, for about ten seconds at most, whether RequestDeviceAccount has
    // filled in the key. A key that was loaded above skips the wait.
    for (float waited = 0; multiplayerUid.empty() && waited <= LoginSeconds; waited += 0.2f)
        co_await Seconds(0.2f);
    co_await Seconds(2);

    if (!multiplayerUid.empty()) {
        Fields form{{"multiplayerId", GetMultiplayerUId()}};
        // Saved progress is kept under gsPlayerId, so it is asked for, and read from the answer,
        // only when that is known.
        if (!gsPlayerId.empty()) form.emplace_back("getSingleplayerProgress", "1");
        form.emplace_back("getProperties", "1");
        const WebAnswer answer = WebService::Post("client_login.php", form);
        co_await Answered(answer);

        if (const std::string body = BodyOf(answer); !body.empty()) {
            if (!gsPlayerId.empty()) RestoreFromWebSave(body);
            // An id of -1 means the body could not be used, and the player stays logged out.
            if (const int id = PlayerStatsParser::Parse(body, *multiplayerStats); id != -1) {
                multiplayerLoggedIn = true;
                SetMultiplayerId(id);
                if (!nameForNewAccount.empty() && IsMadeUp(multiplayerName)) {
                    SetMultiplayerName(nameForNewAccount);
                    const Fields name{{"accountId", std::to_string(id)}, {"accountUId", GetMultiplayerUId()},
                        {"nickname", multiplayerName}};
                    co_await Answered(WebService::Get("setname.php", name));
                }
                CopyStatsFromServer();
            }
        }
    }
}

Routine PlayerData::RetryLogin() {
    for (float left = RetrySeconds; left > 0; left -= Time::Step) {
        if (multiplayerLoggedIn) co_return;
        co_await NextStep();
    }
    LoginToMultiplayer(); // once: this routine still runs, so no other retry follows
}

Routine PlayerData::RequestDeviceAccount() {
    if (!WebService::Available()) co_return;
    const WebAnswer answer = WebService::Get("getid.php", {});
    co_await Answered(answer);
    const std::vector<std::string> fields = Split(BodyOf(answer), ',');
    // A usable answer has the form 1337,key. With another code, a single field or an empty key
    // nothing is stored, and Login's wait runs out.
    if (fields.size() < 2 || ToInt(fields[0]) != Success || fields[1].empty()) co_return;
    multiplayerUid = fields[1];
    Secrets::Set(AccountKey, multiplayerUid);
}

// Single-player progress on the web service

void PlayerData::WebSaveSingleplayerChanges(bool force, bool signout) {
    // A forced call sets 11, one more than a save takes off. If a save is already on its way, 11 -
    // 10 leaves 1, so a change made after its fields were sent still counts.
    sgProgressChanges = force ? ChangesForSave + 1 : sgProgressChanges + 1;
    const bool due = sgProgressChanges >= ChangesForSave && !gsPlayerId.empty();
    Settings::SetInt("sgProgress", sgProgress);
    Settings::SetInt("sgProgressChanges", sgProgressChanges);
    if (!due) {
        if (signout) SignOutNow();
    } else if (webSaveRoutine.Running()) {
        // Once wanted, the sign-out stays wanted: a later call without signout does not cancel it.
        signOutAfterSave = signOutAfterSave || signout;
    } else {
        Start(webSaveRoutine, SaveToWeb(signout));
    }
}

Routine PlayerData::SaveToWeb(bool signout) {
    signOutAfterSave = signout;
    sgProgressChanges = ChangesForSave; // however many there were, this save holds them all
    // Stored before it is sent: if the game ends before the answer, the service must not seem to know more than the
    // device.
    Settings::SetInt("sgProgress", ++sgProgress);
    Fields form{{"multiplayerId", gsPlayerId}, {"progress", std::to_string(sgProgress)}};
    AddProgress(form);
    const WebAnswer answer = WebService::Post("singleplayersave.php", form);
    co_await Answered(answer);

    if (ReadInt(BodyOf(answer)) == Success) {
        Settings::SetInt("sgProgressChanges", 0);
        // Three changes during the request raise the count from 10 to 13, and 3 remain. The lower
        // limit is for a count that was set to 0 in the meantime, as RestoreFromWebSave does.
        sgProgressChanges = std::max(sgProgressChanges - ChangesForSave, 0); // what changed meanwhile stays counted
    } else { // the changes stay counted and travel with the next save
        // An answer that arrived without the success code, or a status from 400 up, counts as
        // refused: a number raised from 7 to 8 goes back to 7.
        const bool refused = !answer || answer.Succeeded() || answer.Status() >= 400;
        if (refused)
            Settings::SetInt("sgProgress", --sgProgress); // else the service may have stored them before it went away
        Settings::SetInt("sgProgressChanges", sgProgressChanges);
    }
    // From here on a new change starts a save of its own instead of joining this one, whose fields
    // are already sent.
    webSaveRoutine = {};
    if (std::exchange(signOutAfterSave, false)) SignOutNow();
}

void PlayerData::RestoreFromWebSave(const std::string &text) {
    const KeyValueAnswer answer(text);
    const std::optional<int> valid = ReadInt(answer.Text("sg_valid")), progress = ReadInt(answer.Text("progress"));
    // A success code without a progress number is dropped here, so the lines below may read
    // *progress whenever *valid is Success.
    if (!answer || !valid || (*valid == Success && !progress)) return;
    // The higher number wins. With 7 on the device, a 9 from the service is taken over, a 5 makes
    // the device send its own progress, and another 7 changes nothing. An sg_valid of 0 also makes
    // the device send.
    if (*valid != Success || *progress <= sgProgress) {
        if (*valid == 0 || (*valid == Success && *progress < sgProgress)) WebSaveSingleplayerChanges(true, false);
        return;
    }
    sgProgress = *progress;
    sgProgressChanges = 0;
    TakeProgress(answer);
    if (MainMenu::Instance && MainMenu::Instance->characters)
        MainMenu::Instance->characters->UpdateAllPlayerCharacters();
    SaveProgress(Everything, BothTeams);
}

// Game services

bool PlayerData::GSAvailable() { return Device::Games().Available(); }

bool PlayerData::GSAuthenticated() {
    // The game's own flag comes first: after a sign-out here the player counts as signed out, even
    // if the platform still has them signed in.
    if (Settings::GetInt("GSAuthenticated") != 1) return false;
    const bool authenticated = Device::Games().Authenticated();
    // Needed after a logout cleared the id, or when the platform signed in late.
    // RestoreSignInState sets gsPlayerId before it handles the name, whose saving comes back to
    // this method; otherwise the two would call each other without end.
    if (authenticated && gsPlayerId.empty()) RestoreSignInState();
    return authenticated && !gsPlayerId.empty();
}

std::string PlayerData::GSAccountName() { return GSAuthenticated() ? Device::Games().DisplayName() : std::string(); }

void PlayerData::AskToAuthenticate(std::function<void(bool)> answer) {
    // The callback is in place before the platform is asked, so that even an immediate answer
    // finds it.
    authCallback = [earlier = std::exchange(authCallback, {}), answer = std::move(answer)](bool success) {
        if (Given(earlier)) earlier(success);
        answer(success);
    };
    Device::Games().Authenticate();
}

void PlayerData::OnAuthenticationChanged(bool, const std::string &error) { Finish(authCallback, error.empty()); }

void PlayerData::RestoreSignInState() {
    if (!GSAvailable()) return;
    const bool stored = Settings::GetInt("GSAuthenticated") == 1;
    if (!Device::Games().Authenticated()) {
        if (!stored) return;
        // Success runs this method again from the top; failure clears the flag, so later logins no
        // longer ask the platform.
        AskToAuthenticate([self = Ref<PlayerData>(this)](bool success) {
            if (!self) return;
            if (success)
                self->RestoreSignInState();
            else
                Settings::SetInt("GSAuthenticated", 0);
        });
        return;
    }
    if (!stored || Device::Games().PlayerId().empty()) return;
    gsPlayerId = Device::Games().PlayerId();
    gsMultiplayerId = Settings::GetInt("gs_multiplayer_id");
    TakeValidName(Settings::GetText("gs_multiplayer_name"));
    Start(achievementsRoutine, LoadCompletedAchievements());
}

void PlayerData::GSSignIn() {
    const float now = Time::Now();
    if (loginsCount >= MostSignIns) {
        // The pause starts with the sixth attempt, not the fifth: if that comes at second 100,
        // attempts fail until 130, and the next one is counted as the first.
        if (loginCooldown == 0) loginCooldown = now; // the pause begins
        if (now - loginCooldown < PauseSeconds) {
            Finish(GSSignInComplete, false);
            return;
        }
        loginsCount = 0;
    }
    loginCooldown = 0;
    ++loginsCount;
    AskToAuthenticate([self = Ref<PlayerData>(this)](bool success) {
        if (self) self->OnSignedIn(success);
    });
}

void PlayerData::OnSignedIn(bool success) {
    if (!success || Device::Games().PlayerId().empty()) {
        Finish(GSSignInComplete, false);
        return;
    }
    gsPlayerId = Device::Games().PlayerId();
    gsMultiplayerId = Settings::GetInt("gs_multiplayer_id");
    // Must be stored before the login below: the logout in LoginWithGameServices clears
    // gsPlayerId, and only with this flag does the new login restore it.
    Settings::SetInt("GSAuthenticated", 1);
    Start(achievementsRoutine, LoadCompletedAchievements());
    Start(gsLoginRoutine, LoginWithGameServices());
}

Routine PlayerData::LoginWithGameServices() {
    Fields form{{"gs_MultiplayerUId", gsPlayerId}};
    if (multiplayerId > 0 && !multiplayerUid.empty()) {
        form.emplace_back("local_MultiplayerId", std::to_string(multiplayerId));
        form.emplace_back("local_MultiplayerUId", multiplayerUid);
    }
    const WebAnswer answer = WebService::Post("gslogin.php", form);
    co_await Answered(answer);

    const std::vector<std::string> fields = Split(BodyOf(answer), ',');
    const int result = ToInt(fields[0]), id = fields.size() > 1 ? ToInt(fields[1]) : 0;
    bool success = false;
    // For example, 420,57 makes 57 the game services account's number and sets the device's stored
    // one to 0; 1337,0 only saves the name; 1337,57 logs in anew, and a third field becomes the
    // name.
    if (result == AccountTakenOver && id > 0) {
        SetMultiplayerId(id);
        SetMultiplayerName(multiplayerName);
        Settings::SetInt("multiplayer_id", 0);
        success = true;
    } else if (result == Success && fields.size() > 1 && id < 1) {
        SetMultiplayerName(multiplayerName);
        success = true;
    } else if (result == Success && id >= 1) {
        // LoginToMultiplayer does nothing while the player is logged in, so the logout has to come
        // first.
        ForceMultiplayerLogout();
        LoginToMultiplayer();
        for (const float end = Time::Now() + SignInSeconds; !multiplayerLoggedIn && Time::Now() < end;)
            co_await NextFrame();
        success = multiplayerLoggedIn;
        if (success && fields.size() > 2) SetMultiplayerName(fields[2]);
    }
    Finish(GSSignInComplete, success);
}

void PlayerData::GSSignOut() {
    // Changes not yet sent go out first, since the sign-out clears the gsPlayerId they are saved
    // under.
    if (sgProgressChanges > 0)
        WebSaveSingleplayerChanges(true, true);
    else
        SignOutNow();
}

void PlayerData::SignOutNow() {
    // Cleared first, so that the login below does not restore the game services account but uses
    // the device's.
    Settings::SetInt("GSAuthenticated", 0);
    ForceMultiplayerLogout();
    LoginToMultiplayer();
    GSClearAchievementsStatus();
    Start(signOutRoutine, FinishSignOut());
}

Routine PlayerData::FinishSignOut() {
    // Ends early when the web service is out of reach, so an offline player does not wait the full
    // 25 seconds.
    for (const float end = Time::Now() + SignInSeconds;
         !multiplayerLoggedIn && Time::Now() < end && WebService::Available();)
        co_await NextFrame();
    if (multiplayerLoggedIn) SetMultiplayerName(Settings::GetText("multiplayer_name"));
    Finish(GSSignOutComplete, multiplayerLoggedIn);
}

}
