#pragma once

#include "Game/RainbowRun/IRainbowRunManager.h"

#include "Foundation/Types.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

// Decides when the player moves between the main map and the rainbow run: there with the last level of all, back when
// there are new ones. It notes what the next entry of the map has to do, and brings the player's state along.
class RainbowRunManager final : public IRainbowRunManager, public Target {
public:
    RainbowRunManager();
    static void Describe(TypeDescription<RainbowRunManager> type);

    bool IsActive() const override;
    bool TransitionToDefault() const override { return transitionToDefault; }
    bool TransitionToRainbowRun() const override { return transitionToRainbowRun; }
    bool UnlockedNewIsland() const override { return unlockedNewIsland; }
    // Where the configuration has the run's levels begin.
    int32_t minLevel() const;

    void CheckForEndState() override;
    // The player has won all that there was, and there is more now.
    bool ValidatedForDefaultWorld() const;
    void PrepareTransitionToDefault();
    void PrepareTransitionToRainbowRun();

    // For developers: makes the last level the newest, won or not.
    void ForceActive(bool active);

private:
    void OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event);
    void OnLevelNotWon();
    void OnIslandFlowComplete();

    bool transitionToRainbowRun = false;
    bool transitionToDefault = false;
    bool unlockedNewIsland = false;
};

}
