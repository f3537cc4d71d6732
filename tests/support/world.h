#pragma once

#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/scene.h"

#include <filesystem>

#include <gtest/gtest.h>

/// An empty world without window, drawing and sound, with settings of its own. Time passes only by `Pass`.
class World : public testing::Test {
protected:
    explicit World(const std::function<void(engine::AppOptions &)> &adjust = {}) {
        std::string pattern = (std::filesystem::temp_directory_path() / "tarvello-test-XXXXXX").string();
        folder = mkdtemp(pattern.data());
        options.window = options.drawing = options.sound = options.soundsAhead = false;
        options.handDriven = true;
        options.settingsFolder = folder;
        if (adjust) adjust(options);
        engine::App::Open(options);
        errorsBefore = Errors();
    }
    ~World() override {
        engine::App::Close();
        std::filesystem::remove_all(folder);
    }
    void TearDown() override { EXPECT_EQ(Errors() - errorsBefore, expectedErrors) << "see the log above"; }

    /// The program ends and starts once more, with the same settings.
    void Restart() const {
        engine::App::Close();
        engine::App::Open(options);
    }
    static void Pass(float seconds) { engine::App::Advance(seconds); }
    static void PassFrame(float seconds = 1.0f / 30) { engine::App::RunFrame(seconds); }
    static void WaitUntil(const std::function<bool()> &happened) {
        for (int frame = 0; frame < 6000 && !happened(); frame++) {
            engine::Jobs::WaitForAll();
            PassFrame();
        }
        ASSERT_TRUE(happened());
    }

    std::string folder;
    int expectedErrors = 0; // errors and exceptions that the test provokes in the log

private:
    engine::AppOptions options;
    static int Errors() {
        return engine::Log::Count(engine::LogLevel::Error) + engine::Log::Count(engine::LogLevel::Exception);
    }
    int errorsBefore = 0;
};
