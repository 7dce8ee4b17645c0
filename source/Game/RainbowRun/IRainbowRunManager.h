#pragma once

namespace Tarrowby {

// The side world for players who have won every level.
class IRainbowRunManager {
public:
    virtual ~IRainbowRunManager() = default;
    virtual bool IsActive() const = 0;
    // Whether the player is on the way back to the main map. This flag and the next two tell what to show when the map
    // opens next. They are reset at each IslandFlowComplete.
    virtual bool TransitionToDefault() const = 0;
    // Whether the main map has got an island that the player has not seen.
    virtual bool UnlockedNewIsland() const = 0;
    // Whether the player has just won the last level of the main map.
    virtual bool TransitionToRainbowRun() const = 0;
    // Prepares the player's return to the main map if that has got new levels.
    virtual void CheckForEndState() = 0;
};

}
