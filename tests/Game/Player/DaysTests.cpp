/*
 * Checks the records that the game keeps for each day (coins, wins, videos, purchases) and the
 * averages and goals drawn from them. The tests fill several days, by moving the clock or by
 * naming the day, and then read the result. The averages leave out today, so a day must pass
 * before its numbers show. The last test is about an advert's record instead.
 */
#include "Game/Configuration/ValuesPerDayTrackerConfig.h"
#include "Game/Events/AdEvents.h"
#include "Game/Player/Days/CountPerDayRecord.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Stats.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/LastHeardTime.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

struct DaysTest : PlayerTest {
    void DaysLater(int days) { clock.Advance(TimeSpan::FromDays(days)); }
    // Wins the same level each time. The wins per day count every win, but the tunings' average
    // counts the level once.
    void WinTimes(int count) {
        while (count-- > 0)
            Win(1, 1, 100);
    }
    const Norvex::ServiceRef<StateSegmentationManager> segments{};
};

TEST_F(DaysTest, CoinsAreAveragedOverTheDaysOfPlayHoweverLongAgo) {
    ICurrency &coins = *Get<Inventory>().GetCurrency("Coins");
    coins.SetQuantity(100);
    // 500 is more than the balance, so nothing is spent. The 30 then leave 70 coins.
    coins.Consume(500);
    coins.Consume(30);
    EXPECT_EQ(Get<CoinSpendHistory>().TodayCount(), 30);
    EXPECT_EQ(segments->TotalCoinsSpentD7.Value(), 0) << "today isn't over";
    DaysLater(20);
    coins.Consume(20);
    DaysLater(1);
    // The 30 coins spent 21 days ago still count, 30 + 20 = 50, and the balances 70 and 50 average
    // 60. Only ActiveDaysD7 goes by the calendar.
    EXPECT_THAT((std::vector{segments->TotalCoinsSpentD7.Value(), segments->ActiveDaysD7.Value()}), ElementsAre(50, 1));
    EXPECT_FLOAT_EQ(segments->AverageCoinBalanceD7.Value(), 60);

    for (int day = 0; day < 40; day++) {
        DaysLater(1);
        Lose(1);
    }
    EXPECT_EQ(segments->CoinBalanceToday.Value(), 50) << "as on the days before";
    // More days were played and asked for than the 29 that come back, as older ones are dropped.
    EXPECT_EQ(Get<CoinSpendHistory>().GetDataFromPreviousDays(100).days, 29);
}

TEST_F(DaysTest, WinsAndVideosAreAveragedOverTheLastWeek) {
    const auto averages = [&] {
        return std::vector{segments->AverageD7WinCount.Value(), segments->AverageD7AdsViews.Value()};
    };
    WinTimes(3);
    Services::Event()->Dispatch<AdRewardedEvent>();
    Services::Event()->Dispatch<AdRewardedEvent>();
    EXPECT_THAT(averages(), ElementsAre(0, -1));
    DaysLater(2);
    Lose(1);
    DaysLater(5);
    Restart();
    // The first day had 3 wins and 2 videos, the second only a loss: 3 / 2 = 1.5, but 2 / 1 = 2. A
    // day later the first one leaves the week, and -1 stands for no videos.
    EXPECT_THAT(averages(), ElementsAre(1.5f, 2)) << "a day without a win counts, one without a video doesn't";
    DaysLater(1);
    EXPECT_THAT(averages(), ElementsAre(0, -1));
}

TEST_F(DaysTest, AGoalIsSizedByTheWinsOfTheDaysBefore) {
    WinsPerDayTrackerConfig &config = *Services::Config()->Get<WinsPerDayTrackerConfig>();
    config.enabled = true;
    config.trackNumberOfDays = 4;
    const auto tracker = std::make_shared<WinsPerDayTracker>();
    EXPECT_EQ(tracker->GetTargetWin(1), 12) << "what is assumed of a new player";
    for (const int wins : {9, 2, 4, 6, 1}) {
        DaysLater(3);
        WinTimes(wins);
    }
    // Four days of play are kept, so the 9 is gone, and today's 1 is left out. The mean is 4, and
    // 4 * 1.6 = 6.4 is rounded up to 7.
    EXPECT_THAT(Get<WinsPerDay>().GetValuesOnDays(), testing::UnorderedElementsAre(2, 4, 6));
    EXPECT_EQ(tracker->GetTargetWin(1.6f), 7);
}

