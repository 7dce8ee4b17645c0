/*
 * Shortcuts for activating, destroying and placing scene objects, calling back later, measuring
 * bounds and checking animators. The functions keep no state of their own between calls. The
 * delayed calls share one pattern: a static coroutine does the waiting and then runs the action,
 * and the public function starts it on the given component.
 */
#include "Engine/Utilities/SceneExtensions.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Norvex {

void SceneExtensions::SetActive(const Ref<Component> &component, bool active) {
    if (component)
        component->Host()->SetActive(active);
    else
        Console::Error("SetActive called on a null or detached component");
}

void SceneExtensions::SetDirectChildrenActive(const SceneObject &object, bool active) {
    const Transform &parent = *object.GetTransform();
    for (int i = 0; i < parent.ChildCount(); ++i)
        parent.Child(i)->Host()->SetActive(active);
}

void SceneExtensions::DestroyAllChildren(const SceneObject &object, bool immediate,
                                         const std::vector<const Transform *> &blackList) {
    const Transform &parent = *object.GetTransform();
    // Runs backwards, because destroying a child at once moves those behind it to lower indexes,
    // and a forward loop would skip some.
    for (int i = parent.ChildCount() - 1; i >= 0; --i) {
        // Destroying a child may destroy others too.
        const bool isThere = i < parent.ChildCount();
        // The index is checked before Child is called with it, so a child that has vanished along
        // with another is passed over.
        if (!isThere || std::ranges::count(blackList, parent.Child(i)))
            continue;
        SceneObject *child = parent.Child(i)->Host();
        immediate ? DestroyImmediate(child) : Destroy(child);
    }
}

void SceneExtensions::SetLayer(const Component &component, int layer, bool recurse) {
    component.Host()->SetLayer(layer);
    // Each call sets one object and hands the layer on to its direct children, so the recursion
    // goes as deep as the hierarchy.
    if (recurse)
        for (const Transform *child : component.GetTransform()->Children())
            SetLayer(*child, layer, true);
}

// --- Placement ---

void SceneExtensions::MountTo(Transform &me, Transform &parent, bool adoptScale, bool adoptPosition) {
    // The parent comes first, since the local values set below are relative to it: scale one,
    // position zero and the identity rotation then mean the parent's own.
    me.SetParent(&parent);
    if (adoptScale)
        me.SetLocalScale(Vector3::One);
    if (adoptPosition)
        me.SetLocalPosition(Vector3::Zero);
    me.SetLocalRotation(Quaternion::Identity);
}

void SceneExtensions::SetLocalZ(Transform &transform, float z) {
    transform.SetLocalPosition({transform.LocalPosition().XY(), z});
}

void SceneExtensions::SetLocalXPosition(Transform &transform, float x) {
    transform.SetLocalPosition({x, transform.LocalPosition().y, 0});
}

void SceneExtensions::SetLocalYPosition(Transform &transform, float y) {
    transform.SetLocalPosition({transform.LocalPosition().x, y, 0});
}

// --- Delayed calls ---

static Routine CallAfter(float seconds, Action action) {
    co_await WaitForSeconds(seconds);
    action();
}

// The arguments are taken by value, because the coroutine's frame must own them. A reference would
// dangle once Invoke has returned.
static Routine CallWhen(Delegate<bool()> condition, Action action) {
    co_await WaitUntil(condition);
    action();
}

void SceneExtensions::Invoke(Component &component, float seconds, Action action) {
    component.StartRoutine(CallAfter(seconds, std::move(action)));
}

void SceneExtensions::Invoke(Component &component, Delegate<bool()> condition, Action action) {
    component.StartRoutine(CallWhen(std::move(condition), std::move(action)));
}

// For a count of 0 or less, the loop doesn't wait and the action runs in the routine's first step.
static Routine CallAfterFrames(int count, Action action) {
    for (int i = 0; i < count; ++i)
        co_await NextFrame();
    action();
}

void SceneExtensions::InvokeAfterFrames(Component &component, int waitFrameCount, Action action) {
    component.StartRoutine(CallAfterFrames(waitFrameCount, std::move(action)));
}

// The coroutine's frame owns the vector, so the loop's references stay valid across the waits.
static Routine RunSequential(std::vector<Routine> routines, Action completeAction) {
    for (const Routine &routine : routines) {
        co_await routine;
        // This frame also follows the last routine, so completeAction runs one frame after it
        // ends. An empty list calls back without waiting.
        co_await NextFrame();
    }
    completeAction();
}

