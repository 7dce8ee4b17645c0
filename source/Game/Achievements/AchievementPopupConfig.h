#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

// The base of the configurations of achievements' popups.
struct AchievementPopupConfig : EventPopupConfig {
    // Whether there is an achievement with the popup's ID. An empty ID is valid, too.
    bool Valid() const override;
    static void Describe(TypeDescription<AchievementPopupConfig> type);
};

}
