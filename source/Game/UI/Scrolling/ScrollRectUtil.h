#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// Moves content that a layout group arranges, in the next frame: then it has its size. Nothing happens, and nobody is
// called back, without the viewport or the group.
struct ScrollRectUtil {
    // By this part of what the viewport hides of it: 0 is its beginning.
    static void SetScrollPosition(float normalizedPosition, Ref<RectTransform> viewport, Ref<LayoutGroup> layoutGroup,
                                  bool isVertical, Action onComplete = {});
    // So that what stands this far below its top is at the top of the viewport.
    static void SetScrollHeightOffset(float height, Ref<RectTransform> viewport, Ref<LayoutGroup> layoutGroup,
                                      Action onComplete = {});
    // Hides content while it is moved or filled. It is measured all the same.
    static void SetContentSeen(const Ref<Transform> &content, bool isSeen);
};

}
