/*
 * Forwards parameter changes to an animator that is looked up again at each call. An animator that
 * appears or changes later is therefore found without further setup. Changes made while there is
 * none are dropped, not stored for later.
 */
#include "Engine/UI/Views/AnimatorReference.h"

#include "Foundation/Describe.h"

namespace Norvex {

AnimatorController *IAnimator::RuntimeAnimatorController() const {
    const Hostside::Animator *animator = Animator();
    return animator ? animator->Controller() : nullptr;
}

void IAnimator::SetTrigger(NameHash name) {
    if (Hostside::Animator *animator = Animator())
        animator->SetTrigger(name);
}

void IAnimator::ResetTrigger(NameHash name) {
    if (Hostside::Animator *animator = Animator())
        animator->ResetTrigger(name);
}

void IAnimator::SetInteger(NameHash name, int32_t value) {
    if (Hostside::Animator *animator = Animator())
        animator->SetInteger(name, value);
}

void IAnimator::SetFloat(NameHash name, float value) {
    if (Hostside::Animator *animator = Animator())
        animator->SetFloat(name, value);
}

void IAnimator::SetBool(NameHash name, bool value) {
    if (Hostside::Animator *animator = Animator())
        animator->SetBool(name, value);
}

Hostside::Animator *AnimatorReference::Animator() const {
    if (!animator)
        return nullptr;
    // The order of the lookups matters: first the component as an animator, then as a provider,
    // then a provider found through it, and a plain animator last.
    if (auto *itself = dynamic_cast<Hostside::Animator *>(animator.Get()))
        return itself;
    const auto *owner = dynamic_cast<const IAnimator *>(animator.Get());
    if (!owner)
        owner = animator->GetComponent<IAnimator>();
    // A provider's answer is final. If it returns null because its animator doesn't exist yet, no
    // other animator is taken instead.
    return owner ? owner->Animator() : animator->GetComponent<Hostside::Animator>();
}

void AnimatorReference::SetRuntimeAnimatorController(AnimatorController *controller) {
    if (Hostside::Animator *found = Animator())
        found->SetController(controller);
}

void AnimatorReference::Describe(TypeDescription<AnimatorReference> type) {
    type.Fields<&AnimatorReference::animator>();
}

}
