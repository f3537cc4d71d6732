/*
 * Checks the holiday extras: seasonal props on the map, firework shows for sale, the candy hunt,
 * the haunted rooms and a ghost. A shared fixture supplies the player's data, a controller that
 * holds the game mode and a sleeping game manager; the fireworks and candy fixtures build their
 * own scenes on top of it. Visitors are tagged balls that set off trigger volumes, and the
 * player's money shows whether a purchase or a find has counted. Much depends on timing, so the
 * waits in a test add up and are chosen to fall between two events.
 */
#include "appearance/preview_generator.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/settings.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "player/game_manager.h"
#include "support/world.h"
#include "world/christmas.h"
#include "world/fireworks.h"
#include "world/halloween_candy.h"
#include "world/halloween_decorations.h"
#include "world/map_streamer.h"

using namespace game;

class SeasonsTest : public World {
protected:
    SeasonsTest() {
        data = &SceneObject::New("data").Add<PlayerData>();
        SceneObject::New("colours").Add<GameColors>();
        controller = &SceneObject::New("controller").Add<GameController>([](GameController &game) {
            game.isSingleplayer = true;
            // Disabled, so that it holds the game mode for others to read without running itself.
            game.SetEnabled(false);
        });
        SceneObject &asleep = SceneObject::New("asleep");
        // The object sleeps, so the manager can be found without starting up, and its Instance is
        // set by hand.
        asleep.SetActive(false);
        GameManager::Instance = &asleep.Add<GameManager>();
        // Christmas is on for these tests; the one that needs it off writes 0 itself.
        Settings::SetInt("ChristmasDecorations", 1);
    }
    static SceneObject &Visitor(const char *tag, Vec3 where) {
        SceneObject &visitor = SceneObject::New("visitor");
        visitor.SetTag(tag);
        visitor.SetPosition(where);
        visitor.Add<SphereCollider>().SetRadius(0.4f);
        return visitor;
    }

    PlayerData *data = nullptr;
    GameController *controller = nullptr;
};

// Halloween takes numbers 3 and 5 and Christmas 8 and 9 out of the same list, which leaves 0, 1,
// 2, 4, 6 and 7. Both must find their props by identity: after the first removal the old indexes
// no longer fit.
TEST_F(SeasonsTest, ABlockLosesTheThingsOfHolidaysThatAreNotOn) {
    Settings::SetInt("ChristmasDecorations", 0);
    SceneObject &block = SceneObject::New("block");
    MapStreamerProps &props = block.Add<MapStreamerProps>();
    std::vector<Ref<MapStreamerProp>> all;
    for (int i = 0; i < 10; ++i)
        all.emplace_back(block.AddChild("prop").Add<MapStreamerProp>());
    props.props = all;
    HalloweenMapUpdate &halloween = SceneObject::New("halloween").Add<HalloweenMapUpdate>();
    halloween.blockProps = props;
    halloween.halloweenProps = {all[3], all[5]};
    ChristmasMapUpdate &christmas = SceneObject::New("christmas").Add<ChristmasMapUpdate>();
    christmas.blockProps = props;
    christmas.christmasProps = {all[8], all[9]};
    PassFrame();
    ASSERT_EQ(props.props.size(), 6u);
    EXPECT_EQ(props.props[3], all[4]);
    EXPECT_EQ(props.props.back(), all[7]);
    EXPECT_FALSE(halloween.Object().IsActive());
}

// Fireworks

