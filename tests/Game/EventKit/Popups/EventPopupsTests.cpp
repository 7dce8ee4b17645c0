/*
 * Covers how events reach the player: flows that show popups, configurations that say whether a
 * popup is valid, sequencers and validators that choose one, and pre-warmers that prepare for it.
 * A test registers fake events with the fixture's manager, builds the object from JSON in which
 * "#" names refer to other objects of the same text, and then compares the names of the popups in
 * the order in which they were shown. Play begins a flow, closes all popups and expects exactly
 * one completion, so it also serves where no popup should appear. Events and pending rewards keep
 * their state within a test, so many expectations rest on the steps before them.
 */
#include "Engine/Rewards/RewardsFixture.h"
#include "Game/Achievements/ModPieceGameplayFtuePopupConfig.h"
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Rewards/AbstractRewardUIFlow.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

using testing::ElementsAre;
using testing::HasSubstr;

using namespace Norvex;

namespace Tarrowby {

namespace {

// An event whose answers a test sets through the fields that FAKE_PROPERTY makes, named like the
// property with "the" in front.
struct Festival : FakeStandardizedEvent, IFeaturedEvent, IEventFTUE, IHasConfigData {
    static void Describe(TypeDescription<Festival>) {}
    void SetHasShownFTUE(bool has) override { theHasShownFTUE = has; }
    FAKE_PROPERTY(bool, HasShownFTUE)
    FAKE_PROPERTY(FeaturedEventType, IsFeatured)
    FAKE_PROPERTY(Dictionary, ConfigTree)
};
// The registered name is how the JSON texts and the validators below refer to this class.
DESCRIBED_TYPE(Festival, "Tests.Festival")

// Callbacks of steps that wait until the test lets them continue.
std::vector<Action> waitingSteps;
// PreWarm only stores its callback, so the step stays unfinished until the test calls it. The list
// is shared by the whole file, so a test must leave it empty.
struct StepByHand : ScriptablePreWarmStep {
    void Initialize(IEventModel *) override {}
    void PreWarm(Action done) override { waitingSteps.push_back(done); }
    static void Describe(TypeDescription<StepByHand> type) { type.Base<ScriptablePreWarmStep>(); }
};
DESCRIBED_TYPE(StepByHand, "Tests.StepByHand")

}

// Three callers begin the same flow: one at first, one while its popup is open, and one from
// inside the first one's callback. The second is answered before the first and gets no popup of
// its own. The third gets a new start popup, so the flow must be ready to begin again before it
// calls back.
TEST_F(EventPopupsTest, AFlowAnswersEachOfItsCallersOnce) {
    auto &event = events.Add<Festival>("fair");
    auto &flow = Flow<StandardizedPopupUiFlow>("StandardizedPopupUiFlow", event, {"start", "progress"});
    std::vector<std::string> calls;
    flow.Begin(
        [&] {
            calls.push_back("first");
            flow.Begin([&] { calls.push_back("from the callback"); });
        },
        "badge");
    flow.Begin([&] { calls.push_back("meanwhile"); });
    // Lets the popup open, because its configuration is read next.
    Step(2);
    const auto &config = dynamic_cast<EventPopupConfig &>(*popups->CurrentPopupConfig());
    // The id comes from the event and the source from the second argument of Begin.
    EXPECT_EQ(config.ID + " " + config.AnalyticsSource, "fair badge");
    // The added popup belongs to the run in progress, so it comes before the start popup that the
    // callback asks for.
    flow.AddProgressPopupConfigOnCurrentUiFlow();
    EXPECT_THAT(CloseAll(), ElementsAre("start", "progress", "start"));
    EXPECT_THAT(calls, ElementsAre("meanwhile", "first", "from the callback"));

    // One popup is open and another takes the place of the next one, so the flow's popup is turned
    // away with one error. The flow must still complete, or its caller would wait forever.
    Open(ConfigOf(Quiz, "open"));
    popups->SetNextPopup(ConfigOf(Toast, "waiting"));
    EXPECT_EQ(Play(flow), "open,waiting") << "the slot was full";
    EXPECT_EQ(TakeErrors().size(), 1);
    // The flow was made with only a start and a progress popup. It completes without showing
    // anything in a state that has neither.
    event.theCurrentState = PlayerFacingStates::CLAIM;
    EXPECT_EQ(Play(flow), "") << "it has no popup for that";
    event.theCurrentState = PlayerFacingStates::START;
    // The state is START again, so only the changed id can keep the popup away.
    event.theId = "another";
    EXPECT_EQ(Play(flow), "") << "its event has gone";
}

// Each call of InstanceFor gives a configuration with its own id and leaves the template's id
// empty. If the instances shared one configuration, the second id would replace the first.
TEST_F(EventPopupsTest, OneTemplateServesSeveralEvents) {
    const auto &design = Make<EventPopupTemplate>(R"({"type": "Tests.EventPopup"})");
    const auto first = design.InstanceFor("first"), second = design.InstanceFor("second");
    EXPECT_EQ(Join(",", {first->ID, second->ID, design.EventConfig()->ID}), "first,second,");

    const auto pieces = Make<EventPopupTemplate>(R"({"type": "ScriptableModPieceMainPopupConfig",
        "data": {"mainPopup": true}})")
                            .InstanceFor("guide");
    EXPECT_EQ(pieces->ID, "guide");
    // The instance also has the values that the template's data sets.
    EXPECT_TRUE(dynamic_cast<ModPieceGameplayFtuePopupConfig &>(*pieces).mainPopup);
}

