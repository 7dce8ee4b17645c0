#pragma once

#include <cstdint>

// The perks of the player's league. While none is bound, a value stays as it is.
namespace Tarrowby {

template <typename T>
class IFeatureModifier {
public:
    virtual ~IFeatureModifier() = default;
    virtual T Apply(T baseValue) const = 0;
};

// Of the factor on the minutes of timed rewards.
class ILeagueTimedRewardFeatureModifier : public IFeatureModifier<float> {};
// Of the seconds that a heart takes.
class ILeagueTierHeartsFeatureModifier : public IFeatureModifier<int32_t> {};
// Of the hearts that come on top of both caps.
class ILeagueTierMaxHeartsFeatureModifier : public IFeatureModifier<int32_t> {};

}
