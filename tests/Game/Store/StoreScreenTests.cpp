/*
 * Drives the opened store and the popup that asks how to pay, and checks what is listed, what a
 * purchase changes and when the store closes. Tests set up the stock first, open the store through
 * the fixture, step frames until scrolling has settled, and then press rows or dispatch the events
 * that a payment would cause. Two views of the store are used: the list of its data, which is
 * complete, and the row objects, which exist for what is in view. The input blockade, the player's
 * stock and the event service outlive the popup, which lets tests look at them after it has
 * closed.
 */
#include "Game/Airships/IAirshipService.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Stats.h"
#include "Game/Store/FreeUnlimitedLivesOnPurchaseHelper.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Screen/BundleRows.h"
#include "Game/Store/Screen/PlainRows.h"
#include "Game/Store/Screen/StorePopup.h"
#include "Game/Store/Screen/StoreViewController.h"
#include "Game/Store/StoreContext.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/PaymentLinkFirstPurchasePopup.h"
#include "Game/Store/WebPayments/PaymentLinkToggle.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::Not;

// The game with its store open.
struct StoreScreenTest : OffersTest {
    // The context is filled before the popup opens, so the first list already takes the target and
    // the section into account. Each call makes a new context and looks the controller up again,
    // since a reopened store is a different popup.
    void OpenStore(const std::string &section = {}, IStoreContext::Reward target = nullptr) {
        const auto config = std::make_shared<StorePopupConfig>();
        context = std::make_shared<StoreContext>();
        context->SetStore("main_store");
        context->SetTargetReward(std::move(target));
        context->SetTargetSectionToShow(section);
        config->SetContext(context);
        Open(config, 60);
        store = popup->GetComponentInChildren<StoreViewController>();
    }
    // The ids of the layouts that the store lists.
    std::vector<std::string> Shelves() const {
        std::vector<std::string> ids;
        for (const ListItem &item : store->ScrollObjectDataList()) {
            // Entries that are not products, such as the button for more, carry no layout. They
            // are listed under the name of their template type instead.
            const auto *row = dynamic_cast<const StoreScrollObjectData *>(item.get());
            ids.push_back(row ? row->StoreProductLayout->productLayoutId : NameOf(item->TemplateType()));
        }
        return ids;
    }
    bool Sells(std::string_view id) const { return std::ranges::count(Shelves(), id) > 0; }
    // The row of a product, if it is in view.
    StoreScrollObject *Row(std::string_view id) const {
        // Rows are made for what is in view, so a product can be listed by Shelves and still give
        // null here. Step enough frames for the scrolling to arrive before using the result.
        for (StoreScrollObject *row : popup->GetComponentsInChildren<StoreScrollObject>()) {
            const StoreScrollObjectData *data = row->GetStoreScrollObjectData();
            // A row object may hold no data, so the pointer is checked before the ids are
            // compared.
            if (data && data->StoreProductLayout->productLayoutId == id)
                return row;
        }
        return nullptr;
    }
    static bool IsBusy() {
        // The blockade belongs to the game and not to the popup, so this can also be asked after
        // the store has closed.
        return Norvex::Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput));
    }

    std::shared_ptr<StoreContext> context;
    Ref<StoreViewController> store;
};

TEST_F(StoreScreenTest, TheRestStandsBehindAButtonUnlessThePlayerWantsSomething) {
    // Validators can depend on the number of hearts, so it is fixed before the whole list is
    // compared.
    Stock("Hearts").SetQuantity(3);
    OpenStore();
    EXPECT_THAT(Shelves(),
                ElementsAre("bundles", "bundle_small", "bundle_medium", "coins", "coins_1", "coins_2", "coins_3",
                            "coins_4", "coins_5", "coins_6", "lives", "lives_2", "StoreMoreButton"));
    popup->Close();
    // Gives the closed popup time to go before another store is opened.
    Step(30);
    OpenStore("boosters");
    // Naming a section opens the store in full: the large bundle and the boosters are listed at
    // once and the button is gone.
    EXPECT_TRUE(Sells("bundle_large") && Sells("spoons") && !Sells("StoreMoreButton"));
    EXPECT_TRUE(Sells("bundle_airship"));
    Step(80);
    EXPECT_TRUE(Row("spoons"));
}

TEST_F(StoreScreenTest, AnAirshipIsNotSoldTwice) {
    Norvex::ServiceRef<IAirshipService>()->AddAirshipToUser("airship_cupcake");
    OpenStore("boosters");
    // The large bundle proves that the full list is shown, so the airship bundle is absent because
    // of ownership and not because it is behind the button.
    EXPECT_TRUE(Sells("bundle_large"));
    EXPECT_FALSE(Sells("bundle_airship"));
}

