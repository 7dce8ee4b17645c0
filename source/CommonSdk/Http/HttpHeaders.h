#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <vector>

namespace Kelvane::CommonSdk {

// The headers of a request or response, in the order in which they came. Names are compared without regard to letter
// case, and keep the form in which they were first written.
class HttpHeaders {
public:
    using Entry = std::pair<std::string, std::string>;

    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Entry> given);

    // Throws an ArgumentError for an empty name.
    void Set(std::string_view name, std::string_view value);
    // Sets each of these headers here, too. Replaces those of the same name.
    void Merge(const HttpHeaders &others);
    void Clear() { entries.clear(); }

    std::optional<std::string> Find(std::string_view name) const;
    bool ContainsKey(std::string_view name) const;
    size_t Count() const { return entries.size(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    // Whether the header's value is a secret, with which others could act as the player or the game.
    static bool IsSecret(std::string_view name);
    HttpHeaders WithoutSecrets() const;

    // A text for logs, with a mask over secrets: "{Accept:text/plain,Authorization:***}".
    std::string ToString() const;
    Value ToValue() const;
    static HttpHeaders FromValue(const Value &value);

    bool operator==(const HttpHeaders &) const = default;

private:
    std::vector<Entry> entries;
};

}
