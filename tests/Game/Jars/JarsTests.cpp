/*
 * Drives the jar event from joining a run to its results, with made-up levels in place of played
 * ones. Begin() puts a configuration into the achievement service, EndLevel() sets the piece
 * counts and sends the event of a win or a loss, and Pass() moves the clock. Full jars stay in
 * their places until a test replaces them, which brings in the next ones from the queue. After a
 * restart, Install() has to come before Begin(), as the model is found through the services that
 * it binds. The last test shows a shelf in its real view.
 */
#include "Game/Jars/ZivozirJarPombleModel.h"

#include "Game/Achievements/AchievementModelManager.h"
#include "Game/Achievements/AchievementService.h"
#include "Game/Achievements/AchievementsConfig.h"
#include "Game/GameFixture.h"
#include "Game/Jars/JarViews.h"
#include "Game/Jars/ZivozirJarPombleTracking.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/Player/KilledGame.h"
#include "Game/Rewards/Strategies/CurrencyRewards.h"
#include "Game/ShownParts.h"

#include "Engine/Rewards/RewardsFixture.h"
#include "Foundation/SetField.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using ModelState = ZivozirJarPombleModel::ModelState;

// An event that began a minute ago. Its jars take 20 pieces each, two fill a shelf, and shelf n pays n coins.
struct JarsTest : KilledGameTest {
    JarsTest() {
        ServersTime::Hear(clock.UtcNow());
        // The model looks itself up in the configuration by this name, which Begin() gives to its
        // entry as well.
        SetField<AbstractAchievementModel>(jars.get(), "modelType", "ZivozirJarPombleModel");
        Install();
        Player().SetUnlockedLevel(50);
    }
    // Binds the services that the model needs. The model and the piece counts belong to the
    // fixture and are bound again as they are, while the rewards are made anew, so grants recorded
    // before are forgotten.
    void Install() {
        Services::Container().Bind<AchievementService>();
        Services::Container().BindInstance<IAchievementModelManager>(std::make_shared<AchievementModelManager>(
            AchievementModelManager::Config{{Ref<AbstractAchievementModel>(jars.get())}}));
        Services::Container().BindInstance<MatchGame::IBoardStatsCollector>(counts);
        rewards.emplace().Add("Coins");
    }
    // Begins the event with a queue of jars: "LSB" is one for pieces of the variant L, one for S and one for B. The
    // settings override the usual ones.
    ZivozirJarPombleModel &Begin(std::string_view queue = "LSB", const Dictionary &settings = {}) {
        // The start lies a minute back, so the run can be joined at once.
        const Dictionary data{{"startTimesSeconds", List{clock.UnixMilliseconds() / 1000 - 60}},
                              {"durationSeconds", 7200},
                              {"jarsPerShelf", 2},
                              {"numJarsRepeatFromEnd", 3}};
        const List jarQueue;
        for (const char letter : queue)
            jarQueue.Add(Dictionary{{"objectType", "Piece"}, {"variant", std::string(1, letter)}, {"amount", 20}});
        data.Set("jarQueue", jarQueue);
        const List bundles;
        for (int32_t shelf = 1; shelf <= 4; ++shelf)
            bundles.Add(List{Dictionary{{"key", "Coins"}, {"quantity", shelf}}});
        data.Set("rewards", bundles);
        // Comes last, so that a setting given by a test replaces the usual one of the same name.
        for (const auto &[key, value] : settings)
            data.Set(key, value);
        // Begin() may be called again during a run: the new settings then apply to the progress
        // that the model already has. Several tests change a setting in this way.
        const auto entry = std::make_shared<AchievementModelConfig>();
        entry->FromObject(Dictionary{{"name", "ZivozirJarPombleModel"}, {"isActive", true}, {"data", data}});
        entry->SetId("jars");
        ServiceRef<AchievementService>()->Add(entry);
        return Model();
    }
    static ZivozirJarPombleModel &Model() {
        return *ServiceRef<IAchievementModelManager>()->GetFirst<ZivozirJarPombleModel>();
    }
    // pieces is what the level has brought: "L20 S7" is 20 pieces of the variant L and 7 of S.
    void EndLevel(std::string_view pieces, bool isWon = true) {
        // Counts are those of one level, so the pieces of the level before must not remain.
        counts->broken.clear();
        for (const auto &each : Split(pieces, ' '))
            if (!each.empty())
                counts->broken["Piece/" + std::string(each.substr(0, 1))] = std::stoi(std::string(each.substr(1)));
        if (isWon)
            Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
        else
            Services::Event()->Dispatch<MatchGame::LevelLoseEvent>();
    }
    // Writes each open place as its variant and its pieces, such as "L20S7B0", with "-" for a
    // place without a jar.
    static std::string Open() {
        std::string open;
        for (int32_t i = 0; i < Model().ActiveJarsCount(); ++i)
            open +=
                Model().ActiveJar(i) ? Model().ActiveJar(i)->Variant() + ToText(Model().ActiveJar(i)->collected) : "-";
        return open;
    }
    // The refresh is sent after the clock has moved, so the model decides on its state by the new
    // time.
    void Pass(TimeSpan time) {
        clock.Advance(time);
        Step(2);
        Services::Event()->Dispatch<AchievementRefreshEvent>();
    }

