/*
 * Plays the whole game against a server and bare clients in the same process, and checks what one
 * player sees of another and what the server learns of him. The fixture puts a robber in the game
 * and a second player on the same street, who is steered by orders such as Walk, Drive and SitIn.
 * A test gives orders through `other` or `server`, lets time pass with Pass, PassFrame or
 * WaitUntil, then reads the game's singletons or the server's own records. What goes over the line
 * needs that time to arrive, so a wait stands between such an order and its check.
 */
#include "content/whole_game.h"

#include "content/regulars.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_floating_nickname.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/multiplayer.h"
#include "multiplayer/protocol/social_messages.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "services/guest.h"
#include "services/office.h"
#include "services/records.h"
#include "services/seeds.h"
#include "ui/death_ui.h"
#include "ui/map_ui_manager.h"
#include "ui/multiplayer_ui.h"
#include "ui/player_info_dialog.h"
#include "ui/players_dialogs.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/vehicle_info.h"
#include "world/sky_manager.h"

using namespace game;

namespace {

/// A robber on a game server with another player on the street before him.
class OnlineGameTest : public WholeGame {
protected:
    // The order counts: the server has to listen before the game connects, the next spawn is set
    // before the lobby is passed, and the other player needs his number before Max() can look him
    // up. The last wait is for his body in this game, so a test may use Max().controlledCharacter
    // from its first line.
    void SetUp() override {
        server = &content::NewOnline<services::GameServer>("Game server");
        services::Sow(*server->records);
        PassFrame(); // it listens
        MPClient::Instance->ConnectToServer(
            "127.0.0.1", services::GameServer::Port, 24, 1, services::GameServer::Transport);
        WaitUntil([] { return Scenes::IsLoaded("MultiplayerOnly"); });
        // Five metres to the side of where the other one will stand, turned a quarter from the
        // street's heading.
        GameManager::Instance->SetNextSpawn(street.At(0, 5) + Up, {0, street.Heading() - 90, 0});
        content::Tour tour({});
        content::PassLobby(tour);
        other = &content::NewOnline<services::BareClient>("Other player");
        WaitUntil([&] { return other->number != 0; });
        other->Spawn(street.At(0), street.Heading());
        WaitUntil([&] { return Max().controlledCharacter && Max().controlledCharacter->Object().IsActive(); });
        Pass(1);
    }
    // Null as long as the client does not know the number or has not yet spawned a car for it. So
    // it serves as the condition of a WaitUntil, and may be dereferenced only after that wait.
    static VehicleInfo *Shown(int vehicle) {
        const auto known = MPClient::Instance->vehiclesList->GetVehicleInfo(vehicle);
        return known ? known->spawnedCar.Get() : nullptr;
    }
    /// A parked car that he was the last to drive: his game tells where it stands.
    int LeaveCar() {
        const int number = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
        WaitUntil([&] { return Shown(number); });
        Pass(1);
        // Getting in is what gives his game the authority over the car, and getting out again does
        // not hand it to anybody else here. The tests that call this rely on his game telling the
        // server where the car stands.
        PlayerController::Instance->PutPlayerInVehicle(&Shown(number)->Object(), 0);
        Pass(1);
        EXPECT_TRUE(MPClient::Instance->vehiclesList->GetVehicleInfo(number)->authority());
        PlayerController::Instance->RemoveFromVehicle(true);
        Pass(1);
        return number;
    }
    // Looks him up by number at each call. Tests call it anew instead of keeping the body, because
    // the body may go or be replaced when he leaves or spawns again.
    MPPlayerData &Max() { return MPClient::Instance->playersList->GetPlayerData(other->number); }

    /// The slowest and the fastest that `place` goes in two seconds, in metres a second, but for one jerk: two messages
    /// in a row may be lost.
    static std::pair<float, float> Speeds(const std::function<Vec3()> &place, float frame) {
        // One entry for each stretch of at least 0.1 s. With frames of 1/144 s, 15 of them make
        // 0.104 s, so two seconds give about 19 entries.
        std::vector<float> speeds;
        Vec3 before = place();
        float passed = 0;
        for (float time = 0; time < 2; time += frame) {
            PassFrame(frame);
            passed += frame;
            if (passed < 0.1f) continue; // frames shorter than a step of physics show nothing new
            // Divided by the time that really passed, not by 0.1, since the stretch ends on a
            // whole frame and is mostly a little longer.
            speeds.push_back(Distance(place(), before) / passed);
            before = place();
            passed = 0;
        }
        std::ranges::sort(speeds);
        // The second from either end: one outlier at the bottom and one at the top are dropped. A
        // second jerk of the same kind would show in the result.
        return {speeds[1], speeds[speeds.size() - 2]};
    }

