#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using AbstractAchievementModelValidator = AbstractModelValidator<IAchievementModel>;

// The base of validators that ask Self::Holds about an achievement.
template <typename Self>
using AchievementModelRule = DataRule<Self, AbstractAchievementModelValidator, IAchievementModel>;

}
