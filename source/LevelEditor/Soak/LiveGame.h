#pragma once

#include "LevelEditor/Board/PexlarGestures.h"
#include "LevelEditor/Soak/LiveMoves.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "LevelEditor/Soak/SoakGame.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Updater.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace MatchGame {
class ResolveEnd;
}

namespace LevelEditor {

class LevelPlayer;

// One game of a level on the game's own screens: from the map into the level, through it and back to the map. The
// game's hooks answer the popups on the way. On the board, the move AI or a person plays.
class LiveGame final : public Target, private RoutineOwner {
public:
    // Plays a booster whose target a gesture has already set on the board. `cells` are only for the record of the move,
    // and `text` is the booster's name.
    struct HandleGestureDelegate {
        std::function<void(const DualVector2 &cells, const std::string &text)> delegateAction;
    };
    using Gestures = std::vector<std::shared_ptr<IPexlarGesture>>;

    // All arguments must outlast the game. The game's hooks get the LevelPlayer as an argument.
    LiveGame(LevelPlayer &player, const PlayConfig &config, const SoakGameInit &init, SoakGameStats &stats);
    ~LiveGame() override;

    // Opens the level from the map, plays it, and returns to the map. Call this only once.
    Routine PlayLiveMode();
    // Ends the game, whose result doesn't count then.
    void Stop();
    bool WasStopped() const { return wasStopped; }
    bool isPaused = false;

    EControllerState State() const { return state; }
    // Null as long as no level is open.
    MatchGame::Simulator *BoardSimulator() const { return moves ? &moves->BoardSimulator() : nullptr; }
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo() { return moves->GetMoveDebugInfo(progressInfo); }
    // Enables or disables the gestures with which a tester plays by hand.
    void SetBoardInputEnabled(bool isEnabled);
    bool TakesGestures() const;
    void ForceShuffle(std::string_view context);

    Signal<LiveGame, EControllerState> onStateChange;
    Signal<LiveGame, const MoveEventInfo &> onMove;
    Signal<LiveGame> onLevelShown;

private:
    using Hook = PexlarFuncRPC PexlarConfigSoakTester::RPCs::*;

    void ChangeState(EControllerState newState);
    bool IsManual() const { return config.playMode == SoakTesterDefinition::PlayMode::LiveModeManual; }

    // --- From the map to the board ---
    Routine EnterLevel();
    void ApplyScenarioLive();
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete();
    void OnEnterPlayGameBehaviour() { isInPlay = true; }
    void SetupForBoard();
    void TellOfTuning() const;

    // --- Moves ---
    Routine MakeMoves();
    Routine WaitForBoard();
    Routine MakeMove();
    bool TryPower();
    // Waits until the power has acted, and reports it.
    Routine WaitForPower();
    void TellOfPower();
    void CacheBoardHash();
    Routine ApplyLiveMove(MoveEventInfo info, bool setInput);
    void OnResolveEnd(MatchGame::ResolveEnd &command, MatchGame::BoardController &board, const Action &next);
    void GrantExtraMoves();
    void SetMovesLeft(int32_t count);
    void LogMoveInfo(MoveEventInfo info);
    bool HasMetGoals() const;
    void GiveUp(std::string reason);
    // Leaves the level by winning it, which is the shortest way out.
    void LeaveAtOnce();

    // --- Moves by hand ---
    void InitializeIGBPanel();
    void InitializeGestures();
    void ClearGestures();
    void OnGesture(const DualVector2 &cells, const std::string &booster);

    // --- The end of the game ---
    void OnLevelPreWon();
    void OnLevelWon();
    void OnLevelLost();
    Routine LeaveLevel();
    Routine GameExitFlow();
    void LiveExitCleanup();

    LevelPlayer &player;
    const PlayConfig &config;
    const SoakGameInit &init;
    SoakGameStats &gameStats;
    EControllerState state = EControllerState::Idle;
    const std::chrono::steady_clock::time_point timeStart = std::chrono::steady_clock::now();

    std::unique_ptr<LiveMoves> moves;
    MatchGame::IBoardController *levelController = nullptr;
    GameRecorder recorder;
    GameRecorder::Boards boards;
    MoveAI::LevelProgressInfo progressInfo;
    Norvex::BusHandlers handlers;
    Routine playing;
    // True once the player can act in the level.
    bool isInPlay = false;
    // True if the game can't go on. The level's own result is then ignored.
    bool hasFailed = false;
    bool wasStopped = false;

    // These members describe the move that is being made.
    std::string boardHashBefore;
    MoveEventInfo::Context moveContext = MoveEventInfo::Context::Normal;
    bool isTurnOpen = false;
    bool needsShuffle = false;
    // The move that has won the level. It is reported at the end, with the final score.
    std::optional<MoveEventInfo> winningMove;
    std::string lastPowerUsed;
    int32_t powersInARow = 0;

    Norvex::Updater frames;
    Gestures gestureDetectors;
    HandleGestureDelegate handleGestureDelegate;
    // What a person has just done on the board.
    std::optional<MoveEventInfo> gesture;
};

}
