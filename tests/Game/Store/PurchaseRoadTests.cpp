/*
 * Tests purchases for real money on two levels. StoreFrontWorld runs a StorekitManager against a
 * ScriptedStorekit and plays the disk itself, so a purchase can be cut off after a step and
 * resumed from the copy made there. Buyer goes through the game's IPurchaseService and the
 * simulated phone's payment sheet, up to the inventory, the statistics and the completion
 * callback. Both check that a charge is granted once and its receipt consumed, also when answers
 * are late, doubled or absent.
 */
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "Game/Store/ScriptedStorekit.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Store/PendingPurchases.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"
#include "StandIns/Phone/Billing.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using StoreAnswer = ScriptedStorekit::Answer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char *COINS_SKU = "com.pelloq.tarrowby.currencytier2";

// What outlives a kill: the device's disk, and the store with its charges.
struct Durable {
    Dictionary pending;
    int32_t coins = 0;
    std::set<std::string, std::less<>> granted;
    // The receipts of what is paid and not consumed.
    std::map<std::string, ScriptedStorekit::Product> receipts;
    int32_t charges = 0;
};

// The game's store front with a simulated disk and store. `steps` keeps a copy of both after each step of a purchase.
class StoreFrontWorld final : public IPurchaseFulfiller, public IGrantedPurchases, public PendingPurchaseTexts {
public:
    // The steps in the order in which an undisturbed purchase reaches them. StepCount is not a
    // step itself.
    enum Step { Recorded, Charged, Granted, Saved, Consumed, StepCount };

    explicit StoreFrontWorld(const Durable &durable = {}) : disk(durable) { Start(); }

    // As after a kill: what was only in memory is gone.
    void Start() {
        // Cloned so that changes to the texts in memory don't reach the disk before the next
        // successful write.
        texts = Value(disk.pending).Clone().AsDictionary();
        coins = disk.coins;
        granted = disk.granted;
        manager.reset();
        factory = std::make_shared<ScriptedStorekitFactory>();
        Services::Container().BindInstance<IStorekitFactory>(factory);
        manager = std::make_unique<StorekitManager>(
            Services::GetLogger<StorekitManager>(), *ServiceRef<Norvex::IStoreItemProvider>(), *Services::Event(),
            *strategy, *Services::Blockade(), *this, *this, *this, *Services::Client(),
            StorekitManager::Config{.allowFakePurchases = false});
        manager->Initialize();
        // The store exists only once the manager has had the factory create it. The count must
        // carry on from the disk because receipt ids are built from it: restarting at 0 would give
        // a new purchase the id of an old one.
        Store().charges = disk.charges;
        // The new store gets copies, because consuming a purchase clears the receipt on the
        // store's own product and would otherwise change the disk's record too.
        for (const auto &[sku, product] : disk.receipts)
            Store().products[sku] = std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*product);
        Store().onCharged = [this] { Note(Charged); };
        Store().onConsumed = [this] { Note(Consumed); };
        // The receipts were put back after the manager was initialized, so the store has to report
        // them now. This is where a purchase interrupted by a kill is taken up again.
        Store().RefreshPurchases();
    }
    ScriptedStorekit &Store() { return *factory->store; }
    void Buy(int32_t shownCoins = 600) {
        const auto item = std::make_shared<StoreItem>(COINS_SKU, StorekitProductType::Consumable,
                                                      RewardModels{{"Coins", shownCoins}});
        manager->BuySKU(item);
    }
    // Copies the store's side alone. The game's side of the disk changes only in WriteAll, so
    // progress that the game hasn't written is still lost at the next Start.
    void KeepStoreState() {
        disk.charges = Store().charges;
        disk.receipts.clear();
        for (const auto &product : Store().GetProcessedProducts())
            disk.receipts[product->ProductId] = std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*product);
    }

    std::unique_ptr<StorekitManager> manager;
    Durable disk;
    std::map<Step, Durable> steps;
    bool isDiskFull = false;
    int32_t coins = 0;