    // Both are set in SetUp from references that NewOnline returns; the fixture does not delete
    // them.
    services::GameServer *server = nullptr;
    services::BareClient *other = nullptr;
    // Made together with the fixture, so SetUp can already use it. At takes metres along the
    // street and, as a second number, metres to the side.
    content::Stretch street = content::StretchNear({168, 4, 262});
};

}

TEST_F(OnlineGameTest, OthersAreSeenToWalkAndDriveSmoothlyOverABadLine) {
    // `loses` is a share of the messages: 0.05 is one in twenty, and 1 cuts the line altogether,
    // as a later test does.
    server->line.delay = 0.15f;
    server->line.varies = 0.08f;
    server->line.loses = 0.05f;
    const auto body = [&] { return Max().controlledCharacter->Position(); };
    // Once with coarse and once with fine frames, as movement that is smooth at one rate may
    // stutter at the other.
    for (const float frame : {1 / 30.0f, 1 / 144.0f}) {
        other->Walk({street.At(6), street.At(0)}, 1.5f);
        // Six metres at 1.5 m/s take 4 s. The measuring starts after 1.5 s and lasts 2 s, so it is
        // over before he comes to the next corner, where his speed along the line would drop.
        Pass(1.5f);
        const auto [slowest, fastest] = Speeds(body, frame);
        // The bounds lie half a metre a second to either side of the 1.5 that he walks: standing
        // still between messages breaks the lower one, leaping after them the upper one.
        EXPECT_GT(slowest, 1) << frame;
        EXPECT_LT(fastest, 2) << frame;
        WaitUntil([&] { return other->Arrived(); });
        // He has arrived in his own game, but the picture here lags behind by the delay of the
        // line, so it gets time to catch up.
        Pass(2);
        EXPECT_LT(Distance(body(), street.At(0)), 0.4f) << frame;
    }

    const int number = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    WaitUntil([&] {
        const auto car = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
        return car && car->spawnedCar;
    });
    Pass(1);
    VehicleInfo &car = *MPClient::Instance->vehiclesList->GetVehicleInfo(number)->spawnedCar;
    other->SitIn(number, 0);
    Pass(1);
    // Compares addresses: he has to sit in the very car that was spawned here for this number.
    EXPECT_EQ(Max().controlledCharacter->characterInfo->GetVehicle(), &car);
    const Vec3 from = car.Position();
    for (const float frame : {1 / 30.0f, 1 / 144.0f}) {
        other->Drive({from, from + street.along * 25.0f}, 6);
        // As with the walk, the window lies inside the drive: 25 m at 6 m/s take 4.2 s, and the
        // measuring ends after 3.5 s.
        Pass(1.5f);
        const auto [slowest, fastest] = Speeds([&] { return car.Position(); }, frame);
        EXPECT_GT(slowest, 3) << frame;
        EXPECT_LT(fastest, 8) << frame;
        WaitUntil([&] { return other->Arrived(); });
        Pass(2);
        EXPECT_LT(Distance(car.Position(), from + street.along * 25.0f), 0.5f) << frame;
    }

    other->Leave();
    WaitUntil([&] { return !Max().controlledCharacter; }); // who leaves is no longer seen
}

