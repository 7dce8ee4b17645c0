#include "Game/LiveEvents/TallCake/FakeInvitation.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/ValidatorCases.h"

#include "Game/EventKit/EventValidators.h"
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// A game controller that is in no state and does nothing.
struct RestingFlow : IGameController {
    // The animator is held by reference and must outlive this controller.
    explicit RestingFlow(Animator &animator) : animator(animator) {}
    Animator &StateAnimator() const override { return animator; }
    bool IsInState(std::string_view) const override { return false; }
    void QuitLevel() override {}
    void Pexlar_PlayLevel(const MatchGame::AbstractLevelDefinition *) override {}
    Animator &animator;
};

// Keeps the completion callback instead of calling it, so the test decides when loading ends. It
// also records each requested screen, which shows whether one was loaded twice.
struct SlowScreens : UIManager, IUIService {
    void LoadRootCanvasViewIfNeeded(int32_t type, ViewAction onComplete) override {
        loads.push_back(type);
        finishLoading = onComplete;
    }
    void SwapRootCanvasView(int32_t, SceneObject *) override {}
    void RefreshRootCanvasView(int32_t) override {}
    ViewAction finishLoading;
    std::vector<int32_t> loads;
};

TEST_F(PlayerTest, TheTierChallengeLoadsItsScreenOnceAndIsOpenedByOneTap) {
    auto &flow = *SceneObject::New("Flow")->AddComponent<Animator>();
    flow.SetController(ContentLoader::Current().Load<AnimatorController>("flow/Game").Get());
    // The disabled animator doesn't act on its triggers, so they stay pending and can be counted.
    flow.SetEnabled(false);
    const auto screens = std::make_shared<SlowScreens>();
    Services::Container().BindInstance<IGameController>(std::make_shared<RestingFlow>(flow));
    Services::Container().BindInstance<IUIService>(screens);
    // Tells whether the trigger was set since the last call. It clears the trigger after looking,
    // or an old one would count for the next Show.
    const auto wasEntered = [&] {
        const bool isSet = std::ranges::count(flow.PendingTriggers(), GameControllerState::ENTER_TIER_CHALLENGE) > 0;
        flow.ResetTrigger(GameControllerState::ENTER_TIER_CHALLENGE);
        return isSet;
    };

    TierChallengeFeature challenge;
    challenge.Show();
    EXPECT_TRUE(wasEntered());
    // A second tap while the screen is loading must not set the trigger again.
    challenge.Show();
    EXPECT_FALSE(wasEntered());
    EXPECT_FALSE(flow.GetBool(GameControllerState::IS_IN_TIER_CHALLENGE));

    // Only now is the loading over. The flag and the level progression change with it, and not
    // with the tap.
    screens->finishLoading(nullptr);
    EXPECT_TRUE(flow.GetBool(GameControllerState::IS_IN_TIER_CHALLENGE));
    EXPECT_EQ(Get<ILevelProgressionManager>().Type(), WorldType::TIER_CHALLENGE);
    challenge.Show();
    EXPECT_TRUE(wasEntered());
    // One entry after three calls of Show: the last one entered the challenge without loading its
    // screen again.
    EXPECT_THAT(screens->loads, testing::ElementsAre(CanvasViewType::TIER_CHALLENGE_CANVAS));
}

// The validator looks for a class of exactly this name.
struct TierChallengeOptInQuestModel : FakeInvitation {};

TEST_F(PlayerTest, TheInvitationIsShownUntilItsChallengeRuns) {
    Facts::Are("");
    const auto concerned = ValidatorNamed<AbstractEventModelValidator>("BakingChallengeIsMainQuestActiveValidator");
    FakeEventModel challenge;
    // An ordinary event is let through, though it's active.
    EXPECT_TRUE(concerned->IsDataValid(&challenge));
    TierChallengeOptInQuestModel invitation;
    EXPECT_FALSE(concerned->IsDataValid(&invitation));
    // An invitation without subquests is refused and logs an error that names those it looked for.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("no subquests found! Subquests: a,b")));
    // With its challenge active the invitation is refused, and once the challenge is inactive it
    // is accepted.
    invitation.subQuests = {&challenge};
    EXPECT_FALSE(concerned->IsDataValid(&invitation));
    challenge.theIsActive = false;
    EXPECT_TRUE(concerned->IsDataValid(&invitation));
}

}
}
