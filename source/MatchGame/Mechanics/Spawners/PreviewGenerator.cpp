/*
 * Puts a block into each carrier ahead of time, so that players can see what it will yield. Apply
 * looks through the whole board and queues the display, while OnUpdateBlock fills a single carrier
 * without queueing anything. Both end in GeneratePreview, which asks the carrier's factory for a
 * block and has SettleColors replace open colours with definite ones.
 */
#include "MatchGame/Mechanics/Spawners/PreviewGenerator.h"

#include "MatchGame/Commands/PreviewCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void PreviewGenerator::Initialize() {
    GatherKinds(Board(), settings.blocksWithPreviews, activeBlocks);
    state.hasCarriers = !activeBlocks.empty();
}

bool PreviewGenerator::Apply(Queue &queue) {
    TryGeneratePreviews(queue);
    // Reports no change, even if previews were added.
    return false;
}

void PreviewGenerator::OnUpdateBlock(BlockModel &block) {
    if (!ContainsName(settings.blocksWithPreviews, block.name))
        return;
    // Lets later calls of Apply search the board even if it had no carriers at the start.
    state.hasCarriers = true;
    if (block.GetContainedBlocks().empty())
        GeneratePreview(block);
}

void PreviewGenerator::TryGeneratePreviews(Queue &queue) {
    if (!state.hasCarriers || simulator->SkipProcessForNewEngine())
        return;
    activeBlocks.clear();
    GatherKinds(Board(), settings.blocksWithPreviews, activeBlocks);
    for (BlockModel *carrier : activeBlocks) {
        // Runs backwards, because removing an entry moves the later ones down. The test comes
        // before the decrement, so the unsigned index doesn't wrap below 0.
        for (size_t i = carrier->GetContainedBlocks().size(); i-- > 0;) {
            if (Board().spawningState.IsBlockDisabled(carrier->GetContainedBlocks()[i].name))
                carrier->RemoveContainedBlock(i);
        }
        // A carrier with an Origin field is part of a chain. Only the chain's end, where the field is -1, shows a
        // preview.
        constexpr auto origin = BlockDataField::Key::Origin;
        const bool mayShow = !carrier->HasDataField(origin, true) || carrier->GetDataField(origin, true) == -1;
        // A carrier that has just lost its disabled blocks gets a new preview in the same pass.
        // GeneratePreview comes last, so it draws from the factory only for carriers that need a
        // preview.
        if (mayShow && carrier->GetContainedBlocks().empty() && GeneratePreview(*carrier))
            queue.Enqueue<UpdatePreviews>(InParallel, true, *carrier, 0u);
    }
}

// Returns false and leaves the carrier as it was if it has no factory or the factory yields no
// block. It uses the board's random generator, so extra calls change later draws.
bool PreviewGenerator::GeneratePreview(BlockModel &carrier) {
    BlockModelFactory *factory = FactoryOf(Board(), carrier);
    const BlockData *data = factory ? factory->GetBlockData(Board().random) : nullptr;
    if (!data || !data->blockDefinition)
        return false;
    BlockModel &preview = data->blockDefinition->CreateModel(*data, Board());
    if (Board().ColorFactoryDefinition())
        SettleColors(preview, *data);
    carrier.AddContainedBlock(preview);
    return true;
}

void PreviewGenerator::SettleColors(BlockModel &preview, const BlockData &data) {
    using enum Properties::Key;
    const Properties &properties = Board().GetProperties();
    const bool ignoreLowWeighted = !properties.GetBoolFromBlockName(IdOf(data.blockDefinition), Matchable);
    const auto isOpen = [&](const Variant &variant) {
        return properties.GetBoolFromVariantName(variant.name, VariantAny) ||
               properties.GetBoolFromVariantName(variant.name, VariantRandom);
    };
    // Left empty unless the block needs unique variants, and then each open variant gets its own
    // random colour.
    randomIndexList.clear();
    if (properties.GetBoolFromBlockName(IdOf(data.blockDefinition), UniqueVariants)) {
        Board().GetRandomColorIndexList(randomIndexList, ignoreLowWeighted, true);
        for (const Variant &variant : preview.variants) {
            // Colours that fixed variants already have are taken out. If the list is 2, 0, 3 and a
            // fixed variant has 0, two open variants get 2 and 3.
            if (!isOpen(variant))
                std::erase(randomIndexList, variant.index);
        }
    }
    size_t used = 0;
    for (Variant &variant : preview.variants) {
        if (!isOpen(variant))
            continue;
        // When the list runs out, the remaining variants get random colours, which may repeat.
        const bool isListed = used < randomIndexList.size();
        SetColor(Board(), preview, variant,
                 isListed ? randomIndexList[used++] : Board().GetRandomColorIndex(ignoreLowWeighted));
    }
}

void PreviewGeneratorSettings::Describe(TypeDescription<PreviewGeneratorSettings> type) {
    type.Base<MechanicSettings>().Fields<&PreviewGeneratorSettings::blocksWithPreviews>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<PreviewGenerator>, "MatchGame.PreviewGeneratorDefinition")

}
