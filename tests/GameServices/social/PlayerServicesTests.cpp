#include "GameServices/social/ScriptedOperations.h"

#include "GameServices/backend/Backend.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/friend/FriendManager.h"
#include "GameServices/gifting/Gifting.h"
#include "GameServices/id/IdentityManager.h"
#include "GameServices/idmapper/IdMapper.h"
#include "GameServices/inboxV2/InboxV2.h"
#include "GameServices/mtx/BundleHandler.h"
#include "GameServices/rating/Rating.h"
#include "GameServices/reward/RewardManager.h"
#include "GameServices/skirmish/SkirmishManager.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/trading/Trading.h"
#include "StandIns/Backend/Protocol/PlainInbox.h"

namespace gs {
namespace {

using testing::HasSubstr;

TEST_F(ScriptedOperationsTest, EveryClientEndsOnceWhateverTheAnswer) {
    ASSERT_TRUE(Start());
    // Each callback leaves one word, so an operation that ends twice gives nono or yesyes and
    // fails the comparison.
    const async::Success yes = [this](const Dictionary &) { heard += "yes"; };
    const async::Failure no = [this](const APIError &) { heard += "no"; };
    // The flag has a different name from client to client: success, status or s. For id.sync its
    // place is taken by the entries aa, pa and ag, without which the answer counts as a failure.
    const struct {
        std::function<void()> call;
        std::string operation, goodAnswer;
        // Whether an answer without "success" is a failure.
        bool needsFlag;
    } clients[] = {
        {[&] { Service<trading::Trading>().ClaimItem("i", yes, no); }, R"(trading.claimItem {"itemId":"i"})",
         "{r: {success: true}, postCount: 3}", true},
        {[&] {
             Service<rating::Rating>().Vote(
                 rating::RangeRatingVote("s", 0.5), [&] { heard += "yes"; },
                 [&](const std::string &) { heard += "no"; });
         },
         R"(rating.vote {"sid":"s","type":"RANGE","score":0.5})", "{status: true}", true},
        {[&] {
             Service<gifting::Gifting>().GetItems("g",
                                                  [&](bool isOk, const Dictionary &) { heard += isOk ? "yes" : "no"; });
         },
         R"(gift.list {"gid":"g"})", "{r: {s: true}}", true},
        {[&] { Service<friends::FriendManager>().getPlayers(yes, no); }, "friend.fetch {}",
         "{status: true, r: {friends: {}, blocked: {}}}", true},
        {[&] { Service<id::IdentityManager>().Sync(yes, no); }, "id.sync {}", "{r: {aa: {}, pa: {}, ag: []}}", true},
        {[&] { Service<reward::RewardManager>().getReward("r", yes, no); }, R"(reward.getReward {"rewardId":"r"})",
         "{r: {}}", false},
        {[&] { Service<skirmish::SkirmishManager>().setScore("c", 3, "t", yes, no); },
         R"(skirmish.setScore {"challengeId":"c","score":3,"scoreType":"t"})", "{r: {}}", false},
        {[&] { Service<idmapper::IdMapper>().GetIdentities({"a"}, yes, no); }, R"(idmapper.get {"ids":["a"]})",
         "{r: {}}", false},
    };
    for (const auto &[call, operation, goodAnswer, needsFlag] : clients) {
        // Each client gets an error in place of a result, then a readable answer that means
        // failure, then the good one. Clients without a flag need an error code for the second,
        // here 2, since {r: {}} is their good answer. The elements are made std::string because
        // the list must have one element type.
        for (const std::string &answer : {std::string("{_error: {message: 'Timeout'}}"),
                                          std::string(needsFlag ? "{r: {}}" : "{r: {error: 2}}"), goodAnswer}) {
            call();
            EXPECT_EQ(Answer(answer), operation);
            EXPECT_EQ(Heard(), answer == goodAnswer ? "yes" : "no") << operation << " " << answer;
        }
    }
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("id.sync")));
    // In the answer, postCount stands beside r, not inside it.
    EXPECT_EQ(Service<trading::Trading>().PostCount(), 3);
    EXPECT_FALSE(Service<mtx::BundleHandler>().IsValid(Tree("{Coins: {amount: 1}}")));
}

TEST_F(ScriptedOperationsTest, BlockingAFriendMovesHimToTheOtherList) {
    ASSERT_TRUE(Start());
    auto &friends = Service<friends::FriendManager>();
    friends.block(Tree("{bo: 1}"), success, failure);
    EXPECT_EQ(Heard(), "Players have not been fetched yet");
    friends.getBlockedPlayers(success, failure);
    Answer("{status: true, r: {friends: {ada: 1, bo: 2}, blocked: {}}}");
    friends.block(Tree("{bo: 1}"), success, failure);
    Answer("{status: true, r: {blocked: {bo: 3}}}");
    // No Answer follows, so the friends come from the lists already held. The reply to block put
    // bo among the blocked with its own value 3, and that also took him out of the friends.
    friends.getPlayers(success, failure);
    EXPECT_EQ(Heard(), R"({"blocked":{}}{"blocked":{"bo":3}}{"friends":{"ada":1}})");
}

