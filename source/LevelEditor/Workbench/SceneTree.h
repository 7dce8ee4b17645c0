#pragma once

#include "Hostside/Scene/Transform.h"

#include <functional>

// Help with the objects below another one.
namespace LevelEditor::PexlarUtils {

// The children leave the parent at once, and end with the frame.
void DestroyChildren(Transform &parent);
void DestroyChildrenImmediate(Transform &parent);
void SetChildrenActive(Transform &parent, bool isActive);

// The first accepted object below the parent. A child comes before its own children.
Transform *PexlarFindTransformRecursive(const Transform &parent,
                                        const std::function<bool(const Transform &transform)> &accepts);
// Adds the parent and then all objects below it.
void CollectAllTransforms(Transform &parent, std::vector<Transform *> &list);

}
