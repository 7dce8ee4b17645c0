#pragma once

#include "Game/Rewards/Flows/UnifiedRewardPopup.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// The configuration of a popup whose rewards come out of a box. Designers choose the box.
struct BoxedRewardPopupConfig : Norvex::UnifiedRewardPopupConfig, IUnifiedRewardBoxOverrideConfig {
    bool AlwaysShowBox() const override { return alwaysShowBox; }
    WeakReference OpenedBoxSprite() const override { return openedBoxSprite; }
    WeakReference ClosedBoxSprite() const override { return closedBoxSprite; }
    void CopyFrom(const UnifiedRewardPopupConfig &other) override;
    static void Describe(TypeDescription<BoxedRewardPopupConfig> type);

private:
    bool alwaysShowBox = false;
    WeakReference openedBoxSprite;
    WeakReference closedBoxSprite;
};
using ScriptableBoxedRewardPopupConfig = ScriptablePopupConfig<BoxedRewardPopupConfig>;

}
