#pragma once

#include "Game/Achievements/FakeAchievements.h"
#include "Game/Facts.h"

namespace Tarrowby {

// An achievement whose answers are set by Facts. Fakes derive from it virtually, so that one fake can implement several
// features' interfaces.
struct AchievementOfFacts : FakeAchievement {
    std::string Id() const override { return "achievement"; }
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    FACT(bool, IsBaseActive)
    FACT(bool, CanShowComponents)
};

}
