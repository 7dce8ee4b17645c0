/*
 * Checks the player's lasting records: level results, streaks, unlocked levels, boosters and their
 * selection, and the numbering of levels by episode. The PlayerTest cases send level events or
 * change boosters, then read the components back, some of them after a restart or under another
 * device id. Views such as LevelData are often fetched before the change, so these cases also show
 * that they read the current state. The LevelUtilTest cases are plain calculations and need no
 * running game.
 */
#include "Game/Events/BoosterEvents.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/Stats.h"

#include "Foundation/Preferences.h"
#include "Hostside/Device/Device.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;
using testing::ElementsAre;

TEST_F(PlayerTest, EveryResultGoesIntoTheBooks) {
    Stats &stats = Get<Stats>();
    // Fetched before anything is played, yet it must show the later results, so it can't be a
    // snapshot.
    const LevelData first = Get<Levels>()[1];
    Lose(1);
    Lose(1);
    EXPECT_EQ(stats.WinLoseStreak(), -2);
    Win(1, 2, 5000);
    // Two losses and the win make 3 attempts, 2 of them failed before the first win and none since
    // it.
    EXPECT_THAT((std::vector{first.Attempts(), first.FailedAttemptsToWin(), first.FailedAttemptsSinceWin()}),
                ElementsAre(3, 2, 0));
    EXPECT_EQ(Player().UnlockedLevel(), 2);
    Win(2, 3, 9000);
    // Stars are 2 + 3, and only level 2 was won at the first attempt. The losses end with the
    // first win, so the streak is 2, while all 4 rounds count.
    EXPECT_THAT((std::vector{stats.Stars(), stats.BeatenLevels(), stats.FirstAttemptWins(), stats.CurrentWinStreak(),
                             stats.TotalRoundsPlayed()}),
                ElementsAre(5, 2, 1, 2, 4));

    Win(1, 1, 4000);
    EXPECT_THAT((std::vector{first.Stars(), first.Score(), stats.Stars(), Player().UnlockedLevel()}),
                ElementsAre(2, 5000, 5, 3))
        << "A worse result changes nothing";
    // A better result replaces the old one instead of adding to it: the total goes from 5 to 5 - 2
    // + 3 = 6.
    Win(1, 3, 6000);
    EXPECT_THAT((std::vector{first.Stars(), first.Score(), stats.Stars(), Player().UnlockedLevel()}),
                ElementsAre(3, 6000, 6, 3));
}

TEST_F(PlayerTest, ALevelThatWaitsOnAnotherDeviceIsNotLost) {
    // Changes the stored device id and returns level 2 and the win streak as that device sees
    // them. Some calls below only need the change and drop the result.
    const auto standOn = [this](const std::string &device) {
        Preferences::Current().SetText("deviceId", device);
        const LevelData second = Get<Levels>()[2];
        return std::vector{second.Attempts(), second.FailedAttemptsToWin(), second.FailedAttemptsSinceWin(),
                           Get<Stats>().CurrentWinStreak()};
    };
    const std::string phone = Device::UniqueId();
    Win(1, 1, 100);
    Load(2);
    // An open level counts as a failed attempt only on the device that opened it. The tablet still
    // sees the streak of 1 from level 1, while the phone sees 0 until a result arrives.
    EXPECT_THAT(standOn("tablet"), ElementsAre(0, 0, 0, 1));
    EXPECT_THAT(standOn(phone), ElementsAre(1, 1, 1, 0));
    Restart();
    // The restart settles the level left open on the phone, so the loss now shows on the tablet
    // too.
    EXPECT_THAT(standOn("tablet"), ElementsAre(1, 1, 1, 0)) << "The game has ended in it";

    standOn(phone);
    Load(2);
    standOn("tablet");
    Win(2, 1, 100);
    // The tablet adds its own winning attempt to the 1 settled before, which makes 2. The attempt
    // still open on the phone isn't among them.
    EXPECT_THAT(standOn("tablet"), ElementsAre(2, 1, 0, 1));

    // The level is open on the phone while the player plays others on the tablet.
    Stats &stats = Get<Stats>();
    // Opens level 3 on the phone at a streak of 3, changes the streak on the tablet and returns to
    // the phone for the result.
    const auto loadWhileTabletGetsTo = [&](int32_t streak) {
        standOn(phone);
        stats.SetCurrentWinStreak(3);
        Load(3);
        standOn("tablet");
        stats.SetCurrentWinStreak(streak);
        standOn(phone);
    };
    for (const int32_t streak : {0, 5}) {
        loadWhileTabletGetsTo(streak);
        Services::Event()->Dispatch<LevelPreWinEvent>();
        // The win builds on the tablet's streak, not on the 3 from when the level was opened: 0
        // gives 1 and 5 gives 6.
        EXPECT_EQ(stats.CurrentWinStreak(), streak + 1);
    }
    loadWhileTabletGetsTo(5);
    Services::Event()->Dispatch<LevelLoseEvent>();
    EXPECT_EQ(stats.CurrentWinStreak(), 0);
}

