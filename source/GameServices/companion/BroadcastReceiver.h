#pragma once

#include "Foundation/Signal.h"
#include "GameServices/companion/Socket.h"
#include "GameServices/log/Logger.h"

namespace gs::companion {

struct CompanionArgs {
    Dictionary data;
};

// Listens for the companion's datagrams, and answers those that look for clients. A malformed datagram ends the
// listening.
class BroadcastReceiver {
public:
    explicit BroadcastReceiver(Dictionary manifest);

    // Handles the next datagram, if one has come.
    void Poll();
    void Dispose() { client.reset(); }

    Signal<BroadcastReceiver, const CompanionArgs &> OnBroadcastReceive;

private:
    void Announce(const std::string &ip) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger<BroadcastReceiver>();
    const Dictionary manifest;
    std::optional<Socket> client;
    Bytes buffer = Bytes(UINT16_MAX);
};

}
