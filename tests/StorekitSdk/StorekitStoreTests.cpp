/*
 * Drives the store through purchases against a simulated storekit, with time stepped by hand so
 * that refreshes and restarts fall at chosen moments. A purchase goes from the store to the
 * storekit and on to the game, which needs a second to hand it out; after that it is consumed. A
 * restart replaces the store and the game, while the simulated storekit, the folder of pending
 * purchases and the log live on. The second fixture checks the settings and the process-wide
 * service.
 */
#include "CommonSdk/LoggedLines.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "StorekitSdk/HeardStorekit.h"
#include "StorekitSdk/StorekitInjector.h"

#include <unistd.h>

namespace Kelvane::StorekitSdk {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A game that takes a second to hand out what was bought.
struct SlowGame final : IStorekitClientListener, Target {
    // The log belongs to the fixture, so what a game wrote before a restart can still be read
    // after that game is gone.
    explicit SlowGame(std::vector<std::string> &log) : log(log) {}
    void OnInitializeSuccess() override { log.push_back("open"); }
    void OnInitializeFail(const StorekitFailure &failure) override { log.push_back(NameOf(failure.Reason)); }
    Routine OnFulfillPurchase(const StorekitProductPtr &product, const GrantedItemsPtr &items) override {
        return Grant(product->ProductId, items);
    }
    void OnPurchaseDeferred(const StorekitProductPtr &) override { log.push_back("deferred"); }
    void OnPurchaseFail(const StorekitProductPtr &, const StorekitFailure &failure) override {
        log.push_back(NameOf(failure.Reason));
    }

private:
    // The id and the items are taken by value because the coroutine's frame has to own them:
    // references could dangle by the time it goes on after the wait.
    Routine Grant(std::string id, GrantedItemsPtr items) {
        co_await WaitForSeconds(1);
        log.push_back(id + " gives " + (items ? ToText(items->GameItems().at(0).ItemQty) : "nothing"));
    }
    std::vector<std::string> &log;
};

struct StorekitStoreTest : StageTest {
    StorekitStoreTest() {
        std::filesystem::remove_all(folder);
        Restart();
    }
    ~StorekitStoreTest() override { std::filesystem::remove_all(folder); }

    // Starts the game again over the same store, as after a kill.
    void Restart() {
        // The store goes first, as it was given the game as a raw pointer and the next line
        // destroys that game.
        store.reset();
        game = std::make_unique<SlowGame>(log);
        const auto provider = std::make_shared<NullGSProvider>();
        // Each start opens the same storage in the same folder, which is how a new store finds the
        // items of an unfinished purchase.
        const auto storage = CommonSdk::FileSystemStorageDictionaryFactory(folder).Create("pending");
        store = std::make_unique<DefaultStorekitStore>(
            storekit, game.get(), provider, std::make_shared<DefaultPersistablePurchaseHandler>(provider, storage));
    }
    void Wait(int seconds) {
        // Three seconds are 30 steps of 0.1, so work begun in one step can go on in a later one.
        for (int i = 0; i < seconds * 10; ++i)
            StepSeconds(0.1);
    }
    static GrantedItemsPtr Coins(double amount) {
        const auto items = std::make_shared<StorekitGrantedItems>();
        items->AddItem("Coins", amount);
        return items;
    }
    std::vector<std::string> Take() { return std::exchange(log, {}); }