    const Owned<ZivozirJarPombleModel> jars = CreateAsset<ZivozirJarPombleModel>();
    const std::shared_ptr<GivenCounts> counts = std::make_shared<GivenCounts>();
    std::optional<TestRewards> rewards;
};

TEST_F(JarsTest, FullJarsCountOnceAndFullShelvesPayAtOnce) {
    Begin().OptIn();
    // A jar takes no more than its 20 pieces, so 25 of L leave it at 20. L and S are full and make
    // up the first shelf, which pays one coin, while B waits at 7.
    EndLevel("L25 S20 B7");
    EXPECT_EQ(Model().JarsCompleted(), 2);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 1");
    EXPECT_TRUE(Model().ProgressToShow());
    // The full jars of L and S take nothing more. B gets 7 + 13 = 20 and is the third jar, which
    // is half of the second shelf, so nothing is paid yet.
    EndLevel("L25 S20 B13");
    EXPECT_EQ(Model().JarsCompleted(), 3) << "No popup has replaced the first two";
    EXPECT_EQ(rewards->TakeGranted(), "");
    EXPECT_EQ(Open(), "L20S20B20");
    EXPECT_EQ(Model().CurrentTier(), 2);

    Restart();
    Install();
    Begin();
    EndLevel("L25 S20 B13");
    EXPECT_EQ(Model().JarsCompleted(), 3);
    EXPECT_EQ(rewards->TakeGranted(), "") << "Also when the program has ended before they were replaced";
}

TEST_F(JarsTest, AFullShelfPaysOnceThoughTheGameIsKilled) {
    // "Purse" pays into the player's balance, where a second payment would show. "Coins" is merely
    // recorded as granted.
    const Dictionary onePurse{{"rewards", List{List{Dictionary{{"key", "Purse"}, {"quantity", 5}}}}}};
    Begin("LSB", onePurse).OptIn();
    ExpectOnePayment(5, [&] {
        // The steps bind the services and the configuration again, as a game that has been killed
        // starts without them.
        Install();
        rewards->Add<CoinsReward>("Purse");
        Begin("LSB", onePurse);
        EndLevel("L20 S20");
    });
    EXPECT_EQ(Model().JarsCompleted(), 2);
}