TEST_F(DaysTest, TheTuningsAverageLeavesOutTodayAndForgetsOlderDays) {
    const AverageWinsData wins = Get<PlayStats>().AverageWinsData();
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    for (const auto &[daysAgo, count] : {std::pair(30, 50), {7, 2}, {1, 1}, {1, 4}, {0, 9}})
        wins.AddWins(now - daysAgo * 86400, count);
    wins.Set("foreign", 1);
    // Entries for the same day add up: (2 + 1 + 4) / 2 days = 3.5.
    EXPECT_FLOAT_EQ(wins.GetAverageWinsFromLastDays(7), 3.5f);
    EXPECT_EQ(wins.StateData().Count(), 3u);
}

TEST_F(DaysTest, AClockThatIsAheadDeletesNothing) {
    WinTimes(3);
    Get<PricePointHistory>().TrackPurchase(4.99f);
    const int64_t now = clock.UnixMilliseconds();
    LastHeardTime::Restore(now);
    DaysLater(40);
    Lose(1);
    Get<PricePointHistory>().TrimHistoryAndUpdateCachedValue();
    // By this clock the wins are too old to count. They must stay stored all the same, because
    // they count again once the server's time is heard.
    EXPECT_EQ(Get<PlayStats>().AverageWinsData().GetAverageWinsFromLastDays(7), 0);
    const int32_t today = DayCounts::Today();
    EXPECT_TRUE(Get<WinsPerDayComponent>().Contains(today - 40));

    ServersTime::Hear(DateTime::FromUnixMilliseconds(now).AddDays(1));
    EXPECT_EQ(Get<PricePointHistory>().TotalCentValue(), 499);
    EXPECT_EQ(Get<PlayStats>().AverageWinsData().GetAverageWinsFromLastDays(7), 1) << "new levels alone count";
    Lose(1);
    EXPECT_FALSE(Get<WinsPerDayComponent>().Contains(today)) << "a day that hasn't come";
    EXPECT_EQ(segments->AverageD7WinCount.Value(), 3);
}

TEST_F(DaysTest, VideosOfTheDaysSinceTheLastLevelAreDropped) {
    const AdsPerDayComponent &videos = Get<AdsPerDayComponent>();
    const int32_t today = videos.CurrentDayNumber();
    videos.MarkDayAsActive(today - 4);
    for (const int daysAgo : {4, 3, 1, 0})
        videos.IncrementAdCount(today - daysAgo);
    videos.AdsDict().Set("abc", 1);
    videos.CleanupOldEntries();
    EXPECT_THAT(StoredKeysOf(videos.AdsDict()), testing::UnorderedElementsAre(ToText(today - 4), ToText(today)));
}

TEST_F(DaysTest, AnAdvertThatWasOnTheScreenIsStillThereAfterARestart) {
    Get<Stats>().AdTracking().RecordAdDisplay("unit", {.AdNetwork = "network", .SequenceStepIndex = 1});
    Player().ApplyChanges();
    Restart();
    const AdTrackingState tracking = Get<Stats>().AdTracking();
    const auto ad = tracking.GetAdData("unit");
    ASSERT_TRUE(ad);
    EXPECT_EQ(ad->AdNetwork, "network");
    EXPECT_EQ(ad->SequenceStepIndex, 1);
    EXPECT_TRUE(ad->DisplayTimestamp);
    tracking.Clear("unit");
    EXPECT_FALSE(tracking.HasPendingAd());
}

}
}
