#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"
#include "Hostside/Animation/AnimatorController.h"
#include "Hostside/Window/Screen.h"

namespace Hostside {
class Animator;
class Camera;
class Component;
class Transform;
}

namespace Norvex {

// What views and controllers often do with scene objects and the engine layer has no single call for.
class SceneExtensions {
public:
    // Shows or hides the component's object. Designers may leave a part of a view away: none is only reported.
    static void SetActive(const Ref<Component> &component, bool active);
    // Also for all below the component's object, if that is asked for.
    static void SetLayer(const Component &component, int layer, bool recurse);

    // Puts it below the parent, turned like that. Its place and size in the world stay, unless the parent's are
    // adopted.
    static void MountTo(Transform &me, Transform &parent, bool adoptScale, bool adoptPosition);
    static void SetLocalZ(Transform &transform, float z);
    // Also brings the object to the depth of its parent.
    static void SetLocalXPosition(Transform &transform, float x);

    // Calls back unless the component has gone by then: after so many seconds of game time, or as soon as the condition
    // holds.
    static void Invoke(Component &component, float seconds, Action action);
    static void Invoke(Component &component, Delegate<bool()> condition, Action action);

    // In the world, around everything that the component's object and those below it show, also while inactive. Without
    // any of that, no size at its position.
    static Bounds GetRendererBounds(const Component &component);
    // Where the camera shows the box, in pixels.
    static Rect ToScreenRect(const Bounds &bounds, const Camera &camera);
    // From pixels to shares of what the camera shows, from 0 to 1.
    static Rect ScreenToViewport(const Rect &screenRect, const Camera &camera);
    static bool IsLandscape(ScreenOrientation orientation) {
        return orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    }

    static bool HasParameter(const Animator &animator, NameHash name, AnimatorParameterType type);
    // No layer is on its way to another state, and each has played its state to the end. Loops have no end: they settle
    // only where they are allowed, and then it doesn't matter how far states have come.
    static bool IsSettled(const Animator &animator, bool allowLoop = false);
};

}
