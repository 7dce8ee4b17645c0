#pragma once

#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Graphic.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Norvex {
class View;
}

// How a first board that plays on shows what to do.
namespace Tarrowby {

// A mark on a cell.
class BoardTileSelector final : public Component {
public:
    void Show(const Vector3Int &position);
    void Hide();

    static void Describe(TypeDescription<BoardTileSelector> type);

private:
    Ref<Norvex::View> view;
    Vector3 offset;
    Ref<Norvex::View> viewInstance;
};

// Darkens everything but some blocks, and lets only the right cell be tapped, step by step.
class CellCutout final : public Component {
public:
    // Those that the blocks of a step stand on. The last one is to be tapped.
    struct CutoutSet {
        std::vector<Vector3Int> cells;

        static void Describe(TypeDescription<CutoutSet> type);
    };

    PuzzleGame::OrderedEvent<Vector3Int> onCutoutClick;
    PuzzleGame::OrderedEvent<> tutorialFinished;

    void OnBlocksCreated();
    void OnRectTransformChanged();
    void OnClick(const Vector3Int &cell);

    static void Describe(TypeDescription<CellCutout> type);

private:
    // Of the current step, or of the next one that has any blocks. The last one ends it.
    void CreateCutouts();
    void LayOut();
    void ScaleToRenderers(const PuzzleGame::BlockController &controller, RectTransform &cutout) const;

    Ref<SceneObject> backgroundOverlay;
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<RectTransform> parent;
    Ref<SceneObject> cutoutTemplate;
    std::vector<CutoutSet> cutoutSets;

    struct Cutout {
        Ref<PuzzleGame::BlockController> controller;
        Ref<RectTransform> place;
    };

    bool blocksCreated = false;
    std::vector<Cutout> cutouts;
    size_t currentSet = 0;
    bool finished = false;
    std::optional<Vector3Int> requiredClick;
};

// What the chef says meanwhile.
class TutorialController final : public Component {
public:
    void StartTutorial();
    // He is there.
    void DelayForRuloEnter();
    void TapToContinue();
    void GoodJob();
    void EndTutorial();

    static void Describe(TypeDescription<TutorialController> type);

protected:
    void OnCreated() override;

private:
    Routine After(float seconds, void (TutorialController::*next)());
    static void Show(const Ref<SceneObject> &object, bool isShown);

    Ref<Animator> chefRuloAnimator;
    Ref<Canvas> chefRuloCanvas;
    // In seconds.
    float ruloDelay = 0;
    // Keeps touches off the board while he speaks.
    Ref<Graphic> raycastBlocker;
    Ref<SceneObject> speechBubble, continueText, helpText, tapText, endText;
};

}
