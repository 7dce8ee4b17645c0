/*
 * Counts, queries and hashes the items that a tester has marked. QueryString turns the enabled
 * items into an SQL condition on their names and a text for display, and AddEnabled does the work
 * for both kinds of items. The hash codes build on one another: an A/B test's takes in that of its
 * base, and the marking's takes in those of its items, so that a changed flag or variant shows in
 * the marking's.
 */
#include "LevelEditor/LiveOps/PexlarDeviceGroupMarking.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace LevelEditor {

using Kelvane::CommonSdk::ObjectEditorProperty;
using TavroItemInfo = PexlarDeviceGroupMarking::TavroItemInfo;
using ABTestInfo = PexlarDeviceGroupMarking::ABTestInfo;

size_t TavroItemInfo::GetHashCode() const { return CombineHashes(EnablableItemInfo::GetHashCode(), doCohortCheck); }

// The variant counts here, but not in ABTestInfoComparerA, which takes the base's hash code to
// treat variants of a test as the same.
size_t ABTestInfo::GetHashCode() const {
    return CombineHashes(TavroItemInfo::GetHashCode(), std::hash<std::string>()(variantName));
}

// Splits at the first colon: "TEST:A:B" gives "TEST" and "A:B". With nothing before the colon,
// testName is set but empty, unlike the result without a colon.
ABTestInfo::TestVariant ABTestInfo::GetTestVariant(std::string_view text) {
    const size_t colon = text.find(':');
    if (colon == text.npos)
        return {};
    return {Trim(text.substr(0, colon)), Trim(text.substr(colon + 1))};
}

int32_t PexlarDeviceGroupMarking::EnabledCount() const {
    // Only the items' own flags count. The marking's enabled flag isn't asked.
    return int32_t(std::ranges::count(activateMods, true, &TavroItemInfo::enabled) +
                   std::ranges::count(activateAbTests, true, &ABTestInfo::enabled));
}

template <typename Item>
static void AddEnabled(const std::vector<Item> &items, std::vector<std::string> &literals,
                       std::vector<std::string> &baseNames) {
    for (const Item &item : items)
        if (item.enabled) {
            // The condition compares bare names, so a test goes in without its variant. A quote is
            // doubled to stay inside the SQL literal: it's becomes 'it''s'.
            literals.push_back("'" + Replace(item.itemId, "'", "''") + "'");
            baseNames.push_back(item.ToString());
        }
}

std::optional<std::string> PexlarDeviceGroupMarking::QueryString(bool isMods, std::string &baseNames) const {
    std::vector<std::string> literals, names;
    if (isMods)
        AddEnabled(activateMods, literals, names);
    else
        AddEnabled(activateAbTests, literals, names);
    // Assigned before the check, so that the caller's old text is replaced even if nothing is
    // enabled.
    baseNames = Join(", ", names);
    // Standard SQL doesn't allow an empty list, as in "name IN ()".
    if (literals.empty())
        return std::nullopt;
    return "name IN (" + Join(", ", literals) + ")";
}

size_t PexlarDeviceGroupMarking::GetHashCode() const {
    // XOR gives the same value in any order, which keeps the order of the items out of the hash
    // code.
    size_t items = 0;
    for (const TavroItemInfo &item : activateMods)
        items ^= item.GetHashCode();
    for (const ABTestInfo &item : activateAbTests)
        items ^= item.GetHashCode();
    return CombineHashes(CombineHashes(items, modsBlockAll), abTestsBlockAll);
}

void TavroItemInfo::Describe(TypeDescription<TavroItemInfo> type) {
    type.Base<EnablableItemInfo>().Field<&TavroItemInfo::doCohortCheck>(
        "doCohortCheck", ObjectEditorProperty{.Tooltip = "uses forced activation if disabled"});
}

void ABTestInfo::Describe(TypeDescription<ABTestInfo> type) {
    type.Base<TavroItemInfo>().Field<&ABTestInfo::variantName>(
        "variantName", ObjectEditorProperty{.Tooltip = "variant to use; e.g. TEST"});
}

void PexlarDeviceGroupMarking::Describe(TypeDescription<PexlarDeviceGroupMarking> type) {
    type.Fields<&PexlarDeviceGroupMarking::enabled, &PexlarDeviceGroupMarking::activateMods,
                &PexlarDeviceGroupMarking::activateAbTests>()
        .Field<&PexlarDeviceGroupMarking::modsBlockAll>(
            "modsBlockAll", ObjectEditorProperty{.Tooltip = "Block all released and pending hotfix mods"})
        .Field<&PexlarDeviceGroupMarking::abTestsBlockAll>(
            "abTestsBlockAll", ObjectEditorProperty{.Tooltip = "Block all released and pending hotfix AB Tests"});
}

}
