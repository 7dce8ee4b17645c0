#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Target.h"

#include <limits>
#include <vector>

namespace Hostside {

class Canvas;
class EventSystem;
class Graphic;
class GraphicRaycaster;
class RectTransform;

// Does the canvases' part of each frame: places them, works out changed layouts, and then rebuilds changed graphics.
class CanvasLoop final : public Target {
public:
    static CanvasLoop &Current();
    CanvasLoop();

    void MarkLayout(RectTransform &root);
    void MarkGraphic(Graphic &graphic);
    // Called when objects below a canvas, or their order, have changed. `isShown` is false for inactive objects, such
    // as originals that only serve to be copied: these change all the time while content is loaded.
    void MarkHierarchy(bool isShown = true) {
        ++hierarchyChanges;
        shownChanges += isShown;
    }
    int HierarchyChanges() const { return hierarchyChanges; }
    int ShownChanges() const { return shownChanges; }

    void Rebuild(RectTransform &root);
    bool IsRebuilding() const { return isRebuilding; }

    // In the order of enabling.
    std::vector<Canvas *> canvases;
    std::vector<GraphicRaycaster *> raycasters;
    std::vector<EventSystem *> eventSystems;
    // The last taps at about the same point, each soon after the one before. In seconds of real time since the start.
    struct TapSeries {
        Vector2 point;
        float first = 0;
        float last = -std::numeric_limits<float>::infinity();
    } taps;

private:
    void Step();

    std::vector<Ref<RectTransform>> dirtyLayouts;
    std::vector<Ref<Graphic>> dirtyGraphics;
    // The lists that Step works through. They are members only so that their memory is reused.
    std::vector<Ref<RectTransform>> presentLayouts;
    std::vector<Ref<Graphic>> presentGraphics;
    int hierarchyChanges = 0;
    int shownChanges = 0;
    bool isRebuilding = false;
};

}

using namespace Hostside;
