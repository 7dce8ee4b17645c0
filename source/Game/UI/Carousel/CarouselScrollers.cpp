/*
 * Moves a carousel by glides, swipes, a timer or a scroll bar handle. A scroller reports its moves
 * through ScrollValueChanged and Stopped, and hears of the carousel's changes through virtual
 * handlers. The glide is shared: a method sets targetScrollValue and animating, and OnLateUpdate
 * then covers a part of the remaining way each frame. TakeOver claims the carousel for one
 * scroller, and a glide ends as soon as IsMovedBy denies that claim.
 */
#include "Game/UI/Carousel/CarouselScrollers.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void CarouselScrollerBase::SetCarousel(Tarrowby::Carousel *newCarousel) {
    // Listen works on the current carousel, so the old one has to be left before the pointer
    // changes.
    Listen(false);
    carousel = newCarousel;
    Listen(true);
}

void CarouselScrollerBase::Listen(bool listens) {
    if (!carousel)
        return;
    // Adding and removing share one list of pairs, so that a signal added here is also removed.
    const auto listen = [&](auto &signal, auto handler) {
        if (listens)
            signal.Add({this, handler});
        else
            signal.Remove({this, handler});
    };
    listen(carousel->ItemCountChanged, &CarouselScrollerBase::HandleCarouselItemCountChanged);
    listen(carousel->ScrollValueChanged, &CarouselScrollerBase::HandleCarouselScrollValueChanged);
    listen(carousel->FocusedItemIndexChanged, &CarouselScrollerBase::HandleCarouselFocusedItemIndexChanged);
    listen(carousel->PreviewedItemIndexChanged, &CarouselScrollerBase::HandleCarouselPreviewedItemIndexChanged);
    listen(carousel->ItemFocused, &CarouselScrollerBase::HandleCarouselItemFocused);
    listen(carousel->ItemPreviewed, &CarouselScrollerBase::HandleCarouselItemPreviewed);
}

void CarouselScrollerBase::SetScrollValue(float value) {
    scrollValue = Math::Clamp01(value);
    // Raised even if the value is the same, with this scroller as the sender.
    ScrollValueChanged.Raise(scrollValue, *this);
}

void CarouselScrollerBase::ScrollToItemIndex(int index, int direction) {
    // Steps() is 0 without a carousel or with fewer than two pages. Returning here keeps the
    // pointer below from being null and the division from being by zero.
    if (Steps() == 0) {
        SetScrollValue(0);
        targetScrollValue = 0;
        return;
    }
    carousel->TakeOver(*this);
    scrollDirection = direction;
    animating = true;
    // Begins at the carousel's position, since another scroller may have moved it last.
    scrollValue = carousel->ScrollValue();
    // With 5 pages there are 4 steps, so index 2 gives 0.5.
    targetScrollValue = float(index) / float(Steps());
}

void CarouselScrollerBase::OnLateUpdate() {
    animating = animating && carousel && carousel->IsMovedBy(*this);
    if (!animating)
        return;
    targetScrollValue = Math::Clamp01(targetScrollValue);
    const float way = targetScrollValue - scrollValue;
    // With a gain of (0.1, 0.1) and a frame of 0.02 seconds, the share is 0.102: a way of 0.5
    // shrinks by 0.051. The steps get ever smaller, so the last 0.0001 is covered in one jump.
    if (std::abs(way) >= 0.0001f)
        return SetScrollValue(scrollValue + way * (gain.x * FrameTime::Delta() + gain.y));
    SetScrollValue(targetScrollValue);
    // Cleared before Stop, so that a listener of Stopped can begin a new glide without having it
    // cancelled here.
    animating = false;
    Stop();
}

// --- Swipes ---

void CarouselSwipeScroller::Reset() {
    SetScrollValue(0);
    targetScrollValue = 0;
}

float CarouselSwipeScroller::LocalX(const Vector2 &screenPoint, const PointerEvent &event) const {
    return GetRectTransform()->ScreenToLocal(screenPoint, event.PressCamera()).value_or(Vector2()).x;
}

void CarouselSwipeScroller::OnBeginDrag(PointerEvent &event) {
    if (Carousel())
        Carousel()->TakeOver(*this);
    startNormalizedIndex = Carousel() ? Carousel()->ScrollValue() : 0;
    // The place and time before this event, so that the first OnDrag also measures a distance and
    // a time span.
    lastPosition = event.position.x - event.delta.x;
    lastDragTime = FrameTime::SinceStart() - FrameTime::Delta();
    startDragPosition = LocalX(event.position - event.delta, event);
    animating = false;
}

void CarouselSwipeScroller::OnDrag(PointerEvent &event) {
    animating = false;
    if (Steps() == 0 || Carousel()->ItemWidth() <= 0)
        return;
    // Takes over again, since the page may have turned by itself while the finger rested.
    Carousel()->TakeOver(*this);
    scrollDirection = 0;
    const float way = startDragPosition - LocalX(event.position, event);
    // Measured from the start of the drag, not added up. With 5 pages of width 200, the way is 800
    // long: dragging 100 to the left from 0.25 gives 0.25 + 100 / 800 = 0.375.
    targetScrollValue = startNormalizedIndex + way / Carousel()->TotalItemSize();
    // Only the scroll value is clamped. The target keeps its excess beyond the ends, which
    // OnEndDrag needs for looping.
    SetScrollValue(targetScrollValue);

    const float seconds = FrameTime::SinceStart() - std::exchange(lastDragTime, FrameTime::SinceStart());
    const float pixels = event.position.x - std::exchange(lastPosition, event.position.x);
    velocity = AllowThrow && seconds > 0 ? pixels / seconds : 0;
}

