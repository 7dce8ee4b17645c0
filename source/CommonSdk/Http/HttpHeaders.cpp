#include "CommonSdk/Http/HttpHeaders.h"

#include "Foundation/Conversion.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

static auto HeaderNamed(std::string_view name) {
    return [name](const HttpHeaders::Entry &entry) { return EqualsIgnoringCase(entry.first, name); };
}

HttpHeaders::HttpHeaders(std::initializer_list<Entry> given) {
    for (const auto &[name, value] : given)
        Set(name, value);
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
    if (name.empty())
        throw ArgumentMissingError("name");
    if (const auto present = std::ranges::find_if(entries, HeaderNamed(name)); present != entries.end())
        present->second = value;
    else
        entries.emplace_back(name, value);
}

void HttpHeaders::Merge(const HttpHeaders &others) {
    for (const auto &[name, value] : others)
        Set(name, value);
}

std::optional<std::string> HttpHeaders::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(entries, HeaderNamed(name));
    return found == entries.end() ? std::nullopt : std::optional(found->second);
}

bool HttpHeaders::ContainsKey(std::string_view name) const { return std::ranges::any_of(entries, HeaderNamed(name)); }

bool HttpHeaders::IsSecret(std::string_view name) {
    static constexpr std::string_view secrets[] = {"Authorization", "x-api-key", "x-publisher-token"};
    return std::ranges::any_of(secrets, [name](std::string_view secret) { return EqualsIgnoringCase(name, secret); });
}

HttpHeaders HttpHeaders::WithoutSecrets() const {
    HttpHeaders rest = *this;
    std::erase_if(rest.entries, [](const Entry &entry) { return IsSecret(entry.first); });
    return rest;
}

std::string HttpHeaders::ToString() const {
    std::vector<std::string> texts;
    for (const auto &[name, value] : entries)
        texts.push_back(name + ':' + (IsSecret(name) ? "***" : value));
    return '{' + Join(",", texts) + '}';
}

Value HttpHeaders::ToValue() const {
    Dictionary values;
    for (const auto &[name, value] : entries)
        values.Set(name, value);
    return values;
}

HttpHeaders HttpHeaders::FromValue(const Value &value) {
    HttpHeaders headers;
    for (const auto &[name, text] : value.IsNull() ? Dictionary() : value.AsDictionary())
        headers.Set(name, Convert<std::string>(text));
    return headers;
}

}
