#pragma once

#include "core/game.h"

namespace game {

/// Sends the run's first error to the web service.
class ProductionErrorLog : public Component {
public:
    static inline Ref<ProductionErrorLog> Instance;

    bool sending = false;
    std::string errorText;
    int errorCount = 0;
    float lastErrorTime = 0;

    void ForceLog(const std::string &message, const std::string &stackTrace, LogLevel level);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLogLine(const LogLine &line);
    void OnLogMessage(const std::string &message, const std::string &stackTrace, LogLevel level);
    Routine SendError(int player);

    bool forced = false; // the next message is the one to send
};

}
