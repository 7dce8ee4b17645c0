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
// game's hooks answer whatever a person would be asked on the way. On the board the move AI plays, or a person.
class LiveGame final : public Target, private RoutineOwner {
public:
    // What a hook may be given for its gestures: the cells, and the name of the booster. Its input has been set.
    struct HandleGestureDelegate {
        std::function<void(const DualVector2 &cells, const std::string &text)> delegateAction;
    };
    using Gestures = std::vector<std::shared_ptr<IPexlarGesture>>;

    // All of them must outlast it. The hooks get the player.
    LiveGame(LevelPlayer &player, const PlayConfig &config, const SoakGameInit &init, SoakGameStats &stats);
    ~LiveGame() override;

    // All of it; begin it only once.
    Routine PlayLiveMode();
    // Whatever becomes of it then doesn't count.
    void Stop();
    bool WasStopped() const { return wasStopped; }
    bool isPaused = false;

    EControllerState State() const { return state; }
    // None as long as no level is open.
    MatchGame::Simulator *BoardSimulator() const { return moves ? &moves->BoardSimulator() : nullptr; }
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo() { return moves->GetMoveDebugInfo(progressInfo); }
    // Of a person who plays.
    void SetBoardInputEnabled(bool isEnabled);
    bool TakesGestures() const;
    void ForceShuffle(std::string_view context);

    Signal<LiveGame, EControllerState> onStateChange;
    Signal<LiveGame, const MoveEventInfo &> onMove;
    // The level is on the screen.
    Signal<LiveGame> onLevelShown;

private:
    using Hook = PexlarFuncRPC PexlarConfigSoakTester::RPCs::*;

    void ChangeState(EControllerState newState);
    bool IsManual() const { return config.playMode == SoakTesterDefinition::PlayMode::LiveModeManual; }

    // To the board
    Routine EnterLevel();
    void ApplyScenarioLive();
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete();
    void OnEnterPlayGameBehaviour() { isInPlay = true; }
    void SetupForBoard();
    void TellOfTuning() const;

    // Moves
    Routine MakeMoves();
    Routine WaitForBoard();
    Routine MakeMove();
    bool TryPower();
    // And tells of it.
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
    // A win is the shortest way out of a level.
    void LeaveAtOnce();

    // By hand
    void InitializeIGBPanel();
    void InitializeGestures();
    void ClearGestures();
    void OnGesture(const DualVector2 &cells, const std::string &booster);

    // The end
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
    // The state in which the player has a say.
    bool isInPlay = false;
    // It can't go on, whatever the game makes of the level.
    bool hasFailed = false;
    bool wasStopped = false;

    // The move that is being made.
    std::string boardHashBefore;
    MoveEventInfo::Context moveContext = MoveEventInfo::Context::Normal;
    bool isTurnOpen = false;
    bool needsShuffle = false;
    // What has won the level is told of with the score that the game ends with.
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
