#pragma once

#include "SecondEngine/Presentation/BoardController.h"

#include "Engine/UI/Views/View.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// Leaves something behind where a block breaks: it outlasts the view of the block, beside which it stands.
class BreakViewBridge : public Component {
public:
    const Ref<Norvex::View> &EffectView() const { return effectView; }
    virtual void ShowBreakBlockView() { ShowBreakBlockView(effectView); }
    void ShowBreakBlockView(const Ref<Norvex::View> &prototype);

    static void Describe(TypeDescription<BreakViewBridge> type);

private:
    Ref<Norvex::View> effectView;
};

// Another view for blocks that have a trait.
class SwitchedBreakViewBridge final : public BreakViewBridge {
public:
    using BreakViewBridge::ShowBreakBlockView;
    void ShowBreakBlockView() override;

    static void Describe(TypeDescription<SwitchedBreakViewBridge> type);

private:
    Ref<Norvex::View> alternativeEffectView;
    Ref<PuzzleGame::BlockController> blockController;
    Ref<PuzzleGame::Trait> switchTrait;
};

class SoundBridge final : public Component {
public:
    void PlaySound();

    static void Describe(TypeDescription<SoundBridge> type);

private:
    Ref<Norvex::SoundDefinition> sound;
};

}
