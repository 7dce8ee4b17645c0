/*
 * Applies an effect to a number of randomly chosen blocks. The Apply() methods differ in how they
 * read and clear their input and choose the effect, and then share ApplyEffect(). That one fills
 * blockModels through GetRandomBlockModels(), lets PreferSetPositions() move tuned cells to the
 * front, and uses the list from its start. The order of these steps matters, because a block's
 * place in the list decides whether it is picked.
 */
#include "MatchGame/Mechanics/Breaking/EffectRandom.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Simulator/MechanicTuningData.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool EffectRandom::Apply(Queue &queue) {
    const int32_t count = InputValue() ? *InputValue() : 0;
    // Cleared even if the count is zero, so that a request is used only once.
    if (input)
        input->Clear();
    return count > 0 && ApplyEffect(settings.effectDefinition.Get(), count, nullptr, queue);
}

bool RankedEffectRandom::Apply(Queue &queue) {
    InputOf<Vector2Int> *slot = IInputHandler<Vector2Int>::input;
    const auto [count, rank] = slot && slot->HasValue() ? slot->Value() : Vector2Int::Zero;
    if (slot)
        slot->Clear();
    // Ranks count from 1: with three definitions, ranks 1 to 3 pick entries 0 to 2, while 0 and 4
    // do nothing. The input has been cleared by then, so a bad rank isn't tried again.
    return count > 0 && IsInside(rank - 1, static_cast<int>(settings.effectDefinitions.size())) &&
           ApplyEffect(settings.effectDefinitions[rank - 1].Get(), count, nullptr, queue);
}

bool ReplaceRandomWithBlock::Apply(Queue &queue) {
    InputOf<ReplaceContext> *slot = IInputHandler<ReplaceContext>::input;
    const ReplaceContext request = slot && slot->HasValue() ? slot->Value() : ReplaceContext();
    if (slot)
        slot->Clear();
    if (request.count <= 0)
        return false;
    BreakContext context;
    context.morphEffectContext = MorphEffectContext{.altMorphBehavior = true};
    // The context lives on this stack frame, which is enough because ApplyEffect() is called
    // within it. Without altMorphBehavior, the effect gets no context at all.
    return ApplyEffect(settings.effectDefinition.Get(), request.count, request.altMorphBehavior ? &context : nullptr,
                       queue);
}

bool EffectRandom::ApplyEffect(const EffectDefinition *effect, int32_t count, BreakContext *breakContext,
                               Queue &queue) {
    if (!effect)
        return false;
    GetRandomBlockModels(count);
    PreferSetPositions(*effect);
    bool changed = false;
    EffectCall::Memory memory;
    // Fewer candidates than asked for means fewer effects: a count of 5 with 3 blocks gives 3.
    // Callers have ruled out counts of zero or less, and a negative one would become huge in the
    // cast and select every block.
    for (size_t i = 0; i < std::min(blockModels.size(), static_cast<size_t>(count)); i++)
        changed |=
            effect->Apply(*simulator, blockModels[i]->cubeKey, queue,
                          {.parallel = settings.applyInParallel, .breakContext = breakContext, .memory = &memory});
    if (changed)
        queue.Enqueue<GenericAlert>(InParallel, *this, 0u);
    return changed;
}

void EffectRandom::GetRandomBlockModels(int32_t count) {
    blockModels.clear();
    paintedBlocks.clear();
    for (const Ref<BlockDefinition> &kind : settings.blocksToAffect)
        Board().GetBlocksWithName(IdOf(kind), blockModels, settings.requiredProperties);
    // Before the first move, blocks that the level's designer has painted are left alone if possible.
    if (simulator->IncrementMoveCount() < 1) {
        // Must come before the erase, which drops the same blocks from blockModels. The order of
        // the copy feeds the later shuffle, so changing it can change which painted blocks are
        // picked.
        std::copy_if(blockModels.rbegin(), blockModels.rend(), std::back_inserter(paintedBlocks),
                     [](const BlockModel *block) { return block->wasPainted; });
        std::erase_if(blockModels, [](const BlockModel *block) { return block->wasPainted; });
    }
    ShuffleList(blockModels, Board().random);
    // Painted blocks only fill the gap, behind all the others: if 4 are wanted and there are 3
    // plain and 2 painted ones, all 3 plain and 1 painted come first. They are shuffled only when
    // needed, so the board's random numbers aren't used up otherwise.
    if (blockModels.size() < static_cast<size_t>(count)) {
        ShuffleList(paintedBlocks, Board().random);
        blockModels.insert(blockModels.end(), paintedBlocks.begin(), paintedBlocks.end());
    }
}

void EffectRandom::PreferSetPositions(const EffectDefinition &effect) {
    auto *tuning = simulator->GetTuningData<EffectRandomTuningData>();
    const auto *morph = dynamic_cast<const MorphEffectDefinition *>(&effect);
    // Set positions matter only to morph effects, and are looked up by the first block definition
    // alone.
    if (!tuning || !tuning->HasSetPosition() || !morph || morph->blockDefinitions.empty() ||
        !morph->blockDefinitions[0])
        return;
    std::vector<Vector2Int> cells;
    // Relies on GetSetPosition() to move on to another cell with each call, and to return nothing
    // at the end.
    while (const std::optional<Vector2Int> cell = tuning->GetSetPosition(morph->blockDefinitions[0]->Name()))
        cells.push_back(*cell);
    // Drops blocks on reserved cells, except for the cells just fetched for this kind.
    std::erase_if(blockModels, [&](const BlockModel *block) {
        return tuning->IsPositionReserved(block->GridKey()) &&
               std::find(cells.begin(), cells.end(), block->GridKey()) == cells.end();
    });
    // Going backwards makes the cells end up in their own order. With cells A, B and blocks x, B,
    // y, A, moving B gives B, x, y, A, and moving A gives A, B, x, y. A cell without a candidate
    // is passed over.
    for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) {
        const auto there = std::find_if(blockModels.begin(), blockModels.end(),
                                        [&](const BlockModel *block) { return block->GridKey() == *cell; });
        if (there != blockModels.end())
            std::rotate(blockModels.begin(), there, there + 1);
    }
}

std::string InputText(const ReplaceContext &value) {
    return std::to_string(value.count) + (value.altMorphBehavior ? " alt" : "");
}

void EffectRandomSettings::Describe(TypeDescription<EffectRandomSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&EffectRandomSettings::effectDefinition, &EffectRandomSettings::applyInParallel,
                &EffectRandomSettings::blocksToAffect, &EffectRandomSettings::requiredProperties>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<EffectRandom>, "MatchGame.EffectRandomDefinition")
void RankedEffectRandomSettings::Describe(TypeDescription<RankedEffectRandomSettings> type) {
    // Includes the fields of the base settings, so effectDefinition can be set here too, though
    // the ranked Apply() takes its effect from effectDefinitions.
    type.Base<EffectRandomSettings>().Fields<&RankedEffectRandomSettings::effectDefinitions>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<RankedEffectRandom>, "MatchGame.RankedEffectRandomDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<ReplaceRandomWithBlock>, "MatchGame.ReplaceRandomWithBlockDefinition")

}
