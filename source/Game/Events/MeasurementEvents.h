#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What analytics is to measure, or has been measured for it.
namespace Tarrowby {

// The player leaves "map" or "level": how did the game run there?
struct GameStatsEvent : FlowEvent<GameStatsEvent> {
    // Resets everything but the state.
    void Reset() override { ResetAllBut(&GameStatsEvent::GameState); }

    std::string Position;
    std::string GameState;
};

struct TimeSpanEvent : FlowEvent<TimeSpanEvent>, Tells<TimeSpanEvent, Norvex::IItemIDEvent, Norvex::ITimeSpanEvent> {
    // The name of what took so many milliseconds.
    std::string ItemID;
    int64_t TimeSpan = 0;
};

}
