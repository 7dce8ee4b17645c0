/*
 * Checks an event in which won levels fill a bowl, a full bowl opens a portal that switches new
 * pieces on, and a loss closes it again. The fixture builds the assets for one portal behaviour
 * and registers the model with them; Begin binds the modifier service, starts the quest and steps
 * until the model has settled. The portal has two states, open and visibly open, and the tests
 * follow both through losses, restarts, presents, the end of the event and its next run.
 */
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Inbox/FakeInbox.h"
#include "Game/Inbox/InboxMessageModels.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestTracking.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include "Foundation/Format.h"
#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using MatchGame::GameplayModifierType;
using testing::ElementsAre;
using testing::HasSubstr;
using enum PlayerFacingStates;

// Four wins open the portal to new pieces, for a day.
struct MagicBowlTest : CalendarEventTest {
    MagicBowlTest() {
        // The key has to equal openPortalBehaviorKey in the quest's data, or the event stays
        // inactive. The controller is named by its type as text, and is needed just as much.
        SetField(behavior.get(), "behaviorKey", "newPieces");
        SetField(behavior.get(), "controllerType", "Tarrowby.NewPiecesOpenPortalBehaviorController");
        FieldOf<std::vector<Ref<NewMechanicsRevealOpenPortalBehavior>>>(behaviors.get(),
                                                                        "behaviors") = {behavior.get()};
        Add<NewMechanicsRevealQuestModel>("MagicBowl", {preWarmer.get(), behaviors.get(), tracking.get()});
        // A day in milliseconds, kept as a fixed point in time. A later Begin after a restart
        // therefore uses the same end and doesn't grant another day.
        ends = clock.UnixMilliseconds() + 24 * 3'600'000;
    }

    NewMechanicsRevealQuestModel &Begin(std::string_view key = "newPieces") {
        Services::Container().Bind<MatchGame::IGameplayModifierService, MatchGame::GameplayModifierService>();
        // Added before StartQuests so that the very first run, "closed_run0", is caught as well.
        Services::Event()->AddEventHandler<QuestStartEvent>(
            [this](QuestStartEvent &event) { runs.push_back(event.SubEventId); });
        StartQuests(Format(R"({{bowl: {{className: "MagicBowl", unlock: {{eval: "1 == 1"}},
            completion: {{never: {{eval: "0", target: 1}}}}, vars: {{expiresAt: {{value: {0}}}}},
            data: {{winRequireLevels: 4, openPortalBehaviorKey: "{1}"}}}}}})",
                           ends, key));
        Check();
        Step(2);
        return Bowl();
    }
    static NewMechanicsRevealQuestModel &Bowl() { return Quest<NewMechanicsRevealQuestModel>("bowl"); }
    void WinLevels(int count) {
        for (int i = 0; i < count; ++i)
            Win(3, 1, 100);
    }
    // Restarts as if the game had been killed.
    NewMechanicsRevealQuestModel &BeginAgain() {
        Restart();
        return Begin();
    }
    // This is a check as well as a question: each of the three modifiers must agree with the
    // controller, so a portal that switched only some of them fails the test whatever is returned.
    static bool HasNewPieces() {
        const bool newLevels =
            ServiceRef<INewPiecesOpenPortalBehaviorController>()->IsNewMechanicsActiveThroughPortal();
        for (const auto type : {GameplayModifierType::SeekerCombiner, GameplayModifierType::TappableBreakers,
                                GameplayModifierType::RainbowEnhancer})
            EXPECT_EQ(ServiceRef<MatchGame::IGameplayModifierService>()->IsEnabled(type), newLevels);
        return newLevels;
    }

    const Owned<NewMechanicsRevealOpenPortalBehavior> behavior = CreateAsset<NewMechanicsRevealOpenPortalBehavior>();
    const Owned<NewMechanicsRevealOpenPortalBehaviors> behaviors = CreateAsset<NewMechanicsRevealOpenPortalBehaviors>();
    const Owned<FeaturePreWarmer> preWarmer = CreateAsset<FeaturePreWarmer>();
    const Owned<NewMechanicsRevealQuestTracking> tracking = CreateAsset<NewMechanicsRevealQuestTracking>();
    int64_t ends = 0;
    // The SubEventId of each started run, in the order in which they came.
    std::vector<std::string> runs;
};

