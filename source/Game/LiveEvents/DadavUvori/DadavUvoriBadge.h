/*
 * Feeds the shared badge code with the data of the race. The base class asks through the overrides
 * for state, layout, clips, texts and the refresh interval, and several answers come straight from
 * the event model. What the player last saw is kept in the model too, so changes are found by
 * comparing those stored values with the present ones.
 */
#pragma once

#include "Game/EventKit/Badges/LevelNewsBadge.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriSharedAssets.h"

namespace Tarrowby {

// The badge of the doughnut race. It shows the doughnut and the player's place.
class DadavUvoriBadge final : public StandardEventModelBadge<DadavUvoriQuestModel, LevelNewsBadge> {
public:
    // A race and a duel each have a full set of these clips, and CurrentClips picks the set.
    struct Clips {
        Ref<AnimationClip> defaultIdleAnimationClip, optedInIdleAnimationClip, claimIdleAnimationClip,
            endIdleAnimationClip;
        Ref<AnimationClip> progressRankUpAnimationClip, progressRankDownAnimationClip, progressScoreAnimationClip,
            progressScoreRankDownAnimationClip;

        static void Describe(TypeDescription<Clips> type);
    };

    // Shows the current rank. Also called by animation clips.
    void UpdateRankText();

    static void Describe(TypeDescription<DadavUvoriBadge> type);

protected:
    float GetAnimationTimeInternal() const override;

    bool EventComplete() const override { return EventModel()->EventComplete(); }
    bool CanTellNews() const override;
    const Clip *NewsClip() const override;
    void RememberShown() override;
    // A rise from place 4 to place 2 gives -2 and a fall from 2 to 3 gives 1, so both count as a
    // change.
    bool HasRankChanged() const override { return RankDelta() != 0; }

    PlayerFacingStates PresentedState() const override;
    std::optional<StandardBadgeView::LayoutSetup> LayoutOf(PlayerFacingStates state) const override;
    void ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) override;
    const Clip &IdleClip(PlayerFacingStates state) const override;
    Color BannerColor(PlayerFacingStates state) const override;
    std::string TimeText() const override { return EventModel()->TimerText(); }

    int32_t LeaderboardRefreshInterval() const override { return leaderboardRefreshIntervalInSeconds; }
    void UpdateLeaderboard() override { EventModel()->UpdateLeaderboard(); }

private:
    // Below 0 if the player's place has become better.
    int32_t RankDelta() const { return EventModel()->GetPlayerLeaderboardRank() - EventModel()->LastDisplayedRank(); }
    // With 3 shown and 5 earned there is something new. Equal values, or a lower earned value,
    // give false.
    bool HasUnseenStreak() const {
        return EventModel()->LastDisplayedStreakEarnedThisSession < EventModel()->StreakEarnedThisSession;
    }
    // Asks the model on each call, so the set follows the kind of event that is running.
    const Clips &CurrentClips() const { return EventModel()->DonutDuelEnabled() ? donutDuelClips : clips; }

    int32_t leaderboardRefreshIntervalInSeconds = 10;
    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    Clips clips, donutDuelClips;
    Ref<Sprite> donutDuelBadgeIcon;
    Ref<SceneObject> donutDuelBadgeBacking;
    Color donutDuelProgressEndBottomContainerColor;
};

}
