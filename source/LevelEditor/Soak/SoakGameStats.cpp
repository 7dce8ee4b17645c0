/*
 * Fills the record of a game and condenses the records of many games into numbers and texts for
 * reports. While a game runs, the members store amounts by move and by board. Afterwards the
 * static functions take a span of games and average over them. Numbered statistics, such as those
 * of goals and powers, are reached by an offset from the first one, so each loop or lookup limits
 * its index before it uses StatFrom.
 */
#include "LevelEditor/Soak/SoakGameStats.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "MatchGame/Board/Cells.h"

namespace LevelEditor {

using namespace MatchGame;

// Needs enumerators with consecutive values: index 0 gives the first itself, index 2 the one two
// places later. The index isn't checked here.
template <typename Stat>
static Stat StatFrom(Stat first, size_t index) {
    return Stat(int32_t(first) + int32_t(index));
}

void SoakGameStats::Reset(float defaultVal) {
    *this = {};
    // Has to follow the assignment, which would otherwise overwrite the default values again.
    AggregatableStats::Reset(defaultVal);
}

// A power that isn't registered, or whose slot is MAX_NUM_POWERS or higher, is ignored without an
// error.
void SoakGameStats::CountPower(const std::string &power) {
    const auto slot = powersRegistry.find(power);
    if (slot != powersRegistry.end() && slot->second < MAX_NUM_POWERS)
        AddStat(StatFrom(StatType::POWER_1_USAGE, size_t(slot->second)));
}

void SoakGameStats::MergeValidationResults(const PexlarError &results) {
    if (!validateResults) {
        validateResults = results;
        return;
    }
    if (results.data.IsNull())
        return;
    const auto *const more = results.data.Unbox<PexlarUtils::ValidationResults>();
    // Two lists are joined, with the older results first. If either side holds something other
    // than such a list, the new data replaces the old.
    if (const auto *const own = validateResults->data.Unbox<PexlarUtils::ValidationResults>(); own && more) {
        PexlarUtils::ValidationResults all = *own;
        all.insert(all.end(), more->begin(), more->end());
        validateResults->data = Value::Box(std::move(all));
    } else {
        validateResults->data = results.data;
    }
    // An error sticks: a later result without an error doesn't reset the type, while a later error
    // replaces it.
    if (!results.NoError())
        validateResults->errorType = results.errorType;
}

// Returns null for a move the game never reached. The pointer leads into perMoveStats, so it must
// not be kept while moves are added.
const SoakMoveStats *SoakGameStats::GetMoveStats(int32_t moveNumber) const {
    return IsInside(moveNumber, static_cast<int>(perMoveStats.size())) ? &perMoveStats[size_t(moveNumber)] : nullptr;
}

void SoakGameStats::AddMoveEndStats(const GoalAmounts &goalsLeft, const GoalAmounts &goalStartingAmounts,
                                    int32_t piecesBroken, int32_t board, bool updateLast) {
    using Move = SoakMoveStats::StatType;
    // An update needs an existing move and existing boards, and back() on an empty list would be
    // undefined.
    if (updateLast && (perMoveStats.empty() || perBoardStats.empty()))
        return;
    SoakMoveStats added;
    // Refers either to the last stored move or to the local one, so the code below serves both
    // cases. The local one is stored only at the end.
    SoakMoveStats &move = updateLast ? perMoveStats.back() : added;
    move.SetStat(Move::GOALS_LEFT, static_cast<float>(Sum(goalsLeft)));
    move.SetStat(Move::PIECES_BROKEN, static_cast<float>(piecesBroken));
    const int32_t boards = goalsLeft.empty() ? 0 : static_cast<int32_t>(goalsLeft.front().size());
    // Without goals or with an invalid board, a new entry is dropped here, while an updated one
    // keeps the two totals set above.
    if (!IsInside(board, boards))
        return;
    // Once extra moves have been made, the amounts by board stay as they were noted before.
    const bool isLoss = updateLast && GetStat(StatType::DB_EXTRA_MOVES_MADE) <= 0;
    for (size_t goal = 0; goal < std::min(goalsLeft.size(), size_t(MAX_NUM_GOALS)); ++goal) {
        const auto left = static_cast<float>(goalsLeft[goal][size_t(board)]);
        // The starting amounts must have the same shape as goalsLeft. With 5 left of 20, the
        // amount becomes 5 and the ratio 0.25.
        const auto start = static_cast<float>(goalStartingAmounts[goal][size_t(board)]);
        move.SetStat(StatFrom(Move::GOALS_1, goal), left);
        // Despite its name, the ratio is the share that is left. It is 0 for a goal that started with 0.
        move.SetStat(StatFrom(Move::GOALS_COMPLETE_RATIO_1, goal), start > 0 ? left / start : 0);
        if (isLoss && IsInside(board, static_cast<int>(perBoardStats.size())))
            perBoardStats[size_t(board)].SetStat(StatFrom(SoakBoardStats::StatType::GOALS_1_LOSS, goal), left);
    }
    move.SetStat(Move::GAME_WON, gameWon());
    if (!updateLast)
        AddMoveStats(std::move(added));
}

// Writes the amounts of all boards at once. Boards without an entry in perBoardStats are skipped,
// so the entries must have been created before.
void SoakGameStats::SetGoalsPerBoardStat(const GoalAmounts &goalsLeft) {
    for (size_t goal = 0; goal < std::min(goalsLeft.size(), size_t(MAX_NUM_GOALS)); ++goal) {
        for (size_t board = 0; board < std::min(goalsLeft[goal].size(), perBoardStats.size()); ++board)
            perBoardStats[board].SetStat(StatFrom(SoakBoardStats::StatType::GOALS_1_LOSS, goal),
                                         static_cast<float>(goalsLeft[goal][board]));
    }
}

SoakGameStats::GoalsLeftTexts SoakGameStats::GetGoalsLeftEach5Str(std::span<const SoakGameStats> games,
                                                                  int32_t movePeriod) {
    // A period below 1 would keep the loop below from ever ending.
    if (games.empty() || movePeriod < 1)
        return {};
    const auto longest = static_cast<int32_t>(MaxStat(games, StatType::MOVES_MADE));
    const auto allGoals = static_cast<float>(Sum(games.front().levelGoalCountMultiple));
    std::vector<std::string> absolute, percent;
    // Samples backwards from the longest game: 23 moves with a period of 5 give the indexes 18,
    // 13, 8 and 3.
    for (int32_t move = longest - movePeriod; move >= 0; move -= movePeriod) {
        // Stays at -1 while no game has anything left at this move, which ends the lists below.
        float left = -1;
        for (const SoakGameStats &game : games) {
            const SoakMoveStats *const stats = game.GetMoveStats(move);
            const float own = stats ? stats->GetStat(SoakMoveStats::StatType::GOALS_LEFT) : 0;
            if (own > 0)
                left = std::max(left, 0.0F) + own;
        }
        if (left < 0)
            break;
        // Games that were already over count with 0: if one game has 6 left and another has ended,
        // the result is 3. With 12 goals in total, that is 25 percent. The total comes from the
        // first game, so all games should be of the same level.
        left /= static_cast<float>(games.size());
        absolute.push_back(ToText(left, "N1"));
        percent.push_back(ToText(allGoals > 0 ? left / allGoals * 100 : 0, "N1"));
    }
    return {Join(SEPARATOR, absolute), Join(SEPARATOR, percent)};
}

std::string SoakGameStats::GetAggregatePerMoveStat(std::span<const SoakGameStats> games, SoakMoveStats::StatType stat,
                                                   AggregateType aggregateType,
                                                   const Predicate<SoakMoveStats> &predicate) {
    if (games.empty())
        return {};
    float sum = 0;
    // Each game weighs the same, however many moves it had: games with the results 10 and 20 give
    // 15.
    for (const SoakGameStats &game : games)
        sum += AggregateStat(std::span<const SoakMoveStats>(game.perMoveStats), stat, aggregateType, predicate);
    return ToText(sum / static_cast<float>(games.size()), "N2");
}

std::vector<float> SoakGameStats::GetAggregatePerBoardStat(std::span<const SoakGameStats> games,
                                                           SoakBoardStats::StatType stat, AggregateType,
                                                           const std::function<bool(float)> &predicate) {
    std::vector<float> boards;
    float countedGames = 0;
    for (const SoakGameStats &game : games) {
        boards.resize(std::max(boards.size(), game.perBoardStats.size()));
        bool counts = false;
        for (size_t board = 0; board < game.perBoardStats.size(); ++board) {
            const float value = game.perBoardStats[board].GetStat(stat);
            // Negative values count as not set.
            if (value < 0 || (predicate && !predicate(value)))
                continue;
            boards[board] += value;
            counts = true;
        }
        // Adds a game at most once, however many of its boards had a value.
        countedGames += counts;
    }
    // All boards share one divisor. Games with the values (4, -1) and (2, 6) add up to (6, 6), and
    // both boards get 3. If no game counts, dividing by 1 leaves zeros.
    for (float &board : boards)
        board /= std::max(countedGames, 1.0F);
    return boards;
}

}
