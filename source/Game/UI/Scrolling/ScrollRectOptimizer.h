#pragma once

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Stops a scroll view that hardly moves any more. Wire the view's "onValueChanged" to RunOptimizer.
class ScrollRectOptimizer final : public Component {
public:
    void RunOptimizer();
    void CheckOrientations() { isVertical = scrollRect->ScrollsVertically(); }
    void DebugGetVelocity() const;

    static void Describe(TypeDescription<ScrollRectOptimizer> type);

private:
    Ref<ScrollView> scrollRect;
    float minimumVelocity = 60;

    bool isVertical = false;
};

}
