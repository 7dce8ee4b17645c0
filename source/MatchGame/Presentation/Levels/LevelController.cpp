// How the level is assembled, and functions for all of its boards.

#include "MatchGame/Presentation/Levels/LevelController.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"
#include "MatchGame/Presentation/Levels/BoardSetView.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/UI/Views/Views.h"
#include "Foundation/Format.h"

namespace MatchGame {

// Turns a level definition into a playing level. The boards and numbers come from the definition,
// the views are registered through Initialize, and Assemble then gives each simulator a view and a
// controller. Simulators and controllers are kept in two multiplexers filled in the same order, so
// one index means the same board in both. Work for the whole level, such as goals, borders, liquid
// and command subscriptions, loops over the controllers and therefore has no effect on boards
// before Assemble has run.
std::shared_ptr<LevelController> LevelDefinition::CreateLevelController(int32_t seed, BoardInit init) const {
    init.seed = seed;
    init.gameMode = GameMode();
    // A move count given by the caller wins: if init already has 20, a goal of 30 moves is
    // ignored. A goal of zero or less leaves the count unset.
    if (const IntGoal *moves = FindMovesGoal(); !init.moveCount && moves && moves->Count() > 0)
        init.moveCount = moves->Count();

    auto level = std::make_shared<LevelController>(prototype);
    level->TuningDatas = init.tuningData;
    for (BoardSimulatorComponent &board : CreateBoards(init))
        level->Initialize(board);
    // Goals with the same key are merged here, and each is copied, so play does not change the
    // definition's prototypes.
    for (const IntGoal &goal : intGoalPrototypes)
        level->Initialize(goal);
    return level;
}

std::shared_ptr<IBoardController> LevelDefinition::CreateBoardController(int32_t seed, const BoardInit &init) {
    return CreateLevelController(seed, init);
}

LevelController::~LevelController() {
    EndLife();
    StopAllRoutines();
    // The controllers were built on views of the board set view, so the level lets go of them
    // before that object is destroyed below.
    boardControllerMux = {};
    // The goal views are only referred to and can outlive the level, so their icons are cleared.
    for (const BlockGoalViewSet *set : LevelGoalViewSets()) {
        for (GoalView *goal : set->GoalViews())
            goal->SetIcon(nullptr, false);
    }
    if (boardSetView)
        Destroy(boardSetView->Host());
}

void LevelController::LogError(std::string_view context, const std::string &message) {
    BoardServices::Current().LogError("LevelController", context, message);
}

// --- Components ---

void LevelController::Initialize(Norvex::IComponent &initializer) {
    // A set is only unpacked, not registered itself. The recursion also flattens sets within sets.
    if (const auto *set = dynamic_cast<const Norvex::IComponentSet *>(&initializer)) {
        for (Norvex::IComponent *member : set->Members())
            Initialize(*member);
        return;
    }
    if (const auto *goal = dynamic_cast<const IntGoal *>(&initializer))
        return Initialize(*goal);
    if (const auto *board = dynamic_cast<const BoardSimulatorComponent *>(&initializer)) {
        boardSimulatorMux.Add(std::make_shared<BoardSimulatorComponent>(*board));
        // Refers to the level's own copy, not to the caller's object, and so takes the level's
        // life.
        members.emplace_back(boardSimulatorMux.Members().back().get(), *this);
        return;
    }

    // A component that is a Target has a life of its own, which its references follow. For others
    // the level's life stands in, so the owner must keep them for as long as the level exists.
    const auto *ownLife = dynamic_cast<const Target *>(&initializer);
    const Target &life = ownLife ? *ownLife : *this;
    members.emplace_back(&initializer, life);
    // The first matching type decides, so a component lands in one list at most. A later
    // BoardSetView replaces an earlier one.
    if (auto *goals = dynamic_cast<BlockGoalSet *>(&initializer))
        blockGoalSets.emplace_back(goals, life);
    else if (auto *goalViews = dynamic_cast<BlockGoalViewSet *>(&initializer))
        blockGoalViewSets.emplace_back(goalViews);
    else if (auto *text = dynamic_cast<Norvex::TextView *>(&initializer))
        intGoalViews.emplace_back(text);
    else if (auto *bar = dynamic_cast<Norvex::ProgressImageView *>(&initializer))
        boardProgressViews.emplace_back(bar);
    else if (auto *boardViews = dynamic_cast<BoardSetView *>(&initializer))
        boardSetView = boardViews;
}

// Adds to an existing number instead of creating a second: 20 moves and then 5 more under the same
// key give 25.
void LevelController::Initialize(const IntGoal &goal) {
    if (IntGoal *same = FindIntGoal(goal.bindingKey))
        return same->SetCount(same->Count() + goal.Count());
    // Held by pointer, because the listener and the entry in members keep the number's address
    // while the vector grows.
    LevelNumber &number = *intGoals.emplace_back(std::make_unique<LevelNumber>());
    // Copies just the goal's part. It comes before the listener is added, as onCountChanged
    // belongs to the part that is assigned.
    static_cast<IntGoal &>(number) = goal;
    number.onCountChanged.Add([this, &number](int32_t count) { ShowNumber(number.bindingKey, count); });
    members.emplace_back(&number, *this);
}

std::vector<Norvex::IComponent *> LevelController::Members() const {
    std::vector<Norvex::IComponent *> alive;
    for (const Ref<Norvex::IComponent> &member : members) {
        if (member)
            alive.push_back(member.Get());
    }
    return alive;
}

// --- Assembly ---

void LevelController::Assemble() {
    const auto &boards = boardSimulatorMux.Members();
    // Checked before anything is changed, so a failed call leaves the level unassembled. A level
    // without boards passes.
    if (!boardSetView || std::ranges::any_of(boards, [](const auto &board) { return !board->simulator; }))
        throw InvalidOperationError("A level needs a BoardSetView, and a simulator for each board");
    boardSetView->IsContiguous = Contiguous();
    // From here on, BoardIndex reports a missing selection as -1 instead of 0.
    isAssembled = true;
    previewCompleted = false;

    for (int32_t index = 0; index < BoardCount(); index++) {
        BoardSimulatorComponent &board = *boards[index];
        // Only the first board sets the level's move count, and it is read before the delta is
        // applied. Switching boards later adds the extraMoves of the board that was left.
        if (index == 0)
            SetCurrentMoveCount(board.simulator->InitialMoveCount());
        // Must precede AddBoardController, which takes the size of the view from the model.
        ApplyLevelDelta(board, index);
        AddBoardController(board, index);
        ListenTo(board);
    }
    // Subscribing loops over the controllers, so it has to wait until the loop above has added
    // them all.
    SubscribeToCommand(Delegate(this, &LevelController::OnCollectDooberCommand));
    SubscribeToCommand(Delegate(this, &LevelController::OnPathMoveCommand));
    SubscribeToCommand<ValueCommand<int32_t>>(
        {this, [this](ValueCommand<int32_t> &command) { ShowNumber(command.bindingKey, command.value); }});
    if (Contiguous() && !boards.empty())
        JoinBoards();

    for (const Ref<Norvex::TextView> &view : intGoalViews) {
        if (const IntGoal *goal = view ? FindIntGoal(view->BindingKey()) : nullptr) {
            view->Show();
            view->SetCount(goal->Count());
        }
    }
}

// Only the first LevelDelta in TuningDatas counts; the loop ends with it, whether or not it holds
// an entry for this board.
void LevelController::ApplyLevelDelta(BoardSimulatorComponent &board, int32_t index) const {
    for (const std::shared_ptr<TuningData> &data : TuningDatas) {
        const auto *delta = dynamic_cast<const Tuning::LevelDelta *>(data.get());
        if (!delta)
            continue;
        const LevelDeltaApplier *applier = board.simulator->GetMechanic<LevelDeltaApplier>();
        // An enabled LevelDeltaApplier that has this very object as its tuning takes care of the
        // delta, so applying it here would do so twice. The pointers are compared, not the
        // contents.
        const bool rulesApplyIt =
            applier && applier->isEnabled && board.simulator->GetTuningData<Tuning::LevelDelta>() == delta;
        // Boards beyond the end of the list stay unchanged: with two entries, the board at index 2
        // gets none.
        if (!rulesApplyIt && delta->board && index < std::ssize(*delta->board))
            board.ApplyDelta((*delta->board)[index]);
        return;
    }
}

void LevelController::AddBoardController(BoardSimulatorComponent &board, int32_t index) {
    const BoardModel &model = board.simulator->Board();
    BoardView &view = boardSetView->Add(model.Size(), board.offset);
    view.SetName(Format("Board {0}", index));
    AddBlockMask(model, view, view.aboveLiquidMask.Get());
    AddBlockMask(model, view, view.underLiquidMask.Get());

    const auto controller = std::make_shared<BoardController>(board.simulator, view);
    LevelSimulator::ApplyPropertyOverrides(*board.simulator);
    // In a contiguous level, JoinBoards creates the tiles instead, since the shared border can
    // only be built once all boards are there.
    if (!Contiguous())
        controller->Part<TileSetController>().Sync();
    controller->FinalizeBoard(true);
    // Counts the goals only now, since tuning and mechanics may have changed them.
    board.initialBlockGoalTotal = board.simulator->TotalGoalCount(false);
    boardControllerMux.Add(controller);
    // Stays hidden until SelectBoard or the preview shows it.
    view.Hide();
}

void LevelController::AddBlockMask(const BoardModel &board, const BoardView &view, SpriteMask *spriteMask) {
    if (!spriteMask)
        return;
    const auto isPlayed = [](const TileModel &tile) { return !tile.isEmpty; };
    // The mask keeps a pointer to the model, which belongs to the simulator. Empty tiles are left
    // out, so the mask follows the shape of the board and not its full rectangle.
    blockMasks.emplace_back(&board, view, BoardViewMask::Options{.spriteMask = spriteMask, .filter = isPlayed});
    spriteMask->GetTransform()->SetParent(view.GetTransform());
}

void LevelController::ListenTo(BoardSimulatorComponent &board) {
    board.simulator->onPostBreakBlock.Add(Delegate(this, &LevelController::OnBoardBreakBlock));
    board.OnMoveConsumed().Add(Delegate(this, &LevelController::OnMoveConsumed));
    board.OnScoreDelta().Add(Delegate(this, &LevelController::OnScoreDelta));
}

// Needs at least one board, because the maximum of an empty range is undefined.
void LevelController::JoinBoards() {
    SyncTileViewsWithModel();
    const std::vector<BoardController *> boards = Boards();
    const BoardController *widest = std::ranges::max(boards, {}, [](auto *board) { return board->Board().Size().x; });
    const BoardController *tallest = std::ranges::max(boards, {}, [](auto *board) { return board->Board().Size().y; });
    // Width and height may come from different boards: for 9 by 7 and 6 by 10, the window is 10 by
    // 11 tiles, one more than the largest size each way.
    boardSetView->InitTransitionMask({widest->Board().Size().x + 1, tallest->Board().Size().y + 1}, widest->View());

    for (int32_t index = 0; index < std::ssize(boards); index++) {
        if (LiquidController *liquid = boards[index]->GetLiquidController()) {
            liquid->Show(liquid->CurrentLevel(), index, false);
            // Works only after InitTransitionMask, since TransitionMask is null before it.
            liquid->SetTransitionMask(boardSetView->TransitionMask()->Mask());
        }
    }
}

// --- All boards ---

std::vector<BoardController *> LevelController::Boards() {
    std::vector<BoardController *> boards;
    for (const std::shared_ptr<BoardController> &board : boardControllerMux.Members())
        boards.push_back(board.get());
    return boards;
}

std::vector<BoardController *> LevelController::AssembledBoards(std::string_view context) {
    // Only logs. The list is then empty, so the caller's loop does nothing.
    if (!isAssembled)
        LogError(context, "members is null ");
    return Boards();
}

bool LevelController::GoalsAreMet() const {
    return std::ranges::all_of(boardControllerMux.Members(), [](const auto &board) {
        const BlockGoalSet *goals = board->GetSimulator().GetBlockGoalSet();
        // A board without goals counts as done. With no controllers at all, the result is true as
        // well.
        return !goals || goals->IsComplete();
    });
}

bool LevelController::IsGameOver() const {
    return std::ranges::all_of(boardControllerMux.Members(), &BoardController::IsGameOver);
}

void LevelController::SubscribeToCommandStream(const Delegate<void(Command &)> &onCommand) {
    for (BoardController *board : Boards())
        board->Commands().onResolve.Add(onCommand);
}

void LevelController::UnsubscribeFromCommandStream(const Delegate<void(Command &)> &onCommand) {
    for (BoardController *board : Boards())
        board->Commands().onResolve.Remove(onCommand);
}

// --- Views ---

void LevelController::MountBoardView(Transform &root) {
    if (BoardController *board = CurrentBoard())
        board->MountBoardView(root);
}

void LevelController::SyncTileViewsWithModel() {
    const auto &placed = boardSimulatorMux.Members();
    // Takes a cell in the level's coordinates. For a board at offset (9, 0), cell (11, 3) is
    // looked up as (2, 3). A cell that lies on none of the boards is empty, and so is one whose
    // tile is empty everywhere.
    const auto isEmpty = [&](const Vector2Int &cellOfLevel) {
        return std::ranges::none_of(placed, [&](const auto &board) {
            const TileModel *tile = board->simulator->Board().TryGetTileModel(cellOfLevel - board->offset);
            return tile && !tile->isEmpty;
        });
    };
    contiguousBorderViews.clear();
    const std::vector<BoardController *> boards = Boards();
    for (size_t index = 0; index < boards.size(); index++) {
        auto &tiles = boards[index]->Part<TileSetController>();
        // Must come first, since the border is attached to the tile views that this creates.
        tiles.Sync();
        // The first board's builder serves all boards. Without one, there is no shared border.
        const TileBorderBuilder *builder = boards.front()->Definition().tileBorderBuilder.Get();
        for (const Vector2Int &cell : GridCells(boards[index]->Board().GridSize())) {
            // Passing the cell with its offset lets the builder test neighbours across boards, so
            // a tile of the next board does not count as empty.
            if (const TileView *tile = tiles.GetTileView(cell); tile && builder)
                builder->BuildBorder(cell + placed[index]->offset, tile->View(), isEmpty, contiguousBorderViews);
        }
    }
    for (const Ref<BorderView> &border : contiguousBorderViews)
        border->Hide();
}

void LevelController::ShowContiguousBorders(bool show) {
    if (!Contiguous())
        return;
    const auto setShown = [](const std::vector<Ref<BorderView>> &borders, bool isShown) {
        for (const Ref<BorderView> &border : borders) {
            if (border)
                isShown ? border->Show() : border->Hide();
        }
    };
    // The two kinds of border are exclusive: showing the shared one hides those of the single
    // boards, and the reverse.
    setShown(contiguousBorderViews, show);
    for (BoardController *board : Boards())
        setShown(board->Part<TileSetController>().Borders(), !show);
}

void LevelController::SyncLiquidViewWithModel() {
    for (BoardController *board : Boards())
        board->SyncLiquidViewWithModel();
}

// Without a current board or liquid, onComplete runs at once, so a caller that waits for it still
// goes on.
void LevelController::SetLiquidPosition(float level, bool animate, const Action &onComplete, float timeScale) {
    if (LiquidController *liquid = CurrentBoard() ? CurrentBoard()->GetLiquidController() : nullptr)
        liquid->SetDepth(level, animate, onComplete, timeScale);
    else
        onComplete();
}

}
