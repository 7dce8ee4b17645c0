#pragma once

#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace LevelEditor {

// What a tester wants to try on his devices: the modifications and A/B tests to activate, and whether all others are to
// be blocked. PexlarTavroManager turns the marking into the lists of a device group.
struct PexlarDeviceGroupMarking {
    // A modification of the live configuration, given by its name.
    struct TavroItemInfo : EnablableItemInfo {
        using EnablableItemInfo::EnablableItemInfo;

        // If false, the devices get the item even if its cohorts leave them out.
        bool doCohortCheck = false;

        size_t GetHashCode() const override;

        // MergeItems treats two items as the same only if their ids and their hash codes are equal. The hash codes
        // include the items' flags.
        struct TavroItemInfoComparer {
            static bool Equals(const TavroItemInfo &x, const TavroItemInfo &y) { return x.itemId == y.itemId; }
            static size_t GetHashCode(const TavroItemInfo &item) { return item.GetHashCode(); }
        };

        static void Describe(TypeDescription<TavroItemInfo> type);
    };

    struct ABTestInfo : TavroItemInfo {
        using TavroItemInfo::TavroItemInfo;

        std::string variantName;

        size_t GetHashCode() const override;
        std::string ToString() const override { return ItemId(); }
        // Returns "TEST:VARIANT". The test's name alone is in itemId.
        std::string ItemId() const override { return itemId + ":" + variantName; }

        // Treats variants of the same test as equal, so that merged lists contain only the first one.
        struct ABTestInfoComparerA {
            static bool Equals(const ABTestInfo &x, const ABTestInfo &y) { return x.itemId == y.itemId; }
            static size_t GetHashCode(const ABTestInfo &item) { return item.EnablableItemInfo::GetHashCode(); }
        };

        // Splits "TEST:VARIANT", as the user has typed it. Without a colon both are empty.
        struct TestVariant {
            std::optional<std::string> testName;
            std::optional<std::string> variantName;
        };
        static TestVariant GetTestVariant(std::string_view text);

        static void Describe(TypeDescription<ABTestInfo> type);
    };

    bool enabled = false;
    std::vector<TavroItemInfo> activateMods;
    std::vector<ABTestInfo> activateAbTests;
    bool modsBlockAll = false;
    bool abTestsBlockAll = false;

    int32_t EnabledCount() const;
    // Returns a query for the enabled modifications or tests by their names, or nullopt if none is enabled. baseNames
    // gets the names for display.
    std::optional<std::string> QueryString(bool isMods, std::string &baseNames) const;
    // Equal markings have the same hash code. The order of items and the marking's own enabled flag don't matter.
    size_t GetHashCode() const;

    static void Describe(TypeDescription<PexlarDeviceGroupMarking> type);
};

// Returns all items of the first list, and those that only the second one has.
template <typename Comparer, typename Item>
std::vector<Item> MergeItems(std::vector<Item> items, const std::vector<Item> &others) {
    for (const Item &other : others) {
        const auto isSame = [&other](const Item &item) {
            return Comparer::GetHashCode(item) == Comparer::GetHashCode(other) && Comparer::Equals(item, other);
        };
        if (std::ranges::none_of(items, isSame))
            items.push_back(other);
    }
    return items;
}

}
