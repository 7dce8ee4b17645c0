#pragma once

#include "Game/UI/Lists/PooledSingleAxisLayoutContainerV2.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Beside a scroll view: tells the lists in its content what is seen of them, and brings an item into view.
class ScrollViewControllerV2 final : public Component {
public:
    // Call it with true after a list has got other items.
    void RefreshItemContainers(bool forceRefresh) { RefreshItemContainers({}, forceRefresh); }
    void RefreshItemContainers(const Vector2 &velocity, bool forceRefresh);
    void OnMoved(const Vector2 &scrollPosition);

    // To the left end, or else to the top.
    void ResetScrollPos();
    void SetNormalizedScrollPos(const Vector2 &normalizedPosition);
    Vector2 GetCurrentScrollNormalizedPos() const { return Scroller().NormalizedPosition(); }
    float ViewportHeight() const { return Scroller().Viewport()->Height(); }

    // How far the content can go. False where it fits into the viewport.
    bool TryGetContentMaxPosition(Vector3 &contentMaxPosition) const;
    // With the item's start or middle at the start or in the middle of the viewport, as far as the content can go.
    float GetTargetScrollContentPositionForIndex(const PooledSingleAxisLayoutContainerV2 &container, int index,
                                                 bool useCenterOfItemAtIndexForPosition, bool centerItemAtIndex,
                                                 float &contentMaxVal) const;
    // The lists follow when the scroll view tells of its move.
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
    // The content goes down its axis as the list goes on, as that of a list that grows to the right does.
    bool negativeScrollDirection = false;

    Vector2 contentPrevPosition;
    bool hadMoved = false;
};

}
