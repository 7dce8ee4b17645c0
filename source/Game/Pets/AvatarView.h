/*
 * Wraps a companion's scene object, so that other code can drive its animation through the
 * IAnimator interface. The five parameter calls go through the private template Tell, which drops
 * them if there is no animator or its object is inactive. A dropped call is not kept for later.
 */
#pragma once

#include "Game/Player/Avatars/AvatarDefinition.h"

#include "Engine/UI/Views/AnimatorReference.h"
#include "Engine/UI/Views/View.h"

namespace Norvex {
class RenderToSpriteBase;
}

namespace Tarrowby {

// A companion as the player sees it. Calls to its animator are ignored while the animator's object is inactive.
class AvatarView : public Norvex::View, public Norvex::IAnimator {
public:
    AvatarDefinition *Avatar() const { return avatar.Get(); }
    Transform *Root() const { return root.Get(); }

    Hostside::Animator *Animator() const override { return animator.Get(); }
    // Doesn't go through Tell: it needs an animator that isn't null, and it reaches the animator
    // even while its object is inactive.
    void SetRuntimeAnimatorController(AnimatorController *controller) { animator->SetController(controller); }
    // Draws the companion on a canvas, framed by its SubjectRenderBounds.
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
    // Calls the given Animator method with the arguments, which are passed by value, as suits the
    // hashes and plain numbers used here.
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
