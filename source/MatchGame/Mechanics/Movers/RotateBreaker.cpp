/*
 * Turns each rotate breaker one step further in its sequence of directions whenever the mechanic
 * is applied. Apply() gathers the blocks, and Rotate() picks the sequence, moves the block's
 * stored position on, and shows the variant entry of the new direction. The position lives in a
 * data field of the block, so the mechanic itself keeps nothing between turns that a block's next
 * direction depends on, apart from the board's config.
 */
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// The entry at index 0 stands for the direction with value 1, and so on. If several entries are
// displayed, the lowest one counts; a null block or one without a displayed entry gives None.
Directions::Key RotateBreaker::GetDirection(const BlockModel *block) {
    const Variant *variant = block ? block->TryGetPrimaryVariant() : nullptr;
    for (int index = 0; variant && index < static_cast<int>(Directions::End); index++) {
        if (variant->ShouldDisplay(index))
            return Directions::Key(index + 1);
    }
    return Directions::Key::None;
}

bool RotateBreaker::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    activeRotateBreakers.clear();
    for (const Ref<BlockDefinition> &kind : settings.rotateBreakers)
        Board().GetBlocksWithName(IdOf(kind), activeRotateBreakers);
    bool changed = false;
    // The operator |= doesn't short-circuit, so the remaining blocks still turn after one has
    // changed.
    for (BlockModel *block : activeRotateBreakers)
        changed |= Rotate(*block, queue);
    return changed;
}

const std::vector<Directions::Key> &RotateBreaker::SequenceOf(const BlockModel &block) const {
    // An index outside the list, or one that leads to an empty sequence, selects the default
    // sequence.
    const int32_t index = block.GetDataField(BlockDataField::Key::SequenceId, true);
    const bool hasOwn = state.config && IsInside(index, static_cast<int>(state.config->sequenceList.size())) &&
                        !state.config->sequenceList[index].sequence.empty();
    return hasOwn ? state.config->sequenceList[index].sequence : settings.defaultSequence;
}

bool RotateBreaker::Rotate(BlockModel &block, Queue &queue) const {
    constexpr auto positionKey = BlockDataField::Key::CurrentSequenceIndex;
    const std::vector<Directions::Key> &sequence = SequenceOf(block);
    if (sequence.empty())
        return false;
    // After a direction that is not in the sequence, the sequence begins again.
    const auto position =
        block.HasDataField(positionKey)
            ? block.GetDataField(positionKey, false)
            : static_cast<int32_t>(std::ranges::find(sequence, GetDirection(&block)) - sequence.begin());
    // With 4 entries, position 1 leads to 2, and 3 wraps to 0. A direction that wasn't found has
    // position 4, and 5 is outside too, so it also leads to 0.
    const int32_t next = IsInside(position + 1, static_cast<int>(sequence.size())) ? position + 1 : 0;
    // Stored before the direction is checked, so an entry without a valid direction costs one turn
    // and doesn't hold the block there for good.
    block.AddDataField(positionKey, next);

    const Directions::Key direction = sequence[next];
    if (direction < Directions::Start || direction > Directions::End || block.variants.empty())
        return false;
    // The inverse of GetDirection(): the direction with value 3 sets bit 2, which is the entry at
    // index 2.
    block.variants[0].SetDisplay(uint64_t(1) << (static_cast<int>(direction) - 1));
    queue.Enqueue<MorphBlock>(InParallel, block, block, MorphBlock::Options{.ignoreForStats = true}, 0u);
    return true;
}

void RotateBreakerConfigDefinition::Sequence::Describe(TypeDescription<Sequence> type) {
    type.Fields<&Sequence::name, &Sequence::sequence>();
}

void RotateBreakerConfigDefinition::Describe(TypeDescription<RotateBreakerConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&RotateBreakerConfigDefinition::sequenceList>();
}
DESCRIBED_TYPE(RotateBreakerConfigDefinition, "MatchGame.RotateBreakerConfigDefinition")

void RotateBreakerSettings::Describe(TypeDescription<RotateBreakerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&RotateBreakerSettings::rotateBreakers, &RotateBreakerSettings::defaultSequence>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<RotateBreaker>, "MatchGame.RotateBreakerDefinition")

}
