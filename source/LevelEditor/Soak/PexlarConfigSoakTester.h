#pragma once

#include "LevelEditor/Configuration/PexlarAbstractConfig.h"

#include "Hostside/Drawing/Sprite.h"

namespace MatchGame {
class MechanicDefinition;
}

namespace LevelEditor {

// What the soak tester asks the game, and what it knows of the game's help.
class PexlarConfigSoakTester final : public PexlarAbstractConfig {
public:
    // The game's hooks. An empty one is skipped.
    struct RPCs {
        // (Simulator or null, boosters, PexlarConfig)
        PexlarFuncRPC addPGBoosterRPC;
        // (LevelPlayer, PlayConfig, Simulator, gesture callback, PexlarConfig), gives gestures.
        PexlarFuncRPC addIGBoosterRPC;
        // (level, PexlarConfig), gives a LevelInitData.
        PexlarFuncRPC getLevelInitData;
        // (session), gives two texts.
        PexlarFuncRPC calcStarScoresRPC;
        // (path of the level), gives a text.
        PexlarFuncRPC getLevelInfo;
        // (session), gives eight texts.
        PexlarFuncRPC getWinRatePredictionModelInputs;
        // (powers, level, PexlarConfig, Simulator, BoardModel, BlockGoalSet); the last three are null on the screen.
        PexlarFuncRPC addPowersRPC;
        // (SoakGameStats or null, PexlarConfig)
        PexlarFuncRPC setupPowersConsumerRPC;
        // (SoakGameStats or null, PowerStatusHandlers)
        PexlarFuncRPC tryPowerUseRPC;
        // (SoakTesterDefinition, console)
        PexlarFuncRPC soakStart;
        // (SoakTesterLevelLoadInfo, which it may change)
        PexlarFuncRPC tryLevelMapping;
        // (level, PlayConfig)
        PexlarFuncRPC setupLevelPayload;
        // (tuning adapter, TuningAdaptorInfo or null, callback for when it is set up)
        PexlarFuncRPC setupTuningAdaptor;
        // These five get the LevelPlayer, and give a routine.
        PexlarFuncRPC soakGameStartReady;
        PexlarFuncRPC soakGameStartFlow;
        PexlarFuncRPC soakGameWonFlow;
        PexlarFuncRPC soakGameLostFlow;
        PexlarFuncRPC soakGameExitFlow;
        // (folder, level), gives the folder for the pictures.
        PexlarFuncRPC soakRenameScreenshotDir;
        // (columns by the type of the session)
        PexlarFuncRPC soakCustomSummarySetupHeaders;
        // (session, values by column)
        PexlarFuncRPC soakCustomSummaryInject;
        // ()
        PexlarFuncRPC soakChargePowers;
        // ()
        PexlarFuncRPC soakDeactivatePowers;
        // (what comes first), gives names.
        PexlarFuncRPC soakAvailablePowers;
        // (SessionScenario or null), gives their number.
        PexlarFuncRPC soakGetExtraMovesDB;
        // (moves left, score multiplier, score for each move, multiplier for moves left), gives the points.
        PexlarFuncRPC calculateMovesLeftScore;
        // (auto-player of the level's screen), gives a routine.
        PexlarFuncRPC bypassTutorials;
        // (SoakTesterLevelLoadInfo, callback for the level)
        PexlarFuncRPC loadLevelFuture;
        // (Simulator, std::shared_ptr<PexlarError> to fill)
        PexlarFuncRPC validateSimulator;
        // (event's model)
        PexlarFuncRPC deactivateEvent;

        static void Describe(TypeDescription<RPCs> type);
    };

    struct PowersAndBoosterInfo {
        // The input of the board through which a booster comes into a game.
        struct BoosterInputInfo {
            std::string boosterName;
            std::string boosterInput;
            static void Describe(TypeDescription<BoosterInputInfo> type);
        };

        std::vector<BoosterInputInfo> boosterInputMap;
        int32_t maxPowersInLevel = 0;
        std::vector<Ref<DataAsset>> extendedData;

        // The first that is a T; none without one.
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
            // The class of the input that it sets.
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

        // How many games in a hundred a level should let the player win.
        struct WinRateBand {
            // The band holds up to this level, and for levels that say they are so hard; -1 is any.
            int32_t lastLevel = -1, difficultyIndicator = -1;
            int32_t lowest = 0, highest = 100;
            static void Describe(TypeDescription<WinRateBand> type);
        };

        // Of the assets that can be played.
        std::string LevelDefinitionTypeName = "LevelDefinition";
        bool useRuntimeColorByDefault = false;
        PowersAndBoosterInfo powersBoosterSetup;
        // Named like the classes of the adapters.
        std::vector<Ref<DataAsset>> levelTuningAdaptors;
        std::vector<IGBInfo> availableIGBs;
        int32_t bonusScorePerRemainingMove = 0;
        int32_t movesLeftMultiplier = 0;
        WinRatePredictionModel winRatePredictionModel;
        // The first that fits counts.
        std::vector<WinRateBand> winRateBands;
        // Those that tell what tuning has done.
        std::vector<Ref<MatchGame::MechanicDefinition>> tuningMechanics;

        static void Describe(TypeDescription<SoakTesterInfo> type);
    };

    RPCs rpcDefs;
    SoakTesterInfo soakTesterSetup;

    std::string_view ConfigKey() const override { return "PexlarConfigSoakTester"; }
    void Initialize() override { MergeTooltipDB(); }

    // That of the workbench; none without one.
    static const PexlarConfigSoakTester *Current();
    // A hook of the current one. Nothing happens where it has none.
    static PexlarError Call(PexlarFuncRPC RPCs::*hook, const std::vector<Value> &arguments);
    static std::vector<std::string> AvailableTuningAdaptors();
    // What the game offers, behind the given entry.
    static std::vector<std::string> AvailablePowers(std::string_view prepend = {});

    static void Describe(TypeDescription<PexlarConfigSoakTester> type);
};

}
