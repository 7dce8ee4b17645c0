#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

// Decides whether the level goes on, is won or is lost.
class LevelStateManager final : public Target {
public:
    explicit LevelStateManager(MatchGame::ILevelManager &levelManager);

    MatchGame::LevelState State = MatchGame::LevelState::UNLOADED;
    // Whether breakers could be tapped in the level that was loaded last.
    bool HadNewMechanicsActiveWhenPlaying = false;

    // Whether any level is loaded. Returns false if there is no ILevelManager yet.
    static bool IsInLevel();
    bool IsLevelLoaded() const { return State != MatchGame::LevelState::UNLOADED; }
    void OnLevelLoaded(MatchGame::BlockGoalSet *goals);
    void OnLevelUnloaded();
    // Updates the state from the board, and returns it.
    MatchGame::LevelState CheckState();

private:
    void OnGoalsMet(bool) { goalsAreMet = true; }
    void OnPurchaseStart() { despBuyPurchaseFlowInProgress = true; }
    void OnPurchaseComplete() { despBuyPurchaseFlowInProgress = false; }

    MatchGame::ILevelManager &levelManager;
    bool goalsAreMet = false;
    // Whether the player is buying moves. Meanwhile, the level can't be lost.
    bool despBuyPurchaseFlowInProgress = false;
};

}
