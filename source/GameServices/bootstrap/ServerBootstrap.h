#pragma once

#include "GameServices/bootstrap/AbstractBootstrap.h"

#include <vector>

namespace gs::connection {
class Connection;
}

namespace gs::bootstrap {

// Gathers what the services need for their start into one request, "sbs". The client starts when the request and all
// dependencies have succeeded. If the request fails, the start fails at once.
class ServerBootstrap final : public AbstractBootstrap {
public:
    explicit ServerBootstrap(connection::Connection &conn) : conn(conn) {}
    static void Describe(TypeDescription<ServerBootstrap> type);

    void Start(di::Injector &injector) override;

private:
    void OnAnswer(const Dictionary &envelope);
    // Passes the answer to the services. Returns false and logs why if the bootstrap has failed.
    bool HandOut(const Dictionary &envelope);
    void CountDown();

    connection::Connection &conn;
    std::vector<Bootstrappable *> bootstrappables;
    int32_t numPending = 0;
    bool success = false;
};

}
