#pragma once

namespace Tarrowby {

// The side world for players who have won every level.
class IRainbowRunManager {
public:
    virtual ~IRainbowRunManager() = default;
    virtual bool IsActive() const = 0;
    // What the next entry of the map has to do. All three end with the island's flow.
    //
    // The player is on the way back to the main map.
    virtual bool TransitionToDefault() const = 0;
    // The main map has got an island that the player has not seen.
    virtual bool UnlockedNewIsland() const = 0;
    // The last level has just been won.
    virtual bool TransitionToRainbowRun() const = 0;
    // Prepares the way back where the main map has got new levels.
    virtual void CheckForEndState() = 0;
};

}
