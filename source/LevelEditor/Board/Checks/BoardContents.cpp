/*
 * Builds boards from stored start positions and finds out which blocks a factory can give.
 * CreateWholeBoard completes a copy of the stored layers before it makes the model. The factory
 * functions rest on DesignOf, which recognises a definition's type: BlocksOf reads its own blocks,
 * FactoriesOf its links to others, and TakesFrom follows those links. The returned lists point
 * into the definitions, which must outlive them.
 */
#include "LevelEditor/Board/Checks/BoardContents.h"

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/BoardLegend.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Simulator/BoardServices.h"

namespace LevelEditor {

using namespace MatchGame;

std::unique_ptr<BoardModel> CreateWholeBoard(const BoardStateDefinition &state) {
    if (!state.boardDefinition)
        return nullptr;
    // The legends and the added layers go into this copy, so the state keeps what was stored.
    StoredBoard stored = state.boardModel;
    for (const Ref<DataAsset> &definition : state.definitions) {
        if (const auto *const legend = dynamic_cast<const BoardLegend *>(definition.Get()))
            legend->AddTo(stored);
    }
    // Makes the board deep enough for the default depths of its blocks: 2 stored layers and a
    // block with default depth 4 give 5 layers. The count never shrinks, and a null definition
    // asks for 0 and changes nothing.
    for (const Ref<BlockDefinition> &block : state.boardDefinition->blockDefinitions)
        stored.layers.resize(std::max(stored.layers.size(), block ? size_t(block->DefaultDepth()) + 1 : 0));
    state.boardDefinition->Prepare(*BoardServices::Current().Configuration());
    return std::make_unique<BoardModel>(stored, *state.boardDefinition, state.colorFactory,
                                        std::make_shared<const DefinitionSet>(state.definitions), 0);
}

// Null can mean no state, no board definition or a failed build, and the caller can't tell which.
// Exceptions other than Error still pass through.
std::unique_ptr<BoardModel> TryCreateWholeBoard(const Ref<BoardStateDefinition> &state) {
    try {
        return state ? CreateWholeBoard(*state) : nullptr;
    } catch (const Error &) {
        return nullptr;
    }
}

// Returns null if the definition belongs to another factory type, so callers can try one type
// after another.
template <typename Factory>
static const typename Factory::Settings *DesignOf(const BlockModelFactoryDefinition &factory) {
    const auto *const definition = dynamic_cast<const BlockModelFactoryDefinitionOf<Factory> *>(&factory);
    return definition ? &definition->prototype : nullptr;
}

// Weighted entries keep their weight, and a block that a sequence holds twice is returned twice.
// Lists give nothing, as their blocks belong to other factories.
std::vector<FactoryBlock> BlocksOf(const BlockModelFactoryDefinition &factory, bool withIntervals) {
    std::vector<FactoryBlock> blocks;
    const auto addWeighted = [&](const RandomBlockModelFactory::Settings &random) {
        for (const RandomBlockModelFactory::BlockWeight &entry : random.blocks)
            blocks.push_back({&entry.block, entry.weight});
    };
    if (const auto *const sequence = DesignOf<SequenceBlockModelFactory>(factory)) {
        for (const BlockData &block : sequence->blocks)
            blocks.push_back({&block});
    } else if (const auto *const objective = DesignOf<ObjectiveBlockModelFactory>(factory))
        blocks.push_back({&objective->objectiveBlock});
    else if (const auto *const simple = DesignOf<SimpleBlockModelFactory>(factory))
        blocks.push_back({&simple->block});
    else if (const auto *const random = DesignOf<RandomBlockModelFactory>(factory))
        addWeighted(*random);
    else if (const auto *const spawner = DesignOf<SpawnerBlockModelFactory>(factory))
        addWeighted(*spawner);
    else if (const auto *const interval = DesignOf<IntervalBlockModelFactory>(factory); interval && withIntervals) {
        for (const IntervalBlockModelFactory::BlockInterval &entry : interval->blocks)
            blocks.push_back({&entry.block});
    }
    return blocks;
}

std::vector<const BlockModelFactoryDefinition *> FactoriesOf(const BlockModelFactoryDefinition &factory) {
    std::vector<const BlockModelFactoryDefinition *> factories;
    if (const auto *const list = DesignOf<BlockModelFactoryList>(factory)) {
        for (const Ref<BlockModelFactoryDefinition> &each : list->factories)
            factories.push_back(each.Get());
    } else if (const auto *const spawner = DesignOf<SpawnerBlockModelFactory>(factory))
        factories.push_back(spawner->fallbackFactoryDefinition.Get());
    // TakesFrom dereferences the results without a test, so null links must go.
    std::erase(factories, nullptr);
    return factories;
}

// known is both the result and the queue. The loop uses an index because push_back can move the
// elements, and adding a factory only once makes it end even if the links form a circle. The start
// isn't entered in advance, so TakesFrom(A, A) is true only if A leads back to itself, for example
// through B.
bool TakesFrom(const BlockModelFactoryDefinition &factory, const BlockModelFactoryDefinition &source) {
    std::vector<const BlockModelFactoryDefinition *> known = FactoriesOf(factory);
    for (size_t i = 0; i < known.size(); ++i) {
        for (const BlockModelFactoryDefinition *const each : FactoriesOf(*known[i])) {
            if (!Includes(known, each))
                known.push_back(each);
        }
    }
    return Includes(known, &source);
}

}
