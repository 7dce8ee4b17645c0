/*
 * Checks what goal views and the total progress bar show while goals are being reached. The
 * fixture loads a goal template and then a set with two copies of it; tests give a view its count
 * and lower it with Consume, either directly or by a flight that counts on arrival. Completed
 * consumptions are written to the base fixture's log through onConsumeComplete. For the total, hit
 * counters and goals have to be in the rules before Start, as it is taken from the simulator.
 */
#include "MatchGame/PresentedBoard.h"

#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Simulator/BlockGoalHitCounter.h"

using namespace MatchGame;
using testing::ElementsAre;

namespace {

struct GoalViewsTest : PresentedBoardTest {
    GoalViewsTest() {
        Load<BlockGoalView>("Goal", R"({"type": "Template", "object": {
            "components": {"BlockGoalView": {"countText": "Count", "checkImage": "Done", "dooberDestination": "Place",
                                             "tweener": "Flights"}},
            "children": [
                {"name": "Count", "components": {"Canvas": {"mode": "World"}, "Label": {}}},
                {"name": "Done"},
                {"name": "Place"},
                {"name": "Flights", "components": {"PlaneTweener": {"tweenPrototype": {"duration": 0.5}}}}]}})");
        goals = Instantiate(Load<BlockGoalViewSet>("Goals", R"({"type": "Template", "object": {
            "components": {"BlockGoalViewSet": {"goalViews": ["First", "Second"]}},
            "children": [{"name": "First", "template": "Goal", "position": [3, 4, 0]},
                         {"name": "Second", "template": "Goal"}]}})"));
        piece = SceneObject::New("Piece")->AddComponent<Norvex::View>();
        goals->onConsumeComplete.Add([this] { log.push_back("consumed at " + Seconds()); });
    }

    // What the player sees: the number, "done" for the check mark, or nothing.
    std::string Shown(int32_t index) const {
        const Transform &goal = *goals->TryGetBlockGoalView(index)->GetTransform();
        // The check mark is looked at first and wins over the number. An inactive label counts as
        // nothing, whatever its text.
        if (goal.Find("Done")->Host()->IsActiveInHierarchy())
            return "done";
        const SceneObject *count = goal.Find("Count")->Host();
        return count->IsActiveInHierarchy() ? count->GetComponent<Label>()->Text() : "";
    }

    BlockGoalViewSet *goals;
    Norvex::View *piece;
};

TEST_F(GoalViewsTest, CountDownToAMark) {
    GoalView &goal = *goals->TryGetBlockGoalView(1);
    std::vector<std::string> shown;
    // Consume runs after each note: 3, 2 and 1 are numbers, 0 is the mark, and one more Consume
    // empties the view.
    for (goal.SetCount(3); shown.size() < 5; goal.Consume())
        shown.push_back(Shown(1));
    EXPECT_THAT(shown, ElementsAre("3", "2", "1", "done", ""));
    goal.SetCount(0);
    goal.SetEnableCheckmark(false);
    EXPECT_EQ(Shown(1), "0");
}

TEST_F(GoalViewsTest, PiecesCountWhenTheyArrive) {
    goals->TryGetBlockGoalView(0)->SetCount(5);
    goals->Consume(0, piece, {1, 1}, 2, false, false);
    // Half of the 0.5 s flight. The count drops from 5 to 3 in one go once 0.55 s are over.
    StepSeconds(0.25);
    TakeErrors(); // There are no fonts in this folder.
    EXPECT_EQ(Shown(0), "5");
    EXPECT_TRUE(goals->IsConsuming());
    StepSeconds(0.3);
    EXPECT_EQ(Shown(0), "3");
    EXPECT_FALSE(goals->IsConsuming());
    EXPECT_EQ(TakeLog().size(), 1u) << "Those that fly together are told of once";

    // With no piece and the last flag set, the count falls from 3 to 1 within the call. The log
    // was emptied before, so both entries come from this call.
    goals->Consume(0, nullptr, {}, 2, false, true);
    EXPECT_EQ(Shown(0), "1");
    EXPECT_EQ(TakeLog().size(), 2u);
    goals->Consume(7, piece, {}, 1, false, false);
    EXPECT_FALSE(goals->IsConsuming()) << "There is no such goal";
}

