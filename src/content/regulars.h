#pragma once

namespace services {
class Records;
}

namespace content {

/// Those who are always there, so that whoever comes first meets somebody. They join the game server of this machine.
void InviteRegulars(services::Records &records);

}
