#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Queues events for players. Each is sent with every answer, under the out-of-band key "e", until the client
// acknowledges it.
class ServerEvents : public Service {
public:
    explicit ServerEvents(Frame &frame);

    // Returns the event's sequence number.
    int32_t Queue(std::string_view player, std::string_view type, const Dictionary &data = {});
    // The events not yet acknowledged, as {"t": type, "d": data, "s": number}.
    List Waiting(std::string_view player);

private:
    Dictionary Deliver(const Call &call);
};

}
