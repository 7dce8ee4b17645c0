/*
 * Watches the content of a scroll view and tells the containers which part of them is visible and
 * how fast it moves. OnMoved does this during scrolling, with contentPrevPosition and hadMoved
 * carrying the state from one call to the next. The methods that jump to a position stop the
 * current movement first. SnapToIndex and ScrollToIndex share one calculation of the target, and
 * differ in whether the content jumps or glides there.
 */
#include "Game/UI/Lists/ScrollViewControllerV2.h"

#include "Game/UI/Motion/Tweens.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void ScrollViewControllerV2::OnCreated() {
    // Taken before listening starts, so that the first move is measured from the real position.
    contentPrevPosition = Scroller().Content()->AnchoredPosition();
    Scroller().ValueChanged.Add(Delegate(this, &ScrollViewControllerV2::OnMoved));
}

// Works from the content's anchored position and ignores the event's argument. If calls report
// moved, moved, still, still, the first three refresh and the fourth doesn't.
void ScrollViewControllerV2::OnMoved(const Vector2 &) {
    const ScrollView &view = Scroller();
    const Vector2 position = view.Content()->AnchoredPosition();
    const Vector2 way = position - std::exchange(contentPrevPosition, position);
    // Movement along an axis that the view doesn't scroll is ignored, as are steps below 0.001.
    const bool hasMoved = (view.ScrollsVertically() && std::abs(way.y) >= 0.001f) ||
                          (view.ScrollsHorizontally() && std::abs(way.x) >= 0.001f);
    // Refreshes once more after the last move, so that dummies become full views.
    if (std::exchange(hadMoved, hasMoved) || hasMoved)
        RefreshItemContainers(view.Velocity(), false);
}

void ScrollViewControllerV2::RefreshItemContainers(const Vector2 &velocity, bool forceRefresh) {
    for (const Ref<PooledSingleAxisLayoutContainerV2> &container : containers) {
        // Measured per container, since the corners are relative to the container's own transform.
        const VisibleCorners seen = VisibleCorners::Of(*Scroller().Viewport(), *container->GetTransform());
        container->OnContainerScrolled(seen.start, seen.end, velocity, forceRefresh);
    }
}

void ScrollViewControllerV2::ResetScrollPos() {
    ScrollView &view = Scroller();
    view.StopMovement();
    // Normalized positions run from left to right and from bottom to top, so the start is 0 across
    // but 1 down.
    if (view.ScrollsHorizontally())
        view.SetNormalizedPosition(RectTransform::Axis::Horizontal, 0);
    else if (view.ScrollsVertically())
        view.SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    // Forced, so that containers with static contents are refreshed too.
    RefreshItemContainers(true);
}

void ScrollViewControllerV2::SetNormalizedScrollPos(const Vector2 &normalizedPosition) {
    Scroller().StopMovement();
    Scroller().SetNormalizedPosition(normalizedPosition);
    // The refresh measures the containers, so the layout has to be rebuilt before it.
    Layout::RebuildImmediately(Scroller().Content());
    RefreshItemContainers(true);
}

// Gives how far the content can move, which is the part that doesn't fit the viewport. Content of
// 300 by 1000 in a viewport of 300 by 400 gives 0 and 600, or -600 if the scroll direction is
// negative. If all of it fits, the result is false and the position zero.
bool ScrollViewControllerV2::TryGetContentMaxPosition(Vector3 &contentMaxPosition) const {
    const RectTransform &content = *Scroller().Content();
    const Vector2 hidden = content.Size() - Scroller().Viewport()->Size();
    contentMaxPosition = {};
    if (hidden.x <= 0 && hidden.y <= 0)
        return false;
    contentMaxPosition =
        Vector3(Math::Max(hidden, {}), content.LocalPosition().z) * (negativeScrollDirection ? -1.f : 1);
    return true;
}

float ScrollViewControllerV2::GetTargetScrollContentPositionForIndex(const PooledSingleAxisLayoutContainerV2 &container,
                                                                     int index, bool useCenterOfItemAtIndexForPosition,
                                                                     bool centerItemAtIndex,
                                                                     float &contentMaxVal) const {
    const RectTransform::Axis axis = ScrollAxis(!Scroller().ScrollsHorizontally());
    Vector3 furthest;
    TryGetContentMaxPosition(furthest);
    contentMaxVal = Along(furthest.XY(), axis);

    // With a viewport 400 long and a furthest position of 600, an item from 500 to 600 whose
    // middle is to be centred gives 550 - 200 = 350. An item that starts at 900, not centred, is
    // held at 600, so the content doesn't scroll past its end.
    float way = Along(container.GetLocalPositionForIndex(index, useCenterOfItemAtIndexForPosition).XY(), axis);
    if (centerItemAtIndex)
        way -= Along(Scroller().Viewport()->Size(), axis) / 2;
    way = std::clamp(way, 0.0f, std::abs(contentMaxVal));
    return negativeScrollDirection ? -way : way;
}

void ScrollViewControllerV2::SnapToIndex(const PooledSingleAxisLayoutContainerV2 &container, int index,
                                         bool useCenterOfItemAtIndexForTargetPosition, bool centerItemAtIndex) {
    ScrollView &view = Scroller();
    view.StopMovement();
    float furthest = 0;
    const float target = GetTargetScrollContentPositionForIndex(
        container, index, useCenterOfItemAtIndexForTargetPosition, centerItemAtIndex, furthest);
    // The content fits the viewport, so there is nowhere to scroll, and the division below would
    // be by zero.
    if (furthest == 0)
        return;
    // Target and furthest have the same sign, so their ratio lies between 0 and 1 in either scroll
    // direction. It is turned round for the vertical axis, where 1 is the top: 350 of 600 gives
    // about 0.42.
    if (view.ScrollsHorizontally())
        view.SetNormalizedPosition(RectTransform::Axis::Horizontal, target / furthest);
    else if (view.ScrollsVertically())
        view.SetNormalizedPosition(RectTransform::Axis::Vertical, 1 - target / furthest);
}

// The container and callback are taken by value because the routine outlives the call, and
// references could dangle once it is suspended. The target is calculated once, so layout changes
// during the scroll don't alter it. In a view that scrolls neither way, the callback runs without
// a wait.
Routine ScrollViewControllerV2::ScrollToIndex(Ref<PooledSingleAxisLayoutContainerV2> container, int index,
                                              bool useCenterOfItemAtIndexForTargetPosition, bool centerItemAtIndex,
                                              float duration, Action callback) {
    ScrollView *view = &Scroller();
    view->StopMovement();
    float furthest = 0;
    const float target = GetTargetScrollContentPositionForIndex(
        *container, index, useCenterOfItemAtIndexForTargetPosition, centerItemAtIndex, furthest);
    if (view->ScrollsVertically())
        co_await Tweens::LinearScrollToVertical(*view, target, duration);
    else if (view->ScrollsHorizontally())
        co_await Tweens::LinearScrollToHorizontal(*view, target, duration);
    callback();
}

void ScrollViewControllerV2::Describe(TypeDescription<ScrollViewControllerV2> type) {
    using Self = ScrollViewControllerV2;
    type.Base<Component>().Fields<&Self::scrollRect, &Self::containers, &Self::negativeScrollDirection>();
}
DESCRIBED_TYPE(ScrollViewControllerV2, "Tarrowby.ScrollViewControllerV2")

}
