/*
 * Reads the preferred length inside the lambda, so the size comes from the layout at that later
 * moment, not from the one at the call.
 */
#include "Game/UI/Utilities/LayoutGroupUtil.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void LayoutGroupUtil::RefreshLayoutGroupSize(LayoutGroup &layoutGroup, bool isVertical) {
    const auto axis = isVertical ? RectTransform::Axis::Vertical : RectTransform::Axis::Horizontal;
    Norvex::Services::Async()->OnNextFrame(Action(&layoutGroup, [&layoutGroup, axis] {
        layoutGroup.GetRectTransform()->SetSize(axis, layoutGroup.Length(axis).preferred);
    }));
}

}
