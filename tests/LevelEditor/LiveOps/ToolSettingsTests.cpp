/*
 * Checks the text that two editor tools build from their settings: the condition with which a
 * deletion looks for resources, and the names that clones get.
 */
#include "LevelEditor/LiveOps/PexlarTavroResourceDeletionSettings.h"
#include "LevelEditor/ProjectHooks/WendalTavroResourceClonerSettings.h"

namespace LevelEditor {

TEST(ToolSettings, ADeletionAsksForListedIdsAndConditions) {
    using enum PexlarTavroResourceDeletionSettings::QueryInfo::LogicalOperator;
    using SearchMode = PexlarTavroResourceDeletionSettings::SearchMode;
    const auto settings = CreateAsset<PexlarTavroResourceDeletionSettings>();
    settings->resourceUrlsStaging = "https://console/adjustments/mods/m1\no'hara";
    settings->resourceUrlsProduction = "other";
    const auto add = [&](std::string condition, auto next, bool isEnabled = true) {
        settings->searchQueries.emplace_back(std::move(condition), isEnabled).nextOperator = next;
    };
    add("state IN ('Setup')", AND);
    // A condition that is switched off or empty drops out with its operator. So the AND after the
    // state joins it to the name, and neither OR shows up.
    add("priority > 5", OR, false);
    add("", OR);
    add("name ILIKE 'test%'", OR);
    const auto query = [&](int32_t mode) {
        settings->searchMode = SearchMode(mode);
        return settings->Query();
    };
    // Links are cut to the id, and a quote within an id is doubled to keep the SQL literal whole.
    EXPECT_EQ(query(1), "((id IN ('m1','o''hara')))");
    EXPECT_EQ(query(2), "((state IN ('Setup')) and (name ILIKE 'test%'))");
    EXPECT_EQ(query(3), "((id IN ('m1','o''hara')) or (state IN ('Setup')) and (name ILIKE 'test%'))");
    settings->searchQueries.clear();
    EXPECT_EQ(query(2), "");
}

TEST(ToolSettings, ClonesAreNamedAfterTheirOriginals) {
    using enum WendalTavroResourceClonerSettings::DataReplacementMode;
    const auto name = [](auto mode, const char *original, const char *suffix = "Jul 2!") {
        return WendalTavroResourceClonerSettings::DataUpdateInfo{mode, suffix}.GetNewData(original, "", true);
    };
    EXPECT_EQ(name(Append, "Sale_A"), "Sale_A_Jul2");
    EXPECT_EQ(name(ReplaceLastSection, "Sale_A"), "Sale_Jul2");
    // Nothing stands before the last section here, so the suffix is appended instead.
    EXPECT_EQ(name(ReplaceLastSection, "_A"), "_A_Jul2");
    EXPECT_EQ(name(Replace, "Sale_A"), "Jul2");
    // A suffix without usable characters leaves the original name.
    EXPECT_EQ(name(Replace, "Sale_A", " "), "Sale_A");
}

}
