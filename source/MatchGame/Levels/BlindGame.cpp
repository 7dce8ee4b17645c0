#include "MatchGame/Levels/BlindGame.h"

#include "Foundation/Errors.h"

namespace LevelEditor {

using namespace MatchGame;
using enum EControllerState;
using StatType = SoakGameStats::StatType;
using SessionType = SoakTesterDefinition::SessionType;

static constexpr std::string_view PLAY_BLIND_MODE_CONTEXT_0 = "LevelPlayer.PlayBlindMode()[0]";
static constexpr std::string_view PLAY_BLIND_MODE_CONTEXT_1 = "LevelPlayer.PlayBlindMode()[1]";
static constexpr std::string_view BLIND_DO_ONE_MOVE_CONTEXT = "LevelPlayer.BlindModeDoOneMove()";

// The game

int32_t BlindGame::MoveCountFor(const BlindGameInit &init) {
    return SoakTesterDefinition::IsRunUntilWin(init.runType) ? init.maxAiMoves : init.level->MoveCount();
}

BoardInit BlindGame::BoardInitFor(const BlindGameInit &init) {
    BoardInit board;
    board.seed = init.seed;
    if (const int32_t moves = MoveCountFor(init))
        board.moveCount = moves;
    // Each game changes its own.
    for (const std::shared_ptr<TuningData> &data : init.tuningData)
        board.tuningData.push_back(data->IsShared() ? data : data->Clone());
    board.gameMode = init.gameMode;
    board.isPrepared = true;
    board.services = init.services;
    return board;
}

std::unique_ptr<LevelSimulator> BlindGame::PrepareDefinitions(const BlindGameInit &init) {
    BoardInit board = BoardInitFor(init);
    board.isPrepared = false;
    return std::make_unique<LevelSimulator>(*init.level, board);
}

BlindGame::BlindGame(const BlindGameInit &init, SoakGameStats &stats)
    : init(init), gameStats(stats), level(*init.level, BoardInitFor(init)), moveAI(init.aiSettings->Create()),
      recorder(stats) {
    gameStats.seed = init.seed;
    gameStats.seedAI = init.seedAI;
    gameStats.aiQuality = init.aiQuality;
    const auto designedMoves = static_cast<float>(init.level->MoveCount());
    gameStats.SetStat(StatType::LEVEL_MOVES, designedMoves);
    gameStats.SetStat(StatType::LEVEL_MOVES_ORIGINAL, designedMoves);
    gameStats.SetStat(StatType::NUM_SHUFFLES, 0);

    moveAI->AiQuality =
        init.aiQuality == MoveAISettings::AIQuality::UseBaseDef ? init.aiSettings->defaultAiQuality : init.aiQuality;
    moveAI->UseStrategy = init.useAIStrategy;
    if (init.availableBoardMovesHelperDefinition)
        availableBoardMovesHelper = init.availableBoardMovesHelperDefinition->Create();
    for (const BoardSimulatorComponent &board : level.Boards()) {
        boards.push_back(board.simulator.get());
        init.blockRemapping.Register(board.simulator->Board());
        if (BlockGoalSet *const goals = board.simulator->GetBlockGoalSet())
            goals->onComplete.Append({this, [this](bool isMet) {
                                          if (!isMet && !IsOver())
                                              state = GameLost;
                                      }});
    }
    level.onCompletedAllGoals.Add([this] {
        if (!IsOver())
            state = GameWon;
    });
}

BlindGame::~BlindGame() { EndLife(); }

void BlindGame::Play(const BlindGameInit &init, SoakGameStats &stats, const std::function<bool()> &mayGoOn) {
    try {
        BlindGame game(init, stats);
        game.Start();
        while (!game.IsOver()) {
            if (!mayGoOn || mayGoOn())
                game.BlindModeDoOneMove();
            else
                game.Stop();
        }
        game.Finish();
    } catch (...) {
        stats.errorString = Describe(std::current_exception());
        stats.SetStat(StatType::GAME_LOST, 1);
    }
}

void BlindGame::Start() {
    state = Startup;
    if (boards.empty())
        throw InvalidOperationError("The level has no board to play");
    int32_t initialMoveCount = Board().InitialMoveCount();
    if (SoakTesterDefinition::IsRunUntilWin(init.runType)) {
        // More than a level may have. Without moves left, a board would not shuffle.
        initialMoveCount = init.maxAiMoves;
        level.SetCurrentMoveCount(initialMoveCount);
        Board().SetCurrentMoveCount(initialMoveCount);
    }
    recorder.SetMoveInfoAfterLoad(initialMoveCount, Board());
    progressInfo.currentMoveCount = progressInfo.baselineLevelMoveCount = initialMoveCount;
    if (init.createPowers) {
        powers = init.createPowers();
        for (const std::string &name : powers->Names())
            gameStats.powersRegistry.try_emplace(name, static_cast<int32_t>(gameStats.powersRegistry.size()));
    }
    gameStats.InitGoalsPerBoardLeft(static_cast<int32_t>(boards.size()));
    SetupForBoard();
    EnterBoard();
    if (init.addPreGameBoosters)
        init.addPreGameBoosters(Board());
    // They may have added some.
    level.SetCurrentMoveCount(Board().CurrentMoveCount());
    recorder.SetOwnMovesLeft(Board().CurrentMoveCount());
    recorder.InitializeListForGoalAndBoardAmounts(boards);
    if (!IsOver())
        state = init.runType == SessionType::TestLoadOnly ? GameWon : MakeMove;
}

void BlindGame::SetupForBoard() {
    enteredBoard = level.BoardIndex();
    recorder.RegisterScores(Board());
    moveAI->Setup(Board(), init.seedAI);
    if (powers)
        powers->Enter(Board());
}

void BlindGame::EnterBoard() {
    Board().InjectInput<GameEntranceInput>(PLAY_BLIND_MODE_CONTEXT_0, true);
    Board().Resolve(PLAY_BLIND_MODE_CONTEXT_0, &Board().CountingQueue());
    Board().InjectInput<GameEntranceInput>(PLAY_BLIND_MODE_CONTEXT_0, false);
}

// A move

void BlindGame::FindMoves() {
    if (availableBoardMovesHelper)
        availableBoardMovesHelper->FindBlocks(Board().Board(), possibleMoves);
    else
        possibleMoves.clear();
}

std::vector<MoveAI::MoveQualityInfo> BlindGame::GetMoveDebugInfo() {
    std::vector<MoveAI::MoveQualityInfo> qualities;
    FindMoves();
    progressInfo.currentMoveCount = level.GetCurrentMoveCount();
    moveAI->GetBestMove(possibleMoves, progressInfo, &Board().Board().Definition(), &qualities);
    return qualities;
}

void BlindGame::BlindModeDoOneMove() {
    if (enteredBoard != level.BoardIndex()) {
        SetupForBoard();
        EnterBoard();
    }
    FindMoves();
    recorder.piecesBrokenPerMove = 0;
    lastMove.Clear();
    if (TryPowers())
        MakeAiMove();
    lastMove.score = recorder.CurrentScore();
}

bool BlindGame::TryPowers() {
    std::string name;
    const auto outcome = powers && init.autoFirePowers ? powers->TryUse(name) : IBlindPowers::Outcome::None;
    if (outcome == IBlindPowers::Outcome::None) {
        powersInARow = 0;
        return true;
    }
    lastMove.moveContext = MoveEventInfo::Context::Power;
    lastMove.infoStr = name;
    gameStats.CountPower(name);
    // Not every goal is met by a break.
    if (!IsOver() && HasMetGoals())
        state = GameWon;
    if (state == GameWon) {
        recorder.HandleMoveEndStats(boards, level.BoardIndex(), true);
    } else if (++powersInARow > MAX_POWERS_IN_A_ROW) {
        state = GameErrored;
        gameStats.errorString = TellOfEndless(name);
    } else
        state = WaitForResolvePowers;
    return false;
}

bool BlindGame::HasMetGoals() {
    const BlockGoalSet *const goals = Board().GetBlockGoalSet();
    return goals && goals->IsComplete() && level.BoardIndex() + 1 == std::ssize(level.Boards());
}

void BlindGame::MakeAiMove() {
    state = MakeMove;
    gameStats.AddStat(StatType::AVAIL_MATCHES, static_cast<float>(possibleMoves.size()));
    const int32_t board = level.BoardIndex();
    const DualVector2 *const best = moveAI->GetBestMove(possibleMoves, progressInfo, &Board().Board().Definition());
    if (!best || *best == MoveAI::NO_MOVE) {
        state = GameLost;
        gameStats.noValidMoveFound = true;
    } else {
        lastMove.move = *best;
        Simulator &simulator = Board();
        simulator.InjectInput<SwapInput>(BLIND_DO_ONE_MOVE_CONTEXT, *best);
        if (best->vector0 == best->vector1)
            simulator.InjectInput<DoubleTapInput>(BLIND_DO_ONE_MOVE_CONTEXT, best->vector0);
        progressInfo.currentMoveCount = level.GetCurrentMoveCount() - 1;
        level.SetCurrentMoveCount(progressInfo.currentMoveCount);
        level.Resolve(
            BLIND_DO_ONE_MOVE_CONTEXT, [this](bool hasChanged) { gameStats.idleTurns += !hasChanged; },
            &simulator.CountingQueue());
        if (powers)
            powers->OnMoveComplete(state == GameWon);
    }
    recorder.HandleMoveEndStats(boards, board, false);
    IncrementMovesMade();
    if (movesMade > init.maxAiMoves)
        state = GameLost;
    else if (!IsOver() && init.runType == SessionType::Standard && level.GetCurrentMoveCount() <= 0)
        state = GameLost;
}

void BlindGame::IncrementMovesMade() {
    const bool areUsedUp = recorder.IncrementMovesMade(level.GetCurrentMoveCount());
    movesMade = static_cast<int32_t>(gameStats.GetStat(StatType::MOVES_MADE));
    if (!areUsedUp)
        return;
    if (init.extraMoves > 0 && !IsOver())
        GrantExtraMoves();
    recorder.AddLostGameGoalStats(boards);
}

void BlindGame::GrantExtraMoves() {
    level.SetCurrentMoveCount(init.extraMoves);
    Board().SetCurrentMoveCount(init.extraMoves);
    recorder.BeginExtraMoves();
    FindMoves();
    // The board is shuffled now that there are moves again.
    if (possibleMoves.empty())
        level.Resolve(GameRecorder::INCREMENT_MOVES_MADE_CONTEXT, {}, &Board().CountingQueue());
    moveAI->Setup(Board(), init.seedAI);
}

// The end

void BlindGame::Celebrate() {
    const int32_t movesLeft = level.GetCurrentMoveCount();
    Board().InjectInput<LevelEndInput>(PLAY_BLIND_MODE_CONTEXT_1, true);
    Board().InjectInput<ConsumeMovesInput>(PLAY_BLIND_MODE_CONTEXT_1, movesLeft);
    if (IsInside(movesLeft, static_cast<int>(init.movesLeftScores.size())) &&
        init.movesLeftScores[size_t(movesLeft)] > 0)
        recorder.IncrementScore(init.movesLeftScores[size_t(movesLeft)]);
    Board().Resolve(PLAY_BLIND_MODE_CONTEXT_1, &Board().CountingQueue());
    lastMove.score = recorder.CurrentScore();
}

void BlindGame::Finish() {
    if (state == GameWon)
        Celebrate();
    gameStats.maxMovesReached = movesMade > init.maxAiMoves;
    gameStats.SetStat(StatType::TIME_TO_PLAY,
                      std::chrono::duration<float>(std::chrono::steady_clock::now() - timeStart).count());
    recorder.EndGame(state == GameWon, boards, level.BoardIndex());
    powers = nullptr;
    moveAI->Cleanup();
}

}
