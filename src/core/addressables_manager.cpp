/*
 * Shares loaded assets among their users and lets go of each with its last user. A request is
 * answered at once if the asset is held; otherwise it waits, and the first one starts the load
 * that `Loaded` settles for all.
 */
#include "core/addressables_manager.h"

#include "engine/assets.h"

namespace game {

// A second manager destroys its own object and leaves the first in charge.
void AddressablesManager::OnCreated() {
    if (Instance) {
        Object().Destroy();
        return;
    }
    Instance = this;
    Object().SurviveSceneChanges();
}

void AddressablesManager::LoadAny(AssetReferencePtr reference, Callback callback) {
    if (!reference) { // nothing was asked for: the caller's count still completes
        if (callback) callback(nullptr);
        return;
    }
    if (const auto loaded = loadedAssets.find(reference); loaded != loadedAssets.end()) {
        ++referenceCounts[reference];
        if (callback) callback(loaded->second);
        return;
    }
    waitingCallbacks[reference].push_back(std::move(callback));
    if (std::find(pendingLoads.begin(), pendingLoads.end(), reference) != pendingLoads.end()) return;
    // Noted before the load starts, so that `Loaded` finds it even if the answer comes at once.
    pendingLoads.push_back(reference);
    Assets::Load<void>(reference->key, [self = Ref<AddressablesManager>(this), reference](Asset asset) {
        if (self) self->Loaded(reference, std::move(asset));
    });
}

/// Every request made meanwhile is one user, less those that have let go already. A failed load leaves nothing behind.
void AddressablesManager::Loaded(const AssetReferencePtr &reference, Asset asset) {
    std::erase(pendingLoads, reference);
    const std::vector<Callback> callbacks = std::exchange(waitingCallbacks[reference], {});
    waitingCallbacks.erase(reference);
    // Three requests and one early release leave two users. With none left the asset is not kept,
    // though the callbacks still receive it.
    const int users = static_cast<int>(callbacks.size()) - std::exchange(earlyReleases[reference], 0);
    earlyReleases.erase(reference);
    if (asset && users > 0) {
        loadedAssets[reference] = asset;
        referenceCounts[reference] = users;
    }
    // Runs last, so a callback may already request or release the same reference.
    for (const Callback &callback : callbacks)
        if (callback) callback(asset);
}

void AddressablesManager::ReuseAddressable(const AssetReferencePtr &reference) {
    if (const auto count = referenceCounts.find(reference); count != referenceCounts.end()) ++count->second;
}

void AddressablesManager::ReleaseAddressable(const AssetReferencePtr &reference) {
    if (waitingCallbacks.contains(reference)) {
        ++earlyReleases[reference];
        return;
    }
    const auto count = referenceCounts.find(reference);
    // The decrement happens in this test; an unknown reference is ignored.
    if (count == referenceCounts.end() || --count->second > 0) return;
    referenceCounts.erase(count);
    loadedAssets.erase(reference);
    Assets::DropUnused();
}

}
