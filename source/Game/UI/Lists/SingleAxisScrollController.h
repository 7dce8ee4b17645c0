#pragma once

#include "Game/UI/Lists/PooledObjectsSingleAxisScrollContainer.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Lets several containers scroll as one list. They follow each other in the content of the scroll view on this object.
// The pivots of the containers and of the content must be at the top, or at the left. Call Initialize, SetData for each
// container, then BuildContainers.
//
// A container is identified by its index in scrollContainers; an index that is out of range is ignored.
class SingleAxisScrollController final : public Component {
public:
    void Initialize();
    ScrollView *Scroller() const { return scrollRect.Get(); }
    float GetCurrentScrollNormalizedPos() const;
    // -1 for a container that isn't in the list.
    int GetContainerIndex(const PooledObjectsSingleAxisScrollContainer *container) const;

    void SetData(int index, std::vector<Norvex::ScrollItem> data);
    void ClearContainerData(int index);
    void UpdateContainerDataAt(int index, int dataIndex, Norvex::ScrollItem item);
    void RefreshContainerPooledObjectAt(int index, int dataIndex);
    void AddContainerDataAt(int index, int dataIndex, Norvex::ScrollItem item);
    void DeleteContainerDataAt(int index, int dataIndex);

    // Lays out all containers, and scrolls to a normalised position, of which 1 is the top, or to an item.
    void BuildContainers(float scrollPos);
    void BuildContainers(int focusContainer, int focusIndex);
    void ScrollContainerToIndex(int containerIndex, int focusIndex);

    void OnScroll(const Vector2 &position) { UpdateContent(); }
    void UpdateContent();
    // Updates the layout after a container's length has changed. The middle of the container stays where it is.
    void OnContainerScrollAxisSizeChanged(int index, float newSize);

    static void Describe(TypeDescription<SingleAxisScrollController> type);

private:
    PooledObjectsSingleAxisScrollContainer *ContainerAt(int index) const;
    RectTransform::Axis Axis() const { return Norvex::ScrollAxis(isVertical); }
    // The direction in which the content moves on the way to later items.
    Vector3 Onwards() const { return isVertical ? Vector3::Up : Vector3::Left; }
    void BuildAll(int focusContainer, int focusIndex);

    bool isVertical = true;
    std::vector<Ref<PooledObjectsSingleAxisScrollContainer>> scrollContainers;

    // Null until Initialize is called.
    Ref<ScrollView> scrollRect;
    // The content's position when the containers were last updated.
    std::optional<Vector2> currentScrollPos;
    std::vector<float> containerScrollingAxisSizes;
};

}
