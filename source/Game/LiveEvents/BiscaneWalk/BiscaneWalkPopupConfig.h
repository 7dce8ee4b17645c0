#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"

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

}
