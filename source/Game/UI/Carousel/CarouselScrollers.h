#pragma once

#include "Game/UI/Carousel/Carousel.h"

#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class Label;
}

// Components that move a carousel.
namespace Tarrowby {

// The base of all scrollers. ScrollValue() only tells where this scroller has last moved the carousel. For the
// carousel's present place, ask Carousel()->ScrollValue().
class CarouselScrollerBase : public RectComponent {
public:
    Signal<CarouselScrollerBase, float, CarouselScrollerBase &> ScrollValueChanged;
    Signal<CarouselScrollerBase> Stopped;

    Tarrowby::Carousel *Carousel() const { return carousel.Get(); }
    void SetCarousel(Tarrowby::Carousel *newCarousel);

    float ScrollValue() const { return scrollValue; }
    // Clamps the value to the range from 0 to 1.
    void SetScrollValue(float value);
    float TargetScrollValue() const { return targetScrollValue; }
    int ScrollDirection() const { return scrollDirection; }
    float ItemTransitionTime() const { return itemTransitionTime; }

    void ScrollToItemIndex(int index, int direction);
    void Stop() { Stopped.Raise(); }

    static void Describe(TypeDescription<CarouselScrollerBase> type);

protected:
    virtual void HandleCarouselItemCountChanged(int count) {}
    virtual void HandleCarouselScrollValueChanged(float value) {}
    virtual void HandleCarouselPreviewedItemIndexChanged(int index) {}
    virtual void HandleCarouselFocusedItemIndexChanged(int index) {}
    virtual void HandleCarouselItemFocused(int index, SceneObject *content) {}
    virtual void HandleCarouselItemPreviewed(int index, SceneObject *content) {}
    void OnLateUpdate() override;

    // The number of steps from the first page to the last one; 0 for fewer than two pages.
    int Steps() const { return carousel ? std::max(carousel->ItemCount() - 1, 0) : 0; }

    int scrollDirection = 1;
    bool animating = false;
    float targetScrollValue = 0;

private:
    void Listen(bool listens);

    float itemTransitionTime = 0;
    // The speed of a glide. Each frame covers this share of the remaining distance: gain.x * the frame's seconds +
    // gain.y.
    Vector2 gain{0.1f, 0.1f};

    Ref<Tarrowby::Carousel> carousel;
    float scrollValue = 0;
};

// Lets the player drag the pages. When he lets go, the carousel glides on to the page that the throw reaches.
class CarouselSwipeScroller final : public CarouselScrollerBase, public IDragHandler {
public:
    bool AllowThrow = true;
    // Whether a swipe beyond the last page leads to the first one, and vice versa.
    bool AllowLooping = false;

    float StartNormalizedIndex() const { return startNormalizedIndex; }
    void Reset();

    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<CarouselSwipeScroller> type);

private:
    float LocalX(const Vector2 &screenPoint, const PointerEvent &event) const;

    // A throw's distance is the pointer's last speed times this many seconds.
    float throwTime = 0.5f;

    float startNormalizedIndex = 0;
    float startDragPosition = 0;
    // In pixels of the screen.
    float lastPosition = 0;
    float velocity = 0;
    float lastDragTime = 0;
};

// Turns the page whenever the carousel has stood still for a while.
class CarouselTimedScroller final : public CarouselScrollerBase {
public:
    float SecondsBetweenScroll() const { return secondsBetweenScroll; }
    void SetSecondsBetweenScroll(float seconds) { secondsBetweenScroll = seconds; }
    float LastScrollTime() const { return lastScrollTime; }

    static void Describe(TypeDescription<CarouselTimedScroller> type);

protected:
    void OnStart() override { Restart(); }
    void HandleCarouselScrollValueChanged(float) override { Restart(); }

private:
    void OnUpdate() override;
    void Restart();

    float secondsBetweenScroll = 1;
    Ref<Label> countdownDebugTextComponent;

    float lastScrollTime = 0;
};

// The handle of a scroll bar. The handle's parent is the track, and its anchors and its pivot are at the left.
class CarouselScrollBarHandle final : public CarouselScrollerBase, public IDragHandler {
public:
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<CarouselScrollBarHandle> type);

protected:
    void HandleCarouselItemCountChanged(int count) override;
    void HandleCarouselScrollValueChanged(float value) override;

private:
    float Range() const { return GetRectTransform()->ParentRect()->Width() - GetRectTransform()->Width(); }
};

}
