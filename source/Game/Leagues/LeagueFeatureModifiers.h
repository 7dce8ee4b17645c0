#pragma once

#include "Game/Leagues/ILeagueFeatureModifiers.h"

// Changes values by the perks that "leagues" in the configuration gives the player's tier. Without a league or such a
// perk, a value stays as it is.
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

// Multiplies the duration of timed rewards by the perk "timedRewardBoosters". Apply takes and returns factors, not
// minutes.
class LeagueTimedRewardFeatureModifier final : public ILeagueTimedRewardFeatureModifier {
public:
    float Apply(float baseValue) const override;
};

}
