/*
 * Destroys, switches, searches and lists the objects below a transform. The two destroying
 * functions differ in timing, and each walks the children from the last to the first. The search
 * and the listing recurse, visiting an object before its children.
 */
#include "LevelEditor/Workbench/SceneTree.h"

#include "Hostside/Scene/SceneObject.h"

namespace LevelEditor::PexlarUtils {

void DestroyChildren(Transform &parent) {
    while (parent.ChildCount() > 0) {
        Transform *const child = parent.Child(parent.ChildCount() - 1);
        Destroy(child->Host());
        // Destroy takes effect later, so this is what lowers the child count. Without it the loop
        // would not end.
        child->SetParent(nullptr, false);
    }
}

void DestroyChildrenImmediate(Transform &parent) {
    // Counting down keeps the remaining indexes valid while children vanish.
    for (int child = parent.ChildCount() - 1; child >= 0; --child)
        DestroyImmediate(parent.Child(child)->Host());
}

void SetChildrenActive(Transform &parent, bool isActive) {
    // Counts the children each time, as objects that become active may add others.
    for (int child = 0; child < parent.ChildCount(); ++child)
        parent.Child(child)->Host()->SetActive(isActive);
}

// The parent itself is not tested. A whole branch is searched before the next sibling, so a deep
// match in the first child wins over the second child.
Transform *PexlarFindTransformRecursive(const Transform &parent,
                                        const std::function<bool(const Transform &transform)> &accepts) {
    for (Transform *child : parent.Children()) {
        if (accepts(*child))
            return child;
        if (Transform *const found = PexlarFindTransformRecursive(*child, accepts))
            return found;
    }
    return nullptr;
}

void CollectAllTransforms(Transform &parent, std::vector<Transform *> &list) {
    list.push_back(&parent);
    for (Transform *child : parent.Children())
        CollectAllTransforms(*child, list);
}

}
