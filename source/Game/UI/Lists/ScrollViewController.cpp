/*
 * Passes the visible part of a scroll view on to its containers, and forwards item changes to a
 * container chosen by index. OnScroll measures the viewport in the space of each container and
 * hands over the corners. The calls that take a container index look it up through ContainerAt and
 * skip it if there is none.
 */
#include "Game/UI/Lists/ScrollViewController.h"

#include "Engine/UI/Lists/ListGeometry.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Measures the viewport each time, since a popup grows as it opens, and the screen may be turned.
void ScrollViewController::OnScroll() {
    for (const Ref<PooledSingleAxisLayoutContainer> &container : containers) {
        const auto seen = Norvex::VisibleCorners::Of(*scrollRect->Viewport(), *container->GetTransform());
        container->OnContainerScrolled(seen.start, seen.end);
    }
}

void ScrollViewController::SetNormalizedScrollPos(const Vector2 &normalizedPosition) {
    // Stops first, so that speed left from a swipe doesn't carry the content away from the new
    // position.
    scrollRect->StopMovement();
    scrollRect->SetNormalizedPosition(normalizedPosition);
    // The containers measure themselves against the viewport in OnScroll, so the layout must be up
    // to date before it.
    Layout::RebuildImmediately(scrollRect->Content());
    OnScroll();
}

// Null for an index out of range and also for an empty reference in the list, so callers need just
// one test.
PooledSingleAxisLayoutContainer *ScrollViewController::ContainerAt(int index) const {
    return index >= 0 && index < std::ssize(containers) ? containers[size_t(index)].Get() : nullptr;
}

void ScrollViewController::SetupContainerAt(int containerIndex,
                                            const PooledSingleAxisLayoutContainer::TemplateDictionary &templates,
                                            const std::vector<ListItem> &items) {
    if (const auto container = ContainerAt(containerIndex))
        container->SetupContainer(templates, items);
}

void ScrollViewController::AddContainerDataAt(int containerIndex, int dataIndex, const ListItem &item) {
    if (const auto container = ContainerAt(containerIndex))
        container->AddDataAt(dataIndex, item);
}

void ScrollViewController::DeleteContainerDataAt(int containerIndex, int dataIndex) {
    if (const auto container = ContainerAt(containerIndex))
        container->RemoveDataAt(dataIndex);
}

void ScrollViewController::DeleteEntireContainerDataAt(int containerIndex) {
    if (const auto container = ContainerAt(containerIndex))
        container->ClearAllData();
}

void ScrollViewController::CleanupContainerAt(int containerIndex) {
    if (const auto container = ContainerAt(containerIndex))
        container->Cleanup();
}

void ScrollViewController::Cleanup() {
    // Cleans the containers but keeps them in the list, so they can be set up again.
    for (int index = 0; index < std::ssize(containers); ++index)
        CleanupContainerAt(index);
}

void ScrollViewController::Describe(TypeDescription<ScrollViewController> type) {
    using Self = ScrollViewController;
    // OnScroll is described as a method so that the scroll view's event can be wired to it by
    // name.
    type.Base<Component>().Fields<&Self::scrollRect, &Self::containers>().Methods<&Self::OnScroll>();
}
DESCRIBED_TYPE(ScrollViewController, "Tarrowby.ScrollViewController")

}
