/*
 * Registers the fields of DeltaGeneratorSettings and of its nested StagingEpisodeInfo with the
 * type description, so a field added to the header must be listed here as well to become part of
 * that description.
 */
#include "LevelEditor/ProjectHooks/DeltaGeneratorSettings.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

void DeltaGeneratorSettings::StagingEpisodeInfo::Describe(TypeDescription<StagingEpisodeInfo> type) {
    type.Fields<&StagingEpisodeInfo::episodeDeltaFolderGuid, &StagingEpisodeInfo::episodeNum>();
}
void DeltaGeneratorSettings::Describe(TypeDescription<DeltaGeneratorSettings> type) {
    using Self = DeltaGeneratorSettings;
    type.Base<DataAsset>()
        .Fields<&Self::stagedLevelDirectories, &Self::levelExportGSheetInfo, &Self::cycleAll,
                &Self::skipNegativeEpisodeNum, &Self::deltaVersionString, &Self::stageEpisodeDB>();
}
DESCRIBED_TYPE(DeltaGeneratorSettings, "LevelEditor.DeltaGeneratorSettings")

}
