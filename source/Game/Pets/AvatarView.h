#pragma once

#include "Game/Player/Avatars/AvatarDefinition.h"

#include "Engine/UI/Views/View.h"
#include "Hostside/Animation/Animator.h"

namespace Norvex {
class RenderToSpriteBase;
}

namespace Tarrowby {

// Passes what it is told on to an animator. While the animator's object is inactive, that is dropped.
class IAnimator {
public:
    virtual ~IAnimator() = default;

    virtual Hostside::Animator *Animator() const = 0;
    virtual AnimatorController *RuntimeAnimatorController() const = 0;
    virtual void SetRuntimeAnimatorController(AnimatorController *controller) = 0;
    virtual void SetTrigger(NameHash parameter) = 0;
    virtual void ResetTrigger(NameHash parameter) = 0;
    virtual void SetInteger(NameHash parameter, int32_t value) = 0;
    virtual void SetFloat(NameHash parameter, float value) = 0;
    virtual void SetBool(NameHash parameter, bool value) = 0;
};

// A companion as the player sees it.
class AvatarView : public Norvex::View, public IAnimator {
public:
    AvatarDefinition *Avatar() const { return avatar.Get(); }
    Transform *Root() const { return root.Get(); }

    Hostside::Animator *Animator() const override { return animator.Get(); }
    AnimatorController *RuntimeAnimatorController() const override { return animator->Controller(); }
    void SetRuntimeAnimatorController(AnimatorController *controller) override { animator->SetController(controller); }
    // On a canvas. It is framed by the SubjectRenderBounds beside it.
    void DrawInto(Norvex::RenderToSpriteBase &renderer);

    void SetTrigger(NameHash parameter) override { Tell(&Hostside::Animator::SetTrigger, parameter); }
    void ResetTrigger(NameHash parameter) override { Tell(&Hostside::Animator::ResetTrigger, parameter); }
    void SetInteger(NameHash parameter, int32_t value) override {
        Tell(&Hostside::Animator::SetInteger, parameter, value);
    }
    void SetFloat(NameHash parameter, float value) override { Tell(&Hostside::Animator::SetFloat, parameter, value); }
    void SetBool(NameHash parameter, bool value) override { Tell(&Hostside::Animator::SetBool, parameter, value); }

    static void Describe(TypeDescription<AvatarView> type);

private:
    template <typename Method, typename... Arguments>
    void Tell(Method method, Arguments... arguments) {
        if (animator && animator->Host()->IsActiveSelf())
            (animator.Get()->*method)(arguments...);
    }

    Ref<AvatarDefinition> avatar;
    Ref<Transform> root;
    Ref<Hostside::Animator> animator;
};

}
