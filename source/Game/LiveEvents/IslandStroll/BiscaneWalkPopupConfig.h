#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Rewards/Flows/BoxedRewardPopupConfig.h"

namespace Tarrowby {

// The texts and pictures of the walk's popup. Texts are set as text keys.
struct BiscaneWalkPopupConfig : EventPopupConfig {
    BiscaneWalkPopupConfig();
    static void Describe(TypeDescription<BiscaneWalkPopupConfig> type);

    std::string title;
    std::string affirmativeKey;
    std::string descriptionKey;
    // Shows the walk's island in the background.
    bool showVwIslandBg = false;
    bool showTimer = false;
};

struct BiscaneWalkCompleteRewardPopupConfig : BoxedRewardPopupConfig {
    static void Describe(TypeDescription<BiscaneWalkCompleteRewardPopupConfig> type);
};
using ScriptableBiscaneWalkCompleteRewardPopupConfig = ScriptablePopupConfig<BiscaneWalkCompleteRewardPopupConfig>;

}
