#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/Services.h"

// The two general handlers, from which those of the features derive.
namespace Tarrowby {

// How the rewards of a purchase are shown.
struct PurchaseDisplay {
    // Grants the rewards of a purchase. Clothes are granted and shown apart from the rest.
    static void Grant(const Norvex::RewardModels &rewards, IPurchaseContextWithItem &context);
    // Shows the purchase's rewards in the default look. Calls back once they have been seen, or at once if there are
    // none.
    static void ShowRewards(IPurchaseContextWithItem &context, const Action &onShown);
    // The text key for a title: the name of what was bought, or a thank-you if it has no name.
    static std::string TitleFor(const IPurchaseContextWithItem &context);
    // Removes the purchase's rewards from the reward flow, for callers that show the rewards themselves. Does so in the
    // next frame, when the purchase has been saved. If the game ends before that, the next start shows them.
    static void ForgetOnceSaved(IPurchaseContextWithItem &context);
    // Calls `show`, but first closes an open message, such as that of a late payment. If the context is gone by then,
    // `show` isn't called.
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

// Sells for money, in the device's store. Purchase starts the payment, and GrantRewards follows once it has succeeded.
class StorePurchaseHandler : public BaseStorePurchaseHandler, public IHardStoreItemPurchaseHandler {
public:
    using BaseStorePurchaseHandler::IsAvailable;

    bool CanProvide(const Norvex::RewardModel &reward) override;
    // Does nothing: screens that sell coins open by themselves when the player lacks some.
    void DisplayStore(const Norvex::RewardModel &, const Action &) override {}
    void Purchase(IPurchaseContextWithItem &context) override;
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override;
    bool CanAfford(IPurchaseContextWithItem &, Norvex::RewardModels &deficit) override;
    void GrantRewards(IPurchaseContextWithItem &context) override;

    static void Describe(TypeDescription<StorePurchaseHandler> type);

protected:
    // Shows what was bought, and then sends HardPurchaseFinished.
    virtual void ProcessDisplay(IPurchaseContextWithItem &context);
    virtual void CollectPurchaseStats(IPurchaseContextWithItem &context);

    static void AnnounceStart(IPurchaseContextWithItem &context);
    // Buys the context's item in the device's store, with its PurchaseNote attached.
    static void BuyInStore(IPurchaseContextWithItem &context);
    static void AnnounceEnd(IPurchaseContextWithItem &context);
};

// Sells for a currency of the game. Purchase() also grants the rewards.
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
