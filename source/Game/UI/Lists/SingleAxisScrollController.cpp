/*
 * Joins several containers into one list that scrolls along a single axis. Initialize connects the
 * scroll view and the containers, so it must come before building or scrolling. BuildAll lays out
 * the containers, then BuildContainers sets the scroll position and has UpdateContent tell the
 * containers which part of them lies in the viewport. Later, scrolling leads to UpdateContent
 * again, and a container's size event shifts the content. The last content position and the
 * container lengths are kept between calls, to skip needless updates.
 */
#include "Game/UI/Lists/SingleAxisScrollController.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void SingleAxisScrollController::Initialize() {
    // A second call would add the handlers again, and an event would then be handled twice.
    if (scrollRect)
        return;
    scrollRect = GetComponent<ScrollView>();
    scrollRect->SetScrollsVertically(isVertical);
    scrollRect->SetScrollsHorizontally(!isVertical);
    scrollRect->ValueChanged.Add(Delegate(this, &SingleAxisScrollController::OnScroll));
    for (int index = 0; const auto container = ContainerAt(index); ++index) {
        container->Initialize(isVertical);
        // The lambda keeps the index by value, so the order of scrollContainers must not change
        // after this.
        container->ScrollingAxisSizeChanged.Add(
            {this, [this, index](float length) { OnContainerScrollAxisSizeChanged(index, length); }});
    }
}

float SingleAxisScrollController::GetCurrentScrollNormalizedPos() const {
    return Along(scrollRect->NormalizedPosition(), Axis());
}

PooledObjectsSingleAxisScrollContainer *SingleAxisScrollController::ContainerAt(int index) const {
    return index >= 0 && index < std::ssize(scrollContainers) ? scrollContainers[size_t(index)].Get() : nullptr;
}

int SingleAxisScrollController::GetContainerIndex(const PooledObjectsSingleAxisScrollContainer *container) const {
    const auto found = std::find(scrollContainers.begin(), scrollContainers.end(), container);
    return found == scrollContainers.end() ? -1 : int(found - scrollContainers.begin());
}

void SingleAxisScrollController::SetData(int index, std::vector<ScrollItem> data) {
    if (const auto container = ContainerAt(index))
        container->SetData(std::move(data));
}

void SingleAxisScrollController::ClearContainerData(int index) {
    if (const auto container = ContainerAt(index))
        container->ClearData();
}

void SingleAxisScrollController::UpdateContainerDataAt(int index, int dataIndex, ScrollItem item) {
    if (const auto container = ContainerAt(index))
        container->UpdateDataAt(dataIndex, std::move(item));
}

void SingleAxisScrollController::RefreshContainerPooledObjectAt(int index, int dataIndex) {
    if (const auto container = ContainerAt(index))
        container->RefreshContainerPooledObjectAt(dataIndex);
}

void SingleAxisScrollController::AddContainerDataAt(int index, int dataIndex, ScrollItem item) {
    if (const auto container = ContainerAt(index))
        container->AddDataAt(dataIndex, std::move(item));
}

void SingleAxisScrollController::DeleteContainerDataAt(int index, int dataIndex) {
    if (const auto container = ContainerAt(index))
        container->RemoveDataAt(dataIndex, true);
}

// --- Building and scrolling ---

void SingleAxisScrollController::BuildAll(int focusContainer, int focusIndex) {
    scrollRect->StopMovement();
    // An empty position never equals a real one, so the next UpdateContent runs even if the
    // content hasn't moved.
    currentScrollPos.reset();
    containerScrollingAxisSizes.clear();
    for (int index = 0; const auto container = ContainerAt(index); ++index) {
        container->BuildContainer(index == focusContainer ? std::optional(focusIndex) : std::nullopt);
        // Lengths are added one by one, so a size event from a container that is still being built
        // finds no entry and is ignored: while container 1 is built, only entry 0 exists.
        containerScrollingAxisSizes.push_back(container->GetContainerSize());
    }
    // The callers go on to scroll, which needs the new content size and container positions.
    Layout::RebuildImmediately(scrollRect->Content());
}

void SingleAxisScrollController::BuildContainers(float scrollPos) {
    BuildAll(-1, 0);
    scrollRect->SetNormalizedPosition(Axis(), Math::Clamp01(scrollPos));
    UpdateContent();
}

void SingleAxisScrollController::BuildContainers(int focusContainer, int focusIndex) {
    BuildAll(focusContainer, focusIndex);
    ScrollContainerToIndex(focusContainer, focusIndex);
    UpdateContent();
}

void SingleAxisScrollController::ScrollContainerToIndex(int containerIndex, int focusIndex) {
    const auto container = ContainerAt(containerIndex);
    if (!container)
        return;
    const RectTransform &content = *scrollRect->Content();
    const float scrollable = Along(content.Size() - scrollRect->Viewport()->Size(), Axis());
    // Later containers lie opposite to Onwards from the content's pivot, hence the minus: in a
    // vertical list, a container at y = -200 gives 200.
    const float toContainer =
        -Math::Dot(content.InverseTransformPoint(container->GetTransform()->Position()), Onwards());
    // With content of 2000, a viewport of 800, a container at 200 and an item 100 into it, this is
    // 300 / 1200 = 0.25. A vertical list is then set to 0.75, because 1 is the top.
    const float way = Math::InverseLerp(0, std::max(scrollable, 0.0f),
                                        toContainer + container->GetDataIndexPositionOffset(focusIndex));
    scrollRect->SetNormalizedPosition(Axis(), isVertical ? 1 - way : way);
}

void SingleAxisScrollController::UpdateContent() {
    const Vector2 position = scrollRect->Content()->LocalPosition().XY();
    if (std::exchange(currentScrollPos, position) == position)
        return;
    for (const auto &container : scrollContainers) {
        const VisibleCorners seen = VisibleCorners::Of(*scrollRect->Viewport(), *container->GetTransform());
        container->OnContainerScrolled(seen.start, seen.end);
    }
}

void SingleAxisScrollController::OnContainerScrollAxisSizeChanged(int index, float newSize) {
    if (index < 0 || index >= std::ssize(containerScrollingAxisSizes))
        return;
    float &size = containerScrollingAxisSizes[size_t(index)];
    // The stored length stays as it is here, so small changes add up until they count.
    if (std::abs(newSize - size) < 0.01f)
        return;
    RectTransform &content = *scrollRect->Content();
    // When a container grows from 400 to 500, its middle would move away by 50, so the content
    // moves 50 the other way. The exchange also stores the new length for the next comparison.
    content.SetLocalPosition(content.LocalPosition() + Onwards() * (newSize - std::exchange(size, newSize)) / 2);
    Layout::MarkForRebuild(&content);
}

void SingleAxisScrollController::Describe(TypeDescription<SingleAxisScrollController> type) {
    type.Base<Component>()
        .Fields<&SingleAxisScrollController::isVertical, &SingleAxisScrollController::scrollContainers>();
}
DESCRIBED_TYPE(SingleAxisScrollController, "Tarrowby.SingleAxisScrollController")

}
