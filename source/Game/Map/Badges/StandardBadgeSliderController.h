#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

struct BadgeSliderSkin {
    enum Id : int32_t { PURPLE, RED, GREEN, GOLD };
};

// The notice that slides out of most badges: a text or a picture. Its animator does the sliding, and its clips end with
// calls of OnSlideOutComplete, OnSlideInComplete and OnQuickHideComplete.
class StandardBadgeSliderController : public Component {
public:
    // A notice with at least this many characters is wider.
    static constexpr size_t LONG_TEXT_THRESHOLD = 15;

    static constexpr std::string_view SKIN_INDEX_ANIMATOR_NAME = "skinIndex";
    static constexpr std::string_view SIDE_ANIMATOR_NAME = "iBadgeSide";
    static constexpr std::string_view SIZE_ANIMATOR_NAME = "isLongText";
    static constexpr std::string_view SHOW_ANIMATOR_NAME = "show";
    static constexpr std::string_view HIDE_ANIMATOR_NAME = "hide";
    static constexpr std::string_view QUICK_HIDE_ANIMATOR_NAME = "quickHide";
    static constexpr std::string_view IMAGE_ON_ANIMATOR_NAME = "imageOn";
    static constexpr std::string_view IMAGE_OFF_ANIMATOR_NAME = "imageOff";

    using OnOut = Delegate<void(bool isShown)>;

    // Slides out a notice in one of the skins. Set slideLeft for a badge on the right side of the screen. Calls back
    // with false if there is nothing to show.
    void SlideOut(const std::string &text, int32_t skin, bool slideLeft, OnOut onComplete);
    void SlideOut(Sprite *sprite, int32_t skin, bool slideLeft, OnOut onComplete);
    void SlideIn(Action onComplete);
    // Hides the notice without the slide, such as when the badge is tapped.
    void QuickHide();
    // Drops the callbacks of SlideOut and SlideIn.
    void Cleanup();

    // For errors in the log.
    std::string DebugInfoString() const;

    static void Describe(TypeDescription<StandardBadgeSliderController> type);

protected:
    virtual void SetBadgeHintSize(const std::string &text);

    void OnSlideOutComplete();
    void OnSlideInComplete();
    void OnQuickHideComplete();

    Ref<Animator> sliderAnimator;
    Ref<Label> sliderText;
    // May be null.
    Ref<Image> sliderImage;

private:
    void StartSlideOut(int32_t skin, bool slideLeft, std::string_view imageTrigger, OnOut onComplete);

    OnOut onSlideOutComplete;
    Action onSlideInComplete;
};

// A badge that shows its notices with a StandardBadgeSliderController. The derived class says which notices there are,
// and slides them out.
class BadgeWithStandardSlider : public IBadgeWithSlider {
public:
    void PlaySlideIn(Action onComplete) override { sliderController->SlideIn(std::move(onComplete)); }
    void CleanupSlider() override { sliderController->Cleanup(); }
    std::string DebugInfoString() const override { return sliderController->DebugInfoString(); }

protected:
    StandardBadgeSliderController &Slider() const { return *sliderController; }

    Ref<StandardBadgeSliderController> sliderController;
};

}
