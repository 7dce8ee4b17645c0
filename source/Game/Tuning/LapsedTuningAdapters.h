#pragma once

#include "Game/Retention/IRetentionModels.h"

#include "MatchGame/Levels/LevelTuning.h"

namespace Tarrowby {

// Gives a player who has come back more moves: as many as Model::TryGetBonusMoves returns.
template <typename Model>
class BonusMovesTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter {
public:
    // Null while there is no such model.
    static const Model *GetModel();
    bool IsEnabled(const Model *model) const { return enabled && model && model->IsActive(); }
    bool Enabled() const override { return IsEnabled(GetModel()); }
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
};

using LapsedPlayerV2TuningAdapter = BonusMovesTuningAdapter<ILapsedPlayerV2AchievementModel>;
using LapsedUserTuningAdapter = BonusMovesTuningAdapter<ILapsedUserAchievementModel>;

}