// The pending list begins with one entry, which is enough for a popup. Showing it makes the flow
// remove the rewards, so the second run finds an empty list and shows nothing.
TEST_F(EventPopupsTest, RewardsAreDroppedOnceTheyHaveBeenShown) {
    Provide<IRewardFlowManager, PendingRewards>();
    auto &flow = Make<AbstractRewardUIFlow>(R"({"type": "StandardizedClaimedRewardUiFlow"})");
    EXPECT_EQ(Play(flow), "rewards");
    EXPECT_EQ(Play(flow), "");
}

// An event that has reached a milestone and granted a reward, and that wants to show each of its popups once.
struct Won : FakeEventModel, IProgressEvent, IFinalPopup, IAfterRewardsPopup, IActivationEventModel {
    IRewardSource *RewardSource() override { return &source; }
    bool CanMakeProgressOnLevelWin() const override { return true; }
    bool MilestoneReached() const override { return true; }
    // The flow takes these wishes back through the setters once it has shown the popup, which is
    // why a second run doesn't show it again.
    bool CanShowFinalPopup() const override { return wantsFinal; }
    void SetCanShowFinalPopup(bool can) override { wantsFinal = can; }
    bool CanShowAfterRewardsPopup() const override { return wantsMore; }
    void SetCanShowAfterRewardsPopup(bool can) override { wantsMore = can; }
    bool HasShownActivationUi() const override { return isKnown; }
    void SetHasShownActivationUi(bool has) override { isKnown = has; }
    bool wantsFinal = true, wantsMore = true, isKnown = false;
    TestSource source;
};

// Each flow is played twice with the same event. The first run shows everything that is due; by
// the second the rewards are gone and the single popups have been shown, so at most "info" is
// left. EventRewardsOnlyMapUIFlow shows "info" only together with rewards, so its second run is
// empty.
TEST_F(EventPopupsTest, AnEventShowsWhatItHasWonInTheOrderOfItsFlow) {
    PendingRewards &pending = Provide<IRewardFlowManager, PendingRewards>();
    int announced = 0;
    Services::Event()->AddEventHandler<EventRewardUIFlowAdded>([&](EventRewardUIFlowAdded &) { ++announced; });
    const struct {
        std::string_view flow;
        std::initializer_list<std::string_view> popups;
        std::string_view first, second;
        // How many EventRewardUIFlowAdded events both runs send together. A second run without
        // rewards adds none.
        int announcements;
    } cases[] = {
        {"MapProgressEventUIFlow", {"info", "final", "postReward"}, "info,final,rewards,postReward", "info", 1},
        {"EventRewardsOnlyMapUIFlow", {"info"}, "rewards,info", "", 1},
        {"DefaultEventProgressUIFlow", {"info"}, "info,rewards", "info", 1},
        {"AirShipChallengeProgressUIFlow", {"info"}, "info,rewards,rewards", "info", 0},
        {"SurfStreakQuestProgressUIFlow", {"info"}, "", "", 0}};
    for (const auto &[name, popupNames, first, second, announcements] : cases) {
        announced = 0;
        // The list starts with a null entry, and a flow that shows no rewards leaves its own
        // behind. Neither may get into the next case.
        pending.rewards.clear();
        for (const char *key : {"AirshipChallenge", "Coins"})
            pending.rewards.push_back(std::make_shared<RewardFlowData>(std::make_shared<RewardModel>(key, 1), nullptr));
        // Each case has its own event under the flow's name, because the wishes of a used one are
        // already fulfilled.
        auto &flow = Flow<BaseEventProgressWithRewardsUIFlow>(name, events.Add<Won>(std::string(name)), popupNames);
        EXPECT_EQ(Play(flow), first) << name;
        EXPECT_EQ(Play(flow), second) << name;
        EXPECT_EQ(announced, announcements) << name;
    }
    const std::string_view plain = R"({"type": "DefaultEventProgressUIFlow", "useRewardPopup": false})";
    EXPECT_FALSE(Make<BaseEventProgressWithRewardsUIFlow>(plain).RewardPopupConfig());
}

