#pragma once

#include "engine/object.h"
#include "engine/transport.h"

namespace services {

/// Measures for whoever connects how long a message takes there and back.
class PingServer : public engine::Component {
public:
    static constexpr int Port = 7701;
    int port = Port;
    bool silent = false; // never answers

private:
    void OnStart() override;
    void OnFrame() override;

    std::unique_ptr<engine::TransportHost> transport;
    std::map<int, double> asked; // by connection: when
};

}
