#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

// The player's previous and current rank and score. The event's state remembers which change he has been shown, so that
// each is animated once, also after a restart.
class BattleLeaderboardGemPlayerComponent final : public BattleLeaderboardGemComponent,
                                                  public IBattleLeaderboardGemPlayer {
public:
    void SetEventModel(Norvex::IEventModel *newModel) override;
    void Initialize();
    // Takes the player's rank and score from the snapshot, if he is in it.
    void ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot);

    // Ranks count from 0, and are -1 while unknown.
    int32_t PreviousRank() const { return previousRank; }
    int32_t CurrentRank() const { return currentRank; }
    int32_t PreviousRankOrdinal() const override { return previousRank + 1; }
    int32_t CurrentRankOrdinal() const override { return currentRank + 1; }
    int64_t PreviousScore() const override { return previousScore; }
    int64_t CurrentScore() const override { return currentScore; }
    // How often the rank and the score have changed.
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

// Works out the event's player-facing state from the user event, the leaderboard's run and the player's result.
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
