#pragma once

#include "Application/ContentCheck/KnownNames.h"
#include "CommonSdk/Data/Members.h"
#include "Foundation/Json.h"

namespace Tarrowby {

// Base class for checks that walk through the JSON tree of a file and report problems with their line numbers.
class TreeWalk {
protected:
    explicit TreeWalk(const KnownNames::File &file) : file(file) {}

    // Reports a problem of the value that is being visited, or of the one at the path `below` it.
    void Report(const std::string &problem, const std::vector<std::string> &below = {}) const {
        std::vector<std::string> place = path;
        place.insert(place.end(), below.begin(), below.end());
        file.Report(Json::LineOf(file.text, place), problem);
    }

    // Calls `check` for each member or item of the value, with its key or index.
    template <typename Check>
    void Each(const Value &value, Check check) {
        Kelvane::CommonSdk::ForEachMember(value, [&](std::string_view key, const Value &member) {
            path.emplace_back(key);
            check(key, member);
            path.pop_back();
        });
    }

    // Whether the value is a table whose entries are all of one kind. Its keys may be any names.
    static bool IsTable(const Value &value) {
        const auto holds = [&](ValueKind kind) {
            return std::ranges::all_of(value.AsDictionary(),
                                       [&](const auto &entry) { return entry.value.Kind() == kind; });
        };
        return value.IsDictionary() && (holds(ValueKind::Dictionary) || holds(ValueKind::List));
    }

    const KnownNames::File &file;

private:
    std::vector<std::string> path;
};

}
