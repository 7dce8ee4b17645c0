/*
 * Drives the store kit from both ends: tests call it as the game would, and send it the messages
 * of the native side themselves. Recorders take the place of the native side, the analytics, the
 * log and the listener, and taking their lines empties them, so each check covers what happened
 * since the last one. The tests cover the way of a purchase, refusals, broken helpers, damaged
 * messages and repeated starts. The last part puts a recorder into a running client to see what
 * reaches its analytics.
 */
#include "StorekitSdk/KvStorekit.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Random.h"
#include "GameServices/Client.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/MTXTrackingData.h"
#include "Hostside/StageFixture.h"
#include "StorekitSdk/HeardStorekit.h"

namespace Kelvane::StorekitSdk {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Records the calls to the native side. Tests send its answers themselves, with Receive.
struct ScriptedNativeStorekit final : INativeStorekit {
    void Call(const std::string &call) {
        // A broken native side throws before it records, so failed calls leave no line behind.
        if (isBroken)
            throw Error("gone");
        calls.push_back(call);
    }
    void Initialize(const StorekitProductList &products) override { Call("initialize " + ToText(products.size())); }
    // Answers from the product's receipt alone. It records nothing and keeps working when the
    // native side is broken.
    bool IsSubscriptionActive(const StorekitProduct &product) const override { return product.hasReceipt(); }
    void IsSubscriptionReallyActive(const StorekitProduct &product) override { Call("check " + product.ProductId); }
    void ConsumeProduct(const std::string &id, const std::string &token) override {
        Call("consume " + id + " " + token);
    }
    void PurchaseProduct(const std::string &id) override { Call("purchase " + id); }
    void RefreshPurchases() override { Call("refresh"); }
    void RestorePurchases() override { Call("restore"); }
    void SetReceiptValidation(bool flag) override { Call(flag ? "validate" : "don't validate"); }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }

    std::vector<std::string> calls;
    bool isBroken = false;
};

struct CountedAnalytics final : IAnalyticsProvider {
    StorekitStore GetStore() const override { return StorekitStore::Google; }
    void TrackMTX(const StorekitProduct &product) override {
        if (isBroken)
            throw Error("no analytics");
        // Lists the transaction's id and not the product's. All receipts made by Product share one
        // id, so a second entry for the same order would show up as a second "receipt".
        tracked.push_back(product.Receipt->AnalyticsTransactionId);
    }
    void TrackEvent(const StorekitProduct &product) override { tracked.push_back("begins " + product.ProductId); }
    void TrackDeferred(const StorekitProduct *) override { tracked.push_back("deferred"); }
    void TrackRewards(const StorekitProduct &, const StorekitGrantedItems *) override {}
    void SendAnalyticsTrace(const PluginCore::PluginEvent &) override {}

    std::vector<std::string> tracked;
    bool isBroken = false;
};

struct HeardGSProvider final : NullGSProvider {
    void LogError(std::string_view message, const Type &) const override { errors.emplace_back(message); }
    // Mutable because LogError is const in the interface.
    mutable std::vector<std::string> errors;
};

struct KvStorekitTest : StageTest {
    // The state is "1" for a paid product and "2" for one whose payment is still to come, with a "+" if it was
    // acknowledged.
    static Dictionary Product(std::string_view id, std::string_view state = "", StorekitProductType type = {}) {
        // For example, "1+" gives the purchaseState 1 and acknowledged true, and "2" gives 2 and
        // false. Without a state the product has no receipt at all. The receipt's details are JSON
        // text within the JSON, so they are stringified separately.
        const Dictionary product{{"ProductId", id}, {"Type", int32_t(type)}};
        if (!state.empty())
            product.Set("Receipt", Dictionary{{"orderId", "order"},
                                              {"consumeToken", "token"},
                                              {"receipt", "receipt"},
                                              {"receiptObjectJson",
                                               Json::Stringify(Dictionary{{"purchaseState", state[0] - '0'},
                                                                          {"acknowledged", state.size() > 1}})}});
        return product;
    }
    void Receive(const char *event, const Dictionary &data) {
        PluginCore::PluginEvent received;
        received.Event = event;
        received.Data = Json::Stringify(data);
        storekit.OnEventReceived(received);
    }
    void Receive(const char *event, std::string_view id, std::string_view state = "") {
        // The failure reason goes along with every event, so that one helper serves successes and
        // failures alike.
        Receive(event, {{"StorekitProduct", Product(id, state)}, {"FailureReason", 7}});
    }
    // Asks for "coins" alone but answers with whatever products the test needs, so the native side
    // records "initialize 1" in any case.
    void Open(const List &products) {
        storekit.Initialize({{"coins", {}}});
        Receive("OnInitializeSuccess", {{"StorekitProducts", products}});
    }

