/*
 * Checks how the addressables manager shares one asset among many users, counts them and lets go
 * of it with the last. The fixture registers a loader that yields 7 and one that yields nothing.
 * Ask adds the asker's letter and his number to told, and Arrive must run before told or the
 * manager's maps are read, since loads end in jobs.
 */
#include "core/addressables_manager.h"
#include "engine/assets.h"
#include "engine/jobs.h"
#include "support/world.h"

using namespace game;

namespace {

class AddressablesTest : public World {
protected:
    AddressablesTest() : assets(SceneObject::New("assets").Add<AddressablesManager>()) {
        Assets::Register<int>("number", [] { return std::make_shared<int>(7); });
        Assets::Register<int>("broken", [] { return std::shared_ptr<int>(); });
    }
    void Ask(const AssetReferencePtr &reference, const char *who) {
        // A load that yields nothing still calls back, and its null is written as 0: "a0".
        assets.LoadAddressable<int>(reference,
            [this, who](std::shared_ptr<int> number) { told += who + std::to_string(number ? *number : 0) + " "; });
    }
    static void Arrive() {
        // The jobs are waited for first, so that one frame afterwards is enough for the answers to
        // be in told.
        Jobs::WaitForAll();
        PassFrame();
    }
    AddressablesManager &assets;
    AssetReferencePtr number = std::make_shared<AssetReference>(AssetReference{"number"}),
                      broken = std::make_shared<AssetReference>(AssetReference{"broken"});
    std::string told;
};

}

TEST_F(AddressablesTest, EachIsLoadedOnceAndCounted) {
    for (const char *who : {"a", "b", "c"})
        Ask(number, who);
    assets.LoadAddressable<int>(number, {}); // a user who does not listen
    assets.ReleaseAddressable(number);       // and leaves before it is there
    Arrive();
    EXPECT_EQ(told, "a7 b7 c7 ");
    // Three listeners and one silent user make 4, and the early release leaves 3. ReuseAddressable
    // makes it 4 again, so the asset must be there before each of the four releases below and gone
    // after the last.
    EXPECT_EQ(assets.referenceCounts[number], 3);
    assets.ReuseAddressable(number);
    for (int i = 0; i < 4; i++) {
        EXPECT_TRUE(assets.loadedAssets.contains(number));
        assets.ReleaseAddressable(number);
    }
    EXPECT_FALSE(assets.loadedAssets.contains(number));
    // Neither a release nor a reuse of an asset that is gone may start a new count.
    assets.ReleaseAddressable(number);
    assets.ReuseAddressable(number);
    EXPECT_TRUE(assets.referenceCounts.empty());
}

TEST_F(AddressablesTest, AFailedLoadLeavesNothingBehind) {
    Ask(broken, "a");
    Arrive();
    EXPECT_EQ(told, "a0 ");
    EXPECT_TRUE(assets.loadedAssets.empty() && assets.pendingLoads.empty() && assets.referenceCounts.empty());
    // Asked again, it must answer again: a failure that left an entry in pendingLoads could keep b
    // waiting forever.
    Ask(broken, "b");
    Arrive();
    EXPECT_EQ(told, "a0 b0 ");
}
