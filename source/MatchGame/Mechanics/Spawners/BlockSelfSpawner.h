#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BlockSelfSpawnerSettings : MechanicSettings {
    Ref<BlockDefinition> blockDefinition;
    Ref<BreakActionDefinition> spawnerBreakAction;
    // Fired at every hit.
    Ref<EffectorDefinition> hitEffector;
    Ref<Norvex::AnimatorViewParameter> animSpawn;
    Ref<Norvex::AnimatorViewParameter> animHit;
    static void Describe(TypeDescription<BlockSelfSpawnerSettings> type);
};

struct BlockSelfSpawnerState {
    std::vector<BreakContext> hitBlocks;
    bool commandBatch = false;

    void Visit(KeptBlocks &kept) { kept(hitBlocks); }
};

// Blocks that leave another one in their place, from the factory that their FactoryId names. Hits wait until Apply
// runs. Each then takes one layer, however strong it was.
class BlockSelfSpawner final : public MechanicOf<BlockSelfSpawnerSettings, BlockSelfSpawnerState>,
                               public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void Abandon() override;

private:
    // Applies the hits, and fires hitEffector for each. All hits are shown together, and after them all effects.
    void Settle(std::span<BreakContext> hits, Queue &queue);
    void Crack(BreakContext &hit, Queue &effectQueue);
    void Spawn(const BlockModel &spawner, Queue &effectQueue);

    std::vector<BreakContext> currentHitBlocks;
    // Blocks whose hit is being applied.
    Blocks brokenBlocks;
};

}
