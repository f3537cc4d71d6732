#pragma once

#include "engine/device.h"

namespace game {

/// Stands in for a phone's game services where there are none. Signing in always succeeds, as a player of this
/// installation's own.
class DeskGames : public engine::GameServices {
public:
    bool Available() override { return true; }
    bool Authenticated() override { return signedIn; }
    void Authenticate() override;
    void SignOut() override;
    std::string PlayerId() override;
    std::string DisplayName() override;
    std::string SignedProof() override;
    void LoadCompletedAchievements(
        std::function<void(const std::vector<std::string> &completed, const std::string &error)> answer) override;
    void ReportAchievement(const std::string &id, double percent) override;

private:
    bool signedIn = false;
};

}