TEST_F(PlayerTest, TheLastLevelOfAllIsBeatenOnce) {
    const int32_t last = Player().MaxLevel();
    Player().SetUnlockedLevel(last + 100);
    // The unlocked level is capped at the highest one there is.
    EXPECT_EQ(Player().UnlockedLevel(), last);
    Player().SetUnlockedLevel(1);
    Win(last, 3, 9000);
    Win(last, 1, 2000);
    // No level follows the last one, so winning it leaves the unlocked level there. The second,
    // weaker win adds neither stars nor a beaten level.
    EXPECT_EQ(Player().UnlockedLevel(), last);
    EXPECT_THAT((std::vector{Get<Levels>()[last].Stars(), Get<Stats>().Stars(), Get<Stats>().BeatenLevels()}),
                ElementsAre(3, 3, 1));
}

TEST_F(PlayerTest, ARestartKeepsEverything) {
    Win(1, 3, 7000);
    Lose(2);
    const int32_t spoons = Booster("SpoonBooster").Quantity();
    // The starting count isn't fixed here; it only has to leave some spoons after one is used.
    ASSERT_GT(spoons, 1);
    Booster("SpoonBooster").Consume(1);
    Booster("BeeBooster").Add(4);
    Get<SelectedBoosters>().SetCount("BeeBooster", 2);

    Restart();
    EXPECT_EQ(Player().UnlockedLevel(), 2);
    EXPECT_EQ(Get<Levels>()[1].Score(), 7000);
    EXPECT_EQ(Get<Levels>()[1].Stars(), 3);
    EXPECT_EQ(Get<Levels>()[2].Attempts(), 1);
    EXPECT_EQ(Get<Stats>().CurrentWinStreak(), 0);
    EXPECT_EQ(Booster("SpoonBooster").Quantity(), spoons - 1);
    EXPECT_EQ(Booster("BeeBooster").Quantity(), 4);
    EXPECT_EQ(Booster("OvenMittBooster").Quantity(), 3) << "Not touched yet";
    EXPECT_EQ(Get<SelectedBoosters>().GetCount("BeeBooster"), 2);
}

TEST_F(PlayerTest, NoMoreIsSelectedThanOwned) {
    const SelectedBoosters &selected = Get<SelectedBoosters>();
    IBooster &booster = Booster("BombBreakerBooster");
    booster.SetQuantity(2);
    selected.SetCount("BombBreakerBooster", 5);
    EXPECT_EQ(selected.GetCount("BombBreakerBooster"), 2);
    EXPECT_EQ(selected.Increment("BombBreakerBooster"), 2);
    booster.Consume(1);
    EXPECT_EQ(selected.GetCount("BombBreakerBooster"), 1);
    booster.Add(1);
    // The count stays at 1 although 2 are owned again, so the drop to 1 was stored and not just
    // worked out on reading.
    EXPECT_EQ(selected.GetCount("BombBreakerBooster"), 1);
    EXPECT_EQ(selected.Decrement("BombBreakerBooster"), 0);
    EXPECT_EQ(selected.Decrement("BombBreakerBooster"), 0);
    selected.SetCount("BombBreakerBooster", -1);
    EXPECT_EQ(selected.GetCount("BombBreakerBooster"), 0) << "As a damaged file may say";
    selected.SetCount("NoBooster", 1);
    EXPECT_EQ(selected.GetCount("NoBooster"), 0);
}

