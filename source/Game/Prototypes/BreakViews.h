#pragma once

#include "SecondEngine/Presentation/BoardController.h"

#include "Engine/UI/Views/View.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// Leaves a view behind where a block breaks. The view isn't a part of the block's own view, so it outlasts that.
class BreakViewBridge : public Component {
public:
    const Ref<Norvex::View> &EffectView() const { return effectView; }
    virtual void ShowBreakBlockView() { ShowBreakBlockView(effectView); }
    void ShowBreakBlockView(const Ref<Norvex::View> &prototype);

    static void Describe(TypeDescription<BreakViewBridge> type);

private:
    Ref<Norvex::View> effectView;
};

// Shows alternativeEffectView instead for blocks that have switchTrait.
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
