#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Pvp/GemPvpTracking.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BasicGemPvpLeaderboardComponent;
class ILeaderboardEventGemPvpProgressCoordinator;
class LeaderboardEventGemPvpPrerequisiteComponent;
class LeaderboardEventGemPvpProgressViewData;
class ProgressCoordinatorSelectorComponent;

// The reward for a rank.
struct LeaderboardEventGemPvpRewardWrapper {
    // Whether the reward is for a single rank among the first three.
    bool IsPodiumReward = false;
    Norvex::RewardModels RewardModels;

    bool IsValid() const { return !RewardModels.empty(); }
};

// "The bakers' board": a ranking within a group. The live-event servers choose the group, and pay by the final rank.
// The first key in the event's Scores names the progress coordinator, which counts wins, wins in a row or the like. If
// a player has to win levels before the ranking opens, his score begins with these wins.
class LeaderboardEventGemPvpModel : public AbstractGemModel,
                                    public virtual ILeaderboardEventGemPvpModel,
                                    public IAlternateSourceID,
                                    public IGemPvpContest {
public:
    static constexpr std::string_view ROUND_START = "round_start";
    static constexpr std::string_view ROUND_END = "round_end";
    static constexpr std::string_view SCORE_UPDATE = "score_update";

    using AbstractGemModel::Id;

    // --- Lifecycle ---

    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    bool IsActive() const override;
    // Whether the ranking can begin, but hasn't yet.
    bool IsReady() const { return GemUserEvent()->State == GemUserEventState::Ready; }
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(6); }
    std::string AlternateID() const override { return GemUserEvent()->Id; }

    // --- What designers set ---

    std::string LeaderboardTitleKey() const {
        return ConfigData<std::string>("leaderboardTitleKey", "lb_title_default");
    }
    std::string PrerequisiteProgressCoordinatorId() const;
    int32_t PrerequisiteScoreReq() const { return ConfigData<int32_t>("prerequisiteScoreReq", 0); }
    bool HasPrerequisiteScoreReq() const { return PrerequisiteScoreReq() > 0; }
    Dictionary PrerequisiteProgressCoordinatorConfig() const {
        return ConfigData<Dictionary>("prerequisiteProgressCoordinatorConfig", nullptr);
    }
    Dictionary ProgressCoordinatorConfig() const {
        return ConfigData<Dictionary>("progressCoordinatorConfig", nullptr);
    }
    int32_t StartingWinStreakOverride() const { return ConfigData<int32_t>("startingWinStreakOverride", 0); }
    // Whether the result opens by itself, and can't be closed before the prize is taken.
    bool ForceClaim() const { return ConfigData<bool>("forceClaim", false); }

    // --- What the player has seen. Nothing is kept before the event begins. ---

    bool SeenMapBadgeStartedAnim() const { return GetStateData<bool>("seenMapBadgeStartedAnim", false); }
    void SetSeenMapBadgeStartedAnim(bool value) { Remember("seenMapBadgeStartedAnim", value); }
    bool StartPopupSeen() const override { return GetStateData<bool>("startPopupSeen", false); }
    bool StartPopupSeenThisRun() const { return startPopupSeenThisRun; }
    void SetStartPopupSeen(bool value) {
        startPopupSeenThisRun = value;
        Remember("startPopupSeen", value);
    }
    bool BlockStartPopupAfterScore() const override { return true; }

    // The ids of the notices that the badge can show.
    virtual std::string_view StartedSliderId() const { return "gemLeaderboardStarted"; }
    virtual std::string_view RankUpSliderId() const { return "gemLeaderboardRankUp"; }
    virtual std::string_view RankDownSliderId() const { return "gemLeaderboardRankDown"; }

    // --- Scores ---

    bool PrerequisiteScoreComplete() const override;
    std::string ProgressCoordinatorId() const override;
    int32_t GetCurrentScore() const;
    int64_t CurrentScore() const override { return GetCurrentScore(); }
    // Null if the event has no such coordinator.
    IProgressCoordinatorComponent *TryGetLeaderboardProgressCoordinatorComponent() const override;
    ILeaderboardEventGemPvpProgressCoordinator *TryGetLeaderboardProgressCoordinator() const;
    const ILeaderboardEventGemPvpProgressCoordinator *TryGetLeaderboardPrerequisiteProgressCoordinator() const;
    // Returns the pictures for the ranking or, until the player has qualified for it, for the qualification. Null if
    // none are loaded.
    const LeaderboardEventGemPvpProgressViewData *TryGetViewData() const;
    Hostside::Sprite *ProgressSprite() const override;

    // --- Ranks and rewards ---

    BasicGemPvpLeaderboardComponent *Leaderboard() const;
    LeaderboardEventGemPvpRewardWrapper TryGetPotentialRewardWrapper(int32_t currentRank) const;
    bool IsForceClaimActive() const override;
    // Does nothing, and calls neither callback, before the event is completed.
    void ClaimFinalRewards(Action success, Action fail);

    // --- For analytics ---

    const GemPvpRanking *Ranking() const override;
    BaseProgressCoordinatorComponent *ProgressCoordinator() const override;
    bool AnalyticsPrerequisiteFirstWinMultiplierActive() const override;
    bool AnalyticsFirstWinMultiplierActive() const override;
    void TrackProgress(int32_t scoreDelta, std::string_view actionContext);

    static void Describe(TypeDescription<LeaderboardEventGemPvpModel> type);

