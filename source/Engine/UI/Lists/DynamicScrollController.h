#pragma once

#include "Engine/UI/Lists/DynamicScrollContainer.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Norvex {

// Tells the containers in a scroll view's content which part is visible. Must be on the scroll view's object. Call
// Initialize, then SetData for each container, and then BuildContainers; for new data, repeat the last two.
class DynamicScrollController final : public Component {
public:
    void Initialize();
    // Sets the items of the container with this index in the list. An invalid index is ignored.
    void SetData(int index, std::vector<ScrollItem> data);
    // Builds all containers, and scrolls so that this item of this container is in the middle of the viewport.
    void BuildContainers(int focusContainer, int focusIndex);
    // Scrolls to the top.
    void ResetView();
    // Returns -1 if the container isn't in the list.
    int GetContainerIndex(const DynamicScrollContainer *container) const;

    void OnScroll(const Vector2 &position) { UpdateContent(); }
    void UpdateContent();

    static void Describe(TypeDescription<DynamicScrollController> type);

private:
    Routine FocusLater(int focusContainer);
    void Focus(int focusContainer);

    std::vector<Ref<DynamicScrollContainer>> dynamicContainers;
    Ref<Transform> trashCan;
    // The number of frames to wait for the layout of the items. 0 builds everything at once.
    int layoutBuildFrameDelay = 0;

    // Null before Initialize.
    Ref<ScrollView> scrollRect;
    std::optional<Vector2> currentScrollPos;
    // The running FocusLater. Until it has ended, there are no anchors, and UpdateContent does nothing.
    Routine focusing;
    bool hasAnchors = false;
};

}
