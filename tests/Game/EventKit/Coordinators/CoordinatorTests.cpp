/*
 * Checks the progress coordinators that need no board, by playing results such as "WWL" and
 * comparing the totals they report. The fixture copies the game's own coordinator content into a
 * factory, gives each coordinator its settings and the saved state of an event, and collects the
 * reports. Recreating the factory while keeping the state stands for a new start of the program,
 * and on this the streak tests rest. Later tests cover currencies, ads and timeboxes, and the
 * difference between factories that copy and selectors that share.
 */
#include "Game/EventKit/Coordinators/CoordinatorFixture.h"

#include "Game/EventKit/Components/SimpleWinStreakTrackerComponent.h"
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorFactoryComponent.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/MoveEvents.h"

#include "CommonSdk/LoggedLines.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Preferences.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

using Norvex::Services;

namespace {

using Totals = std::vector<int32_t>;

struct CoordinatorTest : ProgressTest {
    // Subscribes to a coordinator from the game's content, with settings in relaxed JSON.
    template <typename T = BaseProgressCoordinatorComponent>
    T &Subscribe(std::string_view id, const std::string &settings = "{}", int32_t score = 0) {
        const Dictionary data = Json::Parse(Json::ToStrict(settings)).AsDictionary();
        // The data has to be in place before the subscription. Every id gets the context for win
        // streaks first, and the lose streak then has it replaced by its own kind.
        factory->SetProgressCoordinatorData(id, "", WinStreakProgressCoordinatorDataContext(data, &state));
        if (id == ProgressCoordinatorIds::LOSE_STREAK)
            factory->SetProgressCoordinatorData(id, "", LoseStreakProgressCoordinatorDataContext(data, &state));
        factory->SubscribeToScoreUpdates(id, "", score, [this](int32_t total) { reports.push_back(total); });
        // The cast to a reference throws if the content holds another type than the test asks for.
        return dynamic_cast<T &>(*factory->TryGetProgressCoordinatorComponent(id, ""));
    }
    Totals Reports() { return std::exchange(reports, {}); }
    // The default of -1 tells a missing value from a streak of 0.
    int32_t Stored(std::string_view key) { return state.GetStateData<int32_t>(key, -1); }
    // Creates the coordinators again, as the next start of the program does.
    void MakeAnew() {
        factory = CopyOf(
            *ContentLoader::Current().Load<ProgressCoordinatorFactoryComponent>("events/shared/coordinators/All"));
    }

