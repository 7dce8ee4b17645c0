#pragma once

#include "Foundation/Signal.h"

#include <exception>
#include <string>
#include <string_view>

namespace Hostside {

enum class ConsoleKind { Error, Assert, Warning, Log, Exception };
enum class StackTraceMode { None, ScriptOnly, Full };

struct ConsoleEntry {
    ConsoleKind kind;
    std::string text;
    // One line for each call, innermost first; empty if the stack trace mode of this kind is None.
    std::string stackTrace;
    bool isFromMainThread;
};

// Receives the engine layer's reports and all log lines. It works from any thread and before anything else exists.
class Console {
public:
    static void Log(std::string_view text) { Write(ConsoleKind::Log, text); }
    static void Warning(std::string_view text) { Write(ConsoleKind::Warning, text); }
    static void Error(std::string_view text) { Write(ConsoleKind::Error, text); }
    static void Exception(const std::exception_ptr &error);
    // Reports a fault in a content file. The text names the file; a stack trace would not lead to the fault, so none is
    // written.
    static void ContentError(std::string_view text);
    static void Write(ConsoleKind kind, std::string_view text);
    // Writes "tag: text".
    static void Write(ConsoleKind kind, std::string_view tag, std::string_view text);

    // By default, plain entries and warnings have no stack trace.
    static StackTraceMode StackTrace(ConsoleKind kind);
    static void SetStackTrace(ConsoleKind kind, StackTraceMode mode);

    // Adds a handler that is called for every entry, on the thread that writes it. What a handler itself writes reaches
    // the handlers, too.
    using Handler = Delegate<void(const ConsoleEntry &)>;
    static Connection AddHandler(Handler handler);
    static void RemoveHandler(const Handler &handler);
    static void RemoveHandler(Connection connection);
};

// Runs a callback that must not disturb its caller: what it throws is reported on the console.
template <typename F>
void Guarded(F &&callback) noexcept {
    try {
        callback();
    } catch (...) {
        Console::Exception(std::current_exception());
    }
}

}

using namespace Hostside;
