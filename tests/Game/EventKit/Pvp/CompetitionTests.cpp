/*
 * Follows competitions through the real client and a test backend: joining, scoring, the final
 * prize and its acknowledgement, also with faults, restarts and several players on one device. The
 * tests move the clock past the competition's length, let the client exchange requests, and then
 * compare the granted rewards with what the backend has acknowledged. TakeGranted also takes the
 * rewards out, so a later call tells whether anything was paid again. The last tests read ranking
 * and offer data without a backend.
 */
#include "Game/EventKit/Pvp/CompetitionFixture.h"

#include "Game/EventKit/Pvp/PVPOfferData.h"
#include "Game/Player/Stats.h"

#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

struct CupModel : BasePVPModel {
    int32_t RoundsSinceStart() const override { return 0; }
    static void Describe(TypeDescription<CupModel> type) { type.Base<BasePVPModel>(); }
};
DESCRIBED_TYPE(CupModel, "Tarrowby.CupModel")

using CupTest = CompetitionTest<CupModel>;

// The competition is over once the clock has moved on by two days. The final reward covers all
// places of a group of three, so the player gets it wherever he stands, while the intermediate one
// needs a score of 1.
constexpr const char *CUP = R"({"length": 2, "competition": {"className": "CupModel", "groupSize": 3,
    "clientExpr": "stats.beatenLevels", "data": {"priority": 4, "rewardEligibleAmount": 1},
    "intermediateRewards": [{"score": 1, "rewards": [{"type": "Coins", "amount": 5}]}],
    "finalRewards": [{"from": 0, "to": 3, "rewards": [{"type": "Coins", "amount": 50}]}]}})";

// The parameter is the fault that meets the acknowledgement, or nothing if it goes through.
struct AcknowledgementTest : CupTest, testing::WithParamInterface<std::optional<StandIns::Fault>> {};

TEST_P(AcknowledgementTest, APrizeIsGrantedOnceAlsoAfterARestart) {
    Begin(CUP);
    ASSERT_TRUE(Model());
    EXPECT_THAT((std::vector{Model()->EventProgressTotal(), Model()->Priority(), Model()->LocalPlayerProgress()}),
                ElementsAre(3, 4, 0));
    // Two beaten levels raise the score from 0 to 2, which passes the intermediate reward at 1 and
    // pays its 5 coins.
    Get<Stats>().SetBeatenLevels(2);
    Controller().UpdateScore();
    Step(30);
    EXPECT_TRUE(Model()->HasProgressed());
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 5");

    clock.Advance(TimeSpan::FromDays(2));
    // The fault is added only when the prize is claimed, so that the requests before it succeed
    // and the acknowledgement is hit. It stays for repeated attempts until ClearFaults.
    Services::Event()->AddEventHandler<PVPClaimedFinalReward>([this] {
        if (GetParam())
            backend->AddFault("aOp", *GetParam(), StandIns::Backend::Always);
    });
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    EXPECT_EQ(std::exchange(endings, 0), 1);
    // The prize has been paid in every case, but the client counts it as acknowledged only after a
    // good answer. A lost answer leaves it open, although the backend has accepted the request.
    EXPECT_EQ(Controller().AckedFinalRewards("cup-1"), !GetParam());

    backend->ClearFaults();
    Restart();
    Compete();
    // Compete has made new rewards, so an empty text means that nothing was paid after the
    // restart. The acknowledgement that failed before is made up for without a second payment.
    EXPECT_EQ(rewards->TakeGranted(), "");
    EXPECT_EQ(endings, 0);
    EXPECT_TRUE(Controller().AckedFinalRewards("cup-1"));
}

// The backend accepts the acknowledgement, answers with an error, or accepts it but never answers.
INSTANTIATE_TEST_SUITE_P(Faults, AcknowledgementTest,
                         testing::Values(std::nullopt, StandIns::Fault::Status(500), StandIns::Fault::Lost()));

