#pragma once

#include "Hostside/Canvas/RectTransform.h"

// Share the height of a rectangle among others: at the start, and whenever their own rectangle changes its size.
namespace Tarrowby {

// Stacks two or more panels from the top. Where they don't fit, the lowest ones give way first.
class ExpandPanelsWithLimits final : public Component {
public:
    struct Panel {
        Ref<RectTransform> rectTransform;
        float min = 0;
        // With 0, the last one takes what is left.
        float max = 0;
        // As designed; only the limits count.
        float height = 0;

        static void Describe(TypeDescription<Panel> type);
    };

    void UpdatePanels();
    static void SetPanelSize(const Panel &panel, float height);
    // Below those that were placed before, or else at the bottom.
    void SetPanelPosition(const Panel &panel, bool top);

    static void Describe(TypeDescription<ExpandPanelsWithLimits> type);

protected:
    void OnStart() override { UpdatePanels(); }
    void OnRectSizeChanged() override { UpdatePanels(); }

private:
    Ref<RectTransform> rectTransform;
    std::vector<Panel> panels;

    float topOffset = 0;
};

// The source is a square as wide as the parent, unless that leaves too little for the targets below it.
class RectTransFillVertical final : public Component {
public:
    void MatchEdge();

    static void Describe(TypeDescription<RectTransFillVertical> type);

protected:
    void OnStart() override { MatchEdge(); }
    void OnRectSizeChanged() override { MatchEdge(); }

private:
    Ref<RectTransform> parentRectTrans;
    Ref<RectTransform> sourceRectTrans;
    std::vector<Ref<RectTransform>> targetRectTrans;
    float targetOffset = 0;
    float minTargetSpace = 0;
};

}
