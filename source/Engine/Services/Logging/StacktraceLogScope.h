#pragma once

#include "Hostside/Frames/Console.h"

#include <string>

namespace Norvex {

// Leaves out stack traces in the console for one kind of entries, as long as this exists.
class StacktraceLogScope {
public:
    explicit StacktraceLogScope(ConsoleKind kind)
        : prevLogType(kind), prevStackTraceLogType(Console::StackTrace(kind)) {
        Console::SetStackTrace(kind, StackTraceMode::None);
    }
    ~StacktraceLogScope() { Console::SetStackTrace(prevLogType, prevStackTraceLogType); }
    StacktraceLogScope(const StacktraceLogScope &) = delete;
    StacktraceLogScope &operator=(const StacktraceLogScope &) = delete;

    // Writes one plain line without a stack trace.
    static void Log(const std::string &message) {
        const StacktraceLogScope scope(ConsoleKind::Log);
        Console::Log("SLS: " + message);
    }

private:
    ConsoleKind prevLogType;
    StackTraceMode prevStackTraceLogType;
};

}
