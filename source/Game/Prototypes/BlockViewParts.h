#pragma once

#include "Engine/UI/Views/View.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "SecondEngine/Core/BlockViewComponent.h"

// Small parts of the views of blocks. A view is reused for one block after the other, and these parts set it up for the
// next one.
namespace Tarrowby {

// After each hit on a block, shows one of breakViews: the first if 1 hit point is left, the second if 2 are left, and
// so on.
class BreakViewSwitcher final : public PuzzleGame::BlockViewComponent {
public:
    struct BreakViewEntry {
        Ref<Norvex::View> viewPrototype;
        // In seconds; 0 keeps the view until its own animation is over.
        float durationSec = 0;

        static void Describe(TypeDescription<BreakViewEntry> type);
    };

    void InitialSetup(const PuzzleGame::Block &block) override;
    void Set(int32_t index) { Set(index, true); }
    void Set(int32_t index, bool show);
    void Next();
    void ShowBreakBlockView();
    void Dispose();

    static void Describe(TypeDescription<BreakViewSwitcher> type);

private:
    void Show(const BreakViewEntry &entry);
    Routine DisposeAfter(float seconds);

    std::vector<BreakViewEntry> breakViews;
    Ref<PuzzleGame::Trait> hitPointsTrait;
    int32_t currentIndex = -1;
    Ref<Norvex::View> view;
    Routine disposeRoutine;
};

class ResetSprite final : public PuzzleGame::BlockViewComponent {
public:
    void InitialSetup(const PuzzleGame::Block &) override { rend->SetSprite(nullptr); }

    static void Describe(TypeDescription<ResetSprite> type);

private:
    Ref<SpriteRenderer> rend;
};

class SetComponentEnabled final : public PuzzleGame::BlockViewComponent {
public:
    void InitialSetup(const PuzzleGame::Block &block) override;

    static void Describe(TypeDescription<SetComponentEnabled> type);

private:
    Ref<Component> target;
    bool isEnabled = false;
};

class SetSceneObjectActive final : public PuzzleGame::BlockViewComponent {
public:
    void InitialSetup(const PuzzleGame::Block &block) override;

    static void Describe(TypeDescription<SetSceneObjectActive> type);

private:
    Ref<SceneObject> target;
    bool active = false;
};

// Moves a picture to another sorting layer and back.
class SortingLayerToggle final : public PuzzleGame::BlockViewComponent {
public:
    void InitialSetup(const PuzzleGame::Block &block) override;
    void OnToggle();

    static void Describe(TypeDescription<SortingLayerToggle> type);

protected:
    void OnCreated() override { originalLayer = rend->SortingLayer(); }

private:
    Ref<Renderer> rend;
    SortingLayerNumber sortingLayer;
    int originalLayer = 0;
};

}
