/*
 * Animates the exchange of two blocks by a mitt, and the flights of three boosters over the board.
 * The exchange is one tween sequence, whose callbacks share a MittSwap that remembers what to
 * restore. Each flight definition turns board cells into local positions, and passes them to a
 * second method that needs no board controller. That method wraps the setup of path and speed in a
 * function, which FlightController runs when the view is shown.
 */
#include "Game/Boosters/BoosterViews.h"

#include "Game/Boosters/EffectMovers.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/EffectorController.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace MatchGame;

// --- Oven mitt ---

namespace {

// One exchange, from the moment when the mitt takes the first block.
class MittSwap {
public:
    MittSwap(BlockView &view0, BlockView &view1, Norvex::View *mitt, int32_t sortingOrder)
        : block0(view0), block1(view1), mitt(mitt), sortingOrder(sortingOrder) {
        Hold(block0, true);
    }

    // Passes the mitt on to the second block, once the first has arrived.
    void TakeSecond() {
        // From here on the second block is the one carried, so the first gets its own sorting
        // order back while the second still has to move.
        Hold(block1, false);
        block0.PutDown();
        if (!block0.view || !block1.view)
            return;
        Transform &transform0 = *block0.view->GetTransform();
        Transform &transform1 = *block1.view->GetTransform();
        // Both indices are read before either is set, because moving one sibling can shift the
        // other. With 2 and 5 under one parent, the first view ends at 5 and the second at 2, and
        // the siblings between them keep their places.
        const int index0 = transform0.SiblingIndex();
        const int index1 = transform1.SiblingIndex();
        transform0.SetSiblingIndex(index1);
        transform1.SetSiblingIndex(index0);
    }
    void End() {
        // The mitt is still attached to the second block, and would stay on it if it weren't
        // discarded.
        if (mitt)
            mitt->Discard();
        block1.PutDown();
        // Both masks are restored only now, so the first block stays unmasked while the second
        // travels.
        for (const Block &block : {block0, block1}) {
            if (block.view)
                block.view->SetMask(block.mask);
        }
    }

private:
    struct Block {
        // The old sorting order and mask are read in the initializers, before the body changes the
        // mask and before Hold changes the order. Read any later, they couldn't be restored.
        explicit Block(BlockView &blockView)
            : view(&blockView), sortingOrder(blockView.GetSortingOrder()), mask(blockView.GetMask()) {
            // A block that is carried can be seen outside the tiles, too.
            blockView.SetMask(SpriteMaskInteraction::None);
        }
        void PutDown() const {
            if (view)
                view->SetSortingOrder(sortingOrder);
        }

        const Ref<BlockView> view;
        const int sortingOrder;
        const SpriteMaskInteraction mask;
    };

    // Attaches the mitt to the block. With staysInWorld this doesn't move the mitt; otherwise the mitt jumps to the
    // block, at the same offset as on the previous one.
    void Hold(const Block &block, bool staysInWorld) {
        if (!block.view)
            return;
        // The carried block keeps this order until PutDown.
        block.view->SetSortingOrder(sortingOrder);
        if (mitt)
            mitt->GetTransform()->SetParent(block.view->GetTransform(), staysInWorld);
    }

    const Block block0;
    const Block block1;
    const Ref<Norvex::View> mitt;
    const int32_t sortingOrder;
};

}

void OvenMittHandler::Handle(Commands::OvenMitt &command, BoardController &board, const Action &onComplete) {
    BlockView *view0 = board.GetBlockView(command.blockKey0);
    BlockView *view1 = board.GetBlockView(command.blockKey1);
    // With a block missing there is nothing to exchange, but the command must still report that it
    // is complete.
    if (!view0 || !view1)
        return onComplete();
    Norvex::View *mitt = ovenMittViewPrefab ? Instantiate(ovenMittViewPrefab) : nullptr;
    // The mitt is placed before MittSwap is made, because the first Hold keeps its position in the
    // world and so fixes its offset from the block.
    if (mitt)
        board.PlaceView(*mitt, command.blockKey0, {}, 0, true);

    // The callbacks run after Handle has returned, so they share ownership of the swap.
    const auto swap = std::make_shared<MittSwap>(*view0, *view1, mitt, blockSortOrder);
    // Both moves are built before the sequence plays, so each target is the place where the other
    // block started. If the second target were read after the first move, the second block would
    // be sent to its own cell.
    const auto move = [seconds = static_cast<float>(swapTime) / 1000](const BlockView &block, const BlockView &to) {
        const Vector3 place = to.GetTransform()->LocalPosition();
        return TweenStep::MoveLocal(block.GetTransform(), place, seconds).SetEase(EaseKind::Linear);
    };
    // With a swapTime of 250, each move takes 0.25 seconds and the whole exchange 0.5.
    TweenSequence()
        .Append(move(*view0, *view1))
        .AppendCallback([swap] { swap->TakeSecond(); })
        .Append(move(*view1, *view0))
        .OnEnded([swap, onComplete] {
            // The blocks are restored before onComplete, so whatever follows finds them with their
            // usual order and masks.
            swap->End();
            onComplete();
        });
}

