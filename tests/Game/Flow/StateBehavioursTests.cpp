/*
 * Checks behaviours and helpers of the flow: the turns that live events get around a level, the
 * launch behind an age gate, and small tools for chances, sequences and service actions. The
 * larger tests bind their own services in the container and run the flow, then read a log or the
 * phone's notes. The tools need no game, so their tests run on the bare stage and decide
 * themselves when a step or request is done.
 */
#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/ILaunchSteps.h"
#include "Game/Configuration/MiniGameConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Flow/Sequences.h"
#include "Game/GameFixture.h"
#include "Game/Launch/MiniGameState.h"
#include "Game/UI/Utilities/ServiceAction.h"
#include "StandIns/Phone/Attribution.h"
#include "StandIns/Phone/Phone.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

struct StateBehavioursTest : GameTest {
    // A behaviour that logs its name and ends in the next frame. The one named "broken" throws.
    template <typename Base>
    struct Told : Base {
        // The name is logged before the throw, so a failing behaviour still shows its turn in the
        // log.
        void Begin(Action onComplete, std::string) override {
            log->push_back(this->Name());
            if (this->Name() == "broken")
                throw Error("broken");
            Services::Async()->OnNextFrame(onComplete);
        }
        std::vector<std::string> *log = nullptr;
    };
    // Joins a plain flow with the interface that tells at which point of the game it has its turn.
    template <typename Purpose>
    struct FlowFor : Norvex::AbstractUIFlow, Purpose {};
    template <int32_t priority>
    struct Gift : AbstractEventPreGameUIFlow {
        int32_t Priority() const override { return priority; }
    };

    template <typename Base>
    void Give(FakeEventModel &model, std::string name) {
        auto flow = CreateAsset<Told<Base>>(std::move(name));
        flow->log = &log;
        model.components.push_back(std::move(flow));
    }

    std::vector<std::string> log;
};

// The gifts before the level go by priority, highest first: 9 (broken), 4, 1. The flows after the
// win and on the map come in the order of the events, so "won" of the second event precedes
// "broken" of the third.
TEST_F(StateBehavioursTest, EventsHaveTheirTurnsBeforeALevelAfterItAndOnTheMap) {
    struct Competitions : Norvex::IPVPModelManager {
        const ModelMap &Models() const override { return models; }
        ModelMap models;
    };
    const auto events = std::make_shared<FakeEventModelManager>();
    const auto competitions = std::make_shared<Competitions>();
    FakeEventModel &first = events->Add<FakeEventModel>("first"), &second = events->Add<FakeEventModel>("second");
    Give<Gift<1>>(first, "small gift");
    Give<Gift<4>>(second, "great gift");
    Give<FlowFor<IMapProgressEventUIFlow>>(first, "map");
    Give<FlowFor<ILevelWonEvenUIFlow>>(second, "won");
    FakeEventModel &third = events->Add<FakeEventModel>("third");
    Give<Gift<9>>(third, "broken");
    Give<FlowFor<ILevelWonEvenUIFlow>>(third, "broken");
    Give<FlowFor<IMapProgressEventUIFlow>>(third, "broken");
    Give<FlowFor<IPvpEndEventUIFlow>>(first, "end of the first");
    Give<FlowFor<IPvpEndEventUIFlow>>(second, "end of the second");
    competitions->models = {{"first", events->models[0]}, {"second", events->models[1]}};
    Services::Container().BindInstance<Norvex::IPVPModelManager>(competitions);

    Player().SetUnlockedLevel(12);
    ChooseToPlay();
    // Bound only after the choice to play, so the events get no turn on the map before the level
    // and the log starts with the gifts.
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    // Three ends are reported but one flow runs: the first is withdrawn below as shown elsewhere,
    // and no model has the id "unknown".
    for (const char *id : {"first", "unknown", "second"}) {
        Norvex::PVPEventShowEndFlow ended;
        ended.EventId = id;
        Services::Event()->Dispatch(ended);
    }
    EventRewardUIFlowAdded shownElsewhere;
    shownElsewhere.EventId = "first";
    Services::Event()->Dispatch(shownElsewhere);
    Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    Answer(CanvasViewType::WIN_LEVEL, false);
    StepToMap();
    // A behaviour that fails doesn't stop the others.
    EXPECT_THAT(
        log, ElementsAre("broken", "great gift", "small gift", "won", "broken", "map", "broken", "end of the second"));
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("broken")));
}

