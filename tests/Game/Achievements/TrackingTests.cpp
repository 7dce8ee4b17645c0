/*
 * Checks what two trackings make of the progress they are given. The bakery's tracking turns a
 * table of strings into an AchievementUpdateEvent, which the test catches from the event service.
 * The rainbow run's tracking is asked directly for its rate and its id, after Facts has set the
 * scores it compares.
 */
#include "Game/Achievements/ZededaBakeryTracking.h"
#include "Game/RainbowRun/FakeRunTracker.h"

#include "Engine/EngineFixture.h"
#include "Foundation/Asset.h"

namespace Tarrowby {
namespace {

struct AchievementTrackingTest : Norvex::EngineTest {};

TEST_F(AchievementTrackingTest, ReportsCustomersAndRecipesOfABakery) {
    struct Heard : Target {
        Heard() { Norvex::Services::Event()->AddEventHandler<AchievementUpdateEvent>(this, &Heard::OnUpdate); }
        // Keeps a copy, so the fields can still be compared when the dispatch is over.
        void OnUpdate(AchievementUpdateEvent &event) { last = event; }
        AchievementUpdateEvent last;
    } heard;
    FakeAchievement bakery;
    bakery.theId = "bakery";
    const auto tracking = CreateAsset<ZededaBakeryTracking>();
    // The two rates tell rounding to even from rounding up: 3 of 8 is 37.5 and gives 38, 5 of 8 is
    // 62.5 and gives 62.
    for (const auto &[current, rate] : {std::pair("3", 38), std::pair("5", 62)}) {
        // The tracking takes the keys it understands out of the caller's table and leaves the rest
        // as the event's data, so each round needs a new table.
        ZededaBakeryTracking::TrackingData data{{"customerId", "otter"},
                                                {"queueId", "2"},
                                                {"taskRequiredQuantity", "8"},
                                                {"taskCurrentQuantity", current},
                                                {"customerType", "early riser"}};
        tracking->TrackCustomerProgress(bakery, data);
        EXPECT_EQ(heard.last.CompletionRate, rate) << "Halves go to the even number";
        EXPECT_EQ(heard.last.EventId + *heard.last.TaskId + *heard.last.SubEventId, "bakeryotter2");
        EXPECT_THAT(heard.last.Data, testing::ElementsAre(testing::Pair("customerType", "early riser")));
        EXPECT_EQ(data, heard.last.Data);
    }
    ZededaBakeryTracking::TrackingData recipe{
        {"recipeProgress", "rye"}, {"queueId", "1"}, {"taskCurrentQuantity", "4"}, {"ts", "9"}};
    tracking->TrackRecipeProgress(bakery, recipe);
    EXPECT_EQ(heard.last.TaskId, "rye");
    EXPECT_EQ(heard.last.TaskCurrentQuantity, 4);
    EXPECT_FALSE(heard.last.TaskRequiredQuantity || heard.last.CompletionRate);
}

TEST_F(AchievementTrackingTest, ComparesARainbowRunWithTheBest) {
    const auto tracking = Type::Find("Tarrowby.RainbowRunTrackerTracking")->Create<BaseAchievementTracking>();
    FakeRunTracker run;
    // This rate is cut off, not rounded: 2 of 3 gives 66. A score above the best, 4 of 3, stays at
    // 100.
    for (const auto &[facts, rate, id] : {std::tuple("WeeksForHighScore=4", 100, "4_Weeks"),
                                          std::tuple("CurrentHighScore=3 CurrentScore=2", 66, "AllTime"),
                                          std::tuple("CurrentHighScore=3 CurrentScore=4", 100, "AllTime")}) {
        Facts::Are(facts);
        EXPECT_EQ(tracking->GetCompletionRate(run), rate) << facts;
        EXPECT_EQ(tracking->GetSubEventId(run), id) << facts;
    }
}

}
}
