#pragma once

#include "LevelEditor/Configuration/PexlarAbstractConfig.h"

#include "Hostside/Drawing/Sprite.h"

namespace MatchGame {
class MechanicDefinition;
}

namespace LevelEditor {

// The configuration of the soak tester: the game's hooks, and the boosters, powers and tuning that the game offers.
class PexlarConfigSoakTester final : public PexlarAbstractConfig {
public:
    // The game's hooks, each with its arguments and its result. An empty hook is skipped.
    struct RPCs {
        // Adds boosters that are chosen before a level. Arguments: SoakGameInit, boosters, PexlarConfig. The first is
        // null for a game on the screen.
        PexlarFuncRPC addPGBoosterRPC;
        // Returns the gestures by which a person who plays the level can use boosters. Not called when the AI plays.
        // Arguments: LevelPlayer, PlayConfig, Simulator, gesture callback, PexlarConfig.
        PexlarFuncRPC addIGBoosterRPC;
        // Arguments: level, PexlarConfig. Returns a LevelInitData.
        PexlarFuncRPC getLevelInitData;
        // Argument: session. Returns the scores for the stars: with the level's own moves, and with bought ones.
        PexlarFuncRPC calcStarScoresRPC;
        // Argument: path of the level. Returns a text.
        PexlarFuncRPC getLevelInfo;
        // Argument: session. Returns the eight inputs of the service that predicts win rates.
        PexlarFuncRPC getWinRatePredictionModelInputs;
        // Arguments: powers, level, PexlarConfig, SoakGameInit. The last is null for a game on the screen.
        PexlarFuncRPC addPowersRPC;
        // Arguments: SoakGameStats or null, PexlarConfig.
        PexlarFuncRPC setupPowersConsumerRPC;
        // Arguments: SoakGameStats or null, PowerStatusHandlers.
        PexlarFuncRPC tryPowerUseRPC;
        // Arguments: SoakTesterDefinition, console.
        PexlarFuncRPC soakStart;
        // Argument: SoakTesterLevelLoadInfo, which the hook may change.
        PexlarFuncRPC tryLevelMapping;
        // Arguments: level, PlayConfig.
        PexlarFuncRPC setupLevelPayload;
        // Arguments: tuning adapter, TuningAdaptorInfo or null, callback for when the adapter is set up.
        PexlarFuncRPC setupTuningAdaptor;
        // The argument of these five is the LevelPlayer. They return a routine.
        PexlarFuncRPC soakGameStartReady;
        PexlarFuncRPC soakGameStartFlow;
        PexlarFuncRPC soakGameWonFlow;
        PexlarFuncRPC soakGameLostFlow;
        PexlarFuncRPC soakGameExitFlow;
        // Arguments: folder, level. Returns the folder for the screenshots.
        PexlarFuncRPC soakRenameScreenshotDir;
        // Argument: SoakColumns::SummaryDB, to which the hook may add columns.
        PexlarFuncRPC soakCustomSummarySetupHeaders;
        // Arguments: session, values by column.
        PexlarFuncRPC soakCustomSummaryInject;
        // No arguments.
        PexlarFuncRPC soakChargePowers;
        // No arguments.
        PexlarFuncRPC soakDeactivatePowers;
        // Returns a list of the powers' names. Argument: another entry to put first in the list, or "".
        PexlarFuncRPC soakAvailablePowers;
        // Argument: SessionScenario or null. Returns the number of extra moves.
        PexlarFuncRPC soakGetExtraMovesDB;
        // Arguments: moves left, score multiplier, score for each move, multiplier for moves left. Returns the points.
        PexlarFuncRPC calculateMovesLeftScore;
        // Argument: the object that plays the level. Returns a routine.
        PexlarFuncRPC bypassTutorials;
        // Arguments: SoakTesterLevelLoadInfo, callback for the level.
        PexlarFuncRPC loadLevelFuture;
        // Arguments: Simulator, std::shared_ptr<PexlarError> to fill.
        PexlarFuncRPC validateSimulator;
        // Argument: the event's model.
        PexlarFuncRPC deactivateEvent;

