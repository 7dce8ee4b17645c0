#pragma once

#include "Game/Levels/LevelManager.h"

namespace Tarrowby {

// Leads from the title to a level, through it, and on to the next one.
class LevelFlow final : public Target {
public:
    explicit LevelFlow(MatchGame::ILevelManager &levels);

    // One that doesn't exist throws an ArgumentError.
    void Play(int32_t level);

    static void Describe(TypeDescription<LevelFlow> type);

private:
    void OnPlayButton() { Play(1); }
    void OnTrigger(StateMachineTrigger &trigger);
    void ShowEntrance();
    void EnterPlay();
    void End(bool isWon);
    Routine ShowEnd(bool isWon);
    void GoOn(bool isWon);

    LevelManager &levelManager;
};

class LevelFlowInstaller final : public Norvex::AbstractServiceInstaller<LevelFlow> {
public:
    static void Describe(TypeDescription<LevelFlowInstaller> type);
};

}
