/*
 * Shows moves by tweening the views of blocks in routines, so the handlers return at once and
 * several moves can run side by side. ApplyMove, ApplyMoveFail, ApplySwap and ApplySwapFail all
 * end in Animate, which switches off a view's own position updates, tweens it and, on the last
 * leg, switches them on again. Swaps also place a direction effect in both cells, which disposes
 * of itself once shown.
 */
#include "Game/Prototypes/MoveBlockView.h"

#include "Foundation/Describe.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/Views/EffectorController.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Presentation/Tweens.h"

namespace PuzzleGame {

void MoveBlockView::Describe(TypeDescription<MoveBlockView> type) {
    type.Base<Component>()
        .Fields<&MoveBlockView::boardController, &MoveBlockView::directionEffectorControllerDefinition>()
        .Mark(Handlers<&MoveBlockView::ApplyMove, &MoveBlockView::ApplyMoveFail, &MoveBlockView::ApplySwap,
                       &MoveBlockView::ApplySwapFail>());
}
DESCRIBED_TYPE(MoveBlockView, "PuzzleGame.MoveBlockView")

static Vector3 CenterOf(const Vector3Int &cell) { return BoardSimulator::GetCellCenter(cell).ToVector3(); }

// --- Moves ---

void MoveBlockView::ApplyMove(Fix64 duration, const Block &block, const Vector3Int &cell) {
    StartRoutine(Animate(duration.ToFloat(), block, CenterOf(cell), true));
}

void MoveBlockView::ApplyMoveFail(Fix64 duration, const Block &block, const Vector3Int &cell) {
    // A nudge has two legs, so each gets half of the time: 0.3 seconds become 0.15 out and 0.15
    // back.
    StartRoutine(Nudge(duration.ToFloat() / 2, block, cell));
}

void MoveBlockView::ApplySwap(Fix64 duration, const Block::Pair &pair) {
    const Vector3Int cell0 = pair.block0.Cell(), cell1 = pair.block1.Cell();
    ShowSwapDirectionEffectors(cell0, cell1);
    StartRoutine(Animate(duration.ToFloat(), pair.block0, CenterOf(cell1), true));
    StartRoutine(Animate(duration.ToFloat(), pair.block1, CenterOf(cell0), true));
}

void MoveBlockView::ApplySwapFail(Fix64 duration, const Block::Pair &pair) {
    StartRoutine(AnimateSwapFail(duration.ToFloat(), pair));
}

// The pair is taken by value because the routine goes on after ApplySwapFail has returned, when a
// reference could dangle. The same holds for the blocks and cells given to Nudge and Animate.
Routine MoveBlockView::AnimateSwapFail(float seconds, Block::Pair pair) {
    // Read once, before the first leg, so that the way back leads to the cells where the blocks
    // began.
    const Vector3Int cell0 = pair.block0.Cell(), cell1 = pair.block1.Cell();
    for (const bool isBack : {false, true}) {
        const Vector3Int &to0 = isBack ? cell0 : cell1, &to1 = isBack ? cell1 : cell0;
        // The effects stand where the blocks start this leg and point where they go. With cells
        // (2,3) and (3,3), both passes show east in (2,3) and west in (3,3).
        ShowSwapDirectionEffectors(to1, to0);
        // The views are released after the second leg only. If they followed their blocks between
        // the legs, they could jump before moving back.
        const Routine first = StartRoutine(Animate(seconds, pair.block0, CenterOf(to0), isBack));
        const Routine second = StartRoutine(Animate(seconds, pair.block1, CenterOf(to1), isBack));
        // Both tweens have started by now, so they run together, and the next leg waits for both.
        // Each leg takes the full duration, unlike in Nudge.
        co_await first;
        co_await second;
    }
}

Routine MoveBlockView::Nudge(float seconds, Block block, Vector3Int cell) {
    const Vector3 from = CenterOf(block.Cell());
    const Vector3 way = CenterOf(cell) - from;
    // Goes 30% of the way between the two centres and keeps the view detached until the second leg
    // has brought it home.
    co_await StartRoutine(Animate(seconds, block, from + way * 0.3f, false));
    co_await StartRoutine(Animate(seconds, block, from, true));
}

Routine MoveBlockView::Animate(float seconds, Block block, Vector3 place, bool isReleased) {
    const Ref<BlockController> view = boardController->TryGetBlockController(block);
    if (!view)
        co_return;
    // Otherwise the view's own updates would compete with the tween for its position.
    view->SetEnableUpdatePosition(false);
    // Each view has its own tween, because the player may swap other blocks meanwhile.
    RoutineTween tween;
    tween.Initialize(*view->GetTransform(), seconds, place);
    // The block may break meanwhile, and its view may then show another block.
    while (view && view->Block() == block && tween.Step())
        co_await NextFrame();
    // A view that now shows another block is left alone, as its position is no longer this
    // routine's concern.
    if (isReleased && view && view->Block() == block)
        view->SetEnableUpdatePosition(true);
}

// --- Directions ---

Directions::Key MoveBlockView::GetDirectionFromNeighborCell(const Vector3Int &origin, const Vector3Int &destination) {
    using Key = Directions::Key;
    // The x axis is compared first, so a diagonal step counts as east or west. Equal cells give
    // None, and z is ignored.
    return origin.x < destination.x   ? Key::E
           : destination.x < origin.x ? Key::W
           : origin.y < destination.y ? Key::N
           : destination.y < origin.y ? Key::S
                                      : Key::None;
}

void MoveBlockView::ShowSwapDirectionEffectors(const Vector3Int &cell0, const Vector3Int &cell1) {
    const Directions::Key direction = GetDirectionFromNeighborCell(cell0, cell1);
    ShowDirectionEffector(direction, cell0);
    ShowDirectionEffector(Directions::GetOpposite(direction), cell1);
}

void MoveBlockView::ShowDirectionEffector(Directions::Key direction, const Vector3Int &cell) {
    // The list has no entry for None, hence the minus one. Its order must therefore follow the
    // values of the keys. None, a list that is too short and an empty entry all show nothing.
    const size_t index = size_t(direction) - 1;
    if (direction == Directions::Key::None || index >= directionEffectorControllerDefinition.size() ||
        !directionEffectorControllerDefinition[index])
        return;
    const MatchGame::EffectorControllerDefinition &definition = *directionEffectorControllerDefinition[index];
    const auto effector = definition.CreateEffectorView({.cubeKey = cell, .destKey = cell});
    if (!effector || !effector->View())
        return;
    Transform &place = *effector->View()->GetTransform();
    // Taken before the change of parent and set again after it, so that the effect keeps its own
    // local scale under the board.
    const Vector3 scale = place.LocalScale();
    place.SetParent(boardController->ViewParent());
    place.SetLocalScale(scale);
    place.SetLocalRotation(Quaternion::Identity);
    place.SetLocalPosition(BoardSimulator::GetCellCenter(cell).ToVector3());
    // Copied, because the callback runs later and shouldn't depend on the reference to the
    // definition.
    const bool disposeOnShown = definition.disposeOnShown;
    // When the effect has been shown, it is disposed of at once if the definition says so or its
    // view is gone. Otherwise it is hidden first, and disposed of when that is over.
    effector->Show(Action(effector->View(), [effector, disposeOnShown] {
        if (disposeOnShown || !effector->View())
            effector->Dispose();
        else
            effector->View()->Hide(Action(effector->View(), [effector] { effector->Dispose(); }));
    }));
}

}
