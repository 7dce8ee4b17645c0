#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

// Judges the achievement that its caller holds.
using AbstractAchievementModelValidator = AbstractModelValidator<IAchievementModel>;

// The kind for RULE_VALIDATOR.
template <typename Self>
using AchievementModelRule = DataRule<Self, AbstractAchievementModelValidator, IAchievementModel>;

// Empty, or none, where the game has no achievements.
template <typename T>
std::vector<T *> FindAchievements() {
    const auto achievements = FindService<IAchievementModelManager>();
    return achievements ? achievements->GetByType<T>() : std::vector<T *>();
}
template <typename T>
T *FindFirstAchievement() {
    const auto achievements = FindService<IAchievementModelManager>();
    return achievements ? achievements->GetFirst<T>() : nullptr;
}

}
