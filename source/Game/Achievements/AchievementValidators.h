#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

// The base of validators that check an achievement.
using AbstractAchievementModelValidator = AbstractModelValidator<IAchievementModel>;

// For RULE_VALIDATOR: a rule about an achievement.
template <typename Self>
using AchievementModelRule = DataRule<Self, AbstractAchievementModelValidator, IAchievementModel>;

}
