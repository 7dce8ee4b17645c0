/*
 * Fits a container to the preferred size of its layout group after each Bind. The group is enabled
 * only while UpdateLayout works, which spans two frame changes, so it doesn't lay out its children
 * the rest of the time.
 */
#include "Game/UI/Binding/CanvasComponents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ContentSizeUpdater::OnCreated() {
    BindableCanvasComponent::OnCreated();
    layoutGroup->SetEnabled(false);
}

void ContentSizeUpdater::Bind() {
    layoutGroup->SetEnabled(true);
    Norvex::Services::Async()->StartRoutine(UpdateLayout());
}

Routine ContentSizeUpdater::UpdateLayout() {
    // Measuring waits for the next frame, so content that is set later in the frame of the Bind
    // still counts.
    co_await NextFrame();
    Layout::RebuildImmediately(layoutGroup->GetRectTransform());
    // An axis without its flag keeps its size: 300 by 200 with only verticalSizing and a preferred
    // height of 450 becomes 300 by 450.
    Vector2 size = contentContainer->Size();
    if (horizontalSizing)
        size.x = layoutGroup->Length(RectTransform::Axis::Horizontal).preferred;
    if (verticalSizing)
        size.y = layoutGroup->Length(RectTransform::Axis::Vertical).preferred;
    contentContainer->SetSize(size);
    contentContainer->SetLocalPosition(contentContainer->LocalPosition().XY());
    co_await NextFrame();
    layoutGroup->SetEnabled(false);
    // Empties the callback before running it, so it runs for one update only and may itself set
    // the next one.
    std::exchange(OnLayoutUpdate, {})();
}

void CanvasComponentContainer::Describe(TypeDescription<CanvasComponentContainer> type) {
    type.Base<BindableComponentContainer>();
}
void ContentSizeUpdater::Describe(TypeDescription<ContentSizeUpdater> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ContentSizeUpdater::contentContainer, &ContentSizeUpdater::layoutGroup,
                &ContentSizeUpdater::verticalSizing, &ContentSizeUpdater::horizontalSizing>();
}
DESCRIBED_TYPE(CanvasComponentContainer, "Tarrowby.CanvasComponentContainer")
DESCRIBED_TYPE(ContentSizeUpdater, "Tarrowby.ContentSizeUpdater")

}
