#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Random.h"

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

// How the rewards of one key behave.
class IRewardStrategy {
public:
    virtual ~IRewardStrategy() = default;

    // By names such as "icon"; empty where it has none.
    virtual WeakReference GetAsset(std::string_view assetKey) const = 0;
    virtual RewardModel Generate(int32_t count, bool validate) = 0;
    // What the player really gets for so many: itself, or what its payout tables draw.
    virtual std::vector<RewardModel> GeneratePayouts(int32_t count, RandomGenerator &random, bool validate,
                                                     const std::string &context) {
        return {Generate(count, validate)};
    }
};

// Gives the player what he has earned.
class IRewardService {
public:
    static constexpr int32_t UNSEEDED = -1;

    virtual ~IRewardService() = default;

    // For an unknown key the fallback, or none.
    virtual IRewardStrategy *GetReward(const std::string &key, bool validate = false,
                                       const std::string &context = {}) = 0;
    // The seed decides rewards that are drawn by chance.
    virtual void Apply(const RewardModel &reward, IRewardSource &source, int32_t seed) = 0;
};

}
