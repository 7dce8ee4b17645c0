#pragma once

#include "CommonSdk/Collections/StorageDictionary.h"
#include "StorekitSdk/GSProvider.h"
#include "StorekitSdk/StorekitRecords.h"

namespace Kelvane::StorekitSdk {

// A purchase as it is kept until it has been consumed, one for each product:
//
//     {"wasFulfilled": false, "Items": {"grantedItems": [{"item_id": "coins", "item_qty": 5, "data": null}]}}
struct PersistablePurchase {
    static void Describe(TypeDescription<PersistablePurchase> type);

    bool WasFulfilled = false;
    // May be null.
    std::shared_ptr<StorekitGrantedItems> Items;
};

class IPersistablePurchaseHandler {
public:
    virtual ~IPersistablePurchaseHandler() = default;

    virtual std::optional<PersistablePurchase> GetPersistablePurchase(const std::string &productId) = 0;
    // Replaces an older purchase of the product. Returns nullopt if it cannot be kept.
    virtual std::optional<PersistablePurchase> PersistPurchase(const std::string &productId,
                                                               std::shared_ptr<StorekitGrantedItems> items) = 0;
    virtual void MarkPurchaseFulfilled(const std::string &productId) = 0;
    virtual void CompletePurchase(const std::string &productId) = 0;
};

// Keeps the purchases in the given storage. Failures are logged, not thrown.
class DefaultPersistablePurchaseHandler final : public IPersistablePurchaseHandler {
public:
    DefaultPersistablePurchaseHandler(std::shared_ptr<IGSProvider> gsProvider,
                                      std::shared_ptr<CommonSdk::IStorageDictionary> storage)
        : gsProvider(std::move(gsProvider)), storage(std::move(storage)) {}

    std::optional<PersistablePurchase> GetPersistablePurchase(const std::string &productId) override;
    std::optional<PersistablePurchase> PersistPurchase(const std::string &productId,
                                                       std::shared_ptr<StorekitGrantedItems> items) override;
    void MarkPurchaseFulfilled(const std::string &productId) override;
    void CompletePurchase(const std::string &productId) override;

private:
    void Store(const std::string &productId, const PersistablePurchase &purchase) const;
    // Runs the action, unless the id is empty. Failures are logged.
    template <typename F>
    void Try(std::string_view operation, const std::string &productId, std::string_view consequence, F action) const;

    const std::shared_ptr<IGSProvider> gsProvider;
    const std::shared_ptr<CommonSdk::IStorageDictionary> storage;
};

}
