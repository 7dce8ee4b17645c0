#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/Services.h"

// The two general handlers, from which those of the features derive.
namespace Tarrowby {

// How the rewards of a purchase are shown.
struct PurchaseDisplay {
    // Clothes are granted and shown apart from the rest.
    static void Grant(const Norvex::RewardModels &rewards, IPurchaseContextWithItem &context);
    // With the default look of purchases. Calls back once they have been seen, at once where there are none.
    static void ShowRewards(IPurchaseContextWithItem &context, const Action &onShown);
    // As a key: what was bought, or thanks.
    static std::string TitleFor(const IPurchaseContextWithItem &context);
    // For who shows them himself, from the next frame on. By then the purchase is saved: if the game ends between, the
    // next start tells of them.
    static void ForgetOnceSaved(IPurchaseContextWithItem &context);
    // Closes a message that is open first, such as that of a late payment. Nothing is shown for a context that has
    // gone.
    static void AfterMessages(IPurchaseContextWithItem &context, Delegate<void(IPurchaseContextWithItem &)> show);
};

class BaseStorePurchaseHandler : public IPurchaseHandler {
protected:
    // A private copy of the catalogue's item.
    template <typename Item>
    static std::shared_ptr<Item> FindItem(const IPurchaseContextWithItem &context) {
        std::shared_ptr<Item> item;
        return Norvex::ServiceRef<IStoreItemProvider>()->TryGetItem(context.ProductId(), item, true) ? item : nullptr;
    }
    template <typename Item>
    static std::shared_ptr<Item> ItemOf(const IPurchaseContextWithItem &context) {
        return std::dynamic_pointer_cast<Item>(context.Item());
    }
};

class IHardStoreItemPurchaseHandler {
public:
    virtual ~IHardStoreItemPurchaseHandler() = default;
};
class ISoftStoreItemPurchaseHandler {
public:
    virtual ~ISoftStoreItemPurchaseHandler() = default;
};

// For money, in the device's store. It buys in Purchase and is asked to grant once the store front has been paid.
class StorePurchaseHandler : public BaseStorePurchaseHandler, public IHardStoreItemPurchaseHandler {
public:
    using BaseStorePurchaseHandler::IsAvailable;

    bool CanProvide(const Norvex::RewardModel &reward) override;
    // The screens that sell coins open by themselves when a player is short.
    void DisplayStore(const Norvex::RewardModel &, const Action &) override {}
    void Purchase(IPurchaseContextWithItem &context) override;
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override;
    bool CanAfford(IPurchaseContextWithItem &, Norvex::RewardModels &deficit) override;
    void GrantRewards(IPurchaseContextWithItem &context) override;

    static void Describe(TypeDescription<StorePurchaseHandler> type);

protected:
    // Ends with HardPurchaseFinished.
    virtual void ProcessDisplay(IPurchaseContextWithItem &context);
    virtual void CollectPurchaseStats(IPurchaseContextWithItem &context);

    static void AnnounceStart(IPurchaseContextWithItem &context);
    // With its note.
    static void BuyInStore(IPurchaseContextWithItem &context);
    static void AnnounceEnd(IPurchaseContextWithItem &context);
};

// For a currency of the game: all of it happens in Purchase.
class InAppPurchaseHandler : public BaseStorePurchaseHandler, public ISoftStoreItemPurchaseHandler {
public:
    using BaseStorePurchaseHandler::IsAvailable;

    bool CanProvide(const Norvex::RewardModel &) override { return false; }
    void DisplayStore(const Norvex::RewardModel &, const Action &onPurchaseSuccess) override { onPurchaseSuccess(); }
    void Purchase(IPurchaseContextWithItem &context) override;
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override;
    bool CanAfford(IPurchaseContextWithItem &context, Norvex::RewardModels &deficit) override;
    void GrantRewards(IPurchaseContextWithItem &) override {}

    static void Describe(TypeDescription<InAppPurchaseHandler> type);
};

}
