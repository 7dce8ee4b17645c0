/*
 * Builds log records and turns them into JSON. The constructor gives a record a random id and the
 * current time, and keeps its own copy of the message's text or function. ToString gets the text
 * through MessageText, so a message function runs during that call.
 */
#include "CommonSdk/Logging/LogInfo.h"

#include "CommonSdk/Utils/TimeFunctions.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(LogLevel, "Kelvane.CommonSdk.Logging.LogLevel", {"Trace", LogLevel::Trace}, {"Debug", LogLevel::Debug},
               {"Info", LogLevel::Info}, {"Warn", LogLevel::Warn}, {"Error", LogLevel::Error}, {"None", LogLevel::None})

LogInfo::LogInfo(LogLevel level, std::string_view category, const LogMessage &message, std::exception_ptr exception,
                 const CallSite &site)
    : id(Uuid::Random()), timestamp(TimeFunctions::Instance()->CurrentTimeMillis()), level(level), category(category),
      exception(std::move(exception)), methodName(site.method), lineNumber(site.line), path(site.path),
      message(message.Keep()) {}

std::string LogInfo::MessageText() const {
    // The pointer is null if the message holds a text, and only then is std::get reached, which
    // would throw for a function.
    const auto *makeText = std::get_if<LogMessage::Function>(&message);
    return makeText ? (*makeText)() : std::get<std::string>(message);
}

std::string LogInfo::ToString() const {
    // Describe is only called for a record that has an exception; otherwise the field gets an
    // empty value.
    return Json::Stringify(Dictionary{{"Id", ToText(id)},
                                      {"Timestamp", timestamp},
                                      {"Level", NameOf(level)},
                                      {"Category", category},
                                      {"MessageText", MessageText()},
                                      {"LogContext", logContext},
                                      {"Exception", exception ? Value(Describe(exception)) : Value()},
                                      {"MethodName", methodName},
                                      {"LineNumber", lineNumber},
                                      {"Path", path}});
}

}
