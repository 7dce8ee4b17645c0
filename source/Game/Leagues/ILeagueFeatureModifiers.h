#pragma once

#include <cstdint>

// The ways in which the perks of the player's league change values. A value without a bound modifier stays as it is.
namespace Tarrowby {

template <typename T>
class IFeatureModifier {
public:
    virtual ~IFeatureModifier() = default;
    virtual T Apply(T baseValue) const = 0;
};

// Changes the factor on the minutes of timed rewards.
class ILeagueTimedRewardFeatureModifier : public IFeatureModifier<float> {};
// Changes the seconds until the next heart.
class ILeagueTierHeartsFeatureModifier : public IFeatureModifier<int32_t> {};
// Changes how many hearts are added to both limits: the most that the player can hold, and the most that refill with
// time.
class ILeagueTierMaxHeartsFeatureModifier : public IFeatureModifier<int32_t> {};

}
