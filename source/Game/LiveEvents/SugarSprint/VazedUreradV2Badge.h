#pragma once

#include "Game/EventKit/Badges/LevelNewsBadge.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"

namespace Tarrowby {

// The badge of the sugar sprint: the trophy of the current race, and the player's rank.
class VazedUreradV2Badge final : public StandardEventModelBadge<VazedUreradV2QuestModel, LevelNewsBadge> {
public:
    // The rotation of the badge's flags, in degrees.
    static constexpr float flagRotation = 29.7f;

    // Called by clips when the new rank should be shown.
    void UpdateRankText();

    static void Describe(TypeDescription<VazedUreradV2Badge> type);

protected:
    void UpdateProgress() override;

    bool EventComplete() const override { return EventModel()->EventComplete(); }
    bool CanTellNews() const override;
    const Clip *NewsClip() const override;
    void RememberShown() override;
    bool HasRankChanged() const override { return RankDelta() != 0; }

    PlayerFacingStates PresentedState() const override;
    std::optional<StandardBadgeView::LayoutSetup> LayoutOf(PlayerFacingStates state) const override;
    void ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) override;
    const Clip &IdleClip(PlayerFacingStates state) const override;
    Color BannerColor(PlayerFacingStates state) const override;
    bool CanBeOnLowTime(PlayerFacingStates state) const override { return CountsDown(state); }
    bool CountsDown(PlayerFacingStates state) const override;
    std::string TimeText() const override { return EventModel()->TimerText(); }

    int32_t LeaderboardRefreshInterval() const override { return leaderboardRefreshIntervalInSeconds; }
    void UpdateLeaderboard() override { EventModel()->UpdateLeaderboard(0); }
    void RefreshMapMarker() const override { EventModel()->RefreshMapMarker(); }

private:
    // The change of the rank since it was last shown: negative if it has become better.
    int32_t RankDelta() const { return EventModel()->GetPlayerLeaderboardRank(0) - previousRank; }
    bool HasJustOpened() const { return previousPreLevelsWon < EventModel()->PrerequisiteLevelsWon(); }
    bool HasScored() const { return previousScore < EventModel()->Score(); }
    // Whether no race is running.
    bool IsWaiting() const;

    int32_t leaderboardRefreshIntervalInSeconds = 10;
    Ref<VazedUreradV2SharedAssets> vazedUreradV2SharedAssets;
    Ref<Image> backingImage;
    Ref<Hostside::Transform> iconContainer;
    std::vector<Ref<Hostside::Transform>> flags;
    Color lockedBottomContainerColor;
    Clip lockedIdleAnimationClip, inProgressIdleAnimationClip, claimIdleAnimationClip, endIdleAnimationClip;
    Clip progressRankUpAnimationClip, progressRankDownAnimationClip, progressScoreAnimationClip,
        progressScoreRankDownAnimationClip, unlockAnimationClip;

    // The race that was last shown: its ResetIndex(), or -1 for none, and its values at that time.
    int32_t resetIndex = -1;
    int32_t previousRank = 0;
    int32_t previousScore = 0;
    int32_t previousPreLevelsWon = 0;
};

}
