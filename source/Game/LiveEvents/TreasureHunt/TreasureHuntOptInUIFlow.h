#pragma once

#include "Game/EventKit/Flow/EventInfoUIFlows.h"

namespace Tarrowby {

// Invites the player to the hunt, also before it is active.
class TreasureHuntOptInUIFlow final : public BaseEventInfoUIFlow {
public:
    static void Describe(TypeDescription<TreasureHuntOptInUIFlow> type);

protected:
    void CreateQueue() override { Enqueue(InfoPopupConfig()); }
};

}
