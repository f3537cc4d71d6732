/*
 * Listens to the log and reports errors to the web service. OnLogMessage counts errors, keeps the
 * text of the first one and starts SendError, which posts it. The sending flag stops further
 * errors from starting more reports, and ForceLog gets past both limits. Texts go through
 * WithoutSecrets before they are stored.
 */
#include "core/production_error_log.h"

#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/device.h"
#include "engine/text.h"
#include "engine/time.h"
#include "multiplayer/mp_client.h"

namespace game {

namespace {

/// Addresses may carry names and keys: only their host is kept. The player's own keys are never sent.
std::string WithoutSecrets(std::string text) {
    if (const PlayerData *player = PlayerData::Instance.Get())
        for (const std::string &key : {player->multiplayerUid, player->gsPlayerId})
            if (!key.empty()) text = Replace(std::move(text), key, "…");
    // Everything from the first slash or question mark after the host up to the next space, line
    // end or quote is cut: host/page?id=7 failed becomes host failed. An address that ends right
    // after its host loses nothing.
    for (std::size_t at = text.find("://"); at != std::string::npos; at = text.find("://", at + 3)) {
        const std::size_t host = at + 3, path = text.find_first_of("/? \n\"'", host);
        if (path == std::string::npos || text[path] == ' ' || text[path] == '\n') continue;
        const std::size_t end = text.find_first_of(" \n\"'", path);
        text.erase(path, end == std::string::npos ? end : end - path);
    }
    return text;
}

}

void ProductionErrorLog::OnCreated() { Instance = this; }
// Listening is tied to being enabled, and OnDisabled must remove the very same pair, or the log
// would go on calling this object.
void ProductionErrorLog::OnEnabled() { Log::Written().Add(this, &ProductionErrorLog::OnLogLine); }
void ProductionErrorLog::OnDisabled() { Log::Written().Remove(this, &ProductionErrorLog::OnLogLine); }

void ProductionErrorLog::OnLogLine(const LogLine &line) { OnLogMessage(line.text, line.source, line.level); }

void ProductionErrorLog::ForceLog(const std::string &message, const std::string &stackTrace, LogLevel level) {
    // Clearing the flag lets a report start although one was started before. The level still has
    // to be an error or exception.
    sending = false;
    forced = true;
    OnLogMessage(message, stackTrace, level);
    forced = false;
}

void ProductionErrorLog::OnLogMessage(const std::string &message, const std::string &stackTrace, LogLevel level) {
    if ((level != LogLevel::Error && level != LogLevel::Exception) || !MPClient::Instance) return;
    lastErrorTime = Time::Now();
    ++errorCount;
    // Later errors only move the count and the time. A forced message replaces the text.
    if (errorCount == 1 || forced) {
        errorText =
            fmt::format("({})({}) {}{}\n\n", ToText(lastErrorTime), level == LogLevel::Error ? "Error" : "Exception",
                WithoutSecrets(message), stackTrace.empty() ? " " : "\n" + WithoutSecrets(stackTrace));
    }
    if (sending) return;
    // Set before the start, so an error logged while sending does not start a second report.
    sending = true;
    Start(SendError(PlayerData::Instance ? PlayerData::Instance->GetMultiplayerId() : 0));
}

// The number is taken by value, as the routine lives on after its caller has returned.
Routine ProductionErrorLog::SendError(int player) {
    if (errorCount < 2 || Time::Now() - lastErrorTime < 5) co_await NextFrame();
    if (!WebService::Available()) co_return;
    // The text is read only now, after any wait, so it is the latest one stored.
    const Fields form{{"version", Device::Version()}, {"player", std::to_string(player)}, {"error", errorText}};
    const WebAnswer answer = WebService::Post("gameerrorlog.php", form);
    co_await Answered(answer);
}

}
