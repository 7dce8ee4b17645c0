#pragma once

#include "StandIns/Backend/Http/Exchange.h"

#include <functional>
#include <memory>

namespace StandIns {

// How much of an answer goes out before the connection is closed.
enum class Delivery { Whole, HalfOfBody, Nothing };

// Speaks HTTP on a port of 127.0.0.1. Each connection serves a single request, on a thread of its own, so an answer may
// be held back for any time. The server keeps its port even while it refuses connections.
class HttpServer {
public:
    struct Outcome {
        Answer answer;
        Delivery delivery = Delivery::Whole;
    };
    // Called on the connections' threads.
    using Handler = std::function<Outcome(Request request)>;

    // Port 0 is any free one. One that is taken throws a PortError.
    HttpServer(int port, Handler handler);
    ~HttpServer();

    int Port() const;
    bool IsListening() const;
    void Listen();
    // Refuses new connections and cuts the open ones. It waits for the handlers, so `release` must end all that holds
    // them.
    void Close(const std::function<void()> &release);

private:
    class Listener;
    const std::unique_ptr<Listener> listener;
};

class PortError : public Error {
    using Error::Error;
};

}
