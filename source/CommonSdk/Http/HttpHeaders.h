#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <vector>

namespace Kelvane::CommonSdk {

// The headers of a request or response, in the order in which they came. Names match in any letter case, and keep the
// one in which they were first written.
class HttpHeaders {
public:
    using Entry = std::pair<std::string, std::string>;

    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Entry> given);

    // An empty name is an ArgumentError.
    void Set(std::string_view name, std::string_view value);
    // Sets all of the others.
    void Merge(const HttpHeaders &others);
    void Clear() { entries.clear(); }

    std::optional<std::string> Find(std::string_view name) const;
    bool ContainsKey(std::string_view name) const;
    size_t Count() const { return entries.size(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    // Whether the value of such a header lets its reader act as the player or the game.
    static bool IsSecret(std::string_view name);
    HttpHeaders WithoutSecrets() const;

    // "{Accept:text/plain,Authorization:***}": for logs, so with a mask over secrets.
    std::string ToString() const;
    Value ToValue() const;
    static HttpHeaders FromValue(const Value &value);

    bool operator==(const HttpHeaders &) const = default;

private:
    std::vector<Entry> entries;
};

}
