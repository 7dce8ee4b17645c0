/*
 * Keeps one JSON record per product id in the storage, so that a purchase and its granted items
 * can be found again later. A record starts unfulfilled in PersistPurchase, is marked by
 * MarkPurchaseFulfilled and goes away in CompletePurchase. These steps and the lookup run inside
 * Try, which logs failures, so callers learn of one only from an empty result or the log.
 */
#include "StorekitSdk/PersistablePurchaseHandler.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Format.h"

namespace Kelvane::StorekitSdk {

// These names are the stored format, including their different capitals. Changing one would lose
// that value from records saved before.
void PersistablePurchase::Describe(TypeDescription<PersistablePurchase> type) {
    type.Field<&PersistablePurchase::WasFulfilled>("wasFulfilled").Field<&PersistablePurchase::Items>("Items");
}

template <typename F>
void DefaultPersistablePurchaseHandler::Try(std::string_view operation, const std::string &productId,
                                            std::string_view consequence, F action) const {
    const Type &category = Type::Of<DefaultPersistablePurchaseHandler>();
    // An empty id can't be a key, so the action is skipped and only a warning is logged.
    if (productId.empty())
        return gsProvider->LogWarning(Format("{0}. Invalid productId. {1}", operation, consequence), category);
    try {
        action();
    } catch (...) {
        gsProvider->LogError(
            Format("{0}. ProductId: {1}. Error: {2}", operation, productId, MessageOf(std::current_exception())),
            category);
    }
}

std::optional<PersistablePurchase>
DefaultPersistablePurchaseHandler::GetPersistablePurchase(const std::string &productId) {
    constexpr std::string_view operation = "GetPersistablePurchase", consequence = "Unable to get purchase.";
    std::optional<PersistablePurchase> purchase;
    // Tells a missing record from a failed read. With nothing stored this becomes true, and the
    // empty result is normal; if the storage or the parsing throws, it stays false.
    bool isRead = false;
    Try(operation, productId, consequence, [&] {
        if (const std::optional<std::string> json = storage->TryGetValue(productId))
            purchase = CommonSdk::FromJson<PersistablePurchase>(*json);
        isRead = true;
    });
    // After a failed read, the empty id makes Try log the consequence too, beside the error. If
    // productId itself is empty, that has been logged already.
    if (!isRead && !productId.empty())
        Try(operation, "", consequence, [] {});
    return purchase;
}

std::optional<PersistablePurchase>
DefaultPersistablePurchaseHandler::PersistPurchase(const std::string &productId,
                                                   std::shared_ptr<StorekitGrantedItems> items) {
    const Type &category = Type::Of<DefaultPersistablePurchaseHandler>();
    std::optional<PersistablePurchase> kept;
    Try("PersistPurchase", productId, "Purchase is not going to persist.", [&] {
        if (!items)
            gsProvider->LogDebug("PersistPurchase. Granted items is null for product (" + productId + ").", category);
        // The old record is read only for the log. A fulfilled one is replaced as well, so the
        // product starts again with WasFulfilled false and the new items. Null items are stored
        // too.
        if (storage->ContainsKey(productId)) {
            const std::optional<PersistablePurchase> existing = GetPersistablePurchase(productId);
            gsProvider->LogDebug(Format("There was an existing purchase for the same productId. ProductId: {0}. "
                                        "WasFulfilled: {1}",
                                        productId, existing && existing->WasFulfilled),
                                 category);
        }
        const PersistablePurchase purchase{false, std::move(items)};
        Store(productId, purchase);
        // Set only after Store has succeeded, so a returned purchase is one that was written.
        kept = purchase;
    });
    return kept;
}

void DefaultPersistablePurchaseHandler::MarkPurchaseFulfilled(const std::string &productId) {
    Try("MarkPurchaseFulfilled", productId, "Purchase cannot be consumed.", [&] {
        // The whole record is read and written back, so that the items survive the change of the
        // flag.
        auto purchase = CommonSdk::FromJson<PersistablePurchase>((*storage)[productId]);
        purchase.WasFulfilled = true;
        Store(productId, purchase);
    });
}

void DefaultPersistablePurchaseHandler::CompletePurchase(const std::string &productId) {
    Try("CompletePurchase", productId, "Purchase cannot be completed.", [&] { storage->Remove(productId); });
}

void DefaultPersistablePurchaseHandler::Store(const std::string &productId, const PersistablePurchase &purchase) const {
    storage->Set(productId, CommonSdk::ToJson(purchase));
}

}
