#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

struct LayoutGroupUtil {
    // Gives the group its preferred height or width in the next frame, when its children have been measured.
    static void RefreshLayoutGroupSize(LayoutGroup &layoutGroup, bool isVertical);
};

}
