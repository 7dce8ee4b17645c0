/*
 * Serves orders against a counter that runs down to a win. Two cards with one goal each are wired
 * so that a finished goal tells its card, and a finished card tells the orders, which know the
 * counter. The fixture records the counter's events in counts and wins. Begin has to come first,
 * since it loads the blocks that Serve reports as broken and sets up the orders.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/BoxSmash/Orders.h"

namespace PuzzleGame::BoxSmash {

struct OrdersTest : BoardTest {
    OrdersTest() {
        std::vector<Ref<OrderController>> cards;
        for (const char *name : {"First", "Second"}) {
            auto &card = *SceneObject::New(name)->AddComponent<OrderController>();
            auto &goal = *SceneObject::New("Goal", card.GetTransform())->AddComponent<BlockGoalController>();
            Set(card, "goalControllers", std::vector<Ref<BlockGoalController>>{&goal});
            goal.onComplete.Action.Add(Delegate(&card, &OrderController::OnGoalComplete));
            card.orderComplete.Action.Add(Delegate(&orders, &BlockOrdersController::OnOrderComplete));
            cards.push_back(&card);
        }
        Set(orders, "orderControllers", cards);
        Set(orders, "orderCounter", Ref<OrderCounter>(&counter));
        counter.updateCount.Action.Add([this](int32_t count) { counts.push_back(count); });
        counter.win.Action.Add([this] { ++wins; });
    }

    void Begin(const BoardState::OrdersConfig &config, int32_t goal) {
        Load({"RGBY"});
        std::vector<BoardState::Goal> goals;
        // Colours 0 to 3 are R, G, B and Y, so the block in column x fits the goal with colour x.
        for (int32_t color = 0; color < 4; ++color) {
            BoardState::Goal &kind = goals.emplace_back();
            kind.blockDefinition = &pastry;
            kind.traitFilter.pairs.push_back({&Trait("color"), color});
            kind.goalMax = 5;
        }
        orders.InitialSetup(goal, config, goals);
    }
    // Breaks whatever the card asks for.
    void Serve(size_t index) {
        // A Ref of its own keeps the loop on this card even if completing it changes the active
        // orders.
        const Ref<OrderController> card = orders.ActiveOrders().at(index);
        const size_t served = counts.size();
        const auto *goal = card->GetComponentInChildren<BlockGoalController>();
        // Ends as soon as the counter reports a new count. Up to five breaks per block match the
        // goalMax of 5.
        for (int32_t x = 0; x < 4; ++x) {
            for (int i = 0; i < 5 && goal->Matches(At(x, 0)) && counts.size() == served; ++i)
                card->OnBreak(At(x, 0));
        }
    }
    // Brings the next order at once, as if its timer had expired.
    void WaitForOrder() { orders.OnOrderTimerExpired(); }

    BlockOrdersController &orders = Add<BlockOrdersController>();
    OrderCounter &counter = *SceneObject::New("Counter")->AddComponent<OrderCounter>();
    std::vector<int32_t> counts;
    int wins = 0;
};

TEST_F(OrdersTest, OldOrdersAreWorthMore) {
    Begin({.bigSpawnPercent = 0}, 12);
    WaitForOrder();
    Serve(1);
    WaitForOrder();
    Serve(1);
    EXPECT_EQ(wins, 0);
    Serve(0);
    // 12 is the count before anything is served. The two later orders take off 4 each. The one
    // that waited from the start takes off 5, and 4 - 5 = -1 shows that the count may pass below
    // zero.
    EXPECT_THAT(counts, testing::ElementsAre(12, 8, 4, -1));
    EXPECT_EQ(wins, 1);
    EXPECT_EQ(orders.ActiveOrders().size(), 1u) << "one always waits";
}

TEST_F(OrdersTest, BigOrdersPayMoreAndComeOneAtATime) {
    Begin({.bigSpawnPercent = 100}, 100);
    EXPECT_TRUE(orders.ActiveOrders()[0]->Big);
    WaitForOrder();
    // Even at 100 percent, no second big order comes while the first is open.
    EXPECT_FALSE(orders.ActiveOrders()[1]->Big);
    orders.OnOrderComplete(Ref<OrderController>(orders.ActiveOrders()[0]));
    // The big order takes 15 off the 100.
    EXPECT_EQ(counts.back(), 85);
    WaitForOrder();
    EXPECT_FALSE(orders.ActiveOrders()[1]->Big) << "too soon";
}

}
