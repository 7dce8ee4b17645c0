#pragma once

#include "Game/UI/Lists/PooledObjectsSingleAxisScrollContainer.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Beside a scroll view: drives the containers that stand behind each other in its content. Their pivots and that of the
// content lie at the top, or at the left. Call Initialize, SetData for each container, then BuildContainers.
//
// Containers are named by their place in the list; any other index is ignored.
class SingleAxisScrollController final : public Component {
public:
    void Initialize();
    ScrollView *Scroller() const { return scrollRect.Get(); }
    float GetCurrentScrollNormalizedPos() const;
    // -1 for a stranger.
    int GetContainerIndex(const PooledObjectsSingleAxisScrollContainer *container) const;

    void SetData(int index, std::vector<Norvex::ScrollItem> data);
    void ClearContainerData(int index);
    void UpdateContainerDataAt(int index, int dataIndex, Norvex::ScrollItem item);
    void RefreshContainerPooledObjectAt(int index, int dataIndex);
    void AddContainerDataAt(int index, int dataIndex, Norvex::ScrollItem item);
    void DeleteContainerDataAt(int index, int dataIndex);

    // At a normalised position, of which 1 is the top; or with an item at the start of the viewport.
    void BuildContainers(float scrollPos);
    void BuildContainers(int focusContainer, int focusIndex);
    void ScrollContainerToIndex(int containerIndex, int focusIndex);

    void OnScroll(const Vector2 &position) { UpdateContent(); }
    void UpdateContent();
    // Moves the content by half the change.
    void OnContainerScrollAxisSizeChanged(int index, float newSize);

    static void Describe(TypeDescription<SingleAxisScrollController> type);

private:
    PooledObjectsSingleAxisScrollContainer *ContainerAt(int index) const;
    RectTransform::Axis Axis() const { return Norvex::ScrollAxis(isVertical); }
    // Where the content goes as the list goes on.
    Vector3 Onwards() const { return isVertical ? Vector3::Up : Vector3::Left; }
    void BuildAll(int focusContainer, int focusIndex);

    bool isVertical = true;
    std::vector<Ref<PooledObjectsSingleAxisScrollContainer>> scrollContainers;

    // None until it is initialised.
    Ref<ScrollView> scrollRect;
    // Where the content was when the containers were last told.
    std::optional<Vector2> currentScrollPos;
    std::vector<float> containerScrollingAxisSizes;
};

}
