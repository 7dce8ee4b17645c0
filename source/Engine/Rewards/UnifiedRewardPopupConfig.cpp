/*
 * Sets the view type and priority of the reward popup, and copies its texts and rewards from
 * another configuration.
 */
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

#include "Engine/UI/Screens/CanvasViewType.h"
#include "Foundation/Describe.h"

namespace Norvex {

UnifiedRewardPopupConfig::UnifiedRewardPopupConfig() {
    type = UI::CanvasViewType::UNIFIED_REWARD;
    Priority = PopupPriority::High;
}

void UnifiedRewardPopupConfig::CopyFrom(const UnifiedRewardPopupConfig &other) {
    title = other.title;
    subTitle = other.subTitle;
    // Both calls are virtual, so derived classes that store rewards elsewhere still take part. The
    // list is copied but its elements are shared pointers, so both configurations refer to the
    // same reward objects.
    SetRewards(other.Rewards());
}

void UnifiedRewardPopupConfig::Describe(TypeDescription<UnifiedRewardPopupConfig> type) {
    type.Base<PopupConfig>().Fields<&UnifiedRewardPopupConfig::title, &UnifiedRewardPopupConfig::subTitle>();
}
DESCRIBED_TYPE(UnifiedRewardPopupConfig, "Norvex.UnifiedRewardPopupConfig")

}
