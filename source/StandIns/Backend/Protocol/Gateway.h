#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What a player asks for.
struct Call {
    std::string player;
    // In a handler of Gateway::OnOutOfBand, null if the request has no data for this handler.
    Dictionary parameters;
};

// Ends a named operation with the result {"error": code, "message": message}, and takes back what it has changed.
class OperationRefusal : public Error {
public:
    OperationRefusal(Value code, std::string message) : Error(std::move(message)), code(std::move(code)) {}

    Value code;
};

// Receives the requests of the game-services client: POST /gs/<game id>/<name>. Finds out which player asks, and calls
// the handlers that the services have registered.
class Gateway : public Service {
public:
    using Handler = std::function<Dictionary(const Call &call)>;

    explicit Gateway(Frame &frame);

    // Registers the handler that answers all requests with this name.
    void OnRequest(std::string name, Handler handler);
    // Registers an operation, which clients run with the request "aOp". The handler gives the result.
    void OnOperation(std::string name, Handler handler);
    // Registers a part of "sbs", the request with which a client starts. The handler gives what the answer has under
    // the same key.
    void OnBootstrap(std::string key, Handler handler);
    // Registers a handler that runs after each request, even if the request has no data under the key. The handler
    // gives what the answer has under the same key, or null for nothing.
    void OnOutOfBand(std::string key, Handler handler);

private:
    using Handlers = std::map<std::string, Handler, std::less<>>;

    Answer Receive(const Request &request);
    Dictionary ExchangeOutOfBand(const Call &call);
    Dictionary RunOperation(const Call &call);
    Dictionary Bootstrap(const Call &call);

    Handlers requests, operations, bootstrapParts, outOfBand;
};

}
