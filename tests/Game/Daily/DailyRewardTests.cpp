/*
 * Plays days of the daily reward on a real service, while the tests set the server time, the
 * configuration and the player's calendar. Configure and SetTime prepare the surroundings, Restart
 * makes a service that finds them, and Claim measures a reward in coins. The calendar and the
 * coins belong to the player, so they outlive a Restart and have to be set again where a test
 * plays more than one round. Missed and bought back days, moving resets, the daily double, its
 * popup and Junior's texts are covered.
 */
#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Daily/DailyDoublePurchasePopup.h"
#include "Game/Daily/DailyRewardJuniorExpression.h"
#include "Game/Daily/DailyRewardService.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/QuestTrackingEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/DailyRecords.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/servertime/DefaultServerTime.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// Midnight UTC of a day in summer time, which matters for the test that adjusts the reset in New
// York.
const DateTime monday(2024, 7, 1, DateTimeKind::Utc);

struct DailyRewardTest : GameTest {
    DailyRewardTest() {
        Player().SetUnlockedLevel(20);
        Configure(14, "10:00");
    }

    // Each day brings as many coins as its number says.
    static void Configure(int32_t days, const std::string &reset, bool followsSummerTime = false) {
        // Since day 3 brings 3 coins, the coins a claim brings tell which day of the sequence was
        // claimed.
        Dictionary rewards;
        for (int32_t day = 1; day <= days; ++day)
            rewards.Set(ToText(day), Dictionary{{"rewards", List{Dictionary{{"type", "Coins"}, {"amount", day}}}}});
        Services::Config()->Get<DailyRewardConfig>()->FromObject(
            Dictionary{{"enabled", true},
                       {"dailyRewardSequence", Dictionary{{"rewardsByDay", rewards}}},
                       {"dailyDoubleRewardInfo", Dictionary()},
                       {"resetTimeUTC", reset},
                       {"dayLightSavingAdjustment", followsSummerTime}});
    }
    // Has the backend tell this time.
    static void SetTime(const DateTime &time) {
        // The time goes in as a server response with milliseconds in "ts". The cast throws if the
        // client has another kind of server time.
        auto &server = dynamic_cast<gs::servertime::DefaultServerTime &>(Services::Client()->ServerTime());
        server.OobProcessResponse(Dictionary{{"ts", time.UnixMilliseconds()}});
    }
    int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity(); }
    void SetCoins(int32_t count) {
        Player().GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->SetQuantity(count);
    }
    const BiscaneCalendarUserData &Calendar() { return *Player().GetComponent<BiscaneCalendarUserData>(); }
    // Claims the reward, and returns how many coins it brought.
    int32_t Claim(IDailyRewardService &reward) {
        // The difference is taken, so the balance before doesn't matter and a refused claim gives
        // 0.
        const int32_t before = Coins();
        reward.ClaimReward();
        return Coins() - before;
    }
    // Replaces the service by a new one, as a restart of the game does.
    IDailyRewardService &Restart() {
        // The local pointer ends with this method, so the returned reference relies on the
        // container to hold the service. After another Restart, a reference from an earlier one
        // should no longer be used.
        const auto service = std::make_shared<DailyRewardService>();
        Services::Container().BindInstance<IDailyRewardService>(service);
        return *service;
    }
};

