/*
 * Feeds the position queues of players and vehicles with records of chosen places and timestamps.
 * The tests check which records are taken, where the queue then stands, and how AdvancePosition
 * moves from the current record to the next. Both kinds share the helpers, since their queues
 * offer the same calls but differ in limits.
 */
#include "engine/time.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "support/world.h"

namespace game {

using engine::Vec3;

class PositionBuffersTest : public World {
protected:
    static PlayerPositionInfo At(float metres, float timestamp, int movementType = movement::Runs) {
        PlayerPositionInfo record;
        record.position = {metres, 0, 0};
        record.timestamp = timestamp;
        record.movementType = static_cast<std::uint8_t>(movementType);
        return record;
    }
    static VehiclePositionInfo CarAt(float metres, float timestamp, float speed = 10) {
        VehiclePositionInfo record;
        record.position = {metres, 0, 0};
        record.timestamp = timestamp;
        record.velocity = {speed, 0, 0};
        return record;
    }
    // Stamps the arrival time on a record that was taken, as the judgement of later ones depends
    // on how long ago that was. A refused record leaves the stamp of the newest one alone.
    template <class Owner, class Record> static bool Give(Owner &to, const Record &record) {
        const bool taken = to.AddPosition(record);
        if (taken) to.newestPosition().lastUpdate = engine::Time::Now();
        return taken;
    }
    /// Two places with nothing before them, `length` apart.
    static void Between(MPVehicleInfo &car, float length, float first, float second) {
        Give(car, CarAt(0, first));
        // Must stand between the two records: the first becomes the starting point and the second
        // lies ahead of it.
        car.ResetPositions(false);
        Give(car, CarAt(length, second));
    }

