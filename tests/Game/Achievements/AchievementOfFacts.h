#pragma once

#include "Game/Achievements/FakeAchievements.h"
#include "Game/Facts.h"

namespace Tarrowby {

// A fake achievement that answers what a test has set in the struct Facts. Other fakes derive from it virtually, so
// that one fake can implement several features' interfaces.
struct AchievementOfFacts : FakeAchievement {
    std::string Id() const override { return "achievement"; }
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    FACT(bool, IsBaseActive)
    FACT(bool, CanShowComponents)
};

}
