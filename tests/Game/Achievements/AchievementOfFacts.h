#pragma once

#include "Game/Achievements/FakeAchievements.h"
#include "Game/Facts.h"

namespace Tarrowby {

// An achievement that the Facts describe. Fakes with the interfaces of features derive virtually from it, so that one
// can have several.
struct AchievementOfFacts : FakeAchievement {
    std::string Id() const override { return "achievement"; }
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    FACT(bool, IsBaseActive)
    FACT(bool, CanShowComponents)
};

}
