#pragma once

#include "Game/UI/Lists/PooledSingleAxisLayoutContainer.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Tells the containers in a scroll view which part of them is visible. Wire the view's "onValueChanged" to OnScroll.
// Calls for a container index that is out of range do nothing.
class ScrollViewController final : public Component {
public:
    void OnScroll();
    void SetNormalizedScrollPos(const Vector2 &normalizedPosition);
    Vector2 GetCurrentScrollNormalizedPos() const { return scrollRect->NormalizedPosition(); }

    void SetupContainerAt(int containerIndex, const PooledSingleAxisLayoutContainer::TemplateDictionary &templates,
                          const std::vector<ListItem> &items);
    void AddContainerDataAt(int containerIndex, int dataIndex, const ListItem &item);
    void DeleteContainerDataAt(int containerIndex, int dataIndex);
    void DeleteEntireContainerDataAt(int containerIndex);
    void CleanupContainerAt(int containerIndex);
    void Cleanup();

    static void Describe(TypeDescription<ScrollViewController> type);

private:
    PooledSingleAxisLayoutContainer *ContainerAt(int index) const;

    Ref<ScrollView> scrollRect;
    std::vector<Ref<PooledSingleAxisLayoutContainer>> containers;
};

}
