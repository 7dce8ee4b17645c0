#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// Scrolls a layout group's content in the next frame, when the content's size is known. If the viewport or the group is
// null, nothing happens and onComplete isn't called.
struct ScrollRectUtil {
    // Scrolls to a position from 0, the beginning of the content, to 1, its end.
    static void SetScrollPosition(float normalizedPosition, Ref<RectTransform> viewport, Ref<LayoutGroup> layoutGroup,
                                  bool isVertical, Action onComplete = {});
    // Scrolls down by this height from the top of the content.
    static void SetScrollHeightOffset(float height, Ref<RectTransform> viewport, Ref<LayoutGroup> layoutGroup,
                                      Action onComplete = {});
    // Hides or shows content while it is moved or filled. Hidden content still takes part in the layout.
    static void SetContentSeen(const Ref<Transform> &content, bool isSeen);
};

}
