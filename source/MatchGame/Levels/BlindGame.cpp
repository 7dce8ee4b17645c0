/*
 * Plays a level to its end without anyone at the controls: an IGamePlayer picks the moves, and an
 * optional companion may use powers instead. Start enters the first board, then PlayOn repeats
 * MakeTurn until the game is over. The outcome is kept in `state`, which is set by callbacks from
 * the goals as well as by the turns themselves, so it can change in the middle of a Resolve. The
 * level and the current board each have a move count, and the two are set together when moves are
 * granted.
 */
#include "MatchGame/Levels/BlindGame.h"

namespace MatchGame {

using enum BlindGame::State;

// Names in logs for the entrance to a board, the end of a won game, and a move.
static constexpr std::string_view PLAY_BLIND_MODE_CONTEXT_0 = "LevelPlayer.PlayBlindMode()[0]";
static constexpr std::string_view PLAY_BLIND_MODE_CONTEXT_1 = "LevelPlayer.PlayBlindMode()[1]";
static constexpr std::string_view BLIND_DO_ONE_MOVE_CONTEXT = "LevelPlayer.BlindModeDoOneMove()";

static BoardInit BoardInitFor(const BlindGameInit &init) {
    BoardInit board;
    board.seed = init.seed;
    // A count of 0 leaves the board's own default in place.
    if (const int32_t moves = init.isUntilWon ? init.maxMoves : init.level->MoveCount())
        board.moveCount = moves;
    // A game may change its tuning data, so it gets copies. Only data that are made for sharing are passed on as they
    // are.
    for (const std::shared_ptr<TuningData> &data : init.tuningData)
        board.tuningData.push_back(data->IsShared() ? data : data->Clone());
    board.gameMode = init.gameMode;
    board.isPrepared = true;
    board.services = init.services;
    return board;
}

// Goes through BoardInitFor so that the seed, moves and tuning data match those of a game. Only
// isPrepared differs.
std::unique_ptr<LevelSimulator> BlindGame::PrepareDefinitions(const BlindGameInit &init) {
    BoardInit board = BoardInitFor(init);
    board.isPrepared = false;
    return std::make_unique<LevelSimulator>(*init.level, board);
}

// Stands in for a missing listener, so the calls need no null check.
static GameListener &NoListener() {
    static GameListener none;
    return none;
}

BlindGame::BlindGame(const BlindGameInit &init, IGamePlayer &player, GameListener *listener)
    : init(init), player(player), listener(listener ? *listener : NoListener()),
      level(*init.level, BoardInitFor(init)) {
    // The rest of the class relies on there being a current board.
    if (level.Boards().empty())
        throw InvalidOperationError("The level has no board to play");
    for (const BoardSimulatorComponent &board : level.Boards()) {
        init.blockRemapping.Register(board.simulator->Board());
        if (BlockGoalSet *const goals = board.simulator->GetBlockGoalSet())
            goals->onComplete.Append({this, [this](bool isMet) {
                                          if (!isMet && !IsOver())
                                              state = Lost;
                                      }});
    }
    level.onCompletedAllGoals.Add([this] {
        if (!IsOver())
            state = Won;
    });
}

BlindGame::~BlindGame() { EndLife(); }

void BlindGame::Start() {
    if (init.isUntilWon) {
        // A game that goes on until it is won may need more moves than the level has. Without moves left, a board would
        // not be shuffled.
        level.SetCurrentMoveCount(init.maxMoves);
        Board().SetCurrentMoveCount(init.maxMoves);
    }
    // Must exist before EnterBoard, which introduces it to the board.
    if (init.companions)
        companion = init.companions();
    EnterBoard();
    if (init.addPreGameBoosters)
        init.addPreGameBoosters(Board());
    // The boosters may have added moves.
    level.SetCurrentMoveCount(Board().CurrentMoveCount());
}

void BlindGame::EnterBoard() {
    // Lets MakeTurn notice when the level has moved on to another board.
    enteredBoard = level.BoardIndex();
    Simulator &board = Board();
    listener.OnEnter(board);
    player.Enter(board);
    if (companion)
        companion->Enter(board);
    // The entrance input is on only while the board resolves, and is taken back before the first
    // turn.
    board.InjectInput<GameEntranceInput>(PLAY_BLIND_MODE_CONTEXT_0, true);
    board.Resolve(PLAY_BLIND_MODE_CONTEXT_0, &board.CountingQueue());
    board.InjectInput<GameEntranceInput>(PLAY_BLIND_MODE_CONTEXT_0, false);
}

// Without a mayGoOn function the game runs to its end. Otherwise it is asked before each turn.
void BlindGame::PlayOn(const MayGoOn &mayGoOn) {
    while (!IsOver()) {
        if (!mayGoOn || mayGoOn())
            MakeTurn();
        else
            End(Stopped);
    }
}

void BlindGame::MakeTurn() {
    // A loop and not a single check, in case the level has moved on again by the time a board has
    // been entered.
    while (!IsOver() && enteredBoard != level.BoardIndex())
        EnterBoard();
    if (IsOver())
        return;
    listener.OnTurnBegin();
    // A turn is either a power or a move. A power doesn't count towards movesMade.
    if (!LetCompanionAct())
        MakeMove();
}

bool BlindGame::LetCompanionAct() {
    std::string name;
    if (!companion || !init.autoFirePowers || companion->TryUse(name) == IGameCompanion::Outcome::None) {
        // Any turn without a power starts the count afresh.
        powersInARow = 0;
        return false;
    }
    // Checks the goals here, too, since not every goal is met by a break.
    if (!IsOver() && HasMetGoals())
        state = Won;
    // A companion that always finds something to use would keep the game from ever ending, as
    // powers use up no moves. One power more than the limit makes the game fail.
    if (state != Won && ++powersInARow > MAX_POWERS_IN_A_ROW) {
        state = Failed;
        error = TellOfEndless(name);
    }
    listener.OnPower(name);
    return true;
}

// Meeting the goals wins only on the last board: with three boards, the index must be 2.
bool BlindGame::HasMetGoals() {
    const BlockGoalSet *const goals = Board().GetBlockGoalSet();
    return goals && goals->IsComplete() && level.BoardIndex() + 1 == std::ssize(level.Boards());
}

void BlindGame::MakeMove() {
    // The board index is noted before the move, because resolving it may lead to the next board.
    GameListener::Turn turn{level.BoardIndex(), player.ChooseMove(Board()), false};
    if (turn.move) {
        Simulator &board = Board();
        SimplePlayer::Make(*turn.move, board, BLIND_DO_ONE_MOVE_CONTEXT);
        // Lowered before Resolve, so whatever runs in there already sees the new count.
        level.SetCurrentMoveCount(level.GetCurrentMoveCount() - 1);
        level.Resolve(
            BLIND_DO_ONE_MOVE_CONTEXT, [&](bool hasChanged) { turn.hasChangedBoard = hasChanged; },
            &board.CountingQueue());
        if (companion)
            companion->OnMoveComplete(state == Won);
    } else
        state = Lost;
    ++movesMade;
    listener.OnMove(turn);
    // The exchange lets this happen once per game, so extra moves are granted at most once.
    if (level.GetCurrentMoveCount() < 1 && !std::exchange(areMovesUsedUp, true)) {
        // Comes before the check for a loss below, which then finds moves left and lets the game
        // go on.
        if (init.extraMoves > 0 && !IsOver())
            GrantExtraMoves();
        listener.OnMovesUsedUp();
    }
    // With maxMoves at 50, the 51st move ends the game as lost whatever it achieved. Running out
    // of moves loses only a game that is still open and isn't played until won.
    if (movesMade > init.maxMoves || (!IsOver() && !init.isUntilWon && level.GetCurrentMoveCount() < 1))
        state = Lost;
}

void BlindGame::GrantExtraMoves() {
    level.SetCurrentMoveCount(init.extraMoves);
    Board().SetCurrentMoveCount(init.extraMoves);
    listener.OnExtraMoves();
    // Shuffles the board if it is stuck. That wasn't done while the player was out of moves.
    if (!player.CanMove(Board()))
        level.Resolve(INCREMENT_MOVES_MADE_CONTEXT, {}, &Board().CountingQueue());
    // The player enters the same board a second time, so its Enter must cope with that.
    player.Enter(Board());
}

void BlindGame::Celebrate() {
    const int32_t left = level.GetCurrentMoveCount();
    int32_t score = left * LevelSimulator::ScorePerMove;
    // The table is indexed by the moves left and replaces the fixed score per move. With five
    // entries, 3 moves left take the fourth, and 7 moves left score 0.
    if (!init.movesLeftScores.empty())
        score = IsInside(left, static_cast<int>(init.movesLeftScores.size())) ? init.movesLeftScores[size_t(left)] : 0;
    Simulator &board = Board();
    board.IncrementScore(std::max(score, 0), board.CountingQueue());
    board.InjectInput<LevelEndInput>(PLAY_BLIND_MODE_CONTEXT_1, true);
    // Passes on the count read at the start. Both inputs are in place before the single Resolve
    // that handles them.
    board.InjectInput<ConsumeMovesInput>(PLAY_BLIND_MODE_CONTEXT_1, left);
    board.Resolve(PLAY_BLIND_MODE_CONTEXT_1, &board.CountingQueue());
}

}
