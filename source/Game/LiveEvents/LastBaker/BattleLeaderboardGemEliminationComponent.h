#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

// The player's score and rank when a step was judged.
struct BattleLeaderboardGemEliminationData {
    int32_t EliminationStepIndex = 0;
    int64_t Score = 0;
    int32_t Rank = 0;
};

// Decides at the end of each step whether the player stays in the event. All steps that have ended since his last visit
// are judged by his current rank.
class BattleLeaderboardGemEliminationComponent final : public BattleLeaderboardGemComponent,
                                                       public IBattleLeaderboardGemElimination {
public:
    // Decides whether the player has survived the elimination steps that have ended meanwhile. Returns the judged
    // steps, and also the one before them, since its rewards may have grown.
    std::vector<BattleLeaderboardGemEliminationData> ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot);

    bool TryGetCurrentEliminationThresholdRank(int32_t &rank) const override;
    bool TryGetMaxEliminationThresholdRank(int32_t &rank) const override;
    bool IsAtRiskOfElimination(int32_t &rankQualificationDelta) const override;
    void MarkEliminatedAcknowledged() override;
    void MarkSurvivalAcknowledged() override;

    static void Describe(TypeDescription<BattleLeaderboardGemEliminationComponent> type);
};

}
