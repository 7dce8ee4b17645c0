#pragma once

#include "Application/ContentCheck/KnownNames.h"
#include "CommonSdk/Data/Members.h"
#include "Foundation/Json.h"

namespace Tarrowby {

// Walks the tree of a file, and knows the line of the value that it is at.
class TreeWalk {
protected:
    explicit TreeWalk(const KnownNames::File &file) : file(file) {}

    // Of that value, or of one below it.
    void Report(const std::string &problem, const std::vector<std::string> &below = {}) const {
        std::vector<std::string> place = path;
        place.insert(place.end(), below.begin(), below.end());
        file.Report(Json::LineOf(file.text, place), problem);
    }

    // The members or items of the value, by their keys or indices.
    template <typename Check>
    void Each(const Value &value, Check check) {
        Kelvane::CommonSdk::ForEachMember(value, [&](std::string_view key, const Value &member) {
            path.emplace_back(key);
            check(key, member);
            path.pop_back();
        });
    }

    // Whoever writes a table of like things names them as he likes.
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
