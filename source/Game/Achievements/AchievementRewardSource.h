/*
 * Passes an achievement's id, name and context on to the reward system, reading them from the
 * model at each call.
 */
#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/RewardSource.h"

namespace Tarrowby {

// Names an achievement as the source of its rewards.
class AchievementRewardSource final : public Norvex::IRewardSource {
public:
    explicit AchievementRewardSource(const IAchievementModel &model) : model(model) {}
    AchievementRewardSource(const AchievementRewardSource &) = delete;

    std::optional<std::string> Id() const override { return model.Id(); }
    std::optional<std::string> DisplayName() const override { return model.DisplayName(); }
    std::string Context() const override { return model.Context(); }

private:
    // Not owned. The model must outlive this object, so use it only while the model is held
    // elsewhere.
    const IAchievementModel &model;
};

}
