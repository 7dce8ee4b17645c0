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
    std::vector<T *> found;
    if (const auto achievements = FindService<IAchievementModelManager>()) {
        for (IAchievementModel *model : achievements->Models()) {
            if (T *fitting = dynamic_cast<T *>(model))
                found.push_back(fitting);
        }
    }
    return found;
}
template <typename T>
T *FindFirstAchievement() {
    const auto achievements = FindService<IAchievementModelManager>();
    return achievements ? achievements->GetFirstModel<T>() : nullptr;
}

}