// Showing the popup sets the event's `isKnown`, and CanBegin is false from then on.
TEST_F(EventPopupsTest, AnEventIntroducesItselfOnce) {
    auto &flow = Flow<DefaultEventActivateUIFlow>("DefaultEventActivateUIFlow", events.Add<Won>("new"), {"info"});
    EXPECT_TRUE(flow.CanBegin());
    EXPECT_EQ(Play(flow), "info");
    EXPECT_FALSE(flow.CanBegin());
}

// The flow's popup is of type Gift too, and one of that type is already open. It is refused with
// an error, but the flow still completes. The refusal must not count as shown, so the next run
// shows the popup.
TEST_F(EventPopupsTest, ATournamentCanBeExplainedAgainAfterItsPopupWasRefused) {
    auto &flow = Flow("TournamentEventInfoUIFlow", events.Add<FakeEventModel>("tournament"), {"info"});
    Open(ConfigOf(Gift, "one of its kind"));
    EXPECT_EQ(Play(flow), "one of its kind");
    EXPECT_EQ(TakeErrors().size(), 1);
    EXPECT_EQ(Play(flow), "info");
}

TEST_F(EventPopupsTest, ConfigurationsKnowTheirPopupAndWhoMaySeeIt) {
    // Creates a configuration from its class name alone, so its fields have their default values.
    const auto made = [](std::string_view name) {
        return Type::Find("Tarrowby." + std::string(name) + "PopupConfig")->Create<PopupConfig>();
    };
    EXPECT_EQ(made("KenoMain")->type, 681);
    EXPECT_TRUE(made("KenoMain")->Valid()) << "it names no event";
    EXPECT_FALSE(made("BattlePass")->Valid()) << "nobody says that it is safe for children";
    EXPECT_FALSE(made("WinStreak")->Valid()) << "there are no tiers";

    // One flag answers both questions: a child is under age and has no permission.
    struct Gate final : IAgeGateService {
        bool UnderAge() const override { return isChild; }
        bool UnderAgePermission(AgePermission) const override { return !isChild; }
        bool isChild = true;
    };
    Gate &gate = Provide<IAgeGateService, Gate>();
    for (const std::string_view sale : {"TemplateSale", "BrokenGlassTemplateSale"}) {
        gate.isChild = true;
        EXPECT_FALSE(made(sale)->Valid()) << sale;
        gate.isChild = false;
        EXPECT_TRUE(made(sale)->Valid()) << sale;
    }

    AirshipClaimPopupConfig claim("first");
    // Without rewards the key from the constructor stays.
    claim.SetRewards({});
    EXPECT_EQ(claim.AirshipKey, "first");
    const RewardModel airship("AirshipChallenge", 1, Dictionary{{"id", "zeppelin"}});
    // A reward with the key "AirshipChallenge" names its airship in its data, and that "id"
    // replaces the key: "first" becomes "zeppelin".
    claim.SetRewards({std::make_shared<RewardFlowData>(std::make_shared<RewardModel>(airship), nullptr)});
    AirshipClaimPopupConfig copy;
    // The copy starts without a key or rewards and must take over both.
    copy.CopyFrom(claim);
    EXPECT_EQ(copy.AirshipKey, "zeppelin");
    EXPECT_EQ(copy.Rewards().size(), 1);
}

