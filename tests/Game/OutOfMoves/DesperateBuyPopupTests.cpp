/*
 * Opens the popup that sells more moves, presses its buttons by name and checks what is charged,
 * granted, counted and told to the game's flow. The fixture starts a level, empties its moves and
 * sets the coins to 500; tests then write to the live configuration before they open the popup.
 * Adverts wait in the base fixture's scripted service until a test ends them, and store purchases
 * are imitated by dispatching their events. Where timing matters, the number of frames stepped
 * decides whether a delay has run out.
 */
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"

#include "Game/Achievements/FakeAchievements.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/SlotFiller.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/OutOfMoves/DesperateBuyFtueRewardPopup.h"
#include "Game/OutOfMoves/DesperateBuyUIFlow.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Store/IOfferViews.h"
#include "Game/Store/IOutOfCoinsService.h"
#include "Game/Store/Offers/OfferContainerComponent.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

struct StreakAtStake final : AbstractLossAversionEventComponent {
    static void Describe(TypeDescription<StreakAtStake> type) { type.Base<AbstractLossAversionEventComponent>(); }
    // Eligibility hangs on the analytics id alone, so one type serves both for events with
    // something to lose and for the one that must be passed over.
    bool IsEligible() const override { return AnalyticsId() != "lost already"; }
};
DESCRIBED_TYPE(StreakAtStake, "Tests.StreakAtStake")

namespace {

using namespace Norvex;
using testing::ElementsAre;

struct DesperateBuyPopupTest : OffersTest {
    DesperateBuyPopupTest() {
        Play();
        Moves().SetValue(0);
        // The first offer costs 100, so one charge leaves 400 and a double charge would leave 300.
        Stock("Coins").SetQuantity(500);
    }
    void Offer(int frames = 30) { Open(CanvasViewType::DESPERATE_BUY_V2, frames); }
    // The cast is unchecked, so this may be called only while the popup last opened is the
    // DESPERATE_BUY_V2 one.
    DesperateBuyPopupV2 &Popup() const { return static_cast<DesperateBuyPopupV2 &>(*popup); }
    const DesperateBuyStats &Stats() { return *Player().GetComponent<DesperateBuyStats>(); }
    bool TakesTouches() const {
        return !Shown("Blocker") &&
               popup->GetComponent<DesperateBuyPopupViewSetter>()->MainCanvasGroup().BlocksRaycasts();
    }
    // The bits of both kinds are joined into one mask. Tests ask this after a popup is done,
    // because a block left behind would outlive it.
    static bool HoldsAnything() {
        return Services::Blockade()->IsBlocked(int(BlockadeType::Popups) | int(BlockadeType::Input));
    }