protected:
    void InitializeComponents() override;

private:
    void Remember(std::string_view key, bool value) {
        if (GemUserEvent()->State >= GemUserEventState::InProgress)
            SetStateData(key, value);
    }
    LeaderboardEventGemPvpPrerequisiteComponent *Prerequisite() const;
    ProgressCoordinatorSelectorComponent *Coordinators() const;
    // Called once the player has a place in the group.
    void OnJoined(int32_t activatedScore);
    void SetupCoordinator();
    void OnScoreUpdateCallback(int32_t updatedScore);
    void RegenerateLeaderboard();
    // Returns a callback that logs this failure.
    Action Telling(std::string_view failure);

    bool initializedComponents = false;
    bool startPopupSeenThisRun = false;
    // Taken from the event's Scores, where it is the first key. Empty until it has been read.
    mutable std::string cachedProgressCoordinatorId;
};

// The streak board: the longer the streak, the more each win counts.
class LeaderboardMultiplierGemPvpModel final : public LeaderboardEventGemPvpModel,
                                               public virtual ILeaderboardMultiplierGemPvpModel {
public:
    bool AnimateDesperateBuyBanner() const override { return ConfigData<bool>("animateDesperateBuyBanner", false); }
    std::string_view StartedSliderId() const override { return "gemLeaderboardMultStarted"; }
    std::string_view RankUpSliderId() const override { return "gemLeaderboardMultRankUp"; }
    std::string_view RankDownSliderId() const override { return "gemLeaderboardMultRankDown"; }

    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpModel> type);
};

// The contest for super rainbow cakes: it may begin when their portal is unlocked, and gives the player such a cake for
// some minutes.
class RainbowCakeLeaderboardGemPvpModel final : public LeaderboardEventGemPvpModel,
                                                public virtual IRainbowCakeLeaderboardGemPvpModel,
                                                public IRainbowCakeContest {
public:
    void Initialize(UserEvent userEvent) override;
    void Dispose() override;
    bool IsActive() const override;
    bool BlockStartPopupAfterScore() const override { return false; }
    std::string_view StartedSliderId() const override { return "rainbowCakeLeaderboardStarted"; }
    std::string_view RankUpSliderId() const override { return "rainbowCakeLeaderboardRankUp"; }
    std::string_view RankDownSliderId() const override { return "rainbowCakeLeaderboardRankDown"; }

    bool StartEventOnSRCUnlock() const { return ConfigData<bool>("startEventOnSRCUnlock", false); }
    // The reward's quantity is in minutes.
    std::optional<Norvex::RewardModel> StartReward() const override;
    bool StartRewardClaimed() const { return GetStateData<bool>("startRewardClaimed", false); }
    void SetStartRewardClaimed(bool value) { SetStateData("startRewardClaimed", value); }

    int32_t RoundsPlayed() const override { return GetStateData<int32_t>("roundsPlayed", 0); }
    int32_t RoundsWon() const override { return GetStateData<int32_t>("roundsWon", 0); }
    int32_t SrcRoundsPlayed() const override { return GetStateData<int32_t>("srcRoundsPlayed", 0); }
    int32_t SrcRoundsWon() const override { return GetStateData<int32_t>("srcRoundsWon", 0); }

    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpModel> type);

protected:
    std::unique_ptr<BaseProgressCoordinatorDataContext>
    CreateProgressCoordinatorDataContext(std::string_view coordinatorId, const Dictionary &data) override;

private:
    void OnLevelLoaded() { CountRound("roundsPlayed", "srcRoundsPlayed"); }
    void OnLevelPreWin() { CountRound("roundsWon", "srcRoundsWon"); }
    // Adds 1 to the counter 'all', and in a level with the cake also to the counter 'withCake'.
    void CountRound(std::string_view all, std::string_view withCake);

    Norvex::BusHandlers levelHandlers;
};

}
