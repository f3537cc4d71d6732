/*
 * Sets the hour on a SkyManager and checks what follows from it: ambient and fog colour, lamps,
 * room light and baked lightmaps. The fixture builds the sky, and its tests read results from that
 * object, from the global Environment or from a renderer. The wave test needs no world and calls
 * its function directly.
 */
#include "engine/graphics.h"
#include "engine/settings.h"
#include "support/stand_ins.h"
#include "support/world.h"
#include "world/halloween_decorations.h"
#include "world/lightmaps.h"
#include "world/sky_manager.h"

using namespace game;

namespace {

class SkyManagerTest : public World {
protected:
    SkyManagerTest() {
        sky = &SceneObject::New("Sky").Add<SkyManager>([](SkyManager &made) {
            made.Sun = SceneObject::New("Sun");
            made.fogColor = made.lowFogColor = {1, 0.8f, 0.5f};
            made.lowSkyboxMat = std::make_shared<Material>(Material::Kind::Sky);
            made.lowDayColor = {0, 0, 1};
            made.lowEveColor = {1, 0, 0};
            made.lowNightColor = {0, 0, 0};
        });
        AddStandIns();
        PassFrame();
    }
    SkyManager *sky;
};

}

TEST_F(SkyManagerTest, TheHourDecidesWhatTheWorldLooksLike) {
    // Dawn blends between hours 5 and 6, dusk between 18 and 19. At 5.6 the equator is 0.6 + 0.6 *
    // 0.4 = 0.84, at 18.7 it is 1 - 0.7 * 0.4 = 0.72. The lamps switch at other moments than
    // isDay.
    struct {
        float hour;
        bool day, lights;
        float equator, fogRed;
    } cases[] = {
        {5, false, true, 0.6f, 0.4f},
        {5.5f, true, true, 0.8f, 0.7f},
        {5.6f, true, true, 0.84f, 0.76f},
        {5.7f, true, false, 0.88f, 0.82f},
        {12, true, false, 1, 1},
        {18.5f, true, false, 0.8f, 0.7f},
        {18.7f, true, false, 0.72f, 0.58f},
        {18.8f, true, true, 0.68f, 0.52f},
        {23, false, true, 0.6f, 0.4f},
    };
    for (const auto &one : cases) {
        sky->SetTime(12, true); // lights go on and off in between
        sky->SetTime(one.hour, true);
        EXPECT_EQ(sky->isDay, one.day) << one.hour;
        EXPECT_EQ(sky->LightsOn(), one.lights) << one.hour;
        EXPECT_NEAR(Environment::Get().ambientEquator.r, one.equator, 0.01f) << one.hour;
        EXPECT_NEAR(Environment::Get().fogColor.r, one.fogRed, 0.01f) << one.hour;
    }
}

TEST_F(SkyManagerTest, TimeRunsRoundTheClockAndCanStandStill) {
    sky->SetTime(23.95f, false);
    Pass(5); // a tenth of an hour
    EXPECT_LT(sky->GetTime(), 1);
    // The clock is held here. 0.999 of an hour is 59.94 minutes, which must be cut to 59, not
    // rounded to 60.
    sky->SetTime(13.999f, true);
    Pass(5);
    int hours = 0, minutes = 0;
    sky->GetTime(hours, minutes);
    EXPECT_EQ(hours, 13);
    EXPECT_EQ(minutes, 59);
    Settings::SetInt("halloweenDecorations", 1);
    for (const bool heard : {true, false}) { // from the server, not long ago
        // The second round ages the stamp left by the first, so true has to come before false.
        if (heard)
            HolidayGoesOn();
        else
            Settings::SetInt("LastHoliday", Settings::GetInt("LastHoliday") - 4);
        EndOldHolidays();
        sky->SetTime(12, false);
        Pass(5);
        EXPECT_EQ(sky->GetTime() == 0, heard);
    }
}

TEST_F(SkyManagerTest, RoomsKeepTheirOwnLight) {
    sky->SetTime(12, true);
    const Color outside = Environment::Get().ambientEquator;
    sky->InteriorRenderLightAdjustments(true, {0.2f, 0.2f, 0.2f}, {0.3f, 0.3f, 0.3f});
    // The hour changes while the room light is in force and must not overwrite its 0.3.
    sky->SetTime(22, true);
    EXPECT_FLOAT_EQ(Environment::Get().ambientEquator.r, 0.3f);
    sky->SetTime(12, true);
    sky->InteriorRenderLightAdjustments(false);
    EXPECT_EQ(Environment::Get().ambientEquator, outside);
}

TEST_F(SkyManagerTest, BakedLightFollowsTheLamps) {
    SceneObject &wall = SceneObject::New("Wall");
    // Switched on only after nightfall, so the wall must pick up its night map without another
    // SetTime.
    wall.SetActive(false);
    auto &renderer = wall.Add<MeshRenderer>();
    wall.Add<ObjectLightmap>([&](ObjectLightmap &light) {
        light.myRenderer = renderer;
        light.mapNightIndex = 3;
    });
    sky->SetTime(23, true);
    wall.SetActive(true);
    EXPECT_EQ(renderer.lightmap, 3);
    sky->SetTime(12, true);
    EXPECT_EQ(renderer.lightmap, -1);
    sky->SetTime(23, true);
    EXPECT_EQ(renderer.lightmap, 3);
    wall.SetActive(false);
    EXPECT_EQ(renderer.lightmap, -1);
    EXPECT_TRUE(sky->lightedObjects.empty());
}

TEST(FlickeringLightTest, Waves) {
    struct {
        Waveform form;
        float time, value;
    } cases[] = {{Waveform::sin, 0.5f, 1}, {Waveform::tri, 0.5f, 0}, {Waveform::sqr, 0.5f, 1},
        {Waveform::sqr, 1.5f, -1}, {Waveform::saw, 1.5f, 0.75f}, {Waveform::inv, 1.5f, 0.25f}, {Waveform::saw, 2, 0}};
    // The rate is 0.5, so a wave lasts 2 seconds: time 1.5 is 0.75 of the way, and at 2 the saw is
    // back at 0.
    for (const auto &one : cases)
        EXPECT_NEAR(FlickeringLight::Wave(one.form, one.time, 0, 0.5f, 1, 0), one.value, 1e-5f)
            << static_cast<int>(one.form);
}
