#pragma once

#include "StorekitSdk/BaseStorekit.h"

namespace Kelvane::StorekitSdk {

// What the fake store is to do next. Each simulation happens once.
class FakeStorekitSimulations {
public:
    void SimulatePendingPurchase(std::string purchaseSKU) { PendingPurchase = std::move(purchaseSKU); }
    void SimulateEndedSubscription(std::string subscriptionSKU) { EndedSubscription = std::move(subscriptionSKU); }
    // The payment comes after the delay in seconds, which is at least one; or never, if `uncompleted` is set.
    void SimulateDeferredPurchase(std::string purchaseSKU, float successDelay, bool uncompleted);
    void SimulateConsumeError(std::optional<StorekitFailureReason> reason) { ConsumeFailureReason = reason; }
    void SimulateInitializeError(std::optional<StorekitFailureReason> reason) { InitializeFailureReason = reason; }
    void SimulatePurchaseError(std::optional<StorekitFailureReason> reason) { PurchaseFailureReason = reason; }
    // The price is a text for the player. Without one, the product gets a random price again.
    void SetCustomStorePricing(const std::string &productId, const std::optional<std::string> &price);
    void ClearCustomStorePrices() { FakeStorePrices.clear(); }
    // Removes all simulations, but keeps the delay and the prices.
    void ResetSimulations();

    float DeferredPurchaseDelay = 10;
    std::optional<std::string> PendingPurchase;
    std::optional<std::string> EndedSubscription;
    std::optional<std::string> DeferredPurchase;
    bool SimulateUncompletedDeferredPurchase = false;
    std::optional<StorekitFailureReason> ConsumeFailureReason;
    std::optional<StorekitFailureReason> InitializeFailureReason;
    std::optional<StorekitFailureReason> PurchaseFailureReason;
    std::map<std::string, std::string, std::less<>> FakeStorePrices;
};

// A store kit without a store. It makes up products with their prices, and answers a little later.
class FakeStorekit final : public BaseStorekit {
public:
    static constexpr std::string_view GLYPHS = "abcdefghijklmnopqrstuvwxyz0123456789";

    // Without a provider, the store kit chooses its own. The simulations may be null.
    FakeStorekit(IStorekitListener *listener, const std::shared_ptr<IAnalyticsProvider> &analyticsProvider,
                 std::shared_ptr<IGSProvider> provider, bool disableRetryInit,
                 std::shared_ptr<FakeStorekitSimulations> fakeSimulations);

    void ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) override;
    void PurchaseProduct(const std::string &productId) override;
    bool IsSubscriptionActive(const StorekitProductPtr &product) const override;
    void IsSubscriptionReallyActive(const StorekitProductPtr &product) override;
    void RefreshPurchases() override { SimulatePendingPurchase(); }
    void RestorePurchases() override;

private:
    static constexpr float AnswerDelay = 0.3f;

    void DoInitialize(const StorekitProductList &productList) override;
    void CreateProducts(const StorekitProductList &productList);
    void AnswerPurchase(const StorekitProductPtr &product);
    void AnswerConsume(const StorekitProductPtr &product);
    void CreateFakePurchaseSuccess(const StorekitProductPtr &product);
    void AddFakeReceiptToProduct(const StorekitProductPtr &product, StorekitPurchaseStatus status) const;
    void SimulatePendingPurchase();
    void DispatchDelayedAction(const std::function<void()> &action, float time = AnswerDelay) const;
    // Must be called in a catch block, as it adds the text of the current exception.
    static StorekitFailure CreateFailure(const std::string &error);
    static std::string GenerateToken();

    const std::shared_ptr<FakeStorekitSimulations> fakeSimulations;
};

}
