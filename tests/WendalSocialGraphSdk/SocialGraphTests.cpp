/*
 * Runs the social graph client as two players, ada and bo, and compares the record each of them
 * sees with the friendships the backend holds. Calls act for whoever logged in last, so a case
 * switches sides by logging in again. The cases cover invitations, friendships, versioned changes
 * of data, the announcement and local copy of the record, and failing requests.
 */
#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "StandIns/Backend/Social/SocialGraph.h"
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

namespace Kelvane::WendalSocialGraphSdk {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SocialGraphTest : public AccountTest {
protected:
    // Members are initialised in the order of their declaration, so bo logs in first and ada is
    // the current player when a test begins.
    SocialGraphTest() : AccountTest("content/backend"), bo(LogIn("bo")), ada(LogIn("ada")) {
        WendalSocialGraph::Init();
    }
    static WendalSocialGraph &Client() { return dynamic_cast<WendalSocialGraph &>(*WendalSocialGraph::Service()); }
    // Leaves the guest logged in, so the calls that follow act for that player.
    SocialRecordPtr RecordOf(const std::string &guest) {
        LogIn(guest);
        return Await(Client().GetMySocialRecord());
    }
    // Asks the backend directly, so a stale copy in the client can't hide a wrong result.
    bool AreFriends(const std::string &one, const std::string &other) {
        return backend.Steer<StandIns::SocialGraph>()->AreFriends(one, other);
    }

