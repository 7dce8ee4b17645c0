/*
 * Runs a guided first board with three separate components. BoardTileSelector puts a marker on a
 * cell. CellCutout goes through its sets of cells, lays a cutout over each block found there, and
 * moves to the next set when the required cell is clicked. TutorialController switches the chef's
 * texts and the touch blocker from step to step, partly by itself after a delay. The components
 * don't call each other here; they are joined through their handlers and events.
 */
#include "Game/Prototypes/FirstSteps.h"

#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "SecondEngine/Events/Handlers.h"

namespace Tarrowby {

using PuzzleGame::Handlers;

void BoardTileSelector::Describe(TypeDescription<BoardTileSelector> type) {
    type.Base<Component>().Fields<&BoardTileSelector::view, &BoardTileSelector::offset>().Mark(
        Handlers<&BoardTileSelector::Show, &BoardTileSelector::Hide>());
}
DESCRIBED_TYPE(BoardTileSelector, "BoardTileSelector")
void CellCutout::CutoutSet::Describe(TypeDescription<CutoutSet> type) { type.Fields<&CutoutSet::cells>(); }
void CellCutout::Describe(TypeDescription<CellCutout> type) {
    using Self = CellCutout;
    type.Base<Component>()
        .Fields<&Self::backgroundOverlay, &Self::boardController, &Self::parent, &Self::cutoutTemplate,
                &Self::cutoutSets, &Self::onCutoutClick, &Self::tutorialFinished>()
        .Mark(Handlers<&Self::OnBlocksCreated, &Self::OnRectTransformChanged, &Self::OnClick>());
}
DESCRIBED_TYPE(CellCutout, "CellCutout")
void TutorialController::Describe(TypeDescription<TutorialController> type) {
    using Self = TutorialController;
    type.Base<Component>()
        .Fields<&Self::chefRuloAnimator, &Self::chefRuloCanvas, &Self::ruloDelay, &Self::raycastBlocker,
                &Self::speechBubble, &Self::continueText, &Self::helpText, &Self::tapText, &Self::endText>()
        .Methods<&Self::TapToContinue>()
        .Mark(Handlers<&Self::StartTutorial, &Self::DelayForRuloEnter, &Self::TapToContinue, &Self::GoodJob,
                       &Self::EndTutorial>());
}
DESCRIBED_TYPE(TutorialController, "TutorialController")

// --- Tile marker ---

void BoardTileSelector::Show(const Vector3Int &position) {
    // The marker is made at the first Show and reused from then on. Without a view to copy, Show
    // does nothing.
    if (!viewInstance) {
        if (!view)
            return;
        viewInstance = Instantiate(view, GetTransform());
    }
    // The offset is added to the cell's whole coordinates: cell (2, 3, 0) with an offset of (0.5,
    // 0.5, 0) puts the marker at (2.5, 3.5, 0).
    viewInstance->SetLocalPosition(offset + Vector3(float(position.x), float(position.y), float(position.z)));
    viewInstance->Show();
}

void BoardTileSelector::Hide() {
    if (viewInstance)
        viewInstance->Hide();
}

// --- Cutouts ---

void CellCutout::OnBlocksCreated() { blocksCreated = true; }

void CellCutout::OnRectTransformChanged() {
    // Before the blocks exist no controller could be found, and every set would be skipped as
    // empty. That would end the tutorial at once, so layout changes are ignored until
    // OnBlocksCreated.
    if (!blocksCreated || finished)
        return;
    // The first change makes the cutouts. Later ones only lay them out again.
    if (cutouts.empty())
        CreateCutouts();
    LayOut();
}

void CellCutout::CreateCutouts() {
    // The loop returns while currentSet still points at the step being shown, so OnClick has to
    // advance it before calling again.
    for (; currentSet < cutoutSets.size(); ++currentSet) {
        requiredClick.reset();
        for (const Vector3Int &cell : cutoutSets[currentSet].cells) {
            PuzzleGame::BlockController *controller = boardController->TryGetBlockController(cell);
            if (!controller)
                continue;
            SceneObject *cutout = Instantiate(cutoutTemplate.Get(), parent.Get());
            cutouts.push_back({controller, cutout->GetComponent<RectTransform>()});
            // Each block found overwrites the last, so the final cell that has a block becomes the
            // one to click. If a set lists A, B and C, and C is empty, the player must click B.
            requiredClick = cell;
        }
        if (requiredClick)
            return;
    }
    // This is set before the event, so that a handler which changes the layout or passes on a
    // click can't start the ending again.
    finished = true;
    backgroundOverlay->SetActive(false);
    tutorialFinished.Invoke();
}

void CellCutout::LayOut() {
    for (const Cutout &cutout : cutouts) {
        // The list also keeps the entries of earlier steps, and their block or cutout may be gone
        // by now.
        if (!cutout.controller || !cutout.place)
            continue;
        cutout.place->SetPosition(cutout.controller->GetTransform()->Position());
        ScaleToRenderers(*cutout.controller, *cutout.place);
        cutout.place->SetAsFirstSibling();
    }
}

void CellCutout::ScaleToRenderers(const PuzzleGame::BlockController &controller, RectTransform &cutout) const {
    const Camera &camera = *Camera::Main();
    // Both sizes are measured in screen points, because the block lies in the world and the cutout
    // on a canvas.
    const auto sizeOnScreen = [&](const Vector3 &from, const Vector3 &to) {
        return camera.WorldToScreenPoint(to) - camera.WorldToScreenPoint(from);
    };
    const Bounds bounds = Norvex::SceneExtensions::GetRendererBounds(controller);
    const std::array<Vector3, 4> corners = cutout.WorldCorners();
    const Vector3 wanted = sizeOnScreen(bounds.Min(), bounds.Max()), present = sizeOnScreen(corners[0], corners[2]);
    // A rectangle without width or height can't be scaled to fit, and the division below would
    // fail. Its scale is left as it is.
    if (present.x == 0 || present.y == 0)
        return;
    const Vector3 scale = cutout.LocalScale();
    // The present scale is multiplied by the ratio of the sizes. A cutout 50 points wide over a
    // block of 100 goes from scale 1 to 2. At the next call the ratio is 1, so repeated layouts
    // don't make it grow.
    cutout.SetLocalScale({scale.x * wanted.x / present.x, scale.y * wanted.y / present.y, 1});
}

void CellCutout::OnClick(const Vector3Int &cell) {
    const Vector3Int clicked = cell;
    // While no cell is required the comparison with the empty optional also fails, so clicks
    // before the first step are refused. Once the tutorial has finished, clicks on any cell are
    // passed on.
    if (!finished && clicked != requiredClick)
        return;
    onCutoutClick.Invoke(clicked);
    // Tested again after the event: once finished, there is no step left to advance.
    if (finished)
        return;
    ++currentSet;
    CreateCutouts();
    LayOut();
}

// --- Tutorial steps ---

void TutorialController::Show(const Ref<SceneObject> &object, bool isShown) {
    if (object)
        object->SetActive(isShown);
}

void TutorialController::OnCreated() {
    // At the start the blocker lets touches through and only the help text is shown. The canvas
    // sorts by its own order until EndTutorial gives that up.
    raycastBlocker->SetRaycastTarget(false);
    for (const Ref<SceneObject> &hidden : {speechBubble, continueText, tapText})
        Show(hidden, false);
    Show(helpText, true);
    chefRuloCanvas->SetOverridesSorting(true);
}

Routine TutorialController::After(float seconds, void (TutorialController::*next)()) {
    co_await WaitForSeconds(seconds);
    (this->*next)();
}

// The first words wait for ruloDelay seconds, and GoodJob waits equally long before the end.
void TutorialController::StartTutorial() { StartRoutine(After(ruloDelay, &TutorialController::DelayForRuloEnter)); }

void TutorialController::DelayForRuloEnter() {
    // Touches are blocked from here until TapToContinue lifts the block again.
    raycastBlocker->SetRaycastTarget(true);
    Show(speechBubble, true);
    Show(continueText, true);
    chefRuloAnimator->SetTrigger("neutral_idle");
}

void TutorialController::TapToContinue() {
    raycastBlocker->SetRaycastTarget(false);
    Show(continueText, false);
    Show(helpText, false);
    Show(tapText, true);
    chefRuloAnimator->SetTrigger("neutral_idle");
}

void TutorialController::GoodJob() {
    // The speech bubble isn't in this list, so it stays as it is beside the end text.
    for (const Ref<SceneObject> &hidden : {continueText, helpText, tapText})
        Show(hidden, false);
    Show(endText, true);
    StartRoutine(After(ruloDelay, &TutorialController::EndTutorial));
}

void TutorialController::EndTutorial() {
    chefRuloCanvas->SetOverridesSorting(false);
    Host()->SetActive(false);
}

}
