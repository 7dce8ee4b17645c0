#pragma once

#include "LevelEditor/Soak/SoakGameStats.h"
#include "LevelEditor/Soak/SoakTesterDefinition.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

class PexlarIGBPanel;

// Where a game that is played by itself stands. From 100 on it is over.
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
    // It could not be set up, or a hook has failed.
    GameErrored = 103,
    Exit = 500
};
constexpr bool IsGameOver(EControllerState state) { return int32_t(state) > 99; }
// Where it can be paused, and stopped at once.
constexpr bool IsValidPlayState(EControllerState state) {
    using enum EControllerState;
    return state == MakeMove || state == GetMoveAI || state == WaitForResolve || state == WaitForResolvePowers;
}

// What listeners hear of a move.
struct MoveEventInfo {
    // By the AI or a swap, by a booster, by a power.
    enum class Context : int32_t { Normal, IGB, Power };

    Context moveContext = Context::Normal;
    // The name of the power or booster.
    std::string infoStr;
    // Of the tiles; none for a power.
    std::optional<MatchGame::DualVector2> move;
    // Before and after it, where the test wants to know.
    std::string boardHashInfo;
    // Of the game.
    int32_t score = 0;

    void Clear() { *this = {}; }
};

// One game that is to be played, and how.
struct PlayConfig {
    // Gets what came of the game, and whether it was asked to stop.
    using CompleteCallback = std::function<void(const std::shared_ptr<SoakGameStats> &stats, bool wasStopped)>;

    Ref<MatchGame::AbstractLevelDefinition> levelDef;
    std::optional<SoakTesterLevelLoadInfo> levelLoadInfo;
    SoakTesterDefinition::SessionType runType = SoakTesterDefinition::SessionType::Standard;
    SoakTesterDefinition::PlayMode playMode = SoakTesterDefinition::PlayMode::LiveModeAI;
    // -1 draws one.
    int32_t seedOverride = -1;
    int32_t seedOverrideAI = -1;
    // It never lasts longer.
    int32_t maxAiMoves = 100;
    // How many games may be wanted of this configuration. They run ahead of each other; with 0 each one waits until it
    // is asked for.
    int32_t gamesAhead = 0;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useAIStrategy = true;
    bool autoFirePowers = true;
    std::optional<SessionScenario> scenario;
    CompleteCallback onComplete;
    bool maximizeBlindModeSpeed = true;
    std::vector<SoakTesterDefinition::LogPerMoveFlags> logMovesFlags;
    // Sets up the level's tuning first.
    bool isFullSoakTester = true;
    MatchGame::BlockRemapGroup blockRemapping;
    // The tuning of the level may have changed.
    std::function<void()> onUpdateLevelTuningDetails;
    bool tryLevelMapping = false;
    // Of the boosters, for a person who plays.
    Ref<PexlarIGBPanel> igbPanel;
    // For whoever plays.
    std::any data;

    bool IsBlindMode() const { return playMode == SoakTesterDefinition::PlayMode::Blind; }
    bool IsRunUntilWin() const { return SoakTesterDefinition::IsRunUntilWin(runType); }
    // On the screen.
    bool IsLive() const { return !IsBlindMode() && !SoakTesterDefinition::IsProcessingOnly(runType); }
    bool WantsBoardHash() const {
        return std::ranges::count(logMovesFlags, SoakTesterDefinition::LogPerMoveFlags::BoardHash) > 0;
    }
};

}