TEST_F(MagicBowlTest, WinsOpenThePortalAndALossClosesIt) {
    NewMechanicsRevealQuestModel &bowl = Begin();
    ASSERT_TRUE(bowl.IsActive());
    EXPECT_EQ(bowl.CurrentState(), START);
    // A win before StartEvent counts too: 1 + 2 gives the 3 that are expected after the loss.
    WinLevels(1);
    bowl.StartEvent();
    WinLevels(2);
    Lose(3);
    EXPECT_EQ(bowl.CurrentWinCount(), 3) << "only an open portal is lost";
    EXPECT_FALSE(HasNewPieces());

    WinLevels(1);
    EXPECT_TRUE(bowl.IsPortalOpen());
    EXPECT_TRUE(HasNewPieces());
    // The fourth win opens the portal at once, but it isn't visibly open until
    // TryOpenPortalVisually is called. The last win count still holds the 3 from before this win.
    EXPECT_FALSE(bowl.IsPortalVisuallyOpen());
    EXPECT_EQ(bowl.LastWinCount(), 3);
    // A fifth win leaves the count at the required 4.
    WinLevels(1);
    EXPECT_EQ(bowl.CurrentWinCount(), 4);

    EXPECT_FALSE(INewMechanicsRevealQuestModel::ShouldSkipTryAgainPopup());
    Lose(3);
    EXPECT_FALSE(bowl.IsPortalOpen());
    EXPECT_FALSE(HasNewPieces());
    // The loss empties the bowl, and the full count of 4 is kept as the last one.
    EXPECT_EQ(std::pair(bowl.CurrentWinCount(), bowl.LastWinCount()), std::pair(0, 4));
    EXPECT_TRUE(bowl.PendingDisruptedTextDisplay && bowl.PendingProgressPopupAnimation);
    // The id joins the state of the portal and the number of the run. Opening keeps the number,
    // and closing starts the next run.
    EXPECT_THAT(runs, ElementsAre("closed_run0", "open_run0", "closed_run1"));
}

TEST_F(MagicBowlTest, AnOpenPortalOutlivesTheProgramButNoLevelThatItEndedIn) {
    Begin().StartEvent();
    WinLevels(4);
    EXPECT_TRUE(BeginAgain().IsPortalOpen());
    EXPECT_FALSE(Bowl().IsPortalVisuallyOpen()) << "the player hasn't seen it open";
    Bowl().TryOpenPortalVisually();
    EXPECT_TRUE(BeginAgain().IsPortalVisuallyOpen());
    // The program is restarted while a level is being played with the portal open. That counts
    // like a loss: the portal is closed and the bowl is empty when the game comes back.
    Load(3);
    EXPECT_FALSE(BeginAgain().IsPortalOpen());
    EXPECT_EQ(Bowl().CurrentWinCount(), 0);
    Bowl().DebugForceOpenPortal();
    EXPECT_TRUE(BeginAgain().IsPortalOpen()) << "one that is granted afterwards is another one";

    // The loss takes away the portal from before. The one granted next must survive the restart,
    // so an old loss may not be held against it.
    Lose(3);
    Bowl().DebugForceOpenPortal();
    EXPECT_TRUE(BeginAgain().IsPortalOpen()) << "it was granted after the loss";
}

TEST_F(MagicBowlTest, APortalThatIsAPresentWaitsForARunningBowl) {
    Begin();
    Services::Container().BindInstance<IInboxManager>(std::make_shared<FakeInbox>());
    const Owned<GrantMMBPortalInboxMessageModel> present = CreateAsset<GrantMMBPortalInboxMessageModel>();
    EXPECT_TRUE(present->OnAccept({}, {}));
    EXPECT_TRUE(BeginAgain().IsPortalOpen());
    // The event lasts 24 hours from the constructor on, so 25 hours take the clock past its end. A
    // present can then no longer be accepted, and the portal that the first one opened is closed.
    clock.Advance(TimeSpan::FromHours(25));
    StepSeconds(2);
    // Bound anew because BeginAgain restarted the game in between.
    Services::Container().BindInstance<IInboxManager>(std::make_shared<FakeInbox>());
    EXPECT_FALSE(present->OnAccept({}, {}));
    EXPECT_FALSE(Bowl().IsPortalOpen());
}

