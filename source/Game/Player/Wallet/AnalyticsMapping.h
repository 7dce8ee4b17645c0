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
    // The sources of items, by the class or context that granted them.
    static const Table Sources;
    // For each source, the prefix that the ids of its items have in analytics.
    static const Table Prefixes;
};

}
