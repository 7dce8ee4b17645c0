#pragma once

#include "Game/UI/Lists/PooledSingleAxisLayoutContainerV2.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Tells the lists in a scroll view's content which part of them is visible, and scrolls to items.
class ScrollViewControllerV2 final : public Component {
public:
    // Updates the views of all lists. Pass true after the items of a list have changed.
    void RefreshItemContainers(bool forceRefresh) { RefreshItemContainers({}, forceRefresh); }
    void RefreshItemContainers(const Vector2 &velocity, bool forceRefresh);
    void OnMoved(const Vector2 &scrollPosition);

    // Scrolls to the left end, or to the top if the view doesn't scroll sideways.
    void ResetScrollPos();
    void SetNormalizedScrollPos(const Vector2 &normalizedPosition);
    Vector2 GetCurrentScrollNormalizedPos() const { return Scroller().NormalizedPosition(); }
    float ViewportHeight() const { return Scroller().Viewport()->Height(); }

    // Calculates the last scroll position of the content. Returns false if the content fits into the viewport.
    bool TryGetContentMaxPosition(Vector3 &contentMaxPosition) const;
    // Returns the scroll position that brings the item's start to the viewport's start, or as near as the content's
    // ends allow. useCenterOfItemAtIndexForPosition takes the item's middle instead, centerItemAtIndex the viewport's.
    float GetTargetScrollContentPositionForIndex(const PooledSingleAxisLayoutContainerV2 &container, int index,
                                                 bool useCenterOfItemAtIndexForPosition, bool centerItemAtIndex,
                                                 float &contentMaxVal) const;
    // Jumps to an item. The lists update their views when the scroll view reports the new position. It reports nothing
    // if the list was there in the last frame: after ListView::Show, also call RefreshItemContainers.
    void SnapToIndex(const PooledSingleAxisLayoutContainerV2 &container, int index,
                     bool useCenterOfItemAtIndexForTargetPosition, bool centerItemAtIndex);
    Routine ScrollToIndex(Ref<PooledSingleAxisLayoutContainerV2> container, int index,
                          bool useCenterOfItemAtIndexForTargetPosition, bool centerItemAtIndex, float duration,
                          Action callback = {});

    static void Describe(TypeDescription<ScrollViewControllerV2> type);

protected:
    void OnCreated() override;

private:
    ScrollView &Scroller() const {
        return scrollRect ? *scrollRect : Require(GetComponent<ScrollView>(), "scroll view");
    }

    Ref<ScrollView> scrollRect;
    std::vector<Ref<PooledSingleAxisLayoutContainerV2>> containers;
    // Whether the content's position decreases on the way to later items, as in a list that grows to the right.
    bool negativeScrollDirection = false;

    Vector2 contentPrevPosition;
    bool hadMoved = false;
};

}
