/*
 * Checks a state that is changed by named operations, each of which raises the version by one.
 * AssignOp, which the descriptor calls assign, writes its parameters into the state, and the
 * client sends the resulting changes to stu with the number of operations in sn. The tests follow
 * this through slow and refused requests, a damaged entry, and connecting and disconnecting
 * accounts.
 */
#include "Foundation/Describe.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/state/StateFixture.h"
#include "GameServices/state/SyncOp.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace gs::state {

namespace {

// Copies its parameters into the state, and fails afterwards if one is "nosy".
struct AssignOp : SyncOp {
    static void Describe(TypeDescription<AssignOp> type) { type.Interface<SyncOp>(); }
    void Execute(const Dictionary &state, const Dictionary &params, SyncOpServices &) override {
        for (const auto &[key, value] : params)
            state.Set(key, value);
        // The parameters are already written when this throws, so the test can tell that a failed
        // operation is undone: nosy must not show up in the state afterwards.
        if (params.Has("nosy"))
            GS::Api().State();
    }
};
DESCRIBED_TYPE(AssignOp, "Tests.AssignOp")

struct CountedStateTest : StateSyncTest {
    CountedStateTest() {
        descriptor.Set("version", 1);
        descriptor.Set("state0", Dictionary());
        descriptor.Set("syncOps", Tree("{assign: {class: 'Tests.AssignOp'}}"));
    }
    static void Assign(std::string_view key, int value) { Api().SyncOp("assign", {{key, value}}); }
};

}

TEST_F(CountedStateTest, OperationsGoUpTogetherAndThoseDuringARequestWithTheNext) {
    ASSERT_TRUE(Start());
    backend.AddFault("/stu", StandIns::Fault::Slow(TimeSpan::FromSeconds(1)));
    Assign("a", 1);
    Assign("b", 2);
    Wait(0.5);
    Assign("a", 3);
    EXPECT_THROW(Assign("nosy", 1), APIError);
    EXPECT_THROW(Api().Update(), APIError);
    EXPECT_THROW(Api().DestructiveResetGame({}), APIError);
    Wait(2);
    // The first two operations share one request from version 0. The one made while that was under
    // way starts at 0 + 2 = 2.
    EXPECT_THAT(Sent("stu"), ElementsAre("{'v':0,'s':{'u':{}},'sd':[['u.a',1],['u.b',2]],'sn':2}",
                                         "{'v':2,'sd':[['u.a',3]],'sn':1}"));
    EXPECT_EQ(Text(Api().State()), "{'a':3,'b':2}");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Executing syncOp assign"), HasSubstr("not reentrant")));
}

TEST_F(CountedStateTest, ARefusalIsRepeatedAfterAPauseAndALostStateIsSentWhole) {
    // The entry's number of operations doesn't match its versions.
    LeaveEntry("gs.state.DefaultStateManager", "{v: 1, d: {v: 5, bv: 3, oc: 1, bs: {}, s: {u: {a: 1}}, srcv: true}}");
    ASSERT_TRUE(Start());
    Script("stu", "{s: false}");
    Assign("a", 2);
    Wait(4);
    EXPECT_THAT(Sent("stu"), ElementsAre("{'v':5,'sd':[['u.a',2]],'sn':1}"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Server error")));
    WaitLong(15);
    Assign("a", 3);
    Wait(1);
    // The repeated operation has taken the version from 5 to 6. Now s carries the whole tree, as
    // the backend lacks the one that the changes were based on.
    EXPECT_EQ(Sent("stu").back(), "{'v':6,'s':{'u':{'a':3}},'sn':1}");
    EXPECT_EQ(BackendState(), "{'a':3}");
}

TEST_F(CountedStateTest, ConnectingBringsTheAccountsStateUnlessItIsToBeReset) {
    ASSERT_TRUE(Start());
    Listen(Api().OnSocialConnect, "connect");
    Listen(Api().OnSocialDisconnect, "disconnect");
    const auto report = [&](bool success) { heard.push_back(ToText(success) + Text(Api().State())); };
    States()->StoreSocial("fb1", Tree("{one: 1}"));
    States()->StoreSocial("fb2", Tree("{two: 2}"));

    Api().Debug(debug::DebugFlags::RESET_SOCIAL_STATE, true);
    // The account holds one: 1, but the debug flag makes it start empty. The flag no longer acts
    // on the second connection, which brings two: 2.
    Api().SocialConnect("facebook", "1", report);
    EXPECT_THROW(Api().SocialSync(report), APIError);
    Wait(1);
    EXPECT_EQ(Api().SocialId(), "fb1");
    Api().SocialDisconnect(report);
    Wait(1);
    Api().SocialConnect("facebook", "2", report);
    Wait(1);
    // The disconnection that fails keeps the state and raises no disconnect event.
    backend.AddFault("/stu", StandIns::Fault::Status(503));
    Api().SocialDisconnect(report);
    WaitLong(30);
    EXPECT_THAT(heard,
                ElementsAre("connect", "True{}", "disconnect", "True{}", "connect", "True{'two':2}", "False{'two':2}"));
}

}
