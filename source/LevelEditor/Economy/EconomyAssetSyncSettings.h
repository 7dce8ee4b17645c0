#pragma once

#include "Engine/Rewards/RewardService.h"
#include "LevelEditor/Economy/EconomyRewardHelper.h"
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

namespace LevelEditor {

// Settings for the synchronisation of sheets whose rows have columns for prices and rewards, such as those of offers.
class EconomyAssetSyncSettings : public PexlarTavroGSheetSyncSettings {
public:
    PexlarUtils::IGSheetColumnHeaderProvider *actionColumnHelper() override { return &columnHelper; }

    static void Describe(TypeDescription<EconomyAssetSyncSettings> type);

private:
    EconomyRewardHelper columnHelper;
};

// Settings for the synchronisation of the central rewards with a sheet. The fields add what the sheet lacks: fallbacks
// and assets.
class CentralizedRewardsSyncSettings final : public EconomyAssetSyncSettings {
public:
    // An asset that the rows of the sheet name by its key.
    struct RewardTableAssetInfo {
        std::string asset_key;
        std::vector<Norvex::RewardAsset> assets;

        static void Describe(TypeDescription<RewardTableAssetInfo> type);
    };

    std::vector<Norvex::RewardService::FallbackInfo> rewardFallbackInfos;
    std::vector<RewardTableAssetInfo> rewardTableAssetInfos;

    static void Describe(TypeDescription<CentralizedRewardsSyncSettings> type);
};

}
