#pragma once

#include "Hostside/Animation/Animator.h"

namespace Norvex {

// Sets the parameters of an animator. Does nothing while Animator() returns null.
class IAnimator {
public:
    virtual ~IAnimator() = default;

    virtual Hostside::Animator *Animator() const = 0;
    virtual AnimatorController *RuntimeAnimatorController() const;
    virtual void SetTrigger(NameHash name);
    virtual void ResetTrigger(NameHash name);
    virtual void SetInteger(NameHash name, int32_t value);
    virtual void SetFloat(NameHash name, float value);
    virtual void SetBool(NameHash name, bool value);
};

// A field for an animator, or for another component that provides one, such as an avatar that creates its animator
// later. Files name the object with either component: { "animator": "Avatar" }.
class AnimatorReference final : public IAnimator {
public:
    explicit AnimatorReference(Component *animator = nullptr) : animator(animator) {}

    // Whether a component is set. Animator() can be null even then.
    explicit operator bool() const { return bool(animator); }
    Hostside::Animator *Animator() const override;
    void SetRuntimeAnimatorController(AnimatorController *controller);

    static void Describe(TypeDescription<AnimatorReference> type);

private:
    Ref<Component> animator;
};

}
