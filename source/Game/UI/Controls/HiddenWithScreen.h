#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"

// Components that run something only while their screen is shown.
namespace Tarrowby {

// Hides its object as soon as the screen begins to hide. The engine's class of the same name hides it only at the end.
class DisableSelfOnHide final : public Norvex::BindableCanvasComponent {
public:
    void Bind() override { Host()->SetActive(true); }
    void Unbind() override { Host()->SetActive(false); }

    static void Describe(TypeDescription<DisableSelfOnHide> type);
};

class DisableAnimatorOnHide final : public Norvex::BindableCanvasComponent {
public:
    void Bind() override { animator->SetEnabled(true); }
    void Unbind() override {}
    void OnHideComplete() override { animator->SetEnabled(false); }

    static void Describe(TypeDescription<DisableAnimatorOnHide> type);

protected:
    void OnCreated() override;

private:
    Ref<Animator> animator;
};

// Plays the default clip of a ClipPlayer while this component is bound.
class AnimationPlayer final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { animationComponent->Play(); }
    void Unbind() override { animationComponent->Stop(); }

    static void Describe(TypeDescription<AnimationPlayer> type);

private:
    Ref<ClipPlayer> animationComponent;
};

}
