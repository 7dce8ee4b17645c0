/*
 * Chooses one or more colours and applies an effect to the blocks that have them, with delays that
 * spread the hits over time. Start fills enumerator.colors through ChooseColors, and
 * InternalAdvance then works through these colours in order within a single call. A block that
 * Accepts lets through goes to Affect, which picks its effect and delay and leaves blocks with a
 * firework to AffectByFirework. All state between these steps lives in the enumerator, so Start
 * has to run before InternalAdvance.
 */
#include "MatchGame/Effects/ColorEffectorDefinition.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// How many matchable blocks there are of each colour, in the order in which a scan meets the colours.
class ColorCounts {
public:
    // Counts once, at construction. Blocks that change later don't alter the numbers.
    explicit ColorCounts(const BoardModel &board) {
        board.ForEachBlock([&](BlockModel &block) {
            if (board.GetBool(block, Properties::Key::Matchable))
                Add(block.VariantIndex());
        });
    }

    size_t Size() const { return size; }
    bool Contains(int32_t color) const {
        return std::any_of(begin(), end(), [&](auto &c) { return c.color == color; });
    }
    // The colour that was first to reach the highest number; 0 without any blocks.
    int32_t MostPresent() const { return mostPresent; }
    // The rarest colour; the first of several.
    int32_t LeastPresent() const {
        // Needs at least one counted colour, because the result is dereferenced. For counts of 5,
        // 3 and 3 it returns the second colour.
        return std::min_element(begin(), end(), [](auto &a, auto &b) { return a.count < b.count; })->color;
    }

private:
    struct Count {
        int32_t color;
        int32_t count;
    };
    const Count *begin() const { return counts.data(); }
    const Count *end() const { return counts.data() + size; }

    void Add(int32_t color) {
        Count *found = std::find_if(counts.data(), counts.data() + size, [&](auto &c) { return c.color == color; });
        if (found == end()) {
            // With 32 colours already listed, a further one is dropped, and Contains returns false
            // for it.
            if (size == counts.size())
                return;
            // `found` pointed just past the last entry, which is the slot filled here. So the
            // increment below counts the new colour's first block.
            counts[size++] = {color, 0};
        }
        // Only a higher count takes the lead, so a tie keeps the earlier colour. For the blocks 2,
        // 5, 5, 2 the lead goes from 2 to 5 at the third block and stays there, as 2 only draws
        // level.
        if (++found->count > highest) {
            highest = found->count;
            mostPresent = color;
        }
    }

    // Only the first `size` entries have values; the rest are uninitialised, so loops must stop at
    // end().
    std::array<Count, 32> counts;
    size_t size = 0;
    int32_t highest = 0;
    int32_t mostPresent = 0;
};

}

void ColorEffectorDefinition::Start(EffectorEnumerator &enumerator, const EffectorCall &call) const {
    EffectorDefinition::Start(enumerator, call);
    // Reads the board, the source block and the break context from the enumerator, so these must
    // be set by now.
    ChooseColors(enumerator);
    // Affect measures the delays by distance from this cell.
    enumerator.gridKey = enumerator.blockModel->GridKey();
    // The same change iteration gives the same firework adjustments. They come from this
    // randomizer and so take no numbers from board.random, which shuffles the blocks.
    enumerator.randomizer.Seed(static_cast<int32_t>(enumerator.boardModel->NextChangeIteration()));
}

