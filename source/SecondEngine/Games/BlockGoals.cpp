/*
 * Keeps the score of a level: its goals, its moves and its loss. Loading a Match3BoardState hands
 * the goals to BlockGoalSet and the moves to MoveCount. A broken block goes from OnBreak through
 * Examine to the active controllers, which lower their counts and report them in VisualRefresh.
 * Each finished goal must reach OnGoalComplete once, since the win is found by counting
 * goalsRemaining down to 0. LossDetector works apart from the goals: OnMoved tells it that the
 * moves are used up, and its Tick waits for a quiet board.
 */
#include "SecondEngine/Games/BlockGoals.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void BaseBlockGoalController::Describe(TypeDescription<BaseBlockGoalController> type) {
    type.Base<Component>()
        .Interface<IBlockGoal>()
        .Fields<&BaseBlockGoalController::blockDefinition, &BaseBlockGoalController::traitFilter,
                &BaseBlockGoalController::count, &BaseBlockGoalController::onChanged, &BaseBlockGoalController::changed,
                &BaseBlockGoalController::onComplete, &BaseBlockGoalController::onBlockMatch>()
        .Mark(Handlers<&BaseBlockGoalController::VisualRefresh>());
}
DESCRIBED_TYPE(BaseBlockGoalController, "PuzzleGame.BaseBlockGoalController")

void BaseBlockGoalController::Initialize(const Ref<BlockDefinition> &definition, const TraitFilter &filter,
                                         const Ref<Sprite> &, int32_t amount) {
    blockDefinition = definition;
    traitFilter = filter;
    // The host must be active before blocks can match, as MatchesDef refuses them otherwise. The
    // refresh then reports the starting count, unless it equals the count that was reported last.
    SetCount(amount);
    Host()->SetActive(true);
    VisualRefresh();
}

bool BaseBlockGoalController::MatchesDef(const Block &block) const {
    return IsActiveAndEnabled() && block.Definition() == blockDefinition;
}

bool BaseBlockGoalController::Matches(const Block &block) const {
    return MatchesDef(block) && traitFilter.DidPass(block);
}

// The amount is added, so a collected block passes -1. A reached goal ignores further blocks, and
// onBlockMatch is raised before the count changes, so a listener that reads Count() still gets the
// old number.
void BaseBlockGoalController::Examine(const Block &block, int32_t amount) {
    if (count <= 0 || !Matches(block))
        return;
    onBlockMatch.Invoke(block);
    SetCount(count + amount);
}

void BaseBlockGoalController::VisualRefresh() {
    // This comparison keeps onComplete from being raised twice for one goal: after 1 becomes 0,
    // later calls find 0 in lastSeenCount and return.
    if (count == lastSeenCount)
        return;
    changed.Invoke(this, count);
    onChanged.Invoke(count);
    if (count == 0)
        onComplete.Invoke();
    lastSeenCount = count;
}

void Match3BoardState::Goal::Describe(TypeDescription<Goal> type) {
    type.Fields<&Goal::blockDefinition, &Goal::traitFilter, &Goal::sprite, &Goal::amount>();
}
void Match3BoardState::Describe(TypeDescription<Match3BoardState> type) {
    type.Base<BoardState>().Fields<&Match3BoardState::moves, &Match3BoardState::goals>();
}
DESCRIBED_TYPE(Match3BoardState, "PuzzleGame.Match3BoardState")
void MoveCount::Describe(TypeDescription<MoveCount> type) {
    type.Base<SimulatedComponent>().Fields<&MoveCount::onMove, &MoveCount::movesChanged>().Mark(
        Handlers<&MoveCount::OnMove, &MoveCount::SetMovesRemaining, &MoveCount::AddMoves>());
}
DESCRIBED_TYPE(MoveCount, "PuzzleGame.MoveCount")
void LossDetector::Describe(TypeDescription<LossDetector> type) {
    type.Base<SimulatedComponent>().Fields<&LossDetector::lossDetected>().Mark(Handlers<&LossDetector::OnMoved>());
}
DESCRIBED_TYPE(LossDetector, "PuzzleGame.LossDetector")

// --- The board ---

void Match3BoardState::Check(AssetLoader &loader) const {
    if (moves < 1)
        loader.ReportProblem(*this, {"moves"}, "The level needs moves");
    // Without goals, goalsRemaining would start at 0 and never come down to 0 from above, so
    // goalsComplete would not be raised.
    if (goals.empty())
        loader.ReportProblem(*this, {"goals"}, "The level needs goals");
    if (blockStates.empty())
        loader.ReportProblem(*this, {"pictures"}, "The level needs pieces");
    for (int32_t i = 0; i < std::ssize(goals); ++i) {
        if (!goals[size_t(i)].blockDefinition)
            loader.ReportProblem(*this, {"goals", i}, "The goal has no blockDefinition");
        // With an amount of 0, a fresh controller finds its count equal to lastSeenCount, which is
        // also 0. It then raises no onComplete, and the goal stays open.
        if (goals[size_t(i)].amount < 1)
            loader.ReportProblem(*this, {"goals", i, "amount"}, "The goal asks for nothing");
    }
}