    DesperateBuyConfig &config = *Services::Config()->Get<DesperateBuyConfig>();
    IDesperateBuyManager &offers = *ServiceRef<IDesperateBuyManager>();
};

TEST_F(DesperateBuyPopupTest, CoinsAreTakenOnceAndOnlyLeavingCountsAsIgnoring) {
    Offer();
    // No frame passes between the two presses, so the second one comes before the popup could
    // react over time. It must not cost another 100 coins.
    Click("PlayOn", 0);
    Click("PlayOn");
    EXPECT_EQ(Stock("Coins").Quantity(), 400);
    EXPECT_TRUE(FlowWasTold("Affirmative"));
    EXPECT_TRUE(offers.IsInDBPurchaseFlow());
    EXPECT_TRUE(Stats().HasPurchasedDB());
    EXPECT_FALSE(HoldsAnything());

    Offer();
    // Leaving takes two presses: the first only turns to the question, the second closes. The one
    // ignore counted below belongs to this offer, as the purchase before it adds none.
    Click("Dismiss");
    EXPECT_EQ(Popup().GetPopupCd("Offer"), "Offer_Tier1_AreYouSure");
    Click("Dismiss");
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_FALSE(FlowWasTold("Affirmative"));
    EXPECT_EQ(Stats().LifetimeDBIgnores(), 1);

    // Players who are far from their goals aren't asked whether they are sure.
    config.MinRemainingPercent = 0.3f;
    Offer();
    Click("Dismiss");
    EXPECT_FALSE(popup->IsOpen());
}

TEST_F(DesperateBuyPopupTest, AVideoBuysMovesAndOneThatFailsLeavesTheCoins) {
    ads.available = {"OOM", "TA"};
    Offer();
    EXPECT_FALSE(Shown("PlayOn") || Shown("Coins"));
    EXPECT_EQ(TextOf("Moves"), "<sprite index=3>");
    // The video stays pending until End is called. When it fails, the coin button has to come back
    // in its place, or the player would have nothing left to press but the way out.
    Click("Watch");
    ads.End(false);
    EXPECT_TRUE(Shown("PlayOn") && Shown("Coins") && !Shown("Watch") && TakesTouches() && ads.wasSeen);
    popup->Close();
    Step(20);

    config.canShowStandardButtonWithAds = true;
    Offer();
    EXPECT_TRUE(Shown("PlayOn"));
    Click("Watch");
    ads.End(true);
    EXPECT_TRUE(FlowWasTold("Affirmative"));
    Step();
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_EQ(Stock("Coins").Quantity(), 500);
    // Two offers have been made by now, neither paid for with coins, and the count is two.
    EXPECT_EQ(Stats().LifetimeDBIgnores(), 2);

    // A player who has watched no video gets one advert when he leaves.
    Offer();
    // The first call leads to the question and the second leaves, which starts the "TA" advert.
    // The popup stays open until that advert ends, and a failed one lets the player go as well.
    popup->Close();
    popup->Close();
    Step(20);
    EXPECT_TRUE(popup->IsOpen());
    ads.End(false);
    Step(20);
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_THAT(ads.played, ElementsAre("OOM", "OOM", "TA"));
}

// Takes the place of the offer container on the popup. It counts as showing from Initialize until
// Cleanup, and keeps the purchase callback in a public field so that a test can press "buy"
// itself.
struct BundleOnOffer final : Component, IOfferContainerComponent, IDesperateBuyBundle {
    void Initialize(std::string_view, Action onPurchase) override { buy = std::move(onPurchase); }
    bool IsShowing() const override { return bool(buy); }
    void Cleanup() override { buy = {}; }
    std::string ProductId() const override { return "bundle"; }
    std::string LayoutId() const override { return "bundle_desperate_buy_1"; }
    void SetAppendPlacementID(const std::string &) override {}
    DesperateBuyUIGamePiece *PlusMovesObject() const override { return piece.Get(); }
    ClipPlayer *Animation() const override { return nullptr; }

