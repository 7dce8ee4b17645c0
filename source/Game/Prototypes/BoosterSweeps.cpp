/*
 * Shows boosters crossing a board of the second engine, in two ways. A BoosterSweepView makes a
 * view under its own transform and then moves that transform along the line that the subclass
 * gives in WayOver. The bridges ask an effector definition for a finished effector instead, and
 * hand it to BoosterViewBridge::Show, which places it under the board and disposes of it
 * afterwards. In both ways Apply is the entry, and it reads only the first of the cells, so the
 * list must not be empty.
 */
#include "Game/Prototypes/BoosterSweeps.h"

#include "Foundation/Describe.h"
#include "Game/Boosters/BoosterViews.h"
#include "Hostside/Scene/Instantiate.h"
#include "MatchGame/Presentation/Views/EffectorController.h"
#include "SecondEngine/Events/Handlers.h"

namespace Tarrowby {

using PuzzleGame::BoardSimulator;
using PuzzleGame::BreakerPattern;
using PuzzleGame::Handlers;
using Cells = std::vector<Vector3Int>;

void BoosterSweepView::Describe(TypeDescription<BoosterSweepView> type) {
    // The type is abstract because WayOver is pure virtual. The fields and the Apply handler are
    // described once here, and the two subclasses name only their base.
    type.Base<Component>()
        .Abstract()
        .Fields<&BoosterSweepView::boardController, &BoosterSweepView::viewTemplate>()
        .Mark(Handlers<&BoosterSweepView::Apply>());
}
DESCRIBED_TYPE(BoosterSweepView, "Tarrowby.BoosterSweepView")
void PastryBagView::Describe(TypeDescription<PastryBagView> type) { type.Base<BoosterSweepView>(); }
DESCRIBED_TYPE(PastryBagView, "Tarrowby.PastryBagView")
void RollingPinView::Describe(TypeDescription<RollingPinView> type) { type.Base<BoosterSweepView>(); }
DESCRIBED_TYPE(RollingPinView, "Tarrowby.RollingPinView")
void BoosterViewBridge::Describe(TypeDescription<BoosterViewBridge> type) {
    type.Base<Component>().Abstract().Fields<&BoosterViewBridge::boardView, &BoosterViewBridge::effectViewLocalScale>();
}
DESCRIBED_TYPE(BoosterViewBridge, "Tarrowby.BoosterViewBridge")
void PastryBagViewBridge::Describe(TypeDescription<PastryBagViewBridge> type) {
    using Self = PastryBagViewBridge;
    type.Base<BoosterViewBridge>()
        .Fields<&Self::boardController, &Self::pastryBagEffectorControllerDefinition, &Self::skipMaxYTrait>()
        .Mark(Handlers<&Self::Apply>());
}
DESCRIBED_TYPE(PastryBagViewBridge, "Tarrowby.PastryBagViewBridge")
void RollingPinViewBridge::Describe(TypeDescription<RollingPinViewBridge> type) {
    using Self = RollingPinViewBridge;
    type.Base<BoosterViewBridge>().Fields<&Self::boardController, &Self::rollingPinEffectorControllerDefinition>().Mark(
        Handlers<&Self::Apply>());
}
DESCRIBED_TYPE(RollingPinViewBridge, "Tarrowby.RollingPinViewBridge")
void SpoonBoosterViewBridge::Describe(TypeDescription<SpoonBoosterViewBridge> type) {
    using Self = SpoonBoosterViewBridge;
    type.Base<BoosterViewBridge>()
        .Fields<&Self::startPosition, &Self::woodenSpoonEffectorControllerDefinition>()
        .Methods<&Self::OnSpoonHitBlock>()
        .Mark(Handlers<&Self::Apply>());
}
DESCRIBED_TYPE(SpoonBoosterViewBridge, "Tarrowby.SpoonBoosterViewBridge")

// --- Sweeps ---

void BoosterSweepView::Apply(const Cells &cells, const Ref<BreakerPattern> &pattern) {
    // The wait comes from stage 0 of the pattern. Without a pattern the sweep starts at once.
    const float delay = pattern ? pattern->PreStageDelay(0).ToFloat() : 0;
    // The view is made before the delay, but Sweep shows it only after the delay. It is a child of
    // this transform, so it travels along when Sweep moves the transform.
    StartRoutine(Sweep(cells.front(), delay, Instantiate(viewTemplate, GetTransform())));
}

Routine BoosterSweepView::Sweep(Vector3Int cell, float delay, Ref<Norvex::AnimatorView> view) {
    if (delay > 0)
        co_await WaitForSeconds(delay);
    // The way is worked out and the start position set before Show, so that the view doesn't
    // appear where the previous sweep ended.
    const Way way = WayOver(cell);
    GetTransform()->SetLocalPosition(way.from);
    view->Show();
    tween.Initialize(*GetTransform(), 1, way.to);
    co_await tween.RunAndWait();
    // The view may have been destroyed while the tween ran, so it is tested again after the wait.
    if (view)
        Destroy(view->Host());
}

BoosterSweepView::Way PastryBagView::WayOver(const Vector3Int &cell) const {
    // The half puts the line in the middle of the column. For a cell with x 3 the way runs from
    // (3.5, -1, z) up to (3.5, 9, z), whatever the y of the cell.
    const float x = float(cell.x) + 0.5f, z = float(cell.z);
    return {{x, -1, z}, {x, MAX_HEIGHT, z}};
}

BoosterSweepView::Way RollingPinView::WayOver(const Vector3Int &cell) const {
    // The same as for the pastry bag, but along a row: a cell with y 4 gives a way from (-1, 4.5,
    // z) to (9, 4.5, z).
    const float y = float(cell.y) + 0.5f, z = float(cell.z);
    return {{-1, y, z}, {MAX_WIDTH, y, z}};
}

// --- Boosters as on the usual boards ---

void BoosterViewBridge::Show(const std::shared_ptr<MatchGame::EffectorController> &effector) const {
    // An effector without a view has nothing to place, so the call is dropped without a word.
    if (!effector || !effector->View())
        return;
    Transform &place = *effector->View()->GetTransform();
    // The view's position is in the space of the board.
    place.SetParent(boardView.Get(), false);
    place.SetLocalScale(effectViewLocalScale);
    // The lambda holds a shared pointer to the effector, which keeps it alive until the callback
    // has run and disposed of it.
    effector->Show(Action(effector->View(), [effector] { effector->Dispose(); }));
}

int32_t PastryBagViewBridge::TopOf(const Vector3Int &cell) const {
    const BoardSimulator &board = boardController->Simulator();
    const PuzzleGame::BoardSpace::Bounds &bounds = board.BoardSpace().BoardBounds();
    // The upper bound is exclusive, so the search starts one below it and goes down. With bounds
    // from 0 to 9 and the skipped trait on the cells at 8 and 7, it passes both and returns 6, if
    // there is a tile. If nothing fits, the result is -1.
    for (int32_t y = bounds.max.y - 1; y >= bounds.min.y; --y) {
        const Vector3Int candidate(cell.x, y, cell.z);
        if (board.TileExists(candidate) && !board.IsCellTraitBool(candidate, skipMaxYTrait))
            return y;
    }
    return bounds.min.y - 1;
}

void PastryBagViewBridge::Apply(const Cells &cells, const Ref<BreakerPattern> &) {
    const Vector3Int &cell = cells.front();
    const int32_t top = TopOf(cell);
    // If the highest cell in reach lies below the chosen one, no view is made. Otherwise the
    // length counts both ends: from y 2 to a top of 6 it is 5 cells.
    if (top >= cell.y)
        Show(pastryBagEffectorControllerDefinition->CreateEffectorViewNoBoardController(
            top - cell.y + 1, Vector2::One, BoardSimulator::GetCellCenter(cell).ToVector3(),
            BoardSimulator::GetCellCenter({cell.x, top, cell.z}).ToVector3()));
}

void RollingPinViewBridge::Apply(const Cells &cells, const Ref<BreakerPattern> &) {
    const Vector3Int &cell = cells.front();
    // This bound is exclusive too. With a right bound of 9 and a chosen x of 3 the length is 6,
    // for the columns 3 to 8, and the end point is the centre of column 8. Unlike the pastry bag,
    // the rolling pin doesn't look at tiles or traits on its way.
    const int32_t right = boardController->Simulator().BoardSpace().BoardBounds().max.x;
    Show(rollingPinEffectorControllerDefinition->CreateEffectorViewNoBoardController(
        right - cell.x, BoardSimulator::GetCellCenter(cell).ToVector3(),
        BoardSimulator::GetCellCenter({right - 1, cell.y, cell.z}).ToVector3()));
}

void SpoonBoosterViewBridge::Apply(const Cells &cells, const Ref<BreakerPattern> &) {
    // The spoon starts from a fixed position set in the component, and only its target depends on
    // the chosen cell.
    Show(woodenSpoonEffectorControllerDefinition->CreateEffectorViewNoBoardController(
        Vector2::Zero, startPosition, Vector2::One, BoardSimulator::GetCellCenter(cells.front()).ToVector3()));
}

}
