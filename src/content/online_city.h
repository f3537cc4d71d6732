#pragma once

namespace services {
class GameServer;
}

namespace content {

/// Tells a game server where things stand in the city, and parks one car at the kerb for everybody who begins there.
void FurnishServer(services::GameServer &server);

}
