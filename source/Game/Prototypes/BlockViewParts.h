#pragma once

#include "Engine/UI/Views/View.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "SecondEngine/Core/BlockViewComponent.h"

// Small parts of the views of blocks. A view serves one block after the other: these set it up for the next one.
namespace Tarrowby {

// What a block leaves behind with each hit: one view for each hit point that it still has.
class BreakViewSwitcher final : public PuzzleGame::BlockViewComponent {
public:
    struct BreakViewEntry {
        Ref<Norvex::View> viewPrototype;
        // How long it stays; 0 until it was shown.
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

// Lifts a picture to another layer and back.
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
