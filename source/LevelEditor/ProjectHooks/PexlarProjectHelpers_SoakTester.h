#pragma once

#include "LevelEditor/Soak/LevelPlayer.h"
#include "LevelEditor/Soak/LevelPlayerLite.h"
#include "LevelEditor/Soak/SoakColumns.h"

#include <set>

namespace Tarrowby {
class LevelDefinition;
class PetDefinition;
}

namespace Norvex {
class IEventModel;
}

namespace LevelEditor {

class PexlarConfig;

// What the game does for soak tests. The soak tester's configuration names these functions.
class PexlarProjectHelpers_SoakTester {
public:
    using BlindInit = std::shared_ptr<SoakGameInit>;

    // --- Sessions and levels ---
    static void SoakSessionStart(Ref<SoakTesterDefinition> soakSettings,
                                 Ref<Norvex::PexlarConsoleLogger> consoleLogger);
    // Has the level loaded that the game would play under this name.
    static void TryLevelMapping(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo);
    // "Waffle\tMoveCount:20\tDifficulty:1"
    static std::string GetLevelInfo(std::string levelPath);
    static LevelPlayer::LevelInitData GetLevelInitData(Ref<MatchGame::AbstractLevelDefinition> level,
                                                       Ref<PexlarConfig> config);
    // Takes the player to the level, so that he is known as he would be there. Nothing takes him back.
    static void SetupLevelPayload(Ref<MatchGame::AbstractLevelDefinition> level,
                                  std::shared_ptr<const PlayConfig> playConfig);
    static void SetupTuningAdaptor(MatchGame::ILevelTuningAdapter *adapter,
                                   std::shared_ptr<TuningAdaptorInfo> soakAdaptorInfo,
                                   LevelPlayer::TuningCallback OnTuningAdapterSetup);
    // Whether its colours suit its goals.
    static void ValidateSimulator(MatchGame::Simulator *simulator, std::shared_ptr<PexlarError> validateResult);
    // As the game would load it. Nothing comes for a level that isn't there.
    static void LoadLevelFuture(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo,
                                std::function<void(const Ref<MatchGame::AbstractLevelDefinition> &)> onLevelLoaded);
    static void DeactivateEvent(Norvex::IEventModel *eventModel);
    static int32_t GetExtraMovesDB(std::shared_ptr<SessionScenario> scenario);
    static int32_t CalculateMovesLeftScore(int32_t movesLeft, float scoreMultiplier, int32_t scorePerMove,
                                           float movesLeftMultiplier);

    // --- Help for the player ---
    // Into each of the games, or without them into the player's hands.
    static void AddPregameBoosters(BlindInit games, std::vector<PreGameBoosterInfo> boosters, Ref<PexlarConfig> config);
    static void AddPowers(std::vector<PowersInfo> powers, Ref<MatchGame::AbstractLevelDefinition> level,
                          Ref<PexlarConfig> config, BlindInit games);
    static std::vector<std::string> AvailablePowers(std::string prepend);
    // Those of a person who plays: a gesture for each booster that the level offers.
    static LiveGame::Gestures AddIngameBoosters(LevelPlayer *player, const PlayConfig *playConfig,
                                                MatchGame::Simulator *simulator,
                                                const LiveGame::HandleGestureDelegate *handleGesture,
                                                Ref<PexlarConfig> config);
    // None where no pet helps.
    static Ref<Tarrowby::PetDefinition> GetCalculatedSuggestedPet(const Tarrowby::LevelDefinition &level);
    // The powers that come along have their places in the record.
    static void SetupPowersConsumer(SoakGameStats *gameStats, Ref<PexlarConfig> config);
    // On the screen: one that is ready acts, or is told of while it does.
    static void TryConsumePower(SoakGameStats *gameStats, LevelPlayer::PowerStatusHandlers *handlers);
    static void ChargePowers();
    static void DeactivateActivePowers();

    // --- The way through the game ---
    // Answers every popup, until none has come for so many seconds of the game, or the final one has gone. By default
    // they are closed, and the listed ones answered with yes; or the other way round.
    static Routine WaitForAnyPopupsAndExec(std::set<int32_t> exceptions, float extraWait, float timeout,
                                           bool defaultNegative, int32_t finalPopupType = -1);
    static void PopupAction(bool affirmative);
    // To the map, from wherever the game is.
    static Routine WaitStartupReady(LevelPlayer *levelPlayer);
    // Past the card before the level.
    static Routine GameStartFlow(LevelPlayer *levelPlayer);
    // Back to the map.
    static Routine GameWonFlow(LevelPlayer *levelPlayer);
    static Routine GameLostFlow(LevelPlayer *levelPlayer);
    // Out of a level that goes on.
    static Routine GameExitFlow(LevelPlayer *levelPlayer);
    // One step of a running tutorial.
    static Routine BypassTutorials(LevelPlayerLite *levelPlayer);

    // --- Reports ---
    // Columns for sessions that only gather what the levels are.
    static void SetupCustomSummaryHeader(SoakColumns::SummaryDB *summaryDB);
    // What the game knows of the session's level, by column.
    static void InjectCustomSummaryData(SoakSession *session, std::shared_ptr<SoakCachedData> summaryData);
    // What the service that predicts win rates asks, in its order.
    static std::vector<std::string> GetWinRatePredictionModelInputs(SoakSession *session);
    // Points for the stars, with the level's own moves and with bought ones: "720, 4800, 8400".
    static std::vector<std::string> CalcStarScores(SoakSession *session);
    // Pictures of levels lie in a folder for each episode.
    static std::string ModifyScreenshotFilePath(std::string originalPath,
                                                Ref<MatchGame::AbstractLevelDefinition> level);

    static void Describe(TypeDescription<PexlarProjectHelpers_SoakTester> type);
};

}
