/*
 * Tries the account page of the online menu against a web service that runs inside the test:
 * saving a name, signing in, moving an account and deleting it. The fixture loads the menu, points
 * the client at the service and taps its way to the page. Tests then tap keys or call the page and
 * wait for a text, a flag or the end of a routine. The service's mood decides whether a request is
 * answered, delayed or broken off. The page pointer belongs to one loaded menu and must be fetched
 * again after the menu is loaded anew.
 */
#include "support/web_stories.h"
#include "support/world.h"

#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "core/businesses.h"
#include "core/desk_games.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "menu/menu_button.h"
#include "menu/menu_input_field.h"
#include "menu/mp_main_menu.h"
#include "menu/mp_settings_page.h"
#include "multiplayer/mp_client.h"
#include "services/records.h"
#include "services/web_scripts.h"
#include "ui/single_button.h"

namespace game {

using services::WebScripts;

/// The account page before the real web service.
class AccountPageTest : public World {
protected:
    AccountPageTest() {
        Device::Use(std::make_unique<DeskGames>());
        content::RegisterScenes();
        content::AnswerFirstQuestions();
        Scenes::Load("GameController");
        WaitUntil([] { return Scenes::IsLoaded("MainMenu"); });
        Pass(2);
        // The address has to be in place before the online menu is opened, since the client begins
        // to talk to the service there.
        MPClient::Instance->db_Address = service.Address();
        fingers.Tap("Play online");
        WaitUntil([] { return MPMainMenu::Instance->masterServerIdle; });
        fingers.Tap("Account");
        Pass(0.2f);
        page = MPMainMenu::Instance->settingsPage.Get();
    }
    // Device keeps the services beyond a single test, so an empty pointer takes them away again
    // for whatever runs next.
    ~AccountPageTest() override { Device::Use(std::unique_ptr<GameServices>()); }

    // Returns the message that follows the tap. A name refused on the spot never shows the waiting
    // text, so the wait ends at once; for the others the page must show it straight after the tap,
    // or the previous message would be returned.
    std::string Save(const std::string &name) {
        page->nicknameInput->input->Set(name);
        fingers.Tap("Save");
        WaitUntil([&] { return page->nicknameMessage->Text() != "Please wait..."; });
        return page->nicknameMessage->Text();
    }
    /// Into a new menu, while a request is under way.
    void ComeBack() {
        // The old page goes with its menu, so the pointer must not be used until it is set again
        // at the end. Unlike the constructor this does not wait for the client to be idle, because
        // the request is meant to be still open.
        GameController::Instance->LoadMainMenu();
        PassFrame();
        WaitUntil([] { return content::InMenu(); });
        fingers.Tap("Play online");
        Pass(0.2f);
        page = MPMainMenu::Instance->settingsPage.Get();
    }
    // Turns the names used in the web stories into what the player sees. An unknown name gives a
    // text that no story expects, so a misspelt one fails instead of passing unnoticed.
    std::string Shown(const std::string &what) const {
        if (what == "multiplayerName") return Player().GetMultiplayerName();
        if (what == "multiplayerLoggedIn") return ToText(int(Player().multiplayerLoggedIn));
        if (what == "nicknameMessage") return page->nicknameMessage->Text();
        if (what == "generateCodeResultCodeText") return page->generateCodeResultCodeText->Text();
        if (what == "transferAccountMessage") return page->transferAccountMessage->Text();
        if (what == "deleteAccountMessage") return page->deleteAccountMessage->Text();
        return "no such name";
    }
    static PlayerData &Player() { return *PlayerData::Instance; }

