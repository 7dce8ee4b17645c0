#pragma once

#include "Game/EventKit/Flow/EventViewFlows.h"

namespace Tarrowby {

class BattlePassViewUIFlow final : public BasicViewUIFlow {
public:
    static void Describe(TypeDescription<BattlePassViewUIFlow> type);
};

// The progress that the last won level has brought.
struct BattlePassViewProgressEvent : ViewEvent {
    int32_t GrantedProgress = 0;
    // The player's whole progress after the won level, in collected items.
    int32_t CurrentProgress = 0;
    int32_t GrantedTier = 0;
    // The player's tier before the won level.
    int32_t CurrentTier = 0;
};

}
