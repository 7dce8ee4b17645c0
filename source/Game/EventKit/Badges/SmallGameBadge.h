#pragma once

#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/Map/Badges/BadgeWithNotices.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// The badge of a small game. It shows the time left, the player's supply for playing, new gains and waiting prizes.
// Derive from StandardEventModelBadge<TModel, SmallGameBadge>. For short notices that slide out of the badge, put
// SmallGameBadgeWithNotices in its place. The template is content/events/shared/badges/SmallGame.json.
class SmallGameBadge : public StandardizedEventBadge {
public:
    void PlayMapAnimations() override;

    static void Describe(TypeDescription<SmallGameBadge> type);

protected:
    using PlayerFacingStates = Norvex::PlayerFacingStates;
    using Notice = BadgeNotice;

    void Initialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override;

    SmallGameGemModel *Game() const { return dynamic_cast<SmallGameGemModel *>(Event()); }
    virtual int32_t ClaimCount() const { return Game() ? Game()->RewardPipCount() : 0; }
    // Called first at each redraw, for what only the subclass shows.
    virtual void ShowExtras() {}
    virtual const Ref<AnimationClip> &IdleClip() const;
    // The key of the text that the badge shows when the time is over.
    virtual std::string_view EndKey() const { return END_KEY; }
    virtual void OnIconLanded() {}
    virtual void OnAllLanded() {}

    bool IsOnTheRight() const { return hudArea == HudArea::RIGHT; }
    void PlayIdleClip(bool isQueued) const;
    // Returns a callback for SlideOut: two seconds after the notice has come out, it slides back in, since on a wide
    // map it covers what is beside the badge.
    StandardBadgeSliderController::OnOut SlidesInLater();
    Routine slideIn;

    Ref<StandardBadgeView> view;
    Ref<StandardBadgeSliderController> sliderController;
    Ref<ClipPlayer> badgeAnimation;

private:
    void ShowCount();
    void ShowTime() const;
    Routine SlideInLater();

    Ref<StandardizedBadgeTweenController> progressTweenController;
    Ref<Sprite> progressTweenIcon;
    // The colours of the banner at the badge's bottom.
    Color defaultBottomContainerColor, lowTimeBottomContainerColor, claimBottomContainerColor;
    Ref<Sprite> rewardPipSpriteDefault, rewardPipSpriteClaim;
    Ref<AnimationClip> idleAnimationClip, claimAnimationClip;

    bool lowTime = false;
    // The count that is shown while icons still fly in.
    int32_t cachedPipCount = 0;
};

// A small game's badge whose notices take turns with those of the other badges.
class SmallGameBadgeWithNotices : public WithNotices<SmallGameBadge> {
public:
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override {
        slideIn.Stop();
        WithNotices::PlaySlideOut(sliderId, std::move(onComplete));
    }

    static void Describe(TypeDescription<SmallGameBadgeWithNotices> type);

protected:
    StandardBadgeSliderController &Slider() const override { return *sliderController; }
};

}
