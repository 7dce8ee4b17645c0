#include "StandIns/Phone/Billing.h"

#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/PhoneStorage.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Device/AppIdentifier.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/Stage.h"
#include "StorekitSdk/NativeStorekit.h"

namespace StandIns {

using namespace Kelvane::StorekitSdk;
using Kelvane::CommonSdk::ToJson;

static constinit ProcessWide<Billing> theBilling;

Billing &Billing::Current() { return theBilling.Get(); }

namespace {

// The recorded purchases: {"charges": 2, "purchases": {SKU: {"token", "isPaid", "due", "isAcknowledged"}}}
class StoreBooks {
public:
    StoreBooks() : books(PhoneStorage::Read("store")) {
        if (!books.Has("purchases"))
            books.Set("purchases", Dictionary());
    }

    int32_t Charges() const { return books.Has("charges") ? Convert<int32_t>(books["charges"]) : 0; }
    Dictionary Purchases() const { return books["purchases"].AsDictionary(); }
    Dictionary Find(std::string_view sku) const {
        const Value *purchase = Purchases().Find(sku);
        return purchase ? purchase->AsDictionary() : nullptr;
    }
    void Begin(const std::string &sku, float paysLaterBy) const {
        const DateTime now = DateTime::UtcNow();
        Purchases().Set(sku, Dictionary{{"token", Format("{0}.{1}", now.Ticks(), Charges())},
                                        {"isPaid", false},
                                        {"due", (now + TimeSpan::FromSeconds(paysLaterBy)).Ticks()},
                                        {"isAcknowledged", false}});
    }
    // Charges the purchases that are due.
    void Charge() const {
        for (const auto &[sku, purchase] : Purchases()) {
            const Dictionary entry = purchase.AsDictionary();
            if (entry["isPaid"] == Value(true) || Convert<int64_t>(entry["due"]) > DateTime::UtcNow().Ticks())
                continue;
            entry.Set("isPaid", true);
            books.Set("charges", Charges() + 1);
        }
    }
    void Write() const { PhoneStorage::Write("store", books); }

private:
    const Dictionary books;
};

// Returns the prices of all products that the game's content sells for money.
std::map<std::string, double> DollarsBySku() {
    std::map<std::string, double> prices;
    const std::filesystem::path folder = Folders::Content() / "economy" / "storeitem";
    const std::shared_ptr<const FileMemory::Folder> listed = FileMemory::List(folder);
    for (const FileMemory::Folder::Entry &entry : Require(listed, "items").entries) {
        try {
            const Value asset = Json::Parse(FileMemory::Read(folder / entry.name).value_or(""));
            const Dictionary item = asset.AsDictionary()["data"].AsDictionary();
            if (item.Has("storekitSku"))
                prices.emplace(item["storekitSku"].AsText(), Convert<double>(item["price"]));
        } catch (const Error &) {
            // An unreadable item is skipped, so that the others can still be bought. The code that loads the item
            // reports the error.
        }
    }
    return prices;
}

}

int32_t Billing::Charges() { return StoreBooks().Charges(); }

std::vector<std::string> Billing::Unconsumed() {
    std::vector<std::string> skus;
    for (const auto &[sku, purchase] : StoreBooks().Purchases())
        if (purchase.AsDictionary()["isAcknowledged"] != Value(true))
            skus.emplace_back(sku);
    return skus;
}

void Billing::Decline() {
    const StoreBooks books;
    const Dictionary purchases = books.Purchases();
    for (const auto &[sku, purchase] : Value(purchases).Clone().AsDictionary())
        if (purchase.AsDictionary()["isPaid"] != Value(true))
            purchases.Remove(sku);
    books.Write();
}

class BillingPlugin final : public IStorekitPlugin, public Target {
public:
    void open(std::shared_ptr<Kelvane::PluginCore::IHostsidePluginContext> newContext, const std::string &,
              const std::string &, const std::string &) override {
        context = std::move(newContext);
    }

