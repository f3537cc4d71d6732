/*
 * Keeps one table from address to maker and finished asset, and makes an asset the first time it
 * is wanted. GetAny makes it in the caller's thread; LoadAny hands the work to a job and then
 * answers everyone who asked meanwhile. One lock guards the table and the asset pointers, but it
 * is let go while a maker runs. The waiting lists are used without it, so LoadAny belongs to the
 * thread in which its answers arrive.
 */
#include "engine/assets.h"

#include "engine/event.h"
#include "engine/jobs.h"
#include "engine/log.h"

#include <mutex>

namespace engine {

namespace {

using Any = std::shared_ptr<void>;

struct Entry {
    std::function<Any()> make;
    Any asset; // once it has been asked for, until it is dropped
    std::vector<std::function<void(Any)>> waiting;
};

struct Shelf {
    std::mutex lock;
    std::map<std::string, Entry, std::less<>> entries; // never erased from, so an entry stays where it is
};

Shelf &Known() {
    // Never deleted, so whatever still runs while the program ends finds it.
    static Shelf &shelf = *new Shelf;
    return shelf;
}

Entry *Find(std::string_view address) {
    std::lock_guard held(Known().lock);
    auto found = Known().entries.find(address);
    if (found != Known().entries.end()) return &found->second;
    Log::Error("there is no asset at \"{}\"", address);
    return nullptr;
}

Any Present(Entry &entry) {
    std::lock_guard held(Known().lock);
    return entry.asset;
}

/// The first one made is kept, in case two were made at the same time.
Any Make(Entry &entry, const std::string &address) {
    // Stays null when the maker throws, and the next request then tries again.
    Any made;
    try {
        made = entry.make();
    } catch (...) {
        Log::Error("the asset \"{}\" could not be loaded", address);
        ReportException(nullptr);
    }
    std::lock_guard held(Known().lock);
    if (!entry.asset) entry.asset = std::move(made);
    return entry.asset;
}

}

void Assets::RegisterAny(const std::string &address, std::function<Any()> make) {
    std::lock_guard held(Known().lock);
    // Registering an address again replaces only the maker: an asset already made stays until it
    // is dropped.
    Known().entries[address].make = std::move(make);
}

bool Assets::Exists(std::string_view address) {
    std::lock_guard held(Known().lock);
    return Known().entries.contains(address);
}

Assets::Any Assets::GetAny(std::string_view address) {
    Entry *entry = Find(address);
    if (!entry) return nullptr;
    Any present = Present(*entry);
    return present ? present : Make(*entry, std::string(address));
}

void Assets::LoadAny(std::string_view address, std::function<void(Any)> loaded) {
    Entry *entry = Find(address);
    Any present = entry ? Present(*entry) : nullptr;
    if (!entry || present) {
        loaded(present);
        return;
    }
    entry->waiting.push_back(std::move(loaded));
    if (entry->waiting.size() > 1) return; // on its way
    auto result = std::make_shared<Any>();
    Jobs::Run([=, address = std::string(address)] { *result = Make(*entry, address); },
        [=] {
            // The list is emptied first, so a callback that asks for the same address again does
            // not lengthen the list being walked.
            for (auto &tell : std::exchange(entry->waiting, {})) {
                try {
                    tell(*result);
                } catch (...) {
                    ReportException(nullptr);
                }
            }
        });
}

void Assets::DropUnused() {
    std::vector<Any> dropped; // destroyed outside the lock: one asset may hold another
    std::lock_guard held(Known().lock);
    for (auto &[address, entry] : Known().entries) {
        // A count of 1 means that only the table holds it. If A holds B and nobody else holds
        // either, A goes now and B at the next call.
        if (entry.asset.use_count() == 1) dropped.push_back(std::move(entry.asset));
    }
}

}
