#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

// The player's place and score, as they were and as they are. The event's state remembers which change he has been
// shown, so that each is animated once, also after a restart.
class BattleLeaderboardGemPlayerComponent final : public BattleLeaderboardGemComponent,
                                                  public IBattleLeaderboardGemPlayer {
public:
    void SetEventModel(Norvex::IEventModel *newModel) override;
    void Initialize();
    // Nothing for a snapshot without the player.
    void ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot);

    // From 0; -1 before anything is known.
    int32_t PreviousRank() const { return previousRank; }
    int32_t CurrentRank() const { return currentRank; }
    int32_t PreviousRankOrdinal() const override { return previousRank + 1; }
    int32_t CurrentRankOrdinal() const override { return currentRank + 1; }
    int64_t PreviousScore() const override { return previousScore; }
    int64_t CurrentScore() const override { return currentScore; }
    // How often they have changed.
    int32_t RankVersion() const { return rankVersion; }
    int64_t ScoreVersion() const { return scoreVersion; }

    bool ShouldAnimateRankChange() const override;
    void MarkRankPresented() override;
    bool ShouldAnimateScoreChange() const override;
    void MarkScorePresented() override;

    static void Describe(TypeDescription<BattleLeaderboardGemPlayerComponent> type);

private:
    int32_t previousRank = -1;
    int32_t currentRank = -1;
    int32_t rankVersion = 0;
    int64_t previousScore = -1;
    int64_t currentScore = -1;
    int64_t scoreVersion = 0;
};

// Makes one of the standardized states of the user event, the leaderboard's run and what became of the player.
class BattleLeaderboardGemPlayerFacingStateComponent final : public BattleLeaderboardGemComponent,
                                                             public virtual Norvex::IPlayerFacingStateProvider,
                                                             public virtual Norvex::IPlayerFacingStateChangedProvider {
public:
    void SetEventModel(Norvex::IEventModel *newModel) override;
    void Initialize() { internalPlayerFacingState = CalculatePlayerFacingState(); }
    Norvex::PlayerFacingStates CalculatePlayerFacingState() const;
    void RefreshPlayerFacingStateNow();
    Norvex::PlayerFacingStates CurrentState() const override { return internalPlayerFacingState; }

    static void Describe(TypeDescription<BattleLeaderboardGemPlayerFacingStateComponent> type);

private:
    Norvex::PlayerFacingStates internalPlayerFacingState = Norvex::PlayerFacingStates::LOCKED;
};

}