// An older version joins a run without storing which one, so the state still names an earlier run.
TEST_F(JarsTest, AShelfIsPaidInARunThatWasJoinedWithAnOlderVersion) {
    const int64_t start = clock.UnixMilliseconds() / 1000 - 60, week = 7 * 86400;
    rewards->Add<CoinsReward>("Purse");
    ZivozirJarPombleModel &model =
        Begin("LSB", {{"startTimesSeconds", List{start, start + week}},
                      {"rewards", List{List{Dictionary{{"key", "Purse"}, {"quantity", 5}}}}}});
    const int32_t before = Balance();
    // The amounts are sums over both runs: 5 after the first, 10 after the second.
    for (const int32_t paid : {5, 10}) {
        model.OptIn();
        // In the first pass this is the current run. In the second it names the run of a week
        // before, and the shelf must be paid nevertheless.
        model.SetStateData("joinedRun", start);
        EndLevel("L20 S20");
        EXPECT_EQ(Balance(), before + paid);
        // Waits until the run is over, then until its results are no longer shown, then until the next run has begun.
        for (const TimeSpan time : {TimeSpan::FromHours(3), TimeSpan::FromHours(3), TimeSpan::FromDays(7)})
            Pass(time);
    }
}

TEST_F(JarsTest, TheQueueGoesOnWithItsLastJars) {
    Begin("ABCD", {{"activeJarCount", 2}, {"numJarsRepeatFromEnd", 2}}).OptIn();
    std::string opened = Open();
    for (int level = 0; level < 3; ++level) {
        // Pieces count for the jars that are open at the end of the level, so C and D get nothing
        // from the first level and start at 0. The two jars that are filled each time make one
        // shelf, which gives the coins 1, 2 and 3.
        EndLevel("A20 B20 C20 D20");
        EXPECT_TRUE(Model().ReplaceCompletedJars());
        opened += " " + Open();
    }
    EXPECT_EQ(opened, "A0B0 C0D0 C0D0 C0D0");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 1, Coins: 2, Coins: 3");
    // The jars that are open now are empty, so there is nothing to replace.
    EXPECT_FALSE(Model().ReplaceCompletedJar());
}

TEST_F(JarsTest, BundlesRepeatFromTheEndAndAMissingOneIsLogged) {
    // With one jar to a shelf, each level pays a bundle. After the fourth, the last three repeat:
    // 2, 3, 4 and then 2 again.
    Begin("A", {{"activeJarCount", 1}, {"jarsPerShelf", 1}, {"numRewardsToLoopThroughFromEnd", 3}}).OptIn();
    const auto fill = [this](int count) {
        while (count-- > 0) {
            EndLevel("A20");
            Model().ReplaceCompletedJar();
        }
        return rewards->TakeGranted();
    };
    EXPECT_EQ(fill(8), "Coins: 1, Coins: 2, Coins: 3, Coins: 4, Coins: 2, Coins: 3, Coins: 4, Coins: 2");

    // Eight shelves are paid and nothing repeats now. The next bundle has the index 8, counted
    // from 0, while the list ends at 3, so the shelf pays nothing and the error is logged.
    Begin("A", {{"activeJarCount", 1}, {"jarsPerShelf", 1}, {"numRewardsToLoopThroughFromEnd", 0}});
    EXPECT_EQ(fill(1), "");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no reward bundle 8 among 4")));
}

TEST_F(JarsTest, ALossCountsWhereTheConfigurationSaysSo) {
    Begin().OptIn();
    EndLevel("L5", false);
    EXPECT_EQ(Open(), "L5S0B0");
    // The five pieces of L stay when the settings change. The loss then adds nothing, and the win
    // brings them to 10.
    Begin("LSB", {{"progressOnLoss", false}});
    EndLevel("L5", false);
    EXPECT_EQ(Open(), "L5S0B0");
    EndLevel("L5");
    EXPECT_EQ(Open(), "L10S0B0");
}