private:
    // Keeps the first copy of a step; try_emplace ignores later ones, as from a repeated answer.
    // The copy takes the game's coins from the disk, not from memory: after Granted it still holds
    // 0 coins although 600 are in memory, just as a kill at that moment would leave it.
    void Note(Step step) {
        KeepStoreState();
        Durable copy = disk;
        copy.pending = Value(disk.pending).Clone().AsDictionary();
        steps.try_emplace(step, copy);
    }
    // Writes texts, coins and granted ids together, so that no copy holds a granted id without its
    // coins. On a full disk nothing changes and the caller gets false.
    bool WriteAll(Step step) {
        if (isDiskFull)
            return false;
        disk.pending = Value(texts).Clone().AsDictionary();
        disk.coins = coins;
        disk.granted = granted;
        Note(step);
        return true;
    }

    // The coins are added in memory only and reach the disk with the next Write. Quantities are
    // summed whatever the reward's type, which suffices for items that hold nothing but coins.
    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &item) override {
        for (const RewardModel &reward : item->Rewards)
            coins += reward.Quantity;
        Note(Granted);
        return std::make_shared<StorekitGrantedItems>();
    }
    bool Contains(std::string_view sku) const override {
        // Implements Contains of both interfaces, for ids of granted purchases and SKUs of pending ones. No id equals a
        // SKU.
        return granted.contains(sku) || PendingPurchaseTexts::Contains(sku);
    }
    using PendingPurchaseTexts::Add;
    void Add(std::string_view purchaseId) override { granted.emplace(purchaseId); }
    // An id in memory that the disk lacks means that this write saves a grant; otherwise it counts
    // as recording the purchase. In a first purchase the sizes are 0 and 0 at Recorded, then 1 and
    // 0 at Saved.
    bool Write() override { return WriteAll(granted.size() > disk.granted.size() ? Saved : Recorded); }
    Dictionary Texts() const override { return texts; }
    // Saving and flushing do nothing here, so Write is the one way to the disk and the tests
    // control when it fails.
    void Save() override {}
    void Flush() override {}

    struct NoStrategy final : StoreInitializationStrategy {
        void Initialize() override {}
    };
    const Owned<NoStrategy> strategy = CreateAsset<NoStrategy>();
    std::shared_ptr<ScriptedStorekitFactory> factory;
    Dictionary texts;
    std::set<std::string, std::less<>> granted;
};

// Collects how purchases end, in order of arrival. The handlers stay through a restart of a
// StoreFrontWorld, so outcomes from before and after it land in the same list.
struct PurchaseRoadTest : GameTest {
    PurchaseRoadTest() {
        Services::Event()->AddEventHandler<PurchaseFailureEvent>([this] { outcomes.push_back("failed"); });
        Services::Event()->AddEventHandler<PurchasePendingEvent>([this] { outcomes.push_back("pending"); });
        Services::Event()->AddEventHandler<PurchaseSuccessEvent>([this] { outcomes.push_back("success"); });
    }
    std::vector<std::string> outcomes;
};

TEST_F(PurchaseRoadTest, AKillAfterAnyStepLeavesAsManyGrantsAsCharges) {
    for (const StoreAnswer answer : {StoreAnswer::Success, StoreAnswer::Twice, StoreAnswer::Silence}) {
        StoreFrontWorld played;
        played.Store().answer = answer;
        played.Buy();
        for (const auto &[step, durable] : played.steps) {
            SCOPED_TRACE(testing::Message() << "answer " << int(answer) << ", killed after step " << step + 1);
            // The constructor already starts from the copy and finishes the purchase. The new
            // store answers with Success by default, so it also reports what the silent one kept
            // to itself.
            StoreFrontWorld world(durable);
            world.KeepStoreState();
            // A second kill, right after the recovery: coins that were granted but never written
            // would be missing now.
            world.Start();
            // Killed after Recorded, there are 0 charges and 0 coins; killed after Charged, 1
            // charge and 600 coins.
            EXPECT_EQ(world.coins, 600 * world.Store().charges);
            EXPECT_THAT(world.Store().GetProcessedProducts(), IsEmpty());
        }
        // Without an answer the purchase gets no further than Recorded and Charged.
        EXPECT_EQ(played.steps.size(), answer == StoreAnswer::Silence ? 2u : 5u);
    }
    // A kill between Saved and Consumed leaves a receipt whose id is already granted. The manager
    // reports this as an error and consumes the receipt without granting again.
    for (const std::string &error : TakeErrors())
        EXPECT_THAT(error, HasSubstr("Items already granted but unconsumed"));
}

