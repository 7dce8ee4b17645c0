#pragma once

#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Graphic.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Norvex {
class View;
}

// The tutorial on the first board of the second engine.
namespace Tarrowby {

// Shows a mark on a cell.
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
    // The cells whose blocks stay bright during a step. The last cell is the one to tap.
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
    // Uncovers the blocks of the current step. Skips steps whose cells are all empty, and ends the tutorial if no step
    // is left.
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

// Lets the chef speak during the tutorial.
class TutorialController final : public Component {
public:
    void StartTutorial();
    // Shows the chef's first words, once he has come in.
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
    // Keeps touches off the board while the chef speaks.
    Ref<Graphic> raycastBlocker;
    Ref<SceneObject> speechBubble, continueText, helpText, tapText, endText;
};

}
