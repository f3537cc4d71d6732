#include "services/records.h"
#include "support/world.h"

#include <fstream>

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
    { // it knew no timed rewards yet
        Database earlier(file);
        earlier.Do("ALTER TABLE progress DROP COLUMN rewards");
        earlier.Do("PRAGMA user_version = 0");
    }
    for (const bool again : {false, true}) {
        Records records(file);
        EXPECT_EQ(records.NameOf(ada), "Ada");
        Progress progress = records.ProgressOf(ada, Team::Cops);
        EXPECT_EQ(progress.total.kills, 7);
        EXPECT_EQ(progress.money, 1500);
        EXPECT_EQ(progress.rewards, again ? std::vector({60, 1}) : std::vector<int>());
        progress.rewards = {60, 1};
        records.Keep(ada, Team::Cops, progress);
    }
}

TEST_F(RecordsTest, ADamagedFileComesBackFromItsCopy) {
    const int ada = Records(file).NewAccount("Ada");
    const auto size = std::filesystem::file_size(file);
    const auto overwrite = [&](std::size_t from, std::size_t to) {
        std::fstream bytes(file, std::ios::binary | std::ios::in | std::ios::out);
        bytes.seekp(static_cast<std::streamoff>(from));
        bytes << std::string(to - from, 'x');
    };
    const std::vector<std::function<void()>> damages{[&] { std::filesystem::resize_file(file, size / 2); },
        [&] { std::filesystem::resize_file(file, 0); }, [&] { overwrite(0, 100); }, [&] { overwrite(4096, size); },
        [&] { std::filesystem::remove(file); }};
    for (const auto &damage : damages) {
        Records(file).Earn(ada, Team::Robbers, 0, 100); // a start that finds it sound
        damage();
        Records records(file);
        EXPECT_EQ(records.NameOf(ada), "Ada");
        EXPECT_EQ(records.ProgressOf(ada, Team::Robbers).money, 3000);
        EXPECT_TRUE(records.Exists(records.NewAccount("Max")));
    }
    for (const auto &left : std::filesystem::directory_iterator(folder))
        if (left.path().filename().string().starts_with("records"))
            EXPECT_EQ(left.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none)
                << left.path();
}
