#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "SecondEngine/Core/BoardState.h"
#include "SecondEngine/Games/Timers.h"
#include "SecondEngine/Presentation/ObjectPool.h"

// Box smash: the player fills orders. Cards come one after the other, each asks for blocks of some kinds, and the
// sooner an old card is served, the more it is worth.
namespace PuzzleGame::BoxSmash {

class BlockOrdersController;

class BoardState final : public PuzzleGame::BoardState {
public:
    // A kind of blocks that orders can ask for. With a weight of 0 it is never chosen.
    struct Goal {
        Ref<BlockDefinition> blockDefinition;
        TraitFilter traitFilter;
        Ref<Sprite> sprite;
        int32_t bigOrderWeight = 1, weight = 1;
        int32_t goalMin = 3, goalMax = 10;
        int32_t bigGoalMin = 18, bigGoalMax = 25;

        static void Describe(TypeDescription<Goal> type);
    };
    struct OrdersConfig {
        // The points for each goal of a served order, by the order's age: the first value is for the oldest open order.
        std::vector<int32_t> positionalScores{5, 4, 3, 2, 1};
        int32_t minSubGoals = 1, maxSubGoals = 1;
        // The pause before the next order.
        int32_t minSpawnTimeS = 3, maxSpawnTimeS = 6;
        int32_t bigSpawnPercent = 10;
        // How many big orders a level can have.
        int32_t bigLimit = 5;
        // The shortest pause between a served big order and the next one.
        int32_t minBigSpawnTimeS = 10;
        int32_t bigScoreMultiplier = 3;
        // The points for a block that the player tapped for his last match; any other broken block counts 1.
        int32_t selectedBlockPoints = 2;

        static void Describe(TypeDescription<OrdersConfig> type);
    };

    // The points that win the level.
    int32_t orderGoal = 50;
    std::vector<Goal> goals;
    OrdersConfig ordersConfig;

    using PuzzleGame::BoardState::DeserializeTo;
    void DeserializeTo(BoardSimulator &simulator) override;
    void DeserializeTo(BlockOrdersController &ordersController) const;
    void DeserializeTo(DynamicGoalTimer &dynamicGoalTimer) const;

    static void Describe(TypeDescription<BoardState> type);
};

// The effect that plays on a counter when a point arrives.
class GoalEffect final : public Component, public IHostsidePoolMember {
public:
    void Initialize(const Ref<Sprite> &sprite, const Action &onComplete);
    // Called at the end of the effect's clip.
    void OnCompelete() { onCompelete.TryCall(); }

    void OnActionOnGet() override { Host()->SetActive(true); }
    void OnActionOnRelease() override { Host()->SetActive(false); }

    static void Describe(TypeDescription<GoalEffect> type);

private:
    Ref<Image> goalImage;
    Action onCompelete;
};

// Counts the broken blocks of one kind for an order. The shown count goes up when a block's picture has flown to it.
class BlockGoalController final : public Component {
public:
    OrderedEvent<int32_t> onChanged;
    // Raised when all blocks that were asked for have broken.
    OrderedEvent<> onComplete;

    void Initialize(const Ref<BlockDefinition> &block, const TraitFilter &filter, const Ref<Sprite> &sprite,
                    int32_t blockCount);
    bool Matches(const Block &block) const;
    void Examine(const Block &block, int32_t amount);
    void VisualRefresh();

    int32_t Count() const { return count; }
    // How many blocks are missing in the player's eyes: a block only counts when its picture has arrived.
    int32_t Remaining() const { return std::max(amount - lastSeenCount, 0); }
    Sprite *BlockSprite() const { return blockImage ? blockImage->Sprite() : nullptr; }
    Transform *CollectionEffectTarget() const { return collectionEffectTarget.Get(); }

    static void Describe(TypeDescription<BlockGoalController> type);

private:
    void OnEffectCompleted(const Ref<GoalEffect> &effect);

    Ref<Image> blockImage;
    Ref<Transform> collectionEffectTarget;
    std::vector<Ref<ParticleSystem>> goalParticles;
    Ref<Transform> goalEffectParent;
    Ref<GoalEffect> goalEffect;

    std::optional<SceneObjectPool<GoalEffect>> goalEffectPool;
    Ref<BlockDefinition> blockDefinition;
    TraitFilter traitFilter;
    int32_t amount = 0;
    int32_t count = 0;
    int32_t lastSeenCount = 0;
};

// A card with one order.
class OrderController final : public Component {
public:
    OrderedEvent<Ref<OrderController>> orderComplete;
    int32_t NumBlockGoals = 0;
    bool Big = false;

    void InitialSetup(BoardSimulator &board, const std::vector<BoardState::Goal> &goals, int32_t minBlockGoals,
                      int32_t maxBlockGoals, int32_t blockPoints, bool isBig);
    void OnMatchedTriangleVertices(const std::vector<Block> &blocks) { lastTriangle = blocks; }
    void OnBreak(const Block &block);
    void OnGoalComplete();

    static void Describe(TypeDescription<OrderController> type);

private:
    size_t RandomIndex();
    size_t MostGoalsOnBoard(const std::vector<BoardState::Goal> &goals);

    std::vector<Ref<BlockGoalController>> goalControllers;

    Ref<BoardSimulator> simulator;
    int32_t remainingBlockGoals = 0;
    int32_t selectedBlockPoints = 1;
    std::vector<Block> lastTriangle;
    std::optional<WeightListDeterministic<size_t>> goalIndices;
};

// Counts the points that are still missing for the win.
class OrderCounter final : public Component {
public:
    OrderedEvent<> win;
    OrderedEvent<int32_t> updateCount;

    void InitialSetup(int32_t goal);
    void OnOrderComplete(int32_t score);

    static void Describe(TypeDescription<OrderCounter> type);

private:
    int32_t count = 0;
};

// Deals the cards with the orders, and gives points for each card that is served.
class BlockOrdersController final : public SimulatedComponent, public ITicker {
public:
    void InitialSetup(int32_t goalCount, const BoardState::OrdersConfig &newConfig,
                      const std::vector<BoardState::Goal> &newGoals);
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnOrderTimerExpired();
    void OnOrderComplete(const Ref<OrderController> &order);

    // The open orders, the oldest first.
    const std::vector<Ref<OrderController>> &ActiveOrders() const { return activeOrders; }

    static void Describe(TypeDescription<BlockOrdersController> type);

private:
    int32_t NextOrderTime();
    bool CanSpawnBigOrder();
    void SetupOrder(size_t index);

    Ref<OrderCounter> orderCounter;
    std::vector<Ref<OrderController>> orderControllers;
    TimerFix64 orderTimer, bigOrderTimer;

    BoardState::OrdersConfig config;
    std::vector<BoardState::Goal> goals;
    std::vector<Ref<OrderController>> activeOrders;
    Ref<OrderController> activeBigOrder;
    int32_t bigOrdersSpawned = 0;
};

}
