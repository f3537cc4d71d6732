/*
 * Stores progress, spoils the bytes of its files and starts the game on what is left. Begin opens
 * the store in a folder and hands out the player's data; opening another folder closes the one
 * before, after which its files can be read and replaced. Money is the witness: the 123456 earned
 * should come back, and 4321 set afterwards must survive one more Begin.
 */
#include "engine/random.h"
#include "support/progress.h"

#include <fstream>

using namespace game;

/// Disks fail and programs are killed: whatever is left of the stored progress, the game starts and saves again.
class DamagedProgressTest : public ProgressTest {
protected:
    static constexpr int Earned = 123456;

    const std::string memory = "/dev/shm"; // thousands of waits for a disk take a minute
    // The folder's last name is reused, so "/tmp/x1" becomes "/dev/shm/x1". memory must stay
    // declared above this, because members are initialized in the order of their declaration.
    const std::string place =
        (std::filesystem::exists(memory) ? memory + "/" + folder.substr(folder.rfind('/') + 1) : folder + "/damaged");
    // place may lie outside folder, so it is removed here by itself.
    ~DamagedProgressTest() override { std::filesystem::remove_all(place); }

    static std::string Read(const std::string &file) {
        std::ifstream in(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    static void Write(const std::string &file, const std::string &bytes) {
        std::ofstream(file, std::ios::binary | std::ios::trunc) << bytes;
    }
    /// Cut short, bits turned, a block lost, a block of something else, the head gone.
    static std::string Damaged(std::string bytes, int kind, Random &random) {
        const int size = static_cast<int>(bytes.size());
        // at lies inside the bytes; replace and substr would throw for a place beyond the end.
        const auto at = static_cast<std::size_t>(random.Below(size));
        switch (kind) {
        case 0:
            return bytes.substr(0, at);
        case 1:
            // Two of the eight flips may hit the same bit and cancel each other, so this kind can
            // do less harm than it seems.
            for (int i = 0; i < 8; ++i)
                bytes[static_cast<std::size_t>(random.Below(size))] ^= static_cast<char>(1 << random.Below(8));
            return bytes;
        case 2:
            // Rounds down to the start of a block: 5000 becomes 4096. If the last block is short,
            // the file grows to a whole one.
            return bytes.replace(at / 4096 * 4096, 4096, std::string(4096, '\0'));
        case 3:
            return bytes.replace(at, 600, std::string(600, 'x'));
        default:
            return bytes.replace(0, 100, std::string(100, static_cast<char>(random.Below(256))));
        }
    }
};

TEST_F(DamagedProgressTest, FiveHundredDamagedFilesAreReadAndWrittenAgain) {
    PlayAlone(Team::Robbers);
    const std::string sound = folder + "/sound";
    Begin(sound).SetPlayerMoney(Earned);
    // The second start keeps a copy, which by now holds the money.
    Begin(sound);
    Settings::Open(folder + "/elsewhere"); // closes it
    const std::string bytes = Read(sound + "/settings.db"), copy = Read(sound + "/settings.db.copy");
    // Guards the test itself: with a tiny or empty copy the damage below would prove little.
    ASSERT_GT(copy.size(), 4096u);

    // A fixed seed, so that a file number in a failure message means the same damage in the next
    // run.
    Random random(7);
    for (int i = 0; i < 500; ++i) {
        // Every fourth file has no copies. As 4, 5 and 3 share no factor, each of the 60 mixtures
        // of copy or none, damage to the file and damage to the copy turns up within 60 rounds.
        const bool hasCopy = i % 4 != 0;
        std::filesystem::remove_all(place);
        std::filesystem::create_directories(place);
        Write(place + "/settings.db", Damaged(bytes, i % 5, random));
        if (hasCopy) Write(place + "/settings.db.copy", Damaged(copy, i % 3, random));
        // The second copy is whole, so with copies the money has to come back even if both other
        // files are useless.
        if (hasCopy) Write(place + "/settings.db.copy2", copy);
        const int money = Begin(place).GetPlayerMoney();
        const bool told = Settings::TakeTrouble() != Settings::Trouble::None;
        // Without copies the money may be lost, but not in silence.
        EXPECT_TRUE(money == Earned || (told && !hasCopy)) << "file " << i << ": " << money;
        EXPECT_TRUE(told || i % 5 != 0) << "nobody was told that file " << i << " was cut short";
        player->SetPlayerMoney(4321);
        EXPECT_EQ(Begin(place).GetPlayerMoney(), 4321) << "file " << i;
    }
}

/// What its head says of versions, sizes and letters decides whether the rest can be read or written at all.
TEST_F(DamagedProgressTest, OneWrongBitInTheHeadLosesNothing) {
    PlayAlone(Team::Robbers);
    Begin(place).SetPlayerMoney(Earned);
    Settings::Open(folder + "/elsewhere");
    const std::string file = place + "/settings.db", bytes = Read(file);
    // Steps of 3 visit 294 of the 880 bits and, since 3 and 8 share no factor, reach every
    // position within a byte.
    for (std::size_t bit = 0; bit < 110 * 8; bit += 3) {
        std::string damaged = bytes;
        // Bit 27 is bit 3 of byte 3.
        damaged[bit / 8] ^= static_cast<char>(1 << bit % 8);
        // The store is closed before its file is replaced underneath it.
        Settings::Open(folder + "/elsewhere");
        Write(file, damaged);
        EXPECT_EQ(Begin(place).GetPlayerMoney(), Earned) << "bit " << bit;
        player->SetPlayerMoney(4321);
        EXPECT_EQ(Begin(place).GetPlayerMoney(), 4321) << "bit " << bit;
        // The copy must hold the earned sum again, or the next round would get 4321 back from it.
        player->SetPlayerMoney(Earned);
        Begin(place); // and keeps a copy
    }
}

TEST_F(DamagedProgressTest, AMissingMarkDoesNotMakeItAFirstStart) {
    PlayAlone(Team::Robbers);
    // Each mark is removed alone and in a folder of its own. Taken for a first start, the game
    // would put the first values over the money, the volume and the sensitivity; instead both
    // marks must be there again afterwards.
    for (const char *lost : {"FirstTime", "dataVers"}) {
        PlayerData &data = Begin(folder + "/" + lost);
        data.SetPlayerMoney(Earned);
        data.SetAudioVolume(35);
        data.SetFPLookSensitivity(71, false);
        Settings::Remove(lost);
        PlayerData &again = Begin(folder + "/" + lost);
        EXPECT_EQ(again.GetPlayerMoney(), Earned) << lost;
        EXPECT_EQ(again.audioVolume, 35) << lost;
        EXPECT_EQ(again.GetFPLookSensitivity(), 71) << lost;
        EXPECT_EQ(Settings::GetInt("dataVers"), again.dataVersion);
        EXPECT_EQ(Settings::GetInt("FirstTime"), 1);
    }
}
