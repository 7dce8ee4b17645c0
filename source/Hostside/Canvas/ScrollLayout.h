#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Hostside {

// Asks for the height of its child, and scrolls it where it gets less. Only then are the ScrollView and the RectMask
// beside it switched on, so that what fits may reach over the edges and stands still under a finger.
class ScrollLayout final : public LayoutGroup {
public:
    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<ScrollLayout> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    void SetScrolling(bool scrolls);

    // Shown while it scrolls, such as a scrollbar.
    Ref<SceneObject> hint;
};

}

using namespace Hostside;