TEST_F(MagicBowlTest, ItsEndClosesThePortalButTellsThatItWasOpen) {
    Begin().StartEvent();
    WinLevels(4);
    // The level must be loaded before the event ends. It keeps the portal open beyond the end
    // until the level is decided, here by the event before its win.
    Load(3);
    clock.Advance(TimeSpan::FromSeconds(25 * 3600));
    StepSeconds(2);
    EXPECT_EQ(Bowl().CurrentState(), END);
    EXPECT_TRUE(Bowl().IsPortalOpen()) << "for the level that is being played";
    EXPECT_TRUE(Bowl().PortalWasOpenWhenTheEventWasEnded());
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_FALSE(Bowl().IsPortalOpen());
}

TEST_F(MagicBowlTest, AnEndWhileTheGameIsClosedTellsThatItWasOpen) {
    Begin().StartEvent();
    WinLevels(4);
    Step();
    // End and Start are called apart here so that the clock can pass the event's end while the
    // game is closed. With no level being played, nothing keeps the portal open on return, but the
    // model still reports that it was.
    End();
    clock.Advance(TimeSpan::FromSeconds(25 * 3600));
    Start();
    EXPECT_EQ(Begin().CurrentState(), END);
    EXPECT_FALSE(Bowl().IsPortalOpen());
    EXPECT_FALSE(Bowl().IsPortalVisuallyOpen()) << "its frame would stay on the map";
    EXPECT_TRUE(Bowl().PortalWasOpenWhenTheEventWasEnded());
}

TEST_F(MagicBowlTest, AnOpenPortalOutlivesAChangeOfTheConfigurationAndTheNextBowlIsEmpty) {
    Services::Container().Bind<MatchGame::IGameplayModifierService, MatchGame::GameplayModifierService>();
    State().Set("unlockedLevel", 46);
    // The qualified name is needed because Begin of this fixture hides the one of its base, which
    // starts the quest from the calendar.
    CalendarEventTest::Begin("magicBowl");
    Step(2);
    auto &bowl = Quest<NewMechanicsRevealQuestModel>("magicBowl");
    bowl.StartEvent();
    WinLevels(4);
    ConfigureAgain();
    Step(2);
    EXPECT_TRUE(bowl.IsPortalOpen());
    EXPECT_TRUE(HasNewPieces());

    Services::Event()->Dispatch<MapReady>();
    // A little more than three days, so that the end has surely passed. The event shows END first,
    // and is inactive a day later.
    Pass(3 * 24 + 0.1);
    EXPECT_EQ(bowl.CurrentState(), END);
    EXPECT_TRUE(bowl.PortalWasOpenWhenTheEventWasEnded());
    EXPECT_FALSE(HasNewPieces());
    Pass(24);
    EXPECT_FALSE(bowl.IsActive());

    // The calendar brings the event back, in the same model object. Wins and the memory of the
    // open portal must be gone by then, and four new wins must open the portal again.
    Pass(52 * 24);
    EXPECT_TRUE(bowl.IsActive());
    EXPECT_EQ(bowl.CurrentState(), START);
    EXPECT_EQ(bowl.CurrentWinCount(), 0);
    EXPECT_FALSE(bowl.PortalWasOpenWhenTheEventWasEnded());
    bowl.StartEvent();
    WinLevels(4);
    EXPECT_TRUE(HasNewPieces());
}

TEST_F(MagicBowlTest, WithoutABehaviourItNeverBegins) {
    // No behaviour has the key "unknown", so the event stays inactive and wins don't count.
    EXPECT_FALSE(Begin("unknown").IsActive());
    WinLevels(4);
    EXPECT_EQ(Bowl().CurrentWinCount(), 0);

    // Now the default key finds the behaviour again, but that has no controller type any more.
    // Only this case logs an error, as the single entry below shows.
    SetField(behavior.get(), "controllerType", Value());
    EXPECT_FALSE(BeginAgain().IsActive());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("controllerType")));
}

}
}
