/*
 * Makes the moves of a level by simulated drags, judging by the state that the game's services
 * report. PlayToTheEnd repeats AwaitTurn, UsePowers, AwaitTurn and Move; Move picks two
 * neighbouring cells and hands them to Swap, which drags and then waits for the board to react. A
 * level runs on one of two engines, and a null from BoardThatPlaysOn stands for the usual one. The
 * level manager and the board are looked up anew at each use, so no pointer to them outlives a
 * change of level here.
 */
#include "Application/Tours/AutoPlayer.h"

#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "BoardPowers/ManagerModules.h"
#include "Engine/Services/BlockadeService.h"
#include "Foundation/Format.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Hostside/Scene/Stage.h"
#include "MatchGame/Presentation/BoardController.h"
#include "SecondEngine/Games/BlockGoals.h"
#include "SecondEngine/Matching/MatchMechanic.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

using MatchGame::LevelState;

static LevelManager *FindLevelManager() {
    // The cast also gives null for a manager of another type. LevelStatus turns null into
    // UNLOADED.
    return dynamic_cast<LevelManager *>(Norvex::Services::Container().ResolveOpt<MatchGame::ILevelManager>());
}

static LevelState LevelStatus() {
    const LevelManager *levels = FindLevelManager();
    return levels ? levels->LevelStatus() : LevelState::UNLOADED;
}

static GameMoves &MovesOfLevel() {
    // This also guards the dereference below, since the status is UNLOADED when there is no
    // manager.
    if (LevelStatus() == LevelState::UNLOADED)
        throw TourFailure("No level is being played");
    return *FindLevelManager()->GetModule<GameMoves>();
}

// Returns the second engine's board; null if the level is played on the usual one.
static PuzzleGame::BoardSimulator *BoardThatPlaysOn() {
    const LevelManager *levels = FindLevelManager();
    if (!levels || levels->GetLevelType() != MatchGame::LevelType::NEW_ENGINE)
        return nullptr;
    const auto boards = Stage::Current().FindComponents<PuzzleGame::Reference::BoardController>();
    return boards.empty() ? nullptr : &boards.front()->Simulator();
}

// Chooses the possible move that is closest to the pieces that the goals ask for; without wantsToWin, the farthest.
static std::optional<std::array<Vector2Int, 2>> ChooseMove(PuzzleGame::BoardSimulator &board, bool wantsToWin) {
    const std::vector<PuzzleGame::IBlockGoal *> goals = board.GetIBlockGoalList();
    const auto isWanted = [&](const PuzzleGame::Block &block) {
        return std::ranges::any_of(goals, [&](const PuzzleGame::IBlockGoal *goal) { return goal->MatchesDef(block); });
    };
    std::vector<Vector3Int> wanted;
    for (const PuzzleGame::Block &block : board.Blocks()) {
        if (isWanted(block))
            wanted.push_back(block.Cell());
    }
    auto &match = *board.TryGetSimulatedComponent<PuzzleGame::MatchMechanic>();
    std::optional<std::array<Vector2Int, 2>> best;
    int32_t bestDistance = 0;
    for (const Vector3Int &cell : board.Cells()) {
        // Counts steps along the grid: from a cell at 1,3 to a wanted piece at 4,2 it is 3 + 1 =
        // 4. If no piece is wanted, each cell keeps the maximum, and the first possible move is
        // chosen.
        int32_t distance = std::numeric_limits<int32_t>::max();
        for (const Vector3Int &aim : wanted)
            distance = std::min(distance, std::abs(aim.x - cell.x) + std::abs(aim.y - cell.y));
        // Two directions are enough, since the pair with the opposite neighbour comes up when that
        // neighbour is the cell.
        for (const Vector3Int &way : {Vector3Int(1, 0, 0), Vector3Int(0, 1, 0)}) {
            // The comparison is strict, so the earlier of two equally distant moves stays. It also
            // comes before the search for matches, which then runs only for moves that would
            // replace the best one.
            const bool isBetter = !best || (wantsToWin ? distance < bestDistance : distance > bestDistance);
            if (!isBetter || !match.CellsHasFutureMatches(cell, cell + way))
                continue;
            best = {cell.XY(), (cell + way).XY()};
            // If one of the two cells is empty, the move begins at the other one, which has the piece.
            if (!board.GetBlock(cell))
                std::swap((*best)[0], (*best)[1]);
            bestDistance = distance;
        }
    }
    return best;
}

void AutoPlayer::SeedNextBoard(int32_t seed) {
    // Once a board exists, the seed is left as it is.
    if (LevelManager *levels = FindLevelManager(); levels && !levels->GetBoardController())
        levels->CurrentLevelSeed().Value = seed;
}

Objection AutoPlayer::WhyNotReady() {
    if (LevelStatus() != LevelState::PLAYING)
        return "No level is being played";
    const int32_t state = Norvex::ServiceRef<InputControllerService>()->InputController().InputState();
    return Unless(state == InputState::SWAP && !Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input),
                  "The board takes no moves");
}

float AutoPlayer::Progress() {
    const LevelManager &levels = *FindLevelManager();
    const auto *goals = levels.GetBoardController()->CurrentBoard()->GetSimulator().GetBlockGoalSet();
    // With 20 goals at the start and a count of 5 now, this gives 1 - 5/20 = 0.75. The lower bound
    // of 1 prevents a division by zero. The level and its board must exist, as neither is checked
    // here.
    return goals ? 1 - float(goals->TotalGoalCount()) / float(std::max(levels.GameStartGoalCount(), 1)) : 0;
}