    Action buy;
    Ref<DesperateBuyUIGamePiece> piece;
};

TEST_F(DesperateBuyPopupTest, ABundleGivesItsMovesOnlyWhenItIsTheOneThatWasBought) {
    HardStoreItem item;
    item.ProductId = "bundle";
    item.Rewards = {{"DbPlusXMovesBooster", 8}};
    Services::Config()->Get<StoreConfig>()->AddNewHardStoreItems({item});
    config.MovesInBundleIntegration = true;
    // Plays the end of a store purchase: the success event, then the event that the reward popup
    // is done, then frames for the popup to react. Nothing is put into the inventory here.
    const auto deliver = [&](const std::string &productId) {
        item.ProductId = productId;
        PurchaseSuccessEvent bought;
        bought.storeItem = item.GenerateStoreItem();
        Services::Event()->Dispatch(bought);
        Services::Event()->Dispatch<UnifiedRewardPopupCompleteEvent>();
        Step(20);
    };
    Offer();
    // The first opening only gives access to the popup's objects. The bundle gets its callback in
    // the second one, so the swap relies on the popup's objects being used again.
    SceneObject &place = *Shown("Bundle")->Find("Offers")->Host();
    Destroy(place.GetComponent<OfferContainerComponent>());
    BundleOnOffer &bundle = *place.AddComponent<BundleOnOffer>();
    bundle.piece = Shown("Pieces")->GetComponentInChildren<DesperateBuyUIGamePiece>();
    popup->ForceClose();
    Step();
    Offer();
    EXPECT_TRUE(Shown("Disclaimer") && Shown("BundleMoves") && !TakesTouches());
    Step(150);
    EXPECT_TRUE(TakesTouches());

    bundle.buy();
    // The failure ends the pending purchase. The delivery of "bundle" that follows therefore
    // belongs to no purchase of this popup and must not close it.
    Services::Event()->Dispatch<PurchaseFailureEvent>();
    Answer(CanvasViewType::BASIC_MESSAGE);
    deliver("bundle");
    bundle.buy();
    // A purchase is pending again, but another product arrives. The popup has to go on waiting for
    // "bundle".
    deliver("coins");
    EXPECT_TRUE(popup->IsOpen());
    // The eight boosters are added by hand, as the events alone grant nothing. The popup then
    // turns them into moves, which is why the stock is back at 0.
    Stock("DbPlusXMovesBooster").Add(8);
    deliver("bundle");
    EXPECT_EQ(offers.BundledMovesPurchased(), 8);
    EXPECT_EQ(Stock("DbPlusXMovesBooster").Quantity(), 0);
    EXPECT_TRUE(FlowWasTold("Affirmative"));
    EXPECT_FALSE(HoldsAnything());

    DesperateBuyUIFlow flow;
    flow.Begin({});
    EXPECT_EQ(offers.BundledMovesPurchased(), 0) << "coins buy something else next time";
}

// Asks for its popup to be forced in every context, after a delay of 1000 ms.
struct PushyCoins final : IOutOfCoinsService {
    bool IsEnabled() const override { return false; }
    std::shared_ptr<PopupConfig> TryCreateOffer(const Occasion &) override { return nullptr; }
    bool TryForceSurfaceOutOfCoinsPopupInContext(std::string_view, bool, int32_t &delayMs) override {
        delayMs = 1000;
        return true;
    }
};

TEST_F(DesperateBuyPopupTest, TheStoreIsForcedOnlyWhileItIsOpen) {
    Provide<IOutOfCoinsService, PushyCoins>();
    int forced = 0;
    // ForcedPopup is added as 0 or 1, so requests that the player makes himself would not raise
    // the sum.
    Services::Event()->AddEventHandler<DesperateBuyRequestStoreOpen>(
        [&](DesperateBuyRequestStoreOpen &request) { forced += request.ForcedPopup; });
    Offer();
    popup->Close();
    Step(90);
    EXPECT_EQ(forced, 0);
    // The 30 frames of the first offer end before the delay does, and closing cancels the request.
    // These 90 frames outlast it.
    Offer(90);
    EXPECT_EQ(forced, 1);
}

TEST_F(DesperateBuyPopupTest, FreeMovesCanBeTakenHoweverTheyComeIn) {
    DesperateBuyFtueModel::Find()->SetCurrentStep(DesperateBuyFtueModel::Step::FREE_MOVES_SHOWN);
    config.AttemptOffersDict = {{0, {"DbPlusXMovesBooster", 7}}};
    // The passes are the full entrance, the short one, and the short one behind a banner. Each has
    // to end with a popup that can be pressed.
    for (const auto &[isShort, banner] : {std::pair{false, 0}, {true, 0}, {true, 1500}}) {
        config.useShortDBAddSequence = config.useShortDBDelayXButton = isShort;
        const auto features = Services::Config()->Get<WendalSmallFeatureConfig>();
        features->oomBannerEnable = banner > 0;
        features->oomBannerOnlyDelay = banner;
        Offer();
        EXPECT_TRUE(Shown("Banner") || !TakesTouches());
        Step(180);
        EXPECT_TRUE(TakesTouches()) << isShort << banner;
        EXPECT_EQ(Shown("Cross")->LocalScale(), Vector3::One);
        EXPECT_EQ(TextOf("Moves"), "<sprite index=1><sprite index=2>");
        // The two labels are read as one text: "Free" is the sale price and "100" the usual cost
        // beside it.
        EXPECT_EQ(TextOf("Sale") + TextOf("Cost"), "Free100");
        Click("PlayOn");
        EXPECT_TRUE(FlowWasTold("Affirmative"));
    }
    EXPECT_FALSE(Stats().HasPurchasedDB());

    const int64_t pins = Stock("RollingPinBooster").Quantity();
    Open(std::make_shared<DesperateBuyFtueRewardPopupConfig>());
    popup->Close();
    // The second call must not grant the gift again, so just one pin is added.
    popup->Close();
    EXPECT_EQ(Stock("RollingPinBooster").Quantity(), pins + 1);
}

TEST_F(DesperateBuyPopupTest, TheCrossLeadsPastWhatTheHighestEventWouldLose) {
    auto &events = Provide<IEventModelManager, FakeEventModelManager>();
    // The events are added in another order than the priority list, so that the order of adding
    // can't produce the expected answer. "lost already" ranks highest but isn't eligible, which
    // leaves "first".
    for (const char *name : {"unlisted", "second", "first", "lost already"}) {
        auto streak = CreateAsset<StreakAtStake>();
        SetField(streak.get(), "lossAversionModel", Value(name));
        SetField(streak.get(), "analyticsId", Value(name));
        SetField(streak.get(), "titleKey", Value("desperate_buy_upper_text"));
        SetField(streak.get(), "descriptionKey", Value("out_of_moves_are_you_sure"));
        SetField(streak.get(), "viewTemplate", Value("events/shared/level/LossAversion"));
        events.Add<FakeEventModel>(name).components.push_back(std::move(streak));
    }
    config.LossAversionConfig.FromObject(Json::Parse(
        R"({"enabled": true, "backButtonEnabled": true, "priority": ["lost already", "first", "second"]})"));
    Offer();
    std::vector<std::string> screens;
    for (const char *button : {"Dismiss", "Dismiss", "Back", "Dismiss"}) {
        Click(button);
        // The size of a literal includes its closing null, so 20 characters give 21. That also
        // skips the underscore after the prefix and leaves, for example, "AreYouSure".
        screens.push_back(offers.PlacementId().substr(std::size("out_of_moves_popup_0")));
    }
    EXPECT_THAT(screens, ElementsAre("AreYouSure", "LossAversion_first", "AreYouSure", "LossAversion_first"));
    EXPECT_TRUE(Shown("LossAversion(Clone)"));
    Click("Dismiss");
    EXPECT_FALSE(popup->IsOpen());
}

TEST_F(DesperateBuyPopupTest, AnEventFillsTheBannerAndDecoratesTheButtonThatIsShown) {
    StartEventThatFillsEverySlot();
    // ElementsAre compares the whole list, so a slot filled beyond the expected ones fails as
    // well.
    const auto filledIn = [&](int32_t type) {
        Open(type);
        const auto filled = FilledSlotsOf(*popup);
        popup->ForceClose();
        return filled;
    };
    using enum BindableObjectLocation;
    EXPECT_THAT(filledIn(CanvasViewType::QUIT_LEVEL_V2), ElementsAre(DB_BANNER));
    EXPECT_THAT(filledIn(CanvasViewType::DESPERATE_BUY_V2), ElementsAre(DB_BANNER, DB_KEEP_PLAYING_DEFAULT));
    ads.available = {"OOM"};
    config.canShowStandardButtonWithAds = true;
    EXPECT_THAT(filledIn(CanvasViewType::DESPERATE_BUY_V2), ElementsAre(DB_BANNER, DB_KEEP_PLAYING_OPTIONAL_ADS));
}

TEST_F(DesperateBuyPopupTest, TheGoalsComeFirstWhenFewAreLeftAndATapSkipsThem) {
    const auto features = Services::Config()->Get<WendalSmallFeatureConfig>();
    features->oomBannerEnable = true;
    // The delays are far longer than the frames stepped, so only the tap can remove the banner.
    features->oomBannerOnlyDelay = features->oomBannerGoalDelay = 60'000;
    // No move has been made, so all goals remain. That is 100 percent, which is above a limit of
    // 99 and within a limit of 100.
    for (const int32_t percent : {99, 100}) {
        features->oomGoalRemainBannerPercent = percent;
        Offer();
        EXPECT_EQ(Shown("Strip")->Find("Goals")->Host()->IsActiveSelf(), percent == 100);
        PointerEvent tap;
        Shown("Banner")->GetComponent<DesperateBuyPopupV2TapToSkip>()->OnPointerClick(tap);
        Step(30);
        EXPECT_TRUE(!Shown("Banner") && TakesTouches());
        popup->ForceClose();
    }
    EXPECT_FALSE(HoldsAnything());
}

TEST_F(DesperateBuyPopupTest, LeavingWithoutMovesWaitsForAnAdvertAndKeepsTheFirstAnswer) {
    ads.available = {"TA"};
    Open(CanvasViewType::QUIT_LEVEL_V2);
    bool hasLeft = false;
    popup->Config()->affirmativeActions = {[&] { hasLeft = true; }};
    popup->Close();
    // The popup has already been closed and is only waiting for the advert. This later answer must
    // not run its action.
    popup->Affirmative();
    ads.End(true);
    Step(20);
    EXPECT_FALSE(hasLeft || popup->IsOpen());

    // With a move left no advert is played, so the list still holds the single one from before.
    Moves().SetValue(1);
    Open(CanvasViewType::QUIT_LEVEL_V2);
    popup->Close();
    EXPECT_THAT(ads.played, ElementsAre("TA"));
}

}

}
