/*
 * Brings console entries from all threads into one order, prints them to the standard error stream
 * and passes them to the handlers. The Write functions and Exception build an entry, with a stack
 * trace if the mode of its kind asks for one, and a process-wide state delivers it under a lock.
 * Faults in content take a path of their own, on which a listener or the set of problems already
 * told can keep them from the console.
 */
#include "Hostside/Frames/Console.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Terminal.h"
#include "Hostside/Frames/ToldProblems.h"

#include <array>
#include <cstdio>
#include <mutex>
#include <unistd.h>

namespace Hostside {

namespace {

// Atomic because SetFilter stores it without taking the console's mutex, while other threads may
// be writing.
constinit std::atomic<Terminal::Filter> terminalFilter = nullptr;

class ConsoleState {
public:
    void Write(const ConsoleEntry &entry) {
        // Recursive, since handlers may write entries of their own. Other threads wait for their turn.
        const std::lock_guard lock(mutex);
        // The filter decides only about printing. The handlers get the entry even if it was
        // refused here.
        if (const Terminal::Filter filter = terminalFilter; !filter || filter(entry))
            Print(entry);
        try {
            onEntry.Raise(entry);
        } catch (const std::exception &error) {
            // Printed directly: as a console entry, the error would reach the same handler again, without end.
            std::fprintf(stderr, "A console handler failed: %s\n", error.what());
        }
    }

    // Changes to the handlers take the same mutex as Write, so another thread cannot change them
    // while an entry is being delivered. A handler can do so itself, since the mutex is recursive.
    template <typename F>
    auto Locked(F &&action) {
        const std::lock_guard lock(mutex);
        return action(onEntry);
    }

    // Indexed by ConsoleKind, so the order must match that enum: Error, Assert, Warning, Log,
    // Exception. The modes are atomic because they are read and set without the mutex.
    std::array<std::atomic<StackTraceMode>, 5> modes{StackTraceMode::ScriptOnly, StackTraceMode::ScriptOnly,
                                                     StackTraceMode::None, StackTraceMode::None,
                                                     StackTraceMode::ScriptOnly};

private:
    static void Print(const ConsoleEntry &entry) {
        std::fprintf(stderr, "%s%s\n", PrefixOf(entry.kind), entry.text.c_str());
        if (!entry.stackTrace.empty())
            std::fprintf(stderr, "%s\n", entry.stackTrace.c_str());
    }

    static const char *PrefixOf(ConsoleKind kind) {
        switch (kind) {
        case ConsoleKind::Log:
        case ConsoleKind::Exception:
            return "";
        case ConsoleKind::Warning:
            return "Warning: ";
        // Error and Assert both end up here.
        default:
            return "Error: ";
        }
    }

    std::recursive_mutex mutex;
    Signal<ConsoleState, const ConsoleEntry &> onEntry;
};

constinit ProcessWide<ConsoleState> console;

// On Linux the main thread's id equals the process id.
bool IsMainThread() { return getpid() == gettid(); }

}

void Terminal::SetFilter(Filter filter) { terminalFilter = filter; }

// The stack from the first caller outside this class on.
static std::string CallersStack() {
    // The error is never thrown. It is made only for the stack that it records.
    std::string stack = Foundation::Error("").StackText();
    while (stack.starts_with("  at Hostside::Console::"))
        stack.erase(0, stack.find('\n') + 1);
    return stack;
}

void Console::Write(ConsoleKind kind, std::string_view text) {
    std::string stack;
    // The stack is gathered only if it is wanted, which spares plain log lines the work.
    if (StackTrace(kind) != StackTraceMode::None)
        stack = CallersStack();
    console.Get().Write({kind, std::string(text), std::move(stack), IsMainThread()});
}

static constinit ProcessWide<std::set<std::string>> toldProblems;
std::set<std::string> &ToldProblems() { return toldProblems.Get(); }

void Console::ContentError(std::string_view text) {
    // A listener takes the problem in place of the console, so it is neither printed nor passed to
    // handlers. Here and below the thread is checked first, which keeps other threads away from
    // the listener and from the set, which has no lock.
    if (IsMainThread() && ProblemListener::current)
        return ProblemListener::current->hear(std::string(text));
    // Leaves out a problem once if a check of all files has already reported it. If it comes again, the file may have
    // been mended and broken anew, so it is reported.
    if (IsMainThread() && ToldProblems().erase(std::string(text)) > 0)
        return;
    console.Get().Write({ConsoleKind::Error, std::string(text), "", IsMainThread()});
}

void Console::Write(ConsoleKind kind, std::string_view tag, std::string_view text) {
    Write(kind, std::string(tag) + ": " + std::string(text));
}

void Console::Exception(const std::exception_ptr &error) {
    constexpr std::string_view stackStart = "\n  at ";
    const std::string text = Describe(error);
    // Splits the description where the stack begins: "Failed\n  at A\n  at B" gives the text
    // "Failed" and the trace "  at A\n  at B". Without a stack, `end` is npos and substr keeps the
    // whole text.
    const size_t end = text.find(stackStart);
    ConsoleEntry entry{ConsoleKind::Exception, text.substr(0, end), "", IsMainThread()};
    if (end != std::string::npos && StackTrace(ConsoleKind::Exception) != StackTraceMode::None)
        entry.stackTrace = text.substr(end + 1);
    console.Get().Write(entry);
}

StackTraceMode Console::StackTrace(ConsoleKind kind) { return console.Get().modes[size_t(kind)]; }

void Console::SetStackTrace(ConsoleKind kind, StackTraceMode mode) { console.Get().modes[size_t(kind)] = mode; }

Connection Console::AddHandler(Handler handler) {
    return console.Get().Locked([&handler](auto &onEntry) { return onEntry.Add(std::move(handler)); });
}

void Console::RemoveHandler(const Handler &handler) {
    console.Get().Locked([&handler](auto &onEntry) { return onEntry.Remove(handler); });
}

void Console::RemoveHandler(Connection connection) {
    console.Get().Locked([connection](auto &onEntry) { return onEntry.Remove(connection); });
}

}