// With "std" set, the end of the competition only announces that the prize can be claimed. Nothing
// is paid and no end flow starts until GrantFinalReward is called.
TEST_F(CupTest, APlayerTakesThePrizeOfAStandardizedEventHimself) {
    Begin(R"({"length": 2, "competition": {"className": "CupModel", "groupSize": 3, "data": {"std": true},
        "finalRewards": [{"from": 0, "to": 3, "rewards": [{"type": "Coins", "amount": 50}]}]}})");
    int claimable = 0;
    Services::Event()->AddEventHandler<StandardizedPvpFinalCalledClaimSuccessfully>([&] { ++claimable; });
    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_EQ(claimable, 1);
    EXPECT_EQ(rewards->TakeGranted(), "");
    // The prize is looked up anew on each call, so the checks see the group as it is after the
    // latest answer.
    const auto prize = [this] { return Model()->PvpGroup()->FinalRewards().Find(PVPGroup::UserId()); };
    ASSERT_TRUE(prize());
    EXPECT_EQ(prize()->ackedAt, 0);

    // The second claim comes before the acknowledgement has been answered and still must not pay
    // again.
    for (int time = 0; time < 2; ++time)
        Model()->GrantFinalReward(prize(), true, false);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    Step(30);
    EXPECT_GT(prize()->ackedAt, 0);
    EXPECT_TRUE(Controller().AckedFinalRewards("cup-1"));
    EXPECT_EQ(endings, 0);

    Model()->GrantFinalReward(prize(), false, true);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50") << "a test pays whatever was paid";
}

TEST_F(CupTest, ItAsksAtMostOnceASecondAndForgetsWhatIsNoLongerListed) {
    Begin(CUP);
    backend->ForgetRequests();
    // These calls all happen without a step between them, so together they may lead to one request
    // only. Even ForceCheck does not ask again while an answer is outstanding.
    for (int time = 0; time < 5; ++time)
        Controller().Check();
    Controller().ForceCheck();
    Step(30);
    const auto asked = [this](std::string_view name) {
        return std::ranges::count_if(backend->Requests("aOp"),
                                     [&](const StandIns::Request &request) { return Contains(request.body, name); });
    };
    EXPECT_EQ(asked("pvp.getGroup"), 1) << "its answer was still to come";
    Controller().ForceCheck();
    Step(30);
    EXPECT_EQ(asked("pvp.getGroup"), 2);

    // The reward goes from 0 to 3 without the 3 itself: place 2 is paid and place 3 gets nothing.
    Controller().TestRewardFlow(2);
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    Controller().TestRewardFlow(3);
    EXPECT_EQ(rewards->TakeGranted(), "");

    int removed = 0;
    Services::Event()->AddEventHandler<PVPModelRemoved>([&] { ++removed; });
    // Switching the controller off makes it forget its events at once, without waiting for an
    // answer.
    Controller().SetEnabled(false);
    EXPECT_FALSE(Controller().GetEvent("cup-1"));
    Controller().SetEnabled(true);
    clock.Advance(TimeSpan::FromDays(60));
    // The new calendar names a class that has no model.
    WriteFile(data / "seed/calendar/cup.json", R"({"length": 900, "competition": {"className": "Unknown"}})");
    backend->ReadSeed(data / "seed");
    clock.Advance(TimeSpan::FromDays(900));
    Wait();
    EXPECT_EQ(removed, 0) << "an answer without events changes nothing";
}

TEST_F(CupTest, ADamagedGroupAndAFailingRewardHoldNothingUp) {
    Begin(R"({"length": 2, "competition": {"className": "CupModel", "groupSize": 3, "finalRewards": [{"from": 0,
        "to": 3, "rewards": [{"type": "Broken", "amount": 1}, {"type": "Coins", "amount": 50}]}]}})");
    // The users should be a map of players, and a number in their place makes reading the group
    // throw. The client has to report that and keep the competition going.
    const Dictionary damaged{{"eventId", "cup-1"}, {"group", Dictionary{{"users", 3}}}};
    backend->AddFault("aOp", StandIns::Fault::Scripted(
                                 StandIns::Answer::OfJson(Dictionary{{"s", true}, {"r", Dictionary{{"r", damaged}}}})));
    Controller().UpdateScore();
    Step(30);
    // The exception comes after the reward was applied, so "Broken" is still listed as granted.
    // The coins after it and the acknowledgement must not be lost.
    rewards->Add("Broken").afterApply = [] { throw ArgumentError("It is broken"); };
    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "Broken: 1, Coins: 50");
    EXPECT_TRUE(Controller().AckedFinalRewards("cup-1"));
    const auto isOfReward = testing::HasSubstr("It is broken");
    // Both failures have to be reported: one error is from the reward, and at least one other is
    // not.
    EXPECT_THAT(TakeErrors(),
                testing::AllOf(testing::Contains(isOfReward), testing::Contains(testing::Not(isOfReward))));
}

