/*
 * Checks how a device keeps its state tree in step with the backend. Changes go up in dsu about
 * half a second after Update, as a delta against the last acknowledged tree, or as the whole tree
 * where no such base can be used. The base and the present tree lie in separate files, and several
 * tests damage or swap one of them between GS::Reset and Start. StartInStep gives a synced client
 * at version 1, AddFault and Script then change single answers, and heard collects events in their
 * order.
 */
#include "GameServices/mvcc/SocialStateResolutionManager.h"
#include "GameServices/state/StateFixture.h"
#include "GameServices/state/StateMerger.h"

#include "Foundation/Describe.h"

using StandIns::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace gs::state {

namespace {

struct DeviceStateTest : StateSyncTest {};

struct CoinMerger final : StateMerger {
    static void Describe(TypeDescription<CoinMerger> type) { type.Interface<StateMerger>().Constructor<>(); }
    // Adds to the other tree what this device has gained since the common one: with present 100,
    // own 12 and former 10 the result is 100 + 2 = 102. A null former gives no basis for that, so
    // 1 is added, which lets a test see that this branch ran.
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override {
        const auto coinsIn = [](const Dictionary &tree) { return Convert<int32_t>(tree["coins"]); };
        present.Set("coins", coinsIn(present) + (former ? coinsIn(own) - coinsIn(former) : 1));
    }
};
DESCRIBED_TYPE(CoinMerger, "gs.state.CoinMerger")

}

TEST_F(DeviceStateTest, ANewPlayerAsksForAStateSendsTheWholeTreeAndThenOnlyDeltas) {
    ASSERT_TRUE(Start());
    Api().Update();
    bool isAnswered = false;
    Service<StateManager>().OnSRCVInternal.Add([&](const StateEventArgs &) { isAnswered = true; });
    // Short frames end the loop right after the answer, and the delay before the first dsu is
    // measured from there: nothing is sent after 0.48 seconds, one request after 0.55.
    for (int frames = 0; frames < 100 && !isAnswered; ++frames)
        Wait(0.01);
    EXPECT_THAT(Sent("srcv"), ElementsAre("{}"));
    Wait(0.48);
    EXPECT_THAT(Sent("dsu"), IsEmpty());
    Wait(0.07);
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'u':{'inv':{'x':1,'y':2}}}"));
    // Without any change, one more request goes up in these ten minutes, with the version alone.
    WaitLong(600);
    EXPECT_THAT(Sent("dsu"), ElementsAre(testing::_, "{'v':'1'}"));

    backend.ForgetRequests();
    Api().State()["inv"].AsDictionary().Set("x", 5);
    Api().Update();
    Wait(0.3);
    // A second Update within the delay doesn't start it anew: the request is out 0.3 + 0.25 = 0.55
    // seconds after the first one.
    Api().Update();
    Wait(0.25);
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'v':'1','u':[['inv.x',5]]}"));
    EXPECT_EQ(BackendState(), "{'inv':{'x':5,'y':2}}");
}

TEST_F(DeviceStateTest, AStoredStateIsOfferedOnceAndNotApplied) {
    StartInStep();
    Change("coins", 7);
    Wait(2);
    Service<store::Store>().Clear();
    GS::Reset();

    // The first attempt fails and a later one succeeds. These are the two srcv requests counted at
    // the end, so the restart must add none.
    backend.AddFault("/srcv", Fault::Status(500));
    ASSERT_TRUE(Start());
    Listen(Api().OnStateRecoverAttemptFailed, "failed");
    Api().OnStateRecovered.Add([&](const StateEventArgs &args) { heard.push_back(Text(args.RecoveredState)); });
    WaitLong(30);
    EXPECT_THAT(heard, ElementsAre("failed", "{'inv':{'x':1,'y':2},'coins':7}"));
    EXPECT_FALSE(Api().State().Has("coins"));
    ASSERT_TRUE(Restart());
    Wait(1);
    EXPECT_EQ(Sent("srcv").size(), 2u);
}

