/*
 * Drives the game frame by frame and checks what it knows of the player's friends and does with
 * it: scores, rankings, island champions, network users, gifts, name checks and block pictures.
 * Several tests begin with LogInAsRobin, which signs in to the network and then links the account.
 * Tell can afterwards put chosen numbers in place of the friends' progress. Many answers arrive in
 * later frames, so tests step first and look afterwards.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/Accounts/ProfanityFilterServiceWrapper.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Friends/Scores/KingOfTheIslandManager.h"
#include "Game/Friends/Scores/TopLevelScoresUtil.h"
#include "Game/LiveEvents/IslandStroll/FakeWalk.h"
#include "Game/Player/Levels.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Social/BackendFriendsHandler.h"
#include "Engine/Social/FacebookUserHelper.h"
#include "Engine/Social/PlayerIdFromFBHelper.h"
#include "Foundation/Json.h"
#include "InboxSdk/InboxService.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

namespace Tarrowby {
namespace {

class FriendScoresTest : public DeviceTest {
protected:
    using Ranking = TopLevelScoresUtil::Ranking;

    // Robin has eight friends, from "1001" at level 4 to "1008" at level 66.
    void LogInAsRobin(int32_t level = 1) {
        PlayOn("phone", level);
        Norvex::Services::Facebook()->LoginWithReadPermissions();
        StepUntil([] { return StandIns::PhoneSheet::Shown() == "SignInSheet"; });
        StandIns::PhoneSheet::Choose("Robin Newcomb");
        StepUntil([] { return !Friends().Friends().empty(); });
        // Signing in brings the friends but not their scores, which come only after the link
        // below.
        EXPECT_THAT(Friends().ScoresByLevel(), testing::IsEmpty());
        Account().Link(NetworkAccount("901"));
        StepUntil([] { return !Friends().ScoresByLevel().empty(); });
        Step(10, frame);
    }
    template <typename T>
    T Result(const Kelvane::CommonSdk::FuturePtr<T> &future) {
        StepUntil([&] { return future->IsDone(); });
        return future->Get(0);
    }
    static IGameFriends &Friends() { return *Norvex::ServiceRef<IGameFriends>(); }
    // Gives the game the progress of some friends, as JSON by their ids. The other friends have not played.
    static void Tell(std::string_view text) {
        const Dictionary progress = Json::Parse(text).AsDictionary();
        // Friends the text leaves out get a slot too, so Populate hears of all of them and no
        // score from the login mixes into the rankings.
        for (const auto &[id, user] : Friends().Friends())
            progress.Slot(id);
        Friends().Populate(progress);
    }
    static void SetScore(int32_t level, int32_t score) { (*Player().GetComponent<Levels>())[level].SetScore(score); }
    static void AskAbout(Texts ids) {
        RequestPopulateFriends request;
        request.FriendIds = std::move(ids);
        Norvex::Services::Event()->Dispatch(request);
    }
};

TEST_F(FriendScoresTest, ALoginBringsTheFriendsWithTheirScoresAndALogOutTakesThem) {
    LogInAsRobin();
    EXPECT_EQ(Friends().LocalGameUser()->FirstName(), "Robin");
    EXPECT_EQ(Friends().Friends().size(), 8u);
    EXPECT_EQ(Friends().UnlockedByLevel(21).at(0)->FullName(), "Dario Birch");
    EXPECT_EQ(Friends().ScoresByLevel().at(21).size(), 4u);
    // Robin has no score on level 21 yet closes its ranking with 0. On level 66 there is no
    // ranking at all, not even one of Robin alone.
    EXPECT_EQ(TopLevelScoresUtil::GetTopLevelScores(21, 10)->back(), Ranking::value_type("901", 0));
    EXPECT_FALSE(TopLevelScoresUtil::GetTopLevelScores(66, 10));
    StepUntil([] { return SocialSpriteUtility::GetSpriteForGameUser("1004"); });

    // The backend tells nothing of a stranger, and what the game knows of the friends stays.
    AskAbout({"1020"});
    Step(20, frame);
    EXPECT_FALSE(Friends().Friends().contains("1020"));
    EXPECT_EQ(Friends().ScoresByLevel().at(21).size(), 4u);

    Norvex::Services::Facebook()->LogOut();
    EXPECT_THAT(Friends().Friends(), testing::IsEmpty());
    EXPECT_FALSE(TopLevelScoresUtil::GetTopLevelScores(21, 10));
    // Each also accepts an empty list, so errors about the log out are allowed but not required,
    // and any other fails the test.
    EXPECT_THAT(std::exchange(errors, {}), testing::Each(testing::HasSubstr("LogOut")));
}

TEST_F(FriendScoresTest, ARoundEndsOnceWithAllItsBatchesAndNoneOfAnEarlierOne) {
    LogInAsRobin();
    // Waits for the answers to the map's own request for the friends.
    Step(60, frame);
    std::vector<size_t> rounds;
    Norvex::Services::Event()->AddEventHandler<Norvex::BackendFriendsPopulatedEvent>(
        [&](const Norvex::BackendFriendsPopulatedEvent &event) { rounds.push_back(event.Data.Count()); });
    // The known friends stand at 0, 60 and 119 so that each falls into a different one of three
    // batches. The repeated id counts every time: merged, the list would shrink to four ids.
    Texts ids(120, "nobody");
    ids[0] = "1001", ids[60] = "1002", ids[119] = "1003";
    backend.ForgetRequests();
    AskAbout({"1008"});
    AskAbout(ids);
    Step(30, frame);
    // One event with 3 friends: the request for 1008 was overtaken, so it raises no event of its
    // own and isn't counted in this one. It was still sent, hence 1 + 3 = 4 requests.
    EXPECT_THAT(rounds, testing::ElementsAre(3));
    EXPECT_EQ(
        std::ranges::count_if(backend.Requests("/aOp"),
                              [](const StandIns::Request &sent) { return Contains(sent.body, "friends.scores"); }),
        4);
}

TEST_F(FriendScoresTest, TheWinThatPassesAFriendOrTakesTheIslandIsToldOnce) {
    LogInAsRobin(18);
    Tell(R"({"1001": {"scores": {"3": 500, "16": 500, "17": 400}}, "1002": {"scores": {"16": "x", "17": 100}}})");
    // A separate bus keeps these wins from the game's own manager, which is asked at the end.
    Norvex::EventService bus;
    KingOfTheIslandManager manager({2, 3, {GameUser()}, {800}}, bus);
    // The manager hears of the load while the old score stands, and of the win once the new one is
    // set. Reading the news uses it up, so the second look must find nothing.
    const auto win = [&](int32_t level, int32_t score) {
        MatchGame::LevelLoadComplete loaded;
        loaded.levelId = level;
        bus.Dispatch(loaded);
        SetScore(level, score);
        RoundEndEvent end;
        end.ResultType = LevelEndType::Win;
        bus.Dispatch(end);
        const std::pair news(manager.CanShowPassedAFriend(), manager.CanShowReachedFirst());
        EXPECT_FALSE(manager.CanShowPassedAFriend() || manager.CanShowReachedFirst());
        return news;
    };
    // Island 3 counts levels 16 and 17 for 1001, 500 + 400 = 900, and leaves out the 500 of level
    // 3.
    EXPECT_THAT(manager.GetKingOfTheIsland(3), testing::FieldsAre(Friends().Friends().at("1001"), 900));
    EXPECT_EQ(manager.GetKingOfTheIsland(1).score, 800);
    EXPECT_EQ(manager.GetTopPlayersOfTheIsland(3).back().user.get(), manager.LocalPlayer()) << "He sees his own score";

    EXPECT_EQ(win(3, 9000), std::pair(false, false));
    // 500 only equals the friend's score, and a tie passes nobody.
    EXPECT_EQ(win(16, 500), std::pair(false, false));
    // 200 beats the 100 of 1002 but not the 400 of 1001, so Robin's rank, counted from 0, is 1.
    // His island sum is 700, short of 900.
    EXPECT_EQ(win(17, 200), std::pair(true, false));
    EXPECT_EQ(manager.LocalPlayerLevelRank(17), 1);
    // 500 + 200 + 201 = 901 beats 900 by one point and takes the island. The next win passes 1001
    // on level 17, but Robin already leads the island, so that isn't told again.
    EXPECT_EQ(win(18, 201), std::pair(false, true));
    EXPECT_EQ(win(17, 401), std::pair(true, false));
    EXPECT_EQ(manager.GetTopPlayersOfTheIsland(3).size(), 2u);

    const IslandScore champion = Norvex::ServiceRef<IKingOfTheIslandManager>()->GetKingOfTheIsland(4);
    EXPECT_EQ(champion.user->FullName(), "Madame Brioche");
}

TEST_F(FriendScoresTest, TheWalkRanksThoseWhoHaveScoresOfIt) {
    // Id must match the quest key in the text below. TotalScore is a fixed number, not summed from
    // the scores.
    struct Walk : FakeWalk {
        std::string Id() const override { return "walk"; }
        Dictionary Scores() const override { return scores; }
        int32_t TotalScore() const override { return 30; }

        Dictionary scores{{"2", 30}};
    } walk;
    LogInAsRobin();
    Tell(R"({"1001": {"quests": {"walk": {"data": {"scores": {"1": 20, "2": 25}}}}},
             "1002": {"quests": {"walk": {"data": {"scores": {"1": 0}}}}},
             "1003": {"quests": {"walk": {"data": 5}, "other": {"data": {"scores": {"1": 99}}}}}})");
    // A score of 0 ranks, but Robin, without an entry for 1, does not. Nor does 1003: his walk
    // data is a number, and his 99 belongs to another quest.
    EXPECT_EQ(TopLevelScoresUtil::GetQuestTopLevelScores(walk, 1, 5), (Ranking{{"1001", 20}, {"1002", 0}}));
    EXPECT_EQ(TopLevelScoresUtil::GetQuestTopLevelScores(walk, 2, 1), (Ranking{{"901", 30}}));
    // 1001 has 20 + 25 = 45. The total of 1002 is 0, and here that keeps him out.
    EXPECT_EQ(TopLevelScoresUtil::GetQuestTopTotalScores(&walk, 5), (Ranking{{"1001", 45}, {"901", 30}}));
    walk.scores = nullptr;
    EXPECT_EQ(TopLevelScoresUtil::GetQuestTopLevelScores(walk, 2, 1), (Ranking{{"1001", 25}}))
        << "Before his first one";
}

TEST_F(FriendScoresTest, UsersOfTheNetworkAndThePlayerOfItsLoginCanBeLookedUp) {
    using Norvex::FacebookUserHelper, Norvex::PlayerIdFromFBHelper;
    LogInAsRobin();
    Texts told;
    const auto tellAll = [&](const FacebookUserHelper::UsersById &users) {
        for (const auto &[id, user] : users)
            told.push_back(user->FirstName() + (user->Picture()->Sprite() ? " to load" : ""));
    };
    FacebookUserHelper::GetUser("1001", "", {});
    FacebookUserHelper::GetUser("nobody", "", {});
    Step(3, frame);
    FacebookUserHelper::GetUsers({"1001", "1002", "nobody"}, "", tellAll);
    Step(3, frame);
    // No step follows this call, so Bram, known since the one before, has to be told within it.
    // Ada has a sprite after her single lookup, while Bram, fetched in a list, has none.
    FacebookUserHelper::GetUsers({"1002"}, "", tellAll);
    EXPECT_THAT(std::exchange(told, {}), testing::ElementsAre("Ada to load", "Bram", "Bram"));

    const auto lookUp = [&] {
        PlayerIdFromFBHelper::Login(
            [&](const PlayerIdFromFBHelper::Response &found) { told.push_back(found.fbId + ":" + found.playerId); },
            [&](const std::string &) { told.push_back("error"); });
        Step(5, frame);
    };
    lookUp();
    // A malformed answer still reaches the success callback, with both ids empty, while status 500
    // reaches the error callback.
    for (const auto &fault : {StandIns::Fault::Malformed(), StandIns::Fault::Status(500)}) {
        backend.AddFault("/classic/login", fault);
        lookUp();
    }
    EXPECT_THAT(told, testing::ElementsAre("901:" + PlayerId(), ":", "error"));
}

TEST_F(FriendScoresTest, ALifeGoesToAnotherDeviceOnceTheTwoAreFriends) {
    namespace Inbox = Kelvane::InboxSdk;
    using Kelvane::WendalSocialGraphSdk::WendalSocialGraph;
    const auto sendLife = [&](const std::string &player) {
        const Dictionary life{{"dataType", "send_life_v3"}, {"ttl", 600}, {"data", Dictionary()}};
        return Result(Inbox::InboxService::Service()->Create(player, Inbox::CreateMessagePayload{life}));
    };
    const std::string ann = PlayOn("phone");
    const std::string bo = PlayOn("tablet");
    // Bo holds the tablet here and isn't Ann's friend yet, so the life is refused. Ann later finds
    // just one message, which shows that the refused one left nothing.
    EXPECT_THROW(sendLife(ann), Inbox::InboxException);
    Result(WendalSocialGraph::Service()->AcceptInvite(ann, "deeplink", "1"));
    sendLife(ann);

    PlayOn("phone");
    const auto messages = Result(Inbox::InboxService::Service()->GetAll());
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0]->Sender(), bo);
}

TEST_F(FriendScoresTest, OnlyANameThatTheFilterHasPassedIsValid) {
    PlayOn("phone");
    const Norvex::ServiceRef<ProfanityFilterServiceWrapper> filter;
    EXPECT_TRUE(Result(filter->IsUserNameValid("Ann")));
    EXPECT_FALSE(Result(filter->IsGuildNameValid("Soggy Bottoms")));
    EXPECT_FALSE(Result(filter->IsGuildDescriptionValid("")));
    // The same name passed above, so an earlier verdict isn't reused, and a failed check counts as
    // not valid.
    backend.AddFault("/profanity-filter/", StandIns::Fault::Status(500));
    EXPECT_FALSE(Result(filter->IsUserNameValid("Ann")));
}

TEST_F(FriendScoresTest, ABlockIsPicturedByItsViewOrElseNotAtAll) {
    Start("phone");
    const auto rules = Norvex::Services::Asset()->Load<MatchGame::BoardDefinition>("board/Rules");
    StepUntil([&] { return rules->HasValue(); });
    const auto pictureOf = [&](std::string_view type, std::string_view variant, int32_t viewIndex) {
        // The callback must run before pictureOf returns, as it writes to this local. An unchanged
        // text means it never ran, an empty one that it got no sprite.
        std::string name = "no answer";
        BlockSpriteUtility::GetThemedSpriteByBlock(
            rules->Value().Get(), type, variant, [&](Sprite *sprite) { name = sprite ? sprite->Name() : ""; },
            viewIndex);
        return name;
    };
    EXPECT_EQ(pictureOf("Piece", "Strawberry", 0), "strawberry-tart");
    // View indexes start at 0, so 1 is the second picture. Index 9 and an unknown variant give no
    // sprite, not a fallback.
    EXPECT_EQ(pictureOf("Ice", "Any", 1), "ice-2");
    EXPECT_EQ(pictureOf("Piece", "Strawberry", 9), "");
    EXPECT_EQ(pictureOf("Piece", "Tartan", 0), "");
}

}
}
