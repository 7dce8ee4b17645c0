#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::reward {

// An error that the backend has reported, with its error code.
class RewardError final : public APIError {
public:
    enum class SkirmishErrorCode : int32_t { BAD_REWARD = 1 };
    explicit RewardError(int32_t code) : APIError(code) {}
};

// Rewards that wait for the player on the backend.
class RewardManager {
public:
    virtual ~RewardManager() = default;
    virtual void getReward(std::string_view rewardId, async::Success success, async::Failure failure) = 0;
};

}