    MPPlayerData player;
    MPVehicleInfo car;
};

TEST_F(PositionBuffersTest, LateRecordsAreLeftOut) {
    struct Case {
        float after, timestamp;
        bool taken;
    };
    // Each case follows a record stamped 10.5. For players, after one second, 10 is late but 9.9
    // is far enough back to be taken; after six seconds 10 is taken too. For cars, 9.4 is far
    // enough back, and an equal stamp is refused after 0.5 seconds but taken after 1.5.
    constexpr Case players[] = {{1, 10, false}, {1, 9.9f, true}, {6, 10, true}, {1, 10.5f, false}, {1, 10.6f, true}},
                   cars[] = {{0.5f, 10, false}, {0.5f, 9.4f, true}, {0.5f, 10.5f, false}, {1.5f, 10.5f, true},
                       {0.5f, 10.6f, true}};
    const auto check = [](auto &&make, auto &&record, const auto &cases) {
        for (const Case &one : cases) {
            // A fresh owner for each case, so that no earlier record influences the answer.
            auto owner = make();
            Give(owner, record(0, 10.5f));
            Pass(one.after);
            EXPECT_EQ(owner.AddPosition(record(1, one.timestamp)), one.taken)
                << one.timestamp << " after " << one.after;
        }
    };
    check([] { return MPPlayerData(); }, [](float x, float time) { return At(x, time); }, players);
    check([] { return MPVehicleInfo(); }, [](float x, float time) { return CarAt(x, time); }, cars);
}

TEST_F(PositionBuffersTest, ATeleportIsTakenOnce) {
    Give(player, At(0, 10));
    EXPECT_TRUE(Give(player, At(50, 0.07f, movement::Idle | movement::Teleport)));
    EXPECT_EQ(player.newestPosition().timestamp, 10) << "it leaves the order of the others alone";
    // A teleport is known by its timestamp, not its place: 0.07 again is refused although it leads
    // elsewhere, while 0.08 counts as new.
    EXPECT_FALSE(Give(player, At(60, 0.07f, movement::Idle | movement::Teleport)));
    EXPECT_TRUE(Give(player, At(60, 0.08f, movement::Idle | movement::Teleport)));
}

TEST_F(PositionBuffersTest, AFullQueueKeepsItsPlace) {
    // Nothing advances the queues here, so adding records is all that brings both indexes to 19.
    for (int i = 1; i <= 25; i++) {
        Give(player, At(static_cast<float>(i), static_cast<float>(i)));
        Give(car, CarAt(static_cast<float>(i), static_cast<float>(i)));
    }
    EXPECT_EQ(player.currentPosIndex, 19);
    EXPECT_EQ(car.currentPosIndex, 19);
    EXPECT_EQ(player.newestPosition().position.x, 25);
    EXPECT_EQ(player.playerPositions[1].position.x, 18);
    EXPECT_EQ(car.vehiclePositions[1].position.x, 18);
}

TEST_F(PositionBuffersTest, WideGapsAreJumped) {
    Give(player, At(0, 1));
    player.ResetPositions();
    Give(player, At(6, 2));
    // Asked for only 0.3 of the way, it reports 1 and already stands at the far record, instead of
    // sliding across the 6 metres.
    EXPECT_EQ(player.AdvancePosition(0.3f, false), 1);
    EXPECT_TRUE(player.positionReached);
    EXPECT_EQ(player.currentPosition().position.x, 6);

    Between(car, 10.5f, 1, 2);
    EXPECT_EQ(car.AdvancePosition(0.3f, false), 1);
    EXPECT_EQ(car.currentPosition().position.x, 10.5f);
}

TEST_F(PositionBuffersTest, TheMoreRecordsWaitTheFasterOneWalks) {
    for (int i = 0; i <= 10; i++) {
        // Steps of 0.09 m in 0.06 s make 1.5 m/s. With ten records waiting ahead of the first, the
        // expected 2.25 is half as fast again.
        Give(player, At(0.09f * static_cast<float>(i), 1 + 0.06f * static_cast<float>(i), movement::Walks));
        if (i == 0) player.ResetPositions();
    }
    player.collectPositions = false;
    player.AdvancePosition(0.01f, false);
    EXPECT_NEAR(player.moveMaxSpeed, 2.25f, 1e-3f);
}

TEST_F(PositionBuffersTest, TimesBetweenVehicleRecordsAreMadeBelievable) {
    struct Case {
        float first, second, length, error;
    };
    // Gaps of 0.6 and 0.2 are kept, the latter across the turn of the clock: 655 - 654.9 + 0.1.
    // Gaps of 2 and 1.5 are too long and become 0.06, and 0.01 is raised to 0.03. The expected
    // error is 0.06 divided by the resulting length, such as 0.06 / 0.03 = 2.
    for (const Case &one : {Case{1, 1.6f, 0.6f, 0.1f}, Case{1, 3, 0.06f, 1}, Case{1, 1.01f, 0.03f, 2},
             Case{654.5f, 1, 0.06f, 1}, Case{654.9f, 0.1f, 0.2f, 0.3f}}) {
        car = MPVehicleInfo();
        Between(car, 1, one.first, one.second);
        car.AdvancePosition(0.1f, false);
        EXPECT_NEAR(car.posTimeLength, one.length, 1e-3f) << one.first << " to " << one.second;
        EXPECT_NEAR(car.posTimeError, one.error, 0.01f) << one.first << " to " << one.second;
    }
}

/// Steps of 0.02 s, and a place every third of them, as games send them.
TEST_F(PositionBuffersTest, WhoJogsIsNotLeftBehind) {
    constexpr float Speed = 5, Step = 0.02f;
    float shown = 0;
    for (int step = 0; step <= 200; step++) {
        const float now = Step * static_cast<float>(step);
        if (step % 3 == 0) Give(player, At(Speed * now, 1 + now, movement::Jogs));
        if (step == 0) player.ResetPositions();
        // Records are 0.06 s apart and a step lasts 0.02 s, so each step covers a third of the
        // way.
        float progress = player.AdvancePosition(1 / 3.0f, false);
        // Progress beyond 1 is carried over into the next pair of records. It stops once the
        // position is extrapolated, and 20 rounds are the limit.
        for (int i = 0; i < 20 && progress > 1 && player.positionExtrapolated == 0; i++)
            progress = player.AdvancePosition(progress - 1, true);
        const float from = player.currentPosition().position.x, to = player.nextPosition().position.x;
        shown = from + (to - from) * progress;
    }
    // After 200 steps, or 4 s, he is really at 20 m and must be shown beyond 17.5 m.
    EXPECT_GT(shown, Speed * (4 - 0.5f)) << "half a second late at most";
}

}
