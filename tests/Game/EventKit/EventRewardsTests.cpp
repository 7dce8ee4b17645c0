/*
 * Checks when event rewards can be generated, whom they are applied to and what happens when
 * nobody can take them. Reward strategies are registered by type name under a short key, then
 * generated or applied with a source. Fake events and quests bound to the model managers receive
 * the result, and counters on them show what arrived. Facts set the state of the fake bingo event
 * between steps.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/LiveEvents/Bingo/FakeBingo.h"
#include "Game/LiveEvents/Bingo/IBingoRewards.h"
#include "Game/LiveEvents/TallCake/IBakingOptInSource.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// A quest that is also a reward source. It keeps a single counter whatever key is asked for, so a
// test sees the amount added without knowing the key.
struct RewardedQuest : FakeEventModel, TestSource, IBaseQuestModel {
    static void Describe(TypeDescription<RewardedQuest>) {}
    Value GetStateData(std::string_view, const Value &) const override { return counter; }
    void SetStateData(std::string_view, const Value &value) override { counter = Convert<int64_t>(value); }

    int64_t counter = 0;
};

struct EventRewardsTest : EngineTest {
    EventRewardsTest() {
        // The id is set first because the manager files the model under the id it has when it is
        // provided.
        quest->theId = "quest";
        ProvideModel<IQuestModelManager>(quest);
    }

    TestRewards rewards;
    const std::shared_ptr<RewardedQuest> quest = std::make_shared<RewardedQuest>();
};

TEST_F(EventRewardsTest, ATokenCanBeHadWhileItsEventRuns) {
    IRewardStrategy &spin = rewards.AddNamed("Tarrowby.BingoV2SpinTokenReward", "Spin");
    IRewardStrategy &guess = rewards.AddNamed("Tarrowby.HintWordGuessReward", "Guess");
    // No bingo event is provided yet, so neither token can be generated when availability is
    // required.
    EXPECT_FALSE(spin.Generate(1, true) || guess.Generate(1, true));
    ProvideModel<IGemModelManager>(std::make_shared<FakeBingo>());
    const std::pair<const char *, bool> cases[] = {{"", true}, {"Inactive", false}, {"CurrentState=3", false}};
    for (const auto &[facts, isAvailable] : cases) {
        Facts::Are(facts);
        EXPECT_EQ(bool(spin.Generate(1, true)), isAvailable) << facts;
        // With false as the second argument the token is generated in all three cases, even when
        // the event is inactive.
        EXPECT_TRUE(spin.Generate(1, false));
    }
}

TEST_F(EventRewardsTest, TokensGoToTheirEventOrAreHandedBack) {
    struct Bingo : FakeBingo, IBingoSpinHolder {
        void AddSpinReward(int32_t spinsToAdd) override { spins += spinsToAdd; }
        int32_t spins = 0;
    };
    int announced = 0;
    Services::Event()->AddEventHandler<RewardGrantedEvent>([&] { ++announced; });
    const auto event = std::make_shared<Bingo>();
    ProvideModel<IGemModelManager>(event);
    IRewardStrategy &spin = rewards.AddNamed("Tarrowby.BingoV2SpinTokenReward", "Spin");
    RewardModels handedBack;
    // With no facts the event takes the 2 spins and one grant is announced. In state 3 the next 5
    // are handed back and neither count moves, which leaves 2 and 1.
    Facts::Are("");
    spin.Apply({"Spin", 2}, nullptr, handedBack);
    Facts::Are("CurrentState=3");
    spin.Apply(5, nullptr, handedBack);
    EXPECT_EQ(TextOf(handedBack), "Spin: 5");
    EXPECT_THAT((std::vector{event->spins, announced}), ElementsAre(2, 1));
}

TEST_F(EventRewardsTest, SomeRewardsAreOnlyForTheirOwnSource) {
    struct Challenge : TestSource, IBingoBallHolder, IBakingOptInSource {
        int32_t BallsEarned() const override { return balls; }
        void SetBallsEarned(int32_t earned) override { balls = earned; }
        int32_t balls = 1;
    } challenge;
    TestSource other;
    int announced = 0;
    Services::Event()->AddEventHandler<RewardGrantedEvent>([&] { ++announced; });
    rewards.AddNamed("Tarrowby.BingoMarkerReward", "Balls");
    rewards.AddNamed("Tarrowby.BakingOptInReward", "OptIn");
    // Six calls are made, but only the two with the challenge as source take effect. The balls go
    // from 1 to 3, and there is one announcement for each of the two keys.
    for (IRewardSource *source : std::initializer_list<IRewardSource *>{&other, nullptr, &challenge})
        for (const char *key : {"Balls", "OptIn"})
            rewards->Apply({key, 2}, source);
    EXPECT_THAT((std::vector{challenge.balls, announced}), ElementsAre(3, 2));
}

TEST_F(EventRewardsTest, AQuestCountsWhatNamesItWhileItIsActive) {
    rewards.AddNamed("Tarrowby.GenericQuestReward", "Points");
    const Value name = Type::Of<RewardedQuest>().Name();
    // Each case gives the reward data, whether the quest is active, the amount counted and the
    // expected error. A matching type is enough even if the id names another quest. An inactive
    // quest counts only when named by id with allowInactive as a real boolean, since the text
    // "true" is refused. Null data counts nothing and reports no error.
    const std::tuple<Dictionary, bool, int64_t, const char *> cases[] = {
        {{{"targetQuestId", "quest"}}, true, 2, nullptr},
        {{{"targetQuestType", name}, {"targetQuestId", "other"}}, true, 2, nullptr},
        {{{"targetQuestId", "quest"}, {"allowInactive", true}}, false, 2, nullptr},
        {{{"targetQuestId", "quest"}, {"allowInactive", "true"}}, false, 0, "was inactive"},
        {{{"targetQuestType", name}}, false, 0, "No target quest"},
        {nullptr, true, 0, nullptr}};
    for (const auto &[data, isActive, counted, error] : cases) {
        quest->theIsActive = isActive;
        rewards->Apply({"Points", 2, data}, quest.get());
        // Reads the counter and resets it to 0, so that the cases do not add up.
        EXPECT_EQ(std::exchange(quest->counter, 0), counted) << Json::Stringify(data);
        if (error) {
            // Takes the logged error out, so that it is not left over for the next case.
            EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(error)));
        }
    }
    // The quest is still active from the last case and its counter is 0, so the 3 comes from this
    // call alone.
    rewards->Apply("Points", 3, quest.get());
    EXPECT_EQ(quest->counter, 3);
}

}
}
