#pragma once

#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/Store/IHardPurchasableItem.h"
#include "Game/Store/IPurchaseContext.h"

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

// Purchase contexts that aren't screens themselves.
namespace Tarrowby {

// A purchase context whose values are plain fields, which its creator sets.
class StoredPurchaseContext : public IWendalPurchaseContextWithItem {
public:
    std::string ProductId() const override { return productId; }
    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return context; }
    std::string PlacementID() const override { return placementID; }
    void OnComplete(bool success) override { onComplete(success); }
    PurchaseNote Note() const override;

    std::string productId;
    std::optional<std::string> id;
    std::optional<std::string> displayName;
    std::string context{Norvex::RewardConstants::Context::PURCHASE};
    std::string placementID;
    // If its title is empty, Note() uses the title of the row in the store or, without one, displayName.
    PurchaseNote note;
    Delegate<void(bool success)> onComplete;
};

// The purchase of a row of the store.
class StoreScrollObjectPurchaseContext final : public StoredPurchaseContext, public IStoreTitledPurchaseContext {
public:
    std::string StoreTitleKey() const override { return storeTitleKey; }

    std::string storeTitleKey;
};

class InAppPurchaseContext final : public StoredPurchaseContext {};

// A purchase that no screen waits for. It gets its item in the constructor.
class AdHocPurchaseContextWithItem : public StoredPurchaseContext {
public:
    AdHocPurchaseContextWithItem(std::shared_ptr<Norvex::IPurchasableItem> item, std::string id,
                                 std::string displayName, Delegate<void(bool success)> onComplete = {});
};

// A payment that nobody waits for any more. Each has an id of its own, so that its rewards are shown separately, under
// the title from its PurchaseNote.
class LatePurchaseContext final : public AdHocPurchaseContextWithItem,
                                  public IAlternateSourceID,
                                  public IShowsItsRewards {
public:
    LatePurchaseContext(std::shared_ptr<Norvex::IPurchasableItem> item, PurchaseNote note);
    std::string AlternateID() const override { return "external_purchase"; }

    static void Describe(TypeDescription<LatePurchaseContext> type);
};

class AdHocMultiplePurchaseContext final : public AdHocPurchaseContextWithItem, public IMultiplePurchaseContext {
public:
    using AdHocPurchaseContextWithItem::AdHocPurchaseContextWithItem;

    int32_t AmountToPurchase() const override { return amountToPurchase; }
    void SetAmountToPurchase(int32_t value) override { amountToPurchase = value; }

private:
    int32_t amountToPurchase = 0;
};

}