TEST_F(StoreScreenTest, ABoosterIsPaidOnceAndAPlayerWhoIsShortIsShownEnoughCoins) {
    // The spoons cost 150: 200 coins pay for them once and leave 50, which is 100 too few for a
    // second time.
    Stock("Coins").SetQuantity(200);
    const int32_t spoons = Stock("SpoonBooster").Quantity();
    OpenStore("boosters");
    Step(80);
    Row("spoons")->Purchase();
    // No frame is stepped after the purchase, so the blockade has to be released before Purchase
    // returns.
    EXPECT_FALSE(IsBusy());
    EXPECT_EQ(Stock("Coins").Quantity(), 50);
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons + 3);
    // Closes whatever the purchase has put on top until the store is the current popup again. The
    // loop relies on the store itself still being open.
    while (Norvex::Services::Popup()->CurrentPopup() != popup)
        Norvex::Services::Popup()->CurrentPopup()->ForceClose();

    // This attempt must neither charge nor leave the input blocked. It sends the list to the coin
    // packs instead.
    Row("spoons")->Purchase();
    EXPECT_EQ(Stock("Coins").Quantity(), 50);
    EXPECT_FALSE(IsBusy());
    Step(90);
    // 100 coins are missing, and the smallest pack has enough.
    EXPECT_TRUE(Row("coins_1"));
}

TEST_F(StoreScreenTest, OnePurchaseAtATimeAndOnlyItsOwnOutcomeEndsIt) {
    OpenStore("coins");
    Step(80);
    int started = 0;
    Norvex::Services::Event()->AddEventHandler<HardPurchaseStarted>([&] { ++started; });
    // Marks the question of how to pay as already asked, so that Purchase goes straight on to the
    // payment.
    Norvex::ServiceRef<IPaymentLinksService>()->SetFirstPurchasePromptShownThisSession(true);
    Row("coins_2")->Purchase();
    // Neither a second press on the same row nor one on another row may start a payment while the
    // first is pending.
    Row("coins_2")->Purchase();
    Row("coins_1")->Purchase();
    EXPECT_EQ(started, 1);
    EXPECT_TRUE(Norvex::Services::Blockade()->GetActiveTokenInfo().contains("StoreProductInput"));
    // The store refuses to close during a payment, so Close leaves it standing.
    popup->Close();
    EXPECT_FALSE(popup->Hiding());

    // coins_2 is the pack being bought, and its sku ends in currencytier2. A failure reported for
    // currencytier1 must therefore leave the input blocked, and the matching sku releases it.
    Norvex::PurchaseFailureEvent failure;
    failure.productSku = "com.pelloq.tarrowby.currencytier1";
    Norvex::Services::Event()->Dispatch(failure);
    EXPECT_TRUE(IsBusy());
    failure.productSku = "com.pelloq.tarrowby.currencytier2";
    Norvex::Services::Event()->Dispatch(failure);
    EXPECT_FALSE(IsBusy());
}

TEST_F(StoreScreenTest, FreeHeartsComeOnceInTheSameOpenShop) {
    // The price of 5 is above the minimum of 1 and no earlier gift is on record, so the helper
    // promises the full amount of 30.
    Norvex::Services::Config()->Get<SmallFeatureConfig>()->freeUnlimitedLivesOnPurchase = {
        .enabled = true, .amount = 30, .cooldown = 3600, .minPrice = 1};
    OpenStore();
    const PurchaseStats stats = Player().GetComponent<Stats>()->Purchase();
    const Norvex::ServiceRef<FreeUnlimitedLivesOnPurchaseHelper> hearts;
    HardStoreItem coins;
    coins.price = 5;
    EXPECT_EQ(hearts->GetFreeUnlimitedLives(coins), 30);
    StepSeconds(2);
    // Stamping the gift with the present time starts the cooldown of 3600. The same item then
    // brings 0, although the store was never closed in between.
    stats.SetTimestampOfLastPurchaseWithFreeUnlimitedLives(Norvex::DateTimeUtil::GetUnixTime());
    EXPECT_EQ(hearts->GetFreeUnlimitedLives(coins), 0);
}

