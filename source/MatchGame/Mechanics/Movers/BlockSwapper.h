#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BlockSwapperSettings : MechanicSettings {
    Ref<BlockDefinition> blockSwapper;
    // The depths whose blocks are passed on. If empty, only the mechanic's own.
    std::vector<Ref<BoardDepthId>> depthsToSwap;
    // If there are any, a set only swaps while one of its swappers holds such a block. These blocks are passed on even
    // if other movers can't move them.
    std::vector<Ref<BlockDefinition>> mandatoryBlocksToSwap;
    // How many swappers of a set must be usable. A swapper without a block is only usable if allowEmptySwap is set.
    int32_t minBlockCount = 0;
    bool allowEmptySwap = false;
    // Whether swappers with the same OrderId are in random order.
    bool randomOnSameOrderId = false;
    // Whether one swapper of a set is marked as active. The mark goes round with the blocks, and the others start
    // empty.
    bool showOnlyOneActive = false;
    bool disableAfterSwap = false;

    std::vector<Ref<BlockDefinition>> useCharacterAnim;
    // Shown on every swapper that receives a block.
    Ref<EffectorControllerDefinition> effectorViewDefinition;
    Ref<Norvex::AnimatorViewParameter> animNext;
    Ref<Norvex::AnimatorViewParameter> animInactive;
    Ref<Norvex::AnimatorViewParameter> animActive;
    Ref<Norvex::AnimatorViewParameter> animSwapperOut;
    Ref<Norvex::AnimatorViewParameter> animSwapperOpen;
    static void Describe(TypeDescription<BlockSwapperSettings> type);
};

struct BlockSwapperState {
    struct Set {
        int32_t key = 0;
        // The range of the set's swappers in members.
        size_t first = 0;
        size_t count = 0;
        size_t active = 0;
        bool isDisabled = false;
    };

    BlockList activeSwappers;
    std::vector<Set> sets;
    // All swappers, set after set, each set sorted by OrderId.
    BlockList members;

    void Visit(KeptBlocks &kept) { kept.Same(activeSwappers); }
};

// Passes what stands on each swapper of a set to the next one, and from the last to the first. Swappers of the same
// variant and SetId form a set.
class BlockSwapper final : public MechanicOf<BlockSwapperSettings, BlockSwapperState>,
                           public Mechanic::IDirtyBoardObserver {
public:
    // Enter and Exit swappers can share a set; CB_Swapper ones have their own.
    enum class SwapperSubType : int32_t { Enter, Exit, CB_Swapper };

    explicit BlockSwapper(const Settings &settings);

    void Initialize() override { OnDirtyBoard(); }
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    // Forms the sets again.
    void OnDirtyBoard() override;

    // Returns the swapper's set in order; empty if it has none.
    std::span<const BlockId> GetSwapperList(const BlockModel &swapper) const;
    // Opens the CB_Swapper on the cell. Returns false if there is none.
    bool CBSwapperOpen(const Vector2Int &gridKey, Queue &queue);

private:
    using Set = BlockSwapperState::Set;
    struct Load {
        BlockModel *block;
        const BlockModel *swapper;
    };

    std::span<const BlockId> MembersOf(const Set &set) const {
        return std::span(state.members).subspan(set.first, set.count);
    }
    void MarkFirstActive(const Set &set, Queue &queue);
    bool BlockedAt(const Vector2Int &gridKey) const;
    // Finds the usable swappers and their blocks, and returns whether there are enough.
    bool Gather(const Set &set);
    void AdvanceMark(Set &set, Queue &queue);
    void PassOn(Queue &queue);
    void ShowTeleport(const BlockModel &block, const BlockModel &receiver, Queue &out, Queue &in) const;

    std::vector<int32_t> depths;
    Blocks swapList;
    std::vector<Load> loads;
};

}
