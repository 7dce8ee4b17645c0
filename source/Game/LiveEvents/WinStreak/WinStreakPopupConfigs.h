/*
 * Configures the popup of a tiered streak event, with the progress animation off unless it is
 * turned on.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct WinStreakPopupConfig : PlainEventPopupConfig<CanvasViewType::SUGAR_STREAK> {
    // True if the event has tiers.
    bool Valid() const override;
    static void Describe(TypeDescription<WinStreakPopupConfig> type);

    bool ShowProgressAnimation = false;
};

}
