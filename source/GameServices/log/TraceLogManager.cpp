/*
 * Writes log records to the console, with minimum levels taken from a debug flag. A change of the
 * flags rebuilds the levels, and Log checks them before it formats anything. An error among the
 * arguments is written separately after the text.
 */
#include "GameServices/log/TraceLogManager.h"

#include "Foundation/Describe.h"
#include "GameServices/debug/Debug.h"
#include "Hostside/Frames/Console.h"

namespace gs::log {

TraceLogManager::TraceLogManager(debug::Debug *debug) : debug(debug) {
    // Without debug flags the evaluator keeps its empty configuration, which lets Error and above
    // through. UpdateConfiguration is then never subscribed, so it can use the pointer unchecked.
    if (!debug)
        return;
    debug->OnChange.Add(Delegate(this, &TraceLogManager::UpdateConfiguration));
    UpdateConfiguration();
}

void TraceLogManager::UpdateConfiguration() {
    logLevelEvaluator.SetConfiguration(TranslateConfiguration(debug->GetDebug(debug::DebugFlags::LOGGING)));
}

LogLevelEvaluator::Levels TraceLogManager::TranslateConfiguration(const Value &flag) {
    if (flag.IsDictionary())
        return ConvertConfiguration(flag.AsDictionary());
    if (flag.IsNull())
        return {};
    // A single value becomes the level of all loggers: 2 gives {".default": Warn}, and true counts
    // as Debug.
    return ConvertConfiguration({{LogLevelEvaluator::DefaultKey, flag == Value(true) ? Value(LogLevel::Debug) : flag}});
}

LogLevelEvaluator::Levels TraceLogManager::ConvertConfiguration(const Dictionary &levels) {
    LogLevelEvaluator::Levels converted;
    for (const auto &[name, value] : levels ? levels : Dictionary()) {
        if (const std::optional<int32_t> number = TryConvert<int32_t>(value))
            converted.emplace(name, LogLevel(*number));
    }
    return converted;
}

bool TraceLogManager::IsLogEnabled(std::string_view name, LogLevel level) {
    return logLevelEvaluator.IsLogEnabled(name, level);
}

void TraceLogManager::Log(LogLevel level, std::string_view name, std::string_view format, LogArguments args) {
    if (IsLogEnabled(name, level))
        Emit(DateTime::Now(), level, name, format, args, FindError(args));
}

void TraceLogManager::Emit(const DateTime &date, LogLevel level, std::string_view name, std::string_view format,
                           LogArguments args, const std::exception_ptr &exception) {
    const ConsoleKind kind = level == LogLevel::Error  ? ConsoleKind::Error
                             : level == LogLevel::Warn ? ConsoleKind::Warning
                                                       : ConsoleKind::Log;
    // The finished message goes in as an argument and not as part of the format, so braces in it
    // are not read as placeholders.
    Console::Write(
        kind, Format("{0:yyyy-MM-dd HH:mm:ss.fff} {1} {2} {3}", date, NameOf(level), name, SafeFormat(format, args)));
    if (exception)
        Console::Exception(exception);
}

void TraceLogManager::Describe(TypeDescription<TraceLogManager> type) {
    type.Interface<LogManager>().Constructor<debug::Debug *>();
}
DESCRIBED_TYPE(TraceLogManager, "gs.log.TraceLogManager")

}
