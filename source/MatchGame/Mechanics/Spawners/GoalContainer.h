#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class GoalContainerConfigDefinition;

struct GoalContainerSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> goalContainers;
    // Blocks that fill the containers of their colour, unless the level's GoalContainerConfigDefinition is used.
    std::vector<Ref<BlockDefinition>> goalTargets;
    bool useConfig = false;
    // Replaces a full container's own break action, if useConfig is set and the level has a
    // GoalContainerConfigDefinition.
    Ref<BreakActionDefinition> breakAction;
    bool dontUpdateActiveIndexEachTurn = false;
    // Whether a block that becomes another is collected as if it broke.
    bool allowMorphs = false;
    // Whether a hit on the container itself fills it by boosterDamage.
    bool allowDirectBreaks = false;
    int32_t boosterDamage = 0;
    // Kinds of blocks that this mechanic doesn't protect from further hits. List the block of each BlockSelfSpawner
    // here, or that mechanic may ignore hits on it.
    std::vector<Ref<BlockDefinition>> dontProtect;

    // The flight into the container.
    Ref<Norvex::TweenDefinition> tweener;
    int32_t flyingSound = -1;
    int32_t collectSound = -1;
    // The animations of the containers in the current set, and of those in later sets.
    Ref<Norvex::AnimatorViewParameter> animActive;
    Ref<Norvex::AnimatorViewParameter> animNext;
    Ref<Norvex::AnimatorViewParameter> animInactive;
    Ref<Norvex::AnimatorViewParameter> animTotallyInactive;
    // Played to its end before the container shows a new state, such as animActive.
    Ref<Norvex::AnimatorViewParameter> animWait;
    // Shows how full the container is, in percent.
    Ref<Norvex::AnimatorViewParameter> animFill;
    Ref<Norvex::AnimatorViewParameter> animBounce;
    bool useCharacter = false;
    Ref<Norvex::AnimatorViewParameter> numberReveal;

    // Return animInactive if it is a bool parameter, and animFill if it is a float parameter; otherwise null. Defined
    // in Presentation, which knows the parameters' types.
    const Norvex::AnimatorViewParameter *InactiveFlag() const;
    const Norvex::AnimatorViewParameter *FillParameter() const;

    static void Describe(TypeDescription<GoalContainerSettings> type);
};

struct GoalContainerState {
    struct Container {
        BlockId block;
        int32_t capacity;
    };
    // A set of goal containers. Sets with the same key collect the same blocks, one set after the other.
    struct GoalData {
        int32_t key = 0;
        int32_t setId = 0;
        // Where the set's remaining containers are in activeGoalContainers.
        int32_t first = 0;
        int32_t count = 0;
        int32_t activeIndex = 0;
        // Both are set when a container has been removed. The first keeps the next Apply from activating another
        // container; the second lets the next refill show which one is active.
        bool dontUpdateActiveIndex = false;
        bool updateOnPopulate = false;
    };

    const GoalContainerConfigDefinition *config = nullptr;
    // The containers of all sets, one set after the other. Within a set, the remaining containers come first, in their
    // order, then those that are gone.
    std::vector<Container> activeGoalContainers;
    // All sets of containers, sorted by key, then by setId.
    std::vector<GoalData> goalMap;
    bool didBreak = false;
    bool dirty = false;

    void Visit(KeptBlocks &kept) {
        for (const Container &container : activeGoalContainers)
            kept.Same(container.block);
    }
};

// Lets containers collect broken blocks, which then don't count for the goals. A full container breaks. Of the
// containers for the same blocks, those with the lowest SetId come first. They take turns, sorted by OrderId: each
// Apply activates the next one, so apply this mechanic once in each move.
class GoalContainer final : public MechanicOf<GoalContainerSettings, GoalContainerState>,
                            public Mechanic::IPostBreakBlockObserver,
                            public Mechanic::IResolveEndObserver,
                            public Mechanic::IPopulateObserver,
                            public Mechanic::IDirtyBoardObserver,
                            public Mechanic::IBreakBlockObserver,
                            public Mechanic::IBoosterObserver,
                            public Mechanic::IMorphBlockObserver {
public:
    using GoalData = GoalContainerState::GoalData;
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;

    // How much all containers take, and have. One that is gone counts as full.
    int32_t TotalGoalCount() const;
    int32_t CurrentGoalCount() const;

    void OnPostBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnResolveEnd(Queue &queue, bool resolveDidChange) override;
    void OnPopulate(Queue &queue) override;
    void OnDirtyBoard() override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnBooster(Queue &queue, BoosterContext &context) override;
    void OnMorphBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    void SetActiveGoalContainers();
    int32_t KeyOfContainer(const BlockModel &container) const;
    std::optional<int32_t> KeyOfFood(const BlockModel &block) const;
    // Returns the first set with this key that has containers left, or null.
    GoalData *CurrentSet(int32_t key);
    BlockModel &ContainerOf(const GoalData &set, int32_t index) const {
        return *Board().Find(state.activeGoalContainers[set.first + index].block);
    }
    bool IsAtWork() const;

    // Fills the set's active container. Returns how much it has taken.
    int32_t Feed(GoalData &set, const BlockModel &food, int32_t amount, Queue &queue);
    void ShowFeeding(const BlockModel &container, const BlockModel &food, int32_t amount, Queue &queue) const;
    void HitContainer(BlockModel &container, uint32_t delay, Queue &queue);
    void BreakContainer(GoalData &set, int32_t index, Queue &queue);
    void SpareFromBooster(const BlockModel &container);

    void UpdateGoalData(const GoalData &set, bool activeSet, Queue &queue, bool wait, bool fullReset);
    void ShowContents(BlockModel &container, Queue &queue) const;

    Blocks found;
    // The targets of the booster that is used in this turn.
    Blocks *currentBoosterTargets = nullptr;
};

}
