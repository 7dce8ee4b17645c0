#pragma once

#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

namespace Tarrowby {

// Shows an airship that the player has won, and has it fly over the map at the end.
struct AirshipClaimPopupConfig : Norvex::UnifiedRewardPopupConfig {
    // The key of rewards that are airships.
    static constexpr std::string_view REWARD_KEY = "AirshipChallenge";

    explicit AirshipClaimPopupConfig(std::string airshipKey = {});

    // The first airship among the rewards becomes the one that is shown.
    void SetRewards(RewardList newRewards) override;
    void CopyFrom(const UnifiedRewardPopupConfig &other) override;
    static void Describe(TypeDescription<AirshipClaimPopupConfig> type);

    std::string AirshipKey;
    bool AutoSwapAfterClosing = true;
};
using ScriptableAirshipClaimRewardPopupConfig = ScriptablePopupConfig<AirshipClaimPopupConfig>;

}
