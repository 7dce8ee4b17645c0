#pragma once

#include "LevelEditor/Soak/LevelPlayerLite.h"
#include "LevelEditor/Soak/SoakColumns.h"

namespace LevelEditor {

// What the game does for soak tests. The soak tester's configuration names these functions.
class PexlarProjectHelpers_SoakTester {
public:
    using BlindInit = std::shared_ptr<BlindGameInit>;

    // --- Sessions and levels ---
    static void SoakSessionStart(Ref<SoakTesterDefinition> soakSettings,
                                 std::function<void(const std::string &)> consoleLogger);
    // Has the level loaded that the game would play under this name.
    static void TryLevelMapping(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo);
    // "Waffle\tMoveCount:20\tDifficulty:1"
    static std::string GetLevelInfo(std::string levelPath);
    static LevelPlayer::LevelInitData GetLevelInitData(Ref<MatchGame::AbstractLevelDefinition> level,
                                                       Ref<PexlarConfig> config);
    static void SetupLevelPayload(Ref<MatchGame::AbstractLevelDefinition> level,
                                  std::shared_ptr<const PlayConfig> playConfig);
    static void SetupTuningAdaptor(MatchGame::ILevelTuningAdapter *adapter,
                                   std::shared_ptr<TuningAdaptorInfo> soakAdaptorInfo);
    static int32_t GetExtraMovesDB(std::shared_ptr<SessionScenario> scenario);
    static int32_t CalculateMovesLeftScore(int32_t movesLeft, float scoreMultiplier, int32_t scorePerMove,
                                           float movesLeftMultiplier);

    // --- Help for the player ---
    // Into each of the games, or without them into the player's hands.
    static void AddPregameBoosters(BlindInit games, std::vector<PreGameBoosterInfo> boosters, Ref<PexlarConfig> config);
    static void AddPowers(std::vector<PowersInfo> powers, Ref<MatchGame::AbstractLevelDefinition> level,
                          Ref<PexlarConfig> config, BlindInit games);
    static std::vector<std::string> AvailablePowers(std::string prepend);
    // On the screen: one that is ready acts, or is told of while it does.
    static void TryPowerUse(SoakGameStats *gameStats, LevelPlayer::PowerStatusHandlers *handlers);
    // One step of a running tutorial.
    static Routine BypassTutorials(LevelPlayerLite *levelPlayer);

    // --- Reports ---
    // Columns for sessions that only gather what the levels are.
    static void SetupCustomSummaryHeader(SoakColumns::SummaryDB *summaryDB);
    // What the game knows of the session's level, by column.
    static void InjectCustomSummaryData(SoakSession *session, std::shared_ptr<SoakCachedData> summaryData);
    // Points for the stars, with the level's own moves and with bought ones: "720, 4800, 8400".
    static std::vector<std::string> CalcStarScores(SoakSession *session);

    static void Describe(TypeDescription<PexlarProjectHelpers_SoakTester> type);
};

}
