#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <memory>
#include <optional>

namespace Norvex {

// Who gives a reward, as analytics and the reward popups are told.
class IRewardSource {
public:
    struct OptSourceData {
        // Which substitutes are given for what cannot be granted.
        std::string context;
    };

    virtual ~IRewardSource() = default;

    virtual std::optional<std::string> Id() const = 0;
    virtual std::optional<std::string> DisplayName() const = 0;
    virtual std::string Context() const = 0;

    std::optional<OptSourceData> OptionalSourceData;
};

// Gives the player what he has earned.
class IRewardService {
public:
    static constexpr int32_t UNSEEDED = -1;

    virtual ~IRewardService() = default;

    // The seed decides rewards that are drawn by chance.
    virtual void Apply(const RewardModel &reward, IRewardSource &source, int32_t seed) = 0;
};

}
