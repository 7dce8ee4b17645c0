#pragma once

#include "LevelEditor/MoveAI/MoveAI.h"
#include "LevelEditor/Soak/GameRecorder.h"
#include "LevelEditor/Soak/PlayConfig.h"
#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Levels/BlindGames.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

namespace LevelEditor {

// A game without a screen that the move AI plays.
struct SoakGameInit : MatchGame::BlindGameInit {
    const MoveAISettings *aiSettings = nullptr;
    const MatchGame::AvailableBoardMovesHelperDefinition *availableBoardMovesHelperDefinition = nullptr;
    int32_t seedAI = 0;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useAIStrategy = true;
    // It is over as soon as it is loaded.
    bool isOnlyLoaded = false;

    SoakGameInit() { maxMoves = 100; }
};

// Plays one, and takes it down. Whoever wants to look into it lets it make one move after the other:
//
//     SoakGame game(init, stats);
//     game.Start();
//     while (!game.IsOver())
//         game.BlindModeDoOneMove();
//     game.Finish();
class SoakGame final : MatchGame::IGamePlayer, MatchGame::GameListener {
public:
    // Both must outlast it. The definitions are ready (see BlindGame).
    SoakGame(const SoakGameInit &init, SoakGameStats &stats);
    // All of the above, for as long as it may go on, which is asked before each move. What goes wrong stands in the
    // record.
    static void Play(const SoakGameInit &init, SoakGameStats &stats, const MatchGame::BlindGame::MayGoOn &mayGoOn = {});

    void Start();
    // Or uses a power, which is no move.
    void BlindModeDoOneMove() { game.MakeTurn(); }
    // Plays the end of a won level, and closes the record.
    void Finish();
    // It counts as lost.
    void Stop() { game.End(MatchGame::BlindGame::State::Stopped); }

    EControllerState State() const;
    bool IsOver() const { return game.IsOver(); }
    // What the last call has done.
    MoveEventInfo LastMove() const;
    MatchGame::Simulator &Board() { return game.Board(); }
    MatchGame::LevelSimulator &Level() { return game.Level(); }
    // What the AI thinks of the moves that there are now.
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo();

private:
    // As the player
    void Enter(MatchGame::Simulator &board) override { moveAI->Setup(board, init.seedAI); }
    bool CanMove(MatchGame::Simulator &board) override;
    std::optional<MoveAI::Move> ChooseMove(MatchGame::Simulator &board) override;
    // As the listener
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

// Many of them at once.
class SoakGames final : public MatchGame::BlindGames<SoakGameStats> {
public:
    using BlindGames::BlindGames;
    void Add(std::shared_ptr<const SoakGameInit> init);
};

}
