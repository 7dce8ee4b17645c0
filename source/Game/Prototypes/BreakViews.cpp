/*
 * Plays a view or a sound when a block breaks. BreakViewBridge copies a view and hangs the copy
 * higher in the scene, and SwitchedBreakViewBridge only chooses which view is copied. SoundBridge
 * stands apart from them and passes its sound to the sound service.
 */
#include "Game/Prototypes/BreakViews.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "SecondEngine/Events/Handlers.h"

namespace Tarrowby {

using PuzzleGame::Handlers;

void BreakViewBridge::Describe(TypeDescription<BreakViewBridge> type) {
    // ShowBreakBlockView is overloaded, so each cast picks one form. The form without arguments is
    // virtual, and a call through its pointer reaches the override, so SwitchedBreakViewBridge has
    // no handlers of its own to describe.
    static constexpr auto show = static_cast<void (BreakViewBridge::*)()>(&BreakViewBridge::ShowBreakBlockView);
    static constexpr auto showOther =
        static_cast<void (BreakViewBridge::*)(const Ref<Norvex::View> &)>(&BreakViewBridge::ShowBreakBlockView);
    type.Base<Component>()
        .Fields<&BreakViewBridge::effectView>()
        .Method<show>("ShowBreakBlockView")
        .Mark(Handlers<showOther, show>());
}
DESCRIBED_TYPE(BreakViewBridge, "Tarrowby.BreakViewBridge")
void SwitchedBreakViewBridge::Describe(TypeDescription<SwitchedBreakViewBridge> type) {
    type.Base<BreakViewBridge>()
        .Fields<&SwitchedBreakViewBridge::alternativeEffectView, &SwitchedBreakViewBridge::blockController,
                &SwitchedBreakViewBridge::switchTrait>();
}
DESCRIBED_TYPE(SwitchedBreakViewBridge, "Tarrowby.SwitchedBreakViewBridge")
void SoundBridge::Describe(TypeDescription<SoundBridge> type) {
    type.Base<Component>().Fields<&SoundBridge::sound>().Methods<&SoundBridge::PlaySound>().Mark(
        Handlers<&SoundBridge::PlaySound>());
}
DESCRIBED_TYPE(SoundBridge, "Tarrowby.SoundBridge")

void BreakViewBridge::ShowBreakBlockView(const Ref<Norvex::View> &prototype) {
    if (!prototype)
        return;
    Transform &place = *GetTransform();
    Norvex::View *shown = Instantiate(prototype, &place);
    // The copy is made under this transform and then moved up to the parent of its parent. If
    // there aren't two levels above, it stays where it was made.
    if (Transform *parent = place.Parent(); parent && parent->Parent())
        shown->GetTransform()->SetParent(parent->Parent());
    shown->ShowOnce();
}

void SwitchedBreakViewBridge::ShowBreakBlockView() {
    // Without a controller the block is empty. It then fails the test below, and the usual view is
    // shown.
    const PuzzleGame::Block block = blockController ? blockController->Block() : PuzzleGame::Block();
    ShowBreakBlockView(block && block.GetTraitBool(switchTrait) ? alternativeEffectView : EffectView());
}

void SoundBridge::PlaySound() {
    // The sound is optional: without a service or a sound definition nothing is played.
    if (const Norvex::ServiceRef<Norvex::SoundService> sounds; sounds && sound)
        sounds->PlaySound(sound.Get(), 0.5f);
}

}