static Routine RunParallel(std::vector<Routine> routines, Action completeAction) {
    while (!routines.empty()) {
        // Advances each remaining routine by one step per frame and drops those whose Step returns
        // false. This relies on erase_if calling its predicate exactly once for each element. If
        // two routines end on their first and third steps, one is left after the first pass and
        // none after the third, and completeAction follows a frame later.
        std::erase_if(routines, [](const Routine &routine) { return !routine.Step(); });
        co_await NextFrame();
    }
    completeAction();
}

void SceneExtensions::StartRoutinesSequential(Component &component, std::vector<Routine> routines,
                                              Action completeAction) {
    component.StartRoutine(RunSequential(std::move(routines), std::move(completeAction)));
}

void SceneExtensions::StartRoutinesParallel(Component &component, std::vector<Routine> routines,
                                            Action completeAction) {
    component.StartRoutine(RunParallel(std::move(routines), std::move(completeAction)));
}

// --- Bounds and visibility ---

Bounds SceneExtensions::GetRendererBounds(const Component &component) {
    const std::vector<Renderer *> renderers = component.GetComponentsInChildren<Renderer>(true);
    if (renderers.empty())
        return {component.GetTransform()->Position(), {}};
    // Starts from a real renderer's box, since starting from an empty box at the world's origin
    // would stretch the result to include the origin. The loop adds the first box again, which
    // changes nothing.
    Bounds bounds = renderers.front()->Bounds();
    for (const Renderer *renderer : renderers)
        bounds.Encapsulate(renderer->Bounds());
    return bounds;
}

Rect SceneExtensions::ToScreenRect(const Bounds &bounds, const Camera &camera) {
    const Vector3 min = bounds.Min(), max = bounds.Max();
    // The limits start reversed, lowest at plus infinity and highest at minus infinity, so the
    // first projected point replaces both, even if its coordinates are negative.
    Vector2 lowest = Vector2::One * Math::Infinity, highest = -lowest;
    for (const Vector3 &corner : {min, max, Vector3(min.XY(), max.z), Vector3(max.x, min.y, max.z)}) {
        const Vector2 point = camera.WorldToScreenPoint(corner).XY();
        lowest = Math::Min(lowest, point);
        highest = Math::Max(highest, point);
    }
    return Rect::MinMax(lowest, highest);
}

Rect SceneExtensions::ScreenToViewport(const Rect &screenRect, const Camera &camera) {
    // Two opposite corners are enough, because the rectangle's sides stay parallel to the axes in
    // the viewport.
    return Rect::MinMax(camera.ScreenToViewportPoint(screenRect.Min()).XY(),
                        camera.ScreenToViewportPoint(screenRect.Max()).XY());
}

// Projects the rectangle's corners to pixels and counts those within the screen, which starts at
// (0, 0). The two visibility checks differ only in the count they ask for: 4 or at least 1.
static auto CountCornersOnScreen(const RectTransform &rectangle, const Camera &camera) {
    const Rect screen(0, 0, float(Screen::Width()), float(Screen::Height()));
    return std::ranges::count_if(rectangle.WorldCorners(), [&](const Vector3 &corner) {
        return screen.Contains(camera.WorldToScreenPoint(corner).XY());
    });
}

bool SceneExtensions::IsFullyVisibleFrom(const RectTransform &rectangle, const Camera &camera) {
    return CountCornersOnScreen(rectangle, camera) == 4;
}

bool SceneExtensions::IsVisibleFrom(const RectTransform &rectangle, const Camera &camera) {
    return CountCornersOnScreen(rectangle, camera) > 0;
}

// --- Animators ---

bool SceneExtensions::HasParameter(const Animator &animator, NameHash name, AnimatorParameterType type) {
    // The type must match too, so a float parameter of the right name doesn't count when a trigger
    // is asked for.
    return std::ranges::any_of(animator.Parameters(), [&](const AnimatorParameter &parameter) {
        return parameter.hash == name && parameter.type == type;
    });
}

bool SceneExtensions::IsSettled(const Animator &animator, bool allowLoop) {
    for (int layer = 0; layer < animator.LayerCount(); ++layer) {
        const AnimatorStateInfo state = animator.CurrentState(layer);
        // A state counts as played to the end from a normalizedTime of 1, so at 0.8 its layer is
        // still busy. A single busy layer decides the result, and an animator without layers is
        // settled.
        if (animator.IsInTransition(layer) || (!allowLoop && (state.loops || state.normalizedTime < 1)))
            return false;
    }
    return true;
}

}
