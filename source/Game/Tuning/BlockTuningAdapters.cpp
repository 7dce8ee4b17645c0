/*
 * Supplies tuning records that put extra blocks into a level's refill.
 * GlobalBlockInjectorTuningAdapter asks the live events first and hands over to the generic
 * adapter only when none of them is active, so a record never mixes both sources. The generic
 * adapter serves the blocks it copied from the configuration in its constructor. A null result
 * from Apply means that there is no record for the level.
 */
#include "Game/Tuning/BlockTuningAdapters.h"

#include "Game/Configuration/GenericBlockerSpawnerConfig.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Level/IBlockSpawningEvent.h"
#include "Game/Player/ILevelProgression.h"

#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

GenericBlockerSpawnerTuningAdapter::GenericBlockerSpawnerTuningAdapter()
    : config(Services::Config()->Get<GenericBlockerSpawnerConfig>()) {
    if (!config)
        return;
    minLevel = config->minLevel;
    for (const auto &block : config->spawnBlocksData)
        spawnData.push_back({block.blockType, block.variantType, block.weight});
}

// The configuration's switch is read anew at each call, unlike minLevel and the blocks, which the
// constructor copied.
bool GenericBlockerSpawnerTuningAdapter::Enabled() const { return enabled && config && config->enabled; }

std::shared_ptr<MatchGame::TuningData> GenericBlockerSpawnerTuningAdapter::Apply(int32_t levelId) {
    if (!Enabled() || levelId < minLevel)
        return nullptr;
    const auto record = std::make_shared<MatchGame::GlobalBlockInjectorTuningData>();
    record->id = "_default";
    record->blockData = spawnData;
    return record;
}

std::shared_ptr<MatchGame::TuningData> GlobalBlockInjectorTuningAdapter::Apply(int32_t levelId) {
    if (!Enabled() || player.progression.Type() == WorldType::BISCANE_WALK)
        return nullptr;
    const auto *manager = Services::Container().ResolveOpt<IEventModelManager>();
    const auto events =
        manager ? manager->GetEventsByType<IBlockSpawningEvent>() : std::vector<IBlockSpawningEvent *>();
    // none_of is true for an empty list, so having no event manager or no events also leads to the
    // generic adapter, if there is one.
    if (std::ranges::none_of(events, &IBlockSpawningEvent::IsActive))
        return genericBlockerSpawner ? genericBlockerSpawner->Apply(levelId) : nullptr;

    // From here on the generic blocks are out, even if the loop below adds nothing and blockData
    // stays empty.
    const auto record = std::make_shared<MatchGame::GlobalBlockInjectorTuningData>();
    record->disableCapping = DISABLE_CAPPING;
    for (IBlockSpawningEvent *event : events) {
        auto *progress = dynamic_cast<IProgressEvent *>(event);
        // Events without progress add their blocks in any case. Those with progress add them only
        // while winning a level can still advance them.
        if (!progress || progress->CanMakeProgressOnLevelWin())
            std::ranges::copy(event->SpawnBlocks(), std::back_inserter(record->blockData));
    }
    return record;
}

std::unique_ptr<MatchGame::ILevelTuningAdapter> GlobalBlockInjectorTuningAdapterDefinition::CreateAdapter() const {
    return std::make_unique<GlobalBlockInjectorTuningAdapter>(genericBlockSpawner ? genericBlockSpawner->CreateAdapter()
                                                                                  : nullptr);
}

void GlobalBlockInjectorTuningAdapterDefinition::Describe(
    TypeDescription<GlobalBlockInjectorTuningAdapterDefinition> type) {
    type.Base<LevelTuningAdapterDefinition>()
        .Fields<&GlobalBlockInjectorTuningAdapterDefinition::genericBlockSpawner>();
}
DESCRIBED_TYPE(GlobalBlockInjectorTuningAdapterDefinition, "Tarrowby.GlobalBlockInjectorTuningAdapterDefinition")
DESCRIBED_TYPE(GenericBlockerSpawnerTuningAdapterDefinition, "Tarrowby.GenericBlockerSpawnerTuningAdapterDefinition")

}