/// As games tell it: slowly at first.
TEST_F(OnlineGameTest, ACarThatDrivesOffIsSeenAtOnceAndARunnerWithoutNewsStands) {
    const int number = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    WaitUntil([&] {
        const auto car = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
        return car && car->spawnedCar;
    });
    Pass(1);
    VehicleInfo &car = *MPClient::Instance->vehiclesList->GetVehicleInfo(number)->spawnedCar;
    other->SitIn(number, 0);
    Pass(2);
    const Vec3 from = car.Position();
    // His speed grows by 3 m/s each second. After 1.5 s he has gone 3 * 1.5² / 2 = 3.4 m and after
    // 2.5 s 9.4 m, still short of the full 10 m/s. The checks ask for less, 1 m and 5 m, which
    // leaves room for the lag of the picture.
    other->gains = 3;
    other->Drive({from, from + street.along * 25.0f}, 10);
    Pass(1.5f); // 3.4 m
    EXPECT_GT(Distance(car.Position(), from), 1);
    Pass(1); // 9.4 m
    EXPECT_GT(Distance(car.Position(), from), 5);

    other->Spawn(street.At(-8, 3), street.Heading());
    const int ridden = server->AddVehicle(vehicle::Motorcycle, street.At(-8, 3), street.Heading());
    Pass(1);
    other->SitIn(ridden, 0);
    Pass(1);
    other->Drive({street.At(-8, 3), street.At(12, 3)}, 10);
    // The gain of 3 still holds, so he has gone about 13.5 m of the 20 by now, and 5 m are asked
    // for.
    Pass(3);
    const VehicleInfo &bike = *MPClient::Instance->vehiclesList->GetVehicleInfo(ridden)->spawnedCar;
    EXPECT_GT(Distance(bike.Position(), street.At(-8, 3)), 5);
    const SceneObject &rider = Max().controlledCharacter->Object();
    // Taken while the bike is under way. The first check keeps the rider near it, the second wants
    // ShownApart to give the same distance to within 5 cm.
    const float saddle = Distance(rider.Position(), bike.Position());
    EXPECT_LT(saddle, 1.5f) << "he fell off";
    EXPECT_NEAR(ShownApart(rider, bike.Object()), saddle, 0.05f);

    other->Spawn(street.At(0), street.Heading());
    Pass(2);
    // Without the gain he runs at his full speed from the start.
    other->gains = 0;
    other->Walk({street.At(30)}, 6);
    Pass(2);
    // He falls silent in the middle of his run: 30 m at 6 m/s take 5 s and only 2 have passed. So
    // the last news still has him running, and the game must stop him by itself within the 0.9 s
    // that follow.
    other->SetEnabled(false);
    Pass(0.9f);
    // Kept as the mark for the next checks: a second later he may not have drifted by more than
    // 0.1 m.
    const Vec3 stands = Max().controlledCharacter->Position();
    EXPECT_EQ(Max().controlledCharacter->characterInfo->animations->CurrentMovement(), MovementState::Idle);
    Pass(1);
    EXPECT_LT(Distance(Max().controlledCharacter->Position(), stands), 0.1f);
    Pass(1);
    // Puts the body 6 m under the street, as if it had fallen. Within half a second it has to be
    // back up, though no news of him comes in.
    Max().controlledCharacter->Object().SetPosition(stands - Up * 6.0f);
    Pass(0.5f);
    EXPECT_LT(Distance(Max().controlledCharacter->Position(), stands), 1) << "he fell before the ground was there";
    // Read anew, as the saloon was driven off from `from` earlier on. Only the height is compared
    // with `from` below.
    const Vec3 parked = car.Position();
    car.Object().SetPosition(parked - Up * 6.0f);
    Pass(0.5f);
    EXPECT_NEAR(car.Position().y, from.y, 1) << "it fell before the ground was there"; // it may lean on a kerb
    // A push of one metre along the street that the server never hears of. The car has to return
    // to where it was, not stay where this game has put it.
    car.Object().SetPosition(parked + street.along);
    Pass(2);
    EXPECT_LT(Distance(car.Position(), parked), 0.2f) << "somebody has pushed it in this game only";
}

/// Everybody sees it where his game says that it is.
TEST_F(OnlineGameTest, WhatOneHasDrivenStaysOnTheStreetWhenOneAwakesFarAway) {
    const int number = LeaveCar();
    const Vec3 parked = Shown(number)->Position();
    // Far more than he can bear: he has to die, so that RespawnNow can bring him back somewhere
    // else.
    GameManager::Instance->playerCharacterInfo->health->TakeDamage(500, Zero, nullptr, true);
    Pass(2);
    GameManager::Instance->SetNextSpawn({100, 4.2f, -160}, Zero);
    GameManager::Instance->RespawnNow();
    float lowest = parked.y;
    WaitUntil([&] {
        // The condition takes the samples too: it runs again and again until the player is ready,
        // so a car that sinks for a moment and comes back up is caught as well. Checking only at
        // the end would miss it.
        lowest = std::min(lowest, Shown(number)->Position().y);
        return GameManager::Instance->playerReady();
    });
    EXPECT_GT(lowest, parked.y - 0.1f);
}