TEST_F(DeviceStateTest, WhatChangesBehindAPendingUpdateFollowsItAlsoWhenTheVersionStays) {
    StartInStep();
    // Nine refusals and one success make ten equal requests: a repeat sends the same body, without
    // the coins changed in the meantime. The coins must follow in a request of their own, although
    // the tenth answer brings no new version.
    backend.AddFault("/dsu", Fault::Status(503), 9);
    Listen(Api().OnStateUpdateFailure, "failure");
    Api().Update();
    Wait(1);
    Change("coins", 7);
    for (int seconds = 0; seconds < 3000 && heard.size() < 9; ++seconds)
        WaitLong(1);
    // By now, the client waits up to 300 seconds before the next attempt. After that it sends the coins, which takes
    // several frames, so Wait adds many short ones.
    WaitLong(300);
    Wait(5);
    const std::vector<std::string> sent = Sent("dsu");
    EXPECT_EQ(std::ranges::count(sent, "{'v':'1'}"), 10);
    EXPECT_THAT(BackendState(), HasSubstr("'coins':7"));
}

TEST_F(DeviceStateTest, ALaterStartSendsOnlyWhenAskedAndTheBackgroundSendsAtOnce) {
    StartInStep();
    for (const bool isAsked : {false, true}) {
        GS::Reset();
        ASSERT_TRUE(Start());
        // A start alone sends no dsu, as the backend has already acknowledged this tree. With
        // Update it sends one.
        if (isAsked)
            Api().Update();
        Wait(2);
        EXPECT_EQ(Sent("dsu").size(), size_t(isAsked));
    }
    Change("coins", 7);
    // Pausing has to send without the usual delay: the 0.05 seconds waited below are far less than
    // half a second.
    Stage::Current().SetPaused(true);
    Stage::Current().SetPaused(false);
    Wait(0.05);
    EXPECT_THAT(BackendState(), HasSubstr("'coins':7"));

    // Another device may have changed the player's state, so it is fetched at once at each start, and when the player
    // returns to the app.
    Api().SetSocialId("fb1");
    Wait(2);
    States()->StoreSocial("fb1", Tree("{coins: 9}"));
    ASSERT_TRUE(Restart());
    Wait(0.1);
    EXPECT_EQ(Text(Api().State()), "{'coins':9}");
    Stage::Current().SetPaused(true);
    Wait(2);
    States()->StoreSocial("fb1", Tree("{coins: 10}"));
    Stage::Current().SetPaused(false);
    Wait(0.1);
    EXPECT_EQ(Text(Api().State()), "{'coins':10}");
}

TEST_F(DeviceStateTest, AfterAFailureNothingWaitsForTheNextTryOnceTheGamePausesOrTheConnectionIsBack) {
    StartInStep();
    Listen(Api().OnStateUpdateFailure, "failure");
    // After four failures in a row the next attempt is more than the five seconds away that are
    // waited here, so it is the pause or the ping that brings it forward. The second round uses 8
    // because 7 has already arrived.
    for (const bool pauses : {true, false}) {
        backend.AddFault("/dsu", Fault::Status(503), 4);
        Change("coins", pauses ? 7 : 8);
        for (heard.clear(); heard.size() < 4;)
            WaitLong(1);
        Wait(5);
        EXPECT_THAT(BackendState(), Not(HasSubstr(pauses ? "'coins':7" : "'coins':8")));
        if (pauses) {
            Stage::Current().SetPaused(true);
            Stage::Current().SetPaused(false);
        } else {
            Api().Ping({});
        }
        Wait(2);
        EXPECT_THAT(BackendState(), HasSubstr(pauses ? "'coins':7" : "'coins':8"));
    }
}