    // The process id keeps test processes that run side by side out of each other's folder.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("Storekit" + ToText(getpid()));
    std::vector<std::string> log;
    std::unique_ptr<SlowGame> game;
    const std::shared_ptr<FakeStorekitSimulations> simulations = std::make_shared<FakeStorekitSimulations>();
    const std::shared_ptr<FakeStorekit> storekit =
        std::make_shared<FakeStorekit>(nullptr, std::make_shared<NullAnalyticsProvider>(StorekitStore::Fake),
                                       std::make_shared<NullGSProvider>(), true, simulations);
    std::unique_ptr<DefaultStorekitStore> store;
};

TEST_F(StorekitStoreTest, APurchaseIsFulfilledOnceHoweverOftenItIsReported) {
    store->BuySKU("coins", Coins(5));
    simulations->SetCustomStorePricing("coins", "1,99 €");
    store->Initialize({{"coins", {}}, {"gems", {}}});
    Wait(1);
    EXPECT_EQ(store->GetLocalizedPriceStringForSKU("coins"), "1,99 €");
    store->BuySKU("", nullptr);
    store->BuySKU("unknown", nullptr);
    EXPECT_THAT(Take(), ElementsAre("NotInitialized", "open", "ProductUnavailable", "ProductUnavailable"));

    store->BuySKU("coins", Coins(5));
    StepSeconds(0.4);
    // Only 0.4 seconds have passed and the hand-out takes one, so it can't be over yet. Neither
    // refresh may start a second one.
    store->RefreshPurchases();
    store->RefreshPurchases();
    Wait(3);
    EXPECT_THAT(Take(), ElementsAre("coins gives 5"));
    EXPECT_EQ(store->GetSavedItemsForPurchase("coins"), nullptr);
    EXPECT_THAT(storekit->GetProcessedProducts(), IsEmpty());

    // The game is killed while it hands out the purchase, and again after the store has failed to consume it.
    store->BuySKU("coins", Coins(7));
    StepSeconds(0.4);
    simulations->SimulateConsumeError(StorekitFailureReason::NetworkError);
    Restart();
    // The 7 differs from the 5 bought before, which proves that these items belong to the
    // interrupted purchase and were read back from the folder.
    EXPECT_EQ(store->GetSavedItemsForPurchase("coins")->GameItems().at(0).ItemQty, 7);
    store->RefreshPurchases();
    Wait(2);
    // By now the items are handed out but the consume has failed. The next refresh has to consume
    // the purchase without granting it again, so the log holds a single "gives 7".
    Restart();
    store->RefreshPurchases();
    Wait(2);
    EXPECT_THAT(Take(), ElementsAre("coins gives 7"));
    EXPECT_THAT(storekit->GetProcessedProducts(), IsEmpty());
}

TEST_F(StorekitStoreTest, TheFakeStoreDoesWhatItIsTold) {
    HeardStorekit heard;
    storekit->AddListener(&heard);
    using enum StorekitFailureReason;
    simulations->SimulateInitializeError(NetworkError);
    storekit->Initialize({{"coins", {}}, {"club", StorekitProductType::Subscription}});
    Wait(1);
    EXPECT_FALSE(storekit->Initialized() || storekit->Initializing());
    // The failed attempt left neither flag set, so the same call can be made again and succeeds.
    storekit->Initialize({{"coins", {}}, {"club", StorekitProductType::Subscription}});
    Wait(1);
    simulations->SimulatePurchaseError(PaymentDeclined);
    storekit->PurchaseProduct("coins");
    Wait(1);
    EXPECT_THAT(heard.Take(), ElementsAre("OnInitializeFail - NetworkError", "OnInitializeSuccess",
                                          "OnPurchaseFail coins PaymentDeclined"));
    simulations->SimulateDeferredPurchase("club", 0.2f, false);
    storekit->PurchaseProduct("club");
    Wait(1);
    EXPECT_THAT(heard.Take(), ElementsAre("OnPurchaseDeferred club"));
    // This brings the time since the purchase to 1.5 seconds. The 0.2 asked for would have ended
    // within the first wait, where just the deferral was heard.
    StepSeconds(0.5);
    EXPECT_THAT(heard.Take(), ElementsAre("OnPurchaseSuccess club")) << "The delay is at least a second";
    EXPECT_EQ(store->SubscriptionSKU(), "club");
    simulations->SimulateEndedSubscription("club");
    storekit->IsSubscriptionReallyActive(storekit->GetStorekitProduct("club"));
    simulations->SimulatePendingPurchase("unknown");
    storekit->RestorePurchases();
    Wait(1);
    EXPECT_EQ(store->SubscriptionSKU(), "");
}

// --- The library as a whole ---

struct StorekitLibraryTest : StageTest {
    StorekitLibraryTest() { Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random())); }
    CommonSdk::LoggedLines lines;
};

TEST_F(StorekitLibraryTest, TheSettingsDecideAndTheServiceIsThereAfterTheStart) {
    const auto builder = StorekitSettingsBuilder::Create().GoogleLicense("a").StorePublicKey("b").UseFakeStorekit(true);
    EXPECT_EQ(builder.Build()->StorePublicKey, "b");
    EXPECT_EQ(builder.Build()->GoogleLicenseKey, "a");
    // Both calls return the same pointer, not merely equal settings.
    EXPECT_EQ(builder.Build(), builder.Build());
    // This holds only while nothing else in the process has called Init.
    EXPECT_THROW(HostsideStorekitService::Service(), InvalidOperationError);
    HostsideStorekitService::Init(nullptr, nullptr, builder.Build());
    // Creating the service fails, as its analytics need the game-services client, which is missing here.
    EXPECT_ANY_THROW(HostsideStorekitService::Service());
}

}
}