TEST_F(JarsTest, TheClockLeadsThroughARunAndTheNextOneStartsEmpty) {
    const int64_t week = 7 * 86400;
    const int64_t start = clock.UnixMilliseconds() / 1000 - 60;
    ZivozirJarPombleModel &model = Begin("LSB", {{"startTimesSeconds", List{start, start + week}}});
    EXPECT_EQ(model.CurrentState(), ModelState::OPTIN);
    // Before the player joins, the event can be seen but collects nothing, so there are no goals.
    // After that there is one for each open jar.
    EXPECT_TRUE(model.CanShowComponents() && !model.IsActive());
    EXPECT_THAT(model.CollectionGoals(), IsEmpty());
    model.OptIn();
    EXPECT_EQ(model.CollectionGoals().size(), 3u);
    EndLevel("L20 S20");
    // One second more than the 7200 that the run lasts.
    Pass(TimeSpan::FromSeconds(7201));
    EXPECT_EQ(model.CurrentState(), ModelState::RESULTS);
    // The level ends while the results are shown, so its jar no longer counts.
    EndLevel("B20");
    EXPECT_EQ(model.JarsCompleted(), 2);
    // The results are shown for an hour, which is 3600 seconds.
    Pass(TimeSpan::FromSeconds(3601));
    EXPECT_EQ(model.CurrentState(), ModelState::INACTIVE);
    EXPECT_EQ(model.JarsCompletedHighScore(), 2);
    Pass(TimeSpan::FromDays(1));
    EXPECT_EQ(model.CurrentState(), ModelState::INACTIVE);

    // Seven days and three hours have passed, so the second run has been open for about three
    // hours. It starts with empty jars, but the high score of 2 remains.
    Pass(TimeSpan::FromDays(6));
    EXPECT_EQ(model.CurrentState(), ModelState::OPTIN);
    EXPECT_EQ(Open(), "L0S0B0");
    EXPECT_THAT(model.CollectedJars(), IsEmpty());
    model.OptIn();
    // Three jars beat the two of the first run.
    EndLevel("L20 S20 B20");
    EXPECT_TRUE(model.NewHighScore() && model.NewHighScoreJustReached);
}

TEST_F(JarsTest, AFullCabinetStaysUntilItsLastJarHasLeftItsPlace) {
    Begin("LSB", {{"shelvesPerCabinet", 1}}).OptIn();
    EndLevel("L20 S20");
    // The shelf of two jars fills the cabinet, yet the number, which counts from 0, changes when
    // the full jars are replaced and not when they fill up.
    EXPECT_EQ(Model().Cabinet(), 0);
    Model().ReplaceCompletedJars();
    EXPECT_EQ(Model().Cabinet(), 1);
}

TEST_F(JarsTest, ARunThatNobodyJoinsEnds) {
    Begin();
    // With the minute before the test this makes 86401 seconds, one more than the day in which a
    // run can be joined.
    Pass(TimeSpan::FromSeconds(86341));
    EXPECT_EQ(Model().CurrentState(), ModelState::INACTIVE);
    EXPECT_LT(Model().StateTimeRemaining(), 0);
}

TEST_F(JarsTest, OpenJarsOutlastARestartAndAShorterQueue) {
    Begin("LSB", {{"activeJarCount", 2}}).OptIn();
    EndLevel("L20 S7");
    Model().ReplaceCompletedJar();
    // The new jar takes the place of the full one, and the other keeps both its place and its
    // pieces.
    EXPECT_EQ(Open(), "B0S7");
    Restart();
    Install();
    Begin("LSB", {{"activeJarCount", 2}});
    EXPECT_EQ(Open(), "B0S7");
    EXPECT_EQ(Model().CollectedJars().size(), 1u);

    Begin("LS", {{"activeJarCount", 2}});
    // B was the jar with the index 2, which the shorter queue doesn't have. It is dropped with an
    // error, S moves up with its 7 pieces, and L fills the free place.
    EXPECT_EQ(Open(), "S7L0");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no jar 2 in the queue of 2")));
}

TEST_F(JarsTest, PlacesWithProgressAreHandedOutFromTheLast) {
    Begin().OptIn();
    EndLevel("L1 B1");
    EXPECT_TRUE(Model().HasProgressed());
    std::vector<int32_t> places;
    for (int i = 0; i < 3; ++i)
        places.push_back(Model().NextProgressJarIndex(false));
    // L and B have progressed, at the places 0 and 2. They are given from the last to the first
    // and then from the last again, while S at 1 is passed over.
    EXPECT_THAT(places, ElementsAre(2, 0, 2));
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    counts->broken.clear();
    EXPECT_EQ(Model().NextProgressJarIndex(false), 0);
}

