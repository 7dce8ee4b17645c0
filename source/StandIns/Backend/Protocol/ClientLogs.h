#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Keeps the newest log entries of clients: those that come along with their requests (out of band "l"), and the batches
// of the log service (POST /logs/submit).
class ClientLogs : public Service {
public:
    explicit ClientLogs(Frame &frame);

    // The player's entries in their order, each once.
    List Entries(std::string_view player);
    // The bodies of all batches, as {"context": …, "logs": […]}.
    List Batches();

private:
    Dictionary TakeEntries(const Call &call);
    int64_t Acknowledge(const std::string &player, int64_t first, int64_t end, bool hasLostSome);
    Answer TakeBatch(const Request &request);
};

}
