#pragma once

#include "Game/EventKit/BaseEventTracking.h"
#include "Game/EventKit/Gem/AbstractGemModel.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class BaseProgressCoordinatorComponent;
class GemPvpRanking;

// What analytics need to know of a contest that is a user event.
class IGemPvpContest {
public:
    virtual ~IGemPvpContest() = default;
    // The id of the score by which the players are ranked; empty if there is none.
    virtual std::string ProgressCoordinatorId() const = 0;
    // Null while the player has no group.
    virtual const GemPvpRanking *Ranking() const = 0;
    // What counts the player's score; may be null.
    virtual BaseProgressCoordinatorComponent *ProgressCoordinator() const { return nullptr; }
    // Whether a multiplier for the first win is active. Analytics use this function at the start of a round, and the
    // next one when the score changes.
    virtual bool AnalyticsPrerequisiteFirstWinMultiplierActive() const { return false; }
    virtual bool AnalyticsFirstWinMultiplierActive() const { return false; }
};

// The components below tell analytics of contests that are user events. The contests' models call them. Progress is
// only reported after the first hundredth of the event's time.

// Tells analytics the player's score, and which share of the event's time has passed. actionContext is "round_start",
// "score_update" or "round_end".
class LeaderboardEventGemPvpTracking : public DataAsset {
public:
    void TrackStart(AbstractGemModel &model, int32_t activatedScore) const;
    void TrackProgress(AbstractGemModel &model, int32_t scoreDelta, std::string_view actionContext) const;

    static void Describe(TypeDescription<LeaderboardEventGemPvpTracking> type);

protected:
    virtual Dictionary GetData(AbstractGemModel &model, int32_t scoreDelta, std::string_view actionContext) const;
};

// Also reports the player's streak if the contest has a MultiplierWinStreakProgressCoordinator.
class LeaderboardMultiplierGemPvpTracking final : public LeaderboardEventGemPvpTracking {
public:
    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpTracking> type);

protected:
    Dictionary GetData(AbstractGemModel &model, int32_t scoreDelta, std::string_view actionContext) const override;
};

// A contest that begins by lending the player a super rainbow cake.
class IRainbowCakeContest {
public:
    virtual ~IRainbowCakeContest() = default;
    virtual std::optional<Norvex::RewardModel> StartReward() const = 0;
    virtual int32_t RoundsPlayed() const = 0;
    virtual int32_t RoundsWon() const = 0;
    // Rounds with a super rainbow cake.
    virtual int32_t SrcRoundsPlayed() const = 0;
    virtual int32_t SrcRoundsWon() const = 0;
};
class RainbowCakeLeaderboardGemPvpTracking final : public LeaderboardEventGemPvpTracking,
                                                   public IEventTrackingDataSummaryProvider {
public:
    Dictionary GetTrackingDataSummary(Norvex::IEventModel *model) const override;

    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpTracking> type);

protected:
    Dictionary GetData(AbstractGemModel &model, int32_t, std::string_view) const override {
        return GetTrackingDataSummary(&model);
    }
};

// Reports an airship chase, with the scores of the whole group.
class AirshipChaseGemPvpTracking final : public DataAsset {
public:
    void TrackStart(AbstractGemModel &model) const;
    void TrackProgress(AbstractGemModel &model) const;

    static void Describe(TypeDescription<AirshipChaseGemPvpTracking> type);
};

}
