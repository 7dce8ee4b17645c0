#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Renderer.h"

#include <span>

// Functions that place one object over another, on a canvas or in the world.
namespace Norvex::UIExtensions {

// The first Constrain below divides sizes by the length of the scale vector, which is 1.732 for a scale of 1. This
// factor makes up for it, and adds a margin of 1 %.
inline constexpr float EnlargementFactor = 1.75f;

// Returns the bounds of all renderers together. The first renderer counts even if it is inactive. Without renderers,
// the size is 0, at the origin.
Bounds GetCompositeBounds(std::span<const Ref<Renderer>> renderers, bool includeInactive);
Bounds GetCompositeActiveBounds(std::span<const Ref<Renderer>> renderers);
Rect GetScreenRect(const Bounds &bounds, const Camera &camera);

// Gives the follower the pivot, position and size of the leader, with the size multiplied by enlargement.
void Constrain(RectTransform &follower, const RectTransform &leader, float enlargement = 1);
// Makes the follower cover these pixels of the screen.
void Constrain(RectTransform &follower, const Rect &leader, const Camera &camera);
// Makes an orthographic camera show exactly this area.
void Constrain(Camera &follower, const Bounds &bounds);
void Constrain(Camera &follower, std::span<const Ref<Renderer>> leader);

}
