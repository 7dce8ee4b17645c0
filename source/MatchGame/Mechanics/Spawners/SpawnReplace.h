#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct SpawnReplaceSettings : MechanicSettings {
    BlockData origBlockData;
    BlockData replaceBlockData;
    bool maintainColor = false;
    // Decides for each block in question: it is replaced if this mechanic returns true.
    Ref<MechanicDefinition> logicMechanicDefinition;
    static void Describe(TypeDescription<SpawnReplaceSettings> type);
};

// Replaces some blocks of one kind by others, among those that the level starts with and those that are spawned.
class SpawnReplace final : public MechanicOf<SpawnReplaceSettings> {
public:
    // The gate decides which blocks are replaced. It may be null.
    SpawnReplace(const Settings &settings, std::unique_ptr<Mechanic> gate)
        : MechanicOf(settings), logicMechanic(std::move(gate)) {}

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &) override { return false; }
    BlockModel *TryReplaceSpawnBlock(BlockModel &block, Queue &queue) override;
    void CopyState(const Mechanic &source) override;
    void VisitState(KeptBlocks &kept) override;
    void Abandon() override;

    // Returns the block that replaces the original. It is not placed yet.
    BlockModel &ReplaceSpawnBlock(const BlockModel &original) const;

private:
    bool IsUsable() const;

    std::unique_ptr<Mechanic> logicMechanic;
};

class SpawnReplaceDefinition : public MechanicDefinition {
public:
    SpawnReplaceSettings prototype;

    std::unique_ptr<Mechanic> CreateMechanic(MechanicMap &mechanics) const override;
    static void Describe(TypeDescription<SpawnReplaceDefinition> type);
};

}
