#pragma once

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class BreakImmortalActionDefinition;
class GoalContainerConfigDefinition;

struct DestructibleGoalSpawnerSettings : MechanicSettings {
    // The kinds of blocks that the goals ask for.
    std::vector<Ref<BlockDefinition>> blocksSpawned;
    std::vector<Ref<BlockDefinition>> destructibleBlockSpawners;
    Ref<BreakImmortalActionDefinition> breakImmortalAction;
    // The item that is released. Its kind is not used, but replaced by the first kind of the detector that the
    // spawner's GoalContainerId names.
    Ref<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>> factoryDefinition;
    bool useCharacter = false;
    Ref<Norvex::AnimatorViewParameter> numberReveal;
    static void Describe(TypeDescription<DestructibleGoalSpawnerSettings> type);
};

struct DestructibleGoalSpawnerState {
    const GoalContainerConfigDefinition *config = nullptr;
    BlockList activeBlocks;
    // How many items are still wanted, and how many the spawners show.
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
    // Counts the items that the goals ask for. Called once the level's deltas have set the goals.
    void CountGoals();
    // Returns null if the level doesn't say what the spawner holds.
    BlockModel *CreateItem(const BlockModel &spawner);
    void UpdateGoalData(uint32_t delay, Queue &queue);
    void Destroy(BlockModel &spawner, Queue &queue);

    BlockData itemData;
};

}
