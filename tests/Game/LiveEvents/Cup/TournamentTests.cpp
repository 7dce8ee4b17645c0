/*
 * Follows a season made of two races, held together by a quest, and the league the player moves
 * through. Competitions takes the place of the controller and gives the same ranked group for
 * whatever id is asked. TournamentTest binds it as a service before it starts the quest. After
 * that, End and the dispatched events drive the season, and the tests read back statuses, ranks,
 * news and paid rewards. The set of claimable races is the state that decides whether a season is
 * still open.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Cup/TournamentConfig.h"
#include "Game/LiveEvents/Cup/TournamentManager.h"
#include "Game/LiveEvents/Cup/TournamentQuestModel.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Format.h"
#include "GameServices/pvp/PVPEventManager.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// All competitions have the same group of players, and four brackets of prizes, down to the eighth place.
struct Competitions final : IPVPController {
    Competitions(const std::vector<int32_t> &scores, size_t own) {
        Rank(scores, own);
        List brackets;
        // The brackets overlap, as they all begin at 0, so only their ends tell them apart.
        for (const int32_t to : {1, 3, 6, 8})
            brackets.Add(Dictionary{{"from", 0}, {"to", to}});
        event.FromObject(Dictionary{{"groupSize", int32_t(scores.size())},
                                    {"finalRewards", brackets},
                                    {"endTime", int64_t(99'999'999'999'999)}});
    }
    void Rank(const std::vector<int32_t> &scores, size_t own) {
        Dictionary users;
        // The position in scores gives the id: the player at own gets the local user's id, and the
        // others are "pid0", "pid1" and so on.
        for (size_t i = 0; i < scores.size(); ++i)
            users.Set(i == own ? PVPGroup::UserId() : "pid" + ToText(int32_t(i)),
                      Dictionary{{"currentVal", scores[i]}});
        group.FromObject(Dictionary{{"users", users}});
    }
    IPVPEvent *GetEvent(std::string_view) const override { return &event; }
    IPVPGroup *GetGroup(std::string_view) const override { return hasGroup ? &group : nullptr; }
    // The set is ordered by std::less<>, which lets it look up a string_view without making a
    // std::string first.
    bool MayBeClaimed(std::string_view id) const override { return claimable.contains(id); }

    bool Enabled() const override { return true; }
    void SetEnabled(bool) override {}
    const EventMap &Events() const override { return events; }
    const GroupMap &Groups() const override { return groups; }
    const ConfigMap<std::vector<IntermediateReward>> &IntermediateRewards() const override { return intermediate; }
    const ConfigMap<FinalReward> &FinalRewards() const override { return finals; }
    void ForceCheck() override {}
    void Check() override {}
    void UpdateScore() override {}
    void ClaimFinalReward(const std::string &) override {}
    void AckFinalReward(const std::string &) override {}
    void TestRewardFlow(int32_t) override {}

    // Mutable, because the const getters hand out pointers through which the objects can be
    // changed.
    mutable PVPEvent event;
    mutable PVPGroup group;
    bool hasGroup = true;
    std::set<std::string, std::less<>> claimable{"race-1", "hunt-1"};
    EventMap events;
    GroupMap groups;
    ConfigMap<std::vector<IntermediateReward>> intermediate;
    ConfigMap<FinalReward> finals;
};

struct TournamentTest : QuestsTest {
    void Begin(const std::vector<int32_t> &scores, size_t own) {
        competitions = std::make_shared<Competitions>(scores, own);
        Services::Container().BindInstance<IPVPController>(competitions);
        rewards.emplace().Add("Coins");
        // Thresholds are shares of the group: 0.25 of four players is one. League 1 demotes only
        // in the last event, and league 2 has no entry, so nobody moves there.
        Services::Config()->Get<TournamentConfig>()->FromObject(Json::Parse(R"({"enabled": true,
            "promotion": {"leagueData": {"0": {"threshold": 0.25}, "1": {"threshold": 0.01}},
                "encourageMaxDisplayCount": 1},
            "encourage": {"leagueData": {"0": {"threshold": 0.1}}, "encourageMaxDisplayCount": 1},
            "demotion": {"leagueData": {"0": {"threshold": 0.3}, "1": {"threshold": 0.3, "lastEventOnly": true}}}})"));
        Add<TournamentQuestModel>();
        // The bonuses go by the number of races claimed, 5 coins for the first and 7 for the
        // second. The 50 coins come on top when the season ends.
        StartQuests(
            R"({"cup-1": {className: "TournamentQuestModel", unlock: {eval: "1 == 1"}, data: {PVPEvents: ["race-1", "hunt-1"],
            lastPVPEvent: "hunt-1", nextId: "cup-2", rewardsDict: {bonus_1: {key: "Coins", quantity: 5},
            bonus_2: {key: "Coins", quantity: 7}, end_2: [{key: "Coins", quantity: 50}, 3]}}}})");
        Client().ActivateQuest("cup-1");
        Step(2);
    }
    // The first letters of all players' statuses ("rise", "fall" …), from the first place to the last.
    std::string Statuses(int32_t league, bool isLast) {
        std::string text;
        for (const TournamentUserData &user : manager.ProcessUserTournamentStatus(league, "race-1", isLast))
            text += user.TournamentStatus[0];
        return text;
    }
    // Ends a competition for the player. Its id leaves claimable only after the dispatch, so a
    // handler that runs within it still finds the race claimable, while a second call for the same
    // id finds it gone.
    void End(const std::string &competition) {
        PVPEventShowEndFlow ended;
        ended.EventId = competition;
        Services::Event()->Dispatch(ended);
        competitions->claimable.erase(competition);
    }

    std::shared_ptr<Competitions> competitions;
    std::optional<TestRewards> rewards;
    TournamentManager manager;
};

TEST_F(TournamentTest, WhoHasAsMuchAsTheLastGoesWithHim) {
    Begin({90, 80, 80, 70, 60, 50, 30, 30, 30, 20}, 0);
    // The share of 0.25 reaches into the two players with 80, so both rise with the first. At the
    // other end 0.3 of ten names three, with 30, 30 and 20, and the third player with 30 goes with
    // them, which makes four.
    EXPECT_EQ(Statuses(0, false), "pppnnndddd");
    EXPECT_EQ(Statuses(1, false), "pnnnnnnnnn") << "a share names at least one, and that one isn't meant for this race";
    EXPECT_EQ(Statuses(1, true), "pnnnnndddd");
    EXPECT_EQ(Statuses(2, true), "nnnnnnnnnn");
    competitions->hasGroup = false;
    EXPECT_EQ(Statuses(0, false), "");
    EXPECT_EQ(manager.GetLocalUserTournamentStatus("race-1"), "none");
}

TEST_F(TournamentTest, APlayerRisesAndTheSeasonIsPaidOnce) {
    Begin({90, 80, 70, 60}, 0);
    End("race-1");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 5");
    // The raw rank has risen at once, while GetLeagueRank stays at the old league until
    // FinalizeTournamentData is called.
    EXPECT_EQ(std::pair(manager.GetLeagueRank("cup-1"), manager.GetLeagueRankRaw("cup-1")), std::pair(0, 1));
    EXPECT_EQ(manager.GetModel("cup-1")->news.TournamentStatus, "promotion");
    manager.FinalizeTournamentData("cup-1");
    EXPECT_EQ(manager.GetLeagueRank("cup-1"), 1);

    // The second time hunt-1 can't be claimed any more, so its bonus and the season's prize must
    // still come once.
    for (int time = 0; time < 2; ++time)
        End("hunt-1");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 7, Coins: 50");
    EXPECT_FALSE(manager.GetModel("cup-1")->IsActive());
    EXPECT_EQ(manager.GetLeagueRankRaw("cup-2"), 2);
    End("elsewhere");
    EXPECT_EQ(rewards->TakeGranted(), "");
}

TEST_F(TournamentTest, WhoMissesTheLastRaceIsPaidForTheSeasonOnce) {
    PVPEventEndedWithoutScore missed;
    missed.EventId = "hunt-1";
    Begin({90, 80, 70, 60}, 0);
    Services::Event()->Dispatch(missed);
    EXPECT_EQ(rewards->TakeGranted(), "") << "he has run no race of this season";
    // The second bonus is refused, since it is for the same race.
    End("race-1");
    End("race-1");
    EXPECT_EQ(TakeErrors().size(), 1);
    // Throws away the bonus of the race, so that the check below sees the season's prize alone.
    rewards->TakeGranted();
    const gs::pvp::EventOverError over;
    // Two failed groups and the missed race all tell of the end, yet the 50 coins may come only
    // once.
    for (const std::string race : {"race-1", "hunt-1"})
        Services::Event()->Dispatch(PVPControllerGetGroupFailed(&over, race));
    Services::Event()->Dispatch(missed);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    EXPECT_FALSE(manager.GetModel("cup-1")->IsActive());
    EXPECT_EQ(manager.GetLeagueRankRaw("cup-2"), 2);
}

TEST_F(TournamentTest, ARaceThatIsClaimedAfterTheLastOneStillCountsForTheSeason) {
    Begin({90, 80, 70, 60}, 0);
    // The last race is claimed first and still brings bonus_1, since the order of claiming counts
    // and not which race it is.
    End("hunt-1");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 5");
    // race-1 is still claimable, so this check must not close the season although its last race is
    // done.
    Services::Event()->Dispatch<PVPControllerCheckComplete>();
    EXPECT_TRUE(manager.GetModel("cup-1")->IsActive());
    End("race-1");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 7, Coins: 50");
    EXPECT_EQ(manager.GetLeagueRankRaw("cup-2"), 2);
}

TEST_F(TournamentTest, AScoreBringsAnEncouragementOnlySoOften) {
    Begin({90, 80, 70, 60}, 1);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<TournamentEncourageEvent>([&](TournamentEncourageEvent &event) {
        // Both races have the same group, so news of the other one is left out.
        if (event.PVPEventId == "race-1")
            told.push_back(
                Format("{0} {1} {2}", event.EncourageTournamentStatus, event.Position, event.PromotePosition));
    });
    const auto score = [&](const std::vector<int32_t> &scores) {
        // Returns what was told since the last call and empties the list, so that each check sees
        // the effect of its own scores.
        competitions->Rank(scores, 1);
        Services::Event()->Dispatch<PVPControllerUpdateScoreComplete>();
        return std::exchange(told, {});
    };
    EXPECT_THAT(score({90, 80, 70, 60}), testing::ElementsAre("encourage 1 1"));
    EXPECT_THAT(score({90, 85, 70, 60}), testing::IsEmpty()) << "he stands as before";
    EXPECT_EQ(manager.GetModel("cup-1")->news.EncouragementStatus, "encourage");
    manager.IncEncourageDisplayCount("race-1");
    // Positions count from 0: with 95 against 90 the player has gone from 1 to 0.
    EXPECT_THAT(score({90, 95, 70, 60}), testing::ElementsAre("promotion 0 0"));
    // With 99 against 95 he is second again, which would call for another encouragement. But
    // encourageMaxDisplayCount is 1, and IncEncourageDisplayCount has used that up.
    EXPECT_THAT(score({99, 95, 70, 60}), testing::IsEmpty()) << "he has been told once";
}

}
}