TEST_F(DeviceStateTest, EachKindOfAnswerIsToldAndFollowedUp) {
    const std::string unchanged = "{'inv':{'x':1,'y':2}}";
    // An answer without v asks for the whole tree. In u, a list holds changes, where an entry with
    // a key alone removes it, and a dictionary replaces the tree, except an empty one, which
    // changes nothing. If one entry can't be read, none is applied: inv.y stays although its
    // removal comes first, and the whole tree is sent.
    const struct {
        std::string answer;
        std::vector<std::string> events;
        std::string state;
        // The request that the client sends after this answer. Empty if it sends none.
        std::string next;
    } cases[] = {
        {"{s: true, v: '1'}", {"done"}, unchanged, ""},
        {"{s: false, e: 900, m: 'elsewhere'}", {"900 elsewhere"}, unchanged, ""},
        {"{s: true}", {"full"}, unchanged, "{'v':'1','u':" + unchanged + "}"},
        {"{s: true, v: '1', sc: true}", {"connect", "change ", "done"}, unchanged, ""},
        {"{s: true, v: '2', u: [['inv.y']]}", {"change inv.y", "version"}, "{'inv':{'x':1}}", "{'v':'2'}"},
        {"{s: true, v: '1', u: {a: 1}}", {"change a", "done"}, "{'a':1}", ""},
        {"{s: true, v: '1', u: {}}", {"done"}, unchanged, ""},
        {"{s: true, v: '1', u: [['inv.y'], 5]}", {}, unchanged, "{'v':'1','u':" + unchanged + "}"},
    };
    for (const auto &[answer, events, state, next] : cases) {
        SCOPED_TRACE(answer);
        StartInStep();
        StateManager &manager = Service<StateManager>();
        heard.clear();
        Listen(manager.OnChangeInternal, "done");
        Listen(Api().OnStateFullUpdateRequested, "full");
        Listen(Api().OnStateVersionChange, "version");
        Listen(Api().OnSocialConnect, "connect");
        Api().OnStateChange.Add([&](const auto &args) { heard.push_back("change " + Join(",", args.KeysModified)); });
        Api().OnStateException.Add([&](const auto &e) { heard.push_back(ToText(e.ErrorCode) + " " + e.ErrorMessage); });
        Script("dsu", answer);
        Api().Update();
        // 0.7 seconds cover the delay and the answer. The requests are forgotten afterwards, so
        // that only what the client sends in reply is compared with next.
        Wait(0.7);
        EXPECT_EQ(heard, events);
        EXPECT_EQ(Text(Api().State()), state);
        backend.ForgetRequests();
        Wait(0.6);
        EXPECT_EQ(Join("", Sent("dsu")), next);

        Service<store::Store>().Clear();
        GS::Reset();
        backend.Wipe();
    }
}

TEST_F(DeviceStateTest, NoDeltaIsMadeFromAnAcknowledgedTreeThatIsLostOrOutOfDate) {
    const std::filesystem::path base = Folders::PersistentData() / "gs.state.BaseState.json";
    StartInStep();
    // The older base has no gift, and neither has the tree after the removal, so a delta between
    // them would be empty and the gift would stay in the backend. The client must notice that it
    // can't use this base and send the whole tree. The second round does the same with an empty
    // file.
    for (const bool isLost : {false, true}) {
        Wait(3);
        const std::string older = ReadFile(base);
        Change("gift", 1);
        Wait(3);
        GS::Reset();
        WriteFile(base, isLost ? "{}" : older);
        ASSERT_TRUE(Start());
        Api().State().Remove("gift");
        Api().Update();
        Wait(2);
        EXPECT_EQ(BackendState(), "{'inv':{'x':1,'y':2}}") << isLost;
    }
}

TEST_F(DeviceStateTest, ATreeThatThePlayerHasGoneBackToStaysThoughTheBackendHasGotFurther) {
    StartInStep();
    Api().SetSocialId("fb1");
    Wait(2);
    for (const bool isOnPurpose : {false, true}) {
        Change("unlockedLevel", 9);
        Wait(2);
        // The backend takes the 10, but the client doesn't get the answer and goes on as if 9 were
        // the last acknowledged level.
        backend.AddFault("/dsu", Fault::Lost());
        Change("unlockedLevel", 10);
        Wait(0.7);
        EXPECT_THAT(BackendState(), HasSubstr("'unlockedLevel':10"));
        // Without this call, the 5 gives way to the backend's 10 after the restart. With it, the 5
        // stays and replaces the 10 in the backend.
        if (isOnPurpose)
            Service<StateManager>().InsistOnTree();
        Change("unlockedLevel", 5);
        ASSERT_TRUE(Restart());
        Wait(10);
        const std::string left = isOnPurpose ? "'unlockedLevel':5" : "'unlockedLevel':10";
        EXPECT_THAT(Text(Api().State()), HasSubstr(left));
        EXPECT_THAT(BackendState(), HasSubstr(left));
    }

    // Once the backend has the tree that the player insisted on, a newer one from another device wins again.
    States()->StoreSocial("fb1", Tree("{unlockedLevel: 20}"));
    Change("coins", 1);
    Wait(3);
    EXPECT_EQ(Text(Api().State()), "{'unlockedLevel':20}");
}

