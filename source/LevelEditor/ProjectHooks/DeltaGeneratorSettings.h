#pragma once

#include "Foundation/Asset.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/Files/GSheetInfo.h"

namespace LevelEditor {

// Settings for turning levels into changes of the live configuration: which levels, and where the changes go. So far,
// nothing reads these settings.
class DeltaGeneratorSettings final : public DataAsset {
public:
    struct StagingEpisodeInfo {
        std::string episodeDeltaFolderGuid;
        int32_t episodeNum = 0;

        static void Describe(TypeDescription<StagingEpisodeInfo> type);
    };

    std::vector<EnablableItemInfo> stagedLevelDirectories;
    PexlarUtils::GSheetKeyValueInfo levelExportGSheetInfo;
    // Whether to convert all levels from the selected one on, not only the selected one.
    bool cycleAll = false;
    // Whether to leave out episodes with negative numbers, which are outside of the main path.
    bool skipNegativeEpisodeNum = false;
    std::string deltaVersionString = "1.0.0";
    std::vector<StagingEpisodeInfo> stageEpisodeDB;

    static void Describe(TypeDescription<DeltaGeneratorSettings> type);
};

}
