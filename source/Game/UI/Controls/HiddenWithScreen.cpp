#include "Game/UI/Controls/HiddenWithScreen.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Doesn't wait for OnStart: a screen may be shown in the frame that makes it, before anything on it starts.
void DisableAnimatorOnHide::OnCreated() {
    BindableCanvasComponent::OnCreated();
    animator->SetEnabled(false);
}

void DisableSelfOnHide::Describe(TypeDescription<DisableSelfOnHide> type) {
    type.Base<Norvex::AbstractBindableComponent>();
}
void DisableAnimatorOnHide::Describe(TypeDescription<DisableAnimatorOnHide> type) {
    type.Base<Norvex::AbstractBindableComponent>().Fields<&DisableAnimatorOnHide::animator>();
}
void AnimationPlayer::Describe(TypeDescription<AnimationPlayer> type) {
    type.Base<Norvex::AbstractBindableComponent>().Fields<&AnimationPlayer::animationComponent>();
}

DESCRIBED_TYPE(DisableSelfOnHide, "Tarrowby.DisableSelfOnHide")
DESCRIBED_TYPE(DisableAnimatorOnHide, "Tarrowby.DisableAnimatorOnHide")
DESCRIBED_TYPE(AnimationPlayer, "Tarrowby.AnimationPlayer")

}
