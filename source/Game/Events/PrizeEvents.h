#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Events about the moments at which rewards can be shown, and about changes of timeboxes.
namespace Tarrowby {

// Sent again and again while the player is free on the map, and nothing is left to tell him.
struct PlayerRests : FlowEvent<PlayerRests> {
    float Seconds = 0;
};

// A timebox had been dated by a wrong clock. It was moved by this many seconds, and so was all that runs from the
// moment `From` on.
struct TimeboxMoved : FlowEvent<TimeboxMoved> {
    std::string Id;
    int64_t From = 0, By = 0;
};

}