TEST_F(DeviceStateTest, WhatThisDeviceHasDoneOutlastsTheStateOfAnotherOneAndAKillAsThatArrives) {
    const std::filesystem::path tree = Folders::PersistentData() / "gs.state.LocalState.json";
    Use("gs.state.StateMerger", "gs.state.CoinMerger");
    StartInStep();
    Api().SetSocialId("fb1");
    Change("coins", 10);
    Wait(2);
    // The 10 is acknowledged and the 12 is not, so two coins are still to be added when the other
    // device's 100 arrives.
    backend.AddFault("/dsu", Fault::Status(503));
    Change("coins", 12);
    Wait(1);
    GS::Reset();
    const std::string older = ReadFile(tree);
    States()->StoreSocial("fb1", Tree("{coins: 100}"));
    ASSERT_TRUE(Start());
    const auto hasBoth = [] { return Text(Api().State()["coins"]) == "102"; };
    for (int frames = 0; frames < 100 && !hasBoth(); ++frames)
        Wait(0.01);
    ASSERT_TRUE(hasBoth());
    // As if the app had been killed after it had written only some of its files.
    GS::Reset();
    // The tree file falls back to 12 while other files may already be newer. The two coins must be
    // neither lost nor added again, which would give 100 or 104.
    WriteFile(tree, older);
    ASSERT_TRUE(Start());
    Wait(3);
    EXPECT_EQ(Text(Api().State()), "{'coins':102}");
    EXPECT_EQ(BackendState(), "{'coins':102}");
}

TEST_F(DeviceStateTest, WhatThisDeviceHasDoneIsLaidOverTheStateOfAnotherOneThoughTheirCommonTreeIsLost) {
    const std::filesystem::path base = Folders::PersistentData() / "gs.state.BaseState.json";
    Use("gs.state.StateMerger", "gs.state.CoinMerger");
    StartInStep();
    Api().SetSocialId("fb1");
    Change("coins", 10);
    // A missing base and a file with an empty tree at version 0 must both reach the merger as a
    // null former, which gives 100 + 1 = 101.
    for (const bool isDamaged : {false, true}) {
        Wait(3);
        GS::Reset();
        std::filesystem::remove(base);
        if (isDamaged)
            WriteFile(base, R"({"v":0,"d":{}})");
        States()->StoreSocial("fb1", Tree("{coins: 100}"));
        ASSERT_TRUE(Start());
        Wait(3);
        EXPECT_EQ(BackendState(), "{'coins':101}") << isDamaged;
    }
}

TEST_F(DeviceStateTest, WhoHasLostTheTreeAloneIsOfferedTheBackendsBeforeItIsReplaced) {
    StartInStep();
    Change("coins", 7);
    Wait(2);
    backend.AddFault("/dsu", Fault::Status(503));
    Change("coins", 8);
    Wait(1);
    // Only the tree is lost. The base, with 7 coins, remains and becomes the state again, while
    // the 8 that was not acknowledged is gone.
    Service<store::Store>().DelValue("gs.state.LocalState");
    GS::Reset();

    backend.ForgetRequests();
    ASSERT_TRUE(Start());
    Api().OnStateRecovered.Add([&](const StateEventArgs &args) { heard.push_back(Text(args.RecoveredState)); });
    Api().Update();
    Wait(0.8);
    EXPECT_THAT(heard, ElementsAre(HasSubstr("'coins':7")));
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'u':{'inv':{'x':1,'y':2},'coins':7}}")) << "What was acknowledged stays";
}

