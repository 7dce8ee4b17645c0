/*
 * Answers questions about keys, wheel and pointer from the current input, and keeps no state. The
 * longest path turns a pointer position into a point on a picture, then into a ray from the camera
 * that draws it, and tests that ray against box colliders.
 */
#include "LevelEditor/Workbench/KeysAndPointer.h"

#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include <algorithm>
#include <cmath>

namespace LevelEditor::PexlarUtils {

using Hostside::Input;

// False for an empty list.
bool GetAnyKeyStillDown(std::span<const KeyCode> keys) { return std::ranges::any_of(keys, &Input::IsHeld); }

bool HasInputFocus() {
    const EventSystem *const events = EventSystem::Current();
    const SceneObject *const selected = events ? events->SelectedObject() : nullptr;
    return selected && selected->GetComponent<TextField>();
}

// With the flip on, a y of 3 and a divisor of 2 give -1.5. The divisor must not be 0.
float GetScrollDelta(const Vector2 &scrollDelta, float divisor) {
    return (UserSettingsDefinition::Instance().mouseScrollFlip ? -scrollDelta.y : scrollDelta.y) / divisor;
}

bool IsBoardHit(const PointerEvent &data, const Camera *boardCamera, BoxCollider::Hit &hitInfo) {
    const SceneObject *const pressed = data.pressHit.object.Get();
    const auto *const picture = pressed ? dynamic_cast<const RectTransform *>(pressed->GetTransform()) : nullptr;
    if (!boardCamera || !picture)
        return false;
    const std::optional<Vector2> local = picture->ScreenToLocal(data.position, nullptr);
    const Vector2 size = picture->Rect().Size();
    // An empty picture would lead to a division by zero below.
    if (!local || size.x <= 0 || size.y <= 0)
        return false;
    // The picture's pivot is its centre, so half the size is added.
    const Vector2 viewport((local->x + std::trunc(size.x / 2)) / size.x, (local->y + std::trunc(size.y / 2)) / size.y);
    // In a picture of 200 by 100, the local point (50, -25) has become (0.75, 0.25) here.
    const std::optional<BoxCollider::Hit> hit = BoxCollider::Raycast(boardCamera->ViewportPointToRay(viewport));
    // Without a hit, the caller's hitInfo stays unchanged.
    if (hit)
        hitInfo = *hit;
    return hit.has_value();
}

}
