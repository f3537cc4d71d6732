#pragma once

#include "engine/event.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Sign-in to the platform's game services and achievements.
class GameServices {
public:
    virtual ~GameServices() = default;
    virtual bool Available() { return false; }
    virtual bool Authenticated() { return false; }
    virtual void Authenticate() { StateChanged(false, "not available"); }
    virtual void SignOut() {}
    virtual std::string PlayerId() { return {}; }
    virtual std::string DisplayName() { return {}; }
    virtual std::string SignedProof() { return {}; } // what the web service can check the player's identifier with
    /// Their identifiers, or why they could not be loaded.
    virtual void LoadCompletedAchievements(
        std::function<void(const std::vector<std::string> &completed, const std::string &error)> answer) {
        answer({}, "not available");
    }
    virtual void ReportAchievement(const std::string &, double /*percent*/) {}

    Event<bool, const std::string &> StateChanged; // authenticated, error text
};

/// Full-screen and rewarded adverts.
class Adverts {
public:
    enum class Kind { Interstitial, Rewarded, AppOpen };

    virtual ~Adverts() = default;
    virtual void Initialize(std::function<void()> done) { done(); }
    virtual void Load(Kind kind, bool /*personalized*/) { FailedToLoad(kind, "not available"); }
    virtual bool Loaded(Kind) { return false; }
    virtual void Show(Kind kind) { FailedToShow(kind, "not available"); }
    virtual void Discard(Kind) {}
    virtual bool ConsentNeeded() { return false; }

    Event<Kind> LoadDone, Closed, RewardEarned;
    Event<Kind, const std::string &> FailedToLoad, FailedToShow;
    Event<bool> ForegroundChanged;
};

class Notifications {
public:
    virtual ~Notifications() = default;
    virtual void AskPermission(std::function<void(bool)> answer) { answer(false); }
    virtual void Schedule(int /*id*/, const std::string & /*title*/, const std::string & /*text*/,
        const std::string & /*icon*/, float /*seconds*/) {}
    virtual void CancelAll() {}
};

/// Where the game came from: there it is rated and renewed.
class Store {
public:
    virtual ~Store() = default;
    virtual bool Available() { return false; }
    virtual void OpenPage() {}
};

/// What a phone would offer. By default the local answer is "not available"; tests put well-behaved stand-ins in their
/// place.
class Device {
public:
    static GameServices &Games();
    static engine::Adverts &Adverts();
    static engine::Notifications &Notifications();
    static engine::Store &Store();
    static void Use(std::unique_ptr<GameServices> services);
    static void Use(std::unique_ptr<engine::Adverts> adverts);
    static void Use(std::unique_ptr<engine::Notifications> notifications);
    static void Use(std::unique_ptr<engine::Store> store);

    static void OpenLink(const std::string &address);
    static std::string Version();
};

}