TEST_F(DeviceStateTest, AClientThatHasEndedNeitherSendsNorSavesOverTheNextOne) {
    StartInStep();
    backend.AddFault("/dsu", Fault::Slow(TimeSpan::FromSeconds(3)));
    Change("coins", 7);
    Wait(0.7);
    // Holding the pointer keeps the old client alive past Restart, with its slow request still
    // open. Neither the late answer nor the Update below may disturb the file and the backend
    // state that the new client now writes.
    const std::shared_ptr<Client> ended = GS::GetAPI();
    ASSERT_TRUE(Restart());
    Change("coins", 8);
    Wait(10);
    ended->Update();
    Wait(5);
    EXPECT_THAT(ReadFile(Folders::PersistentData() / "gs.state.LocalState.json"), HasSubstr("\"coins\":8"));
    EXPECT_THAT(BackendState(), HasSubstr("'coins':8"));
}

TEST_F(DeviceStateTest, EntriesOfOlderFormsAreTakenOver) {
    // a went from 1 in bs to 2 in s, so the delta holds a alone, and sv and sid become the
    // request's v and s. Afterwards the entry has version 3 and keeps only srcv.
    LeaveEntry("gs.state.DeviceStateManager", "{v: 1, d: {s: {a: 2}, bs: {a: 1}, sv: '7', sid: 'fb12', req: 3}}");
    ASSERT_TRUE(Start());
    Wait(0.2);
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'s':'fb12','v':'7','u':[['a',2]]}"));
    EXPECT_EQ(Text(Service<store::Store>().GetValue("gs.state.DeviceStateManager")), "{'v':3,'d':{'srcv':true}}");

    Service<store::Store>().Clear();
    GS::Reset();
    backend.ForgetRequests();
    // This form holds the tree under u and a network id without a prefix, from which fb34 is made.
    // It has neither a state version nor a base, so the whole tree is sent.
    LeaveEntry("gs.state.DeviceStateManager", "{v: 0, d: {s: {u: {b: 1}}, social: {networkId: '34'}}}");
    ASSERT_TRUE(Start());
    Wait(0.2);
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'s':'fb34','u':{'b':1},'m':1}"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("using recover0")));
}

TEST_F(DeviceStateTest, ASocialIdAdoptsTheStateAndAnotherOneSwapsIt) {
    StartInStep();
    States()->StoreSocial("fb2", Tree("{other: true}"));
    Listen(Api().OnSocialConnect, "connect");
    Listen(Api().OnSocialDisconnect, "disconnect");
    EXPECT_THROW(Api().SetSocialId("xy"), APIError);
    EXPECT_THROW(Api().SocialNetwork(), APIError);

    // fb1 has no state yet and takes over the device's. fb2 has one, which replaces the device's
    // tree.
    Api().SetSocialId("fb1");
    Wait(2);
    EXPECT_EQ(Text(States()->SocialTree("fb1")), "{'inv':{'x':1,'y':2}}");
    Api().SetSocialId("fb2");
    Wait(2);
    EXPECT_THAT(heard, ElementsAre("connect", "disconnect", "connect"));
    EXPECT_EQ(Text(Api().State()), "{'other':true}");

    heard.clear();
    mvcc::SocialStateResolutionManager &social = Api().SocialStateResolutionManager();
    const auto success = [&](const Dictionary &result) { heard.push_back(Text(result)); };
    const auto failure = [&](const APIError &) { heard.push_back("refused"); };
    social.GetSocialStateContents("fb1", success, failure);
    social.GetFacebookSocialIdOp(Api().ClientId().value(), success, failure);
    social.SetSocialStateContents("fb3", success, failure);
    social.DisconnectSocialFromPlayer("fb2", success, failure);
    Wait(1);
    EXPECT_THAT(heard, ElementsAre("{'state':{'inv':{'x':1,'y':2}}}", "{'socialId':'fb2'}", "refused", "{}"));
}

