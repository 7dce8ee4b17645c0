/*
 * Shows progress towards the goals: doobers collected from the board, direct updates of goal
 * views, and goal blocks that take in other blocks. Collect and UpdateGoals are plain functions
 * that InstantHandler wraps; it completes the command as soon as they return, so the command waits
 * for no animation. Both pick the quest or the block goal sets and apply the command to each set
 * in that list. ConsumeBlockGoalHandler can first let a piece fly to the goal block, and changes
 * the block's counter only on arrival.
 */
#include "MatchGame/Presentation/Handlers/InstantHandler.h"
#include "MatchGame/Presentation/Motion/BoardTweener.h"
#include "MatchGame/Presentation/Views/BlockCounters.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Presentation/Views/BoardEffects.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "MatchGame/Commands/GoalCommands.h"

#include "Hostside/Animation/ClipPlayer.h"

// Progress towards the goals.
namespace MatchGame {

namespace {

// The list can hold empty entries, so both callers test each one.
const std::vector<Ref<BlockGoalViewSet>> &GoalViewSets(const BoardController &board, bool isQuest) {
    return isQuest ? board.questGoalViewSets : board.blockGoalViewSets;
}

// Returns where the doober starts, in world coordinates.
Vector3 StartOf(const CollectDoober &command, const BoardController &board) {
    // A fixed start of the prototype takes precedence over the command's cell, which is taken at
    // depth 0.
    return DooberParams::FixedStartOf(command.viewPrototype)
        .value_or(board.View().GetWorldPosition({command.gridKey, 0}));
}

// Returns the index of the goal with the command's goalId, or -1 if there is none. A command without a goalId has the
// index itself.
int32_t IndexOf(const CollectDoober &command, const BlockGoalViewSet &goals) {
    if (command.goalId.empty())
        return command.goalIndex;
    const std::vector<GoalView *> views = goals.GoalViews();
    const auto found = std::ranges::find_if(views, [&](const GoalView *goal) { return goal->Id() == command.goalId; });
    // The distance from the beginning is the index: a match on the third view gives 2.
    return found != views.end() ? static_cast<int32_t>(found - views.begin()) : -1;
}

// The index is looked up anew for each set, since the same goalId may stand at another place
// there. A set without that goal gets -1.
void Collect(const CollectDoober &command, BoardController &board) {
    for (const Ref<BlockGoalViewSet> &goals : GoalViewSets(board, command.isQuest)) {
        if (goals)
            goals->Consume(IndexOf(command, *goals), command.viewPrototype, StartOf(command, board), command.count,
                           command.effectOnly, false);
    }
}

void UpdateGoals(const UpdateBlockGoalView &command, BoardController &board) {
    for (const Ref<BlockGoalViewSet> &goals : GoalViewSets(board, command.isQuest)) {
        // One null check covers both an empty set and a set without this goal; the cases below use
        // both pointers.
        GoalView *goal = goals ? goals->TryGetBlockGoalView(command.blockGoalIndex) : nullptr;
        if (!goal)
            continue;
        switch (command.type) {
        case UpdateBlockGoalView::UpdateType::NONE:
            break;
        case UpdateBlockGoalView::UpdateType::ADD:
            goals->Add(command.blockGoalIndex, command.count);
            break;
        case UpdateBlockGoalView::UpdateType::CHECKMARK:
            goal->SetEnableCheckmark(command.enableCheckmark);
            break;
        case UpdateBlockGoalView::UpdateType::CONSUME:
            // Unlike Collect, gives neither a prototype nor a start, and sets the last flag.
            goals->Consume(command.blockGoalIndex, nullptr, {}, command.count, false, true);
            break;
        }
    }
}

}

// A goal block on the board takes in another block.
class ConsumeBlockGoalHandler final : public Handler<ConsumeBlockGoal> {
public:
    static void Describe(TypeDescription<ConsumeBlockGoalHandler> type) {
        type.Fields<&ConsumeBlockGoalHandler::tweener, &ConsumeBlockGoalHandler::animFill>();
    }

protected:
    void Handle(ConsumeBlockGoal &command, BoardController &board, const Action &onComplete) override {
        // Comes before the split into the paths with and without a flight, so that Begin precedes
        // UpdateGoal's Add on both.
        board.Part<BlockCounters>().Begin(*command.goalBlockModel, Counter);
        // A copy, because `arrive` may run long after Handle has returned: a command that doesn't
        // wait is completed while the piece is still flying.
        const ConsumeBlockGoal::Options options = command.options;
        const auto arrive = [this, &board, options, key = command.key] { UpdateGoal(options, key, board); };
        Norvex::View *piece = options.tweenPrototype ? CreatePiece(command, board) : nullptr;
        // Without a tween or anything to show, the goal block changes at once.
        if (!piece) {
            arrive();
            return onComplete();
        }
        const BoardView &places = board.View();
        piece->GetTransform()->SetParent(places.GetTransform(), false);
        piece->SetLocalPosition(places.GetLocalPosition(command.consumedBlockModel->cubeKey));
        // Turns the offset from cells into local units: (0.5, 0.5) with a tile size of 2 gives (1,
        // 1).
        const Vector3 middle(BoardModel::GridSizeCenterOffset(command.gridSize) * places.TileSize());
        const bool waits = options.waitForAnimComplete;
        // The goal is updated first, then the piece goes, then the command completes. If the piece
        // has gone during the flight, the other two steps still happen.
        const Action end(this, [arrive, piece = Ref<Norvex::View>(piece), whenOver = waits ? onComplete : Action()] {
            arrive();
            if (piece)
                Destroy(piece->Host());
            whenOver();
        });
        tweener.On(board).Activate(options.tweenPrototype->Prototype(), *piece,
                                   places.GetLocalPosition(command.cubeKey) + middle, {.onComplete = end});
        if (!waits)
            onComplete();
    }

private:
    // Begin and Add must name the same counter.
    static constexpr auto Counter = BlockDataField::Key::DisplayGoalCount;

