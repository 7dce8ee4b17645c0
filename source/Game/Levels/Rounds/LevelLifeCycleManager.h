#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The beginning and the end of every level, for those who need no more than that.
class LevelLifeCycleManager final : public Target {
public:
    LevelLifeCycleManager();

    Signal<LevelLifeCycleManager> OnLevelLoaded;
    // Before the player's progress goes on.
    Signal<LevelLifeCycleManager> OnLevelWin;
    // Also when it is quit.
    Signal<LevelLifeCycleManager> OnLevelLose;

    static void Describe(TypeDescription<LevelLifeCycleManager> type);

private:
    void Loaded() { OnLevelLoaded.Raise(); }
    void Won() { OnLevelWin.Raise(); }
    void Lost() { OnLevelLose.Raise(); }
};

}
