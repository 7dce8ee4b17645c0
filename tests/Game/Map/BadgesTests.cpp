/*
 * Tests how the badge of an event follows its model on the map, how a popup finds its event, and
 * how the standard badge view draws its numbers. The fixture binds a manager with one fake event,
 * "fair", whose flow component takes the taps on the badge. The Fair types only record what they
 * are told, so that the tests can read it back. The view is tested without a game, with its parts
 * set by field name.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/Map/Badges/ModelBadges.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/GameFixture.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Foundation/Describe.h"
#include "Foundation/SetField.h"

namespace Tarrowby {

struct FairEvent : FakeStandardizedEvent, Target {
    using FakeStandardizedEvent::RaiseStateChanged;
};

struct FairBadge final : StandardEventModelBadge<FairEvent> {
    static void Describe(TypeDescription<FairBadge> type) { type.Base<StandardEventModelBadge>(); }
    // Longer than the 1.7 that GetAnimationTime is expected to return, so the test notices if this
    // value is passed on unchanged.
    float GetAnimationTimeInternal() const override { return 3; }
    void UpdateTimer(int64_t newTimeLeft) override { timeLeft = newTimeLeft; }
    void UpdateProgress() override { ++updates; }

    int64_t timeLeft = 0;
    int updates = 0;
};
DESCRIBED_TYPE(FairBadge, "Tests.FairBadge")

struct FairPopupConfig : EventPopupConfig {};
struct FairPopup final : BaseEventPopup<FairPopupConfig> {
    static void Describe(TypeDescription<FairPopup> type) { type.Base<BasePopup>(); }
    void Initialize() override { shown = Model()->Id(); }
    std::string shown;
};
DESCRIBED_TYPE(FairPopup, "Tests.FairPopup")

// Begins when the player taps the event's badge.
struct FairFlow final : DataAsset, IDefaultPopupFlow {
    static void Describe(TypeDescription<FairFlow> type) { type.Base<DataAsset>(); }
    // Keeps the callback instead of calling it, so the game stays in the state of the flow until
    // the test calls end.
    void Begin(Action onComplete, std::string source) override {
        from = source;
        end = std::move(onComplete);
    }
    std::string from;
    Action end;
};
DESCRIBED_TYPE(FairFlow, "Tests.FairFlow")

namespace {

struct BadgesTest : GameTest {
    BadgesTest() {
        // After this constructor the manager lives on only through its binding in the container,
        // and the bare pointer in fair depends on that.
        const auto events = std::make_shared<FakeEventModelManager>();
        fair = &events->Add<FairEvent>("fair");
        fair->components.push_back(CreateAsset<FairFlow>());
        Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    }
    FairEvent *fair;
};

TEST_F(BadgesTest, AStandardizedBadgeFollowsItsEventAndGoesWithIt) {
    // Both handlers write into one list, so the test checks the order of the messages along with
    // their number. The handlers refer to this local list, so no such event may come after the
    // test has returned.
    std::vector<std::string> told;
    Norvex::Services::Event()->AddEventHandler<Norvex::AppItemShowedEvent>(
        [&](Norvex::AppItemShowedEvent &event) { told.push_back(event.state); });
    Norvex::Services::Event()->AddEventHandler<StandardizedBadgeSelfDeactivated>([&] { told.push_back("gone"); });
    // The state is set before the badge exists, so the first message about the badge already says
    // CLAIM.
    fair->theCurrentState = Norvex::PlayerFacingStates::CLAIM;
    FairBadge &badge = *SceneObject::New("Fair")->AddComponent<FairBadge>();
    badge.SetId("fair");
    Step(2);
    EXPECT_EQ(badge.timeLeft, 1000);
    EXPECT_EQ(badge.updates, 1);
    fair->RaiseStateChanged();
    // The change reaches the badge within the call, without a frame in between.
    EXPECT_EQ(badge.updates, 2);
    EXPECT_FLOAT_EQ(badge.GetAnimationTime(), 1.7f);

    PointerEvent finger;
    badge.OnPointerDown(finger);
    EXPECT_EQ(badge.GetTransform()->LocalScale(), Vector3(0.95f, 0.95f, 0.95f));
    badge.OnPointerUp(finger);
    badge.OnPointerClick(finger);
    const auto *flow = fair->GetComponent<FairFlow>();
    EXPECT_EQ(flow->from, "badge");
    Step(2);
    EXPECT_TRUE(Flow().IsInState("Map Event Badge"));
    // Ends the flow by hand; only then does the game go back to waiting for input.
    flow->end();
    Step(5);
    EXPECT_TRUE(Flow().IsInState(GameControllerState::WAIT_FOR_INPUT_STATE));

    fair->TerminateEvent();
    Step(60);
    // The badge outlives its event for a while: it is still active after 60 frames and gone after
    // 120.
    EXPECT_TRUE(badge.Host()->IsActiveSelf());
    Step(60);
    EXPECT_FALSE(badge.Host()->IsActiveSelf());
    EXPECT_THAT(told, testing::ElementsAre("CLAIM", "gone"));
}

TEST_F(BadgesTest, ABadgeWaitsForItsEventUntilTheMapTakesItAway) {
    // With no time left, a badge hides itself but keeps watching its event. Deactivate ends that
    // for the second badge, so when the time returns only the first one comes back.
    fair->theTimeLeft = 0;
    BaseEventBadge *const badges[] = {SceneObject::New("Fair")->AddComponent<BaseEventBadge>(),
                                      SceneObject::New("Taken away")->AddComponent<BaseEventBadge>()};
    for (BaseEventBadge *badge : badges)
        badge->SetId("fair");
    Step(90);
    EXPECT_FALSE(badges[0]->Host()->IsActiveSelf());
    badges[1]->Deactivate();
    fair->theTimeLeft = 1000;
    Step(90);
    EXPECT_TRUE(badges[0]->Host()->IsActiveSelf());
    EXPECT_FALSE(badges[1]->Host()->IsActiveSelf());
}

TEST_F(BadgesTest, APopupOfAnEventNeedsIt) {
    FairPopup &popup = *SceneObject::New("Popup")->AddComponent<FairPopup>();
    const auto config = std::make_shared<FairPopupConfig>();
    config->ID = "gone";
    // No event has this id, so the setup fails with exactly one error. The same popup can be set
    // up afterwards with an id that exists.
    EXPECT_FALSE(static_cast<Norvex::AbstractPopup &>(popup).Setup(config));
    EXPECT_EQ(TakeErrors().size(), 1u);
    config->ID = "fair";
    EXPECT_TRUE(static_cast<Norvex::AbstractPopup &>(popup).Setup(config));
    EXPECT_EQ(popup.shown, "fair");
    EXPECT_EQ(popup.GetPlayerFacingState(), "START");
}

TEST(StandardBadgeViewTest, TheRingIsNeverQuiteEmptyNorFull) {
    const Ref<SceneObject> object = SceneObject::New("Badge");
    StandardBadgeView &view = *object->AddComponent<StandardBadgeView>();
    Image *const mask = SceneObject::New("Mask")->AddComponent<Image>();
    Label *const count = SceneObject::New("Count")->AddComponent<Label>();
    SetField(&view, "progressBarFillMaskImage", ToValue(mask));
    SetField(&view, "progressBarRotationContainer", ToValue(SceneObject::New("Head")->GetTransform()));
    SetField(&view, "rewardPipText", ToValue(count));
    // Progress is limited to 0 to 1 and then mapped to a fill of 0.12 to 0.9. So 0.5 gives 0.12 +
    // 0.5 * 0.78 = 0.51, while -0.5 counts as 0 and 1.7 as 1.
    for (const auto &[progress, fill, shown] :
         {std::tuple(-0.5f, 0.12f, 0.f), {0.5f, 0.51f, 0.5f}, {1.7f, 0.9f, 1.f}}) {
        view.SetInnerRadialProgressBarProgress(progress);
        EXPECT_FLOAT_EQ(mask->FillAmount(), fill);
        EXPECT_FLOAT_EQ(view.GetCurrentNormalizedProgress(), shown);
    }
    // 99 is still written out; 150 is cut to "99+".
    view.SetRewardPipCount(99);
    EXPECT_EQ(count->Text(), "99");
    view.SetRewardPipCount(150);
    EXPECT_EQ(count->Text(), "99+");
}

}
}
