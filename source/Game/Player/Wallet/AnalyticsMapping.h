#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace Tarrowby {

// The names under which analytics reports what the game calls otherwise.
struct AnalyticsMapping {
    struct Entry {
        std::string_view gameName;
        std::string_view analyticsName;
    };
    struct Table {
        std::optional<std::string_view> operator[](std::string_view gameName) const;

        std::span<const Entry> entries;
    };

    static const Table Boosters;
    static const Table TimedRewards;
    static const Table Items;
    // By the class or context that gave something.
    static const Table Sources;
    // What stands before the ids of a source's items.
    static const Table Prefixes;
};

}
