/*
 * Turns dictionaries into query strings and form bodies. A form takes two steps:
 * ToNameValueCollection makes each field a text, then ToQueryString joins the fields, escapes them
 * and drops the nulls.
 */
#include "GameServices/net/NetworkUtils.h"

#include "Foundation/Uri.h"
#include "GameServices/data/Data.h"
#include "GameServices/log/Logger.h"

namespace gs::net {

std::string NetworkUtils::TextOf(const Value &value) {
    // Relies on the order of ValueKind: List and the kinds after it are written as JSON.
    return value.Kind() >= ValueKind::List ? data::JSON::Stringify(value) : TryConvert<std::string>(value).value_or("");
}

std::string NetworkUtils::ToQueryString(const Dictionary &query, bool encode) {
    const auto written = [encode](std::string_view text) {
        return encode ? Uri::EscapeDataString(text) : std::string(text);
    };
    std::string text;
    for (const auto &[key, value] : query ? query : Dictionary()) {
        // Nulls are skipped before a separator is written, so a null `a` and `b` of 1 give "b=1",
        // without a leading "&".
        if (!value.IsNull())
            text += Format("{0}{1}={2}", text.empty() ? "" : "&", written(key), written(TextOf(value)));
    }
    return text;
}

std::string NetworkUtils::GenerateUrlWithQuery(std::string_view url, const Dictionary &query) {
    const std::string text = ToQueryString(query);
    return std::string(url) + (text.empty() ? "" : "?") + text;
}

Dictionary NetworkUtils::ToNameValueCollection(const Dictionary &fields) {
    const Dictionary texts;
    for (const auto &[name, value] : fields) {
        // Not escaped yet, because the outer ToQueryString escapes the whole text: `a` holding {b:
        // 1} becomes "b=1" here and "a=b%3D1" in the form.
        if (value.IsDictionary())
            texts.Set(name, ToQueryString(value.AsDictionary()));
        else
            texts.Set(name, value.IsNull() ? Value() : TextOf(value));
    }
    return texts;
}

std::string NetworkUtils::ToWWWForm(const Dictionary &fields) {
    for (const auto &[name, value] : fields) {
        if (value.IsNull())
            LoggerFactory::GetLogger<NetworkUtils>().Error("cannot include null value in request for key: {0}", name);
    }
    return ToQueryString(ToNameValueCollection(fields), true);
}

}
