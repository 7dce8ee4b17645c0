#include "CommonSdk/Http/HttpRequest.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(HttpRequestMethod, "Kelvane.CommonSdk.Http.HttpRequestMethod", {"GET", HttpRequestMethod::GET},
               {"POST", HttpRequestMethod::POST}, {"PUT", HttpRequestMethod::PUT}, {"PATCH", HttpRequestMethod::PATCH},
               {"DELETE", HttpRequestMethod::DELETE}, {"HEAD", HttpRequestMethod::HEAD})

bool Detail::RequestLine::AcceptsBody() const {
    if (method == HttpRequestMethod::POST || method == HttpRequestMethod::PUT || method == HttpRequestMethod::PATCH)
        return true;
    LoggerManager::GetLogger("Kelvane.CommonSdk.Http.HttpRequestBuilder")
        .Warn("{0} HttpRequests cannot have a Body. The Body will be ignored.", NameOf(method));
    return false;
}

std::string Detail::RequestLine::ToString(const HttpMessage &message) const {
    return Format("{{Method:{0},Uri:{1},Timeout:{2},IgnoreNetworkState:{3},LoggingDisabled:{4},Headers:{5},Body:{6}}}",
                  NameOf(method), uri, timeout, ignoreNetworkState, loggingDisabled, message.Headers().ToString(),
                  message.BodyAsString());
}

void Detail::RequestLine::Write(const Dictionary &form) const {
    form.Set("Method", int32_t(method));
    form.Set("Uri", uri.ToValue());
    form.Set("Timeout", timeout ? Value(*timeout) : Value());
    form.Set("IgnoreNetworkState", ignoreNetworkState);
    form.Set("LoggingDisabled", loggingDisabled);
}

Detail::RequestLine Detail::RequestLine::Read(const Dictionary &form) {
    const auto read = [&]<typename T>(std::string_view name, T &member) {
        if (const Value *value = form.Find(name))
            member = Convert<T>(*value);
    };
    RequestLine line{.method = HttpRequestMethod(Convert<int32_t>(form["Method"]))};
    if (line.method < HttpRequestMethod::GET || line.method > HttpRequestMethod::HEAD)
        throw FormatError("Unknown request method");
    line.uri = Uri::FromValue(form["Uri"]);
    read("Timeout", line.timeout);
    read("IgnoreNetworkState", line.ignoreNetworkState);
    read("LoggingDisabled", line.loggingDisabled);
    return line;
}

}