TEST_F(DeviceStateTest, EveryOutcomeOfAMigrationReachesItsCallback) {
    using Code = MigrationResult::Code;
    StartInStep();
    States()->StoreSocial("fb1", Tree("{a: 1}"));
    // The first two rows make the same call: once the first has migrated the account, the second
    // gives NotMigrated, so their order matters. That code comes both with and without an error,
    // which is why code and flag are compared as a pair.
    const struct {
        std::optional<Fault> fault;
        Code code;
        bool isError;
    } cases[] = {
        {{}, Code::Migrated, false},
        {{}, Code::NotMigrated, false},
        {Fault::Scripted(StandIns::Answer::OfJson(Tree("{e: {s: false, m: 'no'}}"))), Code::RequestFailed, true},
        {Fault::Malformed(), Code::NotMigrated, true},
        {Fault::Silent(), Code::Timeout, true},
    };
    for (const auto &[fault, code, isError] : cases) {
        if (fault)
            backend.AddFault("/migration", *fault);
        std::optional<MigrationResult> result;
        Api().Migrate("fb1", "pid2", [&](const MigrationResult &given) { result = given; });
        WaitLong(7);
        ASSERT_TRUE(result);
        EXPECT_EQ(std::pair(result->ResultCode, result->Error), std::pair(code, isError));
    }
}

TEST_F(DeviceStateTest, AResetThatFailsLeavesAllAsItWas) {
    StartInStep();
    // The connection is gone, but the client doesn't know that yet.
    backend.AddFault("/dsu", Fault::Silent());
    Api().DestructiveResetGame([&](bool success) { heard.push_back(ToText(success) + Text(Api().State())); });
    WaitLong(120);
    EXPECT_THAT(heard, ElementsAre("False{'inv':{'x':1,'y':2}}"));
    EXPECT_EQ(BackendState(), "{'inv':{'x':1,'y':2}}");
}

TEST_F(DeviceStateTest, AResetTakesAlsoWhatAnotherDeviceHasChangedUnlessItFails) {
    StartInStep();
    Api().SetSocialId("fb1");
    Wait(2);
    States()->StoreSocial("fb1", Tree("{unlockedLevel: 20}"));
    backend.AddFault("/dsu", Fault::Silent());
    const auto report = [&](bool success) { heard.push_back(ToText(success) + BackendState()); };
    // This reset gets no answer and fails, so the other device's 20 is taken over as usual. The
    // second reset succeeds and removes even the newer 21.
    Api().DestructiveResetGame(report);
    WaitLong(120);
    EXPECT_EQ(Text(Api().State()), "{'unlockedLevel':20}");
    States()->StoreSocial("fb1", Tree("{unlockedLevel: 21}"));
    Api().DestructiveResetGame(report);
    Wait(10);
    EXPECT_THAT(heard, ElementsAre("False{'unlockedLevel':20}", "True{}"));
}

TEST_F(DeviceStateTest, AResetOutlastsTheAnswerToAnEarlierRequestAndWhatAnotherDeviceChangesThen) {
    StartInStep();
    Api().SetSocialId("fb1");
    Wait(2);
    backend.AddFault("/dsu", Fault::Slow(TimeSpan::FromSeconds(1)));
    Change("coins", 7);
    Wait(0.7);
    Api().DestructiveResetGame([&](bool success) { heard.push_back(ToText(success) + BackendState()); });
    Wait(1);
    // Another device writes while the reset is still in progress, behind the slow request. The
    // reset must remove this as well before it reports success.
    States()->StoreSocial("fb1", Tree("{unlockedLevel: 20}"));
    Wait(5);
    EXPECT_THAT(heard, ElementsAre("True{}"));
}

TEST_F(DeviceStateTest, TheResetWaitsForItsOwnAnswerAndLeavesNothing) {
    const auto report = [&](bool success) { heard.push_back(ToText(success) + BackendState()); };
    StartInStep();
    backend.AddFault("/dsu", Fault::Slow(TimeSpan::FromSeconds(1)));
    Api().Update();
    Wait(0.7);
    Api().DestructiveResetGame(report);
    Wait(5);
    EXPECT_THAT(heard, ElementsAre("True{}"));
    // A successful reset also ends the client and deletes its tree file, so the game needs a new
    // Start.
    EXPECT_EQ(GS::GetAPI(), nullptr);
    EXPECT_FALSE(exists(Folders::PersistentData() / "gs.state.LocalState.json"));

    backend.Stop();
    ASSERT_TRUE(Start());
    Api().DestructiveResetGame(report);
    // No time passes before this check: with the backend stopped, the reset fails at once, and the
    // new client keeps the state it started with.
    EXPECT_EQ(heard.back(), "False{}");
    EXPECT_TRUE(Api().State().Has("inv"));
}

}
