#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Target.h"

#include <vector>

namespace Hostside {

class Canvas;
class EventSystem;
class Graphic;
class GraphicRaycaster;
class RectTransform;

// Where the player has gone on tapping, and since when. The moments are in seconds of real time since the start.
struct TappedPlace {
    // The last tap there.
    Vector2 point;
    float first;
    float last;

    bool IsNear(const Vector2 &screen) const;
};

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
    // See EventSystem::Taps. The place of the last tap comes last.
    std::vector<TappedPlace> taps;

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
