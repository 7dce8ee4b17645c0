#pragma once

#include "Hostside/Animation/Animator.h"

namespace Norvex {

// Has an animator, or knows where one is, and sets its parameters. While there is none, nothing happens.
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

// A field for an animator that may lie behind another component, such as an avatar that makes its own later. Files name
// the object that has either: { "animator": "Avatar" }.
class AnimatorReference final : public IAnimator {
public:
    explicit AnimatorReference(Component *animator = nullptr) : animator(animator) {}

    // Whether it names anything.
    explicit operator bool() const { return bool(animator); }
    Hostside::Animator *Animator() const override;
    void SetRuntimeAnimatorController(AnimatorController *controller);

    static void Describe(TypeDescription<AnimatorReference> type);

private:
    Ref<Component> animator;
};

}
