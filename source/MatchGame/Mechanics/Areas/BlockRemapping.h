#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace MatchGame {

// One kind of block in the place of another. It says nothing unless it names both.
struct BlockRemap {
    Ref<BlockDefinition> origBlock;
    Ref<BlockDefinition> newBlock;

    bool IsComplete() const { return origBlock && newBlock; }
    static void Describe(TypeDescription<BlockRemap> type);
};

// Whoever replaces kinds of blocks for a level holds one of these.
struct BlockRemapGroup {
    std::vector<BlockRemap> list;

    // For the blocks that are made from now on.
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

// The number of a group, from 1.
class BlockRemappingInput : public InputOf<int32_t> {};

// Replaces kinds of blocks for the rest of the level, on the board and inside other blocks, as the group says that its
// input names. Colours and contents stay.
class BlockRemapping final : public MechanicOf<BlockRemappingSettings>, public IInputHandler<int32_t> {
public:
    using MechanicOf::MechanicOf;

    // Never counts as a change.
    bool Apply(Queue &queue) override;

private:
    const BlockDefinition *ReplacementOf(const BlockModel &block) const;
    // Whether any of them changed.
    bool RemapContainedBlocks(BlockModel &container);
    void Replace(const BlockModel &block, Queue &queue);

    Blocks replaced;
    Blocks containers;
    Blocks contents;
};

}
