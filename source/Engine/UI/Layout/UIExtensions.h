#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Renderer.h"

#include <span>

// Lays one thing over another, on a canvas or in the world.
namespace Norvex::UIExtensions {

// Against the length of an even scale, which is 1.732 times one of its parts, this leaves a margin of 1 %.
inline constexpr float EnlargementFactor = 1.75f;

// The first renderer always counts. Without any there is no size, at the origin.
Bounds GetCompositeBounds(std::span<const Ref<Renderer>> renderers, bool includeInactive);
Bounds GetCompositeActiveBounds(std::span<const Ref<Renderer>> renderers);
Rect GetScreenRect(const Bounds &bounds, const Camera &camera);

// The follower gets the pivot, the place and the size of the leader, or so many times that size.
void Constrain(RectTransform &follower, const RectTransform &leader, float enlargement = 1);
// It covers these pixels of the screen.
void Constrain(RectTransform &follower, const Rect &leader, const Camera &camera);
// An orthographic camera shows just this much.
void Constrain(Camera &follower, const Bounds &bounds);
void Constrain(Camera &follower, std::span<const Ref<Renderer>> leader);

}