TEST_F(StoreScreenTest, ItClosesAfterTheRewardsOfWhatWasWantedAndThenHearsNothingMore) {
    // With no coins and a target of 500, packs that cannot reach it are left out: coins_1 goes,
    // and coins_2 with its 550 stays.
    Stock("Coins").SetQuantity(0);
    OpenStore("coins", std::make_shared<Norvex::RewardModel>("Coins", 500));
    EXPECT_FALSE(Sells("coins_1"));
    EXPECT_TRUE(Sells("coins_2"));
    // Plays a finished purchase in the order the store counts on: first the coins are in the
    // stock, then success is reported, then the reward popup is shown and closed. Reporting
    // success before the coins were added would have the store compare the target with the old
    // stock.
    const auto buy = [&](int32_t coins) {
        Stock("Coins").Add(coins);
        Norvex::PurchaseSuccessEvent bought;
        bought.storeItem = std::make_shared<Norvex::StoreItem>("sku", Norvex::StorekitProductType::Consumable,
                                                               Norvex::RewardModels{{"Coins", coins}});
        Norvex::Services::Event()->Dispatch(bought);
        const auto rewards = std::make_shared<Norvex::UnifiedRewardPopupConfig>();
        rewards->SetRewards(
            {std::make_shared<Norvex::RewardFlowData>(std::make_shared<Norvex::RewardModel>("Coins", coins), nullptr)});
        // ASSERT_TRUE needs a function that returns nothing, and on failure it leaves this lambda
        // but not the test around it.
        ASSERT_TRUE(Norvex::Services::Popup()->DisplayImmediate(rewards));
        Step(3);
        Norvex::Services::Popup()->CurrentPopup()->ForceClose();
    };
    // 300 of the 500 coins leave the store open. The next 200 reach the target exactly, which is
    // enough to close it.
    buy(300);
    EXPECT_FALSE(context->TargetRewardBought() || popup->Hiding());
    buy(200);
    EXPECT_TRUE(context->TargetRewardBought() && popup->Hiding());
    Step(30);
    EXPECT_FALSE(popup->IsOpen());
    // Another success after closing must not block the input or fill the list again, which it
    // would do if the store were still subscribed.
    buy(500);
    EXPECT_FALSE(IsBusy());
    EXPECT_TRUE(store->ScrollObjectDataList().empty());
}

TEST_F(StoreScreenTest, ALateChangeOfTheShelvesMovesNothingUnderTheFinger) {
    Stock("Hearts").SetQuantity(3);
    OpenStore("lives");
    Step(90);
    // Looks the row up on each call, because after a change of the list another row object may
    // show the product.
    const auto height = [&] { return Row("lives_2")->GetTransform()->Position().y; };
    const float before = height();
    EXPECT_TRUE(Sells("bundle_airship"));
    // Owning the airship takes a bundle out of the list while the player looks at the lives. The
    // scroll position has to make up for the space that is lost, or the row would jump.
    Norvex::ServiceRef<IAirshipService>()->AddAirshipToUser("airship_cupcake");
    Norvex::Services::Event()->Dispatch<StorefrontChanged>();
    Step(10);
    EXPECT_FALSE(Sells("bundle_airship"));
    EXPECT_NEAR(height(), before, 1);
}

TEST_F(StoreScreenTest, ScrollingMakesNoRowOnceAllHaveBeenSeen) {
    OpenStore("boosters");
    Step(90);
    ScrollView &view = *popup->GetComponentInChildren<ScrollView>();
    const auto scrollThrough = [&] {
        // The position runs from 1 down to 0 and back towards 1, so the list is passed in both
        // directions: place 0.5 gives 0.5, 1 gives 0 and 1.5 gives 0.5 again.
        for (float place = 0; place <= 2; place += 0.02f) {
            view.SetNormalizedPosition(RectTransform::Axis::Vertical, std::abs(1 - place));
            Step();
        }
        // Counts on the whole stage and not just in the popup, so rows that are kept elsewhere for
        // reuse are included.
        return Stage::Current().FindComponents<ScrollObjectV2>(true).size();
    };
    const size_t rows = scrollThrough();
    EXPECT_EQ(scrollThrough(), rows);
    // The rows must also survive the popup: a reopened store that made its own would raise the
    // count.
    popup->Close();
    Step(30);
    OpenStore("boosters");
    Step(90);
    EXPECT_EQ(scrollThrough(), rows);
}

