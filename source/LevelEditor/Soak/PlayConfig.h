#pragma once

#include "LevelEditor/Soak/SoakGameStats.h"
#include "LevelEditor/Soak/SoakTesterDefinition.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

class PexlarIGBPanel;

// The state of a game that plays itself. From 100 on, the game is over.
enum class EControllerState : int32_t {
    Idle = 0,
    Startup = 1,
    MakeMove = 2,
    GetMoveAI = 3,
    WaitForResolve = 4,
    WaitForPowersReady = 5,
    WaitForResolvePowers = 6,
    Validating = 30,
    Processing = 31,
    GameOver = 100,
    GameWon = 101,
    GameLost = 102,
    // The game couldn't be set up, or a hook has failed.
    GameErrored = 103,
    Exit = 500
};
constexpr bool IsGameOver(EControllerState state) { return int32_t(state) > 99; }
// Whether the game can be paused or stopped in this state. In others, a stop has to wait.
constexpr bool IsValidPlayState(EControllerState state) {
    using enum EControllerState;
    return state == MakeMove || state == GetMoveAI || state == WaitForResolve || state == WaitForResolvePowers;
}

// What listeners are told about a move.
struct MoveEventInfo {
    // Whether the move was a usual one, used a booster, or was made by a power.
    enum class Context : int32_t { Normal, IGB, Power };

    Context moveContext = Context::Normal;
    // The name of the power or booster.
    std::string infoStr;
    // The cells of the move; nullopt for a power.
    std::optional<MatchGame::DualVector2> move;
    // The hashes of the board before and after the move, if the test wants them.
    std::string boardHashInfo;
    // The score of the game after the move.
    int32_t score = 0;

    void Clear() { *this = {}; }
};

// One game that is to be played, and how.
struct PlayConfig {
    using CompleteCallback = std::function<void(const std::shared_ptr<SoakGameStats> &stats, bool wasStopped)>;

    Ref<MatchGame::AbstractLevelDefinition> levelDef;
    std::optional<SoakTesterLevelLoadInfo> levelLoadInfo;
    SoakTesterDefinition::SessionType runType = SoakTesterDefinition::SessionType::Standard;
    SoakTesterDefinition::PlayMode playMode = SoakTesterDefinition::PlayMode::LiveModeAI;
    // Seeds for the board and the AI; -1 stands for a random one.
    int32_t seedOverride = -1;
    int32_t seedOverrideAI = -1;
    // The greatest number of moves in a game.
    int32_t maxAiMoves = 100;
    // How many games with this configuration are played in advance. With 0, each game is played only when it is asked
    // for.
    int32_t gamesAhead = 0;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useAIStrategy = true;
    bool autoFirePowers = true;
    std::optional<SessionScenario> scenario;
    CompleteCallback onComplete;
    bool maximizeBlindModeSpeed = true;
    std::vector<SoakTesterDefinition::LogPerMoveFlags> logMovesFlags;
    // Whether the level's tuning is set up before the game.
    bool isFullSoakTester = true;
    MatchGame::BlockRemapGroup blockRemapping;
    // Called when the tuning of the level may have changed.
    std::function<void()> onUpdateLevelTuningDetails;
    bool tryLevelMapping = false;
    // The panel with the boosters, shown only while a person plays.
    Ref<PexlarIGBPanel> igbPanel;
    // The soak test's settings, for hooks: a Ref<SoakTesterDefinition>.
    std::any data;

    bool IsBlindMode() const { return playMode == SoakTesterDefinition::PlayMode::Blind; }
    bool IsRunUntilWin() const { return SoakTesterDefinition::IsRunUntilWin(runType); }
    // Whether the game is played on the screen.
    bool IsLive() const { return !IsBlindMode() && !SoakTesterDefinition::IsProcessingOnly(runType); }
    bool WantsBoardHash() const {
        return std::ranges::count(logMovesFlags, SoakTesterDefinition::LogPerMoveFlags::BoardHash) > 0;
    }
};

}