void ColorEffectorDefinition::ChooseColors(EffectorEnumerator &enumerator) const {
    BoardModel &board = *enumerator.boardModel;
    const BreakContext *context = enumerator.breakContext;
    const int32_t own = enumerator.blockModel->VariantIndex();
    const bool drawsColor = randomColor || ignoreLeastPresentColor;
    // The board is scanned only if a setting needs the counts. The uses of `counts` below depend
    // on the same settings.
    std::optional<ColorCounts> counts;
    if (drawsColor || mostPresentColor)
        counts.emplace(board);

    // `drawn` has all colours in random order, or none if drawsColor is false. `candidates` gets those that may be
    // chosen.
    const std::vector<int32_t> none;
    const std::vector<int32_t> &drawn = drawsColor ? board.GetRandomColorIndexList(false, false) : none;
    TurnArray<int32_t> candidates(board, drawn.size());
    // Stays the source's own colour if nothing is drawn.
    int32_t random = own;
    int32_t ignored = -1;
    if (drawsColor) {
        // Leaves out the rarest colour only if enough others remain. With two additional colours
        // the board needs at least four: 4 > 2 + 1, which leaves one for the first and two to
        // follow.
        if (ignoreLeastPresentColor && static_cast<int64_t>(counts->Size()) > int64_t(additionalRandomColors) + 1)
            ignored = counts->LeastPresent();
        bool hasFirst = false;
        for (const int32_t color : drawn) {
            if (targetInstigatorColor && color == own)
                continue;
            // The first colour drawn is kept even if no block has it, as a fallback for when there
            // are no candidates.
            if (!std::exchange(hasFirst, true))
                random = color;
            if (color != ignored && counts->Contains(color))
                candidates.push_back(color);
        }
        if (candidates.size() > 0)
            random = candidates[0];
    }

    // -1 also stands for a break without a named instigator, so that the next setting decides.
    const int32_t instigator =
        context && targetInstigatorColor && context->instigator.name ? context->instigator.variantIndex : -1;
    // An instigator of the source's own colour is passed over here, and the choice falls to the
    // next setting.
    const int32_t first = instigator != -1 && instigator != own        ? instigator
                          : mostPresentColor                           ? counts->MostPresent()
                          : randomColor                                ? random
                          : context && context->targetColorIndex != -1 ? context->targetColorIndex
                                                                       : own;
    enumerator.colors.Add(board.Memory(), first);
    // The additional colours come from the candidates, which are empty unless drawsColor is true.
    // Without it, additionalRandomColors has no effect.
    int32_t additional = additionalRandomColors;
    for (const int32_t color : candidates) {
        // The first colour is skipped without using up the number. With first 3, candidates 3, 1,
        // 4 and one additional colour, only 1 is added.
        if (color != first && additional-- > 0)
            enumerator.colors.Add(board.Memory(), color);
    }
}

bool ColorEffectorDefinition::InternalAdvance(EffectorEnumerator &enumerator) const {
    BoardModel &board = *enumerator.boardModel;
    const Vector2Int size = board.GridSize();
    // Has one entry for each cell of the grid. Entries can be null, so each use checks for that.
    TurnArray<BlockModel *> blocks(board, static_cast<size_t>(size.x) * size.y);
    for (const Vector2Int &cell : GridCells(size))
        blocks.push_back(board.GetBlockModel(cell, DepthOf(depthId)));
    // Shuffled once, so every colour goes through the same order.
    ShuffleList(blocks, board.random);

    enumerator.didEffectBlock = false;
    // Runs on across the colours, so the blocks of a later colour wait for those of the earlier
    // ones, too.
    uint32_t reached = 0;
    for (uint32_t position = 0; position < enumerator.colors.size(); position++) {
        const int32_t color = enumerator.colors[position];
        EnqueueBatch(enumerator, blocks, color);
        for (BlockModel *block : blocks) {
            // Colour and filters are tested at the block's turn, so they reflect what earlier
            // effects did to it. Affect has to come last, because it already applies the effect.
            if (!block || !block->HasColor() || block->VariantIndex() != color || !Accepts(board, *block) ||
                !Affect(enumerator, {*block, reached, position}))
                continue;
            // Blocks that weren't hit don't count, so they leave no gap in the delays.
            reached++;
            enumerator.didEffectBlock = true;
            enumerator.AddEffectedBlock(*block);
        }
    }
    if (damageSelfAtEnd > 0)
        DamageSelf(enumerator, reached);
    return false;
}

void ColorEffectorDefinition::EnqueueBatch(const EffectorEnumerator &enumerator, const TurnArray<BlockModel *> &blocks,
                                           int32_t color) const {
    // The batch gets no commands here. When recording, it names the source and the blocks of this
    // colour as dependencies, including those that Accepts may still refuse.
    Queue &batch = enumerator.simulator->NewQueue(Queue::Order::Parallel);
    if (batch.IsRecording()) {
        batch.AddDependencyKey(enumerator.blockModel->CubeHashKey());
        for (const BlockModel *block : blocks) {
            if (block && block->HasColor() && block->VariantIndex() == color)
                batch.AddDependencyKey(block->CubeHashKey());
        }
        batch.MarkAsBatch(CommandBatchManager::BatchType::COLOR_EFFECTOR);
    }
    enumerator.commandQueue->Enqueue(batch, InSeries);
}