    WebScripts service;
    content::Tour fingers{""};
    MPSettingsPage *page = nullptr;
};

TEST_F(AccountPageTest, EveryAnswerIsPutIntoWords) {
    // Pairs each script with the call that makes the page send to it. Where a field is needed, the
    // comma expression fills it in before the call.
    const std::vector<std::pair<std::string, std::function<void()>>> ask{
        {"setname.php", [&] { page->nicknameInput->input->Set("Ada (one)"), page->SaveMultiplayerName(); }},
        {"generatetransfercode.php", [&] { page->GenerateTransferCode(); }},
        {"transferaccount.php", [&] { page->useOtherCodeInput->input->Set("K7F2QX"), page->ConfirmAccountTransfer(); }},
        {"deleteaccount.php", [&] { page->ConfirmAccountDelete(); }}};
    for (const auto &[script, send] : ask)
        for (const WebStory &story : WebStoriesOf(script))
            for (const WebStory::Answer &answer : story.answers) {
                // A story may hold answers without an expected result; there is nothing to compare
                // for them.
                if (answer.then.empty()) continue;
                SCOPED_TRACE(fmt::format("{}: {}", script, answer.none ? "no answer" : answer.text));
                page->UpdateSettingsPage();
                // Many answers mean many saves in a row, and the page refuses names after too many
                // of them, as the next test shows. The count is therefore put back for each
                // answer.
                page->nameSaveAttempts = 0;
                service.Answer(script, answer.text);
                if (answer.none) service.Feel(WebScripts::Mood::BreaksOff);
                // A deletion is followed by a new login. It is refused here, so that no new
                // account changes the values before they are compared. The deletion is the last
                // entry of the list, so this answer does not reach the other scripts' rounds.
                if (script == "deleteaccount.php") service.Answer("client_login.php", "(valid=0)(id=0)");
                send();
                Pass(3);
                for (const auto &[what, value] : answer.then)
                    EXPECT_EQ(Shown(what), value) << what;
                // The key in the main menu must be usable exactly while the player is logged in,
                // whatever the answer was.
                EXPECT_EQ(MPMainMenu::Instance->mainButtons.settings->Interactable(), Player().multiplayerLoggedIn);
                service.Feel(WebScripts::Mood::Well);
            }
}

TEST_F(AccountPageTest, ANameIsTestedBeforeItLeaves) {
    const std::string length = "Invalid name! Enter a name between 3 and 24 characters!",
                      other = "Invalid name! Please try something else!";
    // Two and 25 characters lie just outside the limits of 3 and 24. The third name has six
    // characters, so it is refused for its tag and not for its length.
    EXPECT_EQ(Save("Al"), length);
    EXPECT_EQ(Save(std::string(25, 'a')), length);
    EXPECT_EQ(Save("<b>Ada"), other);
    EXPECT_TRUE(service.Received("setname.php").empty());
    EXPECT_EQ(Save("Ada"), "Nickname saved successfully!");
    Pass(4);
    EXPECT_EQ(MPMainMenu::Instance->mainButtons.myStats.nameText->Text(), "Ada");
    // Four presses came before, three of them with refused names, so the loop makes the fifth to
    // the eleventh and the check below is the twelfth.
    for (int press = 5; press <= 11; ++press)
        Save("Ada");
    EXPECT_EQ(Save("Ada"), "Name not saved! Try again in 1 minute!");
    Pass(60);
    EXPECT_EQ(Save("Bea"), "Nickname saved successfully!");
}

TEST_F(AccountPageTest, ACodeBringsTheAccountOfAnotherDevice) {
    // The account is made directly in the service's records, as if another device had done it; the
    // player's own id is kept for comparison.
    const int elsewhere = service.TheRecords().Welcome("Ada"), here = Player().GetMultiplayerId();
    EXPECT_FALSE(Player().GSAuthenticated());
    fingers.Tap("Sign In");
    // Both conditions are needed: being signed in does not yet mean that the page's routine has
    // finished its work on the account.
    WaitUntil([&] { return Player().GSAuthenticated() && !page->accountRoutine; });
    EXPECT_EQ(Player().GetMultiplayerId(), here) << "the device's account is his";
    fingers.Tap("Transfer account");
    fingers.Tap("Use a code");
    page->useOtherCodeInput->input->Focus();
    // The code goes through the focused input, the way a keyboard would enter it.
    TextInput::Focused()->Type(service.TheRecords().TransferCode(elsewhere));
    fingers.Tap("Continue");
    fingers.Tap("Transfer");
    WaitUntil([&] { return page->transferAccountMessage->Text() == "Account transfered successfully!"; });
    EXPECT_EQ(Player().GetMultiplayerId(), elsewhere);
    EXPECT_EQ(Player().GetMultiplayerName(), "Ada");
}

TEST_F(AccountPageTest, ASignInThatFailsCanBeTriedAgain) {
    service.Feel(WebScripts::Mood::BreaksOff);
    fingers.Tap("Sign In");
    WaitUntil([&] { return page->signInMessage->Text() == "Failed to sign in! Please try again later!"; });
    service.Feel(WebScripts::Mood::Well);
    // The failure message can be there before the key is usable again, and a tap before that would
    // be lost.
    WaitUntil([&] { return page->signInButton->Interactable(); });
    fingers.Tap("Sign In");
    WaitUntil([&] { return Player().GSAuthenticated() && !page->accountRoutine; });
    // find gives 0 only if the text begins with these words; what follows them is left open.
    EXPECT_EQ(page->signInMessage->Text().find("You are signed in"), 0u);
}

TEST_F(AccountPageTest, ADeletedAccountLeavesNothingBehind) {
    const int before = Player().GetMultiplayerId();
    // Money and heist progress are set so that the deletion has something of both kinds to remove.
    Player().sgRobberMoney[0] = 8000;
    Player().SetHeistComplete(Number(Team::Robbers), business::Casino, 3);
    const std::string key = Player().GetMultiplayerUId();
    fingers.Tap("Delete account");
    fingers.Tap("Cancel");
    EXPECT_EQ(Player().GetMultiplayerId(), before);
    fingers.Tap("Delete account");
    fingers.Tap("Delete");
    // The request is still open here. The page shown again must know this, or a second deletion
    // could be sent.
    page->Hide(), page->Show();
    EXPECT_FALSE(page->deleteAccountButton->Interactable()) << "he has left the page and come back meanwhile";
    WaitUntil([&] { return Player().multiplayerLoggedIn && Player().GetMultiplayerId() != before; });
    EXPECT_NE(Player().GetMultiplayerUId(), key);
    EXPECT_EQ(Player().sgRobberMoney[0], 3000) << "he goes on with what he has deleted";
    EXPECT_EQ(Player().GetHeistStatus(Number(Team::Robbers), business::Casino), 0);
    Pass(1);
    // The values in memory are not enough: the next start reads the settings, so the new sums must
    // have been written there too.
    EXPECT_EQ(Settings::GetText("r_money"), "3000,3000,3000") << "the next game would have it back";
    EXPECT_TRUE(page->deleteAccountButton->Interactable());
}

TEST_F(AccountPageTest, WhoeverComesBackToTheMenuMeanwhileFindsTheNewAccount) {
    const int before = Player().GetMultiplayerId();
    service.Feel(WebScripts::Mood::Slow);
    // The slow answer keeps the deletion open while the menu is loaded anew. The new page has to
    // lock its keys for a request that an earlier page sent, and release them when the answer
    // comes.
    page->ConfirmAccountDelete();
    ComeBack();
    EXPECT_FALSE(page->deleteAccountButton->Interactable());
    EXPECT_FALSE(MPMainMenu::Instance->mainButtons.settings->Interactable());
    service.Feel(WebScripts::Mood::Well);
    WaitUntil([&] { return Player().multiplayerLoggedIn && Player().GetMultiplayerId() != before; });
    Pass(0.2f);
    EXPECT_TRUE(page->deleteAccountButton->Interactable());
    EXPECT_TRUE(MPMainMenu::Instance->mainButtons.settings->Interactable());

    service.Feel(WebScripts::Mood::Slow);
    page->nicknameInput->input->Set("Ada");
    page->SaveMultiplayerName();
    ComeBack();
    service.Feel(WebScripts::Mood::Well);
    WaitUntil([&] { return Player().GetMultiplayerName() == "Ada"; });
    // The name was saved from the old page, yet the field of the new one must show it.
    EXPECT_EQ(page->nicknameInput->input->Text(), "Ada");
}

}
