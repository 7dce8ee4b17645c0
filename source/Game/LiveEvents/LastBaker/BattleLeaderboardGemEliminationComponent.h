#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

// How the player stood when a step was judged.
struct BattleLeaderboardGemEliminationData {
    int32_t EliminationStepIndex = 0;
    int64_t Score = 0;
    int32_t Rank = 0;
};

// Decides, step by step, whether the player goes on. All steps that have ended since he was last here are judged by
// where he stands now.
class BattleLeaderboardGemEliminationComponent final : public BattleLeaderboardGemComponent,
                                                       public IBattleLeaderboardGemElimination {
public:
    // The steps that it has judged, the last one of before among them: his rewards for it may have grown.
    std::vector<BattleLeaderboardGemEliminationData> ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot);

    bool TryGetCurrentEliminationThresholdRank(int32_t &rank) const override;
    bool TryGetMaxEliminationThresholdRank(int32_t &rank) const override;
    bool IsAtRiskOfElimination(int32_t &rankQualificationDelta) const override;
    void MarkEliminatedAcknowledged() override;
    void MarkSurvivalAcknowledged() override;

    static void Describe(TypeDescription<BattleLeaderboardGemEliminationComponent> type);
};

}
