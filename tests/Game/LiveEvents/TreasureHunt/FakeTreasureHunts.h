/*
 * Stands in for the two kinds of hunt model in tests that need their answers but none of the rules
 * behind them.
 */
#pragma once

#include "Game/EventKit/EventOfFacts.h"

#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"

namespace Tarrowby {

struct FakeFirstHunt : EventOfFacts, ITreasureHuntGEMModel {
    FACT(bool, HasWon)
    FACT(int64_t, GetTimeLeftInGoalWindow)
    FACT(bool, AutoPopupOnWin)
};

struct FakeTreasureHunt : EventOfFacts, ITreasureHuntV2GemModel, Target {
    static void Describe(TypeDescription<FakeTreasureHunt>) {}
    /* Each task is its own chest here, so task 2 gives chest 2. In the real hunt tasks can share a
       chest, as five of them open three. */
    int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const override { return taskIndex; }
    std::string TaskTimerText() const override { return "1m"; }
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, ShowClaimPopup)
    FACT(bool, EventWasStarted)
    FACT(int32_t, CurrentTaskIndex)
    FACT(int32_t, LevelsLeft)
    FACT(int64_t, GoalWindowTimeLeft)
    FACT(bool, IsGoalCompletable)
    FACT(bool, CanCompleteGoalInLevelAfterExpiration)
    FACT(bool, InLevelTimerEnabled)
    FACT(int32_t, InLevelTimerMaxLevelsLeft)
    FACT(int32_t, InLevelTimerMinTier)
    FACT(int64_t, InLevelTimerMaxTimeLeftMs)
    FACT(bool, DbBannerEnabled)
};

}
