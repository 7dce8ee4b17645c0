/*
 * Follows a player's league points from UpdateScore to the backend, through the end of a season
 * and into the rewards and perks of its tier. Seasons end by moving the clock on by the league's
 * own timer, and restarts and lost connections are played by stopping the backend and starting a
 * device again. The score sent is the season's running total, so an update that failed is made
 * good by the next one that gets through.
 */
#include "Game/Leagues/LeagueFixture.h"

#include "Game/Leagues/LeagueFeatureModifiers.h"

#include "Foundation/Files.h"
#include "StandIns/Backend/Rankings/LeagueTables.h"

namespace Tarrowby {
namespace {

// Feeds fixed inputs through the three modifiers, so a tier without effect gives back 1801, 5 and
// 1.
static std::tuple<int32_t, int32_t, float> Perks() {
    return {Norvex::ServiceRef<ILeagueTierHeartsFeatureModifier>()->Apply(1801),
            Norvex::ServiceRef<ILeagueTierMaxHeartsFeatureModifier>()->Apply(5),
            Norvex::ServiceRef<ILeagueTimedRewardFeatureModifier>()->Apply(1)};
}

TEST_F(LeagueTest, PointsThatDidNotGetThroughGoAlongWithTheNextOnesOrAfterAFetch) {
    ASSERT_TRUE(Add(8));
    backend.AddFault("/leagues/", StandIns::Fault::Silent());
    EXPECT_FALSE(Add(3));
    // The failed 3 still counts on the device: 8 + 3 = 11.
    EXPECT_EQ(League().CurrentSeasonScore(), 11);
    const auto first = League().UpdateScore(2);
    // Refused at once because the update of 2 is still under way. The 50 is dropped entirely, so
    // the total sent is 8 + 3 + 2 = 13.
    EXPECT_EQ(MessageOf(League().UpdateScore(50)->Exception()),
              "UpdateScoreNotReadyException:[IsActive:True],[CurrentSeason:True],[updateScoreInProgress:True]");
    StepUntil([&] { return first->IsDone(); });
    EXPECT_EQ(Convert<int32_t>(LastScoreSent()), 13);

    backend.Stop();
    Start("phone");
    // Without a backend the points are kept on the device: 13 + 4 = 17. No further points are
    // added, so the fetch after entering the map has to notice the difference and send the 17.
    EXPECT_FALSE(Add(4));
    EXPECT_EQ(League().CurrentSeasonScore(), 17);
    backend.Start();
    int resolved = 0;
    League().OnScoreDisparityResolved.Add([&] { ++resolved; });
    StepUntil([] { return IsSignedIn(); });
    // Entering the map soon after a fetch does not lead to another one, so time has to pass first.
    StepSeconds(61);
    EnterMap();
    StepUntil([&] { return resolved == 1; });
    EXPECT_EQ(Convert<int32_t>(LastScoreSent()), 17);
    EXPECT_EQ(League().CurrentSeasonScore(), 17);
}

TEST_F(LeagueTest, ASeasonsEndPaysItsTierOnceAndBringsTheNextTiersPerks) {
    EXPECT_FALSE(League().CanClaimRewards());
    EXPECT_EQ(Perks(), std::tuple(1801, 5, 1.f));
    ASSERT_TRUE(Add(75));
    const std::string ended = League().CurrentSeason()->SeasonId;
    clock.Advance(TimeSpan::FromMilliseconds(League().timer));
    StepUntil([] { return League().CurrentTier() == 1; });
    EXPECT_EQ(League().PreviousSeason()->SeasonId, ended);
    EXPECT_EQ(League().PreviousSeasonScore(), 75);
    EXPECT_EQ(League().CurrentSeasonScore(), 0);

    const int32_t coins = Coins();
    League().CheckForRewards();
    League().CheckForRewards();
    // Pays the 25 coins of tier 0, in which the season was played, not the 1000 of tier 1 that the
    // player has just reached, and the second call adds nothing.
    EXPECT_EQ(Coins(), coins + 25);

    Step(5, frame);
    backend.Stop();
    Start("phone");
    EXPECT_FALSE(League().CanClaimRewards());
    EXPECT_EQ(Coins(), coins + 25);
    // Tier 1 gives 1801 * 0.75 = 1350.75, cut to 1350, then 5 + 2 = 7 hearts and 1 * 1.5.
    EXPECT_EQ(Perks(), std::tuple(1350, 7, 1.5f));
    League().forcedTier = 2;
    // The unreadable maxHearts leaves the 5 unchanged and logs one error. The other two perks of
    // tier 2 are not set by the fixture, yet they still take effect.
    EXPECT_EQ(Perks(), std::tuple(1710, 5, 1.1f));
    EXPECT_THAT(std::exchange(errors, {}), testing::SizeIs(1));
    League().forcedTier.reset();
}

TEST_F(LeagueTest, TwoDevicesOfATeamEndASeasonTogether) {
    ASSERT_TRUE(Add(40));
    PlayInTeam("teammate");
    ASSERT_TRUE(Add(35));
    clock.Advance(TimeSpan::FromMilliseconds(League().timer));

    // Both devices see the team's total of 40 + 35 = 75, and each player gets the 25 coins
    // separately.
    for (const std::string_view device : {"phone", "teammate"}) {
        PlayInTeam(device);
        EXPECT_EQ(League().CurrentTier(), 1) << device;
        EXPECT_EQ(League().PreviousSeasonScore(), 75) << device;
        const int32_t coins = Coins();
        League().CheckForRewards();
        EXPECT_EQ(Coins(), coins + 25) << device;
    }
}

TEST_F(LeagueTest, ASeasonWhoseRecordIsGoneIsNotPaidAgain) {
    const std::string ended = League().CurrentSeason()->SeasonId;
    backend.Stop();
    // The season ends while the backend is stopped, so the reward is claimed from what the device
    // knows by itself.
    clock.Advance(TimeSpan::FromMilliseconds(League().timer) + TimeSpan::FromSeconds(5));
    ASSERT_TRUE(League().CanClaimRewards());
    League().CheckForRewards();

    clock.Advance(TimeSpan::FromDays(15));
    backend.Start();
    StepUntil([] { return League().CurrentActiveSeason(); });
    EXPECT_EQ(League().PreviousSeason()->SeasonId, ended);
    // The player's record of the season has been dropped by now, while the league still names it
    // as the previous season. The missing record must not make it claimable again.
    EXPECT_THAT(Player().GetComponent<Leagues>()->GetKeys(), testing::Not(testing::Contains(ended)));
    EXPECT_FALSE(League().CanClaimRewards());
}

TEST_F(LeagueTest, SeasonsAreFetchedSparinglyAndBelongToOneTeamAndPlayer) {
    ASSERT_TRUE(Add(8));
    const size_t before = Fetches();
    EnterMap();
    Step(20, frame);
    EXPECT_EQ(Fetches(), before);

    Join("team-03");
    EXPECT_EQ(League().CurrentSeasonScore(), 0);
    StepUntil([] { return League().CurrentSeason(); });
    ASSERT_TRUE(Add(1));
    EXPECT_EQ(League().CurrentSeasonScore(), 1);

    // Stands for points that the player has won on another device.
    backend.Steer<StandIns::LeagueTables>()->SetScore("team-03", PlayerId(), 20);
    StepSeconds(31);
    EnterMap();
    Step(5, frame);
    // Adds to the score fetched from the backend, 20 + 1 = 21, and not to the 1 that this device
    // knew before.
    ASSERT_TRUE(Add(1));
    EXPECT_EQ(League().CurrentSeasonScore(), 21);

    Norvex::Services::Event()->Dispatch<PlayerChanging>();
    EXPECT_FALSE(League().CurrentSeason());
    EXPECT_EQ(KeptSeasons::Load().teamId, "");
    // Cuts the file off in the middle of a key. Loading must then give an empty record rather than
    // the team named in the readable part.
    WriteFile(Folders::PersistentData() / "leagues/seasons.json", "{\"teamId\": \"team-03\", \"seas");
    EXPECT_EQ(KeptSeasons::Load().teamId, "");
}

}
}