TEST_F(PlayerTest, UsingABoosterTakesItUnlessItIsFree) {
    std::vector<std::string> reports;
    Services::Event()->AddEventHandler<PowerUpEvent>(
        [&](PowerUpEvent &event) { reports.push_back(event.ItemID + ToText(event.ItemQuantity) + event.TypeCD); });
    IBooster &spoon = Booster("SpoonBooster"), &bomb = Booster("BombBreakerBooster");
    spoon.SetQuantity(7);
    bomb.SetQuantity(7);
    // The first argument of Use decides whether the booster is taken and reported. Spoons go from
    // 7 to 6 and bombs from 7 to 5; the postgame use passes false and changes nothing.
    spoon.CreateTrackableBooster("ingame", 1, false, false).Use(true, false);
    bomb.CreateTrackableBooster("pregame", 2, false, false).Use(true, false);
    bomb.CreateTrackableBooster("postgame", 1, false, false).Use(false, false);
    EXPECT_EQ(spoon.Quantity(), 6);
    EXPECT_EQ(bomb.Quantity(), 5);

    for (const std::string name : {"SpoonBooster", "BombBreakerBooster"}) {
        EnableUnlimitedBooster event;
        event.boosterName = name;
        Services::Event()->Dispatch(event);
    }
    // While a booster is unlimited, Quantity shows a fixed count in place of the owned one.
    // Unloading the level brings back 6 and 5, as the use in between took nothing.
    EXPECT_EQ(spoon.Quantity(), 1);
    EXPECT_EQ(bomb.Quantity(), 3);
    spoon.CreateTrackableBooster("ingame", 1, false, false).Use(!spoon.IsUnlimitedModifierActive(), true);
    Services::Event()->Dispatch<LevelUnloadComplete>();
    EXPECT_EQ(spoon.Quantity(), 6);
    EXPECT_EQ(bomb.Quantity(), 5);
    EXPECT_THAT(reports, ElementsAre("SpoonBooster1ingame", "BombBreakerBooster2pregame"));
}

TEST(LevelUtilTest, RoomsNameEpisodeAndGame) {
    // Episode 1 has 5 levels, episode 2 has 10, episodes 3 to 10 have 15 and later ones 20. Level
    // 17 is thus the second of episode 3, which starts at 16.
    for (const auto &[level, room] :
         {std::pair(5, "1_5"), {6, "2_1"}, {17, "3_2"}, {100, "8_10"}, {135, "10_15"}, {136, "11_1"}}) {
        EXPECT_EQ(LevelUtil::GetRoomIdFromLevel(level), room);
        const auto [episode, game] = LevelUtil::ParseEpisodeAndGameString(room);
        EXPECT_EQ(LevelUtil::GetLevelIdFromEpisodeGameTuple(episode, game), level);
    }
    // Episode 0 isn't rejected: the 20-level step of the late episodes is carried back, 136 + 20 *
    // (0 - 11) = -84.
    EXPECT_EQ(LevelUtil::GetLevelIdFromEpisodeGameTuple(0, 1), -84);
    // Without an underscore the whole number is the game, in episode 0. Digits after a second
    // underscore join the game number, and text that is no number gives -1 for both.
    EXPECT_EQ(LevelUtil::ParseEpisodeAndGameString("12"), std::pair(0, 12));
    EXPECT_EQ(LevelUtil::ParseEpisodeAndGameString("3_7_2"), std::pair(3, 72));
    EXPECT_EQ(LevelUtil::ParseEpisodeAndGameString("3a"), std::pair(-1, -1));
}

TEST(LevelUtilTest, TheFirstEpisodesAreShorter) {
    struct Case {
        int32_t level, episode, first, last;
    };
    // The first entry names Case so that the list has a type; the others follow it. Level -1 falls
    // into episode 1, and 176 opens episode 13 because 136 + 2 * 20 = 176.
    for (const auto &[level, episode, first, last] : {Case{-1, 1, 1, 5},
                                                      {5, 1, 1, 5},
                                                      {6, 2, 6, 15},
                                                      {15, 2, 6, 15},
                                                      {16, 3, 16, 30},
                                                      {135, 10, 121, 135},
                                                      {136, 11, 136, 155},
                                                      {176, 13, 176, 195}}) {
        EXPECT_EQ(LevelUtil::GetEpisodeFromLevel(level), episode) << level;
        EXPECT_EQ(LevelUtil::GetEpisodeLevelRange(episode), std::pair(first, last)) << level;
    }
}
