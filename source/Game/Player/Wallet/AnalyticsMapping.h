#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace Tarrowby {

// The names that analytics has for things which the game itself calls otherwise.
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
    // Keyed by the class or context that gave something.
    static const Table Sources;
    // The prefixes for the ids of a source's items.
    static const Table Prefixes;
};

}
