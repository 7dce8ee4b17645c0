#pragma once

#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Map/Badges/StandardBadgeSliderController.h"

namespace Tarrowby {

struct BadgeNotice {
    // Also has the event remember that the notice was told.
    void SlideOut(StandardBadgeSliderController &slider, bool slideLeft,
                  StandardBadgeSliderController::OnOut onComplete) const;

    std::string_view id, textKey;
    BadgeSliderSkin::Id skin = BadgeSliderSkin::PURPLE;
    // Whether the notice had something to say when it was created.
    bool isPlayable = false;
    // Makes the event remember that this notice was shown.
    Action mark;
    // The text itself, if there is no key.
    std::string text;
};

// The base class of badges that list all their notices in Notices. These play in turn with the notices of other badges.
class BadgeWithNotices : public IBadgeWithSlider {
public:
    std::vector<std::string> SliderIds() const override;
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;
    void PlaySlideIn(Action onComplete) override { Slider().SlideIn(std::move(onComplete)); }
    void CleanupSlider() override { Slider().Cleanup(); }
    std::string DebugInfoString() const override { return Slider().DebugInfoString(); }

protected:
    // The notices in the order in which they play; empty without an event.
    virtual std::vector<BadgeNotice> Notices() const = 0;
    virtual StandardBadgeSliderController &Slider() const = 0;
    // True for badges on the right.
    virtual bool SlidesLeft() const = 0;
};

// Adds notices to the badge TBadge. A tap on the badge hides them.
template <std::derived_from<AbstractBadge> TBadge,
          std::derived_from<IBadgeWithSlider> TSlider = BadgeWithStandardSlider>
class WithSlider : public TBadge, public TSlider {
public:
    void Show() override {
        this->Slider().QuickHide();
        TBadge::Show();
    }
};
template <std::derived_from<AbstractBadge> TBadge>
class WithNotices : public WithSlider<TBadge, BadgeWithNotices> {
protected:
    bool SlidesLeft() const override { return this->hudArea == HudArea::RIGHT; }
};

}
