/*
 * Checks that settings and secrets outlive killed processes, damaged or missing files, full disks
 * and a second program. The fixture makes a temporary folder, and opening another folder closes
 * the current database, which the tests do before they touch its files. Child processes write and
 * are killed, so that the parent can look at what had reached the disk by then. Settings and
 * Secrets are global state, so a call works on the folder opened last.
 */
#include "engine/settings.h"

#include "engine/log.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace engine {

class SettingsTest : public testing::Test {
protected:
    SettingsTest() {
        std::string pattern = (std::filesystem::temp_directory_path() / "tarvello-test-XXXXXX").string();
        // mkdtemp writes the chosen name over the X's, so it needs the string's own writable
        // buffer.
        folder = mkdtemp(pattern.data());
    }
    ~SettingsTest() override {
        Settings::Open(folder + "/elsewhere");
        std::filesystem::remove_all(folder);
    }

    /// Another process writes, and is killed on the spot.
    void InAKilledProcess(const std::function<void()> &write) {
        // The parent must not have the folder open at this point, since a second process is kept
        // out.
        pid_t child = fork();
        if (child == 0) {
            Settings::Open(folder);
            write();
            // SIGKILL cannot be caught, so no destructor or exit handler runs and nothing can be
            // saved belatedly.
            raise(SIGKILL);
        }
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
    }

    void LoseCopies() {
        for (const char *copy : {".copy", ".copy2"})
            std::filesystem::remove(folder + "/settings.db" + copy);
    }

    void Damage(std::size_t from, std::size_t size) {
        // Opening for reading as well keeps the rest of the file, which opening for writing alone
        // would empty.
        std::fstream file(folder + "/settings.db", std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(static_cast<std::streamoff>(from));
        file << std::string(size, 'x');
    }

    std::string folder;
};

TEST_F(SettingsTest, ValuesSurviveAKilledProcess) {
    InAKilledProcess([] {
        Settings::SetInt("money", 3000);
        Settings::SetFloat("scale", 0.9f);
        Settings::SetText("weapons", "990,-1337,5");
        Settings::SetInt("removed", 1);
        Settings::Remove("removed");
        Secrets::Set("uid", "hush");
    });
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 3000);
    EXPECT_EQ(Settings::GetFloat("scale"), 0.9f);
    EXPECT_EQ(Settings::GetText("weapons"), "990,-1337,5");
    EXPECT_EQ(Settings::KindOf("scale"), Settings::Kind::Float);
    EXPECT_EQ(Settings::KindOf("removed"), Settings::Kind::None);
    // Asked for the wrong kind, a text as a number, the getter answers with the given default.
    EXPECT_EQ(Settings::GetInt("weapons", 7), 7);

    EXPECT_EQ(Secrets::Get("uid"), "hush");
    EXPECT_FALSE(Settings::Has("uid"));
    for (const auto &file : std::filesystem::directory_iterator(folder)) {
        if (file.path().filename().string().find("secrets") == std::string::npos) continue;
        struct stat status {};
        stat(file.path().c_str(), &status);
        EXPECT_EQ(status.st_mode & 0777, 0600u) << file.path();
    }
}

TEST_F(SettingsTest, AnotherProgramKeepsOutUntilTheFirstHasEnded) {
    const pid_t first = fork();
    if (first == 0) {
        Settings::Open(folder);
        raise(SIGSTOP); // it plays
    }
    // WUNTRACED makes waitpid return when the child stops; without it the parent would wait for an
    // end that does not come.
    waitpid(first, nullptr, WUNTRACED);
    EXPECT_FALSE(Settings::Open(folder));
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_TRUE(Settings::Open(folder));
}

TEST_F(SettingsTest, AFullDiskBelowTheLogEndsNothing) {
    InAKilledProcess([] {
        // Writing to /dev/full fails for want of room, so the warning cannot be put out, yet the
        // setting after it must be stored.
        dup2(open("/dev/full", O_WRONLY), STDERR_FILENO);
        Log::Warning("nobody reads this");
        Settings::SetInt("money", 3000);
    });
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 3000);
}

TEST_F(SettingsTest, DamagedFilesAreSetAsideAndWhatIsReadableIsKept) {
    Settings::Open(folder);
    for (int i = 0; i < 1000; i++)
        Settings::SetText("key" + std::to_string(i), std::string(50, 'v'));
    Settings::Open(folder + "/elsewhere"); // closes and folds in the first

    LoseCopies();
    // Overwrites bytes 32768 to 40959 of a file that holds 1000 texts of 50 bytes, so that some
    // rows are lost and more than half remain.
    Damage(8 * 4096, 2 * 4096);
    Settings::Open(folder);
    int kept = 0;
    for (int i = 0; i < 1000; i++)
        kept += Settings::GetText("key" + std::to_string(i)) == std::string(50, 'v');
    EXPECT_GT(kept, 500);
    EXPECT_LT(kept, 1000);
    EXPECT_TRUE(std::filesystem::exists(folder + "/settings.db.damaged"));

    Settings::SetInt("new", 1);
    Settings::Open(folder + "/elsewhere");
    LoseCopies();
    // With the first 4096 bytes gone and no copy left, even the row just written is lost; writing
    // and reopening must still work.
    Damage(0, 4096);
    Settings::Open(folder);
    EXPECT_EQ(Settings::TakeTrouble(), Settings::Trouble::PartlyLost);
    EXPECT_FALSE(Settings::Has("new"));
    Settings::SetInt("new", 2);
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("new"), 2);
}

