/*
 * Carries the key of the airship to show along with an ordinary list of rewards. The key comes
 * from the constructor, from the rewards or from another config of this kind.
 */
#include "Game/Airships/AirshipClaimPopupConfig.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

AirshipClaimPopupConfig::AirshipClaimPopupConfig(std::string airshipKey) : AirshipKey(std::move(airshipKey)) {
    type = CanvasViewType::AIRSHIP_CLAIM;
}

void AirshipClaimPopupConfig::SetRewards(RewardList newRewards) {
    for (const auto &entry : newRewards) {
        const bool isAirship = entry && entry->Reward && entry->Reward->Key == REWARD_KEY;
        // An airship without an id is passed over and the search goes on. If none has one, the
        // earlier key stays.
        if (const Value *id = isAirship ? entry->Reward->FindData("id") : nullptr) {
            // An id that can't be converted gives an empty key, and still ends the search.
            AirshipKey = TryConvert<std::string>(*id).value_or("");
            break;
        }
    }
    // The list is moved only now, as the loop above reads it.
    UnifiedRewardPopupConfig::SetRewards(std::move(newRewards));
}

void AirshipClaimPopupConfig::CopyFrom(const UnifiedRewardPopupConfig &other) {
    UnifiedRewardPopupConfig::CopyFrom(other);
    if (const auto claim = dynamic_cast<const AirshipClaimPopupConfig *>(&other))
        AirshipKey = claim->AirshipKey;
}

void AirshipClaimPopupConfig::Describe(TypeDescription<AirshipClaimPopupConfig> type) {
    type.Base<UnifiedRewardPopupConfig>()
        .State<&AirshipClaimPopupConfig::AirshipKey>("AirshipKey")
        .State<&AirshipClaimPopupConfig::AutoSwapAfterClosing>("AutoSwapAfterClosing");
}
DESCRIBED_TYPE(AirshipClaimPopupConfig, "Tarrowby.AirshipClaimPopupConfig")
DESCRIBED_TYPE(ScriptableAirshipClaimRewardPopupConfig, "Tarrowby.ScriptableAirshipClaimRewardPopupConfig")

}