TEST_F(ScriptedOperationsTest, AnActiveAccountIsTheSocialIdAndHalfAnAnswerChangesNothing) {
    ASSERT_TRUE(Start());
    auto &accounts = Service<id::IdentityManager>();
    auto &state = Service<state::StateManager>();
    accounts.Authorize("Ada@Example.com", "1", true, true, false, success, failure);
    EXPECT_EQ(Heard(), "Account is not pending");
    accounts.SendAuthCode("Ada@Example.com", success, failure);
    // The address is put into lower case before it is sent, and ActiveId later gives it in that
    // form.
    EXPECT_EQ(Answer("{r: {aa: {}, pa: {a1: {}}, ag: [], id: 'a1', eid: 'ada@example.com'}}"),
              R"(id.sendAuthCode {"e":"ada@example.com"})");

    accounts.Authorize("Ada@Example.com", "1", true, true, false, success, failure);
    // This answer lacks ag. Though a and aa are there, none of it may be taken over, and the
    // account must stay pending, since the same Authorize has to succeed below.
    Answer("{r: {a: 'a1', aa: {a1: {}}, pa: {}}}");
    Wait(2);
    EXPECT_THAT(Heard(), HasSubstr("Error during response parsing on id.authorize"));
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("id.authorize")));
    EXPECT_FALSE(accounts.HasActive() || state.SocialId());

    accounts.Authorize("Ada@Example.com", "1", true, true, false, success, failure);
    Answer("{r: {a: 'a1', aa: {a1: {}}, pa: {}, ag: []}}");
    Wait(2);
    // The social id is kv followed by the account's id a1.
    EXPECT_EQ(state.SocialId(), "kva1");
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Service<id::IdentityManager>().ActiveId(), "ada@example.com");
}

TEST_F(GSClientTest, TheInboxHoldsThePlayersOwnMessagesAndDeletesWhatItsFilterRefuses) {
    ASSERT_TRUE(Start());
    Wait(2);
    auto &inbox = Service<inboxV2::InboxV2>();
    inboxV2::Message life;
    life.FromObject(Tree("{type: 'life', data: {quantity: 2}}"));
    inbox.SendMessage(List{backend.Player(), "somebody"}, life);
    backend.Steer<StandIns::PlainInbox>()->Send("admin", backend.Player(), "junk", "", Tree("{subType: 'old'}"));
    backend.Steer<StandIns::PlainInbox>()->Send("admin", "fb7", "life", "", Dictionary());
    Wait(2);

    inbox.RegisterMessageFilter([](const inboxV2::Message &message) { return message.type == "life"; });
    // The second listing shows that the refused message is really deleted from the backend: the
    // error is logged once, not twice.
    for (int listing = 0; listing < 2; ++listing) {
        inbox.GetMessages({}, false, "fb7");
        Wait(2);
    }
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("Invalid Gift Deleted, Type = old")));
    // Only the life that the player sent to the own inbox is left. Those for somebody and for fb7
    // don't appear, and a quantity of 2 tells which one this is.
    ASSERT_EQ(inbox.Messages().size(), 1u);
    EXPECT_EQ(inbox.Messages().begin()->second->data.quantity, 2);
    EXPECT_EQ(inbox.Messages().begin()->second->fromId, backend.Player());
}

TEST_F(GSClientTest, TheDisplayNameIsMadeUpUntilThePlayerHasOne) {
    ASSERT_TRUE(Start());
    Wait(2);
    auto &display = Service<display::DisplayManager>();
    // The made-up name leaves out the first character of the player's id.
    EXPECT_EQ(display.DisplayName(), "pelloq" + backend.Player().substr(1));
    std::string others;
    // A request that fails marks the test as failed, even if the checks after it pass.
    const async::Failure failure = [](const APIError &error) { ADD_FAILURE() << error.what(); };
    display.ChangeDisplay("Ada", {}, nullptr, [](const Dictionary &) {}, failure);
    Wait(2);
    display.GetDisplayInfo(
        {backend.Player()}, [&](const Dictionary &result) { others = Json::Stringify(result); }, failure);
    Wait(2);
    // The string stays empty until the answer has come, so this also proves that it did.
    EXPECT_THAT(others, HasSubstr(R"("n":"Ada")"));
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Service<display::DisplayManager>().DisplayName(), "Ada");
}

}
}
