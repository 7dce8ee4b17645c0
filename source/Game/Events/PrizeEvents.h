#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What the player's prizes hear of.
namespace Tarrowby {

// Again and again while the player is free on the map, and nothing is left to tell him.
struct PlayerRests : FlowEvent<PlayerRests> {
    float Seconds = 0;
};

// A wrong clock had dated a timebox. What ran from that moment on now does so this much later, in seconds.
struct TimeboxMoved : FlowEvent<TimeboxMoved> {
    std::string Id;
    int64_t From = 0, By = 0;
};

}