        static void Describe(TypeDescription<RPCs> type);
    };

    struct PowersAndBoosterInfo {
        // The simulator's input that adds the booster to a game, such as "ReplaceRandomWithBombBreakerInput".
        struct BoosterInputInfo {
            std::string boosterName;
            std::string boosterInput;
            static void Describe(TypeDescription<BoosterInputInfo> type);
        };

        std::vector<BoosterInputInfo> boosterInputMap;
        int32_t maxPowersInLevel = 0;
        std::vector<Ref<DataAsset>> extendedData;

        // The first asset that is a T; null if there is none.
        template <typename T>
        T *GetExtendedData() const {
            for (const Ref<DataAsset> &data : extendedData) {
                if (T *const found = dynamic_cast<T *>(data.Get()))
                    return found;
            }
            return nullptr;
        }
        static void Describe(TypeDescription<PowersAndBoosterInfo> type);
    };

    struct SoakTesterInfo {
        // How a booster is used within a level.
        enum class GestureTypes : int32_t { DoubleTapGesture, SwapGridPosGesture };
        struct IGBInfo {
            std::string boosterName;
            Ref<Sprite> buttonIconOff;
            Ref<Sprite> buttonIconOn;
            // The class of the simulator's input that uses the booster, such as "WoodenSpoonInput".
            std::string inputTypeName;
            GestureTypes gestureTypeName = GestureTypes::DoubleTapGesture;
            static void Describe(TypeDescription<IGBInfo> type);
        };
        struct QuestDef {
            std::string questKey;
            Ref<DataAsset> questModel;
            static void Describe(TypeDescription<QuestDef> type);
        };
        struct WinRatePredictionModel {
            std::string predictionRoute;
            std::string getModelsUrl;
            int32_t minGamesForPrediction = 0;
            static void Describe(TypeDescription<WinRatePredictionModel> type);
        };

        // How many games in a hundred the player should win.
        struct WinRateBand {
            // The levels that should have this win rate: up to lastLevel, and of this difficulty. -1 means any.
            int32_t lastLevel = -1, difficultyIndicator = -1;
            int32_t lowest = 0, highest = 100;
            static void Describe(TypeDescription<WinRateBand> type);
        };

        // The class of the assets that can be tested.
        std::string LevelDefinitionTypeName = "LevelDefinition";
        bool useRuntimeColorByDefault = false;
        PowersAndBoosterInfo powersBoosterSetup;
        // The assets of the tuning adapters. Each asset has the name of its adapter's class.
        std::vector<Ref<DataAsset>> levelTuningAdaptors;
        std::vector<IGBInfo> availableIGBs;
        int32_t bonusScorePerRemainingMove = 0;
        int32_t movesLeftMultiplier = 0;
        WinRatePredictionModel winRatePredictionModel;
        // The first band that fits a level applies.
        std::vector<WinRateBand> winRateBands;
        // The mechanics whose TuningDetails tell testers what tuning has changed.
        std::vector<Ref<MatchGame::MechanicDefinition>> tuningMechanics;

        static void Describe(TypeDescription<SoakTesterInfo> type);
    };

    RPCs rpcDefs;
    SoakTesterInfo soakTesterSetup;

    std::string_view ConfigKey() const override { return "PexlarConfigSoakTester"; }
    void Initialize() override { MergeTooltipDB(); }

    // The soak tester's configuration in the workbench; null without a workbench.
    static const PexlarConfigSoakTester *Current();
    // Calls a hook of the current configuration. Does nothing if the configuration doesn't have the hook.
    static PexlarError Call(PexlarFuncRPC RPCs::*hook, const std::vector<Value> &arguments);
    static std::vector<std::string> AvailableTuningAdaptors();
    // The powers that the game offers, after the given entry.
    static std::vector<std::string> AvailablePowers(std::string_view prepend = {});

    static void Describe(TypeDescription<PexlarConfigSoakTester> type);
};

}