class FireworksTest : public SeasonsTest {
protected:
    FireworksTest() {
        SceneObject::New("groups").Add<FireworksGroups>();
        SceneObject &object = SceneObject::New("show");
        const Template sound("sound", [](SceneObject &source) { source.Add<SoundSource>(); });
        show = &object.Add<FireworksGroup>([&](FireworksGroup &group) {
            group.id = 2;
            group.shootSoundTemplate = group.explosionSoundTemplate = sound;
            group.SetEnabled(false);
        });
        // Each burns for one second, so the three are alight from 0.5 to 1.5, from 2 to 3 and from
        // 4 to 5 seconds after the start. The patterns expected from Burning follow from these
        // times.
        for (float delay : {0.5f, 2.0f, 4.0f}) {
            SceneObject &firework = object.AddChild("firework");
            firework.SetActive(false);
            firework.Add<Particles>([](Particles &rockets) {
                rockets.loop = false;
                rockets.rate = 0;
                // One burst of a single particle and no steady rate: each system sends up one
                // rocket, which lets a test count the sounds.
                rockets.firstBurst = 1;
                rockets.duration = 0.1f;
            });
            FireworksParticleSystem &one = firework.Add<FireworksParticleSystem>();
            one.particleSystem = firework.Get<Particles>();
            one.startDelayTime = delay;
            one.totalDurationTime = 1;
            show->fireworks.emplace_back(one);
        }
        area = &SceneObject::New("shop").Add<FloatingFireworksShopArea>();
        area->fireworks = *show;
        area->floatingLocation = area->Object();
        PassFrame();
    }
    // One character for each firework in order, a star while it burns and a dot while it is dark:
    // \".*.\" means the second alone.
    std::string Burning() const {
        std::string which;
        for (const auto &firework : show->fireworks)
            which += firework->Object().IsActive() ? '*' : '.';
        return which;
    }
    FireworksGroup *show = nullptr;
    FloatingFireworksShopArea *area = nullptr;
};

TEST_F(FireworksTest, AShowRunsToItsEndEveryTimeItIsBought) {
    EXPECT_EQ(FireworksGroups::Instance->Item(2), show);
    EXPECT_EQ(FireworksGroups::Instance->Item(1), nullptr);
    EXPECT_EQ(FireworksGroups::Instance->Item(300), nullptr);
    // Brings the money to exactly 20000. A show costs 10000 and pressing again while it runs costs
    // nothing, so two rounds leave 10000 and then 0, and the third attempt fails.
    data->GivePlayerMoney(20000 - data->GetPlayerMoney());
    for (int left : {10000, 0}) {
        area->OnBuyPressed();
        area->OnBuyPressed(); // it runs already
        EXPECT_EQ(data->GetPlayerMoney(), left);
        // The waits add up to 0.3, 0.8, 2.3 and 6.3 seconds: before the first rocket, during the
        // first, during the second and after the end.
        Pass(0.3f);
        EXPECT_EQ(Burning(), "...");
        Pass(0.5f);
        EXPECT_EQ(Burning(), "*..");
        Pass(1.5f);
        EXPECT_EQ(Burning(), ".*.");
        Pass(4);
        EXPECT_FALSE(show->Started());
    }
    area->OnBuyPressed();
    EXPECT_FALSE(show->Started()) << "without money";
}

TEST_F(FireworksTest, WhoComesLateSeesTheRest) {
    // Begun three seconds ago, the show is at 3.5 after the first wait, in the gap between the
    // second and the third, and at 4.2 after the next. What was missed is not made up for.
    show->StartFireworks(Time::Now() - 3);
    Pass(0.5f);
    EXPECT_EQ(Burning(), "...");
    EXPECT_TRUE(show->Started());
    Pass(0.7f);
    EXPECT_EQ(Burning(), "..*");
}

TEST_F(FireworksTest, EveryRocketIsHeardWhereFramesAreUneven) {
    for (const auto &firework : show->fireworks) {
        firework->audioShot = firework->audioExplosion = {std::make_shared<SoundClip>(std::vector<std::int16_t>(100))};
        // Far longer than the test, so that no source is cleared away before it is counted.
        firework->shootDisposeTimer = firework->explosionDisposeTimer = 100;
    }
    show->StartFireworks(Time::Now());
    // Every third frame is 4 ms longer. The 450 frames last 7.5 + 150 * 0.004 = 8.1 seconds, well
    // past the last rocket, and uneven steps must neither swallow a sound nor play it twice.
    for (int i = 0; i < 450; ++i)
        PassFrame(1 / 60.0f + (i % 3 == 0 ? 0.004f : 0));
    EXPECT_EQ(show->shootSources.size(), 3u);
    EXPECT_EQ(show->explosionSources.size(), 3u);
}

