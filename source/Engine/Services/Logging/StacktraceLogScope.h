#pragma once

#include "Hostside/Frames/Console.h"

#include <string>

namespace Norvex {

// Keeps stacks out of the console for one kind of entries, for as long as this lives.
class StacktraceLogScope {
public:
    explicit StacktraceLogScope(ConsoleKind kind)
        : prevLogType(kind), prevStackTraceLogType(Console::StackTrace(kind)) {
        Console::SetStackTrace(kind, StackTraceMode::None);
    }
    ~StacktraceLogScope() { Console::SetStackTrace(prevLogType, prevStackTraceLogType); }
    StacktraceLogScope(const StacktraceLogScope &) = delete;
    StacktraceLogScope &operator=(const StacktraceLogScope &) = delete;

    // One plain line without a stack.
    static void Log(const std::string &message) {
        const StacktraceLogScope scope(ConsoleKind::Log);
        Console::Log("SLS: " + message);
    }

private:
    ConsoleKind prevLogType;
    StackTraceMode prevStackTraceLogType;
};

}
