/*
 * Lets the move AI play one level without a screen and writes what happens into a SoakGameStats.
 * The blind game is in control: it calls this class back as its player, to choose a move, and as
 * its listener, to record turns, powers and moves. Start has to come first, then the turns, and
 * Finish last, because it completes the record. Between the callbacks, lastMove, possibleMoves and
 * progressInfo carry the state.
 */
#include "LevelEditor/Soak/SoakGame.h"

#include "Foundation/Errors.h"

namespace LevelEditor {

using namespace MatchGame;
using StatType = SoakGameStats::StatType;

// The blind game gets this object before moveAI and recorder exist, since they are declared after
// it. It may therefore only store the references while it is constructed, and must not call back
// yet.
SoakGame::SoakGame(const SoakGameInit &init, SoakGameStats &stats)
    : init(init), gameStats(stats), game(init, *this, this), moveAI(init.aiSettings->Create()), recorder(stats) {
    gameStats.seed = init.seed;
    gameStats.seedAI = init.seedAI;
    gameStats.aiQuality = init.aiQuality;
    const auto designedMoves = static_cast<float>(init.level->MoveCount());
    gameStats.SetStat(StatType::LEVEL_MOVES, designedMoves);
    gameStats.SetStat(StatType::LEVEL_MOVES_ORIGINAL, designedMoves);
    gameStats.SetStat(StatType::NUM_SHUFFLES, 0);

    // Only the AI gets the resolved quality. The record keeps the requested one, so it can still
    // say UseBaseDef.
    moveAI->AiQuality =
        init.aiQuality == MoveAISettings::AIQuality::UseBaseDef ? init.aiSettings->defaultAiQuality : init.aiQuality;
    moveAI->UseStrategy = init.useAIStrategy;
    if (init.availableBoardMovesHelperDefinition)
        availableBoardMovesHelper = init.availableBoardMovesHelperDefinition->Create();
    // The simulators stay owned by the level. The position in this list is the board's index.
    for (const BoardSimulatorComponent &board : game.Level().Boards())
        boards.push_back(board.simulator.get());
}

void SoakGame::Play(const SoakGameInit &init, SoakGameStats &stats, const BlindGame::MayGoOn &mayGoOn) {
    try {
        SoakGame game(init, stats);
        game.Start();
        game.game.PlayOn(mayGoOn);
        game.Finish();
    } catch (...) {
        // Errors from the constructor land here too. Finish is skipped then, so the record holds
        // only what was written before, plus the text and the loss.
        stats.errorString = Describe(std::current_exception());
        stats.SetStat(StatType::GAME_LOST, 1);
    }
}

void SoakGame::Start() {
    const int32_t moves = init.isUntilWon ? init.maxMoves : Board().InitialMoveCount();
    recorder.SetMoveInfoAfterLoad(moves, Board());
    progressInfo.currentMoveCount = progressInfo.baselineLevelMoveCount = moves;
    gameStats.InitGoalsPerBoardLeft(static_cast<int32_t>(boards.size()));
    game.Start();
    if (const IGameCompanion *const companion = game.Companion()) {
        // The size is taken before the insertion, so new names get the slots 0, 1, 2 and so on. A
        // repeated name keeps its slot and uses up no number. CountPower looks up these slots.
        for (const std::string &name : companion->Names())
            gameStats.powersRegistry.try_emplace(name, static_cast<int32_t>(gameStats.powersRegistry.size()));
    }
    recorder.SetOwnMovesLeft(Board().CurrentMoveCount());
    recorder.InitializeListForGoalAndBoardAmounts(boards);
    isBegun = true;
    if (init.isOnlyLoaded && !IsOver())
        game.End(BlindGame::State::Won);
}

EControllerState SoakGame::State() const {
    using enum EControllerState;
    switch (game.GetState()) {
    case BlindGame::State::Won:
        return GameWon;
    case BlindGame::State::Lost:
        return GameLost;
    case BlindGame::State::Stopped:
        return GameOver;
    case BlindGame::State::Failed:
        return GameErrored;
    case BlindGame::State::Playing:
        break;
    }
    // Checked after the end states, so a game that ended during its start reports its end and not
    // Startup.
    if (!isBegun)
        return Startup;
    return lastMove.moveContext == MoveEventInfo::Context::Power ? WaitForResolvePowers : MakeMove;
}

MoveEventInfo SoakGame::LastMove() const {
    MoveEventInfo move = lastMove;
    move.score = recorder.CurrentScore();
    return move;
}

// --- Choosing moves ---

bool SoakGame::CanMove(Simulator &board) {
    // Refills possibleMoves, which ChooseMove and GetMoveDebugInfo read afterwards. Without a
    // helper, no move is ever possible.
    if (availableBoardMovesHelper)
        availableBoardMovesHelper->FindBlocks(board.Board(), possibleMoves);
    else
        possibleMoves.clear();
    return !possibleMoves.empty();
}

std::optional<MoveAI::Move> SoakGame::ChooseMove(Simulator &board) {
    CanMove(board);
    gameStats.AddStat(StatType::AVAIL_MATCHES, static_cast<float>(possibleMoves.size()));
    const DualVector2 *const best = moveAI->GetBestMove(possibleMoves, progressInfo, &board.Board().Definition());
    if (!best || *best == MoveAI::NO_MOVE)
        return {};
    // Prepares the count for the next choice: with 20 moves left now, the AI sees 19 next time.
    // The first choice uses the count set by Start.
    progressInfo.currentMoveCount = Level().GetCurrentMoveCount() - 1;
    return MoveAI::Move{best->vector0, best->vector1};
}

std::vector<MoveAI::MoveQualityInfo> SoakGame::GetMoveDebugInfo() {
    std::vector<MoveAI::MoveQualityInfo> qualities;
    CanMove(Board());
    // No move is made here, so the count isn't lowered by one as in ChooseMove. Only the ratings
    // are wanted, and the best move is ignored.
    progressInfo.currentMoveCount = Level().GetCurrentMoveCount();
    moveAI->GetBestMove(possibleMoves, progressInfo, &Board().Board().Definition(), &qualities);
    return qualities;
}

// --- Recording the game ---

void SoakGame::OnTurnBegin() {
    recorder.piecesBrokenPerMove = 0;
    // Also forgets a power of the previous turn, so that State no longer returns
    // WaitForResolvePowers.
    lastMove.Clear();
}

void SoakGame::OnPower(const std::string &power) {
    lastMove.moveContext = MoveEventInfo::Context::Power;
    lastMove.infoStr = power;
    gameStats.CountPower(power);
    gameStats.errorString = game.Error();
    // A power isn't a move, so the move statistics are touched only if it has won the game.
    if (game.GetState() == BlindGame::State::Won)
        recorder.HandleMoveEndStats(boards, Level().BoardIndex(), true);
}

void SoakGame::OnMove(const Turn &turn) {
    if (turn.move) {
        lastMove.move = DualVector2{turn.move->front(), turn.move->back()};
        gameStats.idleTurns += !turn.hasChangedBoard;
    } else
        gameStats.noValidMoveFound = true;
    // Runs for a turn without a move as well.
    recorder.HandleMoveEndStats(boards, turn.board, false);
    recorder.IncrementMovesMade(Level().GetCurrentMoveCount());
}

void SoakGame::Finish() {
    if (game.GetState() == BlindGame::State::Won)
        game.Celebrate();
    gameStats.maxMovesReached = game.MovesMade() > init.maxMoves;
    // The clock started before the blind game was constructed, so the time includes the setup and,
    // for a won level, the celebration.
    gameStats.SetStat(StatType::TIME_TO_PLAY,
                      std::chrono::duration<float>(std::chrono::steady_clock::now() - timeStart).count());
    recorder.EndGame(game.GetState() == BlindGame::State::Won, boards, Level().BoardIndex());
    moveAI->Cleanup();
}

// --- Many games at once ---

void SoakGames::Add(std::shared_ptr<const SoakGameInit> init) {
    // The job shares ownership of the settings, because SoakGame keeps only a reference to them
    // and the job may run after the caller has let go.
    BlindGames::Add([init = std::move(init)](SoakGameStats &stats, const MayGoOn &mayGoOn) {
        SoakGame::Play(*init, stats, mayGoOn);
    });
}

}
