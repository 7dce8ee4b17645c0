/*
 * Deals order cards, counts broken blocks against them and turns served cards into points until
 * the level is won. The board's data reaches BlockOrdersController, which opens one card at once
 * and more by timer, drawing from the simulator's randomizer. OrderController passes each broken
 * block to its counters; when the last goal is done the card is complete, and
 * BlockOrdersController scores it by its place in activeOrders and hands the points to
 * OrderCounter. Counting and showing are separate: Examine raises the real count at once,
 * VisualRefresh raises the displayed one later.
 */
#include "SecondEngine/BoxSmash/Orders.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame::BoxSmash {

void BoardState::Goal::Describe(TypeDescription<Goal> type) {
    type.Fields<&Goal::blockDefinition, &Goal::traitFilter, &Goal::sprite, &Goal::bigOrderWeight, &Goal::weight,
                &Goal::goalMin, &Goal::goalMax, &Goal::bigGoalMin, &Goal::bigGoalMax>();
}
void BoardState::OrdersConfig::Describe(TypeDescription<OrdersConfig> type) {
    using Self = OrdersConfig;
    type.Fields<&Self::positionalScores, &Self::minSubGoals, &Self::maxSubGoals, &Self::minSpawnTimeS,
                &Self::maxSpawnTimeS, &Self::bigSpawnPercent, &Self::bigLimit, &Self::minBigSpawnTimeS,
                &Self::bigScoreMultiplier, &Self::selectedBlockPoints>();
}
void BoardState::Describe(TypeDescription<BoardState> type) {
    type.Base<PuzzleGame::BoardState>().Fields<&BoardState::orderGoal, &BoardState::goals, &BoardState::ordersConfig>();
}
DESCRIBED_TYPE(BoardState, "BoxSmash.BoardState")
void GoalEffect::Describe(TypeDescription<GoalEffect> type) {
    type.Base<Component>().Fields<&GoalEffect::goalImage>().Methods<&GoalEffect::OnCompelete>();
}
DESCRIBED_TYPE(GoalEffect, "BoxSmash.GoalEffect")
void BlockGoalController::Describe(TypeDescription<BlockGoalController> type) {
    using Self = BlockGoalController;
    // Only the references and events are listed. The counts and the block to match are working
    // state that Initialize sets anew for each order.
    type.Base<Component>()
        .Fields<&Self::blockImage, &Self::collectionEffectTarget, &Self::goalParticles, &Self::goalEffectParent,
                &Self::goalEffect, &Self::onChanged, &Self::onComplete>()
        .Mark(Handlers<&Self::VisualRefresh>());
}
DESCRIBED_TYPE(BlockGoalController, "BoxSmash.BlockGoalController")
void OrderController::Describe(TypeDescription<OrderController> type) {
    type.Base<Component>().Fields<&OrderController::goalControllers, &OrderController::orderComplete>().Mark(
        Handlers<&OrderController::OnMatchedTriangleVertices, &OrderController::OnBreak,
                 &OrderController::OnGoalComplete>());
}
DESCRIBED_TYPE(OrderController, "BoxSmash.OrderController")
void OrderCounter::Describe(TypeDescription<OrderCounter> type) {
    type.Base<Component>().Fields<&OrderCounter::win, &OrderCounter::updateCount>().Mark(
        Handlers<&OrderCounter::OnOrderComplete>());
}
DESCRIBED_TYPE(OrderCounter, "BoxSmash.OrderCounter")
void BlockOrdersController::Describe(TypeDescription<BlockOrdersController> type) {
    using Self = BlockOrdersController;
    type.Base<SimulatedComponent>()
        .Fields<&Self::orderCounter, &Self::orderControllers, &Self::orderTimer, &Self::bigOrderTimer>()
        .Mark(Handlers<&Self::OnOrderTimerExpired, &Self::OnOrderComplete>());
}
DESCRIBED_TYPE(BlockOrdersController, "BoxSmash.BlockOrdersController")

// --- The board ---

