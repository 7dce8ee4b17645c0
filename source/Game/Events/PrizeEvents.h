#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Events about the moments at which rewards can be shown, and about changes of timeboxes.
namespace Tarrowby {

// Sent again and again while the player is free on the map and no popup is about to open.
struct PlayerRests : FlowEvent<PlayerRests> {
    float Seconds = 0;
};

// Sent when a timebox that was set by a wrong clock is corrected: its times at `From` or later move by `By` seconds.
struct TimeboxMoved : FlowEvent<TimeboxMoved> {
    std::string Id;
    int64_t From = 0, By = 0;
};

}
