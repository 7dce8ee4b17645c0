#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Rewards/Flows/BoxedRewardPopupConfig.h"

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

// For what the end of the walk has brought.
struct BiscaneWalkCompleteRewardPopupConfig : BoxedRewardPopupConfig {
    static void Describe(TypeDescription<BiscaneWalkCompleteRewardPopupConfig> type);
};
using ScriptableBiscaneWalkCompleteRewardPopupConfig = ScriptablePopupConfig<BiscaneWalkCompleteRewardPopupConfig>;

}
