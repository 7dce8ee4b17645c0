/*
 * Recolours the block that shares a cell with a changer, following the from-to pairs in the
 * settings. Apply collects the changers anew, asks NextVariantOf for the new variant, alters the
 * block in place and queues a MorphBlock to show it. OnDirtyBoard switches the mechanic off while
 * the board has no changers.
 */
#include "MatchGame/Mechanics/Spawners/VariantChanger.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Refills one shared buffer, so the returned reference shows the new contents after the next call.
const Blocks &VariantChanger::ActiveChangers() {
    activeChangers.clear();
    GatherKinds(Board(), settings.variantChangers, activeChangers);
    return activeChangers;
}

bool VariantChanger::Apply(Queue &queue) {
    // The depth is a setting, and a board may have fewer layers than that.
    if (simulator->GetBoolData(Simulator::DataKey::GameOver) || Depth() >= Board().Size().z)
        return false;
    bool changed = false;
    for (const BlockModel *changer : ActiveChangers()) {
        // Takes only the grid position from the changer, since the changer itself may lie at
        // another depth.
        BlockModel *block = Board().GetBlockModel(changer->GridKey(), Depth(), true);
        const VariantDefinition *next = block ? NextVariantOf(*block) : nullptr;
        if (!next)
            continue;
        // The model changes first, and its cached properties are dropped because they were worked
        // out for the old variant. The command then gets the same block as both old and new one,
        // as no block is replaced.
        block->variants[0].SyncDefinition(*next);
        block->ResetCachedProperties();
        queue.Enqueue<MorphBlock>(InParallel, *block, *block,
                                  MorphBlock::Options{.effectView = settings.effectView.Get(),
                                                      .animOut = settings.animScaleOut.Get(),
                                                      .animIn = settings.animScaleIn.Get(),
                                                      .waitForAnimComplete = true,
                                                      .deparentChildrenInAnim = true,
                                                      .ignoreForStats = true},
                                  0u);
        changed = true;
    }
    return changed;
}

// Blocks without variants, unmatchable ones and those on the blacklist stay as they are, as do
// those whose index has no entry or whose target variant doesn't exist.
const VariantDefinition *VariantChanger::NextVariantOf(BlockModel &block) const {
    if (block.variants.empty() || !Board().GetBool(block, Properties::Key::Matchable) ||
        ContainsName(settings.blockerBlacklist, block.name))
        return nullptr;
    // Searches from the back, so that the later entry wins: with 0 to 1 and then 0 to 2, index 0
    // becomes 2. Entries aren't chained within one call: with 0 to 1 and 1 to 2, index 0 becomes
    // 1.
    const auto change = std::ranges::find(settings.changeData.rbegin(), settings.changeData.rend(),
                                          block.VariantIndex(), &VariantChangeData::fromVariantIndex);
    const BlockDefinition *kind = Board().GetBlockDefinition(block.name);
    return kind && change != settings.changeData.rend() ? kind->TryGetVariant(change->toVariantIndex) : nullptr;
}

void VariantChangerSettings::VariantChangeData::Describe(TypeDescription<VariantChangeData> type) {
    type.Fields<&VariantChangeData::fromVariantIndex, &VariantChangeData::toVariantIndex>();
}

void VariantChangerSettings::Describe(TypeDescription<VariantChangerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&VariantChangerSettings::variantChangers, &VariantChangerSettings::changeData,
                &VariantChangerSettings::effectView, &VariantChangerSettings::blockerBlacklist,
                &VariantChangerSettings::animScaleOut, &VariantChangerSettings::animScaleIn>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<VariantChanger>, "MatchGame.VariantChangerDefinition")

}
