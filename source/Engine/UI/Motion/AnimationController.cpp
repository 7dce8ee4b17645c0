/*
 * Builds a clip player on first use and switches between its clips by parameter name.
 * AnimationComponent fills both the player and `states`, so other methods go through it before
 * they rely on either. A clip that is playing when the object is disabled is played again when it
 * is enabled.
 */
#include "Engine/UI/Motion/AnimationController.h"

#include "Foundation/Describe.h"

namespace Norvex {

ClipPlayer &AnimationController::AnimationComponent() {
    if (!player) {
        player = GetOrAddComponent<ClipPlayer>();
        for (const KeyedClip &clip : clips) {
            // An entry without a key or a clip gets no state, so Set ignores its parameter.
            if (!clip.key || !clip.value)
                continue;
            ClipState *state = player->AddClip(clip.value.Get(), clip.key->Name());
            state->SetSpeed(clip.speed);
            states[clip.key.Get()] = state;
        }
    }
    return *player;
}

const std::map<const AnimatorViewParameter *, Ref<ClipState>> &AnimationController::States() {
    AnimationComponent();
    return states;
}

void AnimationController::OnDestroyed() { Destroy(player); }

void AnimationController::Set(const AnimatorViewParameter &parameter) {
    const ClipState *state = AnimationComponent().State(parameter.Name());
    // Leaves currentClip alone too, so it still names the last clip that was started.
    if (!state || state->IsEnabled())
        return;
    currentClip = parameter.Name();
    if (player->IsPlaying())
        player->CrossFade(currentClip);
    else
        player->Play(currentClip);
}

void AnimationController::OnEnabled() {
    ComponentBehavior::OnEnabled();
    // The exchange clears the flag, so one disabling leads to one replay at most.
    if (std::exchange(playsWhenEnabled, false))
        AnimationComponent().Play(currentClip);
}

void AnimationController::OnDisabled() {
    // Tests `player` directly, since AnimationComponent would create one.
    playsWhenEnabled = !currentClip.empty() && player && player->IsPlaying();
    ComponentBehavior::OnDisabled();
}

void AnimationController::KeyedClip::Describe(TypeDescription<KeyedClip> type) {
    type.Fields<&KeyedClip::key, &KeyedClip::value, &KeyedClip::speed>();
}
void AnimationController::Describe(TypeDescription<AnimationController> type) {
    type.Base<ComponentBehavior>().Fields<&AnimationController::clips>();
}
DESCRIBED_TYPE(AnimationController, "Norvex.AnimationController")

}
