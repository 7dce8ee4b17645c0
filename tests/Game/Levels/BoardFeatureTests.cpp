/*
 * Tests small features that hook into the board: tapping a block to break it, scaling the charge
 * of a pet power, and a booster that brings a reward. The first runs on bare rules, the others on
 * the game fixture, where fakes take the place of services in the container. The last two share
 * one concern: a board can also be simulated without being shown, and such a run must not touch
 * the player's powers or rewards.
 */
#include "Game/Boosters/InLevelBoosters.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Levels/Taps/TapToBreak.h"
#include "Game/Powers/ChargingOverrides.h"
#include "Game/Powers/FakePowers.h"
#include "Game/RewardBoost/BoostAReward.h"
#include "Game/RewardBoost/BoostARewardBinder.h"
#include "Game/RewardBoost/FakeBoost.h"
#include "Game/UI/Motion/SequencedTweener.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/SetField.h"
#include "Game/GameFixture.h"
#include "Game/PresentedLevel.h"
#include "MatchGame/TestBoard.h"

// Tests of small board features, such as tapping to break.
namespace Tarrowby {

namespace {

TEST(TapToBreakTest, ATapHitsWhatIsTappableAndFree) {
    using namespace MatchGame;
    TestBoard test;
    test.DefineBlock('T', "Cracker", {{Properties::Key::BreakableTap, 1}});
    test.DefineBlock('L', "Lid");
    test.AddMechanic<TapToBreak>("Tap").blockingDepths = {&test.DefineDepth(1), &test.DefineDepth(5)};
    test.AddInput<SwapInput>({test.rules.mechanics[0].Get()});
    // A tap is a swap from a cell to itself. The second layout puts a lid over x = 1 and another T
    // over x = 2: the lid protects what is below, the T does not. At x = 3 the block isn't
    // tappable, and x = 4 is empty.
    const std::pair<int, const char *> cases[] = {{0, ".TTR."}, {1, "TTTR."}, {2, "TT.R."}, {3, "TTTR."}, {4, "TTTR."}};
    for (const auto &[x, row] : cases) {
        test.Start({"TTTR."}, 1, {{".LT.."}});
        const bool hit = test.Swap({x, 0}, {x, 0});
        EXPECT_EQ(test.Rows(), row);
        EXPECT_EQ(hit, test.Rows() != "TTTR.");
        // hit counts as 1 or 0, so a tap that breaks something costs one of the 20 moves and a
        // miss costs none.
        EXPECT_EQ(test.simulator->CurrentMoveCount(), 20 - hit);
        // The tap is used up even when it hits nothing.
        EXPECT_FALSE(test.simulator->GetInput<SwapInput>()->HasValue());
    }
    EXPECT_FALSE(test.Swap({0, 0}, {1, 0}));
    EXPECT_TRUE(test.simulator->GetInput<SwapInput>()->HasValue()) << "A swap is left to others";
}

// Writes down each booster it is asked about and answers with a fixed reward, whose 15 is the end
// value the test waits for. While binder is null there is nothing to show the reward on.
struct RunningBoost final : FakeBoost {
    std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &booster) override {
        granted.push_back(booster);
        auto command = std::make_unique<BoostARewardCommand>();
        command->Set(booster, "BoostACoin", 10, 15, 5, 0);
        return command;
    }
    Component *GetBoosterButton(const std::string &) const override { return binder; }
    BoostARewardBinder *GetComponent(const std::string &) const override { return binder; }

    std::vector<std::string> granted;
    BoostARewardBinder *binder = nullptr;
};

struct BoardFeatureTest : GameTest {
    // Binds the fake under the interface that the game asks for. The reference is returned so that
    // a test can go on setting up the fake; it relies on the container holding the shared pointer
    // after this function has let go of its own.
    template <typename Service, typename Fake>
    Fake &Provide() {
        const auto fake = std::make_shared<Fake>();
        Norvex::Services::Container().BindInstance<Service>(fake);
        return *fake;
    }
};

TEST_F(BoardFeatureTest, TuningAndConfigurationScaleWhatChargesThePetOfTheShownBoard) {
    auto &powers = Provide<IPowerManagerService, FakePowers>();
    const BoardPowers::ChargingModule &pet = powers.AddPower("Otter"), &other = powers.AddPower();
    const_cast<SmallFeatureConfig *>(Norvex::Services::Config()->Get<SmallFeatureConfig>())->petChargeScale = 0.5f;
    const auto tuning = std::make_shared<MatchGame::LevelStartDTSTuningData>();
    tuning->chargeScale = 0.75f;
    MatchGame::BoardInit init;
    init.tuningData = {tuning};
    const auto board = MatchGame::LevelNumbered(1)->ActiveBoardState();

    // Finalized without a queue to record into, this board is not for showing, so the pet keeps
    // its 20.
    board->CreateSimulator(init)->Finalize();
    EXPECT_EQ(pet.Count(), 20);
    const auto shown = board->CreateSimulator(init);
    shown->Finalize(&shown->RecordingQueue());
    // 20 * 0.5 * 0.75 is 7.5, which becomes 7. Only the pet is scaled; the other power stays at
    // 20.
    EXPECT_EQ(std::pair(pet.Count(), other.Count()), std::pair(7, 20));
}

TEST_F(BoardFeatureTest, ABoosterBringsOneRewardAndOnlyOnThePlayedBoard) {
    RunningBoost &boost = Provide<IBoostARewardManager, RunningBoost>();
    const MatchGame::PresentedLevel level(*MatchGame::LevelNumbered(3), 1);
    std::vector<std::string> told;
    Norvex::Services::Event()->AddEventHandler<BoostARewardDooberAnimCompleted>(
        [&](BoostARewardDooberAnimCompleted &event) { told.push_back(std::to_string(event.EndValue)); });
    const auto useSpoon = [&] {
        level.Rules().InjectInput<WoodenSpoonInput>("Test", Vector2Int(3, 3));
        // The clone takes the injected spoon along and resolves it ahead of the real board. If
        // that run also asked for a reward, granted would hold two entries below.
        const auto clone = level.Rules().Clone();
        EXPECT_TRUE(clone->Resolve("Ahead", &clone->CountingQueue()));
        level.Board().Resolve("Test", [&](bool) { told.push_back("over"); });
        // 200 frames of 50 milliseconds give the reward ten seconds to arrive. The text returned
        // also keeps the order: the reward comes before the turn is over.
        Step(200, TimeSpan::FromMilliseconds(50));
        return Join(" ", std::exchange(told, {}));
    };
    EXPECT_EQ(useSpoon(), "15 over") << "With nothing to show it on";
    // A turn without a booster must not bring another reward.
    level.Board().Resolve("Nothing");
    Step(5);
    EXPECT_THAT(boost.granted, testing::ElementsAre("SpoonBooster"));

    boost.binder = SceneObject::New("Binder")->AddComponent<BoostARewardBinder>();
    SceneObject *token = SceneObject::New("Token");
    SequencedTweener *flight = token->AddComponent<SequencedTweener>();
    flight->tweens.emplace_back().tween.emplace();
    // The field is set by its name. With binder and token in place the reward now has something to
    // fly, and the token must be hidden once it has arrived.
    SetField(boost.binder, "doober", ToValue(token));
    EXPECT_EQ(useSpoon(), "15 over");
    EXPECT_FALSE(token->IsActiveSelf());
}

}

}
