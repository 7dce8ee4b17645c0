#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Hostside {

// Asks for the height of its child, and scrolls the child if there is less room. Otherwise disables its object's
// ScrollView and RectMask, so that the child can't be dragged, and may reach over the edges.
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
