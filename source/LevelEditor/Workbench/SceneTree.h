#pragma once

#include "Hostside/Scene/Transform.h"

#include <functional>

// Help with the objects below another one.
namespace LevelEditor::PexlarUtils {

// They are gone from the parent at once, and end with the frame.
void DestroyChildren(Transform &parent);
void DestroyChildrenImmediate(Transform &parent);
void SetChildrenActive(Transform &parent, bool isActive);

// The first that is accepted, of all below it; a child comes before those inside it.
Transform *PexlarFindTransformRecursive(const Transform &parent,
                                        const std::function<bool(const Transform &transform)> &accepts);
// Itself and all below it, in that order.
void CollectAllTransforms(Transform &parent, std::vector<Transform *> &list);

}
