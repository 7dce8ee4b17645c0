#pragma once

#include "Game/Store/IPurchaseService.h"

#include "Engine/Store/PurchaseCoordinator.h"

namespace Norvex {
class EventService;
class IPopupService;
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
}

namespace Tarrowby {

// Runs every purchase: finds its handler, deals with missing coins, offers to pay on the web, and tells the player what
// went wrong.
class PurchaseManager final : public Norvex::PurchaseCoordinator, public IPurchaseService, public Target {
public:
    struct Config {
        using Handler = std::shared_ptr<IPurchaseHandler>;

        // In the designers' order: the first that is available wins.
        std::vector<Handler> purchaseHandlers;
        // Handlers whose stores can sell the currency that a player lacks.
        Norvex::PurchaseHandlers insufficientCurrencyHandlers;
        // The handlers that are tried after all purchaseHandlers.
        Handler defaultHardItemPurchaseHandler;
        Handler defaultSoftItemPurchaseHandler;
    };

    PurchaseManager(const Config &config, Norvex::TypedLogger &logger,
                    Norvex::IPurchaseFallbackStrategy &fallbackStrategy, Norvex::EventService &eventService,
                    Norvex::IPopupService &popupService);
    ~PurchaseManager() override { EndLife(); }
    static void Describe(TypeDescription<PurchaseManager> type);

    using PurchaseCoordinator::Purchase;
    void Purchase(Norvex::IPurchaseContext &context) override;
    bool GrantRewards(IPurchaseContextWithItem &context) override;

    // The first handler that can make this purchase, or null. With setItem, also puts the store item into the context.
    std::shared_ptr<IPurchaseHandler> TryGetTypedHandler(IPurchaseContextWithItem &context, bool setItem) const;

private:
    using PurchaseCoordinator::TryGetTypedHandler;

    void HandleInsufficientCurrency(const Norvex::RewardModels &deficit, const Action &purchase) override;
    void RunPurchase(IPurchaseContextWithItem &context, const std::shared_ptr<IPurchaseHandler> &handler);

    // --- Paying on the web ---
    bool IsStoreOrOutOfCoinsHardPurchase(const IPurchaseContextWithItem &context) const;
    static bool HasStoreOrOutOfCoinsPlacement(const IPurchaseContextWithItem &context);
    bool IsPlayerInStoreOrOutOfCoins() const;
    bool TryShowPaymentLinkFirstPurchasePrompt(IPurchaseContextWithItem &context, Action usePaymentLink,
                                               Action useStore) const;

    // --- Messages ---
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnPurchasePending();
    void OnStoreUninitialized();
    void OnPurchaseUninitialized();
    void OnConnectToStoreRequested();
    void ShowGenericPopup(std::string title, std::string mainText, std::string affirmativeText,
                          bool hasCloseButton = true) const;

    const Config config;
    Norvex::EventService &eventService;
    Norvex::IPopupService &popupService;
};

class PurchaseManagerInstaller final : public Norvex::PurchaseCoordinatorInstaller {
public:
    static void Describe(TypeDescription<PurchaseManagerInstaller> type);

private:
    void BindDependencies() override { BindFallbackStrategy(); }
    void BindService() override;
    void SetConfigurationObject() override;

    Ref<Norvex::ScriptablePurchaseHandler> defaultHardItemPurchaseHandler;
    Ref<Norvex::ScriptablePurchaseHandler> defaultSoftItemPurchaseHandler;
    Norvex::PurchaseHandlerSequence::Assets insufficientCurrencyHandlers;
};

}