TEST_F(DailyRewardTest, DaysAreClaimedFromResetToResetAndAMissedOneIsKeptOrEnded) {
    for (const bool keeps : {true, false}) {
        SCOPED_TRACE(keeps);
        // Both rounds have the same player, so the streak and the free continue used up by the
        // first round are put back before the second.
        Calendar().SetConsecutiveRewardCount(0);
        Calendar().SetHasFreeContinue(true);
        // 09:00 still belongs to the period that began on Sunday at 10:00. That is why a second
        // claim brings nothing now, but one at 10:00 brings day 2, only an hour after the first.
        SetTime(monday.AddHours(9));
        IDailyRewardService &reward = Restart();
        EXPECT_EQ(Claim(reward), 1);
        EXPECT_EQ(Claim(reward), 0);
        SetTime(monday.AddHours(10));
        EXPECT_EQ(Claim(reward), 2);
        const auto toShow = ServiceRef<Norvex::IRewardFlowManager>()->GetRewards({&reward.RewardSource()});
        EXPECT_EQ(toShow.size(), 1) << "only what is new";

        // Wednesday, 09:59:50. The claim on Monday at 10:00 opened the next one for Tuesday at
        // 10:00, and that lasts until Wednesday at 10:00, so ten seconds before the end nothing is
        // missed yet.
        SetTime(monday.AddDays(2).AddSeconds(9 * 3600 + 3590));
        EXPECT_TRUE(reward.CanClaimReward());
        SetTime(monday.AddDays(2).AddHours(10));
        EXPECT_TRUE(reward.HasMissedADay());
        // A missed day blocks claiming until the player decides: continuing leads on to day 3 with
        // 3 coins, ending starts again at day 1 with 1 coin.
        EXPECT_EQ(Claim(reward), 0);
        keeps ? reward.ContinueStreak() : reward.EndStreak();
        EXPECT_EQ(Claim(reward), keeps ? 3 : 1);
        EXPECT_EQ(reward.CurrentStreak(), keeps ? 3 : 1);
        EXPECT_TRUE(reward.DidRewardForCurrentPeriod());
    }
}

TEST_F(DailyRewardTest, ADayBeginsAtTheResetAndAnHourEarlierInSummer) {
    clock.SetZone(*TimeZone::Find("America/New_York"));
    struct Case {
        std::string reset;
        bool followsSummerTime;
        DateTime now, begins;
    };
    // New York has standard time on this day, so the same reset of 00:00 isn't moved here.
    const DateTime winter(2024, 1, 10, DateTimeKind::Utc);
    // The period that contains now is expected. At 09:59:50 (35990 seconds) it began on Sunday at
    // 10:00, 14 hours before Monday, and at 10:00 sharp a new one begins. With the summer
    // adjustment a reset of 00:00 moves to 23:00 UTC of the day before, thus Monday less one hour.
    for (const auto &[reset, followsSummerTime, now, begins] :
         {Case{"10:00", false, monday.AddSeconds(35990), monday.AddHours(-14)},
          Case{"10:00", false, monday.AddHours(10), monday.AddHours(10)},
          Case{"00:00", true, monday.AddHours(5), monday.AddHours(-1)},
          Case{"00:00", true, winter.AddHours(5), winter}}) {
        SCOPED_TRACE(reset + " " + ToText(now));
        // The configuration and the time come before Restart, so that the new service starts with
        // both.
        Configure(7, reset, followsSummerTime);
        SetTime(now);
        EXPECT_EQ(Restart().DailyRewardTimeControl().TodayBaseTimeInSeconds(), begins.UnixSeconds());
    }
}

TEST_F(DailyRewardTest, AResetThatMovesTakesTheNextClaimAlongOnceThereIsATime) {
    const int64_t next = monday.AddHours(10).UnixSeconds();
    // The calendar says that the next claim was worked out with a reset at 10:00 (36000 seconds),
    // while the configuration now has 12:00. The service has to notice the difference by comparing
    // the two.
    Calendar().SetNextClaimAvailableTimeUtcSeconds(next);
    Calendar().SetResetTimeOfDayUtcSeconds(36000);
    Configure(7, "12:00");
    const IDailyRewardService &reward = Restart();
    // No server time was told yet, so the stored claim stays as it is and the service is blocked.
    // After SetTime it moves by the two hours between the resets, from 10:00 to 12:00.
    EXPECT_EQ(reward.NextClaimAvailableTimeUtcSeconds(), next);
    EXPECT_EQ(reward.ServiceState(), DailyRewardServiceState::BlockedDueConnectionIssues);
    SetTime(monday);
    EXPECT_EQ(reward.NextClaimAvailableTimeUtcSeconds(), next + 2 * 3600);

    // This time the running service hears of the change from an event that names the changed key.
    // Going back from 12:00 to 10:00 leads to 10:00 on Tuesday, not on Monday: an earlier reset
    // doesn't bring the claim forward.
    Configure(7, "10:00");
    const auto change = std::make_shared<gs::configuration::ConfigChangedArgs>();
    change->KeysModified = {"dailyReward.resetTimeUTC"};
    Services::Event()->Dispatch(Norvex::ConfigChangeEvent(change));
    EXPECT_EQ(reward.NextClaimAvailableTimeUtcSeconds(), next + 24 * 3600);
}

