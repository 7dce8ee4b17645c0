#pragma once

#include "Foundation/Types.h"

#include <string>

// What the phone's native side sends to the clients of its plug-ins: JSON objects with the members of these records.
// Missing texts are empty.
namespace Kelvane::PluginCore {

// The priorities of the phone's own log.
enum class LogSeverity : int32_t { VERBOSE = 2, DEBUG, INFO, WARNING, ERROR, ASSERT };

// The base class of all messages, and of the payloads of the plug-ins.
struct PluginMessage {
    virtual ~PluginMessage() = default;
    static void Describe(TypeDescription<PluginMessage> type);

    std::string Message;
    // The JSON of a payload.
    std::string Data;

protected:
    PluginMessage() = default;
};

struct PluginEvent final : PluginMessage {
    static void Describe(TypeDescription<PluginEvent> type);

    // The event's name.
    std::string Event;
};

struct PluginCallback final : PluginMessage {
    static void Describe(TypeDescription<PluginCallback> type);

    int64_t CallbackId = 0;
};

struct PluginLog final : PluginMessage {
    static void Describe(TypeDescription<PluginLog> type);

    LogSeverity Severity{};
    // The text of a native exception.
    std::string Exception;
    std::string StackTrace;
};

// Implemented by the client of a plug-in, which must be a Target.
class IPluginContextListener {
public:
    virtual ~IPluginContextListener() = default;
    virtual void OnEventReceived(const PluginEvent &event) = 0;
    virtual void OnLogReceived(const PluginLog &log) = 0;
};

}