// The facts hold for both quests, so they differ only in IsActive. With any one of the three facts
// the inactive quest is the current one, although another is running. Without facts it is passed
// over.
TEST_F(EventPopupsTest, AQuestThatHasEndedIsCurrentBeforeALaterOneThatRuns) {
    struct Ended : QuestOfFacts {
        bool IsActive() const override { return false; }
    };
    auto &quests = Provide<IQuestModelManager, FakeModels<IQuestModelManager>>();
    const auto ended = std::make_shared<Ended>();
    const auto running = std::make_shared<QuestOfFacts>();
    quests.models = {{"ended", ended}, {"running", running}};
    for (const std::string_view facts : {"PreviouslyExpired", "PreviouslyCompleted", "State=5", ""}) {
        Facts::Are(facts);
        EXPECT_EQ(GameActiveQuestHelper::GetActiveQuestByType<QuestOfFacts>() == ended.get(), !facts.empty());
    }
}

// A lower number comes first: the event's popup is behind the plain one at 9 and ahead of it at
// -9. A "popupPriority" of -1 in the event's own configuration replaces the 9 and puts it ahead
// again, except for a popup with "ignoresLimit", which keeps its 9.
TEST_F(EventPopupsTest, AnEventsOwnPriorityTakesThePlaceOfItsInvitationsButNotOfItsNews) {
    events.Add<Festival>("quiet");
    auto &due = events.Add<Festival>("due");
    // Only this event passes the validator, so the popup must be for "due", although "quiet" was
    // added before it.
    due.theMustPopOnActivate = true;
    const auto comesFirst = [&](std::string_view data) {
        Make<ScriptablePopupSequencer>(Format(R"({{"type": "ScriptablePopupSequencer", "popups": ["#plain", "#event"],
            "#plain": {{"type": "BaseScriptableSequencedPopup", "data": {{"popupConfig": "Tests.TestConfig"}} }},
            "#event": {{"type": "ScriptableSequencedValidatedEventPopup", "validator": "#begun",
                "data": {{ {0}, "eventPopupConfig": "#popup"}} }},
            "#begun": {{"type": "AutoPopEventPopupValidator", "eventTypeName": "Tests.Festival"}},
            "#popup": {{"type": "Tests.EventPopup"}} }})",
                                              data))
            .Execute();
        const auto first = std::dynamic_pointer_cast<EventPopupConfig>(popups->CurrentPopupConfig());
        // Both popups have to come, whatever their order. Closing them also leaves nothing open
        // for the next call.
        EXPECT_EQ(CloseAll().size(), 2);
        return first && first->ID == "due";
    };
    EXPECT_FALSE(comesFirst(R"("priority": 9)"));
    EXPECT_TRUE(comesFirst(R"("priority": -9)"));
    due.theConfigTree = Dictionary{{"popupPriority", -1}};
    EXPECT_TRUE(comesFirst(R"("priority": 9)"));
    EXPECT_FALSE(comesFirst(R"("priority": 9, "ignoresLimit": true)"));
}