TEST_F(DailyRewardTest, OnlyWholeWeeksCountAndTheLastDayOfEachIsReported) {
    // Counts the reports of a week's last day. The other calls have no effect here.
    struct Platform : ICrossPlayManager {
        void UseCoins(int32_t) override {}
        void ChangeAirships() override {}
        void SendLife() override {}
        void TransitionToRainbowRun() override {}
        void GetLastDailyRewardOfTheWeek() override { ++weeks; }
        int32_t weeks = 0;
    };
    const auto platform = std::make_shared<Platform>();
    Services::Container().BindInstance<ICrossPlayManager>(platform);
    SetTime(monday);
    // Six days don't make up a week, so the reward is disabled, a claim brings nothing and the
    // length is logged as an error.
    Configure(6, "00:00");
    EXPECT_FALSE(Restart().IsEnabledForUser());
    EXPECT_EQ(Claim(*ServiceRef<IDailyRewardService>()), 0);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("SequenceLength: 6")));

    // Ten days are cut to one week, and the three that are left over are logged.
    Configure(10, "00:00");
    IDailyRewardService &reward = Restart();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("ExtraDaysBeingCut:3\n")));
    std::vector<int32_t> streaks;
    // Notes the streak that each quest update carries. An update without a completion rate counts
    // as 0.
    const Connection quests = Services::Event()->AddEventHandler<QuestUpdateEvent>(
        [&](QuestUpdateEvent &event) { streaks.push_back(event.CompletionRate.value_or(0)); });
    // Each time is exactly a reset, so no day is missed. The eighth claim takes day 1 of the
    // sequence again and brings 1 coin, while the streak goes on to 8 and the week was reported
    // once, for day 7.
    for (int32_t day = 1; day <= 8; ++day) {
        SetTime(monday.AddDays(day));
        EXPECT_EQ(Claim(reward), day <= 7 ? day : 1);
    }
    // The handler writes to a local vector, so it is removed before the vector ends.
    Services::Event()->RemoveEventHandler<QuestUpdateEvent>(quests);
    EXPECT_EQ(streaks.back(), 8);
    EXPECT_EQ(platform->weeks, 1);
}

TEST_F(DailyRewardTest, TheDailyDoubleDoublesAClaim) {
    SetTime(monday);
    // The event is running before the service starts. Day 1 brings 1 coin, which the double makes
    // 2.
    ServiceRef<Norvex::ITimeboxService>()->AddEvent({.Id = "DailyDouble", .Duration = 2 * 86400});
    IDailyRewardService &reward = Restart();
    EXPECT_EQ(Claim(reward), 2);
    EXPECT_EQ(reward.GetDailyDoubleEndDayIndex(), 3);
}

TEST_F(DailyRewardTest, AStreakIsBoughtBackOnceAndNotWithoutCoins) {
    int32_t stores = 0;
    const Connection counting = Services::Event()->AddEventHandler<RequestStoreOpen>([&](RequestStoreOpen &request) {
        // The store is asked for the full price of 10, not for the one coin that is missing from
        // 9.
        EXPECT_EQ(request.TargetReward->Quantity, 10);
        ++stores;
    });
    // Three days were claimed, the free continue is gone and the next claim was due three days
    // ago, so the streak can only be bought back.
    Calendar().SetConsecutiveRewardCount(3);
    Calendar().SetHasFreeContinue(false);
    Calendar().SetNextClaimAvailableTimeUtcSeconds(monday.UnixSeconds());
    SetTime(monday.AddDays(3));
    IDailyRewardService &reward = Restart();
    SetCoins(9);
    reward.BuyBackStreak();
    EXPECT_TRUE(reward.HasMissedADay());
    EXPECT_EQ(stores, 1);
    Services::Event()->RemoveEventHandler<RequestStoreOpen>(counting);

    SetCoins(25);
    // The first call takes 10 of the 25 coins. The second finds no missed day any more and takes
    // nothing, so 15 are left, and the streak goes on with day 4.
    reward.BuyBackStreak();
    reward.BuyBackStreak();
    EXPECT_EQ(Coins(), 15);
    EXPECT_EQ(Claim(reward), 4);
}