    const std::string bo, ada;
};

TEST_F(SocialGraphTest, AnInvitationIsWithdrawnRejectedOrAccepted) {
    Await(Client().InviteFriend(bo, "mail", "1"));
    EXPECT_THAT(Await(Client().UninviteFriend(bo))->InvitesSent, IsEmpty());
    EXPECT_THAT(RecordOf("bo")->InvitesReceived, IsEmpty());

    // RecordOf has just made bo the current player, so this invitation goes from bo to ada.
    Await(Client().InviteFriend(ada, "mail", "2"));
    EXPECT_EQ(RecordOf("ada")->InvitesReceived.at(bo).InviteId, "2");
    EXPECT_THAT(Await(Client().RejectFriendInvite(bo))->InvitesReceived, IsEmpty());
    EXPECT_FALSE(AreFriends(ada, bo));

    // Accepting needs no open invitation: number 2 was rejected, and 3 was never sent through
    // InviteFriend.
    EXPECT_TRUE(Await(Client().AcceptInvite(bo, "deeplink_install", "3"))->InvitesReceived.at(bo).Accepted);
    // Accepting the same inviter twice adds no second friend and keeps the first channel, as the
    // checks on bo's record show.
    Await(Client().AcceptInvite(bo, "deeplink", "4"));
    const SocialRecordPtr inviter = RecordOf("bo");
    EXPECT_THAT(inviter->Friends, ElementsAre(ada));
    EXPECT_EQ(inviter->InvitesAccepted.at(ada).Channel, "deeplink_install");
}

TEST_F(SocialGraphTest, FriendshipIsMutualAndAnImportBringsNobodyBack) {
    backend.Steer<StandIns::Accounts>()->Link(bo, "facebook", "77");
    const std::vector<std::string> accounts{"1001", "1002", "77", "stranger"};
    // 1001 and 1002 lead to player-001 and player-002, 77 to bo through the link made above, and
    // the unknown account is skipped.
    EXPECT_THAT(Await(Client().PopulateFriends(accounts))->Friends, ElementsAre("player-001", "player-002", bo));
    EXPECT_TRUE(AreFriends("player-001", ada));
    EXPECT_TRUE(AreFriends("player-009", "player-marlo"));

    Await(Client().RemoveFriends({"player-001", "nobody"}));
    Await(Client().BlockFriend(bo));
    // The same four accounts now yield one friend, because an import passes over the removed
    // player-001 and the blocked bo.
    EXPECT_THAT(Await(Client().PopulateFriends(accounts))->Friends, ElementsAre("player-002"));
    // Adding by hand, unlike an import, takes player-001 off the Unfriended list; bo stays on it.
    EXPECT_THAT(Await(Client().AddFriend("player-001"))->Unfriended, ElementsAre(bo));
    EXPECT_THAT(Await(Client().RemoveFriend("player-002"))->Friends, ElementsAre("player-001"));

    EXPECT_THAT(RecordOf("bo")->Friends, IsEmpty());
    // Now bo is the current player: ada has blocked him, the second id is his own and the third
    // doesn't exist.
    for (const std::string &other : {ada, bo, std::string("nobody")})
        EXPECT_THROW(Await(Client().AddFriend(other)), GenericException) << other;
    LogIn("ada");
    Await(Client().UnblockFriend(bo));
    Await(Client().AddFriend(bo));

    EXPECT_TRUE(Await(Client().DeleteMySocialRecord()));
    EXPECT_EQ(Client().MySocialRecord()->Id, "");
    // Asked from bo's side, to show that the deletion also ended his half of the friendship.
    EXPECT_FALSE(AreFriends(bo, ada));
}

TEST_F(SocialGraphTest, AChangeOfDataNeedsThePresentVersion) {
    const int64_t first = RecordOf("ada")->UpdatedAt;
    const int64_t second = Await(Client().UpdateData({first, {{"a", 1}}}))->UpdatedAt;
    // UpdateData has already moved the record on from the first version, so this change is
    // refused; the same change with the second version passes.
    EXPECT_THROW(Await(Client().UpdateRank({first, bo, 3})), GenericException);
    SocialRecord record = *Await(Client().UpdateRank({second, bo, 3}));
    EXPECT_TRUE(record.Data.Has("a") && record.Rank.Has(bo));

    // The record still carries the version returned by UpdateRank. Of the two edits only Data is
    // taken over; the friend list can't be written this way.
    record.Friends = {bo};
    record.Data = {{"b", 2}};
    const SocialRecordPtr patched = Await(Client().UpdateMySocialRecord(record));
    EXPECT_TRUE(patched->Data.Has("b"));
    EXPECT_THAT(patched->Friends, IsEmpty());
}

TEST_F(SocialGraphTest, TheRecordIsAnnouncedFirstOutlastsARestartAndGoesWithItsPlayer) {
    const auto added = Client().AddFriend(bo);
    std::vector<bool> wasDone;
    // Attached before the future is awaited. A single false means one announcement, made while the
    // future was still pending.
    Client().OnMySocialRecordSet.Add([&](const SocialRecordPtr &) { wasDone.push_back(added->IsDone()); });
    Await(added);
    EXPECT_THAT(wasDone, ElementsAre(false));

    Start();
    WendalSocialGraph::Init();
    EXPECT_THAT(Await(Client().GetMySocialRecord())->Friends, ElementsAre(bo)) << "Without a login";

    LogIn("ada");
    const auto late = Client().GetMySocialRecord();
    // Forgets the record while the read is under way, so its late answer must fill neither the
    // result nor the local copy.
    Client().ForgetMySocialRecord();
    EXPECT_THAT(Await(late)->Friends, IsEmpty());
    EXPECT_THAT(Client().MySocialRecord()->Friends, IsEmpty());
}

TEST_F(SocialGraphTest, WithABadBackendReadingGivesTheLocalCopyAndChangesFail) {
    const SocialRecordPtr record = Await(Client().AddFriend(bo));
    for (const auto &[name, fault] : BadBackends()) {
        SCOPED_TRACE(name);
        // Four faults, one for the read and one for each of the three changes.
        backend.AddFault("/socialgraph/", fault, 4);
        // Compares pointers, so the local record itself must come back, not an equal one.
        EXPECT_EQ(Await(Client().GetMySocialRecord()), record);
        const std::vector<FuturePtr<>> changes{Client().AddFriend(bo), Client().RemoveFriends({bo}),
                                               Client().DeleteMySocialRecord()};
        for (const FuturePtr<> &future : changes) {
            EXPECT_ANY_THROW(Await(future));
            EXPECT_TRUE(future->IsDone());
        }
        EXPECT_EQ(Client().MySocialRecord(), record);
        backend.ClearFaults();
    }
}

}
}
