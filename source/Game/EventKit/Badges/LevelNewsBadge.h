#pragma once

#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The base of badges of events in which won levels bring the player on. What a level has changed is played when the map
// is back; until then the badge can show the state before it. Derive from StandardEventModelBadge<TModel,
// LevelNewsBadge>.
class LevelNewsBadge : public StandardizedEventBadge {
public:
    void PlayMapAnimations() override;
    // For the ends of the clips that tell of a level.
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

    // --- What a badge says of its event, once that is there ---

    virtual bool EventComplete() const = 0;
    // It is played, or was just won and the badge hasn't told of that.
    virtual bool CanTellNews() const = 0;
    // The clip that tells what has changed since the player has last seen the badge; none where nothing has.
    virtual const Clip *NewsClip() const = 0;
    // What is new is old from now on.
    virtual void RememberShown() = 0;
    virtual bool HasRankChanged() const { return false; }

    // What it shows while its clip is still to come.
    virtual PlayerFacingStates PresentedState() const = 0;
    // None leaves the layout as it is.
    virtual std::optional<StandardBadgeView::LayoutSetup> LayoutOf(PlayerFacingStates state) const = 0;
    virtual void ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) = 0;
    virtual const Clip &IdleClip(PlayerFacingStates state) const = 0;
    virtual Color BannerColor(PlayerFacingStates state) const;
    virtual std::string BannerText(PlayerFacingStates state) const;
    virtual bool CanBeOnLowTime(PlayerFacingStates state) const;
    // The banner has the time that is left.
    virtual bool CountsDown(PlayerFacingStates state) const { return state == PlayerFacingStates::PROGRESS; }
    virtual std::string TimeText() const = 0;

    // Every so many seconds in which the badge is seen; 0 for events without simulated rivals.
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
    // What the clips of a level's news move.
    Ref<Image> progressAnimationImage;
    Ref<ClipPlayer> badgeAnimation;
    Color startBottomContainerColor, progressBottomContainerColor, claimBottomContainerColor, endBottomContainerColor;

    int32_t secondsElapsed = 0;
    PlayerFacingStates lastPresentedState = PlayerFacingStates::START;
    mutable bool isPlayingProgressAnimation = false;
    bool lowTime = false;
};

}
