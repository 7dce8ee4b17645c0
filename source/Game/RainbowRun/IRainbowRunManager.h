#pragma once

namespace Tarrowby {

// The side world for players who have won every level.
class IRainbowRunManager {
public:
    virtual ~IRainbowRunManager() = default;
    virtual bool IsActive() const = 0;
    // The first of three flags for the next entry of the map. They are reset when the island's flow ends.
    //
    // Whether the player is on the way back to the main map.
    virtual bool TransitionToDefault() const = 0;
    // Whether the main map has got an island that the player has not seen.
    virtual bool UnlockedNewIsland() const = 0;
    // Whether the last level has just been won.
    virtual bool TransitionToRainbowRun() const = 0;
    // Prepares the way back if the main map has got new levels.
    virtual void CheckForEndState() = 0;
};

}
