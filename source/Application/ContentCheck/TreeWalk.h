#pragma once

#include "Application/ContentCheck/KnownNames.h"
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
        const auto visit = [&](const std::string &key, const Value &item) {
            path.push_back(key);
            check(std::string_view(key), item);
            path.pop_back();
        };
        if (value.IsDictionary()) {
            for (const auto &[key, item] : value.AsDictionary())
                visit(std::string(key), item);
        } else if (value.IsList()) {
            size_t index = 0;
            for (const Value &item : value.AsList())
                visit(std::to_string(index++), item);
        }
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
