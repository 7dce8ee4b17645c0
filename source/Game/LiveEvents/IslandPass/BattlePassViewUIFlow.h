#pragma once

#include "Game/EventKit/Flow/EventViewFlows.h"

namespace Tarrowby {

class BattlePassViewUIFlow final : public BasicViewUIFlow {
public:
    static void Describe(TypeDescription<BattlePassViewUIFlow> type);
};

// What the last won level has brought.
struct BattlePassViewProgressEvent : ViewEvent {
    int32_t GrantedProgress = 0;
    // After it.
    int32_t CurrentProgress = 0;
    int32_t GrantedTier = 0;
    // Before it.
    int32_t CurrentTier = 0;
};

}
