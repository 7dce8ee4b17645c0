/*
 * Turns the events of one game into statistics. Points and broken pieces arrive through delegates
 * on the registered board, while the player of the game reports moves and passes in the boards
 * whose goals are to be measured. The starting amounts must be stored before the first move, as
 * later measurements are recorded along with them. Once extra moves begin, points and moves go to
 * separate numbers, and EndGame writes the outcome and detaches from the board.
 */
#include "LevelEditor/Soak/GameRecorder.h"

#include "Foundation/Format.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"

namespace LevelEditor {

using namespace MatchGame;

// --- Scores and broken pieces ---

void GameRecorder::RegisterScores(Simulator &newBoard) {
    // Detaches from the previous board first. Registering the same board twice would otherwise
    // count its points twice.
    UnregisterScores();
    board = &newBoard;
    board->onScoreDelta.Add(Delegate(this, &GameRecorder::OnScoreDelta));
    board->onBreakBlock.Add(Delegate(this, &GameRecorder::IncrementBlocksBroken));
}

void GameRecorder::UnregisterScores() {
    if (!board)
        return;
    board->onScoreDelta.Remove(Delegate(this, &GameRecorder::OnScoreDelta));
    board->onBreakBlock.Remove(Delegate(this, &GameRecorder::IncrementBlocksBroken));
    board = nullptr;
}

void GameRecorder::IncrementScore(int32_t points) {
    gameStats.AddStat(extraMovesUsed ? StatType::DB_SCORE : StatType::SCORE, static_cast<float>(points));
}

void GameRecorder::IncrementBlocksBroken(BreakContext &context, uint32_t, Queue &) {
    // Adds 1 only if the block is completely broken, so a block that takes several hits counts
    // once.
    piecesBrokenPerMove += context.TargetIsCompletelyBroken();
}

void GameRecorder::BeginExtraMoves() {
    extraMovesUsed = true;
    // Lets DB_SCORE go on from the score so far. With a SCORE of 500, another 100 points make
    // DB_SCORE 600, while SCORE stays 500. A second call would add SCORE again.
    gameStats.AddStat(StatType::DB_SCORE, std::max(gameStats.GetStat(StatType::SCORE), 0.0F));
}

int32_t GameRecorder::CurrentScore() const {
    const float score = gameStats.GetStat(extraMovesUsed ? StatType::DB_SCORE : StatType::SCORE);
    return static_cast<int32_t>(std::max(score, 0.0F));
}

// --- Goals ---

namespace {

struct GoalAmount {
    int32_t left = 0;
    int32_t total = 0;
};

// Returns what is left of the goal, and its total. For some goals, a mechanic or the detector's customProgress measures
// this.
GoalAmount Measure(const BlockGoal &goal, const Simulator &board) {
    const BlockDetector *const detector = goal.blockDetector.Get();
    if (const CustomGoalProgress *const progress = detector ? detector->customProgress.Get() : nullptr) {
        const int32_t left = progress->Progress(board.Board());
        // Only the remainder is known here, so it also serves as the total. It is the starting
        // amount only if measured before the first move.
        return {left, left};
    }
    // A mechanic counts upwards: at 3 of 10, 7 are left.
    if (const Mechanic *const mechanic = detector ? board.Mechanics().Find(IdOf(detector->mechanicProgress)) : nullptr)
        return {mechanic->TotalProgressIndex() - mechanic->CurrentProgressIndex(), mechanic->TotalProgressIndex()};
    return {goal.count, goal.count};
}

// Fills amounts[goal][board]. The board with the most goals sets the number of rows, up to
// MAX_NUM_GOALS, and a board without a goal gets 0. Boards with 1 and 3 goals give three rows of
// two, in which amounts[2][0] is 0.
template <typename Take>
void MeasureAll(const GameRecorder::Boards &boards, SoakGameStats::GoalAmounts &amounts, Take take) {
    size_t goalCount = 0;
    for (const Simulator *board : boards) {
        if (const BlockGoalSet *const goals = board->GetBlockGoalSet())
            goalCount = std::max(goalCount, goals->Goals().size());
    }
    amounts.resize(std::min(goalCount, size_t(SoakGameStats::MAX_NUM_GOALS)));
    for (size_t goal = 0; goal < amounts.size(); ++goal) {
        amounts[goal].resize(boards.size());
        for (size_t i = 0; i < boards.size(); ++i) {
            const BlockGoalSet *const goals = boards[i]->GetBlockGoalSet();
            const bool hasGoal = goals && goal < goals->Goals().size();
            amounts[goal][i] = hasGoal ? take(Measure(goals->Goals()[goal], *boards[i])) : 0;
        }
    }
}

}

void GameRecorder::InitializeListForGoalAndBoardAmounts(const Boards &boards) {
    MeasureAll(boards, MultiGoalStartingAmounts, [](const GoalAmount &amount) { return std::max(amount.total, 0); });
    gameStats.levelGoalCountMultiple = MultiGoalStartingAmounts;
    UpdateMultiGoalsLeft(boards);
}

void GameRecorder::UpdateMultiGoalsLeft(const Boards &boards) {
    MeasureAll(boards, MultiGoalsLeft, [](const GoalAmount &amount) { return std::max(amount.left, 0); });
    // A goal that is only added during the game has a starting amount of 0.
    MultiGoalStartingAmounts.resize(MultiGoalsLeft.size(), std::vector<int32_t>(boards.size()));
}

// --- Moves, and the end of the game ---

void GameRecorder::SetMoveInfoAfterLoad(int32_t finalMoveCount, const Simulator &loaded) {
    SetOwnMovesLeft(finalMoveCount);
    const auto *const delta = loaded.GetTuningData<Tuning::LevelDelta>();
    gameStats.SetStat(StatType::TUNING_LVLDELTA_MOVE_COUNT, static_cast<float>(delta ? delta->moveCount : 0));
    gameStats.SetStat(StatType::TUNING_LVLDELTA_MOVE_ADJ, static_cast<float>(delta ? delta->moveAdjustment : 0));
}

void GameRecorder::SetOwnMovesLeft(int32_t count) {
    ownMovesLeft = count;
    // LEVEL_MOVES is the moves made plus those left. After 12 moves with 8 left it is 20; if a
    // booster raises the 8 to 13, it becomes 25.
    const float made = std::max(gameStats.GetStat(StatType::MOVES_MADE_EXCLUDING_EXTRA), 0.0F);
    gameStats.SetStat(StatType::LEVEL_MOVES, made + static_cast<float>(count));
}

void GameRecorder::HandleMoveEndStats(const Boards &boards, int32_t index, bool updateLast) {
    // The amounts must be measured anew before they are recorded below. With updateLast, the piece
    // count of the last move is kept.
    UpdateMultiGoalsLeft(boards);
    if (!updateLast)
        piecesBrokenByLastMove = piecesBrokenPerMove;
    gameStats.AddMoveEndStats(MultiGoalsLeft, MultiGoalStartingAmounts, piecesBrokenByLastMove, index, updateLast);
}

void GameRecorder::AddLostGameGoalStats(const Boards &boards) {
    UpdateMultiGoalsLeft(boards);
    // Adds up what is left of all goals on all boards: rows {3, 0} and {2, 1} give 6.
    gameStats.AddStat(StatType::GOALS_LOSS, static_cast<float>(AggregatableStats::Sum(MultiGoalsLeft)));
    gameStats.SetGoalsPerBoardStat(MultiGoalsLeft);
}

void GameRecorder::SetMovesLeftStat() { gameStats.SetStat(StatType::MOVES_LEFT, static_cast<float>(ownMovesLeft)); }

bool GameRecorder::IncrementMovesMade(int32_t movesLeft) {
    gameStats.AddStat(StatType::MOVES_MADE);
    if (extraMovesUsed) {
        gameStats.AddStat(StatType::DB_EXTRA_MOVES_MADE);
        return false;
    }
    // The move must be counted before SetOwnMovesLeft adds made and left. From 12 made and 8 left,
    // this gives 13 + 7 = 20; in the other order, LEVEL_MOVES would drop to 19.
    gameStats.AddStat(StatType::MOVES_MADE_EXCLUDING_EXTRA);
    SetOwnMovesLeft(movesLeft);
    // The flag is only set once no moves are left, and it stays set. So true is returned at most
    // once, even if moves are added later and used up again.
    return movesLeft < 1 && !std::exchange(areMovesUsedUp, true);
}

void GameRecorder::EndGame(bool isWon, const Boards &boards, int32_t index) {
    // What counts is an extra move that was made, not one that was merely granted.
    const bool withExtraMoves = gameStats.GetStat(StatType::DB_EXTRA_MOVES_MADE) >= 1;
    gameStats.SetStat(!isWon ? StatType::GAME_LOST : withExtraMoves ? StatType::GAME_WON_DB : StatType::GAME_WON, 1);
    int32_t shuffles = 0;
    for (const Simulator *each : boards) {
        const Shuffle *const shuffle = each->GetMechanic<Shuffle>();
        shuffles += shuffle ? shuffle->Count() : 0;
    }
    gameStats.SetStat(StatType::NUM_SHUFFLES, static_cast<float>(shuffles));
    SetMovesLeftStat();
    // Rewrites the last move's record, so that it has the final goal amounts.
    HandleMoveEndStats(boards, index, true);
    UnregisterScores();
}

std::string GameRecorder::HashOf(const Simulator &board) {
    // The cast keeps only 32 bits, so different boards may share a hash. std::hash promises equal
    // results only within one run of the program, so hashes from separate runs may not be
    // comparable.
    return ToText(static_cast<int32_t>(std::hash<std::string>()(DescribeBoard(board.Board()))));
}

}
