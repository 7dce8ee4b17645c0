#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// The moments at which rewards can be shown, and changes of timeboxes.
namespace Tarrowby {

// Sent again and again while the player is free on the map, and nothing is left to tell him.
struct PlayerRests : FlowEvent<PlayerRests> {
    float Seconds = 0;
};

// A wrong clock had dated a timebox, so it was moved by this many seconds, with all that runs from the moment `From`
// on.
struct TimeboxMoved : FlowEvent<TimeboxMoved> {
    std::string Id;
    int64_t From = 0, By = 0;
};

}
