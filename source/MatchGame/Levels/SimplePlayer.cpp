#include "MatchGame/Levels/SimplePlayer.h"

#include "MatchGame/Mechanics/Difficulty/PerMoveProgressCalculator.h"
#include "MatchGame/Mechanics/Matching/Match.h"

namespace MatchGame {

namespace {

constexpr std::string_view playerContext = "LevelPlayer";

// Returns how many steps are left in goals that take several, such as a fruit roll, which breaks piece by piece.
int32_t StepsLeft(const Simulator &board) {
    int32_t steps = 0;
    for (const std::unique_ptr<Mechanic> &mechanic : board.Mechanics().Mechanics())
        steps += mechanic->TotalProgressIndex() - mechanic->CurrentProgressIndex();
    return steps;
}

// Returns the progress towards the goals, which includes how far an ingredient has moved.
double MeasureProgress(Simulator &board) {
    auto *calculator = board.GetMechanic<PerMoveProgressCalculator>();
    if (!calculator)
        return 0;
    calculator->Apply(board.CountingQueue());
    return calculator->Progress();
}

}

SimplePlayer::SimplePlayer(Kind kind, int32_t seed) : kind(kind), random(seed) {
    lookAhead.onScoreDelta.Add([this](int32_t gained, Queue &) { points += gained; });
}

std::vector<MatchMaker::Move> SimplePlayer::FindMoves(Simulator &board) {
    const Match *match = board.GetMechanic<Match>();
    if (!match)
        return {};
    const auto &rules = static_cast<const MechanicDefinitionOf<Match> &>(match->Definition()).prototype;
    MatchMaker &matchMaker = matchMakers.try_emplace(match->Depth(), match->Depth()).first->second;
    std::vector<MatchMaker::Move> moves;
    matchMaker.FindMoves(board.Board(), rules.SelectShapes(board.Board()), MatchCombos(rules.matchCombos), moves);
    return moves;
}

std::optional<MatchMaker::Move> SimplePlayer::ChooseMove(Simulator &board) {
    const std::vector<MatchMaker::Move> moves = FindMoves(board);
    if (moves.empty())
        return {};
    return kind == Random ? moves[random.NextInt(0, moves.size())] : FindBest(moves, board);
}

void SimplePlayer::Make(const MatchMaker::Move &move, Simulator &board, std::string_view context) {
    const auto &[from, to] = move;
    board.InjectInput<SwapInput>(context, DualVector2{from, to});
    if (from == to)
        board.InjectInput<DoubleTapInput>(context, from);
}

// Tries each move on a copy of the board, with other random numbers, as a player can't foresee the real ones. The
// fewest goals left are best, then the most progress, then the most points. Hopeless takes the worst move.
MatchMaker::Move SimplePlayer::FindBest(const std::vector<MatchMaker::Move> &moves, const Simulator &board) {
    // Measures once before any move is tried, since the progress of a new ingredient counts from where it is first
    // measured.
    position.CopyFrom(board);
    MeasureProgress(position);

    MatchMaker::Move best = moves.front();
    std::optional<std::tuple<int32_t, int32_t, double, int32_t>> bestValue;
    for (const MatchMaker::Move &move : moves) {
        lookAhead.CopyFrom(position);
        lookAhead.Board().random.Seed(random.NextInt(0, std::numeric_limits<int32_t>::max()));
        points = 0;
        Make(move, lookAhead);
        lookAhead.Resolve(playerContext, &lookAhead.CountingQueue());

        const int32_t sign = kind == Hopeless ? -1 : 1;
        const std::tuple value(-sign * lookAhead.TotalGoalCount(false), -sign * StepsLeft(lookAhead),
                               sign * MeasureProgress(lookAhead), sign * points);
        if (value > bestValue) {
            bestValue = value;
            best = move;
        }
    }
    return best;
}

}
