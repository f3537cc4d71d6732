/*
 * Opens, closes and reopens the server's SQLite file to check that accounts survive an upgrade,
 * damage and the loss of single pages, and that the boards count months and are renewed at the
 * right time. The lifetime of a Records object stands for one run of the server, so the scopes and
 * temporaries matter: a file is altered or damaged after its Records has been closed. Copies lie
 * beside the file under the same name with .copy and .copy2 added.
 */
#include "services/records.h"
#include "services/scripts.h"
#include "support/world.h"

#include <fstream>

#include <fmt/core.h>

using namespace services;

namespace {

/// The server is started again and again, with what lies on its disk.
class RecordsTest : public World {
protected:
    const std::string file = folder + "/records.sqlite";
};

}

TEST_F(RecordsTest, AnEarlierServersFileOpensWithEverybodyInIt) {
    int ada = 0;
    {
        Records records(file);
        ada = records.NewAccount("Ada");
        records.Earn(ada, Team::Cops, 7, 500);
    }
    constexpr int Known = 3, New = 4, Price = 2270000;
    { // it knew no timed rewards yet, nor one of the businesses, and all were dearer
        // The present file is turned back into an older one: a business and a column are taken
        // away, and the version is set to 0 so that the next opening upgrades it.
        Database earlier(file);
        earlier.Ask("DELETE FROM property WHERE kind = ? AND number = ?", Property::Business, New);
        earlier.Ask("UPDATE property SET dollars = ?", Price);
        earlier.Do("ALTER TABLE progress DROP COLUMN rewards");
        earlier.Do("PRAGMA user_version = 0");
    }
    // The first opening upgrades the file; the second finds it upgraded and may not undo what has
    // been stored since.
    for (const bool again : {false, true}) {
        Records records(file);
        EXPECT_EQ(records.NameOf(ada), "Ada");
        // The upgrade adds what is missing and leaves existing property at its old price.
        EXPECT_EQ(records.PropertyAt(Property::Business, Known).dollars, Price);
        EXPECT_EQ(records.PropertyAt(Property::Business, New).dollars, 600000);
        Progress progress = records.ProgressOf(ada, Team::Cops);
        EXPECT_EQ(progress.total.kills, 7);
        // The 500 earned come on top of the 1000 that a cop starts with.
        EXPECT_EQ(progress.money, 1500);
        EXPECT_EQ(progress.rewards, again ? std::vector({60, 1}) : std::vector<int>());
        progress.rewards = {60, 1};
        records.Keep(ada, Team::Cops, progress);
    }
}

TEST_F(RecordsTest, ANewMonthOnTheBoardsBeginsAtZero) {
    // 31 days in seconds, the longest month, so a new one has begun whatever the date was at the
    // start.
    constexpr int Month = 31 * 24 * 3600;
    Records records(file);
    const int ada = records.NewAccount("Ada");
    const auto kills = [&](bool month) { return records.Top(Records::Board::Cops, month).at(0).value; };
    records.Earn(ada, Team::Cops, 7, 0);
    EXPECT_EQ(kills(true), 7);
    records.Pass(Month);
    // Ada stays on the board with 0; at(0) would throw if the list were empty.
    EXPECT_EQ(kills(true), 0);
    records.Earn(ada, Team::Cops, 2, 0);
    EXPECT_EQ(kills(true), 2);
    // The board of all time keeps both months: 7 + 2 = 9.
    EXPECT_EQ(kills(false), 9);
}

TEST_F(RecordsTest, AmongManyPeopleTheBoardsAreAMinuteOld) {
    constexpr int ManyLater = 5000, Minute = 60;
    const auto records = std::make_shared<Records>(file);
    const int ada = records->NewAccount("Ada");
    records->Earn(ada, Team::Cops, 5000, 0);
    ASSERT_EQ(records->clans.Create(ada, "Night Shift", "NS"), "");
    // A single row with a high number makes the server count as crowded, without thousands of
    // accounts being created.
    Database(file).Ask("INSERT INTO account VALUES (?, 'Max', 0)", ManyLater);
    Scripts scripts(records);
    for (const char *board : {"loadtop.php", "loadclanstop.php"}) {
        const auto read = [&] {
            PassFrame();
            return scripts.Answer({.script = board}).value();
        };
        const std::string before = read();
        records->Earn(ada, Team::Cops, 1000, 0);
        // The change is already stored, but the board handed out is still the earlier one.
        EXPECT_EQ(read(), before) << board << " is made anew for each reader, and whoever plays waits";
        records->Pass(Minute);
        // Each reading renews no more than one outdated list, so five of them go by before the one
        // that is compared.
        for (int list = 1; list < 6; ++list) // one at a time
            read();
        EXPECT_NE(read(), before) << board;
    }
}