TEST_F(DailyRewardTest, JuniorKnowsTheStreakAndTheTimeOfDay) {
    SetTime(monday);
    Restart();
    DailyRewardThemeDataAccessor theme;
    using Pose = DailyRewardJuniorExpression::Pose;
    const auto says = [&](const std::string &key) { return Services::Translation()->Translate(key); };
    DailyRewardJuniorExpression junior(theme);
    // Junior speaks of the day that comes next, so 364 claimed days give the text with 365.
    Calendar().SetConsecutiveRewardCount(364);
    EXPECT_EQ(junior.GetJuniorExpression(false).first, Pose::Celebrating);
    EXPECT_THAT(junior.GetJuniorExpression(false).second, testing::HasSubstr("365"));
    Calendar().SetHasFreeContinue(false);
    // A claim that was due in the first second of 1970 is long missed. Without a free continue,
    // that wins over the celebration.
    Calendar().SetNextClaimAvailableTimeUtcSeconds(1);
    EXPECT_EQ(junior.GetJuniorExpression(false), std::pair(Pose::Sad, says("junior_missed_day")));

    // A claim that is never due can't be missed, so from here on only the time of day decides.
    Calendar().SetNextClaimAvailableTimeUtcSeconds(INT64_MAX);
    Calendar().SetLastRewardTimestamp(1);
    // A greeting still holds at the second that ends its span: 02:00:00 (7200) is night, 16:00:00
    // (57600) afternoon and 21:00:00 (75600) evening. One second after 06:00 and 21:00 the next
    // greeting has begun.
    for (const auto &[second, key] : {std::pair(7200, "junior_good_night"),
                                      {21601, "junior_good_morning"},
                                      {57600, "junior_good_afternoon"},
                                      {75600, "junior_good_evening"},
                                      {75601, "junior_good_night"}}) {
        clock.SetUtcNow(monday.AddSeconds(second));
        EXPECT_EQ(junior.GetJuniorExpression(false), std::pair(Pose::Idle, says(key))) << second;
    }
    // Between 02:00 and 06:00 there are two possible texts, and either is accepted.
    clock.SetUtcNow(monday.AddSeconds(7201));
    EXPECT_THAT(junior.GetJuniorExpression(false).second,
                testing::AnyOf(says("junior_wake_early"), says("junior_wake_late")));
}

TEST_F(DailyRewardTest, TheOfferedDoubleLastsUntilTheNextClaimAsItWasShown) {
    const Dictionary offer{{"storeItemId", "dailyRewardKeepStreakItem"},
                           {"purchaseType", "SoftStoreItem"},
                           {"rewards", List{Dictionary{{"key", "DailyDouble"}, {"quantity", 100}}}}};
    Services::Config()->Get<DailyRewardConfig>()->FromObject(
        Dictionary{{"enabled", true},
                   {"dailyRewardSequence", Dictionary{{"rewardsByDay", Dictionary()}}},
                   {"dailyDoubleRewardInfo", Dictionary{{"0", offer}}}});
    // A sequence without days is no valid one. The errors it brings are not the matter here, so
    // they are taken, and again after Restart.
    TakeErrors();
    SetTime(monday);
    Calendar().SetHasFreeContinue(false);
    // The next claim is 3659 seconds away, or 60 minutes and 59 seconds. The purchase counts only
    // the whole minutes, so the double lasts the offer's 100 minutes and 60 more.
    Calendar().SetNextClaimAvailableTimeUtcSeconds(monday.UnixSeconds() + 3659);
    Restart();
    TakeErrors();
    SetCoins(1000);
    int32_t purchases = 0;
    const Connection counting =
        Services::Event()->AddEventHandler<DailyDoubleRewardPurchasedEvent>([&] { ++purchases; });
    Services::Popup()->DisplayImmediate(std::make_shared<DailyDoublePurchasePopupConfig>());
    // The cast gives null if another view came up, and the check below ends the test before it is
    // used.
    auto *popup = dynamic_cast<DailyDoublePurchasePopup *>(Await(CanvasViewType::DAILY_DOUBLE_PURCHASE_POPUP));
    ASSERT_TRUE(popup);
    popup->OnPurchaseButtonClicked();
    Services::Event()->RemoveEventHandler<DailyDoubleRewardPurchasedEvent>(counting);
    EXPECT_EQ(purchases, 1);
    EXPECT_EQ(Coins(), 950);
    EXPECT_EQ(ServiceRef<Norvex::ITimeboxService>()->GetEvent("DailyDouble")->TimeLeft(), 160 * 60);
}

}
}
