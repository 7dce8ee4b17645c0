#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Target.h"

#include <vector>

namespace Hostside {

class Camera;
class Graphic;
class GraphicRaycaster;
class SceneObject;

enum class PointerButton { Left, Right, Middle };

// What a ray caster has found under a point of the screen.
struct RaycastHit {
    Ref<SceneObject> object;
    // The one that saw it; none for overlays.
    Ref<Hostside::Camera> camera;
    // These decide what lies on top, the first one first; then it is what is drawn later.
    bool isOverlay = false;
    float cameraDepth = 0;
    int sortingLayer = 0;
    int sortingOrder = 0;
    float distance = 0;
};

// A finger or a button of the mouse, from before its press to after its release.
struct PointerEvent {
    // The finger; buttons of the mouse other than the first one have negative numbers.
    int pointerId = 0;
    PointerButton button = PointerButton::Left;
    Vector2 position;
    // Since the frame before.
    Vector2 delta;
    Vector2 scrollDelta;

    // What lies under it now.
    RaycastHit hit;
    // Below the pointer, the innermost first.
    std::vector<Ref<SceneObject>> hovered;

    // Where it went down, and what lay there.
    Vector2 pressPosition;
    RaycastHit pressHit;
    // Who took the press, and who takes the drag.
    Ref<SceneObject> pressTarget;
    Ref<SceneObject> dragTarget;
    bool isDragging = false;
    // Until it has become a drag, or somebody decides otherwise.
    bool mayClick = false;

    Hostside::Camera *PressCamera() const { return pressHit.camera.Get(); }
};

// --- What components implement to hear of the pointer ---
//
// An event goes to the topmost thing under the pointer, or else to the nearest object above it that has a handler.

class IPointerDownHandler {
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent &event) = 0;
};
// Goes to the one that took the press.
class IPointerUpHandler {
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent &event) = 0;
};
// The press and the release met the same handler, with no drag between them.
class IPointerClickHandler {
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent &event) = 0;
};

// These two reach every object from the one under the pointer upwards.
class IPointerEnterHandler {
public:
    virtual ~IPointerEnterHandler() = default;
    virtual void OnPointerEnter(PointerEvent &event) = 0;
};
class IPointerExitHandler {
public:
    virtual ~IPointerExitHandler() = default;
    virtual void OnPointerExit(PointerEvent &event) = 0;
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    // The pointer went down and may begin to drag.
    virtual void OnPotentialDrag(PointerEvent &event) {}
    virtual void OnBeginDrag(PointerEvent &event) {}
    virtual void OnDrag(PointerEvent &event) = 0;
    virtual void OnEndDrag(PointerEvent &event) {}
};
class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(PointerEvent &event) = 0;
};

// One object at a time is selected: the one that was pressed last, or that code has chosen. It has the keyboard.
class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;
    virtual void OnSelect() = 0;
    virtual void OnDeselect() {}
    // Every frame while it is selected.
    virtual void OnUpdateSelected() {}
};

}

using namespace Hostside;