    // Coordinators are given a pointer to this state. It is declared before the factory, so it is
    // destroyed after it.
    EventState state;
    Totals reports;
    Owned<ProgressCoordinatorFactoryComponent> factory =
        CopyOf(*ContentLoader::Current().Load<ProgressCoordinatorFactoryComponent>("events/shared/coordinators/All"));
};

TEST_F(CoordinatorTest, CountTheResultsOfLevels) {
    // With bonusLevelWin the key is the number of the attempt: a first win brings 30, one after a
    // loss 20, and one after two losses the default 10, so the totals are 30, 50 and 60 with
    // repeats for the losses. With multiplierWinStreak the highest key reached applies: 1, then 3
    // and 3 from the second win, then 5, giving 1, 4, 7, 12. The loss repeats 12, and the next win
    // is worth 1 again. Keys such as '01' and x and a value of 0 are ignored in favour of the
    // default.
    const struct {
        const char *id, *settings;
        int32_t score;
        const char *results;
        Totals reports;
    } cases[] = {
        {"levelWin", "{default:2}", 4, "WRLQW", {6, 6, 6, 8}},
        {"levelWin", "{}", 0, "W", {1}},
        {"firstAttemptLevelWin", "{}", 0, "WLWW", {1, 1, 1, 2}},
        {"bonusLevelWin", "{default:10,'1':30,'2':20}", 0, "WLWLLW", {30, 30, 50, 50, 50, 60}},
        {"bonusLevelWin", "{}", 0, "WLW", {1, 1, 2}},
        {"levelLose", "{default:3}", 1, "LQWR", {4, 7}},
        {"winStreak", "{default:5}", 0, "WWRL", {5, 10, 10}},
        {"loseStreak", "{}", 0, "LQRW", {1, 2, 0}},
        {"multiplierWinStreak", "{multiplierWinStreakConfig:{'2':3,'4':5}}", 0, "WWWWLW", {1, 4, 7, 12, 12, 13}},
        {"multiplierWinStreak", "{default:2}", 0, "WW", {2, 4}},
        {"multiplierWinStreak", "{default:2,multiplierWinStreakConfig:{'01':7,'2':0,x:9}}", 0, "WW", {2, 4}},
    };
    for (const auto &[id, settings, score, results, expected] : cases) {
        // Streaks and attempts are kept in the state and in the coordinators, so both must be
        // renewed between rows.
        state.values.Clear();
        MakeAnew();
        Subscribe(id, settings, score);
        Play(results);
        EXPECT_EQ(Reports(), expected) << id << " " << settings << " " << results;
    }
    factory->UnsubscribeFromScoreUpdates();
    Play("WL");
    EXPECT_THAT(Reports(), IsEmpty());
}

TEST_F(CoordinatorTest, TellWhatALevelWouldBring) {
    auto &attempts = Subscribe<AttemptLevelWinProgressCoordinator>("firstAttemptLevelWin", "{default:2}");
    auto &bonus = Subscribe<BonusLevelWinProgressCoordinator>("bonusLevelWin", "{'1':30,'2':20}");
    const auto &streak = Subscribe("multiplierWinStreak");
    const auto potentials = [&] { return std::pair(attempts.PotentialScoreDelta(), bonus.PotentialScoreDelta()); };
    Begin();
    // On the first attempt both coordinators would pay, 2 and 30 points.
    EXPECT_EQ(potentials(), std::pair(2, 30));
    EXPECT_EQ(streak.PotentialScoreDelta(), 1);
    End<MatchGame::LevelLoseEvent>();
    // Between levels there is nothing to win.
    EXPECT_EQ(potentials(), std::pair(0, 0));
    Begin();
    // The second attempt is too late for the first coordinator, while the other one pays the value
    // of key '2'.
    EXPECT_EQ(potentials(), std::pair(0, 20));
    End<MatchGame::LevelPreWinEvent>();
    // The win ends the row of attempts, so the next level counts as a first one again.
    EXPECT_TRUE(bonus.FirstWinMultiplierActive());
    Choose(2);
    Load(2);
    EXPECT_EQ(potentials(), std::pair(0, 0)) << "An old level";
    EXPECT_EQ(streak.PotentialScoreDelta(), 0);
}

TEST_F(CoordinatorTest, OnlyLevelsOfTheRightWorldCount) {
    // By default just the newest level of the main world counts. An eligibility config without a
    // list of worlds admits none. The list in the last row covers both worlds played here, but
    // doesn't make an old level count.
    const struct {
        const char *settings;
        // The expected wins: in the main world's newest level, in an old level, and in another world.
        Totals wins;
    } cases[] = {
        {"", {1, 0, 0}},
        {R"(, "latestDefaultProgressionOnly": false)", {1, 1, 1}},
        {R"(, "_progressEligibilityConfig": "events/shared/coordinators/SideContent")", {0, 0, 0}},
        {R"(, "_progressEligibilityConfig": "#worlds", "#worlds": {"type": "ProgressEligibilityConfig"})", {0, 0, 0}},
        {R"(, "_progressEligibilityConfig": "#worlds",
            "#worlds": {"type": "ProgressEligibilityConfig", "_allowedWorldTypes": [0, 102]})",
         {1, 0, 1}},
    };
    for (const auto &[settings, expected] : cases) {
        auto &coordinator = Author<SimpleLevelWinProgressCoordinator>(
            std::string(R"({"type": "SimpleLevelWinProgressCoordinator")") + settings + "}");
        int32_t total = 0;
        Totals wins;
        const auto winsAfter = [&](const char *result) {
            // The argument also clears the total, so a win that doesn't count leaves 0 behind
            // instead of the previous result.
            coordinator.SubscribeToScoreUpdates(total = 0, [&](int32_t score) { total = score; });
            Play(result);
            coordinator.UnsubscribeFromScoreUpdates();
            wins.push_back(total);
        };
        winsAfter("W");
        winsAfter("R");
        Get<ILevelProgressionManager>().SwitchModel(WorldType::TIER_CHALLENGE, true, false);
        winsAfter("W");
        // The next row expects to start in the main world.
        Get<ILevelProgressionManager>().SwitchModel(WorldType::DEFAULT, true, false);
        EXPECT_EQ(wins, expected) << settings;
    }
}

TEST_F(CoordinatorTest, AStreakOutlastsARefreshButNoLevelThatNeverEnds) {
    const char *settings = "{multiplierWinStreakConfig:{'1':1,'3':10}}";
    Subscribe("multiplierWinStreak", settings);
    Play("WW");
    EXPECT_EQ(Stored("currentWinStreak"), 2);
    Begin();
    // While a level runs, the saved streak is already 0. Should the program end now, the level
    // counts as lost without anything more being written.
    EXPECT_EQ(Stored("currentWinStreak"), 0);

    // A new subscription during the level keeps the streak of 2 that is at stake. The win makes it
    // 3, which reaches key '3' and brings 2 + 10 = 12.
    Subscribe("multiplierWinStreak", settings, 2);
    End<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Stored("currentWinStreak"), 3);
    EXPECT_THAT(Reports(), ElementsAre(1, 2, 12));