TEST_F(JarsTest, DamagedSettingsLeaveTheOthersRunning) {
    // Three places are to be filled from a queue that has nothing but L.
    Begin("LL");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not find a valid jar to activate!")));
    Begin("LSB", {{"jarQueue", "broken"}});
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("at path jarQueue")));
    // The same model takes up valid settings after the damaged ones and counts as usual.
    Begin().OptIn();
    EndLevel("L3");
    EXPECT_EQ(Open(), "L3S0B0");
}

TEST_F(JarsTest, AnalyticsHearOfShelvesAndRecords) {
    const Owned<ZivozirJarPombleTracking> tracking = CreateAsset<ZivozirJarPombleTracking>();
    // The whole queue of three repeats, so A comes back after each replacement and can be filled
    // four times. With B that makes five jars, which is one full shelf.
    Begin("ABC", {{"jarsPerShelf", 5}}).OptIn();
    std::vector<std::string> told;
    // The handler is added after the player has joined, so the list holds just what the three
    // calls below report.
    Services::Event()->AddEventHandler<AchievementUpdateEvent>([&](AchievementUpdateEvent &event) {
        std::string data;
        for (const auto &[key, value] : event.Data)
            data += " " + key + "=" + value;
        told.push_back(*event.TaskId + " " + *event.SubEventId + " " + ToText(*event.CompletionRate) + " " +
                       ToText(*event.TaskCurrentQuantity) + data);
    });
    for (const char *pieces : {"A20", "A20", "A20", "A20", "B20"}) {
        EndLevel(pieces);
        Model().ReplaceCompletedJars();
    }
    tracking->TrackProgress(Model());
    // The first flag asks for the report on the high score, the second for the summary of the run.
    tracking->TrackProgress(Model(), true, false);
    tracking->TrackProgress(Model(), false, true);
    // The four jars of A are told as 0 and the one of B as 1, in the order in which they were
    // filled.
    const std::string jarsOfShelf = " jar_0=0 jar_1=0 jar_2=0 jar_3=0 jar_4=1";
    EXPECT_THAT(told,
                ElementsAre("ZivozirJarPomble shelf_1 100 5" + jarsOfShelf, "GGP_HighScore shelf_2 5 5" + jarsOfShelf,
                            "ZivozirJarPombleSummary shelf_1 5 5" + jarsOfShelf));
}

struct JarShelfTest : GameTest {};

TEST_F(JarShelfTest, AFullJarStaysFullOnItsShelfWhenItIsOpenedAgain) {
    ServersTime::Hear(clock.UtcNow());
    auto &model = *ServiceRef<IAchievementModelManager>()->GetFirst<ZivozirJarPombleModel>();
    Player().SetUnlockedLevel(50);
    const Dictionary jar{{"objectType", "Piece"}, {"variant", "Lemon"}, {"amount", 2}};
    model.SetData({{"startTimesSeconds", List{clock.UnixMilliseconds() / 1000 - 60}},
                   {"activeJarCount", 1},
                   {"jarQueue", List{jar}}});
    model.Populate();
    model.OptIn();
    // Two calls fill the jar, which takes two pieces.
    model.DebugFakeProgress(0);
    model.DebugFakeProgress(0);
    ASSERT_TRUE(model.ReplaceCompletedJar());
    // The queue has a single jar, so the same settings are now open again at 0. The shelf must
    // show the jar that was collected and not this one.
    EXPECT_EQ(model.ActiveJar(0)->collected, 0);

    auto &shelf = *Instantiate(ContentLoader::Current().Load<SceneObject>("jars/Shelf"))->GetComponent<JarShelfView>();
    shelf.Show(model, 0);
    EXPECT_EQ(PartOf(shelf, "Jar 1/Jar/Filling").GetComponent<Image>()->FillAmount(), 1);
    // The second place of the shelf has no collected jar yet.
    EXPECT_FALSE(IsShown(shelf, "Jar 2/Jar"));
}

}
}
