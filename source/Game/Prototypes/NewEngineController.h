/*
 * Declares the service behind the second engine's levels, and the installer that configures it.
 * The installer passes a Config to the service, whose Load methods turn its weak references into
 * live assets. The getters then expose these to the levels, which get a reference to the service
 * when CreateLevel makes them.
 */
#pragma once

#include "BoardPowers/IPowerManager.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/Prototypes/GamePlayer.h"

namespace BoardPowers {
class LivePuzzleGamePowersBoardCommunicator;
}
namespace MatchGame {
class InputDefinition;
}

namespace Tarrowby {

// Loads once what all levels of the second engine share, and creates these levels.
class NewEngineController final : public INewEngineController, public Target, public RoutineOwner {
public:
    // Pairs a block of the second engine with the BlockDetector that stands for it in a level's goals.
    struct BlockGoalSetMappingEntry {
        // Weak, so the block is loaded by LoadBlockGoalSetMapping and not along with the
        // configuration. The detector beside it is referenced directly.
        WeakReference blockDefinition;
        Ref<MatchGame::BlockDetector> blockDetector;
        static void Describe(TypeDescription<BlockGoalSetMappingEntry> type);
    };
    // How the powers of a supply act on boards of the second engine.
    struct SupplyCustomModulesEntry {
        Ref<BoardPowers::SupplyDefinition> supplyDefinition;
        // Loaded by LoadCustomModules. An entry whose supply is empty is skipped.
        std::vector<WeakReference> modules;
        static void Describe(TypeDescription<SupplyCustomModulesEntry> type);
    };
    struct Config {
        std::vector<BlockGoalSetMappingEntry> blockGoalSetMapping;
        WeakReference gamePlayerTemplate;
        std::vector<SupplyCustomModulesEntry> customModules;
        std::vector<WeakReference> powerInputDefinitions;
        static void Describe(TypeDescription<Config> type);
    };

    // Copies the configuration, because the load routines read it long after the constructor has
    // returned.
    explicit NewEngineController(const Config &config) : config(config) {}

    // Loads only once, however often it is called.
    Routine LoadBlockGoalSetMapping() override { return Once(mappingLoad, &NewEngineController::LoadMapping); }
    Routine LoadCustomModules() override { return Once(modulesLoad, &NewEngineController::LoadModules); }
    Routine LoadPowerInputDefinitions() override { return Once(inputsLoad, &NewEngineController::LoadInputs); }
    Routine LoadGamePlayerTemplate() override { return Once(templateLoad, &NewEngineController::LoadTemplate); }

    // Returns nullptr for a block without a mapping, and for every block until the mapping has
    // been loaded.
    MatchGame::BlockDetector *
    GetMappedBlockDetector(const Ref<PuzzleGame::BlockDefinition> &blockDefinition) const override;
    // Empty until LoadCustomModules is over, since the map is put in place as a whole.
    const BoardPowers::CustomModuleMap &CustomModules() const { return customModules; }
    const std::vector<Ref<MatchGame::InputDefinition>> &PowerInputDefinitions() const { return powerInputDefinitions; }
    // Null until the template has been loaded, and afterwards too if that failed.
    GamePlayer *GamePlayerTemplate() const { return gamePlayerTemplate.Get(); }
    // Gives the communicator one input for each of the PowerInputDefinitions.
    void AddPowerInputs(BoardPowers::LivePuzzleGamePowersBoardCommunicator &communicator) const;
    std::unique_ptr<IPrototypeLevel> CreateLevel() override;

    static void Describe(TypeDescription<NewEngineController> type);

private:
    // The slot must be one of the members below, as it has to outlast the call to be found by the
    // next one.
    Routine Once(Routine &load, Routine (NewEngineController::*begin)());
    Routine LoadMapping();
    Routine LoadModules();
    Routine LoadInputs();
    Routine LoadTemplate();

    // Must not change while loading: LoadMapping matches its results to the entries by index after
    // an await.
    const Config config;
    // In the order of the configuration, without the blocks that couldn't be loaded.
    std::vector<std::pair<Ref<PuzzleGame::BlockDefinition>, Ref<MatchGame::BlockDetector>>> blockGoalSetMapping;
    BoardPowers::CustomModuleMap customModules;
    std::vector<Ref<MatchGame::InputDefinition>> powerInputDefinitions;
    Ref<GamePlayer> gamePlayerTemplate;
    // An empty routine means that nobody has asked for that load yet. A finished one stays here to
    // mark it as done.
    Routine mappingLoad, modulesLoad, inputsLoad, templateLoad;
};

// Holds the configuration as a described field and registers it for the service's constructor.
class NewEngineInstaller final : public Norvex::AbstractServiceInstaller<INewEngineController, NewEngineController> {
public:
    using Config = NewEngineController::Config;
    static void Describe(TypeDescription<NewEngineInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    Config config;
};

}