TEST_F(PurchaseRoadTest, WhileTheDiskIsFullNothingIsChargedOrConsumed) {
    StoreFrontWorld world;
    world.isDiskFull = true;
    world.Buy();
    Step();
    // The purchase is recorded before the store is asked, so a failed write ends it while it still
    // costs nothing.
    EXPECT_EQ(world.Store().charges, 0);
    world.isDiskFull = false;
    // The disk fills up between charge and grant. The coins are then granted in memory but can't
    // be saved, so the receipt must stay: it is the only lasting proof of the payment.
    world.Store().onCharged = [&] { world.isDiskFull = true; };
    world.Buy();
    EXPECT_EQ(world.coins, 600);
    EXPECT_EQ(world.Store().GetProcessedProducts().size(), 1u);
    world.isDiskFull = false;
    world.manager->RefreshPurchases();
    // The refresh reports the same receipt again. Its id is known in memory, so the coins stay at
    // 600 and the receipt is merely consumed.
    EXPECT_EQ(world.coins, 600);
    EXPECT_THAT(world.Store().GetProcessedProducts(), IsEmpty());
    EXPECT_THAT(outcomes, ElementsAre("failed", "success"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot be recorded"), HasSubstr("cannot be saved"),
                                          HasSubstr("already granted")));
}

TEST_F(PurchaseRoadTest, EveryPurchaseEndsOnceWhateverTheStoreAnswers) {
    StoreFrontWorld world;
    const auto buy = [&](StoreAnswer answer) {
        world.Store().answer = answer;
        world.Buy();
        // Gives the store a chance to report the purchase once more, which must not add a second
        // outcome. The list is emptied on return, so the next call starts afresh.
        world.manager->RefreshPurchases();
        return std::exchange(outcomes, {});
    };
    EXPECT_THAT(buy(StoreAnswer::Cancel), ElementsAre("failed"));
    EXPECT_THAT(buy(StoreAnswer::NoProduct), ElementsAre("failed"));
    EXPECT_THAT(buy(StoreAnswer::Later), ElementsAre("pending"));
    // The store refuses a second purchase while the first one isn't paid.
    EXPECT_THAT(buy(StoreAnswer::Success), ElementsAre("failed"));
    world.Store().Pay(COINS_SKU);
    EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre("success"));
    // The store charges the first purchase but doesn't answer, so the second one is ignored. The first is granted at
    // the next start.
    world.Store().answer = StoreAnswer::Silence;
    world.Buy();
    world.Buy();
    // The deferred purchase was counted when it was asked for and the silent one is the second. A
    // third charge would mean that the ignored purchase had reached the store.
    EXPECT_EQ(world.Store().charges, 2);
    // The receipt is on the disk because Note(Charged) keeps the store's state. The 600 coins of
    // the deferred purchase were saved, and the silent one adds 600.
    world.Start();
    EXPECT_THAT(outcomes, ElementsAre("success"));
    EXPECT_EQ(world.coins, 1200);
    TakeErrors();
}

