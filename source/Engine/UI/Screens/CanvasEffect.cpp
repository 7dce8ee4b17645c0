#include "Engine/UI/Screens/CanvasEffect.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

Routine CanvasEffect::Play(Action onEffectComplete, int32_t) {
    const auto player = GetOrAddComponent<ClipPlayer>();
    player->Play();
    while (player->IsPlaying() || !ProcessingComplete())
        co_await NextFrame();
    onEffectComplete();
    Destroy(Host());
}

void CanvasEffect::Describe(TypeDescription<CanvasEffect> type) { type.Base<CoreBehaviour>(); }
DESCRIBED_TYPE(CanvasEffect, "Norvex.CanvasEffect")

}
