#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Signals the beginning and the end of every level, for listeners that need no more than that.
class LevelLifeCycleManager final : public Target {
public:
    LevelLifeCycleManager();

    Signal<LevelLifeCycleManager> OnLevelLoaded;
    // Raised before the player's progress changes.
    Signal<LevelLifeCycleManager> OnLevelWin;
    // Also raised when the level is quit.
    Signal<LevelLifeCycleManager> OnLevelLose;

    static void Describe(TypeDescription<LevelLifeCycleManager> type);

private:
    void Loaded() { OnLevelLoaded.Raise(); }
    void Won() { OnLevelWin.Raise(); }
    void Lost() { OnLevelLose.Raise(); }
};

}