void Match3BoardState::DeserializeTo(BoardSimulator &simulator) {
    BoardState::DeserializeTo(simulator);
    // The parameter type of each lambda selects the matching overload below.
    BoardState::DeserializeTo<Match3::BlockGoalSet>(simulator,
                                                    [this](Match3::BlockGoalSet &goalSet) { DeserializeTo(goalSet); });
    BoardState::DeserializeTo<MoveCount>(simulator, [this](MoveCount &counter) { DeserializeTo(counter); });
}
void Match3BoardState::DeserializeTo(Match3::BlockGoalSet &blockGoalSet) const { blockGoalSet.InitialSetup(goals); }
// Raises movesChanged but not onMove, so loading a level doesn't count as a move.
void Match3BoardState::DeserializeTo(MoveCount &counter) const { counter.SetMovesRemaining(moves); }

// --- Moves ---

void MoveCount::SetMovesRemaining(int32_t moves) {
    movesRemaining = moves;
    movesChanged.Invoke(movesRemaining);
}

void MoveCount::OnMove() {
    // Stops at 0, so a move at 0 still raises both events with 0. Listeners of movesChanged hear
    // of the new number before those of onMove.
    SetMovesRemaining(std::max(movesRemaining - 1, 0));
    onMove.Invoke(movesRemaining);
}

void LossDetector::OnMoved(int32_t remaining) {
    // Only this method changes outOfMoves. Clearing quietTicks makes the wait start anew after
    // each move.
    outOfMoves = remaining < 1;
    invoked = false;
    quietTicks = 0;
}

void LossDetector::Tick(const PuzzleGame::Tick &) {
    if (invoked || !outOfMoves)
        return;
    // One busy tick starts the count again: after nine quiet ticks and a busy one, another ten
    // quiet ticks are needed.
    quietTicks = Simulator().IsBusy() ? 0 : quietTicks + 1;
    if (quietTicks < REST)
        return;
    // Set before the event, so that a listener which calls OnMoved can allow the next loss without
    // having it overwritten here.
    invoked = true;
    lossDetected.Invoke();
}

}

namespace PuzzleGame::Match3 {

void BlockGoalSet::Describe(TypeDescription<BlockGoalSet> type) {
    type.Base<SimulatedComponent>()
        .Fields<&BlockGoalSet::goalControllers, &BlockGoalSet::skippedBlockDefinitions,
                &BlockGoalSet::requireFullyBrokenBlockDefinitions, &BlockGoalSet::hitPointTrait,
                &BlockGoalSet::goalsComplete, &BlockGoalSet::initialSetup>()
        .Mark(Handlers<&BlockGoalSet::OnBreak, &BlockGoalSet::Examine, &BlockGoalSet::OnGoalComplete>());
}
DESCRIBED_TYPE(BlockGoalSet, "Match3.BlockGoalSet")
void BlockGoalSet::InitialSetup(const std::vector<Goal> &goals) {
    // Set before the loop, because Initialize already raises events. It counts all goals, so there
    // must be at least as many controllers as goals for the level to be won.
    goalsRemaining = int32_t(goals.size());
    for (size_t i = 0; i < goalControllers.size(); ++i) {
        if (i < goals.size())
            goalControllers[i]->Initialize(goals[i].blockDefinition, goals[i].traitFilter, goals[i].sprite,
                                           goals[i].amount);
        else
            goalControllers[i]->Host()->SetActive(false);
    }
    // Raised last, when the controllers already have their goals and counts.
    initialSetup.Invoke(goals);
}

void BlockGoalSet::OnBreak(const Block &block) {
    const auto isIn = [&](const std::vector<Ref<BlockDefinition>> &definitions) {
        return std::ranges::count(definitions, block.Definition()) > 0;
    };
    // A kind in skippedBlockDefinitions is ignored even if it is in the other list too. A kind
    // that must be fully broken is ignored while its hitPointTrait is 2 or 1, and counts at 0.
    if (!isIn(skippedBlockDefinitions) &&
        (!isIn(requireFullyBrokenBlockDefinitions) || block.TraitEquals(hitPointTrait, 0)))
        Examine(block);
}

void BlockGoalSet::Examine(const Block &block) {
    // The loop doesn't stop at the first match, so one block can count for several goals that ask
    // for it.
    for (const Ref<BaseBlockGoalController> &controller : goalControllers) {
        if (!controller->IsActiveAndEnabled())
            continue;
        controller->Examine(block, -1);
        controller->VisualRefresh();
    }
}

void BlockGoalSet::OnGoalComplete() {
    // With three goals, the calls give 2, 1 and 0, and only the third raises goalsComplete. A
    // further call makes the number negative and raises nothing.
    if (--goalsRemaining == 0)
        goalsComplete.Invoke();
}

int32_t BlockGoalSet::GetGoalsCurrentTotalCount() const {
    int32_t total = 0;
    for (const Ref<BaseBlockGoalController> &controller : goalControllers)
        total += controller->IsActiveAndEnabled() ? controller->Count() : 0;
    return total;
}

}
