/*
 * Begins slow requests in the online menu, interrupts them and looks for anything that stays
 * locked, turning or hidden afterwards. A table of deeds is crossed with a table of ways to go
 * away and come back; for each pair, what HeldUp finds in the used menu is compared with what it
 * finds in a newly loaded one. The pairs share one web service, its records and the game's
 * singletons. Therefore Settle and Furnish restore the player's belongings before each deed, and
 * the service's mood is set back to Well before the menu is examined.
 */
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "core/desk_games.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/input.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/loading_screen.h"
#include "menu/main_dialog.h"
#include "menu/main_menu.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_input_field.h"
#include "menu/mp_create_game_dialog.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "menu/mp_settings_page.h"
#include "multiplayer/mp_client.h"
#include "services/records.h"
#include "services/web_scripts.h"
#include "support/world.h"

namespace game {

using services::WebScripts;

/// Somebody who has friends, is signed in and may do everything in the online menu.
class MenuWaitsTest : public World {
protected:
    MenuWaitsTest() {
        Device::Use(std::make_unique<DeskGames>());
        content::RegisterScenes();
        content::AnswerFirstQuestions();
        Scenes::Load("GameController");
        WaitUntil([] { return Scenes::IsLoaded("MainMenu"); });
        // The client is reached through its singleton, so its address is set after the menu scene
        // has been loaded.
        MPClient::Instance->db_Address = service.Address();
        records.regions = {{.id = 1, .room = 9, .name = "Here", .address = "127.0.0.1", .port = 7701}};
        records.servers[1] = {.id = 1, .region = 1, .name = "Night drive", .port = 7799}; // nobody answers there
    }
    ~MenuWaitsTest() override { Device::Use(std::unique_ptr<GameServices>()); }

    static MPMainMenu &Menu() { return *MPMainMenu::Instance; }
    static PlayerData &Player() { return *PlayerData::Instance; }

    void OpenNewMenu() {
        GameController::Instance->LoadMainMenu();
        PassFrame();
        WaitUntil([] { return content::InMenu(); });
        Enter();
    }
    void Enter() {
        fingers.Tap("Play online");
        Pass(1);
    }
    /// Logged in, and the lists have come.
    void Settle() {
        // A negative count means that the friends haven't come yet, so an empty list ends the wait
        // too. The clan's summary is awaited separately.
        WaitUntil([] { return Menu().friends->friendsCount >= 0 && MPClient::Instance->myClanInfo->summaryReceived; });
        Pass(1);
    }
    /// What he needs there, if the last deed has taken it away.
    void Furnish(bool inClan) {
        if (!Player().GSAuthenticated()) {
            Menu().settingsPage->SignInButtonPressed();
            WaitUntil([] { return Player().GSAuthenticated() && !MPSettingsPage::accountRoutine; });
        }
        // Read after the sign-in has ended, because a deed may have left him with another account.
        const int himself = Player().GetMultiplayerId();
        // If nothing is missing, the costly new login is spared. The clan has to match in both
        // directions: who is to found one must not be in one.
        const bool whole = records.Reached(himself, 10) && !records.Friends(himself).empty() &&
                           !records.Blocked(himself).empty() && inClan == (records.clans.ClanOf(himself) != 0);
        if (whole) return;
        records.Earn(himself, Team::Robbers, 200, 5000);
        records.Befriend(himself, records.Welcome("Bob"));
        records.Block(himself, records.Welcome("Tom"), 50);
        // Leaving comes first in either case: it makes room for the new clan, or is all that is
        // needed if he shall have none.
        records.clans.Leave(himself);
        if (inClan) records.clans.Create(himself, "Night Owls", "OWL");
        Player().ForceMultiplayerLogout(); // he learns it with the next login
        OpenNewMenu();
    }

    /// Whatever on any page can't be pressed, still turns or holds him up elsewhere.
    std::set<std::string> HeldUp() {
        std::set<std::string> found;
        const auto note = [&](const Component &part) {
            std::string path = part.Object().Name();
            // Climbs to the menu's own object and puts each name in front, so a key Back in a
            // panel Info becomes "Info/Back". The part must lie below the menu, or the loop would
            // not find its end.
            for (const SceneObject *above = part.Object().Parent(); above != &Menu().Object(); above = above->Parent())
                path = above->Name() + "/" + path;
            found.insert(path);
        };
        // Takes in just what is active at the moment; therefore it has to be repeated for the
        // dialogs and for each page.
        const auto look = [&] {
            for (const Control *control : Menu().Object().AllBelow<Control>())
                if (control->IsActiveAndEnabled() && !control->IsUsable()) note(*control);
            for (const Loading1 *sign : Menu().Object().AllBelow<Loading1>())
                if (sign->IsActiveAndEnabled()) note(*sign);
        };
        look(); // at the dialog that may still be open
        if (Menu().friends->friendInfoDialog->Object().IsActive()) Menu().friends->HideFriendInfo();
        // The dialog for founding a game is opened on purpose, since keys left locked in it would
        // otherwise go unseen.
        Menu().games->mpCreateGameDialog->Show(Menu());
        look();
        Menu().games->HideCreateGameDialog();
        for (int page = MPMainMenu::OfGames; page <= MPMainMenu::OfClan; ++page) {
            Menu().ShowPage(page);
            Pass(0.5f);
            look();
            // A page that refuses to open is a finding of its own; what look saw then belongs to
            // the page before.
            if (Menu().currentPage != page) found.insert(fmt::format("page {} stays shut", page));
        }
        // These three can stop him without any locked key or turning sign below the menu, so look
        // would miss them.
        if (!Menu().mainPanel->IsActiveInTree()) found.insert("the menu is hidden");
        if (!Input::IsEnabled()) found.insert("fingers are held off");
        if (GameController::Instance->loading->IsShown()) found.insert("the loading screen");
        return found;
    }

