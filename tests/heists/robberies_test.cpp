/*
 * Plays the robberies of the single-player game inside the complete game, with a new game begun
 * before each test. Some tests go from the street to the win screen, others break off, overlap,
 * hand over to a teammate or set the sums by hand to check the grading. Three helpers carry the
 * long ones: one writes down how a business looks, one tells where the next step is done, and one
 * hurries a robbery along until there is money in the bag. Leaving a business and losing the
 * police are separate steps: a robbery that was left is settled when the wanted level is cleared.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/player_teammate_ai.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "content/tour/robberies.h"
#include "content/whole_game.h"
#include "core/businesses.h"
#include "core/game_colors.h"
#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/mesh.h"
#include "engine/settings.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "heists/heist_props.h"
#include "heists/heists_manager.h"
#include "heists/robber_death_wish.h"
#include "heists/robber_shop.h"
#include "heists/robber_vault.h"
#include "houses/door.h"
#include "houses/house_heists.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "support/world.h"
#include "ui/dialogs_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/win_screen_ui.h"
#include "world/small_components.h"

#include <algorithm>

using namespace game;

namespace {

/// What one sees of a business: what is shown of it and where, and what has been cut out of its glass and jewels.
std::string LookOf(const BusinessRobbery &robbery) {
    std::string look;
    // A named function type, because the function has to call itself for the children.
    const std::function<void(const SceneObject &)> add = [&](const SceneObject &object) {
        // Returns before the children are visited, so that whatever hangs below an effect is left
        // out of the comparison as well.
        if (object.Get<Particles>() || object.Get<TheGlassBreak>()) return;
        // Rounded to a tenth of a unit: 1.23 is written as 12, so tiny movements do not count as a
        // change.
        const Vec3 place = object.Position() * 10.0f;
        look += fmt::format("{} {:.0f} {:.0f} {:.0f}", object.Name(), place.x, place.y, place.z);
        // The length of the mesh's first list of corners. It shrinks when a jewel is cut out,
        // which position and name would not show.
        if (const auto *drawn = object.Get<MeshRenderer>(); drawn && drawn->mesh && !drawn->mesh->parts.empty())
            look += fmt::format(" {}", drawn->mesh->parts[0].size());
        look += "\n";
        for (const SceneObject *child : object.Children())
            if (child->IsActive()) add(*child);
    };
    // A sorted copy: the order in the manager's list must not make two equal looks differ, and the
    // list itself stays as it is.
    std::vector<Ref<SpecialObject>> pieces = HeistsManager::Instance->activeHeistElements;
    std::sort(pieces.begin(), pieces.end(), [](const auto &a, const auto &b) { return a->elementId < b->elementId; });
    for (const Ref<SpecialObject> &piece : pieces) {
        if (piece->heistId != robbery.heistId) continue;
        look += fmt::format("{}: ", piece->elementId);
        // Of a door only the lock counts, so one that still stands ajar does not make the business
        // look different.
        if (piece->door)
            look += piece->door->isLocked ? "locked\n" : "\n";
        else if (piece->Object().IsActive())
            add(piece->Object());
    }
    for (const SceneObject *zone : robbery.Object().Children())
        if (zone->IsActive()) look += zone->Name() + "\n";
    return look;
}

/// Where the next step is done.
Vec3 NextPlace(const BusinessRobbery &robbery) {
    // Judges a business by the places it has: a place or size of zero means that it has none. The
    // order of the questions matters, since a business may have several of them and the later ones
    // are only reached when the earlier do not apply.
    const BusinessPlaces &places = robbery.places;
    const int step = robbery.heistStep;
    if (places.customTrigger1.size != Zero) {
        const HeistZone rooms[]{places.customTrigger1, places.customTrigger2, places.customTrigger3};
        // Counts the three rooms from the first one's step. Below the wave the step must be one of
        // these three, or the index leaves the array, so the robbery has to be started before this
        // is asked.
        return step < RobberDeathWish::SwatWave ? rooms[step - RobberDeathWish::FirstRoom].centre
                                                : places.collectTrigger.centre;
    }
    // Where there is a safe, the glass comes only after the drill is mounted; without a place for
    // a drill it comes at once.
    if (!places.jewelleryData.empty() && (step > SafeRobbery::Mount || places.plantDrillObjective == Zero))
        return places.jewelleryData[0].zone.centre;
    // Before and during the blast the place is still that of the bomb, found in the loop below.
    // Afterwards it is the loot.
    if (places.plantBombObjective != Zero && step > VaultRobbery::WaitForBlast) return places.collectTrigger.centre;
    for (Vec3 place : {places.plantDrillObjective, places.plantBombObjective, places.startHackingObjective})
        if (place != Zero) return place;
    return places.cashRegister1;
}

/// Breaks in until there is money in the bag. Whoever would disturb him falls at once.
void GetAtTheMoney(BusinessRobbery &robbery) {
    FP_WeaponList::Instance->SetC4(2);
    FP_WeaponList::Instance->SetDrill(1);
    PlayerData::Instance->UpdateWeaponsData();
    // Reads the saved text afresh on each call, one character for each kind of item, so the checks
    // see what the next game would load and not what the weapon list holds in memory.
    const auto stored = [](int position) {
        return Settings::GetText("r_special_weaps")[static_cast<std::size_t>(position)];
    };
    EXPECT_EQ(stored(item::C4At), '2');
    PlayerPosition::Instance->SetPlayerPosition(robbery.places.heistTrigger.centre, false, false);
    App::Advance(0.1f);
    // Standing in the trigger may have started it already, and it must not be started twice.
    if (!robbery.heistRunning) robbery.StartHeist();
    // At most 60 rounds of 0.4 seconds. A robbery that gets stuck ends the loop and fails below
    // with its step in the message.
    for (int tries = 0; tries < 60 && robbery.totalCashStolen < 300; ++tries) {
        // Goes over a copy, because the list may change while its members fall, and skips
        // references that have become empty.
        for (const Ref<CharacterInfo> &enemy : std::vector(SinglePlayerCharacters::Instance->playerEnemies))
            if (enemy) enemy->health->TakeDamage(1000, Zero, nullptr, true);
        GameManager::Instance->SetPlayerHealth(1000, 1000);
        // Raised to just short of the end and not to 1, so that the running action still finishes
        // by itself. The maximum keeps it from being set back.
        if (robbery.actionRoutine) robbery.actionProgress = std::max(robbery.actionProgress, 0.98f);
        if (auto *safe = dynamic_cast<SafeRobbery *>(&robbery))
            safe->drillProgress = std::max(safe->drillProgress, 0.98f);
        // Compared without height, and he is moved only when he is off the place, so that he is
        // left standing while he works there.
        if (const Vec3 place = NextPlace(robbery);
            Distance(Flat(place), Flat(PlayerPosition::Instance->position())) > 0.3f)
            PlayerPosition::Instance->SetPlayerPosition(place, false, false);
        App::Advance(0.4f);
        // Asked after time has passed, since the button appears only once the game has noticed
        // where he stands.
        if (ObjectivesUI::Instance->ObjectiveButtonVisible()) ObjectivesUI::Instance->OnButtonPress();
    }
    EXPECT_GE(robbery.totalCashStolen, 300) << robbery.heistId << ", step " << robbery.heistStep;
    // He began with one drill and two charges. What the kind of robbery needs must be down to
    // nought in the saved text too.
    if (dynamic_cast<SafeRobbery *>(&robbery))
        EXPECT_EQ(stored(item::DrillAt), '0') << "the drill is never used up, or is there again in the next game";
    if (dynamic_cast<VaultRobbery *>(&robbery))
        EXPECT_EQ(stored(item::C4At), '0') << "the explosive is never used up, or is there again in the next game";
}

/// The whole game, and a robber in it.
class RobberiesTest : public WholeGame {
protected:
    RobberiesTest() { content::BeginAnew(fingers); }

    template <class T = BusinessRobbery> static T &Robbery(int business) {
        // The place in the manager's list is the number of the business. A number beyond it throws
        // instead of giving another robbery.
        return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).robberHeist->Need<T>();
    }
    static void Stand(Vec3 place) {
        PlayerPosition::Instance->SetPlayerPosition(place + Up, false, false);
        Pass(0.3f);
    }
    // Stands for the moment when the police give up, without waiting for it. Robberies that were
    // left before are settled by this.
    static void Escape() {
        Singleplayer::Instance->ClearWantedLevel(true, false);
        Pass(0.1f);
    }
    static std::string Told() { return ObjectivesUI::Instance->notificationTitle->Text(); }

    content::Tour fingers{""};
};

}

TEST_F(RobberiesTest, AGasStationIsRobbedFromTheStreetToTheWinScreen) {
    PlayerData &player = *PlayerData::Instance;
    const int before = player.GetPlayerMoney();
    content::RobberyPlay play(fingers, business::SecondGasStation);
    play.GoThere();
    // Sets the marker on the map by way of the robbery's own icon, so that there is something for
    // going in to clear.
    MapUIManager::Instance->ShowHeistInfo(play.robbery.heistIconId);
    MapUIManager::Instance->HeistInfoButtonPressed();
    EXPECT_TRUE(MapUIManager::Instance->MarkerActive());
    play.GoIn();
    EXPECT_FALSE(MapUIManager::Instance->MarkerActive()) << "it still leads him there";
    play.TakeAll();
    EXPECT_GE(play.robbery.totalCashStolen, 2000);
    EXPECT_LT(play.robbery.totalCashStolen, 4200); // what the last frame takes beyond comes on top
    const int share = StatsUI::Instance->GetHeistMoney();
    EXPECT_GT(share, 600) << "a third at least";
    DialogsUI::Instance->ShowExitHome();
    // The warning before leaving for the menu has to name the very sum he would lose.
    EXPECT_NE(DialogsUI::Instance->smallDialog.infoText->Text().find(Dollars(share)), std::string::npos)
        << "he would lose it without a word";
    DialogsUI::Instance->HideSmallDialog();
    play.Escape();
    play.Finish();
    EXPECT_EQ(player.GetHeistStatus(Number(Team::Robbers), business::SecondGasStation), 1)
        << "one star to earn, and nobody was lost";
    EXPECT_EQ(player.GetPlayerMoney(), before + share);

    // After a restart the star and the open business can only come from what was saved.
    Restart();
    Start();
    content::BeginAnew(fingers);
    EXPECT_TRUE(Robbery(business::SecondGasStation).heistAvailable);
    EXPECT_EQ(Robbery(business::SecondGasStation).heistComplete, 1);
    MapUIManager &map = *MapUIManager::Instance;
    map.ShowBigMap();
    // Goes through all icons, so a star shown at a business that was not robbed fails as well.
    for (const HeistIconEntry &icon : map.heistIcons)
        EXPECT_EQ(icon.starsFull->IsEnabled(), icon.info.previewIndex == business::SecondGasStation) << icon.info.title;
}

/// All ten, from the street to the win screen.
TEST_F(RobberiesTest, EveryBusinessIsRobbedToTheLastDollar) {
    constexpr struct {
        // The row is the number of the business. Three stars is the most a row expects, and equal
        // bounds mean that the sum is fixed.
        int stars, least, most; // dollars in the bag, of which the crew gets its shares
    } businesses[]{{1, 2000, 4000}, {1, 2000, 4000}, {2, 20000, 40000}, {2, 15000, 40000}, {3, 60000, 60000},
        {3, 60000, 60000}, {2, 5000, 40000}, {3, 45000, 45000}, {3, 75000, 75000}, {3, 75000, 75000}};
    static_assert(std::size(businesses) == business::Count);
    constexpr int LastFrames = 300; // what they take beyond it
    PlayerData &player = *PlayerData::Instance;
    for (int business = 0; business < business::Count; ++business) {
        const auto &expected = businesses[business];
        content::RobberyPlay play(fingers, business);
        play.hasty = true;
        play.GoThere();
        // Read after the way there, so that only the robbery itself can change the sum compared at
        // the end.
        const int before = player.GetPlayerMoney();
        play.GoIn();
        play.TakeAll();
        EXPECT_GE(play.robbery.totalCashStolen, expected.least) << business;
        EXPECT_LE(play.robbery.totalCashStolen, expected.most + LastFrames) << business;
        const int share = StatsUI::Instance->GetHeistMoney();
        // Ten dollars are allowed for rounding: of 2000 in the bag a third is 666, and 656 would
        // still pass.
        EXPECT_GE(share, static_cast<int>(play.robbery.totalCashStolen) / 3 - 10) << business;
        play.Escape();
        // Has to be asked before Finish, while the robbery still knows who was lost. One star is
        // taken off, no matter how many were lost.
        const bool lost = play.robbery.loot.Losers() > 0; // the police may get a teammate
        play.Finish();
        EXPECT_EQ(player.GetHeistStatus(Number(Team::Robbers), business), expected.stars - (lost ? 1 : 0)) << business;
        EXPECT_EQ(player.GetPlayerMoney(), before + share) << business;
    }
}

/// Each business in each way.
TEST_F(RobberiesTest, ABrokenOffRobberyLeavesTheBusinessWhole) {
    enum Way { Left, Died, ChangedSides };
    GameManager &game = *GameManager::Instance;
    for (int business = 0; business < business::Count; ++business)
        for (Way way : {Left, Died, ChangedSides}) {
            const std::string which = fmt::format("business {}, way {}", business, static_cast<int>(way));
            BusinessRobbery &robbery = Robbery(business);
            // The look is taken from this same spot before and after, since the list of pieces
            // holds what is active at the time.
            const Vec3 street = robbery.places.centre + Vec3(0, 0, 40);
            Stand(street);
            Pass(1);
            const std::string before = LookOf(robbery);
            GetAtTheMoney(robbery);
            // Guards the comparison further down: a look that did not notice the robbery would
            // make it pass for nothing.
            EXPECT_NE(LookOf(robbery), before) << which;
            if (way == Left) {
                // The clerk is killed in this way only, and the check at the end wants him alive
                // again.
                if (robbery.worker) robbery.worker->characterInfo->health->TakeDamage(1000, Zero, nullptr, true);
                // Far enough away to break the robbery off. With money in the bag this is an
                // escape and not a failure, and the message must say so.
                Stand(robbery.places.centre + Vec3(0, 0, 130));
                Pass(1);
                EXPECT_NE(Told().find("Escape the police!"), std::string::npos) << which << Told();
                EXPECT_FALSE(robbery.heistAvailable) << "closed until the police give up";
                Escape();
                WinScreenUI::Instance->Hide();
            } else if (way == Died) {
                // Enough for the 1000 and 1000 he was given while getting at the money.
                game.playerCharacterInfo->health->TakeDamage(2000, Zero, nullptr, true);
                Pass(0.5f);
                EXPECT_FALSE(robbery.actionRoutine.Running() || robbery.collectRoutine.Running())
                    << "the dead take nothing";
                content::Appear(fingers, street + Up, Zero);
            } else {
                // Over to the cops and back again. He has to end as a robber, because the next
                // round starts a robbery.
                for (Team team : {Team::Cops, Team::Robbers}) {
                    game.ChangePlayerTeam();
                    fingers.WaitUntil(
                        "the other team", 60, [&] { return game.playerTeam == team && content::InCity(); });
                    EXPECT_EQ(robbery.heistAvailable, team == Team::Robbers) << which;
                }
            }
            Stand(street);
            Pass(0.5f);
            EXPECT_EQ(LookOf(robbery), before) << which;
            EXPECT_TRUE(robbery.heistAvailable) << which;
            // Only shops have glass cases. For the others this is null, and the check below leaves
            // the jewels out.
            const auto *shop = dynamic_cast<ShopRobbery *>(&robbery);
            EXPECT_FALSE(robbery.cashTakenHere > 0 || (shop && shop->cases.jewelsStolen > 0))
                << which << ": whoever robs it again gets less";
            // Whatever a robbery keeps while it runs must be back at its start: the step, the sum
            // and the three routines. One left running would go on working in the next robbery.
            EXPECT_FALSE(robbery.heistRunning || robbery.heistStep != 0 || robbery.totalCashStolen > 0 ||
                         robbery.progressRoutine.Running() || robbery.collectRoutine.Running() ||
                         robbery.actionRoutine.Running())
                << which;
            EXPECT_TRUE(!robbery.worker || robbery.worker->characterInfo->IsAlive()) << which;
            EXPECT_TRUE(std::ranges::none_of(robbery.Object().AllBelow<SoundSource>(), &SoundSource::IsPlaying))
                << which << ": its alarm rings on";
            EXPECT_EQ(StatsUI::Instance->GetHeistMoney(), 0) << which;
        }
}

TEST_F(RobberiesTest, APlantedBombIsForgottenWithTheRobbery) {
    auto &bank = Robbery<RobberBank>(business::CentralBank);
    Stand(bank.places.centre + Vec3(0, 0, 40));
    Pass(1);
    bank.StartHeist();
    // The step is set by hand and the message sent as if he had reached the place, which puts the
    // bombs there without the time it takes to plant them.
    bank.heistStep = RobberBank::Planted;
    bank.Object().Send("ObjectiveAreaEntered");
    ASSERT_TRUE(bank.vault.theBombs->IsActive());
    Stand(bank.places.centre + Vec3(0, 0, 130));
    Pass(1);
    // Nothing has been stolen yet, so leaving counts as a failure here and not as an escape.
    EXPECT_NE(Told().find("Robbery Failed!"), std::string::npos);
    const Singleplayer &police = *Singleplayer::Instance;
    const float streets = police.wantedRange;
    // Long enough for a forgotten bomb to show itself; the door must still stand.
    Pass(11);
    EXPECT_TRUE(bank.vault.safeDoor->IsActive());
    // Waits second by second and stops as soon as the range shrinks, for a minute at the most.
    for (int seconds = 0; seconds < 60 && police.wantedRange >= streets; seconds++)
        Pass(1); // somebody may have seen him
    EXPECT_LT(police.wantedRange, streets) << "after a robbery he is looked for in as many streets for ever";
}

/// A petrol station, the watch shop and the bet center are neighbours.
TEST_F(RobberiesTest, RobberiesAtOnceDoNotEndEachOther) {
    BusinessRobbery &station = Robbery(business::GasStation), &bets = Robbery(business::BetCenter),
                    &watches = Robbery(business::WatchShop);
    // The direction points from the bet center to the station, so a positive distance from the
    // middle is nearer to the station and a negative one nearer to the bet center.
    const Vec3 middle = Lerp(station.places.centre, bets.places.centre, 0.5f),
               way = Normalized(station.places.centre - bets.places.centre);
    const auto objectiveOf = [](const BusinessRobbery &robbery) {
        return GameManager::Instance->playerObjective->objectiveOwner == &robbery.Object();
    };
    Stand(middle);
    // Started one after another from the same spot, so that three robberies compete for the one
    // objective.
    for (BusinessRobbery *robbery : {&watches, &station, &bets})
        robbery->StartHeist();
    // There, over and back again: the marker has to follow him each time and not stay with the
    // robbery that took it last.
    for (float nearer : {10.0f, -10.0f, 10.0f}) {
        Stand(middle + way * nearer);
        Pass(1.5f);
        EXPECT_TRUE(objectiveOf(nearer > 0 ? station : bets)) << "the one marker is with the nearest";
    }
    // Beyond the station, away from the other two. They are left by this, while he is still close
    // enough to the station for its robbery to go on.
    Stand(station.places.centre + way * 60.0f);
    Pass(1.5f);
    ASSERT_FALSE(bets.heistAvailable || watches.heistAvailable) << "left";
    ASSERT_TRUE(station.heistRunning);
    EXPECT_TRUE(objectiveOf(station));
    EXPECT_TRUE(Singleplayer::Instance->robberyActive);
    Stand(station.places.centre + way * 130.0f);
    Pass(1.5f);
    EXPECT_FALSE(GameManager::Instance->playerObjective->objectiveOwner);
    // This state is shared by all robberies. It had to outlast the end of the first two and may be
    // cleared only with the last one.
    EXPECT_FALSE(Singleplayer::Instance->robberyActive);
    EXPECT_TRUE(Singleplayer::Instance->sendReinforcement) << "patrols come again";
}

TEST_F(RobberiesTest, ATeammateGoesOnWithTheRobbery) {
    BusinessRobbery &bank = Robbery(business::CentralBank);
    // Appearing anew gives him his crew, without which nobody could take over when he falls.
    content::Appear(fingers, bank.places.centre + Vec3(0, 1, 40), Zero); // with his crew
    Pass(1);
    GetAtTheMoney(bank);
    const float stolen = bank.totalCashStolen;
    GameManager::Instance->playerCharacterInfo->health->TakeDamage(2000, Zero, nullptr, true);
    Pass(3);
    fingers.Tap("Take control");
    Pass(2);
    // The rest needs both: the robbery must have outlived him, and the player must be in a living
    // body again.
    ASSERT_TRUE(bank.heistRunning && GameManager::Instance->playerCharacterInfo->IsAlive());
    Stand(bank.places.centre);
    PlayerPosition::Instance->SetPlayerPosition(bank.places.collectTrigger.centre, false, false);
    Pass(2);
    // More than 500 on top of what the first man took, so the new one carries on with the same
    // bag.
    EXPECT_GT(bank.totalCashStolen, stolen + 500);
    Stand(bank.places.centre + Vec3(0, 0, 130));
    Pass(1.5f);
    // Both are read after he has left and before the police give up, as the money is paid only
    // then.
    const int share = StatsUI::Instance->GetHeistMoney(), before = PlayerData::Instance->GetPlayerMoney();
    EXPECT_GT(share, 100);
    Escape();
    EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(), before + share);
}

TEST_F(RobberiesTest, TheDeadTakeNothingOutOfTheCases) {
    BusinessRobbery &watches = Robbery(business::WatchShop);
    content::Appear(fingers, watches.places.centre + Vec3(0, 1, 40), Zero); // with his crew
    Pass(1);
    GetAtTheMoney(watches);
    const float stolen = watches.totalCashStolen;
    // Shows first that the button works for the living. Otherwise the exception at the end could
    // come from a button that was never there.
    fingers.Tap("Objective button");
    EXPECT_GT(watches.totalCashStolen, stolen);
    GameManager::Instance->playerCharacterInfo->health->TakeDamage(2000, Zero, nullptr, true);
    Pass(0.2f);
    // Tapping throws when there is nothing to tap, so the exception means that the button has
    // gone.
    EXPECT_THROW(fingers.Tap("Objective button"), std::runtime_error);
}

/// Who changes sides in the middle of it finds the place whole, also where cops have no mission.
TEST_F(RobberiesTest, ACopFindsDoorsOpenAndGlassWhole) {
    auto &shop = Robbery<RobberWatchShop>(business::WatchShop);
    shop.cases.jewelleryData[0].destroyed = true;
    // The shop is cast to the common type because a braced list needs elements of one type.
    for (BusinessRobbery *robbery : {static_cast<BusinessRobbery *>(&shop), &Robbery(8)}) {
        Stand(robbery->places.centre + Vec3(0, 0, 40));
        Pass(1);
        robbery->StartHeist();
        // First the end and then the removal, the order in which the door has to come out
        // unlocked.
        robbery->ForceEndHeist();
        robbery->RemoveHeist();
        ASSERT_TRUE(robbery->doors[0]);
        EXPECT_FALSE(robbery->doors[0]->isLocked) << robbery->heistId;
    }
    EXPECT_FALSE(shop.cases.jewelleryData[0].destroyed);
}

/// A customer without a weapon who goes where he has no business: behind the counter, or out by the back.
TEST_F(RobberiesTest, WhoGoesBehindTheCounterRobsTheShop) {
    constexpr float Touchable = 1.5f; // seconds after a jump
    // The bet center and the two shops are entered from the back through their second trigger, the
    // two petrol stations by opening their second door.
    for (int business : {business::BetCenter, business::JewelryStore, business::WatchShop, business::GasStation,
             business::SecondGasStation}) {
        BusinessRobbery &shop = Robbery(business);
        Stand(shop.places.centre + Vec3(0, 0, 40));
        Pass(1);
        // Just inside the front door is where customers belong. The robbery must not start here,
        // or the later check would prove nothing.
        Stand(content::FrontDoor(business).inside.position - Up);
        Pass(Touchable);
        EXPECT_FALSE(shop.heistRunning) << business;
        if (!business::IsGasStation(business)) {
            Stand(shop.places.centre + Vec3(0, 0, 40)); // in by the back door
            Pass(Touchable);
            Stand(shop.places.heistTrigger2.centre);
        } else {
            shop.doors[1]->FastOpen();
        }
        Pass(Touchable);
        EXPECT_TRUE(shop.heistRunning) << business;
        Stand(shop.places.centre + Vec3(0, 0, 40));
        Player3RDCharacter &mate = *SinglePlayerCharacters::Instance->playerCharacters.at(1);
        // An armed teammate is left in the trigger on purpose. With him still inside, the robbery
        // must end and not start again at once.
        mate.Object().SetPosition(shop.places.heistTrigger.centre); // he is not out yet
        mate.SelectWeapon(weapon::MicroSmg);
        Pass(Touchable);
        Escape();
        Pass(0.5f);
        EXPECT_FALSE(shop.heistRunning) << business;
    }
}

TEST_F(RobberiesTest, AnArmedClerkStandsUpToFight) {
    BusinessRobbery &station = Robbery(business::GasStation);
    Stand(station.places.centre + Vec3(0, 0, 20));
    Pass(1);
    station.StartHeist();
    ASSERT_TRUE(station.worker);
    EXPECT_EQ(station.worker->characterInfo->animations->currentOtherAnimation, OtherAnimation::None);

    ActorsManager &actors = *ActorsManager::Instance;
    // Kept apart from the robbery's own reference, which is emptied when the clerk is streamed
    // out.
    const Ref<AICharacter> clerk = station.worker;
    actors.StreamOutActor(*clerk, true);
    EXPECT_FALSE(station.worker) << "who ran away does not stand there again before it is over";
    // Exactly once: without an entry his body would be lost, and with two it could be given out
    // twice.
    EXPECT_EQ(std::count(actors.freeActors.begin(), actors.freeActors.end(), clerk), 1) << "his body serves others";
    station.ForceEndHeist();
    // A clerk comes back only after the robbery is over and the business opens again.
    station.MakeHeistAvailable();
    ASSERT_TRUE(station.worker);

    // A reference to the living list, so the check after the new life sees its present content.
    const std::vector<Ref<CharacterInfo>> &enemies = SinglePlayerCharacters::Instance->playerEnemies;
    // The player is named as the one who did it, and the damage is small enough to leave the clerk
    // able to fight.
    station.worker->characterInfo->health->TakeDamage(5, Zero, GameManager::Instance->playerCharacterInfo.Get(), true);
    EXPECT_EQ(std::ranges::count(enemies, station.worker->characterInfo), 1) << "hit from the street, he fights";
    content::Appear(fingers, station.places.centre + Vec3(0, 1, 40), Zero);
    EXPECT_TRUE(enemies.empty()) << "the crew hunts the enemies of the last life";
}

TEST_F(RobberiesTest, AnEscapeIsGraded) {
    struct Case {
        // What was taken, what there was, how many teammates were lost, and the stars this earns.
        // Half of 60000 makes the second star: 29999 gives one and 30000 gives two. Losing one or
        // two teammates costs one star alike, so 10 dollars with one lost gives none.
        int business, stolen, all, lostBy, stars;
        const char *remark;
    };
    const char *smooth = "Everything went smoothly! You robbed them of everything!",
               *rushed = "You rushed and left money behind!", *one = "You left a teammate behind and lost some money!",
               *more = "You left your teammates behind and lost some money!";
    for (const Case &one :
        {Case{business::CentralBank, 29999, 60000, 0, 1, rushed},
            Case{business::CentralBank, 30000, 60000, 0, 2, rushed},
            Case{business::CentralBank, 60000, 60000, 1, 2, one}, Case{business::CentralBank, 60000, 60000, 2, 2, more},
            Case{business::CentralBank, 10, 60000, 1, 0, one}, Case{business::CentralBank, 60000, 60000, 0, 3, smooth},
            Case{business::BetCenter, 25000, 25000, 0, 2, smooth},
            Case{business::BetCenter, 24999, 25000, 0, 1, rushed}, Case{business::StationA, 75000, 75000, 0, 3, smooth},
            Case{business::GasStation, 2000, 700, 0, 0, rushed}}) {
        BusinessRobbery &robbery = Robbery(one.business);
        Stand(robbery.places.centre + Vec3(0, 0, 40));
        robbery.StartHeist();
        // Set by hand after the start, so that the grading can be checked at exact limits without
        // playing for the sums.
        robbery.totalCashStolen = static_cast<float>(one.stolen);
        robbery.totalCashAvailable = one.all;
        for (int i = 0; i < one.lostBy; ++i)
            robbery.loot.teamCashLost[static_cast<std::size_t>(i)] = 500;
        PlayerController::Instance->current3RDCharacter->teammateAI->heistMoney = 100;
        // The result is kept only if it is better, and it is read here because the escape changes
        // it. In the fifth row of the table the bank earns nothing but keeps the two stars from
        // before.
        const int best = std::max(robbery.heistComplete, one.stars);
        Escape();
        const GrandHeistBoxInfo &box = WinScreenUI::Instance->grandHeists.at(0);
        const std::string which = fmt::format("{}: {} of {}, {} lost", one.business, one.stolen, one.all, one.lostBy);
        EXPECT_NE(box.extraInfo->Text().find(one.remark), std::string::npos) << which << ": " << box.extraInfo->Text();
        // Each star fills a third of the picture: two stars give 0.66.
        EXPECT_NEAR(box.starsFull->fill, 0.33f * static_cast<float>(one.stars), 0.01f) << which;
        EXPECT_EQ(robbery.heistComplete, best) << which;
        EXPECT_EQ(PlayerData::Instance->GetHeistStatus(Number(Team::Robbers), one.business), best) << which;
        EXPECT_TRUE(robbery.heistAvailable) << which;
        // Closed before the next row, which again expects its own robbery in the first box.
        WinScreenUI::Instance->Hide();
    }
}

TEST_F(RobberiesTest, TheWinScreenCountsToTheLastDollar) {
    WinScreenUI &win = *WinScreenUI::Instance;
    const auto height = [&] { return win.dialogRect->SizeDelta().y; };
    // Shows the sum, waits until the close button appears, and checks that the counting has
    // stopped at exactly this sum.
    const auto celebrate = [&](int money) {
        win.Show("Robbery Complete", "You are richer!", money);
        fingers.WaitUntil("the end of the celebration", 30, [&] { return win.closeButton->IsActive(); });
        EXPECT_EQ(win.moneyText->Text(), "+$" + std::to_string(money));
        // Only a list that is taller than its window scrolls by itself. Its end is the height of
        // the content less the height of the window.
        if (win.heistsScrollContent->Size().y > win.heistsScroll->Size().y) {
            Pass(8);
            const float end = win.heistsScrollContent->AnchoredPosition().y;
            EXPECT_NEAR(end, win.heistsScrollContent->Size().y - win.heistsScroll->Size().y, 1) << "it shows itself";
            // Has to undo more than 20 units, which shows that the list does not hold on to its
            // end against the finger.
            fingers.Drag("Robberies", {0, -100}, 0.5f);
            EXPECT_LT(win.heistsScrollContent->AnchoredPosition().y, end - 20) << "a finger moves it back";
        }
        fingers.Tap("Close");
        EXPECT_FALSE(win.IsVisible());
    };
    for (const int house : {0, 1}) {
        HouseHeists::Instance->StartHouseHeist(house);
        HouseHeists::Instance->RecordHouseHeist(house, 300);
        const int share = StatsUI::Instance->GetHeistMoney();
        Escape();
        // The bracket after the number belongs to the match: without it a share of 30 would also
        // be found in 300.
        EXPECT_NE(win.houseHeist.extraInfo->Text().find(fmt::format("${}<", share)), std::string::npos)
            << "the second house shows the loot of the first, too: " << win.houseHeist.extraInfo->Text();
        win.Hide();
    }
    // Drops what the houses have left, so that the first height is that of a window without any
    // entries.
    win.Clear();
    celebrate(15);
    EXPECT_EQ(height(), 78);
    win.AddHouseHeistsComplete(1, 400);
    celebrate(4999);
    // The window grows with its entries: 78 without any, 117 after a house has been added, and 140
    // after two robberies as well.
    EXPECT_EQ(height(), 117);
    win.AddGrandHeistComplete("Bank", 1, 3, "");
    win.AddGrandHeistComplete("Casino", 3, 3, "");
    celebrate(10000);
    EXPECT_EQ(height(), 140);
}