TEST_F(GoalViewsTest, ManyGoalsHaveSmallerViews) {
    auto *order = Instantiate(Load<BlockGoalViewMultiSet>("Order", R"({"type": "Template", "object": {
        "components": {"BlockGoalViewMultiSet": {"goalViews": ["Large"], "extendedGoalViews": ["Small 1", "Small 2"]}},
        "children": [{"name": "Large", "template": "Goal", "active": false},
                     {"name": "Small 1", "template": "Goal", "active": false},
                     {"name": "Small 2", "template": "Goal", "active": false}]}})"));
    const auto shownFor = [&](int count) {
        BlockGoalSet goals;
        for (int i = 0; i < count; i++)
            goals.Goals().emplace_back(nullptr, 5);
        // Without this, views of the previous size could stay active, as the last call goes back
        // from two goals to one.
        order->Reset();
        order->ShowGoals(goals);
        std::string shown;
        for (const Transform *goal : order->GetTransform()->Children())
            shown += goal->Host()->IsActiveSelf() ? goal->Name() + ". " : "";
        return shown;
    };
    // One goal fits the single view in goalViews; two need the extended views, which then replace
    // the large one.
    EXPECT_EQ(shownFor(1), "Large. ");
    EXPECT_EQ(shownFor(2), "Small 1. Small 2. ");
    EXPECT_EQ(shownFor(1), "Large. ");
}

TEST_F(GoalViewsTest, TheBarIsFullOnlyAtTheEnd) {
    auto *bar = Instantiate(Load<BlockGoalProgressBar>("Bar", R"({"type": "Template", "object": {
        "components": {"BlockGoalProgressBar": {"progressText": "Text"}},
        "children": [{"name": "Text", "components": {"Label": {}}}]}})"));
    bar->SetGoal(200);
    // 1 of 200 is 0.5% and shows as 1%, while 199 is 99.5% and shows as 99%, since 100% is kept
    // for the end.
    for (const auto &[progress, text] : {std::pair(0, "0%"), {1, "1%"}, {199, "99%"}, {200, "100%"}}) {
        bar->SetProgress(progress);
        EXPECT_EQ(bar->GetComponentInChildren<Label>()->Text(), text);
    }
}

TEST_F(GoalViewsTest, TheBarFollowsTheHitsThatAreLeft) {
    auto *total = Instantiate(Load<BlockGoalViewSet>("Total", R"({"type": "Template", "object": {
        "components": {"BlockGoalViewSet": {"progressBar": "."}, "BlockGoalProgressBar": {"progressText": "Text"}},
        "children": [{"name": "Text", "components": {"Label": {}}}]}})"));
    auto &counters = test.Make<BlockGoalHitCounter>("Counters");
    counters.blockHitCounterList = {{&test.piece, &test.Make<BoardHitCounter>("Blocks")}};
    test.rules.blockGoalHitCounter = &counters;
    test.AddGoal('R', 2);
    // Removes the block once: the second application finds the cell empty and reports no change,
    // which ends the turn.
    test.AddRule("Clears", [](Simulator &simulator, Queue &) {
        BoardModel &board = simulator.Board();
        const bool isThere = board.GetBlockModel({0, 0, 0});
        board.SetBlockModel({0, 0, 0}, nullptr);
        return isThere;
    });
    Start({"RRRR"});
    total->InitializeTotalGoal(*test.simulator);
    test.simulator->Resolve("Clears");
    // One of the four blocks is gone, 1 / 4 = 25%. Measured against the goal of 2 it would be 50%.
    EXPECT_EQ(total->GetComponentInChildren<Label>()->Text(), "25%");
    total->Reset();
}

}
