/*
 * Registers the settings for the economy sheet sync with the type system, and gives the two lists
 * for central rewards their labels and tooltips in the object editor.
 */
#include "LevelEditor/Economy/EconomyAssetSyncSettings.h"

#include "CommonSdk/Settings/ObjectEditor.h"

namespace LevelEditor {

using Kelvane::CommonSdk::ObjectEditorProperty;

void EconomyAssetSyncSettings::Describe(TypeDescription<EconomyAssetSyncSettings> type) {
    type.Base<PexlarTavroGSheetSyncSettings>();
}
DESCRIBED_TYPE(EconomyAssetSyncSettings, "LevelEditor.EconomyAssetSyncSettings")

void CentralizedRewardsSyncSettings::RewardTableAssetInfo::Describe(TypeDescription<RewardTableAssetInfo> type) {
    // ProcessCentralRewardsTableAssets searches by asset_key and writes out `assets` for the
    // table.
    type.Fields<&RewardTableAssetInfo::asset_key, &RewardTableAssetInfo::assets>();
}
void CentralizedRewardsSyncSettings::Describe(TypeDescription<CentralizedRewardsSyncSettings> type) {
    // Both lists are read by ProcessCentralRewards: the fallbacks go into the export directly, the
    // pictures through the tables whose rows name them.
    type.Base<EconomyAssetSyncSettings>()
        .Field<&CentralizedRewardsSyncSettings::rewardFallbackInfos>(
            "rewardFallbackInfos",
            ObjectEditorProperty{.Label = "Fallbacks", .Tooltip = "What players get for a reward that they can't have"})
        .Field<&CentralizedRewardsSyncSettings::rewardTableAssetInfos>(
            "rewardTableAssetInfos",
            ObjectEditorProperty{.Label = "Pictures", .Tooltip = "The rows name them in the column asset_key"});
}
DESCRIBED_TYPE(CentralizedRewardsSyncSettings, "LevelEditor.CentralizedRewardsSyncSettings")

}