TEST_F(FireworksTest, APurchaseThatNobodyAnswersIsFreeAgain) {
    controller->isSingleplayer = false;
    controller->isMultiplayer = true;
    // The visitor at the origin stands inside this volume, as a customer waiting in the shop
    // would.
    area->Object().Add<SphereCollider>().SetTrigger(true);
    Visitor(tag::PlayerPosition, Zero);
    area->purchasePending = true; // asked long ago
    // Longer than a purchase may stay unanswered, after which the flag is cleared without starting
    // the show.
    Pass(11);
    EXPECT_FALSE(area->purchasePending) << "it is offered anew";
    area->OnMPResponse(1); // late, but it counts
    EXPECT_TRUE(show->Started());
    EXPECT_FALSE(area->purchasePending);
}

// The hunt

class CandyHuntTest : public SeasonsTest {
protected:
    CandyHuntTest() { SceneObject::New("previews").Add<PreviewGenerator>(); }

    // Builds the mansion asleep and wakes it at the end, so that the manager starts with its kinds
    // of candy and its places already listed.
    void Hide(int places) {
        SceneObject &mansion = SceneObject::New("mansion");
        mansion.SetActive(false);
        hunt = &mansion.Add<HalloweenCandyManager>();
        hunt->candyAudio = mansion.AddChild("sound").Add<SoundSource>();
        for (int i = 0; i < 2; ++i) {
            SceneObject &candy = mansion.AddChild("candy");
            candy.SetActive(false);
            HalloweenCandy &kind = candy.Add<HalloweenCandy>();
            kind.candyTransform = candy.AddChild("model");
            kind.preview = candy.Add<GeneratePreview>();
            candy.Add<SphereCollider>().SetTrigger(true);
            hunt->candyTypes.emplace_back(kind);
        }
        for (int i = 0; i < places; ++i) {
            // Place number i lies at x = 20 * i with a radius of 4, so the volumes do not overlap
            // and a test can work out the position from the index.
            SceneObject &place = mansion.AddChild("place", {static_cast<float>(i) * 20, 0, 0});
            place.SetActive(false);
            place.Add<SphereCollider>([](SphereCollider &volume) {
                volume.SetRadius(4);
                volume.SetTrigger(true);
            });
            hunt->candySpawns.emplace_back(place.Add<HalloweenCandySpawn>());
        }
        mansion.SetActive(true);
    }
    HalloweenCandyManager *hunt = nullptr;
};

TEST_F(CandyHuntTest, ACandyIsSeenFromNearByAndTheNextOneLiesElsewhere) {
    Hide(3); // fewer places than the usual distance between two
    // Nothing is hidden yet after half a second, but a candy lies ready by 1.2.
    Pass(0.5f);
    EXPECT_EQ(hunt->CurrentCandyType, -1);
    Pass(0.7f);
    std::set<int> places;
    for (int round = 0; round < 8; ++round) {
        ASSERT_NE(hunt->CurrentCandyType, -1);
        const int place = hunt->lastSpawnIndex;
        const HalloweenCandy &candy = *hunt->candyTypes[static_cast<std::size_t>(hunt->CurrentCandyType)];
        EXPECT_FALSE(candy.Object().IsActive());
        const int before = data->GetPlayerMoney();
        // Three metres off he is inside the place's radius of 4 but not at its centre: the candy
        // appears and is not yet taken.
        SceneObject &player = Visitor(tag::Player, {static_cast<float>(place) * 20 + 3, 0, 0});
        Pass(0.1f);
        EXPECT_TRUE(candy.Object().IsActive());
        // At the centre he touches the candy itself, which pays 1000 and sets the current kind
        // back to -1.
        player.SetPosition({static_cast<float>(place) * 20, 0, 0});
        Pass(0.1f);
        EXPECT_EQ(data->GetPlayerMoney(), before + 1000);
        EXPECT_EQ(hunt->CurrentCandyType, -1);
        player.Destroy();
        // Long enough for the next candy to be hidden, so the next round finds a kind again at its
        // start.
        Pass(5.2f);
        EXPECT_NE(hunt->lastSpawnIndex, place);
        places.insert(place);
    }
    EXPECT_GT(places.size(), 1u);
}

