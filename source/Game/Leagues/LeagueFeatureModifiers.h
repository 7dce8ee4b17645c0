#pragma once

#include "Game/Leagues/ILeagueFeatureModifiers.h"

// Each class here changes a value by one perk of the player's league tier ("leagues" in the configuration). Without a
// league or this perk, the value stays as it is.
namespace Tarrowby {

// Multiplies the seconds until the next heart by the perk "heartsCooldown".
class LeagueTierHeartsFeatureModifier final : public ILeagueTierHeartsFeatureModifier {
public:
    int32_t Apply(int32_t baseValue) const override;
};

// Adds the perk "maxHearts" to the number of extra hearts.
class LeagueTierMaxHeartsFeatureModifier final : public ILeagueTierMaxHeartsFeatureModifier {
public:
    int32_t Apply(int32_t baseValue) const override;
};

// Multiplies the factor for the duration of timed rewards by the perk "timedRewardBoosters".
class LeagueTimedRewardFeatureModifier final : public ILeagueTimedRewardFeatureModifier {
public:
    float Apply(float baseValue) const override;
};

}
