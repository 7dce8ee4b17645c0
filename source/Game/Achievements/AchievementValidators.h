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

}
