#pragma once

#include "core/game.h"
#include "engine/transport.h"

namespace game {

class MPMainMenu;
class PingServerMessage;

struct PingServerInfo {
    static constexpr int NotMeasured = 0, UnderWay = -1;
    int id = 0; // also of the region
    std::string name, ip;
    int port = 0;
    int ping = NotMeasured;                  // milliseconds
    int tmpPing = 0;                         // the last known one
    int onlineServers = 0, totalServers = 0; // of the region
};

/// Measures, one after the other, how long a message takes to each region and back, while the online menu is open.
class PingServers : public Component {
public:
    static inline Ref<PingServers> Instance;

    Ref<MPMainMenu> mpMainMenu;
    std::vector<PingServerInfo> pingServersInfo;
    float serversLoadTime = 0, nextPingTime = 0, pingTimeout = 0; // seconds
    RoutineHandle pingRoutine;

    bool loaded() const { return !pingServersInfo.empty(); }
    bool needToLoad() const;
    void AddMPMainMenu(MPMainMenu &menu);
    /// From the fields of the server list; the number of the first field after it.
    int AddPingServers(const std::vector<std::string> &fields, int start);
    /// The same for regions already cut out of the list. None: they stay, and only their servers are counted anew.
    void TakeRegions(const std::vector<std::string> &fields);
    std::string GetServerHostname(int id) const;
    int GetServerPing(int id) const;
    int GetServerTmpPing(int id) const;
    void IncreaseServersOnline(int id);
    void PausePingUpdate();
    void ResumePingUpdate();

private:
    void OnCreated() override;
    Routine Measure();
    void MeasureNext();
    const PingServerInfo *Find(int id) const;
    void OpenPingConnection(int place);
    void ClosePingConnection();
    void PollPingConnection();
    void HandlePingMessage(const PingServerMessage &message);
    void SendPingMessage(int number, int value, int channel);

    std::unique_ptr<TransportHost> transport; // while a measurement is under way
    int connectionId = -1;
    static constexpr int NoServer = -1;
    int underWay = NoServer; // place in the list
    bool connected = false;
};

}
