/*
 * Exchanges blocks that match origBlockData for new ones made from replaceBlockData, asking
 * logicMechanic for permission each time. Finalize treats the blocks already on the board, and
 * TryReplaceSpawnBlock a single spawned one; both build the new block with ReplaceSpawnBlock. The
 * gate belongs to this mechanic, so initializing, finalizing, copying, visiting and abandoning are
 * passed on to it.
 */
#include "MatchGame/Mechanics/Spawners/SpawnReplace.h"

#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool SpawnReplace::IsUsable() const {
    return logicMechanic && settings.origBlockData.blockDefinition && settings.replaceBlockData.blockDefinition;
}

void SpawnReplace::Initialize() {
    isEnabled = IsUsable();
    if (isEnabled)
        logicMechanic->Initialize();
}

void SpawnReplace::Finalize(Queue &queue) {
    if (!isEnabled || !IsUsable())
        return;
    Blocks blocks = Board().GetBlocksWithName(IdOf(settings.origBlockData.blockDefinition));
    // The gate can end the loop early, so the order decides which blocks are replaced. Shuffling
    // makes that a random choice instead of the board's order.
    ShuffleList(blocks, Board().random);
    for (const BlockModel *block : blocks) {
        if (!settings.origBlockData.Matches(Board(), *block))
            continue;
        // Asked only after the match test, so that other blocks don't use up the gate's answers.
        // The first refusal ends the replacing.
        if (!logicMechanic->Apply(queue))
            break;
        Board().SetBlockModel(block->cubeKey, &ReplaceSpawnBlock(*block));
    }
    logicMechanic->Finalize(queue);
}

BlockModel *SpawnReplace::TryReplaceSpawnBlock(BlockModel &block, Queue &queue) {
    // The gate comes last in this chain, too: its Apply may change its own state, so it must run
    // only for blocks that really qualify.
    const bool isInQuestion = isEnabled && IsUsable() && !simulator->GetBoolData(Simulator::DataKey::GameOver) &&
                              settings.origBlockData.Matches(Board(), block);
    return isInQuestion && logicMechanic->Apply(queue) ? &ReplaceSpawnBlock(block) : nullptr;
}

BlockModel &SpawnReplace::ReplaceSpawnBlock(const BlockModel &original) const {
    BlockModel &block = BlockModelFactory::CreateBlock(settings.replaceBlockData, Board(), Board().random);
    if (settings.maintainColor && original.HasColor() && block.HasColor()) {
        // Colours are carried over variant by variant, as far as both blocks have them. If the
        // original has one variant and the new block two, the second keeps the colour it was
        // created with.
        for (size_t i = 0; i < std::min(original.variants.size(), block.variants.size()); i++) {
            if (block.variants[i].index != original.variants[i].index)
                SetColor(Board(), block, block.variants[i], original.variants[i].index);
        }
    }
    return block;
}

void SpawnReplace::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    // The source must be a SpawnReplace, and must have a gate if this one has.
    if (logicMechanic)
        logicMechanic->CopyState(*static_cast<const SpawnReplace &>(source).logicMechanic);
}

void SpawnReplace::VisitState(KeptBlocks &kept) {
    if (logicMechanic)
        logicMechanic->VisitState(kept);
}

void SpawnReplace::Abandon() {
    if (logicMechanic)
        logicMechanic->Abandon();
}

std::unique_ptr<Mechanic> SpawnReplaceDefinition::CreateMechanic(MechanicMap &mechanics) const {
    const MechanicDefinition *gate = prototype.logicMechanicDefinition.Get();
    // Without a gate definition the mechanic is still created, but IsUsable keeps it disabled.
    return std::make_unique<SpawnReplace>(prototype, gate ? mechanics.Create(*gate) : nullptr);
}

void SpawnReplaceSettings::Describe(TypeDescription<SpawnReplaceSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&SpawnReplaceSettings::origBlockData, &SpawnReplaceSettings::replaceBlockData,
                &SpawnReplaceSettings::maintainColor, &SpawnReplaceSettings::logicMechanicDefinition>();
}

void SpawnReplaceDefinition::Describe(TypeDescription<SpawnReplaceDefinition> type) {
    type.Base<MechanicDefinition>().Fields<&SpawnReplaceDefinition::prototype>();
}
DESCRIBED_TYPE(SpawnReplaceDefinition, "MatchGame.SpawnReplaceDefinition")

}