    // Creates the doober of the block's variant, or else a view of the block.
    static Norvex::View *CreatePiece(const ConsumeBlockGoal &command, const BoardController &board) {
        const BlockModel &consumed = *command.consumedBlockModel;
        // Each link may be missing: the definition, the variant or its doober. Any gap leads to
        // the view of the block below.
        const BlockDefinition *definition = board.Board().GetBlockDefinition(consumed.name);
        const VariantDefinition *variant = definition ? definition->TryGetVariant(consumed.VariantIndex()) : nullptr;
        if (const Norvex::View *prototype = variant ? variant->Doober() : nullptr) {
            Norvex::View *doober = Instantiate(prototype);
            if (!command.options.animateDoober) {
                // Removed immediately, so that no clip plays during the flight.
                for (ClipPlayer *player : doober->GetComponentsInChildren<ClipPlayer>(true))
                    DestroyImmediate(player);
            }
            return doober;
        }
        // A copy of the present view keeps its current look. If the block has no view any more,
        // one is built from the model.
        const BlockView *original = board.TryGetBlockView(consumed.key);
        BlockView *look = original ? Instantiate(original) : CreateBlockView(board.Definition(), consumed);
        if (look) {
            // Sprite masks would otherwise cut the piece off on its way to the goal.
            look->SetMask(SpriteMaskInteraction::None);
            look->SetSortingOrder(1);
        }
        return look;
    }

    // Finds the goal block's view by key at the time of arrival, as it may have gone since the
    // command began. In that case the counter isn't changed either.
    void UpdateGoal(const ConsumeBlockGoal::Options &options, int32_t key, BoardController &board) const {
        BlockView *view = board.TryGetBlockView(key);
        if (!view)
            return;
        if (options.animate) {
            // Set before the trigger, so that the animation starts with the new ratio.
            view->SetAnimatorParameter(animFill.Get(), options.ratio);
            view->TriggerAnimation(options.animKey);
        }
        board.Part<BlockCounters>().Add(*view, key, Counter, options.countChange);
    }

    BoardTweener tweener;
    // Receives the command's ratio when the goal block is animated.
    Ref<Norvex::FloatAnimatorViewParameter> animFill;
};

// Both functions take the board rather than a BlockView, so InstantHandler calls them without
// looking for a block.
DESCRIBED_TYPE(InstantHandlerDefinition<&Collect>, "MatchGame.CollectDooberHandlerDefinition")
DESCRIBED_TYPE(InstantHandlerDefinition<&UpdateGoals>, "MatchGame.UpdateBlockGoalViewHandlerDefinition")
DESCRIBED_TYPE(HandlerDefinitionOf<ConsumeBlockGoalHandler>, "MatchGame.ConsumeBlockGoalHandlerDefinition")

}