// The first event is inactive and wants to pop on activation; the second is active and wants to
// pop on deactivation. So each case can find only one of them: the plain candidate skips inactive
// events unless it allows them, and the automatic one goes by the event's wish and not by whether
// it is active.
TEST_F(EventPopupsTest, ACandidateFindsItsEventByClass) {
    auto &first = events.Add<Festival>("first");
    auto &second = events.Add<Festival>("second");
    first.theIsActive = false;
    first.theMustPopOnActivate = second.theMustPopOnDeactivate = true;
    second.theConfigTree = Dictionary{{"popupPriority", 7}};
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("type": "ScriptableSequencedEventPopup", "data": {)", "second"},
        {R"("type": "ScriptableSequencedEventPopup", "data": {"allowInactiveEvents": true, )", "first"},
        {R"("type": "ScriptableSequencedStandardizedEventAutoPopPopup", "data": {)", "first"},
        {R"("type": "ScriptableSequencedStandardizedEventAutoPopPopup", "data": {"autoPopOn": "Deactivation", )",
         "second"}};
    for (const auto &[start, expected] : cases) {
        const std::string text = "{" + std::string(start) +
                                 R"("priority": 3, "eventPopupConfig": "#popup", "eventTypeName": "Tests.Festival"},
            "#popup": {"type": "Tests.EventPopup"}})";
        SequencedPopup &candidate = Make<ScriptableSequencedPopup<>>(text).UntypedPopup();
        // The candidate's own priority is 3, but the second event's 7 replaces it, even in the
        // cases where the popup is for the first event.
        EXPECT_EQ(candidate.Priority(), 7) << "that of the first active event";
        ASSERT_TRUE(candidate.IsDataValid(nullptr)) << start;
        EXPECT_EQ(dynamic_cast<EventPopupConfig &>(*candidate.CreatePopupConfig(nullptr)).ID, expected) << start;
    }
    // Now no event wants to pop on activation, so the candidate has nothing to show.
    first.theMustPopOnActivate = false;
    EXPECT_FALSE(Make<ScriptableSequencedPopup<>>(R"({"type": "ScriptableSequencedStandardizedEventAutoPopPopup",
        "data": {"eventTypeName": "Tests.Festival"}})")
                     .UntypedPopup()
                     .IsDataValid(nullptr));
}

// Both events have the same class, and the search names no class but only an asset. The name alone
// must pick out the second one.
TEST_F(EventPopupsTest, EventsOfOneClassAreToldApartByTheirAssets) {
    struct Stall : Festival, DataAsset {};
    events.Add<Stall>("cakes").SetName("CakeStall");
    events.Add<Stall>("teas").SetName("TeaStall");
    const std::vector<IEventModel *> found = FindEventsOfType({nullptr, "TeaStall"});
    ASSERT_EQ(found.size(), 1);
    EXPECT_EQ(found[0]->Id(), "teas");
}

// Two events of one class differ in their time left and their feature, and it is enough if one of
// them fits: "over" satisfies the validator for no time left, and "running" the one for feature 6.
// A class is also found without the "Tests." in front of its name.
TEST_F(EventPopupsTest, ValidatorsAskTheEventsOfTheirClass) {
    auto &over = events.Add<Festival>("over");
    auto &running = events.Add<Festival>("running");
    over.theTimeLeft = 0;
    over.theIsFeatured = FeaturedEventType(7);
    running.theIsFeatured = FeaturedEventType(6);
    // Each validator is asked twice, and once more after a level: "+" is valid, "-" is invalid.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("EventFeaturedValidator", "eventType": "Tests.Festival", "feature": 6)", "+++"},
        {R"("EventFeaturedValidator", "eventType": "Tests.Festival", "feature": "WelcomeScreen")", "---"},
        {R"("EventFeaturedValidator", "eventType": "")", "---"},
        {R"("QuestNoTimeLeftPopupValidator", "eventTypeName": "Festival")", "+++"},
        {R"("RequireEventModelValidator", "eventType": "Tests.Festival", "validators": ["#v"], "#v": {"type": "EventModelActiveValidator"})",
         "+++"},
        {R"("RequireEventModelValidator", "eventType": "Tests.Festival", "validators": ["#v"], "#v": {"type": "EventModelInProgressValidator"})",
         "---"},
        {R"("SequencedEventPopupValidator", "eventTypeName": "Tests.Festival")", "+-+"},
        {R"("RunOnceSequencedEventValidator", "eventTypeName": "Tests.Festival")", "+--"},
        {R"("RunOncePerEventValidator", "eventTypeName": "Tests.Festival")", "+--"},
        {R"("HintWordsLastChanceValidator", "eventTypeName": "Tests.Festival")", "---"},
        {R"("RunOncePerMapEntry")", "+-+"},
        {R"("RunOnceValidator")", "+++"},
        {R"("RunOnceValidator", "oneTimeRunOnly": true)", "+--"}};
    // The pattern shows how long a validator remembers. "+-+" is valid once until a level has
    // loaded, and "+--" stays used up. RunOnceValidator remembers only with "oneTimeRunOnly";
    // without it, it is valid each time.
    for (const auto &[text, expected] : cases) {
        auto &validator = Make<AssetValidator>(Format(R"({{"type": {0} }})", text));
        std::string given;
        for (int time = 0; time < 3; ++time) {
            // The level loads before the third question, so only the last sign can show its
            // effect.
            if (time == 2)
                Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
            given += validator.IsValid() ? '+' : '-';
        }
        EXPECT_EQ(given, expected) << text;
    }
}