TEST_F(OnlineGameTest, AfterABreakOfTheLineEverythingStandsWhereItDoes) {
    const int number = LeaveCar();
    // Nothing gets through from here on, so both moves below happen in this game alone. The server
    // can learn of them only by what is sent after the line is back.
    server->line.loses = 1;
    Shown(number)->Object().SetPosition(street.At(-12));
    PlayerPosition::Instance->SetPlayerPosition(street.At(2, 5), Zero, true, false);
    Pass(2);
    server->line.loses = 0;
    Pass(2);
    // The server's own records are read here, not what this game shows, since this game has had
    // the right places all along.
    EXPECT_LT(Distance(server->Find(MPClient::Instance->myPlayerId)->place.position, street.At(2, 5)), 1.5f);
    EXPECT_LT(Distance(server->vehicles.GetVehicleInfo(number)->newestPosition().position, street.At(-12)), 0.5f);
}

TEST_F(OnlineGameTest, WhoCameWhileACarWasDrivenSeesItWhereItStands) {
    const int number = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    WaitUntil([&] { return Shown(number); });
    other->SitIn(number, 0);
    Pass(1);
    // The streamer is kept in `others`, so it lives on while the client has none. It is put back
    // below before the two calls that act out a death and a new spawn, in this order.
    const Ref<MPCharactersStreamer> others = std::exchange(MPClient::Instance->charactersStreamer, nullptr);
    other->Drive({street.At(-8), street.At(4)}, 8); // while his city loads
    // The 12 m at a steady 8 m/s take 1.5 s, so the drive is long over when the streamer returns.
    // The car's place can then not come from a drive that is still going on.
    Pass(5);
    MPClient::Instance->charactersStreamer = others;
    Multiplayer::Instance->AfterPlayerDeath();
    Multiplayer::Instance->OnSpawned();
    Pass(1);
    EXPECT_LT(Distance(Shown(number)->Position(), street.At(4)), 1);
}

/// A parked car stays where it is for all: whoever wants to get in is to find it there.
TEST_F(OnlineGameTest, WhoWalksAgainstACarOrStandsOnItMovesNeither) {
    const int number = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    WaitUntil([&] { return Shown(number); });
    Pass(2);
    VehicleInfo &car = *Shown(number);
    const Vec3 parked = car.Position();
    constexpr float Beside = 1.1f;
    // Down one side of the car, round its end and back up the other side. The legs run from -5 to
    // -11, 3 m past the car's middle at -8 in either direction.
    other->Walk({street.At(-5, Beside), street.At(-11, Beside), street.At(-11, -Beside), street.At(-5, -Beside)});
    Pass(12);
    EXPECT_LT(Distance(car.Position(), parked), 0.05f);

    constexpr float Roof = 1.43f;
    // A third player at the wheel, so that the car which `other` stands on is somebody else's.
    auto &driver = content::NewOnline<services::BareClient>("Driver", [](auto &one) { one.name = "Ada"; });
    WaitUntil([&] { return driver.number != 0; });
    driver.Spawn(street.At(-8, 2), 0);
    Pass(1);
    driver.SitIn(number, 0);
    // One metre behind the middle of the roof; the walk below is just this metre.
    other->Spawn(parked + Up * Roof - street.along, 0);
    Pass(1);
    other->Walk({parked + Up * Roof});
    Pass(2);
    for (int look = 0; look < 120; look++) {
        PassFrame();
        // Looks at every frame, as sliding to and fro could end near the right place. The
        // assertion stops at the first slip, so one fault does not print 120 lines.
        ASSERT_LT(Distance(Max().controlledCharacter->Position(), parked + Up * Roof), 0.1f) << "he slides about";
    }
}

