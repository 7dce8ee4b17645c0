/*
 * Moves the content of a layout group to a given place one frame later. Both position functions
 * wrap their calculation in a lambda and hand it to MoveInNextFrame, which runs it and then
 * onComplete.
 */
#include "Game/UI/Scrolling/ScrollRectUtil.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static void MoveInNextFrame(Ref<RectTransform> viewport, Ref<LayoutGroup> group, Action move, Action onComplete) {
    if (!viewport || !group)
        return;
    Norvex::Services::Async()->OnNextFrame([=] {
        // Checked again, because either object can be destroyed during the wait.
        if (!viewport || !group)
            return;
        move();
        onComplete();
    });
}

void ScrollRectUtil::SetScrollPosition(float normalizedPosition, Ref<RectTransform> viewport,
                                       Ref<LayoutGroup> layoutGroup, bool isVertical, Action onComplete) {
    const auto move = [=] {
        const RectTransform::Axis axis = Norvex::ScrollAxis(isVertical);
        // Content of 1000 in a viewport of 400 hides 600, so position 0.5 gives 300 upwards or
        // -300 sideways. Content that fits hides 0 and stays at the beginning.
        const float hidden = std::max(0.0f, layoutGroup->Length(axis).preferred - Along(viewport->Size(), axis));
        Vector2 position = layoutGroup->GetRectTransform()->AnchoredPosition();
        (isVertical ? position.y : position.x) = normalizedPosition * (isVertical ? hidden : -hidden);
        layoutGroup->GetRectTransform()->SetAnchoredPosition(position);
    };
    MoveInNextFrame(viewport, layoutGroup, move, std::move(onComplete));
}

void ScrollRectUtil::SetScrollHeightOffset(float height, Ref<RectTransform> viewport, Ref<LayoutGroup> layoutGroup,
                                           Action onComplete) {
    const auto move = [=] {
        Vector3 position = layoutGroup->GetTransform()->LocalPosition();
        // For height 200 and a viewport of 800, y becomes 600. Half the viewport leads from its
        // middle to its top edge.
        position.y = height + viewport->Height() / 2;
        layoutGroup->GetTransform()->SetLocalPosition(position);
    };
    MoveInNextFrame(viewport, layoutGroup, move, std::move(onComplete));
}

void ScrollRectUtil::SetContentSeen(const Ref<Transform> &content, bool isSeen) {
    if (!content)
        return;
    content->GetOrAddComponent<CanvasGroup>()->SetAlpha(isSeen ? 1 : 0);
    // Showing also activates an inactive object; hiding leaves it active.
    if (isSeen)
        content->Host()->SetActive(true);
}

}
