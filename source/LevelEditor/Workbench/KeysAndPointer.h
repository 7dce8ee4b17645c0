#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Window/KeyCode.h"

#include <span>

// What the user is doing with keyboard and mouse.
namespace LevelEditor::PexlarUtils {

bool GetAnyKeyStillDown(std::span<const KeyCode> keys);
// Whether somebody is typing a text, so that keys are not meant as commands.
bool HasInputFocus();
// How far the wheel was turned, reversed if the user's settings say so.
float GetScrollDelta(const Vector2 &scrollDelta, float divisor = 1);
// Finds what was pressed on a board that is shown as a picture, which boardCamera draws.
bool IsBoardHit(const PointerEvent &data, const Camera *boardCamera, BoxCollider::Hit &hitInfo);

}
