/*
 * Copies and describes the settings of a reward popup together with those of its box.
 */
#include "Game/Rewards/Flows/BoxedRewardPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BoxedRewardPopupConfig::CopyFrom(const UnifiedRewardPopupConfig &other) {
    UnifiedRewardPopupConfig::CopyFrom(other);
    // The other configuration needn't be a BoxedRewardPopupConfig, it only has to offer the box
    // interface. If it doesn't, the box settings here stay as they were.
    if (const auto boxed = dynamic_cast<const IUnifiedRewardBoxOverrideConfig *>(&other)) {
        alwaysShowBox = boxed->AlwaysShowBox();
        openedBoxSprite = boxed->OpenedBoxSprite();
        closedBoxSprite = boxed->ClosedBoxSprite();
    }
}

void BoxedRewardPopupConfig::Describe(TypeDescription<BoxedRewardPopupConfig> type) {
    using Self = BoxedRewardPopupConfig;
    type.Base<UnifiedRewardPopupConfig>()
        .Fields<&Self::alwaysShowBox, &Self::openedBoxSprite, &Self::closedBoxSprite>();
}
DESCRIBED_TYPE(BoxedRewardPopupConfig, "Tarrowby.BoxedRewardPopupConfig")
DESCRIBED_TYPE(ScriptableBoxedRewardPopupConfig, "Tarrowby.ScriptableBoxedRewardPopupConfig")

}
