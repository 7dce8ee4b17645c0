#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

// The base of the configurations of achievements' popups.
struct AchievementPopupConfig : EventPopupConfig {
    // While the achievement of its ID is there, or it names none.
    bool Valid() const override;
    static void Describe(TypeDescription<AchievementPopupConfig> type);
};

}
