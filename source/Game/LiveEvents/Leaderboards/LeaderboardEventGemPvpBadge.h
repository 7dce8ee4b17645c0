#pragma once

#include "Game/EventKit/Contests/RankingBadge.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"

namespace Tarrowby {

// The badge of a ranking, with the player's rank. Notices tell that the ranking has begun, and that he has climbed or
// fallen; points that he has won fly in. Each change is shown once.
class LeaderboardEventGemPvpBadge : public StandardEventModelBadge<LeaderboardEventGemPvpModel, ServerRankingBadge>,
                                    public BadgeWithRankingNotices {
public:
    void Show() override;
    void Deactivate() override;
    void PlayMapAnimations() override;

    Sprite *GetProgressSprite() const override;
    void UpdateBadgeRankText() override;

    std::vector<std::string> SliderIds() const override;
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    static void Describe(TypeDescription<LeaderboardEventGemPvpBadge> type);

protected:
    void OnEnabled() override;
    void UpdateProgressOnInitialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override;
    void SetupView(bool hasNewsToCome) override;

    // Whether the badge has a change to animate on the map.
    bool ValidateAnimations() const;

private:
    // The player's rank or score before its last change, and now.
    struct Move {
        int32_t before = 0, now = 0;
        bool operator==(const Move &) const = default;
    };
    using OwnRow = std::optional<BasicGemPvpUserWrapper>;

    // Logs a warning and returns null if the model or its ranking is missing.
    BasicGemPvpLeaderboardComponent *Leaderboard(std::string_view operation) const;
    OwnRow Row() const;
    static Move RankMove(const OwnRow &row);
    static Move ScoreMove(const OwnRow &row);
    bool HasRankChanged() const;
    bool HasRisen() const;
    bool HasGainedScore() const;
    void ShowRank(int32_t rank) const;
    std::string TimeText(int64_t timeLeft) const;

    // The icon of what the ranking counts.
    Ref<Image> progressImage;

    Move lastLocalScoresAnimated;
    Move lastLocalRankAnimated;
};

// The badge of the streak board: a bar slides out that shows by how much the next win is multiplied.
class LeaderboardMultiplierGemPvpBadge final : public LeaderboardEventGemPvpBadge,
                                               public IStandardizedMultiplierProgressionBar {
public:
    static constexpr std::string_view PROGRESS_BAR_SLIDER = "gemLeaderboardMultProgressBar";

    std::vector<std::string> SliderIds() const override;
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    Tarrowby::MultiplierWinStreakProgressCoordinator *MultiplierWinStreakProgressCoordinator() const override {
        return coordinator.Get();
    }
    Tarrowby::StandardizedMultiplierProgressionBarView *StandardizedMultiplierProgressionBarView() const override {
        return progressionBarView.Get();
    }
    void AnimateProgressInBehaviorComplete() override { OnSliderShowComplete(); }

    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpBadge> type);

protected:
    void OnEnabled() override;
    void UpdateProgressOnInitialize() override;

private:
    Ref<Tarrowby::StandardizedMultiplierProgressionBarView> progressionBarView;
    Ref<Tarrowby::MultiplierWinStreakProgressCoordinator> coordinator;
};

}