    // These recorders have to be declared before the store kit. Members are initialized in this
    // order and destroyed in reverse, so the kit gets finished objects and its plain pointer to
    // the listener stays valid for as long as it lives.
    HeardStorekit heard;
    const std::shared_ptr<ScriptedNativeStorekit> native = std::make_shared<ScriptedNativeStorekit>();
    const std::shared_ptr<CountedAnalytics> analytics = std::make_shared<CountedAnalytics>();
    const std::shared_ptr<HeardGSProvider> provider = std::make_shared<HeardGSProvider>();
    // Without retries, a failed start makes no further native calls that would get into a test's
    // list. The test of the retries builds a kit of its own.
    KvStorekit storekit{
        &heard, analytics,
        KvStorekit::Options{
            .gsProvider = provider, .nativeStorekit = native, .disableContext = true, .disableRetryInit = true}};
};

TEST_F(KvStorekitTest, APurchaseGoesFromThePaymentToItsEnd) {
    // "gems" comes twice, first unpaid and then paid. The paid entry counts, so a pending purchase
    // is reported.
    Open({Product("coins"), Product("gems", "2"), Product("gems", "1")});
    EXPECT_THAT(heard.Take(), ElementsAre("OnInitializeSuccess", "OnPendingPurchase gems")) << "the later of the two";
    storekit.PurchaseProduct("coins");
    EXPECT_THAT(native->Take(), ElementsAre("initialize 1", "validate", "purchase coins"));
    // State 2 means that the payment is still to come, so even a success message from the native
    // side reaches the listener as deferred.
    Receive("OnPurchaseSuccess", "coins", "2");
    EXPECT_THAT(heard.Take(), ElementsAre("OnPurchaseDeferred coins"));
    Receive("OnPurchaseSuccess", "coins", "1");
    Receive("OnPendingPurchase", "coins", "1");
    storekit.ConsumeProduct(storekit.GetStorekitProduct("coins"), nullptr);
    Receive("OnConsumeSuccess", "coins", "1");
    EXPECT_THAT(heard.Take(),
                ElementsAre("OnPurchaseSuccess coins", "OnPendingPurchase coins", "OnConsumeSuccess coins"));
    EXPECT_THAT(native->Take(), ElementsAre("consume coins token"));
    // The paid "gems" were tracked at the start, and the unpaid "coins" as deferred. The later
    // payment for "coins" has the same order, so it adds nothing.
    EXPECT_THAT(analytics->tracked, ElementsAre("receipt", "deferred")) << "each order once";
    EXPECT_EQ(storekit.GetProcessedProducts().size(), 1u);

    // A failure may have no product. Unknown events and products change nothing.
    Receive("OnPurchaseFail", Dictionary{{"FailureReason", 5}});
    Receive("OnSomething", "coins");
    Receive("OnPurchaseSuccess", "unknown", "1");
    // A success for an unknown product still reaches the listener, but there is no product whose
    // receipt could be replaced, which is logged as an error.
    EXPECT_THAT(heard.Take(), ElementsAre("OnPurchaseFail - UserCancelled", "OnPurchaseSuccess unknown"));
    EXPECT_THAT(std::exchange(provider->errors, {}), ElementsAre(HasSubstr("Failed to override receipt")));
}

TEST_F(KvStorekitTest, WhatMayNotBeBoughtOrConsumedIsRefusedWithItsReason) {
    // Before a successful start, the kit refuses both calls without looking at the product, so a
    // null product is no problem here.
    storekit.PurchaseProduct("coins");
    storekit.ConsumeProduct(nullptr, nullptr);
    const auto subscription = StorekitProductType::Subscription;
    // Only "paid" is reported as pending. "late" awaits its payment, and for the subscription
    // "club" being acknowledged is the end, while a consumable still has to be consumed.
    Open({Product("coins"), Product("paid", "1+"), Product("late", "2"), Product("club", "1+", subscription)});
    for (const char *id : {"unknown", "paid"})
        storekit.PurchaseProduct(id);
    // These new objects carry only an id. The kit looks up its own product by it, and so finds the
    // token for "paid" in the receipt that came with the start.
    for (const char *id : {"unknown", "coins", "late", "club", "paid"})
        storekit.ConsumeProduct(std::make_shared<StorekitProduct>(id), nullptr);
    EXPECT_THAT(heard.Take(),
                ElementsAre("OnPurchaseFail - NotInitialized", "OnConsumeFail - NotInitialized", "OnInitializeSuccess",
                            "OnPendingPurchase paid", "OnPurchaseFail - ProductUnavailable",
                            "OnPurchaseFail paid ExistingPurchasePending", "OnConsumeFail - ProductUnavailable",
                            "OnConsumeFail coins ProductUnavailable", "OnConsumeFail late PaymentPending",
                            "OnConsumeFail club AlreadyAcknowledged"));
    EXPECT_THAT(native->Take(), ElementsAre("initialize 1", "validate", "consume paid token"));
}

