/*
 * Checks PexlarDeviceGroupMarking, which says what modifications and AB tests a device group
 * should get. Its enabled entries are turned into a query for the service and a readable list of
 * names, and its hash tells whether an update would change the group. Typed texts are split into a
 * test and a variant, and typed entries are merged with the defaults.
 */
#include "LevelEditor/LiveOps/PexlarDeviceGroupMarking.h"

#include <gmock/gmock.h>

namespace LevelEditor {
namespace {

using TavroItemInfo = PexlarDeviceGroupMarking::TavroItemInfo;
using ABTestInfo = PexlarDeviceGroupMarking::ABTestInfo;

ABTestInfo Variant(std::string name, std::string variant) {
    ABTestInfo item(std::move(name));
    item.variantName = std::move(variant);
    return item;
}

TEST(DeviceGroupMarking, TheServiceIsAskedForWhatIsEnabled) {
    PexlarDeviceGroupMarking marking;
    marking.activateMods = {TavroItemInfo("Bees"), TavroItemInfo("Off", false), TavroItemInfo("O'Hara")};
    marking.activateAbTests = {Variant("Eggs", "B")};
    std::string names;
    // True asks for modifications, false for tests. The quote in a name is doubled for the query
    // only; the readable names keep it single.
    EXPECT_EQ(marking.QueryString(true, names), "name IN ('Bees', 'O''Hara')");
    EXPECT_EQ(names, "Bees, O'Hara");
    EXPECT_EQ(marking.QueryString(false, names), "name IN ('Eggs')");
    EXPECT_EQ(names, "Eggs:B");
    EXPECT_EQ(marking.EnabledCount(), 3);
    marking.activateAbTests[0].enabled = false;
    // With nothing enabled there is no query at all, and the names left from the call before are
    // cleared.
    EXPECT_EQ(marking.QueryString(false, names), std::nullopt);
    EXPECT_EQ(names, "");
}

TEST(DeviceGroupMarking, ATypedTestNamesItsVariantAfterTheFirstColon) {
    // Both halves are trimmed. "a:" names a variant that is empty, while a text without a colon
    // names neither a test nor a variant.
    const struct {
        std::string_view text;
        std::optional<std::string> test, variant;
    } cases[]{{" Eggs : B ", "Eggs", "B"}, {"a:b:c", "a", "b:c"}, {"a:", "a", ""}, {"Eggs", {}, {}}};
    for (const auto &[text, test, variant] : cases) {
        const ABTestInfo::TestVariant read = ABTestInfo::GetTestVariant(text);
        EXPECT_EQ(read.testName, test) << text;
        EXPECT_EQ(read.variantName, variant) << text;
    }
}

TEST(DeviceGroupMarking, TheHashTellsWhatWouldChangeTheGroup) {
    PexlarDeviceGroupMarking marking;
    marking.activateMods = {TavroItemInfo("a"), TavroItemInfo("b")};
    const size_t hash = marking.GetHashCode();
    std::swap(marking.activateMods[0], marking.activateMods[1]);
    marking.enabled = true;
    // Neither the order of the entries nor the switch for the whole marking counts.
    EXPECT_EQ(marking.GetHashCode(), hash);
    marking.modsBlockAll = true;
    EXPECT_NE(marking.GetHashCode(), hash);
    // Reset so that the next difference can come only from the cohort check.
    marking.modsBlockAll = false;
    marking.activateMods[0].doCohortCheck = true;
    EXPECT_NE(marking.GetHashCode(), hash);
}

TEST(DeviceGroupMarking, WhatWasTypedGoesBeforeTheDefaults) {
    ABTestInfo off = Variant("Eggs", "A");
    off.enabled = false;
    // The enabled Eggs:A gives way to the typed Eggs:B. The disabled Eggs:A isn't a rival to it
    // and stays, so three entries remain.
    const auto merged = MergeItems<ABTestInfo::ABTestInfoComparerA>(std::vector<ABTestInfo>{Variant("Eggs", "B")},
                                                                    {Variant("Eggs", "A"), off, Variant("Milk", "A")});
    ASSERT_EQ(merged.size(), 3u);
    EXPECT_EQ(merged[0].variantName, "B");
    EXPECT_FALSE(merged[1].enabled);
    EXPECT_EQ(merged[2].itemId, "Milk");
}

}
}
