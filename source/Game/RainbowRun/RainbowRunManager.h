#pragma once

#include "Game/RainbowRun/IRainbowRunManager.h"

#include "Foundation/Types.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

// Moves the player to the rainbow run after the last level of the main map, and back when there are new levels. The map
// asks here which transition it has to show.
class RainbowRunManager final : public IRainbowRunManager, public Target {
public:
    RainbowRunManager();
    static void Describe(TypeDescription<RainbowRunManager> type);

    bool IsActive() const override;
    bool TransitionToDefault() const override { return transitionToDefault; }
    bool TransitionToRainbowRun() const override { return transitionToRainbowRun; }
    bool UnlockedNewIsland() const override { return unlockedNewIsland; }
    // The level at which the configuration begins the rainbow run.
    int32_t minLevel() const;

    void CheckForEndState() override;
    // Whether the player has won all the levels that there were, and there are new ones now.
    bool ValidatedForDefaultWorld() const;
    void PrepareTransitionToDefault();
    void PrepareTransitionToRainbowRun();

    // For developers: unlocks the last level, and marks it as won if active is true, otherwise as not won.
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
