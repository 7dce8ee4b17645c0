/*
 * Checks how the leagues model turns won levels into points, carries the player from one season to
 * the next, and feeds the standings and perks on the teams screen. Wins are handed to the model's
 * OnLevelEnd directly, and the scores are read back from the requests the backend received. The
 * screen tests set the model's state or the tier themselves, build the views from their templates
 * and compare the texts shown.
 */
#include "Game/Leagues/LeagueFixture.h"

#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesBenefitItem.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"
#include "Game/Leagues/Tab/LeaguesTeamItem.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

class LeaguesModelTest : public LeagueTest {
protected:
    static LeaguesModel &Model() { return *Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<LeaguesModel>(); }

    // Wins the highest unlocked level, or with isReplay an older one.
    void Win(int32_t attempts, bool isReplay = false) {
        // The bool counts as 1 here, so a replay plays the level just below the highest unlocked
        // one.
        const int32_t level = Player().UnlockedLevel() - isReplay;
        Norvex::ServiceRef<ILevelDataPayload>()->SetCurrentLevel(level);
        // Set before the event is handed over, because the points depend on the attempts stored
        // for the level.
        Norvex::ServiceRef<ILevelProgressionManager>()->Levels()[level].SetAttempts(attempts);
        MatchGame::LevelPreWinEvent event;
        event.levelNumber = level;
        event.isLevelingUp = !isReplay;
        Model().OnLevelEnd(event);
    }
    size_t ScoresSent() { return backend.Requests("/score").size(); }
    void LetScoresArrive() { Step(10, frame); }
    // Shows the tab of the leagues in the hub of the teams screen.
    static LeaguesBindable &ShowTab() {
        SceneObject *hub = Instantiate(ContentLoader::Current().Load<Template>("teams/Hub")->Root());
        return *hub->GetComponentInChildren<LeaguesBindable>(true);
    }
};

TEST_F(LeaguesModelTest, FewerAttemptsBringMorePointsAndAReplayNone) {
    EXPECT_THAT(Model().GetConfigScoreByAttempts(), testing::ElementsAre(5, 3, 1));
    // Each total includes the wins before it: 5, 5 + 3 = 8, 8 + 1 = 9 and 9 + 1 = 10. Seven
    // attempts lie beyond the list of three scores and earn its last one.
    const std::pair<int32_t, int32_t> wins[] = {{1, 5}, {2, 8}, {3, 9}, {7, 10}};
    for (const auto &[attempts, total] : wins) {
        Win(attempts);
        LetScoresArrive();
        EXPECT_EQ(Convert<int32_t>(LastScoreSent()), total) << attempts;
    }
    EXPECT_EQ(Model().CurrentProgress(), 10);
    EXPECT_EQ(Model().GetMyLeaguesTeam()->Score(), 10);
    const size_t sent = ScoresSent();
    Win(1, true);
    LetScoresArrive();
    EXPECT_EQ(ScoresSent(), sent);
}

TEST_F(LeaguesModelTest, PointsAreKeptWhileAnUpdateIsUnderWay) {
    ShowTab();
    LetScoresArrive();
    Win(1);
    // Comes while the update of the first win is still under way, when the league refuses another.
    // The model has to hold these points back and send them later: 5 + 5 + 1 = 11.
    Win(1);
    LetScoresArrive();
    Win(3);
    LetScoresArrive();
    EXPECT_EQ(Convert<int32_t>(LastScoreSent()), 11);
}

TEST_F(LeaguesModelTest, APastSeasonStaysOnShowUntilItHasBeenSeen) {
    ASSERT_TRUE(Add(75));
    StepUntil([] { return !Model().leaguesTeams.empty(); });
    const std::string past = Model().SeasonId();
    EXPECT_FALSE(Model().CheckForNewSeason());
    clock.Advance(TimeSpan::FromMilliseconds(League().timer));
    StepUntil([&] { return League().CurrentActiveSeason() && Model().CurrentSeasonId() != past; });
    // Earned in the new season. The model nevertheless goes on showing the past one until
    // StartNewSeason is called.
    Win(1);
    LetScoresArrive();
    EXPECT_EQ(Model().SeasonId(), past);
    EXPECT_TRUE(Model().CheckForNewSeason());

    bool isSynced = false;
    // Brings back the past season's standings, so the score is 75 in tier 0, without the points of
    // the win above.
    Model().SyncPreviousSeason([&] { isSynced = true; });
    StepUntil([&] { return isSynced; });
    EXPECT_EQ(Model().GetMyLeaguesTeam()->Score(), 75);
    EXPECT_EQ(Model().LeaguesTier(), 0);
    Model().GetMyLeaguesTeam()->SetRank("2");
    Texts told;
    Norvex::Services::Event()->AddEventHandler<AchievementUpdateEvent>([&](AchievementUpdateEvent &event) {
        told.push_back(
            Format("{0} with {1} as number {2}", *event.TaskId, *event.TaskCurrentQuantity, *event.CompletionRate));
    });
    Norvex::Services::Event()->AddEventHandler<AchievementStartEvent>(
        [&](AchievementStartEvent &event) { told.push_back("begins " + event.Data["season_id"]); });
    // Closes the past season before it opens the next. The events have to come in this order, and
    // the first two still carry the old score and the rank set above.
    Model().StartNewSeason();
    EXPECT_THAT(told, testing::ElementsAre("end with 75 as number 2", "promoted with 75 as number 2",
                                           "begins " + Model().CurrentSeasonId()));
    EXPECT_FALSE(Model().CheckForNewSeason());
    EXPECT_EQ(Model().LeaguesTier(), 1);
    EXPECT_EQ(Model().PreviousTier(), 0);
    EXPECT_EQ(Model().PrevSeasonId(), past);
}

