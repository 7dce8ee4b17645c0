/*
 * Decides at each spawn whether a block from the level's tuning replaces the normal one. Both
 * injectors prepare their blocks in Initialize and draw against a weight in TrySpawnBlock, where
 * null means that nothing is injected. The global one keeps a single set and weight for the level.
 * The other prepares a set for each difficulty range, and its Apply picks the set that later
 * spawns use.
 */
#include "MatchGame/Mechanics/Difficulty/BlockInjectors.h"

#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// With a weight of 250 and a range of 10000, a draw of 249 injects a block and one of 250 doesn't.
BlockModel *InjectByChance(BoardModel &board, const InjectedBlocks &blocks, int32_t weight, int32_t weightRange) {
    return board.random.NextInt(0, weightRange) < weight ? blocks.Create(board) : nullptr;
}

}

// If the level has no tuning for this injector, it is disabled, and so draws no random numbers.
void GlobalBlockInjector::Initialize() {
    const auto *tuning = simulator->GetTuningData<GlobalBlockInjectorTuningData>();
    isEnabled = tuning && !tuning->blockData.empty();
    if (!isEnabled)
        return;
    state.factory =
        std::make_shared<InjectedBlocks>(Board(), Board().GetRandomColorIndexList(false, false), tuning->blockData);
    const int32_t weight = state.factory->TotalWeight();
    // A total weight of 500 under a cap of 300 gives 300, or stays 500 if the tuning disables
    // capping.
    state.weight = tuning->disableCapping ? weight : std::min(weight, settings.weightCap);
}

// Tiles that opt out return before the draw, so they use up no random number.
BlockModel *GlobalBlockInjector::TrySpawnBlock(TileModel &tile, int) {
    if (!isEnabled || !state.factory || tile.disableGlobalInjection)
        return nullptr;
    return InjectByChance(Board(), *state.factory, state.weight, settings.weightRange);
}

void DTSBlockInjector::Initialize() {
    const auto *tuning = simulator->GetTuningData<LevelStartDTSTuningData>();
    isEnabled = tuning && tuning->enableBlockInjection && tuning->enablePid;
    if (!isEnabled)
        return;
    const std::vector<int32_t> &colorIndices = Board().GetRandomColorIndexList(false, false);
    auto factories = std::make_shared<std::vector<InjectedBlocks>>();
    // Makes one set for every range, in the same order, because Apply uses a range's position to
    // find its set.
    for (const BlockInjectionThresholdData &range : tuning->blockInjectionDataList)
        factories->emplace_back(Board(), colorIndices, range.SpawnBlocks);
    state = {.dtsTuningData = tuning, .factories = std::move(factories)};
}

// Only selects the set for the coming spawns. It returns false in every case, since the board
// stays unchanged.
bool DTSBlockInjector::Apply(Queue &) {
    if (!state.dtsTuningData)
        return false;
    const std::vector<BlockInjectionThresholdData> &ranges = state.dtsTuningData->blockInjectionDataList;
    const IDifficultyController *controller = perMoveDTS.In(*simulator);
    const BlockInjectionThresholdData *range = FindThreshold(ranges, controller ? controller->PID() : 0);
    // The pointer's distance from the start of the list is the range's index. The chosen set stays
    // valid because the state shares ownership of the list, which doesn't change once built.
    // Outside all ranges there is no set, and nothing is injected.
    state.currentFactory = range ? &(*state.factories)[range - ranges.data()] : nullptr;
    return false;
}

BlockModel *DTSBlockInjector::TrySpawnBlock(TileModel &tile, int) {
    if (!isEnabled || !state.currentFactory || tile.disableGlobalInjection)
        return nullptr;
    const int32_t weight = std::min(state.currentFactory->TotalWeight(), settings.weightCap);
    // Unlike in the global injector, a weight of 0 skips the draw. The cap can't be switched off
    // here.
    return weight != 0 ? InjectByChance(Board(), *state.currentFactory, weight, settings.weightRange) : nullptr;
}

void BlockInjectorSettings::Describe(TypeDescription<BlockInjectorSettings> type) {
    type.Base<MechanicSettings>().Fields<&BlockInjectorSettings::weightCap, &BlockInjectorSettings::weightRange>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<GlobalBlockInjector>, "MatchGame.GlobalBlockInjectorDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<DTSBlockInjector>, "MatchGame.DTSBlockInjectorDefinition")

}
