#pragma once

#include "Foundation/Types.h"

#include <memory>

namespace Tarrowby {

class RewardTrack;
class RewardTracksConfig;

class IRewardTracksManager {
public:
    virtual ~IRewardTracksManager() = default;
    // May be null. Returns another object after the configuration has changed.
    virtual std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view id) const = 0;
};

// Hands out the tracks of the configuration.
class RewardTracksManager final : public IRewardTracksManager {
public:
    RewardTracksManager();
    static void Describe(TypeDescription<RewardTracksManager> type);

    std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view id) const override;

private:
    const RewardTracksConfig &config;
};

}