TEST_F(RecordsTest, ADamagedFileComesBackFromItsCopy) {
    const int ada = Records(file).NewAccount("Ada");
    const auto size = std::filesystem::file_size(file);
    const auto overwrite = [&](std::size_t from, std::size_t to) {
        // Opening for both reading and writing keeps the rest of the content; for writing alone
        // the file would be emptied.
        std::fstream bytes(file, std::ios::binary | std::ios::in | std::ios::out);
        bytes.seekp(static_cast<std::streamoff>(from));
        bytes << std::string(to - from, 'x');
    };
    // Cut in half, emptied, the 100 bytes of SQLite's header spoilt, everything after the first
    // 4096 bytes spoilt, and removed altogether.
    const std::vector<std::function<void()>> damages{[&] { std::filesystem::resize_file(file, size / 2); },
        [&] { std::filesystem::resize_file(file, 0); }, [&] { overwrite(0, 100); }, [&] { overwrite(4096, size); },
        [&] { std::filesystem::remove(file); }};
    for (const auto &damage : damages) {
        // This temporary is closed at the end of the statement, before the damage is done. The 100
        // earned here may be lost with the file, so the check below asks for no more than the
        // 3000.
        Records(file).Earn(ada, Team::Robbers, 0, 100); // a start that finds it sound
        damage();
        Records records(file);
        EXPECT_EQ(records.NameOf(ada), "Ada");
        EXPECT_GE(records.ProgressOf(ada, Team::Robbers).money, 3000); // as at the last start, or later
        // The restored file must accept new entries as well.
        EXPECT_TRUE(records.Exists(records.NewAccount("Max")));
    }
    for (const auto &left : std::filesystem::directory_iterator(folder))
        if (left.path().filename().string().starts_with("records"))
            EXPECT_EQ(left.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none)
                << left.path();
}

/// A page of the disk goes bad, whichever, and another one of a copy.
TEST_F(RecordsTest, OneDamagedPageCostsNearlyNobodyHisAccount) {
    // Old guests come during the first run and the rest during the second. A copy made at the
    // second start thus knows 40 of the 60.
    constexpr int Old = 40, All = 60;
    std::vector<std::string> keys(All);
    const auto join = [&](Records &records, int from, int to) {
        for (int i = from; i < to; i++) {
            keys[static_cast<std::size_t>(i)] = Records::NewKey();
            records.Pass(60);
            records.Rename(records.Login(keys[static_cast<std::size_t>(i)]), fmt::format("Guest {}", i));
        }
    };
    {
        Records records(file);
        join(records, 0, Old);
    }
    {
        Records records(file);
        join(records, Old, All);
    }
    constexpr std::size_t Page = 4096;
    const auto zero = [&](const std::string &name, std::size_t page) {
        std::fstream bytes(name, std::ios::binary | std::ios::in | std::ios::out);
        bytes.seekp(static_cast<std::streamoff>(page * Page));
        bytes << std::string(Page, '\0');
    };
    // Undamaged originals are put aside, so that the damage of one round does not add to that of
    // the next.
    const std::string sound = folder + "/sound";
    std::filesystem::create_directory(sound);
    for (const char *part : {"", ".copy", ".copy2"})
        std::filesystem::copy(file + part, sound + "/records.sqlite" + part);
    int all = 0, known = 0;
    for (std::size_t page = 0; page < 20; page += 2) {
        for (const char *part : {"", ".copy", ".copy2"})
            std::filesystem::copy_file(
                sound + "/records.sqlite" + part, file + part, std::filesystem::copy_options::overwrite_existing);
        zero(file, page);
        // Page is even, so page * 7 + 3 is odd, and so is its remainder by 20: page 0 goes with 3
        // and page 2 with 17. File and copy therefore never lose the same page.
        zero(file + ".copy", (page * 7 + 3) % 20);
        Records records(file);
        int here = 0;
        for (int i = 0; i < All; i++) {
            const int account = records.Login(keys[static_cast<std::size_t>(i)]);
            records.Pass(60);
            // A key whose account is lost still logs in and gets an account with some name, though
            // not the guest's own.
            EXPECT_NE(records.NameOf(account), "") << "page " << page;
            here += records.NameOf(account) == fmt::format("Guest {}", i);
        }
        // Even at worst, everybody known at the last start must be found.
        EXPECT_GE(here, Old) << "page " << page;
        known += here;
        all += All;
    }
    // Ten rounds of 60 guests make 600, of whom more than 540 must be recognised.
    EXPECT_GT(known, all * 9 / 10);
}