    // Another event that begins during a level has its own streak.
    Begin();
    EventState other;
    other.SetStateData("currentWinStreak", 7);
    auto &coordinator = dynamic_cast<MultiplierWinStreakProgressCoordinator &>(
        *factory->TryGetProgressCoordinatorComponent("multiplierWinStreak", ""));
    // Only the state is exchanged and the settings stay. The win has to build on the other event's
    // 7, not on the 3 that was put at stake when the level began.
    coordinator.SetData(WinStreakProgressCoordinatorDataContext(coordinator.Data(), &other));
    End<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(other.GetStateData<int32_t>("currentWinStreak", 0), 8);

    // The first event never learned of that win, so its streak is still the 0 saved at the level's
    // start, and one win makes it 1.
    MakeAnew();
    Subscribe("multiplierWinStreak", settings);
    Play("W");
    EXPECT_EQ(Stored("currentWinStreak"), 1) << "The program ended in a level";

    Begin();
    // The device now differs from the one that began the level. The streak of 1 is therefore not
    // taken as lost, and the win here makes it 2.
    Preferences::Current().SetText("deviceId", "tablet");
    MakeAnew();
    Subscribe("multiplierWinStreak", settings);
    Play("W");
    EXPECT_EQ(Stored("currentWinStreak"), 2) << "The level waits on another device";

    Begin();
    // The streak of 2 was at stake and has been settled as lost, so the running level's win starts
    // from 0.
    AtStake::Settle(state, "currentWinStreak", 0);
    Subscribe("multiplierWinStreak", settings);
    End<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Stored("currentWinStreak"), 1) << "Another device has lost it meanwhile";

    Begin();
    Preferences::Current().SetText("deviceId", "phone");
    // The saved 5 exceeds the streak of 1 put at stake before, and the larger one is carried on: 5
    // + 1 = 6.
    state.SetStateData("currentWinStreak", 5);
    MakeAnew();
    Subscribe("multiplierWinStreak", settings);
    Play("W");
    EXPECT_EQ(Stored("currentWinStreak"), 6)
        << "Both had begun a level without a connection, and one has won more since";
}

