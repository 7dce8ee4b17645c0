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

// An object that a ray caster has found under a point of the screen.
struct RaycastHit {
    Ref<SceneObject> object;
    // The camera that saw the object; null for overlays.
    Ref<Hostside::Camera> camera;
    // These fields decide which hit is on top, in this order. If all are equal, the object that is drawn later is on
    // top.
    bool isOverlay = false;
    float cameraDepth = 0;
    int sortingLayer = 0;
    int sortingOrder = 0;
    float distance = 0;
};

// What a finger or a button of the mouse does, from before its press to after its release.
struct PointerEvent {
    // The number of the finger. Buttons of the mouse other than the first one have negative numbers.
    int pointerId = 0;
    PointerButton button = PointerButton::Left;
    Vector2 position;
    // The movement since the frame before.
    Vector2 delta;
    Vector2 scrollDelta;

    // The topmost object under the pointer.
    RaycastHit hit;
    // The object under the pointer and its ancestors, the innermost first.
    std::vector<Ref<SceneObject>> hovered;

    // The position at which the pointer went down, and the object under it.
    Vector2 pressPosition;
    RaycastHit pressHit;
    // The objects that have taken the press and the drag.
    Ref<SceneObject> pressTarget;
    Ref<SceneObject> dragTarget;
    bool isDragging = false;
    // Whether a release now would count as a click. False once the press has become a drag, or a handler has decided
    // so.
    bool mayClick = false;

    Hostside::Camera *PressCamera() const { return pressHit.camera.Get(); }
};

// --- Interfaces for components that react to the pointer ---
//
// An event goes to the topmost object under the pointer, or to its nearest ancestor that has a handler.

class IPointerDownHandler {
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent &event) = 0;
};
// The event goes to the object that took the press.
class IPointerUpHandler {
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent &event) = 0;
};
// Called when the press and the release met the same handler, with no drag between them.
class IPointerClickHandler {
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent &event) = 0;
};

// Enter and exit events go to the object under the pointer, and to all objects above it in the hierarchy.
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
    // Called when the pointer has gone down and may begin to drag.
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

// One object at a time is selected, and has the keyboard: the one that was pressed last, or that code has chosen.
class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;
    virtual void OnSelect() = 0;
    virtual void OnDeselect() {}
    // Called in every frame while the object is selected.
    virtual void OnUpdateSelected() {}
};

}

using namespace Hostside;
