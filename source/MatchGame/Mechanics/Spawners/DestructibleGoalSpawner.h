#pragma once

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class BreakImmortalActionDefinition;
class GoalContainerConfigDefinition;

struct DestructibleGoalSpawnerSettings : MechanicSettings {
    // The kinds of blocks to collect. The spawners break when the goals have enough of them.
    std::vector<Ref<BlockDefinition>> blocksSpawned;
    std::vector<Ref<BlockDefinition>> destructibleBlockSpawners;
    Ref<BreakImmortalActionDefinition> breakImmortalAction;
    // Describes the items that are released. Only their kind comes from elsewhere: it is the first one that the level's
    // GoalContainerConfigDefinition lists for the spawner's GoalContainerId.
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

// Blocks that no hit destroys. Instead, each hit releases an item for the level's goal, which is collected at once.
// When the goal has enough, all these blocks break.
class DestructibleGoalSpawner final : public MechanicOf<DestructibleGoalSpawnerSettings, DestructibleGoalSpawnerState>,
                                      public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    // Counts the items that the goals ask for. Called only after the level's LevelDelta was applied, as it may change
    // the goals.
    void CountGoals();
    // Creates the item that a hit releases; null if the level doesn't say what the spawner holds.
    BlockModel *CreateItem(const BlockModel &spawner);
    void UpdateGoalData(uint32_t delay, Queue &queue);
    void Destroy(BlockModel &spawner, Queue &queue);

    BlockData itemData;
};

}
