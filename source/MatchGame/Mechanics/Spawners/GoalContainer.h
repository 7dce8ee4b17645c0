#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class GoalContainerConfigDefinition;

struct GoalContainerSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> goalContainers;
    // What feeds the containers of its colour, unless the level's GoalContainerConfigDefinition says what does.
    std::vector<Ref<BlockDefinition>> goalTargets;
    bool useConfig = false;
    // For a full container, where the level says what it takes.
    Ref<BreakActionDefinition> breakAction;
    bool dontUpdateActiveIndexEachTurn = false;
    // A block that becomes another is taken in as if it broke.
    bool allowMorphs = false;
    // A hit on the container itself fills it by boosterDamage.
    bool allowDirectBreaks = false;
    int32_t boosterDamage = 0;
    // With direct breaks, any block that has ProtectOnBreak is protected as its hit is heard of, but for these. List
    // the kinds of a BlockSelfSpawner: it would pass the hit over.
    std::vector<Ref<BlockDefinition>> dontProtect;

    // The flight into the container.
    Ref<Norvex::TweenDefinition> tweener;
    int32_t flyingSound = -1;
    int32_t collectSound = -1;
    // For the containers of the current set, and for those of the sets behind it.
    Ref<Norvex::AnimatorViewParameter> animActive;
    Ref<Norvex::AnimatorViewParameter> animNext;
    Ref<Norvex::AnimatorViewParameter> animInactive;
    Ref<Norvex::AnimatorViewParameter> animTotallyInactive;
    // Played to its end before these change.
    Ref<Norvex::AnimatorViewParameter> animWait;
    // In percent.
    Ref<Norvex::AnimatorViewParameter> animFill;
    Ref<Norvex::AnimatorViewParameter> animBounce;
    bool useCharacter = false;
    Ref<Norvex::AnimatorViewParameter> numberReveal;

    // animInactive where it is a flag, and animFill where it is a float; else none. The presentation knows.
    const Norvex::AnimatorViewParameter *InactiveFlag() const;
    const Norvex::AnimatorViewParameter *FillParameter() const;

    static void Describe(TypeDescription<GoalContainerSettings> type);
};

struct GoalContainerState {
    struct Container {
        BlockId block;
        int32_t capacity;
    };
    // One set of containers.
    struct GoalData {
        int32_t key = 0;
        int32_t setId = 0;
        // Those that are left, in the list of all.
        int32_t first = 0;
        int32_t count = 0;
        int32_t activeIndex = 0;
        // One has just left: the next keeps its turn, and shows that at the next refill.
        bool dontUpdateActiveIndex = false;
        bool updateOnPopulate = false;
    };

    const GoalContainerConfigDefinition *config = nullptr;
    // Set after set; in each those that are left, in their order, then those that are gone.
    std::vector<Container> activeGoalContainers;
    // Group after group, each by ascending setId.
    std::vector<GoalData> goalMap;
    bool didBreak = false;
    bool dirty = false;

    void Visit(KeptBlocks &kept) {
        for (const Container &container : activeGoalContainers)
            kept.Same(container.block);
    }
};

// Blocks that take in what other blocks yield for the goals, and break when their CurrentGoalCount reaches their
// GoalCount. Those that want the same form a group, and in it sets by their SetId. Of the first set that has any left
// one container is active, and each Apply passes that on by their OrderId: so it belongs where it runs once a move.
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

    // What all containers take, and what they have. One that is gone counts as full.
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
    // None when the group has no containers left.
    GoalData *CurrentSet(int32_t key);
    BlockModel &ContainerOf(const GoalData &set, int32_t index) const {
        return *Board().Find(state.activeGoalContainers[set.first + index].block);
    }
    bool IsAtWork() const;

    // How much it has taken.
    int32_t Feed(GoalData &set, const BlockModel &food, int32_t amount, Queue &queue);
    void ShowFeeding(const BlockModel &container, const BlockModel &food, int32_t amount, Queue &queue) const;
    void HitContainer(BlockModel &container, uint32_t delay, Queue &queue);
    void BreakContainer(GoalData &set, int32_t index, Queue &queue);
    void SpareFromBooster(const BlockModel &container);

    void UpdateGoalData(const GoalData &set, bool activeSet, Queue &queue, bool wait, bool fullReset);
    void ShowContents(BlockModel &container, Queue &queue) const;

    Blocks found;
    // Those of the booster that is at work in this turn.
    Blocks *currentBoosterTargets = nullptr;
};

}
