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

// What views and controllers often do with scene objects and the engine layer has no single call for.
class SceneExtensions {
public:
    // Shows or hides the component's object. Designers may leave a part of a view away: none is only reported.
    static void SetActive(const Ref<Component> &component, bool active);
    // Not for those further below.
    static void SetDirectChildrenActive(const SceneObject &object, bool active);
    // Now, or at the end of the frame's updates. Those on the list stay.
    static void DestroyAllChildren(const SceneObject &object, bool immediate = false,
                                   const std::vector<const Transform *> &blackList = {});
    // Also for all below the component's object, if that is asked for.
    static void SetLayer(const Component &component, int layer, bool recurse);

    // Puts it below the parent, turned like that. Its place and size in the world stay, unless the parent's are
    // adopted.
    static void MountTo(Transform &me, Transform &parent, bool adoptScale, bool adoptPosition);
    static void SetLocalZ(Transform &transform, float z);
    // Also brings the object to the depth of its parent.
    static void SetLocalXPosition(Transform &transform, float x);
    static void SetLocalYPosition(Transform &transform, float y);

    // Calls back unless the component has gone by then: after so many seconds of game time, or as soon as the condition
    // holds.
    static void Invoke(Component &component, float seconds, Action action);
    static void Invoke(Component &component, Delegate<bool()> condition, Action action);
    // After so many frames; without any, within the call.
    static void InvokeAfterFrames(Component &component, int waitFrameCount, Action action);
    // Runs the routines one after another, with a frame behind each, or side by side, each going one step in every
    // frame whatever it waits for. At the end it calls back, unless one has failed.
    static void StartRoutinesSequential(Component &component, std::vector<Routine> routines,
                                        Action completeAction = {});
    static void StartRoutinesParallel(Component &component, std::vector<Routine> routines, Action completeAction = {});

    // In the world, around everything that the component's object and those below it show, also while inactive. Without
    // any of that, no size at its position.
    static Bounds GetRendererBounds(const Component &component);
    // Where the camera shows the box, in pixels.
    static Rect ToScreenRect(const Bounds &bounds, const Camera &camera);
    // From pixels to shares of what the camera shows, from 0 to 1.
    static Rect ScreenToViewport(const Rect &screenRect, const Camera &camera);
    // Whether the camera shows all corners of the rectangle on the screen, or at least one.
    static bool IsFullyVisibleFrom(const RectTransform &rectangle, const Camera &camera);
    static bool IsVisibleFrom(const RectTransform &rectangle, const Camera &camera);
    static bool IsLandscape(ScreenOrientation orientation) {
        return orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    }

    static bool HasParameter(const Animator &animator, NameHash name, AnimatorParameterType type);
    // No layer is on its way to another state, and each has played its state to the end. Loops have no end: they settle
    // only where they are allowed, and then it doesn't matter how far states have come.
    static bool IsSettled(const Animator &animator, bool allowLoop = false);
};

}
