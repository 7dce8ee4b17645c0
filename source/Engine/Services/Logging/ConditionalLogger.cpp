#include "Engine/Services/Logging/ConditionalLogger.h"

#include "Engine/Services/Logging/StacktraceLogScope.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameTime.h"

#include <map>

namespace Norvex {

namespace {

// Seconds since the start of the app, by what is being loaded.
using LoadStarts = std::map<std::string, float>;
constinit ProcessWide<LoadStarts> loadStarts;

// "TypedLogger.Warn" for a function somewhere in a class.
std::string CallerOf(const std::source_location &here) {
    const std::string_view signature = here.function_name();
    const std::string_view name = signature.substr(0, signature.find('('));
    return std::string(name.substr(name.rfind(' ') + 1));
}

void Write(const std::string &line) {
    const StacktraceLogScope scope(ConsoleKind::Log);
    Console::Log(line);
}

}

void ConditionalLogger::LogWithTime(std::string_view message, const std::source_location &here) {
    Write(Format("[{0:0.00}] ({1}) {2}", FrameTime::SinceSceneLoad(), CallerOf(here), message));
}

void ConditionalLogger::LogLoad(const std::string &message, const std::string &key, bool isComplete,
                                const std::source_location &here) {
    LoadStarts &starts = loadStarts.Get();
    const float now = FrameTime::UnscaledSinceStart();
    const float start = starts.try_emplace(key, now).first->second;
    if (isComplete)
        starts.erase(key);
    Write(Format("[{0}s] ({1}) {2} [{3}]", now - start, CallerOf(here), message, key));
}

}
