#pragma once

#include "PluginCoreSdk/PluginContext.h"
#include "StorekitSdk/IStorekit.h"

namespace Kelvane::StorekitSdk {

// The native side of the store kit, which talks to the device's store. It is found by the name of its class. Its
// answers are the events of StorekitConstants, with a NativeMessage as their data.
class IStorekitPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.gs.plugin.storekit.Storekit";

    virtual ~IStorekitPlugin() = default;
    // Must be called first.
    virtual void open(std::shared_ptr<PluginCore::IHostsidePluginContext> context, const std::string &store,
                      const std::string &storePublicKey, const std::string &googleMerchantId) = 0;
    // The products are written as "sku_a:0,sku_b:2", with the numbers of StorekitProductType.
    virtual void initialize(const std::string &products) = 0;
    virtual void purchase(const std::string &productId) = 0;
    virtual void consume(const std::string &productId, const std::string &consumeToken) = 0;
    virtual void isSubscriptionActive(const std::string &productId) = 0;
    virtual void refreshPurchases() = 0;
    virtual void setReceiptValidation(bool flag) = 0;
};

struct StorekitConstants {
    static constexpr std::string_view OnInitializeSuccess = "OnInitializeSuccess";
    static constexpr std::string_view OnInitializeFail = "OnInitializeFail";
    static constexpr std::string_view OnPurchaseSuccess = "OnPurchaseSuccess";
    static constexpr std::string_view OnPurchaseFail = "OnPurchaseFail";
    static constexpr std::string_view OnConsumeSuccess = "OnConsumeSuccess";
    static constexpr std::string_view OnConsumeFail = "OnConsumeFail";
    static constexpr std::string_view OnPurchasesRestoreSuccess = "OnPurchasesRestoreSuccess";
    static constexpr std::string_view OnPurchasesRestoreFail = "OnPurchasesRestoreFail";
    static constexpr std::string_view OnPurchaseInitiatedFromStore = "OnPurchaseInitiatedFromStore";
    static constexpr std::string_view OnSubscriptionChecked = "OnSubscriptionChecked";
    static constexpr std::string_view OnPendingPurchase = "OnPendingPurchase";
};

struct NativeMessage {
    static void Describe(TypeDescription<NativeMessage> type);
    // Reads the receipts' JSON, whose format depends on the store.
    void CastReceiptData(StorekitStore store) const;

    // May be null.
    StorekitProductPtr StorekitProduct;
    std::vector<StorekitProductPtr> StorekitProducts;
    int32_t FailureReason = 0;
    bool SubscriptionActive = false;

private:
    static void FillProduct(const Kelvane::StorekitSdk::StorekitProduct &product, StorekitStore store);
};

// How a store kit calls the native side. Any call may throw.
class INativeStorekit {
public:
    virtual ~INativeStorekit() = default;
    virtual void Initialize(const StorekitProductList &products) = 0;
    virtual bool IsSubscriptionActive(const StorekitProduct &product) const = 0;
    virtual void IsSubscriptionReallyActive(const StorekitProduct &product) = 0;
    virtual void ConsumeProduct(const std::string &productId, const std::string &consumeToken) = 0;
    virtual void PurchaseProduct(const std::string &productId) = 0;
    virtual void RefreshPurchases() = 0;
    virtual void RestorePurchases() = 0;
    virtual void SetReceiptValidation(bool flag) = 0;
};

class AndroidNativeStorekit final : public INativeStorekit {
public:
    // Throws a MissingReferenceError if the program has no native side. The context may be null.
    AndroidNativeStorekit(const PluginCore::PluginContext *context, StorekitStore store,
                          const std::string &storePublicKey, const std::string &googleMerchantId);

    void Initialize(const StorekitProductList &products) override;
    bool IsSubscriptionActive(const StorekitProduct &product) const override;
    void IsSubscriptionReallyActive(const StorekitProduct &product) override;
    void ConsumeProduct(const std::string &productId, const std::string &consumeToken) override;
    void PurchaseProduct(const std::string &productId) override;
    void RefreshPurchases() override;
    // This store has nothing to restore.
    void RestorePurchases() override {}
    void SetReceiptValidation(bool flag) override;

private:
    const std::shared_ptr<IStorekitPlugin> storekit;
};

}
