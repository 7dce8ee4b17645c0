#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Map/IOffIslandIndicator.h"

namespace Tarrowby {

struct TreasureHuntPopupConfig : EventPopupConfig, IOffIslandIndicator {
    TreasureHuntPopupConfig() { type = CanvasViewType::TREASURE_HUNT_POPUP; }
    void SetIndex(int32_t index) override { boxIndex = index; }
    void SetIsNextIsland(bool is) override { isNextIsland = is; }
    static void Describe(TypeDescription<TreasureHuntPopupConfig> type);

    // -1 where it is about no box.
    int32_t boxIndex = -1;
    bool isNextIsland = false;
};

}
