#pragma once

#include "LevelEditor/Soak/SessionScenario.h"

namespace LevelEditor {

// A sheet into which the results of a session are also written.
struct GoogleSheetSoakSettings {
    std::string googleSheetId;
    float timeoutSecondsLevelStarted = 300;
    float batchIntervalSeconds = 0;
    int32_t maxRetryAttempts = 5;
    // Not used: no notices are sent.
    std::string slackServiceId;
    std::string sessionName;
    std::string sheetNameOverride;
    bool enabled = false;

    static void Describe(TypeDescription<GoogleSheetSoakSettings> type);
};

// A level that a test plays.
struct SoakTesterLevelLoadInfo {
    // The path of the level in the tool's list of levels.
    std::string FullPath;
    std::string Name;
    int32_t Number = 0;
    // The path of the level that the game plays instead; empty if it doesn't replace the level.
    std::string MappedFullPath;
    // Whether the level could be loaded; nullopt before the first attempt.
    std::optional<bool> LevelLoaded;

    const std::string &FinalPath() const { return MappedFullPath.empty() ? FullPath : MappedFullPath; }
    std::string BundleName() const;
    // The key by which the results of the level are found again.
    const std::string &HashValue() const { return FullPath; }
    void Clear() { *this = {}; }
    std::string ToString() const;
};

// A soak test: plays many games of many levels, or examines the levels in another way, and reports the results.
class SoakTesterDefinition : public MatchGame::NamedAsset {
public:
    enum class SessionType : int32_t {
        Standard = 0,
        // Games go on until they are won, however many moves that takes.
        RunUntilWin = 1,
        // These three types examine the levels without playing them.
        TestLoadOnly = 2,
        ValidateOnly = 3,
        BlockUsageHistogram = 4,
        RunUntilWinLite = 5,
        Custom1 = 100,
        Custom2 = 101,
        Custom3 = 102
    };
    // The session ends after the first level, after all levels, or never.
    enum class StopConditions : int32_t { Level, Cycle, Continuous };
    enum class ReportTypeFlags : int32_t {
        Console = 1,
        Summary = 2,
        PerMove = 4,
        ScenariosUsed = 8,
        LevelTunings = 16
    };
    enum class LogPerMoveFlags : int32_t { Moves = 1, BoardHash = 2, Score = 4 };
    enum class PlayMode : int32_t {
        // On the screen: played by the AI, or by hand.
        LiveModeAI,
        LiveModeManual,
        // Without a screen.
        Blind
    };
    enum class AudioMode : int32_t { SoundOn = 1, MusicOn = 2 };

    static constexpr float PLAYSPEED_MIN = 0.5F;
    static constexpr float PLAYSPEED_MAX = 5;

    std::string description;
    std::vector<SearchableFolderInfo> searchLevelDirs;
    // The speed of the games; 1 is normal. Has no effect in PlayMode::Blind.
    float playSpeed = 1;
    std::vector<LogPerMoveFlags> logMovesFlags;
    std::vector<int32_t> pauseOnMoveNums;
    bool pauseOnEveryMove = false;
    bool doSnapShotOnLoad = false;
    std::string snapShotFolder;
    std::vector<ConfigOverrideInfo> configOverrides;
    // A level is done at a win after at least minAttemptsPerLevel games, or at a loss after at least
    // maxAttemptsPerLevel games. If the latter is 0 or less, a loss never ends the level. To measure a win rate, set
    // both to the same number.
    int32_t minAttemptsPerLevel = 1;
    int32_t maxAttemptsPerLevel = -1;
    PlayMode playMode = PlayMode::LiveModeAI;
    // Seeds for the board and the AI in every game; -1 draws new ones for each game.
    int32_t seedOverride = -1;
    int32_t seedOverrideAI = -1;
    SessionType sessionType = SessionType::Standard;
    StopConditions stopCondition = StopConditions::Level;
    bool shuffleLevels = false;
    // -1 draws a random seed.
    int32_t shuffleLevelSeed = 0;
    bool maximizeBlindModeSpeed = true;
    bool rebootDeviceOnce = false;
    std::vector<AudioMode> audioMode;
    MatchGame::BlockRemapGroup blockRemapping;
    std::vector<ReportTypeFlags> createReportTypes;
    std::vector<ReportTypeFlags> reportClearOptions;
    int32_t maxConsoleLines = -1;
    int32_t maxSummaryLines = -1;
    // The summary on the screen is updated after this many new rows.
    int32_t summaryUpdateStride = 1;
    int32_t maxAiMoves = 100;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useStrategy = true;
    bool autoFirePowers = true;
    std::vector<SessionScenario> scenarios;
    GoogleSheetSoakSettings googleSheetSoakSettings;

    // Whether the test plays the levels that the game would load instead of the listed ones.
    virtual bool TryLevelMapping() const { return false; }

    bool IsCreateReportType(ReportTypeFlags flags) const { return std::ranges::count(createReportTypes, flags); }
    bool IsClearOnSessionStart(ReportTypeFlags flags) const { return std::ranges::count(reportClearOptions, flags); }
    bool IsLogPerMoveInfo(LogPerMoveFlags flags) const { return std::ranges::count(logMovesFlags, flags); }
    bool IsBlindMode() const { return playMode == PlayMode::Blind; }
    bool IsRunUntilWin() const { return IsRunUntilWin(sessionType); }
    static bool IsRunUntilWin(SessionType type) {
        return type == SessionType::RunUntilWin || type == SessionType::RunUntilWinLite;
    }
    bool ProcessingOnly() const { return IsProcessingOnly(sessionType); }
    static bool IsProcessingOnly(SessionType type) {
        return type == SessionType::ValidateOnly || type == SessionType::BlockUsageHistogram || int32_t(type) > 99;
    }
    bool HasEnabledLocalConfigOverrides() const;
    std::string SettingsName() const;

    static void Describe(TypeDescription<SoakTesterDefinition> type);
};

}
