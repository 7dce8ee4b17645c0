/*
 * Fakes a walk quest for validator cases out of settable facts, a question and a deed. The level
 * setters drop their value, so they leave the CurrentLevel and UnlockedLevel facts as they were.
 */
#pragma once

#include "Game/EventKit/EventOfFacts.h"

#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"

namespace Tarrowby {

struct FakeWalk : QuestOfFacts, IBiscaneWalkQuestModel {
    std::string GetLevelMapping(int32_t) const override { return {}; }
    void SetCurrentLevel(int32_t) override {}
    void SetUnlockedLevel(int32_t) override {}
    Dictionary Scores() const override { return {}; }
    int32_t TotalScore() const override { return 0; }
    FACT(int32_t, WorldId)
    FACT(int32_t, LevelCount)
    FACT(int32_t, CurrentLevel)
    FACT(int32_t, UnlockedLevel)
    QUESTION(CanShowIntroPopup)
    DEED(ResetQuest)
};

}
