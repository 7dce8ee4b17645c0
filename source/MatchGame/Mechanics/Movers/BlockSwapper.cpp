/*
 * Moves blocks in a ring between swappers that belong together. OnDirtyBoard groups the swappers
 * on the board into sets, and Finalize shows their starting marks. For each set, Apply has Gather
 * fill swapList with the swappers that can take part and loads with their blocks, then may shuffle
 * the order and advance the mark, and lets PassOn move the blocks. Both lists are scratch data for
 * the set at hand, so these steps rely on Gather having just run for the same set.
 */
#include "MatchGame/Mechanics/Movers/BlockSwapper.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/StableSort.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// The stored number is cast as it is, so the enumerators' values 0, 1 and 2 have to match the data
// of the blocks.
BlockSwapper::SwapperSubType SubTypeOf(const BlockModel &swapper) {
    return BlockSwapper::SwapperSubType(swapper.GetDataField(BlockDataField::Key::SubType, true));
}

// Packs variant, SetId and subtype into one number: variant 3 with SetId 2 gives 3 + 512 = 515, or
// 66051 for a CB_Swapper. Different sets get different keys as long as variant and SetId both stay
// within 0 to 255.
int32_t SetKeyOf(const BlockModel *swapper) {
    return swapper->VariantIndex() + 256 * swapper->GetDataField(BlockDataField::Key::SetId, true) +
           (SubTypeOf(*swapper) == BlockSwapper::SwapperSubType::CB_Swapper ? 65536 : 0);
}

int32_t OrderIdOf(const BlockModel *swapper) { return swapper->GetDataField(BlockDataField::Key::OrderId, true); }

void AnimateSwapper(const BlockModel &swapper, const Ref<Norvex::AnimatorViewParameter> &animation, Queue &queue) {
    if (animation)
        queue.Enqueue<AnimateBlock>(InParallel, swapper, 0u, animation.Get(), false);
}

}

BlockSwapper::BlockSwapper(const Settings &settings) : MechanicOf(settings) {
    for (const Ref<BoardDepthId> &depthId : settings.depthsToSwap) {
        if (depthId)
            AddDepth(depths, depthId->depth);
    }
    // Also applies if the list in the settings has only null entries.
    if (depths.empty())
        depths.push_back(Depth());
}

// --- Sets of swappers ---

void BlockSwapper::OnDirtyBoard() {
    // This also resets the active index and isDisabled of each set.
    state = {};
    const Blocks swappers = Board().GetBlocksWithName(IdOf(settings.blockSwapper));
    for (const BlockModel *swapper : swappers) {
        state.activeSwappers.push_back(swapper->Id());
        const int32_t key = SetKeyOf(swapper);
        // A lone swapper has no partner and forms no set. If GetSwapperList finds something, an
        // earlier swapper with the same key has already formed this set.
        if (std::ranges::count(swappers, key, SetKeyOf) < 2 || !GetSwapperList(*swapper).empty())
            continue;
        Blocks set = swappers;
        std::erase_if(set, [&](const BlockModel *other) { return SetKeyOf(other) != key; });
        // The sort is stable, so swappers with equal OrderId stay in the order in which the board
        // returned them.
        StableSortBy(set, OrderIdOf);
        state.sets.push_back({key, state.members.size(), set.size()});
        for (const BlockModel *member : set)
            state.members.push_back(member->Id());
    }
    isEnabled = !state.sets.empty();
}

// The span points into state.members, so it is only valid until OnDirtyBoard runs again.
std::span<const BlockId> BlockSwapper::GetSwapperList(const BlockModel &swapper) const {
    const auto set = std::ranges::find(state.sets, SetKeyOf(&swapper), &Set::key);
    return set != state.sets.end() ? MembersOf(*set) : std::span<const BlockId>();
}

// Looks through all active swappers rather than the sets, so one without a partner opens too. The
// result is true even if no opening animation is set.
bool BlockSwapper::CBSwapperOpen(const Vector2Int &gridKey, Queue &queue) {
    for (const BlockId id : state.activeSwappers) {
        const BlockModel &swapper = *Board().Find(id);
        if (swapper.GridKey() == gridKey && SubTypeOf(swapper) == SwapperSubType::CB_Swapper) {
            AnimateSwapper(swapper, settings.animSwapperOpen, queue);
            return true;
        }
    }
    return false;
}

