/*
 * Moves one listener from target to target, and removes it on destruction.
 */
#include "Engine/UI/Binding/Observer.h"

namespace Norvex {

void Observer::SetTarget(Observable *newTarget) {
    // Stops listening first, so that setting the same target again doesn't register twice.
    if (target)
        target->RemoveListener(Delegate(this, &Observer::UpdateFromTarget));
    target = newTarget;
    if (!newTarget)
        return;
    newTarget->AddListener(Delegate(this, &Observer::UpdateFromTarget));
    UpdateFromTarget(*newTarget);
}

void Observer::OnDestroyed() {
    CoreBehaviour::OnDestroyed();
    if (target)
        target->RemoveListener(Delegate(this, &Observer::UpdateFromTarget));
}

}
