#pragma once

#include "core/game.h"

namespace game {

/// Reminds the player of the game a day after he last started it.
class TimeNotification : public Component {
public:
    static inline Ref<TimeNotification> Instance;

    std::int64_t reminderDelay = 82800; // seconds

    void CreateNotification(std::int64_t delay, const std::string &body);

private:
    void OnCreated() override;
    void OnStart() override;
};

}