void BlockSwapper::Finalize(Queue &queue) {
    if (!isEnabled)
        return;
    if (settings.showOnlyOneActive) {
        for (const Set &set : state.sets)
            MarkFirstActive(set, queue);
    }
    for (const BlockId id : state.activeSwappers) {
        if (SubTypeOf(*Board().Find(id)) == SwapperSubType::Exit)
            AnimateSwapper(*Board().Find(id), settings.animSwapperOut, queue);
    }
}

// With four swappers and active at 0, the first is shown as active, the second as next and the
// other two as inactive.
void BlockSwapper::MarkFirstActive(const Set &set, Queue &queue) {
    for (size_t i = 0; i < set.count; i++) {
        BlockModel &swapper = *Board().Find(MembersOf(set)[i]);
        const bool isActive = i == set.active;
        const bool isNext = i == (set.active + 1) % set.count;
        AnimateSwapper(swapper,
                       isActive ? settings.animActive
                       : isNext ? settings.animNext
                                : settings.animInactive,
                       queue);
        swapper.AddDataField(BlockDataField::Key::Active, isActive);
        // Only the mechanic's own depth is cleared here, not the other entries of depths.
        if (!isActive)
            Board().SetBlockModel(Vector3Int(swapper.GridKey(), Depth()), nullptr);
    }
}

// --- Swapping ---

bool BlockSwapper::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    bool changed = false;
    for (Set &set : state.sets) {
        if (set.isDisabled || !Gather(set))
            continue;
        if (settings.randomOnSameOrderId) {
            // The stable sort keeps the shuffled order among equals. With the OrderIds 1, 1 and 2,
            // the first two may change places, but the third stays last.
            ShuffleList(swapList, Board().random);
            StableSortBy(swapList, OrderIdOf);
        }
        if (settings.showOnlyOneActive)
            AdvanceMark(set, queue);
        PassOn(queue);
        set.isDisabled = settings.disableAfterSwap;
        // With allowEmptySwap there may be swappers but no loads. Then only a moved mark counts as
        // a change.
        changed |= settings.showOnlyOneActive || !loads.empty();
    }
    return changed;
}

// A blocked swapper is left out of the swap, and the others pass their blocks past it. An
// unmovable block at one of the depths blocks the swapper for all of them.
bool BlockSwapper::BlockedAt(const Vector2Int &gridKey) const {
    if (!Board().GetBoolFromTileModel(Vector3Int(gridKey, Depth()), Properties::Key::MovableObjectMovers))
        return true;
    return std::ranges::any_of(depths, [&](int32_t depth) {
        BlockModel *block = Board().TryGetBlockModel(Vector3Int(gridKey, depth));
        return block && !Board().CanMoveOnObjectMovers(*block) &&
               !ContainsName(settings.mandatoryBlocksToSwap, block->name);
    });
}

bool BlockSwapper::Gather(const Set &set) {
    swapList.clear();
    loads.clear();
    bool hasMandatory = settings.mandatoryBlocksToSwap.empty();
    for (const BlockId id : MembersOf(set)) {
        BlockModel *swapper = Board().Find(id);
        if (BlockedAt(swapper->GridKey()))
            continue;
        bool isUsable = false;
        for (const int32_t depth : depths) {
            const Vector3Int cubeKey(swapper->GridKey(), depth);
            BlockModel *block = Board().TryGetBlockModel(cubeKey);
            // A block that covers several cells belongs to the swapper at its cubeKey, not to those at its other cells.
            const bool isLoad = block && block->cubeKey == cubeKey;
            isUsable |= isLoad || (!block && settings.allowEmptySwap);
            if (!isLoad)
                continue;
            hasMandatory |= ContainsName(settings.mandatoryBlocksToSwap, block->name);
            loads.push_back({block, swapper});
        }
        if (isUsable)
            swapList.push_back(swapper);
    }
    // The lower limit of 1 keeps swapList from being empty, since AdvanceMark takes remainders by
    // its size.
    return hasMandatory && std::ssize(swapList) >= std::max(1, settings.minBlockCount);
}

