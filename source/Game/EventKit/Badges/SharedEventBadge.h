#pragma once

#include "Game/Map/Badges/BadgeWithNotices.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

namespace Tarrowby {

// An event that is no quest, but has progress like one.
class IEventWithProgress {
public:
    virtual ~IEventWithProgress() = default;
    // From 0 to 1.
    virtual float Progress() const = 0;
};

// A badge for any standardized event. Shows its state, progress and time left, and has notices for when it starts, when
// time runs short and when a gift waits.
class SharedEventBadge : public WithSlider<StandardEventModelBadge<>>, public IStandardizedBadgeTweenController {
public:
    void Deactivate() override;
    // Flies in what has been gained since the player last saw the map.
    void PlayMapAnimations() override;

    std::vector<std::string> SliderIds() const override;
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    Tarrowby::StandardizedBadgeTweenController *StandardizedBadgeTweenController() const override {
        return tweenController.Get();
    }
    int32_t ScoreDeltaToTween() const override { return scoreDelta; }
    Sprite *GetProgressSprite() const override { return progressSprite.Get(); }

    static void Describe(TypeDescription<SharedEventBadge> type);

protected:
    void Initialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override { return HasGained() ? 1.7f : 0; }

    // nullopt for an event without progress.
    virtual std::optional<float> Progress() const;
    // The number beside the flying icons.
    virtual int32_t GainedScore() const { return 1; }

private:
    struct Notice {
        Norvex::PlayerFacingStates state;
        bool needsLowTime;
        std::string_view name, textKey;
        BadgeSliderSkin::Id skin;
    };
    static const std::array<Notice, 3> notices;
    const Notice *FindNotice(std::string_view sliderId) const;
    std::string SliderIdOf(const Notice &notice) const { return id + std::string(notice.name); }

    bool HasGained() const { return Progress().value_or(0) > shownProgress; }
    void ShowBanner(const std::string &text, const Color &color);

    Ref<StandardBadgeView> view;
    Ref<Animator> badgeAnimator;
    Ref<Tarrowby::StandardizedBadgeTweenController> tweenController;
    Ref<Sprite> progressSprite;
    // Seen while the event is locked.
    Ref<SceneObject> lock;
    // The banner's colours.
    Color startColor, progressColor, lowTimeColor, claimColor, endColor;

    float shownProgress = 0;
    int32_t scoreDelta = 0;
};

}
