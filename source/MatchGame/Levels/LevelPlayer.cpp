/*
 * Chooses a move for a match board and enters it as input. ChooseMove collects the possible moves,
 * then either draws one or lets FindBest try each of them on `lookAhead`, a copy of the board.
 * Make serves the real board as well as that copy, and leaves resolving to its caller.
 */
#include "MatchGame/Levels/LevelPlayer.h"

#include "MatchGame/Mechanics/Matching/Match.h"

namespace MatchGame {

namespace {

constexpr std::string_view playerContext = "LevelPlayer";

}

LevelPlayer::LevelPlayer(Kind kind, int32_t seed) : kind(kind), random(seed) {
    // The handler holds `this`, so a player must stay at its address.
    lookAhead.onScoreDelta.Add([this](int32_t gained, Queue &) { points += gained; });
}

std::optional<MatchMaker::Move> LevelPlayer::ChooseMove(Simulator &board) {
    const Match *match = board.GetMechanic<Match>();
    if (!match)
        return {};
    const auto &rules = static_cast<const MechanicDefinitionOf<Match> &>(match->Definition()).prototype;
    MatchMaker matchMaker(match->Depth());
    std::vector<MatchMaker::Move> moves;
    matchMaker.FindMoves(board.Board(), rules.SelectShapes(board.Board()), MatchCombos(rules.matchCombos), moves);
    if (moves.empty())
        return {};
    return kind == Random ? moves[random.NextInt(0, moves.size())] : FindBest(moves, board);
}

void LevelPlayer::Make(const MatchMaker::Move &move, Simulator &board) {
    const auto &[from, to] = move;
    board.InjectInput<SwapInput>(playerContext, DualVector2{from, to});
    if (from == to)
        board.InjectInput<DoubleTapInput>(playerContext, from);
}

// The fewest goals left, then the most points. The clone has a future of its own, for a player can't know it.
MatchMaker::Move LevelPlayer::FindBest(const std::vector<MatchMaker::Move> &moves, const Simulator &board) {
    MatchMaker::Move best = moves.front();
    std::pair<int32_t, int32_t> bestValue(std::numeric_limits<int32_t>::min(), 0);
    for (const MatchMaker::Move &move : moves) {
        lookAhead.CopyFrom(board);
        lookAhead.Board().random.Seed(random.NextInt(0, std::numeric_limits<int32_t>::max()));
        points = 0;
        Make(move, lookAhead);
        lookAhead.Resolve(playerContext, &lookAhead.CountingQueue());
        const BlockGoalSet *goals = lookAhead.GetBlockGoalSet();
        const int32_t sign = kind == Hopeless ? -1 : 1;
        // Pairs compare goals first. Greedy sees 4 goals left with 50 points as (-4, 50), which
        // beats (-5, 100). Hopeless flips both signs, so there (5, -100) beats (4, -50). On a tie
        // the earlier move stays.
        const std::pair value(goals ? -sign * goals->TotalGoalCount() : 0, sign * points);
        if (value > bestValue) {
            bestValue = value;
            best = move;
        }
    }
    return best;
}

}
