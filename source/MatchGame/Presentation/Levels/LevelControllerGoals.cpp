// The moves, the score and the goals of the level, and how they are shown.

#include "MatchGame/Presentation/Levels/LevelController.h"

#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Presentation/Views/BoardEffects.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/UI/Views/Views.h"

namespace MatchGame {

// --- Moves, score and other numbers ---

IntGoal *LevelController::FindIntGoal(const Ref<DataAsset> &bindingKey) const {
    // If several goals share the key, the first one in the list is found.
    const auto found = std::ranges::find_if(intGoals, [&](const auto &goal) { return goal->bindingKey == bindingKey; });
    // The goal stays owned by intGoals. The result is null when no goal has the key, so callers
    // check it before use.
    return found != intGoals.end() ? found->get() : nullptr;
}

int32_t LevelController::GetCurrentMoveCount() const {
    if (const IntGoal *moves = FindIntGoal(settings.movesBindingKey))
        return moves->Count();
    LogError("GetCurrentMoveCount", "No IntGoal defined for moves");
    return 0;
}

void LevelController::SetCurrentMoveCount(int32_t value) {
    IntGoal *moves = FindIntGoal(settings.movesBindingKey);
    // Without a goal for the moves, the board's count isn't changed either.
    if (!moves)
        return LogError("SetCurrentMoveCount", "no intGoal defined for moves");
    moves->SetCount(value);
    if (BoardController *board = CurrentBoard())
        board->SetCurrentMoveCount(value);
}

void LevelController::OnMoveConsumed(Queue &queue) {
    if (IntGoal *moves = FindIntGoal(settings.movesBindingKey))
        moves->SetCount(moves->Count() - 1, queue);
}

void LevelController::OnScoreDelta(int32_t points, Queue &queue) {
    IntGoal *score = FindIntGoal(settings.scoreBindingKey);
    // With equal keys, the search above would have found the moves goal, and the points would be
    // added to the moves left.
    if (score && settings.scoreBindingKey != settings.movesBindingKey)
        score->SetCount(score->Count() + settings.ScoreFor(points), queue);
}

void LevelController::ShowNumber(const Ref<DataAsset> &bindingKey, int32_t count) {
    for (const Ref<Norvex::TextView> &view : intGoalViews) {
        if (view && view->BindingKey() == bindingKey)
            view->SetCount(count);
    }
}

// --- Collecting goals ---

void LevelController::OnBoardBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    const BoardSimulatorComponent *board = CurrentBoardSimulator();
    if (!board)
        return;
    // Only one set of goals sends pieces flying: the simulator's if it has one, otherwise the level's.
    const bool simulatorCollects = board->simulator->GetBlockGoalSet() != nullptr;
    // Sets that don't send pieces flying still receive the break, but with this queue and a delay
    // of 0 in place of the caller's.
    Queue unseen(Queue::Sink::None);
    for (const Ref<BlockGoalSet> &goals : blockGoalSets) {
        if (goals)
            goals->CollectBreak(context, simulatorCollects ? 0 : delay, simulatorCollects ? unseen : queue);
    }
    if (!simulatorCollects && board->goals)
        board->goals->CollectBreak(context, 0, unseen);
}

void LevelController::OnPathMoveCommand(PathMoveCommand &command) {
    for (const Ref<Norvex::ProgressImageView> &bar : boardProgressViews) {
        if (!bar)
            continue;
        // A total other than the bar's maximum starts the bar anew: with a maximum of 12, a total
        // of 12 just adds the distance moved, while a total of 20 resets the bar first.
        if (command.totalPathDistance != static_cast<int32_t>(bar->MaxValue()))
            bar->Reset(static_cast<float>(command.totalPathDistance));
        bar->Increment(static_cast<float>(command.pathDistanceMoved));
    }
}

void LevelController::OnCollectDooberCommand(CollectDoober &command) {
    if (command.isQuest || !CurrentBoard())
        return;
    const BoardView &view = CurrentBoard()->View();
    // The offset is scaled by the tile size here, because it is added to a local position on the
    // board below.
    const Vector2 middle = BoardModel::GridSizeCenterOffset(command.gridSize) * view.TileSize();
    const Vector3 onBoard = view.GetLocalPosition(command.gridKey, -1) + Vector3(middle);
    // A fixed start of the prototype takes precedence. Otherwise the place on the board is turned
    // from the board's local space into world space.
    const Vector3 start =
        DooberParams::FixedStartOf(command.viewPrototype).value_or(view.GetTransform()->TransformPoint(onBoard));
    // The command counts goals as the current board does, but the level's views show the merged
    // goals of all boards.
    const int32_t index = LevelGoalIndex(command.goalIndex);
    for (const Ref<BlockGoalViewSet> &goals : blockGoalViewSets) {
        if (goals)
            goals->Consume(index, command.viewPrototype, start, command.count, command.effectOnly, false);
    }
    for (const Ref<Norvex::ProgressImageView> &bar : boardProgressViews) {
        if (bar)
            bar->Increment(static_cast<float>(command.count));
    }
}

// --- The goals of all boards together ---

BlockGoalSet LevelController::MergeGoals() const {
    BlockGoalSet merged;
    for (const auto &board : boardSimulatorMux.Members()) {
        if (board->goals)
            merged.UnionWith(*board->goals);
    }
    return merged;
}

int32_t LevelController::LevelGoalIndex(int32_t indexOnBoard) const {
    const BlockGoalSet *own = CurrentBoardSimulator()->simulator->GetBlockGoalSet();
    // An index that can't be looked up in the simulator's own goals is passed through unchanged.
    if (!own || !IsInside(indexOnBoard, static_cast<int>(own->Goals().size())))
        return indexOnBoard;
    const BlockGoalSet merged = MergeGoals();
    // Goals are matched by their block detector: if the board has A and B, and the merged set has
    // C, A and B, index 1 becomes 2. Without a match, the result is the number of merged goals,
    // one past the last index.
    const auto same =
        std::ranges::find(merged.Goals(), own->Goals()[indexOnBoard].blockDetector, &BlockGoal::blockDetector);
    return static_cast<int32_t>(same - merged.Goals().begin());
}

std::vector<BlockGoalViewSet *> LevelController::LevelGoalViewSets() const {
    // The cast gives null for a key that is unset or of another type, and then there are no views
    // to sync.
    const auto *binding = dynamic_cast<const Norvex::ComponentSetBinding *>(settings.levelGoalSetBindingKey.Get());
    return binding ? binding->Members<BlockGoalViewSet>() : std::vector<BlockGoalViewSet *>();
}

void LevelController::SyncBlockGoalViews() {
    const BlockGoalSet merged = MergeGoals();
    for (BlockGoalViewSet *set : LevelGoalViewSets()) {
        // Views are reset and their text offsets cleared before the merged goals are shown, so
        // nothing from an earlier sync shifts the new counts.
        set->Reset();
        for (GoalView *view : set->GoalViews())
            view->SetCountTextOffset(0);
        set->ShowGoals(merged);
        if (set->GoalViews().size() < merged.Goals().size())
            LogError("SyncBlockGoalViews", "Too few goal views, ignoring overflow");
    }
}

}
