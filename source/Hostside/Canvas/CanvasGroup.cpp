/*
 * Tells observers when a group may have changed whether they can be used, and answers that
 * question for a component. Setters, changed fields and switching lead to Tell, while
 * AllowInteraction walks up the hierarchy afresh on each call. Alpha and the blocking of touches
 * notify nobody.
 */
#include "Hostside/Canvas/CanvasGroup.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

void CanvasGroup::Describe(TypeDescription<CanvasGroup> type) {
    type.Base<RectComponent>()
        .Fields<&CanvasGroup::alpha>()
        .Field<&CanvasGroup::isInteractable>("interactable")
        .Fields<&CanvasGroup::blocksRaycasts>()
        .Field<&CanvasGroup::ignoresParentGroups>("ignoreParentGroups");
}
DESCRIBED_TYPE(CanvasGroup, "Hostside.CanvasGroup")

void CanvasGroup::SetInteractable(bool is) {
    isInteractable = is;
    OnFieldsChanged();
}

void CanvasGroup::SetIgnoresParentGroups(bool does) {
    if (std::exchange(ignoresParentGroups, does) != does)
        Tell();
}

void CanvasGroup::OnSwitched() {
    // Canvases keep pointers to enabled groups in their scopes.
    CanvasLoop::Current().MarkHierarchy();
    wasInteractable = isInteractable;
    // A group that allows interaction and heeds its parents changes no answer by being switched.
    if (!isInteractable || ignoresParentGroups)
        Tell();
}

void CanvasGroup::OnFieldsChanged() {
    // Compares with the value last told, so setting the same value again notifies nobody.
    if (std::exchange(wasInteractable, isInteractable) != isInteractable)
        Tell();
}

// Inactive observers aren't notified, since they check the groups when they are enabled. The same goes for all
// observers below an object that is just becoming active.
void CanvasGroup::Tell() const {
    if (!Host()->IsActiveInHierarchy())
        return;
    // Without active children, the object's own components are enough to search.
    const bool isAlone = std::ranges::none_of(GetTransform()->Children(), &Transform::IsActiveAndEnabled);
    for (ICanvasGroupObserver *observer :
         isAlone ? GetComponents<ICanvasGroupObserver>() : GetComponentsInChildren<ICanvasGroupObserver>())
        Guarded([observer] { observer->OnCanvasGroupChanged(); });
}

bool CanvasGroup::AllowInteraction(const Component &component) {
    for (const Transform *level = component.GetTransform(); level; level = level->Parent()) {
        const CanvasGroup *group = level->GetComponent<CanvasGroup>();
        if (!group || !group->IsActiveAndEnabled())
            continue;
        // Checked before the parents are ignored, so such a group can still forbid interaction
        // itself.
        if (!group->isInteractable)
            return false;
        if (group->ignoresParentGroups)
            return true;
    }
    return true;
}

}