TEST_F(OnlineGameTest, WhoChangesHisLooksIsSeenAllTheTime) {
    // Returns a copy of the string, so `before` keeps the old looks when the character changes.
    const auto looks = [&] { return Max().controlledCharacter->characterInfo->dataString; };
    const std::string before = looks();
    const Vec3 there = other->Place();
    for (int change = 0; change < 8; change++) {
        // Two values take turns, so each of the eight spawns brings a real change of character at
        // the same place.
        other->character = change % 2 ? -5 : -4;
        other->Spawn(there, 0);
        for (int look = 0; look < 30; look++) {
            PassFrame();
            ASSERT_TRUE(Max().controlledCharacter && Max().controlledCharacter->Object().IsActive()) << change;
            // The ray starts a metre up and a metre in front of his place and runs 2 m through it.
            // The mask lets it meet nothing but the character layer, so a hit means that his body
            // can be shot, not only seen.
            ASSERT_TRUE(Physics::Ray(there + Up - street.along, street.along, 2, 1u << layer::Character))
                << "no shot hits";
        }
    }
    other->character = -3;
    other->Spawn(there, 0);
    Pass(4);
    EXPECT_NE(looks(), before);
    // For -3 the looks have to be those of the first default robber, and by the check before also
    // others than he began with.
    EXPECT_EQ(looks(), MPCharactersStreamer::Instance->defaultRobberCharacters.front());
    EXPECT_LT(Distance(Max().controlledCharacter->Position(), there), 0.1f);
}

TEST_F(OnlineGameTest, AStoppedClockShowsTheMinuteThatItWasSetTo) {
    services::Guest &founder = *server->Find(MPClient::Instance->myPlayerId);
    // Set on the server's record of him, and the order is handed to the office directly. What goes
    // over the line is only the outcome.
    founder.info.isAdmin = true;
    // All sixty are tried because an error of rounding would show at some minutes only, for
    // instance 16:28 where 16:29 was set.
    for (int minute = 0; minute < 60; minute++) {
        AdminCommandMessage order(AdminCommandMessage::TimeWeather);
        order.data.values = {16, minute, 0};
        founder.lastTime.clear(); // he waits in between
        server->office->OnOrder(founder, order);
        Pass(0.1f);
        int hours = 0, minutes = 0;
        SkyManager::Instance->GetTime(hours, minutes);
        EXPECT_EQ(std::pair(hours, minutes), std::pair(16, minute));
    }
}

TEST_F(OnlineGameTest, WhoIsAlwaysThereIsSeen) {
    content::InviteRegulars(*server->records);
    const MPPlayersList &players = *MPClient::Instance->playersList;
    Pass(3);
    int bodies = 0;
    // Numbers start at 1, so the last one is Count() itself.
    for (int number = 1; number <= players.Count(); number++)
        bodies += static_cast<bool>(MPClient::Instance->playersList->GetPlayerData(number).controlledCharacter);
    // The 1 is `other`. The player of this game has no such body and adds nothing.
    EXPECT_EQ(bodies, 1 + services::Steered);
}

/// The other one's game tells his place as it was before the blow.
TEST_F(OnlineGameTest, WhoRunsIntoAFriendsCarIsNotThrownBack) {
    const int mine = server->AddVehicle(vehicle::Saloon, street.At(-4), street.Heading()),
              his = server->AddVehicle(vehicle::Saloon, street.At(8), street.Heading());
    WaitUntil([&] { return Shown(mine) && Shown(his); });
    Pass(1);
    PlayerController::Instance->PutPlayerInVehicle(&Shown(mine)->Object(), 0);
    other->SitIn(his, 0);
    Pass(1);
    ASSERT_TRUE(MPClient::Instance->vehiclesList->GetVehicleInfo(mine)->authority());
    Pass(2);
    Body &car = *Shown(mine)->Get<Body>(), &friends = *Shown(his)->Get<Body>();
    // The speed along the street with its sign: below zero means that the car goes backwards.
    const auto speed = [&](const Body &body) { return glm::dot(body.Velocity(), street.along); };
    car.SetVelocity(street.along * 11.0f);
    // Waits for the blow itself: the friend's car stood still, so more than 4 m/s can only come
    // from being hit.
    WaitUntil([&] { return speed(friends) > 4; });
    Pass(0.3f);
    // His game starts from the place where his car stood before the blow, so its news contradicts
    // what this game has just worked out.
    other->Drive({street.At(8), street.At(16)}, 4);
    float slowest = 11;
    for (float time = 0; time < 2; time += 1 / 30.0f) {
        PassFrame();
        slowest = std::min(slowest, speed(car));
    }
    // Rolling back a little is allowed, up to 1 m/s. Being pushed away by a car that is set back
    // to its old place would be much faster.
    EXPECT_GT(slowest, -1);
    WaitUntil([&] { return other->Arrived(); });
    Pass(3);
    EXPECT_LT(Distance(Shown(his)->Position(), street.At(16)), 1) << "it is back where he drives it";
}

