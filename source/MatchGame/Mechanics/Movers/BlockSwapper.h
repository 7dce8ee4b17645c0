#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BlockSwapperSettings : MechanicSettings {
    Ref<BlockDefinition> blockSwapper;
    // The depths whose blocks are passed on; without any, the mechanic's own.
    std::vector<Ref<BoardDepthId>> depthsToSwap;
    // Where there are some, a set swaps only with one of them on it. They need not be able to ride.
    std::vector<Ref<BlockDefinition>> mandatoryBlocksToSwap;
    // So many swappers of a set must be usable. One without a block is that only if empty swaps are allowed.
    int32_t minBlockCount = 0;
    bool allowEmptySwap = false;
    // Swappers with the same OrderId take their turns by chance.
    bool randomOnSameOrderId = false;
    // One swapper of a set is marked, and the mark goes round with the blocks. The others start empty.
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
        // Its stretch of the members.
        size_t first = 0;
        size_t count = 0;
        size_t active = 0;
        bool isDisabled = false;
    };

    BlockList activeSwappers;
    std::vector<Set> sets;
    // Set after set, each by OrderId.
    BlockList members;

    void Visit(KeptBlocks &kept) { kept.Same(activeSwappers); }
};

// Passes what stands on each swapper of a set to the next one, and from the last to the first. A set are the swappers
// of one variant and SetId.
class BlockSwapper final : public MechanicOf<BlockSwapperSettings, BlockSwapperState>,
                           public Mechanic::IDirtyBoardObserver {
public:
    // Entries and exits share their sets; the third kind has its own.
    enum class SwapperSubType : int32_t { Enter, Exit, CB_Swapper };

    explicit BlockSwapper(const Settings &settings);

    void Initialize() override { OnDirtyBoard(); }
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    // The sets start anew.
    void OnDirtyBoard() override;

    // The swapper's set in its order; empty when it has none.
    std::span<const BlockId> GetSwapperList(const BlockModel &swapper) const;
    // Opens the CB_Swapper on the cell: false when there is none.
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
    // Finds the usable swappers and their blocks: whether they are enough.
    bool Gather(const Set &set);
    void AdvanceMark(Set &set, Queue &queue);
    void PassOn(Queue &queue);
    void ShowTeleport(const BlockModel &block, const BlockModel &receiver, Queue &out, Queue &in) const;

    std::vector<int32_t> depths;
    Blocks swapList;
    std::vector<Load> loads;
};

}