void BoardState::DeserializeTo(BoardSimulator &simulator) {
    using Base = PuzzleGame::BoardState;
    // The base part comes first because setting up the orders already draws from the simulator's
    // randomizer and, for a big order, looks through its blocks.
    Base::DeserializeTo(simulator);
    // The generic parameter takes the component's own type, so the call inside picks the matching
    // overload below.
    Base::DeserializeTo<BlockOrdersController>(simulator, [this](auto &orders) { DeserializeTo(orders); });
    Base::DeserializeTo<DynamicGoalTimer>(simulator, [this](auto &timer) { DeserializeTo(timer); });
}

void BoardState::DeserializeTo(BlockOrdersController &ordersController) const {
    ordersController.InitialSetup(orderGoal, ordersConfig, goals);
}

void BoardState::DeserializeTo(DynamicGoalTimer &dynamicGoalTimer) const {
    // The timer gets the number of entries in goals, including those with a weight of 0, and not
    // the points in orderGoal.
    dynamicGoalTimer.GoalsUpdated(int32_t(goals.size()));
}

// --- The counters on a card ---

void GoalEffect::Initialize(const Ref<Sprite> &sprite, const Action &onComplete) {
    goalImage->SetSprite(sprite.Get());
    // Replaced on each use, so that an effect taken from the pool again reports to its present
    // user and not to an earlier one.
    onCompelete = onComplete;
}

void BlockGoalController::Initialize(const Ref<BlockDefinition> &block, const TraitFilter &filter,
                                     const Ref<Sprite> &sprite, int32_t blockCount) {
    blockDefinition = block;
    traitFilter = filter;
    if (blockImage)
        blockImage->SetSprite(sprite.Get());
    amount = blockCount;
    // Both counts restart together, since a card is reused for later orders and must not inherit
    // progress.
    count = lastSeenCount = 0;
    Host()->SetActive(true);
    VisualRefresh();
}

bool BlockGoalController::Matches(const Block &block) const {
    return block.Definition() == blockDefinition && traitFilter.DidPass(block);
}

void BlockGoalController::Examine(const Block &block, int32_t points) {
    // A hidden counter still holds the block of an earlier order, so a match alone isn't enough.
    if (!IsActiveAndEnabled() || !Matches(block))
        return;
    // Lets onComplete fire once per order although count may jump past amount. With amount 3 and
    // count 2, a block worth 2 gives 4 and raises the event; the next block finds the counter
    // closed and only adds to count.
    const bool wasOpen = count < amount;
    count += points;
    if (wasOpen && count >= amount)
        onComplete.Invoke();
}

void BlockGoalController::VisualRefresh() {
    // Nothing waits to be shown, for instance when a picture arrives after Initialize has reset
    // both counts. This also keeps the shown count from overtaking the real one.
    if (count == lastSeenCount)
        return;
    // One call moves the display by a single step, however far count is ahead. Listeners get the
    // new value even if there is no effect to play.
    onChanged.Invoke(++lastSeenCount);
    if (!goalEffectParent || !goalEffect)
        return;
    if (!goalEffectPool)
        goalEffectPool.emplace(goalEffect, PoolSettings());
    GoalEffect &effect = goalEffectPool->Get();
    // The callback carries the effect itself, because several can play at once and each has to go
    // back to the pool on its own.
    effect.Initialize(BlockSprite(),
                      Action(this, [this, taken = Ref<GoalEffect>(&effect)] { OnEffectCompleted(taken); }));
    Transform &place = *effect.GetTransform();
    // The local position and scale are relative to the parent, so they are set after it. They also
    // wipe out what an earlier use left behind.
    place.SetParent(goalEffectParent.Get(), false);
    place.SetLocalPosition({});
    place.SetLocalScale(Vector3::One);
}

void BlockGoalController::OnEffectCompleted(const Ref<GoalEffect> &effect) {
    // The pool needs no check: this callback is only handed out after VisualRefresh has created
    // it.
    if (effect)
        goalEffectPool->Release(*effect);
    for (const Ref<ParticleSystem> &particles : goalParticles) {
        if (particles)
            particles->Play();
    }
}

// --- One card ---