    WebScripts service;
    // Refers into the service, which therefore has to be declared before it.
    services::Records &records = service.TheRecords();
    content::Tour fingers{""};
};

/// He asks for something, goes away before the answer has come, and comes back.
TEST_F(MenuWaitsTest, WhoeverComesBackFindsEveryKeyAsInANewMenu) {
    struct Deed {
        const char *name;
        std::function<void()> begin;
        // Founding a clan is the one deed that needs him outside of any.
        bool inClan = true;
    };
    const std::vector<Deed> deeds{
        {"log in", [] { Player().ForceMultiplayerLogout(), Menu().ShowPage(MPMainMenu::OfGames); }},
        {"sign in",
            [&] {
                // Takes back the stored sign-in, so that the button has something to do.
                Settings::SetInt("GSAuthenticated", 0);
                Menu().settingsPage->SignInButtonPressed();
            }},
        {"transfer",
            [] {
                Menu().settingsPage->useOtherCodeInput->input->Set("K7F2QX");
                Menu().settingsPage->ConfirmAccountTransfer();
            }},
        {"get a code", [] { Menu().ShowPage(MPMainMenu::OfSettings), Menu().settingsPage->GenerateTransferCode(); }},
        {"unfriend", [] { Menu().friends->friendRows[0]->ShowInfo(), Menu().friends->ConfirmUnfriend(); }},
        {"block", [] { Menu().friends->friendRows[0]->ShowInfo(), Menu().blocked->ConfirmBlockPlayer(); }},
        {"unblock",
            [] {
                Menu().ShowPage(MPMainMenu::OfBlocked);
                // The first row has to exist here and for the deeds on friends; Furnish sees to it
                // that neither list is empty.
                Menu().blocked->blockedRows[0]->ShowConfirmPanel();
                Menu().blocked->ConfirmUnblockPlayer();
            }},
        {"found a game that is refused",
            [&] {
                service.Answer("/openserver/private.php", "337,0,Not now!");
                Menu().games->ShowCreateGameDialog();
                Menu().games->mpCreateGameDialog->CreateGameButtonPressed();
            }},
        {"found a game that never comes",
            [&] {
                // The founding is granted, but the records list no such game, so he waits for it
                // in vain.
                service.Answer("/openserver/private.php", "337,1,99");
                Menu().games->ShowCreateGameDialog();
                Menu().games->mpCreateGameDialog->CreateGameButtonPressed();
            }},
        {"quick join", [] { Menu().games->QuickConnectPressed(); }},
        {"look at the boards", [] { Menu().ShowPage(MPMainMenu::OfLeaderboards); }},
        {"look at the clan", [] { Menu().ShowPage(MPMainMenu::OfClan); }},
        {"leave the clan", [] { Menu().ShowPage(MPMainMenu::OfClan), Menu().clanMembers->LeaveClanConfirm(); }},
        {"found a clan",
            [] {
                Menu().ShowPage(MPMainMenu::OfClan);
                Menu().clanPage->ShowCreateClan();
                Menu().clanPage->panels.createClan.nameInput->input->Set("Night Owls");
                Menu().clanPage->panels.createClan.tagInput->input->Set("OWL");
                Menu().clanPage->CreateClanPressed();
            },
            false},
        {"delete the account", [] { Menu().settingsPage->ConfirmAccountDelete(); }}};

    struct Way {
        const char *name;
        std::function<void()> leave, comeBack;
        // Tells whether the service recovers while he is away, so that the answer reaches a menu
        // that isn't open.
        bool answersMeanwhile = false;
    };
    MainDialog &message = *GameController::Instance->mainDialog;
    const std::vector<Way> ways{
        {"he goes back", [] { MainMenu::Instance->ShowMenu(MainMenu::Instance->menus.front().Get()); },
            [&] { Enter(); }, true},
        {"a message comes over it", [&] { message.ShowMessage("", "", "OK", 320, 180, MainDialog::Nothing); },
            [&] { message.CloseMessage(); }},
        {"he stays", [] {}, [] { Pass(45); }}};

    OpenNewMenu();
    for (const Deed &deed : deeds)
        for (const Way &way : ways) {
            SCOPED_TRACE(fmt::format("{}, {}", deed.name, way.name));
            // Needed on both sides of Furnish: before it, so that it judges a menu that has
            // finished logging in, and after it, because it may have opened a new one.
            Settle();
            Furnish(deed.inClan);
            Settle();
            // Slow before the deed begins, so that its request is still on the way when he leaves
            // a second later.
            service.Feel(WebScripts::Mood::Slow);
            deed.begin();
            Pass(1);
            way.leave();
            Pass(2);
            // If he goes back to the main menu, the service recovers 3 seconds after the deed and
            // he returns after 5. Otherwise it stays slow until 2 seconds after comeBack has
            // ended. The 33 seconds that follow let late answers and time limits run out.
            if (way.answersMeanwhile) service.Feel(WebScripts::Mood::Well);
            Pass(2);
            way.comeBack();
            Pass(2);
            service.Feel(WebScripts::Mood::Well);
            Pass(33);
            if (message.IsActive()) message.CloseMessage();
            // Has to be taken before OpenNewMenu replaces the menu that is being examined.
            const std::set<std::string> left = HeldUp();
            OpenNewMenu();
            Settle();
            std::vector<std::string> forgotten;
            // Keeps what the used menu holds up and the new one doesn't; a key that is locked in
            // both is in order. Both sides are sorted sets, as set_difference requires.
            std::ranges::set_difference(left, HeldUp(), std::back_inserter(forgotten));
            EXPECT_EQ(forgotten, std::vector<std::string>());
        }
}

}