TEST_F(CoordinatorTest, ScreensFollowTheTiersOfAStreak) {
    auto &streak = Subscribe<MultiplierWinStreakProgressCoordinator>(
        "multiplierWinStreak", "{multiplierWinStreakConfig:{'5':3,'1':1,'3':2},minWinStreakKeyForDesperateBuy:'5'}");
    // The index of a row is the number of wins so far. Keys are ordered by number, not as written,
    // so tiers begin at 1, 3 and 5 wins. Each tier fills a third of the bar: after 2 wins, tier 1
    // is half done, which gives 1/3 + 1/6 = 1/2. The next key is the highest one reached if this
    // level is won, so 4 wins give 5, and from there the banner is valid.
    const struct {
        const char *tier, *points, *requirement, *wins;
        float fill;
        int32_t nextKey;
        bool isWorthAWarning;
    } rows[] = {{"0", "1", "1", "0", 0, 1, false},       {"1", "1", "2", "0", 1 / 3.f, 1, false},
                {"1", "1", "2", "1", 1 / 2.f, 3, false}, {"2", "2", "2", "0", 2 / 3.f, 3, false},
                {"2", "2", "2", "1", 5 / 6.f, 5, true},  {"3", "3", "0", "0", 1, 5, true}};
    for (int32_t wins = 0; wins < 6; ++wins) {
        const auto &row = rows[wins];
        EXPECT_EQ(streak.GetMultiplierTier(), row.tier) << wins;
        EXPECT_EQ(streak.GetMultiplierValue(), row.points) << wins;
        EXPECT_EQ(streak.GetTierRequirement(), row.requirement) << wins;
        EXPECT_EQ(streak.GetCurrentWins(), row.wins) << wins;
        EXPECT_FLOAT_EQ(streak.GetFillTarget(), row.fill) << wins;
        EXPECT_EQ(streak.GetNextWinStreakKeyOnLevelWin(), row.nextKey) << wins;
        EXPECT_EQ(streak.IsValidInDesperateBuyPopupsBanner(), row.isWorthAWarning) << wins;
        // The screen is checked before the win, so that the first row shows a streak of 0.
        Play("W");
    }
    streak.SetLastBadgeFill(0.5f);
    // Fresh data for the same event keeps the fill last shown; only the loss below clears it.
    streak.SetData(WinStreakProgressCoordinatorDataContext(streak.Data(), &state));
    EXPECT_EQ(streak.LastBadgeFill(), 0.5f);
    Play("L");
    EXPECT_EQ(streak.LastBadgeFill(), 0);

    // Without settings there are no tiers, which the screen must be able to show.
    streak.SetData(WinStreakProgressCoordinatorDataContext(nullptr, &state));
    EXPECT_EQ(streak.GetMultiplierTier(), std::nullopt);
    EXPECT_EQ(streak.GetFillTarget(), 0);
}

TEST_F(CoordinatorTest, CountWhatThePlayerDoesAnywhere) {
    const auto reportsOf = [this](std::string_view id, const std::function<void()> &act) {
        // Drops the previous coordinator, so that the action is reported by the one under test
        // alone.
        factory->UnsubscribeFromScoreUpdates();
        Subscribe(id, "{}", 10);
        act();
        return Reports();
    };
    EXPECT_THAT(reportsOf("adWatch",
                          [] {
                              TBAdResponseEvent advert;
                              // This first advert hasn't succeeded and must not count, hence one
                              // report for two events.
                              Services::Event()->Dispatch(advert);
                              advert.Success = true;
                              Services::Event()->Dispatch(advert);
                          }),
                ElementsAre(11));
    EXPECT_THAT(reportsOf("coinSpend",
                          [this] {
                              ICurrency &coins = *Get<Inventory>().GetCurrency("Coins");
                              // Coins gained are no progress. Only the amounts spent are added: 10
                              // + 150, then + 20.
                              coins.Add(500);
                              coins.Consume(150);
                              coins.Consume(20);
                          }),
                ElementsAre(160, 180));
    EXPECT_THAT(reportsOf("hardPurchase", [] { Services::Event()->Dispatch<Norvex::PurchaseSuccessEvent>(); }),
                ElementsAre(11));
    for (const char *wheel : {"dailySpinner", "dailySpinnerV2"})
        EXPECT_THAT(reportsOf(wheel, [] { Services::Event()->Dispatch<DailySpinnerConsumeSpin>(); }), ElementsAre(11));
    EXPECT_THAT(reportsOf("desperateBuyCompletion",
                          [] { Services::Event()->Dispatch<DesperateBuyPurchaseFlowCompleteEvent>(); }),
                ElementsAre(11));
    // The login needs no action, as the subscription itself reports it. Its total is 1 and leaves
    // out the starting 10.
    EXPECT_THAT(reportsOf("dailyLogin", [] {}), ElementsAre(1));
}