// --- Booster flights ---

// Sets the animator's speed while a booster flies, since the clip lasts one second, but the flight may not.
class BoosterStateMachineScalar final : public AnimatorBehaviour {
public:
    // If SetFlightSpeed doesn't change this, the state plays at speed 1, whatever speed the
    // animator had before.
    float speed = 1;

    static void Describe(TypeDescription<BoosterStateMachineScalar> type) { type.Base<AnimatorBehaviour>(); }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        // Kept so that the exit can put it back, which limits the change to this state.
        speedBefore = animator.Speed();
        animator.SetSpeed(speed);
    }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &) override { animator.SetSpeed(speedBefore); }

    float speedBefore = 1;
};
DESCRIBED_TYPE(BoosterStateMachineScalar, "Tarrowby.BoosterStateMachineScalar")

namespace {

// Starts a booster's flight, but only when its view has been placed on the board.
class FlightController final : public EffectorController {
public:
    using Start = std::function<void(Norvex::AnimatorView &view)>;

    FlightController(Norvex::AnimatorView &view, Start start) : EffectorController(view), start(std::move(start)) {}

    void Show(const Action &onShown) override {
        // The setup comes before the base class shows the view, so path and speed are already set.
        // The cast holds because the constructor takes only an AnimatorView.
        start(static_cast<Norvex::AnimatorView &>(*view));
        EffectorController::Show(onShown);
    }

private:
    const Start start;
};

std::shared_ptr<EffectorController> CreateFlight(const Ref<Norvex::AnimatorView> &prototype,
                                                 FlightController::Start start) {
    // Without a prototype the result is null, and the methods that create flights pass that null
    // on to their callers.
    return prototype ? std::make_shared<FlightController>(*Instantiate(prototype), std::move(start)) : nullptr;
}

// The speed at which a clip that lasts one second takes `timePerTile` milliseconds for each tile.
float SpeedFor(uint32_t timePerTile, int32_t numTiles) {
    // At least one tile is counted, so a flight that ends where it starts doesn't divide by 0. At
    // 100 ms per tile, 5 tiles take 0.5 seconds, which gives speed 2. The callers rule out a
    // timePerTile of 0.
    return 1 / (static_cast<float>(timePerTile) / 1000 * static_cast<float>(std::max(1, numTiles)));
}

// Only stores the speed; the behaviour applies it on entering its state, so this must be called
// before then. A view without an animator or without that behaviour is left alone.
void SetFlightSpeed(const Norvex::AnimatorView &view, float speed) {
    Animator *animator = view.Animator();
    if (auto *flight = animator ? animator->GetBehaviour<BoosterStateMachineScalar>() : nullptr)
        flight->speed = speed;
}

// Uses only x and y of both ends. A view without a mover isn't moved.
void SetLine(const Norvex::AnimatorView &view, const Vector3 &start, const Vector3 &end) {
    if (auto *mover = view.GetComponent<AnimatedEffectorMover>()) {
        mover->SetLerpPositions(start.XY(), end.XY());
        mover->UpdatePos();
    }
}

}

// The bag's distance is counted along y alone: from row 0 to row 8 is 8 tiles.
std::shared_ptr<EffectorController>
PastryBagEffectorControllerDefinition::CreateEffectorView(const EffectorPlace &place) const {
    const BoardView &board = place.board->View();
    return CreateEffectorViewNoBoardController(
        std::abs(place.cubeKey.y - place.destKey.y), Vector2(place.board->Board().GridSize()),
        board.GetLocalPosition(place.cubeKey), board.GetLocalPosition(place.destKey));
}

std::shared_ptr<EffectorController> PastryBagEffectorControllerDefinition::CreateEffectorViewNoBoardController(
    int32_t numTiles, const Vector2 &boardGridSize, const Vector3 &start, const Vector3 &end) const {
    // The function runs later, in Show, so it holds copies of the settings and doesn't depend on
    // the definition.
    return CreateFlight(viewPrototype,
                        [=, timePerBlock = timePerBlock, dropsPerBlock = dropsPerBlock](Norvex::AnimatorView &view) {
                            SetLine(view, start, end);
                            if (timePerBlock != 0)
                                SetFlightSpeed(view, SpeedFor(timePerBlock, numTiles));
                            if (auto *drops = view.GetComponent<PastryBagDropSpawner>()) {
                                // The first limit grows with the flight, the second with the
                                // height of the grid. With 3 drops per block, a flight of 4 tiles
                                // on a grid 9 high gives 12 and 27.
                                drops->SetMaxDrops(dropsPerBlock * std::max(1, numTiles));
                                drops->SetBoardMaxDrops(dropsPerBlock * static_cast<uint32_t>(boardGridSize.y));
                            }
                        });
}