TEST_F(KvStorekitTest, ABrokenNativeSideAndBrokenAnalyticsAreNoEndOfTheGame) {
    analytics->isBroken = true;
    // Tracking throws for the purchase found at the start and for the one after it. Both still
    // reach the listener, and the errors only go to the log.
    Open({Product("coins"), Product("paid", "1")});
    Receive("OnPurchaseSuccess", "coins", "1");
    EXPECT_THAT(heard.Take(), ElementsAre("OnInitializeSuccess", "OnPendingPurchase paid", "OnPurchaseSuccess coins"));
    EXPECT_THAT(std::exchange(provider->errors, {}), testing::Each(HasSubstr("no analytics")));
    Receive("OnConsumeSuccess", "coins", "1");

    native->isBroken = true;
    storekit.PurchaseProduct("coins");
    // The calls to purchase, consume and initialize turn the native side's error into a failure
    // event. Refreshing and restoring leave no event here, and two errors are logged.
    storekit.ConsumeProduct(storekit.GetStorekitProduct("paid"), nullptr);
    storekit.RefreshPurchases();
    storekit.RestorePurchases();
    storekit.Initialize({});
    // After a failed start the kit is in neither state, so it can be started again.
    EXPECT_FALSE(storekit.Initialized() || storekit.Initializing());
    EXPECT_THAT(heard.Take(), ElementsAre("OnConsumeSuccess coins", "OnPurchaseFail coins Unknown",
                                          "OnConsumeFail paid Unknown", "OnInitializeFail - Unknown"));
    EXPECT_EQ(provider->errors.size(), 2u);
    for (const char *data : {"", "[]", "{", R"({"StorekitProduct": 7})", "{}"}) {
        PluginCore::PluginEvent event;
        event.Event = "OnPurchaseSuccess";
        event.Data = data;
        EXPECT_ANY_THROW(storekit.OnEventReceived(event)) << data;
    }
}

TEST_F(KvStorekitTest, DamagedMessagesAreRefusedAndTheNextRightOneCounts) {
    Open({Product("coins"), Product("gems", "1")});
    // One message with the fields for all the events below. Each round damages a fresh copy of it.
    const std::string right =
        Json::Stringify(Dictionary{{"StorekitProduct", Product("coins", "1+")},
                                   {"StorekitProducts", List{Product("coins", "2"), Product("gems", "1")}},
                                   {"FailureReason", 3},
                                   {"SubscriptionActive", true}});
    constexpr const char *events[] = {"OnInitializeSuccess", "OnInitializeFail",      "OnPurchaseSuccess",
                                      "OnPurchaseFail",      "OnConsumeSuccess",      "OnConsumeFail",
                                      "OnPendingPurchase",   "OnSubscriptionChecked", "OnPurchaseInitiatedFromStore"};
    // The fixed seed repeats the same damage in every run, so a failure can be reproduced.
    RandomGenerator random(7);
    for (int i = 0; i < 20'000; ++i) {
        PluginCore::PluginEvent event;
        event.Event = events[i % std::size(events)];
        event.Data = right;
        // One to three changes, as the upper bound is exclusive. Three erasures take away at most
        // 87 characters, less than the message has, so there is always a valid place for the next
        // change.
        for (int32_t damage = random.NextInt(1, 4); damage > 0; --damage) {
            const int32_t place = random.NextInt(0, int32_t(event.Data.size()));
            if (random.NextInt(0, 2) == 0)
                event.Data.erase(place, random.NextInt(1, 30));
            else
                event.Data.at(place) = R"(07-"{}[],:nte\)"[random.NextInt(0, 15)];
        }
        try {
            // Only an Error counts as a refusal. An exception of another kind leaves the loop and
            // fails the test.
            storekit.OnEventReceived(event);
        } catch (const Error &) {
            // Damaged data may throw. In the game, the engine logs the error.
        }
    }
    Open({Product("coins")});
    // Drops what the damaged messages and the new start have told, so that only the purchase below
    // is compared.
    heard.Take();
    Receive("OnPurchaseSuccess", "coins", "1");
    EXPECT_THAT(heard.Take(), ElementsAre("OnPurchaseSuccess coins"));
}