TEST_F(CupTest, EachPlayerOfADeviceGetsHisOwnPrize) {
    Begin(R"({"length": 2, "competition": {"className": "CupModel", "groupSize": 3,
        "finalRewards": [{"from": 0, "to": 3, "rewards": [{"type": "Coins", "amount": 50}]}]}})");
    const auto play = [this](const std::string &player) {
        Services::Client()->ForceSetLocalStateSocialId(player);
        // Removes the note about granted prizes from the player's own state.
        State().Remove(GrantedFinalRewards::STATE_KEY);
        Services::Client()->Update();
        Wait();
    };
    // Both players join while the competition is running, and the second one is playing when it
    // ends.
    for (const std::string player : {"pidone", "pidtwo"}) {
        play(player);
        EXPECT_TRUE(Model()) << player;
    }
    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
    // The first player's prize is still due. A note kept for the whole device, without regard to
    // the player, would withhold it, as the second has already been paid.
    play("pidone");
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");
}

TEST_F(CupTest, OnlyAnAnswerTellsThatWhatWasGrantedIsOver) {
    Begin(CUP);
    clock.Advance(TimeSpan::FromMinutes(11));
    // This note belongs to an event that the backend does not list. ForceCheck merely sends the
    // question, so the note has to stay until the answer arrives; dropping it earlier could let a
    // prize be paid twice.
    GrantedFinalRewards::Add("on-another-device");
    Controller().ForceCheck();
    EXPECT_TRUE(GrantedFinalRewards::Has("on-another-device"));
    Step(30);
    EXPECT_FALSE(GrantedFinalRewards::Has("on-another-device"));
}

TEST(PVPGroup, TheRankingGoesByProgressThenByTheBackendsOrder) {
    PVPGroup group;
    // Progress is the current value minus the initial one: 5 for x, 9 for y and 5 for z. So y is
    // in place 0, and x stays ahead of z because it is listed first.
    group.FromObject(Json::Parse(R"({"users": {"x": {"initialVal": 5, "currentVal": 10}, "y": {"currentVal": 9},
        "z": {"currentVal": 5, "display": {"name": "Zoe", "data": []}}}})"));
    std::vector<int32_t> places;
    for (const auto &[id, user] : group.Users())
        places.push_back(user->Position());
    EXPECT_THAT(places, ElementsAre(1, 0, 2));
    EXPECT_EQ((*group.Users().Find("z"))->Display()->Name(), "Zoe");
    EXPECT_FALSE((*group.Users().Find("z"))->Display()->Data());
    // An empty list changes nothing and the three users remain, whereas users of the wrong type
    // throw.
    group.FromObject(List());
    EXPECT_EQ(group.Users().size(), 3u);
    EXPECT_THROW(group.FromObject(Dictionary{{"users", 3}}), Error);
}

TEST(PVPOfferData, WhatIsNoNumberReadsAsNone) {
    PVPOfferData offer;
    // "many" is no number and gives 0, the text "3" is read as 3, and the missing minimum stays 0.
    // The store item goes the other way, from the number 7 to the text "7". The empty list
    // afterwards leaves these values alone.
    offer.FromObject(Json::Parse(R"({"numBuys": "many", "maxRank": "3", "storeItem": 7})"));
    offer.FromObject(List());
    EXPECT_THAT((std::vector{offer.NumberOfBuys(), offer.MaxRank(), offer.MinRank()}), ElementsAre(0, 3, 0));
    EXPECT_EQ(offer.StoreItemID(), "7");
}

}
}
