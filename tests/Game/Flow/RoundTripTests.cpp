/*
 * Drives the whole flow through its animator, events and popups and checks where it comes to rest.
 * A test dispatches requests and events, answers the popups through the fixture and steps frames,
 * since the flow needs them to move on. Then it reads the state's name, the popup blockade or the
 * results that its own event handlers have gathered.
 */
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/StateWatchers.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/BlockadeService.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;
using testing::ElementsAre;

struct RoundTripTest : GameTest {
    std::string_view FlowState() { return Flow().StateAnimator().CurrentState().name; }
    // Leaves the win unanswered, so that the caller sees what the flow does next.
    void WinAtOnce() {
        Play();
        Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    }
    // Opens the store and leaves it again. Returns how often the request was reported as complete.
    int VisitStore() {
        // The action refers to this local, so the request must be complete before the method
        // returns.
        int completions = 0;
        RequestStoreOpen request;
        request.CompleteActions.push_back([&] { ++completions; });
        Services::Event()->Dispatch(request);
        Answer(CanvasViewType::STORE);
        Step(3);
        return completions;
    }
};

// Asks for the store at three places: on the map, over the open level card and during play.
// Answering the card after the second visit works only if it is still open.
TEST_F(RoundTripTest, TheStoreReturnsToWhereItWasAskedFor) {
    EXPECT_EQ(VisitStore(), 1);
    EXPECT_EQ(FlowState(), "Wait for Input");
    EXPECT_EQ(ServiceRef<GameControllerStateWatcher>()->PreviousStateName(), "Show Store");

    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    EXPECT_EQ(VisitStore(), 1);
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();

    EXPECT_EQ(VisitStore(), 1);
    StepUntilReady();
    EXPECT_EQ(FlowState(), "Play Game");
}

TEST_F(RoundTripTest, WithoutTheCardAWinLeadsToTheNextLevelUnlessTheWorldChanges) {
    Services::Config()->Get<WendalSmallFeatureConfig>()->postFlowV2 = true;
    VideoAdPlacementWatchedRegistry::Register(WendalVideoAdsPlacements::WIN);
    WinAtOnce();
    // The card of the next level comes without an answer to a win popup in between.
    Answer(CanvasViewType::PRE_LEVEL, false);
    EXPECT_FALSE(VideoAdPlacementWatchedRegistry::Has(WendalVideoAdsPlacements::WIN));

    WinAtOnce();
    StepToState("Load Map");
    // The change arrives while the map loads. The thirty steps afterwards give a card that
    // shouldn't open the time to do so.
    IslandTransitionStartEvent change;
    change.NewWorldType = WorldType::BISCANE_WALK;
    Services::Event()->Dispatch(change);
    StepToMap();
    Step(30);
    EXPECT_EQ(FlowState(), "Wait for Input");
}

// The second tap comes five steps after the first, before the card is awaited. Playing at the end
// shows that skipping has left nothing behind that blocks the next level.
TEST_F(RoundTripTest, ADoubleTapOpensTheCardOnceAndSkippingClosesIt) {
    for (int tap = 0; tap < 2; ++tap) {
        Services::Event()->Dispatch<PlayLevel>();
        Step(5);
    }
    Await(CanvasViewType::PRE_LEVEL);
    int calls = 0;
    GameControllerUtils::SkipToWaitForInputState([&] { ++calls; });
    Step(60);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(FlowState(), "Wait for Input");
    EXPECT_FALSE(Services::Popup()->Showing());
    Play();
}

TEST_F(RoundTripTest, EachRoundEndsWithItsResult) {
    std::vector<LevelEndType> results;
    Services::Event()->AddEventHandler<RoundEndEvent>([&](RoundEndEvent &end) { results.push_back(end.ResultType); });
    Play();
    Leave();

    Play();
    Moves().DecrementMoves();
    Leave();

    Play();
    Moves().DecrementMoves();
    Moves().SetValue(0);
    Services::Event()->Dispatch<LoseLevelFlow>();
    Await(CanvasViewType::DESPERATE_BUY_V2);
    EXPECT_EQ(results.size(), 2u) << "Moves can still be bought";
    // Refusing the offer of moves is what ends the round as lost.
    Flow().StateAnimator().SetTrigger(GameControllerState::NEGATIVE);
    Step();
    EXPECT_THAT(results, ElementsAre(LevelEndType::Quit, LevelEndType::Quit, LevelEndType::Lose));
}

// Loading ends at once, yet the screen is still there after ten steps. The new player's level then
// holds it through sixty more, and it goes within thirty steps once that level is left.
TEST_F(RoundTripTest, TheLoadingScreenStaysForItsMinimumAndForANewPlayersLevel) {
    const auto isShown = [] { return Services::Blockade()->IsBlocked(Norvex::BlockadeType::Popups); };
    Services::Event()->Dispatch<GameEventLoadingStarted>();
    Services::Event()->Dispatch<GameEventFinishedLoading>();
    Step(10);
    EXPECT_TRUE(isShown());
    Services::Event()->Dispatch<EnterFirstSeesionFTUE>();
    Step(60);
    EXPECT_TRUE(isShown());
    Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
    Step(30);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(SceneObject::Find("Curtain"), nullptr);
}

// The item costs 150: the first purchase leaves 160 - 150 = 10 coins and brings 3 spoons. The
// second lacks 150 - 10 = 140, which the event reports, and completes with false. The unknown
// product logs an error and doesn't call OnComplete, so there are two results for three purchases.
TEST_F(RoundTripTest, APurchaseForCoinsIsPaidOrTellsWhatIsMissing) {
    struct Purchase : IPurchaseContextWithItem {
        std::string ProductId() const override { return product; }
        std::optional<std::string> Id() const override { return "test"; }
        std::optional<std::string> DisplayName() const override { return {}; }
        void OnComplete(bool success) override { results.push_back(success); }

        std::string product = "single_block_breaker";
        std::vector<bool> results;
    } purchase;
    purchase.HideRewardFlow = true;
    int32_t missing = 0;
    Services::Event()->AddEventHandler<InsufficientFundsEvent>(
        [&](InsufficientFundsEvent &event) { missing = event.TargetReward->Quantity; });
    const Inventory &inventory = *Player().GetComponent<Inventory>();
    ICurrency &coins = *inventory.GetCurrency("Coins"), &spoons = *inventory.GetCurrency("SpoonBooster");
    coins.SetQuantity(160);
    spoons.SetQuantity(0);

    ServiceRef<IPurchaseService>()->Purchase(purchase);
    ServiceRef<IPurchaseService>()->Purchase(purchase);
    purchase.product = "unknown";
    ServiceRef<IPurchaseService>()->Purchase(purchase);
    EXPECT_EQ(coins.Quantity(), 10);
    EXPECT_EQ(spoons.Quantity(), 3);
    EXPECT_EQ(missing, 140);
    EXPECT_THAT(purchase.results, ElementsAre(true, false));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("product ID 'unknown'")));
}

}
}