TEST_F(StoreScreenTest, WhoPaysOnTheWebSeesTheCoinsThatHeWillGet) {
    OpenStore("coins");
    Step(80);
    // The label is read anew for each comparison, so the text has to follow the toggle without the
    // store being opened again.
    const auto amount = [&] { return Row("coins_2")->GetTransform()->Find("Amount")->GetComponent<Label>()->Text(); };
    std::vector<std::string> clicks;
    Norvex::Services::Event()->AddEventHandler<Norvex::PopupClickEvent>(
        [&](Norvex::PopupClickEvent &event) { clicks.push_back(event.Identifier); });
    PaymentLinkToggle &toggle = *popup->GetComponentInChildren<PaymentLinkToggle>();
    const Norvex::ServiceRef<IPaymentLinksService> links;
    EXPECT_EQ(amount(), "550");
    PointerEvent click;
    toggle.OnPointerClick(click);
    EXPECT_TRUE(links->UsePaymentLinks());
    EXPECT_EQ(amount(), "633");
    Slider &slider = *toggle.GetComponentInChildren<Slider>();
    // Moving the slider has the same effect as a press on the toggle, and both are reported as
    // clicks.
    slider.SetValue(0);
    EXPECT_EQ(amount(), "550");
    EXPECT_THAT(clicks, ElementsAre("toggle_switch_on", "toggle_switch_off"));
    // Choosing the web in the first purchase popup moves the slider and counts the question as
    // asked. It is no press on the toggle, so the number of clicks stays at two.
    PaymentLinkToggle::EnableFromFirstPurchaseChoice();
    EXPECT_TRUE(slider.Value() == 1 && links->FirstPurchasePromptShownThisSession());
    EXPECT_EQ(amount(), "633");
    EXPECT_EQ(clicks.size(), 2);
}

TEST_F(StoreScreenTest, BothWaysToPayFollowThePriceOfTheStore) {
    std::shared_ptr<HardStoreItem> coins;
    ASSERT_TRUE(Norvex::ServiceRef<IStoreItemProvider>()->TryGetItem("com.pelloq.tarrowby.currencytier2", coins));
    const auto config = std::make_shared<PaymentLinkFirstPurchasePopupConfig>();
    // The popup is given a sku and a price text but not the item. The sku is what lets it find the
    // new price when the update is announced.
    config->OfferSku = coins->storekitSku;
    config->OfferPrice = "$4.99";
    Open(config);
    coins->StorekitPrice = "4,99 €";
    Norvex::Services::Event()->Dispatch<HardStoreItemPricesUpdatedEvent>();
    // The price stands once beside each way to pay, hence two labels. The projection is invoked
    // through the pointers in the list.
    EXPECT_EQ(std::ranges::count(popup->GetComponentsInChildren<Label>(), coins->StorekitPrice, &Label::Text), 2);
}

TEST_F(StoreScreenTest, TheFirstChoiceOfHowToPayCounts) {
    std::vector<std::string> chosen;
    const auto ask = [&](int32_t extraCoins) {
        const auto config = std::make_shared<PaymentLinkFirstPurchasePopupConfig>();
        config->OnUsePaymentLink = [&] { chosen.push_back("web"); };
        config->OnUseStorePurchase = [&] { chosen.push_back("store"); };
        config->OnCancel = [&] { chosen.push_back("none"); };
        config->OfferPrice = "$4.99";
        config->ExtraCoinAmount = extraCoins;
        Open(config);
    };
    ask(83);
    EXPECT_EQ(TextOf("Number"), "83");
    // Keeps hold of the first popup, since the next call to ask replaces the fixture's own
    // reference.
    const Ref<Norvex::AbstractPopup> first = popup;
    static_cast<PaymentLinkFirstPurchasePopup &>(*first).OnUseStorePurchase();
    // The choice has been made already, so this second answer on the same popup must add nothing
    // to the list.
    first->Affirmative();
    Step(30);
    // A costume costs the same on the web, and brings no coins.
    ask(0);
    EXPECT_EQ(TextOf("Body"), Norvex::Services::Translation()->Translate("store_pay_choice_same_price"));
    EXPECT_FALSE(Shown("Extra"));
    // Closing without a choice counts as cancelling.
    popup->Close();
    Step(30);
    EXPECT_THAT(chosen, ElementsAre("store", "none"));
}

TEST_F(StoreScreenTest, NobodyIsAskedHowToPayForWhatAnEarlierPaymentHasBrought) {
    bool isCancelled = false;
    const auto config = std::make_shared<PaymentLinkFirstPurchasePopupConfig>();
    config->ProductId = "costume";
    config->OnCancel = [&] { isCancelled = true; };
    Open(config);
    // A grant for another product leaves the question open, and the one for the costume withdraws
    // it through OnCancel.
    for (const std::string_view paid : {"another", "costume"}) {
        const auto item = std::make_shared<HardStoreItem>();
        item->ProductId = paid;
        UnawaitedItemGranted event;
        event.Item = item;
        Norvex::Services::Event()->Dispatch(event);
        EXPECT_EQ(isCancelled, paid == "costume");
    }
}

}
}
