#include "Engine/Utilities/SceneExtensions.h"

#include "Hostside/Animation/Animator.h"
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

void SceneExtensions::SetLayer(const Component &component, int layer, bool recurse) {
    component.Host()->SetLayer(layer);
    if (recurse)
        for (const Transform *child : component.GetTransform()->Children())
            SetLayer(*child, layer, true);
}

// --- Placement ---

void SceneExtensions::MountTo(Transform &me, Transform &parent, bool adoptScale, bool adoptPosition) {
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

// --- Later ---

static Routine CallAfter(float seconds, Action action) {
    co_await WaitForSeconds(seconds);
    action();
}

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

// --- On the screen ---

Bounds SceneExtensions::GetRendererBounds(const Component &component) {
    const std::vector<Renderer *> renderers = component.GetComponentsInChildren<Renderer>(true);
    if (renderers.empty())
        return {component.GetTransform()->Position(), {}};
    Bounds bounds = renderers.front()->Bounds();
    for (const Renderer *renderer : renderers)
        bounds.Encapsulate(renderer->Bounds());
    return bounds;
}

Rect SceneExtensions::ToScreenRect(const Bounds &bounds, const Camera &camera) {
    const Vector3 min = bounds.Min(), max = bounds.Max();
    Vector2 lowest = Vector2::One * Math::Infinity, highest = -lowest;
    for (const Vector3 &corner : {min, max, Vector3(min.XY(), max.z), Vector3(max.x, min.y, max.z)}) {
        const Vector2 point = camera.WorldToScreenPoint(corner).XY();
        lowest = Math::Min(lowest, point);
        highest = Math::Max(highest, point);
    }
    return Rect::MinMax(lowest, highest);
}

Rect SceneExtensions::ScreenToViewport(const Rect &screenRect, const Camera &camera) {
    return Rect::MinMax(camera.ScreenToViewportPoint(screenRect.Min()).XY(),
                        camera.ScreenToViewportPoint(screenRect.Max()).XY());
}

// --- Animators ---

bool SceneExtensions::HasParameter(const Animator &animator, NameHash name, AnimatorParameterType type) {
    return std::ranges::any_of(animator.Parameters(), [&](const AnimatorParameter &parameter) {
        return parameter.hash == name && parameter.type == type;
    });
}

bool SceneExtensions::IsSettled(const Animator &animator, bool allowLoop) {
    for (int layer = 0; layer < animator.LayerCount(); ++layer) {
        const AnimatorStateInfo state = animator.CurrentState(layer);
        if (animator.IsInTransition(layer) || (!allowLoop && (state.loops || state.normalizedTime < 1)))
            return false;
    }
    return true;
}

}
