/*
 * Drives the containers of one scroll view together. BuildContainers builds them all; then, at
 * once or some frames later, Focus lets each record its anchor and moves the content. From then
 * on, scroll events lead to UpdateContent, which hands every container the same content range.
 * hasAnchors blocks that path from SetData until Focus has run.
 */
#include "Engine/UI/Lists/DynamicScrollController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Foundation/Describe.h"

namespace Norvex {

void DynamicScrollController::Initialize() {
    // A second call returns here, so OnScroll is added only once.
    if (scrollRect)
        return;
    scrollRect = GetComponent<ScrollView>();
    const bool isVertical = scrollRect->ScrollsVertically();
    // Only one axis may scroll; if both are switched on, vertical wins.
    scrollRect->SetScrollsHorizontally(!isVertical);
    scrollRect->ValueChanged.Add(Delegate(this, &DynamicScrollController::OnScroll));
    for (const Ref<DynamicScrollContainer> &container : dynamicContainers)
        container->Initialize(isVertical, *scrollRect->Viewport(), trashCan.Get());
}

void DynamicScrollController::SetData(int index, std::vector<ScrollItem> data) {
    if (index < 0 || index >= std::ssize(dynamicContainers))
        return;
    dynamicContainers[size_t(index)]->SetData(std::move(data));
    // The containers' row ranges still belong to the old items, so scrolling is ignored until the
    // next build.
    hasAnchors = false;
}

void DynamicScrollController::BuildContainers(int focusContainer, int focusIndex) {
    // A FocusLater still waiting from an earlier build would otherwise scroll to that build's
    // container.
    focusing.Stop();
    scrollRect->StopMovement();
    currentScrollPos.reset();
    hasAnchors = false;
    for (int i = 0; i < std::ssize(dynamicContainers); ++i) {
        const std::optional<int> anchor = i == focusContainer ? std::optional(focusIndex) : std::nullopt;
        dynamicContainers[size_t(i)]->BuildContainer(anchor, layoutBuildFrameDelay);
    }
    // Focus compares the content's size with the viewport's, so the layout must be up to date.
    Layout::RebuildImmediately(scrollRect->Content());
    if (layoutBuildFrameDelay < 1)
        Focus(focusContainer);
    else
        focusing = Services::Async()->StartRoutine(FocusLater(focusContainer));
}

// Waits until one frame after the containers have got their lengths.
Routine DynamicScrollController::FocusLater(int focusContainer) {
    // With a delay of 2, this waits 3 frames and the containers wait 2.
    for (int frame = 0; frame <= layoutBuildFrameDelay; ++frame)
        co_await NextFrame();
    Focus(focusContainer);
}

void DynamicScrollController::Focus(int focusContainer) {
    RectTransform &content = *scrollRect->Content();
    const Rect &viewport = scrollRect->Viewport()->Rect();
    const bool isLarger = Along(content.Size() - viewport.Size(), ScrollAxis(scrollRect->ScrollsVertically())) > 0;
    Vector3 position = content.LocalPosition();
    for (int i = 0; i < std::ssize(dynamicContainers); ++i) {
        // All containers calculate from the same content position, which changes only after the
        // loop. If focusContainer is no valid index, the content stays where it is.
        const Vector3 centered = dynamicContainers[size_t(i)]->CalculateAnchor(viewport.Center(), content, isLarger);
        if (i == focusContainer)
            position = centered;
    }
    content.SetLocalPosition(position);
    hasAnchors = true;
    UpdateContent();
}

void DynamicScrollController::ResetView() {
    if (!scrollRect)
        return;
    scrollRect->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    UpdateContent();
}

int DynamicScrollController::GetContainerIndex(const DynamicScrollContainer *container) const {
    const auto found = std::find(dynamicContainers.begin(), dynamicContainers.end(), container);
    return found == dynamicContainers.end() ? -1 : int(found - dynamicContainers.begin());
}

void DynamicScrollController::UpdateContent() {
    const Vector2 position = scrollRect->Content()->LocalPosition().XY();
    // Without anchors the exchange is skipped, so the position still counts as new later. An empty
    // currentScrollPos differs from every position, which forces an update after a build.
    if (!hasAnchors || std::exchange(currentScrollPos, position) == position)
        return;
    const Vector2 half = scrollRect->Viewport()->Size() / 2;
    for (const Ref<DynamicScrollContainer> &container : dynamicContainers)
        container->UpdateContent(position - half, position + half);
}

void DynamicScrollController::Describe(TypeDescription<DynamicScrollController> type) {
    using Self = DynamicScrollController;
    type.Base<Component>().Fields<&Self::dynamicContainers, &Self::trashCan, &Self::layoutBuildFrameDelay>();
}
DESCRIBED_TYPE(DynamicScrollController, "Norvex.DynamicScrollController")

}
