#pragma once

#include "Hostside/Scene/Transform.h"

#include <functional>

// Functions for all objects below a given one in the scene.
namespace LevelEditor::PexlarUtils {

// The children leave the parent at once, and are destroyed at the end of the frame.
void DestroyChildren(Transform &parent);
void DestroyChildrenImmediate(Transform &parent);
void SetChildrenActive(Transform &parent, bool isActive);

// The first accepted object below the parent. A child comes before its own children.
Transform *PexlarFindTransformRecursive(const Transform &parent,
                                        const std::function<bool(const Transform &transform)> &accepts);
// Adds the parent and then all objects below it.
void CollectAllTransforms(Transform &parent, std::vector<Transform *> &list);

}
