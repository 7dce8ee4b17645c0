/*
 * Loads the configured assets in four independent routines and keeps the results in members, which
 * the lookups and CreateLevel read. Callers have to await the matching load first, because until
 * then the members are empty and a lookup finds nothing. Assets that can't be loaded are left out,
 * so the lists that are handed on hold no null entries.
 */
#include "Game/Prototypes/NewEngineController.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/PowerModule.h"
#include "BoardPowers/Supply.h"
#include "Game/Prototypes/PrototypeLevel.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

// The first call creates the routine, stores it in the given slot and starts it. Later calls get
// the same routine, whether it is running or done, so several callers can await one load. Nothing
// empties the slot again, so a load that missed some assets isn't repeated.
Routine NewEngineController::Once(Routine &load, Routine (NewEngineController::*begin)()) {
    if (!load) {
        load = (this->*begin)();
        StartRoutine(load);
    }
    return load;
}

Routine NewEngineController::LoadMapping() {
    std::vector<WeakReference> references;
    // The references keep the order of the configuration, because the loop below pairs result i
    // with entry i. If the second of three blocks is missing, the first and third still get their
    // own detectors.
    for (const BlockGoalSetMappingEntry &entry : config.blockGoalSetMapping)
        references.push_back(entry.blockDefinition);
    const auto definitions = Services::Asset()->LoadAll<PuzzleGame::BlockDefinition>(references);
    co_await definitions;
    for (size_t i = 0; i < definitions->Value().size(); ++i) {
        if (const Ref<PuzzleGame::BlockDefinition> &definition = definitions->Value()[i])
            blockGoalSetMapping.emplace_back(definition, config.blockGoalSetMapping[i].blockDetector);
    }
}

Routine NewEngineController::LoadModules() {
    // Filled locally and moved into the member at the end. The loop awaits between supplies, and
    // CustomModules would otherwise show a half-filled map meanwhile.
    BoardPowers::CustomModuleMap loaded;
    for (const SupplyCustomModulesEntry &entry : config.customModules) {
        const BoardPowers::SupplyDefinition *supply = entry.supplyDefinition.Get();
        if (!supply)
            continue;
        // The first entry for a supply wins. Later ones are reported and skipped before their
        // modules are loaded.
        if (loaded.contains(supply)) {
            Services::GetLogger<NewEngineController>().Warn("Duplicate custom modules entry for supply: {0}",
                                                            supply->Name());
            continue;
        }
        const auto modules = Services::Asset()->LoadAll<BoardPowers::PowerModuleDefinition>(entry.modules);
        co_await modules;
        // Creates the supply's entry even if none of its modules could be loaded. The supply then
        // maps to an empty list.
        std::vector<Ref<BoardPowers::PowerModuleDefinition>> &live = loaded[supply];
        std::ranges::copy_if(modules->Value(), std::back_inserter(live), [](const auto &module) { return !!module; });
    }
    customModules = std::move(loaded);
}

Routine NewEngineController::LoadInputs() {
    const auto inputs = Services::Asset()->LoadAll<MatchGame::InputDefinition>(config.powerInputDefinitions);
    co_await inputs;
    // Dropping nulls here lets AddPowerInputs dereference the definitions without a check.
    std::ranges::copy_if(inputs->Value(), std::back_inserter(powerInputDefinitions),
                         [](const auto &input) { return !!input; });
}

Routine NewEngineController::LoadTemplate() {
    const auto player = Services::Asset()->Load<SceneObject>(config.gamePlayerTemplate);
    co_await player;
    // The template stays empty if the object is missing or has no GamePlayer, and CreateLevel then
    // refuses.
    if (const Ref<SceneObject> &loaded = player->Value())
        gamePlayerTemplate = loaded->GetComponent<GamePlayer>();
}

MatchGame::BlockDetector *
NewEngineController::GetMappedBlockDetector(const Ref<PuzzleGame::BlockDefinition> &blockDefinition) const {
    // Searches in the order of the configuration, so the first of two entries for a block counts.
    // A block without a mapping gives nullptr.
    const auto found = std::ranges::find(blockGoalSetMapping, blockDefinition, [](const auto &e) { return e.first; });
    return found != blockGoalSetMapping.end() ? found->second.Get() : nullptr;
}

void NewEngineController::AddPowerInputs(BoardPowers::LivePuzzleGamePowersBoardCommunicator &communicator) const {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    // The inputs are built from the mechanics of the level's current MatchGame board, so that
    // board has to exist before this is called.
    const MatchGame::MechanicMap &mechanics = levels->GetBoardController()->CurrentBoard()->GetSimulator().Mechanics();
    // Creates new inputs on every call, so a second call for the same communicator would add them
    // again.
    for (const Ref<MatchGame::InputDefinition> &definition : powerInputDefinitions)
        communicator.AddInput(definition->CreateInput(mechanics));
}

std::unique_ptr<IPrototypeLevel> NewEngineController::CreateLevel() {
    // Needs LoadGamePlayerTemplate to be over. Without a template it logs an error and returns
    // nullptr, which the caller has to expect.
    if (gamePlayerTemplate)
        return std::make_unique<PrototypeLevel>(*this);
    Services::GetLogger<NewEngineController>().Error("There is no template to play a prototype with");
    return nullptr;
}

// --- Descriptions ---

void NewEngineController::BlockGoalSetMappingEntry::Describe(TypeDescription<BlockGoalSetMappingEntry> type) {
    type.Fields<&BlockGoalSetMappingEntry::blockDefinition, &BlockGoalSetMappingEntry::blockDetector>();
}
void NewEngineController::SupplyCustomModulesEntry::Describe(TypeDescription<SupplyCustomModulesEntry> type) {
    type.Fields<&SupplyCustomModulesEntry::supplyDefinition, &SupplyCustomModulesEntry::modules>();
}
void NewEngineController::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::blockGoalSetMapping, &Config::gamePlayerTemplate, &Config::customModules,
                &Config::powerInputDefinitions>();
}
void NewEngineController::Describe(TypeDescription<NewEngineController> type) {
    type.Interface<INewEngineController>().Constructor<const Config &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(NewEngineController, "Tarrowby.NewEngineController")

void NewEngineInstaller::SetConfigurationObject() {
    // Hands over a copy, so later changes to the installer's own config don't reach the service.
    Services().SetServiceConfigurationObject<INewEngineController>(std::make_shared<Config>(config));
}
void NewEngineInstaller::Describe(TypeDescription<NewEngineInstaller> type) {
    type.Base<AbstractServiceInstaller<INewEngineController, NewEngineController>>()
        .Fields<&NewEngineInstaller::config>();
}
DESCRIBED_TYPE(NewEngineInstaller, "Tarrowby.NewEngineInstaller")

}