/// In his own game it stood elsewhere, or he has squeezed past.
TEST_F(OnlineGameTest, AParkedCarKeepsNobodysCarFromItsPlace) {
    const int his = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    // Stands across the street, right on the spot where the drive below ends.
    server->AddVehicle(vehicle::FireEngine, street.At(-18), street.Heading() + 90);
    WaitUntil([&] { return Shown(his); });
    other->SitIn(his, 0);
    Pass(1);
    other->Drive({street.At(-8), street.At(-18, 0.5f)}, 4);
    WaitUntil([&] { return other->Arrived(); });
    Pass(1);
    // His car has to be shown inside the fire engine's place, as his own game has it there.
    EXPECT_LT(Distance(Shown(his)->Position(), street.At(-18, 0.5f)), 0.5f);
}

TEST_F(OnlineGameTest, TalkDeathsAndMapLeaveEachOtherRoom) {
    const MultiplayerUI &screen = *MultiplayerUI::Instance;
    const auto boxOf = [](const SceneObject &object) {
        const UiRect &rect = *object.Get<UiRect>();
        return std::pair(rect.ToScreen(rect.LocalLow()), rect.ToScreen(rect.LocalLow() + rect.Size()));
    };
    const auto meet = [&](const SceneObject &one, const SceneObject &two) {
        const auto [lowA, highA] = boxOf(one);
        const auto [lowB, highB] = boxOf(two);
        // Two boxes meet only if they overlap on both axes. Edges that just touch do not count:
        // boxes from 0 to 100 and from 100 to 200 are apart.
        return lowA.x < highB.x && lowB.x < highA.x && lowA.y < highB.y && lowB.y < highA.y;
    };
    const Vec2 before{App::ScreenWidth(), App::ScreenHeight()};
    // Three shapes of the same height: 16:9, a longer one and 4:3, where the width is scarcest.
    for (const auto &[wide, high] : {std::pair(1280, 720), {1600, 720}, {960, 720}}) {
        SCOPED_TRACE(wide);
        App::SetScreenSize(wide, high);
        other->Say("is anybody near the bank? we need two more with drills, and one who drives us off");
        for (int i = 0; i < 5; i++)
            Tell(&MultiplayerUI::AddDeathMessage, other->number, 2, MPClient::Instance->myPlayerId);
        Pass(2.1f);
        const SceneObject &map = MapUIManager::Instance->miniMapMask->Object();
        const auto lines = screen.chat.chatLines->AllBelow<ChatLine>(false);
        // Without any lines the loops below would check nothing and pass.
        ASSERT_FALSE(lines.empty());
        for (const ChatLine *line : lines)
            EXPECT_FALSE(meet(line->Object(), map));
        EXPECT_FALSE(meet(screen.chat.chatButton->Object(), map));
        for (const DeathMessageInfo &death : screen.deathMessages)
            for (const ChatLine *line : lines)
                EXPECT_FALSE(meet(death.text->Object(), line->Object()));
        Tell(&MultiplayerUI::ChatButtonPressed, static_cast<int>(MultiplayerUI::Public));
        Pass(0.1f);
        for (const DeathMessageInfo &death : screen.deathMessages)
            EXPECT_FALSE(meet(death.text->Object(), *screen.chat.fullChatLines)) << "somebody is shot while he writes";
        Tell(&MultiplayerUI::ChatButtonPressed, static_cast<int>(MultiplayerUI::Public));
    }
    App::SetScreenSize(static_cast<int>(before.x), static_cast<int>(before.y));
}

