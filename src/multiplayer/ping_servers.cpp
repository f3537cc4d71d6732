#include "multiplayer/ping_servers.h"

namespace game {

bool PingServers::needToLoad() const {
    Unbuilt("PingServers::needToLoad");
    return false;
}

void PingServers::AddMPMainMenu(MPMainMenu &) { Unbuilt("PingServers::AddMPMainMenu"); }

int PingServers::AddPingServers(const std::vector<std::string> &, int) {
    Unbuilt("PingServers::AddPingServers");
    return 0;
}

std::string PingServers::GetServerHostname(int) const {
    Unbuilt("PingServers::GetServerHostname");
    return {};
}

int PingServers::GetServerPing(int) const {
    Unbuilt("PingServers::GetServerPing");
    return 0;
}

int PingServers::GetServerTmpPing(int) const {
    Unbuilt("PingServers::GetServerTmpPing");
    return 0;
}

void PingServers::IncreaseServersOnline(int) { Unbuilt("PingServers::IncreaseServersOnline"); }

void PingServers::PausePingUpdate() { Unbuilt("PingServers::PausePingUpdate"); }

void PingServers::ResumePingUpdate() { Unbuilt("PingServers::ResumePingUpdate"); }

void PingServers::OnCreated() {}

}
