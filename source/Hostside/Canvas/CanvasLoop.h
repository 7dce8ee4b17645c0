#pragma once

#include "Foundation/Target.h"

#include <limits>
#include <vector>

namespace Hostside {

class Canvas;
class EventSystem;
class Graphic;
class GraphicRaycaster;
class RectTransform;

// Does the canvases' share of each frame: they take their places, layouts that have changed are worked out, and then
// the graphics that have changed.
class CanvasLoop final : public Target {
public:
    static CanvasLoop &Current();
    CanvasLoop();

    void MarkLayout(RectTransform &root);
    void MarkGraphic(Graphic &graphic);
    // What lies below some canvas, or in which order, has changed. Models of copies change all the time while content
    // is loaded, and are shown nowhere.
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
    // When something was last clicked, in seconds of real time since the start.
    float lastClick = -std::numeric_limits<float>::infinity();

private:
    void Step();

    std::vector<Ref<RectTransform>> dirtyLayouts;
    std::vector<Ref<Graphic>> dirtyGraphics;
    // What is being worked out, kept for the memory.
    std::vector<Ref<RectTransform>> presentLayouts;
    std::vector<Ref<Graphic>> presentGraphics;
    int hierarchyChanges = 0;
    int shownChanges = 0;
    bool isRebuilding = false;
};

}

using namespace Hostside;
