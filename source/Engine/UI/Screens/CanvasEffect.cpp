/*
 * Starts the clip, then checks once per frame until it has stopped and ProcessingComplete agrees.
 */
#include "Engine/UI/Screens/CanvasEffect.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

Routine CanvasEffect::Play(Action onEffectComplete, int32_t) {
    GetOrAddComponent<ClipPlayer>()->Play();
    co_await PlayToEnd(onEffectComplete);
}

Routine CanvasEffect::PlayToEnd(Action onEffectComplete) {
    const auto player = GetOrAddComponent<ClipPlayer>();
    while (player->IsPlaying() || !ProcessingComplete())
        co_await NextFrame();
    // The callback comes before Destroy, so it runs while the effect and its object still exist.
    onEffectComplete();
    Destroy(Host());
}

void CanvasEffect::Describe(TypeDescription<CanvasEffect> type) { type.Base<CoreBehaviour>(); }
DESCRIBED_TYPE(CanvasEffect, "Norvex.CanvasEffect")

}
