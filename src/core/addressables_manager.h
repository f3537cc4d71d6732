#pragma once

#include "core/game.h"

#include <functional>
#include <map>

namespace game {

/// Names an asset. References with the same key are one object after the start, compared by identity.
struct AssetReference {
    std::string key;
};
using AssetReferencePtr = std::shared_ptr<const AssetReference>;

/// Loads assets by reference, each once, and counts their users.
class AddressablesManager : public Component {
public:
    static inline Ref<AddressablesManager> Instance;

    using Asset = std::shared_ptr<void>;
    using Callback = std::function<void(Asset)>;

    std::vector<AssetReferencePtr> pendingLoads;
    std::map<AssetReferencePtr, Asset> loadedAssets;
    std::map<AssetReferencePtr, int> referenceCounts;
    std::map<AssetReferencePtr, std::vector<Callback>> waitingCallbacks;

    /// Each call counts as one user. A failed load, or no reference, delivers none.
    template <class T>
    void LoadAddressable(AssetReferencePtr reference, std::function<void(std::shared_ptr<T>)> callback) {
        LoadAny(std::move(reference), [callback = std::move(callback)](Asset asset) {
            if (callback) callback(std::static_pointer_cast<T>(asset));
        });
    }
    void ReuseAddressable(const AssetReferencePtr &reference);
    void ReleaseAddressable(const AssetReferencePtr &reference);

private:
    void OnCreated() override;
    void LoadAny(AssetReferencePtr reference, Callback callback);
    void Loaded(const AssetReferencePtr &reference, Asset asset);

    std::map<AssetReferencePtr, int> earlyReleases; // users who let go while it was still loading
};

}