std::shared_ptr<EffectorController>
RollingPinEffectorControllerDefinition::CreateEffectorView(const EffectorPlace &place) const {
    const BoardView &board = place.board->View();
    // The offset lengthens or shortens the flight as well as moving its start. With cubeKey.x 0,
    // startOffset -1 and destKey.x 8, the pin starts at -1 and crosses 9 tiles.
    const Vector3Int first = place.cubeKey + Vector3Int(startOffset, 0, 0);
    return CreateEffectorViewNoBoardController(std::abs(first.x - place.destKey.x), board.GetLocalPosition(first),
                                               board.GetLocalPosition(place.destKey));
}

std::shared_ptr<EffectorController>
RollingPinEffectorControllerDefinition::CreateEffectorViewNoBoardController(int32_t numTiles, const Vector3 &start,
                                                                            const Vector3 &end) const {
    return CreateFlight(viewPrototype, [=, delay = delay](Norvex::AnimatorView &view) {
        SetLine(view, start, end);
        // This sets the speed of the animator itself, not just that of the flight state as
        // SetFlightSpeed does. A delay of 50 over 10 tiles takes 0.5 seconds, so the speed is 2. A
        // delay of 0 skips the division.
        if (Animator *animator = delay != 0 ? view.Animator() : nullptr)
            animator->SetSpeed(SpeedFor(delay, numTiles));
    });
}

std::shared_ptr<EffectorController>
WoodenSpoonEffectorControllerDefinition::CreateEffectorView(const EffectorPlace &place) const {
    const BoardView &board = place.board->View();
    return CreateEffectorViewNoBoardController(place.offset, board.GetCenterPosition(3), board.Size(),
                                               board.GetLocalPosition(place.cubeKey));
}

std::shared_ptr<EffectorController> WoodenSpoonEffectorControllerDefinition::CreateEffectorViewNoBoardController(
    const Vector2 &offset, const Vector3 &boardCenter, const Vector2 &boardGridSize,
    const Vector3 &cubePosition) const {
    // The start lies a whole board size from the centre on each axis. With the centre at (0, 0)
    // and a size of 9 by 9 it is (9, -9), twice as far out as the corner at (4.5, -4.5).
    const Vector2 start(boardCenter.x + boardGridSize.x, boardCenter.y - boardGridSize.y);
    const Vector2 end = cubePosition.XY() + offset;
    const float seconds = static_cast<float>(time) / 1000;
    return CreateFlight(viewPrototype, [=, depth = boardCenter.z, gravity = gravity](Norvex::AnimatorView &view) {
        // The spoon is put at its start even when time is 0; then it gets neither a path nor a
        // speed, and the division below isn't reached.
        view.SetLocalPosition({start, depth});
        if (seconds <= 0)
            return;
        if (auto *mover = view.GetComponent<AnimatedEffectorMover>())
            mover->SetParabolicParams(start, end, seconds, gravity);
        // Stretches the one-second clip to the length of the arc: 3000 ms gives a speed of one
        // third.
        SetFlightSpeed(view, 1 / seconds);
    });
}

// --- Descriptions ---

void OvenMittHandler::Describe(TypeDescription<OvenMittHandler> type) {
    type.Fields<&OvenMittHandler::blockSortOrder, &OvenMittHandler::swapTime, &OvenMittHandler::ovenMittViewPrefab>();
}
DESCRIBED_TYPE(OvenMittHandlerDefinition, "Tarrowby.OvenMittHandlerDefinition")

void BoosterFlightDefinition::Describe(TypeDescription<BoosterFlightDefinition> type) {
    // The prototype is described once here, so the three flights list only their own fields.
    type.Base<EffectorControllerDefinition>().Fields<&BoosterFlightDefinition::viewPrototype>();
}

void PastryBagEffectorControllerDefinition::Describe(TypeDescription<PastryBagEffectorControllerDefinition> type) {
    using Self = PastryBagEffectorControllerDefinition;
    type.Base<BoosterFlightDefinition>().Fields<&Self::timePerBlock, &Self::dropsPerBlock>();
}
DESCRIBED_TYPE(PastryBagEffectorControllerDefinition, "Tarrowby.PastryBagEffectorControllerDefinition")

void RollingPinEffectorControllerDefinition::Describe(TypeDescription<RollingPinEffectorControllerDefinition> type) {
    using Self = RollingPinEffectorControllerDefinition;
    type.Base<BoosterFlightDefinition>().Fields<&Self::delay, &Self::startOffset>();
}
DESCRIBED_TYPE(RollingPinEffectorControllerDefinition, "Tarrowby.RollingPinEffectorControllerDefinition")

void WoodenSpoonEffectorControllerDefinition::Describe(TypeDescription<WoodenSpoonEffectorControllerDefinition> type) {
    type.Base<BoosterFlightDefinition>()
        .Fields<&WoodenSpoonEffectorControllerDefinition::time, &WoodenSpoonEffectorControllerDefinition::gravity>();
}
DESCRIBED_TYPE(WoodenSpoonEffectorControllerDefinition, "Tarrowby.WoodenSpoonEffectorControllerDefinition")

}