bool ColorEffectorDefinition::Accepts(const BoardModel &board, BlockModel &block) const {
    if (!blockTileProperties.empty()) {
        const auto isOnTile = [&](const TilePropertyValue &blocked) {
            const auto &onTile = board.GetTileModel(block).properties;
            return std::any_of(onTile.begin(), onTile.end(), [&](const TileModel::Property &property) {
                // The tile's property must lie at the block's own depth. The same property at
                // another depth doesn't exclude the block.
                return property.key == blocked.key && property.depth == block.Depth() &&
                       property.value == blocked.value;
            });
        };
        if (std::any_of(blockTileProperties.begin(), blockTileProperties.end(), isOnTile))
            return false;
    }
    // Without any filter properties, every block passes.
    return std::all_of(filterProperties.begin(), filterProperties.end(),
                       [&](const PropertyKeyValue &wanted) { return board.GetInt(block, wanted.key) == wanted.value; });
}

bool ColorEffectorDefinition::Affect(EffectorEnumerator &enumerator, const Target &target) const {
    BlockModel &block = target.block;
    const EffectDefinition *effect =
        blockCustomDefinition ? blockCustomDefinition->TryGetEffectDefinition(block.name) : nullptr;
    // The effector's own effect steps in for an unlisted block as well as for an entry that has no
    // effect.
    if (!effect)
        effect = effectDefinition.Get();
    if (!effect)
        return false;

    // With an interval of 50, a colour delay of 200 and no distance delay, a block of the second
    // colour with two blocks reached before it gets 50 * 2 + 200 * 1 = 300. At speed 2 this
    // becomes 150 ms. The parent delay is added afterwards and isn't divided by the speed.
    const uint32_t interval = delayInterval * target.reached + interColorDelay * target.colorPosition +
                              DelayPerDistance(delaysPerDistance, enumerator.gridKey, block.GridKey());
    const uint32_t delay =
        enumerator.parentDelay + ToMilliseconds(static_cast<float>(interval) / Speed(*enumerator.simulator));
    const Vector3Int cubeKey = block.cubeKey;
    const int32_t firework = FireworkFor(*enumerator.blockModel, block);
    Queue &queue = *enumerator.commandQueue;
    bool isHit;
    if (firework != -1)
        isHit = AffectByFirework(enumerator, *effect, block, firework, delay);
    else {
        isHit = enumerator.Apply(*effect, cubeKey, delay);
        if (targetSortingLayer != 0)
            queue.Enqueue<SetSortingLayer>(InParallel, block, 0u, 0, std::string(), false, true);
    }
    // The tile's clip plays whether or not the effect hit, while the sorting layer below is set
    // only on a hit.
    if (effect->tileClip)
        queue.Enqueue<AnimateTileCommand>(InParallel, block.GridKey(), effect->tileClip.Get(), delay);
    if (isHit && targetSortingLayer != 0)
        queue.Enqueue<SetSortingLayer>(InParallel, block, delay, targetSortingLayer, std::string(), true, false);
    return isHit;
}

bool ColorEffectorDefinition::AffectByFirework(EffectorEnumerator &enumerator, const EffectDefinition &effect,
                                               const BlockModel &block, int32_t firework, uint32_t delay) const {
    const Vector3Int cubeKey = block.cubeKey;
    // Here the effect goes to the main queue with its own delay, so it doesn't wait for the
    // firework.
    bool isHit = applyBeforeFirework && enumerator.Apply(effect, cubeKey, delay);
    float adjustment = fireworkDurationAdjustmentRange.x;
    // A range whose end isn't above its start gives the start, without drawing a random number.
    if (fireworkDurationAdjustmentRange.y > adjustment)
        adjustment = enumerator.randomizer.NextFloat(adjustment, fireworkDurationAdjustmentRange.y);

    // This queue already has the delay, which is why the effect below is applied with 0. In
    // series, it comes after the firework.
    Queue &flight = enumerator.simulator->NewQueue(Queue::Order::Series, delay);
    flight.Enqueue<ShowFirework>(InSeries, firework, enumerator.blockModel->cubeKey, Vector2(), cubeKey, 0u, -1.0f,
                                 adjustment, -1, Speed(*enumerator.simulator));
    enumerator.commandQueue->Enqueue(flight, InParallel);
    if (!applyBeforeFirework)
        isHit = enumerator.Apply(effect, cubeKey, flight, 0, InSeries);
    if (targetSortingLayer != 0)
        flight.Enqueue<SetSortingLayer>(InParallel, block, 0u, 0, std::string(), false, true);
    return isHit;
}

