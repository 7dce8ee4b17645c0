#pragma once

#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace LevelEditor {

// What a tester wants to try on the own devices: the modifications and A/B tests to activate, and whether all others
// are to be blocked. PexlarTavroManager makes the lists of a device group of it.
struct PexlarDeviceGroupMarking {
    // A modification, by its name.
    struct TavroItemInfo : EnablableItemInfo {
        using EnablableItemInfo::EnablableItemInfo;

        // Else the devices get it whatever its cohorts' rules say.
        bool doCohortCheck = false;

        size_t GetHashCode() const override;

        // Also tells apart by the flags: the hashes must agree too.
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
        // "TEST:VARIANT". The test's name alone is in itemId.
        std::string ItemId() const override { return itemId + ":" + variantName; }

        // Of two variants of a test, the first counts.
        struct ABTestInfoComparerA {
            static bool Equals(const ABTestInfo &x, const ABTestInfo &y) { return x.itemId == y.itemId; }
            static size_t GetHashCode(const ABTestInfo &item) { return item.EnablableItemInfo::GetHashCode(); }
        };

        // The test and the variant of "TEST:VARIANT", as somebody has typed it. Both are none without a colon.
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
    // The service's filter for the enabled modifications or tests, or none without any. The base names are for people.
    std::optional<std::string> QueryString(bool isMods, std::string &baseNames) const;
    // The same for equal markings, in whatever order their items stand, and whether or not they are enabled.
    size_t GetHashCode() const;

    static void Describe(TypeDescription<PexlarDeviceGroupMarking> type);
};

// All items of the first list, and what only the second one has.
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
