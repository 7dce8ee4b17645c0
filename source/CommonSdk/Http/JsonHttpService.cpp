/*
 * Reads the JSON text of a response into a record, on behalf of Detail::Deserialize, which calls
 * ReadJsonAnswer only for a status of 200 to 299. The caller's populate function does the parsing;
 * the code here decides whether there is anything to parse, logs, and chooses the exception for a
 * failure.
 */
#include "CommonSdk/Http/JsonHttpService.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

static Logger &LoggerOf(Detail::JsonReading reading) {
    static Logger &service = LoggerManager::GetLogger("Kelvane.CommonSdk.Http.JsonHttpService");
    static Logger &extension = LoggerManager::GetLogger("Kelvane.CommonSdk.Http.Extensions.JsonHttpServiceExtensions");
    return reading == Detail::JsonReading::Service ? service : extension;
}

static bool IsNoJsonValue(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    // Blank text, " null" and "null\n" count as no value, but "nullable" does not. Looking at the
    // first character avoids trimming a long text that cannot match.
    return start == text.npos || (text[start] == 'n' && Trim(text) == "null");
}

bool Detail::ReadJsonAnswer(const HttpResponse<> &response, JsonReading reading, bool mayBeAbsent,
                            const std::function<void(std::string_view text)> &populate) {
    const CallSite site("Deserialize", std::source_location::current());
    // This pointer must outlive `text`, which is only a view of the body's bytes.
    const HttpBodyPtr<> body = response.Body();
    const std::string_view text = body ? ByteView(*body).Text() : "";
    Logger &log = LoggerOf(reading);
    const bool isSecret = response.Request() && response.Request()->LoggingDisabled();
    try {
        // This comes before the test of mayBeAbsent, so an extension function fails without a body
        // even for a std::optional record. The service goes on with empty text instead.
        if (!body && reading == JsonReading::Extension)
            throw ArgumentMissingError("body");
        if (!isSecret)
            log.Log(
                LogLevel::Debug, nullptr, [&] { return "Deserializing JSON: " + std::string(text); }, StackTrace::Omit,
                site);
        if (mayBeAbsent && IsNoJsonValue(text))
            return false;
        populate(text);
        return true;
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        // Only the beginning is logged, since the text may be a whole web page.
        const std::string_view beginning = isSecret ? "" : text.substr(0, 300);
        log.Log(LogLevel::Error, error, "An error occurred deserializing JSON: " + std::string(beginning),
                StackTrace::Omit, site);
        if (reading == JsonReading::Extension)
            throw;
        // Callers of the service get one exception type for all reading errors, with the original
        // one inside.
        throw HttpServiceException(MessageOf(error), error);
    }
}

JsonSettings ITypedHttpService::BodySettings() const { return {.namesEnums = SerializerSettings().namesEnums}; }

}
