#pragma once

#include "Game/Store/IPurchaseContext.h"

#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Foundation/Target.h"

#include <vector>

namespace Norvex {
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
}

namespace Tarrowby {

struct HardPurchaseFailure;
struct HardPurchaseFinished;
struct HardPurchaseStarted;
class LatePurchaseContext;

// Grants the rewards of paid purchases through the context that asked for the purchase, so that its screen can show
// them. If the context is gone, such as after a restart, grants what was recorded, and shows it once the player is in
// the store or at rest on the map.
//
// Also calls each context's OnComplete, once.
class TBPurchaseRewardFulfiller final : public Norvex::PurchaseRewardFulfiller, public Target {
public:
    TBPurchaseRewardFulfiller(Norvex::IUserStateService &user, Norvex::IRewardService &rewardService);
    ~TBPurchaseRewardFulfiller() override { EndLife(); }
    static void Describe(TypeDescription<TBPurchaseRewardFulfiller> type);

    std::shared_ptr<Norvex::StorekitGrantedItems>
    FulfillPurchase(const std::shared_ptr<Norvex::StoreItem> &item) override;

private:
    struct PendingContext {
        Ref<IPurchaseContextWithItem> context;
        std::string productId;
        // The product's SKU in the device's store.
        std::string sku;
    };

    void OnStarted(HardPurchaseStarted &event);
    void OnFinished(HardPurchaseFinished &event);
    void OnFailed(HardPurchaseFailure &event);
    void OnStoreFailed(Norvex::PurchaseFailureEvent &event);
    void OnStoreWaits(Norvex::PurchasePendingEvent &event);
    void OnStoreMissing() { EndBySku({}); }
    // Ends the purchase of the product with this SKU. An empty SKU ends the latest purchase.
    void EndBySku(const std::string &sku);
    void EndOthers(const std::string &sku, const IPurchaseContextWithItem *context);
    void End(std::vector<PendingContext>::iterator pending);
    std::vector<PendingContext>::iterator Find(const IPurchaseContextWithItem *context);

    std::shared_ptr<Norvex::StorekitGrantedItems> GrantRecorded(const std::shared_ptr<Norvex::StoreItem> &item);
    void ShowRecordedRewards();
    void ShowRecordedRewardsSoon();

    // Purchases that have begun and not ended.
    std::vector<PendingContext> pendingContexts;
    // Purchases whose rewards haven't been shown yet.
    std::vector<std::shared_ptr<LatePurchaseContext>> recordedPurchases;
};

}
