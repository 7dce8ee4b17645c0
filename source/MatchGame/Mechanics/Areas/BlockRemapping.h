#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace MatchGame {

// Replaces one kind of block by another. Ignored unless both are set.
struct BlockRemap {
    Ref<BlockDefinition> origBlock;
    Ref<BlockDefinition> newBlock;

    bool IsComplete() const { return origBlock && newBlock; }
    static void Describe(TypeDescription<BlockRemap> type);
};

// The kinds of blocks that are replaced in a level.
struct BlockRemapGroup {
    std::vector<BlockRemap> list;

    // From now on, the board creates the replacements in place of the original kinds of blocks.
    void Register(BoardModel &board) const;
    static void Describe(TypeDescription<BlockRemapGroup> type);
};

struct BlockRemappingSettings : MechanicSettings {
    std::vector<BlockRemapGroup> remapData;
    Ref<Norvex::View> effectView;
    Ref<Norvex::AnimatorViewParameter> animOut;
    Ref<Norvex::AnimatorViewParameter> animIn;
    static void Describe(TypeDescription<BlockRemappingSettings> type);
};

// The number of a group in remapData, from 1.
class BlockRemappingInput : public InputOf<int32_t> {};

// Replaces kinds of blocks for the rest of the level, on the board and inside other blocks. The input names the group
// of replacements. Colours and contents stay.
class BlockRemapping final : public MechanicOf<BlockRemappingSettings>, public IInputHandler<int32_t> {
public:
    using MechanicOf::MechanicOf;

    // Always returns false: replacements don't count as a change.
    bool Apply(Queue &queue) override;

private:
    const BlockDefinition *ReplacementOf(const BlockModel &block) const;
    // Returns whether any contained block was replaced.
    bool RemapContainedBlocks(BlockModel &container);
    void Replace(const BlockModel &block, Queue &queue);

    Blocks replaced;
    Blocks containers;
    Blocks contents;
};

}