void OrderController::InitialSetup(BoardSimulator &board, const std::vector<BoardState::Goal> &goals,
                                   int32_t minBlockGoals, int32_t maxBlockGoals, int32_t blockPoints, bool isBig) {
    simulator = &board;
    selectedBlockPoints = blockPoints;
    Big = isBig;
    Norvex::Randomizer &randomizer = board.Randomizer();
    // The upper bound of CreateInt is exclusive, hence the + 1: limits of 1 and 3 give one, two or
    // three goals. A big order has a single goal.
    NumBlockGoals = remainingBlockGoals = isBig ? 1 : randomizer.CreateInt(minBlockGoals, maxBlockGoals + 1);
    // Built anew for every order, because RandomIndex takes out the kinds it deals. Big orders
    // have their own weights.
    goalIndices.emplace(randomizer);
    for (size_t i = 0; i < goals.size(); ++i) {
        if (const int32_t weight = isBig ? goals[i].bigOrderWeight : goals[i].weight; weight > 0)
            goalIndices->Add(i, weight);
    }
    for (size_t i = 0; i < goalControllers.size(); ++i) {
        if (int32_t(i) >= NumBlockGoals) {
            // Switching off the spare counters is what makes Examine ignore them.
            goalControllers[i]->Host()->SetActive(false);
            continue;
        }
        const BoardState::Goal &goal = goals.at(isBig ? MostGoalsOnBoard(goals) : RandomIndex());
        goalControllers[i]->Initialize(goal.blockDefinition, goal.traitFilter, goal.sprite,
                                       isBig ? randomizer.CreateInt(goal.bigGoalMin, goal.bigGoalMax + 1)
                                             : randomizer.CreateInt(goal.goalMin, goal.goalMax + 1));
    }
}

// Returns the index of a random goal that this order doesn't have yet.
size_t OrderController::RandomIndex() {
    const std::optional<size_t> index = goalIndices->Next();
    // The list runs empty when, say, an order wants three goals but only two kinds have a positive
    // weight.
    if (!index)
        throw InvalidOperationError("There are fewer kinds to order than an order has goals");
    goalIndices->Remove(*index);
    return *index;
}

// Counts the blocks on the board for each kind in one pass and returns the most frequent. A block
// counts only for the first goal it fits, even if later ones fit too. If no block fits a goal, the
// weighted draw decides.
size_t OrderController::MostGoalsOnBoard(const std::vector<BoardState::Goal> &goals) {
    std::vector<int32_t> goalsOnBoard(goals.size());
    std::optional<size_t> most;
    for (const Block &block : simulator->Blocks()) {
        const auto goal = std::ranges::find_if(goals, [&](const BoardState::Goal &candidate) {
            return candidate.bigOrderWeight > 0 && candidate.blockDefinition == block.Definition() &&
                   candidate.traitFilter.DidPass(block);
        });
        if (goal == goals.end())
            continue;
        const size_t index = size_t(goal - goals.begin());
        ++goalsOnBoard[index];
        // A tie stays with the kind that got there first: for blocks A, B, B, A leads with 1, B
        // draws level without taking over, and then wins with 2.
        if (!most || goalsOnBoard[index] > goalsOnBoard[*most])
            most = index;
    }
    return most ? *most : RandomIndex();
}

void OrderController::OnBreak(const Block &block) {
    // lastTriangle stays until the next match, so OnMatchedTriangleVertices has to run before the
    // blocks of that match break.
    const int32_t points = std::ranges::count(lastTriangle, block) > 0 ? selectedBlockPoints : 1;
    for (const Ref<BlockGoalController> &controller : goalControllers)
        controller->Examine(block, points);
}

void OrderController::OnGoalComplete() {
    // Relies on each counter reporting once per order, as Examine does; an extra report would
    // complete the card too early.
    if (--remainingBlockGoals == 0)
        orderComplete.Invoke(this);
}

// --- All cards ---

void OrderCounter::InitialSetup(int32_t goal) {
    count = goal;
    updateCount.Invoke(count);
}

void OrderCounter::OnOrderComplete(int32_t score) {
    // The count may drop below zero: with 3 points missing, an order worth 8 leaves -5, and
    // updateCount gets that value before win is raised.
    count -= score;
    updateCount.Invoke(count);
    if (count < 1)
        win.Invoke();
}

