#pragma once

#include "LevelEditor/Soak/SessionScenario.h"

namespace LevelEditor {

// Where the results of a session also go: into a table of the workbench's own sheets.
struct GoogleSheetSoakSettings {
    std::string googleSheetId;
    float timeoutSecondsLevelStarted = 300;
    float batchIntervalSeconds = 0;
    int32_t maxRetryAttempts = 5;
    // Notices go nowhere here.
    std::string slackServiceId;
    std::string sessionName;
    std::string sheetNameOverride;
    bool enabled = false;

    static void Describe(TypeDescription<GoogleSheetSoakSettings> type);
};

// A level of a test.
struct SoakTesterLevelLoadInfo {
    // As it was listed.
    std::string FullPath;
    std::string Name;
    int32_t Number = 0;
    // Of the level that the game plays in its place, if it does.
    std::string MappedFullPath;
    // None before it was tried.
    std::optional<bool> LevelLoaded;

    const std::string &FinalPath() const { return MappedFullPath.empty() ? FullPath : MappedFullPath; }
    std::string BundleName() const;
    // By which its results are found again.
    const std::string &HashValue() const { return FullPath; }
    void Clear() { *this = {}; }
    std::string ToString() const;
};

// A test that plays many games of many levels, or goes over the levels in some other way, and tells how it went.
class SoakTesterDefinition : public MatchGame::NamedAsset {
public:
    enum class SessionType : int32_t {
        Standard = 0,
        // With as many moves as it takes.
        RunUntilWin = 1,
        // These don't play.
        TestLoadOnly = 2,
        ValidateOnly = 3,
        BlockUsageHistogram = 4,
        RunUntilWinLite = 5,
        Custom1 = 100,
        Custom2 = 101,
        Custom3 = 102
    };
    // After the first level, after all, or never.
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
        // On the screen, by itself or by hand.
        LiveModeAI,
        LiveModeManual,
        // By the rules alone.
        Blind
    };
    enum class AudioMode : int32_t { SoundOn = 1, MusicOn = 2 };

    static constexpr float PLAYSPEED_MIN = 0.5F;
    static constexpr float PLAYSPEED_MAX = 5;

    std::string description;
    std::vector<SearchableFolderInfo> searchLevelDirs;
    // Of games on the screen.
    float playSpeed = 1;
    std::vector<LogPerMoveFlags> logMovesFlags;
    std::vector<int32_t> pauseOnMoveNums;
    bool pauseOnEveryMove = false;
    bool doSnapShotOnLoad = false;
    std::string snapShotFolder;
    std::vector<ConfigOverrideInfo> configOverrides;
    // A win ends a level once so many games were played, and a loss once so many were; 0 or less for never. A rate of
    // wins needs both, and alike.
    int32_t minAttemptsPerLevel = 1;
    int32_t maxAttemptsPerLevel = -1;
    PlayMode playMode = PlayMode::LiveModeAI;
    // The same board, or the same choices, in every game; -1 for others each time.
    int32_t seedOverride = -1;
    int32_t seedOverrideAI = -1;
    SessionType sessionType = SessionType::Standard;
    StopConditions stopCondition = StopConditions::Level;
    bool shuffleLevels = false;
    // -1 draws one.
    int32_t shuffleLevelSeed = 0;
    bool maximizeBlindModeSpeed = true;
    bool rebootDeviceOnce = false;
    std::vector<AudioMode> audioMode;
    MatchGame::BlockRemapGroup blockRemapping;
    std::vector<ReportTypeFlags> createReportTypes;
    std::vector<ReportTypeFlags> reportClearOptions;
    int32_t maxConsoleLines = -1;
    int32_t maxSummaryLines = -1;
    // The table is shown anew after so many rows.
    int32_t summaryUpdateStride = 1;
    int32_t maxAiMoves = 100;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::Medium;
    bool useStrategy = true;
    bool autoFirePowers = true;
    std::vector<SessionScenario> scenarios;
    GoogleSheetSoakSettings googleSheetSoakSettings;

    // The levels are those that the game would play under these names.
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