void CarouselSwipeScroller::OnEndDrag(PointerEvent &) {
    if (Steps() == 0 || Carousel()->ItemWidth() <= 0)
        return;
    Carousel()->TakeOver(*this);
    // A throw to the left has a negative velocity and leads forwards. At 0.375 of 4 steps, -300
    // pixels a second for 0.5 seconds with pages 200 wide give 1.5 + 0.75 = 2.25, so page 2.
    const float page = targetScrollValue * float(Steps()) - velocity * throwTime / Carousel()->ItemWidth();
    animating = true;
    targetScrollValue = float(Math::RoundToInt(page)) / float(Steps());
    // A swipe to page -1 of 5 gives -0.25 and so leads to 1, the last page. Without looping,
    // OnLateUpdate clamps the target to the nearer end.
    if (AllowLooping && (targetScrollValue > 1 || targetScrollValue < 0))
        targetScrollValue = targetScrollValue > 1 ? 0 : 1;
}

// --- Turning by time ---

void CarouselTimedScroller::Restart() { lastScrollTime = FrameTime::SinceStart(); }

void CarouselTimedScroller::OnUpdate() {
    if (Steps() == 0)
        return;
    const float left = lastScrollTime + secondsBetweenScroll - FrameTime::SinceStart();
    if (countdownDebugTextComponent)
        countdownDebugTextComponent->SetText(Format("TimedScroller: {0:F2}", left));
    if (left > 0)
        return;
    Restart();
    // Steps() is also the last page's index: after page 4 of 0 to 4 comes 0. With no focused page,
    // -1 + 1 gives the first one.
    const int next = Carousel()->FocusedItemIndex() + 1;
    ScrollToItemIndex(next <= Steps() ? next : 0, 1);
}

// --- The scroll bar ---

void CarouselScrollBarHandle::HandleCarouselItemCountChanged(int count) {
    // 4 pages give a quarter of the track. Beyond 20 pages the handle stays at a twentieth of it,
    // and without pages it fills the track.
    const float share = count > 0 ? std::max(1 / float(count), 0.05f) : 1;
    GetRectTransform()->SetSize(RectTransform::Axis::Horizontal, GetRectTransform()->ParentRect()->Width() * share);
}

void CarouselScrollBarHandle::HandleCarouselScrollValueChanged(float value) {
    GetRectTransform()->SetAnchoredPosition({Range() * value, GetRectTransform()->AnchoredPosition().y});
}

void CarouselScrollBarHandle::OnDrag(PointerEvent &event) {
    const RectTransform &track = *GetRectTransform()->ParentRect();
    // Both points are taken in the track's space, since the handle itself moves during the drag.
    const std::optional<Vector2> from = track.ScreenToLocal(event.position - event.delta, event.PressCamera());
    const std::optional<Vector2> to = track.ScreenToLocal(event.position, event.PressCamera());
    if (!from || !to)
        return;
    const float x = GetRectTransform()->AnchoredPosition().x + to->x - from->x;
    // On a track of 400 with a handle of 100, the range is 300, so x = 180 gives 0.6. A handle
    // that fills the track has no range to divide by.
    targetScrollValue = Range() > 0 ? Math::Clamp01(x / Range()) : 0.5f;
    if (Carousel())
        Carousel()->TakeOver(*this);
    HandleCarouselScrollValueChanged(targetScrollValue);
    SetScrollValue(targetScrollValue);
}

void CarouselScrollBarHandle::OnEndDrag(PointerEvent &) {
    animating = true;
    const float steps = float(Steps());
    // Snaps to the nearest page: with 5 pages, 0.6 * 4 = 2.4 rounds to 2, so OnLateUpdate glides
    // to 0.5.
    targetScrollValue = steps > 0 ? float(Math::RoundToInt(ScrollValue() * steps)) / steps : 0;
    Stop();
}

void CarouselScrollerBase::Describe(TypeDescription<CarouselScrollerBase> type) {
    type.Base<RectComponent>().Fields<&CarouselScrollerBase::itemTransitionTime, &CarouselScrollerBase::gain>();
}
void CarouselSwipeScroller::Describe(TypeDescription<CarouselSwipeScroller> type) {
    using Self = CarouselSwipeScroller;
    type.Base<CarouselScrollerBase>().Fields<&Self::throwTime, &Self::AllowThrow, &Self::AllowLooping>();
}
void CarouselTimedScroller::Describe(TypeDescription<CarouselTimedScroller> type) {
    type.Base<CarouselScrollerBase>()
        .Fields<&CarouselTimedScroller::secondsBetweenScroll, &CarouselTimedScroller::countdownDebugTextComponent>();
}
void CarouselScrollBarHandle::Describe(TypeDescription<CarouselScrollBarHandle> type) {
    type.Base<CarouselScrollerBase>();
}
DESCRIBED_TYPE(CarouselScrollerBase, "Tarrowby.CarouselScrollerBase")
DESCRIBED_TYPE(CarouselSwipeScroller, "Tarrowby.CarouselSwipeScroller")
DESCRIBED_TYPE(CarouselTimedScroller, "Tarrowby.CarouselTimedScroller")
DESCRIBED_TYPE(CarouselScrollBarHandle, "Tarrowby.CarouselScrollBarHandle")

}
