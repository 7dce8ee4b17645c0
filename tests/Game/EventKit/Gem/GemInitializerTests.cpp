/*
 * Checks two places where the game meets the live-event client: the player context that goes out
 * with a request for user events, and the applier that pays a reward. The first test reads what
 * reached the fake backend, the second calls the applier directly and reads what was granted.
 */
#include "Engine/Rewards/RewardsFixture.h"
#include "Game/Accounts/DeviceFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/Player/PlayerFixture.h"

#include "Game/EventKit/Gem/GemInitializer.h"

#include "GemSdk/HostsideGemService.h"

namespace Tarrowby {
namespace {

using namespace Kelvane::GemSdk;
using Norvex::TestRewards;
using Norvex::TestSource;

using GemStartTest = DeviceTest;

TEST_F(GemStartTest, TheServersAreToldOfThePlayer) {
    PlayOn("phone", 12);
    HostsideGemService::Service()->GetUserEvents(std::vector<GemUserEventState>());
    // The request is sent in a later step, and back() below needs at least one body.
    StepUntil([&] { return !backend.Requests("/gem/v2/").empty(); });
    const Dictionary context = backend.Bodies("/gem/v2/").back()["context"].AsDictionary();
    EXPECT_TRUE(context.Has("roundsToday")) << Json::Stringify(context);
}

struct ClaimedEvent : FakeEventModel {
    Norvex::IRewardSource *RewardSource() override { return &source; }
    TestSource source;
};

using GemRewardTest = PlayerTest;

TEST_F(GemRewardTest, AClaimPaysInTheNameOfTheEventsModel) {
    const auto events = std::make_shared<FakeEventModelManager>();
    auto &known = events->Add<ClaimedEvent>("u1");
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    TestRewards rewards;
    rewards.Add("Coins");
    const auto event = std::make_shared<GemUserEvent>();
    event->Uuid = "u1";
    GemInitializer::DefaultRewardApplier("Coins", 5, event, "first");
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    EXPECT_FALSE(known.source.SourceData().context.empty());
    // The same event and reward id again: this must neither pay twice nor throw.
    GemInitializer::DefaultRewardApplier("Coins", 5, event, "first");
    EXPECT_EQ(rewards.TakeGranted(), "") << "a lost answer has brought it back unclaimed";

    // No model is registered for u2, so the applier throws and grants nothing.
    event->Uuid = "u2";
    EXPECT_THROW(GemInitializer::DefaultRewardApplier("Coins", 5, event, "first"), Error) << "it stays unclaimed";
    EXPECT_EQ(rewards.TakeGranted(), "");
}

}
}