void BlockSwapper::AdvanceMark(Set &set, Queue &queue) {
    // Wraps round, as there may be fewer usable swappers than last time.
    const auto at = [&](size_t ahead) { return swapList[(set.active + ahead) % swapList.size()]; };
    // With two swappers, at(2) is at(0) again, which is then shown as next and not as inactive.
    if (at(0) != at(2))
        AnimateSwapper(*at(0), settings.animInactive, queue);
    AnimateSwapper(*at(1), settings.animActive, queue);
    AnimateSwapper(*at(2), settings.animNext, queue);
    // With a single usable swapper, all three are the same one. It has to end up active, so 0 is
    // written before 1.
    at(0)->AddDataField(BlockDataField::Key::Active, 0);
    at(1)->AddDataField(BlockDataField::Key::Active, 1);
    // This comes last, because the lambda reads set.active by reference.
    set.active = (set.active + 1) % swapList.size();
}

void BlockSwapper::PassOn(Queue &queue) {
    // All cells are emptied before the first block is placed, or a block that has just arrived
    // would be removed again. The blocks are still known from loads. Depths come from the settings
    // and may lie beyond the size of the board.
    for (const BlockModel *swapper : swapList) {
        for (const int32_t depth : depths) {
            if (depth < Board().Size().z)
                Board().SetBlockModel(Vector3Int(swapper->GridKey(), depth), nullptr);
        }
    }
    Queue &out = simulator->NewQueue(Queue::Order::Series);
    Queue &in = simulator->NewQueue(Queue::Order::Series);
    for (size_t i = 0; i < swapList.size(); i++) {
        // With the swappers A, B and C, A gives to B, B gives to C, and C at index 2 gives to (2 +
        // 1) % 3 = 0, which is A.
        const BlockModel &receiver = *swapList[(i + 1) % swapList.size()];
        for (const auto &[block, swapper] : loads) {
            if (swapper != swapList[i])
                continue;
            Board().SetBlockModel(Vector3Int(receiver.GridKey(), block->Depth()), block);
            ShowTeleport(*block, receiver, out, in);
        }
    }
    // All blocks of the set leave before the first one arrives, while different sets play side by
    // side.
    Queue &both = simulator->NewQueue(Queue::Order::Series);
    both.Enqueue(out, InSeries);
    both.Enqueue(in, InSeries);
    queue.Enqueue(both, InParallel);
}

// Runs once per block, so a receiver that gets blocks at two depths is animated for each of them.
void BlockSwapper::ShowTeleport(const BlockModel &block, const BlockModel &receiver, Queue &out, Queue &in) const {
    const bool characterAnim = ContainsName(settings.useCharacterAnim, block.name);
    AnimateSwapper(receiver, settings.animSwapperOpen, out);
    out.Enqueue<TeleportBlock>(InParallel, block, 0u, true, characterAnim);
    in.Enqueue<TeleportBlock>(InParallel, block, 0u, false, characterAnim);
    if (settings.effectorViewDefinition)
        out.Enqueue<ShowEffectorView>(InParallel, settings.effectorViewDefinition.Get(), receiver.VariantIndex(),
                                      receiver.cubeKey, 0u, ShowEffectorView::Options{});
}

using SwapperSubType = BlockSwapper::SwapperSubType;
DESCRIBED_ENUM(BlockSwapper::SwapperSubType, "MatchGame.BlockSwapper.SwapperSubType", {"Enter", SwapperSubType::Enter},
               {"Exit", SwapperSubType::Exit}, {"CB_Swapper", SwapperSubType::CB_Swapper})

void BlockSwapperSettings::Describe(TypeDescription<BlockSwapperSettings> type) {
    using Self = BlockSwapperSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::blockSwapper, &Self::depthsToSwap, &Self::mandatoryBlocksToSwap, &Self::minBlockCount,
                &Self::allowEmptySwap, &Self::randomOnSameOrderId, &Self::showOnlyOneActive, &Self::disableAfterSwap,
                &Self::useCharacterAnim, &Self::effectorViewDefinition, &Self::animNext, &Self::animInactive,
                &Self::animActive, &Self::animSwapperOut, &Self::animSwapperOpen>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockSwapper>, "MatchGame.BlockSwapperDefinition")

}
