/*
 * Runs the store manager against a payment dialog and a backend that the test itself plays. Buy
 * makes the manager call CanvasDialog::Pay, which keeps the payment and its callback. AnswerWith
 * then calls that callback, and TellPaid sends the backend's message for payments that end later.
 * The manager reports through store events, which the fixture turns into short texts that Outcomes
 * hands out. The fixture is also the manager's connection, its fulfiller and its record of pending
 * purchases, steered by isOnline, canGrant and texts.
 */
#include "Game/GameFixture.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Store/FacebookStoreManager.h"
#include "Engine/Store/PendingPurchases.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/events/OOBServerEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The social network's dialog, which the test answers.
struct CanvasDialog final : ICanvasPayments {
    static void Describe(TypeDescription<CanvasDialog> type) { type.Interface<ICanvasPayments>(); }
    void Pay(const Payment &payment, Delegate<void(const PayResult &)> callback) override {
        asked = payment;
        answer = std::move(callback);
    }
    // Static, because the test does not hold the dialog object that the manager uses.
    static inline Payment asked;
    static inline Delegate<void(const PayResult &)> answer;
};
DESCRIBED_TYPE(CanvasDialog, ICanvasPayments::ClassName)

struct FacebookStoreTest : GameTest, IConnectionService, IPurchaseFulfiller, PendingPurchaseTexts {
    FacebookStoreTest() {
        environment->openGraph.url = "http://shop/{0}";
        store = std::make_unique<FacebookStoreManager>(
            *Services::Client(), *Services::Async(), *this, Services::GetLogger<FacebookStoreManager>(),
            *ServiceRef<Norvex::IStoreItemProvider>(), *Services::Event(), *environment, *this, *this);
        store->SetAllowFakePurchasesOnDebugBuilds(false);
        Services::Event()->AddEventHandler<PurchaseSuccessEvent>(
            [this](PurchaseSuccessEvent &event) { outcomes.push_back("success " + event.transactionID); });
        Services::Event()->AddEventHandler<PurchasePendingEvent>([this] { outcomes.push_back("pending"); });
        Services::Event()->AddEventHandler<PurchaseFailureEvent>(
            [this](PurchaseFailureEvent &event) { outcomes.push_back(NameOf(event.failure.Reason)); });
    }
    // The callback is static and would outlast the store that handed it over.
    ~FacebookStoreTest() override { CanvasDialog::answer = {}; }

    void Buy() { store->BuySKU("com.pelloq.tarrowby.currencytier2"); }
    void AnswerWith(const Dictionary &result, const std::string &error = "", bool isCancelled = false) {
        ICanvasPayments::PayResult answer;
        answer.Error = error;
        answer.Cancelled = isCancelled;
        answer.ResultDictionary = result;
        CanvasDialog::answer(answer);
    }
    void TellPaid(const std::string &request, int number) {
        auto &events = dynamic_cast<gs::events::OOBServerEvents &>(Services::Client()->ServerEvents());
        const Dictionary data{{"requestId", request}, {"id", "p"}, {"amount", "4.99"}, {"items", List{1}}};
        events.OobProcessResponse(
            Dictionary{{"q", List{Dictionary{{"t", "PELLOQ_FB_TRANS_COMPLETE"}, {"d", data}, {"s", number}}}}});
        Step(3);
    }
    // Empties the list, so each check sees what happened since the one before.
    std::vector<std::string> Outcomes() { return std::exchange(outcomes, {}); }

    bool Connected() const override { return isOnline; }
    void Ping(StatusCallback callback) override { callback(isOnline); }
    // A null result tells the manager that the items could not be granted.
    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &) override {
        return canGrant ? std::make_shared<StorekitGrantedItems>() : nullptr;
    }
    Dictionary Texts() const override { return texts; }
    void Save() override {}
    void Flush() override {}

    const Owned<EnvironmentData> environment = CreateAsset<EnvironmentData>();
    std::unique_ptr<FacebookStoreManager> store;
    Dictionary texts;
    bool isOnline = true;
    bool canGrant = true;
    std::vector<std::string> outcomes;
};

TEST_F(FacebookStoreTest, EveryPaymentEndsAsTheDialogOrTheBackendSays) {
    // Offline, the purchase ends at once, without an answer from the dialog.
    isOnline = false;
    Buy();
    EXPECT_THAT(Outcomes(), ElementsAre("NetworkError"));
    isOnline = true;
    Buy();
    EXPECT_EQ(CanvasDialog::asked.product, "http://shop/currencytier2");
    AnswerWith(nullptr, "", true);
    EXPECT_THAT(Outcomes(), ElementsAre("UserCancelled"));
    // No result or an empty one is Unknown. A payment id without a status, or with an odd one, is
    // SignatureInvalid. A completed payment may have a number as its id: 7 becomes "7".
    struct {
        Dictionary result;
        std::string outcome;
    } const cases[] = {{nullptr, "Unknown"},
                       {{}, "Unknown"},
                       {{{"payment_id", "p"}}, "SignatureInvalid"},
                       {{{"payment_id", "p"}, {"status", "odd"}, {"signed_request", "secret"}}, "SignatureInvalid"},
                       {{{"payment_id", 7}, {"status", "completed"}}, "success 7"}};
    for (const auto &[result, outcome] : cases) {
        Buy();
        AnswerWith(result);
        EXPECT_THAT(Outcomes(), ElementsAre(outcome));
        EXPECT_TRUE(texts.IsEmpty());
    }
    // The signed request of the fourth case must not turn up in the errors.
    for (const std::string &error : TakeErrors())
        EXPECT_THAT(error, testing::Not(HasSubstr("secret")));
}

TEST_F(FacebookStoreTest, ALatePaymentIsGrantedOnceWhenTheBackendTells) {
    Buy();
    // The backend names a payment by this id, so it has to be the one that the manager gave to the
    // dialog.
    const std::string request = CanvasDialog::asked.requestId;
    AnswerWith({{"payment_id", "p"}, {"status", "initiated"}});
    EXPECT_THAT(Outcomes(), ElementsAre("pending"));
    // The first message fails because nothing can be granted, and the purchase stays on record.
    // The second grants it and clears the record, so the third finds nothing and adds no outcome.
    canGrant = false;
    TellPaid(request, 1);
    EXPECT_THAT(Outcomes(), ElementsAre("Unknown")) << "It stays pending";
    canGrant = true;
    TellPaid(request, 2);
    TellPaid(request, 3);
    EXPECT_THAT(Outcomes(), ElementsAre("success p"));
    EXPECT_TRUE(texts.IsEmpty());
    TakeErrors();
}

}
}