TEST_F(OnlineGameTest, TheGaugeShowsTheFuelOfOnesOwnCar) {
    const auto shown = [](int number) {
        const auto car = MPClient::Instance->vehiclesList->GetVehicleInfo(number);
        return car ? car->spawnedCar.Get() : nullptr;
    };
    const int mine = server->AddVehicle(vehicle::Saloon, street.At(4, 5), street.Heading()),
              his = server->AddVehicle(vehicle::Saloon, street.At(-8), street.Heading());
    WaitUntil([&] { return shown(mine) && shown(his); });
    Pass(1);
    PlayerController::Instance->PutPlayerInVehicle(&shown(mine)->Object(), 0);
    Pass(1);
    const VehicleFuelUI &gauge = *VehicleFuelUI::Instance;
    EXPECT_TRUE(gauge.carFuelValImage->IsEnabled());
    EXPECT_NEAR(gauge.lastFuel, 60, 1);
    // Far from the 60 of his own car, so a gauge that follows the wrong car cannot pass by chance.
    server->vehicles.GetVehicleInfo(his)->SetFuel(10);
    other->SitIn(his, 0);
    Pass(1);
    EXPECT_NEAR(shown(his)->GetFuel(), 10, 1);
    EXPECT_NEAR(gauge.lastFuel, 60, 1);

    content::Tour fingers({});
    fingers.Tap("Leave vehicle");
    Pass(2);
    EXPECT_NO_THROW(fingers.Tap("Enter vehicle")) << "a car that one has left cannot be entered again";
}

TEST_F(OnlineGameTest, FriendsBearAMark) {
    // The team of the other one is not touched: he stays a robber, so the mark has to go when the
    // player here turns cop.
    const MPFloatingNickname &tag = *Max().controlledCharacter->floatingName;
    for (const Team mine : {Team::Robbers, Team::Cops}) {
        GameManager::Instance->playerTeam = mine;
        Pass(0.1f);
        EXPECT_EQ(tag.friendMark->IsActive(), mine == Team::Robbers);
    }
}

TEST_F(OnlineGameTest, NamesOfPeopleWhoStandInOneLineCanAllBeRead) {
    // His own tag must not stand among those that are made here.
    other->Leave();
    Pass(1);
    const MultiplayerUI &screen = *MultiplayerUI::Instance;
    Camera &eye = *PlayerController::Instance->UICamera;
    std::vector<MPFloatingNickname *> tags;
    for (int i = 0; i < 8; i++) {
        MPFloatingNickname &tag = *screen.nameTag.Copy(&screen.Object()).Get<MPFloatingNickname>();
        // These tags belong to no character, so the camera and the canvas that they reckon with
        // are given by hand.
        tag.uiCamera = eye;
        tag.canvasRect = screen.myCanvas->Get<UiRect>();
        tag.UpdateNameTag(i % 2 ? "Max" : "[CREW] Maximilian");
        tags.push_back(&tag);
    }
    // UpdatePosition is called in each frame for every tag, as for living players, and the tags
    // get two seconds to move apart.
    for (float time = 0; time < 2; time += Time::Delta()) {
        for (std::size_t i = 0; i < tags.size(); i++)
            tags[i]->UpdatePosition(
                eye.Position() + eye.Object().ForwardAxis() * (5 + 0.4f * static_cast<float>(i)), Up, true, false);
        PassFrame();
    }
    std::vector<float> heights;
    // The height is the sum of both offsets, that of the tag and that of its contents within it.
    for (const MPFloatingNickname *tag : tags)
        heights.push_back(tag->myRect->AnchoredPosition().y + tag->contents->AnchoredPosition().y);
    std::ranges::sort(heights);
    for (std::size_t i = 1; i < heights.size(); i++)
        EXPECT_GT(heights[i] - heights[i - 1], 22) << "a name and two bars take as much";
    // With eight tags the seven gaps take at least 154 units. The heights count from the middle of
    // the canvas, so half its size is the upper edge.
    EXPECT_LT(heights.back() + 22, screen.myCanvas->Size().y / 2) << "it leaves the screen";
}

