#pragma once

#include "Hostside/Canvas/RectTransform.h"

// Components that divide the height of one rectangle among others. They do so at the start, and whenever the object
// that they are on is resized.
namespace Tarrowby {

// Stacks two or more panels from the top. If they don't fit, the lowest panels shrink first.
class ExpandPanelsWithLimits final : public Component {
public:
    struct Panel {
        Ref<RectTransform> rectTransform;
        float min = 0;
        // The largest height. For the last panel, 0 means all the remaining height.
        float max = 0;
        // Not used: only min and max count.
        float height = 0;

        static void Describe(TypeDescription<Panel> type);
    };

    void UpdatePanels();
    static void SetPanelSize(const Panel &panel, float height);
    // Places a panel below the previous ones; if top is false, at the bottom of the whole rectangle.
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

// Makes the source rectangle as tall as the parent is wide, and gives the height below it to the targets. They get at
// least minTargetSpace, even if the source must shrink for it.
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