int32_t AutoPlayer::MovesLeft() { return MovesOfLevel().GetValue(); }
void AutoPlayer::SetMovesLeft(int32_t moves) {
    if (PuzzleGame::BoardSimulator *board = BoardThatPlaysOn())
        board->TryGetSimulatedComponent<PuzzleGame::MoveCount>()->SetMovesRemaining(moves);
    else
        MovesOfLevel().SetValue(moves);
}

AutoPlayer::AutoPlayer(Tour &tour, MatchGame::SimplePlayer::Kind kind)
    : tour(tour), player(kind, tour.Seed()), wantsToWin(kind != MatchGame::SimplePlayer::Hopeless) {
    // Waits for the new level, since the one before may still be there.
    tour.WaitUntil([] { return Unless(LevelStatus() == LevelState::PLAYING, "No level is being played"); });
}

bool AutoPlayer::AwaitTurn() {
    const auto isOver = [] { return LevelStatus() == LevelState::WON || LevelStatus() == LevelState::LOST; };
    tour.WaitUntil([&] {
        ReadOn();
        const PuzzleGame::BoardSimulator *board = BoardThatPlaysOn();
        // The end of the level has to be asked first: WhyNotReady objects to any status but
        // PLAYING, so the wait could not end on a won or lost level.
        return isOver() ? Objection() : board && board->IsBusy() ? "The board is still moving" : WhyNotReady();
    });
    return !isOver();
}

void AutoPlayer::ReadOn() {
    if (!tour.SwitchesNothingOff())
        return;
    // Looks just once and doesn't wait, so that it can be called within the conditions of other
    // waits. A tap still plays two frames there.
    if (const Sight::Aim next = Sight::AimAt("Tutorial/Next"); next.point && next.obstacle.empty())
        Finger(tour).Tap(*next.point);
}

void AutoPlayer::Move() {
    if (!AwaitTurn())
        throw TourFailure("The level is over");
    if (PuzzleGame::BoardSimulator *board = BoardThatPlaysOn()) {
        const auto move = ChooseMove(*board, wantsToWin);
        if (!move)
            throw TourFailure("The board has no move");
        return Swap((*move)[0], (*move)[1]);
    }
    // On the usual engine, the SimplePlayer chooses according to its kind; ChooseMove above serves
    // only the second engine.
    const auto move = player.ChooseMove(FindLevelManager()->GetBoardController()->CurrentBoard()->GetSimulator());
    if (!move)
        throw TourFailure("The board has no move");
    Swap((*move)[0], (*move)[1]);
}

void AutoPlayer::Swap(const Vector2Int &from, const Vector2Int &to) {
    Finger finger(tour);
    const Vector2 start = finger.Reach([&] {
        ReadOn();
        return Sight::AimAtCell(from);
    });
    // Read after Reach, which may let many frames pass, so that only this drag can lie between the
    // two counts.
    const int32_t movesBefore = MovesLeft();
    finger.Drag(start, Sight::AimAtCell(to).point.value(), SteppedTime::usualFrame);
    const Objection refusal =
        Format("The board did not take the move from {0},{1} to {2},{3}", from.x, from.y, to.x, to.y);
    // A board that stops taking input has accepted the move. On the second engine, a lower number
    // of moves counts as well, even if the board is ready again by then.
    const auto isTaken = [&] { return !WhyNotReady().empty() || (BoardThatPlaysOn() && MovesLeft() < movesBefore); };
    tour.WaitUntil([&] { return Unless(isTaken(), refusal); }, TimeSpan::FromSeconds(1));
}

void AutoPlayer::UsePowers() {
    const Norvex::ServiceRef<IPowerManagerService> powers;
    const BoardPowers::IPowerManager *manager = powers ? powers->Manager() : nullptr;
    auto *user = manager ? manager->Modules().GetModule<BoardPowers::SoakTesterModule>() : nullptr;
    if (!user)
        return;
    // Tries to use charged powers until none is left. One whose last charge is still flying to it doesn't act yet.
    std::string power;
    // Each check may set off another power, so this one wait covers them all. It also ends when
    // the level does, because a power can win it.
    tour.WaitUntil([&] {
        const bool isOver = LevelStatus() != LevelState::PLAYING;
        return Unless(isOver || user->UsePowerIfAble(power) == BoardPowers::PowerStatus::None,
                      "The power " + power + " is charged, and does not act");
    });
}

bool AutoPlayer::PlayToTheEnd(void (*beforeMove)()) {
    constexpr int mostTurns = 300;
    for (int turn = 0; AwaitTurn(); ++turn) {
        // Reached with turn 300 only after 300 moves, and only if the level still awaits another
        // one.
        if (turn == mostTurns)
            throw TourFailure(Format("The level is not over after {0} moves", mostTurns));
        if (wantsToWin)
            UsePowers();
        // The powers may have ended the level. Without this second wait, beforeMove would run on a
        // finished level and Move would throw.
        if (!AwaitTurn())
            break;
        if (beforeMove)
            beforeMove();
        Move();
    }
    return LevelStatus() == LevelState::WON;
}

}
