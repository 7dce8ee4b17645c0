#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Hostside {

// Asks for the height of its child, and scrolls the child if there is less room. Only then are the ScrollView and the
// RectMask on its object enabled, so that content that fits may reach over the edges and can't be dragged.
class ScrollLayout final : public LayoutGroup {
public:
    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<ScrollLayout> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    void SetScrolling(bool scrolls);

    // An object, such as a scrollbar, that is visible while there is something to scroll.
    Ref<SceneObject> hint;
};

}

using namespace Hostside;
