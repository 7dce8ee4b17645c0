#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Text.h"

#include <map>
#include <optional>
#include <vector>

namespace LevelEditor {

// The tooltips of settings and fields, as designers write them.
class PexlarTooltipDB : public DataAsset {
public:
    // The names of the sections in which the workbench looks for tooltips.
    struct SectionType {
        static constexpr std::string_view UserSettings = "UserSettings", BlockDataField = "BlockDataField",
                                          TileDataField = "TileDataField", TileMetaDataField = "TileMetaDataField",
                                          MechConfigConveyorBelt = "MechConfigConveyorBelt",
                                          MechConfigGoalContainer = "MechConfigGoalContainer",
                                          MechConfigReferencedSpawners = "MechConfigReferencedSpawners",
                                          MechConfigDCWByParam = "MechConfigDCWByParam",
                                          MechConfigSpawnOnCollect = "MechConfigSpawnOnCollect",
                                          MechConfigClimber = "MechConfigClimber",
                                          MechConfigCollectible = "MechConfigCollectible",
                                          MechConfigRotateBreaker = "MechConfigRotateBreaker",
                                          MechConfigLiquid = "MechConfigLiquid",
                                          MechConfigNoShuffle = "MechConfigNoShuffle",
                                          MechConfigSeeker = "MechConfigSeeker", AbstractsConfig = "AbstractsConfig",
                                          BlockModelFactory = "BlockModelFactory";
    };
    struct TooltipInfo {
        // The label of the setting or field.
        std::string key;
        std::string tooltipStr;

        static void Describe(TypeDescription<TooltipInfo> type);
    };
    struct TooltipSection {
        std::string sectionType{SectionType::UserSettings};
        std::vector<TooltipInfo> tooltips;

        static void Describe(TypeDescription<TooltipSection> type);
    };

    std::vector<TooltipSection> tooltipSections;

    static void Describe(TypeDescription<PexlarTooltipDB> type);
};

// Several tables as one. Each tooltip comes from the first table that has it.
class PexlarTooltipIndexedDB {
public:
    explicit PexlarTooltipIndexedDB(const PexlarTooltipDB &table) { Merge(table); }

    void Merge(const PexlarTooltipDB &table);
    std::optional<std::string> GetTooltip(std::string_view section, std::string_view key) const;

private:
    std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>> sections;
};

}
