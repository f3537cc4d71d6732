#pragma once

namespace game {
class ClientCommandMessage;
}

namespace services {

class GameServer;
struct Guest;

/// One subject of the server's rules. It is told what happens to guests and answers through the server.
class Subject {
public:
    explicit Subject(GameServer &server) : server(server) {}
    virtual ~Subject() = default;
    Subject(const Subject &) = delete;

    virtual void OnFrame() {}
    virtual void OnJoined(Guest &) {}   // he has his number, but no team yet: he hears how things stand
    virtual void OnSpawned(Guest &) {}  // alive and in the city
    virtual void OnDied(Guest &) {}     // lies there; he may still be helped
    virtual void OnArrested(Guest &) {} // in handcuffs
    virtual void OnEscaped(Guest &) {}  // his time is over; what he carries becomes his after this
    /// He respawns, changes team or leaves, which `Guest::going` tells: gives back whatever he held. After the death of
    /// somebody who was not helped it comes with his next life.
    virtual void OnGone(Guest &) {}
    virtual void OnCommand(Guest &, const game::ClientCommandMessage &) {} // those that the server hands to it

protected:
    GameServer &server;
};

}
