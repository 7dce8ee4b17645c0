#pragma once

#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The base of badges for events in which won levels count. Back on the map, the badge plays a clip of what has changed.
// Until then, it can show the old state. Derive from StandardEventModelBadge<TModel, LevelNewsBadge>.
class LevelNewsBadge : public StandardizedEventBadge {
public:
    void PlayMapAnimations() override;
    // Called at the end of the clips that show what a level has changed.
    void ProgressAnimationOver();

    static void Describe(TypeDescription<LevelNewsBadge> type);

protected:
    using PlayerFacingStates = Norvex::PlayerFacingStates;
    using Clip = Ref<AnimationClip>;
    static constexpr float newsTime = 1.7f;

    void OnDisabled() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override;
    void UpdateView(bool willDisplayRankChangeAnimations);

    // --- Describing the event; called only while there is one ---

    virtual bool EventComplete() const = 0;
    // Whether the event is being played, or was just won and the badge hasn't shown that yet.
    virtual bool CanTellNews() const = 0;
    // The clip that shows what has changed since the player last saw the badge; null if nothing has.
    virtual const Clip *NewsClip() const = 0;
    // Marks the changes as seen.
    virtual void RememberShown() = 0;
    virtual bool HasRankChanged() const { return false; }

    // The state to draw. Can be the old one until the badge animates the change.
    virtual PlayerFacingStates PresentedState() const = 0;
    // The badge's layout in this state; nullopt leaves it as it is.
    virtual std::optional<StandardBadgeView::LayoutSetup> LayoutOf(PlayerFacingStates state) const = 0;
    virtual void ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) = 0;
    virtual const Clip &IdleClip(PlayerFacingStates state) const = 0;
    virtual Color BannerColor(PlayerFacingStates state) const;
    virtual std::string BannerText(PlayerFacingStates state) const;
    virtual bool CanBeOnLowTime(PlayerFacingStates state) const;
    // Whether the banner shows the time that is left.
    virtual bool CountsDown(PlayerFacingStates state) const { return state == PlayerFacingStates::PROGRESS; }
    virtual std::string TimeText() const = 0;

    // How often a visible badge calls UpdateLeaderboard, in seconds; 0 for events without simulated rivals.
    virtual int32_t LeaderboardRefreshInterval() const { return 0; }
    virtual void UpdateLeaderboard() {}
    virtual void RefreshMapMarker() const {}

    StandardBadgeView &View() const { return *view; }
    PlayerFacingStates LastPresentedState() const { return lastPresentedState; }
    void ShowOnClips(Sprite *sprite) const;
    void MarkNewsAsPlaying() const { isPlayingProgressAnimation = true; }

    Color lowTimeBottomContainerColor;

private:
    void ShowState(PlayerFacingStates state);
    void Play(const Clip &clip) const;
    void PlayIdleClip(PlayerFacingStates state);

    Ref<StandardBadgeView> view;
    // Animated by the clips that show what a level has changed.
    Ref<Image> progressAnimationImage;
    Ref<ClipPlayer> badgeAnimation;
    Color startBottomContainerColor, progressBottomContainerColor, claimBottomContainerColor, endBottomContainerColor;

    int32_t secondsElapsed = 0;
    PlayerFacingStates lastPresentedState = PlayerFacingStates::START;
    mutable bool isPlayingProgressAnimation = false;
    bool lowTime = false;
};

}