int32_t ColorEffectorDefinition::FireworkFor(const BlockModel &source, const BlockModel &target) const {
    if (fireworkIndices.empty())
        return -1;
    const int32_t variant = (fireworkUseEffectorOwnerBlockVariantIndex ? source : target).VariantIndex();
    // A variant without an entry takes the first one: with three entries, variant 5 uses entry 0.
    // The entry itself can be -1, which Affect treats as no firework.
    return fireworkIndices[IsInside(variant, static_cast<int>(fireworkIndices.size())) ? variant : 0];
}

void ColorEffectorDefinition::DamageSelf(EffectorEnumerator &enumerator, uint32_t reached) const {
    BreakContext context;
    context.target = enumerator.blockModel;
    context.damage = damageSelfAtEnd;
    // One interval after the last hit: 12 blocks at an interval of 50 give 600 ms at speed 1,
    // while the last block had 550. The delays by colour and distance aren't included.
    const float delay = static_cast<float>(delayInterval * reached) / Speed(*enumerator.simulator);
    // Has to come before the break, so that protection from an earlier break doesn't hold this one
    // off.
    enumerator.simulator->RemoveProtectedBlockKey(*enumerator.blockModel);
    enumerator.simulator->TryBreakBlock(context, enumerator.parentDelay + ToMilliseconds(delay),
                                        *enumerator.commandQueue);
}

const EffectDefinition *EffectorBlockCustomDefinition::TryGetEffectDefinition(NameId block) const {
    for (const BlockCustomDefinition &custom : blockCustomDefinitionList) {
        // The first matching entry wins. If it has no effect, the result is null, as for an
        // unlisted block.
        if (IdOf(custom.blockDefinition) == block)
            return custom.effectDefinition.Get();
    }
    return nullptr;
}

void EffectorBlockCustomDefinition::BlockCustomDefinition::Describe(TypeDescription<BlockCustomDefinition> type) {
    type.Fields<&BlockCustomDefinition::blockDefinition, &BlockCustomDefinition::effectDefinition>();
}

void EffectorBlockCustomDefinition::Describe(TypeDescription<EffectorBlockCustomDefinition> type) {
    type.Base<NamedAsset>().Fields<&EffectorBlockCustomDefinition::blockCustomDefinitionList>();
}
DESCRIBED_TYPE(EffectorBlockCustomDefinition, "MatchGame.EffectorBlockCustomDefinition")

void ColorEffectorDefinition::Describe(TypeDescription<ColorEffectorDefinition> type) {
    using Self = ColorEffectorDefinition;
    // A setting that isn't listed here is missing from the type's description, so a new field has
    // to be added to this list, too.
    type.Base<EffectorDefinition>()
        .Fields<&Self::depthId, &Self::targetInstigatorColor, &Self::mostPresentColor, &Self::ignoreLeastPresentColor,
                &Self::randomColor, &Self::additionalRandomColors, &Self::interColorDelay, &Self::filterProperties,
                &Self::blockTileProperties, &Self::fireworkUseEffectorOwnerBlockVariantIndex, &Self::fireworkIndices,
                &Self::fireworkDurationAdjustmentRange, &Self::delayInterval, &Self::delaysPerDistance,
                &Self::damageSelfAtEnd, &Self::applyBeforeFirework, &Self::targetSortingLayer,
                &Self::blockCustomDefinition>();
}
DESCRIBED_TYPE(ColorEffectorDefinition, "MatchGame.ColorEffectorDefinition")

}
