#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Rewards/Flows/UnifiedRewardPopup.h"

namespace Tarrowby {

// What the popup of the walk says. The texts are keys.
struct BiscaneWalkPopupConfig : EventPopupConfig {
    BiscaneWalkPopupConfig();
    static void Describe(TypeDescription<BiscaneWalkPopupConfig> type);

    std::string title;
    std::string affirmativeKey;
    std::string descriptionKey;
    // The walk's island is seen behind it.
    bool showVwIslandBg = false;
    bool showTimer = false;
};

// What the end of the walk has brought comes in a box of its own.
struct BiscaneWalkCompleteRewardPopupConfig : Norvex::UnifiedRewardPopupConfig, IUnifiedRewardBoxOverrideConfig {
    bool AlwaysShowBox() const override { return false; }
    WeakReference OpenedBoxSprite() const override { return openedBoxSprite; }
    WeakReference ClosedBoxSprite() const override { return closedBoxSprite; }
    void CopyFrom(const UnifiedRewardPopupConfig &other) override;
    static void Describe(TypeDescription<BiscaneWalkCompleteRewardPopupConfig> type);

private:
    WeakReference openedBoxSprite;
    WeakReference closedBoxSprite;
};
using ScriptableBiscaneWalkCompleteRewardPopupConfig = ScriptablePopupConfig<BiscaneWalkCompleteRewardPopupConfig>;

}
