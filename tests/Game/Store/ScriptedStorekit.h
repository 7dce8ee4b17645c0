/*
 * Simulates the store behind StorekitManager so that tests decide how it answers. PurchaseProduct
 * and Charge put receipts on the products, ConsumeProduct takes them off, and RefreshPurchases
 * reports those that are paid and still there. The listener is called synchronously, so it may
 * call back into the store before the first call returns. The hooks run between the steps and let
 * a test look or interfere there, and the factory keeps the store it created within the test's
 * reach.
 */
#pragma once

#include "Engine/Store/StorekitManager.h"

#include <functional>

namespace Tarrowby {

// A device's store that charges as soon as it is asked, and answers within the call.
class ScriptedStorekit final : public Norvex::IStorekit {
public:
    using Product = Norvex::StorekitProductPtr;
    using Failure = Kelvane::StorekitSdk::StorekitFailure;
    using Reason = Kelvane::StorekitSdk::StorekitFailureReason;
    using Status = Kelvane::StorekitSdk::StorekitPurchaseStatus;
    // Success, Twice and Silence all charge and differ in how often success is reported: once,
    // twice or not at all. Later leaves the receipt pending, and Cancel and NoProduct charge
    // nothing.
    enum class Answer { Success, Twice, Silence, Later, Cancel, NoProduct };

    explicit ScriptedStorekit(Norvex::IStorekitListener &listener) : listener(&listener) {}

    bool Initialized() const override { return initialized; }
    bool Initializing() const override { return false; }
    Product GetStorekitProduct(std::string_view id) const override {
        const auto found = products.find(id);
        return found == products.end() ? nullptr : found->second;
    }
    std::vector<Product> GetAllProducts() const override {
        std::vector<Product> all;
        for (const auto &[id, product] : products)
            all.push_back(product);
        return all;
    }
    // Goes by the receipt, not by its state, so a purchase that is still pending is included.
    std::vector<Product> GetProcessedProducts() const override {
        std::vector<Product> owned = GetAllProducts();
        std::erase_if(owned, [](const Product &product) { return !product->hasReceipt(); });
        return owned;
    }
    void Initialize(const Kelvane::StorekitSdk::StorekitProductList &list) override {
        for (const auto &[sku, type] : list) {
            // Products that are already known keep their receipts when the store is initialized
            // again.
            if (!products.contains(sku))
                products[sku] =
                    std::make_shared<Kelvane::StorekitSdk::StorekitProduct>("", "", "USD", "$1.99", sku, nullptr, type);
        }
        // Set before the listener is told, since it may ask for the state within that call.
        initialized = true;
        listener->OnInitializeSuccess();
        RefreshPurchases();
    }

    void PurchaseProduct(const std::string &sku) override {
        const Product product = GetStorekitProduct(sku);
        onAsked();
        if (answer == Answer::NoProduct)
            return listener->OnPurchaseFail(nullptr, {"Product not found.", Reason::ProductUnavailable});
        if (answer == Answer::Cancel)
            return listener->OnPurchaseFail(product, {"", Reason::UserCancelled});
        // Refused before Charge, so a product with an open receipt, paid or pending, is not
        // charged twice.
        if (product->hasReceipt())
            return listener->OnPurchaseFail(product, {"Product already owned.", Reason::ExistingPurchasePending});
        Charge(*product, answer == Answer::Later ? Status::Pending : Status::Purchased);
        if (answer == Answer::Later)
            return listener->OnPurchaseDeferred(product);
        // The listener gets a copy of the product, which includes the receipt.
        const Product copy = std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*product);
        for (int times = answer == Answer::Silence ? 0 : answer == Answer::Twice ? 2 : 1; times > 0; --times)
            listener->OnPurchaseSuccess(copy);
    }
    void Charge(Kelvane::StorekitSdk::StorekitProduct &product, Status status) {
        const auto receipt = std::make_shared<Kelvane::StorekitSdk::StorekitReceipt>();
        // The running count makes each id unique within a store: the first charge of "a" gives
        // "a1", the next charge of any product ends in 2. A deferred purchase is counted here too,
        // and Pay doesn't count it again.
        receipt->receipt = receipt->consumeToken = receipt->AnalyticsTransactionId =
            product.ProductId + std::to_string(++charges);
        receipt->ReceiptObject = std::make_shared<Kelvane::StorekitSdk::AndroidStorekitReceipt>();
        receipt->ReceiptObject->purchaseState = status;
        product.SetReceipt(receipt);
        // Runs last, so the hook finds the receipt on the product, and before the listener hears
        // of the charge.
        onCharged();
    }
    // Pays what was pending.
    void Pay(const std::string &sku) {
        // Needs a product with a receipt from an earlier Charge; at() throws for an unknown SKU.
        products.at(sku)->Receipt->ReceiptObject->purchaseState = Status::Purchased;
        listener->OnPurchaseSuccess(products.at(sku));
    }
    void ConsumeProduct(const Product &product, const Norvex::StorekitGrantedItems *) override {
        // The caller may hold a copy, so the store's own product is looked up and changed.
        const Product known = GetStorekitProduct(product->ProductId);
        if (isDeaf)
            return;
        // Taken before the receipt is cleared, so the listener can still see which purchase was
        // consumed.
        const Product closed = std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*known);
        known->SetReceipt(nullptr);
        onConsumed();
        listener->OnConsumeSuccess(closed);
    }
    void RefreshPurchases() override {
        // A silent store withholds this report as well, so its charge stays unknown until the
        // answer is changed or a new store takes over.
        if (answer == Answer::Silence)
            return;
        // Loops over a separate list, so the listener may consume purchases along the way.
        for (const Product &product : GetProcessedProducts()) {
            if (product->PurchaseStatus() == Status::Purchased)
                listener->OnPendingPurchase(std::make_shared<Kelvane::StorekitSdk::StorekitProduct>(*product));
        }
    }
    void RestorePurchases() override {}
    void AddListener(Norvex::IStorekitListener *) override {}
    void RemoveListener(Norvex::IStorekitListener *) override {}
    bool CanPurchaseProduct(const Product &product) override { return product && !product->hasReceipt(); }
    bool IsSubscriptionActive(const Product &) const override { return false; }
    void IsSubscriptionReallyActive(const Product &) override {}

    Norvex::IStorekitListener *listener;
    std::map<std::string, Product, std::less<>> products;
    int32_t charges = 0;
    Answer answer = Answer::Success;
    // Whether requests to consume a purchase are ignored.
    bool isDeaf = false;
    // The hooks do nothing by default and are called unchecked. Assigning an empty function would
    // make the call throw.
    std::function<void()> onAsked = [] {};
    std::function<void()> onCharged = [] {};
    std::function<void()> onConsumed = [] {};

private:
    bool initialized = false;
};

struct ScriptedStorekitFactory final : Norvex::IStorekitFactory {
    std::shared_ptr<Norvex::IStorekit> Create(Norvex::IStorekitListener &listener, const std::string &, bool) override {
        // A further call replaces the store, so a reference taken before it may no longer be
        // valid.
        return store = std::make_shared<ScriptedStorekit>(listener);
    }
    std::shared_ptr<ScriptedStorekit> store;
};

}
