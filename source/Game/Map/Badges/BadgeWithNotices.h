#pragma once

#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Map/Badges/StandardBadgeSliderController.h"

namespace Tarrowby {

struct BadgeNotice {
    // Has the event remember that it has been told.
    void SlideOut(StandardBadgeSliderController &slider, bool slideLeft,
                  StandardBadgeSliderController::OnOut onComplete) const;

    std::string_view id, textKey;
    BadgeSliderSkin::Id skin = BadgeSliderSkin::PURPLE;
    // Asked each time.
    bool isPlayable = false;
    // What the event remembers.
    Action mark;
    // In place of a key: what the player reads.
    std::string text;
};

// For a badge whose notices are a table. They come in their turn, with those of the other badges.
class BadgeWithNotices : public IBadgeWithSlider {
public:
    std::vector<std::string> SliderIds() const override;
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;
    void PlaySlideIn(Action onComplete) override { Slider().SlideIn(std::move(onComplete)); }
    void CleanupSlider() override { Slider().Cleanup(); }
    std::string DebugInfoString() const override { return Slider().DebugInfoString(); }

protected:
    // In the order in which they play; none without an event.
    virtual std::vector<BadgeNotice> Notices() const = 0;
    virtual StandardBadgeSliderController &Slider() const = 0;
    // As badges on the right do.
    virtual bool SlidesLeft() const = 0;
};

// A badge of another kind that has notices, too. What it opens covers them.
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