TEST_F(PurchaseRoadTest, ASecondReportOfAPurchaseLeavesTheNextOneItsEnd) {
    StoreFrontWorld world;
    std::shared_ptr<Kelvane::StorekitSdk::StorekitProduct> sold;
    world.Store().onCharged = [&] {
        // Copied at the moment of the charge, since the receipt is gone from the store's product
        // once the purchase is consumed.
        sold = std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*world.Store().GetStorekitProduct(COINS_SKU));
    };
    world.Buy();
    // onAsked runs before the store answers, so the old report arrives while the second purchase
    // is open. It must neither grant again nor end that purchase, whose own end is the
    // cancellation.
    world.Store().onAsked = [&] { world.Store().listener->OnPurchaseSuccess(sold); };
    world.Store().answer = StoreAnswer::Cancel;
    world.Buy();
    EXPECT_THAT(outcomes, ElementsAre("success", "failed"));
    EXPECT_EQ(world.coins, 600);
}

TEST_F(PurchaseRoadTest, WhatTheStoreDidNotCloseIsClosedLater) {
    StoreFrontWorld world;
    world.Store().isDeaf = true;
    world.Buy();
    world.Store().isDeaf = false;
    world.manager->RefreshPurchases();
    // The request to consume went unheard, and the manager doesn't repeat it at once although the
    // store listens again. It does so at a refresh after PATIENCE_SECONDS have passed.
    EXPECT_EQ(world.Store().GetProcessedProducts().size(), 1u);
    StepSeconds(StorekitManager::PATIENCE_SECONDS + 1);
    world.manager->RefreshPurchases();
    EXPECT_THAT(world.Store().GetProcessedProducts(), IsEmpty());
    EXPECT_EQ(world.coins, 600);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("already granted")));
}

// Buys as a player does, in the phone's own store.
struct Buyer : GameTest {
    Buyer() {
        context.productId = COINS_SKU;
        context.id = "test";
        context.onComplete = [this](bool success) { ends.push_back(success); };
    }
    int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(); }
    // Presses the button `choice` of the store's sheet.
    void Buy(IPurchaseContext &what, const char *choice) {
        ServiceRef<Tarrowby::IPurchaseService>()->Purchase(what);
        Step(2);
        EXPECT_TRUE(StandIns::PhoneSheet::Choose(choice));
        Step(5);
    }

    StoreScrollObjectPurchaseContext context;
    std::vector<bool> ends;
};

TEST_F(Buyer, CoinsAreBoughtShownAndCountedAndACancelledPurchaseSaysSo) {
    const int32_t before = Coins();
    Buy(context, "Pay");
    EXPECT_EQ(Coins(), before + 550);
    EXPECT_EQ(StandIns::Billing::Charges(), 1);
    EXPECT_THAT(StandIns::Billing::Unconsumed(), IsEmpty());
    // The goods are there before the callback: it comes only after the popups that follow the
    // purchase.
    EXPECT_THAT(ends, IsEmpty());
    const PurchaseStats stats = Player().GetComponent<Stats>()->Purchase();
    EXPECT_EQ(stats.LifetimeDollarPurchaseCount(), 1);
    EXPECT_FLOAT_EQ(stats.LifetimeDollarsSpent(), 4.99f);
    EXPECT_EQ(Services::Client()->GetIdentifier<std::string>("ltv"), "4.99") << "The backend knows at once";
    EXPECT_EQ(Player().StateData()["grantedPurchases"].AsList().Count(), 1);
    // Confirms whatever popup is open on one frame in 60 and stops as soon as the callback has
    // come. The limit of 1200 frames makes a callback that never comes fail the test instead of
    // hanging it.
    for (int frame = 0; frame < 1200 && ends.empty(); ++frame) {
        if (AbstractPopup *popup = Services::Popup()->CurrentPopup(); popup && frame % 60 == 59)
            popup->Affirmative();
        Step();
    }
    EXPECT_THAT(ends, ElementsAre(true));

    Buy(context, "Cancel");
    // The message about the cancelled purchase has to be answered before the callback is expected.
    GameTest::Answer(CanvasViewType::BASIC_MESSAGE);
    Step(2);
    EXPECT_THAT(ends, ElementsAre(true, false));
    EXPECT_EQ(Coins(), before + 550);
}

