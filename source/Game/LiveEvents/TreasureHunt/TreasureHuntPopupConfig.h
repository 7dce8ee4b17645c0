/*
 * Holds what the hunt's popup needs to open: the constructor sets the view type, and the setters
 * of the indicator's interface fill in the box and the flag for the next island.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Map/IOffIslandIndicator.h"

namespace Tarrowby {

struct TreasureHuntPopupConfig : EventPopupConfig, IOffIslandIndicator {
    TreasureHuntPopupConfig() { type = CanvasViewType::TREASURE_HUNT_POPUP; }
    void SetIndex(int32_t index) override { boxIndex = index; }
    void SetIsNextIsland(bool is) override { isNextIsland = is; }
    static void Describe(TypeDescription<TreasureHuntPopupConfig> type);

    // The box that the popup is about; -1 for none.
    int32_t boxIndex = -1;
    bool isNextIsland = false;
};

}
