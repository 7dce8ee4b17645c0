/*
 * Maps the message records to JSON. The quoted names are the contract with the native side, so
 * renaming a C++ field is harmless as long as its text stays. The base describes the shared fields
 * once, and the derived records add their own.
 */
#include "PluginCoreSdk/PluginMessages.h"

#include "Foundation/Describe.h"

namespace Kelvane::PluginCore {

DESCRIBED_ENUM(LogSeverity, "Kelvane.PluginCore.LogSeverity", {"VERBOSE", LogSeverity::VERBOSE},
               {"DEBUG", LogSeverity::DEBUG}, {"INFO", LogSeverity::INFO}, {"WARNING", LogSeverity::WARNING},
               {"ERROR", LogSeverity::ERROR}, {"ASSERT", LogSeverity::ASSERT})

void PluginMessage::Describe(TypeDescription<PluginMessage> type) {
    // Abstract, as the protected constructor lets only derived messages be created.
    type.Abstract().Field<&PluginMessage::Message>("Message").Field<&PluginMessage::Data>("Data");
}

void PluginEvent::Describe(TypeDescription<PluginEvent> type) {
    type.Base<PluginMessage>().Field<&PluginEvent::Event>("Event");
}

void PluginCallback::Describe(TypeDescription<PluginCallback> type) {
    type.Base<PluginMessage>().Field<&PluginCallback::CallbackId>("CallbackId");
}

void PluginLog::Describe(TypeDescription<PluginLog> type) {
    type.Base<PluginMessage>()
        .Field<&PluginLog::Severity>("Severity")
        .Field<&PluginLog::Exception>("Exception")
        .Field<&PluginLog::StackTrace>("StackTrace");
}

}
