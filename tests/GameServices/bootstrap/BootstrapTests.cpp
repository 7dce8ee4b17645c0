#include "Foundation/Describe.h"
#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/di/Service.h"
#include "GameServices/state/StateFixture.h"
#include "StandIns/Backend/Protocol/RemoteStores.h"

using StandIns::Fault;
using testing::ElementsAre;
using testing::HasSubstr;

namespace gs::bootstrap {

namespace {

// Refuses within the call itself, with no request made. The name it is registered under is the one
// that the last test gives to Use.
struct FailingDependency : BootstrapDependency, di::PriorityService {
    static void Describe(TypeDescription<FailingDependency> type) { type.Interface<di::PriorityService>(); }
    void Bootstrap(Delegate<void(bool)> callback) override { callback(false); }
};
DESCRIBED_TYPE(FailingDependency, "Tests.FailingDependency")

struct BootstrapTest : StateSyncTest {
    // The id must be the one that StoredRemotely reads, "fb1".
    void UseWeb() {
        descriptor.Set("platform", "web");
        descriptor.Set("socialId", "fb1");
    }
    void UseMobile() { Use("gs.bootstrap.Bootstrap", "gs.bootstrap.MobileBootstrap"); }
    std::string StoredRemotely(std::string_view key) {
        return Text(backend.Steer<StandIns::RemoteStores>()->Tree("fb1")[key]);
    }
};

}

TEST_F(BootstrapTest, AWebPageGetsItsStateAndItsStoreFromTheBackend) {
    UseWeb();
    // Version 2 changes the state directly and version 1 sends an operation, yet both must end
    // with 2 soft jam.
    for (const int version : {2, 1}) {
        SCOPED_TRACE(version);
        descriptor.Set("version", version);
        ASSERT_TRUE(Start());
        Api().Wallet().GetCurrency("coins").Add(5, "soft");
        Service<store::Store>().SetValue("with.dots", Tree("{a: 1}"));
        if (version == 2)
            Change("wallet", Tree("{jam: {soft: 2}}"));
        else
            Api().SyncOp("UpdateCurrencyOp", Tree("{type: 'jam', data: {soft: 2}}"));
        Wait(3);
        // The store keeps four hex digits per key under "k". The dotted key stays one name and
        // isn't split into a path.
        EXPECT_THAT(StoredRemotely("k"), testing::ContainsRegex("'with.dots':'[0-9a-f]{4}'"));

        GS::Reset();
        ASSERT_TRUE(Start());
        EXPECT_EQ(Text(Api().State()["wallet"]), "{'jam':{'soft':2}}");
        EXPECT_EQ(Api().Wallet().GetCurrency("coins").Balance(), 5);
        EXPECT_EQ(Text(Service<store::Store>().GetValue("with.dots")), "{'a':1}");
        EXPECT_TRUE(Service<store::Store>().GetValue("never.written").IsNull());
        GS::Reset();
        // Without this, version 1 would start with the coins and store entries of version 2.
        backend.Wipe();
    }
}

TEST_F(BootstrapTest, ARemoteStoreCountsOnlyTheAnswerToItsFlush) {
    UseWeb();
    ASSERT_TRUE(Start());
    Wait(3);
    store::Store &store = Service<store::Store>();
    // The next two requests are a keep-alive, whose answer comes late, and a flush, which fails.
    backend.ForgetRequests();
    backend.AddFault("/rsc", Fault::Slow(TimeSpan::FromSeconds(3)));
    backend.AddFault("/rsc", Fault::Status(503));
    // Gives up after 200 steps of 0.5 seconds, which is 100 seconds. Once the keep-alive has taken
    // the slow fault, the 503 is left for the flush.
    for (int tries = 0; tries < 200 && Sent("rsc").empty(); ++tries)
        StepSeconds(0.5);
    store.SetValue("first", Dictionary());
    Wait(5);
    store.SetValue("second", Dictionary());
    Wait(2);
    // If the late answer to the keep-alive counted for the failed flush, "first" would be taken
    // for stored and never be sent again.
    EXPECT_EQ(StoredRemotely("first") + StoredRemotely("second"), "{}{}");

    // An answer without a version asks the client to send everything. Changes that are made while it does so are sent
    // afterwards.
    Script("rsc", "{}");
    store.SetValue("third", Dictionary());
    Wait(0.7);
    backend.AddFault("/rsc", Fault::Slow(TimeSpan::FromSeconds(1)));
    store.SetValue("fourth", Dictionary());
    Wait(4);
    EXPECT_EQ(StoredRemotely("third") + StoredRemotely("fourth"), "{}{}");
}

TEST_F(BootstrapTest, TheMobileOneSendsANewTreeButLeavesLaterChangesToTheNextRequest) {
    UseMobile();
    ASSERT_TRUE(Start());
    EXPECT_EQ(BackendState(), "{'inv':{'x':1,'y':2}}");
    Wait(2);
    Change("coins", 7);
    GS::Reset();
    backend.ForgetRequests();
    ASSERT_TRUE(Start());
    Wait(0.7);
    // The first request carries no updates. The change of coins, made just before the reset,
    // follows in the second.
    EXPECT_THAT(Sent("dsu"), ElementsAre("{'v':'1','u':null}", "{'v':'1','u':[['coins',7]]}"));
    EXPECT_TRUE(Sent("srcv").empty());

    // The player's unsent changes survive a restart, even if the backend has changed the state, too.
    Wait(2);
    Change("coins", 8);
    GS::Reset();
    // Made while the client is down, so the next start has to merge "gift" from the backend with
    // its own unsent coins.
    States()->Change(backend.Player(), "gift", 1);
    ASSERT_TRUE(Start());
    Wait(2);
    EXPECT_EQ(Text(Api().State()), "{'inv':{'x':1,'y':2},'coins':8,'gift':1}");
    EXPECT_EQ(BackendState(), Text(Api().State()));
}

TEST_F(BootstrapTest, AnOlderClientsPlayerGetsTheStateOfTheirAccountOnce) {
    UseMobile();
    States()->StoreSocial("fb9", Tree("{old: true}"));
    LeaveEntry("gs.state.BootstrappableDeviceStateManager", "{v: 1, d: {sid: 'fb9'}}");
    ASSERT_TRUE(Start());
    EXPECT_EQ(Api().SocialId(), "fb9");
    Wait(2);
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Text(Api().State()), "{'old':true}");
    // One request for two starts: the second start no longer needs to ask for the account's state.
    EXPECT_THAT(Sent("sbs"), ElementsAre("{'sm':{'s':'fb9'}}"));
}

TEST_F(BootstrapTest, AFailedOneTakesTheClientWithIt) {
    const auto expectFailure = [&](std::string_view error) {
        EXPECT_FALSE(Start()) << error;
        EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr(error)));
    };
    UseMobile();
    backend.AddFault("/dsu", Fault::Status(503));
    expectFailure("Bootstrapping error. err=");

    // Takes back what UseMobile set, so that the platform decides on the bootstrap again.
    descriptor["di"].AsDictionary().Remove("gs.bootstrap.Bootstrap");
    UseWeb();
    Script("sbs", "{s: false}");
    expectFailure("Bootstrapping error: ");
    Script("sbs", "{s: {}, p: {a: 'agent'}}");
    expectFailure("Error bootstrapping");
    Use("Tests.Dependency", "Tests.FailingDependency");
    expectFailure("Service FailingDependency failed to bootstrap");
}

}