void BlockOrdersController::InitialSetup(int32_t goalCount, const BoardState::OrdersConfig &newConfig,
                                         const std::vector<BoardState::Goal> &newGoals) {
    bigOrdersSpawned = 0;
    activeBigOrder = nullptr;
    activeOrders.clear();
    config = newConfig;
    goals = newGoals;
    orderCounter->InitialSetup(goalCount);
    // With all cards off, OnOrderTimerExpired can later recognise the free ones by their inactive
    // state.
    for (const Ref<OrderController> &order : orderControllers)
        order->Host()->SetActive(false);
    SetupOrder(0);
}

void BlockOrdersController::Tick(const PuzzleGame::Tick &tick) {
    orderTimer.Tick(tick);
    bigOrderTimer.Tick(tick);
}

int32_t BlockOrdersController::NextOrderTime() {
    // The seconds become milliseconds before the draw, so pauses aren't limited to whole seconds:
    // 3 and 6 give 3000 to 5999.
    return Simulator().Randomizer().CreateInt(config.minSpawnTimeS * 1000, config.maxSpawnTimeS * 1000);
}

bool BlockOrdersController::CanSpawnBigOrder() {
    // The pause timer only matters once a big order has been dealt, so the first one of a level
    // needn't wait for it.
    const bool isTooEarly = bigOrdersSpawned > 0 && !bigOrderTimer.IsExpired;
    // The random number comes last and is drawn only if all other conditions hold, so reordering
    // them would change the sequence that later draws get. With 10 percent, the values 0 to 9 out
    // of 0 to 99 succeed.
    return !isTooEarly && bigOrdersSpawned < config.bigLimit && !activeBigOrder &&
           Simulator().Randomizer().CreateInt(0, 100) < config.bigSpawnPercent;
}

void BlockOrdersController::SetupOrder(size_t index) {
    OrderController &order = *orderControllers[index];
    // Keeps the cards' sibling order the same as activeOrders, with the newest at the end.
    order.GetTransform()->SetAsLastSibling();
    order.Host()->SetActive(true);
    const bool isBig = CanSpawnBigOrder();
    order.InitialSetup(Simulator(), goals, config.minSubGoals, config.maxSubGoals, config.selectedBlockPoints, isBig);
    if (isBig) {
        activeBigOrder = &order;
        ++bigOrdersSpawned;
    }
    activeOrders.push_back(&order);
    // Each new card starts the wait for the next. When the last free card is dealt the timer stays
    // stopped, and OnOrderComplete starts it again.
    if (activeOrders.size() < orderControllers.size())
        orderTimer.Start(NextOrderTime());
}

void BlockOrdersController::OnOrderTimerExpired() {
    const auto free = std::ranges::find_if(
        orderControllers, [](const Ref<OrderController> &order) { return !order->IsActiveAndEnabled(); });
    if (free != orderControllers.end())
        SetupOrder(size_t(free - orderControllers.begin()));
}

void BlockOrdersController::OnOrderComplete(const Ref<OrderController> &order) {
    const auto served = std::ranges::find(activeOrders, order);
    if (served == activeOrders.end())
        return;
    // The pause between big orders runs from the moment this one is served, not from when it was
    // dealt.
    if (order == activeBigOrder) {
        activeBigOrder = nullptr;
        bigOrderTimer.Start(config.minBigSpawnTimeS * 1000);
    }
    // The place has to be taken before the erase, which moves all younger orders up by one.
    const size_t position = size_t(served - activeOrders.begin());
    const int32_t forEach = position < config.positionalScores.size() ? config.positionalScores[position] : 0;
    activeOrders.erase(served);
    order->Host()->SetActive(false);
    // Scored before SetupOrder below, which may reuse this very card and overwrite NumBlockGoals
    // and Big. With the default values, the second oldest order with two goals gives 4 * 2 = 8,
    // and a big one in first place 5 * 1 * 3 = 15.
    orderCounter->OnOrderComplete(forEach * order->NumBlockGoals * (order->Big ? config.bigScoreMultiplier : 1));
    // The player is never left without a card: an empty table gets one at once. Otherwise the
    // timer is started only if it had stopped, as a restart would prolong a wait that is already
    // running.
    if (activeOrders.empty())
        SetupOrder(0);
    else if (orderTimer.IsExpired)
        orderTimer.Start(NextOrderTime());
}

}