// The warmer needs three things: an event, conditions that hold, and a trigger. The null among the
// conditions doesn't block it, and the unknown event name is reported as an error while the other
// name in the same list still works.
TEST_F(EventPopupsTest, APreWarmerRunsItsStepsInOrderAndOnce) {
    auto &event = events.Add<FakeEventModel>("fair");
    event.theIsActive = false;
    int timesFinished = 0;
    Services::Event()->AddEventHandler<FeaturePreWarmer::PreWarmingFinishedEvent>([&] { ++timesFinished; });
    auto &warmer = Make<FeaturePreWarmer>(R"({"type": "FeaturePreWarmer",
        "preWarmConditions": ["#active", null], "preWarmTriggers": ["#online"], "preWarmSteps": ["#step", "#step"],
        "#active": {"type": "EventModelActiveValidator"}, "#step": {"type": "Tests.StepByHand"},
        "#online": {"type": "GameEventPreWarmTrigger", "preWarmEvents": [{"eventName": "Nothing"}, {"eventName": "Tarrowby.NetworkOnline"}]}})");
    warmer.SetEventModel(&event);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There is no class \"Nothing\"")));
    // The event is inactive and the trigger hasn't fired, so no step may have begun.
    EXPECT_TRUE(waitingSteps.empty());
    event.theIsActive = true;
    // After each NetworkOnline exactly one step is waiting. So the steps don't overlap, and a
    // repeated trigger doesn't start a step twice. The warmer isn't finished until the second
    // callback has run.
    for (int step = 0; step < 2; ++step) {
        Services::Event()->Dispatch<NetworkOnline>();
        ASSERT_EQ(waitingSteps.size(), 1);
        EXPECT_FALSE(warmer.IsPreWarmed());
        // The list is emptied before the callback runs, because the callback may start the next
        // step, which adds itself to the list. Clearing it afterwards would lose that step.
        std::exchange(waitingSteps, {})[0]();
    }
    // Setting the same event again must not repeat the steps or the final event. Errors that this
    // logs don't matter here and are dropped.
    warmer.SetEventModel(&event);
    TakeErrors();
    EXPECT_TRUE(warmer.IsPreWarmed() && waitingSteps.empty());
    EXPECT_EQ(timesFinished, 1);
}

// The first trigger waits for its own bundle and ignores both the loading state of "fair" and the
// other bundle. The second asks its validator, which has no conditions to fail, so it fires before
// "fair" is ready and then not again. That gives "once" before "ready", each a single time.
TEST_F(EventPopupsTest, BundlesThatComeTriggerPreWarming) {
    std::string tries;
    for (const std::string_view fields : {R"("FeatureBundleReadyPreWarmTrigger", "assetBundleName": "fair")",
                                          R"("FeatureBundleReadyValidatorPreWarmTrigger", "validator": "#yes",
                                             "#yes": {"type": "AllValidators"})"}) {
        auto &trigger = Make<ScriptablePreWarmTrigger>(Format(R"({{"type": {0} }})", fields));
        // Only the second text ends with a brace, which tells the two triggers apart.
        trigger.TryPrewarm.Add([&tries, isOnce = fields.ends_with("}")] { tries += isOnce ? "once " : "ready "; });
        trigger.Initialize();
    }
    const FeatureService::FeatureState states[] = {{"fair", nullptr, FeatureStatus::Loading},
                                                   {"other", nullptr, FeatureStatus::Ready},
                                                   {"fair", nullptr, FeatureStatus::Ready}};
    for (const FeatureService::FeatureState &state : states) {
        FeatureService::FeatureStateChangeEvent change;
        // The event holds only a pointer, so the state must live until Dispatch returns.
        change.CurrentState = &state;
        Services::Event()->Dispatch(change);
    }
    EXPECT_EQ(tries, "once ready ");
}

}