    void initialize(const std::string &list) override {
        if (IsFailure("initialize"))
            return Fail("initialize", StorekitConstants::OnInitializeFail, nullptr,
                        StorekitFailureReason::NetworkError);
        const std::map<std::string, double> prices = DollarsBySku();
        products.clear();
        for (const std::string &entry : Split(list, ",")) {
            const size_t colon = entry.rfind(':');
            const std::string sku(entry.substr(0, colon));
            if (const auto price = prices.find(sku); price != prices.end())
                products[sku] = {Format("${0:0.00}", price->second),
                                 StorekitProductType(Parse<int32_t>(entry.substr(colon + 1)))};
        }
        ChargeDue();
        NativeMessage message;
        const StoreBooks books;
        for (const auto &[sku, product] : products)
            message.StorekitProducts.push_back(ProductOf(sku, books));
        Reply("initialize", StorekitConstants::OnInitializeSuccess, message);
        for (const auto &[sku, purchase] : books.Purchases())
            AwaitPayment(std::string(sku));
    }

    void purchase(const std::string &sku) override {
        Reach(Billing::Moment::Asked);
        if (StoreBooks().Find(sku))
            return Fail("purchase", StorekitConstants::OnPurchaseFail, ProductOf(sku),
                        StorekitFailureReason::ExistingPurchasePending);
        SlowAnswers::Send("store-sheet", {this, [this, sku] { Ask(sku); }});
    }
    void Ask(const std::string &sku) {
        const size_t name = sku.rfind('.') + 1;
        PhoneSheet::Show({"StoreSheet",
                          products[sku].price,
                          "For " + sku.substr(name) + ". Nothing is really charged.",
                          {"Pay", "Pay later", "Cancel"}},
                         {this, [this, sku](size_t choice) { Settle(sku, choice); }});
    }

    void consume(const std::string &sku, const std::string &token) override {
        Reach(Billing::Moment::AskedToConsume);
        const StoreBooks books;
        const Dictionary purchase = books.Find(sku);
        if (IsFailure("consume") || !purchase || purchase["token"] != Value(token))
            return Fail("consume", StorekitConstants::OnConsumeFail, ProductOf(sku),
                        StorekitFailureReason::NetworkError);
        NativeMessage message;
        message.StorekitProduct = ProductOf(sku);
        if (products[sku].type == StorekitProductType::Consumable)
            books.Purchases().Remove(sku);
        else
            purchase.Set("isAcknowledged", true);
        if (!Keep(books))
            return Fail("consume", StorekitConstants::OnConsumeFail, ProductOf(sku), StorekitFailureReason::Unknown);
        Reach(Billing::Moment::Consumed);
        Reply("consume", StorekitConstants::OnConsumeSuccess, message);
    }

    void isSubscriptionActive(const std::string &sku) override {
        NativeMessage message;
        message.StorekitProduct = ProductOf(sku);
        message.SubscriptionActive = message.StorekitProduct->hasReceipt();
        Reply("isSubscriptionActive", StorekitConstants::OnSubscriptionChecked, message);
    }

    void refreshPurchases() override {
        if (IsFailure("refreshPurchases"))
            return;
        ChargeDue();
        for (const auto &[sku, purchase] : StoreBooks().Purchases()) {
            if (purchase.AsDictionary()["isPaid"] != Value(true))
                continue;
            NativeMessage message;
            message.StorekitProduct = ProductOf(std::string(sku));
            Reply("refreshPurchases", StorekitConstants::OnPendingPurchase, message);
        }
    }

    // Nothing to do, since this store signs nothing.
    void setReceiptValidation(bool) override {}

    static void Describe(TypeDescription<BillingPlugin> type) { type.Interface<IStorekitPlugin>(); }

private:
    struct Product {
        std::string price;
        StorekitProductType type = StorekitProductType::Consumable;
    };

    static void Reach(Billing::Moment moment) { Billing::Current().onMoment(moment); }

    // --- Buying ---

