#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"
#include "Hostside/Animation/AnimatorController.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Window/Screen.h"

namespace Hostside {
class Animator;
class Camera;
class Component;
class RectTransform;
class SceneObject;
class Transform;
}

namespace Norvex {

// Common operations on scene objects that the engine layer has no single function for.
class SceneExtensions {
public:
    // Activates or deactivates the component's object. Null is only logged, since designers may leave out parts of a
    // view.
    static void SetActive(const Ref<Component> &component, bool active);
    static void SetDirectChildrenActive(const SceneObject &object, bool active);
    // Destroys the children, except those on the blacklist: at once, or after the frame's updates.
    static void DestroyAllChildren(const SceneObject &object, bool immediate = false,
                                   const std::vector<const Transform *> &blackList = {});
    // If recurse is true, also sets the layer of all descendants.
    static void SetLayer(const Component &component, int layer, bool recurse);

    // Makes the transform a child of the parent, with the parent's rotation. Its world position and size stay the same,
    // unless it adopts the parent's.
    static void MountTo(Transform &me, Transform &parent, bool adoptScale, bool adoptPosition);
    static void SetLocalZ(Transform &transform, float z);
    // Set one coordinate of the local position, and z to 0.
    static void SetLocalXPosition(Transform &transform, float x);
    static void SetLocalYPosition(Transform &transform, float y);

    // Call back after this number of seconds of game time, or as soon as the condition is true, unless the component
    // has been destroyed.
    static void Invoke(Component &component, float seconds, Action action);
    static void Invoke(Component &component, Delegate<bool()> condition, Action action);
    // Calls back after this number of frames; for 0, at once.
    static void InvokeAfterFrames(Component &component, int waitFrameCount, Action action);
    // Runs the routines one after another, with a frame after each, and calls back at the end, unless a routine has
    // failed. StartRoutinesParallel runs them at the same time, but each of their waits lasts only one frame.
    static void StartRoutinesSequential(Component &component, std::vector<Routine> routines,
                                        Action completeAction = {});
    static void StartRoutinesParallel(Component &component, std::vector<Routine> routines, Action completeAction = {});

    // The world bounds of everything that the component's object and its children render, including inactive ones.
    // Without renderers, an empty box at the object's position.
    static Bounds GetRendererBounds(const Component &component);
    // The box's place on the camera's screen, in pixels.
    static Rect ToScreenRect(const Bounds &bounds, const Camera &camera);
    // Converts pixels to shares of the camera's view, from 0 to 1.
    static Rect ScreenToViewport(const Rect &screenRect, const Camera &camera);
    // Whether all corners of the rectangle are on the screen. For IsVisibleFrom, one is enough.
    static bool IsFullyVisibleFrom(const RectTransform &rectangle, const Camera &camera);
    static bool IsVisibleFrom(const RectTransform &rectangle, const Camera &camera);
    static bool IsLandscape(ScreenOrientation orientation) {
        return orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    }

    static bool HasParameter(const Animator &animator, NameHash name, AnimatorParameterType type);
    // True if no layer is in a transition and each has played its state to the end. Looping states never end: if loops
    // are allowed, only transitions are checked.
    static bool IsSettled(const Animator &animator, bool allowLoop = false);
};

}
