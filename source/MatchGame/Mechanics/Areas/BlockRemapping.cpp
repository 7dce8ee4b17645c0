/*
 * Swaps kinds of blocks when an input names a group of replacements. The group is first registered
 * with the board, which then acts as the lookup table for the rest of the pass. Contained blocks
 * are rebuilt next, and blocks lying on the board are replaced last, so that they take over
 * contents that are already converted. The board model changes at once, while MorphBlock commands
 * in the queue show the change.
 */
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Mechanics/MechanicMap.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BlockRemapGroup::Register(BoardModel &board) const {
    for (const BlockRemap &remap : list) {
        if (remap.IsComplete())
            board.AddBlockDefinitionRemapping(*remap.origBlock, *remap.newBlock);
    }
}

bool BlockRemapping::Apply(Queue &queue) {
    if (!InputValue())
        return false;
    // Input counts from 1: input 1 picks group 0, while input 0 gives -1 and is rejected below.
    // The input is cleared before that check, so an invalid number is dropped instead of being
    // tried again.
    const int32_t index = *InputValue() - 1;
    input->Clear();
    if (!IsInside(index, static_cast<int>(settings.remapData.size())))
        return false;

    const BlockRemapGroup &group = settings.remapData[index];
    // Has to come first, since ReplacementOf and the creation of contained blocks both look up the
    // mappings on the board.
    group.Register(Board());
    // Collects the blocks before anything is replaced, so a block put down in this pass is not
    // itself replaced, even if its kind is listed too.
    replaced.clear();
    for (const BlockRemap &remap : group.list) {
        if (remap.IsComplete())
            Board().GetBlocksWithName(remap.origBlock->Id(), replaced);
    }
    containers.clear();
    Board().GetBlocksWithContainedBlocks(containers);
    for (BlockModel *container : containers) {
        // A container that is itself in `replaced` gets its morph from Replace. Others morph into
        // themselves, so that their changed contents become visible.
        if (RemapContainedBlocks(*container) && !std::ranges::count(replaced, container))
            queue.Enqueue<MorphBlock>(InParallel, *container, *container, MorphBlock::Options{}, 0u);
    }
    for (const BlockModel *block : replaced)
        Replace(*block, queue);
    return false;
}

const BlockDefinition *BlockRemapping::ReplacementOf(const BlockModel &block) const {
    const BlockDefinition *kind = Board().GetBlockDefinition(block.name);
    return kind ? Board().GetBlockDefinitionRemapping(*kind) : nullptr;
}

bool BlockRemapping::RemapContainedBlocks(BlockModel &container) {
    bool changed = false;
    contents.clear();
    // Creates a new block for each content, affected or not, because the list can only be cleared
    // as a whole. With A mapped to B, the contents A, C become B, C. If nothing is affected, the
    // container keeps its old list.
    for (const BlockModel &content : container.GetContainedBlocks()) {
        changed |= ReplacementOf(content) != nullptr;
        contents.push_back(&Board().CreateBlock(content));
    }
    if (!changed)
        return false;
    container.ClearContainedBlocks();
    for (const BlockModel *content : contents)
        container.AddContainedBlock(*content);
    return true;
}

void BlockRemapping::Replace(const BlockModel &block, Queue &queue) {
    const BlockDefinition *kind = ReplacementOf(block);
    // A kind may be listed twice, so the block may be gone already.
    if (!kind || !Board().IsOnBoard(block))
        return;
    // The variant index carries the colour over. Contents that the new kind brings along are
    // cleared first, or they would be mixed with those of the old block.
    BlockModel &newBlock = kind->CreateModel(block.VariantIndex(), Board());
    newBlock.ClearContainedBlocks();
    for (const BlockModel &content : block.GetContainedBlocks())
        newBlock.AddContainedBlock(content);
    // The new block takes the cell immediately; the command still refers to the old one to animate
    // it out.
    Board().SetBlockModel(block.cubeKey, &newBlock);
    queue.Enqueue<MorphBlock>(InParallel, block, newBlock,
                              MorphBlock::Options{.effectView = settings.effectView.Get(),
                                                  .animOut = settings.animOut.Get(),
                                                  .animIn = settings.animIn.Get()},
                              0u);
}

void BlockRemap::Describe(TypeDescription<BlockRemap> type) {
    type.Fields<&BlockRemap::origBlock, &BlockRemap::newBlock>();
}

void BlockRemapGroup::Describe(TypeDescription<BlockRemapGroup> type) { type.Fields<&BlockRemapGroup::list>(); }

void BlockRemappingSettings::Describe(TypeDescription<BlockRemappingSettings> type) {
    using Self = BlockRemappingSettings;
    type.Base<MechanicSettings>().Fields<&Self::remapData, &Self::effectView, &Self::animOut, &Self::animIn>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockRemapping>, "MatchGame.BlockRemappingDefinition")
DESCRIBED_TYPE(InputDefinitionOf<BlockRemappingInput>, "MatchGame.BlockRemappingInputDefinition")

}
