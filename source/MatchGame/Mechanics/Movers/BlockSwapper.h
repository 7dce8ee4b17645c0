#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BlockSwapperSettings : MechanicSettings {
    Ref<BlockDefinition> blockSwapper;
    // The depths at which swappers pass blocks to each other. If empty, only the mechanic's own depth.
    std::vector<Ref<BoardDepthId>> depthsToSwap;
    // A set of swappers only swaps while one of them holds a block from this list, unless the list is empty. Listed
    // blocks are passed on even if other movers can't move them.
    std::vector<Ref<BlockDefinition>> mandatoryBlocksToSwap;
    // A set of swappers only swaps its blocks while at least this many of them can take part. A swapper without a block
    // can't, unless allowEmptySwap is set.
    int32_t minBlockCount = 0;
    bool allowEmptySwap = false;
    // Whether swappers with the same OrderId get a new random order before each swap.
    bool randomOnSameOrderId = false;
    // Whether one swapper of each set is marked as active. Each swap moves the mark to the next one. When the level
    // starts, the blocks on unmarked swappers are removed.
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
        // The set's swappers are `count` entries of the list `members` below, from the index `first` on.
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
    // Enter and Exit swappers can swap with each other, CB_Swapper ones only among themselves.
    enum class SwapperSubType : int32_t { Enter, Exit, CB_Swapper };

    explicit BlockSwapper(const Settings &settings);

    void Initialize() override { OnDirtyBoard(); }
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    // Searches the board for swappers again, and forms their sets.
    void OnDirtyBoard() override;

    // Returns all swappers in the set of this one, sorted by OrderId. Empty if it is in no set.
    std::span<const BlockId> GetSwapperList(const BlockModel &swapper) const;
    // If the cell has a swapper of the subtype CB_Swapper, plays its opening animation and returns true.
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