TEST_F(LeaguesModelTest, ASyncEndsAlsoWithoutTeamsAndWithoutTheirNames) {
    int synced = 0;
    const LeaguesModel::SeasonTeams none;
    Model().SyncRemoteToLocalData(&none, [&] { ++synced; });
    // Without teams there is nothing to wait for, so the callback has run before the call returns.
    EXPECT_EQ(synced, 1);
    // With the backend stopped the team's name cannot arrive. The sync must still end after little
    // more than a second.
    backend.Stop();
    Kelvane::LeaguesSdk::SeasonTeam unknown;
    unknown.TeamId = "nobody";
    const LeaguesModel::SeasonTeams one{unknown};
    Model().SyncRemoteToLocalData(&one, [&] { ++synced; });
    StepSeconds(1.1);
    Step(2, frame);
    EXPECT_EQ(synced, 2);
    // Leaves time for a late failure of the name request, which must not run the callback a second
    // time.
    StepSeconds(120);
    EXPECT_EQ(synced, 2);
    errors.clear();
}

// Reads the rows in the order of the list's children. Teams are recognized by their component and
// the upper line by its name, and whatever is left is written as "v".
std::string RowsOf(const LeaguesLeaderboardBindable &standings) {
    std::string rows;
    for (const Transform *row :
         standings.GetTransform()->Parent()->Find("Views/League/Standings/List/View/Items")->Children()) {
        const bool isTeam = row->GetComponent<LeaguesTeamItem>();
        const bool isUpper = row->Name().starts_with("PromotionLine");
        rows += (rows.empty() ? "" : " ") + (isTeam    ? row->Find("Place/Rank")->GetComponent<Label>()->Text()
                                             : isUpper ? "^"
                                                       : "v");
    }
    return rows;
}

// Writes each row as its rank, the line below those who rise as "^", and the line above those who fall as "v".
TEST_F(LeaguesModelTest, StandingsShowWhoRisesAndWhoFalls) {
    struct Case {
        int32_t tier, promoted, demoted;
        std::vector<int32_t> scores;
        std::string rows;
    };
    // Equal scores share a rank and the next rank follows without a gap. Both sizes reach whole
    // ranks: in the first case 2 and 2 let ranks 1 and 2 rise and ranks 5 and 6 fall, three teams
    // each. Teams without points never rise, and they fall even with a size of 0, as in the third
    // case. Tier 0 has no falling line and tier 10 no rising one. Where the sizes overlap, rising
    // goes first, and -1 switches both lines off.
    const Case cases[] = {
        {3, 2, 2, {90, 70, 70, 40, 30, 10, 0, 0}, "1 2 2 ^ 3 4 v 5 6 6"},
        {3, 3, 0, {50, 40, 30, 30, 20}, "1 2 3 3 ^ 4"},
        {3, 3, 0, {50, 50, 40, 0, 0}, "1 1 2 ^ v 3 3"},
        {0, 3, 3, {50, 40, 30, 20, 0}, "1 2 3 ^ 4 5"},
        {10, 1, 1, {50, 40, 30}, "1 2 v 3"},
        {3, 3, 9, {50, 40, 30, 20}, "1 2 3 ^ v 4"},
        {3, 5, 1, {50, 40}, "1 2 ^"},
        {3, -1, -1, {50, 0}, "1 2"},
        {0, 3, 3, {0, 0}, "1 1"},
    };
    LeaguesLeaderboardBindable &standings = *ShowTab().LeaguesLeaderboardBindable();
    LetScoresArrive();
    for (const Case &each : cases) {
        Model().SetStateData("tier", each.tier);
        Model().SetStateData("promoteSize", each.promoted);
        Model().SetStateData("demoteSize", each.demoted);
        Model().leaguesTeams.clear();
        for (const int32_t score : each.scores) {
            const std::string id = "rival" + ToText(Model().leaguesTeams.size());
            Model().leaguesTeams.push_back(Model().CreateLeaguesTeam("test", id, {{"s", int64_t(score)}}));
        }
        standings.CleanUp();
        // Lets the rows of the previous case disappear, which would otherwise be read along with
        // the new ones.
        Step(1);
        standings.SetupTeams();
        EXPECT_EQ(RowsOf(standings), each.rows);
    }
}

TEST_F(LeaguesModelTest, ATiersPerksAreToldInWholePercents) {
    // For tier 7 a cooldown of 0.8 becomes 20 % and a factor of 1.15 becomes 15 %. For tier 8 a
    // cooldown of 1.00005 is 0 in whole percents and the extra hearts are 0, so neither gets a
    // line.
    const std::pair<int32_t, Texts> tiers[] = {
        {7, {"Hearts return 20 % faster", "Extra hearts: 2", "Timed gifts last 15 % longer", "Large chests: 2"}},
        {8, {"Timed gifts last 24 % longer", "Grand chests: 1"}},
        {11, {"A warm welcome"}},
    };
    const LeaguesBindable &tab = ShowTab();
    Step(2);
    for (const auto &[tier, expected] : tiers) {
        const SceneObject *item = Instantiate(ContentLoader::Current().Load<Template>("leagues/benefits/Tier")->Root());
        // The tier info is the same for all items, so the lines have to follow the tier passed
        // last.
        item->GetComponent<LeaguesBenefitItem>()->Initialize(&Model(), tab.CreateTierInfo(3).value(), tier);
        Texts lines;
        for (const Label *label : item->GetComponentsInChildren<Label>())
            if (label->Name() == "Text")
                lines.push_back(label->Text());
        EXPECT_EQ(lines, expected) << tier;
    }
}

}
}
