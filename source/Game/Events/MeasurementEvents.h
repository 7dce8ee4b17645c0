#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Events about measurements for analytics: requests to measure, and results.
namespace Tarrowby {

// The player leaves "map" or "level", so analytics reports how well the game has run there.
struct GameStatsEvent : FlowEvent<GameStatsEvent> {
    void Reset() override { ResetAllBut(&GameStatsEvent::GameState); }

    std::string Position;
    std::string GameState;
};

struct TimeSpanEvent : FlowEvent<TimeSpanEvent>, Tells<TimeSpanEvent, Norvex::IItemIDEvent, Norvex::ITimeSpanEvent> {
    // The name of what was measured, and its duration in milliseconds.
    std::string ItemID;
    int64_t TimeSpan = 0;
};

}
