#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

// The base of the configurations of achievements' popups.
struct AchievementPopupConfig : EventPopupConfig {
    // Whether the popup's achievement is there, or its ID is empty.
    bool Valid() const override;
    static void Describe(TypeDescription<AchievementPopupConfig> type);
};

}