TEST_F(Buyer, APurchaseWhoseScreenHasGoneIsGrantedFromItsRecord) {
    const int32_t before = Coins();
    {
        // The context is destroyed before the sheet is answered, so the grant can't depend on it.
        StoreScrollObjectPurchaseContext row;
        row.productId = COINS_SKU;
        ServiceRef<Tarrowby::IPurchaseService>()->Purchase(row);
    }
    Step(2);
    EXPECT_TRUE(StandIns::PhoneSheet::Choose("Pay"));
    Step(5);
    EXPECT_EQ(Coins(), before + 550);
}

// Offers of the same price may share one product of the store. So the second purchase here finds the payment for the
// first, and the player gets what the first offer showed.
TEST_F(Buyer, ASilentStoreKeepsNobodyWaitingAndGivesWhatItsBuyerWasShown) {
    using enum StandIns::Billing::Answer;
    const int32_t before = Coins();
    auto &answers = StandIns::Billing::Current().answers;
    // The payment goes through, but neither the purchase nor a refresh gets an answer, so the game
    // can't learn of it yet.
    answers["purchase"] = answers["refreshPurchases"] = Missing;
    Buy(context, "Pay");
    EXPECT_THAT(ends, IsEmpty());
    StepSeconds(StorekitManager::PATIENCE_SECONDS + 1);
    GameTest::Answer(CanvasViewType::BASIC_MESSAGE);
    Step(2);
    EXPECT_THAT(ends, ElementsAre(false));

    answers.clear();
    PurchaseContextWithItemAndOverriddenReward other;
    other.productId = COINS_SKU;
    // One coin tells the two offers apart: a total of 550 more shows that the first offer was
    // granted, and a single charge that the second was not paid for.
    other.Rewards = {{"Coins", 1}};
    other.onComplete = [this](bool success) { ends.push_back(success); };
    ServiceRef<Tarrowby::IPurchaseService>()->Purchase(other);
    Step(5);
    EXPECT_EQ(Coins(), before + 550);
    EXPECT_EQ(StandIns::Billing::Charges(), 1);
    EXPECT_THAT(StandIns::Billing::Unconsumed(), IsEmpty());
    GameTest::Answer(CanvasViewType::BASIC_MESSAGE);
    Step(2);
    // The second false belongs to the other offer, which ends without success because the payment
    // found was not its own.
    EXPECT_THAT(ends, ElementsAre(false, false));
}

TEST_F(Buyer, APriceOnTheScreenFollowsTheStore) {
    std::shared_ptr<HardStoreItem> item;
    ASSERT_TRUE(ServiceRef<Tarrowby::IStoreItemProvider>()->TryGetItem(COINS_SKU, item));
    Label &label = *SceneObject::New<RectTransform>("Price")->AddComponent<Label>();
    PriceText::Show(label, *item);
    EXPECT_EQ(label.Text(), "$4.99");
    item->StorekitPrice = "4,99 €";
    Services::Event()->Dispatch<HardStoreItemPricesUpdatedEvent>();
    EXPECT_EQ(label.Text(), "4,99 €");
    // Once other code has written to the label, a price update must leave it alone.
    label.SetText("Sold");
    Services::Event()->Dispatch<HardStoreItemPricesUpdatedEvent>();
    EXPECT_EQ(label.Text(), "Sold");
}

TEST_F(Buyer, WhoPaysLaterPlaysOnAndGetsTheGoodsWhenHeHasPaid) {
    const int32_t before = Coins();
    Buy(context, "Pay later");
    EXPECT_EQ(Coins(), before);
    EXPECT_EQ(StandIns::Billing::Charges(), 0);
    // One second past the delay after which the simulated buyer pays. The purchase is then granted
    // without another tap.
    StepSeconds(StandIns::Billing::PaysLaterBy + 1);
    Step(5);
    EXPECT_EQ(Coins(), before + 550);
    EXPECT_THAT(StandIns::Billing::Unconsumed(), IsEmpty());
}

}
}
