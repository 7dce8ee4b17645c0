#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

struct LayoutGroupUtil {
    // In the next frame, when its children are measured, the group gets the height or the width that it prefers.
    static void RefreshLayoutGroupSize(LayoutGroup &layoutGroup, bool isVertical);
};

}
