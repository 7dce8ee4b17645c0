#include "Engine/Services/Logging/ConditionalLogger.h"

#include "Engine/Services/Logging/MethodBaseExt.h"
#include "Engine/Services/Logging/StacktraceLogScope.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Time.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameTime.h"

#include <fstream>
#include <map>

namespace Norvex {

namespace {

struct ConditionalLog {
    // When a load began, in seconds since the start of the app, and how long it took.
    struct Timer {
        float start;
        std::optional<float> duration;
    };

    // Returns 0 at the start of a load, and its duration in seconds at the end.
    float Time(const std::string &key, bool isComplete) {
        const float now = FrameTime::UnscaledSinceStart();
        Timer &timer = timers.try_emplace(key, Timer{now}).first->second;
        if (isComplete && !timer.duration)
            timer.duration = now - timer.start;
        return isComplete ? *timer.duration : 0;
    }
    // Returns whether the file can be written.
    bool OpenFile() {
        if (!file.is_open()) {
            file.open(Folders::PersistentData() / "conditional_log.txt", std::ios::app);
            file << Format("\n--------- Session Start {0} ---------\n", DateTime::Now());
        }
        return file.good();
    }

#ifdef CONDITIONAL_LOG_TO_FILE
    bool logToFile = true;
#else
    bool logToFile = false;
#endif
    std::ofstream file;
    std::map<std::string, Timer> timers;
};
constinit ProcessWide<ConditionalLog> conditionalLog;

}

void ConditionalLogger::SetLogToFile(bool logToFile) { conditionalLog.Get().logToFile = logToFile; }

void ConditionalLogger::DoLog(const std::string &message) {
    ConditionalLog &log = conditionalLog.Get();
    log.logToFile = log.logToFile && log.OpenFile();
    if (log.logToFile) {
        log.file << message << std::endl;
        return;
    }
    const StacktraceLogScope scope(ConsoleKind::Log);
    Console::Log(message);
}

void ConditionalLogger::OnDomainReload() {
    conditionalLog.Get().file = std::ofstream();
    conditionalLog.Get().timers.clear();
}

void ConditionalLogger::LogWithTime(std::string_view message, const Here &here) {
    DoLog(Format("[{0:0.00}] ({1}) {2}", FrameTime::SinceSceneLoad(), MethodBaseExt::CleanFullName(here), message));
}

std::string ConditionalLogger::BundleLine(const std::string &bundle, bool isComplete, bool didSucceed,
                                          int64_t dependencies, const Here &here) {
    const float seconds = conditionalLog.Get().Time(bundle, isComplete);
    const std::string caller = MethodBaseExt::CleanFullName(here);
    if (!isComplete)
        return Format("[{0}s] ({1}) Start load bundle [{2}], deps: [{3}]", seconds, caller, bundle, dependencies);
    conditionalLog.Get().timers.erase(bundle);
    return Format("[{0}s] ({1}) End load bundle. didSucceed: {2} [{3}]", seconds, caller, didSucceed ? "True" : "False",
                  bundle);
}

std::string ConditionalLogger::AssetLine(const std::string &guid, const std::string &bundleName, bool isComplete,
                                         const Here &here) {
    return Format("[{0}] ({1}) {2} load asset {3} [{4}]", conditionalLog.Get().Time(guid, isComplete),
                  MethodBaseExt::CleanFullName(here), isComplete ? "End" : "Start",
                  bundleName.empty() ? "" : " [Bundle: " + bundleName + "]", guid);
}

}
