#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

// The companion is a developer's tool on a desktop in the same network. It finds a running client, reads its
// configuration and metrics, and lays changes over the configuration.
namespace gs::companion {

// The ids of the messages.
struct CompanionCommand {
    static constexpr std::string_view READ_CONFIGURATION = "readConfiguration";
    static constexpr std::string_view CONFIGURATION = "configuration";
    static constexpr std::string_view UPDATE_CONFIGURATION = "update";
    static constexpr std::string_view RESET_CONFIGURATION = "reset";
    static constexpr std::string_view READ_METRICS = "readMetrics";
    static constexpr std::string_view METRICS = "metrics";
    static constexpr std::string_view SHOW_STATS = "showStats";
    static constexpr std::string_view CONNECT = "connect";
    static constexpr std::string_view PING = "ping";
    static constexpr std::string_view PONG = "pong";
};

// The client's end of the connection to the companion.
class CompanionService {
public:
    virtual ~CompanionService() = default;
};

class CompanionDataReceiver {
public:
    virtual ~CompanionDataReceiver() = default;
    // Called on the main thread, with the whole message.
    virtual void OnCompanionDataReceived(std::string_view messageType, const Value &data) = 0;
};

// Hands each command to those who registered for its id.
class CompanionMessagesNotifier {
public:
    virtual ~CompanionMessagesNotifier() = default;

    virtual void Register(CompanionDataReceiver &receiver, std::string_view messageType) = 0;
    virtual void Unregister(CompanionDataReceiver &receiver, std::string_view messageType) = 0;
    virtual void Notify(std::string_view messageType, const Value &data) = 0;
};

// Reports, once, that no companion has connected in time.
class CompanionTimeoutService {
public:
    virtual ~CompanionTimeoutService() = default;

    Signal<CompanionTimeoutService> OnTimeout;
    virtual void CancelTimeout() = 0;

protected:
    void RaiseTimeout() { OnTimeout.Raise(); }
};

}
