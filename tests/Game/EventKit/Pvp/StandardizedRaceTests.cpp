/*
 * Plays a timed race to its end, once for a player who joins and claims and once for one who never
 * joins. The fixture mounts the validators as content, puts the event layer on the model's design
 * and then begins the race. The tests act through that layer and move the clock themselves, with a
 * Wait where the race has to catch up with a request or a new time.
 */
#include "Game/EventKit/Pvp/CompetitionFixture.h"
#include "Game/EventKit/SetComponents.h"

#include "Game/EventKit/Pvp/StandardizedPvpEventLayer.h"
#include "Game/Player/Records/PvpStates.h"

#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct JoinedRace : BasicPVPModel {
    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override {
        return std::make_unique<StandardizedBasePvpState>(pvp, Id());
    }
    static void Describe(TypeDescription<JoinedRace> type) { type.Base<BasicPVPModel>(); }
};
DESCRIBED_TYPE(JoinedRace, "Tarrowby.JoinedRace")

// Tests a race with the game's own validators for groups and models.
struct JoinedRaceTest : CompetitionTest<JoinedRace> {
    JoinedRaceTest() {
        // EventType has to be the name under which JoinedRace is described, and the files must be
        // mounted before the loads below ask for them.
        ContentLoader::Current().Mount(
            "joined-race", {{"Group.json", R"({"type": "DefaultPVPCheckGroupValidator",
            "EventType": "Tarrowby.JoinedRace"})"},
                            {"Before.json", R"({"type": "DefaultCheckCompletePvpCreateModelValidator"})"},
                            {"With.json", R"({"type": "DefaultGetGroupCompletePvpCreateModelValidator"})"}});
        groupValidators.emplace_back(
            ContentLoader::Current().Load<AbstractPVPCheckGroupValidator>("joined-race/Group"));
        beforeItsGroup = ContentLoader::Current().Load<AbstractPvpCreateModelValidator>("joined-race/Before");
        withItsGroup = ContentLoader::Current().Load<AbstractPvpCreateModelValidator>("joined-race/With");
        // The layer goes on the design before Begin, as Layer() fetches it from the running model.
        // It is a member with its own initializer, so it exists before this body runs.
        SetComponents(*design, {layer.get()});
        Begin(R"({"length": 2, "competition": {"className": "JoinedRace", "groupSize": 3,
            "data": {"std": true, "autoPopOnActivate": true, "autoPopOnDeactivate": true, "timeToTerminateMax": 600000},
            "finalRewards": [{"from": 0, "to": 3, "rewards": [{"type": "Coins", "amount": 50}]}]}})");
    }
    // Checks that the race is over, and stays over at each later start of the game.
    void ExpectItIsOver() {
        // The first start may still yield an inactive model, hence the null check; after the
        // second there must be none.
        for (int start = 0; start < 2; ++start) {
            Restart();
            Compete();
            EXPECT_FALSE(Model() && Model()->IsActive()) << start;
        }
        EXPECT_FALSE(Model());
    }
    StandardizedPvpEventLayer &Layer() { return *Model()->GetComponent<StandardizedPvpEventLayer>(); }

    const Owned<StandardizedPvpEventLayer> layer = CreateAsset<StandardizedPvpEventLayer>();
};

TEST_F(JoinedRaceTest, ThePlayerJoinsItClaimsItsPrizeAndIsDoneWithIt) {
    ASSERT_TRUE(Model());
    EXPECT_EQ(Layer().CurrentState(), PlayerFacingStates::START);
    EXPECT_TRUE(Layer().MustPopOnActivate());
    EXPECT_FALSE(Model()->PvpGroup());

    Layer().StartEvent();
    Wait();
    EXPECT_EQ(Layer().CurrentState(), PlayerFacingStates::PROGRESS);
    // The race lasts two days: 47 hours leave 60 minutes, which isn't low yet, and 31 more minutes
    // leave 29, which is. The next hour then takes it past the end.
    clock.Advance(TimeSpan::FromHours(47));
    EXPECT_FALSE(Layer().IsOnLowTime());
    clock.Advance(TimeSpan::FromMinutes(31));
    EXPECT_TRUE(Layer().IsOnLowTime());

    clock.Advance(TimeSpan::FromHours(1));
    Wait();
    EXPECT_EQ(Layer().CurrentState(), PlayerFacingStates::CLAIM);
    EXPECT_TRUE(Layer().MustPopOnDeactivate());
    EXPECT_TRUE(Layer().ClaimFinalReward());
    EXPECT_EQ(Layer().CurrentState(), PlayerFacingStates::END);
    // A second claim is refused, so the coins are granted once.
    EXPECT_FALSE(Layer().ClaimFinalReward());
    EXPECT_EQ(rewards->TakeGranted(), "Coins: 50");

    EXPECT_TRUE(Model()->IsActive());
    clock.Advance(TimeSpan::FromMinutes(11));
    ExpectItIsOver();
}

TEST_F(JoinedRaceTest, WhoNeverJoinedIsDoneWithItAtItsEnd) {
    clock.Advance(TimeSpan::FromDays(2));
    Wait();
    EXPECT_FALSE(Layer().MustPopOnDeactivate()) << "he has no place in it";
    ExpectItIsOver();
    EXPECT_EQ(rewards->TakeGranted(), "");
}

}
}
