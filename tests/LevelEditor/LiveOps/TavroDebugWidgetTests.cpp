/*
 * Checks how a text of pasted ids becomes a list of modifications and one of test variants.
 */
#include "LevelEditor/LiveOps/TavroDebugWidget.h"

#include <gmock/gmock.h>

namespace LevelEditor {
namespace {

using testing::ElementsAre;

TEST(TavroDebugWidget, WhatIsTypedNamesModificationsAndVariantsOfTests) {
    // A leading minus drops an entry, links count by their last part, a1b2 appears once, and test7
    // keeps blue, its first variant.
    const auto [mods, tests] = TavroDebugWidget::ParseModsAndABTests(
        "a1b2\n test7 : blue\r\n-off,- also off\n\nhttps://console/adjustments/mods/c3d4, a1b2, test7:red, map 1.5",
        true);
    std::vector<std::string> names;
    for (const auto &mod : mods) {
        names.push_back(mod.itemId);
        EXPECT_TRUE(mod.enabled && mod.doCohortCheck) << mod.itemId;
    }
    for (const auto &test : tests)
        names.push_back(test.ItemId());
    EXPECT_THAT(names, ElementsAre("a1b2", "c3d4", "map 1.5", "test7:blue"));
}

}
}
