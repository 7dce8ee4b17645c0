#pragma once

#include "LevelEditor/MoveAI/MoveAI.h"
#include "LevelEditor/Soak/GameRecorder.h"
#include "LevelEditor/Soak/PlayConfig.h"
#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Levels/BlindGames.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

namespace LevelEditor {

// The settings of a game that the move AI plays without a screen.
struct SoakGameInit : MatchGame::BlindGameInit {
    const MoveAISettings *aiSettings = nullptr;
    const MatchGame::AvailableBoardMovesHelperDefinition *availableBoardMovesHelperDefinition = nullptr;
    int32_t seedAI = 0;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useAIStrategy = true;
    // Whether the game is over as soon as it is loaded.
    bool isOnlyLoaded = false;

    SoakGameInit() { maxMoves = 100; }
};

// Plays a game and records it. To look into the game, let it make one move after the other:
//
//     SoakGame game(init, stats);
//     game.Start();
//     while (!game.IsOver())
//         game.BlindModeDoOneMove();
//     game.Finish();
class SoakGame final : MatchGame::IGamePlayer, MatchGame::GameListener {
public:
    // Both arguments must outlast the game. BlindGame::PrepareDefinitions must have been called for the same level.
    SoakGame(const SoakGameInit &init, SoakGameStats &stats);
    // Plays a whole game. Before each move, mayGoOn is asked whether to continue. Errors are noted in the record.
    static void Play(const SoakGameInit &init, SoakGameStats &stats, const MatchGame::BlindGame::MayGoOn &mayGoOn = {});

    void Start();
    // Makes a move, or uses a power, which doesn't count as a move.
    void BlindModeDoOneMove() { game.MakeTurn(); }
    // Plays the end of a won level, and completes the record.
    void Finish();
    // Ends the game, which counts as lost.
    void Stop() { game.End(MatchGame::BlindGame::State::Stopped); }

    EControllerState State() const;
    bool IsOver() const { return game.IsOver(); }
    // The last move, or the power that was used instead.
    MoveEventInfo LastMove() const;
    MatchGame::Simulator &Board() { return game.Board(); }
    MatchGame::LevelSimulator &Level() { return game.Level(); }
    // The AI's rating of each move that is possible now.
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo();

private:
    // --- Choosing moves ---
    void Enter(MatchGame::Simulator &board) override { moveAI->Setup(board, init.seedAI); }
    bool CanMove(MatchGame::Simulator &board) override;
    std::optional<MoveAI::Move> ChooseMove(MatchGame::Simulator &board) override;
    // --- Recording the game ---
    void OnEnter(MatchGame::Simulator &board) override { recorder.RegisterScores(board); }
    void OnTurnBegin() override;
    void OnPower(const std::string &power) override;
    void OnMove(const Turn &turn) override;
    void OnExtraMoves() override { recorder.BeginExtraMoves(); }
    void OnMovesUsedUp() override { recorder.AddLostGameGoalStats(boards); }

    const SoakGameInit &init;
    SoakGameStats &gameStats;
    const std::chrono::steady_clock::time_point timeStart = std::chrono::steady_clock::now();
    MatchGame::BlindGame game;
    GameRecorder::Boards boards;
    bool isBegun = false;

    const std::unique_ptr<MoveAI> moveAI;
    MoveAI::LevelProgressInfo progressInfo;
    std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
    std::vector<MoveAI::Move> possibleMoves;
    GameRecorder recorder;
    MoveEventInfo lastMove;
};

// Plays many games at the same time, on several threads.
class SoakGames final : public MatchGame::BlindGames<SoakGameStats> {
public:
    using BlindGames::BlindGames;
    void Add(std::shared_ptr<const SoakGameInit> init);
};

}
