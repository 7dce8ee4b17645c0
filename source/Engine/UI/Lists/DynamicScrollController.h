#pragma once

#include "Engine/UI/Lists/DynamicScrollContainer.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Norvex {

// Beside a scroll view: tells the containers in its content what is seen. Call Initialize, SetData for each container,
// then BuildContainers; the last two again for other data.
class DynamicScrollController final : public Component {
public:
    void Initialize();
    // By the place of the container in the list; any other is ignored.
    void SetData(int index, std::vector<ScrollItem> data);
    // With this item of this container in the middle of the viewport.
    void BuildContainers(int focusContainer, int focusIndex);
    // Back to the top.
    void ResetView();
    // -1 for a stranger.
    int GetContainerIndex(const DynamicScrollContainer *container) const;

    void OnScroll(const Vector2 &position) { UpdateContent(); }
    void UpdateContent();

    static void Describe(TypeDescription<DynamicScrollController> type);

private:
    Routine FocusLater(int focusContainer);
    void Focus(int focusContainer);

    std::vector<Ref<DynamicScrollContainer>> dynamicContainers;
    Ref<Transform> trashCan;
    // For items whose layout needs some frames to settle.
    int layoutBuildFrameDelay = 0;

    // None until it is initialised.
    Ref<ScrollView> scrollRect;
    std::optional<Vector2> currentScrollPos;
    // Until it is over, the containers don't know where they stand.
    Routine focusing;
    bool hasAnchors = false;
};

}
