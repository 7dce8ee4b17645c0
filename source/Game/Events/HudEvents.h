#pragma once

#include "Game/Events/FlowEvent.h"

// The screens around the board and over the map.
namespace Tarrowby {

// The settings menu of a level.
struct LevelHudOpenedEvent : FlowEvent<LevelHudOpenedEvent> {};
struct LevelHudClosedEvent : FlowEvent<LevelHudClosedEvent> {};
// The player has found the switch for vibration.
struct HapticsReintegrationCompletedEvent : FlowEvent<HapticsReintegrationCompletedEvent> {};

// The island wants what lies over it to be seen, or not.
struct IslandCanvasShowEvent : FlowEvent<IslandCanvasShowEvent> {
    bool Enable = false;
    bool Fade = false;
};

}