// The gate is both the prompt and the service that knows the age. Its first popup throws and the
// second opens, so the launch has to try again and then wait for the answer.
TEST_F(StateBehavioursTest, TheLaunchWaitsForTheAgeAndAsksNoChildForConsent) {
    struct Gate : IAgeGatePrompt, IAgeGateService {
        bool IsShowAgeGateCheckDone() const override { return true; }
        bool Active() const override { return isDue; }
        void ShowPopup() override {
            if (++attempts == 1)
                throw InvalidOperationError("There is no such popup");
            isShowing = true;
        }
        bool IsShowing() const override { return isShowing; }
        bool DidShowAgeGate() const override { return true; }
        bool IsPrivacyPolicyWorthWaitingFor() const override { return true; }
        bool UnderAge() const override { return true; }
        bool UnderAgePermission(AgePermission) const override { return false; }
        int attempts = 0;
        bool isDue = true, isShowing = false;
    };
    // A reference to the phone's running notes. Consent has been asked for once before the gate is
    // bound, so the count must still be 1 at the end.
    const StandIns::Phone::Notes &phone = StandIns::Phone::Told();
    EXPECT_EQ(StandIns::Attribution::Current().isForChildren, false);
    EXPECT_EQ(phone.consentPrompts, 1);

    const auto gate = std::make_shared<Gate>();
    Services::Container().BindInstance<IAgeGatePrompt>(gate);
    Services::Container().BindInstance<IAgeGateService>(gate);
    Services::Config()->Get<GameConfig>()->TutorialEnabled = false;
    Flow().StateAnimator().Play("Launch");
    Step(30);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("There is no such popup")));
    EXPECT_TRUE(Flow().IsInState("Launch")) << "Nobody passes a gate that can't open";
    StepSeconds(6);
    EXPECT_TRUE(Flow().IsInState("Launch"));
    // The player answers: the gate is no longer due and its popup closes. The exchange also proves
    // that a later attempt had opened it.
    gate->isDue = false;
    ASSERT_TRUE(std::exchange(gate->isShowing, false));
    StepToMap();
    EXPECT_EQ(StandIns::Attribution::Current().isForChildren, true);
    EXPECT_EQ(phone.consentPrompts, 1);
}

struct FlowToolsTest : StageTest {};

// A chance counts from its time on. The one at now + 10 hasn't begun, so the general 0.5 holds; of
// those at now - 10 and now - 20 the later wins, although it was entered first.
TEST_F(FlowToolsTest, TheMiniGameGoesByTheLatestChanceThatHasBegun) {
    const auto now = int32_t(Norvex::DateTimeUtil::GetUnixTime());
    MiniGameConfig config;
    config.ProbabilityEnabled = 0.5f;
    config.TimedProbabilities[now + 10] = 0.9f;
    EXPECT_EQ(MiniGameState::EnablingProbability(&config), 0.5f);
    config.TimedProbabilities[now - 10] = 0.2f;
    config.TimedProbabilities[now - 20] = 0.1f;
    EXPECT_EQ(MiniGameState::EnablingProbability(&config), 0.2f);
}

TEST_F(FlowToolsTest, ASequenceBeginsEachStepWhenTheLastIsDone) {
    // Keeps the completion for the test to call, so each step lasts as long as the test wants.
    struct Waiting : ISequence {
        void Begin(Action complete) override { finish = complete; }
        void Add(ISequence &) override {}
        Action finish;
    } first, second;
    BasicSequence sequence;
    sequence.Add(first);
    sequence.Add(second);
    bool isDone = false;
    sequence.Begin([&] { isDone = true; });
    EXPECT_FALSE(second.finish);
    first.finish();
    EXPECT_FALSE(isDone);
    second.finish();
    EXPECT_TRUE(isDone);
}

TEST_F(FlowToolsTest, AServiceActionRunsOneOperationAndKeepsItsFailure) {
    using namespace Kelvane::CommonSdk;
    // Each run makes a new future, so an unchanged pointer proves that a call during a running
    // operation started nothing.
    struct Fetch : ServiceAction {
        Request Run() override { return future = std::make_shared<ISettableFuture<bool>>(std::weak_ptr<IExecutor>()); }
        SettableFuturePtr<> future;
    };
    Fetch &fetch = *SceneObject::New("Fetch")->AddComponent<Fetch>();
    std::string outcomes;
    fetch.ActionCompleteCB.Add([&] { outcomes += "+"; });
    fetch.ActionFailCB.Add([&](const std::exception_ptr &) { outcomes += "-"; });

    fetch.ExecuteAction();
    const auto first = fetch.future;
    fetch.ExecuteAction();
    EXPECT_EQ(fetch.future, first);
    first->SetValue(true);
    fetch.ExecuteAction();
    fetch.future->SetException(std::make_exception_ptr(Error("broken")));
    EXPECT_EQ(outcomes, "+-");
    EXPECT_FALSE(fetch.IsRunning());
    EXPECT_EQ(fetch.Status(), "Failure: broken");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

}
}