TEST_F(CoordinatorTest, UnlimitedLivesCountOnceForEachGrant) {
    const Norvex::ServiceRef<Norvex::ITimeboxService> timeboxes;
    timeboxes->AddEvent({"UnlimitedLives", 600});
    Subscribe("unlimitedLives");
    const auto replaceState = [] { Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>(); };
    replaceState();
    EXPECT_THAT(Reports(), IsEmpty()) << "Granted before";
    // Seconds are cut to whole minutes for each grant, so 3599 brings 59 and two of them 118,
    // where their sum would give 119. The bomb is another kind of grant and adds nothing.
    timeboxes->AddEvent({"UnlimitedLives", 3599});
    timeboxes->AddEvent({"UnlimitedBomb", 3600});
    // Replacing the user's state must not count the grants that are already known a second time.
    replaceState();
    timeboxes->AddEvent({"UnlimitedLives", 3599});
    EXPECT_THAT(Reports(), ElementsAre(59, 118));
}

TEST_F(CoordinatorTest, AFactoryCopiesAndASelectorShares) {
    const auto keep = [](int32_t &total) { return [&total](int32_t score) { total = score; }; };
    int32_t easy = 0, hard = 0;
    // The second name gives each subscriber a coordinator of its own, and so one win raises 10 and
    // 20 separately.
    factory->SubscribeToScoreUpdates("levelWin", "easy", 10, keep(easy));
    factory->SubscribeToScoreUpdates("levelWin", "hard", 20, keep(hard));
    Play("W");
    EXPECT_EQ(std::pair(easy, hard), std::pair(11, 21));

    Kelvane::CommonSdk::LoggedLines log;
    const std::string shared = R"({"type": "ProgressCoordinatorSelectorComponent",
        "baseProgressCoordinatorComponents": ["events/shared/coordinators/All#levelWin"]})";
    // Both selectors refer to the same coordinator in the content and don't copy it.
    auto &first = Author<ProgressCoordinatorSelectorComponent>(shared);
    auto &second = Author<ProgressCoordinatorSelectorComponent>(shared);
    first.SubscribeToScoreUpdates("levelWin", 0, keep(easy));
    second.SetProgressCoordinatorData("levelWin",
                                      BaseProgressCoordinatorDataContext(Dictionary{{"default", int64_t(5)}}));
    second.SubscribeToScoreUpdates("levelWin", 0, keep(hard));
    factory->UnsubscribeFromScoreUpdates();
    Play("W");
    // The second selector's data and subscription have replaced those of the first. Its total is 0
    // + 5, while the first listener hears nothing and keeps its old 11.
    EXPECT_EQ(std::pair(easy, hard), std::pair(11, 5));
    EXPECT_THAT(log.Take(), IsEmpty());
    // Ids are case sensitive. An unknown one is logged and otherwise ignored.
    first.SubscribeToScoreUpdates("levelwin", 0, keep(easy));
    factory->SubscribeToScoreUpdates("levelwin", "", 0, keep(easy));
    EXPECT_THAT(log.Take(), ElementsAre("Error: ProgressCoordinatorId levelwin is unavailable!",
                                        "Error: ProgressCoordinatorId levelwin is unavailable!"));
}

TEST_F(CoordinatorTest, TheSimpleTrackerLeavesTheStreakToItsOwner) {
    auto &tracker = Author<SimpleWinStreakTrackerComponent>(R"({"type": "SimpleWinStreakTrackerComponent"})");
    std::vector<std::pair<int32_t, bool>> streaks;
    // Each level that counts is told twice: as 0 when it begins, and with its final value when it
    // ends. Starting from 2, the first win makes 3, and the old level is passed over. The loss is
    // told as 0, but the tracker keeps its own count, so the last win makes 4.
    tracker.SubscribeToWinStreakUpdates(2,
                                        [&](int32_t streak, bool isFinal) { streaks.emplace_back(streak, isFinal); });
    Play("WRLW");
    EXPECT_THAT(streaks, ElementsAre(std::pair(0, false), std::pair(3, true), std::pair(0, false), std::pair(0, true),
                                     std::pair(0, false), std::pair(4, true)));
    tracker.UnsubscribeFromWinStreakUpdates();
    Play("W");
    EXPECT_EQ(streaks.size(), 6u);
}

}

}