TEST_F(SettingsTest, ARowThatChangedByItselfComesFromTheLastStart) {
    for (const char *written : {"richness", "987654"}) { // a name, a value
        const std::string place = folder + "/" + written;
        Settings::Open(place);
        Settings::SetText("richness", "987654");
        Settings::Open(place); // keeps a copy
        Settings::Open(folder + "/elsewhere");
        std::fstream file(place + "/settings.db", std::ios::in | std::ios::out | std::ios::binary);
        std::string bytes{std::istreambuf_iterator<char>(file), {}};
        const std::size_t at = bytes.find(written);
        ASSERT_NE(at, std::string::npos);
        file.clear();
        // A file stream needs a seek between reading and writing; this one also returns to the
        // first byte found.
        file.seekp(static_cast<std::streamoff>(at));
        // Flips the lowest bit: r becomes s, so the name reads sichness, and 9 becomes 8, so the
        // value reads 887654.
        file.put(static_cast<char>(written[0] ^ 1));
        file.close();
        Settings::Open(place);
        EXPECT_EQ(Settings::GetText("richness"), "987654") << written;
        EXPECT_EQ(Settings::TakeTrouble(), Settings::Trouble::Restored) << written;
    }
}

TEST_F(SettingsTest, WhatBelongsTogetherIsWrittenTogether) {
    InAKilledProcess([] {
        Settings::SetInt("money", 3000);
        // As long as this object lives, the writes are held together; killed before its end, both
        // the money and the receipt must be undone.
        const Settings::Together purchase;
        Settings::SetInt("money", 1000);
        Secrets::Set("receipt", "1");
        raise(SIGKILL); // before the thing was there
    });
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 3000);
    EXPECT_FALSE(Secrets::Has("receipt"));
    {
        const Settings::Together purchase;
        Settings::SetInt("money", 1000);
        Settings::SetInt("thing", 1);
    }
    Settings::Open(folder);
    // 1000 + 1: if one of the two writes were missing, the sum would be 1000 or 3001.
    EXPECT_EQ(Settings::GetInt("money") + Settings::GetInt("thing"), 1001);
}

TEST_F(SettingsTest, OnlyTheCopyIsLeft) {
    Settings::Open(folder);
    Settings::SetInt("money", 123456);
    Settings::Open(folder);
    Settings::Open(folder + "/elsewhere");
    std::filesystem::remove(folder + "/settings.db");
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 123456);
    EXPECT_EQ(Settings::TakeTrouble(), Settings::Trouble::Restored);
    // Asking takes the trouble away, so a second question finds none.
    EXPECT_EQ(Settings::TakeTrouble(), Settings::Trouble::None);
}

/// A full disk has no room for the files that reading needs beside the database.
TEST_F(SettingsTest, WithoutRoomBesideTheFileItIsReadAndWrittenLater) {
    Settings::Open(folder);
    Settings::SetInt("money", 123456);
    Settings::Open(folder + "/elsewhere");
    for (const char *part : {"-wal", "-shm"}) {
        std::filesystem::remove(folder + "/settings.db" + part);
        // A directory of that name stands where the file would have to be created.
        std::filesystem::create_directory(folder + "/settings.db" + part);
    }
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 123456);
    EXPECT_EQ(Settings::TakeTrouble(), Settings::Trouble::CannotBeSaved);
    Settings::SetInt("money", 200000);

    for (const char *part : {"-wal", "-shm"})
        std::filesystem::remove(folder + "/settings.db" + part);
    std::this_thread::sleep_for(std::chrono::milliseconds(1100)); // it tries again now and then
    Settings::SetInt("thing", 1);
    Settings::Open(folder);
    // 200000 was set when nothing could be saved, 1 after the wait; a sum of 123457 would mean
    // that the first had been dropped.
    EXPECT_EQ(Settings::GetInt("money") + Settings::GetInt("thing"), 200001);
}

TEST_F(SettingsTest, PurchasesOnAFullDiskAreKept) {
    Settings::Open(folder);
    Settings::SetInt("money", 0);
    Settings::Open(folder + "/elsewhere");
    InAKilledProcess([&] {
        // Measured after the child has opened the folder, so the file exists and may not grow
        // beyond its present size.
        const rlim_t largest = std::filesystem::file_size(folder + "/settings.db-wal");
        const rlimit full{largest, largest};
        // Going beyond the limit would otherwise kill the process by this signal; ignored, it
        // makes the write fail instead.
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
        for (int i = 1; i <= 1000; i++)
            Settings::SetInt("money", i);
    });
    Settings::Open(folder);
    EXPECT_EQ(Settings::GetInt("money"), 1000);
}

TEST_F(SettingsTest, WithoutAWritableFolderTheyLastUntilTheEnd) {
    int before = Log::Count(LogLevel::Warning);
    Settings::Open("/proc/no such folder");
    Settings::SetInt("new", 1);
    EXPECT_EQ(Settings::GetInt("new"), 1);
    EXPECT_GT(Log::Count(LogLevel::Warning), before);
}

}