TEST_F(CandyHuntTest, NumbersFromTheServerAreTested) {
    Hide(12);
    Pass(1.2f);
    const int type = hunt->CurrentCandyType;
    // Both 99 and 200 lie beyond the twelve places and the two kinds, and -3 lies below zero. Such
    // messages have to be dropped without disturbing the candy that is out.
    hunt->SpawnNewCandy(1, 99, 0, 500);
    hunt->SpawnNewCandy(1, 0, 200, 500);
    hunt->RespawnPlayer(-3);
    EXPECT_EQ(hunt->CurrentCandyType, type);
    controller->isSingleplayer = false;
    controller->isMultiplayer = true;
    hunt->HideAllCandies();
    const int before = data->GetPlayerMoney();
    hunt->GiveCandyReward(3);
    EXPECT_EQ(data->GetPlayerMoney(), before) << "for no candy";
}

TEST_F(SeasonsTest, TheMansionStaysHauntedWhenAHunterIsMovedAmongOthers) {
    SceneObject &rooms = SceneObject::New("rooms"), &haunting = SceneObject::New("haunting");
    rooms.Add<SphereCollider>([](SphereCollider &volume) {
        volume.SetRadius(5);
        volume.SetTrigger(true);
    });
    HalloweenInteriorDecorations &rules = rooms.Add<HalloweenInteriorDecorations>();
    rules.props = {haunting};
    haunting.SetActive(false);
    SceneObject &other = Visitor(tag::Character, {2, 0, 0}), &player = Visitor(tag::Player, Zero);
    Pass(0.1f);
    EXPECT_TRUE(haunting.IsActive());
    // The flags excuse one exit and one entry, those of a player who is moved. The other hunter
    // goes first, because his leaving and coming back must not use them up.
    rules.SkipOneTriggerEnter = rules.SkipOneTriggerExit = true;
    for (SceneObject *hunter : {&other, &player}) {
        for (bool there : {false, true}) {
            hunter->SetActive(there);
            Pass(0.1f);
            EXPECT_TRUE(haunting.IsActive());
        }
    }
    // Both flags are spent by now, so really leaving ends the haunting, even though the other
    // hunter is still in the rooms.
    player.SetPosition({20, 0, 0});
    Pass(0.1f);
    EXPECT_FALSE(haunting.IsActive());
}

TEST_F(SeasonsTest, AGhostFadesInGlidesAndComesBackElsewhere) {
    SceneObject &ghost = SceneObject::New("ghost");
    MeshRenderer &renderer = ghost.Add<MeshRenderer>();
    renderer.materials = {std::make_shared<Material>(Material::Kind::Transparent)};
    HalloweenGhost &rules = ghost.Add<HalloweenGhost>([&](HalloweenGhost &one) {
        one.ghostTransform = ghost;
        one.ghostMeshRenderer = renderer;
        one.moveSpeed = 50; // two seconds for a way
        for (int i = 0; i < 4; ++i)
            one.checkpoints.emplace_back(SceneObject::New("point"));
        // The points without a position stay at the origin, so the first way runs from point 0 to
        // (10, 0, 0) and the next from point 2 to (0, 0, 10).
        one.checkpoints[1]->SetPosition({10, 0, 0});
        one.checkpoints[3]->SetPosition({0, 0, 10});
    });
    Pass(1);
    // Halfway along the first way after one of its two seconds: x is 5 and the ghost is half
    // visible.
    EXPECT_NEAR(ghost.Position().x, 5, 0.5f);
    EXPECT_NEAR(rules.fadeAlpha, 0.5f, 0.01f);
    Pass(1.1f);
    EXPECT_EQ(rules.fadeAlpha, 0);
    // After 2.1 seconds it begins the second way at point 2 and does not turn back from point 1;
    // it is invisible during the jump.
    EXPECT_EQ(rules.checkpointIndex, 2);
}
