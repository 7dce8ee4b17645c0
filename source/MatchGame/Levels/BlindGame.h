#pragma once

#include "LevelEditor/MoveAI/MoveAI.h"
#include "LevelEditor/Soak/GameRecorder.h"
#include "LevelEditor/Soak/PlayConfig.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

namespace LevelEditor {

// The powers that play along in a game without a screen. One for each game.
class IBlindPowers {
public:
    enum class Outcome { None, Fired, Active };

    virtual ~IBlindPowers() = default;
    // The game has come to this board.
    virtual void Enter(MatchGame::Simulator &board) = 0;
    // Before a move, with the name of what was used.
    virtual Outcome TryUse(std::string &name) = 0;
    virtual void OnMoveComplete(bool isWon) = 0;
    // In the order of their places in the game's record.
    virtual std::vector<std::string> Names() const = 0;
};

// Everything that a game without a screen needs. It's gathered on the main thread; then the game can be played on any.
struct BlindGameInit {
    const MatchGame::AbstractLevelDefinition *level = nullptr;
    const MoveAISettings *aiSettings = nullptr;
    const MatchGame::AvailableBoardMovesHelperDefinition *availableBoardMovesHelperDefinition = nullptr;
    // None for the current ones.
    const MatchGame::BoardServices *services = nullptr;

    SoakTesterDefinition::SessionType runType = SoakTesterDefinition::SessionType::Standard;
    int32_t seed = 0;
    int32_t seedAI = 0;
    int32_t maxAiMoves = 100;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useAIStrategy = true;
    bool autoFirePowers = true;

    std::vector<std::shared_ptr<MatchGame::TuningData>> tuningData;
    std::string gameMode;
    MatchGame::BlockRemapGroup blockRemapping;
    // Before the first move.
    std::function<void(MatchGame::Simulator &board)> addPreGameBoosters;
    std::function<std::unique_ptr<IBlindPowers>()> createPowers;
    // Granted once, when the level's own are used up.
    int32_t extraMoves = 0;
    // What the moves bring that are left at a win, by their number.
    std::vector<int32_t> movesLeftScores;
};

// One game by the rules alone, with the move AI. Whoever plays it lets it make one move after the other:
//
//     BlindGame game(init, stats);
//     game.Start();
//     while (!game.IsOver())
//         game.BlindModeDoOneMove();
//     game.Finish();
class BlindGame final : public Target {
public:
    // A power that is still active after so many tries will never end.
    static constexpr int32_t MAX_POWERS_IN_A_ROW = 100;
    static std::string TellOfEndless(const std::string &power) { return "The power " + power + " does not end"; }

    // Both must outlast it. The definitions are ready once PrepareDefinitions was called on the main thread, for this
    // level and configuration.
    BlindGame(const BlindGameInit &init, SoakGameStats &stats);
    ~BlindGame() override;
    static std::unique_ptr<MatchGame::LevelSimulator> PrepareDefinitions(const BlindGameInit &init);
    // All of the above, for as long as it may go on, which is asked before each move. What goes wrong stands in the
    // record.
    static void Play(const BlindGameInit &init, SoakGameStats &stats, const std::function<bool()> &mayGoOn = {});

    void Start();
    // Or uses a power, which is no move.
    void BlindModeDoOneMove();
    // Plays the end of a won level, and closes the record.
    void Finish();
    // It counts as lost.
    void Stop() { state = EControllerState::GameOver; }

    EControllerState State() const { return state; }
    bool IsOver() const { return IsGameOver(state); }
    // What the last call has done.
    const MoveEventInfo &LastMove() const { return lastMove; }
    MatchGame::Simulator &Board() { return *level.CurrentBoard()->simulator; }
    MatchGame::LevelSimulator &Level() { return level; }
    // What the AI thinks of the moves that there are now.
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo();

private:
    static MatchGame::BoardInit BoardInitFor(const BlindGameInit &init);
    static int32_t MoveCountFor(const BlindGameInit &init);

    void SetupForBoard();
    void EnterBoard();
    void FindMoves();
    // Whether the player has to make the move.
    bool TryPowers();
    void MakeAiMove();
    void IncrementMovesMade();
    void GrantExtraMoves();
    void Celebrate();
    bool HasMetGoals();

    const BlindGameInit &init;
    SoakGameStats &gameStats;
    EControllerState state = EControllerState::Idle;
    const std::chrono::steady_clock::time_point timeStart = std::chrono::steady_clock::now();

    MatchGame::LevelSimulator level;
    GameRecorder::Boards boards;
    int32_t enteredBoard = -1;
    int32_t movesMade = 0;
    int32_t powersInARow = 0;

    std::unique_ptr<MoveAI> moveAI;
    MoveAI::LevelProgressInfo progressInfo;
    std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
    std::vector<MoveAI::Move> possibleMoves;
    std::unique_ptr<IBlindPowers> powers;
    GameRecorder recorder;
    MoveEventInfo lastMove;
};

}
