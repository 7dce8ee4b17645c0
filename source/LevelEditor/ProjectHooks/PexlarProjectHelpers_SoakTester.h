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

// The game's hooks for soak tests. The soak tester's configuration names these functions.
class PexlarProjectHelpers_SoakTester {
public:
    using BlindInit = std::shared_ptr<SoakGameInit>;

    // --- Sessions and levels ---
    static void SoakSessionStart(Ref<SoakTesterDefinition> soakSettings,
                                 Ref<Norvex::PexlarConsoleLogger> consoleLogger);
    // Replaces the level by the one that the game would load for the level's number.
    static void TryLevelMapping(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo);
    // Returns a text such as "Waffle\tMoveCount:20\tDifficulty:1".
    static std::string GetLevelInfo(std::string levelPath);
    static LevelPlayer::LevelInitData GetLevelInitData(Ref<MatchGame::AbstractLevelDefinition> level,
                                                       Ref<PexlarConfig> config);
    // Takes the player to the level, so that his state is as it would be there. This isn't undone.
    static void SetupLevelPayload(Ref<MatchGame::AbstractLevelDefinition> level,
                                  std::shared_ptr<const PlayConfig> playConfig);
    static void SetupTuningAdaptor(MatchGame::ILevelTuningAdapter *adapter,
                                   std::shared_ptr<TuningAdaptorInfo> soakAdaptorInfo,
                                   LevelPlayer::TuningCallback OnTuningAdapterSetup);
    // Checks whether the board's colours suit its goals.
    static void ValidateSimulator(MatchGame::Simulator *simulator, std::shared_ptr<PexlarError> validateResult);
    // Loads the level as the game would. The callback isn't called if there is no such level.
    static void LoadLevelFuture(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo,
                                std::function<void(const Ref<MatchGame::AbstractLevelDefinition> &)> onLevelLoaded);
    static void DeactivateEvent(Norvex::IEventModel *eventModel);
    static int32_t GetExtraMovesDB(std::shared_ptr<SessionScenario> scenario);
    static int32_t CalculateMovesLeftScore(int32_t movesLeft, float scoreMultiplier, int32_t scorePerMove,
                                           float movesLeftMultiplier);

    // --- Boosters, pets and powers ---
    // Adds the boosters to each of the games. If `games` is null, gives them to the player instead, as if he had chosen
    // them before the level.
    static void AddPregameBoosters(BlindInit games, std::vector<PreGameBoosterInfo> boosters, Ref<PexlarConfig> config);
    static void AddPowers(std::vector<PowersInfo> powers, Ref<MatchGame::AbstractLevelDefinition> level,
                          Ref<PexlarConfig> config, BlindInit games);
    static std::vector<std::string> AvailablePowers(std::string prepend);
    // Returns the gestures by which a human player uses boosters: one for each booster that the level offers.
    static LiveGame::Gestures AddIngameBoosters(LevelPlayer *player, const PlayConfig *playConfig,
                                                MatchGame::Simulator *simulator,
                                                const LiveGame::HandleGestureDelegate *handleGesture,
                                                Ref<PexlarConfig> config);
    // The pet that helps most in this level; null if none does.
    static Ref<Tarrowby::PetDefinition> GetCalculatedSuggestedPet(const Tarrowby::LevelDefinition &level);
    // Registers the active powers in gameStats.
    static void SetupPowersConsumer(SoakGameStats *gameStats, Ref<PexlarConfig> config);
    // Uses a power if one is ready and none is at work, and calls the handler for the result. Only for games on the
    // screen.
    static void TryConsumePower(SoakGameStats *gameStats, LevelPlayer::PowerStatusHandlers *handlers);
    static void ChargePowers();
    static void DeactivateActivePowers();

    // --- Popups and game flow ---
    // Answers popups until none has come for `timeout` seconds of the game, or until it has answered one of
    // finalPopupType. It says yes to all but the types in `exceptions`, which it closes; with defaultNegative, the
    // other way round.
    static Routine WaitForAnyPopupsAndExec(std::set<int32_t> exceptions, float extraWait, float timeout,
                                           bool defaultNegative, int32_t finalPopupType = -1);
    static void PopupAction(bool affirmative);
    // Brings the game to the map, whatever state it is in.
    static Routine WaitStartupReady(LevelPlayer *levelPlayer);
    // Answers the popup that is shown before the level.
    static Routine GameStartFlow(LevelPlayer *levelPlayer);
    // Brings the game back to the map after a level.
    static Routine GameWonFlow(LevelPlayer *levelPlayer);
    static Routine GameLostFlow(LevelPlayer *levelPlayer);
    // Leaves a level that is still being played.
    static Routine GameExitFlow(LevelPlayer *levelPlayer);
    // Takes a running tutorial one step further.
    static Routine BypassTutorials(LevelPlayerLite *levelPlayer);

    // --- Reports ---
    // Adds the columns for sessions that only gather facts about levels.
    static void SetupCustomSummaryHeader(SoakColumns::SummaryDB *summaryDB);
    // Adds what the summary table needs to know about the session's level.
    static void InjectCustomSummaryData(SoakSession *session, std::shared_ptr<SoakCachedData> summaryData);
    // The inputs for the service that predicts win rates, in the service's order.
    static std::vector<std::string> GetWinRatePredictionModelInputs(SoakSession *session);
    // Returns two texts such as "720, 4800, 8400", the scores for the three stars: without extra moves, and with them.
    static std::vector<std::string> CalcStarScores(SoakSession *session);
    // Returns the folder for pictures of the level: each episode has one.
    static std::string ModifyScreenshotFilePath(std::string originalPath,
                                                Ref<MatchGame::AbstractLevelDefinition> level);

    static void Describe(TypeDescription<PexlarProjectHelpers_SoakTester> type);
};

}
