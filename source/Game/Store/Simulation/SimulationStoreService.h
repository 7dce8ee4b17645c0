/*
 * Declares an in-memory store and the manager that sells from it. The manager passes itself as the
 * listener and its own settings as the config, so calls go from manager to store and answers come
 * back through the listener. The settings are shared rather than copied, which lets the manager
 * change the outcome of purchases without replacing the store.
 */
#pragma once

#include "Engine/Store/StorekitManager.h"

namespace Tarrowby {

// Why simulated purchases, or their consumption, fail; null if they succeed.
struct SimulationStorekitConfig {
    std::optional<Kelvane::StorekitSdk::StorekitFailureReason> PurchaseFailureReason;
    std::optional<Kelvane::StorekitSdk::StorekitFailureReason> ConsumeFailureReason;
};

// A store on this device: everything is for sale, costs nothing, and takes a second.
class SimulationStorekit final : public Norvex::IStorekit, public Target {
public:
    using Product = Norvex::StorekitProductPtr;

    // Keeps a reference to the config, so don't pass a temporary.
    SimulationStorekit(Norvex::IStorekitListener &listener, const SimulationStorekitConfig &config)
        : listener(&listener), config(config) {}

    bool Initialized() const override { return initialized; }
    // Initialize finishes before it returns, so there is no state in between to report.
    bool Initializing() const override { return false; }
    Product GetStorekitProduct(std::string_view productId) const override;
    std::vector<Product> GetAllProducts() const override;
    std::vector<Product> GetProcessedProducts() const override;
    void Initialize(const Kelvane::StorekitSdk::StorekitProductList &productList) override;
    void ConsumeProduct(const Product &product, const Norvex::StorekitGrantedItems *grantedItems) override;
    void PurchaseProduct(const std::string &productId) override;
    void RefreshPurchases() override {}
    void RestorePurchases() override {}
    // AddListener does nothing: the constructor's listener is the only one.
    void AddListener(Norvex::IStorekitListener *) override {}
    // Ignores its argument and drops the one listener there is. Answers that are still due then go
    // nowhere.
    void RemoveListener(Norvex::IStorekitListener *) override { listener = nullptr; }
    // Also tells the listener why, if the answer is no.
    bool CanPurchaseProduct(const Product &product) override;
    bool IsSubscriptionActive(const Product &) const override { return false; }
    void IsSubscriptionReallyActive(const Product &) override {}

private:
    void InASecond(std::function<void(Norvex::IStorekitListener &listener)> answer) const;

    // Not owned. Null once RemoveListener has been called.
    Norvex::IStorekitListener *listener;
    const SimulationStorekitConfig &config;
    // Products by sku. The transparent std::less<> lets find take a string_view without building a
    // string.
    std::map<std::string, Product, std::less<>> products;
    // Stays true once set, also while Initialize refills the products.
    bool initialized = false;
};

// The store front that sells from a SimulationStorekit.
class SimulationStoreService final : public Norvex::StorekitManager {
public:
    using StorekitManager::StorekitManager;

    void SetupForPurchaseFail();
    void SetupForConsumeFail();
    void ResetSimulationStorekitConfig();

    static void Describe(TypeDescription<SimulationStoreService> type);

private:
    void CreateStorekitIfNecessary() override;
    bool FakesPurchases() const override { return false; }

    // Change it in place, since the store reads this very object.
    SimulationStorekitConfig simulationConfig;
};

}
