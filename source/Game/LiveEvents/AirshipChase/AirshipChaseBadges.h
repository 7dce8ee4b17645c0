#pragma once

#include "Game/EventKit/Contests/RankingBadge.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}

// The badges of the airship races. They show the player's place, and after a level how it has changed.
namespace Tarrowby {

class AirshipChaseAssets;

class AirshipChaseAnyBadge : public ServerRankingBadge {
public:
    // Called by clips.
    virtual void UpdateRankText() = 0;
    void ProgressAnimationOver();

    static void Describe(TypeDescription<AirshipChaseAnyBadge> type);

protected:
    using PlayerFacingStates = Norvex::PlayerFacingStates;
    using Clip = Ref<AnimationClip>;

    const AirshipChaseAssets *Assets() const;
    // Shows the place, or nothing for 0.
    void ShowPlace(int32_t place) const;
    // 'text' is for the banner in START and PROGRESS. In other states the banner has a text of its own.
    void ShowFace(PlayerFacingStates state, int32_t place, const std::string &text);
    static std::string TimeText(int64_t timeLeft);
    void PlayIdleClip(PlayerFacingStates state);
    void PlayRankClip(bool isBetter) {
        PlayNews(isBetter ? progressRankUpAnimationClip : progressRankDownAnimationClip);
    }
    void PlayScoreClip() { PlayNews(progressScoreAnimationClip); }
    Color ProgressColor(bool isLowTime) const;
    bool IsPlayingNews() const { return isPlayingProgressAnimation; }

private:
    void PlayNews(const Clip &clip);

    Color startBottomNightContainerColor, progressBottomNightContainerColor, progressBottomNightContainerColorOnLowTime;
    Color claimBottomNightContainerColor, endBottomNightContainerColor;
    Ref<ClipPlayer> badgeAnimation;
    Clip defaultIdleAnimationClip, claimIdleAnimationClip, endIdleAnimationClip;
    Clip progressRankUpAnimationClip, progressRankDownAnimationClip, progressScoreAnimationClip;

    bool isPlayingProgressAnimation = false;
};

// The badge of the day race. It remembers the place and score that it showed last, since the event forgets the old ones
// before the map is back.
class AirshipChaseBadge final : public StandardEventModelBadge<AirshipChasePVPModel, AirshipChaseAnyBadge> {
public:
    void UpdateRankText() override;
    void PlayMapAnimations() override;

    static void Describe(TypeDescription<AirshipChaseBadge> type);

protected:
    void Initialize() override;
    void UpdateProgressOnInitialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override;
    void SetupView(bool willDisplayAnimations) override;

private:
    struct Standing {
        int32_t place = 0, score = 0;
    };
    Standing Current() const;
    void OnGetGroupComplete();

    Standing lastShown;
    bool hasAnimationToPlay = false;
    bool wasOnLowTime = false;
    Norvex::BusHandlers groupHandlers;
};

// The badge of the night race, in which the servers rank the player and tell how the race has ended.
class AirshipChaseGemPvpBadge final : public StandardEventModelBadge<AirshipChaseGemPvpModel, AirshipChaseAnyBadge> {
public:
    void UpdateRankText() override;
    void PlayMapAnimations() override;

    static void Describe(TypeDescription<AirshipChaseGemPvpBadge> type);

protected:
    void UpdateProgressOnInitialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override { return 0; }
    void SetupView(bool animationsEnabled) override;
    void OnFinalEventFetched(IGemModel &model) override;

private:
    // The player's rank and score, now and before the last change of either.
    struct Move {
        int32_t rankBefore = 0, rank = 0, scoreBefore = 0, score = 0;
        bool operator==(const Move &) const = default;
    };
    // Logs a warning and returns null if the model or its ranking is missing.
    AirshipChaseGemPvpLeaderboardComponent *Leaderboard(std::string_view operation) const;
    std::optional<Move> LastMove() const;

    std::optional<Move> lastCelebrated;
};

}