TEST_F(OnlineGameTest, TheRulesSayWhomOneMayHit) {
    MPClient &client = *MPClient::Instance;
    Multiplayer &rules = *Multiplayer::Instance;
    struct Case {
        const char *what;
        Team mine, his;
        DeathmatchType type;
        int wanted; // he when I am a cop, else I
        Vec3 place; // his
        bool may;
    };
    // The local name hides the member of the fixture, hence `this->`.
    const Vec3 street = this->street.At(0), station{-205, 4, 312};
    client.serverInfo.heistsMode = HeistsMode::Disabled; // or this street may be high-risk ground
    for (const Case &one : {Case{"a cop", Team::Cops, Team::Cops, DeathmatchType::TeamDeathmatch, 0, street, false},
             {"a civilian", Team::Cops, Team::Robbers, DeathmatchType::TeamDeathmatch, 0, street, false},
             {"a wanted robber", Team::Cops, Team::Robbers, DeathmatchType::TeamDeathmatch, 3, street, true},
             {"a fellow", Team::Robbers, Team::Robbers, DeathmatchType::TeamDeathmatch, 0, street, true},
             {"a cop in the street", Team::Robbers, Team::Cops, DeathmatchType::TeamDeathmatch, 0, street, false},
             {"a cop when wanted", Team::Robbers, Team::Cops, DeathmatchType::TeamDeathmatch, 9, street, true},
             {"a cop at home", Team::Robbers, Team::Cops, DeathmatchType::TeamDeathmatch, 9, station, false},
             {"anybody", Team::Cops, Team::Cops, DeathmatchType::FreeForAll, 0, street, true},
             {"nobody", Team::Robbers, Team::Cops, DeathmatchType::NoKilling, 9, street, false}}) {
        client.serverInfo.deathmatchType = one.type;
        GameManager::Instance->playerTeam = one.mine;
        Max().mpPlayerInfo->playerTeam = Number(one.his);
        // Both get the number, so the table need not say whose it is. No time passes in this loop,
        // so the values set by hand stand until the checks have read them.
        Max().wanted = rules.wantedTimeLeft = one.wanted;
        Max().currentPosition().position = one.place;
        EXPECT_EQ(rules.CanDamagePlayer(other->number), one.may) << one.what;
        if (one.mine == Team::Cops && one.type == DeathmatchType::TeamDeathmatch) {
            // The three cases with a cop in a team match also serve here: the other cop and the
            // wanted robber are on the map, the civilian is not. The std::string makes it a
            // comparison of text, not of pointers.
            EXPECT_EQ(client.IsShownOnBigMap(other->number), one.what != std::string("a civilian"))
                << "from far away a cop sees " << one.what;
            // Cleared first, or a warning left over from the case before would be taken for a new
            // one.
            DeathUI::Instance->HideShootingWarning();
            rules.CanHandcuffPlayer(other->number);
            // The result of the call is not looked at, only its side effect: the warning appears
            // just when he may not be hit.
            EXPECT_EQ(DeathUI::Instance->shootingWarningText->IsEnabled(), !one.may)
                << "why no handcuffs for " << one.what;
        }
    }

    PlayerInfoDialog &information = *PlayersDialogs::Instance->playerInfoDialog;
    information.Show(other->number);
    information.clanOptions.kickReason->Set("He is never here");
    information.Hide(0);
    // The same player again: the dialog is one object that is used over and over, so Show has to
    // clear what was typed before.
    information.Show(other->number);
    EXPECT_EQ(information.clanOptions.kickReason->Text(), "") << "the last one's reason stands there";
}

TEST_F(OnlineGameTest, WhoIsFollowedOnTheMapIsLetGoByTheSameKey) {
    PlayersDialogs &dialogs = *PlayersDialogs::Instance;
    // The first press starts the chase, the second ends it; -1 stands for nobody.
    for (const int followed : {other->number, -1}) {
        dialogs.ShowPlayerInfoDialog(other->number);
        dialogs.playerInfoDialog->ChaseButtonPressed();
        EXPECT_EQ(MapUIManager::Instance->GetChaseOwnerId(), followed);
    }
}

TEST_F(OnlineGameTest, WhoStandsStillSendsNothing) {
    constexpr int Positions = 6;
    int sent = 0;
    // Counts only the messages whose first byte is the kind for positions; all others add 0.
    server->overhears = [&](std::span<const std::uint8_t> bytes) { sent += bytes[0] == Positions; };
    // Leaves only the player of this game to be overheard.
    other->Leave();
    Pass(13); // it is repeated, or a break of the line would swallow it
    // Starts afresh after the repeats have run out, so the two seconds that follow count by
    // themselves.
    sent = 0;
    Pass(2);
    EXPECT_EQ(sent, 0);
    const Vec3 there = street.At(20, 5) + Up;
    PlayerPosition::Instance->SetPlayerPosition(there, Zero, false, false);
    Pass(1);
    // One move is told more than five times within a second, and the silence has to return after
    // the next 12 s.
    EXPECT_GT(sent, 5);
    EXPECT_LT(Distance(server->Find(MPClient::Instance->myPlayerId)->place.position, there), 2);
    Pass(12);
    sent = 0;
    Pass(2);
    EXPECT_EQ(sent, 0);
}
