#pragma once

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class BreakImmortalActionDefinition;
class GoalContainerConfigDefinition;

struct DestructibleGoalSpawnerSettings : MechanicSettings {
    // The kinds of the goals that they serve.
    std::vector<Ref<BlockDefinition>> blocksSpawned;
    std::vector<Ref<BlockDefinition>> destructibleBlockSpawners;
    Ref<BreakImmortalActionDefinition> breakImmortalAction;
    // What is released, but for its kind: that is the first of the detector which the spawner's GoalContainerId names.
    Ref<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>> factoryDefinition;
    bool useCharacter = false;
    Ref<Norvex::AnimatorViewParameter> numberReveal;
    static void Describe(TypeDescription<DestructibleGoalSpawnerSettings> type);
};

struct DestructibleGoalSpawnerState {
    const GoalContainerConfigDefinition *config = nullptr;
    BlockList activeBlocks;
    // What is still wanted, and what the spawners show.
    int32_t numGoals = 0;
    int32_t lastNumGoals = 0;
    bool finalized = false;

    void Visit(KeptBlocks &kept) { kept.Same(activeBlocks); }
};

// Blocks that no hit destroys: each releases an item for the level's goal instead, which is collected at once. All of
// them go when the goal has enough.
class DestructibleGoalSpawner final : public MechanicOf<DestructibleGoalSpawnerSettings, DestructibleGoalSpawnerState>,
                                      public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    // Once the level's deltas have set the goals.
    void CountGoals();
    // None where the level doesn't say what the spawner holds.
    BlockModel *CreateItem(const BlockModel &spawner);
    void UpdateGoalData(uint32_t delay, Queue &queue);
    void Destroy(BlockModel &spawner, Queue &queue);

    BlockData itemData;
};

}