TEST_F(KvStorekitTest, AStartIsTriedAgainAfterSomeFailures) {
    // Leaves disableRetryInit out, as the retries are what is tested here, and has no listener.
    KvStorekit patient(nullptr, analytics, {.gsProvider = provider, .nativeStorekit = native, .disableContext = true});
    const auto fail = [&](int32_t reason) {
        PluginCore::PluginEvent event;
        event.Event = "OnInitializeFail";
        event.Data = Json::Stringify(Dictionary{{"FailureReason", reason}});
        patient.OnEventReceived(event);
    };
    // Steps the clock one second at a time and returns how many native calls came since the last
    // look.
    const auto attemptsAfter = [&](double seconds) {
        for (double second = 0; second < seconds; ++second)
            StepSeconds(1);
        return native->Take().size();
    };
    patient.Initialize({});
    for (int attempt = 1; attempt < 5; ++attempt) {
        // Only in the first round is the call of Initialize still to be counted. In later rounds
        // the retry was already taken at the end of the round before.
        EXPECT_EQ(attemptsAfter(1), attempt == 1 ? 1u : 0u);
        fail(int32_t(StorekitFailureReason::NetworkError));
        // Nothing happens in the first four seconds after a failure, and the retry comes within
        // the next two. The first start and one retry in each of the four rounds make five
        // attempts, so the failure after the loop has no successor.
        EXPECT_EQ(attemptsAfter(4), 0u);
        EXPECT_EQ(attemptsAfter(2), 1u);
    }
    fail(int32_t(StorekitFailureReason::NetworkError));
    EXPECT_EQ(attemptsAfter(10), 0u) << "five are enough";
    // The second of two quick calls of Initialize reaches the native side only after a pause.
    patient.Initialize({});
    patient.Initialize({{"coins", {}}});
    StepSeconds(4);
    StepSeconds(4);
    EXPECT_THAT(native->Take(), ElementsAre("initialize 0", "initialize 1"));
    patient.Initialize({});
    fail(int32_t(StorekitFailureReason::ProductUnavailable));
    // The one call is that of Initialize itself. A product that isn't available is no reason to
    // try again, while a retry would have made it two.
    EXPECT_EQ(attemptsAfter(10), 1u);
}

// --- What analytics are told ---

struct HeardAnalytics final : gs::analytics::Analytics {
    void TrackEvent(std::string_view id, const Dictionary &values, bool) override {
        events.push_back(std::string(id) + " " + Json::Stringify(values));
    }
    void TrackMTX(const gs::analytics::MTXTrackingData &data, Callback) override {
        // Dereferences the response code, so a purchase tracked without one can't be recorded
        // here.
        events.push_back(Format("{0} {1} {2} {3} {4}", data.ProductId(), data.MarketId, *data.ResponseCode,
                                data.StoreTransactionId, data.LoccurrVal));
    }
    void Flush() override { events.push_back("flush"); }
    void PushGlobalParameter(std::string_view, const Value &) override {}
    void PushGlobalParameter(const Dictionary &) override {}
    void EmptyGlobalParameters() override {}
    void NotifyAdStarted() override {}
    void NotifyAdCompleted() override {}
    std::vector<std::string> events;
};

struct StorekitReportsTest : GSClientTest {};

TEST_F(StorekitReportsTest, PurchasesAndTracesReachTheAnalyticsOfTheClient) {
    // The provider needs a started client, so creating it before Start throws.
    EXPECT_ANY_THROW(GSAnalyticsProvider(nullptr, StorekitStore::Google));
    ASSERT_TRUE(Start());
    const auto heard = std::make_shared<HeardAnalytics>();
    // Has to happen before the provider below is created and used, so that its reports reach this
    // recorder.
    gs::GS::GetInjector()->InitService<gs::analytics::Analytics>(heard);
    EXPECT_THROW(GSAnalyticsProvider(nullptr, StorekitStore::FacebookCloud), OutOfRangeError);
    GSAnalyticsProvider provider(nullptr, StorekitStore::Google);

    StorekitProduct product("", "", "USD", "$4.99", "coins", std::make_shared<StorekitReceipt>("t-1"), {});
    const auto object = std::make_shared<AndroidStorekitReceipt>();
    object->signature = "signed";
    // The signature in the platform's receipt is what arrives as the response code.
    product.Receipt->ReceiptObject = object;
    provider.TrackMTX(product);
    StorekitGrantedItems items;
    items.AddItem("Coins", 5);
    provider.TrackRewards(product, &items);
    PluginCore::PluginEvent event;
    event.Event = "OnInitializeSuccess";
    event.Data = R"({"StorekitProducts": [], "FailureReason": 0})";
    provider.SendAnalyticsTrace(event);
    // The price text "$4.99" arrives as the number 4.99. Rewards and traces are each followed by a
    // flush, and the purchase is not. The trace puts a prefix before the event's name, writes it
    // in capitals and leaves the list of products out.
    EXPECT_THAT(heard->events, ElementsAre("coins GO signed t-1 4.99", HasSubstr(R"("item_id":"Coins","item_qty":5)"),
                                           "flush", R"(STOREKIT_ONINITIALIZESUCCESS {"FailureReason":0})", "flush"));

    GSProvider config;
    EXPECT_TRUE(config.GetReceiptValidationFlag());
}

}
}
