/*
 * Builds a tooltip index of sections and keys from several tables, and answers lookups from it. It
 * also holds the replaced entries of configuration lists, so that pointers to them stay valid.
 */
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"

#include "Foundation/ProcessState.h"

namespace LevelEditor {

void PexlarTooltipIndexedDB::Merge(const PexlarTooltipDB &table) {
    for (const auto &section : table.tooltipSections) {
        // Sections of the same type in different tables share one map, which is created at the
        // first of them.
        auto &tooltips = sections[section.sectionType];
        // try_emplace leaves an existing key alone: if two tables have the key "a", the text
        // merged first stays.
        for (const auto &tooltip : section.tooltips)
            tooltips.try_emplace(tooltip.key, tooltip.tooltipStr);
    }
}

std::optional<std::string> PexlarTooltipIndexedDB::GetTooltip(std::string_view section, std::string_view key) const {
    const auto foundSection = sections.find(section);
    if (foundSection == sections.end())
        return std::nullopt;
    const auto found = foundSection->second.find(key);
    return found == foundSection->second.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> PexlarAbstractConfig::GetTooltip(std::string_view section, std::string_view key) const {
    // Nothing is found until an index has been set.
    return activeToolTipDB ? activeToolTipDB->GetTooltip(section, key) : std::nullopt;
}

void PexlarAbstractConfig::MergeTooltipDB() {
    // The index is built aside and moved into place at the end. If there is no table at all, the
    // previous index stays.
    std::optional<PexlarTooltipIndexedDB> merged;
    // The first table that isn't null creates the index and the later ones are merged into it, so
    // the order of tooltipDB decides which text wins.
    for (const Ref<PexlarTooltipDB> &table : tooltipDB) {
        if (table && merged)
            merged->Merge(*table);
        else if (table)
            merged.emplace(*table);
    }
    if (merged)
        activeToolTipDB = std::move(merged);
}

// A shared_ptr<void> remembers how to delete what it was made from, so vectors of different entry
// types fit into this one list. Nothing here removes them again.
static constinit ProcessWide<std::vector<std::shared_ptr<void>>> kept;
void PexlarAbstractConfig::KeepForGood(std::shared_ptr<void> entries) { kept.Get().push_back(std::move(entries)); }

void PexlarTooltipDB::TooltipInfo::Describe(TypeDescription<TooltipInfo> type) {
    type.Fields<&TooltipInfo::key, &TooltipInfo::tooltipStr>();
}
void PexlarTooltipDB::TooltipSection::Describe(TypeDescription<TooltipSection> type) {
    type.Fields<&TooltipSection::sectionType, &TooltipSection::tooltips>();
}
void PexlarTooltipDB::Describe(TypeDescription<PexlarTooltipDB> type) {
    type.Base<DataAsset>().Fields<&PexlarTooltipDB::tooltipSections>();
}
DESCRIBED_TYPE(PexlarTooltipDB, "LevelEditor.PexlarTooltipDB")

void PexlarAbstractConfig::UserSettingsInfo::Describe(TypeDescription<UserSettingsInfo> type) {
    type.Fields<&UserSettingsInfo::tabHeading, &UserSettingsInfo::initializeSettings, &UserSettingsInfo::initializeUI,
                &UserSettingsInfo::applyChanges>();
}
void PexlarAbstractConfig::Describe(TypeDescription<PexlarAbstractConfig> type) {
    type.Base<DataAsset>().Fields<&PexlarAbstractConfig::userSettingsInfo, &PexlarAbstractConfig::tooltipDB>();
}
DESCRIBED_TYPE(PexlarAbstractConfig, "LevelEditor.PexlarAbstractConfig")

}
