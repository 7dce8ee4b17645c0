#pragma once

#include "Foundation/Value.h"

#include <map>

namespace gs::async {

// The recent results of operations, in memory. Times are in milliseconds, ages in whole seconds.
class ResponseCache {
public:
    // An operation with its parameters. The key is a short hash, so different calls may share it: the later result then
    // replaces the earlier one.
    struct Call {
        Call(std::string_view name, const Dictionary &params);

        std::string text;
        std::string key;
    };

    // Returns a copy of the result if it is younger than maxAge, otherwise null.
    Dictionary Find(const Call &call, int64_t now, int32_t maxAge) const;
    // Keeps the result for `life` seconds.
    void Store(const Call &call, const Dictionary &result, int64_t now, int32_t life);
    void Clean(int64_t now);

private:
    struct Entry {
        std::string call;
        Value result;
        int64_t storedAt;
        int32_t life;

        int64_t Age(int64_t now) const { return (now - storedAt) / 1000; }
    };

    std::map<std::string, Entry> entries;
};

}