    void Settle(const std::string &sku, size_t choice) {
        constexpr size_t pay = 0, payLater = 1;
        const bool isBought = (choice == pay || choice == payLater) && !IsFailure("purchase") &&
                              Record(sku, choice == pay ? 0 : Billing::PaysLaterBy);
        if (isBought && choice == pay)
            Reach(Billing::Moment::Charged);
        // On a phone, the store's sheet pauses the game until it is closed. This does the same, since a resumed game
        // asks for purchases that it may have missed.
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
        if (isBought)
            Announce(sku);
        else
            Fail("purchase", StorekitConstants::OnPurchaseFail, ProductOf(sku),
                 choice == pay || choice == payLater ? StorekitFailureReason::PaymentDeclined
                                                     : StorekitFailureReason::UserCancelled);
        AwaitPayment(sku);
    }
    static bool Record(const std::string &sku, float paysLaterBy) {
        const StoreBooks books;
        books.Begin(sku, paysLaterBy);
        books.Charge();
        return Keep(books);
    }
    static bool Keep(const StoreBooks &books) {
        try {
            books.Write();
            return true;
        } catch (const FileError &) {
            return false;
        }
    }
    void Announce(const std::string &sku) const {
        NativeMessage message;
        message.StorekitProduct = ProductOf(sku);
        Reply("purchase", StorekitConstants::OnPurchaseSuccess, message);
    }

    // --- Paying later ---

    static void ChargeDue() {
        const StoreBooks books;
        books.Charge();
        Keep(books);
    }
    void AwaitPayment(const std::string &sku) {
        const Dictionary purchase = StoreBooks().Find(sku);
        if (!purchase || purchase["isPaid"] == Value(true))
            return;
        const TimeSpan wait = DateTime(Convert<int64_t>(purchase["due"])) - DateTime::UtcNow();
        Norvex::Services::Async()->AfterDelay(float(wait.TotalSeconds()) + 0.1f, {this, [this, sku] {
                                                                                      ChargeDue();
                                                                                      if (StoreBooks().Find(sku))
                                                                                          Announce(sku);
                                                                                  }});
    }

    // --- Answering ---

    StorekitProductPtr ProductOf(const std::string &sku, const StoreBooks &books = {}) const {
        const auto known = products.find(sku);
        const Product product = known == products.end() ? Product() : known->second;
        return std::make_shared<StorekitProduct>(sku.substr(sku.rfind('.') + 1), "", "USD", product.price, sku,
                                                 ReceiptOf(books.Find(sku), sku), product.type);
    }
    static std::shared_ptr<StorekitReceipt> ReceiptOf(const Dictionary &purchase, const std::string &sku) {
        if (!purchase)
            return nullptr;
        AndroidStorekitReceipt object;
        object.purchaseState =
            purchase["isPaid"] == Value(true) ? StorekitPurchaseStatus::Purchased : StorekitPurchaseStatus::Pending;
        object.packageName = AppIdentifier::Current;
        object.purchaseToken = purchase["token"].AsText();
        object.acknowledged = purchase["isAcknowledged"] == Value(true);
        const auto receipt = std::make_shared<StorekitReceipt>();
        receipt->productId = sku;
        receipt->orderId = receipt->consumeToken = receipt->receipt = object.purchaseToken;
        receipt->receiptObjectJson = ToJson(object);
        return receipt;
    }

    static Billing::Answer AnswerTo(std::string_view call) {
        const auto &answers = Billing::Current().answers;
        const auto found = answers.find(call);
        return found == answers.end() ? Billing::Answer::Right : found->second;
    }
    static bool IsFailure(std::string_view call) { return AnswerTo(call) == Billing::Answer::Failure; }

    void Fail(std::string_view call, std::string_view event, const StorekitProductPtr &product,
              StorekitFailureReason reason) const {
        NativeMessage message;
        message.StorekitProduct = product;
        message.FailureReason = int32_t(reason);
        Reply(call, event, message, "The store says: " + NameOf(reason));
    }
    void Reply(std::string_view call, std::string_view event, const NativeMessage &message,
               const std::string &text = "") const {
        const std::string json =
            Json::Stringify(Dictionary{{"Event", event}, {"Message", text}, {"Data", ToJson(message)}});
        const Billing::Answer answer = AnswerTo(call);
        const auto send = [context = context, json] { context->sendMessage("OnEventReceived", json); };
        if (answer == Billing::Answer::Missing)
            return;
        if (answer == Billing::Answer::Late)
            return void(Norvex::Services::Async()->AfterDelay(Billing::LateBy, send));
        send();
        if (answer == Billing::Answer::Twice)
            send();
    }

    std::shared_ptr<Kelvane::PluginCore::IHostsidePluginContext> context;
    std::map<std::string, Product> products;
};
DESCRIBED_TYPE(BillingPlugin, IStorekitPlugin::ClassName)

}
